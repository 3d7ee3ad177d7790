// Moves samples between a DMA channel and a stream buffer.
#pragma once

#include "platform/bus/iDMAPort.h"
#include "platform/qvgrop/tDMAChannel.h"
#include "platform/qvgrop/tStreamBuffer.h"
#include "platform/qvvoskp/iPrimitiveSupervisor.h"

namespace nQVGRODR100 {
class iCoordinatorDataMovementCompleteObserver {
public:
    virtual ~iCoordinatorDataMovementCompleteObserver() = default;
    virtual void dataMovementComplete(tStatus2&) = 0;
};
class iDMATransferCoordinator {
public:
    virtual ~iDMATransferCoordinator() = default;
    virtual u32 endOfTransfer(const tStatus2& reason, tStatus2&) = 0;
    virtual void setReader(nQVHOLQL100::iReadable<u8>*, tStatus2&) = 0; // null withdraws
    virtual void setDataMovementCompleteObserver(iCoordinatorDataMovementCompleteObserver*, tStatus2&) = 0;
};
class iDMATransferCoordinatorSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(iDMATransferCoordinatorSupervisor, iPrimitiveSupervisor)
    virtual iDMATransferCoordinator* getCoordinator(tStatus2&) = 0;
};
class tDMATransferCoordinator : public iDMATransferCoordinator, public iDMAPort { // usable without a run-time
public:
    tDMATransferCoordinator(iBus&, tDMAChannel&, nQVGRORL100::tStreamBuffer&, u32 isOutput);
    void start(u64 totalBytes, tStatus2&); // 0: no end
    void stop(tStatus2&);
};
}
