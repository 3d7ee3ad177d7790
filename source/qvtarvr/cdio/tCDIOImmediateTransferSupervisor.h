// What the supervisors of clocked digital input and output have in common when the task's own thread moves
// the samples: the end of a run, which their primitive finds, is passed on to the task.
#pragma once

#include "includes/qvhavr/tDoneAndErrorEventRegistrarAndLinker.h"
#include "platform/qvbevfp/streams.h"
#include "source/qvtarvr/tActionSupervisor.h"
#include "source/qvtarvr/tDoneObserver.h"

#include <optional>

namespace nQVUJR100 {
template <class Self, class Primitive, class Settings, class Interface> class tCDIOImmediateTransferSupervisor
    : public tActionSupervisor<Self, Primitive, Settings, Interface> {
    using tBase = tActionSupervisor<Self, Primitive, Settings, Interface>;

public:
    void requestCancel(tStatus2&) override
    {
        if (this->tracker.getState() >= tBase::kReady && this->primitive) this->primitive->requestAbort();
    }

protected:
    using tBase::tBase;

private:
    void onInitialize(tStatus2& status) override
    {
        events.link(this->facade, status);
        if (status.code >= 0) doneObserver.emplace(*events.getStream());
    }
    void onReserve(tStatus2& status) override
    {
        this->primitive->setDoneObserver(&*doneObserver);
        if (!this->primitive->getDeviceInfo().simulated) events.reserve({nQVDOSK110::kIsDone}, status);
    }
    void onRelease(tStatus2& status) override
    {
        if (this->primitive) this->primitive->setDoneObserver(nullptr);
        events.release(status);
    }

    tDoneAndErrorEventRegistrarAndLinker events;
    std::optional<tDoneObserver> doneObserver;
};
}
