// A board's entry in the configuration store, while this object lives. The driver copies the calibration of
// the board into it, where tasks look for it.
#pragma once

#include "platform/holq/tHolqObject.h"

class tStoredDevice {
public:
    explicit tStoredDevice(const tGUID& guid)
    {
        constexpr tGUID kCalibrationClass{{0xD516205E, 0x38032FE4, 0xEF8B5B11, 0x965D8728}};
        constexpr u32 kCalibrationData = 0xE2C00014;
        const auto capability = std::make_shared<tHolqObject>();
        capability->classID = kCalibrationClass;
        capability->objects[kCalibrationData] = calibration;
        entry->guid = guid;
        entry->lists[kHolqCapabilities] = {capability};
        nSimulation::getHolqStore()->lists[kHolqMembers].push_back(entry);
    }
    ~tStoredDevice() { std::erase(nSimulation::getHolqStore()->lists[kHolqMembers], entry); }
    tStoredDevice(const tStoredDevice&) = delete;
    tStoredDevice& operator=(const tStoredDevice&) = delete;

    const std::shared_ptr<tHolqObject> calibration = std::make_shared<tHolqObject>();

private:
    const std::shared_ptr<tHolqObject> entry = std::make_shared<tHolqObject>();
};
