// What a read does while the FIFO is empty and the scan is not complete. The modes differ in one line each.
#pragma once

#include "includes/qvhavr/tWaitTimeout.h"
#include "platform/qvvunp/thread.h"
#include "source/qvtarvp/ai/tBaseAITimingControllerPrimitive.h"

namespace nQVUJP100 {
enum tWaitMode : u32 { kDoNotWait = 0, kPoll = 1, kBlock = 2, kYield = 3 };

class iWaiter {
public:
    virtual ~iWaiter() = default;
    virtual bool wait(tStatus2& status) = 0; // false ends the read
    virtual void prepare() {}                // for the next scan
    virtual bool isNonBlocking() const { return true; }
    virtual void wake() {} // from another thread
};

class tNoneWaiter final : public iWaiter {
    bool wait(tStatus2&) override { return false; }
};

class tNopWaiter final : public iWaiter {
    bool wait(tStatus2&) override { return true; }
};

class tYieldWaiter final : public iWaiter {
    bool wait(tStatus2&) override
    {
        tThreadUtility::yield();
        return true;
    }
};

class tBlockingWaiter final
    : public iWaiter,
      public tBaseAITimingControllerPrimitive::iSampleEndObserver { // until a scan ends
public:
    tBlockingWaiter(const tGUID& device, tBaseAITimingControllerPrimitive& timingController,
                    const tWaitTimeout& timeout, tStatus2& status);
    ~tBlockingWaiter() override;

private:
    bool wait(tStatus2& status) override;
    void prepare() override;
    bool isNonBlocking() const override { return false; }
    void wake() override;
    u32 onInterrupt(tBaseAITimingControllerPrimitive&, tStatus2&) override;
    void onSecondaryInterrupt(tBaseAITimingControllerPrimitive&, tStatus2& status) override; // not supported

    const tGUID& device;
    tBaseAITimingControllerPrimitive& timingController;
    const tWaitTimeout& timeout; // of the read in progress
    iSync* scanEnded;
};
}
