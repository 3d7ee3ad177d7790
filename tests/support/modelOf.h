// The simulated board for a model of the product table.
#pragma once

#include "platform/board/board.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <cctype>
#include <string>

inline tModel modelOf(const tDeviceCapabilityRecord& record)
{
    // The number of ranges picks the set: 3 gives set 1, 4 gives set 2, any other number set 3.
    // The record must have analog inputs, since this path is followed without a check.
    const std::size_t ranges = record.ai->timing->frontEnd->intervals->codes.size();
    const tAOCaps* ao = record.ao;
    // Outputs and correlated digital lines may be null, which gives zeros, kNone and fixed ports.
    // Unsigned codes are asked for before current, so a record with both becomes kPWM.
    return {.productID = record.productID,
            .adcBits = record.ai->timing->converter->resolutionBits,
            .aiRangeSet = ranges == 3   ? 1u
                          : ranges == 4 ? 2u
                                        : 3u,
            .aoChannels = ao ? ao->channelCount : 0,
            .ao = !ao                    ? tModel::kNone
                  : ao->hasUnsignedCodes ? tModel::kPWM
                  : ao->current          ? tModel::kAmperes
                                         : tModel::kVolts,
            .aoFIFODepth = ao ? ao->fifoDepth : 0,
            .cdioWidth = record.correlatedDigital ? record.correlatedDigital->sampleWidth : 0,
            .fixedPorts = !record.correlatedDigital,
            .dmaChannels = record.bus->dmaChannelCount};
}

// For the names of tests: letters and digits alone.
inline std::string plainNameOf(const tDeviceCapabilityRecord& record)
{
    std::string name;
    // The cast is needed because isalnum is undefined for negative values of char. "AB-12 (C)"
    // becomes "AB12C".
    for (const char letter : record.modelName)
        if (std::isalnum(static_cast<unsigned char>(letter))) name += letter;
    return name;
}

// All models, as parameters of tests.
inline std::vector<const tDeviceCapabilityRecord*> getRecords()
{
    std::vector<const tDeviceCapabilityRecord*> records;
    // Taken by reference: the address of a copy would dangle after each round.
    for (const tDeviceCapabilityRecord& record : getCapabilityRecords()) records.push_back(&record);
    return records;
}
