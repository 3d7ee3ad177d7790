// The heart of the simulated clock, for the stand-ins' own use: what time it is, whose turn it is, who waits
// for what. Everyone else uses simulation.h, iSync.h, thread.h and time.h.
//
// All threads are real ones, but only the one that has the turn runs; it alone touches what stands here.
#pragma once

#include "platform/crt/types.h"
#include "platform/qvvunp/tMachineMemory.h"

#include <semaphore.h>

#include <algorithm>
#include <atomic>
#include <functional>
#include <memory>
#include <thread>
#include <vector>

namespace nSimulation {
struct tThread;

inline constexpr u64 kNever = ~u64{0};
inline constexpr u64 kPollStep = 1000;        // ns that a timebase reading takes
inline constexpr u64 kRegisterReadStep = 100; // ns

#pragma GCC visibility push(hidden)

// The words that every register access and timebase reading looks at.
struct tClock {
    u64 time = 0;           // ns
    u64 nextDue = kNever;   // the first event or deadline
    u32 interruptLevel = 0; // how many holders the bus lock has
    bool hasNews = false;   // events have run that may have raised the interrupt of any board
    const std::function<void()>* interruptSource = nullptr;
    std::atomic<u32> readyThreads = 0; // waiting for a turn
};
extern constinit tClock theClock;
extern constinit thread_local tThread* thisThread __attribute__((tls_model("initial-exec")));

void adoptThisThread();
void runDueThings();
[[noreturn]] void reportStuck();
bool giveTurn(); // one turn for every ready thread; false: there was none

// A thread that the layer did not make is known from its first call, and waits there for its turn.
inline void knowThisThread()
{
    if (!thisThread) [[unlikely]]
        adoptThisThread();
}

inline void takeInterruptsNow()
{
    if (!theClock.interruptSource || theClock.interruptLevel) return;
    theClock.interruptLevel = 1;
    (*theClock.interruptSource)();
    theClock.interruptLevel = 0;
}

// Lets a polling thread's time pass: never beyond the next due thing, so a loop sees each at its own time.
inline void passTime(u64 step)
{
    knowThisThread();
    if (theClock.interruptLevel) {
        theClock.time += step;
        return;
    }
    theClock.time = std::min(theClock.time + step, std::max(theClock.time, theClock.nextDue));
    if (theClock.nextDue <= theClock.time) runDueThings();
    takeInterruptsNow();
    if (theClock.readyThreads.load(std::memory_order_relaxed)) giveTurn();
}

#pragma GCC visibility pop

// Threads that wait for one thing, first come, first served.
class tWaitQueue {
public:
    explicit tWaitQueue(const char* thing, u32 holder = 0) : holder(holder), thing(thing) {}
    tWaitQueue(const tWaitQueue&) = delete;
    tWaitQueue& operator=(const tWaitQueue&) = delete;

    bool wait(u64 duration = kNever); // not at interrupt level; false: the time is over
    u32 wakeFirst();                  // number of the thread that is ready now, 0: nobody waits
    void wakeAll();

    u32 holder; // number of the thread that can end the wait, 0: not known

private:
    friend void reportStuck();
    void release(tThread& thread, bool isWoken);

    const char* thing; // "a lock": for the report of a stuck clock
    std::vector<tThread*, tMachineMemory<tThread*>> threads;
};

// One thread of the layer. It is also what a joiner holds on to.
struct tThread {
    explicit tThread(bool isDeferred = false);
    ~tThread();
    void resume(); // hands it the turn
    void pause();  // until it has the turn again

    const u32 number; // from 1
    const bool isDeferred;
    bool isWoken = false;
    bool hasEnded = false;
    const tWaitQueue* waitsFor = nullptr;
    tWaitQueue joiners;
    std::thread system;

private:
    sem_t turn;
};

// Ready at once; the deferred thread goes before all others. std::bad_alloc when the system has no room for
// it.
std::unique_ptr<tThread> startThread(std::function<void()> body, bool isDeferred = false);
void joinThread(tThread& thread);

void sleepFor(u64 duration); // not at interrupt level
}
