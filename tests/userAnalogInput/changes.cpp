// One task goes from one configuration to the next. It is never built anew, and nothing of the configuration
// before is left.
#include "platform/qvvunp/simulation.h"
#include "tests/userAnalogInput/tInputTask.h"

namespace {
// Takes one task through a table of changes in order. After each change the task runs twice: it is
// started, both trigger lines are pulsed 5 ms later, 40 scans are read and compared with the
// expected volts and spacing, and the task is stopped. A row sets only what it alters, so its
// expected range, volts and rate describe the state that all rows before it have built up, and
// moving a row changes what the later ones mean. A smaller test checks that settings made for all
// channels also reach channels added afterwards.
constexpr double kOnAI0 = 0.123456, kOnAI5 = -0.198765; // volts
struct tChange {
    const char* name;
    void (*apply)(tInputTask& task);
    // What the task should show after the change, not what apply sets: volts is the expected
    // reading, and range only gives the tolerance.
    double range, volts;
    double rate = 0; // 0: no sample clock
};

constexpr tChange kChanges[] = {
    {"on demand", [](tInputTask&) {}, 10, kOnAI0},
    {"sample clock", [](tInputTask& task) { task.setClock(kFinite, 1000, 40); }, 10, kOnAI0, 1000},
    {"rate", [](tInputTask& task) { task.setClock(kFinite, 50000); }, 10, kOnAI0, 50000},
    {"range", [](tInputTask& task) { task.setRange({}, 0.2); }, 0.2, kOnAI0, 50000},
    {"channel",
     [](tInputTask& task) { task.expectGood(task.setChannel(kPhysicalChannel, tWString(u"Dev1/ai5"))); }, 0.2,
     kOnAI5, 50000},
    {"interrupts", [](tInputTask& task) { task.setMechanism(kTransferByInterrupt); }, 0.2, kOnAI5, 50000},
    {"reference trigger",
     [](tInputTask& task) {
         task.expectGood(task.setTiming(kReferenceTriggerType, kDigitalEdge));
         // Of the 40 scans set further up, 10 come before the trigger and 30 after it. At 50000
         // scans a second those 10 take 0.2 ms, so they are there well before the pulse at 5 ms.
         task.expectGood(task.setTiming(kPretriggerSamples, 10u));
     },
     0.2, kOnAI5, 50000},
    {"DMA", [](tInputTask& task) { task.setMechanism(kTransferByDMA); }, 0.2, kOnAI5, 50000},
    {"start trigger in place of the reference trigger",
     [](tInputTask& task) {
         // Nothing is reset between rows, so the reference trigger would still be on if it were
         // not taken away here.
         task.expectGood(task.setTiming(kReferenceTriggerType, kNone));
         task.expectGood(task.setTiming(kStartTriggerType, kDigitalEdge));
     },
     0.2, kOnAI5, 50000},
    {"continuous, without triggers",
     [](tInputTask& task) {
         task.expectGood(task.setTiming(kStartTriggerType, kNone));
         task.setClock(kContinuous, 2000);
     },
     0.2, kOnAI5, 2000},
    {"single points", [](tInputTask& task) { task.setClock(kHardwareTimedSinglePoint, 100); }, 0.2, kOnAI5,
     100},
    {"single points, read at once", [](tInputTask& task) { task.setMechanism(kTransferImmediate); }, 0.2,
     kOnAI5, 100},
    {"on demand again",
     [](tInputTask& task) {
         task.setClock(kFinite);
         // Has to follow setClock, which sets the timing type to the sample clock.
         task.expectGood(task.setTiming(kSampleTimingType, kOnDemand));
     },
     0.2, kOnAI5},
    {"the first channel and range again",
     [](tInputTask& task) {
         task.setRange({}, 10);
         task.expectGood(task.setChannel(kPhysicalChannel, tWString(u"Dev1/ai0")));
     },
     10, kOnAI0},
};
}

TEST(AnalogInputChanges, HoldForChannelsThatComeLater)
{
    tDrivenBoard bench(kModelQ318);
    tInputTask task(u"Dev1/ai0");
    task.setClock(kFinite, 1000, 10);
    task.setMechanism(kTransferByInterrupt);
    task.expectGood(task.setChannel(kAIRequestCondition, kInputHalfFull));
    // The first turn adds ai1 to a task not yet verified, the second adds ai2 to one just
    // verified. Ten scans give 20 values from two channels, then 30 from three.
    for (const bool isVerified : {false, true}) {
        if (isVerified) task.expectGood(task.verify());
        const tWString added(isVerified ? u"Dev1/ai2" : u"Dev1/ai1");
        task.expectGood(task.create(added, kAnalogInputChannel));
        ASSERT_EQ(task.start(), 0) << task.report();
        EXPECT_EQ(task.getChannel<i32>(kAITransferMechanism, added), kTransferByInterrupt);
        EXPECT_EQ(task.read(10).size(), isVerified ? 30u : 20u) << task.report();
        task.uncommit();
    }
}

TEST(AnalogInputChanges, NeedNoNewTask)
{
    constexpr u32 kScans = 40, kPFI0 = 1, kPFI1 = 2;
    tDrivenBoard bench(kModelQ318);
    std::vector<u64> times;
    // Makes an input that answers constant volts and notes the time of each conversion, so that
    // one list serves for both spacing and channel changes.
    const auto watch = [&](double volts) {
        return [&times, volts](u64 time) {
            times.push_back(time);
            return volts;
        };
    };
    bench.board.setInput(0, watch(kOnAI0));
    bench.board.setInput(5, watch(kOnAI5));
    tInputTask task(u"Dev1/ai0");
    for (const tChange& change : kChanges) {
        SCOPED_TRACE(change.name);
        change.apply(task);
        // The second run starts after a stop with no setting changed.
        for (int run = 0; run < 2; ++run) {
            times.clear();
            ASSERT_EQ(task.start(), 0) << task.report();
            // Scheduled before the read, because the read is what waits for the samples. Both
            // lines are pulsed in every row, so rows with a trigger need no code of their own.
            const u64 trigger = nSimulation::schedule(nSimulation::now() + 5 * bench.kMillisecond, [&] {
                bench.board.pulse(kPFI0);
                bench.board.pulse(kPFI1);
            });
            const std::vector<double> values = task.read(kScans);
            // A row may be done before the pulse is due: 40 scans at 50000 a second take 0.8 ms.
            // Left in place, the pulse would go off in a later run.
            nSimulation::cancel(trigger);
            EXPECT_EQ(task.status.code, 0) << task.report();
            ASSERT_EQ(values.size(), kScans);
            // The tolerance shrinks with the range: about 0.3 mV at 10 V, but only 6 µV at 0.2 V.
            for (const double value : values) ASSERT_NEAR(value, change.volts, change.range / 32768);
            EXPECT_EQ(task.stop(), 0) << task.report();
            if (change.rate > 0) {
                // Times are in nanoseconds, so 50000 scans a second must lie 20000 apart, give or
                // take 1.
                EXPECT_NEAR(times[1] - times[0], 1e9 / change.rate, 1);
            }
        }
    }
}
