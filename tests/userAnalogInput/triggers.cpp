// Every kind of trigger that starts, marks or pauses an acquisition. What the samples show tells when it
// came.
//
// ai0 rises from -8 V to 8 V, 1 V a millisecond, again and again. So a reading is a time. APFI0 follows it up
// to 3 V and then falls as fast. PFI0 is high while ai0 goes from 2 V to 4 V.
#include "platform/qvvunp/simulation.h"
#include "tests/userAnalogInput/tInputTask.h"

#include <cmath>

namespace {
// At 10000 scans a second and 1 V a millisecond, two scans lie 0.1 V apart. The margin is a fifth
// of that, so a record that is off by a single scan fails the comparison.
constexpr double kBottom = -8.0, kTop = 8.0, kVoltsPerScan = 0.1, kMargin = 0.02;
// From 3 V on the result falls as fast as it rose: 5 V gives 1 V and 8 V gives -2 V. So a level
// such as 1 V is passed twice in a ramp, upwards at 1 V of ai0 and downwards at 5 V.
double followUntilThree(double volts)
{
    return volts < 3 ? volts : 6 - volts;
}

struct tTriggerBench : tDrivenBoard {
    // The board asks these functions for a voltage at a given time, and they read begin through
    // this pointer. A later change of begin thus moves both signals at once, and the bench has to
    // stay where it was built.
    tTriggerBench() : tDrivenBoard(kModelQ318)
    {
        board.setInput(0, [this](u64 time) { return getVolts(time); });
        board.setAPFI(0, [this](u64 time) { return followUntilThree(getVolts(time)); });
    }
    ~tTriggerBench() { rest(); }

    // Times are in nanoseconds, so 1e-6 turns them into milliseconds, which count as volts here.
    // At 18 ms after begin, fmod leaves 2 of the 16 V of a ramp and the result is -6 V. Before
    // begin the voltage stays at the bottom.
    double getVolts(u64 time) const
    {
        return time < begin ? kBottom : kBottom + std::fmod((time - begin) * 1e-6, kTop - kBottom);
    }
    void rest() // all signals as low as they get
    {
        // The pending edge goes first. If it stayed, it would raise the line again in the middle
        // of the next case and schedule its own successor.
        nSimulation::cancel(nextEdge);
        board.setPFI(1, 0);
        begin = ~0ull;
    }
    // The ramps start 5 ms ahead, so a task that was started just before still sees the signals at
    // rest. The line rises 10 ms into the ramp, when ai0 has come from -8 V to 2 V.
    void beginRamps()
    {
        begin = nSimulation::now() + 5 * kMillisecond;
        setLineAt(begin + 10 * kMillisecond, 1);
    }

private:
    // Each edge schedules the opposite one: 2 ms after a rise and 14 ms after a fall, together the
    // 16 ms of a ramp. The next time is reckoned from the planned time of this edge, so the line
    // keeps in step with ai0. One edge is pending at a time, and nextEdge has its number for
    // rest().
    void setLineAt(u64 time, u32 level)
    {
        nextEdge = nSimulation::schedule(time, [=, this] {
            board.setPFI(1, level);
            setLineAt(time + (level ? 2 : 14) * kMillisecond, !level);
        });
    }

    // The largest u64 stands for ramps that have not begun, as every real time is smaller.
    u64 begin = ~0ull, nextEdge = 0;
};

// Triggers have the same attributes, but for their ids.
struct tTriggerIDs {
    // One set of places serves all three triggers, so that set() can fill any of them. What a
    // place takes may differ: polarity is an edge for start and reference, but a level for pause.
    i32 type, line, polarity, source, slope, level, windowSource, windowCondition, top, bottom, hysteresis;
};
constexpr tTriggerIDs kStart{
    kStartTriggerType,         kStartTriggerDigitalSource,   kStartTriggerDigitalEdge,
    kStartTriggerAnalogSource, kStartTriggerSlope,           kStartTriggerLevel,
    kStartTriggerWindowSource, kStartTriggerWindowCondition, kStartTriggerWindowTop,
    kStartTriggerWindowBottom, kStartTriggerHysteresis};
constexpr tTriggerIDs kReference{
    kReferenceTriggerType,         kReferenceTriggerDigitalSource,   kReferenceTriggerDigitalEdge,
    kReferenceTriggerAnalogSource, kReferenceTriggerSlope,           kReferenceTriggerLevel,
    kReferenceTriggerWindowSource, kReferenceTriggerWindowCondition, kReferenceTriggerWindowTop,
    kReferenceTriggerWindowBottom, kReferenceTriggerHysteresis};
constexpr tTriggerIDs kPause{
    kPauseTriggerType,         kPauseTriggerDigitalSource,   kPauseTriggerDigitalLevel,
    kPauseTriggerAnalogSource, kPauseTriggerSlope,           kPauseTriggerLevel,
    kPauseTriggerWindowSource, kPauseTriggerWindowCondition, kPauseTriggerWindowTop,
    kPauseTriggerWindowBottom, kPauseTriggerHysteresis};

struct tTrigger {
    const char* name;
    // The type decides what the condition means: an edge of the line, a slope, a side of the
    // level, or a way to meet the window.
    i32 type, condition;
    double level, bottom; // or the top of a window
    const char16_t* source = u"APFI0";
};

// Writes just the attributes that belong to the type of the trigger. The tests pass one task
// through many rows, so attributes of another type keep what an earlier row gave them. The
// hysteresis is left to the caller.
void set(tInputTask& task, const tTriggerIDs& ids, const tTrigger& trigger)
{
    task.expectGood(task.setTiming(ids.type, trigger.type));
    if (trigger.type == kDigitalEdge || trigger.type == kDigitalLevel) {
        task.expectGood(task.setTiming(ids.line, tWString(u"PFI0")));
        task.expectGood(task.setTiming(ids.polarity, trigger.condition));
    } else if (trigger.type == kAnalogWindow) {
        // For a window, level is the top edge and bottom the lower one; for a plain level, bottom
        // goes unused.
        task.expectGood(task.setTiming(ids.windowSource, tWString(trigger.source)));
        task.expectGood(task.setTiming(ids.windowCondition, trigger.condition));
        task.expectGood(task.setTiming(ids.top, trigger.level));
        task.expectGood(task.setTiming(ids.bottom, trigger.bottom));
    } else {
        task.expectGood(task.setTiming(ids.source, tWString(trigger.source)));
        task.expectGood(task.setTiming(ids.slope, trigger.condition));
        task.expectGood(task.setTiming(ids.level, trigger.level));
    }
}

struct tEdgeCase : tTrigger {
    double volts; // of ai0 when the trigger comes
};
// The volts follow from the shape of APFI0. It falls through 1 V when ai0 is at 5 V, since 6 - 5 =
// 1. The window from 0 V to 2 V is entered at 0 V and left at 2 V while APFI0 still rises; it
// comes back into it later, but the first event counts.
constexpr tEdgeCase kEdges[] = {
    {{"rising line", kDigitalEdge, kRising, 0, 0}, 2},
    {{"falling line", kDigitalEdge, kFalling, 0, 0}, 4},
    {{"rising voltage", kAnalogEdge, kRising, 1, 0}, 1},
    {{"falling voltage", kAnalogEdge, kFalling, 1, 0}, 5},
    {{"entering a window", kAnalogWindow, kEnteringWindow, 2, 0}, 0},
    {{"leaving a window", kAnalogWindow, kLeavingWindow, 2, 0}, 2},
    {{"the channel itself", kAnalogEdge, kRising, 4, 0, u"Dev1/ai0"}, 4},
    {{"a window of the channel itself", kAnalogWindow, kLeavingWindow, 5, -5, u"Dev1/ai0"}, 5},
};
}

TEST(AnalogInputTriggers, StartWithTheFirstSample)
{
    tTriggerBench bench;
    tInputTask task(u"Dev1/ai0");
    // The 20 scans span 1.9 V. The latest trigger comes at 5 V, so its record ends at 6.9 V,
    // before the ramp falls back to -8 V, and the last value can be foretold too.
    task.setClock(kFinite, 10000, 20);
    for (const tEdgeCase& row : kEdges) {
        SCOPED_TRACE(row.name);
        // The signals must be low before the trigger is armed; a ramp left over from the row
        // before could set it off at once.
        bench.rest();
        set(task, kStart, row);
        ASSERT_EQ(task.start(), 0) << task.report();
        bench.beginRamps();
        const std::vector<double> values = task.read(20);
        ASSERT_EQ(task.status.code, 0) << task.report();
        EXPECT_NEAR(values[0], row.volts, kMargin);
        // The first value shows that the run began at its trigger, the last one that no scan was
        // lost or doubled after it.
        EXPECT_NEAR(values[19], row.volts + 19 * kVoltsPerScan, kMargin);
        task.stop();
    }
}

// Between two runs nobody sees the channel: the next one begins above the level, too, or half way back to it.
TEST(AnalogInputTriggers, WaitInEachRunForTheNextEdgeOfTheChannel)
{
    constexpr u32 kRamp = 16; // milliseconds
    // After 20 scans from 4 V a run ends near 6 V, above the level. After 100 scans it has passed
    // the top and is near -2 V. With a hysteresis of 3 V the level of 4 V goes with a lower
    // threshold of 1 V.
    struct {
        u32 scans;
        double hysteresis;
    } constexpr kCases[] = {{100, 0}, {20, 3}};
    tTriggerBench bench;
    // The ramps begin once and run on through both tasks, so the place on the ramp where a run
    // starts depends on the end of the run before and the pause after it.
    bench.beginRamps();
    for (const auto& [scans, hysteresis] : kCases) {
        tInputTask task(u"Dev1/ai0");
        task.setClock(kFinite, 10000, scans);
        set(task, kStart, {"", kAnalogEdge, kRising, 4, 0, u"Dev1/ai0"});
        task.expectGood(task.setTiming(kStart.hysteresis, hysteresis));
        // The pauses of 0 to 15 ms, in steps of 1 ms, spread the starts over the whole ramp. With
        // 20 scans, for example, a run ends near 6 V and a pause of 3 ms puts the next start near
        // -7 V.
        for (u32 pause = 0; pause < kRamp; ++pause) {
            SCOPED_TRACE(testing::Message() << scans << " scans, after " << pause << " ms");
            ASSERT_EQ(task.start(), 0) << task.report();
            const u64 begin = nSimulation::now();
            const std::vector<double> values = task.read(scans);
            ASSERT_EQ(task.status.code, 0) << task.report();
            EXPECT_NEAR(values[0], 4, kMargin);
            // From any place on the ramp the next rise through 4 V is at most 16 ms away. The
            // record then takes a millisecond for every 10 scans, and one more is slack: 27 ms for
            // 100 scans and 19 ms for 20.
            EXPECT_LT(nSimulation::now() - begin, (kRamp + scans / 10 + 1) * bench.kMillisecond);
            task.stop();
            bench.wait(pause * bench.kMillisecond);
        }
    }
}

TEST(AnalogInputTriggers, ReferenceStandsBehindThePretriggerScans)
{
    constexpr u32 kBefore = 30, kScans = 100;
    tTriggerBench bench;
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt}) {
        tInputTask task(u"Dev1/ai0");
        task.setClock(kFinite, 10000, kScans);
        task.setMechanism(mechanism);
        // Of the 100 scans 30 come from before the trigger, so values[30] is the first one at or
        // after it.
        task.expectGood(task.setTiming(kPretriggerSamples, kBefore));
        task.expectGood(task.setDevice(kInputBufferSize, kScans / 2)); // the record comes whole all the same
        for (const tEdgeCase& row : kEdges) {
            SCOPED_TRACE(row.name);
            bench.rest();
            bench.rest();
            set(task, kReference, row);
            ASSERT_EQ(task.start(), 0) << task.report();
            // With 5 ms of rest still to come, about 50 scans are taken before the ramp even
            // begins, more than the 30 that have to precede the trigger.
            bench.beginRamps();
            const std::vector<double> values = task.read(kScans);
            ASSERT_EQ(task.status.code, 0) << task.report();
            // The trigger has to lie between scans 29 and 30. For one at 2 V the former is below
            // 2.02 V and the latter above 1.98 V, and the step of 0.1 V between them shows that
            // nothing is missing at the seam. Later scans are not compared, because the ramp may
            // start anew there: 70 scans after 5 V would be 12 V.
            EXPECT_LT(values[kBefore - 1], row.volts + kMargin);
            EXPECT_GT(values[kBefore], row.volts - kMargin);
            EXPECT_NEAR(values[kBefore] - values[kBefore - 1], kVoltsPerScan, kMargin);
            task.stop();
        }
    }
}

// The ring takes no half FIFO, so the run ends long before its trigger: what it holds are other scans.
TEST(AnalogInputTriggers, DeliverNothingOfARunThatFailedBeforeThem)
{
    tDrivenBoard bench(kModelQ318);
    tInputTask task(u"Dev1/ai0");
    task.setClock(kFinite, 50000, 100);
    task.setMechanism(kTransferByInterrupt);
    task.expectGood(task.setChannel(kAIRequestCondition, kInputHalfFull));
    task.expectGood(task.setTiming(kReferenceTriggerType, kDigitalEdge));
    ASSERT_EQ(task.start(), 0) << task.report();
    // The second attempt shows that the first read does not use up the error: the scans that are
    // left behind do not come out afterwards either.
    for (int attempt = 0; attempt < 2; ++attempt) {
        EXPECT_TRUE(task.read(100).empty());
        EXPECT_EQ(task.status.code, -200222) << task.report();
    }
}

// The trigger comes after 10 ms, the last scan 7 ms later. Another thread stops the run, before the read or
// while it waits.
TEST(AnalogInputTriggers, DeliverTheWholeRecordOrNothing)
{
    constexpr u32 kBefore = 30, kScans = 100;
    struct tCase {
        u64 stopAfter; // milliseconds
        bool isWhole;
    };
    // At 5 ms the trigger has not come and at 12 ms the 70 scans behind it are not complete. A
    // stop at 18 ms comes a millisecond after the last scan, so that record alone is whole.
    constexpr tCase kCases[] = {{5, false}, {18, true}, {12, false}};
    tDrivenBoard bench(kModelQ318);
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt}) {
        tInputTask task(u"Dev1/ai0");
        task.setClock(kFinite, 10000, kScans);
        task.setMechanism(mechanism);
        set(task, kReference, {"", kDigitalEdge, kRising, 0, 0});
        task.expectGood(task.setTiming(kPretriggerSamples, kBefore));
        for (const tCase& row : kCases)
            for (const bool readerWaits : {false, true}) {
                SCOPED_TRACE(testing::Message() << mechanism << ' ' << row.stopAfter << ' ' << readerWaits);
                // The line was left high if the last trigger came, and the next run needs a rising
                // edge.
                bench.board.setPFI(1, 0);
                ASSERT_EQ(task.start(), 0) << task.report();
                const u64 trigger = nSimulation::schedule(nSimulation::now() + 10 * bench.kMillisecond,
                                                          [&] { bench.board.setPFI(1, 1); });
                // The stop has a status of its own and goes past the wrapper, whose status the
                // reading thread may be using at the same moment.
                tStatus2 ofStop;
                nSimulation::tHostThread other([&] {
                    bench.wait(row.stopAfter * bench.kMillisecond);
                    task.task.stop(ofStop);
                });
                // Joined here, the stop is over before the read begins. Otherwise the read is
                // already waiting when the stop comes.
                if (!readerWaits) other.join();
                EXPECT_EQ(task.read(kScans).size(), row.isWhole ? kScans : 0);
                EXPECT_EQ(task.status.code, row.isWhole ? 0 : -200278) << task.report();
                other.join();
                EXPECT_EQ(ofStop.code, row.isWhole ? 0 : 200010);
                // With a stop after 5 ms the edge is still pending at this point. It would raise
                // the line too early in the next run.
                nSimulation::cancel(trigger);
            }
    }
}

TEST(AnalogInputTriggers, PausesWhileItsSignalHolds)
{
    struct tCase : tTrigger {
        bool (*holds)(double volts); // of ai0
        // Opposite conditions share one function, and this flag tells on which side of it the
        // acquisition rests.
        bool pausesWhileItHolds;
    };
    constexpr auto isLineHigh = [](double volts) { return volts > 2 && volts < 4; };
    constexpr auto isAboveOne = [](double volts) { return followUntilThree(volts) > 1; };
    // APFI0 is between 0 V and 2 V twice in a ramp, while ai0 goes from 0 V to 2 V and from 4 V to
    // 6 V, so this trigger makes two pauses or two stretches of samples.
    constexpr auto isInWindow = [](double volts) {
        return followUntilThree(volts) > 0 && followUntilThree(volts) < 2;
    };
    constexpr tCase kCases[] = {
        {{"high line", kDigitalLevel, kHigh, 0, 0}, isLineHigh, true},
        {{"low line", kDigitalLevel, kLow, 0, 0}, isLineHigh, false},
        {{"above a level", kAnalogLevel, kAboveLevel, 1, 0}, isAboveOne, true},
        {{"below a level", kAnalogLevel, kBelowLevel, 1, 0}, isAboveOne, false},
        {{"inside a window", kAnalogWindow, kInsideWindow, 2, 0}, isInWindow, true},
        {{"outside a window", kAnalogWindow, kOutsideWindow, 2, 0}, isInWindow, false},
        {{"the channel itself", kAnalogLevel, kAboveLevel, 5, 0, u"Dev1/ai0"},
         [](double volts) { return volts > 5; },
         true},
    };
    tTriggerBench bench;
    tInputTask task(u"Dev1/ai0");
    task.setClock(kFinite, 10000, 300);
    for (const tCase& row : kCases) {
        SCOPED_TRACE(row.name);
        bench.rest();
        set(task, kPause, row);
        bench.beginRamps();
        // The ramps begin after 5 ms, so the task starts about 1 ms into the first one, near -7 V.
        // At rest the samples would all be -8 V, and the check below expects each to be 0.1 V
        // above the one before.
        bench.wait(6 * tDrivenBoard::kMillisecond);
        ASSERT_EQ(task.start(), 0) << task.report();
        const std::vector<double> values = task.read(300);
        ASSERT_EQ(task.status.code, 0) << task.report();
        task.stop();

        // Each time for a scan has its sample or lies in a pause; near the ends of a pause both are right.
        const auto isPaused = [&](double volts) { return row.holds(volts) == row.pausesWhileItHolds; };
        const auto getNext = [](double volts) {
            volts += kVoltsPerScan;
            return volts < kTop ? volts : volts - (kTop - kBottom);
        };
        // The walk starts at the first sample, as the run may have begun within a pause.
        double next = values[0];
        for (const double value : values) {
            // Steps through the scan times between two samples until the expected voltage meets
            // the measured one. With a high line, a sample at 2 V followed by one at 4 V makes it
            // pass 2.1 V, 2.2 V and so on, and each of them must lie in the pause. A ramp has 160
            // scan times, which bounds the search.
            for (u32 skipped = 0; std::fabs(value - next) > kMargin && skipped < 160; ++skipped) {
                ASSERT_TRUE(isPaused(next - kMargin) || isPaused(next + kMargin)) << next;
                next = getNext(next);
            }
            ASSERT_FALSE(isPaused(value - kMargin) && isPaused(value + kMargin)) << value;
            // The walk goes on from the measured value, so small deviations do not add up over 300
            // samples.
            next = getNext(value);
        }
    }
}

// A signal that wavers about the level says nothing, until it has been away from it by the hysteresis.
TEST(AnalogInputTriggers, HoldOutAgainstASignalThatWavers)
{
    constexpr u32 kScans = 15, kBefore = 5;
    constexpr double kRest = 1, kAway = -2;     // from the level, in the direction of the trigger
    constexpr double kLeaves = 5, kReturns = 7; // milliseconds
    struct tCase {
        const char* name;
        const tTriggerIDs& ids;
        i32 type, condition;
        double direction, begin; // of the samples, in milliseconds
    };
    // An edge has to wait until the signal returns from its excursion at 7 ms. A pause, which is
    // in force from the beginning, ends when the signal leaves at 5 ms, and the 1.5 ms of the 15
    // scans fit in before it returns.
    constexpr tCase kCases[] = {
        {"start, rising", kStart, kAnalogEdge, kRising, 1, kReturns},
        {"start, falling", kStart, kAnalogEdge, kFalling, -1, kReturns},
        {"reference, rising", kReference, kAnalogEdge, kRising, 1, kReturns},
        {"reference, falling", kReference, kAnalogEdge, kFalling, -1, kReturns},
        {"pause, above", kPause, kAnalogLevel, kAboveLevel, 1, kLeaves},
        {"pause, below", kPause, kAnalogLevel, kBelowLevel, -1, kLeaves},
    };
    for (const tCase& row : kCases) {
        SCOPED_TRACE(row.name);
        tDrivenBoard bench(kModelQ318);
        u64 begin = ~0ull;
        // ai0 gives the milliseconds since begin as volts, so a sample tells its own time. Until
        // begin is set, after the start of the task, the time stands at 0.
        const auto getTime = [&](u64 now) { return now < begin ? 0.0 : (now - begin) * 1e-6; };
        bench.board.setInput(0, getTime);
        bench.board.setAPFI(0, [&](u64 now) {
            const double time = getTime(now);
            const double waver = std::fmod(time, 1) < 0.5 ? 0.5 : -0.5;
            const bool isAway = time >= kLeaves && time < kReturns;
            // For a rising trigger the signal rests at 2 V, wavers between 1.5 V and 0.5 V, goes
            // to -1 V at 5 ms and returns to 2 V at 7 ms. The wavering crosses the level of 1 V
            // but stays within the hysteresis of 1 V; only the excursion goes beyond it. A falling
            // trigger sees the mirror image about 1 V.
            return 1 + row.direction * (isAway ? kAway : time > 0 && time < kLeaves ? waver : kRest);
        });
        tInputTask task(u"Dev1/ai0");
        task.setClock(kFinite, 10000, kScans);
        set(task, row.ids, {row.name, row.type, row.condition, 1, 0});
        task.expectGood(task.setTiming(row.ids.hysteresis, 1.0));
        if (&row.ids == &kReference) task.expectGood(task.setTiming(kPretriggerSamples, kBefore));
        ASSERT_EQ(task.start(), 0) << task.report();
        begin = nSimulation::now() + 2 * bench.kMillisecond;
        const std::vector<double> values = task.read(kScans);
        ASSERT_EQ(task.status.code, 0) << task.report();
        // The ids are compared by address, which works because the rows refer to the constants
        // themselves. For a reference trigger the sample to look at stands behind the 5 pretrigger
        // scans. The tolerance is one and a half scan periods.
        EXPECT_NEAR(values[&row.ids == &kReference ? kBefore : 0], row.begin, 0.15);
    }
}
