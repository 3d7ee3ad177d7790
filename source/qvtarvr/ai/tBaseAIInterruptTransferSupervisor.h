// Lets the processor carry a task's samples from the FIFO into the framework's buffer, at interrupt time.
#pragma once

#include "platform/qvgrop/bufferStreams.h"
#include "source/qvtarvp/ai/tBaseAIInterruptTransferPrimitive.h"
#include "source/qvtarvr/ai/tAIInterruptTransferSettings.h"
#include "source/qvtarvr/ai/tAIReadable.h"
#include "source/qvtarvr/tTrackedSupervisor.h"

namespace nQVUJR100 {
class tBaseAIDeviceFIFOSupervisor;

class tAIInterruptTransferDestination final
    : public nQVUJP100::tBaseAIInterruptTransferPrimitive::iDestination {
public:
    u32 write(u32 byteCount, tStatus2& status) override
    {
        return buffer ? buffer->writeFrom(&readable, byteCount, status) : 0;
    }
    u32 flush(tStatus2& status) override { return buffer ? buffer->flush(status) : 0; }
    void endOfTransfer(const tStatus2& reason, tStatus2& status) override
    {
        if (buffer) buffer->endOfTransfer(reason, status);
    }

    nQVGRORL100::iBufferWriteable* buffer = nullptr; // lent
    tAIReadable readable;
};

class tBaseAIInterruptTransferSupervisor final
    : public tTrackedSupervisor<nQVUJP100::tBaseAIInterruptTransferPrimitive, tAIInterruptTransferSettings> {
public:
    QV_OBJECT(tBaseAIInterruptTransferSupervisor, iPrimitiveSupervisor)
    tBaseAIInterruptTransferSupervisor()
        : tTrackedSupervisor({{"source/qvtarvr/ai/tBaseAIInterruptTransferSupervisor"}, 204}, {})
    {
    }

private:
    void onLink(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override;
    void onReserve(tStatus2& status) override { primitive->notifyReserved(status); }
    void onLinkResource(tStatus2& status) override;
    void onUnlinkResource(tStatus2& status) override;
    void onRelease(tStatus2& status) override
    {
        if (primitive) primitive->notifyReleased(status);
    }
    void onUnlink(tStatus2& status) override;

    nQVGRORL100::iBufferWriteablePrimitiveSupervisor* bufferSupervisor = nullptr;
    tBaseAIDeviceFIFOSupervisor* fifoSupervisor = nullptr;
    tAIInterruptTransferDestination destination;
};
}
