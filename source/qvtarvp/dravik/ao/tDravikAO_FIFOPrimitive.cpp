#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tTimeoutTimer.h"
#include "includes/qvpellox/tDeviceGUIDStatusDescriptionISRSafe.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/ao/iAOStreamAdapter.h"
#include "source/qvtarvp/ao/tBaseAOTimingControllerPrimitive.h"
#include "source/qvtarvp/ao/tBaseAO_FIFOPrimitive.h"
#include "source/qvtarvp/dravik/encoders.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/dravik/selectDma.h"
#include "source/qvtarvrlp/dravik/tDravikHelper.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <algorithm>

namespace nQVUJP100 {
using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/ao/tDravikAO_FIFOPrimitive"};
constexpr tInterruptSource kSources[] = {kAOUnderflow,  kAOFIFO,       kAOFIFOError0,
                                         kAOFIFOError1, kAOFIFOError2, kAOFIFOError3};
enum tConditionMode : u32 { kEmpty = 0, kHalfEmpty = 1, kNotFull = 2, kHalfUntilFull = 3 };
}

tBaseAO_FIFOPrimitive::tBaseAO_FIFOPrimitive(const tAOCaps& caps, tDravikBus& bus, tAORun& run,
                                             const tDeviceInfoRecord& deviceInfo, tStatus2& status)
    : tDeviceInfoPrimitive(deviceInfo),
      caps(caps),
      chip(bus.getChip()),
      helper(bus.getHelper()),
      dispatcher(bus.getDispatcher()),
      run(run)
{
    if (status.code >= 0) state.set(kIdle);
}

tBaseAO_FIFOPrimitive::~tBaseAO_FIFOPrimitive()
{
    dataSource = nullptr; // may be gone already
    dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

// -------------------------------------------------------------------------------------------- life of a run

void tBaseAO_FIFOPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    dropped([&](tStatus2& scratch) { uncommit(scratch); }); // one that still stands
    options = requested;
    if (options.regeneration) options.conditionMode = kNotFull;
    lastWriteSize = options.writeSize;
    programChannelOrder(status);
    programPath(status);
    if (options.transferMode != kAOByCaller) installHandlers(status);
    if (repeatsDMA()) registerDMAObserver(status);
    state.set(kCommitted);
    if (status.code < 0) dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

void tBaseAO_FIFOPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    tTimeoutTimer clearing;
    clearFIFO(status);
    for (u32 i = 0; i < options.channelCount; ++i) chip.write(aoFIFO, 0, status, kForce);
    clearFIFO(status);
    clearing.restart(700, kNanoseconds, nullptr);

    run.begin();
    run.error = {};
    run.reason.clear();
    if (options.transferMode != kAOByCaller) run.sourceTold.reset();
    written = updatesBefore = 0;
    sampleWritten = false;
    acknowledgeErrors(status);
    if (options.transferMode != kAOByCaller)
        for (const tInterruptSource source : kSources)
            if (source != kAOFIFO) dispatcher.enable(source, status);

    clearing.sleepUntilExpired(nullptr);
    if (options.transferMode == kAOByDMA) {
        dmaComplete.reset(); // still signalled by an earlier run
        switchDMARequests(1, status);
    }
    if (options.transferMode == kAOByInterrupt) prefill(status);
    if (status.code >= 0) return state.set(kArmed);
    dropped([&](tStatus2& scratch) { disarm(scratch); });
}

// A waveform that is repeated must be in the FIFO as a whole, and nothing may follow it.
void tBaseAO_FIFOPrimitive::start(tStatus2& status)
{
    if (status.code < 0) return;
    if (repeatsDMA()) {
        waitForDMATransferComplete(status);
        switchDMARequests(0, status);
    }
    if (status.code >= 0) state.set(kRunning);
}

void tBaseAO_FIFOPrimitive::stop(tStatus2& status)
{
    if (status.code >= 0) state.set(kArmed);
}

void tBaseAO_FIFOPrimitive::disarm(tStatus2& status)
{
    tStatus2 locking;
    tSyncScope scope(run.ending, locking);
    disableSources();
    if (options.transferMode == kAOByDMA)
        merged(status, [&](tStatus2& scratch) { writeDMARequests(0, scratch); });
    if (run.sourceTold.tellNow()) tellEnd(status);
    if (state.get() != kIdle) state.set(kCommitted); // the timing engine may end after the FIFO's task
}

void tBaseAO_FIFOPrimitive::uncommit(tStatus2& status)
{
    if (state.get() == kIdle || state.get() == kUnderConstruction) return;
    if (state.get() != kCommitted) disarm(status);
    release(status);
    state.set(kIdle);
}

void tBaseAO_FIFOPrimitive::release(tStatus2& status)
{
    for (const tInterruptSource source : kSources)
        if (dispatcher.isInstalled(source)) dispatcher.remove(source);
    if (chip.get(analogDMA.output))
        merged(status, [&](tStatus2& scratch) { deselectDma(chip, analogDMA.output, scratch); });
    // Updates of a task that writes to the converters itself would still bring out what is left.
    merged(status, [&](tStatus2& scratch) { clearFIFO(scratch); });
    merged(status, [&](tStatus2& scratch) { unregisterDMAObserver(scratch); });
    options = {};
}

// -------------------------------------------------------------------------------------------------- set-up

void tBaseAO_FIFOPrimitive::programChannelOrder(tStatus2& status)
{
    constexpr u32 kNotUsed = 15;
    {
        tRegisterScope timing(chip, {kAOTimingLock}, status);
        helper.programAOFIFOMode(1, options.channelCount - 1, status);
    }
    for (const tAOFIFOOrder& order : aoFIFOOrder) chip.set(order.position, kNotUsed, status);
    for (u32 i = 0; i < options.channelCount; ++i)
        chip.set(aoFIFOOrder[options.channels[i]].position, i, status);
    for (const tAOFIFOOrder& order : aoFIFOOrder) chip.flush(order, status);
    chip.flushPostedWrites(status);
}

void tBaseAO_FIFOPrimitive::programPath(tStatus2& status)
{
    helper.programAOFIFOCondition(encodeTwoBitCode(options.conditionMode), options.regeneration, status);
    if (options.transferMode != kAOByDMA) return;
    constexpr i32 kNotLinked = -1;
    const i32 number = dmaChannel ? static_cast<i32>(dmaChannel->getNumber()) : kNotLinked;
    selectDma(chip, analogDMA.output, number, status);
}

void tBaseAO_FIFOPrimitive::installHandlers(tStatus2& status)
{
    dispatcher.install(kAOUnderflow, &underflowHandler, &underflowHandler, status);
    if (options.transferMode == kAOByInterrupt)
        dispatcher.install(kAOFIFO, &refillHandler, &refillHandler, status);
    dispatcher.install(kAOFIFOError0, &errorHandlers[0], &errorHandlers[0], status);
    dispatcher.install(kAOFIFOError1, &errorHandlers[1], &errorHandlers[1], status);
    dispatcher.install(kAOFIFOError2, &errorHandlers[2], &errorHandlers[2], status);
    dispatcher.install(kAOFIFOError3, &errorHandlers[3], &errorHandlers[3], status);
}

void tBaseAO_FIFOPrimitive::clearFIFO(tStatus2& status)
{
    chip.write(aoFIFOCommand.clear, 1, status);
    chip.flushPostedWrites(status);
}

void tBaseAO_FIFOPrimitive::acknowledgeErrors(tStatus2& status)
{
    chip.write(aoAcknowledge.fifoRanDry, 1, status);
    chip.write(aoFIFOAcknowledge.allErrors, 0xF, status);
}

void tBaseAO_FIFOPrimitive::disableSources()
{
    for (const tInterruptSource source : kSources)
        dropped([&](tStatus2& scratch) { dispatcher.disable(source, scratch); });
}

void tBaseAO_FIFOPrimitive::switchDMARequests(u32 on, tStatus2& status)
{
    tRegisterScope timing(chip, {kAOTimingLock}, status);
    tSyncScope scope(run.ending, status);
    writeDMARequests(on, status);
}

void tBaseAO_FIFOPrimitive::writeDMARequests(u32 on, tStatus2& status)
{
    chip.write(aoDMARequests.enable, on, status, kForce);
    chip.flushPostedWrites(status);
}

// --------------------------------------------------------------------------------- samples from the source
//
// The source may have nothing for a moment, while its writer prepares more. The FIFO would ask for samples
// again and again, so it is told to ask once it is empty. A writer who comes before that goes on without a
// gap, if the interrupt is served within one update. When there is still nothing then, the run is over: all
// samples have left.

// A source that has nothing does not keep the output from starting: it hears of it at the end.
void tBaseAO_FIFOPrimitive::prefill(tStatus2& status)
{
    if (!dataSource) reportCode(&status.code, -50004);
    if (status.code < 0) return;
    const u64 wanted = std::min<u64>(getPrefillSize(), options.totalSamples);
    while (written < wanted && dataSource->transferOne(run.reason) == 1) ++written;
    if (written == 0 && wanted > 0) {
        const nQVUJR100::nQVPELLOX_1_0::tDeviceGUIDStatusDescriptionISRSafe device(*deviceInfo.deviceGUID);
        kSource.report(run.reason, -200166, 720, device);
    } else if (written < options.totalSamples) {
        askWhen(options.conditionMode, status);
        if (written < wanted && wantsData(status)) askWhen(kEmpty, status);
        dispatcher.enable(kAOFIFO, status);
    }
}

// Also at interrupt time, when nobody else changes the register.
void tBaseAO_FIFOPrimitive::askWhen(u32 conditionMode, tStatus2& status)
{
    chip.write(aoBuffer.fifoCondition, encodeTwoBitCode(conditionMode), status);
}

// Samples that are repeated may be replaced during the run, so no more of them than necessary are on their
// way. All others go out as they are: the more there are in the FIFO, the later an interrupt may be.
u32 tBaseAO_FIFOPrimitive::getPrefillSize() const
{
    if (caps.fifoDepth == 0) return 0;
    if (!options.sourceRepeats) return getWholeSets(caps.fifoDepth);
    if (options.conditionMode == kHalfEmpty) return options.channelCount + caps.fifoDepth / 2;
    return options.conditionMode == kNotFull || options.conditionMode == kHalfUntilFull
               ? caps.fifoDepth
               : options.channelCount;
}

u32 tBaseAO_FIFOPrimitive::getRefillSize(tStatus2& status)
{
    if (isHalfFull(status)) return caps.sampleGranularity;
    const bool hasRoom = options.conditionMode == kHalfEmpty || options.conditionMode == kNotFull;
    if (options.sourceRepeats && !hasRoom) return options.channelCount;
    return std::max(getWholeSets(caps.fifoDepth / 2), 1u);
}

// An update takes a sample of each channel. With the rest of a set in it the FIFO would never be empty.
u32 tBaseAO_FIFOPrimitive::getWholeSets(u32 samples) const
{
    return samples - samples % std::max(options.channelCount, 1u);
}

// One depth of samples at the most: a board that is gone wants data for ever, any other interrupts again.
u32 tBaseAO_FIFOPrimitive::onWantsData()
{
    tStatus2 scratch;
    for (u32 moved = 0; moved < std::max(caps.fifoDepth, 1u) && wantsData(scratch); moved += lastWriteSize) {
        lastWriteSize =
            static_cast<u32>(std::min<u64>(getRefillSize(scratch), options.totalSamples - written));
        const u32 given = dataSource ? dataSource->transfer(lastWriteSize, run.reason) : 0;
        written += given;
        if (written >= options.totalSamples) {
            dispatcher.disable(kAOFIFO, scratch);
            break;
        }
        if (!given && isEmpty(scratch)) { // stops before an update finds nothing
            helper.stopAOAtomic(scratch);
            return fail({-200290, 358});
        }
        askWhen(given ? options.conditionMode : kEmpty, scratch);
    }
    return kHandled;
}

void tBaseAO_FIFOPrimitive::tellEnd(tStatus2& status)
{
    if (run.error.code) kSource.report(run.reason, run.error.code, run.error.line);
    if (run.getEnd() == tAORun::kStoppedEarly) reportCode(&run.reason.code, 200010);
    if (!dataSource) return status.merge(run.reason);
    merged(status, [&](tStatus2& scratch) { dataSource->forward(run.reason, scratch); });
}

// -------------------------------------------------------------------------------------------------- errors

// After the last sample of a generation an empty FIFO is no error.
u32 tBaseAO_FIFOPrimitive::onUnderflow()
{
    dropped([&](tStatus2& scratch) { helper.stopAOAtomic(scratch); });
    if (!chip.get(aoStatus.generationEnded))
        return fail(chip.get(aoStatus.fifoEmpty) ? tAORun::tError{-200016, 276}
                                                 : tAORun::tError{-200018, 269});
    dropped([&](tStatus2& scratch) { dispatcher.disable(kAOUnderflow, scratch); });
    return kHandled;
}

template <u32 number> u32 tBaseAO_FIFOPrimitive::onError()
{
    const u32 answer = fail({-200018, 387});
    dropped([&](tStatus2& scratch) { chip.write(aoFIFOAcknowledge.error(number), 1, scratch); });
    return answer;
}

u32 tBaseAO_FIFOPrimitive::fail(const tAORun::tError& error)
{
    disableSources();
    if (!run.error.code) run.error = error;
    run.finish(tAORun::kFailed);
    return kSecondaryWanted;
}

// By now the run may have been stopped, and another one begun.
void tBaseAO_FIFOPrimitive::onFailed()
{
    tStatus2 locking;
    tSyncScope scope(run.ending, locking);
    if (!run.error.code) return;
    dropped([&](tStatus2& scratch) { disarm(scratch); });
    if (timingController) dropped([&](tStatus2& scratch) { timingController->disarm(scratch); });
}

// --------------------------------------------------------------------------------- samples from the caller

struct tBaseAO_FIFOPrimitive::tWriteLines {
    u32 refused, overwritten;
};

u32 tBaseAO_FIFOPrimitive::writeSamples(const i16* samples, u32 count, tStatus2& status)
{
    return write({samples, count}, {.refused = 1083, .overwritten = 1059}, status);
}

u32 tBaseAO_FIFOPrimitive::writeSample(i16 sample, tStatus2& status)
{
    return write({&sample, 1}, {.refused = 1003, .overwritten = 980}, status);
}

u32 tBaseAO_FIFOPrimitive::write(std::span<const i16> samples, const tWriteLines& lines, tStatus2& status)
{
    if (status.code < 0) return 0;
    const bool isSinglePoint = options.transferMode == kAOByCaller && options.singlePoint;
    if (options.transferMode == kAOByCaller && !options.singlePoint && !takes(samples.size(), status)) {
        kSource.report(status, -200795, lines.refused);
        return 0;
    }
    if (isSinglePoint && timingController && !chip.read(aoStatus.updated, status))
        timingController->updateNowAtomic(status);
    for (const i16 sample : samples) chip.write(aoFIFO, static_cast<u32>(sample), status, kForce);
    chip.flushPostedWrites(status);
    if (isSinglePoint) confirmSinglePoint(lines.overwritten, status);
    sampleWritten |= !samples.empty();
    if (options.transferMode == kAOByCaller) written += samples.size();
    return static_cast<u32>(samples.size());
}

// Without a FIFO there is room for one sample of each channel.
bool tBaseAO_FIFOPrimitive::takes(std::size_t count, tStatus2& status)
{
    if (caps.fifoDepth) return count <= getRoom(status);
    return isEmpty(status) && count <= options.channelCount;
}

// The chip does not tell how much it holds: that is what was written, less a set for each update since,
// unless the FIFO repeats its content. Once it is empty both are counted anew, as updates that find nothing
// make no room.
u64 tBaseAO_FIFOPrimitive::getRoom(tStatus2& status)
{
    const bool isDry = isEmpty(status);
    const u64 updates = timingController ? timingController->getPosition(status) : 0;
    if (isDry) {
        written = 0;
        updatesBefore = updates;
    }
    const u64 taken =
        options.regeneration ? 0 : (updates - std::min(updates, updatesBefore)) * options.channelCount;
    const u64 held = written - std::min(taken, written);
    return caps.fifoDepth - std::min<u64>(held, caps.fifoDepth);
}

// The sample is there; one that came too late for its update has left its marks.
void tBaseAO_FIFOPrimitive::confirmSinglePoint(u32 overwrittenLine, tStatus2& status)
{
    chip.write(aoAcknowledge.updated, 1, status);
    if (!hasFIFOInterruptPending(status)) return;
    if (sampleWritten) kSource.report(status, 209801, overwrittenLine);
    acknowledgeErrors(status);
}

u32 tBaseAO_FIFOPrimitive::hasFIFOInterruptPending(tStatus2& status)
{
    return chip.read(aoStatus.fifoRanDry, status) || chip.read(aoFIFOErrors.allErrors, status);
}

u32 tBaseAO_FIFOPrimitive::wantsData(tStatus2& status)
{
    return chip.read(aoStatus.fifoWantsData, status);
}

u32 tBaseAO_FIFOPrimitive::isEmpty(tStatus2& status)
{
    return chip.read(aoStatus.fifoEmpty, status);
}

u32 tBaseAO_FIFOPrimitive::isHalfFull(tStatus2& status)
{
    return chip.read(aoStatus.fifoHalfFull, status);
}

u32 tBaseAO_FIFOPrimitive::isFull(tStatus2& status)
{
    return chip.read(aoStatus.fifoFull, status);
}
}
