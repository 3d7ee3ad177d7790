// What the clocked-digital transfers that run by themselves, by DMA or at interrupt time, have in common:
// whatever ends a run stops the FIFO and is told to the partner once.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "platform/crt/tCriticalSection.h"
#include "source/qvtarvp/cdio/tBaseCDIO_FIFOPrimitive.h"
#include "source/qvtarvp/cdio/tCDIORun.h"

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

    virtual void disarm(tStatus2&) { leave(kArmed); }
    void uncommit(tStatus2& status);

protected:
    tCDIOTransferPrimitive(tBaseCDIO_FIFOPrimitive& fifo, const tCDIOTransferErrors& errors)
        : fifo(fifo), errors(errors)
    {
    }

    u32 onInterrupt(tCDIOInterrupt, tStatus2&) override { return 1; }
    void onSecondaryInterrupt(tCDIOInterrupt kind, tStatus2& status) override;

    void endRun(const tStatus2& reason, tStatus2& status);
    void endRunAtInterruptTime(const tStatus2& reason);
    void stopRun(bool isFinite, tStatus2& status); // the user's stop

    // A run begins with arm. A stopped transfer may start again without another one.
    void beginAgain()
    {
        if (run.isOver()) run.begin();
    }
    // Commit and uncommit may find a transfer that was armed or started out of order.
    void leaveRun(tStatus2& status);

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
    tCDIORun run;
    std::atomic<tState> state = kIdle; // the task's thread

private:
    tCriticalSection endLock; // who comes second returns when the end has been told
};
}
