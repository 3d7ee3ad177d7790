// Carries a task's action out on a primitive. When the block that holds the controller ends with an error
// after the action has succeeded, the action is taken back, as far as the supervisor takes the opposite one:
//
//     {
//         tAutoController controller(code, *primitive, tracker, status);
//         runCommand(status);
//     }
//
// A commit means the primitive's `commit`, unless its class names another operation: kCommitAction.
#pragma once

#include "includes/qvhavr/tSupStateTracker.h"

template <class Primitive> class tAutoController {
public:
    tAutoController(u32 code, Primitive& primitive, const tSupStateTracker& tracker, tStatus2& status)
        : primitive(primitive), tracker(tracker), status(status)
    {
        using namespace nQVDOSK100;
        if (status.code < 0) return;
        switch (code) {
        case kCommit: raise(getCommitAction(), kUncommit); break;
        case kArm: raise(&Primitive::arm, kDisarm); break;
        case kStart: raise(&Primitive::start, kStop); break;
        case kStop:
        case kDisarm:
        case kUncommit: merged(status, [&](tStatus2& scratch) { lower(code, scratch); });
        }
    }
    ~tAutoController()
    {
        if (status.code < 0 && tracker.isActionAllowed(undo))
            dropped([&](tStatus2& scratch) { lower(undo, scratch); });
    }
    tAutoController(const tAutoController&) = delete;
    tAutoController& operator=(const tAutoController&) = delete;

private:
    static constexpr auto getCommitAction()
    {
        if constexpr (requires { Primitive::kCommitAction; })
            return Primitive::kCommitAction;
        else
            return &Primitive::commit;
    }
    void raise(auto operation, u32 opposite)
    {
        (primitive.*operation)(status);
        if (status.code >= 0) undo = opposite;
    }
    void lower(u32 code, tStatus2& scratch)
    {
        switch (code) {
        case nQVDOSK100::kStop: return primitive.stop(scratch);
        case nQVDOSK100::kDisarm: return primitive.disarm(scratch);
        case nQVDOSK100::kUncommit: return primitive.uncommit(scratch);
        }
    }

    Primitive& primitive;
    const tSupStateTracker& tracker;
    tStatus2& status;
    u32 undo = 0; // the action that takes back a completed one
};
