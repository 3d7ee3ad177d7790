// Threads of the module and of the tests, and the deferred thread.
#include "platform/qvvunp/thread.h"

#include "platform/qvkwalp/statusCode.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/tScheduler.h"
#include "platform/qvvunp/time.h"

#include <deque>

using namespace nSimulation;

namespace {
// Owns one thread that runs an iThread. Join it before destroying it: a std::thread that is still
// joinable ends the process when destroyed.
class tController final : public tThreadController {
public:
    explicit tController(iThread& thread) : thread(startThread([&thread] { thread.run(nullptr); })) {}

    void join(i32* status) override
    {
        if (hasFailed(status)) return;
        // Joining a thread that has ended does not wait for a turn, so it is allowed even at
        // interrupt level.
        if (!thread->hasEnded && isAtInterruptLevel()) return reportCode(status, -50006);
        joinThread(*thread);
    }

private:
    std::unique_ptr<tThread> thread;
};

// Work that interrupts leave for later, done in order by one thread.
class tDeferredWork {
public:
    using tTask = std::function<void()>;

    void add(tTask task)
    {
        // Comes first, so that a task is not queued when its thread cannot be made.
        start();
        tasks.push_back(std::move(task));
        // Only makes the thread ready. If it is busy, nobody waits here and it finds the task on
        // its next round.
        idle.wakeFirst();
    }
    void start()
    {
        // The flag marks it as deferred, which puts it at the head of the ready queue.
        if (!thread) thread = startThread([this] { run(); }, true);
    }

private:
    void run()
    {
        // Only one thread has the turn, so no task can slip in between the empty test and the
        // wait.
        for (;;) {
            while (tasks.empty()) idle.wait();
            const auto task = std::move(tasks.front());
            // Removed before it runs, so a task may defer more work, which goes behind what is
            // already queued.
            tasks.pop_front();
            task();
        }
    }

    std::deque<tTask, tMachineMemory<tTask>> tasks;
    tWaitQueue idle{"deferred work"};
    std::unique_ptr<tThread> thread;
};
}

tThreadController* tThreadControllerFactory::create(const tParam& param, i32* status)
{
    if (hasFailed(status)) return nullptr;
    if (!param.thread) {
        reportCode(status, -50003);
        return nullptr;
    }
    tController* controller = nullptr;
    i32 code = 0;
    allocating(code, [&] { controller = new tController(*param.thread); });
    reportCode(status, code);
    return controller;
}

void tThreadControllerFactory::destroy(tThreadController* controller, i32*)
{
    // The interface's destructor is protected, hence the cast; create makes no other type.
    delete static_cast<tController*>(controller);
}

void tThreadUtility::sleep(u32 ms)
{
    tTimerTimeWaster::sleep(ms * u64{1'000'000}, nullptr);
}

void tThreadUtility::yield()
{
    passTime(kPollStep);
}

// Never destroyed: its thread stays blocked in it.
static tDeferredWork& getDeferredWork()
{
    static tDeferredWork* const deferred = new tDeferredWork;
    // A thread unknown so far waits here for its turn before it touches the queue.
    knowThisThread();
    return *deferred;
}

void nSimulation::defer(std::function<void()> work)
{
    getDeferredWork().add(std::move(work));
}

void nSimulation::startDeferredThread()
{
    getDeferredWork().start();
}

tHostThread::tHostThread(std::function<void()> body) : thread(startThread(std::move(body))) {}

tHostThread::~tHostThread()
{
    // Harmless after an explicit join: joinThread skips both waits the second time.
    join();
}

void tHostThread::join()
{
    joinThread(*thread);
}
