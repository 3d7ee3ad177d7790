// Look-ups around the analog inputs: channels by name, and the framework's values behind the small codes of
// the capability records.
#pragma once

#include "includes/qvpellox/caseInsensitive.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

inline bool wideNameEquals(std::u16string_view a, std::u16string_view b)
{
    return compareCaseInsensitiveUTF16(a.data(), a.data() + a.size(), b.data(), b.data() + b.size()) == 0;
}

// The first channel of a list with the name, or null:
//
//     const tAOChannelCaps* output = findChannelByName(record->terminals->aoChannels, u"ao0", status.code);
template <class T>
const T* findChannelByName(std::span<const T> channels, std::u16string_view name, const i32& status)
{
    if (status < 0) return nullptr;
    for (const T& channel : channels)
        if (wideNameEquals(channel.name, name)) return &channel;
    return nullptr;
}

// The pin entry of an analog input, or null. The entries are sorted.
const tConnectorPin* findConnectorPin(std::span<const tConnectorPin> pins, u32 input);

// Each function answers the value in the comment and sets -223744 for what it does not know.
i32 terminalConfigurationFromIndex(u32 index, i32& status);              // 0
u32 findTerminalConfigurationIndex(i32 value, i32& status);              // kAnyTerminalConfiguration
i32 usageTypeFromIndex(u32 index, i32& status);                          // 0; combined: 1200010420
u32 findUsageTypeIndex(i32 channelType, i32 measurement, i32& status);   // kAnyUsageType
u32 adcTimingModeToCode(i32 mode, i32& status);                          // 0
i32 codeToADCTimingMode(u32 code, i32& status);                          // 0
u32 getBridgeConfigurationIndexOf(i32 configuration, const i32& status); // 4, without a status
