/*
 * Checks a simulated board from both of its sides: the registers of the chip and the bridge, and
 * what comes out of them, such as the interrupt line, DMA requests and memory filled by the
 * bridge. Most tests build their own tBench, so no register setting carries over. Conversions are
 * set off by hand with convertTimes, and samples then wait in the FIFO until a DMA channel is
 * selected and takes them.
 */
#include "platform/qvvunp/memory.h"
#include "tests/board/tBench.h"

#include <cstring>

TEST(Board, eepromTakesThePlaceOfTheChip)
{
    tBench bench(kModelQ318);
    // Bridge register 0xC4 and configuration register 0x30 are switched together. While the EEPROM
    // shows, its byte 0 stands at 0x400 and the chip's own registers can't be reached, so each
    // access to 0x82 or 0x84 needs show(false) first.
    const auto show = [&](bool shown) {
        bench.writeBridge(0xC4, shown ? bench.readBridge(0x314) | 0x8A : 0);
        bench.board.write(tBusSpace::configuration, 0x30, 32, shown ? 0xF : 0);
    };
    EXPECT_EQ(bench.read8(0x400), 0u);
    show(true);
    EXPECT_EQ(bench.read8(0x400) << 8 | bench.read8(0x401), kModelQ318.productID);
    EXPECT_EQ(bench.read16(0x84), 0xFFFFu);
    bench.write8(0x410, 0x77); // protected
    EXPECT_EQ(bench.read8(0x410), 736u >> 8);

    show(false);
    // This lifts the protection, so the same write to 0x410 now lands in byte 0x10.
    bench.write16(0x82, 1);
    show(true);
    bench.write8(0x410, 0x77);
    show(false);
    // No time passes between these reads: three polls find the write busy, the fourth finds it
    // done.
    for (const u32 busy : {1, 1, 1, 0}) EXPECT_EQ(bench.read16(0x84), busy);
    EXPECT_EQ((*bench.eeprom)[0x10], 0x77);
}

TEST(Board, pllLocksAfterAWhileAndLosesItsLock)
{
    tBench bench(kModelQ318);
    bench.write16(0x1C4, 3 << 5);
    bench.write16(0x1C6, 1 << 12);
    // One microsecond short of the 100 that the lock takes, so the two checks pin the moment from
    // both sides.
    bench.wait(99 * kMicrosecond);
    EXPECT_EQ(bench.read16(0x1C8), 0u);
    bench.wait(1 * kMicrosecond);
    EXPECT_EQ(bench.read16(0x1C8), 1u);
    bench.write16(0x1C4, 1 << 5);
    EXPECT_EQ(bench.read16(0x1C8), 0u);
}

// Each source interrupts while it is active, enabled and its group is on, until its acknowledge.
TEST(Board, interruptLineFollowsEachSource)
{
    using tEvent = tSimulatedBoard::tEvent;
    struct tRegister {
        u32 offset, bits, value;
    };
    constexpr tRegister kA{0x176, 16, 1 << 11}, kB{0x176, 16, 1 << 15}, kC{0x88, 8, 1};
    const struct {
        tEvent event;
        tRegister group, enable, acknowledge;
    } cases[] = {
        {tSimulatedBoard::kAIOverflow, kA, {0x192, 16, 1 << 5}, {0x104, 16, 1 << 13}},
        {tSimulatedBoard::kAIOverrun, kA, {0x192, 16, 1 << 5}, {0x104, 16, 1 << 13}},
        {tSimulatedBoard::kCounter0A, kA, {0x192, 16, 1 << 6}, {0x104, 16, 1 << 14}},
        {tSimulatedBoard::kCounter1A, kB, {0x196, 16, 1 << 9}, {0x106, 16, 1 << 14}},
        {tSimulatedBoard::kCounter0B, kA, {0x1B8, 16, 5}, {0x104, 16, 1 << 15}},
        {tSimulatedBoard::kCounter1B, kB, {0x1BA, 16, 5}, {0x106, 16, 1 << 15}},
        {tSimulatedBoard::kAOFIFOError2, kC, {0xA0, 8, 1 << 2}, {0xA1, 8, 1 << 2}},
        {tSimulatedBoard::kCDIOverrun, kC, {0x224, 32, 0x100}, {0x224, 32, 0x8000}},
        {tSimulatedBoard::kCDOBufferError, kC, {0x224, 32, 0x40}, {0x224, 32, 0x4000}},
    };
    for (const auto& each : cases) {
        tBench bench(kModelQ318);
        // Writes a register and returns the state of the line right after it, so each step below
        // is one expectation.
        const auto write = [&](const tRegister& reg) {
            bench.board.write(tBusSpace::chip, reg.offset, reg.bits, reg.value);
            return bench.board.isInterruptAsserted();
        };
        bench.board.inject(each.event);
        EXPECT_FALSE(write(each.group)) << each.event;
        EXPECT_TRUE(write(each.enable)) << each.event;
        EXPECT_FALSE(write(each.acknowledge)) << each.event;
        // Group and enable are still on after the acknowledge, so the event alone raises the line
        // now. Switching the group off then lowers it with no further acknowledge.
        bench.board.inject(each.event);
        EXPECT_TRUE(bench.board.isInterruptAsserted()) << each.event;
        EXPECT_FALSE(write({each.group.offset, each.group.bits, 0})) << each.event;
    }
}

static void convertTimes(tBench& bench, u32 count)
{
    for (u32 i = 0; i < count; ++i) bench.write16(0x110, 1);
}

TEST(DMA, movesWholeSamplesOfTheSelectedFIFO)
{
    tBench bench(kModelQ318);
    bench.board.setInput(0, -1);
    // Sets up channel 0 as the only entry to convert, and as the last.
    bench.write16(0x5E, 3 << 6 | 1 << 9);
    convertTimes(bench, 3);
    EXPECT_EQ(bench.board.getDMARequest(4), 0u);
    bench.write8(0x09, 3); // the code of channel 4
    EXPECT_EQ(bench.board.getDMARequest(4), 6u);
    i16 samples[3] = {};
    // Five bytes hold two whole 16-bit samples, so four are moved and the third sample stays out
    // of the buffer. -1 V on a range of 10 V is -3276.8, rounded to -3277.
    EXPECT_EQ(bench.board.readDMA(4, samples, 5), 4u);
    EXPECT_EQ(samples[1], -3277);
    EXPECT_EQ(samples[2], 0);

    // The low half of 0x09 selects the channel for input, the high half the one for output. This
    // write clears the low half as well.
    bench.write8(0x09, 2 << 4); // AO on channel 1
    EXPECT_EQ(bench.board.getDMARequest(1), 0u);
    bench.write16(0x184, 1 << 12);
    // The request is the free room in bytes: 8191 samples of two bytes, and 8188 once three
    // samples are in.
    EXPECT_EQ(bench.board.getDMARequest(1), 2 * 8191u);
    EXPECT_EQ(bench.board.writeDMA(1, samples, 6), 6u);
    EXPECT_EQ(bench.board.readDMA(1, samples, 6), 0u);
    EXPECT_EQ(bench.board.getDMARequest(1), 2 * 8188u);
}

TEST(DMA, linkChainFillsItsCircleOfBuffers)
{
    struct tRing {
        u32 links[2][3];
        i32 slots[2][2];
    };
    i32 status = 0;
    // The bridge reads the links and writes the slots by bus address, so both live in one block
    // from this allocator and not on the stack.
    auto* ring = static_cast<tRing*>(tMemBlockReferenceBase::allocate(sizeof(tRing), 0, &status, 40, 8));
    ASSERT_NE(ring, nullptr);
    for (u32 i = 0; i < 2; ++i) {
        // A link is a byte count, the address of the data and the address of the next link. With 1
        // - i the two links point at each other, so the chain has no end.
        const u32 link[] = {8, getBusAddress(ring->slots[i]), getBusAddress(ring->links[1 - i])};
        std::memcpy(ring->links[i], link, sizeof link);
    }
    tBench bench(kModelQ318);
    i32 reading = 0;
    // The volts are chosen so that the codes come out as -1, -2, -3 and so on, which tells in each
    // slot which conversion filled it.
    bench.board.setInput(0, [&reading](u64) { return --reading * 10 / 32768.0; });
    bench.write16(0x5E, 3 << 6 | 1 << 9);

    const u32 channel = 0x500 + 0x100 * 2;
    bench.write8(0x09, 4);
    // The address of the first link must be in place before the start bit goes to the channel's
    // first register.
    bench.writeBridge(channel + 0x20, getBusAddress(ring->links[0]));
    bench.writeBridge(channel + 0x04, 1u << 31 | 1 << 19);
    bench.writeBridge(channel + 0x00, 1);
    convertTimes(bench, 1);
    EXPECT_FALSE(bench.board.isInterruptAsserted());
    // The FIFO gives two bytes a sample, but each one fills a 32-bit slot with its sign kept. Two
    // samples make the 8 bytes of the first link, whose end raises the interrupt.
    convertTimes(bench, 1);
    EXPECT_TRUE(bench.board.isInterruptAsserted());
    EXPECT_EQ(bench.readBridge(channel + 0x3C), 1u << 19);
    bench.writeBridge(channel + 0x00, 32);
    EXPECT_FALSE(bench.board.isInterruptAsserted());

    convertTimes(bench, 3); // the fifth sample overwrites the first
    EXPECT_EQ(ring->slots[0][0], -5);
    EXPECT_EQ(ring->slots[0][1], -2);
    EXPECT_EQ(ring->slots[1][1], -4);
    EXPECT_EQ(bench.board.getDMARequest(2), 0u);
    // Stops the channel: the next sample stays in the FIFO as a request of two bytes. Only after
    // this may the ring be freed.
    bench.writeBridge(channel + 0x00, 4);
    convertTimes(bench, 1);
    EXPECT_EQ(ring->slots[0][1], -2);
    EXPECT_EQ(bench.board.getDMARequest(2), 2u);
    _memDelete(ring);
}
