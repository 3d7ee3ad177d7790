// What the scan list takes from a channel, and what the channel must have in common with the others.
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/toInteger.h"
#include "source/qvtarvrlp/channelLists.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"
#include "source/qvtarvx/ai/tAIChannelExpert.h"
#include "source/qvtarvx/tAnalogTriggerSubExpert.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIChannelExpert"};

// Compared with the board's frontEndKind. The settling time and the check of the board's
// temperature sensor both depend on it.
constexpr u32 kTemperatureFrontEnd = 6;
}

// Runs the checks one after another and fills the scan entry only if none has failed. After an
// error the entry holds its defaults, or just the fields set so far, so the status has to be
// checked before the entry is used. The trigger may be null.
nQVUJP100::tAIScanEntry tAIChannelExpert::computeFrontEndRecord(tAITaskSettings& shared,
                                                                tTriggerSourceChannel* trigger,
                                                                tStatus2& status)
{
    nQVUJP100::tAIScanEntry entry;
    if (status.code < 0) return entry;
    excitation.verify(getMeasurement(status), status);
    chooseADCTimingMode(shared, status);
    // Has to precede the coupling and the excitation field of the entry, since both read
    // shared.excitation, which this check is given to work on.
    checkTaskWideSettings(shared, status);
    terminal.verify(status);
    // Read again after terminal.verify, not reused from the excitation check above. The
    // resistance, the bridge decision and the usage type in the entry all rest on this one copy.
    const tAIMeasurement measurement = getMeasurement(status); // of the channel that the user chose last
    const bool isBridge = site.getFrontEnd().bridge && measurement.kind == kBridgeMeasurement;
    // A bridge channel keeps the default coupling of the entry and gets its three bridge words
    // further down instead.
    if (!isBridge) entry.coupling = coupling.getCouplingCode(shared.excitation, status);
    entry.resistance =
        resistance.getResistanceConfiguration(measurement, terminal.usageType.getUserDesiredValue(), status);
    entry.autoZeroMode = autoZero.getAutoZeroModeCode(status);
    computeGainAndOffset(status);
    const tAIInputCodes inputs = terminal.computeOwnInputCodes(status);
    if (status.code >= 0) {
        const tAIConverterCaps& converter = site.getConverter();
        // These two conditions are also among those that hasTwoPieces tests before the scaling is
        // split at the middle of the codes. Here they fix the resolution that the channel shows to
        // the converter's bitCount.
        if (!converter.takesSinglePieces && measurement.terminalConfiguration == kReferencedSingleEnded)
            interval.resolution.setCoercedValue(converter.bitCount, status);
        if (isBridge) {
            const auto words = bridge.computeBridgeWords(terminal.terminalName, coupling.coupling, status);
            entry.bridge = static_cast<i32>(words.configuration);
            entry.bridgeA = words.shunt;
            entry.bridgeB = words.isGrounded;
        }
        entry.attribute104 = attribute104.getCoercedValue(status);
        entry.range = interval.getRange();
        entry.negativeInput = static_cast<i32>(inputs.negative);
        entry.positiveInput = static_cast<i32>(inputs.positive);
        entry.mux = inputs.mux;
        entry.filter = filter.getFilterIndex(status);
        entry.excitation = *shared.excitation;
        entry.usageType = static_cast<i32>(measurement.usageType);
        attributes.markAllVerified(status);
        // An excluded channel takes no room in the raw data: getRawSampleSize answers 0 and
        // buildInputScaling passes over it. When an earlier step has failed, the flag keeps its
        // former value.
        isExcluded = inputs.positive == kGhostInput;
        // The trigger is handed the address of the channel's name, not a new string.
        if (trigger)
            *trigger = {interval.getLimits(status), getNextScaler(status), &getName(), inputs.mux,
                        coupling.coupling.getCoercedValue(status)};
    }
    // Reached after failures too, so that an error raised above carries the name of the channel.
    // An error that was there on entry has returned already and is not ascribed to this one.
    addChannelNameToStatus(status);
    return entry;
}

bool tAIChannelExpert::usesSynchronousScanning(tStatus2& status) const
{
    // A channel without a scanning part counts as not synchronous.
    return scanning && scanning->usesSynchronousScanning(status);
}

bool tAIChannelExpert::hasSameFrontEndSettings(tAIChannelExpert& other, tStatus2& status)
{
    if (status.code < 0) return false;
    const bool isSynchronous = usesSynchronousScanning(status);
    // As soon as one of the two scans synchronously, only that counts: two synchronous channels
    // agree even with different ranges, and a synchronous one never agrees with another kind. The
    // comparisons below are for pairs in which neither does.
    if (isSynchronous || other.usesSynchronousScanning(status))
        return isSynchronous && other.usesSynchronousScanning(status);
    return interval.hasSameInterval(other.interval, status) &&
           attribute104.getCoercedValue(status) == other.attribute104.getCoercedValue(status) &&
           coupling.isSameCoupling(other.coupling, status) &&
           terminal.hasSameTerminalConfiguration(other.terminal, status);
}

// ------------------------------------------------------------------------------------------ common settings

template <class T> void tAIChannelExpert::checkShared(tAttribute<T>& attribute, tSharedValue<T>& shared,
                                                      bool isFirst, u32 line, tStatus2& status)
{
    if (status.code < 0) return;
    // One channel with a user's value is enough for the whole task, and nothing here clears the
    // flag again.
    if (attribute.isSetByUser()) shared.isSet = true;
    const T value =
        attribute.getUserDesiredValue(); // a verification that failed may have coerced some channels
    // Later channels are compared with the first one, not with their neighbour. With 5, 5 and 7
    // the third channel is reported, and the shared value stays 5.
    if (isFirst)
        shared.value = value;
    else if (value != shared.value)
        reportDisagreement(kSource, status, line, attribute.id, static_cast<u32>(value));
}

void tAIChannelExpert::checkTaskWideSettings(tAITaskSettings& shared, tStatus2& status)
{
    // A channel that returns here leaves shared.isFirst alone, so it does not become the
    // reference. If the first channel is passed over, the next one that gets through supplies the
    // shared values.
    if (status.code < 0 || !sharesTaskSettings.getCoercedValue(status) || usesSynchronousScanning(status))
        return;
    const bool isFirst = shared.isFirst;
    tAITransferSettings& transfer = shared.transfer;
    checkShared(transferMechanism, transfer.mechanism, isFirst, 709, status);
    checkShared(attribute6284, transfer.attribute6284, isFirst, 721, status);
    filter.checkFilterEnable(isFirst, shared.filterEnable, status);
    autoZero.checkAutoZeroMode(isFirst, shared.autoZeroMode, status);
    checkShared(requestCondition, transfer.requestCondition, isFirst, 742, status);
    checkShared(attribute10894, transfer.attribute10894, isFirst, 761, status);
    checkShared(attribute12288, transfer.attribute12288, isFirst, 777, status);
    checkShared(adcTimingMode, shared.adcTimingMode, isFirst, 786, status);
    excitation.checkCommonExcitation(isFirst, shared.excitation, status);
    checkRequestThreshold(shared, status);
    checkBoardTemperatureInput(shared, status);
    terminal.checkTerminalName(isFirst, shared.terminalName, status);
    // Cleared last because checkRequestThreshold reads the flag from shared itself, not from the
    // local copy. After an error it stays set, as the shared values are not complete.
    if (status.code >= 0) shared.isFirst = false;
}

void tAIChannelExpert::checkRequestThreshold(tAITaskSettings& shared, tStatus2& status)
{
    if (status.code < 0) return;
    tSharedValue<u32>& threshold = shared.transfer.requestThreshold;
    // With a request condition on the board, all sharing channels must agree on the threshold.
    // Without one, the first channel's coerced value is taken and the others are not compared.
    if (site.board->ai->transfers->requestCondition)
        checkShared(requestThreshold, threshold, shared.isFirst, 833, status);
    else if (shared.isFirst)
        threshold.value = requestThreshold.getCoercedValue(status);
    if (!site.board->ai->transfers->requestCondition || !shared.isFirst) return;

    // The limit is the number of whole samples that fit: a fifoSize of 8192 with a sampleSize of 2
    // gives 4096, so 4096 passes and 4097 is reported. One check on the first channel is enough,
    // since the others must have the same value.
    const u32 maximum = site.board->ai->samples->fifoSize / site.board->ai->samples->sampleSize;
    if (threshold.value > maximum)
        kSource.report(status, -200077, 828,
                       tReport()
                           .item(kChannelItem, getName())
                           .newLine()
                           .property(requestThreshold.id)
                           .item(kRejectedItem, threshold.value)
                           .item(kMaximumItem, maximum));
}

// The sensor on the board takes the place of one of the inputs.
void tAIChannelExpert::checkBoardTemperatureInput(const tAITaskSettings& shared, tStatus2& status)
{
    // Subtracting 276 from the sensor's positive input gives the input that it displaces: a sensor
    // at 279 collides with a channel on input 3, unless that channel has usage index 7.
    constexpr u32 kFirstSensor = 276, kThermocoupleInput = 7;
    if (status.code < 0 || !site.hasFrontEndKind(kTemperatureFrontEnd) ||
        terminal.getMeasurementKind() != kBoardTemperatureMeasurement)
        return;
    const tAIMeasurement sensor = terminal.getMeasurement(status);
    // Looks through the whole task, so the order in which the channels were added does not matter.
    // The first collision ends the search.
    for (const auto& other : shared.channels) {
        const auto* const input = terminal.lookupDescriptor(other->terminal.getPhysicalChannelName(), status);
        if (status.code < 0) return;
        if (input->positiveInput != sensor.channel->positiveInput - kFirstSensor ||
            other->terminal.getUsageTypeIndex(status) == kThermocoupleInput)
            continue;
        const auto& usage = other->terminal.usageType;
        return kSource.report(
            status, -201187, 870,
            tReport()
                .item(kChannelItem, other->getName())
                .item(kUsageTypeItem,
                      nQVKWAL100::tEnumPropertyReportable{usage.id, usage.getUserDesiredValue()})
                .newLine()
                .item(kMeasuringChannelItem, getName()));
    }
}

// ------------------------------------------------------------------------------------------ ADC timing mode

// The slowest mode that keeps up with the conversions, as it is the most accurate one.
void tAIChannelExpert::chooseADCTimingMode(const tAITaskSettings& shared, tStatus2& status)
{
    startAnew(status, adcTimingMode);
    const tAIConverterCaps& converter = site.getConverter();
    if (converter.timingModes.empty() || shared.skipsTimingMode) return;
    const bool hasScanList = site.getFrontEnd().hasScanList;
    // With a scan list the channels take turns at the converter, so each gets just its share of
    // the time.
    const u32 divisor = hasScanList ? shared.channelCount : 1;
    const u32 settlingTicks = getSettlingTicks(shared, status);
    const double frequency = site.board->timebase->frequency;
    // Ticks available to one conversion. At 20 MHz, a rate of 1000 and four channels in a scan
    // list this is 20000000 / 1000 / 4 = 5000. The report below turns the formula round to get the
    // rate back.
    const u32 ticks = floorToU32WithTolerance(frequency / shared.convertRate.get(status) / divisor);
    const tADCTimingMode* const fastest = converter.findFastestADCTimingMode(status.code);
    if (status.code < 0) return;

    const auto reportTooSlow = [&](i32 mode, u32 line) {
        tConflictReport report;
        report.enumeration(adcTimingMode.id, mode)
            .value(nQVBEVA100::kSampleRate, frequency / ticks / divisor);
        kSource.report(status, -201208, line, report);
    };
    if (adcTimingMode.isSetByUser()) {
        const i32 wanted = adcTimingMode.getCoercedValue(status);
        const u32 code = adcTimingModeToCode(wanted, status.code);
        const tADCTimingMode* const mode = converter.findADCTimingModeByCode(code, status.code);
        // A mode that the user set is checked but not replaced. With 5000 ticks and 1000 for
        // settling, a mode of 4500 is too slow, as 5500 exceeds 5000. The fastest mode is let
        // through even then, since no quicker one could be chosen instead.
        if (mode && mode->ticks + settlingTicks > ticks && mode->ticks != fastest->ticks)
            reportTooSlow(wanted, 1054);
        return;
    }
    i32 found = 0;
    // The minimum keeps the unsigned subtraction from wrapping: 300 ticks with 500 for settling
    // leave 0, not a huge number that every mode would fit.
    const u32 left = ticks - std::min(ticks, settlingTicks);
    const tADCTimingMode* mode = converter.findSlowestADCTimingModeWithin(left, found);
    if (!mode && !hasScanList) return reportTooSlow(codeToADCTimingMode(fastest->code, status.code), 1031);
    // With a scan list, a rate that no mode can follow is not an error here; the fastest mode is
    // taken.
    if (!mode) mode = fastest;
    adcTimingMode.setCoercedValue(codeToADCTimingMode(mode->code, status.code), status);
}

// Some sensors need more time.
u32 tAIChannelExpert::getSettlingTicks(const tAITaskSettings& shared, tStatus2& status) const
{
    constexpr tCodeList kSlowUsages{kCodes<4, 6, 7>};
    const auto isSlow = [&](const auto& channel) {
        return kSlowUsages.contains(channel->terminal.getUsageTypeIndex(status));
    };
    // One slow channel anywhere in the task is enough to make the time count for every conversion,
    // because all channels get the same number of ticks.
    return site.hasFrontEndKind(kTemperatureFrontEnd) && std::ranges::any_of(shared.channels, isSlow)
               ? site.getConverter().minimumSamplePeriod
               : 0;
}
}
