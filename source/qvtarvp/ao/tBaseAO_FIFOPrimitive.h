// The FIFO that waveforms pass on their way to the outputs: keeps it filled, and tells the data source when
// samples were missing.
//
// tBaseAO_FIFOPrimitive.cpp holds the settings of a task, dravik/ao/tDravikAO_FIFOPrimitive.cpp the chip. The
// order of its steps and those of the timing engine stands in dravik/ao/tDravikAOSubsystem.h.
#pragma once

#include "includes/qvhavr/tInterruptDelegator.h"
#include "platform/qvgrop/tDMAChannel.h"
#include "platform/qvvoskp/tEvent.h"
#include "source/qvtarvp/ao/tAORun.h"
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
    tBaseAO_FIFOPrimitive(const tAOCaps& caps, tDravikBus& bus, tAORun& run,
                          const tDeviceInfoRecord& deviceInfo, tStatus2& status);
    ~tBaseAO_FIFOPrimitive() override;
    tBaseAO_FIFOPrimitive(const tBaseAO_FIFOPrimitive&) = delete;
    tBaseAO_FIFOPrimitive& operator=(const tBaseAO_FIFOPrimitive&) = delete;

    // The task's settings. They count from the next commit on.
    void setTransferMode(u32 mode) { requested.transferMode = mode; }
    void setRegeneration(u32 wanted, tStatus2& status); // the FIFO repeats what it holds
    void setSourceRepeats(u32 repeats) { requested.sourceRepeats = repeats; } // its samples, for ever
    void setConditionMode(u32 mode); // wants data when 0 empty, 1 half empty, 2 not full, 3 half until full
    void setSinglePoint(u32 wanted) { requested.singlePoint = wanted; } // one sample a channel an update
    void setWriteSize(u32 samples);                                     // until a refill asks for another
    void setTotalSamples(u64 count) { requested.totalSamples = count; } // of all channels; no end: all ones
    void setChannels(std::span<const u32> physicalChannels, tStatus2& status); // in the order of the samples

    // Partners are borrowed; null withdraws them at once.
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
    u32 getChannelCount() const { return options.channelCount; } // 0 unless committed

    // Answer the samples written. Where the caller writes them, a FIFO that may not take them all is refused.
    u32 writeSamples(const i16* samples, u32 count, tStatus2& status);
    u32 writeSample(i16 sample, tStatus2& status);

    u32 wantsData(tStatus2& status);
    u32 isEmpty(tStatus2& status);
    u32 isHalfFull(tStatus2& status); // or more
    u32 isFull(tStatus2& status);
    u32 hasFIFOInterruptPending(tStatus2& status); // ran dry, or met another error

    u32 getWriteSize() const { return lastWriteSize; } // samples that the last refill asked for
    void noteFirstSample() { firstSample = true; }     // the task follows the sample clock from here on
    bool hasFirstSample() const { return firstSample; }

    void onDMATransferComplete(tStatus2& status) override;

private:
    struct tWriteLines;
    struct tOptions {
        u32 transferMode = kAOByInterrupt;
        u32 regeneration = 0;
        u32 sourceRepeats = 0;
        u32 conditionMode = 0;
        u32 singlePoint = 0;
        u32 writeSize = 1;
        u64 totalSamples = 0;
        u32 channelCount = 0;
        std::array<u32, 16> channels{}; // physical ones
    };

    // settings and DMA
    bool repeatsDMA() const { return options.regeneration && options.transferMode == kAOByDMA; }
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
    void askWhen(u32 conditionMode, tStatus2& status);
    u32 getPrefillSize() const;
    u32 getRefillSize(tStatus2& status);
    u32 getWholeSets(u32 samples) const;
    void tellEnd(tStatus2& status);

    // samples from the caller
    u32 write(std::span<const i16> samples, const tWriteLines& lines, tStatus2& status);
    bool takes(std::size_t count, tStatus2& status);
    u64 getRoom(tStatus2& status);
    void confirmSinglePoint(u32 overwrittenLine, tStatus2& status);

    // interrupts
    u32 onWantsData();
    u32 onUnderflow();
    template <u32 number> u32 onError();
    u32 fail(const tAORun::tError& error);
    void onFailed();

    const tAOCaps& caps;
    nQVUJRLP100::nDravik::tDravik& chip;
    nQVUJRLP100::tDravikHelper& helper;
    nQVUJRLP100::tDravikInterruptDispatcher& dispatcher;

    tOptions requested;
    tOptions options; // of the commit that stands; nothing else changes them
    iAOStreamAdapter* dataSource = nullptr;
    nQVGRODR100::tDMAChannel* dmaChannel = nullptr;
    tBaseAOTimingControllerPrimitive* timingController = nullptr;
    tPrimitiveState state;

    nQVGRODR100::tDMAChannel* observedChannel = nullptr;
    tEvent dmaComplete{tEvent::manual};

    tAORun& run;
    u64 written = 0;       // samples of this run. While the interrupt refills, by its handler alone
    u64 updatesBefore = 0; // those that had come when the caller's samples were last counted from 0
    u32 lastWriteSize = 1; // written by commit, then by the handler that refills
    bool firstSample = false;
    bool sampleWritten = false;

    using tHandler = tInterruptDelegator<tBaseAO_FIFOPrimitive>;
    tHandler refillHandler{*this, &tBaseAO_FIFOPrimitive::onWantsData, &tBaseAO_FIFOPrimitive::onFailed};
    tHandler underflowHandler{*this, &tBaseAO_FIFOPrimitive::onUnderflow, &tBaseAO_FIFOPrimitive::onFailed};
    tHandler errorHandlers[4]{
        {*this, &tBaseAO_FIFOPrimitive::onError<0>, &tBaseAO_FIFOPrimitive::onFailed},
        {*this, &tBaseAO_FIFOPrimitive::onError<1>, &tBaseAO_FIFOPrimitive::onFailed},
        {*this, &tBaseAO_FIFOPrimitive::onError<2>, &tBaseAO_FIFOPrimitive::onFailed},
        {*this, &tBaseAO_FIFOPrimitive::onError<3>, &tBaseAO_FIFOPrimitive::onFailed},
    };
};
}
