/*
 * Searches the capability tables of the analog inputs and translates between the framework's
 * values and small table indexes or codes. The searches walk constant lists and hand out pointers
 * into them, so nothing here owns or copies an entry. The translations use the position in a
 * static array as the index, which ties the order of those arrays to the numbers that callers
 * hold. Most functions do nothing once the status is negative, so calls can be chained and the
 * first error survives.
 */
#include "source/qvtarvrlp/tAIFrontEndCaps.h"

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvbevfp/attributeEnums.h"

constexpr tErrorSource kSource{"source/qvtarvrlp/tAIFrontEndCaps"};

void tAIFrontEndCaps::findRangeCodes(const tScaledRange* range, u16& gain, u16& flag, tStatus2& status) const
{
    if (!range) return kSource.report(status, -223749, 30);
    for (const tRangeCode& entry : intervals->codes) {
        // Ranges are compared by unit and scaled value, not by address, so an equal range from
        // another table matches too. Without a match, gain and flag keep what the caller put
        // there.
        if (!tScaledValue::rangeEquals(*entry.range, *range, status.code)) continue;
        gain = entry.gain;
        flag = entry.flag;
        return;
    }
    kSource.report(status, -50150, 51);
}

const tAIChannelCaps* tTerminalCaps::findInAnyList(std::u16string_view name, i32& status) const
{
    // The order of the lists matters: a name that occurs in two of them resolves to the earlier
    // one. A miss leaves the status alone.
    for (const auto& channels : {aiChannels, internalChannels, specialChannels})
        if (const tAIChannelCaps* channel = findChannelByName(channels, name, status)) return channel;
    return nullptr;
}

const tConnectorPin* findConnectorPin(std::span<const tConnectorPin> pins, u32 input)
{
    // The binary search needs pins in ascending order of input. It stops at the first entry that
    // is not smaller, so looking for 2 among 1 and 3 lands on 3; the comparison below rejects
    // that.
    const auto found = std::ranges::lower_bound(pins, input, {}, &tConnectorPin::input);
    return found != pins.end() && found->input == input ? &*found : nullptr;
}

// -------------------------------------------------------------------------------------- ADC timing modes

// The first mode that nothing comes before, of those that fit.
template <class Fits, class Before> static const tADCTimingMode*
findBest(std::span<const tADCTimingMode> modes, i32& status, Fits fits, Before before)
{
    if (status < 0) return nullptr;
    const tADCTimingMode* best = nullptr;
    // A later mode replaces the best one only when it strictly comes before it, so the earlier of
    // two equal modes stays.
    for (const tADCTimingMode& mode : modes)
        if (fits(mode) && (!best || before(mode, *best))) best = &mode;
    if (!best) status = -223749;
    return best;
}

const tADCTimingMode* tAIConverterCaps::findADCTimingModeByCode(u32 code, i32& status) const
{
    // No mode comes before another here, so the first one with the code is kept.
    return findBest(
        timingModes, status, [=](const auto& mode) { return mode.code == code; },
        [](const auto&, const auto&) { return false; });
}

// Among the modes that need no more than the given ticks, takes the one with the most. With modes
// of 10, 50 and 200 ticks and a limit of 100, 50 replaces 10 and 200 does not fit.
const tADCTimingMode* tAIConverterCaps::findSlowestADCTimingModeWithin(u32 ticks, i32& status) const
{
    return findBest(
        timingModes, status, [=](const auto& mode) { return mode.ticks <= ticks; },
        [](const auto& a, const auto& b) { return a.ticks > b.ticks; });
}

const tADCTimingMode* tAIConverterCaps::findFastestADCTimingMode(i32& status) const
{
    return findBest(
        timingModes, status, [](const auto&) { return true; },
        [](const auto& a, const auto& b) { return a.ticks < b.ticks; });
}

// ---------------------------------------------------------------------------------------- framework values

constexpr i32 kUnknownValue = -223744;

// The position is the index that both translations below use, so reordering the entries changes
// the meaning of stored indexes.
static constexpr i32 kTerminalConfigurations[] = {nQVBEVA100::kDifferentialPair,
                                                  nQVBEVA100::kPseudoDifferentialPair,
                                                  nQVBEVA100::kReferenced, nQVBEVA100::kNonReferenced};
static constexpr i32 kADCTimingModes[] = {14713, 14714, 14712, 10195}; // codes 1 to 4
static constexpr i32 kBridgeConfigurations[] = {10182, 10187, 10270, 10228};

// One usage type is a pair, and its place in the table below is its index. The numbers in the
// table's margin give the index at which each group starts, so a new pair inside a group shifts
// all later ones.
struct tUsageType {
    i32 channelType, measurement;
};
// clang-format off
static constexpr tUsageType kUsageTypes[] = {
    {10100, 10134}, {10100, 10351}, {10100, 10278}, {10100, 10300}, {10100, 10311}, {10100, 10301}, // 0: analog input
    {10100, 10302}, {10100, 10303}, {10100, 10322}, {10100, 10350}, {10100, 10323}, {10100, 10354},
    {10100, 10356}, {10100, 14835}, {10100, 15899}, {10100, 15895}, {10100, 15902}, {10100, 15905},
    {10100, 15908}, {10100, 15966},
    {10102, 10134}, {10102, 10322}, {10102, 14750},                                                 // 20: analog output
    {10131, 10125}, {10131, 10179}, {10131, 10256}, {10131, 10359}, {10131, 10289}, {10131, 10267}, // 23: counter input
    {10131, 15864}, {10131, 15865}, {10131, 15866}, {10131, 10360}, {10131, 10361},
    {10132, 10062}, {10132, 10063}, {10132, 10064}, {10132, 10119}, {10132, 10268}, {10132, 10269}, // 34: counter output
    {10151, 10420},                                                                                 // 40: digital input
    {10153, 10421},                                                                                 // 41: digital output
};
// clang-format on
struct tUsagePrefix {
    // Added to the measurement, the prefix makes one number that still tells the channel types
    // apart.
    i32 channelType, prefix;
};
static constexpr tUsagePrefix kUsagePrefixes[] = {{10100, 1000000000}, {10102, 1100000000},
                                                  {10131, 1400000000}, {10132, 1500000000},
                                                  {10151, 1200000000}, {10153, 1300000000}};

static i32 valueAt(std::span<const i32> values, u32 index, i32& status)
{
    if (status < 0) return 0;
    if (index < values.size()) return values[index];
    status = kUnknownValue;
    return 0;
}

// The position of a value; the length of the list when it is not there.
static u32 positionOf(std::span<const i32> values, i32 value)
{
    return static_cast<u32>(std::ranges::find(values, value) - values.begin());
}

i32 terminalConfigurationFromIndex(u32 index, i32& status)
{
    return valueAt(kTerminalConfigurations, index, status);
}

u32 findTerminalConfigurationIndex(i32 value, i32& status)
{
    if (status < 0) return kAnyTerminalConfiguration;
    const u32 index = positionOf(kTerminalConfigurations, value);
    if (index < std::size(kTerminalConfigurations)) return index;
    status = kUnknownValue;
    return kAnyTerminalConfiguration;
}

i32 usageTypeFromIndex(u32 index, i32& status)
{
    if (status < 0) return 0;
    if (index >= std::size(kUsageTypes)) {
        status = kUnknownValue;
        return 0;
    }
    // The prefix search is dereferenced without a test, so each channel type in the usage table
    // must have a prefix entry. Index 40 holds 10151 and 10420, which gives 1200000000 + 10420 =
    // 1200010420.
    const tUsageType& type = kUsageTypes[index];
    return std::ranges::find(kUsagePrefixes, type.channelType, &tUsagePrefix::channelType)->prefix +
           type.measurement;
}

// Both parts must match, because a measurement can occur under several channel types: 10322 is
// index 8 with 10100 but index 21 with 10102. The combined number from usageTypeFromIndex is not
// accepted here.
u32 findUsageTypeIndex(i32 channelType, i32 measurement, i32& status)
{
    if (status < 0) return kAnyUsageType;
    for (u32 index = 0; index < std::size(kUsageTypes); ++index)
        if (kUsageTypes[index].channelType == channelType && kUsageTypes[index].measurement == measurement)
            return index;
    status = kUnknownValue;
    return kAnyUsageType;
}

u32 adcTimingModeToCode(i32 mode, i32& status)
{
    if (status < 0) return 0;
    const u32 index = positionOf(kADCTimingModes, mode);
    if (index < std::size(kADCTimingModes)) return index + 1;
    status = kUnknownValue;
    return 0;
}

i32 codeToADCTimingMode(u32 code, i32& status)
{
    // Codes start at 1. Code 0 wraps to the largest u32, which lies beyond the list, and so ends
    // as an unknown value like any code above 4.
    return valueAt(kADCTimingModes, code - 1, status);
}

u32 getBridgeConfigurationIndexOf(i32 configuration, const i32& status)
{
    // The status is read-only here, so an unknown configuration and an earlier error both show
    // only as the length of the list.
    return status < 0 ? std::size(kBridgeConfigurations) : positionOf(kBridgeConfigurations, configuration);
}
