// What all channels of a task share. A verification goes through the channels in their order: the first one
// says what holds, and the others must agree.
#pragma once

#include "includes/qvjuv/tOptionalRange.h"
#include "platform/crt/tWString.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvrlp/tScaledValue.h"

#include <memory>
#include <span>

namespace nQVUJX100 {
class tAIChannelExpert;

template <class T> struct tSharedValue {
    T value{};
    bool isSet = false; // by the user, on any channel
};

// How the samples travel. The device expert fills in what the user left open.
struct tAITransferSettings {
    tSharedValue<i32> mechanism{nQVBEVA100::kTransferImmediate};
    tSharedValue<u32> attribute6284;
    tSharedValue<i32> requestCondition{nQVBEVA100::kInputNotEmpty};
    tSharedValue<u32> attribute10894;
    tSharedValue<u32> attribute12288;
    tSharedValue<u32> requestThreshold;
};

struct tAITaskSettings {
    std::span<const std::unique_ptr<tAIChannelExpert>> channels;
    u32 channelCount = 0;
    f64k convertRate = {};        // only for converters with several timing modes
    bool skipsTimingMode = false; // nothing paces the conversions

    bool isFirst = true; // no channel was compared yet
    tAITransferSettings transfer = {};
    u32 filterEnable = 0;
    i32 autoZeroMode = 0;
    tSharedValue<i32> adcTimingMode = {};
    const tTaggedValue* excitation = nullptr;
    tWString terminalName = {};
};
}
