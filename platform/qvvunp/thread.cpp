// Threads of the module and of the tests, and the deferred thread.
#include "platform/qvvunp/thread.h"

#include "platform/qvkwalp/statusCode.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/tScheduler.h"
#include "platform/qvvunp/time.h"

#include <deque>

using namespace nSimulation;

namespace {
class tController final : public tThreadController {
public:
    explicit tController(iThread& thread) : thread(startThread([&thread] { thread.run(nullptr); })) {}

    void join(i32* status) override
    {
        if (hasFailed(status)) return;
        if (!thread->hasEnded && isAtInterruptLevel()) return reportCode(status, -50006);
        joinThread(*thread);
    }

private:
    std::unique_ptr<tThread> thread;
};

// Work that interrupts leave for later, done in order by one thread.
class tDeferredWork {
public:
    void add(std::function<void()> task)
    {
        tasks.push_back(std::move(task));
        if (!thread) thread = startThread([this] { run(); }, true);
        idle.wakeFirst();
    }

private:
    void run()
    {
        for (;;) {
            while (tasks.empty()) idle.wait();
            const auto task = std::move(tasks.front());
            tasks.pop_front();
            task();
        }
    }

    std::deque<std::function<void()>> tasks;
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

void nSimulation::defer(std::function<void()> work)
{
    // Never destroyed: its thread stays blocked in it.
    static tDeferredWork* const deferred = new tDeferredWork;
    knowThisThread();
    deferred->add(std::move(work));
}

tHostThread::tHostThread(std::function<void()> body) : thread(startThread(std::move(body))) {}

tHostThread::~tHostThread()
{
    join();
}

void tHostThread::join()
{
    joinThread(*thread);
}
