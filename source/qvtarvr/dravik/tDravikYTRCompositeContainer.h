// What the framework's counter library needs of a board: the registers of the two counters, their interrupts
// and their DMA.
#pragma once

#include "includes/qvhavr/tInterruptDelegator.h"
#include "objects/codegen/qvytr/qvytr/tCtrPair.h"
#include "objects/codegen/qvytr/qvytr/tYTRCtrInterruptDispatcher.h"
#include "platform/qvytrrp/taps.h"

namespace nQVUJP100 {
class tDravikBus;
}
namespace nQVUJRLP100 {
class tDravikInterruptDispatcher;
namespace nDravik {
class tDravik;
}
}

namespace nQVUJR100 {
// The counters raise the chip's interrupts, and so they are enabled there.
class tDravikCtrInterruptDispatcher final : public nQVYTR100::tYTRCtrInterruptDispatcher {
public:
    tDravikCtrInterruptDispatcher(nQVUJRLP100::tDravikInterruptDispatcher& chipDispatcher,
                                  nQVYTR100::tYTRCtrHelper& helper, tStatus2& status);
    ~tDravikCtrInterruptDispatcher() override;

    void enableInterruptA(u32 counter, tStatus2& status) override;
    void enableInterruptB(u32 counter, tStatus2& status) override;
    void disableInterruptA(u32 counter, tStatus2& status) override;
    void disableInterruptB(u32 counter, tStatus2& status) override;

private:
    template <u32 counter> u32 onInterrupt();
    void onDeferred() { handleSecondaryInterrupt(); }

    nQVUJRLP100::tDravikInterruptDispatcher& chipDispatcher;
    using tHandler = tInterruptDelegator<tDravikCtrInterruptDispatcher>;
    tHandler handlers[2] = {
        {*this, &tDravikCtrInterruptDispatcher::onInterrupt<0>, &tDravikCtrInterruptDispatcher::onDeferred},
        {*this, &tDravikCtrInterruptDispatcher::onInterrupt<1>, &tDravikCtrInterruptDispatcher::onDeferred}};
};

// Where the counter library finds the board's interrupts; so far it asks nothing.
struct tDravikYTRCtrInterruptTransferPrimitive final : nQVYTR100::iYTRCtrInterruptTap {
    explicit tDravikYTRCtrInterruptTransferPrimitive(nQVUJRLP100::tDravikInterruptDispatcher& chipDispatcher)
        : chipDispatcher(chipDispatcher)
    {
    }
    nQVUJRLP100::tDravikInterruptDispatcher& chipDispatcher;
};

// Another counter than 0 and 1 changes nothing.
class tDravikYTR_DMATransferPrimitive final : public nQVYTRR100::iYTRDMATap {
public:
    explicit tDravikYTR_DMATransferPrimitive(nQVUJRLP100::nDravik::tDravik& chip) : chip(chip) {}

    void attachDMAChannel(u32 channel, u32 counter, tStatus2& status) override;
    void detachDMAChannel(u32 channel, u32 counter, tStatus2& status) override;
    void enableDMA(u32 counter, tStatus2& status) override;
    void disableDMA(u32 counter, tStatus2& status) override;

private:
    nQVUJRLP100::nDravik::tDravik& chip;
};

struct tDravikYTRCompositeContainer { // destroyed from the last to the first
    tDravikYTRCompositeContainer(u32 deviceKey, nQVUJP100::tDravikBus& bus, tStatus2& status);

    nQVYTR100::tCtrPair counterPair;
    nQVYTR100::tYTRCtrHelper ctrHelper;
    tDravikYTRCtrInterruptTransferPrimitive interruptTap;
    tDravikCtrInterruptDispatcher interruptDispatcher;
    tDravikYTR_DMATransferPrimitive dmaTap;
};
}
