// The recursive lock behind iSync and tCriticalSection, and a guard for calls that can be taken back.
#pragma once

#include "platform/qvvunp/iSync.h"
#include "platform/qvvunp/tScheduler.h"

namespace nSimulation {
class tLock final : public iSync {
public:
    u32 wait(u32 timeoutMs, i32* status) override;
    void signal(i32* status) override;
    void reset(i32*) override {}

private:
    tWaitQueue waiters{"the lock"}; // its holder is the lock's
    u32 depth = 0;
};

// Stands before calls into somebody else's object. After close() none of them runs or will run:
//
//     gate.pass([&] { observer->onDeviceRemoved(); });      // here
//     gate.close();                                         // there: waits for a call that is running
//
// Closing it from within such a call does not wait.
class tGate {
public:
    template <class F> void pass(F&& call)
    {
        const u32 isHeld = lock.wait(0xFFFFFFFF, nullptr);
        if (isOpen) call();
        if (isHeld) lock.signal(nullptr);
    }
    void close()
    {
        isOpen = false;
        pass([] {});
    }

private:
    tLock lock;
    bool isOpen = true;
};
}
