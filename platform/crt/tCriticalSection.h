// A recursive lock of the operating system; a waiting thread counts as blocked on the simulated clock.
#pragma once

#include "platform/crt/types.h"

#include <cstddef>

namespace nSimulation {
class tLock;
}

class tCriticalSection {
public:
    tCriticalSection();
    ~tCriticalSection();
    tCriticalSection(const tCriticalSection&) = delete;
    tCriticalSection& operator=(const tCriticalSection&) = delete;

    void enter(); // waits for ever; at interrupt level the process ends when another thread is inside
    void leave();

private:
    nSimulation::tLock& lock();

    alignas(void*) std::byte place[56]; // of the lock: static sections are made where memory must not run out
};
