#include "source/package/windows/classRows.h"
#include "source/qvtarvr/cal/calibrators/tPelraCalBoardCalibrator.h"
#include "source/qvtarvr/cal/calibrators/tPelraCalHOLQLoader.h"
#include "source/qvtarvr/cal/managers/tPelraCalCalibrationManager.h"
#include "source/qvtarvr/cal/managers/tSimulatedCalibrationManager.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "source/qvtarvr/cal/tCalInfoProvider.h"
#include "source/qvtarvr/cal/tCalibrationDataMap.h"
#include "source/qvtarvr/cal/tLM50CalibrationTemperature.h"
#include "source/qvtarvr/dravik/zevra/cal/calibrators/tUJBoardCalibrator.h"
#include "source/qvtarvr/tRemotingCalibrationManager.h"
#include "source/qvtarvr/tRemotingCalibrationManagerSupervisor.h"

namespace {
constexpr tClassRow kRows[] = {
    abstract<nQVUJR100::tBaseTARVCalibrationManager>("nQVUJR100::tBaseTARVCalibrationManager"),
    concrete<nQVUJR100::tPelraCalCalibrationManager>("nQVUJR100::tPelraCalCalibrationManager"),
    concrete<nQVUJR100::tSimulatedCalibrationManager>("nQVUJR100::tSimulatedCalibrationManager"),
    concrete<nQVSEK110::tCalibrationDataMap>("nQVSEK110::tCalibrationDataMap"),
    concrete<nQVUJR100::tTARVEEPROMRuntimeManager>("nQVUJR100::tTARVEEPROMRuntimeManager"),
    abstract<nQVUJR100::iHOLQCalBlobUpdater>("nQVUJR100::iHOLQCalBlobUpdater"),
    concrete<nQVUJR100::tPelraCalHOLQLoader>("nQVUJR100::tPelraCalHOLQLoader"),
    abstract<nQVUJR100::iPelraCalBoardCalibrator>("nQVUJR100::iPelraCalBoardCalibrator"),
    concrete<nQVUJR100::tPelraCalBoardCalibrator>("nQVUJR100::tPelraCalBoardCalibrator"),
    concrete<nQVUJR100::tUJBasicBoardCalibrator>("nQVUJR100::tUJBasicBoardCalibrator"),
    concrete<nQVUJR100::tUJGoodBoardCalibrator>("nQVUJR100::tUJGoodBoardCalibrator"),
    concrete<nQVUJR100::tUJBetterBoardCalibrator>("nQVUJR100::tUJBetterBoardCalibrator"),
    concrete<nQVUJR100::tUJBestBoardCalibrator>("nQVUJR100::tUJBestBoardCalibrator"),
    concrete<nQVUJR100::tLM50CalibrationTemperature>("nQVUJR100::tLM50CalibrationTemperature"),
    concrete<nQVUJR100::tCalInfoProvider>("nQVUJR100::tCalInfoProvider"),
    concrete<nQVUJR100::tRemotingCalibrationManager>("nQVUJR100::tRemotingCalibrationManager"),
    concrete<nQVUJR100::tRemotingCalibrationManagerSupervisor>(
        "nQVUJR100::tRemotingCalibrationManagerSupervisor"),
};
}

constinit const tClassGroup kCalibrationClasses = kRows;
