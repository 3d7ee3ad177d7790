// What a channel gets from its device expert, which keeps all of it alive.
#pragma once

#include "platform/qvbevfp/names.h"
#include "platform/qvwev2p/iTerminalUtilities.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJX100 {
class iAOCalibrationDataRetriever;

struct tAOChannelSite {
    iTaskFacade* task = nullptr;
    const tDeviceCapabilityRecord* board = nullptr;
    tGUID device;
    nQVWEV220::iTerminalUtilities* terminals = nullptr;
    iAOCalibrationDataRetriever* calibration = nullptr;
    u32 isAlternateDevice = 0;
};
}
