// What a user reads: each input in volts, whatever the channels have been told, before and between runs.
#include "tests/support/allocationFailure.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tUserTask.h"

namespace {
using namespace nQVBEVA100;

// Each call of expect() is a whole run of start, one scan and stop. A test can therefore change
// channels between two calls and see whether the next run picks the change up.
struct tReadings : tUserTask {
    tReadings() = default;
    explicit tReadings(const tWString& channels) : tUserTask(channels, kAnalogInputChannel) {}

    // One scan on demand.
    void expect(const std::vector<double>& volts, double tolerance = 1e-3)
    {
        // A failed ASSERT leaves only expect(), not the test that called it. After a refused start
        // there is neither a read nor a stop.
        ASSERT_EQ(start(), 0) << report();
        const std::vector<double> values = read(1);
        EXPECT_EQ(status.code, 0) << report();
        EXPECT_EQ(stop(), 0) << report();
        // The task is stopped before this check, because a failed ASSERT returns here and would
        // otherwise leave it running. The sizes must agree since the loop indexes values by the
        // positions of volts.
        ASSERT_EQ(values.size(), volts.size());
        for (std::size_t channel = 0; channel < volts.size(); ++channel)
            EXPECT_NEAR(values[channel], volts[channel], tolerance) << channel;
    }
    // Sets the limits the user expects, not the range of the board. A limit that no range covers
    // is still accepted here and is refused by the next start, as with 11.0 further down.
    void setRange(double volts, const std::vector<tWString>& channels = {})
    {
        EXPECT_EQ(setChannel(kMinimum, -volts, channels), 0) << report();
        EXPECT_EQ(setChannel(kMaximum, volts, channels), 0) << report();
    }
};

TEST(AnalogInputReadings, AreAgainstTheReferenceThatEachChannelHas)
{
    for (const tModel& model : {kModelQ318, kModelQ325}) {
        tDrivenBoard board(model);
        board.board.setInput(0, 3.0);
        board.board.setInput(1, 4.0);
        // ai0 is measured as a pair at first, so it reads 3.0 - 0.5 = 2.5 V. ai8 has no partner of
        // its own and reads its plain 0.5 V.
        board.board.setInput(8, 0.5); // the other input of ai0
        board.board.setSense(-1.0);
        tReadings task(u"Dev1/ai0, Dev1/ai1, Dev1/ai8");
        task.expect({2.5, 4.0, 0.5});
        EXPECT_EQ(task.setChannel(kAITerminalConfiguration, kNonReferenced, {u"Dev1/ai1", u"Dev1/ai8"}), 0);
        EXPECT_EQ(task.setChannel(kAITerminalConfiguration, kReferenced, {u"Dev1/ai0"}), 0);
        // Against the sense input at -1.0 V, ai1 reads 4.0 + 1.0 = 5.0 and ai8 reads 0.5 + 1.0 =
        // 1.5. ai0 is now against ground, so the 0.5 V on input 8 no longer counts.
        task.expect({3.0, 5.0, 1.5});
    }
}

TEST(AnalogInputReadings, FollowAChangedRange)
{
    tDrivenBoard board(kModelQ318);
    board.board.setInput(0, 0.15);
    board.board.setInput(1, 4.0);
    tReadings task(u"Dev1/ai0:1");
    task.expect({0.15, 4.0});
    task.setRange(0.2, {u"Dev1/ai0"});
    // The tolerance is ten times tighter than before and holds for both channels, though only ai0
    // got the narrower range.
    task.expect({0.15, 4.0}, 1e-4);
    EXPECT_EQ(task.getChannel<double>(kAIRangeHigh, u"Dev1/ai0"), 0.2);

    // A range that the user sets reaches the committed board at once, and its scaling the next run.
    for (const double range : {1.0, 0.5, 10.0}) {
        // The ends are set one at a time, so the range is lopsided in between: on the way from 0.5
        // to 10.0 it is -0.5 to 10. Both calls must accept that.
        EXPECT_EQ(task.setChannel(kAIRangeHigh, range, {u"Dev1/ai0"}), 0) << task.report();
        EXPECT_EQ(task.setChannel(kAIRangeLow, -range, {u"Dev1/ai0"}), 0) << task.report();
        task.expect({0.15, 4.0});
        EXPECT_EQ(task.getChannel<double>(kAIRangeHigh, u"Dev1/ai0"), range);
        // ai1 keeps its range, since the change names ai0 alone.
        EXPECT_EQ(task.getChannel<double>(kAIRangeHigh, u"Dev1/ai1"), 10.0);
    }

    // The loop left the low end at -10, so this call makes both ends equal. It is still accepted;
    // the refusal comes when the low end is set again.
    EXPECT_EQ(task.setChannel(kAIRangeHigh, -10.0, {u"Dev1/ai0"}), 0) << task.report();
    EXPECT_EQ(task.setChannel(kAIRangeLow, -10.0, {u"Dev1/ai0"}), -213706) << "no range is that narrow";
    EXPECT_EQ(task.setChannel(kAIRangeHigh, 10.0, {u"Dev1/ai0"}), 0) << task.report();
    task.expect({0.15, 4.0});

    // Not while it runs.
    ASSERT_EQ(task.start(), 0);
    EXPECT_EQ(task.setChannel(kAIRangeHigh, 5.0, {u"Dev1/ai0"}), -200557);
    // The refused value must not be stored, or the next run would scale with a range that the
    // board does not have.
    EXPECT_EQ(task.getChannel<double>(kAIRangeHigh, u"Dev1/ai0"), 10.0);
    EXPECT_EQ(task.stop(), 0);
    task.expect({0.15, 4.0});
}

// A verification goes channel by channel: a later one may be refused when the first has changed already.
TEST(AnalogInputReadings, FollowAChangeThatWasVerifiedWithARefusedOne)
{
    tDrivenBoard board(kModelQ318);
    board.board.setInput(0, 0.15);
    board.board.setInput(1, 4.0);
    tReadings task(u"Dev1/ai0:1");
    task.expect({0.15, 4.0});
    task.setRange(0.2, {u"Dev1/ai0"});
    // ai0 has a valid new range while ai1 asks for more than the board can measure, so one
    // verification meets both.
    task.setRange(11.0, {u"Dev1/ai1"});
    EXPECT_EQ(task.start(), -200077);
    task.read(1);
    EXPECT_LT(task.status.code, 0);
    // Only ai1 is put right. The new range of ai0 was already seen by the refused verification,
    // and must still reach both the board and the scaling for 0.15 V to come out.
    task.setRange(10.0, {u"Dev1/ai1"});
    task.expect({0.15, 4.0});
}

TEST(AnalogInputReadings, GoOnWhileTheTaskIsVerified)
{
    tDrivenBoard board(kModelQ318);
    board.board.setInput(0, 3.0);
    tReadings task(u"Dev1/ai0");
    ASSERT_EQ(task.start(), 0) << task.report();
    // Verifying in the middle of a run must not disturb it: the read that follows still gets its
    // sample.
    EXPECT_EQ(task.verifyAgain(), 0) << task.report();
    EXPECT_NEAR(task.read(1).at(0), 3.0, 1e-3);
    EXPECT_EQ(task.stop(), 0);
    task.expect({3.0});
}

TEST(AnalogInputReadings, FollowAnotherPhysicalChannel)
{
    tDrivenBoard board(kModelQ318);
    // Input n carries n + 1 volts, so a reading tells which input was measured: 3.0 means ai2.
    for (u32 input = 0; input < 4; ++input) board.board.setInput(input, input + 1.0);
    tReadings task(u"Dev1/ai0:1");
    // Before the first verification, between runs, and after a refusal.
    EXPECT_EQ(task.setChannel(kPhysicalChannel, tWString(u"Dev1/ai2"), {u"Dev1/ai0"}), 0);
    task.expect({3.0, 2.0});
    // The channel is still addressed as Dev1/ai0, the name it was created with, whatever input is
    // behind it. The new input may be given without its device.
    EXPECT_EQ(task.setChannel(kPhysicalChannel, tWString(u"ai3"), {u"Dev1/ai0"}), 0);
    task.expect({4.0, 2.0});
    EXPECT_EQ(task.setChannel(kPhysicalChannel, tWString(u"ai2"), {u"Dev1/ai0"}), 0);
    // The change is made before the step back, and has to survive it.
    EXPECT_EQ(task.uncommit(), 0);
    task.expect({3.0, 2.0});
    EXPECT_EQ(task.setChannel(kPhysicalChannel, tWString(u"ai3"), {u"Dev1/ai0"}), 0);
    for (const char16_t* unknown : {u"Dev1/ai99", u"Dev2/ai0"}) {
        EXPECT_EQ(task.setChannel(kPhysicalChannel, tWString(unknown), {u"Dev1/ai0"}), -200170);
        // A refused input leaves the former one in place, so ai3 is still read with 4.0 V.
        task.expect({4.0, 2.0});
    }

    // The other half of a pair has no input of its own to be measured against.
    board.board.setInput(9, 0.5);
    EXPECT_EQ(task.setChannel(kPhysicalChannel, tWString(u"ai9"), {u"Dev1/ai0"}), -200077);
    // Input 9 is the other half of ai1, which now reads 2.0 - 0.5 = 1.5. The first channel stays
    // on ai3.
    task.expect({4.0, 1.5});
    EXPECT_EQ(task.setChannel(kAITerminalConfiguration, kReferenced, {u"Dev1/ai0"}), 0);
    EXPECT_EQ(task.setChannel(kPhysicalChannel, tWString(u"ai9"), {u"Dev1/ai0"}), 0) << task.report();
    task.expect({0.5, 1.5});
    // The setting is accepted by itself. That ai9 cannot be measured as a pair shows only when the
    // task starts.
    EXPECT_EQ(task.setChannel(kAITerminalConfiguration, kDifferentialPair, {u"Dev1/ai0"}), 0);
    EXPECT_EQ(task.start(), -200077);
    EXPECT_EQ(task.setChannel(kAITerminalConfiguration, kNonReferenced, {u"Dev1/ai0"}), 0);
    task.expect({0.5, 1.5});
}

TEST(AnalogInputReadings, GoThroughTheFilterOfAllChannelsOrNone)
{
    tDrivenBoard board(kModelQ325);
    board.board.setInput(0, 1.0);
    board.board.setInput(1, -1.0);
    tReadings task(u"Dev1/ai0:1");
    // One channel with the filter and one without are accepted as settings, and refused together
    // at the start.
    EXPECT_EQ(task.setChannel(kFilterEnable, 1u, {u"Dev1/ai1"}), 0) << task.report();
    EXPECT_EQ(task.start(), -200106);
    EXPECT_EQ(task.setChannel(kFilterEnable, 1u, {u"Dev1/ai0"}), 0);
    task.expect({1.0, -1.0});
}

TEST(AnalogInputReadings, AreVoltsOnInputsForCurrents)
{
    tDrivenBoard board(kModelQ316);
    board.board.setInput(0, 0.75);
    tReadings task(u"Dev1/ai0");
    // The limits from the creation do not suit this board; with -1 to 1 V it starts.
    EXPECT_EQ(task.start(), -200077);
    task.setRange(1.0);
    task.expect({0.75});
}

TEST(AnalogInputReadings, AreThoseOfTheBoardsOwnSignals)
{
    tDrivenBoard board(kModelQ318);
    tReadings task(u"Dev1/_calref_vs_aignd, Dev1/_aignd_vs_aignd");
    task.expect({5.0, 0.0}, 1e-2);
}

TEST(AnalogInputReadings, AreGoodAfterEachShortageOfMemory)
{
    tDrivenBoard board(kModelQ318);
    board.board.setInput(0, 0.4);
    const tWString input = u"Dev1/ai0";
    // Runs work on a new task for each allocation that is made to fail. work wraps in failing()
    // just the calls that should run short, so the preparation around them succeeds.
    const auto step = [&](auto&& work) {
        const u64 attempts = failEachAllocation([&](auto&& failing) {
            tReadings task;
            work(task, failing);
            EXPECT_TRUE(task.status.code == 0 || task.status.code == -50352) << task.report();
            // If the creation itself ran short there is no channel yet, and it is made up for
            // here. The task must then be as good as one that never failed.
            if (task.task.getChannelName(0).empty()) task.create(input, kAnalogInputChannel);
            task.setRange(0.5);
            task.expect({0.4});
        });
        // Guards against a case that passes only because hardly any allocation was tried.
        EXPECT_GT(attempts, 3u);
    };
    step([&](tReadings& task, auto&& failing) { failing([&] { task.create(input, kAnalogInputChannel); }); });
    step([&](tReadings& task, auto&& failing) {
        task.create(input, kAnalogInputChannel);
        failing([&] { task.verify(); });
    });
    step([&](tReadings& task, auto&& failing) {
        task.create(input, kAnalogInputChannel);
        i32 code = 0;
        // The code of the short query is not looked at. What counts is that the same query
        // afterwards gives the full name.
        failing([&] { allocating(code, [&] { task.getChannel<tWString>(kConnector, input); }); });
        EXPECT_EQ(task.getChannel<tWString>(kConnector, input), u"Connector 0");
    });
    step([&](tReadings& task, auto&& failing) { // between two runs
        task.create(input, kAnalogInputChannel);
        // A complete run comes first, so the shortage hits a change to a task that has already
        // run.
        task.expect({0.4});
        failing([&] { task.setChannel(kAIRangeHigh, 1.0); });
    });
}
}
