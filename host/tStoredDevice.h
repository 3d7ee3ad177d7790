// A board's entry in the configuration store, while this object lives. The driver copies the calibration of
// the board into it, where tasks look for it. Tasks name the board's channels and terminals after the device.
#pragma once

#include "platform/holq/tHolqObject.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"

class tStoredDevice {
public:
    explicit tStoredDevice(const tGUID& guid, u32 productID = 0, const tWString& name = {})
    {
        const auto capability = std::make_shared<tHolqObject>();
        capability->classID = kHolqCalibrationClass;
        capability->objects[kHolqCalibrationData] = calibration;
        entry->guid = guid;
        entry->numbers = {{kHolqProductID, productID}, {kHolqIsAvailable, 1}};
        entry->lists[kHolqCapabilities] = {capability};
        nSimulation::getHolqStore()->lists[kHolqMembers].push_back(entry);
        nSimulation::setDeviceName(guid, name);
    }
    ~tStoredDevice()
    {
        nSimulation::setDeviceName(entry->guid, {});
        std::erase(nSimulation::getHolqStore()->lists[kHolqMembers], entry);
    }
    tStoredDevice(const tStoredDevice&) = delete;
    tStoredDevice& operator=(const tStoredDevice&) = delete;

    const std::shared_ptr<tHolqObject> calibration = std::make_shared<tHolqObject>();

private:
    const std::shared_ptr<tHolqObject> entry = std::make_shared<tHolqObject>();
};
