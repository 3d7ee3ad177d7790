#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tSyncScope.h"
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
enum tConditionMode : u32 { kHalfEmpty = 1, kNotFull = 2, kHalfUntilFull = 3 };
}

tBaseAO_FIFOPrimitive::tBaseAO_FIFOPrimitive(const tAOCaps& caps, tDravikBus& bus,
                                             const tDeviceInfoRecord& deviceInfo, tStatus2& status)
    : tDeviceInfoPrimitive(deviceInfo),
      caps(caps),
      chip(bus.getChip()),
      helper(bus.getHelper()),
      dispatcher(bus.getDispatcher()),
      lock(syncOpen({.kind = 4}, &status.code))
{
    if (status.code >= 0) state.set(kIdle);
}

tBaseAO_FIFOPrimitive::~tBaseAO_FIFOPrimitive()
{
    dataSource = nullptr; // may be gone already
    dropped([&](tStatus2& scratch) { uncommit(scratch); });
    syncClose(lock, nullptr);
}

// -------------------------------------------------------------------------------------------- life of a run

void tBaseAO_FIFOPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    programChannelOrder(status);
    programPath(status);
    if (transferMode != kAOByCaller) installHandlers(status);
    if (repeatsDMA()) registerDMAObserver(status);
    state.set(kCommitted);
    if (status.code < 0) dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

void tBaseAO_FIFOPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    tTimeoutTimer clearing;
    clearFIFO(status);
    for (u32 i = 0; i < channelCount; ++i) chip.write(aoFIFO, 0, status, kForce);
    clearFIFO(status);
    clearing.restart(700, kNanoseconds, nullptr);

    written = 0;
    sampleWritten = false;
    interruptError = {};
    endReason.clear();
    ended.reset();
    acknowledgeErrors(status);
    if (transferMode != kAOByCaller)
        for (const tInterruptSource source : kSources)
            if (source != kAOFIFO) dispatcher.enable(source, status);

    clearing.sleepUntilExpired(nullptr);
    if (transferMode == kAOByDMA) {
        dmaComplete.reset(); // still signalled by an earlier run
        switchDMARequests(1, status);
    }
    if (transferMode == kAOByInterrupt) prefill(status);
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
    tSyncScope scope(lock, locking);
    disableSources();
    if (transferMode == kAOByDMA) merged(status, [&](tStatus2& scratch) { writeDMARequests(0, scratch); });
    if (transferMode != kAOByCaller && ended.tellNow()) tellEnd(status);
    state.set(kCommitted);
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
    merged(status, [&](tStatus2& scratch) { unregisterDMAObserver(scratch); });
}

// -------------------------------------------------------------------------------------------------- set-up

void tBaseAO_FIFOPrimitive::programChannelOrder(tStatus2& status)
{
    constexpr u32 kNotUsed = 15;
    {
        tRegisterScope timing(chip, {kAOTimingLock}, status);
        helper.programAOFIFOMode(1, channelCount - 1, status);
    }
    for (const tAOFIFOOrder& order : aoFIFOOrder) chip.set(order.position, kNotUsed, status);
    for (u32 i = 0; i < channelCount; ++i) chip.set(aoFIFOOrder[channels[i]].position, i, status);
    for (const tAOFIFOOrder& order : aoFIFOOrder) chip.flush(order, status);
    chip.flushPostedWrites(status);
}

void tBaseAO_FIFOPrimitive::programPath(tStatus2& status)
{
    if (regeneration) conditionMode = kNotFull;
    helper.programAOFIFOCondition(encodeTwoBitCode(conditionMode), regeneration, status);
    if (transferMode != kAOByDMA) return;
    constexpr i32 kNotLinked = -1;
    const i32 number = dmaChannel ? static_cast<i32>(dmaChannel->getNumber()) : kNotLinked;
    selectDma(chip, analogDMA.output, number, status);
}

void tBaseAO_FIFOPrimitive::installHandlers(tStatus2& status)
{
    dispatcher.install(kAOUnderflow, &underflowHandler, &underflowHandler, status);
    if (transferMode == kAOByInterrupt) dispatcher.install(kAOFIFO, &refillHandler, nullptr, status);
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
    tSyncScope scope(lock, status);
    writeDMARequests(on, status);
}

void tBaseAO_FIFOPrimitive::writeDMARequests(u32 on, tStatus2& status)
{
    chip.write(aoDMARequests.enable, on, status, kForce);
    chip.flushPostedWrites(status);
}

// --------------------------------------------------------------------------------- samples from the source

// A source that has too little does not keep the output from starting: it hears of it at the end.
void tBaseAO_FIFOPrimitive::prefill(tStatus2& status)
{
    if (!dataSource) reportCode(&status.code, -50004);
    if (status.code < 0) return;
    const u64 wanted = std::min<u64>(getPrefillSize(), totalSamples);
    while (written < wanted && dataSource->transferOne(endReason) == 1) ++written;
    if (written < wanted) {
        const nQVUJR100::nQVPELLOX_1_0::tDeviceGUIDStatusDescriptionISRSafe device(*deviceInfo.deviceGUID);
        kSource.report(endReason, -200166, 720, device);
    } else if (written < totalSamples) {
        dispatcher.enable(kAOFIFO, status);
    }
}

u32 tBaseAO_FIFOPrimitive::getPrefillSize() const
{
    if (caps.fifoDepth == 0) return 0;
    if (conditionMode == kHalfEmpty) return channelCount + caps.fifoDepth / 2;
    return conditionMode == kNotFull || conditionMode == kHalfUntilFull ? caps.fifoDepth : channelCount;
}

u32 tBaseAO_FIFOPrimitive::getRefillSize(tStatus2& status)
{
    if (readStatusBit13(status)) return caps.sampleGranularity;
    const bool hasRoom = conditionMode == kHalfEmpty || conditionMode == kNotFull;
    return hasRoom ? std::max(caps.fifoDepth / 2, 1u) : channelCount;
}

u32 tBaseAO_FIFOPrimitive::onWantsData()
{
    tStatus2 scratch;
    while (readStatusBit1(scratch)) {
        lastWriteSize = static_cast<u32>(std::min<u64>(getRefillSize(scratch), totalSamples - written));
        const u32 given = dataSource->transfer(lastWriteSize, endReason);
        written += given;
        if (given && written < totalSamples) continue;
        if (written < totalSamples) interruptError = {-200290, 358};
        dispatcher.disable(kAOFIFO, scratch);
        break;
    }
    return kHandled;
}

void tBaseAO_FIFOPrimitive::tellEnd(tStatus2& status)
{
    if (interruptError.code) kSource.report(endReason, interruptError.code, interruptError.line);
    if (!dataSource) return status.merge(endReason);
    merged(status, [&](tStatus2& scratch) { dataSource->forward(endReason, scratch); });
}

// -------------------------------------------------------------------------------------------------- errors

// After the last sample of a generation an empty FIFO is no error.
u32 tBaseAO_FIFOPrimitive::onUnderflow()
{
    dropped([&](tStatus2& scratch) { helper.stopAOAtomic(scratch); });
    if (!chip.get(aoStatus.generationEnded))
        return fail(chip.get(aoStatus.fifoEmpty) ? tInterruptError{-200016, 276}
                                                 : tInterruptError{-200018, 269});
    dropped([&](tStatus2& scratch) { dispatcher.disable(kAOUnderflow, scratch); });
    return kHandled;
}

template <u32 number> u32 tBaseAO_FIFOPrimitive::onError()
{
    const u32 answer = fail({-200018, 387});
    dropped([&](tStatus2& scratch) { chip.write(aoFIFOAcknowledge.error(number), 1, scratch); });
    return answer;
}

u32 tBaseAO_FIFOPrimitive::fail(const tInterruptError& error)
{
    disableSources();
    if (!interruptError.code) interruptError = error;
    return kSecondaryWanted;
}

void tBaseAO_FIFOPrimitive::onFailed()
{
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
    const bool isSinglePoint = transferMode == kAOByCaller && singlePoint;
    if (transferMode == kAOByCaller && !singlePoint && !takes(samples.size(), status)) {
        kSource.report(status, -200795, lines.refused);
        return 0;
    }
    if (isSinglePoint && timingController && !chip.read(aoStatus.updated, status))
        timingController->strobeRegister22Bit0Atomic(status);
    for (const i16 sample : samples) chip.write(aoFIFO, static_cast<u32>(sample), status, kForce);
    chip.flushPostedWrites(status);
    if (isSinglePoint) confirmSinglePoint(lines.overwritten, status);
    sampleWritten |= !samples.empty();
    return static_cast<u32>(samples.size());
}

// Without a FIFO there is room for one sample of each channel.
bool tBaseAO_FIFOPrimitive::takes(std::size_t count, tStatus2& status)
{
    if (caps.fifoDepth) return !readStatusBit14(status) && count < caps.fifoDepth;
    return readStatusBit12(status) && count <= channelCount;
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

u32 tBaseAO_FIFOPrimitive::readStatusBit1(tStatus2& status)
{
    return chip.read(aoStatus.fifoWantsData, status);
}

u32 tBaseAO_FIFOPrimitive::readStatusBit12(tStatus2& status)
{
    return chip.read(aoStatus.fifoEmpty, status);
}

u32 tBaseAO_FIFOPrimitive::readStatusBit13(tStatus2& status)
{
    return chip.read(aoStatus.fifoHalfFull, status);
}

u32 tBaseAO_FIFOPrimitive::readStatusBit14(tStatus2& status)
{
    return chip.read(aoStatus.fifoFull, status);
}
}
