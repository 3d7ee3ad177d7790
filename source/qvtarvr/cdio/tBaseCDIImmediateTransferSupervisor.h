// Clocked digital input that the task's own thread reads. Each read can tell when its first sample was taken.
#pragma once

#include "source/qvtarvp/cdio/tBaseCDIImmediateTransferPrimitive.h"
#include "source/qvtarvr/cdio/tCDIImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDIOImmediateTransferSupervisor.h"

namespace nQVUJR100 {
// The supervisor is its own stream: getInputStream() hands out this same object, so the stream
// must not be used after the supervisor is gone.
class tBaseCDIImmediateTransferSupervisor final
    : public tCDIOImmediateTransferSupervisor<
          tBaseCDIImmediateTransferSupervisor, nQVUJP100::tBaseCDIImmediateTransferPrimitive,
          tCDIImmediateTransferSettings, nQVPIRK100::iInputStreamPrimitiveSupervisor>,
      public nQVPIRK100::iInputStream {
public:
    QV_OBJECT(tBaseCDIImmediateTransferSupervisor, nQVPIRK100::iInputStreamPrimitiveSupervisor)
    tBaseCDIImmediateTransferSupervisor();

    nQVPIRK100::iInputStream* getInputStream(tStatus2& status) override
    {
        return status.code < 0 ? nullptr : this;
    }
    // The mask is ignored. Without a reserved primitive the result is 0 samples and the status
    // stays as it was.
    u32 read(u32 count, u32 timeoutMs, void* buffer, const u8* mask, nQVPIRK100::iTimingSink* sink,
             tStatus2& status) override;
    u32 query(tStatus2& status) override; // not supported

private:
    static const tAction kActions[];
    void noteStartTime(tStatus2& status);

    void configure(tStatus2& status) override;

    // When the next unread sample was taken. Starting sets it and read() advances it without a
    // lock, so reads must not overlap.
    tSSTimeAbsolute nextSampleTime;
};
}
