// Settings of the supervisors that run beside a board on another host.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tRemoteChildDeviceDisablerSettings : tSettings<tRemoteChildDeviceDisablerSettings> {
    QV_OBJECT(tRemoteChildDeviceDisablerSettings, tPrimitiveSettings)

    tGUID deviceGUID;

    auto fields(auto&& visit) { return visit(deviceGUID, runtimePrimitiveID); }
};

struct tRemotingCalibrationManagerSettings : tSettings<tRemotingCalibrationManagerSettings> {
    QV_OBJECT(tRemotingCalibrationManagerSettings, tPrimitiveSettings)

    u32 productID = 0;
    tGUID deviceGUID;
    std::string name; // class of the calibration manager

    auto fields(auto&& visit) { return visit(productID, deviceGUID, name, runtimePrimitiveID); }
};
}
