// How samples travel between the lines and the computer, as far as the user leaves it open.
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/toInteger.h"
#include "platform/qvbevfp/expressions.h"
#include "source/qvtarvx/cdio/tCDIODeviceCapabilities.h"
#include "source/qvtarvx/cdio/tCDIODeviceExpert.h"
#include "source/qvtarvx/sampleTransfers.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/cdio/tCDIODeviceExpert"};
}

// Lets the rules below be written once for both directions. Direction 0 is input and anything else
// is taken as output. The values are listed in the order in which tTransfer declares its members.
auto tCDIODeviceExpert::getTransfer() -> tTransfer
{
    tCDIODeviceNode& to = *node;
    if (channelGroup->getDirection() == 0)
        return {inputBufferSize,
                kDITransferMechanism,
                to.inputTransferMechanism,
                to.inputRequestCondition,
                to.inputAttribute12290.isSet | to.inputAttribute10896.isSet,
                inputWaitMode,
                inputSleepTime};
    return {outputBufferSize,
            kDOTransferMechanism,
            to.outputTransferMechanism,
            to.outputRequestCondition,
            to.outputAttribute12291.isSet | to.outputAttribute10897.isSet,
            outputWaitMode,
            outputSleepTime};
}

void tCDIODeviceExpert::chooseOnDemandTransfer(tStatus2& status)
{
    if (status.code < 0) return;
    const tTransfer transfer = getTransfer();
    const bool isOutput = channelGroup->getDirection() == 1;
    // isSet is left alone, so the mechanism remains open for a later compilation with other
    // timing.
    if (!transfer.mechanism.isSet) transfer.mechanism.value = kTransferImmediate;
    if (transfer.hasUSBChoice) return kSource.report(status, isOutput ? -200454 : -200455, 510);
    if (transfer.mechanism.value != kTransferImmediate)
        return kSource.report(status, -200218, 515,
                              tConflictReport()
                                  .attribute(sampleTimingType)
                                  .enumeration(transfer.mechanismID, transfer.mechanism.value));
    // On demand nobody can wait, so this call does no more than refuse a wait mode that the user
    // has set.
    chooseWaitMode(status);
}

// The mechanism, and whether it goes with the bus and the buffer that the user wants.
void tCDIODeviceExpert::chooseMechanism(const tTransfer& transfer, tStatus2& status)
{
    tChoice<i32>& mechanism = transfer.mechanism;
    const bool isUSB = board->getBusKind() == kBusUSB;
    // An open mechanism becomes immediate for single points and DMA otherwise. Only value changes
    // here; the rule for unbuffered tasks below relies on isSet still telling that the user did
    // not choose.
    if (!mechanism.isSet)
        mechanism.value = isSinglePoint(status) ? kTransferImmediate : kTransferByDMA;
    else if (isSinglePoint(status) && mechanism.value != kTransferImmediate)
        return kSource.report(
            status, -200218, 530,
            tConflictReport().attribute(sampleTimingType).enumeration(transfer.mechanismID, mechanism.value));
    if (isUSB && mechanism.value == kTransferImmediate) return kSource.report(status, -201026, 535);
    if (!isUSB && transfer.hasUSBChoice) return kSource.report(status, -201262, 536);

    if (!transfer.bufferSize.isSetByUser()) return; // a size that the framework suggests gives way
    const bool isUnbuffered = transfer.bufferSize.getUserDesiredValue() == 0;
    // An open mechanism follows the buffer: a user's size of 0 turns the DMA assumed above into
    // kTransferImmediate, and the comparison below is content. If the user has set DMA together
    // with 0, or kTransferImmediate together with 100, the two sides differ and -200216 is
    // reported.
    if (isUnbuffered && !mechanism.isSet) mechanism.value = kTransferImmediate;
    if (isUnbuffered != (mechanism.value == kTransferImmediate))
        kSource.report(status, -200216, 545,
                       tConflictReport()
                           .enumeration(transfer.mechanismID, mechanism.value)
                           .attribute(transfer.bufferSize));
}

// --- input

void tCDIODeviceExpert::chooseInputTransfer(tStatus2& status)
{
    if (status.code < 0) return;
    const tTransfer transfer = getTransfer();
    chooseMechanism(transfer, status);
    if (status.code < 0) return;
    const i32 mechanism = transfer.mechanism.value;
    // Needs the mechanism, so chooseMechanism goes first. It must also precede canWaitForHalfFIFO,
    // which reads the buffer size.
    if (!inputBufferSize.isAttributeValueSet())
        inputBufferSize.setCoercedValue(
            mechanism == kTransferImmediate ? 0 : getDefaultInputBufferSize(status), status);

    // Rounded up, so an odd depth of 5 gives 3 and an even depth of 64 gives 32.
    const u32 halfFIFO = (board->getInputFIFODepth() + 1) / 2;
    const bool fillsHalf = samplesPerChannel.getCoercedValue(status) >= halfFIFO;
    tChoice<i32>& condition = transfer.requestCondition;
    // Waiting for half a FIFO saves requests but needs at least that many samples. An open
    // condition becomes kInputNotEmpty for DMA in any case, and interrupts must pass a further
    // test.
    bool comesByHalves = mechanism != kTransferByDMA && fillsHalf;
    if (mechanism == kTransferByInterrupt) comesByHalves &= canWaitForHalfFIFO(halfFIFO, status);
    if (!condition.isSet)
        condition.value = comesByHalves ? kInputHalfFull : kInputNotEmpty;
    else if ((mechanism == kTransferByInterrupt && condition.value == kInputHalfFull && !fillsHalf) ||
             (mechanism == kTransferByDMA && isFinite(status)))
        condition.value = kInputNotEmpty; // the last samples would stay in the FIFO
    node->overwrite = overwriteMode.getCoercedValue(status) == kOverwrite;
}

// Nobody knows when changes come, and slow samples would be late.
bool tCDIODeviceExpert::canWaitForHalfFIFO(u32 halfFIFO, tStatus2& status)
{
    constexpr double kSlow = 1000.0;
    // A continuous task has no last sample, so its samplesPerChannel says nothing about the length
    // of the run and kEndlessRun takes its place.
    const u64 runSize = isFinite(status) ? samplesPerChannel.getCoercedValue(status) : kEndlessRun;
    // A rate that the user did not set is no evidence of slowness. A set rate of 500 counts as
    // slow, one of exactly 1000 does not.
    const bool isSlow = sampleRate.isSetByUser() && sampleRate.getCoercedValue(status) < kSlow;
    return sampleTimingType.getCoercedValue(status) != kChangeDetection && !isSlow &&
           takesHalfFIFOs(inputBufferSize.getCoercedValue(status), runSize, halfFIFO);
}

// A finite task gets room for its whole run, a continuous one the larger of samplesPerChannel and
// a size that suits the rate. So 10 finite samples give 34, 5000 give 5000, and a continuous task
// with 1000 samples and a default rate gives 10000.
u32 tCDIODeviceExpert::getDefaultInputBufferSize(tStatus2& status)
{
    constexpr u32 kSmallest = 34, kOfUnknownRate = 10000;
    u64 size = samplesPerChannel.getCoercedValue(status);
    if (!isFinite(status)) {
        const u32 ofRate =
            sampleRate.isDefaultValueInEffect()
                ? kOfUnknownRate
                : nQVFENQ200::getDefaultContinuousBufferSize(sampleRate.getCoercedValue(status), status);
        size = std::max<u64>(size, ofRate);
    }
    // Clamped while still 64 bits wide; casting first would turn a huge count into an arbitrary
    // small size.
    return static_cast<u32>(std::clamp<u64>(size, kSmallest, 0xFFFFFFFF));
}

// --- output

void tCDIODeviceExpert::chooseOutputTransfer(tStatus2& status)
{
    constexpr u32 kDefaultBufferSize = 1000;
    if (status.code < 0) return;
    const tTransfer transfer = getTransfer();
    chooseMechanism(transfer, status);
    if (status.code < 0) return;
    const i32 mechanism = transfer.mechanism.value;
    u32 bufferSize = mechanism == kTransferImmediate ? 0 : outputBufferSize.getUserDesiredValue();
    // Reset on every run, because checkBufferWithoutRegeneration only sets this to 1 and is not
    // called on every path.
    node->samplesFitOnboard = 0;
    node->onboardSampleCount = samplesPerChannel.getCoercedValue(status);
    const i32 regeneration = regenerationMode.getCoercedValue(status);
    if (mechanism != kTransferImmediate) {
        // A user's own 0 does not get this far: chooseMechanism has either switched to
        // kTransferImmediate or reported a conflict. The 0 here means that no size was chosen.
        if (bufferSize == 0)
            bufferSize = kDefaultBufferSize;
        else if (regeneration == kDoNotRegenerate)
            checkBufferWithoutRegeneration(bufferSize, status);
    }
    outputBufferSize.setCoercedValue(bufferSize, status);
    // Works on the size just settled, so the default of 1000 has to fit into the FIFO too.
    if (node->useOnlyOnboardMemory.value) checkOnboardMemory(bufferSize, status);
    if (status.code < 0) return;
    node->allowRegeneration = regeneration == kRegenerate;
    // For mechanisms other than DMA this is the same condition that checkBufferWithoutRegeneration
    // may have put in already, so the two do not work against each other.
    if (!transfer.requestCondition.isSet)
        transfer.requestCondition.value =
            mechanism == kTransferByDMA ? kOutputNotFull : kOutputHalfFullOrLess;
}

// Samples that are written once: all of them fit into the FIFO, or the buffer holds what a request moves.
void tCDIODeviceExpert::checkBufferWithoutRegeneration(u32 bufferSize, tStatus2& status)
{
    const u32 depth = board->getOutputFIFODepth(), half = (depth + 1) / 2;
    const i32 mechanism = node->outputTransferMechanism.value;
    tChoice<i32>& condition = node->outputRequestCondition;
    // A finite run no longer than the FIFO is loaded completely, and no request for more samples
    // has to be met. The size of the buffer then does not matter.
    if (isFinite(status) && samplesPerChannel.getCoercedValue(status) <= depth) {
        node->samplesFitOnboard = 1;
        return;
    }
    // What a request can ask for at once. With a depth of 2048, kOutputHalfFullOrLess needs 1024
    // samples and kOutputNotFull needs 2048.
    const u32 needed = condition.value == kOutputHalfFullOrLess ? half
                       : condition.value == kOutputNotFull      ? depth
                                                                : 0;
    if (mechanism == kTransferByDMA || mechanism == kTransferAsDMA || bufferSize >= needed) return;
    // An open condition is lowered to half a FIFO if the buffer can serve that. With a depth of
    // 2048 and a buffer of 1500, an open condition becomes kOutputHalfFullOrLess, whereas a
    // kOutputNotFull set by the user fails with 2048 as the wanted number.
    if (!condition.isSet && bufferSize >= half)
        condition.value = kOutputHalfFullOrLess;
    else
        kSource.report(status, -200294, 640, tReport().item(kWantedSamplesItem, needed));
}

// The buffer must fit into the FIFO, regeneration must not be forbidden, and a finite run must fit
// as well. Exactly the depth is still allowed. The length of a continuous task is not compared,
// since only its buffer has to be held.
void tCDIODeviceExpert::checkOnboardMemory(u32 bufferSize, tStatus2& status)
{
    if (status.code < 0) return;
    const u32 depth = board->getOutputFIFODepth();
    const u64 samples = samplesPerChannel.getCoercedValue(status);
    if (bufferSize > depth)
        return kSource.report(status, -200341, 650,
                              tReport().item(kFIFODepthItem, depth).item(kWantedSamplesItem, bufferSize));
    if (regenerationMode.getCoercedValue(status) == kDoNotRegenerate)
        return kSource.report(status, -200656, 655);
    if (isFinite(status) && samples > depth)
        kSource.report(status, -200341, 660,
                       tReport().item(kFIFODepthItem, depth).item(kSamplesItem, samples));
}

// --- both

// How a caller waits for samples. Only buffered tasks let him.
void tCDIODeviceExpert::chooseWaitMode(tStatus2& status)
{
    if (status.code < 0) return;
    const tTransfer transfer = getTransfer();
    // The timing type is tested first, so for on-demand tasks it does not matter what an earlier
    // compilation left in bufferSize and sampleMode.
    const bool canWait = sampleTimingType.getCoercedValue(status) != kOnDemand && node->bufferSize != 0 &&
                         node->sampleMode != kHardwareTimedSinglePoint;
    if (!canWait) {
        // Without a buffer, a wait mode nobody asked for is simply ignored and the wait fields of
        // the node stay untouched. Only an explicit wish is an error.
        if (!transfer.waitMode.isSetByUser()) return;
        return kSource.report(status, -200923, 680,
                              tConflictReport()
                                  .attribute(transfer.waitMode)
                                  .attribute(sampleTimingType)
                                  .enumeration(acquisitionType.id, node->sampleMode)
                                  .value(inputBufferSize.id, node->bufferSize));
    }
    if (!transfer.waitMode.isSetByUser()) transfer.waitMode.setCoercedValue(kSleep, status);
    node->waitMode = transfer.waitMode.getCoercedValue(status);
    // Seconds become whole milliseconds, rounded down: 0.0025 gives 2. The tolerance is for
    // products such as 1.005 * 1000.0, which floating point puts slightly below 1005 and a plain
    // floor would turn into 1004.
    node->sleepTimeMs = floorToU32WithTolerance(transfer.sleepTime.getCoercedValue(status) * 1000.0);
}
}
