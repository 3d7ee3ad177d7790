// How far a primitive has been driven. Interrupt handlers read it while other threads change it.
#pragma once

#include "platform/qvvunp/tSyncAtomicU32.h"

namespace nQVUJP100 {
enum tDrivenState : u32 { kUndriven, kIdle, kCommitted, kArmed, kRunning, kUnderConstruction };

class tPrimitiveState {
public:
    void set(tDrivenState newState) { state = newState; }
    tDrivenState get() const { return static_cast<tDrivenState>(state.load()); }
    bool isUsable() const { return get() >= kIdle && get() <= kRunning; } // the construction went well

private:
    tSyncAtomicU32 state{kUnderConstruction};
};
}
