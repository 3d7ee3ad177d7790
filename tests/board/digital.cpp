/*
 * Checks the digital side of a simulated board: who drives a line, which edges are noticed, and
 * how ports are sampled or driven at each tick of a chosen clock. A test sets levels from outside
 * with setLines and setPFI, makes clocks with pulse or by routing a signal of the board, and reads
 * results from registers or from lineOutputs. Register 0x224 takes commands when written and gives
 * the state of both FIFOs when read.
 */
#include "tests/board/tBench.h"

#include <vector>

TEST(Lines, pinsShowWhoeverDrivesThem)
{
    tBench bench(kModelQ318);
    bench.board.setLines(0xFF, 0xA5);
    bench.write32(0x28, 0x0F);
    bench.write32(0x24, 0x33);
    // The board drives the low four lines, so they show 3 of 0x33; the high four show A of the
    // outside 0xA5.
    EXPECT_EQ(bench.read32(0x24), 0xA3u);

    bench.board.setPFI(0xFFFF, 0x0F00);
    bench.write16(0x172, 0x0103);
    bench.write16(0x1D0, 16 | 9 << 5); // line 0 static, line 1 pulses
    bench.write16(0x1DE, 0xFFFF);
    EXPECT_EQ(bench.read16(0x1DC), 0x0E01u);

    tBench fixed(kModelQ316);
    fixed.board.setPFI(0x3F, 0x15);
    fixed.write16(0x1D4, 16 | 16 << 5 | 16 << 10);
    fixed.write16(0x172, 0x3C0);
    fixed.write16(0x1DE, 0x140);
    EXPECT_EQ(fixed.board.getPFI(), 0x15u);
    // Until this write the upper lines stay low, whatever their direction and level say. Then bits
    // 6 and 8 of the static levels join 0x15.
    fixed.write8(0x267, 1);
    EXPECT_EQ(fixed.board.getPFI(), 0x155u);
}

TEST(Lines, changeDetectionReportsArmedEdgesAndMissedOnes)
{
    tBench bench(kModelQ318);
    bench.write32(0x240, 0x3); // rising
    bench.write32(0x244, 0x4); // falling
    bench.board.setLines(0xFF, 0x1);
    EXPECT_FALSE(bench.board.isInterruptAsserted()); // not armed

    bench.write32(0x248, 0x7);
    bench.board.setLines(0xFF, 0x4); // the only edge that counts would be a rising one
    EXPECT_EQ(bench.read32(0x240), 0u);
    bench.board.setLines(0xFF, 0x2);
    EXPECT_EQ(bench.read32(0x240), 0x6u);
    EXPECT_EQ(bench.read32(0x244), 0u);
    EXPECT_TRUE(bench.board.isInterruptAsserted());
    bench.board.setLines(0xFF, 0x0);
    bench.board.setLines(0xFF, 0x2);
    EXPECT_EQ(bench.read32(0x244), 0x2u);

    // The changes and the missed ones are acknowledged apart: the missed edge still holds the line
    // up until 0x254 is written.
    bench.write32(0x250, 0xFFFFFFFF);
    EXPECT_TRUE(bench.board.isInterruptAsserted());
    bench.write32(0x254, 0xFFFFFFFF);
    EXPECT_FALSE(bench.board.isInterruptAsserted());
}

TEST(CorrelatedDigital, inputSamplesThePortAtEachClock)
{
    tBench bench(kModelQ318);
    bench.write32(0x228, 5 | 1 << 10); // PFI4 falls
    bench.write32(0x224, 0x8);
    for (const u32 levels : {0x11, 0x22, 0x33}) {
        bench.board.setLines(0xFF, levels);
        bench.board.pulse(5);
    }
    bench.write32(0x224, 0x4);
    // Comes after the stop, so it must not add a fourth sample.
    bench.board.pulse(5);
    std::vector<u32> samples;
    while (!(bench.read32(0x224) >> 16 & 1)) samples.push_back(bench.read32(0x220));
    EXPECT_EQ(samples, (std::vector<u32>{0x11, 0x22, 0x33}));

    bench.write32(0x224, 0x8);
    // Adds the interrupt enable without ending the run that 0x8 has just started, as each write
    // only carries out the bits it sets.
    bench.write32(0x224, 0x100);
    bench.write8(0x88, 1);
    // 2047 samples fit. The next clock finds no room, and that raises the error.
    for (u32 i = 0; i < 2047; ++i) bench.board.pulse(5);
    EXPECT_FALSE(bench.board.isInterruptAsserted());
    bench.board.pulse(5);
    EXPECT_EQ(bench.read32(0x224) >> 16, 0x14u); // data, buffer error
    EXPECT_TRUE(bench.board.isInterruptAsserted());
    bench.write32(0x224, 0x8000);
    EXPECT_FALSE(bench.board.isInterruptAsserted());
}

TEST(CorrelatedDigital, isClockedByChangesThatNobodyArmed)
{
    constexpr u32 kChanges = 32 + 9;
    tBench bench(kModelQ318);
    bench.write32(0x240, 0x3); // rising
    bench.write32(0x228, kChanges);
    bench.write32(0x224, 0x8);
    for (const u32 levels : {1, 3, 2, 4}) bench.board.setLines(0xFF, levels);
    EXPECT_EQ(bench.read32(0x220), 1u);
    EXPECT_EQ(bench.read32(0x220), 3u);
    EXPECT_EQ(bench.read32(0x224) >> 16 & 1, 1u) << "no more";
    EXPECT_EQ(bench.read32(0x240), 0u);
}

// The updates of the analog outputs leave the board over PFI5 and KLAV6, and come back from there.
TEST(Lines, leadTheBoardsSignalsOutAndIn)
{
    // As a clock source a PFI line has its number plus one. In 0x1D2 the numbers choose what a
    // line puts out, so 5 there is the update signal and not PFI4.
    constexpr u32 kUpdate = 5, kPFI5 = 6, kKLAV6 = 17;
    tBench bench(kModelQ318);
    bench.write16(0x1D2, kUpdate << 10);
    bench.write16(0x1A0, kUpdate << 8);
    // Empties the FIFO, so nothing from an earlier call is counted, then sets off three updates by
    // hand and counts the samples they clocked.
    const auto countSamples = [&](u32 clock) {
        bench.write32(0x224, 0x20); // empty
        bench.write32(0x228, clock);
        bench.write32(0x224, 0x8);
        for (u32 i = 0; i < 3; ++i) bench.write16(0x112, 1 << 0);
        u32 samples = 0;
        for (; !(bench.read32(0x224) >> 16 & 1); ++samples) bench.read32(0x220);
        return samples;
    };
    EXPECT_EQ(countSamples(kPFI5), 0u) << "no output yet";
    bench.write16(0x172, 1 << 5);
    bench.write16(0x174, 1 << 14);
    EXPECT_EQ(countSamples(kPFI5), 3u);
    EXPECT_EQ(countSamples(kKLAV6), 3u);

    bench.write16(0x14C, kPFI5 << 11); // the outputs wait for themselves
    bench.write16(0x112, 1 << 6 | 1 << 8 | 1 << 10);
    bench.write16(0x10A, 1);
    // Each update now comes back as the clock of the updates. Exactly three samples show that this
    // doesn't set off further ones.
    EXPECT_EQ(countSamples(kPFI5), 3u);
}

TEST(CorrelatedDigital, outputRepeatsWhatTheFIFOHolds)
{
    tBench bench(kModelQ318);
    bench.board.recordsOutputs = true;
    bench.write32(0x28, 0xFF);
    bench.write32(0x234, 0xFF);
    // Bit 8 makes the FIFO go round; the frequency test below leaves it out and runs dry.
    bench.write32(0x22C, 5 | 1 << 8); // PFI4
    for (const u32 sample : {1, 2, 3}) bench.write32(0x220, sample);
    bench.write32(0x224, 0x2);
    std::vector<u32> levels;
    for (u32 i = 0; i < 7; ++i) bench.board.pulse(5);
    for (const auto& output : bench.board.lineOutputs) levels.push_back(output.levels);
    EXPECT_EQ(levels, (std::vector<u32>{1, 2, 3, 1, 2, 3, 1}));
    EXPECT_EQ(bench.read32(0x224) & 0x1F, 0x4u); // neither empty nor dry
}

// It runs only for those who listen, so its first period begins with them.
TEST(CorrelatedDigital, outputDrivesItsLinesFromTheFrequencyOutput)
{
    constexpr u32 kFrequency = 10, kPFI4 = 5;
    tBench bench(kModelQ318);
    bench.board.recordsOutputs = true;
    bench.write32(0x28, 0xFF);
    bench.write32(0x24, 0xF0);
    // The FIFO drives the low four lines only, so the static 0xF0 stays in all the levels read
    // below.
    bench.write32(0x234, 0x0F);
    bench.write16(0x1D2, kFrequency << 5);
    bench.write16(0x172, 1 << 4);
    bench.write16(0x170, 10 | 1 << 14 | 1 << 15); // 10 kHz
    // The same signal is taken once inside the board and once by way of the PFI4 pin, with the
    // same timing expected.
    for (const u32 clock : {32 + kFrequency, kPFI4}) {
        bench.board.lineOutputs.clear();
        for (const u32 sample : {0x01, 0x02, 0x03}) bench.write32(0x220, sample);
        bench.write32(0x224, 0x80000); // the first one at once
        EXPECT_EQ(bench.board.getLines(), 0xF1u);

        bench.write32(0x22C, clock);
        bench.write32(0x224, 0x2);
        const u64 start = nSimulation::now();
        bench.wait(250 * kMicrosecond);
        // The three are the one put out at once and those at 100 and 200 us.
        ASSERT_EQ(bench.board.lineOutputs.size(), 3u);
        EXPECT_EQ(bench.board.lineOutputs[2].time, start + 200 * kMicrosecond);
        EXPECT_EQ(bench.board.getLines(), 0xF3u);
        EXPECT_EQ(bench.read32(0x224) & 0x1F, 0x05u);
        bench.wait(100 * kMicrosecond);
        EXPECT_EQ(bench.read32(0x224) & 0x1F, 0x15u); // ran dry, the lines stay
        EXPECT_EQ(bench.board.getLines(), 0xF3u);
        // Stops the output and clears its state, so the second round starts without the dry bit of
        // the first.
        bench.write32(0x224, 0x1);
        bench.write32(0x224, 0x10);
    }
}
