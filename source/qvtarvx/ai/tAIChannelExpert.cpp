/*
 * Assembles an analog-input channel from its sub-experts, answers queries for its attributes and
 * interfaces, and converts single values between codes and volts. `initializeAnalogInput` fills
 * one attribute map from the sub-experts and its own members, then lays the defaults over it. A
 * query looks there first and goes on to the parent when the board does not offer the attribute.
 * Both scaling directions verify the excitation and the interval through `computeGainAndOffset`
 * before they use gain and limits. The same step raises `isChainOutdated`, by which a changed
 * setting reaches the next build of the scaling chain.
 */
#include "source/qvtarvx/ai/tAIChannelExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "source/qvtarvrlp/channelLists.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"

#include <cmath>

namespace nQVUJX100 {
static constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIChannelExpert"};

void tAIChannelExpert::initializeAnalogInput(const tAIChannelSite& newSite, const tWString& newName,
                                             const nQVJUV200::tPhysicalChannelConfiguration& configuration,
                                             iChannelExpert* newParent, tAIChannelExpert* first,
                                             tStatus2& status)
{
    initialize(newName, newSite.task, newParent, status);
    if (status.code < 0) return;
    // The sub-experts are given this member and may keep its address, as `autoZero` does, so the
    // copy has to be made before they are initialized.
    site = newSite;
    attributes.initialize(task, tAIChannelExpertAttributeHash, status);
    terminal.initialize(site, *this, configuration, attributes, status);
    coupling.initialize(site, attributes, status);
    resistance.initialize(site, attributes, status);
    bridge.initialize(site, attributes, status);
    filter.initialize(site, attributes, status);
    excitation.initialize(site, attributes, status);
    interval.initialize(site, *this, attributes, status);
    autoZero.initialize(site, getName(), terminal, attributes, status);
    addAttributes(attributes, status, adcTimingMode, coldJunctionChannel, userOffset, attribute6438,
                  channelType, coldJunctionCapability, coldJunctionSource, attribute9048, transferMechanism,
                  requestCondition, requestThreshold, attribute104, attribute6284, attribute6392, factor,
                  currentUnits, attribute12692, dataJustification, rawSampleBits, calibrationPolynomial,
                  attribute10760, coldJunctionSensor, conversionOffset, attribute10894, attribute12288,
                  attribute10748, sharesTaskSettings);

    const tAIChannelCaps* const channel =
        terminal.lookupDescriptor(terminal.getPhysicalChannelName(), status);
    // Defaults are set through the map, so the attributes must have been added by now. The order
    // counts: the channel kind may override the board, and the task's first channel overrides
    // both.
    applyAIChannelDefaults(site.board, &attributes, status);
    applyAIChannelKindDefaults(channel, &attributes, status);
    calibrationPolynomial.setDefaultValue({}, status);
    attribute10760.setDefaultValue({}, status);
    if (first) { // all channels must agree on these, and the user may have chosen already
        const auto takeOver = [&](auto tAIChannelExpert::*attribute) {
            (this->*attribute).setDefaultValue((first->*attribute).getUserDesiredValue(), status);
        };
        // `enable` belongs to a sub-expert, so `takeOver`, which accepts members of this class,
        // cannot reach it.
        filter.enable.setDefaultValue(first->filter.enable.getUserDesiredValue(), status);
        takeOver(&tAIChannelExpert::transferMechanism);
        takeOver(&tAIChannelExpert::attribute6284);
        takeOver(&tAIChannelExpert::requestCondition);
        takeOver(&tAIChannelExpert::attribute10894);
        takeOver(&tAIChannelExpert::attribute12288);
    }
    const tAISampleCaps& samples = *site.board->ai->samples;
    // Counts the unused bits below a left-justified code. A 2-byte sample with 12 bits of
    // resolution gives 2^(16 - 12) = 16, so code 100 stands in its word as 1600.
    if (samples.leftJustified)
        rawCodeFactor = std::exp2(8.0 * samples.sampleSize - site.getConverter().resolutionBits);
}

// ---------------------------------------------------------------------------------------------- attributes

iAttribute* tAIChannelExpert::queryChannelAttributePtr(i32 id, const tWString& channel, tStatus2& status)
{
    return status.code < 0 || !parent ? nullptr : parent->queryChannelAttributePtr(id, channel, status);
}

// What the board does not have may belong to the accessory behind it.
iAttribute* tAIChannelExpert::queryChannelAttributePtr(i32 id, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    iAttribute* own = nullptr;
    // Wiring attributes are computed on demand and take their own path, without asking
    // `isOffered`.
    if (tAIWiringSubExpertAttributeHash.indexOf(id) != tAttributeHash::kNotHeld)
        own = queryWiringAttribute(id, status);
    else if (isOffered(id, status))
        own = attributes.getAttributePtr(id, status);
    return own || !parent ? own : parent->queryChannelAttributePtr(id, status);
}

// Decides by the board's capabilities, and for some attributes also by what the terminal measures.
// An id without a case counts as offered, so a new attribute that some boards lack needs a case
// here.
bool tAIChannelExpert::isOffered(i32 id, tStatus2& status)
{
    const tAIFrontEndCaps& frontEnd = site.getFrontEnd();
    const tCalibrationCaps* const calibration = site.board->calibration;
    const tBusKind bus = site.board->bus->kind;
    switch (id) {
    case nQVBEVA100::kBridgeConfiguration:
    case nQVBEVA100::kBridgeShunt:
    case nQVBEVA100::kBridgeResistance:
    case nQVBEVA100::kBridgeShuntSelect:
        return frontEnd.bridge && terminal.getMeasurementKind() == kBridgeMeasurement;
    case nQVBEVA100::kExcitationSource:
    case nQVBEVA100::kExcitationValue:
    case nQVBEVA100::kExcitationQuantity:
    case nQVBEVA100::kExcitationKind:
    case 6140:
    case nQVBEVA100::kActualExcitationValue: return frontEnd.excitation;
    case nQVBEVA100::kResistanceConfiguration:
        return frontEnd.resistance && terminal.getMeasurementKind() == kResistanceMeasurement;
    case nQVBEVA100::kFilterFrequency: return filter.hasFilter();
    case nQVBEVA100::kProbeFactor: {
        const auto* const channel = terminal.lookupDescriptor(terminal.getPhysicalChannelName(), status);
        // Compares addresses, not contents: the descriptor must point to `kProbeUsages` itself.
        return channel && channel->usageTypes == &kProbeUsages;
    }
    case nQVBEVA100::kAITransferMechanism: return bus != kBusKind9;
    case nQVBEVA100::kAIRequestThreshold: return site.board->ai->transfers->requestCondition;
    case nQVBEVA100::kADCTimingMode: return !site.getConverter().timingModes.empty();
    case 10748: return calibration && calibration->hasAttribute10748 && *calibration->hasAttribute10748;
    case 10760:
        return calibration && calibration->sensors && calibration->sensors->hasAttribute10760 &&
               terminal.getMeasurementKind() == kBoardTemperatureMeasurement;
    case 10894:
    case 12288: return bus == kBusUSB;
    default: return true;
    }
}

iAttribute* tAIChannelExpert::queryWiringAttribute(i32 id, tStatus2& status)
{
    iAttribute* found = nullptr;
    allocating(status.code, [&] {
        // The object is made once, but its names are computed again at every query, so that they
        // follow the input wanted at that moment.
        if (!wiring) wiring = std::make_unique<tAIWiringSubExpert>();
        wiring->initialize(site, attributes, status);
        const tWString input = terminal.getWantedChannel(status);
        wiring->computeTerminalNames(terminal.computeInputCodes(input, status), status);
        found = wiring->getWiringAttribute(id, status);
    });
    return found;
}

void tAIChannelExpert::exportChannelAttributes(iObjectWriter& writer, tStatus2& status)
{
    attributes.exportUserDesiredValues(writer, status);
    if (parent) parent->exportChannelAttributes(writer, status);
}

tObject* tAIChannelExpert::queryInterface(const tClass& type, tStatus2& status)
{
    using namespace nQVPYN100;
    if (status.code < 0) return nullptr;
    // The cast selects the base class through which the pointer becomes a `tObject`.
    if (type == nQVFENQ200::iInputProviderExpert::staticGetClass(status.code))
        return static_cast<nQVFENQ200::iInputProviderExpert*>(this);
    if (type == iTrackHoldProtocol::staticGetClass(status.code)) {
        // Made at the first request and kept. Null goes back if that fails, and
        // `setConversionTimeOffset` treats a missing protocol as one without a delay.
        if (!trackHold) allocating(status.code, [&] { trackHold = std::make_unique<tTrackHoldProtocol>(); });
        return trackHold.get();
    }
    if (type != iSynchronousScanningProtocol::staticGetClass(status.code))
        return tScalingChannelExpert::queryInterface(type, status);
    if (!scanning) {
        allocating(status.code, [&] { scanning = std::make_unique<tSynchronousScanningProtocol>(); });
        if (scanning) scanning->setChannelName(getName(), status);
        // The terminal borrows the protocol; this channel owns it.
        terminal.scanningProtocol = scanning.get();
    }
    return scanning.get();
}

void tAIChannelExpert::setTaskWideDataTransferValues(const tAITransferSettings& settings, tStatus2& status)
{
    transferMechanism.setCoercedValue(settings.mechanism.value, status);
    attribute6284.setCoercedValue(settings.attribute6284.value, status);
    requestCondition.setCoercedValue(settings.requestCondition.value, status);
    attribute10894.setCoercedValue(settings.attribute10894.value, status);
    attribute12288.setCoercedValue(settings.attribute12288.value, status);
    requestThreshold.setCoercedValue(settings.requestThreshold.value, status);
}

void tAIChannelExpert::setADCTimingModeCode(u32 code, tStatus2& status)
{
    if (!site.getConverter().timingModes.empty())
        adcTimingMode.setCoercedValue(codeToADCTimingMode(code, status.code), status);
}

void tAIChannelExpert::setConversionTimeOffset(const f64k& seconds, tStatus2& status)
{
    if (status.code < 0) return;
    // A first-conversion delay from the track-and-hold protocol replaces the given offset and is
    // not added to it. Without either, the offset is 0.
    const bool isHeld = trackHold && trackHold->usesFirstConversionDelay(status);
    const double offset = isHeld ? trackHold->getFirstConversionDelay(status) : seconds.valueOr(0.0);
    derive(conversionOffset, offset, status);
}

// --------------------------------------------------------------------------------------------- single values

tAIMeasurement tAIChannelExpert::getMeasurement(tStatus2& status)
{
    tAIMeasurement measurement = terminal.getMeasurement(status);
    // The terminal's measurement lacks the bridge configuration, on which the excitation and the
    // interval may depend, so it is completed here.
    measurement.bridgeConfiguration = bridge.getBridgeConfigurationIndex(status);
    return measurement;
}

void tAIChannelExpert::computeGainAndOffset(tStatus2& status)
{
    const tAIMeasurement measurement = getMeasurement(status);
    if (status.code < 0) return;
    // The excitation comes first because its factors go into the interval's verification below.
    excitation.verify(measurement, status);
    const bool isAutoZeroNew = !autoZero.mode.verified && site.getFrontEnd().autoZero >= 0;
    // These questions must be asked before `interval.verify`, after which the interval would no
    // longer show that it was outdated. The flag is only raised here, never lowered, so a change
    // noticed while scaling one value is not lost to the next build.
    if (!interval.isVerified(measurement) || !filter.areAllVerified() || isAutoZeroNew ||
        !userOffset.verified)
        isChainOutdated = true;
    interval.verify(measurement, excitation.getFactors(), status);
}

double tAIChannelExpert::scaleForward(double value, u32, u32 clip, u32*, tStatus2& status)
{
    if (status.code < 0) return value;
    allocating(status.code, [&] { computeGainAndOffset(status); });
    // The justification is removed before the gain applies, and the limits are in volts. With a
    // factor of 16 and a gain of 0.005, the raw value 1600 becomes 100 and then 0.5.
    const double scaled =
        status.code < 0 ? value : clipToRange(value / rawCodeFactor * interval.getGain(), clip, status);
    // An error that was there on entry has already returned above, so it does not get this
    // channel's name.
    addChannelNameToStatus(status);
    return scaled;
}

double tAIChannelExpert::scaleReverse(double value, u32, u32 clip, u32*, tStatus2& status)
{
    if (status.code < 0) return value;
    allocating(status.code, [&] { computeGainAndOffset(status); });
    // Runs the forward steps backwards, so clipping comes first, while the value is still in
    // volts: 0.5 / 0.005 * 16 gives 1600 again.
    const double raw =
        status.code < 0 ? value : clipToRange(value, clip, status) / interval.getGain() * rawCodeFactor;
    addChannelNameToStatus(status);
    return raw;
}

// `clip` 0: a value outside the range is an error, and stays as it is.
double tAIChannelExpert::clipToRange(double value, u32 clip, tStatus2& status)
{
    // The limits come from the interval, which the callers have verified just before.
    const tOptionalRange range = interval.getLimits(status);
    if (!range.excludes(value, status)) return value;
    // With limits of -10 and 10, a value of 12 becomes 10 and -11 becomes -10.
    if (clip) return std::max(range.getMinimum(status), std::min(value, range.getMaximum(status)));
    kSource.report(status, -200077, 558);
    return value;
}
}
