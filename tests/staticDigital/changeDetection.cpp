// Samples of lines that change, read while further changes come in.
#include "platform/qvvunp/thread.h"
#include "platform/qvvunp/time.h"
#include "source/qvtarvr/dravik/dio/tChangeDetectionPrimitive.h"
#include "tests/staticDigital/tLineBench.h"

#include <cstring>

using namespace nQVUJP100;
using namespace nQVUJR100;

namespace {
// Scheduled times are in nanoseconds.
constexpr u64 kMicrosecond = 1000;
constexpr u32 kLongEnough = 10; // ms

struct tLatchedReadable final : nQVFAW100::iDigReadable {
    explicit tLatchedReadable(tImmedDigLatchingPrimitive& lines) : lines(lines) {}
    u32 read(void* destination, u32 bytes, tStatus2& status) override
    {
        u32 levels = 0;
        lines.read(~0u, &levels, status);
        // Copies out of one 32-bit word, so bytes may be 4 at the utmost. The fixture keeps to
        // this with a sample size of 4; the test with larger sizes commits but does not start.
        std::memcpy(destination, &levels, bytes);
        return bytes;
    }
    tImmedDigLatchingPrimitive& lines;
};

struct tCountingAction final : nQVDOSK110::iSchedulerAction {
    // Expects the counts 0, 1, 2 and so on without a gap, so a lost or doubled event fails at
    // once.
    void fire(u64 count, u32) override { EXPECT_EQ(count, fired++); }
    void start(tStatus2&) override { ++starts; }
    void stop(tStatus2&) override { ++stops; }
    u64 fired = 0;
    u32 starts = 0, stops = 0;
};

struct ChangeDetection : testing::Test {
    ChangeDetection()
    {
        // Watches both edges of all 32 lines, so each step of the counter in change is an event.
        settings.risingEdges = settings.fallingEdges = ~0u;
        settings.sampleSize = 4;
        actions.registerEvent(nQVDOSK110::kIsDone, status);
        bench.board.logsWrites = false;
    }
    // The shared status must end without error or warning. Tests that provoke one use a status of
    // their own or clear it before they return.
    ~ChangeDetection() override { EXPECT_EQ(status.code, 0); }

    void start()
    {
        primitive.link(settings, partners, status);
        primitive.commit(status);
        primitive.start(status);
    }
    // Undoes start in reverse order. Some tests have already stopped or uncommitted the primitive
    // when they call this, so the steps must bear being repeated.
    void stop()
    {
        primitive.stop(status);
        primitive.uncommit();
        primitive.unlink(status);
    }

    // The lines count on, now or later.
    void change()
    {
        // The lines show a running number, so a sample tells which change it belongs to.
        bench.board.setLines(~0u, ++last);
        nSimulation::takeInterrupts();
    }
    void change(u64 delay)
    {
        // last grows when the change happens, not when it is scheduled. A test that needs the
        // level in advance has to work out last + i itself.
        nSimulation::schedule(nSimulation::now() + delay, [this] { bench.board.setLines(~0u, ++last); });
    }

    u32 read(u32 count, u32* samples, tStatus2& into, const u8* mask = nullptr)
    {
        return primitive.read(count, kLongEnough, samples, mask, nullptr, into);
    }

    // The order of the members matters: status refers into the bench, readable to a primitive of
    // the bench, and partners to readable and actions. All of them must exist before they are
    // linked.
    tLineBench bench{kModelQ325};
    tStatus2& status = bench.status;
    tLatchedReadable readable{bench.dio.latchingPrimitives[0]};
    nQVDOSK110::tSoftwareActionStream actions;
    tChangeDetectionSettings settings;
    tChangeDetectionPrimitive::tPartners partners{.readable = &readable, .softwareActions = &actions};
    tPCIDravikChangeDetectionPrimitive primitive{bench.bus, bench.dio.latchingPrimitives, bench.info, status};
    u32 last = 0;
};

TEST(ChangeSnapshots, ChangesNeverTouchWhatIsBeingRead)
{
    i32 code = 0;
    tChangeSnapshots snapshots;
    // The level is first written into the target and then made visible by countChange. The other
    // way round, a reader could take a buffer that is not filled yet.
    const auto store = [&](u8 level) {
        *snapshots.getTarget() = level;
        snapshots.countChange();
    };
    // There is no buffer to write to before allocate, and none to take before the first change.
    EXPECT_EQ(snapshots.getTarget(), nullptr);
    snapshots.allocate(1, code);
    EXPECT_EQ(snapshots.takeNewest(), nullptr);

    store(1);
    const u8* reading = snapshots.takeNewest();
    store(2);
    store(3);
    // Levels 2 and 3 were stored while the first buffer was in the reader's hands, so they had to
    // go elsewhere. Level 2 was replaced by 3 before it was read.
    EXPECT_EQ(*reading, 1);
    // The loss is told together with the next sample taken, not when it happens.
    EXPECT_FALSE(snapshots.takeMissed());
    reading = snapshots.takeNewest();
    EXPECT_EQ(*reading, 3);
    EXPECT_TRUE(snapshots.takeMissed());
    EXPECT_EQ(snapshots.takeNewest(), nullptr) << "read twice";
}

// The reader takes some microseconds a sample. Whatever the pace, it sees each level at most once, in order,
// and ends with the last; levels that it did not see are told.
TEST_F(ChangeDetection, LosesAndRepeatsNothingUnderLoad)
{
    constexpr u32 kChanges = 2000;
    start();
    struct {
        u64 pace;
        // At 50 microseconds the reader must see all levels; at 150 ns it must lose at least one.
        u32 fewest, most; // levels seen
    } constexpr kCases[] = {{50'000, kChanges, kChanges},
                            {7'000, 1, kChanges},
                            {3'000, 1, kChanges},
                            {900, 1, kChanges},
                            {150, 1, kChanges - 1}};
    for (const auto& [pace, fewest, most] : kCases) {
        SCOPED_TRACE(testing::Message() << "a change each " << pace << " ns or so");
        const u32 first = last;
        u64 delay = 0, random = 1;
        for (u32 i = 0; i < kChanges; ++i) {
            // A fixed seed and a linear congruential step give the same delays in each run of the
            // test.
            random = random * 6364136223846793005 + 1442695040888963407;
            // Each gap lies between half and one and a half of the pace: for 900 ns, from 450 to
            // 1349. The delays add up from the current time, and all changes are queued before the
            // first read.
            change(delay += pace / 2 + (random >> 33) % pace);
        }

        std::vector<u32> seen;
        tStatus2 ended;
        u32 level = 0;
        while (read(1, &level, ended) == 1) {
            // Strictly greater means neither repeated nor out of order. The first level is
            // compared with the last one of the case before.
            ASSERT_GT(level, seen.empty() ? first : seen.back());
            seen.push_back(level);
        }
        // The loop ends when no change comes within the time-out.
        EXPECT_EQ(ended.code, -200474);
        EXPECT_EQ(ended.getLine(), 313u);
        ASSERT_FALSE(seen.empty());
        EXPECT_EQ(seen.back(), first + kChanges);
        // Missed is reported exactly when levels are absent. Asking also clears it for the next
        // case.
        EXPECT_EQ(primitive.takeMissed(status), seen.size() < kChanges);
        EXPECT_GE(seen.size(), fewest);
        EXPECT_LE(seen.size(), most);
    }
    stop();
}

TEST_F(ChangeDetection, ALateReaderGetsTheNewest)
{
    start();
    for (u32 i = 0; i < 5; ++i) change();
    u32 level = 0;
    constexpr u8 kMask[] = {0x0C, 0xFF, 0xFF, 0xFF};
    EXPECT_EQ(read(1, &level, status, kMask), 1u);
    EXPECT_EQ(level, 4u);
    EXPECT_TRUE(primitive.takeMissed(status));
    // Told once and then forgotten.
    EXPECT_FALSE(primitive.takeMissed(status));
    stop();
}

TEST_F(ChangeDetection, IsCountedOnWatchedLines)
{
    constexpr u32 kMissedChanges = 0x244;
    start();
    change(); // line 0 rises
    // While the override is in place the board reports a missed change, and this change must raise
    // the status count as well as the event count.
    bench.board.overrideRead(kMissedChanges, 32, [] { return 1u; });
    change(); // line 0 falls, line 1 rises
    bench.board.overrideRead(kMissedChanges, 32, {});
    EXPECT_EQ(primitive.getEventCount(status), 2u);
    EXPECT_EQ(primitive.getStatusEventCount(status), 1u);

    primitive.setRisingEdgeLines(0x1, 0, status);
    change(); // line 0 rises
    EXPECT_EQ(primitive.getEventCount(status), 2u);
    primitive.setFallingEdgeLines(0x3, 0x2, status);
    change(); // lines 0 and 1 fall, line 2 rises
    EXPECT_EQ(primitive.getEventCount(status), 3u);
    primitive.setRisingEdgeLines(~0u, 0, status);
    change();
    change(); // line 0 falls, line 1 rises
    EXPECT_EQ(primitive.getEventCount(status), 3u);
    stop();
}

TEST_F(ChangeDetection, AnnouncedAfterItWasReadIsNothingNew)
{
    const auto readNow = [&](tStatus2& into) {
        u32 level = 0;
        // Returns 0 when nothing new was there, which is not mistaken for a sample because the
        // levels start at 1.
        return primitive.read(1, 0, &level, nullptr, nullptr, into) ? level : 0;
    };
    start();
    change();
    nSimulation::settle(); // the first one is announced, the second only stored
    change();
    // The read already takes level 2, whose announcement is still to come. When that arrives in
    // settle, it must not wake the next read for the same sample.
    EXPECT_EQ(readNow(status), 2u);
    nSimulation::settle();
    tStatus2 nothing;
    EXPECT_EQ(readNow(nothing), 0u);
    EXPECT_EQ(nothing.code, -200474);
    stop();
}

TEST_F(ChangeDetection, EndsAtTheLimitOfEachRun)
{
    settings.stopAfterLimit = 1;
    settings.sampleLimit = 3;
    start();
    for (u32 run = 0; run < 2; ++run) {
        // Queues four changes although the limit is three. The read asks for five and must return
        // at the limit instead of waiting on.
        for (u32 i = 1; i <= 4; ++i) change(i * 100 * kMicrosecond);
        u32 levels[5] = {};
        EXPECT_EQ(read(5, levels, status), 3u);
        EXPECT_EQ(levels[2], last);
        EXPECT_EQ(actions.waitUntilDone(0, status), 1u);
        actions.reset();
        tStatus2 ended;
        EXPECT_EQ(read(1, levels, ended), 0u);
        EXPECT_EQ(ended.code, -200278);

        // The fourth change has to happen in this run, or it would be counted in the next one.
        tTimerTimeWaster::sleep(100 * kMicrosecond, &status.code); // one more change that nobody reads
        primitive.stop(status);
        tStatus2 toldBefore;
        // The end was told at the limit and actions was reset since. The stop must not tell it
        // again.
        EXPECT_EQ(actions.waitUntilDone(0, toldBefore), 0u);
        primitive.start(status);
    }
    EXPECT_FALSE(primitive.takeMissed(status)); // a new run does not miss the changes before it
    stop();
    EXPECT_EQ(status.code, 200010); // the third run had no change
    // The fixture demands a status of 0 at the end, so the expected warning is removed.
    status.clear();
}

TEST_F(ChangeDetection, CancelEndsAWaitingRead)
{
    start();
    // The read below has a time-out of 0xFFFFFFFF and no change to wait for, so it returns because
    // of this request. A cancel is no error: the shared status stays at 0.
    nSimulation::schedule(nSimulation::now() + kMicrosecond, [this] { primitive.requestCancel(status); });
    u32 level = 0;
    EXPECT_EQ(primitive.read(1, 0xFFFFFFFF, &level, nullptr, nullptr, status), 0u);
    stop();
}

TEST_F(ChangeDetection, StopEndsAWaitingRead)
{
    start();
    change();
    u32 levels[2] = {};
    nSimulation::tHostThread other([&] {
        tThreadUtility::sleep(1);
        primitive.stop(status);
    });
    EXPECT_EQ(primitive.read(1, 0xFFFFFFFF, levels, nullptr, nullptr, status), 1u);
    // The change from before is used up. The first read waits until the other thread stops the
    // primitive, and the second finds it stopped.
    for (u32 i = 0; i < 2; ++i) { // and those that come later do not wait
        tStatus2 outcome;
        EXPECT_EQ(primitive.read(1, 0xFFFFFFFF, levels, nullptr, nullptr, outcome), 0u);
        EXPECT_EQ(outcome.code, -200474);
    }
    other.join();
    stop();
}

TEST_F(ChangeDetection, HandsOverWhatCameBeforeAReadEndedEarly)
{
    using tEnd = void (tChangeDetectionPrimitive::*)(tStatus2&);
    constexpr struct {
        tEnd end; // null: the time-out
        i32 code;
    } kCases[] = {{nullptr, -200474},
                  {&tChangeDetectionPrimitive::stop, -200474},
                  {&tChangeDetectionPrimitive::requestCancel, 0}};
    for (const auto& [end, code] : kCases) {
        SCOPED_TRACE(end ? "ended by another thread" : "timed out");
        start();
        std::vector<u32> expected;
        for (u32 i = 1; i <= 6; ++i) {
            change(i * 100 * kMicrosecond);
            // None of the changes has happened yet, so last is still the old level and i counts
            // from there.
            expected.push_back(last + i);
        }
        nSimulation::tHostThread other([&] {
            // The six changes are over after 600 microseconds. The other thread acts at 1 ms, and
            // the time-out comes at 10 ms, so all six samples are present whatever ends the read.
            tThreadUtility::sleep(1);
            if (end) (primitive.*end)(status);
        });
        std::vector<u32> levels(10);
        tStatus2 ended;
        // Shrinks the list to the number of samples delivered, so that the comparison also checks
        // the count.
        levels.resize(read(10, levels.data(), ended));
        EXPECT_EQ(levels, expected);
        EXPECT_EQ(ended.code, code);
        other.join();
        stop();
    }
}

TEST_F(ChangeDetection, WithoutBufferOnlyCountsAndFires)
{
    settings.withoutBuffer = 1;
    for (u32 task = 0; task < 2; ++task) { // each counts from 0
        tCountingAction action;
        // The action lives for one pass. stop unlinks the primitive before it is destroyed, and
        // the next start links the new one.
        partners.schedulerAction = &action;
        start();
        for (u32 i = 0; i < 5; ++i) change();
        u32 level = 0;
        tStatus2 refused;
        EXPECT_EQ(read(1, &level, refused), 0u);
        EXPECT_EQ(refused.code, -224629);
        stop();
        // Comes after the stop and must not fire, so the count below stays at 5.
        change();
        EXPECT_EQ(action.fired, 5u);
        EXPECT_EQ(action.starts, 1u);
        EXPECT_EQ(action.stops, 1u);
    }
}

TEST_F(ChangeDetection, RefusesSamplesThatNoBoardFills)
{
    // 64 bytes are accepted and 65 refused. After a refused commit the primitive must still be
    // able to uncommit and unlink, so that the next size can be linked.
    for (const auto& [size, code] : {std::pair{64u, 0}, {65u, -50150}, {0x7FFFFFFFu, -50150}}) {
        settings.sampleSize = size;
        primitive.link(settings, partners, status);
        tStatus2 outcome;
        primitive.commit(outcome);
        EXPECT_EQ(outcome.code, code) << size;
        stop();
    }
}

TEST_F(ChangeDetection, EndsWithAnotherCommitOrAnUncommit)
{
    for (const bool isCommit : {true, false}) {
        start();
        change();
        if (isCommit)
            primitive.commit(status);
        else
            primitive.uncommit();
        change();
        // The change after the second commit or the uncommit is not counted. The run is over, and
        // whoever waits for its end is told.
        EXPECT_EQ(primitive.getEventCount(status), 1u);
        EXPECT_EQ(actions.waitUntilDone(0, status), 1u);
        actions.reset();
        stop();
    }
}

TEST_F(ChangeDetection, LeavesNoInterruptOfADeadProcess)
{
    start();
    {
        // Held through the block, so the interrupt stays asserted and is not handled.
        const nSimulation::tInterruptLevel isBusy; // the process dies before its interrupt comes
        bench.board.setLines(~0u, 1);
        EXPECT_TRUE(bench.board.isInterruptAsserted());
        // Building a new primitive on the same board has to clear the interrupt that the old one
        // left behind.
        const tPCIDravikChangeDetectionPrimitive next(bench.bus, bench.dio.latchingPrimitives, bench.info,
                                                      status);
        EXPECT_FALSE(bench.board.isInterruptAsserted());
    }
    stop();
}

TEST_F(ChangeDetection, IsNotUsableAfterAFailedConstruction)
{
    tStatus2 failed;
    failed.code = -1000;
    EXPECT_TRUE(primitive.isUsable());
    // A constructor reports failure through the status, so isUsable is how a holder of the object
    // can tell later.
    EXPECT_FALSE(tPCIDravikChangeDetectionPrimitive(bench.bus, {}, bench.info, failed).isUsable());
    EXPECT_FALSE(tPCIDravikChangeDetectionPrimitive().isUsable());
}
}
