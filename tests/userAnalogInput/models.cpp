// On every board model: each way in which samples can travel, on channels with ranges of their own.
#include "tests/support/leftovers.h"
#include "tests/support/modelOf.h"
#include "tests/userAnalogInput/tInputTask.h"

namespace {
// Puts a steady voltage on three inputs of every board model and measures it in each way of the
// table, with a new task for each way and two runs for each task. The volts come from the same
// getRange that sets the channels' ranges, so a reading scaled with a neighbour's range is far
// off. Samples are checked to within one step of the model's converter.
constexpr i32 kChosenByExpert = 0, kNoClock = 0;
struct tWay {
    const char* name;
    // A 0 in either makes measure leave that setting alone.
    i32 acquisition, mechanism;
};
constexpr tWay kWays[] = {
    {"finite, by DMA", kFinite, kTransferByDMA},
    {"finite, by interrupts", kFinite, kTransferByInterrupt},
    {"finite, at once", kFinite, kTransferImmediate},
    {"continuous, by DMA", kContinuous, kChosenByExpert},
    {"continuous, by interrupts", kContinuous, kTransferByInterrupt},
    {"single points, by DMA", kHardwareTimedSinglePoint, kChosenByExpert},
    {"single points, at once", kHardwareTimedSinglePoint, kTransferImmediate},
    {"on demand", kNoClock, kChosenByExpert},
};

struct EveryModel : testing::TestWithParam<const tDeviceCapabilityRecord*> {
    const tDeviceCapabilityRecord& record = *GetParam();
    // Made from record, so it has to stay declared after it.
    const tModel model = modelOf(record);
    static constexpr u32 kChannels = 3, kScans = 50;

    // The ranges that a channel can have, in turn, each nearly filled.
    double getRange(u32 channel) const
    {
        const tIntervalConstraintCaps& intervals = *record.ai->timing->frontEnd->intervals;
        if (!intervals.rules.empty()) return 1.0; // inputs for currents
        constexpr double kVolts[] = {5.0, 1.0, 0.2};
        return kVolts[channel % std::size(kVolts)];
    }
    // Gives 4.5, -0.9 and 0.18 V where the ranges are 5, 1 and 0.2 V. The change of sign also
    // shows up channels that are swapped where all ranges are 1.
    double getVolts(u32 channel) const { return (channel % 2 ? -0.9 : 0.9) * getRange(channel); }

    void measure(const tWay& way)
    {
        SCOPED_TRACE(way.name);
        tInputTask task(u"Dev1/ai0:2");
        for (u32 channel = 0; channel < kChannels; ++channel)
            task.setRange({task.task.getChannelName(channel)}, getRange(channel));
        if (way.acquisition != kNoClock) task.setClock(way.acquisition, 10000.0, kScans);
        if (way.mechanism != kChosenByExpert) task.setMechanism(way.mechanism);

        for (int run = 0; run < 2; ++run) {
            ASSERT_EQ(task.start(), 0) << task.report();
            const std::vector<double> values = task.read(kScans);
            EXPECT_EQ(task.status.code, 0) << task.report();
            ASSERT_EQ(values.size(), kScans * kChannels);
            for (u32 index = 0; index < values.size(); ++index) {
                // Values lie scan by scan: with three channels, index 4 is channel 1 of the second
                // scan.
                const u32 channel = index % kChannels;
                // The range reaches from -range to +range, hence one bit less: 5 V with 16 bits
                // gives 5 / 32768, about 0.15 mV.
                const double step = getRange(channel) / (1 << (model.adcBits - 1));
                ASSERT_NEAR(values[index], getVolts(channel), step) << index;
            }
            // Continuous and single-point runs have no end of their own to wait for.
            if (way.acquisition == kFinite) task.expectGood(task.waitUntilDone(100));
            EXPECT_EQ(task.stop(), 0) << task.report();
        }
    }
};
}

TEST_P(EveryModel, MeasuresInEveryWay)
{
    {
        tDrivenBoard bench(model);
        bench.board.logsWrites = false;
        for (u32 channel = 0; channel < kChannels; ++channel)
            bench.board.setInput(channel, getVolts(channel));
        for (const tWay& way : kWays) measure(way);
    }
    // Stands outside the inner block so that the bench is destroyed before leftovers are counted.
    expectNothingLeft(kDevice);
}

INSTANTIATE_TEST_SUITE_P(Table, EveryModel, testing::ValuesIn(getRecords()),
                         [](const auto& info) { return plainNameOf(*info.param); });
