// What an analog-input channel offers depends on its kind, which shows in its capability record. The code
// lists there are compared by address: channels of one kind share them.
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvtolgen/implementation.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvrlp/channelLists.h"

namespace nQVUJX100 {
namespace {
using namespace nQVBEVA100;

constexpr tErrorSource kSource{"objects/codegen/qvujr/qvtarvx/initializerFor"};

// A code list of the record, and what it means for the user.
struct tChoice {
    const tCodeList* codes;
    i32 value;
    tDefaultRange allowed;
    tDefaultRange factors = kAnyNumber; // of a probe
};

constexpr tDefaultRange kDecades = kOneOf<1.0, 100.0, 10000.0>;
constexpr tChoice kMeasurements{
    &kInputUsages, kVoltage,
    kOneOf<kCurrent, kResistance, 10300, 10311, kResistanceThermometer, 10302, 10303, kVoltage, 10323>};
constexpr tChoice kMultimeter{
    &kMultimeterUsages, kVoltage,
    kOneOf<kCurrent, 10351, kResistance, kResistanceThermometer, 10302, 10303, kVoltage, 10350>};
constexpr tChoice kCalibration{&kCalibrationInputUsages, kVoltage, kOneOf<kVoltage, 10311>};
constexpr tChoice kCurrentOnly{&kCurrentInputUsages, kCurrent, kOneOf<kCurrent>};
constexpr tChoice kScope{&kScopeUsages, kVoltage, kOneOf<kVoltage>};
constexpr tChoice kProbe{&kProbeUsages, kVoltage, kOneOf<kVoltage>, kDecades};

constexpr tChoice kAnyInput{&kAllConfigurations, kDifferentialPair,
                            kOneOf<kDifferentialPair, kReferenced, kNonReferenced>};
constexpr tChoice kSingleEnded{&kSingleEndedConfigurations, kReferenced, kOneOf<kReferenced, kNonReferenced>};
constexpr tChoice kDifferentialInput{&kDifferentialOnly, kDifferentialPair, kOneOf<kDifferentialPair>};
constexpr tChoice kReferencedInput{&kReferencedOnly, kReferenced, kOneOf<kReferenced>};

struct tSensor {
    const char16_t* className; // of the attribute ranges that come with the sensor
    tDefaultRange onlyClassName;
    i32 coldJunction; // its source
    tDefaultRange onlyColdJunction;
    u32 input; // word of the record's name pair
};
template <tLiteral className, i32 coldJunction, u32 input> constexpr tSensor kSensor{
    kLiteral<className>, kOnlyText<className>, coldJunction, kOneOf<coldJunction>, input};

constexpr tSensor kNoSensor = kSensor<u"", 10442, 0>;
constexpr tSensor kCurrentSensor = kSensor<u"nQVUJX100::nCurrentSensor::tSensorChannelARI", 10442, 0>;
constexpr tSensor kTemperatureSensor = kSensor<u"nQVUJX100::nICTempSensor::tSensorChannelARI", 10445, 3>;

constexpr u32 kDirect = 1, kDirectOrAlternating = 3; // couplings

struct tAIChannelKind {
    const tChoice& configurations;
    const tChoice& usages;
    u32 couplings;
    const tSensor& sensor = kNoSensor;

    bool matches(const tAIChannelCaps& channel) const
    {
        const tChannelNamePair input = channel.namePair ? *channel.namePair : tChannelNamePair{0, u""};
        return channel.terminalConfigurations == configurations.codes && channel.usageTypes == usages.codes &&
               channel.couplings == couplings && input.word == sensor.input && input.text.empty() &&
               std::ranges::equal(std::string_view(channel.accessoryClass),
                                  std::u16string_view(sensor.className));
    }
};
constexpr tAIChannelKind kKinds[] = {
    {kDifferentialInput, kMeasurements, kDirectOrAlternating},
    {kDifferentialInput, kCurrentOnly, kDirect, kCurrentSensor},
    {kDifferentialInput, kCalibration, kDirect},
    {kDifferentialInput, kMultimeter, kDirectOrAlternating},
    {kSingleEnded, kMeasurements, kDirect},
    {kSingleEnded, kCalibration, kDirect},
    {kAnyInput, kMeasurements, kDirect},
    {kAnyInput, kCalibration, kDirect},
    {kAnyInput, kProbe, kDirect},
    {kReferencedInput, kCalibration, kDirect, kTemperatureSensor},
    {kReferencedInput, kCalibration, kDirect},
    {kReferencedInput, kScope, kDirectOrAlternating},
    {kReferencedInput, kProbe, kDirect},
};
}

void applyAIChannelKindDefaults(const tAIChannelCaps* channel, iAttributeProvider* to, tStatus2& status)
{
    if (status.code < 0) return;
    const auto* const kind =
        std::ranges::find_if(kKinds, [&](const auto& kind) { return kind.matches(*channel); });
    if (kind == std::end(kKinds)) return kSource.report(status, -223747, 1559);

    const auto& [configurations, usages, couplings, sensor] = *kind;
    const tDefaultRow rows[] = {
        {kAIUsageType, usages.value, usages.allowed},
        {kAITerminalConfiguration, configurations.value, configurations.allowed},
        {kColdJunctionSource, sensor.coldJunction, sensor.onlyColdJunction},
        {kColdJunctionSensor, sensor.className, sensor.onlyClassName},
        {kAICoupling, kCouplingDC,
         couplings == kDirect ? kOneOf<kCouplingDC> : kOneOf<kCouplingAC, kCouplingDC>},
        {kColdJunctionCapability, 11456, kOneOf<11456>},
        {kColdJunctionChannel, u"", kOnlyText<u"">},
        {kProbeFactor, 1.0, usages.factors},
    };
    applyDefaults(rows, 0, to, status);
}
}
