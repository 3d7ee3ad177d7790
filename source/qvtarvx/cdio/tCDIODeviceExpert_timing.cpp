// When the samples of the lines are taken.
#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvx/cdio/tCDIOChannelExpert.h"
#include "source/qvtarvx/cdio/tCDIODeviceCapabilities.h"
#include "source/qvtarvx/cdio/tCDIODeviceExpert.h"
#include "source/qvtarvx/onboardTimebases.h"
#include "source/qvtarvx/tInputRouteExpert.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;
using namespace nQVFUX100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/cdio/tCDIODeviceExpert"};
constexpr char16_t kChangeEvent[] = u"ChangeDetectionEvent";
constexpr char16_t kInputClock[] = u"di/SampleClock", kOutputClock[] = u"do/SampleClock";
}

// Everything that is neither change detection nor on demand is treated as sample clock timing, so
// a new timing type would silently end up there unless it gets a case.
tStreamKind tCDIODeviceExpert::verifyStream(tStatus2& status)
{
    switch (sampleTimingType.getCoercedValue(status)) {
    case kChangeDetection: return verifyChangeDetection(status);
    case kOnDemand: return verifyOnDemand(status);
    default: return verifySampleClock(status);
    }
}

tStreamKind tCDIODeviceExpert::verifyOnDemand(tStatus2& status)
{
    if (isSinglePoint(status))
        reportConflict(kSource, status, -200997, 210, sampleTimingType, inputBufferSize);
    // On-demand samples use neither a clock nor the change event. Routes specified by an earlier
    // compilation with other timing would otherwise stay in place.
    sampleClockRoute->releaseRoute(status);
    sampleClockExportRoute.releaseRoute(status);
    changeEventExportRoute.releaseRoute(status);
    chooseOnDemandTransfer(status);
    return kOnDemandStream;
}

tStreamKind tCDIODeviceExpert::verifySampleClock(tStatus2& status)
{
    // Hardware-timed single points are refused here and on demand. Change detection is the one
    // branch that accepts them, and it serves them with snapshots.
    if (isSinglePoint(status))
        reportConflict(kSource, status, -200998, 220, sampleTimingType, inputBufferSize);
    // Only this route is given up; the two of the sample clock are specified anew by verifyTiming.
    changeEventExportRoute.releaseRoute(status);
    verifyTiming(status);
    return kSampleClockStream;
}

// --- change detection

// Either a change of the lines clocks an ordinary transfer, or it interrupts the computer, which then takes a
// snapshot. Tasks without a buffer want snapshots.
tStreamKind tCDIODeviceExpert::verifyChangeDetection(tStatus2& status)
{
    node->changeDetectionAttribute8784 = signalValue.getCoercedValue(status);
    findChangeLines(status);
    if (status.code < 0) return {};
    const tChoice<i32>& mechanism = node->inputTransferMechanism;
    // A buffer size of 0 counts only if it has been set. With nothing set at all the expression is
    // false, and the change event clocks a buffered transfer.
    const bool takesSnapshots =
        isSinglePoint(status) || (mechanism.isSet && mechanism.value == kTransferImmediate) ||
        (inputBufferSize.isAttributeValueSet() && inputBufferSize.getCoercedValue(status) == 0);
    if (takesSnapshots)
        verifySnapshots(status);
    else
        verifyTiming(status);
    // The event can be exported in both cases, as the changes are detected either way.
    changeEventExportRoute.specifyOutputRoute(kChangeEvent, kPlainSignal, status);
    return takesSnapshots ? kSoftwareChangeStream : kHardwareChangeStream;
}

// Snapshots need a buffer size of 0 and kTransferImmediate. Values left open are brought to these
// two, values that were chosen differently are reported as a conflict.
void tCDIODeviceExpert::verifySnapshots(tStatus2& status)
{
    tConflictReport report;
    // This comes before the comparison so that a default size gives way quietly and only a chosen
    // size can conflict.
    if (inputBufferSize.isDefaultValueInEffect()) inputBufferSize.setCoercedValue(0, status);
    if (inputBufferSize.getCoercedValue(status) != 0) {
        report.attribute(inputBufferSize);
        // The error names whatever asked for snapshots. If it was not the single point mode, a
        // nonzero size leaves only the mechanism kTransferImmediate as the cause. Further down, by
        // the same reasoning, a different mechanism leaves only the buffer size of 0.
        if (isSinglePoint(status))
            return kSource.report(status, -200690, 265, report.attribute(acquisitionType));
        return kSource.report(status, -200216, 266,
                              report.enumeration(kDITransferMechanism, node->inputTransferMechanism.value));
    }
    tChoice<i32>& mechanism = node->inputTransferMechanism;
    // Only value is filled in, isSet stays as it was. The next compilation can thus still tell a
    // choice made here from a wish of the user.
    if (!mechanism.isSet) mechanism.value = kTransferImmediate;
    if (mechanism.value != kTransferImmediate) {
        report.enumeration(kDITransferMechanism, mechanism.value);
        if (isSinglePoint(status))
            return kSource.report(status, -200996, 273, report.attribute(acquisitionType));
        return kSource.report(status, -200216, 274, report.attribute(inputBufferSize));
    }
    if (status.code < 0) return;
    sampleClockRoute->releaseRoute(status);
    sampleClockExportRoute.releaseRoute(status);
    // This path does not go through verifyTiming, so it has to hand the sample count and mode to
    // the node itself.
    node->samplesPerChannel = static_cast<u32>(samplesPerChannel.getCoercedValue(status));
    node->sampleMode = acquisitionType.getCoercedValue(status);
}

// --- clocked transfers

void tCDIODeviceExpert::verifyTiming(tStatus2& status)
{
    // One below the largest u32, so a finite count that passes the check below survives the cast
    // to 32 bits: 4294967294 is accepted, 4294967295 is not.
    constexpr u64 kMostSamples = 4294967294;
    const bool isOutput = channelGroup->getDirection() == 1;
    verifyClockedLines(status);
    verifyClockSource(status);
    if (status.code < 0) return;
    if (isOutput)
        verifyOutputClock(status);
    else
        verifyInputClock(status);
    if (status.code < 0) return;

    const u64 samples = samplesPerChannel.getCoercedValue(status);
    if (isFinite(status) && (samples < 1 || samples > kMostSamples))
        return kSource.report(status, -200077, 300,
                              tReport().outside(samplesPerChannel.id, samples, u64{1}, kMostSamples));
    node->sampleMode = acquisitionType.getCoercedValue(status);
    node->samplesPerChannel = static_cast<u32>(samples);
    node->sampleRate = sampleRate.getCoercedValue(status);
    const double maximumRate = board->getMaximumRate(isOutput);
    // The code is positive, and only negative codes stop a compilation, so a rate that is too high
    // is a warning and the work goes on. A maximum of 0.0 turns the check off, and a rate equal to
    // the maximum passes.
    if (maximumRate != 0.0 && node->sampleRate > maximumRate) kSource.report(status, 200036, 310);
    node->inputTransferInterval = inputTransferInterval.getCoercedValue(status);
    node->outputTransferInterval = outputTransferInterval.getCoercedValue(status);
    // Has to come after the node got its bufferSize from the clock functions and its sampleMode
    // above, since chooseWaitMode decides by both.
    chooseWaitMode(status);
    const auto markVerified = [&](auto&... attributes) { (attributes.markVerified(status), ...); };
    markVerified(sampleTimingType, acquisitionType, samplesPerChannel, inputBufferSize,
                 onboardInputBufferSize, outputBufferSize, onboardOutputBufferSize, regenerationMode,
                 overwriteMode, sampleRate, inputTransferInterval, outputTransferInterval);
}

// One clock must be able to drive all subdevices of the task, so a single uncorrelated one fails
// the whole task. The report names the first line of that subdevice, which therefore must have at
// least one.
void tCDIODeviceExpert::verifyClockedLines(tStatus2& status)
{
    if (status.code < 0) return;
    for (const tSubdeviceNode* subdevice : lineTree->getSubdevices())
        if (!board->isCorrelatedSubdevice(subdevice->getNumber()))
            return kSource.report(status, -201062, 330,
                                  tReport()
                                      .item(kDeviceItem, board->getDeviceGUID())
                                      .item(kNamedPhysicalChannelItem, subdevice->getLines().front()->name));
}

// The lines have no clock of their own.
void tCDIODeviceExpert::verifyClockSource(tStatus2& status)
{
    if (status.code < 0) return;
    const bool isClockedByChanges = sampleTimingType.getCoercedValue(status) == kChangeDetection;
    // A sample clock must be named by the user, as there is no default to fall back on. Change
    // detection is exempt because verifyInputClock connects the change event as the clock.
    if (!isClockedByChanges && sampleClockRoute->isDefaultSource(status))
        return kSource.report(status, -200303, 345);
    const tWString& source = sampleClockRoute->sourceAttribute.getCoercedValue(status);
    const double rate = sampleRate.getCoercedValue(status);
    if (contradictsTimebase(source, rate))
        kSource.report(status, -201002, 350, tReport().item(kRateItem, rate).item(kSourceItem, source));
}

void tCDIODeviceExpert::verifyInputClock(tStatus2& status)
{
    // A value of 0 in this attribute on any channel rules out clocked input. Channels for which
    // the attribute cannot be had are passed over.
    for (tDigChannelExpert* channel : channels) {
        auto* const attribute =
            castToAttributeChecked<tAttribute<u32>>(channel->queryChannelAttributePtr(6288, status), status);
        if (attribute && attribute->getCoercedValue(status) == 0)
            reportConflict(kSource, status, -200839, 362, sampleTimingType, *attribute);
    }
    // With change detection the event is wired to the input clock as a fixed route, and the user's
    // clock source and edge play no part. Otherwise both come from the user's attributes.
    if (sampleTimingType.getCoercedValue(status) == kChangeDetection)
        sampleClockRoute->specifySingleRoute(kChangeEvent, kInputClock, kPlainSignal, status);
    else
        sampleClockRoute->specifyInputRouteWithEdge(kInputClock, status);
    sampleClockExportRoute.specifyOutputRoute(kInputClock, kPlainSignal, status);
    chooseInputTransfer(status);
    // Read only after chooseInputTransfer, which may have replaced an open buffer size by 0 or by
    // a default.
    node->bufferSize = inputBufferSize.getCoercedValue(status);
}

void tCDIODeviceExpert::verifyOutputClock(tStatus2& status)
{
    sampleClockRoute->specifyInputRouteWithEdge(kOutputClock, status);
    sampleClockExportRoute.specifyOutputRoute(kOutputClock, kPlainSignal, status);
    chooseOutputTransfer(status);
    // The order matters as for input: chooseOutputTransfer coerces the size first, for example
    // from 0 to 1000, and the node must get the coerced one.
    node->bufferSize = outputBufferSize.getCoercedValue(status);
}
}
