/*
 * Finds a board's calibration data in the configuration store and copies it out. The device handle
 * and board kept by opening serve the later calls; callers ask whether there is data before they
 * read.
 */
#include "source/qvtarvx/tStoredCalibration.h"

#include "platform/qvsolvcfp/tSOLVConfiguration.h"

namespace nQVUJX100 {
void tStoredCalibration::open(const IholqObjectEZPtr& newDevice, const tDeviceCapabilityRecord* newBoard,
                              tStatus2& status)
{
    if (status.code < 0) return;
    if (board) return source.report(status, -50256, 71);
    board = newBoard;
    device = newDevice;
    const u32 isAvailable = device.getU32Property(kHolqIsAvailable, status);
    if (!isAvailable) source.report(status, -200324, 80);
    // The property holds a status code as unsigned bits; the cast restores the sign, so 0xFFFFFFFF
    // becomes -1, an error.
    source.report(status, static_cast<i32>(device.getU32Property(kHolqDeviceStatus, status)), 84);
    isAlternate = device.getU32Property(kHolqIsAlternateDevice, status) != 0;
}

bool tStoredCalibration::hasData(tStatus2& status) const
{
    // An alternate device gives false without an error, whereas a missing board also reports
    // -50004.
    if (status.code < 0 || isAlternate) return false;
    if (!board) source.report(status, -50004, 101);
    return board != nullptr;
}

void tStoredCalibration::read(void* data, u32 size, tStatus2& status) const
{
    IholqObjectEZPtr capability;
    nQVSOLVCF100::tSOLVConfiguration::getCapabilityByCLSID(device, kHolqCalibrationClass, capability, status);
    if (!capability) return source.report(status, -50303, 109);
    const IholqObjectEZPtr calibration = capability.getProperty(kHolqCalibrationData, status);
    if (!calibration) return source.report(status, -50303, 115);
    // Starts at 0, so a read that delivers nothing also fails the size check.
    u32 bytesRead = 0;
    calibration.readValue(size, data, bytesRead, status);
    if (bytesRead != size) source.report(status, -200157, 127);
}
}
