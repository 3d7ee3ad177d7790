#include "source/qvtarvr/tBaseTARVCalibrationManager.h"

#include "source/qvtarvr/cal/procedureAttributes.h"
#include "source/qvtarvr/cal/tCalibrationContext.h"
#include "source/qvtarvr/driverRequests.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJR100 {
using namespace nQVSEK110;

static constexpr tErrorSource kSource{"source/qvtarvr/tBaseTARVCalibrationManager"};

void tBaseTARVCalibrationManager::initialize(tDriverProxy* board, tStatus2& status)
{
    if (status.code < 0) return;
    if (!board) return kSource.report(status, -50150, 38);
    record = findCapabilityRecord(queryU32(*board, tDriver::kGetProductID, status), status.code);
    attachDevice(board->getDeviceGUID(status), record, board, status);
}

tObject* tBaseTARVCalibrationManager::getInterface(const tClass& wanted, tStatus2& status)
{
    const bool isCollector = wanted == tClass(&iCalibrationDataCollector::___classID);
    return status.code >= 0 && isCollector ? this : nullptr;
}

u32 tBaseTARVCalibrationManager::isSelfCalibrationSupported(tStatus2& status)
{
    return status.code >= 0 && record && record->calibration ? record->calibration->hasSelfCalibration : 0;
}

void tBaseTARVCalibrationManager::selfCalibrate(tStatus2& status)
{
    if (status.code >= 0 && !isSelfCalibrationSupported(status)) kSource.report(status, -200445, 79);
}

// ------------------------------------------------------------------------------------ as a data collector

bool tBaseTARVCalibrationManager::isAdjustment(const tCalibrationContext& context, tStatus2& status) const
{
    constexpr i32 kExternal = 14830;
    const i32 step = context.getI32Attribute(kAdjustmentStep, status);
    const i32 kind = context.getI32Attribute(kAdjustmentType, status);
    return status.code >= 0 && record && record->calibration &&
           step == static_cast<i32>(record->calibration->adjustmentValue) && kind == kExternal;
}

void tBaseTARVCalibrationManager::collect(const tCalibrationContext& context, tStatus2& status)
{
    if (status.code < 0) return;
    const bool isWanted = isAdjustment(context, status);
    if (status.code >= 0 && !isWanted) return kSource.report(status, -200445, 95);
    const double volts = context.getDoubleAttribute(kReferenceVoltage, status);
    if (status.code >= 0) externalCalibrate(volts, status);
}

// The manager collects nothing that could be kept.
void tBaseTARVCalibrationManager::initializeCollector(tDriverProxy*, tStatus2& status)
{
    kSource.report(status, -50150, 60);
}
void tBaseTARVCalibrationManager::setContext(const tCalibrationContext&, tStatus2& status)
{
    kSource.report(status, -50150, 106);
}
void tBaseTARVCalibrationManager::getContext(tCalibrationContext&, tStatus2& status)
{
    kSource.report(status, -50150, 114);
}
void tBaseTARVCalibrationManager::clearData(tStatus2& status)
{
    kSource.report(status, -50150, 121);
}
void tBaseTARVCalibrationManager::stamp(u32, tStatus2& status)
{
    kSource.report(status, -50150, 127);
}
void tBaseTARVCalibrationManager::store(u32, tStatus2& status)
{
    kSource.report(status, -50150, 133);
}
}
