// The analog-input FIFO as the buffer library reads it: bytes, whole samples only.
#pragma once

#include "platform/qvgrop/iReadable.h"
#include "source/qvtarvp/ai/tBaseAIDeviceFIFOPrimitive.h"

namespace nQVUJR100 {
class tAIReadable final : public nQVHOLQL100::iReadable<u8> {
public:
    u32 read(u8* buffer, u32 byteCount, tStatus2& status) override
    {
        if (!fifo) return 0;
        return fifo->readSamples(buffer, byteCount / getSampleSize(), status) * getSampleSize();
    }
    u32 getAvailable(tStatus2& status) override // at least one sample, or none
    {
        return fifo && status.code >= 0 && !fifo->isFIFOEmpty(status) ? getSampleSize() : 0;
    }

    nQVUJP100::tBaseAIDeviceFIFOPrimitive* fifo = nullptr; // lent; null: there is never anything to read

private:
    u32 getSampleSize() const { return fifo->getSettings().bytesPerSample; }
};
}
