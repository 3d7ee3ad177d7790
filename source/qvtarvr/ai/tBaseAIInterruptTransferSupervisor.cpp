#include "source/qvtarvr/ai/tBaseAIInterruptTransferSupervisor.h"

#include "source/qvtarvr/ai/tBaseAIDeviceFIFOSupervisor.h"

namespace nQVUJR100 {
void tBaseAIInterruptTransferSupervisor::onLink(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status)
{
    bufferSupervisor = findSupervisor<nQVGRORL100::iBufferWriteablePrimitiveSupervisor>(
        map, settings.bufferSupervisorKey, status);
    fifoSupervisor = findSupervisor<tBaseAIDeviceFIFOSupervisor>(map, settings.fifoSupervisorKey, status);
}

void tBaseAIInterruptTransferSupervisor::onLinkResource(tStatus2& status)
{
    destination.buffer = bufferSupervisor->getBufferWriteable(status);
    destination.readable.fifo = fifoSupervisor->getFIFO();
    if (status.code >= 0) primitive->destination = &destination;
}

void tBaseAIInterruptTransferSupervisor::onUnlinkResource(tStatus2&)
{
    if (primitive) primitive->destination = nullptr;
    destination.buffer = nullptr;
    destination.readable.fifo = nullptr;
}

void tBaseAIInterruptTransferSupervisor::onUnlink(tStatus2&)
{
    bufferSupervisor = nullptr;
    fifoSupervisor = nullptr;
}
}
