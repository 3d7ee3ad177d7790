// A recursive lock of the operating system; a waiting thread counts as blocked on the simulated clock.
#pragma once

#include "platform/crt/types.h"

class tCriticalSection { // not copyable
public:
    tCriticalSection();  // initialise
    ~tCriticalSection(); // delete
    void enter();
    void leave();
};
