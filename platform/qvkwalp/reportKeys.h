// What the items of an error's description say. The words for people stand in statusText.cpp.
#pragma once

#include "platform/crt/types.h"

namespace nQVKWAL100 {
enum tReportKey : u32 {
    kChannelItem = 0,
    kDeviceItem = 1,
    kLineItem = 2, // or its terminal
    kPartItem = 3, // of the board, as the resource pool knows it
    kSourceItem = 5,
    kDestinationsItem = 6,
    kAllowedValuesItem = 19,
    kConflictingValueItem = 25,
    kPhysicalChannelItem = 30,
    kNewChannelItem = 31,
    kRejectedItem = 36,
    kValidNamesItem = 42,
    kAttributeItem = 43,
    kChannelCountItem = 45,
    kSamplesItem = 48,
    kScanSizeItem = 51, // in channels or bytes
    kEntryCountItem = 67,
    kMaximumEntryCountItem = 68,
    kTaskChannelItem = 69,
    kRateItem = 81,
    kValueItem = 83,
    kBufferSizeItem = 84,
    kMinimumSamplesItem = 85,
    kWantedSamplesItem = 100,
    kNamedPhysicalChannelItem = 108, // as the user names it
    kMaximumItem = 115,
    kMinimumItem = 116,
    kMissingItem = 122, // an attribute that has to be set
    kMaximumRateItem = 136,
    kFIFODepthItem = 141,
    kScaleItem = 145,
    kMeasuringChannelItem = 148,
    kMaximumSamplesItem = 153,
    kConflictItem = 166, // an attribute that takes part in a conflict
    kLowestItem = 179,
    kHighestItem = 180,
    kAllowedModesItem = 197,
    kSecondsItem = 200,
    kMaximumAfterTriggerItem = 205,
    kOtherFilterItem = 227,
    kUsageTypeItem = 238,
    kMaximumScansItem = 263,
    kProductItem = 435,
};
}
