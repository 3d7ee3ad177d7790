// A driven board, and on it what its calibration is made of. Converters are a little off from the start, as
// real ones are.
#pragma once

#include "includes/qvhavr/createAs.h"
#include "source/qvtarvr/cal/calibrators/tPelraCalBoardCalibrator.h"
#include "source/qvtarvr/cal/managers/tAIRuntimeManager.h"
#include "source/qvtarvr/cal/managers/tAORuntimeManager.h"
#include "source/qvtarvr/cal/managers/tCalPWMRuntimeManager.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "source/qvtarvr/driverRequests.h"
#include "tests/support/tDrivenBoard.h"

struct tCalibrationBench : tDrivenBoard {
    explicit tCalibrationBench(const tModel& model) : tDrivenBoard(model)
    {
        board.logsWrites = board.recordsOutputs = false;
        board.faults.adcGainError = 0.004;
        board.faults.adcOffset = 0.002;
        if (model.ao != tModel::kPWM) board.faults.adcCubic = 0.003; // that model is taken for a straight one
        ai.setSampleSizeInBytes(record.ai->samples->sampleSize, status);
        eeprom.open(&driver, status);
        eeprom.connect(status);
        selectSection(nQVUJP100::kSelfCalibrationSection);
        calibrator->initialize(&eeprom, &ai, &ao, &pwm, &library, &record, &driver, status);
        EXPECT_EQ(status.code, 0) << status.getFile() << ' ' << status.getLine();
    }

    void selectSection(u32 section) { eeprom.selectSection(section, status); }
    i32 takeCode() // and go on without an error
    {
        const i32 code = status.code;
        status.clear();
        return code;
    }

    tStatus2 status;
    nQVDOSK120::tDriverProxy driver{kDevice, status};
    const tDeviceCapabilityRecord& record = *findCapabilityRecord(
        nQVUJR100::queryU32(driver, nQVUJR100::tDriver::kGetProductID, status), status.code);
    nQVUJR100::tTARVEEPROMRuntimeManager eeprom;
    nQVUJR100::tAIRuntimeManager ai{driver, record, status};
    nQVUJR100::tAORuntimeManager ao{"", kDevice, record, status};
    nQVUJR100::tCalPWMRuntimeManager pwm{"", kDevice, record, status};
    nQVUJR100::tPelraCalSWCalibrationLib library;
    const std::unique_ptr<nQVUJR100::tPelraCalBoardCalibrator> calibrator =
        createAs<nQVUJR100::tPelraCalBoardCalibrator>(record.calibration->boardCalibratorClass, status);
};
