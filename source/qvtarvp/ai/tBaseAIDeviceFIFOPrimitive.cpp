/*
 * Runs the FIFO of an analog-input device: tells the chip at which fill level to ask for reading,
 * hands samples to the caller and passes FIFO and overflow interrupts on to observers. A run goes
 * through configure, commit, prepareArm and arm, then back through disarm and uncommit; commit
 * installs the interrupt handlers and arm enables them. The overflow paths and enableFIFOInterrupt
 * look for kArmed in the shared state before they act. Settings wait in members until
 * flushCondition brings them to the chip.
 */
#include "source/qvtarvp/ai/tBaseAIDeviceFIFOPrimitive.h"

#include "includes/qvhavr/runAtomic.h"
#include "includes/qvhavr/tErrorSource.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <cstring>

namespace nQVUJP100 {
using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/ai/tBaseAIDeviceFIFOPrimitive"};

// Data conditions. The settings know the first three, the chip all.
constexpr u32 kNotEmpty = 0, kHalfFull = 1, kFull = 2, kFromHalfFullUntilEmpty = 3;

// flushCondition asks only whether the threshold is zero. With a fifoSize of 4096, select 1 gives
// 2048, and an unknown select such as 7 gives 0xFFFFFFFF, which counts as a threshold too.
u32 chooseThreshold(i32 select, u32 fifoSize)
{
    switch (select) {
    case 0: return 0;
    case 1: return fifoSize / 2;
    case 2: return fifoSize;
    default: return 0xFFFFFFFF;
    }
}
}

tBaseAIDeviceFIFOPrimitive::tBaseAIDeviceFIFOPrimitive(const tAISampleCaps& samples, tDravikBus& bus,
                                                       tStatus2& status)
    : samples(samples), chip(bus.getChip()), dispatcher(bus.getDispatcher())
{
    settings.bytesPerSample = samples.sampleSize;
    chip.set(aiControl.fifoCondition, 0, status);
    if (status.code >= 0) state.set(kIdle);
}

tBaseAIDeviceFIFOPrimitive::~tBaseAIDeviceFIFOPrimitive()
{
    // The handlers point into this object, so they have to be off and removed before its members
    // die.
    dropped([&](tStatus2& scratch) { disarm(scratch); });
    dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

void tBaseAIDeviceFIFOPrimitive::addOverflowObserver(iAIOverflowObserver* observer, tStatus2& status)
{
    if (status.code < 0) return;
    overflowObservers.add(observer, status);
    // Leaving kArmed makes the overflow predicates and enableFIFOInterrupt refuse from now on; a
    // new commit has to install handlers for the changed list.
    state.set(kIdle);
}

void tBaseAIDeviceFIFOPrimitive::addFIFOObserver(iAIFIFOObserver* observer, tStatus2& status)
{
    if (status.code < 0) return;
    fifoObservers.add(observer, status);
    state.set(kIdle);
}

void tBaseAIDeviceFIFOPrimitive::removeOverflowObserver(iAIOverflowObserver* observer)
{
    overflowObservers.remove(observer);
    state.set(kIdle);
}

void tBaseAIDeviceFIFOPrimitive::removeFIFOObserver(iAIFIFOObserver* observer)
{
    fifoObservers.remove(observer);
    state.set(kIdle);
}

void tBaseAIDeviceFIFOPrimitive::configure(const tAIDeviceFIFORuntimeData& given, tStatus2& status)
{
    if (status.code < 0) return;
    settings = given;
    settings.bytesPerSample = samples.sampleSize; // with another size readers would overrun their buffers
    setDataCondition(settings.conditionSelect, false, status);
    setThreshold(chooseThreshold(settings.thresholdSelect, samples.fifoSize), false, status);
}

void tBaseAIDeviceFIFOPrimitive::setDataCondition(i32 wanted, bool flushes, tStatus2& status)
{
    if (status.code < 0) return;
    // The cast folds negative values into the range check: -1 becomes 0xFFFFFFFF, is above kFull
    // and ends as kNotEmpty. A wanted 3 ends there too, so the chip's fourth condition comes only
    // from flushCondition.
    condition = static_cast<u32>(wanted) <= kFull ? static_cast<u32>(wanted) : kNotEmpty;
    if (flushes) flushCondition(status);
}

void tBaseAIDeviceFIFOPrimitive::setThreshold(u32 bytes, bool flushes, tStatus2& status)
{
    if (status.code < 0) return;
    threshold = bytes;
    if (flushes) flushCondition(status);
}

void tBaseAIDeviceFIFOPrimitive::flushCondition(tStatus2& status)
{
    // Without a threshold a single sample is enough for a reader, whatever the condition. Example:
    // kHalfFull with threshold 0 gives awaitedLevel 0 and sends 3 to the chip; with threshold 2048
    // both are 1.
    awaitedLevel = threshold ? condition : kNotEmpty;
    const bool goesOnUntilEmpty = condition == kHalfFull && !threshold;
    {
        tAIConfigurationScope configuration(chip, status);
        chip.set(aiControl.fifoCondition, goesOnUntilEmpty ? kFromHalfFullUntilEmpty : condition, status);
        chip.flush(aiControl, status);
    }
    chip.flushPostedWrites(status);
}

void tBaseAIDeviceFIFOPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    if (state.get() == kArmed) dropped([&](tStatus2& scratch) { disarm(scratch); });
    if (overflowObservers.hasActive())
        dispatcher.install(kAIFIFOOverflow, &overflowHandler, &overflowHandler, status);
    // A source without an active observer gets no handler here. fifoHandler has no deferred
    // function, so its secondary place is null.
    if (fifoObservers.hasActive()) dispatcher.install(kAIFIFO, &fifoHandler, nullptr, status);
    flushCondition(status);
    if (status.code >= 0) return state.set(kCommitted);
    dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

void tBaseAIDeviceFIFOPrimitive::prepareArm(tStatus2& status)
{
    chip.write(aiFIFOCommand.clear, 1, status);
    chip.write(aiAcknowledge.errors, 1, status); // losses of the last run
}

void tBaseAIDeviceFIFOPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    if (overflowObservers.hasActive() && dispatcher.isInstalled(kAIFIFOOverflow))
        enableOverflowInterrupt(status);
    if (fifoObservers.hasActive() && dispatcher.isInstalled(kAIFIFO)) dispatcher.enable(kAIFIFO, status);
    if (status.code >= 0) return state.set(kArmed);
    // A half enabled pair is switched off again. The state ends as kCommitted, so arm can be tried
    // anew without another commit.
    dropped([&](tStatus2& scratch) { disarm(scratch); });
}

void tBaseAIDeviceFIFOPrimitive::start(tStatus2& status)
{
    kSource.unsupported(status, 138);
}

void tBaseAIDeviceFIFOPrimitive::stop(tStatus2& status)
{
    kSource.unsupported(status, 147);
}

void tBaseAIDeviceFIFOPrimitive::control(tStatus2& status)
{
    kSource.unsupported(status, 407);
}

// The handlers stay until uncommit, so they tell what arm enabled even when the observers have gone.
void tBaseAIDeviceFIFOPrimitive::disarm(tStatus2& status)
{
    // First the state, then the interrupts: a deferred part that runs meanwhile finds no kArmed
    // and does not enable its source again. Each source has its own scratch status, so a failure
    // with one does not spare the other.
    state.set(kCommitted);
    for (const tInterruptSource source : {kAIFIFOOverflow, kAIFIFO})
        if (dispatcher.isInstalled(source))
            merged(status, [&](tStatus2& scratch) { dispatcher.disable(source, scratch); });
}

void tBaseAIDeviceFIFOPrimitive::uncommit(tStatus2&)
{
    if (state.get() == kArmed) dropped([&](tStatus2& scratch) { disarm(scratch); });
    for (const tInterruptSource source : {kAIFIFOOverflow, kAIFIFO})
        if (dispatcher.isInstalled(source)) dispatcher.remove(source);
    state.set(kIdle);
}

bool tBaseAIDeviceFIFOPrimitive::isFIFOEmpty(tStatus2& status)
{
    return chip.read(aiStatus.fifoEmpty, status);
}

bool tBaseAIDeviceFIFOPrimitive::isFIFOHalfFull(tStatus2& status)
{
    return chip.read(aiStatus.fifoHalfFull, status);
}

bool tBaseAIDeviceFIFOPrimitive::isFIFOFull(tStatus2& status)
{
    return chip.read(aiStatus.fifoFull, status);
}

bool tBaseAIDeviceFIFOPrimitive::isOverflow(tStatus2& status)
{
    return chip.read(aiStatus.fifoOverflow, status);
}

bool tBaseAIDeviceFIFOPrimitive::isDataAvailable(tStatus2& status)
{
    // One refresh fetches the status register, and wasDataAvailable judges that copy without
    // another access. A failed refresh counts as no data.
    chip.refresh(aiStatus, status);
    return status.code >= 0 && wasDataAvailable();
}

bool tBaseAIDeviceFIFOPrimitive::wasDataAvailable() const
{
    switch (awaitedLevel) {
    case kHalfFull: return wasHalfFull();
    case kFull: return chip.get(aiStatus.fifoFull);
    default: return !chip.get(aiStatus.fifoEmpty);
    }
}

bool tBaseAIDeviceFIFOPrimitive::wasHalfFull() const
{
    return chip.get(aiStatus.fifoHalfFull);
}

// Each sample is one read of the FIFO register, cut to the element's width. With count 3 and
// 2-byte elements they land at offsets 0, 2 and 4; if the third read fails, the answer is 2 and
// the third place stays untouched. memcpy copes with a buffer that is not aligned.
template <class Element> static u32 readElements(tDravik& chip, u8* place, u32 count, tStatus2& status)
{
    for (u32 read = 0; read < count; ++read, place += sizeof(Element)) {
        const auto sample = static_cast<Element>(chip.refresh(aiFIFO, status));
        if (status.code < 0) return read;
        std::memcpy(place, &sample, sizeof(sample));
    }
    return count;
}

u32 tBaseAIDeviceFIFOPrimitive::readSamples(void* buffer, u32 count, tStatus2& status)
{
    // An elementSize other than 2 is read as 4 bytes; the buffer must hold count elements of that
    // size.
    const auto read = samples.elementSize == sizeof(u16) ? readElements<u16> : readElements<u32>;
    return read(chip, static_cast<u8*>(buffer), count, status);
}

// A transfer's deferred part calls this, perhaps after the disarm.
void tBaseAIDeviceFIFOPrimitive::enableFIFOInterrupt(tStatus2& status)
{
    // Check and enable form one atomic step; otherwise a disarm between them would be undone and
    // the interrupt would stay on after the run.
    runAtomic(chip.getBus(), status, [&](tStatus2& scratch) {
        if (state.get() == kArmed) dispatcher.enable(kAIFIFO, scratch);
    });
}

void tBaseAIDeviceFIFOPrimitive::disableFIFOInterrupt(tStatus2& status)
{
    dispatcher.disable(kAIFIFO, status);
}

void tBaseAIDeviceFIFOPrimitive::enableOverflowInterrupt(tStatus2& status)
{
    dispatcher.enable(kAIFIFOOverflow, status);
}

void tBaseAIDeviceFIFOPrimitive::disableOverflowInterrupt(tStatus2& status)
{
    dispatcher.disable(kAIFIFOOverflow, status);
}

// The interrupt stays off until the observers have dealt with the overflow.
u32 tBaseAIDeviceFIFOPrimitive::onOverflow()
{
    if (!overflowObservers.notify(*this, [this] { return state.get() == kArmed; })) return kHandled;
    dropped([&](tStatus2& scratch) { disableOverflowInterrupt(scratch); });
    return kSecondaryWanted;
}

void tBaseAIDeviceFIFOPrimitive::onOverflowDeferred()
{
    overflowObservers.notifyDeferred(*this, [this] { return state.get() == kArmed; });
    // The observers may have ended the run, so the state is looked at again, atomically with the
    // enable.
    runAtomic(chip.getBus(), nullptr, [&](tStatus2& scratch) {
        if (state.get() == kArmed) enableOverflowInterrupt(scratch);
    });
}

u32 tBaseAIDeviceFIFOPrimitive::onFIFO()
{
    tStatus2 failed;
    fifoObservers.forEachActive([&](iAIFIFOObserver& observer) {
        merged(failed, [&](tStatus2& scratch) { observer.onFIFOInterrupt(*this, scratch); });
    });
    // The data condition may still hold after a failure, and the interrupt would come back at
    // once. It stays off until enableFIFOInterrupt or the next arm.
    if (failed.code < 0) dropped([&](tStatus2& scratch) { disableFIFOInterrupt(scratch); });
    return kHandled;
}
}
