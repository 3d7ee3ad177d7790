// A board's entry in the configuration store, while this object lives. The driver copies the calibration of
// the board into it, where tasks look for it. Tasks name the board's channels and terminals after the device.
#pragma once

#include "platform/holq/tHolqObject.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"

class tStoredDevice {
public:
    explicit tStoredDevice(const tGUID& guid, u32 productID = 0, const tWString& name = {})
    {
        constexpr u32 kProductID = 0x58C00010, kIsAvailable = 0x58C00023;
        constexpr tGUID kCalibrationClass{{0xD516205E, 0x38032FE4, 0xEF8B5B11, 0x965D8728}};
        constexpr u32 kCalibrationData = 0xE2C00014;
        const auto capability = std::make_shared<tHolqObject>();
        capability->classID = kCalibrationClass;
        capability->objects[kCalibrationData] = calibration;
        entry->guid = guid;
        entry->numbers = {{kProductID, productID}, {kIsAvailable, 1}};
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
