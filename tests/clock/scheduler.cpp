// Simulated time and turns: who runs when, and what the clock shows then.
#include "platform/crt/tCriticalSection.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/thread.h"
#include "platform/qvvunp/time.h"

#include <gtest/gtest.h>

#include <atomic>
#include <memory>
#include <string>
#include <thread>
#include <vector>

using namespace nSimulation;

namespace {
// The clock counts nanoseconds. tThreadUtility::sleep takes milliseconds and
// tTimerTimeWaster::sleep nanoseconds, so in the table below a 7 moves the clock by 7,000,000 and
// a 3 by 3.
constexpr u64 kMicrosecond = 1'000, kMillisecond = 1'000'000, kSecond = 1'000'000'000;

u64 since(u64 start)
{
    return now() - start;
}

void pollUntil(u64 time)
{
    // Ends because each reading itself moves the clock by up to a microsecond; no other thread has
    // to run for that.
    while (tTimerTimebase::getCount() < time) {}
}

// Pins the price of each call. Yields and sleeps of no time still cost a microsecond, so a loop of
// them makes simulated time pass, while a register write and settle leave the clock where it is.
TEST(Clock, MovesOnlyInItsOwnCalls)
{
    const struct {
        const char* call;
        std::function<void()> make;
        u64 step;
    } cases[] = {
        {"timebase", [] { tTimerTimebase::getCount(); }, kMicrosecond},
        {"yield", [] { tThreadUtility::yield(); }, kMicrosecond},
        {"sleep of no time", [] { tThreadUtility::sleep(0); }, kMicrosecond},
        {"waste of no time", [] { tTimerTimeWaster::sleep(0, nullptr); }, kMicrosecond},
        {"register read", passRegisterRead, 100},
        {"register write", takeInterrupts, 0},
        {"settle", settle, 0},
        {"sleep", [] { tThreadUtility::sleep(7); }, 7 * kMillisecond},
        {"waste", [] { tTimerTimeWaster::sleep(3, nullptr); }, 3},
    };
    for (const auto& [call, make, step] : cases) {
        const u64 start = now();
        make();
        EXPECT_EQ(since(start), step) << call;
    }
    // The count is taken after the step: an answer from before it would lie 1000 behind now().
    const u64 count = tTimerTimebase::getCount();
    EXPECT_EQ(count, now());
}

TEST(Clock, RunsEventsAtTheirOwnTimesInOrderOfEntry)
{
    const u64 start = now();
    std::string order;
    // Enters an event that checks the clock against its own time and returns the number that
    // cancel needs. `name` and `time` are captured by value because they are gone when the event
    // runs.
    const auto note = [&](char name, u64 time) {
        return schedule(start + time, [&, name, time] {
            order += name;
            EXPECT_EQ(since(start), time);
            EXPECT_TRUE(isAtInterruptLevel());
        });
    };
    note('c', 2500);
    note('a', 300);
    const u64 cancelled = note('x', 400);
    note('b', 300);
    // At 2600 this enters two events whose times, 1 and 2, have long passed. They still run in
    // order of time and not of entry, so 'd' comes before 'e'.
    schedule(start + 2600, [&] { // both are late
        schedule(start + 2, [&] { order += 'e'; });
        schedule(start + 1, [&] { order += 'd'; });
    });
    cancel(cancelled);
    // Cancelling the same number again must change nothing.
    cancel(cancelled);

    EXPECT_EQ(tTimerTimebase::getCount(), start + 300); // a poll stops at what it should see
    EXPECT_EQ(order, "ab");
    // The full step of 1000 from 300, since the event at 400 was cancelled and the next one is due
    // at 2500.
    EXPECT_EQ(tTimerTimebase::getCount(), start + 1300);
    tThreadUtility::sleep(1);
    EXPECT_EQ(order, "abcde");
    EXPECT_EQ(since(start), 1300 + kMillisecond);
}

TEST(Clock, HoldsEverythingBackAtInterruptLevel)
{
    int events = 0, interrupts = 0, turns = 0;
    tHostThread other([&] { ++turns; });
    setInterruptSource([&] {
        EXPECT_TRUE(isAtInterruptLevel());
        ++interrupts;
    });
    const u64 start = now();
    schedule(start + 500, [&] { ++events; });
    {
        // Levels nest: the end of `inner` must not let anything through while `outer` lasts. The
        // clock itself goes on, to 1100, so the event due at 500 is overdue but held.
        tInterruptLevel outer;
        {
            tInterruptLevel inner;
            tTimerTimebase::getCount();
            passRegisterRead();
        }
        EXPECT_EQ(since(start), kMicrosecond + 100); // beyond the event
        takeInterrupts();
        settle();
        i32 status = 0;
        // A sleep is refused here with -50006, since a thread at interrupt level may not give up
        // its turn.
        tTimerTimeWaster::sleep(5, &status);
        EXPECT_EQ(status, -50006);
        EXPECT_EQ(tTimerTimeWaster::canSleepNow(), 0u);
        EXPECT_EQ(events + interrupts + turns, 0);
    }
    // Leaving the outer level runs the overdue event without a further call; interrupts and other
    // threads wait for the calls below.
    EXPECT_EQ(events, 1); // at once
    EXPECT_EQ(turns + interrupts, 0);
    takeInterrupts();
    EXPECT_EQ(interrupts, 1);
    EXPECT_EQ(turns, 0); // a write never gives up the turn
    passRegisterRead();
    EXPECT_EQ(turns, 1);
    EXPECT_EQ(tTimerTimeWaster::canSleepNow(), 1u);
    // The source refers to local counters, so it must be taken away before they go out of scope.
    setInterruptSource({});
}

TEST(Clock, GivesEachReadyThreadOneTurnPerPoll)
{
    std::string order;
    const auto body = [&](char name) {
        // `name` is copied because the parameter ends when `body` returns; `order` outlives both
        // threads and is shared.
        return [&order, name] {
            for (int round = 0; round < 3; ++round) {
                order += name;
                tThreadUtility::yield();
            }
        };
    };
    tHostThread a(body('a')), b(body('b'));
    EXPECT_EQ(order, ""); // nobody runs before the creator gives up its turn
    for (int round = 0; round < 3; ++round) {
        order += '.';
        passRegisterRead();
    }
    // After each dot the register read lets a and then b run up to its yield, and only then does
    // the creator go on. A thread that got two turns per poll would show as "aa".
    EXPECT_EQ(order, ".ab.ab.ab");
}

TEST(Clock, JumpsWhenAllWaitAndStandsWhileOneIsReady)
{
    const u64 start = now();
    std::vector<u64> wakings;
    const auto sleeper = [&](u32 ms) {
        return [&, ms] {
            tThreadUtility::sleep(ms);
            wakings.push_back(since(start) / kMillisecond);
        };
    };
    // The sleepers start out of order on purpose: the wakings must follow the deadlines 5, 700 and
    // 3000. While `busy` polls, the clock may move only by its readings; once everybody waits, it
    // jumps straight to the next deadline.
    tHostThread late(sleeper(3000)), early(sleeper(5)), middle(sleeper(700));
    tHostThread busy([&] { pollUntil(start + 6 * kMillisecond); });
    settle();
    EXPECT_EQ(since(start), 6 * kMillisecond); // only the polling thread moved it
    late.join();
    EXPECT_EQ(wakings, (std::vector<u64>{5, 700, 3000}));
}

TEST(Clock, RunsDeferredWorkInOrderBeforeReadyThreads)
{
    std::string order;
    tHostThread ordinary([&] { order += 't'; });
    // Runs at the yield below. '1' comes before the ready thread, whose 't' fits in while the
    // first work sleeps. '3' has to wait although its own work could run, because deferred work
    // keeps its order: '2' first, then '3'.
    schedule(now(), [&] {
        defer([&] {
            order += '1';
            EXPECT_FALSE(isAtInterruptLevel());
            tThreadUtility::sleep(1); // it may block, and then others run
            order += '2';
        });
        defer([&] { order += '3'; });
    });
    tThreadUtility::yield();
    EXPECT_EQ(order, "1t");
    tThreadUtility::sleep(2);
    EXPECT_EQ(order, "1t23");
}

TEST(Clock, JoinsThreadsThatHaveAndHaveNotEnded)
{
    struct tWorker : iThread {
        u32 run(void* argument) override
        {
            EXPECT_EQ(argument, nullptr);
            tThreadUtility::sleep(50);
            isDone = true;
            return 3;
        }
        bool isDone = false;
    } worker;
    i32 status = 0;
    const u64 start = now();
    tThreadController* controller = tThreadControllerFactory::create({1, &worker}, &status);
    ASSERT_NE(controller, nullptr);
    // Creating a thread does not run it; the worker gets its first turn when the creator waits in
    // join.
    EXPECT_FALSE(worker.isDone);
    controller->join(&status);
    EXPECT_TRUE(worker.isDone);
    EXPECT_EQ(since(start), 50 * kMillisecond);
    // Joining a thread that has ended returns at once and is no error.
    controller->join(&status);
    EXPECT_EQ(status, 0);
    tThreadControllerFactory::destroy(controller, &status);

    // With an error status on entry, create makes no thread and answers null.
    status = -1;
    EXPECT_EQ(tThreadControllerFactory::create({1, &worker}, &status), nullptr);
}

TEST(Clock, TakesInThreadsThatItDidNotMake)
{
    const u64 start = tTimerTimebase::getCount();
    u64 seen = 0;
    // `seen` is a plain variable. It may be read after the loop because it is written before this
    // atomic flag is set.
    std::atomic<bool> isDone = false;
    std::thread stranger([&] {
        seen = tTimerTimebase::getCount();
        tThreadUtility::sleep(1);
        isDone = true;
    });
    while (!isDone) tTimerTimebase::getCount(); // a real wait would keep the turn for ever
    EXPECT_GT(seen, start);
    stranger.join(); // it gave the turn back by ending
}

// The same program gives the same history, with any number of threads.
TEST(Clock, RepeatsExactly)
{
    const auto history = [] {
        std::vector<u64> events;
        const u64 start = now();
        tCriticalSection section;
        std::vector<std::unique_ptr<tHostThread>> threads;
        // Eight threads with 20 rounds each give the 160 entries expected below. `number` is
        // captured by value, as the loop variable moves on before the threads run.
        for (u32 number = 0; number < 8; ++number)
            threads.push_back(std::make_unique<tHostThread>([&, number] {
                for (u32 round = 0; round < 20; ++round) {
                    section.enter();
                    // Holds the lock for 0 to 3600 ns, in steps of 900, so that the threads
                    // contend in a varied pattern. Thread 2 in round 1 gives (14 + 3) % 5 * 900 =
                    // 1800.
                    tTimerTimeWaster::sleep((number * 7 + round * 3) % 5 * 900, nullptr);
                    // Packs time and thread into one number, which works because the thread number
                    // stays below 8: thread 2 at 1800 gives 14402. Two threads that swap places at
                    // the same time thus change the history, too.
                    events.push_back(since(start) * 8 + number);
                    section.leave();
                    tThreadUtility::yield();
                }
            }));
        // Destroying the threads waits for their ends. It must come before the return, since they
        // still write to `events` and use `section`.
        threads.clear();
        return events;
    };
    const auto first = history();
    EXPECT_EQ(first.size(), 160u);
    EXPECT_EQ(first, history());
}

// A clock that can never move again ends the process, so these tests expect a death. The
// "threadsafe" style runs the test anew in the child; a plain fork would carry over only the
// calling thread.
class StuckClock : public testing::Test {
protected:
    // The threads must exist in the child process, too.
    StuckClock() { GTEST_FLAG_SET(death_test_style, "threadsafe"); }
};

TEST_F(StuckClock, SaysWhoWaitsForWhom)
{
    const auto deadlock = [] {
        tCriticalSection first, second;
        first.enter();
        tHostThread other([&] {
            second.enter();
            first.enter();
        });
        // Lets the other thread take `second` and block on `first`. Without this turn the main
        // thread would get both locks and there would be no cycle.
        settle();
        second.enter();
    };
    EXPECT_DEATH(deadlock(), "stuck.*\n.*waits for the lock of thread 2\n.*waits for the lock of thread 1\n");
}

TEST_F(StuckClock, IsNotFooledByAPeriodicEvent)
{
    const auto waitBesideEvents = [](bool withDeferredWork) {
        // The function enters itself again, so it needs a name it can capture by reference, and it
        // must outlive the events that refer to it.
        std::function<void()> tick = [&] {
            // Work deferred at each tick must not count as progress either.
            if (withDeferredWork) defer([] {});
            schedule(now() + kSecond, tick);
        };
        tick();
        // 3,000,000 ms are 3000 s and must pass; the 4000 s of the next sleep must not. An event
        // each second always gives the clock somewhere to go, so the limit has to look at the
        // threads.
        tHostThread([] { tThreadUtility::sleep(3'000'000); }).join(); // long, yet within the limit
        tHostThread([] { tThreadUtility::sleep(4'000'000); }).join();
    };
    EXPECT_DEATH(waitBesideEvents(false), "stuck at 66");
    EXPECT_DEATH(waitBesideEvents(true), "stuck at 66");
}
}
