/*
 * Turns edges on chosen lines into interrupts, and interrupts into samples for a reader that
 * waits. link selects the edges and installs the handler, commit makes room for snapshots, and
 * start arms the board. At each change onChange latches and reads the lines, then onChangeDeferred
 * signals changeEvent; read wakes on that event and copies the newest snapshot. The reader and the
 * count queries share the snapshots and counters with the interrupt, and so reach them through
 * runAtomic. The end of a run goes through tellDone, either from stop or from the read that
 * reaches the sample limit.
 */
#include "source/qvtarvr/dravik/dio/tChangeDetectionPrimitive.h"

#include "includes/qvhavr/runAtomic.h"
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tWaitTimeout.h"
#include "includes/qvpellox/tDeviceGUIDStatusDescriptionISRSafe.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/qvvunp/iSync.h"
#include "source/qvtarvp/cdio/tBaseCDI_DMATransferPrimitive.h"
#include "source/qvtarvp/dravik/dio/tImmedDigLatchingPrimitive.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"

namespace nQVUJR100 {
using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;
using nQVPELLOX_1_0::tDeviceGUIDStatusDescriptionISRSafe;

namespace {
constexpr tErrorSource kSource{"source/qvtarvr/dravik/dio/tChangeDetectionPrimitive"};
constexpr nQVUJP100::tDeviceInfoRecord kNoBoard;
constexpr u32 kAllLines = ~u32{0};
}

tChangeDetectionPrimitive::tChangeDetectionPrimitive() : tDeviceInfoPrimitive(kNoBoard) {}

tChangeDetectionPrimitive::tChangeDetectionPrimitive(
    nQVUJP100::tDravikBus& bus, std::span<nQVUJP100::tImmedDigLatchingPrimitive> lineGroups,
    const nQVUJP100::tDeviceInfoRecord& deviceInfo, tStatus2& status)
    : tDeviceInfoPrimitive(deviceInfo), bus(&bus), lineGroups(lineGroups)
{
    constexpr iSync::tParam kManualResetEvent{.kind = 3, .argument = 12};
    if (status.code < 0) return;
    watchNothing(status);
    stopInterrupts(status); // of a process that died while it watched
    // After an earlier error the event stays null, and isUsable goes by that.
    if (status.code >= 0) changeEvent = syncOpen(kManualResetEvent, &status.code);
}

tChangeDetectionPrimitive::~tChangeDetectionPrimitive()
{
    syncClose(changeEvent, nullptr);
}

static void watchLines(tDravik& chip, const tRegister& edges, u32 lines, u32 watched, tStatus2& status)
{
    chip.write(edges, (chip.get(edges) & ~lines) | (watched & lines), status);
}

void tChangeDetectionPrimitive::setRisingEdgeLines(u32 lines, u32 watched, tStatus2& status)
{
    watchLines(bus->getChip(), risingEdges, lines, watched, status);
}

void tChangeDetectionPrimitive::setFallingEdgeLines(u32 lines, u32 watched, tStatus2& status)
{
    watchLines(bus->getChip(), fallingEdges, lines, watched, status);
}

void tChangeDetectionPrimitive::watchNothing(tStatus2& status)
{
    setRisingEdgeLines(kAllLines, 0, status);
    setFallingEdgeLines(kAllLines, 0, status);
}

// A change that comes with the end would keep the board's interrupt up: nobody acknowledges it any more.
void tChangeDetectionPrimitive::stopInterrupts(tStatus2& status)
{
    bus->getDispatcher().disable(kChangeDetection, status);
    forgetChanges(status);
}

void tChangeDetectionPrimitive::forgetChanges(tStatus2& status)
{
    tDravik& chip = bus->getChip();
    chip.write(clearChangedLines, kAllLines, status);
    chip.write(clearMissedChanges, kAllLines, status);
}

void tChangeDetectionPrimitive::link(const tChangeDetectionSettings& newSettings,
                                     const tPartners& newPartners, tStatus2& status)
{
    if (status.code < 0) return;
    settings.assignFrom(newSettings, status);
    partners = newPartners;
    snapshots.restart(); // no interrupt comes before the handler is there
    boardMissed = false;
    statusEventCount = 0;
    run = kNotStarted;
    finished = false;
    cancelRequested = false;
    setRisingEdgeLines(kAllLines, settings.risingEdges, status);
    setFallingEdgeLines(kAllLines, settings.fallingEdges, status);
    // Comes after the partners and counters are set, because onChange uses them once the handler
    // is installed.
    attachInterrupt(status);
    if (status.code < 0) dropped([&](tStatus2& scratch) { unlink(scratch); });
}

void tChangeDetectionPrimitive::unlink(tStatus2& status)
{
    // The handler goes before the partners are cleared, since onChange reads them.
    detachInterrupt();
    merged(status, [&](tStatus2& scratch) { watchNothing(scratch); });
    partners = {};
}

void tChangeDetectionPrimitive::attachInterrupt(tStatus2& status)
{
    bus->getDispatcher().install(kChangeDetection, &changeHandler, &changeHandler, status);
    bus->getChip().write(clearMissedChanges, kAllLines, status);
}

void tChangeDetectionPrimitive::detachInterrupt()
{
    bus->getDispatcher().remove(kChangeDetection);
}

void tChangeDetectionPrimitive::commit(tStatus2& status)
{
    constexpr u32 kLargestSample = 64; // more than all ports fill
    if (status.code < 0) return;
    stopIfRunning(status);
    run = kNotStarted;
    if (settings.withoutBuffer) return;
    // A sample of 64 bytes is still accepted; 65 bytes give -50150 and no snapshots are allocated.
    if (settings.sampleSize > kLargestSample) return reportCode(&status.code, -50150);
    snapshots.allocate(settings.sampleSize, status.code);
}

void tChangeDetectionPrimitive::uncommit()
{
    // The run must end before the snapshots are released, because onChange writes into them.
    dropped([&](tStatus2& scratch) { stopIfRunning(scratch); });
    snapshots.release();
}

void tChangeDetectionPrimitive::start(tStatus2& status)
{
    // With neither a readable nor a scheduler action there is nothing to trigger, so start returns
    // without an error and leaves run as it was.
    if (status.code < 0 || !isTriggered()) return;
    samplesRead = 0;
    finished = false;
    cancelRequested = false;
    done.reset();
    if (partners.schedulerAction) partners.schedulerAction->start(status);
    arm(status);
    if (status.code < 0) dropped([&](tStatus2& scratch) { stop(scratch); });
}

void tChangeDetectionPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    run = kRunning;
    // What an earlier run left in the event, the status, the snapshots and the board is dropped
    // before interrupts are enabled, so that no old change passes for a new one.
    changeEvent->reset(&status.code);
    interruptStatus.clear();
    snapshots.skipAll();
    forgetChanges(status);
    bus->getDispatcher().enable(kChangeDetection, status, settings.risingEdges | settings.fallingEdges);
}

void tChangeDetectionPrimitive::disarm(tStatus2& status)
{
    stopInterrupts(status);
    // Set before the signal, so that a reader woken by it finds kStopped on its next pass and does
    // not wait again.
    run = kStopped;
    changeEvent->signal(nullptr); // for a read that waits
}

void tChangeDetectionPrimitive::stop(tStatus2& status)
{
    constexpr i32 kStoppedEarly = 200010;
    const bool isFinite = settings.stopAfterLimit && !settings.withoutBuffer; // else a transfer counts
    // A run whose last sample has been read is finished though still kRunning, and gets no code
    // here. The code is positive, so the tests for status.code < 0 do not take it for an error.
    if (isFinite && run == kRunning && !finished) reportCode(&status.code, kStoppedEarly);
    if (isTriggered()) merged(status, [&](tStatus2& scratch) { disarm(scratch); });
    if (partners.schedulerAction)
        merged(status, [&](tStatus2& scratch) { partners.schedulerAction->stop(scratch); });
    if (!settings.withoutBuffer) merged(status, [&](tStatus2& scratch) { tellDone(scratch); });
}

void tChangeDetectionPrimitive::stopIfRunning(tStatus2& status)
{
    if (run == kRunning) stop(status);
}

void tChangeDetectionPrimitive::tellDone(tStatus2& status)
{
    if (partners.transfer) return partners.transfer->endRun({}, status);
    // A read at its sample limit and the stop after it both come here for one run, so done decides
    // whether the event is still to be written.
    if (partners.softwareActions && done.tellNow())
        partners.softwareActions->write(nQVDOSK110::tSoftwareActionForIsDoneEvent(), status);
}

void tChangeDetectionPrimitive::requestCancel(tStatus2& status)
{
    // Raised before the signal, so that the woken reader sees it. It stays up until the next start
    // or link, and reads get no samples until then.
    cancelRequested = true;
    if (changeEvent) changeEvent->signal(&status.code);
}

// An interrupt may be counting.
u64 tChangeDetectionPrimitive::getEventCount(tStatus2& status)
{
    u64 count = 0;
    runAtomic(bus->getPlatformBus(), status, [&](tStatus2&) { count = snapshots.getChangeCount(); });
    return count;
}

u64 tChangeDetectionPrimitive::getStatusEventCount(tStatus2& status)
{
    u64 count = 0;
    runAtomic(bus->getPlatformBus(), status, [&](tStatus2&) { count = statusEventCount; });
    return count;
}

bool tChangeDetectionPrimitive::takeMissed(tStatus2& status)
{
    bool missed = false;
    // The single | evaluates both sides, so boardMissed is cleared even if the snapshots already
    // report a miss; with || it would survive into the next call.
    runAtomic(bus->getPlatformBus(), status,
              [&](tStatus2&) { missed = snapshots.takeMissed() | std::exchange(boardMissed, false); });
    return missed;
}

// The change goes to the half that the reader does not use; without a buffer it is only counted.
u32 tChangeDetectionPrimitive::onChange()
{
    if (partners.readable) {
        // Latched before the readable is asked, because it makes the sample from the latched
        // lines.
        for (nQVUJP100::tImmedDigLatchingPrimitive& group : lineGroups)
            dropped([&](tStatus2& scratch) { group.latch(scratch); });
        const bool hasMissed =
            dropped([&](tStatus2& scratch) { return bus->getChip().refresh(missedChanges, scratch); }) != 0;
        // Adds one per change, however many bits are set: a register of 0b0101 counts once.
        statusEventCount += hasMissed;
        boardMissed |= hasMissed;
        if (u8* target = snapshots.getTarget())
            partners.readable->read(target, snapshots.getSize(), interruptStatus);
    }
    // Fired before countChange, so the first change since link passes a count of 0.
    if (partners.schedulerAction) partners.schedulerAction->fire(snapshots.getChangeCount(), 0);
    snapshots.countChange();
    return partners.readable ? kSecondaryWanted : kHandled;
}

void tChangeDetectionPrimitive::onChangeDeferred()
{
    changeEvent->signal(nullptr);
}

u32 tChangeDetectionPrimitive::read(u32 count, u32 timeoutMs, void* buffer, const u8* mask,
                                    nQVPIRK100::iTimingSink* sink, tStatus2& status)
{
    if (!buffer || !snapshots.exist()) kSource.report(status, -224629, 273);
    // After the last sample of a limited run, further reads fail until start or link clears
    // finished.
    if (finished) kSource.report(status, -200278, 279);
    if (status.code < 0) return 0;

    const tSSTimeAbsolute start = sink ? tVUNSysInfo::getTime(&status.code) : tSSTimeAbsolute();
    tWaitTimeout wait;
    wait.set(timeoutMs, kMilliseconds, &status.code);
    wait.start(&status.code);

    const u32 size = snapshots.getSize();
    u8* target = static_cast<u8*>(buffer);
    u32 samples = 0;
    while (samples < count && !finished) {
        // Skipped for the first sample, whose wait is timed in waitForSample alone.
        if (samples > 0 && wait.hasExpired(&status.code)) {
            kSource.report(status, -200474, 302);
            break;
        }
        const u8* sample = waitForSample(timeoutMs, status);
        if (!sample) break; // what came before is the caller's
        // The buffer must hold count times size bytes, such as 40 for 10 samples of 4. A mask byte
        // of 0x0F turns 0xA7 into 0x07; without a mask bytes are copied unchanged.
        for (u32 byte = 0; byte < size; ++byte) *target++ = mask ? sample[byte] & mask[byte] : sample[byte];
        ++samples;
        // The increment stands first so that unlimited runs count too. With stopAfterLimit and a
        // limit of 3, the third sample ends the loop even if count asks for more.
        finished = ++samplesRead >= settings.sampleLimit && settings.stopAfterLimit;
    }

    if (sink && samples > 0) {
        merged(status, [&](tStatus2& scratch) {
            // The time is the one taken before the wait began, not that of the change.
            sink->setFirstSampleTime(start, scratch);
            sink->setSampleInterval(tSSTimeAbsolute(), scratch);
        });
    }
    if (finished) merged(status, [&](tStatus2& scratch) { tellDone(scratch); });
    return samples;
}

// Null: cancelled, timed out or stopped, or an error. The event goes down before the snapshot is taken, so a
// change in between is at worst announced twice, and the second announcement finds nothing new.
const u8* tChangeDetectionPrimitive::waitForSample(u32 timeoutMs, tStatus2& status)
{
    tWaitTimeout wait;
    wait.set(timeoutMs, kMilliseconds, &status.code);
    wait.start(&status.code);
    while (!cancelRequested && status.code >= 0) {
        // Read before the snapshot is taken: if the run stops just afterwards, one more pass
        // without a wait still finds a last sample.
        const bool isOver = run == kStopped; // what is there still counts
        if (!isOver && !changeEvent->wait(wait.getRemainingTime(kMilliseconds, &status.code), nullptr)) break;
        if (cancelRequested) return nullptr;
        changeEvent->reset(&status.code);
        const u8* newest = nullptr;
        runAtomic(bus->getPlatformBus(), status, [&](tStatus2& scratch) {
            // Brings errors of the readable from interrupt time to the reader, who then gets null
            // even if a snapshot was there.
            scratch.merge(interruptStatus);
            newest = snapshots.takeNewest();
        });
        if (newest) return status.code < 0 ? nullptr : newest;
        if (isOver) break;
    }
    // A stopped run with nothing left reports the same code as a timeout; a cancel adds no error.
    if (!cancelRequested)
        kSource.report(status, -200474, 313, tDeviceGUIDStatusDescriptionISRSafe(*deviceInfo.deviceGUID));
    return nullptr;
}

u32 tChangeDetectionPrimitive::query(tStatus2& status)
{
    kSource.report(status, -200455, 396);
    return 0;
}
}
