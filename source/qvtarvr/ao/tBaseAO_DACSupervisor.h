// Reserves one analog output for a task, and writes samples straight to its converter.
#pragma once

#include "platform/qvbevfp/streams.h"
#include "source/qvtarvp/ao/tBaseAO_DACPrimitive.h"
#include "source/qvtarvr/ao/tAO_DACSettings.h"
#include "source/qvtarvr/tActionSupervisor.h"

namespace nQVUJR100 {
// Is both the supervisor of one converter and the output stream it gives out, so samples go from
// the caller through write to the reserved primitive with no buffer between.
class tBaseAO_DACSupervisor final
    : public tActionSupervisor<tBaseAO_DACSupervisor, nQVUJP100::tBaseAO_DACPrimitive, tAO_DACSettings,
                               nQVPIRK100::iOutputStreamPrimitiveSupervisor>,
      public nQVPIRK100::iOutputStream {
public:
    QV_OBJECT(tBaseAO_DACSupervisor, nQVPIRK100::iOutputStreamPrimitiveSupervisor)
    tBaseAO_DACSupervisor();

    // The stream is this object itself: the caller gets no ownership, and the pointer lasts as
    // long as the supervisor.
    nQVPIRK100::iOutputStream* getOutputStream(tStatus2&) override { return this; }
    nQVUJP100::tBaseAO_DACPrimitive* getDAC() const { return primitive.get(); } // null unless reserved

    // Counts in i16 samples; the timeout and the mask are ignored.
    u32 write(u32 count, u32 timeoutMs, const void* data, const u16* channelMask, tStatus2& status) override;
    u32 query(tStatus2&) override { return 0; }

private:
    static const tAction kActions[];
    void configure(tStatus2& status) override;
};
}
