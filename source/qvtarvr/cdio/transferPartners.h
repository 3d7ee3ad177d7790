// The host's end of clocked-digital transfers: what a supervisor puts between a transfer primitive and the
// framework's buffers. Links are borrowed; null withdraws them.
#pragma once

#include "platform/qvgrop/tDMATransferCoordinator.h"
#include "source/qvtarvp/cdio/tBaseCDI_FIFOPrimitive.h"
#include "source/qvtarvp/cdio/tBaseCDO_FIFOPrimitive.h"
#include "source/qvtarvp/cdio/tCDIOInterruptTransferPrimitive.h"
#include "source/qvtarvp/cdio/tCDIO_DMATransferPrimitive.h"

namespace nQVUJR100 {

// Tells the transfer when the DMA coordinator has moved all samples, and the coordinator when the run ends.
class tCDIO_DMATransferPartner final : public nQVUJP100::tCDIO_DMATransferPrimitive::iPartner,
                                       public nQVGRODR100::iCoordinatorDataMovementCompleteObserver {
public:
    void setCoordinator(nQVGRODR100::iDMATransferCoordinator* newCoordinator)
    {
        coordinator = newCoordinator;
    }

    void endOfTransfer(const tStatus2& reason, tStatus2& status) override
    {
        if (coordinator) coordinator->endOfTransfer(reason, status);
    }
    void attach(nQVUJP100::tCDIO_DMATransferPrimitive* newTransfer, tStatus2& status) override
    {
        transfer = newTransfer;
        if (coordinator) coordinator->setDataMovementCompleteObserver(transfer ? this : nullptr, status);
    }
    void dataMovementComplete(tStatus2& status) override
    {
        if (transfer) transfer->transferComplete(status);
    }

private:
    nQVGRODR100::iDMATransferCoordinator* coordinator = nullptr;
    nQVUJP100::tCDIO_DMATransferPrimitive* transfer = nullptr;
};

// The FIFOs as the buffer library sees them.
struct tCDIReadable final : nQVHOLQL100::iReadable<u8> {
    u32 read(u8* samples, u32 byteCount, tStatus2& status) override
    {
        return fifo ? fifo->read(samples, byteCount, status) : 0;
    }
    nQVUJP100::tBaseCDI_FIFOPrimitive* fifo = nullptr;
};
struct tCDOWriteable final : nQVHOLQL100::iWriteable<u8> {
    u32 write(const u8* samples, u32 byteCount, tStatus2& status) override
    {
        return fifo ? fifo->write(samples, byteCount, status) : 0;
    }
    nQVUJP100::tBaseCDO_FIFOPrimitive* fifo = nullptr;
};

// Lets the buffer library move samples between its ring and the FIFO.
template <class Stream, class FIFOSide, auto moveBytes> class tCDIOInterruptTransferPartner final
    : public nQVUJP100::tCDIOInterruptTransferPrimitive::iPartner {
public:
    // Both while no observer is registered.
    void link(Stream* newStream, decltype(FIFOSide::fifo) fifo)
    {
        stream = newStream;
        fifoSide.fifo = fifo;
    }

    u32 transfer(u32 byteCount, tStatus2& status) override
    {
        return stream ? (stream->*moveBytes)(&fifoSide, byteCount, status) : 0;
    }
    void endOfTransfer(const tStatus2& reason, tStatus2& status) override
    {
        if (stream) stream->endOfTransfer(reason, status);
    }

private:
    Stream* stream = nullptr;
    FIFOSide fifoSide;
};
using tCDIInterruptTransferDestination =
    tCDIOInterruptTransferPartner<nQVGRORL100::iBufferWriteable, tCDIReadable,
                                  &nQVGRORL100::iBufferWriteable::writeFrom>;
using tCDOInterruptTransferSource = tCDIOInterruptTransferPartner<nQVGRORL100::iBufferReadable, tCDOWriteable,
                                                                  &nQVGRORL100::iBufferReadable::readInto>;
}
