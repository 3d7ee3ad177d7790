/*
 * Drives the input or the output FIFO with the same code: the constructor picks a row of
 * kDirections, and the methods take their register fields and interrupt sources from it.
 * Interrupts run from the dispatcher through a tInterrupt to its observers, with an optional
 * deferred second part. The state goes from idle to committed to armed and back, and decides
 * whether observers are still told; isRunning separately records whether the chip was started, so
 * that teardown knows if a stop is due.
 */
#include "source/qvtarvp/cdio/tBaseCDIO_FIFOPrimitive.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/dravik/selectDma.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;

// One row per tDirection, in the order of that enum. A field of width 0 means that the direction
// lacks it, as transferMode does for input.
struct tBaseCDIO_FIFOPrimitive::tDirectionRow {
    u32 interruptCount;
    tInterruptSource sources[4]; // by tCDIOInterrupt
    tField empty, hasSamplesToMove, overrun, bufferError;
    tField start, stop, clear;
    tField dmaSelect;
    u8 modeLock;
    tField halfFull, transferMode, secondaryMode;
    bool forcesHalfFull; // written even when it does not change
    i32 oneSampleFlag;   // primary mode flag for halfFull = 0
};

// clang-format off
constexpr tBaseCDIO_FIFOPrimitive::tDirectionRow tBaseCDIO_FIFOPrimitive::kDirections[] = {
    {.interruptCount = 3, .sources = {kCDIData, kCDIBufferError, kCDIOverrun},
     .empty = correlatedStatus.inputEmpty,     .hasSamplesToMove = correlatedStatus.inputAvailable,
     .overrun = correlatedStatus.inputOverrun, .bufferError = correlatedStatus.inputBufferError,
     .start = correlatedCommand.startInput, .stop = correlatedCommand.stopInput, .clear = correlatedCommand.clearInput,
     .dmaSelect = correlatedDMA.input,
     .modeLock = kCDILock, .halfFull = cdiMode.halfFull, .transferMode = {}, .secondaryMode = cdiMode.bit9,
     .forcesHalfFull = true, .oneSampleFlag = 0},

    {.interruptCount = 4, .sources = {kCDOData, kCDOBufferError, kCDOOverrun, kCDOEmpty},
     .empty = correlatedStatus.outputEmpty,     .hasSamplesToMove = correlatedStatus.outputRequested,
     .overrun = correlatedStatus.outputOverrun, .bufferError = correlatedStatus.outputBufferError,
     .start = correlatedCommand.startOutput, .stop = correlatedCommand.stopOutput, .clear = correlatedCommand.clearOutput,
     .dmaSelect = correlatedDMA.output,
     .modeLock = kCDOLock, .halfFull = cdoMode.halfFull, .transferMode = cdoMode.bit8, .secondaryMode = cdoMode.bit9,
     .forcesHalfFull = false, .oneSampleFlag = 2},
};
// clang-format on

tBaseCDIO_FIFOPrimitive::tBaseCDIO_FIFOPrimitive(tDirection direction, const tCorrelatedDigitalCaps& caps,
                                                 tDravikBus& bus)
    : chip(bus.getChip()), direction(kDirections[direction]), caps(caps), dispatcher(bus.getDispatcher())
{
    state.set(kIdle);
}

tBaseCDIO_FIFOPrimitive::~tBaseCDIO_FIFOPrimitive()
{
    // The qualified call makes plain that no override runs here: the derived part is already gone.
    tBaseCDIO_FIFOPrimitive::removeHandlers();
}

u32 tBaseCDIO_FIFOPrimitive::getDeviceInfoValue() const
{
    return caps.sampleWidth;
}

// --- interrupts

void tBaseCDIO_FIFOPrimitive::addObserver(tCDIOInterrupt kind, iCDIO_FIFOObserver* observer, tStatus2& status)
{
    interrupts[kind].observers.add(observer, status);
}

void tBaseCDIO_FIFOPrimitive::removeObserver(tCDIOInterrupt kind, const iCDIO_FIFOObserver* observer)
{
    interrupts[kind].observers.remove(observer);
}

// The count is tested first because input has three sources: kCDIOEmpty would otherwise read the
// unused fourth entry of its row.
bool tBaseCDIO_FIFOPrimitive::isInstalled(tCDIOInterrupt kind) const
{
    return kind < direction.interruptCount && dispatcher.isInstalled(direction.sources[kind]);
}

// Installs a handler just for the kinds that have an active observer now, then writes the three
// modes under one register lock. Without a primary mode flag that write is skipped and isReady
// answers false. An error on the way takes everything out again and leaves the state idle.
void tBaseCDIO_FIFOPrimitive::installHandlers(tStatus2& status)
{
    if (status.code < 0) return;
    if (state.get() != kIdle) removeHandlers(); // a second commit begins anew
    for (u32 kind = 0; kind < direction.interruptCount; ++kind) {
        tInterrupt& each = interrupts[kind];
        if (each.observers.hasActive()) dispatcher.install(direction.sources[kind], &each, &each, status);
    }
    {
        tRegisterScope lock(chip, {direction.modeLock}, status);
        applyPrimaryModeFlag(primaryModeFlag, status);
        applyTransferModeFlag(status);
        applySecondaryModeFlag(status);
    }
    state.set(kCommitted);
    if (status.code < 0) removeHandlers();
}

void tBaseCDIO_FIFOPrimitive::enableInterrupts(tStatus2& status)
{
    if (status.code < 0) return;
    state.set(kArmed); // first: an interrupt may come with the enable
    for (const tCDIOInterrupt kind : {kCDIOData, kCDIOBufferError, kCDIOOverrun})
        enableInterrupt(kind, status);
    // A partly armed FIFO is not left behind: what was enabled goes off again and the state
    // returns to committed, while the caller keeps the first error.
    if (status.code < 0) dropped([&](tStatus2& scratch) { disableInterrupts(scratch); });
}

// Each kind gets its own scratch status, so one failure does not leave the others on. kCDIOEmpty
// is included although enableInterrupts leaves it out, since an observer may have enabled it
// singly.
void tBaseCDIO_FIFOPrimitive::disableInterrupts(tStatus2& status)
{
    for (const tCDIOInterrupt kind : {kCDIOData, kCDIOBufferError, kCDIOOverrun, kCDIOEmpty})
        merged(status, [&](tStatus2& scratch) { disableInterrupt(kind, scratch); });
    if (state.get() == kArmed) state.set(kCommitted);
}

// Interrupts go off and the chip stops before the handlers are removed, so that no source is still
// enabled when its handler goes. It can be called in any state; errors are dropped because there
// is no status to put them in.
void tBaseCDIO_FIFOPrimitive::removeHandlers()
{
    if (isArmed()) dropped([&](tStatus2& scratch) { disableInterrupts(scratch); });
    dropped([&](tStatus2& scratch) { stopIfRunning(scratch); });
    for (const tInterrupt& each : interrupts)
        if (isInstalled(each.kind)) dispatcher.remove(direction.sources[each.kind]);
    state.set(kIdle);
}

bool tBaseCDIO_FIFOPrimitive::isReady() const
{
    return state.get() == kIdle || primaryModeFlag != kNoFlag;
}

// A kind without a handler is passed over without an error. That is why callers can go through
// fixed lists of kinds, even kCDIOEmpty on input.
void tBaseCDIO_FIFOPrimitive::enableInterrupt(tCDIOInterrupt kind, tStatus2& status)
{
    if (isInstalled(kind)) dispatcher.enable(direction.sources[kind], status);
}

void tBaseCDIO_FIFOPrimitive::disableInterrupt(tCDIOInterrupt kind, tStatus2& status)
{
    if (isInstalled(kind)) dispatcher.disable(direction.sources[kind], status);
}

// An observer of an error may disarm the FIFO: those behind it are not told any more.
u32 tBaseCDIO_FIFOPrimitive::tInterrupt::handleInterrupt()
{
    const bool isError = kind == kCDIOBufferError || kind == kCDIOOverrun;
    // Data and empty observers are told whether the FIFO is armed or not; the armed test applies
    // to the two error kinds. An observer that wants the deferred part makes the answer
    // kSecondaryWanted.
    return observers.notify(kind, [&] { return !isError || fifo.isArmed(); }) ? kSecondaryWanted : kHandled;
}

void tBaseCDIO_FIFOPrimitive::tInterrupt::handleSecondaryInterrupt()
{
    // The FIFO may have been disarmed since the interrupt, and then the deferred part is dropped.
    // Empty is the exception: it is passed on even when disarmed.
    observers.notifyDeferred(kind, [&] { return kind == kCDIOEmpty || fifo.isArmed(); });
}

// --- the chip

void tBaseCDIO_FIFOPrimitive::start(tStatus2& status)
{
    if (status.code < 0) return;
    // Set before the command: an interrupt may come with the start and call stop, whose false must
    // not be overwritten here.
    isRunning = true;
    chip.write(direction.start, 1, status);
}

// On an error status nothing happens and isRunning stays true, so stopIfRunning can still do the
// work later with a status of its own.
void tBaseCDIO_FIFOPrimitive::stop(tStatus2& status)
{
    if (status.code < 0) return;
    chip.write(direction.stop, 1, status);
    isRunning = false;
}

void tBaseCDIO_FIFOPrimitive::stopAndClear(tStatus2& status)
{
    stop(status);
    clear(status);
}

void tBaseCDIO_FIFOPrimitive::stopIfRunning(tStatus2& status)
{
    if (isRunning) merged(status, [&](tStatus2& scratch) { stopAndClear(scratch); });
}

void tBaseCDIO_FIFOPrimitive::clear(tStatus2& status)
{
    chip.write(direction.clear, 1, status);
}

// An error also gives false, as if samples were left. A loop that waits for the FIFO to empty must
// therefore test the status as well.
bool tBaseCDIO_FIFOPrimitive::isEmpty(tStatus2& status)
{
    return status.code >= 0 && chip.read(direction.empty, status);
}

bool tBaseCDIO_FIFOPrimitive::hasSamplesToMove(tStatus2& status)
{
    return status.code >= 0 && chip.read(direction.hasSamplesToMove, status);
}

bool tBaseCDIO_FIFOPrimitive::isOverrun(tStatus2& status)
{
    return status.code >= 0 && chip.read(direction.overrun, status);
}

bool tBaseCDIO_FIFOPrimitive::isBufferError(tStatus2& status)
{
    return status.code >= 0 && chip.read(direction.bufferError, status);
}

void tBaseCDIO_FIFOPrimitive::selectDMAChannel(i32 channel, tStatus2& status)
{
    selectDma(chip, direction.dmaSelect, channel, status);
}

void tBaseCDIO_FIFOPrimitive::deselectDMAChannel(tStatus2& status)
{
    deselectDma(chip, direction.dmaSelect, status);
}

void tBaseCDIO_FIFOPrimitive::setPrimaryModeFlag(i32 flag, tStatus2& status, bool applyNow)
{
    if (status.code < 0) return;
    primaryModeFlag = flag;
    if (applyNow) applyPrimaryModeFlag(flag, status);
}

void tBaseCDIO_FIFOPrimitive::applyPrimaryModeFlag(i32 flag, tStatus2& status)
{
    // Input writes halfFull = 1 for flag 1 and 0 for flag 0, and ignores 2. Output writes 0 for
    // flag 2 and ignores 0. kNoFlag matches neither direction.
    if (flag == 1 || flag == direction.oneSampleFlag)
        chip.write(direction.halfFull, flag == 1, status, direction.forcesHalfFull);
}

// Turns the field back into a flag that applyPrimaryModeFlag accepts, so a saved value can be
// applied again later: a cleared halfFull gives 0 on input and 2 on output.
i32 tBaseCDIO_FIFOPrimitive::getProgrammedPrimaryModeFlag(const tStatus2& status) const
{
    return status.code < 0 || chip.get(direction.halfFull) ? 1 : direction.oneSampleFlag;
}

void tBaseCDIO_FIFOPrimitive::applyTransferModeFlag(tStatus2& status)
{
    if (direction.transferMode.width) chip.write(direction.transferMode, transferModeFlag, status);
}

void tBaseCDIO_FIFOPrimitive::applySecondaryModeFlag(tStatus2& status)
{
    chip.write(direction.secondaryMode, secondaryModeFlag, status);
}
}
