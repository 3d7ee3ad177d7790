// Moves analog-input samples by reading them at interrupt time, chunk by chunk, as the FIFO asks for it.
//
// tBaseAIInterruptTransferPrimitive.cpp transfers during a run,
// dravik/zevra/ai/tAIInterruptTransferPrimitive.cpp what is left after the last conversion.
#pragma once

#include "source/qvtarvp/ai/tAITransfer.h"

#include <atomic>

namespace nQVUJP100 {
class tBaseAIInterruptTransferPrimitive final : public tAITransfer,
                                                private tBaseAIDeviceFIFOPrimitive::iAIFIFOObserver {
public:
    // Reads the samples out of the FIFO and keeps them. Both operations may be called at interrupt time.
    class iDestination {
    public:
        virtual ~iDestination() = default;
        virtual u32 write(u32 byteCount, tStatus2& status) = 0; // bytes taken
        virtual u32 flush(tStatus2&) { return 0; }
        virtual void endOfTransfer(const tStatus2& reason, tStatus2& status) = 0;
    };

    tBaseAIInterruptTransferPrimitive(const tAITransferPartners& partners, tStatus2& status);
    ~tBaseAIInterruptTransferPrimitive() override;

    void notifyReserved(tStatus2& status);
    void commitObservers(tStatus2& status);
    void commit(tStatus2& status);
    void arm(tStatus2& status);
    void start(tStatus2& status); // not supported, and neither is stop: the timing engine runs the transfer
    void stop(tStatus2& status);
    void disarm(tStatus2& status);
    void uncommit(tStatus2& status);
    void uncommitObservers(tStatus2& status);
    void notifyReleased(tStatus2& status);

    iDestination* destination = nullptr; // lent by the supervisor

private:
    void lowerTo(tTransferState wanted);
    void onFIFOInterrupt(tBaseAIDeviceFIFOPrimitive& fifo, tStatus2& status) override;
    void transferAvailable(tStatus2& reason, tStatus2& status);
    void endRun(const tStatus2& reason, tStatus2& status) override;
    void endTransfer(const tStatus2& reason, tStatus2& status);
    bool onLastConvert() override;
    void onLastConvertDeferred(tStatus2& status) override;
    void drainFIFO(tStatus2& reason, tStatus2& status);

    std::atomic<tTransferState> state = kTransferReleased;
    u64 chunkSize = 0; // bytes, of the committed task
};
}
