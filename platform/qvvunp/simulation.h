// The simulated clock and its threads, for tests, hosts and the stand-ins.
#pragma once

#include "platform/crt/types.h"

#include <functional>
#include <memory>

namespace nSimulation {
u64 now();                                           // does not move the clock
u64 schedule(u64 time, std::function<void()> event); // a past time means now; answers an id, never 0
void cancel(u64 id);                                 // unknown id: nothing
void defer(std::function<void()> work);              // runs once on the deferred thread, in order
void settle(); // all that can happen at this very moment: ready threads run until they block; time stands
bool isAtInterruptLevel();

// for the bus (bus.md); until it exists, tests of the clock fill the hook
struct tInterruptLevel {
    tInterruptLevel();
    ~tInterruptLevel();
};                                                      // the bus lock is held
void setInterruptSource(std::function<void()> deliver); // called at each point that takes interrupts
void passRegisterRead();                                // + 100 ns, then as in the table
void takeInterrupts();                                  // after a register write or the outermost runAtomic

struct tThread;
class tHostThread { // not copyable; join before destruction
public:
    explicit tHostThread(std::function<void()> body); // ready at once, runs at the next turn
    ~tHostThread();                                   // joins when nobody did
    void join();

private:
    std::unique_ptr<tThread> thread;
};
}
