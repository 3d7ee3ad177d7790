// Moves analog-input samples into the host's memory by DMA, and tells the DMA stream when the run has ended.
//
// After the last conversion a thread waits until the channel has emptied the FIFO.
#pragma once

#include "source/qvtarvp/ai/tAITransfer.h"
#include "source/qvtarvp/tSingleActionOnceSignallableThread.h"

namespace nQVDOSK110 {
class iSoftwareActionStreamWritable;
}
namespace nQVGRODR100 {
class iDMATransferCoordinator;
}

namespace nQVUJP100 {
class tBaseAI_DMATransferPrimitive final : public tAITransfer, private tSingleActionOnceSignallableThread {
public:
    tBaseAI_DMATransferPrimitive(const tAITransferPartners& partners, tStatus2& status);
    ~tBaseAI_DMATransferPrimitive() override;

    void configure(const tAI_DMATransferRuntimeData& given, tStatus2& status);
    void commitObservers(tStatus2& status);
    void commit(tStatus2& status);
    void arm(tStatus2& status);
    void start(tStatus2& status); // not supported, and neither is stop: the timing engine runs the transfer
    void stop(tStatus2& status);
    void disarm(tStatus2& status);
    void uncommit(tStatus2& status);
    void uncommitObservers(tStatus2& status);

    void signalThread(tStatus2& status) { requestStop(status); } // ends the wait for the FIFO

    // Lent by the supervisor.
    i32 dmaChannel = -1; // -1: none
    nQVGRODR100::iDMATransferCoordinator* dmaStream = nullptr;
    nQVDOSK110::iSoftwareActionStreamWritable* doneSink = nullptr; // hears of the end through the stream

private:
    void endRun(const tStatus2& reason, tStatus2& status) override;
    void onLastConvertDeferred(tStatus2& status) override;
    u32 action(tStatus2& status) override;
    void endTransfer(const tStatus2& reason, tStatus2& status);

    tAI_DMATransferRuntimeData settings;
    bool armed = false; // `arm` and `disarm`, on the threads of the task
};
}
