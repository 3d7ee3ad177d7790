/*
 * Implements the locks and events behind syncOpen. A wait that can be met at once returns
 * directly; otherwise both kinds go through waitIn, which queues the thread on the simulated
 * clock. Whoever signals passes the lock or an auto-reset signal straight to the first waiter, so
 * a thread that comes later cannot overtake it. Calls do nothing when the status already holds an
 * error.
 */
#include "platform/qvvunp/iSync.h"

#include "platform/qvkwalp/statusCode.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/tLock.h"

using namespace nSimulation;

namespace {
constexpr u32 kForever = 0xFFFFFFFF;
constexpr u32 kAutoReset = 0x20; // in the argument of an event

// What a lock and an event do when they cannot be had at once.
u32 waitIn(tWaitQueue& queue, u32 timeoutMs, i32* status)
{
    // A mere try still costs one poll step, so a loop of tries moves the clock on. It comes before
    // the interrupt test because it never blocks.
    if (timeoutMs == 0) {
        passTime(kPollStep);
        reportCode(status, -50550);
        return 0;
    }
    if (isAtInterruptLevel()) {
        reportCode(status, -50006);
        return 0;
    }
    // Widened before multiplying: 5000 ms are 5,000,000,000 ns, too many for 32 bits.
    if (queue.wait(timeoutMs == kForever ? kNever : timeoutMs * u64{1'000'000})) return 1;
    reportCode(status, -50550);
    return 0;
}

class tEvent final : public iSync {
public:
    explicit tEvent(bool isAutoReset) : isAutoReset(isAutoReset) {}

    u32 wait(u32 timeoutMs, i32* status) override
    {
        if (hasFailed(status)) return 0;
        knowThisThread();
        if (!isSignalled) return waitIn(waiters, timeoutMs, status);
        if (isAutoReset) isSignalled = false;
        return 1;
    }

    void signal(i32* status) override
    {
        if (hasFailed(status)) return;
        knowThisThread();
        if (isAutoReset) {
            // A woken waiter consumes the signal, so the flag stays false and one signal lets one
            // wait through.
            if (!waiters.wakeFirst()) isSignalled = true;
        } else {
            isSignalled = true;
            waiters.wakeAll();
        }
    }

    void reset(i32* status) override
    {
        if (!hasFailed(status)) isSignalled = false;
    }

private:
    const bool isAutoReset;
    bool isSignalled = false;
    tWaitQueue waiters{"an event"};
};
}

u32 tLock::wait(u32 timeoutMs, i32* status)
{
    if (hasFailed(status)) return 0;
    knowThisThread();
    if (waiters.holder != 0 && waiters.holder != thisThread->number)
        return waitIn(waiters, timeoutMs, status); // whoever releases it hands it over
    waiters.holder = thisThread->number;
    ++depth;
    return 1;
}

void tLock::signal(i32* status)
{
    if (hasFailed(status)) return;
    knowThisThread();
    // A release by another thread is ignored and leaves depth alone; the holder must release as
    // often as it obtained.
    if (waiters.holder != thisThread->number || --depth > 0) return;
    waiters.holder = waiters.wakeFirst();
    // The new holder returns from waitIn without counting, so its first level is counted here.
    if (waiters.holder) depth = 1;
}

iSync* syncOpen(const iSync::tParam& param, i32* status)
{
    if (hasFailed(status)) return nullptr;
    iSync* object = nullptr;
    i32 code = 0;
    allocating(code, [&] {
        switch (param.kind) {
        case 0:
        case 4: object = new tLock; break;
        case 2:
        case 3: object = new tEvent(param.argument & kAutoReset); break;
        default: code = -50003;
        }
    });
    reportCode(status, code);
    return object;
}

void syncClose(iSync* object, i32*)
{
    // The destructor of iSync is protected, so the concrete type must be found first. Null fails
    // both casts and deletes nothing.
    if (auto* lock = dynamic_cast<tLock*>(object))
        delete lock;
    else
        delete dynamic_cast<tEvent*>(object);
}
