// The simulated clock and its threads, for tests, hosts and the stand-ins.
//
// One thread runs at a time. Outside interrupt level, time passes and turns change in these calls only:
//
//     timebase reading, yield, sleep of 0, failed test   1 µs; due things, interrupts, a turn for the others
//     register read                                      100 ns; the same
//     register write, end of an atomic operation         no time; interrupts
//     wait, sleep, join                                  jumps to the next due thing while nobody can run
//
// A loop that watches only memory must therefore read a timebase or yield in each round.
#pragma once

#include "platform/crt/types.h"

#include <functional>
#include <memory>

namespace nSimulation {
u64 now(); // ns; does not move the clock
// A past time is due at once, and keeps its place in the order. Answers an id, never 0.
u64 schedule(u64 time, std::function<void()> event);
void cancel(u64 id);                    // unknown id: nothing
void defer(std::function<void()> work); // runs once on the deferred thread, in order
void startDeferredThread();             // so that defer needs no memory
void settle(); // all that can happen at this very moment: ready threads run until they block; time stands

// The bus lock is held: nobody else gets a turn, no interrupt is taken, and what would block fails (-50006).
struct tInterruptLevel {
    tInterruptLevel();
    ~tInterruptLevel(); // runs what became due meanwhile
};
bool isAtInterruptLevel();

// The bus's side of the clock.
void setInterruptSource(std::function<void()> deliver); // called at each point that takes interrupts
void passRegisterRead();
void takeInterrupts(); // after a register write or the outermost atomic operation

struct tThread;
class tHostThread { // not copyable
public:
    explicit tHostThread(std::function<void()> body); // ready at once, runs at the next turn
    ~tHostThread();                                   // joins when nobody did
    void join();

private:
    std::unique_ptr<tThread> thread;
};
}
