// The FIFO that waveforms pass on their way to the outputs: keeps it filled, and tells the data source when
// samples were missing.
//
// tBaseAO_FIFOPrimitive.cpp holds the settings of a task, dravik/ao/tDravikAO_FIFOPrimitive.cpp the chip.
#pragma once

#include "includes/qvhavr/tInterruptDelegator.h"
#include "includes/qvhavr/tToldOnce.h"
#include "platform/qvgrop/tDMAChannel.h"
#include "platform/qvvoskp/tEvent.h"
#include "source/qvtarvp/tDeviceInfoPrimitive.h"
#include "source/qvtarvp/tPrimitiveState.h"

#include <array>
#include <span>

struct tAOCaps;

namespace nQVUJRLP100 {
namespace nDravik {
class tDravik;
}
class tDravikHelper;
class tDravikInterruptDispatcher;
}

namespace nQVUJP100 {
class iAOStreamAdapter;
class tBaseAOTimingControllerPrimitive;
class tDravikBus;

enum tAOTransferMode : u32 {
    kAOByDMA,       // the DMA channel fills the FIFO
    kAOByInterrupt, // the FIFO asks the data source for samples
    kAOByCaller,    // the caller writes them
};

class tBaseAO_FIFOPrimitive : public nQVGRODR100::iDMATransferCompleteObserver, public tDeviceInfoPrimitive {
public:
    tBaseAO_FIFOPrimitive(const tAOCaps& caps, tDravikBus& bus, const tDeviceInfoRecord& deviceInfo,
                          tStatus2& status);
    ~tBaseAO_FIFOPrimitive() override;
    tBaseAO_FIFOPrimitive(const tBaseAO_FIFOPrimitive&) = delete;
    tBaseAO_FIFOPrimitive& operator=(const tBaseAO_FIFOPrimitive&) = delete;

    // The task's settings, before the commit. Partners are borrowed; null withdraws them.
    void setTransferMode(u32 mode) { transferMode = mode; }
    void setRegeneration(u32 wanted, tStatus2& status); // the FIFO repeats what it holds
    void setConditionMode(u32 mode); // wants data when 0 empty, 1 half empty, 2 not full, 3 half until full
    void setSinglePoint(u32 wanted) { singlePoint = wanted; } // one sample a channel with each update
    void setWriteSize(u32 samples);                           // until a refill asks for another
    void setTotalSamples(u64 count) { totalSamples = count; } // of all channels; without end: all ones
    void setChannels(std::span<const u32> physicalChannels, tStatus2& status); // in the order of the samples
    void setDataSource(iAOStreamAdapter* source) { dataSource = source; }
    void setDMAChannel(nQVGRODR100::tDMAChannel* channel) { dmaChannel = channel; }
    void setTimingController(tBaseAOTimingControllerPrimitive* controller) { timingController = controller; }

    void commit(tStatus2& status);
    void arm(tStatus2& status); // with first samples in the FIFO
    void start(tStatus2& status);
    void stop(tStatus2& status);
    void disarm(tStatus2& status); // tells the data source the end of the run
    void uncommit(tStatus2& status);
    tDrivenState getState() const { return state.get(); }

    // Answer the samples written. Where the caller writes them, a FIFO that may not take them all is refused.
    u32 writeSamples(const i16* samples, u32 count, tStatus2& status);
    u32 writeSample(i16 sample, tStatus2& status);

    u32 readStatusBit1(tStatus2& status);          // wants data
    u32 readStatusBit12(tStatus2& status);         // empty
    u32 readStatusBit13(tStatus2& status);         // at least half full
    u32 readStatusBit14(tStatus2& status);         // full
    u32 hasFIFOInterruptPending(tStatus2& status); // ran dry, or met another error

    u32 getWriteSize() const { return lastWriteSize; } // samples that the last refill asked for
    void noteFirstSample() { firstSample = true; }     // the task follows the sample clock from here on
    bool hasFirstSample() const { return firstSample; }

    void onDMATransferComplete(tStatus2& status) override;

private:
    struct tWriteLines;
    struct tInterruptError { // reported later: nothing allocates at interrupt time
        i32 code;
        u32 line;
    };

    // settings and DMA
    bool repeatsDMA() const { return regeneration && transferMode == kAOByDMA; }
    void registerDMAObserver(tStatus2& status);
    void unregisterDMAObserver(tStatus2& status);
    void waitForDMATransferComplete(tStatus2& status);

    // set-up
    void programChannelOrder(tStatus2& status);
    void programPath(tStatus2& status);
    void installHandlers(tStatus2& status);
    void release(tStatus2& status);
    void clearFIFO(tStatus2& status);
    void acknowledgeErrors(tStatus2& status);
    void disableSources();
    void switchDMARequests(u32 on, tStatus2& status);
    void writeDMARequests(u32 on, tStatus2& status); // under the lock

    // samples from the source
    void prefill(tStatus2& status);
    u32 getPrefillSize() const;
    u32 getRefillSize(tStatus2& status);
    void tellEnd(tStatus2& status);

    // samples from the caller
    u32 write(std::span<const i16> samples, const tWriteLines& lines, tStatus2& status);
    bool takes(std::size_t count, tStatus2& status);
    void confirmSinglePoint(u32 overwrittenLine, tStatus2& status);

    // interrupts
    u32 onWantsData();
    u32 onUnderflow();
    template <u32 number> u32 onError();
    u32 fail(const tInterruptError& error);
    void onFailed();

    const tAOCaps& caps;
    nQVUJRLP100::nDravik::tDravik& chip;
    nQVUJRLP100::tDravikHelper& helper;
    nQVUJRLP100::tDravikInterruptDispatcher& dispatcher;

    u32 transferMode = kAOByInterrupt;
    u32 regeneration = 0;
    u32 conditionMode = 0;
    u32 singlePoint = 0;
    u32 lastWriteSize = 1;
    u64 totalSamples = 0;
    bool firstSample = false;
    u32 channelCount = 0;
    std::array<u32, 16> channels{}; // physical ones
    iAOStreamAdapter* dataSource = nullptr;
    nQVGRODR100::tDMAChannel* dmaChannel = nullptr;
    tBaseAOTimingControllerPrimitive* timingController = nullptr;
    tPrimitiveState state;

    nQVGRODR100::tDMAChannel* observedChannel = nullptr;
    tEvent dmaComplete{tEvent::manual};

    // Of the current run.
    u64 written = 0;
    bool sampleWritten = false;
    tStatus2 endReason;
    tInterruptError interruptError{};
    tToldOnce ended;
    iSync* lock; // around DMA requests and disarm, which comes from several threads

    using tHandler = tInterruptDelegator<tBaseAO_FIFOPrimitive>;
    tHandler refillHandler{*this, &tBaseAO_FIFOPrimitive::onWantsData};
    tHandler underflowHandler{*this, &tBaseAO_FIFOPrimitive::onUnderflow, &tBaseAO_FIFOPrimitive::onFailed};
    tHandler errorHandlers[4]{
        {*this, &tBaseAO_FIFOPrimitive::onError<0>, &tBaseAO_FIFOPrimitive::onFailed},
        {*this, &tBaseAO_FIFOPrimitive::onError<1>, &tBaseAO_FIFOPrimitive::onFailed},
        {*this, &tBaseAO_FIFOPrimitive::onError<2>, &tBaseAO_FIFOPrimitive::onFailed},
        {*this, &tBaseAO_FIFOPrimitive::onError<3>, &tBaseAO_FIFOPrimitive::onFailed},
    };
};
}
