// The defaults of board models as data: rows, and what each model is. Experts apply them with
// initializerFor.h.
#pragma once

#include "includes/qvtolgen/implementation.h"

namespace nQVUJX100 {
// What tells models apart as far as defaults go. Each model is of one class a group.
inline constexpr u32 kAbsent = 0;
// Analog input: resolution, timebase ticks from one conversion to the next, limits of the ranges
inline constexpr u32 k16Bits = 1 << 0, k18Bits = 1 << 1;
inline constexpr u32 k600Ticks = 1 << 2, k80Ticks = 1 << 3, k40Ticks = 1 << 4, k26Ticks = 1 << 5,
                     k20Ticks = 1 << 6;
inline constexpr u32 k3Limits = 1 << 7, k4Limits = 1 << 8, k7Limits = 1 << 9, kOpenLimits = 1 << 10;
// Triggers: digital ones only, or analog ones too
inline constexpr u32 kDigitalTriggers = 1 << 11, kAnalogTriggers = 1 << 12;
// Analog output: what its range reaches, and whether a terminal can give it an offset
inline constexpr u32 k5V = 1 << 13, k10V = 1 << 14, k11V = 1 << 15, k11VWithOffset = 1 << 16, k20mA = 1 << 17;
inline constexpr u32 kClockedLines = 1 << 18;
inline constexpr u32 kFirstModel = 1 << 19, kLaterModels = 1 << 20;

struct tBoardProfile {
    u32 productID;
    u32 input, convertTicks, inputLimits, triggers, output, digitalLines;
    u32 generation = kLaterModels;

    constexpr u32 getClasses() const
    {
        return input | convertTicks | inputLimits | triggers | output | digitalLines | generation;
    }
};
std::span<const tBoardProfile> getBoardProfiles();

enum tDefaultSet {
    kAIDeviceSet,
    kAITimingSet,
    kAIChannelSet,
    kAODeviceSet,
    kAOTimingSet,
    kAOChannelSet,
    kCDIODeviceSet,
    kCDIOTimingSet,
    kCDIOChannelSet,
};
std::span<const tDefaultRow> getDefaultRows(tDefaultSet set, u32 boardClasses);
}
