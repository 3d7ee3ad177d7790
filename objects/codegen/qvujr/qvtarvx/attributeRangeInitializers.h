// Sets of defaults that the framework and the channels of accessories create by class name, for the kinds of
// channels and sensors that come with an accessory.
#pragma once

#include "includes/qvtolgen/implementation.h"
#include "platform/qvbevfp/attributeEnums.h"

#include <bit>

namespace nQVUJX100 {
namespace nAttributeRanges {
using namespace nQVBEVA100;

// Rows for one channel of an accessory, each an attribute, its default and the range allowed for
// it. The channel, source and capability accept nothing but their default. The sensor row looks at
// the first character of its literal: a null character there leaves the attribute open to
// anything, any other limits it to that class name. Each distinct list of arguments makes an array
// of its own.
template <tLiteral channel, i32 coldJunction, tLiteral sensorClass, i32 capability>
inline constexpr tDefaultRow kChannel[] = {
    {kColdJunctionChannel, kLiteral<channel>, kOnlyText<channel>},
    {kColdJunctionSource, coldJunction, kOneOf<coldJunction>},
    {kColdJunctionSensor, kLiteral<sensorClass>, *kLiteral<sensorClass> ? kOnlyText<sensorClass> : kAnything},
    {kColdJunctionCapability, capability, kOneOf<capability>},
};
// Only the channel name varies here; source 10442 and capability 11458 are fixed. As a reference
// to kChannel it makes no second array, so the sets that ask for u"ai0" share the same rows.
template <tLiteral channel> inline constexpr auto& kInputChannel = kChannel<channel, 10442, u"", 11458>;

// Both arguments serve as default and as sole permitted value: <100.0, 0.0> pins 6383 to 100.0 and
// 6384 to 0.0. The minimum and maximum merely start at 0.0 and 100.0 and may be set to any number.
template <double first, double second> inline constexpr tDefaultRow kTemperatureSensor[] = {
    {6383, first, kOneOf<first>},
    {6384, second, kOneOf<second>},
    {kMinimum, 0.0, kAnyNumber},
    {kMaximum, 100.0, kAnyNumber},
};

// Coefficients of the thermistors' Steinhart-Hart equation.
inline constexpr double kA = 0.0012873851, kB = 0.00023575235, kC = 9.497806e-08;

// The coefficients accept only their own values. With resistance in ohms and temperature in
// kelvins, they give 1/T = 0.003354 at 5000 ohms, so T is about 298.15 K, or 25 degrees Celsius.
// Attribute 4193 can be changed from 4870.0, but its lower end of 1e-7 keeps out zero and negative
// values.
inline constexpr tDefaultRow kThermistor5V[] = {
    {kThermistorA, kA, kOneOf<kA>},
    {kThermistorB, kB, kOneOf<kB>},
    {kThermistorC, kC, kOneOf<kC>},
    {4193, 4870.0, kWithin<1e-7, kInfinity>},
    {kExcitationQuantity, kVoltage, kOneOf<kVoltage>},
    {kExcitationSource, kExternal, kOneOf<kExternal>},
    {kExcitationValue, 5.0, kOneOf<5.0>},
    {kMinimum, 0.0, kAnyNumber},
    {kMaximum, 100.0, kAnyNumber},
};
// The only range that has more than its two ends: a whole number in the low half of the third word.
inline constexpr tContinuousRangeFlyweight<double> kOnlyC{kC, kC, std::bit_cast<double>(u64{14})};

// Differs from the 5 V set in more than the voltage: 4193 is pinned to 10000.0, and there are
// further rows for the resistance configuration, the actual excitation value and 10675. A and B
// use ranges whose two ends are equal, which still leave one value. C needs the address of kOnlyC
// because of its third word. There bit_cast stores the integer 14 as raw bits; a plain 14.0 would
// be 0x402C000000000000, with a low half of 0.
inline constexpr tDefaultRow kThermistor2500mV[] = {
    {kThermistorA, kA, kWithin<kA, kA>},
    {kThermistorB, kB, kWithin<kB, kB>},
    {kThermistorC, kC, &kOnlyC},
    {4193, 10000.0, kOneOf<10000.0>},
    {kExcitationQuantity, kVoltage, kOneOf<kVoltage>},
    {kResistanceConfiguration, 3, kOneOf<3>},
    {kExcitationSource, kExternal, kOneOf<kExternal>},
    {kExcitationValue, 2.5, kOneOf<2.5>},
    {kActualExcitationValue, 2.5, kOneOf<2.5>},
    {kMinimum, 0.0, kAnyNumber},
    {kMaximum, 100.0, kAnyNumber},
    {10675, 1.0, kOneOf<1.0>},
};
// The value of 6131 starts at 50.0 and is free, while 6130 can only be kInternal.
inline constexpr tDefaultRow kCurrentSensor[] = {
    {6131, 50.0, kAnyNumber},
    {6130, kInternal, kOneOf<kInternal>},
};

// Ties a class name to its rows. The span does not own them, so they must have static storage, as
// the inline constexpr arrays above do.
struct tSet {
    const char* className;
    std::span<const tDefaultRow> rows;
};
// The position in this table is the template argument of tAttributeRangeInitializer, so inserting
// or moving an entry changes which set a given number means: 0 is tTRM_03CJCChanARI and 13 is
// tTRM_03CJCSensorARI. The sensor classes named in the cold-junction channel rows are entries here
// themselves, so a renamed sensor class has to change in both places.
inline constexpr tSet kSets[] = {
    {"nQVUJX100::tTRM_03CJCChanARI", kChannel<u"", 10445, u"nQVUJX100::tTRM_03CJCSensorARI", 11456>},
    {"nQVUJX100::tTRM_03AIChanARI", kInputChannel<u"ai0">},
    {"nQVUJX100::tTRM_01CJCChanARI", kChannel<u"", 10445, u"nQVUJX100::tTRM_01CJCSensorARI", 11456>},
    {"nQVUJX100::tTRM_01AIChanARI", kInputChannel<u"ai0">},
    {"nQVUJX100::tTRM_04CJCChanARI", kChannel<u"", 10444, u"nQVUJX100::tTRM_04CJCSensorARI", 11456>},
    {"nQVUJX100::tTRM_04AIChanARI", kInputChannel<u"ai7">},
    {"nQVUJX100::tTRM_05CJCChanARI", kChannel<u"", 10445, u"nQVUJX100::tTRM_05CJCSensorARI", 11456>},
    {"nQVUJX100::tTRM_05AIChanARI", kInputChannel<u"ai0">},
    {"nQVUJX100::tTRM_08AutoZeroChanARI", kChannel<u"", 10442, u"", 11456>},
    {"nQVUJX100::tTRM_08CJCChanARI", kChannel<u"", 10444, u"nQVUJX100::tTRM_08CJCSensorARI", 11456>},
    {"nQVUJX100::tTRM_08AIChanCJC0ARI", kInputChannel<u"_cjtemp0">},
    {"nQVUJX100::tTRM_08AIChanCJC1ARI", kInputChannel<u"_cjtemp1">},
    {"nQVUJX100::tTRM_08AIChanCJC2ARI", kInputChannel<u"_cjtemp2">},

    {"nQVUJX100::tTRM_03CJCSensorARI", kTemperatureSensor<100.0, 0.0>},
    {"nQVUJX100::tTRM_01CJCSensorARI", kTemperatureSensor<100.0, 0.0>},
    {"nQVUJX100::tTRM_05CJCSensorARI", kTemperatureSensor<100.0, 0.0>},
    {"nQVUJX100::tTRM_04CJCSensorARI", kThermistor5V},
    {"nQVUJX100::tTRM_08CJCSensorARI", kThermistor2500mV},
    {"nQVUJX100::nCurrentSensor::tSensorChannelARI", kCurrentSensor},
    {"nQVUJX100::nICTempSensor::tSensorChannelARI", kTemperatureSensor<-100.0, -50.0>},
};
}

// One class for each set.
template <std::size_t set> class tAttributeRangeInitializer : public nQVJUV200::iAttributeRangeInitializer {
public:
    QV_OBJECT(tAttributeRangeInitializer, nQVJUV200::iAttributeRangeInitializer)
    void initialize(iAttributeProvider* provider, tStatus2& status) override
    {
        // The set is picked at compile time, so the instances differ only in their rows; number 1,
        // for example, applies those of kInputChannel<u"ai0">. Provider and status are passed on
        // without a check here.
        applyDefaults(nAttributeRanges::kSets[set].rows, 0, provider, status);
    }
};
}
