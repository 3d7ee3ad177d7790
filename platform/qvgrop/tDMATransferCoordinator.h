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

// The host end of a DMA channel from `start` to `stop`. Usable without a run-time.
class tDMATransferCoordinator : public iDMATransferCoordinator, public iDMAPort {
public:
    tDMATransferCoordinator(iBus&, tDMAChannel&, nQVGRORL100::tStreamBuffer&, u32 isOutput);
    ~tDMATransferCoordinator() override;
    void setChannel(tDMAChannel&);         // while stopped
    void start(u64 totalBytes, tStatus2&); // 0: no end
    void stop(tStatus2&);

    u32 endOfTransfer(const tStatus2& reason, tStatus2&) override;
    void setReader(nQVHOLQL100::iReadable<u8>*, tStatus2&) override;
    void setDataMovementCompleteObserver(iCoordinatorDataMovementCompleteObserver*, tStatus2&) override;

    // called by the bus, the first two at interrupt level
    u32 store(const void* bytes, u32 count) override;
    u32 load(void* bytes, u32 count) override;
    void moved() override;
    bool wantsMoved() override { return total && done >= total && !told; }

private:
    u32 capToTotal(u32 count) const;

    iBus* bus;
    tDMAChannel* channel;
    nQVGRORL100::tStreamBuffer& buffer;
    const bool isOutput;
    bool running = false;
    u64 total = 0, done = 0; // bytes
    bool told = false;
    nQVHOLQL100::iReadable<u8>* reader = nullptr; // for odd samples that a real channel cannot move
    iCoordinatorDataMovementCompleteObserver* observer = nullptr;
};
}
