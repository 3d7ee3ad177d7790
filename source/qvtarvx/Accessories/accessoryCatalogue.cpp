#include "source/qvtarvx/Accessories/accessoryCatalogue.h"

#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJX100 {
namespace {
// Channels of accessories with a cold-junction sensor. The first row stands for all channels without one of
// their own; the others measure the sensor.
constexpr tAccessoryChannel kTRM_01[] = {
    {u"", "nQVUJX100::tTRM_01AIChanARI", u""},
    {u"ai0", "nQVUJX100::tTRM_01CJCChanARI", u"nQVUJX100::tTRM_01CJCSensorARI"},
    {u"ai16", "nQVUJX100::tTRM_01CJCChanARI", u"nQVUJX100::tTRM_01CJCSensorARI"},
};
constexpr tAccessoryChannel kTRM_05[] = {
    {u"", "nQVUJX100::tTRM_05AIChanARI", u""},
    {u"ai0", "nQVUJX100::tTRM_05CJCChanARI", u"nQVUJX100::tTRM_05CJCSensorARI"},
    {u"ai16", "nQVUJX100::tTRM_05CJCChanARI", u"nQVUJX100::tTRM_05CJCSensorARI"},
};
constexpr tAccessoryChannel kTRM_04[] = {
    {u"", "nQVUJX100::tTRM_04AIChanARI", u""},
    {u"ai7", "nQVUJX100::tTRM_04CJCChanARI", u"nQVUJX100::tTRM_04CJCSensorARI"},
    {u"ai23", "nQVUJX100::tTRM_04CJCChanARI", u"nQVUJX100::tTRM_04CJCSensorARI"},
};
constexpr std::span<const tAccessoryChannel> kNoSensor;

// Terminals that carry the ground of analog input 0, 1, 2 ... Many accessories share a layout.
constexpr std::span<const u8> kNone;
constexpr u8 kM1[] = {
    17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17,
    17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17, 17,
};
constexpr u8 kM2[] = {
    67, 67, 32, 64, 29, 27, 59, 24, 67, 32, 64, 29, 27, 59, 24, 56,
    67, 67, 32, 64, 29, 27, 59, 24, 67, 32, 64, 29, 27, 59, 24, 56,
};
constexpr u8 kM3[] = {
    67, 67, 32, 64, 29, 27, 59, 24, 67, 32, 64, 29, 27, 59, 24, 56, 22, 22, 22, 22,
    22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 43, 43, 43, 43,
    22, 22, 22, 22, 43, 43, 43, 43, 43, 43, 22, 9,  9,  9,  43, 43, 43, 43, 9,  9,
    9,  9,  43, 43, 9,  9,  9,  9,  9,  9,  9,  9,  9,  9,  9,  9,  9,  9,  9,  9,
};
constexpr u8 kM4[] = {
    67, 67, 32, 64, 29, 27, 59, 24, 67, 32, 64, 29, 27, 59, 24, 56, 22, 22, 22, 22,
    22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 9,  9,  9,  9,
    22, 22, 22, 22, 9,  9,  9,  9,  9,  9,  22, 43, 43, 43, 43, 43, 9,  9,  9,  43,
    43, 43, 43, 43, 9,  43, 43, 43, 43, 43, 43, 43, 43, 43, 43, 43, 43, 43, 43, 43,
};
constexpr u8 kM5[] = {
    67, 32, 64, 29, 27, 59, 24, 56, 32, 67, 32, 64, 59, 27, 59, 24,
    67, 32, 64, 29, 27, 59, 24, 56, 32, 67, 32, 64, 59, 27, 59, 24,
};
constexpr u8 kM6[] = {
    67, 32, 64, 29, 27, 59, 24, 56, 32, 67, 32, 64, 59, 27, 59, 24, 22, 22, 22, 22,
    22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22,
    22, 22, 22, 22, 22, 22, 22, 22, 9,  9,  43, 9,  9,  43, 9,  9,  43, 43, 9,  43,
    43, 9,  43, 43, 43, 9,  9,  43, 9,  9,  43, 9,  9,  43, 43, 9,  43, 43, 9,  43,
};
constexpr u8 kM7[] = {
    29, 24, 56, 67, 59, 64, 32, 27, 29, 24, 56, 67, 59, 64, 32, 27,
};
constexpr u8 kM8[] = {
    9, 9, 9, 9, 9, 9, 9, 9,
};
constexpr u8 kM9[] = {
    59, 67, 32, 29, 27, 24, 56, 56, 64, 59, 64, 67, 32, 29, 27, 24,
};
constexpr u8 kM10[] = {
    1, 4, 7, 10, 4, 7, 10, 13,
};
constexpr u8 kM11[] = {
    3, 24, 24, 3, 3, 24, 24, 24, 24, 3, 3, 24, 24, 3, 3, 3,
};
constexpr u8 kM12[] = {
    22, 2, 25, 5, 2, 22, 5, 25,
};
constexpr u8 kM13[] = {
    10, 10, 10, 10, 10, 10, 10, 10, 29, 29, 29, 29, 29, 29, 29, 29,
    10, 10, 10, 10, 10, 10, 10, 10, 29, 29, 29, 29, 29, 29, 29, 29,
};
constexpr u8 kM14[] = {
    3, 3, 3, 3, 24, 24, 24, 24, 3, 3, 3, 3, 24, 24, 24, 24,
};
constexpr u8 kM15[] = {
    1, 3, 4, 6, 7, 9, 10, 11,
};
constexpr u8 kM16[] = {
    24, 27, 29, 32, 67, 64, 59, 56, 24, 27, 29, 32, 67, 64, 59, 56,
    24, 27, 29, 32, 67, 64, 59, 56, 24, 27, 29, 32, 67, 64, 59, 56,
};
constexpr u8 kM17[] = {
    24, 27, 29, 32, 67, 64, 59, 56, 24, 27, 29, 32, 67, 64, 59, 56, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1,
    1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1,
    1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1,  1, 1, 1, 1, 1, 1, 1, 1, 1, 1,
};
constexpr u8 kM18[] = {
    67, 32, 64, 29, 27, 59, 24, 56, 67, 32, 64, 29, 27, 59, 24, 56,
    67, 32, 64, 29, 27, 59, 24, 56, 67, 32, 64, 29, 27, 59, 24, 56,
};
constexpr u8 kM19[] = {
    67, 32, 64, 29, 27, 59, 24, 56, 67, 32, 64, 29, 27, 59, 24, 56, 22, 22, 22, 22,
    22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 22, 43, 43, 43, 43,
    22, 22, 22, 22, 43, 43, 43, 43, 43, 43, 43, 9,  9,  43, 43, 43, 43, 43, 9,  9,
    9,  43, 43, 43, 9,  9,  9,  9,  9,  9,  9,  9,  9,  9,  9,  9,  9,  9,  9,  9,
};
constexpr u8 kM20[] = {
    3,  6,  9,  12, 19, 22, 25, 28, 3,  6,  9,  14, 19, 22, 25, 30,
    38, 41, 44, 51, 54, 57, 60, 35, 38, 41, 44, 51, 54, 57, 60, 62,
};
constexpr u8 kM21[] = {
    6,  6,  6,  6,  6,  13, 13, 13, 22, 22, 22, 22, 22, 29, 29, 29, 13, 13, 13, 37,
    37, 37, 37, 37, 29, 29, 29, 53, 53, 53, 53, 53, 37, 37, 44, 44, 44, 44, 44, 44,
    53, 53, 53, 53, 53, 53, 53, 53, 44, 72, 72, 72, 72, 72, 72, 72, 53, 88, 88, 88,
    88, 88, 88, 88, 72, 72, 72, 72, 72, 72, 72, 72, 88, 88, 88, 88, 88, 88, 88, 88,
};
constexpr u8 kM22[] = {
    28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28, 28,
    46, 46, 66, 55, 55, 66, 66, 46, 46, 46, 55, 55, 55, 60, 60, 60,
};

constexpr tAccessory kAccessories[] = {
    // product, name, layout of the board's connector, plain connection, grounds, sensor's offset, channels
    {0, u"36PinWeidmuller", 0, true, kM1, 0, kNoSensor},
    {0, u"6PinWeidmuller", 0, true, kNone, 0, kNoSensor},
    {0, u"2PinCombicon", 0, true, kNone, 0, kNoSensor},
    {0, u"QV-Q331", 0, true, kNone, 0, kNoSensor},
    {0x44a, u"TRM-01", 0, true, kM2, 0, kTRM_01},
    {0x44a, u"TRM-01", 1, true, kM3, 0, kTRM_01},
    {0x454, u"TRM-14", 0, true, kM2, 0, kNoSensor},
    {0x454, u"TRM-14", 1, true, kM4, 0, kNoSensor},
    {0x45f, u"TRM-07", 0, false, kNone, 0, kNoSensor},
    {0x461, u"TRM-22 RTD", 0, false, kNone, 0, kNoSensor},
    {0x46c, u"TRM-23", 0, false, kNone, 0, kNoSensor},
    {0x46d, u"TRM-24", 0, false, kNone, 0, kNoSensor},
    {0x46e, u"TRM-25", 0, false, kNone, 0, kNoSensor},
    {0x46f, u"TRM-21", 0, false, kNone, 0, kNoSensor},
    {0x492, u"TRM-12", 0, true, kM5, 0, kNoSensor},
    {0x492, u"TRM-12", 1, true, kM6, 0, kNoSensor},
    {0x493, u"TRM-13", 0, false, kNone, 0, kTRM_01},
    {0x493, u"TRM-13", 1, false, kNone, 0, kTRM_01},
    {0x4d8, u"TRM-06", 0, false, kNone, 0, kNoSensor},
    {0x4d9, u"TRM-16", 0, false, kNone, 0, kNoSensor},
    {0x4e7, u"TRM-05", 0, false, kNone, 0, kTRM_05},
    {0x4e7, u"TRM-05", 1, false, kNone, 0, kTRM_05},
    {0x4ec, u"TRM-10", 0, true, kM7, 0, kNoSensor},
    {0x70a4, u"10PinCombicon", 0, true, kM8, 0, kNoSensor},
    {0x70fa, u"Padlo-Q302", 0, true, kNone, 0, kNoSensor},
    {0x70fb, u"Padlo-Q303", 0, true, kNone, 0, kNoSensor},
    {0x7179, u"TRM-11", 0, true, kM9, 0, kNoSensor},
    {0x7179, u"TRM-11", 1, true, kM9, 0, kNoSensor},
    {0x717a, u"16PinCombicon", 0, true, kM10, 0, kNoSensor},
    {0x7184, u"TRM-20", 3, true, kM11, 0, kNoSensor},
    {0x7184, u"TRM-20", 2, true, kM12, 0, kNoSensor},
    {0x7184, u"TRM-20", 4, true, kM13, 0, kNoSensor},
    {0x7185, u"TRM-19", 2, true, kM12, 0, kNoSensor},
    {0x7185, u"TRM-19", 3, true, kM14, 0, kNoSensor},
    {0x7185, u"TRM-19", 4, true, kM13, 0, kNoSensor},
    {0x7186, u"TRM-18", 3, true, kM11, 0, kNoSensor},
    {0x7186, u"TRM-18", 2, true, kM12, 0, kNoSensor},
    {0x7186, u"TRM-18", 4, true, kM13, 0, kNoSensor},
    {0x71a1, u"25PinDSub", 0, true, kM15, 0, kNoSensor},
    {0x71b3, u"37PinDSub", 0, true, kM13, 0, kNoSensor},
    {0x71c8, u"TRM-04", 0, true, kM16, 7, kTRM_04},
    {0x71c8, u"TRM-04", 1, true, kM17, 7, kTRM_04},
    {0x71f7, u"TRM-15", 0, true, kM18, 0, kNoSensor},
    {0x71f7, u"TRM-15", 1, true, kM19, 0, kNoSensor},
    {0x71ff, u"TRM-09", 3, true, kM11, 0, kNoSensor},
    {0x71ff, u"TRM-09", 2, true, kM12, 0, kNoSensor},
    {0x7252, u"USB64Pin", 0, true, kM20, 0, kNoSensor},
    {0x7253, u"USB128Pin", 0, true, kM20, 0, kNoSensor},
    {0x7253, u"USB128Pin", 1, true, kM21, 0, kNoSensor},
    {0x726f, u"USB-Q30x", 0, true, kM22, 0, kNoSensor},
    {0x7272, u"USB-Q304", 0, true, kM22, 0, kNoSensor},
    {0x7286, u"TRM-17", 3, true, kM11, 0, kNoSensor},
    {0x7286, u"TRM-17", 2, true, kM12, 0, kNoSensor},
    {0x7286, u"TRM-17", 4, true, kM13, 0, kNoSensor},
    {0x76b4, u"TRM-02", 0, true, kM2, 0, kTRM_01},
    {0x76b4, u"TRM-02", 1, true, kM3, 0, kTRM_01},
};
}

const tAccessory* findAccessoryRow(u32 productID, const tDeviceCapabilityRecord* board)
{
    const u32 layout = board ? board->terminals->connectorVariant : 0;
    for (const tAccessory& row : kAccessories)
        if (row.productID == productID && (layout == 0 || layout == row.connectorVariant)) return &row;
    return nullptr;
}

const tAccessoryChannel* findAccessoryChannelEntry(u32 productID, const tWString& physicalChannel,
                                                   const tDeviceCapabilityRecord* board)
{
    const tAccessory* const row = physicalChannel.empty() ? nullptr : findAccessoryRow(productID, board);
    if (!row || row->channels.empty()) return nullptr;
    for (const tAccessoryChannel& channel : row->channels)
        if (physicalChannel == channel.physicalChannel) return &channel;
    return &row->channels.front();
}
}
