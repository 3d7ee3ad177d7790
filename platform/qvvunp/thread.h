// Threads on the simulated clock.
#pragma once

#include "platform/crt/types.h"

class iThread {
public:
    virtual ~iThread() = default;
    virtual u32 run(void* argument) = 0; // argument is null
};
class tThreadController {
public:
    virtual void join(i32* status) = 0; // returns when run has returned
protected:
    virtual ~tThreadController() = default;
};
struct tThreadControllerFactory {
    struct tParam {
        u32 version = 1;
        iThread* thread = nullptr;
    };
    static tThreadController* create(const tParam& param, i32* status);
    static void destroy(tThreadController* controller, i32* status); // after join
};
struct tThreadUtility {
    // An hour at most while no other thread runs: longer, and the clock counts as stuck. It lists the threads
    // and aborts the process.
    static void sleep(u32 ms);
    static void yield();
};
