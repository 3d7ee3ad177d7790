// Locks and events, between threads and from interrupt level.
#include "platform/crt/tCriticalSection.h"
#include "platform/qvvunp/iSync.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/thread.h"
#include "platform/qvvunp/time.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

using namespace nSimulation;

namespace {
constexpr u32 kForever = 0xFFFFFFFF;
constexpr u64 kMillisecond = 1'000'000;
// The last two fields are the kind and the argument. In the rows for kinds 2 and 3 below, an
// argument that contains 32 gives an auto-reset event (44 = 32 + 12) and one without it a manual
// one (76 = 64 + 12).
constexpr iSync::tParam kLock{1, 0, 0}, kAutoEvent{1, 2, 44}, kManualEvent{1, 2, 12};

// Lets a unique_ptr close the object, so it is given back even when a test leaves early.
struct tClose {
    void operator()(iSync* object) const { syncClose(object, nullptr); }
};
using tSync = std::unique_ptr<iSync, tClose>;

tSync open(const iSync::tParam& param)
{
    i32 status = 0;
    tSync object(syncOpen(param, &status));
    EXPECT_TRUE(object && status == 0);
    return object;
}

// Checks on every wait that the two answers agree: 1 with status 0, otherwise 0 with a code. Here
// -50550 means that the time ran out, and -50006 that blocking was refused.
i32 waitCode(iSync& object, u32 timeoutMs)
{
    i32 status = 0;
    const u32 isObtained = object.wait(timeoutMs, &status);
    EXPECT_EQ(isObtained, status == 0 ? 1u : 0u);
    return status;
}

TEST(Sync, KindAndArgumentChooseTheObject)
{
    // An auto-reset event lets one wait through, a manual one all, and a lock its holder any number of times.
    const struct {
        iSync::tParam param;
        i32 unsignalled, first, second;
    } cases[] = {
        {{1, 0, 0}, 0, 0, 0},
        {{1, 4, 0}, 0, 0, 0},
        {{1, 2, 44}, -50550, 0, -50550},
        {{1, 2, 108}, -50550, 0, -50550},
        {{1, 3, 32}, -50550, 0, -50550},
        {{1, 2, 12}, -50550, 0, 0},
        {{1, 2, 76}, -50550, 0, 0},
        {{1, 3, 0}, -50550, 0, 0},
    };
    for (const auto& [param, unsignalled, first, second] : cases) {
        // Names the failing row by one number: kind 2 with argument 44 shows as 2044.
        SCOPED_TRACE(param.kind * 1000 + param.argument);
        const tSync object = open(param);
        // A timeout of 0 asks without blocking. A lock is free at first and so is obtained even
        // before the signal.
        EXPECT_EQ(waitCode(*object, 0), unsignalled);
        object->signal(nullptr);
        EXPECT_EQ(waitCode(*object, 0), first);
        EXPECT_EQ(waitCode(*object, 0), second);
    }
    i32 status = 0;
    EXPECT_EQ(syncOpen({1, 9, 0}, &status), nullptr);
    EXPECT_EQ(status, -50003);
    syncClose(nullptr, &status);
}

TEST(Sync, NothingHappensOnAnErrorStatus)
{
    const tSync event = open(kManualEvent);
    i32 status = -7;
    event->signal(&status);
    // The signal above must have been skipped because of the -7, so the event is still not set.
    EXPECT_EQ(waitCode(*event, 0), -50550);
    event->signal(nullptr);
    event->reset(&status);
    EXPECT_EQ(event->wait(0, &status), 0u);
    EXPECT_EQ(syncOpen(kLock, &status), nullptr);
    EXPECT_EQ(status, -7);
    // A manual event stays set until a reset. That it is still set shows that the reset with the
    // error status did nothing, and `status` shows that no call replaced the first error.
    EXPECT_EQ(waitCode(*event, 0), 0);
}

TEST(Sync, LockGoesToTheFirstWaiterWhenItsHolderHasLeftEveryLevel)
{
    const tSync lock = open(kLock);
    std::string order;
    const auto contender = [&](char name) {
        return [&, name] {
            lock->signal(nullptr); // not the holder: nothing
            EXPECT_EQ(waitCode(*lock, kForever), 0);
            order += name;
            tThreadUtility::yield();
            order += name;
            lock->signal(nullptr);
        };
    };
    // Two waits make two levels, so the holder must signal twice before the lock passes on. After
    // the first signal the contenders must still be blocked.
    lock->wait(0, nullptr);
    lock->wait(0, nullptr);
    tHostThread a(contender('a')), b(contender('b'));
    settle();
    lock->signal(nullptr);
    settle();
    EXPECT_EQ(order, "");
    lock->signal(nullptr);
    EXPECT_EQ(waitCode(*lock, 0), -50550); // handed over already, though the new holder has not run before
    // Queues behind a and b, so both are done when this returns. Each gives up its turn between
    // its two letters; "abab" would mean that the lock let the other in.
    EXPECT_EQ(waitCode(*lock, kForever), 0);
    EXPECT_EQ(order, "aabb");
    lock->signal(nullptr);
}

TEST(Sync, EventReleasesOneOrAllWaiters)
{
    for (const bool isAuto : {true, false}) {
        const tSync event = open(isAuto ? kAutoEvent : kManualEvent);
        int released = 0;
        const auto waiter = [&] { released += event->wait(kForever, nullptr); };
        tHostThread a(waiter), b(waiter), c(waiter);
        // Gets all three into their waits first. The manual event is reset straight after the
        // signal, so a thread that came later would miss it.
        settle();
        event->signal(nullptr);
        event->reset(nullptr);  // whoever was released stays so
        EXPECT_EQ(released, 0); // the signalling thread goes on
        settle();
        EXPECT_EQ(released, isAuto ? 1 : 3);
        // The auto event needs one signal for each of the two remaining threads. In the manual
        // case all three are through already, and the count must stay at 3.
        event->signal(nullptr);
        event->signal(nullptr);
        settle();
        EXPECT_EQ(released, 3);
    }
}

TEST(Sync, TimeOutsComeExactlyAndAtMostOnce)
{
    const tSync event = open(kAutoEvent);
    const struct {
        u64 signalAfter;
        u32 timeoutMs;
        i32 code;
        u64 duration;
    } cases[] = {
        {10, 20, 0, 10},
        {20, 10, -50550, 10},
        {10, 10, 0, 10}, // entered first, so it comes first
        {5000, kForever, 0, 5000},
    };
    for (const auto& [signalAfter, timeoutMs, code, duration] : cases) {
        const u64 start = now();
        // Entered before the wait sets its deadline, which decides the row where both fall on 10
        // ms: the signal runs first and the wait succeeds.
        schedule(start + signalAfter * kMillisecond, [&] { event->signal(nullptr); });
        EXPECT_EQ(waitCode(*event, timeoutMs), code) << signalAfter;
        EXPECT_EQ(now() - start, duration * kMillisecond);
        tThreadUtility::sleep(30); // a late deadline or signal would show in the next case
        // In the row 20/10 the signal comes after the wait has ended and leaves the event set.
        // Without the reset, the next row's wait would succeed after 0 ms instead of 10.
        event->reset(nullptr);
    }
}

TEST(Sync, NeverBlocksAtInterruptLevel)
{
    const tSync event = open(kAutoEvent), lock = open(kLock);
    tHostThread holder([&] {
        lock->wait(kForever, nullptr);
        event->wait(kForever, nullptr);
        lock->signal(nullptr);
    });
    settle();
    {
        tInterruptLevel level;
        EXPECT_EQ(waitCode(*lock, kForever), -50006);
        EXPECT_EQ(waitCode(*lock, 10), -50006);
        // A wait of no time cannot block, so it is allowed at interrupt level and reports the
        // ordinary timeout, not the refusal.
        EXPECT_EQ(waitCode(*lock, 0), -50550);
        // Signalling is allowed here, but the holder runs only after the level ends. It then
        // releases the lock, which the wait below needs.
        event->signal(nullptr);
    }
    EXPECT_EQ(waitCode(*lock, kForever), 0);
    lock->signal(nullptr);
}

// A value that each thread reads, holds over a change of turns, and writes back.
TEST(Sync, CriticalSectionLosesNoChange)
{
    tCriticalSection section;
    int value = 0;
    std::vector<std::unique_ptr<tHostThread>> threads;
    for (int i = 0; i < 6; ++i)
        threads.push_back(std::make_unique<tHostThread>([&] {
            for (int round = 0; round < 50; ++round) {
                section.enter();
                section.enter();
                const int old = value;
                // May hand the turn to another thread between reading and writing `value`. Without
                // the lock, two threads could both read 5 and both write 6; with it, 6 threads of
                // 50 rounds give 300.
                tTimerTimebase::getCount();
                value = old + 1;
                section.leave();
                // One of the two levels is still held, so a thread that runs now must not get in
                // before the second leave.
                tTimerTimebase::getCount();
                section.leave();
            }
        }));
    threads.clear();
    EXPECT_EQ(value, 300);
}
}
