// From levels in the units of the trigger's source to codes of the threshold converter, and back to the
// levels that the codes stand for.
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/toInteger.h"
#include "includes/qvhavr/tolerance.h"
#include "platform/qvbevfp/iChannelTaskFacade.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/tAnalogTriggerSubExpert.h"
#include "source/qvtarvx/tChannelExpert.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using nQVBEVA100::kAboveLevel, nQVBEVA100::kBelowLevel, nQVBEVA100::kInsideWindow, nQVBEVA100::kOutsideWindow;

namespace {
// The same source name as in the other half of the class, so errors from both halves appear under
// one name.
constexpr tErrorSource kSource{"source/qvtarvx/tAnalogTriggerSubExpert"};
constexpr double kVoltsTolerance = 1e-6;

// Allows a little slack at both ends, so that a limit which went through a scaler and came back
// with a rounding error is still accepted.
bool isInside(double volts, const tOptionalRange& range, tStatus2& status)
{
    return approxGreaterOrEqual(volts, kVoltsTolerance, range.getMinimum(status)) &&
           approxLessOrEqual(volts, kVoltsTolerance, range.getMaximum(status));
}
}

// The converter reaches one code less than the full range.
tOptionalRange tAnalogTriggerSubExpert::getRepresentableRange(const tTriggerSourceChannel& channel,
                                                              tStatus2& status) const
{
    // With codes from 0 to 4096 over -10 V to 10 V, the last code is 4095 and stands for about
    // 9.9951 V. A level of 10 V is therefore out of range, although the input itself reaches it.
    const double first = codeRange.getMinimum(status), last = codeRange.getMaximum(status) - 1.0;
    return {mapValueBetweenRanges(first, codeRange, channel.inputRange, status),
            mapValueBetweenRanges(last, codeRange, channel.inputRange, status)};
}

tOptionalRange tAnalogTriggerSubExpert::getLevelRange(const tTriggerSourceChannel& channel,
                                                      tStatus2& status) const
{
    // Without usesSourceRange, codes are spread evenly around 0 V. An input of 0 V to 5 V is then
    // coded over -5 V to 5 V, and with 12 bits 2.5 V becomes 3072 instead of 2048.
    if (caps->usesSourceRange) return channel.inputRange;
    const double maximum = channel.inputRange.getMaximum(status);
    return {-maximum, maximum};
}

// Codes have 16 bits, and a sign where they begin below 0; larger converters take 32 bits with a sign.
i32 tAnalogTriggerSubExpert::roundToCode(double value) const
{
    const double rounded = std::round(value);
    if (caps->resolutionBits > 16) return saturated<i32>(rounded);
    tStatus2 scratch;
    // Values past the ends of the type stay at its ends instead of wrapping: 70000 becomes 65535
    // unsigned or 32767 signed.
    return codeRange.getMinimum(scratch) < 0 ? saturated<i16>(rounded) : saturated<u16>(rounded);
}

auto tAnalogTriggerSubExpert::codeOf(double volts, const tOptionalRange& range,
                                     const tTriggerSourceChannel& channel, tStatus2& status) const -> tCode
{
    tCode result;
    // An answer of 1 means that the strategy has filled in volts and code itself; the linear
    // mapping below is then skipped, and so is the rounding.
    if (settings.convertLevel(channel, volts, result.volts, result.code, status) == 1) return result;
    result.code = roundToCode(mapValueBetweenRanges(volts, range, codeRange, status));
    // The volts are computed back from the rounded code, so they are what the converter really
    // delivers. Over -10 V to 10 V with 12 bits, 1 V maps to 2252.8, becomes code 2253 and comes
    // back as about 1.00098 V.
    result.volts = mapValueBetweenRanges(result.code, codeRange, range, status);
    return result;
}

auto tAnalogTriggerSubExpert::toVolts(double value, const tTriggerSourceChannel& channel,
                                      tStatus2& status) const -> tVolts
{
    // Without a scaler the value is in volts already and cannot be inverted.
    if (!channel.scaler) return {value};
    u32 indicator = 0;
    const double volts =
        channel.scaler->scale(value, 1, tChannelExpertScaler::kFromUser, 0, &indicator, status);
    return {volts, indicator != 0};
}

double tAnalogTriggerSubExpert::fromVolts(double volts, const tTriggerSourceChannel& channel,
                                          tStatus2& status) const
{
    if (!channel.scaler) return volts;
    return channel.scaler->scale(volts, 1, tChannelExpertScaler::kToUser, 0, nullptr, status);
}

// Serves error reports only, so errors of the scaling itself are dropped with the scratch status.
auto tAnalogTriggerSubExpert::getLimits(const tOptionalRange& range,
                                        const tTriggerSourceChannel& channel) const -> tLimits
{
    tStatus2 scratch;
    const double minimum = range.getMinimum(scratch), maximum = range.getMaximum(scratch);
    tLimits limits{minimum, maximum, minimum, maximum, 0};
    if (!channel.scaler) return limits;
    limits.low =
        channel.scaler->scale(minimum, 0, tChannelExpertScaler::kToUser, 1, &limits.indicator, scratch);
    limits.high = channel.scaler->scale(maximum, 2, tChannelExpertScaler::kToUser, 1, nullptr, scratch);
    // A falling scale delivers the limits in reverse. At -2 units per volt, -10 V and 10 V give 20
    // and -20, which are swapped; minimum and maximum stay in volts and keep their order.
    if (limits.low > limits.high) std::swap(limits.low, limits.high);
    return limits;
}

void tAnalogTriggerSubExpert::reportOutside(tAttribute<double>& attribute, const tLimits& limits,
                                            const tTriggerSourceChannel& channel, u32 line,
                                            tStatus2& status) const
{
    const double value = attribute.getUserDesiredValue();
    // A channel of the task is also reported against its scale, with the limits in both units.
    // Errors of the channel lookup stay in scratch, so they do not hide the value out of range;
    // the expert is null if the task offers no channels. The -200077 below follows for channels
    // and terminals alike.
    if (channel.channelName) {
        tStatus2 scratch;
        auto* const channels = nQVBRQ100::strictCast<nQVJUV200::iChannelTaskFacade>(task, scratch.code);
        iChannelExpert* const expert =
            channels ? channels->getChannel(*channel.channelName, scratch) : nullptr;
        const tScaledLimits scaled{limits.low, limits.high, limits.minimum, limits.maximum, limits.indicator};
        reportLimitAgainstScale(attribute, value, scaled, expert, true, status);
    }
    kSource.report(
        status, -200077, line,
        tReport().outside(attribute.id, value, limits.low, limits.high).item(kChannelItem, source.get()));
}

void tAnalogTriggerSubExpert::convertLevel(tConverted& result, tAttribute<double>& level,
                                           tAttribute<double>& hysteresis,
                                           const tTriggerSourceChannel& channel, tStatus2& status)
{
    // Two ranges are at work: this one decides which volts are allowed, codingRange how they are
    // turned into codes.
    const tOptionalRange range = getRepresentableRange(channel, status);
    const tOptionalRange codingRange = getLevelRange(channel, status);
    if (status.code < 0) return;

    // Taken before an inverted scale changes result.condition. The hysteresis is counted in the
    // user's units, where the user's own direction still holds.
    const bool triggersAbove = result.condition == kAboveLevel;
    tStatus2 scratch; // what goes wrong from here is reported as a value out of range
    const tVolts levelVolts = toVolts(level.getUserDesiredValue(), channel, scratch);
    // Where the scale falls, rising units are falling volts, and the comparator sees volts.
    if (levelVolts.isInverted) result.condition = triggersAbove ? kBelowLevel : kAboveLevel;
    if (scratch.code < 0 || !isInside(levelVolts.value, range, scratch))
        return reportOutside(level, getLimits(range, channel), channel, 353, status);
    result.first = codeOf(levelVolts.value, codingRange, channel, status);
    level.setCoercedValue(fromVolts(result.first.volts, channel, status), status);
    if (status.code < 0) return;

    // The threshold lies on the side the signal has to return to: level 2 with hysteresis 0.5
    // gives 1.5 when triggering above and 2.5 when triggering below.
    const double distance =
        triggersAbove ? -hysteresis.getUserDesiredValue() : hysteresis.getUserDesiredValue();
    const double threshold = toVolts(level.getUserDesiredValue() + distance, channel, scratch).value;
    // The level has passed its own check, so a threshold outside is blamed on the hysteresis. The
    // limits become 0 and the distance from the level to the end of the scale: with a lower end of
    // -10, a level of 2 that triggers above allows up to 12.
    if (scratch.code < 0 || !isInside(threshold, range, scratch)) {
        tLimits limits = getLimits(range, channel);
        const double largest = triggersAbove ? level.getUserDesiredValue() - limits.low
                                             : limits.high - level.getUserDesiredValue();
        limits.low = 0.0;
        limits.high = largest;
        return reportOutside(hysteresis, limits, channel, 432, status);
    }
    result.second = codeOf(threshold, codingRange, channel, status);

    // Volts per code: 20 V over 12 bits make about 4.88 mV. `verify` compares the hysteresis with
    // the same step.
    codeStepVolts = std::ldexp(codingRange.span(status), -static_cast<int>(caps->resolutionBits));
    const double volts = result.first.volts - result.second.volts;
    // Positive when the second threshold lies on the proper side of the first. It uses the
    // converted condition because both values are volts.
    hysteresisVolts = result.condition == kAboveLevel ? volts : -volts;
    // The user gets the distance between the two rounded thresholds. Over -10 V to 10 V with 12
    // bits, level 2 and hysteresis 0.5 become codes 2458 and 2355, hence about 0.503. The absolute
    // value covers falling scales.
    double coerced = std::abs(fromVolts(result.first.volts, channel, status) -
                              fromVolts(result.second.volts, channel, status));
    // Less than one code cannot be told from none, so the user and `verify` both see 0.
    if (hysteresisVolts < codeStepVolts) hysteresisVolts = coerced = 0.0;
    hysteresis.setCoercedValue(coerced, status);
}

void tAnalogTriggerSubExpert::convertWindow(tConverted& result, tAttribute<double>& top,
                                            tAttribute<double>& bottom, const tTriggerSourceChannel& channel,
                                            tStatus2& status)
{
    // Compared in the user's units, before a falling scale can reverse the order. Equal levels are
    // refused, too.
    if (top.getUserDesiredValue() <= bottom.getUserDesiredValue())
        return kSource.report(status, -200082, 666,
                              tReport()
                                  .value(top.id, top.getUserDesiredValue())
                                  .value(bottom.id, bottom.getUserDesiredValue()));
    const tOptionalRange range = getRepresentableRange(channel, status);
    if (status.code < 0) return;

    tStatus2 scratch; // what goes wrong from here is reported as a value out of range
    const tVolts topVolts = toVolts(top.getUserDesiredValue(), channel, scratch);
    if (scratch.code < 0 || !isInside(topVolts.value, range, scratch))
        return reportOutside(top, getLimits(range, channel), channel, 353, status);
    const double bottomVolts = toVolts(bottom.getUserDesiredValue(), channel, scratch).value;
    if (scratch.code < 0 || !range.contains(bottomVolts, scratch))
        return reportOutside(bottom, getLimits(range, channel), channel, 353, status);

    const tCode topCode = codeOf(topVolts.value, channel.inputRange, channel, status);
    const tCode bottomCode = codeOf(bottomVolts, channel.inputRange, channel, status);
    // Both attributes are coerced before the codes may be swapped, so each gets back its own
    // level.
    top.setCoercedValue(fromVolts(topCode.volts, channel, status), status);
    bottom.setCoercedValue(fromVolts(bottomCode.volts, channel, status), status);
    result.first = topCode;
    result.second = bottomCode;
    if (!topVolts.isInverted) return;
    // Keeps the higher voltage first. At -2 units per volt, top 8 and bottom 4 are -4 V and -2 V,
    // so the bottom's code becomes the upper threshold.
    std::swap(result.first, result.second);
    result.condition = result.condition == kInsideWindow ? kOutsideWindow : kInsideWindow;
}
}
