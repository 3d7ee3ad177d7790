#include "includes/qvhavr/tSupStateTracker.h"

#include <algorithm>

using namespace nQVDOSK100;

void tSupStateTracker::leaveOperation(u32 code, const tStatus2& status)
{
    const auto reach = [&](tState next) {
        if (status.code >= 0) state = next;
    };
    // Down to the highest state that the supervisor takes part in.
    const tState committedOrReady = takesOneOf(kCommit, kUncommit) ? kCommitted : kReady;

    switch (code) {
    case kInitialize: return reach(kInitialized);
    case kLink: return reach(kLinked);
    case kReserveResource: return reach(kReserved);
    case kLinkResource: return reach(kReady);
    case kCommit: return reach(kCommitted);
    case kArm: return reach(kArmed);
    case kStart: return reach(kRunning);

    case kStop: state = takesOneOf(kArm, kDisarm) ? kArmed : committedOrReady; return;
    case kDisarm: state = committedOrReady; return;
    case kUncommit: state = kReady; return;
    case kCommitCancel: state = std::min(getState(), kReady); return;
    case kUnlinkResource: state = kReserved; return;
    case kReleaseResource: state = kLinked; return;
    case kUnlink: state = kInitialized; return;
    }
}

void unwindActions(const tSupStateTracker& tracker, iPrimitiveSupervisor& supervisor, tStatus2& status)
{
    constexpr struct {
        tSupStateTracker::tState from;
        u32 action;
    } kSteps[] = {
        {tSupStateTracker::kRunning, kStop},
        {tSupStateTracker::kArmed, kDisarm},
        {tSupStateTracker::kCommitted, kUncommit},
    };
    const auto state = tracker.getState();
    for (const auto& step : kSteps) {
        if (state < step.from || !tracker.isActionAllowed(step.action)) continue;
        merged(status,
               [&](tStatus2& scratch) { supervisor.control(step.action, nullptr, nullptr, scratch); });
    }
}
