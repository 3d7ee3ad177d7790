// A call that interrupts ask for and the deferred thread makes. After revoke() it neither runs nor will run.
#pragma once

#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/tLock.h"

#include <memory>
#include <utility>

namespace nSimulation {
class tDeferredCall {
public:
    explicit tDeferredCall(std::function<void()> call) : state(std::make_shared<tState>(std::move(call)))
    {
        startDeferredThread();
    }
    ~tDeferredCall() { revoke(); }
    tDeferredCall(const tDeferredCall&) = delete;
    tDeferredCall& operator=(const tDeferredCall&) = delete;

    void request() // once until the call begins
    {
        if (std::exchange(state->isWanted, true)) return;
        state->requested = state;
        defer([called = state.get()] { // a pointer alone needs no memory
            const std::shared_ptr<tState> kept = std::move(called->requested);
            kept->isWanted = false;
            kept->gate.pass(kept->call);
        });
    }
    void revoke() { state->gate.close(); } // waits for a running call, unless it comes from there

private:
    struct tState {
        explicit tState(std::function<void()> call) : call(std::move(call)) {}
        const std::function<void()> call;
        tGate gate;
        bool isWanted = false;
        std::shared_ptr<tState> requested; // itself, until the call begins
    };
    std::shared_ptr<tState> state;
};
}
