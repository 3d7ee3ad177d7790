// What a user asks for on the outputs of each board model leaves the board.
#include "tests/userAnalogOutput/tOutputBench.h"

#include <algorithm>

using namespace nQVBEVA100;

namespace {
// Leaves the models that have analog outputs or, if asked, those whose outputs can be clocked as
// well. A divisor of 0 marks outputs without a clock. The test for a missing ao comes first, as
// the divisor is read through it.
std::vector<const tDeviceCapabilityRecord*> getModels(bool clockedOnly)
{
    std::vector<const tDeviceCapabilityRecord*> models = getRecords();
    std::erase_if(models, [&](const tDeviceCapabilityRecord* model) {
        return !model->ao || (clockedOnly && model->ao->minimumUpdateDivisor == 0);
    });
    return models;
}
// GoogleTest accepts only letters, digits and underscores in these names, hence the plain form of
// the model name.
const auto kNameOfModel = [](const auto& info) { return plainNameOf(*info.param); };

struct Outputs : testing::TestWithParam<const tDeviceCapabilityRecord*> {
    // The bench has to stand before count, since members are initialised in this order and count
    // is read from the model of the bench.
    tOutputBench bench{modelOf(*GetParam())};
    const u32 count = bench.model.aoChannels;
};
INSTANTIATE_TEST_SUITE_P(Of, Outputs, testing::ValuesIn(getModels(false)), kNameOfModel);

TEST_P(Outputs, TakeSingleValues)
{
    const auto task = bench.makeTask(count);
    const std::vector<double> values = bench.makeSine(8, count);
    for (u32 i = 0; i < 8; ++i) {
        // One scan has a value for each channel: with two channels, scan 3 is made of values 6 and
        // 7. The end is formed by adding count to a pointer, because an index of (i + 1) * count
        // would lie outside the vector for the last scan.
        const std::vector<double> scan(&values[i * count], &values[i * count] + count);
        ASSERT_EQ(task->write(scan), 0) << task->report();
        for (u32 channel = 0; channel < count; ++channel)
            EXPECT_NEAR(bench.board.getOutput(channel), scan[channel], bench.tolerance);
    }
    // A value 10 % above the upper limit is refused, and the output keeps what the last good
    // write, scan 7, has put there.
    EXPECT_EQ(task->write(std::vector(count, 1.1 * bench.high)), -200077) << "outside the limits";
    EXPECT_NEAR(bench.board.getOutput(0), values[7 * count], bench.tolerance);
}

using ClockedOutputs = Outputs;
// The alias gives the same fixture a second suite name, so these tests can run on the shorter list
// of models with a clock.
INSTANTIATE_TEST_SUITE_P(Of, ClockedOutputs, testing::ValuesIn(getModels(true)), kNameOfModel);

TEST_P(ClockedOutputs, PlayWaveforms)
{
    constexpr u32 kScans = 5000; // more than the FIFO holds
    const auto task = bench.makeClockedTask(count, kFinite, 1e5, kScans);
    const std::vector<double> sine = bench.makeSine(kScans, count);
    for (u32 run = 0; run < 2; ++run) {
        // The waveform is written anew for each run, because the task is finite and the second run
        // has to play it as completely as the first.
        ASSERT_EQ(task->write(sine), 0) << task->report();
        // Cleared after the write and before the start, so that the record has just the updates of
        // this run.
        bench.board.outputs.clear();
        ASSERT_EQ(task->start(), 0) << task->report();
        EXPECT_EQ(task->waitUntilDone(), 0) << task->report();
        EXPECT_EQ(task->stop(), 0) << task->report();
        // The board notes one entry for each update of all channels, so the count is in scans.
        EXPECT_EQ(bench.board.outputs.size(), kScans);
        bench.expectWaveform(sine, count, kScans);
        // 100000 updates a second are 10000 ns apart.
        EXPECT_EQ(bench.getUpdatePeriod(), 10'000u);
    }
}

TEST_P(ClockedOutputs, RepeatAWaveformUntilTheyAreStopped)
{
    constexpr u32 kScans = 100, kRepetitions = 10;
    const std::vector<double> sine = bench.makeSine(kScans, count);
    for (const u32 onlyOnboard : {0, 1}) {
        const auto task = bench.makeClockedTask(count, kContinuous, 1e5, kScans);
        ASSERT_EQ(task->setChannel(kAOUseOnlyOnboardMemory, onlyOnboard), 0) << task->report();
        // The waveform is written once for both runs; the second has to start it again from its
        // first scan.
        ASSERT_EQ(task->write(sine), 0) << task->report();
        for (u32 run = 0; run < 2; ++run) {
            bench.board.outputs.clear();
            ASSERT_EQ(task->start(), 0) << task->report();
            // Ten repetitions of 100 scans, and one more period of 10 µs so that the last of them
            // has surely come out.
            bench.wait((kRepetitions * kScans + 1) * 10'000);
            EXPECT_EQ(task->stop(), 0) << task->report();
            bench.expectWaveform(sine, count, kRepetitions * kScans);
        }
        // The channels share the 8191 samples of onboard memory, so with four of them 2047 scans
        // fit.
        EXPECT_EQ(task->getDevice<u32>(kOnboardOutputBufferSize), 8191 / count);
    }
}

TEST_P(ClockedOutputs, FollowTheClockValueByValue)
{
    const auto task = bench.makeClockedTask(count, kHardwareTimedSinglePoint, 1e3, 1000);
    const std::vector<double> sine = bench.makeSine(10, count);
    ASSERT_EQ(task->start(), 0) << task->report();
    // Each wait must succeed in time. Its code is returned, so that the caller can stop at a
    // failure.
    const auto wait = [&] {
        task->status.clear();
        const u32 isLate = task->task.waitForNextSampleClock(1.0, task->status);
        EXPECT_EQ(isLate, 0u);
        return task->status.code;
    };
    // The first wait brings the loop into step with the clock, so that the periods measured below
    // are whole ones.
    ASSERT_EQ(wait(), 0) << task->report();
    for (u32 i = 0; i < 10; ++i) {
        const u64 before = nSimulation::now();
        const std::vector<double> scan(&sine[i * count], &sine[i * count] + count);
        ASSERT_EQ(task->write(scan), 0) << task->report();
        ASSERT_EQ(wait(), 0) << task->report();
        // From just after one clock to just after the next is 1 ms, with a tenth of it as
        // tolerance. A write that took a clock of its own would double the time.
        EXPECT_NEAR(nSimulation::now() - before, 1e6, 1e5);
        // A value has to be on the output by the clock that follows its write.
        for (u32 channel = 0; channel < count; ++channel)
            EXPECT_NEAR(bench.board.getOutput(channel), scan[channel], bench.tolerance);
    }
    EXPECT_EQ(task->stop(), 0) << task->report();
}
}
