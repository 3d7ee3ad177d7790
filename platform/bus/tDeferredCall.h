// A call that interrupts ask for and the deferred thread makes. After revoke() it neither runs nor will run.
#pragma once

#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/tLock.h"

#include <memory>
#include <utility>

namespace nSimulation {
class tDeferredCall {
public:
    explicit tDeferredCall(std::function<void()> call) : state(std::make_shared<tState>(std::move(call))) {}
    ~tDeferredCall() { revoke(); }
    tDeferredCall(const tDeferredCall&) = delete;
    tDeferredCall& operator=(const tDeferredCall&) = delete;

    void request() // once until the call begins
    {
        if (std::exchange(state->isWanted, true)) return;
        defer([state = state] {
            state->isWanted = false;
            state->gate.pass(state->call);
        });
    }
    void revoke() { state->gate.close(); } // waits for a running call, unless it comes from there

private:
    struct tState {
        explicit tState(std::function<void()> call) : call(std::move(call)) {}
        const std::function<void()> call;
        tGate gate;
        bool isWanted = false;
    };
    std::shared_ptr<tState> state;
};
}
