// Gives a task one sample of its static lines for each change of some of them.
#pragma once

#include "includes/qvhavr/tDoneAndErrorEventRegistrarAndLinker.h"
#include "source/qvtarvr/cdio/iCDI_DMATransferSupervisor.h"
#include "source/qvtarvr/dravik/dio/tChangeDetectionPrimitive.h"
#include "source/qvtarvr/tActionSupervisor.h"

namespace nQVUJR100 {
// The base runs the actions of the table and calls the hooks below; this class adds the partners
// and the events. Supervisors found in onLink are kept as plain pointers until onUnlink sets them
// to null.
class tChangeDetectionSupervisor final
    : public tActionSupervisor<tChangeDetectionSupervisor, tChangeDetectionPrimitive,
                               tChangeDetectionSettings, nQVPIRK100::iInputStreamPrimitiveSupervisor> {
public:
    QV_OBJECT(tChangeDetectionSupervisor, nQVPIRK100::iInputStreamPrimitiveSupervisor)
    tChangeDetectionSupervisor();

    using enum tChangeDetectionSettings::tControlCode;

    // The primitive is itself the stream, so callers can use the result only while this supervisor
    // holds the primitive.
    nQVPIRK100::iInputStream* getInputStream(tStatus2&) override { return primitive.get(); }
    void requestCancel(tStatus2& status) override;

private:
    static const tAction kActions[];
    // The primitive's uncommit takes no status, so this wrapper gives it the form that the action
    // table uses for its other entries.
    void uncommit(tStatus2&) { primitive->uncommit(); }

    void onInitialize(tStatus2& status) override { events.link(facade, status); }
    void onLink(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override;
    void onReserve(tStatus2& status) override;
    void onLinkResource(tStatus2& status) override;
    void onUnlinkResource(tStatus2& status) override;
    // Does not ask whether onReserve had reserved an event, which it leaves out without a buffer
    // or on a simulated device.
    void onRelease(tStatus2& status) override { events.release(status); }
    void onUnlink(tStatus2& status) override;

    tDoneAndErrorEventRegistrarAndLinker events;

    // Each may be missing.
    nQVFAW100::iDigReadablePrimSup* readableSupervisor = nullptr;
    iCDI_DMATransferSupervisor* transferSupervisor = nullptr;
    nQVDOSK110::iSchedulerActionSupervisor* scheduler = nullptr; // makes its action with its resources
};
}
