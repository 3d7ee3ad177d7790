/*
 * Passes converter overruns on to registered observers and gives a polling loop access to the
 * scan-started flag. The overrun handler is installed at commit and its interrupt enabled at arm,
 * both only when there are active observers. If an observer wants the deferred pass, the interrupt
 * is masked until that pass is over, and comes back only while the run is still armed. The sample
 * clock methods touch the chip directly and depend on neither commit nor arm.
 */
#include "source/qvtarvp/ai/tBaseAI_ADCPrimitive.h"

#include "includes/qvhavr/runAtomic.h"
#include "includes/qvhavr/tErrorSource.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/ai/tBaseAI_ADCPrimitive"};

// The first flush gets the switch-on out to the chip before the three conversions are requested,
// as posted writes may still be under way when the call returns.
void resetConverter(tDravik& chip, tStatus2& status)
{
    chip.write(staticAIControl[0].on, 0, status, kForce);
    chip.write(staticAIControl[0].on, 1, status, kForce);
    chip.flushPostedWrites(status);
    for (u32 conversion = 0; conversion < 3; ++conversion) chip.write(aiCommand.convertNow, 1, status);
    chip.flushPostedWrites(status);
}
}

tBaseAI_ADCPrimitive::tBaseAI_ADCPrimitive(const tAIConverterCaps& converter, tDravikBus& bus,
                                           tStatus2& status)
    : chip(bus.getChip()), dispatcher(bus.getDispatcher())
{
    if (converter.resetsAtStartUp) resetConverter(chip, status);
    // A constructor returns nothing, so its outcome is kept here. An error already in the status
    // on entry also leaves the object unusable.
    usable = status.code >= 0;
}

tBaseAI_ADCPrimitive::~tBaseAI_ADCPrimitive()
{
    dropped([&](tStatus2& scratch) { disarm(scratch); });
    dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

void tBaseAI_ADCPrimitive::commit(tStatus2& status)
{
    if (status.code >= 0) dropped([&](tStatus2& scratch) { disarm(scratch); });
    if (observers.hasActive()) dispatcher.install(kAIOverrun, &overrunHandler, &overrunHandler, status);
}

void tBaseAI_ADCPrimitive::arm(tStatus2& status)
{
    // An observer added after the commit has no handler behind it, hence the second check.
    if (status.code < 0 || !observers.hasActive() || !dispatcher.isInstalled(kAIOverrun)) return;
    // Set before the interrupt can come: a deferred pass that found it false would leave the
    // interrupt off.
    armed = true;
    enableOverrunInterrupt(status);
    if (status.code < 0) dropped([&](tStatus2& scratch) { disarm(scratch); });
}

void tBaseAI_ADCPrimitive::start(tStatus2& status)
{
    kSource.unsupported(status, 139);
}

void tBaseAI_ADCPrimitive::stop(tStatus2& status)
{
    kSource.unsupported(status, 147);
}

void tBaseAI_ADCPrimitive::disarm(tStatus2& status)
{
    // The exchange makes a repeated disarm do nothing. The flag falls before the interrupt is
    // disabled, so a later deferred pass does not enable it again.
    if (armed.exchange(false)) merged(status, [&](tStatus2& scratch) { disableOverrunInterrupt(scratch); });
}

void tBaseAI_ADCPrimitive::uncommit(tStatus2&)
{
    dropped([&](tStatus2& scratch) { disarm(scratch); });
    if (dispatcher.isInstalled(kAIOverrun)) dispatcher.remove(kAIOverrun);
}

bool tBaseAI_ADCPrimitive::isOverrun(tStatus2& status)
{
    return chip.read(aiStatus.converterOverrun, status);
}

bool tBaseAI_ADCPrimitive::isSampleClockPending(tStatus2& status)
{
    return chip.read(aiStatus.scanStarted, status);
}

void tBaseAI_ADCPrimitive::acknowledgeSampleClock(tStatus2& status)
{
    chip.write(aiAcknowledge.scanStarted, 1, status);
}

void tBaseAI_ADCPrimitive::enableOverrunInterrupt(tStatus2& status)
{
    dispatcher.enable(kAIOverrun, status);
}

void tBaseAI_ADCPrimitive::disableOverrunInterrupt(tStatus2& status)
{
    dispatcher.disable(kAIOverrun, status);
}

// The interrupt stays off until the observers have dealt with the overrun.
u32 tBaseAI_ADCPrimitive::onOverrun()
{
    if (!observers.notify(*this, always)) return kHandled;
    dropped([&](tStatus2& scratch) { disableOverrunInterrupt(scratch); });
    return kSecondaryWanted;
}

void tBaseAI_ADCPrimitive::onOverrunDeferred()
{
    observers.notifyDeferred(*this, always);
    // Asked only after the observers have run, since the run may have been disarmed in the
    // meantime.
    runAtomic(chip.getBus(), nullptr, [&](tStatus2& scratch) {
        if (armed) enableOverrunInterrupt(scratch);
    });
}
}
