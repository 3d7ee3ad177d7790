// What the clocked-digital transfers that run by themselves, by DMA or at interrupt time, have in common:
// whatever ends a run stops the FIFO and is told to the partner once.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tToldOnce.h"
#include "platform/crt/tCriticalSection.h"
#include "source/qvtarvp/cdio/tBaseCDIO_FIFOPrimitive.h"

#include <atomic>

namespace nQVUJP100 {
enum tCDIOSampleMode : i32 {
    kCDIOContinuous,
    kCDIOFinite,
    kCDIORegenerated, // output only: the FIFO repeats what it holds
    kCDIONotConfigured,
};

// The host's end of a transfer. Lent by a supervisor from before registerObservers until after
// unregisterObservers.
class iCDIOTransferPartner {
public:
    virtual ~iCDIOTransferPartner() = default;
    virtual void endOfTransfer(const tStatus2& reason, tStatus2& status) = 0; // must not wait
};

// The codes and lines in which the transfers differ.
struct tCDIOTransferErrors {
    struct tError {
        i32 code;
        u32 line;
    };
    tErrorSource source;
    tError bufferError, overrun;
    u32 stoppedEarly; // line of the warning 200010
};

class tCDIOTransferPrimitive : public iCDIO_FIFOObserver {
public:
    tCDIOTransferPrimitive(const tCDIOTransferPrimitive&) = delete;
    tCDIOTransferPrimitive& operator=(const tCDIOTransferPrimitive&) = delete;

    enum tState : u32 { kIdle = 1, kRegistered, kCommitted, kArmed }; // kRegistered: its observers
    tState getState() const { return state; }

    void disarm(tStatus2&) { leave(kArmed); }
    void uncommit(tStatus2&) { leave(kCommitted); }

protected:
    tCDIOTransferPrimitive(tBaseCDIO_FIFOPrimitive& fifo, const tCDIOTransferErrors& errors)
        : fifo(fifo), errors(errors)
    {
    }

    u32 onInterrupt(tCDIOInterrupt, tStatus2&) override { return 1; }
    void onSecondaryInterrupt(tCDIOInterrupt kind, tStatus2& status) override;

    void endRun(const tStatus2& reason, tStatus2& status);
    void endRunAtInterruptTime(const tStatus2& reason);
    void stopRun(bool isIncomplete, tStatus2& status); // the user's stop

    // Up only without an error; down by one state.
    void reach(tState next, const tStatus2& status)
    {
        if (status.code >= 0) state = next;
    }
    void leave(tState reached)
    {
        if (state == reached) state = static_cast<tState>(reached - 1);
    }

    virtual iCDIOTransferPartner* getPartner() const = 0; // may be null
    virtual void stopFIFO(tStatus2& status) { fifo.stopAndClear(status); }

    tBaseCDIO_FIFOPrimitive& fifo;
    const tCDIOTransferErrors& errors;
    tToldOnce ended;
    std::atomic<tState> state = kIdle;

private:
    tCriticalSection endLock; // who comes second returns when the end has been told
};
}
