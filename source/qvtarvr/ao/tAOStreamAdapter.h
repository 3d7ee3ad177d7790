// Brings a waveform from the buffer of its task to the FIFO, and tells the end of the run to whoever moves
// the samples.
#pragma once

#include "platform/qvgrop/tDMATransferCoordinator.h"
#include "platform/qvgrop/tStreamBuffer.h"
#include "source/qvtarvp/ao/iAOStreamAdapter.h"
#include "source/qvtarvp/ao/tBaseAO_FIFOPrimitive.h"

namespace nQVUJR100 {
class tAOStreamAdapter final : public nQVUJP100::iAOStreamAdapter, nQVHOLQL100::iWriteable<u8> {
public:
    // All borrowed. A DMA channel needs the coordinator alone, the interrupt-driven transfer the others.
    struct tPartners {
        nQVGRODR100::iDMATransferCoordinator* coordinator = nullptr;
        nQVHOLQL100::iReadable<u8>* readable = nullptr; // the buffer's end and what it holds
        nQVGRORL100::iBufferReadable* buffer = nullptr;
        nQVUJP100::tBaseAO_FIFOPrimitive* fifo = nullptr;
    } partners;

    u32 transfer(u32 count, tStatus2& status) override
    {
        return partners.buffer ? partners.buffer->readInto(this, count * kSampleSize, status) / kSampleSize
                               : 0;
    }
    u32 transferOne(tStatus2& status) override { return transfer(1, status); }
    u32 query() override
    {
        if (!partners.readable) return 0;
        return dropped([&](tStatus2& scratch) { return partners.readable->getAvailable(scratch); });
    }

    // Nobody can do anything about an error here: the run is over.
    u32 forward(const tStatus2& reason, tStatus2&) override
    {
        return dropped([&](tStatus2& scratch) {
            if (partners.coordinator) return partners.coordinator->endOfTransfer(reason, scratch);
            return partners.readable ? partners.readable->endOfTransfer(reason, scratch) : 0;
        });
    }

private:
    static constexpr u32 kSampleSize = sizeof(i16);

    u32 write(const u8* bytes, u32 count, tStatus2& status) override // called by the buffer
    {
        const i16* samples = reinterpret_cast<const i16*>(bytes);
        return partners.fifo->writeSamples(samples, count / kSampleSize, status) * kSampleSize;
    }
    u32 writeByte(const u8* byte, tStatus2& status) override // a sample of its own, 0 to 255
    {
        return partners.fifo->writeSample(*byte, status) * kSampleSize;
    }
};
}
