/*
 * Reads a board's state and its calibration bytes from the configuration store. The calibration is
 * reached in two steps, from the device to its calibration capability and from there to the data
 * object; a null at either step ends the read with -50303.
 */
#include "source/qvtarvx/storedCalibration.h"

#include "platform/qvsolvcfp/tSOLVConfiguration.h"

namespace nQVUJX100 {
namespace {
constexpr tGUID kCalibrationCapability{{0xD516205E, 0x38032FE4, 0xEF8B5B11, 0x965D8728}};
enum tProperty : u32 {
    kIsAvailable = 0x58C00023,
    kIsAlternateDevice = 0x58C00025,
    kDeviceStatus = 0x5AC00024,
    kCalibrationData = 0xE2C00014,
};
}

u32 checkStoredDevice(const tErrorSource& source, const IholqObjectEZPtr& device, tStatus2& status)
{
    const u32 isAvailable = device.getU32Property(kIsAvailable, status);
    if (!isAvailable) source.report(status, -200324, 80);
    // The stored device status is itself the code to report. Neither report returns early, so the
    // answer about alternate devices is formed even for a board with errors.
    source.report(status, static_cast<i32>(device.getU32Property(kDeviceStatus, status)), 84);
    return device.getU32Property(kIsAlternateDevice, status) != 0;
}

void readStoredCalibration(const tErrorSource& source, const IholqObjectEZPtr& device, void* data, u32 size,
                           tStatus2& status)
{
    IholqObjectEZPtr capability;
    nQVSOLVCF100::tSOLVConfiguration::getCapabilityByCLSID(device, kCalibrationCapability, capability,
                                                           status);
    if (!capability) return source.report(status, -50303, 109);
    const IholqObjectEZPtr calibration = capability.getProperty(kCalibrationData, status);
    if (!calibration) return source.report(status, -50303, 115);
    // Starts at 0, so a read that never sets the count is taken as a short one.
    u32 bytesRead = 0;
    calibration.readValue(size, data, bytesRead, status);
    if (bytesRead != size) source.report(status, -200157, 127);
}
}
