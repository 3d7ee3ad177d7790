// How far a supervisor has been driven, and in which of a task's actions it takes part.
//
// Every operation of a supervisor tells the tracker how it ended:
//
//     tTransition transition(tracker, tSupStateTracker::kLink, status);
//
// Steps up count only when they succeed, steps down always.
#pragma once

#include "platform/qvkwalp/tStatus2.h"
#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvoskp/tControlOperation.h"

#include <atomic>
#include <initializer_list>

class tSupStateTracker {
public:
    enum tState : u32 {
        kNew = 0,
        kInitialized = 10,
        kLinked = 20,
        kReserved = 30,
        kReady = 40,
        kCommitted = 50,
        kArmed = 60,
        kRunning = 70,
    };
    enum tOperation : u32 { // besides the codes of `control`
        kInitialize = 4096,
        kLink = 4097,
        kReserveResource = 4098,
        kLinkResource = 4099,
        kUnlinkResource = 4102,
        kReleaseResource = 4103,
        kUnlink = 4104,
        kCommitCancel = 4105,
    };

    tState getState() const { return state; } // also asked from other threads
    void setState(tState newState) { state = newState; }

    // The actions of a task that the supervisor takes; none at first.
    void allow(std::initializer_list<u32> actions, bool isAllowed = true)
    {
        for (const u32 action : actions)
            allowed = isAllowed ? allowed | getBit(action) : allowed & ~getBit(action);
    }
    bool isActionAllowed(u32 code) const { return allowed & getBit(code); }

    void leaveOperation(u32 code, const tStatus2& status);

private:
    static constexpr u32 getBit(u32 action)
    {
        using namespace nQVDOSK100;
        u32 bit = 1;
        for (const u32 known : {kCommit, kArm, kStart, kStop, kDisarm, kUncommit}) {
            if (known == action) return bit;
            bit <<= 1;
        }
        return 0;
    }
    bool takesOneOf(u32 action, u32 counterpart) const
    {
        return isActionAllowed(action) || isActionAllowed(counterpart);
    }

    std::atomic<tState> state = kNew;
    u32 allowed = 0;
};

class tTransition {
public:
    tTransition(tSupStateTracker& tracker, u32 code, const tStatus2& status)
        : tracker(tracker), code(code), status(status)
    {
    }
    ~tTransition() { tracker.leaveOperation(code, status); }
    tTransition(const tTransition&) = delete;
    tTransition& operator=(const tTransition&) = delete;

private:
    tSupStateTracker& tracker;
    const u32 code;
    const tStatus2& status;
};

// Takes back what was committed, armed or started, through the supervisor's own `control`.
void unwindActions(const tSupStateTracker& tracker, iPrimitiveSupervisor& supervisor, tStatus2& status);
