// Serves the reads of a task whose samples come on the reader's thread. Each read can tell when its first
// sample was taken.
//
// Completed by tAIImmediateTransferSupervisor (straight from the FIFO) and tAIImmediateDMATransferSupervisor
// (out of a ring that a DMA channel fills).
#pragma once

#include "includes/qvhavr/tDoneAndErrorEventRegistrarAndLinker.h"
#include "platform/qvbevfp/streams.h"
#include "source/qvtarvp/ai/tBaseAIImmediateDMATransferPrimitive.h"
#include "source/qvtarvp/ai/tBaseAIImmediateTransferPrimitive.h"
#include "source/qvtarvr/ai/tAIImmediateTransferSettings.h"
#include "source/qvtarvr/tTrackedSupervisor.h"

namespace nQVUJR100 {
template <class Primitive> class tBaseAIImmediateTransferSupervisor
    : public tTrackedSupervisor<Primitive, tAIImmediateTransferSettings,
                                nQVPIRK100::iInputStreamPrimitiveSupervisor>,
      public nQVPIRK100::iInputStream {
public:
    QV_OBJECT(tBaseAIImmediateTransferSupervisor, nQVPIRK100::iInputStreamPrimitiveSupervisor)
    tBaseAIImmediateTransferSupervisor();

    nQVPIRK100::iInputStream* getInputStream(tStatus2& status) override
    {
        return status.code < 0 ? nullptr : this;
    }
    void reserveResource(tStatus2& status) override;
    void releaseResource(tStatus2& status) override;
    u32 read(u32 count, u32 timeoutMs, void* buffer, const u8* mask, nQVPIRK100::iTimingSink* sink,
             tStatus2& status) override;
    u32 query(tStatus2& status) override;

protected:
    using tTracked = tTrackedSupervisor<Primitive, tAIImmediateTransferSettings,
                                        nQVPIRK100::iInputStreamPrimitiveSupervisor>;
    using tTracked::primitive, tTracked::settings, tTracked::tracker;

    // An object of this class alone cannot be used.
    void reservePrimitive(tStatus2& status) override;
    void releasePrimitive(tStatus2& status) override;

    void onDeploy(tStatus2&) override { sampleInterval = settings.samplePeriod; }
    void onLink(nQVDOSK100::iPrimitiveSupervisorMap*, tStatus2& status) override
    {
        events.link(this->facade, status);
    }
    void onLinkResource(tStatus2& status) override { events.linkResource(primitive.get(), status); }
    void onUnlinkResource(tStatus2& status) override { events.unlinkResource(primitive.get(), status); }
    void onUnlink(tStatus2&) override { events.unlink(); }

private:
    tDoneAndErrorEventRegistrarAndLinker events;
    tSSTimeAbsolute sampleInterval, nextSampleTime;
};

class tAIImmediateTransferSupervisor final
    : public tBaseAIImmediateTransferSupervisor<nQVUJP100::tBaseAIImmediateTransferPrimitive> {
public:
    QV_OBJECT(tAIImmediateTransferSupervisor, nQVPIRK100::iInputStreamPrimitiveSupervisor)
    void requestCancel(tStatus2& status) override;

private:
    void reservePrimitive(tStatus2& status) override;
    void releasePrimitive(tStatus2& status) override;
    void configure(tStatus2& status) override;
};
}
