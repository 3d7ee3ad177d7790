// The defaults of all boards, in the order in which they are applied. The last column says for which boards a
// row is; boardProfiles.cpp says what each model is. Where a default lies outside its range, it is meant so.
#include "objects/codegen/qvujr/qvtarvx/boardDefaults.h"
#include "platform/qvbevfp/attributeEnums.h"

namespace nQVUJX100 {
namespace {
using namespace nQVBEVA100;

// Two bounds that are nearly the same.
constexpr double kSmallestNormal = std::numeric_limits<double>::min();
constexpr double kSmallestRate = 2.22507e-308;

constexpr u32 kInternalReference = k5V | k10V | k20mA;
constexpr u32 kExternalReference = k11V | k11VWithOffset;
constexpr u32 kVoltageOutputs = k5V | k10V | kExternalReference;
constexpr u32 kWithoutOffset = kInternalReference | k11V;

constexpr tDefaultRow kAIDevice[] = {
    {6252, 0},
    {10726, 0},
    {10727, kListOfEmptyText},
    {10902, 0},
    {10903, kListOfEmptyText},
    {10904, 0},
    {10905, kListOfEmptyText},
    {8970, 4095, kWithin<0, 4095>, k16Bits},
    {8970, 2047, kWithin<0, 2047>, k18Bits},
    {8903, 0},
    {4625, kDoNotOverwrite, kOneOf<kOverwrite, kDoNotOverwrite>},
    {8754, kPoll, kOneOf<kWaitForInterrupt, kPoll, kYield, kSleep>},
    {8880, 0.001, kWithin<0.0, 4294967.295>},
    {8985, 0},
};

constexpr tDefaultRow kAITiming[] = {
    // Reference clock and timebase
    {4886, u"None"},
    {4885, 1e7, kOneOf<1e7, 2e7>},
    {8814, kListOfEmptyText},
    {6379, 20000, kWithin<2, 4294967295>},
    {4867, 2e7, kWithin<kSmallestNormal, 2e7>},
    {4872, u"20MHzTimebase"},
    {6380, kRising, kOneOf<kRising, kFalling>},
    {4865, kRising, kOneOf<kRising, kFalling>},
    // Sample clock
    {8941, 100},
    {8942, 0},
    {8943, kWaitForInterrupt, kOneOf<kWaitForInterrupt, kPoll>},
    {4932, 1000.0, kWithin<0.004656612874161595, 6666666.67>, kFirstModel},
    {4932, 1000.0, kWithin<kSmallestNormal, 6666666.67>, kLaterModels},
    {8904, 6666670.0, kWithin<kSmallestNormal, 6666666.67>},
    // Start trigger
    {5011, kNone, kOneOf<kAnalogEdge, kAnalogWindow, kDigitalEdge, kNone>, kAnalogTriggers},
    {5011, kNone, kOneOf<kDigitalEdge, kNone>, kDigitalTriggers},
    {6230, 2.0, kAnyNumber},
    {6344, kWidthInTicks, kOneOf<kWidthInSamplePeriods, kWidthInSeconds, kWidthInTicks>},
    {5127, u"PFI0"},
    {5124, kRising, kOneOf<kRising, kFalling>},
    {1412, kListOfEmptyText},
    {5016, u"APFI0"},
    {5015, kRising, kOneOf<kRising, kFalling>},
    {5014, 0.0, kAnyNumber},
    {5013, 0.0, kAnyNumber},
    {8755, kCouplingDC, kOneOf<kCouplingDC>},
    {5120, u"APFI0"},
    {5121, kEnteringWindow, kOneOf<kEnteringWindow, kLeavingWindow>},
    {5123, 0.0, kAnyNumber},
    {5122, 0.0, kAnyNumber},
    {8756, kCouplingDC, kOneOf<kCouplingDC>},
    // Reference trigger
    {5145, kNone, kOneOf<kAnalogEdge, kAnalogWindow, kDigitalEdge, kNone>, kAnalogTriggers},
    {5145, kNone, kOneOf<kDigitalEdge, kNone>, kDigitalTriggers},
    {5189, 2, kWithin<2, 4294967295>},
    {5172, u"PFI1"},
    {5168, kRising, kOneOf<kRising, kFalling>},
    {1424, kListOfEmptyText},
    {5156, u"APFI0"},
    {5155, kRising, kOneOf<kRising, kFalling>},
    {5154, 0.0, kAnyNumber},
    {5153, 0.0, kAnyNumber},
    {8757, kCouplingDC, kOneOf<kCouplingDC>},
    {5158, u"APFI0"},
    {5159, kEnteringWindow, kOneOf<kEnteringWindow, kLeavingWindow>},
    {5161, 0.0, kAnyNumber},
    {5160, 0.0, kAnyNumber},
    {6231, kCouplingDC, kOneOf<kCouplingDC>},
    // Pause trigger
    {4966, kNone, kOneOf<kAnalogLevel, kAnalogWindow, kDigitalLevel, kNone>, kAnalogTriggers},
    {4966, kNone, kOneOf<kDigitalLevel, kNone>, kDigitalTriggers},
    {4985, u"PFI1"},
    {4992, kHigh, kOneOf<kHigh, kLow>},
    {5653, kListOfEmptyText},
    {4976, u"APFI0"},
    {4977, kAboveLevel, kOneOf<kAboveLevel, kBelowLevel>},
    {4969, 0.0, kAnyNumber},
    {4968, 0.0, kAnyNumber},
    {8758, kCouplingDC, kOneOf<kCouplingDC>},
    {4979, u"APFI0"},
    {4980, kInsideWindow, kOneOf<kInsideWindow, kOutsideWindow>},
    {4982, 0.0, kAnyNumber},
    {4981, 0.0, kAnyNumber},
    {8759, kCouplingDC, kOneOf<kCouplingDC>},
    // Samples and convert clock
    {4864, kContinuous, kOneOf<kFinite, kContinuous, kHardwareTimedSinglePoint>},
    {4880, u64{1000}},
    {4935, kOnDemand, kOneOf<kSampleClock, kOnDemand>},
    {6226, u"ai/SampleClockTimebase"},
    {6251, kExportPulse, kOneOf<kExportPulse, kExportLevel>},
    {5731, kListOfEmptyText},
    {10592, 0},
    {6216, 33333.3, kWithin<kSmallestRate, 1e7>, k600Ticks},
    {6216, 250000.0, kWithin<kSmallestRate, 1e7>, k80Ticks},
    {6216, 500000.0, kWithin<kSmallestRate, 1e7>, k40Ticks},
    {6216, 769231.0, kWithin<kSmallestRate, 1e7>, k26Ticks},
    {6216, 1000000.0, kWithin<kSmallestRate, 1e7>, k20Ticks},
    {8905, 1e7, kWithin<kSmallestRate, 1e7>},
    {5378, u"ai/ConvertClockTimebase"},
    {6227, kRising, kOneOf<kRising, kFalling>},
    {4917, 600, kWithin<2, 4294967295>, k600Ticks},
    {4917, 80, kWithin<2, 4294967295>, k80Ticks},
    {4917, 40, kWithin<2, 4294967295>, k40Ticks},
    {4917, 26, kWithin<2, 4294967295>, k26Ticks},
    {4917, 20, kWithin<2, 4294967295>, k20Ticks},
    {4921, 12537, kOneOf<10284, 12537>},
    {4887, 3.0, kAnyNumber},
    {4868, kWidthInTicks, kOneOf<kWidthInSeconds, kWidthInTicks>},
    {5767, kListOfEmptyText},
    {5768, kActiveLow, kOneOf<kActiveLow>},
    {6381, kListOfEmptyText},
    {6382, kActiveHigh, kOneOf<kActiveHigh, kActiveLow>},
    {8784, 4294967295u},
    {8783, kSampleEnd, kOneOf<kSampleEnd, kSampleStart>},
    {9556, 0.0, kWithin<0.0, 1e6>},
    {8980, 0},
};

constexpr tDefaultRow kAIChannel[] = {
    {6431, u""},
    {5984, tObserved{kNone}, kOneOf<kNone>},
    {6438, u""},
    {6271, kAnalogInputChannel, kOneOf<kAnalogInputChannel>},
    {6110, -5.0, kAnyNumber, kFirstModel},
    {6110, -10.0, kAnyNumber, kLaterModels},
    {6109, 5.0, kAnyNumber, kFirstModel},
    {6109, 10.0, kAnyNumber, kLaterModels},
    {4244, 10348, kOneOf<10348>},
    {6166, -5.0, kDownToOneOf<-5.0, -1.0, -0.2>, k3Limits},
    {6166, -10.0, kDownToOneOf<-10.0, -5.0, -1.0, -0.2>, k4Limits},
    {6166, -10.0, kDownToOneOf<-10.0, -5.0, -2.0, -1.0, -0.5, -0.2, -0.1>, k7Limits},
    {6166, -10.0, kAnyNumber, kOpenLimits},
    {6165, 5.0, kUpToOneOf<0.2, 1.0, 5.0>, k3Limits},
    {6165, 10.0, kUpToOneOf<0.2, 1.0, 5.0, 10.0>, k4Limits},
    {6165, 10.0, kUpToOneOf<0.1, 0.2, 0.5, 1.0, 2.0, 5.0, 10.0>, k7Limits},
    {6165, 10.0, kAnyNumber, kOpenLimits},
    {8901, -5.0, kOneOf<-5.0>, kFirstModel},
    {8901, -10.0, kOneOf<-10.0>, kLaterModels},
    {8902, 5.0, kOneOf<5.0>, kFirstModel},
    {8902, 10.0, kOneOf<10.0>, kLaterModels},
    {104, 1, kOneOf<1>},
    {6146, 0, kOneOf<0>, k16Bits},
    {6146, 0, kAnything, k18Bits},
    {6147, 0.0, kAnyNumber, k16Bits},
    {6147, 40000.0, kUpToOneOf<40000.0>, k18Bits},
    {5988, 10109, kOneOf<10109>},
    {5989, 16.0, kOneOf<16.0>, k16Bits},
    {5989, 18.0, kOneOf<18.0>, k18Bits},
    {8922, 16, kOneOf<16>, k16Bits},
    {8922, 32, kOneOf<32>, k18Bits},
    {80, 10279, kOneOf<10279>},
    {6177, kTransferImmediate, kOneOf<kTransferByDMA, kTransferByInterrupt, kTransferImmediate>},
    {6284, 0},
    {6283, kInputNotEmpty, kOneOf<kInputNotEmpty, 10236, kInputHalfFull, 10238>},
    {10894, 32768, kWithin<1024, 524288>},
    {12288, 0, kWithin<0, 0>},
    {6392, 0},
    {10748, 0},
    {8586, 1},
    {8552, 0.0, kAnyNumber},
    {9048, 0, kAnything, kFirstModel},
    {9048, 1, kAnything, kLaterModels},
    {8972, 256, kWithin<6, 4095>, k16Bits},
    {8972, 256, kWithin<6, 2047>, k18Bits},
    {6430, 0.0, kAnyNumber},
    {8600, u"", kOnlyText<u"">},
    {6132, kExternal, kOneOf<kExternal>},
    {6133, 0.0, kAnyNumber},
    {6134, kVoltage},
    {6275, 0.0, kAnyNumber},
    {2434, 10183},
    {135, 10228},
    {148, 0, kOneOf<0>},
    {8661, 12513, kOneOf<12513>},
    {10681, 10348, kOneOf<10348>},
    {6140, 0},
    {6124, 350.0, kWithin<1e-7, kInfinity>},
    {6273, 2},
    {6139, kCouplingDC, kOneOf<kCouplingDC>},
    {10745, 10195},
    {12692, 0, kOneOf<0>},
};

constexpr tDefaultRow kAODevice[] = {
    {6253, 0},
    {8971, 0, kWithin<1, 0>, kFirstModel},
    {8971, 8191, kWithin<1, 8191>, kLaterModels},
    {8881, kSleep, kOneOf<kPoll, kYield, kSleep>},
    {8882, 0.001, kWithin<0.0, 4294967.295>},
    {5203, kRegenerate, kOneOf<kRegenerate, kDoNotRegenerate, 10381>},
};

constexpr tDefaultRow kAOTiming[] = {
    // Reference clock and timebase
    {4886, u"None"},
    {4885, 1e7, kOneOf<1e7, 2e7>},
    {8814, kListOfEmptyText},
    {6379, 20000, kWithin<2, 4294967295>},
    {4867, 2e7, kWithin<kSmallestNormal, 2e7>},
    {4872, u"20MHzTimebase"},
    {6380, kRising, kOneOf<kRising, kFalling>},
    {4865, kRising, kOneOf<kRising, kFalling>},
    // Sample clock
    {8941, 100},
    {8942, 0},
    {8943, kWaitForInterrupt, kOneOf<kWaitForInterrupt, kPoll>},
    {4932, 1000.0, kWithin<kSmallestNormal, 1e7>},
    // Start trigger
    {5011, kNone, kOneOf<kAnalogEdge, kAnalogWindow, kDigitalEdge, kNone>, kAnalogTriggers},
    {5011, kNone, kOneOf<kDigitalEdge, kNone>, kDigitalTriggers},
    {6230, 2.0, kAnyNumber},
    {6344, kWidthInTicks, kOneOf<kWidthInSamplePeriods, kWidthInSeconds, kWidthInTicks>},
    {5127, u"PFI6"},
    {5124, kRising, kOneOf<kRising, kFalling>},
    {1412, kListOfEmptyText},
    {5016, u"APFI0"},
    {5015, kRising, kOneOf<kRising, kFalling>},
    {5014, 0.0, kAnyNumber},
    {5013, 0.0, kAnyNumber},
    {8755, kCouplingDC, kOneOf<kCouplingDC>},
    {5120, u"APFI0"},
    {5121, kEnteringWindow, kOneOf<kEnteringWindow, kLeavingWindow>},
    {5123, 0.0, kAnyNumber},
    {5122, 0.0, kAnyNumber},
    {8756, kCouplingDC, kOneOf<kCouplingDC>},
    // Pause trigger
    {4966, kNone, kOneOf<kAnalogLevel, kAnalogWindow, kDigitalLevel, kNone>, kAnalogTriggers},
    {4966, kNone, kOneOf<kDigitalLevel, kNone>, kDigitalTriggers},
    {4985, u"PFI1"},
    {4992, kHigh, kOneOf<kHigh, kLow>},
    {5653, kListOfEmptyText},
    {4976, u"APFI0"},
    {4977, kAboveLevel, kOneOf<kAboveLevel, kBelowLevel>},
    {4969, 0.0, kAnyNumber},
    {4968, 0.0, kAnyNumber},
    {8758, kCouplingDC, kOneOf<kCouplingDC>},
    {4979, u"APFI0"},
    {4980, kInsideWindow, kOneOf<kInsideWindow, kOutsideWindow>},
    {4982, 0.0, kAnyNumber},
    {4981, 0.0, kAnyNumber},
    {8759, kCouplingDC, kOneOf<kCouplingDC>},
    // Samples
    {4864, kContinuous, kOneOf<kFinite, kContinuous, kHardwareTimedSinglePoint>},
    {4880, u64{1000}},
    {4935, kOnDemand, kOneOf<kSampleClock, kOnDemand>},
    {6226, u"ao/SampleClockTimebase"},
    {5731, kListOfEmptyText},
    {8608, 0},
    {8981, 0},
    {12540, 0},
};

// The first model's outputs have no clock.
constexpr tDefaultRow kAOTimingWithoutClock[] = {
    {4935, kOnDemand, kOneOf<kOnDemand>},
    {4864, kContinuous, kOneOf<kContinuous>},
};

constexpr tDefaultRow kAOChannel[] = {
    {307, 0, kOneOf<0>},
    {6202, 0, kOneOf<0>, kFirstModel},
    {6202, 0, kAnything, kLaterModels},
    {6287, 0, kOneOf<0>, kFirstModel},
    {6287, 0, kAnything, kLaterModels},
    {6438, u""},
    {6286, 10083, kOneOf<10083>},
    {6271, kAnalogOutputChannel, kOneOf<kAnalogOutputChannel>},
    {4360, kVoltage, kOneOf<kVoltage>, kVoltageOutputs},
    {4360, kCurrent, kOneOf<kCurrent>, k20mA},
    {4484, 10348, kOneOf<10348>},
    {4486, 0.0, kAnyNumber},
    {4487, 0.0, kAnyNumber},
    {4361, 10342, kOneOf<10342>},
    {6192, 0},
    {304, 0},
    {6204, kOutputEmpty, kOneOf<kOutputEmpty>, kFirstModel},
    {6204, kOutputNotFull, kOneOf<kOutputNotFull, kOutputEmpty, kOutputHalfFullOrLess, 10240>, kLaterModels},
    {10895, 32768, kWithin<1024, 524288>},
    {12289, 0, kWithin<0, 0>},
    {308, kTransferImmediate, kOneOf<kTransferImmediate>, kFirstModel},
    {308, kTransferImmediate, kOneOf<kTransferByDMA, kTransferByInterrupt, kTransferImmediate>, kLaterModels},
    {6190, 5.0, kWithin<-5.0, 5.0>, k5V},
    {6190, 10.0, kWithin<-10.0, 10.0>, k10V},
    {6190, 10.0, kWithin<-11.0, 11.0>, kExternalReference},
    {6190, 0.02, kWithin<0.0, 0.02>, k20mA},
    {6189, -5.0, kWithin<-5.0, 5.0>, k5V},
    {6189, -10.0, kWithin<-10.0, 10.0>, k10V},
    {6189, -10.0, kWithin<-11.0, 11.0>, kExternalReference},
    {6189, 0.0, kWithin<0.0, 0.02>, k20mA},
    {6194, 5.0, kWithin<0.0, 5.0>, k5V},
    {6194, 10.0, kWithin<0.0, 10.0>, k10V | k20mA},
    {6194, 5.5, kWithin<0.0, 11.0>, kExternalReference},
    {306, kInternal, kOneOf<kInternal>, kInternalReference},
    {306, kInternal, kOneOf<kInternal, kExternal>, kExternalReference},
    {8786, u"", kOnlyText<u"">, kInternalReference},
    {8786, u"APFI0", kAnything, kExternalReference},
    {8789, 0.0, kWithin<0.0, 0.0>, kWithoutOffset},
    {8789, 0.0, kWithin<-11.0, 11.0>, k11VWithOffset},
    {8787, kInternal, kOneOf<kInternal>, kWithoutOffset},
    {8787, kInternal, kOneOf<kInternal, kExternal>, k11VWithOffset},
    {8788, u"", kOnlyText<u"">, kWithoutOffset},
    {8788, u"APFI0", kAnything, k11VWithOffset},
    {6187, 10109, kOneOf<10109>},
    {6188, 16.0, kOneOf<16.0>},
};

constexpr tDefaultRow kCDIODevice[] = {
    {6252, 0},
    {8970, 2047, kOneOf<2047>},
    {4625, kDoNotOverwrite, kOneOf<kOverwrite, kDoNotOverwrite>},
    {6253, 0},
    {8971, 2047, kOneOf<2047>},
    {5203, kRegenerate, kOneOf<kRegenerate, kDoNotRegenerate, 10381>},
    {8754, kSleep, kOneOf<kPoll, kYield, kSleep>},
    {8880, 0.001, kWithin<0.0, 4294967.295>},
    {8881, kSleep, kOneOf<kPoll, kYield, kSleep>},
    {8882, 0.001, kWithin<0.0, 4294967.295>},
};

constexpr tDefaultRow kCDIOTiming[] = {
    {4935, kOnDemand, kOneOf<kSampleClock, kOnDemand, kChangeDetection>},
    {4864, kContinuous, kOneOf<kFinite, kContinuous, kHardwareTimedSinglePoint>},
    {4880, u64{1000}},
    {4932, 1000.0, kWithin<0.0, 2e7>},
    {6226, u""},
    {4865, kRising, kOneOf<kRising, kFalling>},
    {5731, kListOfEmptyText},
    {8980, 0},
    {8981, 0},
    {12540, 0},
    {8783, kSampleStart, kOneOf<12511, kSampleStart>},
    {8784, 4294967295u},
    {8596, 0, kOneOf<1>},
    {8597, kListOfEmptyText},
    {8598, kListOfEmptyText},
    {8599, kListOfEmptyText},
};

constexpr tDefaultRow kCDIOChannel[] = {
    {8803, kTransferImmediate, kOneOf<kTransferByDMA, kTransferByInterrupt, kTransferImmediate>},
    {8806, kTransferImmediate, kOneOf<kTransferByDMA, kTransferByInterrupt, kTransferImmediate>},
    {8804, kInputNotEmpty, kOneOf<kInputNotEmpty, kInputHalfFull>},
    {8807, kOutputNotFull, kOneOf<kOutputNotFull, kOutputHalfFullOrLess>},
    {8805, 0},
    {10896, 32768, kWithin<1024, 524288>},
    {10897, 32768, kWithin<1024, 524288>},
    {12290, 0, kWithin<0, 0>},
    {12291, 0, kWithin<0, 0>},
};
}

std::span<const tDefaultRow> getDefaultRows(tDefaultSet set, u32 boardClasses)
{
    switch (set) {
    case kAIDeviceSet: return kAIDevice;
    case kAITimingSet: return kAITiming;
    case kAIChannelSet: return kAIChannel;
    case kAODeviceSet: return kAODevice;
    case kAOTimingSet:
        if (boardClasses & kFirstModel) return kAOTimingWithoutClock;
        return kAOTiming;
    case kAOChannelSet: return kAOChannel;
    case kCDIODeviceSet: return kCDIODevice;
    case kCDIOTimingSet: return kCDIOTiming;
    case kCDIOChannelSet: return kCDIOChannel;
    }
    return {};
}
}
