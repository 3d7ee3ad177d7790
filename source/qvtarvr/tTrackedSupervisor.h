// Base of the supervisors whose control codes 1 to 4, 4100 and 4101 are the operations of the primitive
// itself:
//
//     class tExampleSupervisor final : public tTrackedSupervisor<tExamplePrimitive, tExampleSettings> {
//     public:
//         QV_OBJECT(tExampleSupervisor, iPrimitiveSupervisor)
//         tExampleSupervisor() : tTrackedSupervisor({{"source/..."}, 161}, {kCommit, kUncommit}) {}
//     private:
//         void configure(tStatus2& status) override { primitive->configure(settings.runtimeData, status); }
//     };
//
// The list names the actions that the supervisor takes from the task. The others are carried out, too, but
// answered with -50256: in a task it is the subsystem's supervisor that drives all analog-input primitives.
// More hooks: tSupervisor.h.
#pragma once

#include "includes/qvhavr/tAutoController.h"
#include "source/qvtarvr/tSupervisor.h"

namespace nQVUJR100 {
struct tTrackedErrors {
    tErrorSource source;
    u32 unsupported; // line: a code that the supervisor does not take
    tErrorSource noPrimitiveSource{"includes/qvhavr/tAutoController"};
    u32 noPrimitive = 30;
};

template <class Primitive, class Settings, class Interface = iPrimitiveSupervisor> class tTrackedSupervisor
    : public tSupervisor<Primitive, Settings, Interface> {
public:
    void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status) override
    {
        if (status.code < 0) return;
        tTransition transition(this->tracker, code, status);
        if (!this->primitive) return errors.noPrimitiveSource.report(status, -50004, errors.noPrimitive);
        {
            tAutoController controller(code, *this->primitive, this->tracker, status);
            if (status.code < 0 || this->runCommand(code, in, out, status)) return;
        }
        if (!this->tracker.isActionAllowed(code)) errors.source.unsupported(status, errors.unsupported);
    }
    void commitCancel(tStatus2& status) override
    {
        tTransition transition(this->tracker, tSupStateTracker::kCommitCancel, status);
        unwindActions(this->tracker, *this, status);
    }

protected:
    tTrackedSupervisor(const tTrackedErrors& errors, std::initializer_list<u32> actions) : errors(errors)
    {
        this->tracker.allow(actions);
    }

private:
    const tTrackedErrors errors;
};
}
