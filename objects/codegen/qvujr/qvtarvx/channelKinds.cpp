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
    tDefaultRange factors = kAnyNumber; // attribute 6168
};

constexpr tDefaultRange kDecades = kOneOf<1.0, 100.0, 10000.0>;
constexpr tChoice kMeasurements{&kInputUsages, kVoltage,
                                kOneOf<kCurrent, 10278, 10300, 10311, 10301, 10302, 10303, kVoltage, 10323>};
constexpr tChoice kMultimeter{&kMultimeterUsages, kVoltage,
                              kOneOf<kCurrent, 10351, 10278, 10301, 10302, 10303, kVoltage, 10350>};
constexpr tChoice kCalibration{&kCalibrationInputUsages, kVoltage, kOneOf<kVoltage, 10311>};
constexpr tChoice kCurrentOnly{&kCurrentInputUsages, kCurrent, kOneOf<kCurrent>};
constexpr tChoice kScope{&kScopeUsages, kVoltage, kOneOf<kVoltage>};
constexpr tChoice kProbe{&kProbeUsages, kVoltage, kOneOf<kVoltage>, kDecades};

constexpr tChoice kAnyInput{&kAllConfigurations, 10106, kOneOf<10106, 10083, 10078>};
constexpr tChoice kSingleEnded{&kSingleEndedConfigurations, 10083, kOneOf<10083, 10078>};
constexpr tChoice kDifferentialInput{&kDifferentialOnly, 10106, kOneOf<10106>};
constexpr tChoice kReferencedInput{&kReferencedOnly, 10083, kOneOf<10083>};

struct tSensor {
    const char16_t* className; // of the attribute ranges that come with the sensor
    tDefaultRange onlyClassName;
    i32 coldJunction; // attribute 6385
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
        {1685, usages.value, usages.allowed},
        {4247, configurations.value, configurations.allowed},
        {6385, sensor.coldJunction, sensor.onlyColdJunction},
        {6436, sensor.className, sensor.onlyClassName},
        {100, kCouplingDC, couplings == kDirect ? kOneOf<kCouplingDC> : kOneOf<kCouplingAC, kCouplingDC>},
        {7506, 11456, kOneOf<11456>},
        {6432, u"", kOnlyText<u"">},
        {6168, 1.0, usages.factors},
    };
    applyDefaults(rows, 0, to, status);
}
}
