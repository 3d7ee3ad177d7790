// The converter of the analog inputs: tells its observers when conversions come too fast for it, and lets a
// loop follow the sample clock.
#pragma once

#include "includes/qvhavr/tInterruptDelegator.h"
#include "includes/qvhavr/tObserverList.h"

#include <atomic>

struct tAIConverterCaps;

namespace nQVUJRLP100 {
namespace nDravik {
class tDravik;
}
class tDravikInterruptDispatcher;
}

namespace nQVUJP100 {
class tDravikBus;

class tBaseAI_ADCPrimitive {
public:
    class iObserver : public iInterruptObserver<tBaseAI_ADCPrimitive> {}; // of an overrun

    tBaseAI_ADCPrimitive(const tAIConverterCaps& converter, tDravikBus& bus, tStatus2& status);
    ~tBaseAI_ADCPrimitive();
    tBaseAI_ADCPrimitive(const tBaseAI_ADCPrimitive&) = delete;
    tBaseAI_ADCPrimitive& operator=(const tBaseAI_ADCPrimitive&) = delete;

    // Observers register before the commit.
    void addObserver(iObserver* observer, tStatus2& status) { observers.add(observer, status); }
    void removeObserver(iObserver* observer) { observers.remove(observer); }

    bool isUsable() const { return usable; }
    void configure(tStatus2&) {} // nothing of the converter itself can be set
    void commit(tStatus2& status);
    void arm(tStatus2& status);
    void start(tStatus2& status); // not supported, and neither is stop
    void stop(tStatus2& status);
    void disarm(tStatus2& status);
    void uncommit(tStatus2& status);
    void runtimeControl(u32 /*value*/, tStatus2&) {} // this family of boards has nothing to do for it

    bool isOverrun(tStatus2& status);
    bool isSampleClockPending(tStatus2& status); // a sample clock came since the last acknowledge
    void acknowledgeSampleClock(tStatus2& status);
    void enableOverrunInterrupt(tStatus2& status);
    void disableOverrunInterrupt(tStatus2& status);

private:
    u32 onOverrun();
    void onOverrunDeferred();

    nQVUJRLP100::nDravik::tDravik& chip;
    nQVUJRLP100::tDravikInterruptDispatcher& dispatcher;
    tObserverList<iObserver> observers;
    tInterruptDelegator<tBaseAI_ADCPrimitive> overrunHandler{*this, &tBaseAI_ADCPrimitive::onOverrun,
                                                             &tBaseAI_ADCPrimitive::onOverrunDeferred};
    std::atomic<bool> armed = false; // `arm` and `disarm` write, the deferred pass asks
    bool usable = false;             // its construction went well
};
}
