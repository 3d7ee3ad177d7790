#include "source/package/windows/classRows.h"
#include "source/qvsekpr/calibrationManagers/tCalibrationManager.h"
#include "source/qvsekpr/dataCollectors/tDataCollector.h"
#include "source/qvsekpr/dataSuppliers/tBaseDataSupplier.h"
#include "source/qvsekpr/storageStrategies/tPassThroughFormattingStorageStrategy.h"
#include "source/qvsekpr/taskFacades/tCalibrationTaskFacade.h"

namespace {
using namespace nQVSEKPR4UJR100;

constexpr tClassRow kRows[] = {
    concrete<tCalibrationManager>("nQVSEKPR4UJR100::tCalibrationManager"),
    concrete<tDataCollector>("nQVSEKPR4UJR100::tDataCollector"),
    abstract<tBaseDataSupplier>("nQVSEKPR4UJR100::tBaseDataSupplier"),
    concrete<tBaseScalingStorageStrategy>("nQVSEKPR4UJR100::tBaseScalingStorageStrategy"),
    concrete<tPassThroughFormattingStorageStrategy>("nQVSEKPR4UJR100::tPassThroughFormattingStorageStrategy"),
    concrete<tCalibrationTaskFacade>("nQVSEKPR4UJR100::tCalibrationTaskFacade"),
    concrete<tAITaskFacade>("nQVSEKPR4UJR100::tAITaskFacade"),
    concrete<tAOTaskFacade>("nQVSEKPR4UJR100::tAOTaskFacade"),
};
}

constinit const tClassGroup kCalibrationProcedureClasses = kRows;
