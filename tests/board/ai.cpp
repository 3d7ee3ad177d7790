#include "tests/board/tBench.h"

#include <cmath>
#include <vector>

// Sets up a scan list of grounded inputs at +-10 V, with a scan each 100 us and conversions 10 us apart.
struct tAIBench : tBench {
    explicit tAIBench(const tModel& model = kModelQ318) : tBench(model) {}

    void setUp(std::initializer_list<u32> channels, u32 scans)
    {
        write16(0x1A4, 1);
        u32 left = static_cast<u32>(channels.size());
        for (const u32 channel : channels) write16(0x5E, channel | 3 << 6 | 1 << 9 | (--left == 0) << 14);
        write16(0x17C, 19 << 7);  // own scan clock, scans end with the marked entry
        write32(0x11C, 2000 - 1); // 20 MHz ticks
        write32(0x120, 2000 - 1);
        write32(0x12C, 20 - 1);
        write32(0x130, 200 - 1);
        write32(0x124, scans - 1);
        write16(0x118, 1);
    }
    void armAndStart()
    {
        write16(0x110, 1 << 6 | 1 << 10);
        write16(0x108, 1);
    }
    std::vector<i16> readAll()
    {
        std::vector<i16> samples;
        while (!(read16(0x104) >> 12 & 1)) samples.push_back(static_cast<i16>(read16(0x1C)));
        return samples;
    }
};

TEST(AnalogInput, finiteRecordHoldsTheSignalsAtTheirConversions)
{
    tAIBench bench;
    const u64 start = nSimulation::now();
    bench.board.setInput(1, 2.5);
    bench.board.setInput(4, [start](u64 time) { return (time - start) / 1e6; }); // 1 V each ms
    bench.setUp({1, 4}, 3);
    bench.armAndStart();

    bench.wait(99 * kMicrosecond);
    EXPECT_EQ(bench.read16(0x104) & 0x1070, 0x1000u); // nothing yet, the FIFO is empty
    bench.wait(1 * kMillisecond);
    EXPECT_EQ(bench.read16(0x104) & 0x1070, 0x0070u); // scans started and ended, record ended
    EXPECT_EQ(bench.read16(0x136) >> 15, 1u);
    EXPECT_EQ(bench.read16(0x136) >> 15, 0u);

    std::vector<i16> expected;
    for (const double time : {0.111, 0.211, 0.311}) { // clock, 1 us, 10 us
        expected.push_back(8192);
        expected.push_back(static_cast<i16>(std::lround(time * 3276.8)));
    }
    EXPECT_EQ(bench.readAll(), expected);
}

TEST(AnalogInput, referenceTriggerCountsOnlyAfterThePretriggerScans)
{
    tAIBench bench;
    bench.setUp({0}, 2);
    bench.write32(0x128, 5 - 1);
    bench.write16(0x11A, 1 << 13);
    bench.write16(0x17E, 3 << 7); // PFI2, by its selector code
    bench.armAndStart();

    bench.wait(250 * kMicrosecond);
    bench.board.setPFI(4, 4); // too early: two scans
    bench.wait(500 * kMicrosecond);
    EXPECT_FALSE(bench.read16(0x104) >> 6 & 1);
    bench.board.setPFI(4, 0);
    bench.board.setPFI(4, 4); // after seven
    bench.wait(1 * kMillisecond);
    EXPECT_TRUE(bench.read16(0x104) >> 6 & 1);
    EXPECT_EQ(bench.readAll().size(), 9u);
}

TEST(AnalogInput, fullFIFOLosesSamplesAndInterrupts)
{
    tAIBench bench(kModelQ325);
    bench.board.setInput(0, -10);
    bench.setUp({0}, 1);
    bench.write16(0x118, 2); // endless
    bench.write32(0x120, 100 - 1);
    bench.write16(0x176, 1 << 11);
    bench.write16(0x192, 1 << 5);
    bench.armAndStart();

    bench.wait(100 * kMicrosecond + 2046 * 5 * kMicrosecond + 2 * kMicrosecond);
    EXPECT_FALSE(bench.board.isInterruptAsserted());
    EXPECT_TRUE(bench.read16(0x104) >> 14 & 1);
    bench.wait(5 * kMicrosecond);
    EXPECT_TRUE(bench.board.isInterruptAsserted());
    EXPECT_EQ(bench.read16(0x104) >> 10 & 3, 1u);

    bench.write16(0x110, 1 << 13);
    bench.write16(0x104, 1 << 13);
    EXPECT_FALSE(bench.board.isInterruptAsserted());
    u32 samples = 0;
    for (; !(bench.read16(0x104) >> 12 & 1); ++samples) ASSERT_EQ(bench.read32(0x1C), 0xFFFE0000u);
    EXPECT_EQ(samples, 2047u);
}

TEST(AnalogInput, signalsOutsideDriveStartScansAndConversions)
{
    tAIBench bench;
    bench.setUp({0, 1}, 2);
    bench.write16(0x17E, 1 | 1 << 15); // start: PFI0 falls
    bench.write16(0x17C, 2 | 19 << 7); // scans: PFI1
    bench.write16(0x118, 1 | 3 << 11); // conversions: PFI2
    bench.write16(0x1AE, 4 | 0 << 5);  // pause while PFI3 is low
    bench.armAndStart();               // the software start does nothing
    bench.board.pulse(2);
    EXPECT_FALSE(bench.read16(0x104) >> 5 & 1);
    bench.board.pulse(1);
    bench.board.pulse(2); // paused
    EXPECT_FALSE(bench.read16(0x104) >> 5 & 1);
    bench.board.setPFI(8, 8);
    for (u32 scan = 0; scan < 2; ++scan) {
        bench.board.pulse(2);
        bench.board.pulse(3);
        bench.board.pulse(3);
    }
    EXPECT_TRUE(bench.read16(0x104) >> 6 & 1);
    EXPECT_EQ(bench.readAll().size(), 4u);
}

// While a record runs nobody listens to its start trigger.
TEST(AnalogInput, frequencyOutputStartsEachRecord)
{
    constexpr u32 kFrequency = 10, kPFI4 = 5;
    tAIBench bench;
    bench.setUp({0}, 2);
    bench.write16(0x118, 0); // one record after the other
    bench.write16(0x17E, kPFI4);
    bench.write16(0x1D2, kFrequency << 5);
    bench.write16(0x172, 1 << 4);
    bench.write16(0x170, 10 | 1 << 14 | 1 << 15); // 10 kHz
    bench.armAndStart();
    bench.wait(1 * kMillisecond);
    EXPECT_EQ(bench.readAll().size(), 6u);
}

// Readings on demand of each kind of source: what the calibration relies on.
TEST(AnalogInput, convertsInternalSourcesOnDemand)
{
    const struct {
        const tModel& model;
        u32 entry; // channel, mode, gain
        double volts, range;
    } cases[] = {
        {kModelQ318, 0 | 1 << 6 | 2 << 9, 3, 5},      // input 0 against input 8
        {kModelQ318, 0 | 2 << 6 | 1 << 9, 3.5, 10},   // against sense
        {kModelQ318, 5 | 1 << 9, 5, 10},              // reference
        {kModelQ318, 10 | 1 << 9, 5 - 5, 10},         // reference against the PWM at 75 %
        {kModelQ318, 13 | 4 << 9, 1 - 1. / 32768, 1}, // smaller PWM, at the end of the range
        {kModelQ318, 12 | 5 << 9, 0.25, 0.5},         // smallest
        {kModelQ318, 4 | 5 << 6 | 1 << 9, -0.8, 10},  // temperature
        {kModelQ307, 5, 5, 10},
        {kModelQ301, 5 | 1 << 9, 3.75, 5},
        {kModelQ301, 14 | 1 << 9, 2.5, 5},
    };
    for (const auto& each : cases) {
        tBench bench(each.model);
        bench.board.setInput(0, 4);
        bench.board.setInput(8, 1);
        bench.board.setSense(0.5);
        bench.board.setTemperature(30);
        bench.write32(0x40, 1000 << 16 | 3000);
        bench.write16(0x110, 1); // an empty list converts nothing
        bench.write16(0x5E, each.entry);
        bench.write16(0x110, 1);
        EXPECT_EQ(static_cast<i16>(bench.read16(0x1C)), std::lround(each.volts / each.range * 32768))
            << each.entry;
        EXPECT_TRUE(bench.read16(0x104) >> 12 & 1);
    }
}

TEST(AnalogInput, analogTriggerStartsOnTheFirstEntryOfTheList)
{
    tAIBench bench;
    const u64 start = nSimulation::now();
    bench.board.setInput(0, [start](u64 time) { return time > start + kMillisecond ? 6 : -6; });
    bench.setUp({0}, 1);
    bench.write16(0x17E, 30);
    bench.write16(0x46, 768); // +5 V
    bench.write16(0x44, 512);
    bench.write8(0x8C, 0);
    bench.write16(0x17A, 4 | 1 << 3);
    bench.armAndStart();
    bench.wait(1 * kMillisecond);
    EXPECT_FALSE(bench.read16(0x104) >> 5 & 1);
    bench.wait(200 * kMicrosecond);
    EXPECT_TRUE(bench.read16(0x104) >> 6 & 1);
    EXPECT_EQ(bench.readAll(), std::vector<i16>{19661});
}
