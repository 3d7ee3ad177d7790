// The opened board: what its construction does and undoes, and the register sequences over it.
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/board/board.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvp/tDeviceInfoPrimitive.h"
#include "source/qvtarvrlp/dravik/selectDma.h"
#include "source/qvtarvrlp/dravik/tDravikHelper.h"
#include "source/qvtarvrlp/dravik/tZALTChannel.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <gtest/gtest.h>

#include <set>

using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;
using namespace nQVUJP100;

namespace {
// The board's own bus, which refuses some windows and counts what is open.
struct tWatchedBus : iBus {
    // Holds a reference to the wrapped bus, which must outlive this object.
    explicit tWatchedBus(iBus& real) : real(real) {}
    tWindow openWindow(u32 space, u32 target, u32 offset, u32 length, i32* status) override
    {
        // Only the offset is compared, not the space or the target. A refused window comes back as
        // 0 with the status untouched, so the caller has nothing but the empty handle to go by.
        if (refused.contains(offset)) return 0;
        ++openWindows;
        return real.openWindow(space, target, offset, length, status);
    }
    tWindow openResource(u32 tag, i32* status) override
    {
        ++openWindows;
        return real.openResource(tag, status);
    }
    void releaseWindow(tWindow* window) override
    {
        // The handle is tested before the real bus gets the pointer, since that call may change
        // it. A handle of 0, as a refused window leaves behind, does not lower the count, so
        // openings and releases stay balanced.
        openWindows -= *window != 0;
        real.releaseWindow(window);
    }
    // The unnamed last argument is dropped in all six accessors, so the real bus is called without
    // it.
    u8 read8(tWindow w, u32 offset, u32) override { return real.read8(w, offset); }
    u16 read16(tWindow w, u32 offset, u32) override { return real.read16(w, offset); }
    u32 read32(tWindow w, u32 offset, u32) override { return real.read32(w, offset); }
    void write8(tWindow w, u32 offset, u8 value, u32) override { real.write8(w, offset, value); }
    void write16(tWindow w, u32 offset, u16 value, u32) override { real.write16(w, offset, value); }
    void write32(tWindow w, u32 offset, u32 value, u32) override { real.write32(w, offset, value); }
    void flushPostedWrites(i32* status) override { real.flushPostedWrites(status); }
    void runAtomic(iBusAtomicOperation& operation, i32* status) override
    {
        real.runAtomic(operation, status);
    }
    u32 registerInterrupt(u32 order, u32 identifier, iBusInterruptResolver* primary,
                          iBusInterruptResolver* secondary, i32* status) override
    {
        return real.registerInterrupt(order, identifier, primary, secondary, status);
    }
    void unregisterInterrupt(u32* handle, i32* status) override { real.unregisterInterrupt(handle, status); }
    i32 acquireDMAChannel(i32* status) override { return real.acquireDMAChannel(status); }
    void releaseDMAChannel(i32 channel) override { real.releaseDMAChannel(channel); }

    iBus& real;
    std::set<u32> refused; // offsets
    i32 openWindows = 0;
};

struct tWatchedNode : iDeviceNode {
    // The real bus is fetched once, straight from the real node, so this fetch does not show in
    // busHolders.
    explicit tWatchedNode(iDeviceNode& real) : real(real), bus(*real.getBus(nullptr)) {}
    u32 getNumber(u32 property, i32* status) override { return real.getNumber(property, status); }
    u32 getTag(u32 property, i32* status) override { return real.getTag(property, status); }
    bool getGUID(tGUID& guid, i32* status) override { return real.getGUID(guid, status); }
    // Code that climbs from this node to look for a bridge finds none.
    iDeviceNode* getParent() override { return nullptr; }
    iBus* getBus(i32*) override
    {
        // Only a bus that was really handed out is counted. A caller that releases after getting
        // null would drive the count to -1, which the tests would see, as they expect exactly 0.
        busHolders += hasBus;
        return hasBus ? &bus : nullptr;
    }
    void releaseBus(iBus** held) override
    {
        --busHolders;
        *held = nullptr;
    }

    iDeviceNode& real;
    // Held by value, so a bus pointer handed out is good only while this node lives. An opened
    // board has to be closed before its watched node goes out of scope.
    tWatchedBus bus;
    bool hasBus = true;
    i32 busHolders = 0;
};

struct BoardBus : testing::Test {
    BoardBus() { record.bus = &busCaps; }
    // A derived fixture's members are destroyed before this runs, so a bus opened by Sequences is
    // closed while its node still exists. The model in board outlives the removal, because members
    // go after the destructor body.
    ~BoardBus() override { nSimulation::removeBoard(node); }

    std::unique_ptr<tDravikBus> open(iDeviceNode& opened)
    {
        // Errors land in the fixture's status and the returned pointer is never null, so callers
        // must check the status and not the pointer.
        return std::make_unique<tDravikBus>(opened, record, tGUID{}, status);
    }

    // Declared before node, whose initializer registers the address of this model.
    tSimulatedBoard board{kModelQ318, blankEEPROM()};
    iDeviceNode* node = nSimulation::addBoard({.key = 3, .model = &board});
    tStatus2 status;
    // With a count of 3 the valid channels are 0 to 2, which is why channel 3 is expected to be
    // missing below.
    tBusCaps busCaps{.kind = kBusPCI, .accessories = {}, .dmaChannelCount = 3};
    tDeviceCapabilityRecord record{};
};

TEST_F(BoardBus, AnOpenedBoardHasItsPartsAndGivesThemBack)
{
    tWatchedNode watched(*node);
    watched.bus.refused = {0x600};
    std::unique_ptr<tDravikBus> bus = open(watched);
    // Losing the window of one DMA channel is no error of the opening; only that channel is
    // absent.
    ASSERT_EQ(status.code, 0);
    EXPECT_TRUE(bus->getDMAChannel(0) && bus->getDMAChannel(2));
    EXPECT_FALSE(bus->getDMAChannel(1)) << "its window was refused";
    EXPECT_FALSE(bus->getDMAChannel(3));
    board.clearWrites();
    bus->getDMAChannel(2)->write(dmaCommand.stop, 1, status);
    // The value 1 for the stop field goes out as 4, so the field sits at bit 2. Channel 2 has its
    // registers from 0x700, and the count overridden next is at 0x18 from there.
    EXPECT_EQ(board.lastWrite(0x700, tBusSpace::bridge), 4u);
    board.overrideRead(
        0x718, 32, [] { return 40; }, tBusSpace::bridge);
    EXPECT_EQ(bus->getDMAChannel(2)->readBack(dmaTransferCount, status), 40u);
    bus->getDMAChannel(2)->readBack(status);
    // The override still answers 40 at 0x718, yet the kept count is 0 after the read back of the
    // whole channel.
    EXPECT_EQ(bus->getDMAChannel(2)->get(dmaTransferCount), 0u) << "a reset channel has counted nothing";
    // Channels 0 and 2 hold one window each and one more belongs to the rest of the board. The
    // refused window was never counted.
    EXPECT_EQ(watched.bus.openWindows, 3);
    bus.reset();
    EXPECT_EQ(watched.bus.openWindows, 0);
    EXPECT_EQ(watched.busHolders, 0);
}

TEST_F(BoardBus, WithoutAChipWindowNothingIsLeftOpen)
{
    tWatchedNode watched(*node);
    // The first round has a bus that refuses the window at offset 0, the second has no bus at all.
    // Both must end in the same error.
    for (const bool hasBus : {true, false}) {
        watched.hasBus = hasBus;
        watched.bus.refused = {0};
        // The first round leaves its error in the shared status, so it has to go before the board
        // is opened again.
        status.clear();
        // The result is dropped, so the object is destroyed at the end of this statement and the
        // counts below cover construction and destruction together.
        open(watched);
        EXPECT_EQ(status.code, -50352);
        EXPECT_EQ(watched.bus.openWindows, 0);
        EXPECT_EQ(watched.busHolders, 0);
    }
}

TEST_F(BoardBus, ABridgeOfOneVendorNeedsAnotherModeOfTheBusChip)
{
    constexpr u32 kVersion = 0x460, kMode = 0x4F0;
    constexpr struct {
        u32 version, vendor, mode;
        // Empty when no write may happen. In both written cases only bits 12 to 15 differ from the
        // value read: 0x1005 becomes 0x2005 (1 to 2), and 0x12345678 becomes 0x12346678 (5 to 6).
        std::optional<u32> written;
    } kCases[] = {
        {0x40103140, 0x12D8, 0, {}}, // too early a revision
        {0x40113141, 0x12D8, 0x1005, 0x2005},
        {0x40103141, 0x12D8, 0x12345678, 0x12346678}, // stays busy
        {0x40103141, 0x1234, 0, {}},
    };
    for (const auto& it : kCases) {
        SCOPED_TRACE(testing::Message() << std::hex << it.version << " behind " << it.vendor);
        // Each case has a fresh node with its own bridge, but all share the model in board, so the
        // overrides and the write log apply to it. The node is removed at the end of the pass
        // because key 4 is used again.
        iDeviceNode* behind = nSimulation::addBoard({.key = 4, .model = &board});
        nSimulation::addBridge(*behind, it.vendor);
        u32 reads = 0;
        board.overrideRead(
            kVersion, 32, [&] { return it.version; }, tBusSpace::bridge);
        // Counts the reads and answers the same value each time, so a busy mode never clears while
        // it is polled.
        board.overrideRead(
            kMode, 32, [&] { return ++reads, it.mode; }, tBusSpace::bridge);
        board.clearWrites();
        open(*behind);
        EXPECT_EQ(board.lastWrite(kMode, tBusSpace::bridge), it.written);
        // A nonzero upper half means busy: 0x12345678 >> 16 is 0x1234, and polling gives up after
        // 11 reads but still writes. 0x1005 >> 16 is 0, so one read is enough. Without a write the
        // mode is not even read.
        EXPECT_EQ(reads, !it.written ? 0u : it.mode >> 16 ? 11u : 1u);
        nSimulation::removeBoard(behind);
    }
    // Giving up on a busy mode register is not reported as an error.
    EXPECT_EQ(status.code, 0);
}

TEST_F(BoardBus, TheSimulatedKindIsAPropertyOfTheNode)
{
    iDeviceNode* simulated = nSimulation::addBoard({.key = 4, .kind = 0x2073696D});
    tDeviceInfoRecord info;
    initDeviceInfoRecord(info, nullptr, 4, *simulated, &record, status);
    EXPECT_TRUE(info.simulated);
    // The same record is filled a second time, so the flag set by the first call has to be
    // overwritten, not just left alone.
    initDeviceInfoRecord(info, nullptr, 3, *node, &record, status);
    EXPECT_FALSE(info.simulated);
    nSimulation::removeBoard(simulated);

    // The record now describes the fixture's own node, so the removal of the simulated one does
    // not matter here.
    iSync* sync = openDeviceSync(info, status);
    ASSERT_TRUE(sync);
    tStatus2 failed;
    failed.code = -1;
    // The pointer is passed by reference and becomes null only when the sync is really closed.
    // With an error status the call does nothing, so the caller still owns the sync and must close
    // it with a good status.
    closeDeviceSync(sync, failed);
    EXPECT_TRUE(sync) << "an error keeps it open";
    closeDeviceSync(sync, status);
    EXPECT_FALSE(sync);
}

// -------------------------------------------------------------------------------------------- sequences

struct Sequences : BoardBus {
    // Width and bus space are left out, so two writes count as equal when offset and value agree.
    struct tWritten {
        u32 offset, value;
        bool operator==(const tWritten&) const = default;
        friend std::ostream& operator<<(std::ostream& out, const tWritten& it)
        {
            return out << std::hex << it.offset << " = " << it.value << std::dec;
        }
    };
    using tLog = std::vector<tWritten>;

    // What the step writes to a chip whose registers have all been written before.
    template <class Step> tLog logOf(Step&& step)
    {
        // Drops whatever earlier steps wrote, so that the log holds this step alone, in the order
        // of its writes.
        board.clearWrites();
        step();
        tLog log;
        for (const tSimulatedBoard::tWrite& it : board.writes) log.push_back({it.offset, it.value});
        return log;
    }

    Sequences()
    {
        // After this the soft copies agree with the chip, and a later flush writes only what a
        // step changes. Without it the first flush of an untouched register would add a write to
        // the expected logs.
        for (const tRegister& reg : tDravikLayout::registers)
            if (reg.access == kWritten) chip.flush(reg, status);
    }

    // Must come before chip and helper, which are references into the opened board.
    std::unique_ptr<tDravikBus> bus = open(*node);
    tDravik& chip = bus->getChip();
    tDravikHelper& helper = bus->getHelper();
};

TEST_F(Sequences, ResetsLeaveTheCounterInterruptsAlone)
{
    // All interrupt bits are set first so that the survivors show: 0x1FF is cut down to 0x140
    // (bits 6 and 8) at 0x192, and 0x7FF to 0x680 (bits 7, 9 and 10) at 0x196.
    chip.write(aiInterrupts, 0x1FF, status);
    chip.write(aoInterrupts, 0x7FF, status);
    // Configuration writes are bracketed at 0x190, by 0x10 and 0x100 for input and by 0x20 and
    // 0x200 for output. The bits at 0x104 are written one at a time, from 0x80 to 0x2000.
    EXPECT_EQ(logOf([&] { helper.resetAI(status); }),
              (tLog{{0x190, 0x01},  {0x190, 0x10},  {0x192, 0x140}, {0x104, 0x80},   {0x104, 0x100},
                    {0x104, 0x200}, {0x104, 0x400}, {0x104, 0x800}, {0x104, 0x1000}, {0x104, 0x2000},
                    {0x110, 0},     {0x108, 0},     {0x118, 0xC},   {0x11A, 0},      {0x1AE, 0},
                    {0x178, 0},     {0x19A, 0},     {0x17C, 0},     {0x17E, 0},      {0x190, 0x100}}));

    tLog expected{{0x190, 0x20},  {0x190, 2},      {0x112, 0x2000}, {0x19C, 0},     {0x112, 0},
                  {0x10A, 0},     {0x14C, 0},      {0x14E, 0},      {0x1AC, 0},     {0x18C, 0},
                  {0x184, 0},     {0x186, 0},      {0x196, 0x680},  {0x19C, 0x10},  {0x106, 8},
                  {0x106, 0x10},  {0x106, 0x80},   {0x106, 0x100},  {0x106, 0x200}, {0x106, 0x400},
                  {0x106, 0x800}, {0x106, 0x1000}, {0x106, 0x2000}};
    // Sixteen registers four apart, 0xC2 to 0xFE; the next loop covers 0xC3 to 0xCF in the same
    // way.
    for (u32 i = 0; i < 16; ++i) expected.push_back({0xC2 + 4 * i, 0});
    for (u32 i = 0; i < 4; ++i) expected.push_back({0xC3 + 4 * i, 0});
    expected.insert(expected.end(), {{0xA0, 0}, {0xA1, 1}, {0xA1, 2}, {0xA1, 4}, {0xA1, 8}, {0x190, 0x200}});
    EXPECT_EQ(logOf([&] { helper.resetAO(status); }), expected);
}

TEST_F(Sequences, TimersAreLoadedBeforeTheyChangeRegisters)
{
    // The counts 99 and 199 go in unchanged, and the load command at 0x110 follows only after
    // both.
    EXPECT_EQ(
        logOf([&] { helper.loadAIScanTimer(99, 199, false, 6, status); }),
        (tLog{{0x190, 0x10}, {0x11C, 99}, {0x120, 199}, {0x110, 0x200}, {0x11A, 0xE0}, {0x190, 0x100}}));
    // Builds on the 0xE0 that the scan timer left at 0x11A. Bit 9 is added for the load command
    // (0x2E0) and is replaced by bit 8 afterwards (0x1E0), so swapping these two calls would
    // change the log.
    EXPECT_EQ(logOf([&] { helper.loadAIConvertTimer(9, 19, true, 1, status); }), (tLog{{0x190, 0x10},
                                                                                       {0x12C, 9},
                                                                                       {0x130, 19},
                                                                                       {0x11A, 0x2E0},
                                                                                       {0x110, 0x800},
                                                                                       {0x11A, 0x1E0},
                                                                                       {0x190, 0x100}}));
    EXPECT_EQ(logOf([&] { helper.loadAIRepeatCounter(3, status); }),
              (tLog{{0x190, 0x10}, {0x180, 3}, {0x110, 0x80}, {0x190, 0x100}}));
    EXPECT_EQ(logOf([&] {
                  // Here counts go in less one, and 0x150 is used twice: the delay of 2 as 1,
                  // then, after the command at 0x112, the period of 100 as 99. Writing the period
                  // first would make it the delay.
                  helper.programAOUpdateInterval({.updateSelectA = 1,
                                                  .updateSelectAFlag = 0,
                                                  .updateSelectB = 28,
                                                  .updateSelectBFlag = 0,
                                                  .period = 100,
                                                  .periodFlag = 1,
                                                  .initialDelay = 2},
                                                 status);
              }),
              (tLog{{0x190, 0x20},
                    {0x10A, 0x800},
                    {0x14C, 0xF00},
                    {0x150, 1},
                    {0x112, 0x200},
                    {0x150, 99},
                    {0x154, 1},
                    {0x190, 0x200}}));
}

TEST_F(Sequences, LaterPassesHaveALengthOfTheirOwn)
{
    const auto counts = [&](bool continuous, u32 first, u32 later) {
        return logOf([&] { helper.programAOCounts(continuous, first, later, 4, status); });
    };
    // All counts go in less one: 4 as 3, 50 as 49, 20 as 19. The later length is written after the
    // 0x80 command, so it does not replace the first.
    EXPECT_EQ(counts(false, 50, 20), (tLog{{0x190, 0x20},
                                           {0x158, 3},
                                           {0x112, 0x20},
                                           {0x160, 49},
                                           {0x112, 0x80},
                                           {0x160, 19},
                                           {0x190, 0x200}}));
    // A later length of 0 writes no second count, which less one would wrap around. 0x158 is
    // missing because it still holds the 3 of the call before, so the order of these calls
    // matters.
    EXPECT_EQ(counts(false, 60, 0),
              (tLog{{0x190, 0x20}, {0x112, 0x20}, {0x160, 59}, {0x112, 0x80}, {0x190, 0x200}}));
    // A continuous output ignores the later length, although 20 is passed.
    EXPECT_EQ(counts(true, 70, 20),
              (tLog{{0x190, 0x20}, {0x14C, 2}, {0x112, 0x20}, {0x160, 69}, {0x112, 0x80}, {0x190, 0x200}}));
}

TEST_F(Sequences, ArmingWaitsForTheEngine)
{
    EXPECT_EQ(logOf([&] { helper.armAO(true, true, status); }),
              (tLog{{0x18C, 4}, {0x18C, 0}, {0x112, 0x540}}));
    board.faults.aoEngineBusy = true;
    // With the second flag false the engine is neither started through 0x18C nor waited for, so a
    // busy engine goes unnoticed.
    EXPECT_EQ(logOf([&] { helper.armAO(true, false, status); }), (tLog{{0x112, 0x540}}));
    EXPECT_EQ(status.code, 0);
    // The engine is started but never gets ready, so the arming write to 0x112 is held back and
    // the error is reported.
    EXPECT_EQ(logOf([&] { helper.armAO(true, true, status); }), (tLog{{0x18C, 4}, {0x18C, 0}}));
    EXPECT_EQ(status.code, -50400);
    EXPECT_EQ(status.getLine(), 599u);
    // Relies on the error that the call above left in status.
    EXPECT_TRUE(logOf([&] { helper.stopAOAtomic(status); }).empty()) << "nothing on an error status";
}

TEST_F(Sequences, DMAChannelsAreSelectedByTheirCode)
{
    // Input uses the low four bits and output the high four, and each change keeps the other half.
    // Codes are not channel numbers: channel 4 is written as 3 and channel 2 as 4.
    EXPECT_EQ(logOf([&] {
                  selectDma(chip, analogDMA.input, 4, status);
                  selectDma(chip, analogDMA.output, 2, status);
                  deselectDma(chip, analogDMA.input, status);
              }),
              (tLog{{0x9, 0x03}, {0x9, 0x43}, {0x9, 0x40}}));
    // 260 is 0x104, which would pass for channel 4 if it were cut to eight bits before the range
    // check. Each value gets its own status, so one refusal cannot hide the next.
    for (const i32 missing : {-1, 16, 260}) {
        tStatus2 refused;
        EXPECT_TRUE(logOf([&] { selectDma(chip, analogDMA.input, missing, refused); }).empty());
        EXPECT_EQ(refused.code, -50150);
    }
}
}
