#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"

#include "includes/qvhavr/tErrorSource.h"
#include "objects/codegen/qvujr/qvtarvx/boardDefaults.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"objects/codegen/qvujr/qvtarvx/initializerFor"};

// The line is for models without the subsystem.
struct tBoardDefaults {
    tDefaultSet set;
    u32 tBoardProfile::*subsystem;
    u32 line;

    void apply(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status) const
    {
        if (status.code < 0) return;
        const auto profiles = getBoardProfiles();
        const auto profile = std::ranges::find(profiles, board->productID, &tBoardProfile::productID);
        if (profile == profiles.end()) return kSource.report(status, -223747, 977);
        if ((*profile).*subsystem == kAbsent) return kSource.report(status, -223747, line);
        const u32 classes = profile->getClasses();
        applyDefaults(getDefaultRows(set, classes), classes, to, status);
    }
};
constexpr auto kInput = &tBoardProfile::input, kOutput = &tBoardProfile::output,
               kLines = &tBoardProfile::digitalLines;
}

void applyAIDeviceDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status)
{
    tBoardDefaults{kAIDeviceSet, kInput, 1042}.apply(board, to, status);
}
void applyAITimingDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status)
{
    tBoardDefaults{kAITimingSet, kInput, 1076}.apply(board, to, status);
}
void applyAIChannelDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status)
{
    tBoardDefaults{kAIChannelSet, kInput, 1008}.apply(board, to, status);
}
void applyAODeviceDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status)
{
    tBoardDefaults{kAODeviceSet, kOutput, 1157}.apply(board, to, status);
}
void applyAOTimingDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status)
{
    tBoardDefaults{kAOTimingSet, kOutput, 1191}.apply(board, to, status);
}
void applyAOChannelDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status)
{
    tBoardDefaults{kAOChannelSet, kOutput, 1123}.apply(board, to, status);
}
void applyCDIODeviceDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status)
{
    tBoardDefaults{kCDIODeviceSet, kLines, 1387}.apply(board, to, status);
}
void applyCDIOTimingDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status)
{
    tBoardDefaults{kCDIOTimingSet, kLines, 1421}.apply(board, to, status);
}
void applyCDIOChannelDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status)
{
    tBoardDefaults{kCDIOChannelSet, kLines, 1353}.apply(board, to, status);
}

// --------------------------------------------------------------------------------------- frequency output

void applyFREQOUTChannelDefaults(const char16_t* terminal, iAttributeProvider* to, tStatus2& status)
{
    using namespace nQVBEVA100;
    const tDefaultRow rows[] = {
        {kChannelType, kFrequencyOutputChannel, kOneOf<kFrequencyOutputChannel>},
        {6438, u""},
        {kCOUsageType, 10119, kOneOf<10119>},
        {kFrequencyTerminal, terminal},
        {kIdleLevel, kLow, kOneOf<kLow>},
        {kFrequencyUnits, 10373, kOneOf<10373>},
        {kFrequency, 1e7, kWithin<0.0, 1e7>},
        {kDutyCycle, 0.5, kOneOf<0.5>},
        {665, 0.0, kOneOf<0.0>},
    };
    applyDefaults(rows, 0, to, status);
}

void applyFREQOUTTimingDefaultsShort(iAttributeProvider* to, tStatus2& status)
{
    using namespace nQVBEVA100;
    constexpr tDefaultRow kRows[] = {
        {kSampleTimingType, kFrequencyOutput, kOneOf<kFrequencyOutput>},
        {kAcquisitionType, kContinuous, kOneOf<kContinuous>},
        {kSamplesPerChannel, u64{1000}},
    };
    applyDefaults(kRows, 0, to, status);
}

void applyFREQOUTTimingDefaults(iAttributeProvider* to, tStatus2& status)
{
    using namespace nQVBEVA100;
    constexpr tDefaultRow kReferenceClock[] = {
        {kReferenceClockExport, kListOfEmptyText},
        {kReferenceClockRate, 1e7, kOneOf<1e7, 2e7>},
        {kReferenceClockSource, u"None"},
    };
    applyFREQOUTTimingDefaultsShort(to, status);
    applyDefaults(kReferenceClock, 0, to, status);
}
}
