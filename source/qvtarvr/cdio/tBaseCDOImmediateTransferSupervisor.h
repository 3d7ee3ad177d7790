// Clocked digital output that the task's own thread writes.
#pragma once

#include "source/qvtarvp/cdio/tBaseCDOImmediateTransferPrimitive.h"
#include "source/qvtarvr/cdio/tCDIOImmediateTransferSupervisor.h"
#include "source/qvtarvr/cdio/tCDOImmediateTransferSettings.h"

namespace nQVUJR100 {
// The supervisor is its own stream: getOutputStream() hands out this same object, so the stream
// must not be used after the supervisor is gone.
class tBaseCDOImmediateTransferSupervisor final
    : public tCDIOImmediateTransferSupervisor<
          tBaseCDOImmediateTransferSupervisor, nQVUJP100::tBaseCDOImmediateTransferPrimitive,
          tCDOImmediateTransferSettings, nQVPIRK100::iOutputStreamPrimitiveSupervisor>,
      public nQVPIRK100::iOutputStream {
public:
    QV_OBJECT(tBaseCDOImmediateTransferSupervisor, nQVPIRK100::iOutputStreamPrimitiveSupervisor)
    tBaseCDOImmediateTransferSupervisor();

    // Gives the stream before the start, too, although write() takes nothing until then.
    nQVPIRK100::iOutputStream* getOutputStream(tStatus2& status) override
    {
        return status.code < 0 ? nullptr : this;
    }
    u32 write(u32 count, u32 timeoutMs, const void* data, const u16* channelMask, tStatus2& status) override;
    u32 query(tStatus2& status) override; // not supported

private:
    // Static, as the steps are the same for all objects; the state they lead to is kept per
    // object.
    static const tAction kActions[];
    void configure(tStatus2& status) override;
};
}
