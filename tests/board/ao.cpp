/*
 * Drives the analog outputs of a simulated board through its registers and checks when each update
 * goes out, which volts it brings and what the status then shows. Most tests call setUp, fill the
 * FIFO at 0xA4, then armAndStart, and let time pass with wait. The last one writes single values
 * straight to the converters.
 */
#include "tests/board/tBench.h"

// Two channels, an update each 100 us: passes and samples a pass as given.
struct tAOBench : tBench {
    tAOBench() : tBench(kModelQ318) { board.recordsOutputs = true; }

    void setUp(u32 passes, u32 first, u32 later)
    {
        // Channel 0 gets place 1 and channel 1 place 0, so the first value of each set in the FIFO
        // belongs to output 1.
        for (u32 channel = 0; channel < 16; ++channel)
            write8(0xC2 + 4 * channel, channel < 2 ? 1 - channel : 15);
        write16(0x1AC, 1 << 6);
        write32(0x158, passes - 1);
        write16(0x112, 1 << 5);
        // 0x160 and 0x150 each get two values with a command to 0x112 in between, which takes the
        // first before the second replaces it. At 50 ns a tick, 2000 ticks make the 100 us between
        // later updates.
        write32(0x160, first - 1);
        write16(0x112, 1 << 7);
        write32(0x160, later - 1);
        write32(0x150, 200 - 1); // 10 us until the first
        write16(0x112, 1 << 9);
        write32(0x150, 2000 - 1);
    }
    void armAndStart()
    {
        write16(0x112, 1 << 6 | 1 << 8 | 1 << 10);
        write16(0x10A, 1);
    }
};

TEST(AnalogOutput, finiteGenerationCountsItsPassesAndEnds)
{
    tAOBench bench;
    bench.setUp(2, 3, 2);
    for (i32 i = 0; i < 10; ++i) bench.write32(0xA4, static_cast<u32>(i % 2 ? -3200 : 3200 * (i / 2)));
    const u64 start = nSimulation::now();
    bench.armAndStart();

    bench.wait(120 * kMicrosecond);
    // The updates at 10 and 110 us are out; the third of the first pass is due at 210 us.
    EXPECT_EQ(bench.read32(0x120), 2u);
    EXPECT_EQ(bench.read32(0x124), 1u);
    EXPECT_EQ(bench.read32(0x128), 0u);
    bench.wait(1 * kMillisecond);
    EXPECT_EQ(bench.read16(0x106) & 0x12A0, 0x10A0u); // ended, FIFO empty, never dry

    ASSERT_EQ(bench.board.outputs.size(), 5u);
    for (u32 i = 0; i < 5; ++i) {
        const auto& update = bench.board.outputs[i];
        EXPECT_EQ(update.time, start + (10 + 100 * i) * kMicrosecond);
        EXPECT_DOUBLE_EQ(update.values[0], -1); // the channels go out in the order that was set
        EXPECT_DOUBLE_EQ(update.values[1], i);
    }
}

TEST(AnalogOutput, dryFIFOKeepsTheOutputsAndInterrupts)
{
    tAOBench bench;
    bench.setUp(1, 100, 100);
    bench.write16(0x176, 1 << 15);
    bench.write16(0x196, 1 << 5);
    for (u32 i = 0; i < 3; ++i) bench.write32(0xA4, 16000); // one set and a half
    bench.armAndStart();
    bench.wait(50 * kMicrosecond);
    EXPECT_FALSE(bench.board.isInterruptAsserted());
    bench.wait(100 * kMicrosecond);
    EXPECT_TRUE(bench.board.isInterruptAsserted());
    EXPECT_DOUBLE_EQ(bench.board.getOutput(0), 5);
    bench.write16(0x112, 1 << 13);
    bench.write16(0x106, 1 << 13);
    EXPECT_FALSE(bench.board.isInterruptAsserted());
}

TEST(AnalogOutput, periodChangesWithTheNextUpdate)
{
    tAOBench bench;
    bench.setUp(1, 100, 100);
    bench.write16(0x14E, 1 << 13); // go round
    bench.write32(0xA4, 1);
    bench.write32(0xA4, 2);
    bench.armAndStart();
    bench.wait(20 * kMicrosecond);
    bench.write32(0x154, 200 - 1);
    // The running period of 100 us still ends at 110 us; the new one of 10 us counts from there.
    bench.write16(0x10A, 1 << 7);
    EXPECT_EQ(bench.read16(0x10C) >> 6 & 1, 0u);
    bench.wait(115 * kMicrosecond); // updates at 10, 110, 120 and 130 us
    EXPECT_EQ(bench.read16(0x10C) >> 6 & 1, 1u);
    EXPECT_EQ(bench.read32(0x120), 4u);
    EXPECT_FALSE(bench.read16(0x106) >> 9 & 1);
}

TEST(AnalogOutput, convertersFollowTheirReferences)
{
    // Code 16384 is half scale. Bits from 3 up choose the reference: 2 is the 3 V on APFI 0, 4 is
    // output 0 at -2 V. Bit 0 adds 5 V, and divides takes a fifth: 5.12 becomes 1.024.
    const struct {
        u32 configuration, divides;
        double volts;
    } cases[] = {
        {0, 0, 5.12},
        {1 << 3, 0, 2.56},
        {0, 1, 1.024},
        {2 << 3 | 1, 0, 5 + 0.512 * 3},
        {4 << 3, 0, 0.512 * -2},
    };
    for (const auto& each : cases) {
        tBench bench(kModelQ325);
        bench.board.setAPFI(0, 3);
        bench.write32(0xC0, static_cast<u32>(-6400)); // output 0: -2 V
        bench.write8(0xC3 + 4, each.configuration);
        bench.write8(0x264 + 1, each.divides);
        bench.write32(0xC0 + 4, 16384);
        EXPECT_DOUBLE_EQ(bench.board.getOutput(1), each.volts) << each.configuration;
    }

    tBench pwm(kModelQ301);
    // An odd step reaches all 128 values of the low seven bits. Sample 77 is written as 256 and
    // 120 + 768 = 888.
    for (u32 sample = 0; sample < 65536; sample += 77) {
        pwm.write16(0x44, (sample >> 7) + 256);
        pwm.write16(0x48, (sample & 127) * 1564 / 1000 + 768);
        ASSERT_DOUBLE_EQ(pwm.board.getOutput(0), (sample - 32768.0) / 6400);
    }
}
