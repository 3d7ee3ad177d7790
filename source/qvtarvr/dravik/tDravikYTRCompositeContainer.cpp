/*
 * Connects the counter library to the chip's interrupts and DMA. The container builds the register
 * access first, then the helper on it, then the taps and the interrupt dispatcher that use them.
 * The dispatcher installs its handlers at the chip when it is built and removes them when it is
 * destroyed. In between, interrupts go from the chip through onInterrupt to the library, which can
 * ask for a secondary part that runs in onDeferred.
 */
#include "source/qvtarvr/dravik/tDravikYTRCompositeContainer.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/dravik/selectDma.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"

namespace nQVUJR100 {
using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;

static constexpr u32 kCounterWindow = 0x100; // in the registers of the chip
static constexpr tInterruptSource kSourcesA[] = {kCounter0A, kCounter1A};
static constexpr tInterruptSource kSourcesB[] = {kCounter0B, kCounter1B};
static constexpr bool kWhenChanged = false;

// The members are built in the order of their declaration. The interrupt dispatcher needs a
// finished ctrHelper, and since it is destroyed earlier, its handlers are gone from the chip
// before the helper and the registers are.
tDravikYTRCompositeContainer::tDravikYTRCompositeContainer(u32 deviceKey, nQVUJP100::tDravikBus& bus,
                                                           tStatus2& status)
    : counterPair(deviceKey, kCounterWindow, status),
      ctrHelper(true, counterPair),
      interruptTap(bus.getDispatcher()),
      interruptDispatcher(bus.getDispatcher(), ctrHelper, status),
      dmaTap(bus.getChip())
{
}

// --------------------------------------------------------------------------------------------- interrupts

tDravikCtrInterruptDispatcher::tDravikCtrInterruptDispatcher(tDravikInterruptDispatcher& chipDispatcher,
                                                             nQVYTR100::tYTRCtrHelper& helper,
                                                             tStatus2& status)
    : tYTRCtrInterruptDispatcher(helper), chipDispatcher(chipDispatcher)
{
    // Both sources of a counter share one handler, which serves as the primary and as the
    // secondary one. For counter 1 these are kCounter1B and kCounter1A, both with handlers[1].
    for (const u32 counter : {0, 1})
        for (const tInterruptSource source : {kSourcesB[counter], kSourcesA[counter]})
            chipDispatcher.install(source, &handlers[counter], &handlers[counter], status);
}

tDravikCtrInterruptDispatcher::~tDravikCtrInterruptDispatcher()
{
    // The constructor reports a failed installation through the status and still finishes, so a
    // source may be missing here.
    for (const u32 counter : {0, 1})
        for (const tInterruptSource source : {kSourcesB[counter], kSourcesA[counter]})
            if (chipDispatcher.isInstalled(source)) chipDispatcher.remove(source);
}

void tDravikCtrInterruptDispatcher::enableInterruptA(u32 counter, tStatus2& status)
{
    if (status.code < 0) return;
    // Set before the chip is enabled, because an interrupt may arrive at once and must find its
    // source marked as enabled.
    getSourceA(counter).isEnabled = true;
    chipDispatcher.enable(kSourcesA[counter & 1], status);
}

void tDravikCtrInterruptDispatcher::enableInterruptB(u32 counter, tStatus2& status)
{
    if (status.code < 0) return;
    getSourceB(counter).isEnabled = true;
    chipDispatcher.enable(kSourcesB[counter & 1], status);
}

// The reverse of enabling: the chip goes quiet first, and then the marks are cleared. A pending
// interrupt is forgotten with them, so that it is not taken for a new one after the next enabling.
void tDravikCtrInterruptDispatcher::disableInterruptA(u32 counter, tStatus2& status)
{
    if (status.code < 0) return;
    chipDispatcher.disable(kSourcesA[counter & 1], status);
    getSourceA(counter).isEnabled = getSourceA(counter).isPending = false;
}

void tDravikCtrInterruptDispatcher::disableInterruptB(u32 counter, tStatus2& status)
{
    if (status.code < 0) return;
    // The mask keeps the index within the table of two, as in the other three methods: 0 and 1
    // stay as they are.
    chipDispatcher.disable(kSourcesB[counter & 1], status);
    getSourceB(counter).isEnabled = getSourceB(counter).isPending = false;
}

template <u32 counter> u32 tDravikCtrInterruptDispatcher::onInterrupt()
{
    constexpr u32 kWithSecondary = 1; // the answers of the counters' dispatcher are others
    // Every answer other than 1 becomes kHandled, so the deferred part runs just when the library
    // wants it.
    return handlePrimaryInterrupt(counter) == kWithSecondary ? kSecondaryWanted : kHandled;
}

// ---------------------------------------------------------------------------------------------------- DMA

void tDravikYTR_DMATransferPrimitive::attachDMAChannel(u32 channel, u32 counter, tStatus2& status)
{
    if (counter > 1) return;
    // The channel is chosen before the counter may raise requests, so that the first request
    // already has its channel.
    selectDma(chip, counterDMA.counter(counter), static_cast<i32>(channel), status, kWhenChanged);
    enableDMA(counter, status);
}

void tDravikYTR_DMATransferPrimitive::detachDMAChannel(u32, u32 counter, tStatus2& status)
{
    if (counter > 1) return;
    // The route is taken away first and the counter's requests are switched off after it. The
    // channel number is not needed, as the counter alone identifies the route.
    deselectDma(chip, counterDMA.counter(counter), status, kWhenChanged);
    disableDMA(counter, status);
}

void tDravikYTR_DMATransferPrimitive::enableDMA(u32 counter, tStatus2& status)
{
    if (counter <= 1) chip.write(counterRequests[counter].enable, 1, status);
}

void tDravikYTR_DMATransferPrimitive::disableDMA(u32 counter, tStatus2& status)
{
    if (counter <= 1) chip.write(counterRequests[counter].enable, 0, status);
}
}
