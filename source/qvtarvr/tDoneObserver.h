// Passes the end of a primitive's operation on to the framework, which wakes those who wait for the task.
#pragma once

#include "platform/qvvoskp/softwareActions.h"
#include "source/qvtarvp/iDoneObserver.h"

namespace nQVUJR100 {
class tDoneObserver final : public nQVUJP100::iDoneObserver {
public:
    explicit tDoneObserver(nQVDOSK110::iSoftwareActionStreamWritable& actions) : actions(actions) {}

    // The done event goes out even when the error could not be posted: else the task would never end.
    void notifyDone(const tStatus2& outcome, tStatus2& status) override
    {
        if (outcome.code < 0) {
            merged(status, [&](tStatus2& scratch) {
                actions.write(nQVDOSK110::tSoftwareActionForStatusEvent(outcome), scratch);
            });
        }
        merged(status, [&](tStatus2& scratch) { postDone(scratch); });
    }
    void signalDone() override
    {
        dropped([&](tStatus2& scratch) { postDone(scratch); });
    }

private:
    void postDone(tStatus2& status) { actions.write(nQVDOSK110::tSoftwareActionForIsDoneEvent(), status); }

    nQVDOSK110::iSoftwareActionStreamWritable& actions;
};
}
