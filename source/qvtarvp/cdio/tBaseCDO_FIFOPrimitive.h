// The FIFO that clocked digital samples pass on their way to the lines. A thread of its own finds out when
// the last of them has left.
#pragma once

#include "source/qvtarvp/cdio/tBaseCDIO_FIFOPrimitive.h"
#include "source/qvtarvp/tSingleActionOnceSignallableThread.h"

namespace nQVUJP100 {
class tBaseCDO_FIFOPrimitive final : public tBaseCDIO_FIFOPrimitive,
                                     private tSingleActionOnceSignallableThread {
public:
    class iCDO_FIFOEmptyPolledObserver {
    public:
        virtual ~iCDO_FIFOEmptyPolledObserver() = default;
        virtual void onFIFOEmpty(tStatus2& status) = 0; // on the polling thread
    };

    tBaseCDO_FIFOPrimitive(const tCorrelatedDigitalCaps& caps, tDravikBus& bus, tStatus2& status);
    ~tBaseCDO_FIFOPrimitive() override;

    // Before the FIFO's commit, which starts the thread only for them.
    void addFIFOEmptyPolledObserver(iCDO_FIFOEmptyPolledObserver* observer, tStatus2& status);
    void removeFIFOEmptyPolledObserver(const iCDO_FIFOEmptyPolledObserver* observer);
    bool hasFIFOEmptyPolledObservers() const { return polledObservers.hasActive(); }

    // As in the base class, with the thread.
    void installHandlers(tStatus2& status) override;
    void enableInterrupts(tStatus2& status) override;
    void disableInterrupts(tStatus2& status) override; // waits up to 5 s for the thread
    void removeHandlers() override;

    void startFIFOEmptyPolling(tStatus2& status); // tells the observers once in each armed run
    void cancelFIFOEmptyPolling(tStatus2& status);

    // Whole samples, lowest byte first. Answers the bytes that were written; a full FIFO loses them.
    u32 write(const void* samples, u32 byteCount, tStatus2& status);
    u32 writeOne(u32 sample, tStatus2& status); // answers its bytes; 0 after an error
    bool isFull(tStatus2& status);
    void updateNow(tStatus2& status); // the next sample goes out without a clock
    void acknowledgeErrors(tStatus2& status);

private:
    u32 action(tStatus2& status) override;

    tObserverList<iCDO_FIFOEmptyPolledObserver> polledObservers;
    bool hasThread = false;
};
}
