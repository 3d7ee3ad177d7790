// The FIFO between converter and host: reads samples, and tells its observers when there are some and when
// some were lost.
#pragma once

#include "includes/qvhavr/tInterruptDelegator.h"
#include "includes/qvhavr/tObserverList.h"
#include "source/qvtarvp/ai/runtimeData.h"
#include "source/qvtarvp/tPrimitiveState.h"

struct tAISampleCaps;

namespace nQVUJRLP100 {
namespace nDravik {
class tDravik;
}
class tDravikInterruptDispatcher;
}

namespace nQVUJP100 {
class tDravikBus;

class tBaseAIDeviceFIFOPrimitive {
public:
    class iAIOverflowObserver : public iInterruptObserver<tBaseAIDeviceFIFOPrimitive> {};

    // Called at interrupt time for as long as the data condition holds. An error in the status switches the
    // FIFO interrupt off.
    class iAIFIFOObserver {
    public:
        virtual ~iAIFIFOObserver() = default;
        virtual void onFIFOInterrupt(tBaseAIDeviceFIFOPrimitive& fifo, tStatus2& status) = 0;
    };

    tBaseAIDeviceFIFOPrimitive(const tAISampleCaps& samples, tDravikBus& bus, tStatus2& status);
    ~tBaseAIDeviceFIFOPrimitive();
    tBaseAIDeviceFIFOPrimitive(const tBaseAIDeviceFIFOPrimitive&) = delete;
    tBaseAIDeviceFIFOPrimitive& operator=(const tBaseAIDeviceFIFOPrimitive&) = delete;

    // Observers register before the commit. A change of them ends an armed run's notifications.
    void addOverflowObserver(iAIOverflowObserver* observer, tStatus2& status);
    void addFIFOObserver(iAIFIFOObserver* observer, tStatus2& status);
    void removeOverflowObserver(iAIOverflowObserver* observer);
    void removeFIFOObserver(iAIFIFOObserver* observer);

    bool isUsable() const { return state.isUsable(); }
    void configure(const tAIDeviceFIFORuntimeData& settings, tStatus2& status);
    void commit(tStatus2& status);
    void prepareArm(tStatus2& status); // empties the FIFO
    void arm(tStatus2& status);
    void start(tStatus2& status); // not supported, and neither is stop
    void stop(tStatus2& status);
    void disarm(tStatus2& status);
    void uncommit(tStatus2& status);
    void control(tStatus2& status); // not supported

    const tAIDeviceFIFORuntimeData& getSettings() const { return settings; } // bytesPerSample is set
    const tAISampleCaps& getSampleCaps() const { return samples; }

    // When the FIFO asks to be read: not empty, half full or full (0 to 2). Without a threshold it goes on
    // asking until it is empty. The chip learns of a change with the flush, at the latest at the commit.
    u32 getDataCondition() const { return condition; }
    void setDataCondition(i32 condition, bool flushes, tStatus2& status);
    void setThreshold(u32 bytes, bool flushes, tStatus2& status);
    void flushCondition(tStatus2& status);

    bool isFIFOEmpty(tStatus2& status);
    bool isFIFOHalfFull(tStatus2& status);
    bool isFIFOFull(tStatus2& status);
    bool isOverflow(tStatus2& status);      // samples were lost since the last acknowledge
    bool isDataAvailable(tStatus2& status); // as much as the configured condition asks for
    bool wasDataAvailable() const;          // the same when the status was last read, as in an interrupt
    bool wasHalfFull() const;

    // Samples of 2 or 4 bytes, by the board. Answers how many were read before an error; reading from an
    // empty FIFO gives zeros.
    u32 readSamples(void* buffer, u32 count, tStatus2& status);
    bool readSample(void* sample, tStatus2& status) { return readSamples(sample, 1, status) == 1; }

    void enableFIFOInterrupt(tStatus2& status);
    void disableFIFOInterrupt(tStatus2& status);
    void enableOverflowInterrupt(tStatus2& status);
    void disableOverflowInterrupt(tStatus2& status);

    bool dmaInUse = false; // a channel moves the samples into the ring of the immediate reads

private:
    u32 onOverflow();
    void onOverflowDeferred();
    u32 onFIFO();

    const tAISampleCaps& samples;
    nQVUJRLP100::nDravik::tDravik& chip;
    nQVUJRLP100::tDravikInterruptDispatcher& dispatcher;
    tAIDeviceFIFORuntimeData settings;
    u32 condition = 0;
    u32 threshold = 0;    // bytes that a reader waits for; 0: any
    u32 awaitedLevel = 0; // what both come to, as the chip knows it; interrupts read it
    tPrimitiveState state;
    tObserverList<iAIOverflowObserver> overflowObservers;
    tObserverList<iAIFIFOObserver> fifoObservers;
    tInterruptDelegator<tBaseAIDeviceFIFOPrimitive> overflowHandler{
        *this, &tBaseAIDeviceFIFOPrimitive::onOverflow, &tBaseAIDeviceFIFOPrimitive::onOverflowDeferred};
    tInterruptDelegator<tBaseAIDeviceFIFOPrimitive> fifoHandler{*this, &tBaseAIDeviceFIFOPrimitive::onFIFO};
};
}
