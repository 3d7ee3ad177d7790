// Turns: which thread runs, and what happens when none can.
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/tScheduler.h"

#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <deque>
#include <mutex>
#include <system_error>
#include <utility>

namespace nSimulation {
constinit thread_local tThread* thisThread = nullptr;

namespace {
constexpr u64 kLongestStandstill = 3600'000'000'000; // ns

// Who gets the turn next. Threads that are not known yet come here without having it, hence the mutex.
class tReadyQueue {
public:
    void add(tThread& thread, bool first)
    {
        std::scoped_lock lock(mutex);
        first ? threads.push_front(&thread) : threads.push_back(&thread);
        ++theClock.readyThreads;
    }

    // The turn of somebody who is not in the queue. Null: nobody has it from here on.
    tThread* takeFirst(bool isTurnKept)
    {
        if (isTurnKept && theClock.readyThreads == 0) return nullptr; // as after most events
        std::scoped_lock lock(mutex);
        if (threads.empty()) {
            isTurnTaken = isTurnKept;
            return nullptr;
        }
        tThread* thread = threads.front();
        threads.pop_front();
        --theClock.readyThreads;
        return thread;
    }

    // For a new thread: false when nobody else had the turn, which is its own now.
    bool mustWait(tThread& thread)
    {
        std::scoped_lock lock(mutex);
        if (!std::exchange(isTurnTaken, true)) return false;
        threads.push_back(&thread);
        ++theClock.readyThreads;
        return true;
    }

private:
    std::mutex mutex;
    std::deque<tThread*, tMachineMemory<tThread*>> threads;
    bool isTurnTaken = false;
};

struct tTurns {
    tTurns() { threads.reserve(8); } // the first thread becomes known without memory, or nothing has changed

    tReadyQueue ready;
    std::vector<tThread*> threads; // all that have not ended
    u64 lastProgress = 0;          // when a thread other than the deferred one last ran or became ready
};

// Never destroyed: threads may still be blocked when the process ends.
tTurns& turns()
{
    static tTurns* const instance = new tTurns;
    return *instance;
}

void makeReady(tThread& thread)
{
    if (!thread.isDeferred) turns().lastProgress = theClock.time;
    turns().ready.add(thread, thread.isDeferred);
}

// Who runs when this thread does not. While nobody is ready the clock jumps from one due thing to the next.
tThread* nextThread()
{
    tTurns& all = turns();
    if (!thisThread->isDeferred) all.lastProgress = theClock.time;
    for (;;) {
        if (theClock.nextDue <= theClock.time) runDueThings();
        takeInterruptsNow();
        const bool isAnyoneLeft =
            std::ranges::any_of(all.threads, [](const tThread* thread) { return !thread->isDeferred; });
        tThread* next = all.ready.takeFirst(isAnyoneLeft);
        if (next || !isAnyoneLeft) return next;
        if (theClock.nextDue == kNever || theClock.nextDue > all.lastProgress + kLongestStandstill)
            reportStuck();
        theClock.time = std::max(theClock.time, theClock.nextDue);
    }
}

void passTurnTo(tThread& next)
{
    tThread& self = *thisThread;
    if (&next == &self) return;
    next.resume();
    self.pause();
}

void endThisThread()
{
    tThread& self = *thisThread;
    self.hasEnded = true;
    self.joiners.wakeAll();
    std::erase(turns().threads, &self);
    tThread* next = nextThread();
    thisThread = nullptr;
    if (next) next->resume();
}
}

void reportStuck()
{
    std::fprintf(stderr, "The simulated clock is stuck at %.9f s. No thread can run:\n",
                 static_cast<double>(theClock.time) * 1e-9);
    for (const tThread* thread : turns().threads) {
        std::fprintf(stderr, "  thread %u%s waits for %s", thread->number,
                     thread->isDeferred ? " (deferred)" : "",
                     thread->waitsFor ? thread->waitsFor->thing : "its turn");
        if (thread->waitsFor && thread->waitsFor->holder)
            std::fprintf(stderr, " of thread %u", thread->waitsFor->holder);
        std::fputc('\n', stderr);
    }
    std::abort();
}

bool giveTurn()
{
    tThread* next = turns().ready.takeFirst(true);
    if (!next) return false;
    turns().ready.add(*thisThread, false);
    passTurnTo(*next);
    return true;
}

void settle()
{
    knowThisThread();
    if (theClock.interruptLevel) return;
    do { // what is due at this very moment belongs to it
        if (theClock.nextDue <= theClock.time) runDueThings();
        takeInterruptsNow();
    } while (giveTurn());
}

bool tWaitQueue::wait(u64 duration)
{
    tThread& self = *thisThread;
    self.waitsFor = this;
    threads.push_back(&self);
    u64 alarm = 0;
    if (duration < kNever - theClock.time)
        alarm = schedule(theClock.time + duration, [this, &self] {
            if (self.waitsFor == this) release(self, false);
        });
    passTurnTo(*nextThread());
    if (alarm && self.isWoken) cancel(alarm);
    return self.isWoken;
}

void tWaitQueue::release(tThread& thread, bool isWoken)
{
    std::erase(threads, &thread);
    thread.waitsFor = nullptr;
    thread.isWoken = isWoken;
    makeReady(thread);
}

u32 tWaitQueue::wakeFirst()
{
    if (threads.empty()) return 0;
    tThread& first = *threads.front();
    release(first, true);
    return first.number;
}

void tWaitQueue::wakeAll()
{
    while (wakeFirst()) {}
}

void sleepFor(u64 duration)
{
    tWaitQueue("the end of its sleep").wait(duration);
}

static u32 takeThreadNumber()
{
    static std::atomic<u32> last = 0;
    return ++last;
}

tThread::tThread(bool isDeferred)
    : number(takeThreadNumber()), isDeferred(isDeferred), joiners("the end", number)
{
    sem_init(&turn, 0, 0);
}

tThread::~tThread()
{
    sem_destroy(&turn);
}

void tThread::resume()
{
    sem_post(&turn);
}

void tThread::pause()
{
    while (sem_wait(&turn) != 0 && errno == EINTR) {}
}

void adoptThisThread()
{
    tTurns& all = turns();
    auto self = std::make_unique<tThread>();
    thisThread = self.get();
    if (all.ready.mustWait(*self)) self->pause();
    all.threads.push_back(self.get());

    // The process ends with its main thread, which therefore keeps its turn to the last.
    if (getpid() == gettid()) return static_cast<void>(self.release());
    struct tEnd {
        std::unique_ptr<tThread> thread;
        ~tEnd() { endThisThread(); }
    };
    static thread_local tEnd end;
    end.thread = std::move(self);
}

std::unique_ptr<tThread> startThread(std::function<void()> body, bool isDeferred)
{
    knowThisThread();
    auto thread = std::make_unique<tThread>(isDeferred);
    turns().threads.reserve(turns().threads.size() + 1);
    try {
        thread->system = std::thread([self = thread.get(), body = std::move(body)] {
            thisThread = self;
            self->pause();
            body();
            endThisThread();
        });
    } catch (const std::system_error&) {
        throw std::bad_alloc();
    }
    turns().threads.push_back(thread.get());
    makeReady(*thread);
    return thread;
}

void joinThread(tThread& thread)
{
    knowThisThread();
    if (!thread.hasEnded) thread.joiners.wait();
    if (thread.system.joinable()) thread.system.join(); // it has given its turn away and only returns
}
}
