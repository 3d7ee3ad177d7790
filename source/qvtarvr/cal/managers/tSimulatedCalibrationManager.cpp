#include "source/qvtarvr/cal/managers/tSimulatedCalibrationManager.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvr/cal/procedureAttributes.h"
#include "source/qvtarvr/cal/tCalibrationContext.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJR100 {
using nQVSEK110::tCalibrationContext;

static constexpr tErrorSource kSource{"source/qvtarvr/cal/managers/tSimulatedCalibrationManager"};

void tSimulatedCalibrationManager::attachDevice(const tGUID&, const tDeviceCapabilityRecord* boardRecord,
                                                tDriverProxy*, tStatus2& status)
{
    if (status.code >= 0) record = boardRecord;
}

bool tSimulatedCalibrationManager::hasExternalCalibration() const
{
    return record && record->calibration && record->calibration->hasExternalCalibration;
}
void tSimulatedCalibrationManager::requireExternalCalibration(u32 line, tStatus2& status) const
{
    if (status.code >= 0 && !hasExternalCalibration()) kSource.report(status, -200445, line);
}

// -------------------------------------------------------------------------------------------- calibration

void tSimulatedCalibrationManager::externalCalibrate(double, tStatus2& status)
{
    requireExternalCalibration(331, status);
}

void tSimulatedCalibrationManager::openSession(const std::u16string&, void*& handle, tStatus2& status)
{
    requireExternalCalibration(88, status);
    if (status.code < 0) return;
    if (session) return kSource.report(status, -224628, 102);
    session = handle = static_cast<nQVSEK100::iCalibrationManager*>(this);
}

void tSimulatedCalibrationManager::closeSession(u32, void*& handle, tStatus2& status)
{
    if (status.code < 0) return;
    if (handle != session) return kSource.report(status, -200112, 168);
    session = handle = nullptr;
    requireExternalCalibration(174, status);
}

void tSimulatedCalibrationManager::copyCalibrationSection(tStatus2& status)
{
    requireExternalCalibration(315, status);
}

void tSimulatedCalibrationManager::setContext(const tCalibrationContext& context, tStatus2& status)
{
    if (status.code < 0) return;
    const i32 step = context.getI32Attribute(nQVSEK110::kAdjustmentStep, status);
    if (status.code < 0) return;
    if (!hasExternalCalibration() || step != static_cast<i32>(record->calibration->simulatedValue))
        kSource.report(status, -200445, 123);
}

void tSimulatedCalibrationManager::collect(const tCalibrationContext& context, tStatus2& status)
{
    constexpr double kAnyVoltage = 0.0;
    if (status.code < 0) return;
    if (isAdjustment(context, status)) return externalCalibrate(kAnyVoltage, status);
    if (status.code >= 0) kSource.report(status, -200445, 142);
}

// ------------------------------------------------------------------------------------------------ records

void tSimulatedCalibrationManager::getCalibrationTime(tSSTimeAbsolute& time, u32, tStatus2&)
{
    time = {};
}
double tSimulatedCalibrationManager::getCalibrationTemperature(u32, tStatus2&)
{
    return 0.0;
}

void tSimulatedCalibrationManager::changePassword(const std::u16string&, const std::u16string& to,
                                                  tStatus2& status)
{
    constexpr std::size_t kLongest = 5;
    const u32 storage = record && record->eeprom ? u32{record->eeprom->contentMap} : 0;
    if (status.code < 0) return;
    if (storage == 3 || storage == 4) return kSource.report(status, -200445, 230); // no board
    if (to.size() > kLongest) kSource.report(status, -200109, 235);
}

void tSimulatedCalibrationManager::getCalibrationText(std::u16string& text, tStatus2& status)
{
    if (status.code >= 0) text.clear();
}
void tSimulatedCalibrationManager::setCalibrationText(const std::u16string&, tStatus2&) {}
u32 tSimulatedCalibrationManager::getCalibrationTextLimit(tStatus2& status)
{
    return status.code < 0 ? 0 : kTextLimit;
}
u32 tSimulatedCalibrationManager::getCalibrationInfoValue(tStatus2& status)
{
    return status.code < 0 || !record || !record->calibration ? 0 : record->calibration->informationValue;
}
}
