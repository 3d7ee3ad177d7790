// Base of the supervisors that say in a table what each control code does:
//
//     class tExampleSupervisor final
//         : public tActionSupervisor<tExampleSupervisor, tExamplePrimitive, tExampleSettings> {
//     public:
//         QV_OBJECT(tExampleSupervisor, iPrimitiveSupervisor)
//         tExampleSupervisor();
//     private:
//         static const tAction kActions[];
//         void configure(tStatus2& status) override { primitive->setMode(settings.mode, status); }
//     };
//
//     const tExampleSupervisor::tAction tExampleSupervisor::kActions[] = {
//         {kCommit,   up<&tExamplePrimitive::commit, &tExamplePrimitive::arm>,      kCommitted},
//         {kStart,    up<&tExampleSupervisor::start>,                               kRunning},
//         {kStop,     down<&tExamplePrimitive::stop>,                               kCommitted},
//         {kUncommit, down<&tExamplePrimitive::disarm, &tExamplePrimitive::uncommit>, kReady},
//     };
//     tExampleSupervisor::tExampleSupervisor()
//         : tActionSupervisor({.source = {"source/..."}, .noPrimitive = 166, .unsupported = 231}, kActions)
//         {}
//
// An action has any number of steps, operations of the primitive or of the supervisor itself that take a
// status; the supervisor's own may take the two parameter blocks before it. `up` steps stop at the first
// error, and the state is reached only without one. `down` steps run each on a status of its own, and the
// state is reached in any case; a cancelled task runs them in the order of the table, from the state that it
// is in. kUnchanged leaves the state alone. `answer` writes what a query returns to the output block:
//
//     {kIsFull, answer<&tExamplePrimitive::isFull>, kUnchanged},
//
// More hooks: tSupervisor.h.
#pragma once

#include "source/qvtarvr/tParameterBlockValidateHelper.h"
#include "source/qvtarvr/tSupervisor.h"

#include <span>
#include <type_traits>

namespace nQVUJR100 {
struct tActionErrors {
    tErrorSource source;
    u32 noPrimitive; // line: a control code without a primitive; 0: the steps ask themselves
    u32 unsupported; // line: a code that the supervisor does not take
    tReservationErrors reservation{};
};

template <class Self, class Primitive, class Settings, class Interface = iPrimitiveSupervisor>
class tActionSupervisor : public tSupervisor<Primitive, Settings, Interface> {
    using tBase = tSupervisor<Primitive, Settings, Interface>;

public:
    void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status) override
    {
        if (status.code < 0) return;
        if (!isUsable()) return errors.source.report(status, -50004, errors.noPrimitive);
        for (const tAction& action : actions)
            if (action.code == code) return perform(action, {in, out}, status);
        if (!this->runCommand(code, in, out, status)) errors.source.unsupported(status, errors.unsupported);
    }
    void commitCancel(tStatus2& status) override
    {
        const auto isBelow = [&](const tAction& action) {
            return action.after >= tBase::kReady && action.after < this->tracker.getState();
        };
        for (const tAction& action : actions)
            if (isUsable() && action.steps.areDown && isBelow(action)) perform(action, {}, status);
        if (this->tracker.getState() > tBase::kReady) this->tracker.setState(tBase::kReady);
    }

protected:
    using typename tBase::tState;
    static constexpr tState kUnchanged = tBase::kNew;

    struct tBlocks {
        iControlParameterBlock* in = nullptr;
        iControlParameterBlock* out = nullptr;
    };
    struct tSteps {
        void (*run)(Self&, const tBlocks&, tStatus2&);
        bool areDown;
    };
    struct tAction {
        u32 code;
        tSteps steps;
        tState after;
    };
    template <auto... steps> static constexpr tSteps up{&tActionSupervisor::template runUp<steps...>, false};
    template <auto... steps>
    static constexpr tSteps down{&tActionSupervisor::template runDown<steps...>, true};
    template <auto query>
    static constexpr tSteps answer{&tActionSupervisor::template runAnswer<query>, false};

    tActionSupervisor(const tActionErrors& errors, std::span<const tAction> actions)
        : errors(errors), actions(actions)
    {
        this->reservationErrors = errors.reservation;
    }

private:
    template <auto... steps> static void runUp(Self& self, const tBlocks& blocks, tStatus2& status)
    {
        ((status.code >= 0 ? runStep<steps>(self, blocks, status) : void()), ...);
    }
    template <auto... steps> static void runDown(Self& self, const tBlocks& blocks, tStatus2& status)
    {
        (merged(status, [&](tStatus2& scratch) { runStep<steps>(self, blocks, scratch); }), ...);
    }
    template <auto query> static void runAnswer(Self& self, const tBlocks& blocks, tStatus2& status)
    {
        if (!requireBlock(blocks.out, status)) return; // some queries forget what they have answered
        writeResults(blocks.out, status, static_cast<u32>(runStep<query>(self, blocks, status)));
    }
    template <auto step> static auto runStep(Self& self, const tBlocks& blocks, tStatus2& status)
    {
        if constexpr (std::is_invocable_v<decltype(step), Self&, tStatus2&>)
            return (self.*step)(status);
        else if constexpr (std::is_invocable_v<decltype(step), Self&, iControlParameterBlock*,
                                               iControlParameterBlock*, tStatus2&>)
            return (self.*step)(blocks.in, blocks.out, status);
        else
            return ((*static_cast<tActionSupervisor&>(self).primitive).*step)(status);
    }
    void perform(const tAction& action, const tBlocks& blocks, tStatus2& status)
    {
        action.steps.run(static_cast<Self&>(*this), blocks, status);
        if (action.after == kUnchanged) return;
        if (action.steps.areDown || status.code >= 0) this->tracker.setState(action.after);
    }
    bool isUsable() const
    {
        return std::is_same_v<Primitive, tNoPrimitive> || !errors.noPrimitive || this->primitive;
    }

    const tActionErrors errors;
    const std::span<const tAction> actions;
};
}
