// Writes sets of samples, one sample for each output of the task, without a FIFO. The outputs are those that
// the task's DAC supervisors have reserved.
#pragma once

#include "includes/qvhavr/tDoneAndErrorEventRegistrarAndLinker.h"
#include "platform/qvbevfp/streams.h"
#include "source/qvtarvr/ao/tAO_DACTransferSettings.h"
#include "source/qvtarvr/tActionSupervisor.h"

namespace nQVUJP100 {
class tBaseAOTimingControllerPrimitive;
class tBaseAO_DACPrimitive;
}

namespace nQVUJR100 {
class tBaseAO_DACTransferSupervisor final
    : public tActionSupervisor<tBaseAO_DACTransferSupervisor, tNoPrimitive, tAO_DACTransferSettings,
                               nQVPIRK100::iOutputStreamPrimitiveSupervisor>,
      public nQVPIRK100::iOutputStream {
public:
    QV_OBJECT(tBaseAO_DACTransferSupervisor, nQVPIRK100::iOutputStreamPrimitiveSupervisor)
    tBaseAO_DACTransferSupervisor();

    nQVPIRK100::iOutputStream* getOutputStream(tStatus2&) override { return this; }

    // Outputs whose place in the mask is 0 keep their value; their samples are in the data all the same.
    u32 write(u32 setCount, u32 timeoutMs, const void* data, const u16* channelMask,
              tStatus2& status) override;
    u32 query(tStatus2& status) override;

private:
    static const tAction kActions[];
    void tellDone(tStatus2& status);

    void onInitialize(tStatus2& status) override { events.link(facade, status); }
    void onLink(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override;
    void onReserve(tStatus2& status) override;
    void onLinkResource(tStatus2& status) override;
    void onUnlinkResource(tStatus2& status) override;
    void onRelease(tStatus2& status) override { events.release(status); }
    void onUnlink(tStatus2& status) override;

    tDoneAndErrorEventRegistrarAndLinker events;
    std::vector<nQVBRQ100::tObject*> dacSupervisors; // in the order of the samples
    nQVBRQ100::tObject* timingSupervisor = nullptr;

    // While the resources are linked.
    std::vector<nQVUJP100::tBaseAO_DACPrimitive*> dacs;
    nQVUJP100::tBaseAOTimingControllerPrimitive* timing = nullptr; // null: not used
};
}
