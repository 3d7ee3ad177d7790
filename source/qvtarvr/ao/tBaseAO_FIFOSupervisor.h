// Plays the waveform of a task through the FIFO. Its samples come by DMA, out of the task's buffer at
// interrupt time, or from the caller, as the settings say.
#pragma once

#include "platform/qvbevfp/streams.h"
#include "platform/qvgrop/bufferStreams.h"
#include "source/qvtarvr/ao/settings.h"
#include "source/qvtarvr/ao/tAOStreamAdapter.h"
#include "source/qvtarvr/tActionSupervisor.h"

namespace nQVUJR100 {
class tBaseAO_FIFOSupervisor final
    : public tActionSupervisor<tBaseAO_FIFOSupervisor, nQVUJP100::tBaseAO_FIFOPrimitive, tAO_FIFOSettings,
                               nQVPIRK100::iOutputStreamPrimitiveSupervisor>,
      public nQVPIRK100::iOutputStream {
public:
    QV_OBJECT(tBaseAO_FIFOSupervisor, nQVPIRK100::iOutputStreamPrimitiveSupervisor)
    tBaseAO_FIFOSupervisor();

    enum tControlCode : u32 { // besides a task's actions; each answers 4 bytes
        kIsCommitted = 257,
        kIsArmed = 258,
        kIsFull = 259,
        kIsEmpty = 260,
        kIsHalfFull = 261,
    };

    // Samples of the caller.
    nQVPIRK100::iOutputStream* getOutputStream(tStatus2&) override { return this; }
    u32 write(u32 setCount, u32 timeoutMs, const void* data, const u16* channelMask,
              tStatus2& status) override;
    u32 query(tStatus2&) override { return 0; }

private:
    static const tAction kActions[];
    void stop(tStatus2& status);
    void disarm(tStatus2& status);
    u32 isCommitted(tStatus2&) { return primitive->getState() == nQVUJP100::kCommitted; }
    u32 isArmed(tStatus2&) { return primitive->getState() == nQVUJP100::kArmed; }

    void configure(tStatus2& status) override;
    void onLink(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override;
    void onLinkResource(tStatus2& status) override;
    void linkDMA(tStatus2& status);
    void linkBuffer(tStatus2& status);
    void onUnlinkResource(tStatus2& status) override;
    void onUnlink(tStatus2& status) override;

    // Their classes depend on the transfer mode.
    nQVBRQ100::tObject* sourceSupervisor = nullptr; // null where the caller writes the samples
    nQVBRQ100::tObject* channelSupervisor = nullptr;

    tAOStreamAdapter source;
};
}
