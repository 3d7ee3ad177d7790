/*
 * Drives a board's analog-input primitives through commit and arm by tables of steps, each a pair
 * of run and undo. The function run walks a table forward and, at the first failure, undoes the
 * completed steps backward; disarm and uncommit walk the same tables backward. The transfer
 * mechanism selects the transfer's rows and is fixed at commit, so that later calls undo what was
 * really done. state tells commit and arm what they must take back before they begin.
 */
#include "source/qvtarvp/dravik/zevra/ai/tAISubsystem.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/dravik/tDravikHelper.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <array>
#include <ranges>

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

// ------------------------------------------------------------------------------------------- construction

// Before the primitives set up what a reset of the engine clears.
static tDravikBus& initializeHardware(const tAICaps& caps, tDravikBus& bus, tStatus2& status)
{
    const tAIConverterCaps& converter = *caps.timing->converter;
    // Mode 0 gives 2, mode 1 gives 3, and any other mode gives 0.
    const u32 convertOutput = converter.mode == 0 ? 2 : converter.mode == 1 ? 3 : 0;
    bus.getHelper().resetAI(status);
    bus.getHelper().setAIOutputControl(convertOutput, caps.divisors->outputClock,
                                       converter.settlingTicks == 1, status);
    bus.getChip().write(aiConverterOption.bit0, caps.divisors->fixedSpacing, status);
    bus.getChip().flushPostedWrites(status);
    // Returning the bus lets the call stand inside the first member's initializer, so the reset
    // runs before any primitive is built.
    return bus;
}

tAISubsystem::tAISubsystem(const tAICaps& caps, tDravikBus& bus, const tDeviceInfoRecord& deviceInfo,
                           tStatus2& status)
    : scanningFrontEnd(*caps.timing->frontEnd, initializeHardware(caps, bus, status), status),
      adc(*caps.timing->converter, bus, status),
      timingController(*caps.timing->converter, bus, status),
      wfnscPrimitive(timingController, adc),
      deviceFIFO(*caps.samples, bus, status),
      immediateTransfer(getPartners(bus, deviceInfo), wfnscPrimitive, caps),
      immediateDMATransfer(getPartners(bus, deviceInfo), status),
      dmaTransfer(getPartners(bus, deviceInfo), status),
      interruptTransfer(getPartners(bus, deviceInfo), status)
{
}

// Runs while the subsystem is still being built. The four primitives named here must therefore
// stand ahead of the transfers in the class.
tAITransferPartners tAISubsystem::getPartners(tDravikBus& bus, const tDeviceInfoRecord& deviceInfo)
{
    return {scanningFrontEnd, adc, timingController, deviceFIFO, bus, deviceInfo};
}

// -------------------------------------------------------------------------------------------------- steps

namespace {
using tOperation = void (*)(tAISubsystem& ai, tStatus2& status);

struct tStep {
    tOperation run, undo;
};

void nothing(tAISubsystem&, tStatus2&) {}

// The member and its method are template arguments, so each use becomes a plain function that fits
// tOperation, and the tables can be constants.
template <auto primitive, auto operation> void call(tAISubsystem& ai, tStatus2& status)
{
    (ai.*primitive.*operation)(status);
}
template <auto primitive, auto run, auto undo>
constexpr tStep step{call<primitive, run>, call<primitive, undo>};

// A transfer takes part in three places.
struct tTransferSteps {
    // These are the first and the last of the six commit steps, and the fourth of the eight arm
    // steps.
    tStep prepareCommit, commit, arm;
};

using tAI = tAISubsystem;
using tFrontEnd = tBaseAIScanningFrontEndPrimitive;
using tTiming = tBaseAITimingControllerPrimitive;
using tADC = tBaseAI_ADCPrimitive;
using tFIFO = tBaseAIDeviceFIFOPrimitive;
using tImmediate = tBaseAIImmediateTransferPrimitive;
using tInterrupt = tBaseAIInterruptTransferPrimitive;
using tImmediateDMA = tBaseAIImmediateDMATransferPrimitive;
using tDMA = tBaseAI_DMATransferPrimitive;

// clang-format off
constexpr tTransferSteps kTransfers[] = { // by tAITransferMechanism
    {step<&tAI::immediateTransfer,    &tImmediate::commit,          &tImmediate::unprepareCommit>,
     step<&tAI::immediateTransfer,    &tImmediate::commitTransfer,  &tImmediate::uncommit>,
     step<&tAI::immediateTransfer,    &tImmediate::arm,             &tImmediate::disarm>},
    {step<&tAI::interruptTransfer,    &tInterrupt::commitObservers, &tInterrupt::uncommitObservers>,
     step<&tAI::interruptTransfer,    &tInterrupt::commit,          &tInterrupt::uncommit>,
     step<&tAI::interruptTransfer,    &tInterrupt::arm,             &tInterrupt::disarm>},
    {step<&tAI::immediateDMATransfer, &tImmediateDMA::commit,       &tImmediateDMA::uncommitObservers>,
     step<&tAI::immediateDMATransfer, &tImmediateDMA::commitBuffer, &tImmediateDMA::uncommit>,
     step<&tAI::immediateDMATransfer, &tImmediateDMA::arm,          &tImmediateDMA::disarm>},
    {step<&tAI::dmaTransfer,          &tDMA::commitObservers,       &tDMA::uncommitObservers>,
     step<&tAI::dmaTransfer,          &tDMA::commit,                &tDMA::uncommit>,
     step<&tAI::dmaTransfer,          &tDMA::arm,                   &tDMA::disarm>},
};
// Does nothing in each place, so that run and undo need no test for a missing transfer.
constexpr tTransferSteps kNoSteps = {{nothing, nothing}, {nothing, nothing}, {nothing, nothing}};

const tTransferSteps& getTransferSteps(i32 mechanism)
{
    // A negative mechanism becomes a very large row and falls past the end of the table: -1 gets
    // kNoSteps, like any number from 4 on.
    const u32 row = static_cast<u32>(mechanism);
    return row < std::size(kTransfers) ? kTransfers[row] : kNoSteps;
}

std::array<tStep, 6> getCommitSteps(i32 mechanism)
{
    const tTransferSteps& transfer = getTransferSteps(mechanism);
    return {transfer.prepareCommit,
            step<&tAI::scanningFrontEnd, &tFrontEnd::commit, &tFrontEnd::uncommit>,
            step<&tAI::timingController, &tTiming::commit,   &tTiming::uncommit>,
            step<&tAI::adc,              &tADC::commit,      &tADC::uncommit>,
            step<&tAI::deviceFIFO,       &tFIFO::commit,     &tFIFO::uncommit>,
            transfer.commit};
}

void programFrontEnd(tAISubsystem& ai, tStatus2& status)
{
    // Needs an answer from another primitive, so call does not fit. It stands ahead of the timing
    // engine's own prepareArm and thus sees the counters as they were left before this arm.
    ai.scanningFrontEnd.prepareArm(ai.timingController.areCountersLoaded(), status);
}

std::array<tStep, 8> getArmSteps(i32 mechanism)
{
    // The steps that only prepare have nothing to undo. Walked backward, the table halts the
    // timing engine first, then converter and FIFO, and the transfer last, so nothing produces
    // samples for a transfer that is gone.
    return {tStep{programFrontEnd, nothing},
            {call<&tAI::deviceFIFO,       &tFIFO::prepareArm>, nothing},
            {call<&tAI::timingController, &tTiming::prepareArm>, nothing},
            getTransferSteps(mechanism).arm,
            step<&tAI::deviceFIFO,        &tFIFO::arm,   &tFIFO::disarm>,
            step<&tAI::adc,               &tADC::arm,    &tADC::disarm>,
            {call<&tAI::scanningFrontEnd, &tFrontEnd::arm>, nothing},
            step<&tAI::timingController,  &tTiming::arm, &tTiming::disarm>};
}
// clang-format on

void undo(tAISubsystem& ai, std::span<const tStep> completed, tStatus2& status)
{
    for (const tStep& step : completed | std::views::reverse)
        merged(status, [&](tStatus2& scratch) { step.undo(ai, scratch); });
}

void run(tAISubsystem& ai, std::span<const tStep> steps, tStatus2& status)
{
    for (std::size_t next = 0; next < steps.size() && status.code >= 0; ++next) {
        steps[next].run(ai, status);
        // The failing step is not among those undone: if the third fails, first(2) holds the two
        // before it. Each run must therefore clean up after itself when it fails, as the front
        // end's commit does.
        if (status.code < 0) dropped([&](tStatus2& scratch) { undo(ai, steps.first(next), scratch); });
    }
}
}

// What a board cannot do without.
bool tAISubsystem::isComplete() const
{
    // The immediate and the two DMA transfers are not asked: a board counts as complete without
    // them.
    return scanningFrontEnd.isUsable() && adc.isUsable() && timingController.isUsable() &&
           deviceFIFO.isUsable() && interruptTransfer.isUsable();
}

void tAISubsystem::configure(const tAISubsystemRuntimeData& given, tStatus2& status)
{
    if (status.code >= 0) settings = given;
}

void tAISubsystem::commit(tStatus2& status)
{
    if (status.code < 0) return;
    // Must come before transferMechanism changes, because uncommit picks the rows to undo by the
    // old value. It also leaves state at kIdle, which stays if the new commit fails.
    if (state >= kCommitted) dropped([&](tStatus2& scratch) { uncommit(scratch); });
    transferMechanism = settings.transferMechanism;
    run(*this, getCommitSteps(transferMechanism), status);
    if (status.code >= 0) state = kCommitted;
}

void tAISubsystem::arm(tStatus2& status)
{
    if (status.code < 0) return;
    // Arming twice first takes the earlier arm back. If the new one then fails, state remains
    // kCommitted and arm can be called again.
    if (state == kArmed) dropped([&](tStatus2& scratch) { disarm(scratch); });
    run(*this, getArmSteps(transferMechanism), status);
    if (status.code >= 0) state = kArmed;
}

void tAISubsystem::start(tStatus2& status)
{
    timingController.start(status);
}

void tAISubsystem::stop(tStatus2& status)
{
    timingController.stop(status);
    // The other transfers get no call here; they are taken down by their step in disarm.
    if (transferMechanism == kImmediateTransfer) immediateTransfer.stop(status);
}

void tAISubsystem::disarm(tStatus2& status)
{
    undo(*this, getArmSteps(transferMechanism), status);
    // Set even when an undo has failed, so that a later uncommit does not disarm a second time.
    state = kCommitted;
}

void tAISubsystem::uncommit(tStatus2& status)
{
    // The arm steps rest on the commit steps and have to go first.
    if (state == kArmed) disarm(status);
    undo(*this, getCommitSteps(transferMechanism), status);
    state = kIdle;
}
}
