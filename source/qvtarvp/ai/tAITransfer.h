// What the ways of moving analog-input samples have in common: the primitives they work with, how far they
// have been driven, and how they learn that a run is over.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvp/ai/tBaseAIDeviceFIFOPrimitive.h"
#include "source/qvtarvp/ai/tBaseAIScanningFrontEndPrimitive.h"
#include "source/qvtarvp/ai/tBaseAITimingControllerPrimitive.h"
#include "source/qvtarvp/ai/tBaseAI_ADCPrimitive.h"
#include "source/qvtarvp/tDeviceInfoPrimitive.h"

#include <algorithm>
#include <array>
#include <atomic>

namespace nQVUJP100 {
struct tAITransferPartners {
    tBaseAIScanningFrontEndPrimitive& scanningFrontEnd;
    tBaseAI_ADCPrimitive& adc;
    tBaseAITimingControllerPrimitive& timingController;
    tBaseAIDeviceFIFOPrimitive& deviceFIFO;
    tDravikBus& bus;
    const tDeviceInfoRecord& deviceInfo;
};

enum tTransferState : u32 {
    kTransferReleased = 1,
    kTransferReserved,
    kTransferPrepared, // the first step of the commit: observers, buffers
    kTransferCommitted,
    kTransferArmed,
};

// Takes a transfer back from one state to another, when an operation comes that does not expect it there, and
// at the end of its life. The operations lead from armed down to released, one state each.
template <class Transfer> void lowerTransfer(Transfer& transfer, u32 from, u32 to,
                                             const std::array<void (Transfer::*)(tStatus2&), 4>& undo)
{
    for (u32 state = from; state > to; --state)
        dropped([&](tStatus2& scratch) { (transfer.*undo[kTransferArmed - state])(scratch); });
}

// Whether a run is over, and why. `arm` begins it. The end is found at interrupt time, in the deferred pass
// and on callers' threads; whoever finds it first is the one to tell the others:
//
//     if (runEnd.tell(reason.code)) destination->endOfTransfer(reason, status);
class tAIRunEnd {
public:
    void begin() { code = kRunning; }
    bool tell(i32 reason) // true for the first of a run; an error is kept for later readers
    {
        i32 expected = kRunning;
        return code.compare_exchange_strong(expected, std::min(reason, 0));
    }
    bool isOver() const { return code != kRunning; } // also before the first run
    i32 getReason() const { return std::min<i32>(code, 0); }

private:
    static constexpr i32 kRunning = 1;
    std::atomic<i32> code = 0;
};

// Samples that a scan takes of an entry of the list.
constexpr u32 countSamples(const tAIScanEntry& entry, const tAITimingRecord& timing)
{
    return entry.positiveInput == kGhostInput ? 0 : timing.groupSize;
}

// Sources of a scan end, besides kLastOfGroup.
inline constexpr i32 kEachEntry = 0, kWholeList = 31;

// A read found more samples than those that it came for.
inline void reportLateRead(bool isWarning, tStatus2& status)
{
    if (status.code == 0) status.code = isWarning ? 209800 : -209800;
}

// A transfer that runs by itself until samples are lost, conversions come too fast, or the last one is done.
class tAITransfer : protected tAITransferPartners,
                    private tBaseAIDeviceFIFOPrimitive::iAIOverflowObserver,
                    private tBaseAI_ADCPrimitive::iObserver,
                    private tBaseAITimingControllerPrimitive::iLastConvertObserver {
public:
    tAITransfer(const tAITransfer&) = delete;
    tAITransfer& operator=(const tAITransfer&) = delete;

    bool isUsable() const { return deviceSync; } // its construction went well

protected:
    struct tErrorLines {
        tErrorSource source;
        u32 overflow, overrun;
    };
    tAITransfer(const tAITransferPartners& partners, const tErrorLines& lines, tStatus2& status);
    ~tAITransfer() override;

    void watchRun(tStatus2& status); // between this and unwatchRun the following are called
    void unwatchRun();

    virtual void endRun(const tStatus2& reason, tStatus2& status) = 0; // deferred, with the error
    virtual bool onLastConvert() { return true; } // interrupt time; false: nothing deferred
    virtual void onLastConvertDeferred(tStatus2& status) = 0;

    // Once the last conversion is over: a warning when the user has stopped a finite run before its end.
    tStatus2 getEndReason() const;

    // At the end of a disarm: what another thread still does about this run must not meet the next one.
    void awaitEndOfRun();

    // After the last conversion the last sample still is on its way to the FIFO. Gives up after the time.
    void awaitLastSample(u32 endStatus, u32 milliseconds);

    iSync* deviceSync; // around the end of a run
    tAIRunEnd runEnd;  // what else a run's end needs to know is asked here

private:
    u32 onInterrupt(tBaseAIDeviceFIFOPrimitive&, tStatus2&) override { return 1; }
    u32 onInterrupt(tBaseAI_ADCPrimitive&, tStatus2&) override { return 1; }
    u32 onInterrupt(tBaseAITimingControllerPrimitive&, tStatus2&) override { return onLastConvert(); }
    void onSecondaryInterrupt(tBaseAIDeviceFIFOPrimitive&, tStatus2& status) override;
    void onSecondaryInterrupt(tBaseAI_ADCPrimitive&, tStatus2& status) override;
    void onSecondaryInterrupt(tBaseAITimingControllerPrimitive&, tStatus2& status) override
    {
        onLastConvertDeferred(status);
    }

    const tErrorLines lines;
};
}
