// What the FIFOs of clocked digital input and output have in common: their state, their commands, and the
// observers of their interrupts.
//
//     fifo.addObserver(kCDIOOverrun, this, status); // before the FIFO's commit
//
// The FIFO's own supervisor calls installHandlers (commit), enableInterrupts (arm), disableInterrupts
// (disarm) and removeHandlers (uncommit). An interrupt that nobody observed at the commit stays off.
#pragma once

#include "includes/qvhavr/tObserverList.h"
#include "platform/bus/iInterruptHandler.h"
#include "source/qvtarvp/tPrimitiveState.h"

#include <array>

struct tCorrelatedDigitalCaps;

namespace nQVUJRLP100 {
namespace nDravik {
class tDravik;
}
class tDravikInterruptDispatcher;
}

namespace nQVUJP100 {
class tDravikBus;

enum tCDIOInterrupt : u8 {
    kCDIOData,        // there are samples to move, for as long as this is so
    kCDIOBufferError, // a sample clock found the input FIFO full, or the output FIFO empty
    kCDIOOverrun,     // sample clocks came too fast
    kCDIOEmpty,       // output only; not part of enableInterrupts
};

class iCDIO_FIFOObserver {
public:
    virtual ~iCDIO_FIFOObserver() = default;
    virtual u32 onInterrupt(tCDIOInterrupt, tStatus2&) { return 0; } // interrupt time; 1: and the next one
    virtual void onSecondaryInterrupt(tCDIOInterrupt, tStatus2&) {}  // deferred
};

class tBaseCDIO_FIFOPrimitive {
public:
    tBaseCDIO_FIFOPrimitive(const tBaseCDIO_FIFOPrimitive&) = delete;
    tBaseCDIO_FIFOPrimitive& operator=(const tBaseCDIO_FIFOPrimitive&) = delete;

    void addObserver(tCDIOInterrupt kind, iCDIO_FIFOObserver* observer, tStatus2& status);
    void removeObserver(tCDIOInterrupt kind, const iCDIO_FIFOObserver* observer);
    bool hasObservers(tCDIOInterrupt kind) const { return interrupts[kind].observers.hasActive(); }

    // When there are samples to move. Both directions: 1, half a FIFO of them. Input 0, output 2: one sample.
    // Others leave the chip as it is. All flags take effect with the commit, this one also at once.
    void setPrimaryModeFlag(i32 flag, tStatus2& status, bool applyNow = false);
    // 1: samples go through a buffer. 0: immediate transfers.
    void setSecondaryModeFlag(u32 flag) { secondaryModeFlag = flag; }
    // Output only. 1: the FIFO repeats what it holds.
    void setTransferModeFlag(u32 flag) { transferModeFlag = flag; }

    virtual void installHandlers(tStatus2& status);
    virtual void enableInterrupts(tStatus2& status);
    virtual void disableInterrupts(tStatus2& status);
    virtual void removeHandlers(); // ends what is still armed or running

    bool isArmed() const { return state.get() == kArmed; }
    bool isReady() const; // false when it was committed without a primary mode flag

    // One of them, also at interrupt time. Buffer error and overrun go off together.
    void enableInterrupt(tCDIOInterrupt kind, tStatus2& status);
    void disableInterrupt(tCDIOInterrupt kind, tStatus2& status);

    void start(tStatus2& status);
    void stop(tStatus2& status);
    void stopAndClear(tStatus2& status);  // no samples move afterwards, and none are left
    void stopIfRunning(tStatus2& status); // the same, when nobody has stopped it; on an error status too
    void clear(tStatus2& status);

    // From the hardware; false on an error status.
    bool isEmpty(tStatus2& status);
    bool hasSamplesToMove(tStatus2& status);
    bool isOverrun(tStatus2& status);
    bool isBufferError(tStatus2& status);

    void selectDMAChannel(i32 channel, tStatus2& status); // -50150 for a channel that does not exist
    void deselectDMAChannel(tStatus2& status);

    // Changes the condition of a running transfer, until the next commit. Interrupt handlers do it too, so it
    // takes no register lock.
    void applyPrimaryModeFlag(i32 flag, tStatus2& status);
    i32 getProgrammedPrimaryModeFlag(const tStatus2& status) const; // 1 on an error status
    void applyTransferModeFlag(tStatus2& status);
    void applySecondaryModeFlag(tStatus2& status);

    const tCorrelatedDigitalCaps& getCaps() const { return caps; }
    u32 getDeviceInfoValue() const; // bytes of a sample

protected:
    enum tDirection { kInput, kOutput };

    tBaseCDIO_FIFOPrimitive(tDirection direction, const tCorrelatedDigitalCaps& caps, tDravikBus& bus);
    virtual ~tBaseCDIO_FIFOPrimitive();

    nQVUJRLP100::nDravik::tDravik& chip;

private:
    struct tDirectionRow; // where in the chip the two differ
    static const tDirectionRow kDirections[];

    // Between the chip's dispatcher and the observers of one interrupt.
    class tInterrupt final : public nQVHAVR100::iInterruptHandler,
                             public nQVHAVR100::iSecondaryInterruptHandler {
    public:
        tInterrupt(tBaseCDIO_FIFOPrimitive& fifo, tCDIOInterrupt kind) : fifo(fifo), kind(kind) {}
        u32 handleInterrupt() override;
        void handleSecondaryInterrupt() override;

        tBaseCDIO_FIFOPrimitive& fifo;
        const tCDIOInterrupt kind;
        tObserverList<iCDIO_FIFOObserver> observers;
    };

    bool isInstalled(tCDIOInterrupt kind) const;

    const tDirectionRow& direction;
    const tCorrelatedDigitalCaps& caps;
    nQVUJRLP100::tDravikInterruptDispatcher& dispatcher;
    std::array<tInterrupt, 4> interrupts{
        {{*this, kCDIOData}, {*this, kCDIOBufferError}, {*this, kCDIOOverrun}, {*this, kCDIOEmpty}}};
    static constexpr i32 kNoFlag = -1;
    i32 primaryModeFlag = kNoFlag;
    u32 transferModeFlag = 0; // output only
    u32 secondaryModeFlag = 1;
    tPrimitiveState state;               // the task's thread
    std::atomic<bool> isRunning = false; // start and stop, which interrupts call too
};
}
