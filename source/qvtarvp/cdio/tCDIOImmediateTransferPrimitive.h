// What clocked digital input and output have in common when the caller's thread moves the samples.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tWaitTimeout.h"
#include "source/qvtarvp/cdio/tCDIOTransferPrimitive.h"
#include "source/qvtarvp/tDeviceInfoPrimitive.h"

namespace nQVUJP100 {
class iDoneObserver;

class tCDIOImmediateTransferPrimitive : public tDeviceInfoPrimitive {
public:
    tCDIOImmediateTransferPrimitive(const tCDIOImmediateTransferPrimitive&) = delete;
    tCDIOImmediateTransferPrimitive& operator=(const tCDIOImmediateTransferPrimitive&) = delete;

    void setDoneObserver(iDoneObserver* observer) { doneObserver = observer; } // borrowed; null: none

    // For the calls that follow: 0 does not wait, 0xFFFFFFFF waits for ever.
    void setTimeout(u32 milliseconds, tStatus2& status)
    {
        wait.set(milliseconds, kMilliseconds, &status.code);
    }
    // From another thread: ends a call that waits, and all others until the next commit or start.
    void requestAbort() { aborted = true; }

protected:
    tCDIOImmediateTransferPrimitive(const tDeviceInfoRecord& deviceInfo, const tErrorSource& source)
        : tDeviceInfoPrimitive(deviceInfo), source(source)
    {
    }

    void report(tStatus2& status, i32 code, u32 line) const; // names the device
    bool isOver(const tStatus2& status) const { return aborted || status.code < 0; }
    bool hasTimedOut(u32 line, tStatus2& status) const;     // reports it
    bool hasWaitedInVain(u32 line, tStatus2& status) const; // the same, and at once when the run was stopped

    void beginRun();
    void tellDone(tStatus2& status); // once a run

    tWaitTimeout wait;
    tCDIORun run;

private:
    const tErrorSource& source;
    iDoneObserver* doneObserver = nullptr;
    std::atomic<bool> aborted = false; // set from other threads
};
}
