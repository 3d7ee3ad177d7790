// Gathers what a calibration measures, and stores it:
//
//     collector->setContext(context, status);
//     collector->collect(adjustment, status); // by the suppliers that the info provider names
//     collector->stamp(section, status);      // with time and temperature
//     collector->store(section, status);
#pragma once

#include "platform/qvbevfp/calibration.h"
#include "source/qvsekpr/tBoardConnection.h"
#include "source/qvsekpr/tNamedObject.h"
#include "source/qvtarvr/cal/tCalibrationDataMap.h"

namespace nQVSEKPR4UJR100 {
class tDataCollector final : public nQVSEK110::iCalibrationDataCollector {
public:
    QV_OBJECT(tDataCollector, nQVSEK110::iCalibrationDataCollector)
    using tCalibrationContext = nQVSEK110::tCalibrationContext;

    void initializeCollector(tDriverProxy* device, tStatus2& status) override;
    tObject* getInterface(const tClass& wanted, tStatus2& status) override; // the data
    void setContext(const tCalibrationContext& newContext, tStatus2& status) override;
    void getContext(tCalibrationContext& out, tStatus2& status) override;
    void collect(const tCalibrationContext& given, tStatus2& status) override;
    void clearData(tStatus2& status) override;
    void stamp(u32 section, tStatus2& status) override; // once until it is stored
    void store(u32 section, tStatus2& status) override;

private:
    using tStrategy = tNamedObject<nQVSEK110::iCalibrationStorageStrategy>;
    struct tStamps { // where the data has them
        tCalibrationContext time, temperature;
    };

    const tStamps& getStamps(u32 section) const;
    bool isStamped(const tCalibrationContext& stamp, tStatus2& status) const;
    void stampTime(const tCalibrationContext& stamp, tStatus2& status);
    void stampTemperature(const tCalibrationContext& stamp, tStatus2& status);
    void storeSection(u32 section, tStatus2& status);
    void storeContext(const tCalibrationContext& context, tStrategy& strategy, tStatus2& status);

    tBoardConnection board;
    nQVSEK110::iCalibrationInfoProvider* info = nullptr;
    nQVSEK110::iCalibrationStorage* storage = nullptr;
    tNamedObject<nQVSEK110::iCalibrationDataSupplier> supplier;
    tStamps selfCalibration, externalCalibration;
    tCalibrationContext context; // of all that is collected
    nQVSEK110::tCalibrationDataMap data;
    bool hasCollected = false; // since it was cleared
};
}
