// The defaults and allowed values with which the attributes of an expert start. An expert applies its own in
// one line, when all its attributes are in its map:
//
//     applyAOChannelDefaults(board, &attributes, status); // `board` is its capability record
//
// Attributes that the expert does not hold are skipped. The map may belong to several experts: the timing
// defaults also cover triggers, timebase and reference clock.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

struct tAIChannelCaps;
struct tDeviceCapabilityRecord;
namespace nQVJUV200 {
class iAttributeProvider;
}

namespace nQVUJX100 {
using nQVJUV200::iAttributeProvider;

// By board model. -223747 when the model is unknown or has no such subsystem.
void applyAIDeviceDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status);
void applyAITimingDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status);
void applyAIChannelDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status);
void applyAODeviceDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status);
void applyAOTimingDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status);
void applyAOChannelDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status);
void applyCDIODeviceDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status);
void applyCDIOTimingDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status);
void applyCDIOChannelDefaults(const tDeviceCapabilityRecord* board, iAttributeProvider* to, tStatus2& status);

// What the kind of an analog-input channel adds to the defaults of its board; -223747 for an unknown kind.
void applyAIChannelKindDefaults(const tAIChannelCaps* channel, iAttributeProvider* to, tStatus2& status);

// The terminal is a literal: u"PFI14", u"PFI8", u"PFI6", u"PFI5", or u"" on boards without one.
void applyFREQOUTChannelDefaults(const char16_t* terminal, iAttributeProvider* to, tStatus2& status);
void applyFREQOUTTimingDefaults(iAttributeProvider* to, tStatus2& status);
void applyFREQOUTTimingDefaultsShort(iAttributeProvider* to, tStatus2& status); // without the reference clock
}
