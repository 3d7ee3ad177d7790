// What the calibration managers of all boards have in common. The framework binds a manager to its board with
// `initialize`, and can also ask for an external adjustment by its context, as a data collector.
#pragma once

#include "platform/qvbevfp/calibration.h"

struct tDeviceCapabilityRecord;

namespace nQVUJR100 {
class tBaseTARVCalibrationManager : public virtual nQVSEK110::iCalibrationManager,
                                    public virtual nQVSEK110::iCalibrationDataCollector {
public:
    QV_CLASS_ID(tBaseTARVCalibrationManager, nQVSEK110::iCalibrationManager,
                nQVSEK110::iCalibrationDataCollector)

    virtual void attachDevice(const tGUID& device, const tDeviceCapabilityRecord* record, tDriverProxy* board,
                              tStatus2& status) = 0;
    virtual void externalCalibrate(double referenceVoltage, tStatus2& status) = 0;

    void initialize(tDriverProxy* board, tStatus2& status) override;
    tObject* getInterface(const tClass& wanted, tStatus2& status) override; // the data collector
    u32 isSelfCalibrationSupported(tStatus2& status) override;
    void selfCalibrate(tStatus2& status) override; // only reports when it is not supported

    void initializeCollector(tDriverProxy* board, tStatus2& status) override;
    void setContext(const nQVSEK110::tCalibrationContext& context, tStatus2& status) override;
    void getContext(nQVSEK110::tCalibrationContext& context, tStatus2& status) override;
    void collect(const nQVSEK110::tCalibrationContext& context, tStatus2& status) override;
    void clearData(tStatus2& status) override;
    void stamp(u32 section, tStatus2& status) override;
    void store(u32 section, tStatus2& status) override;

protected:
    // Whether a context asks for the external adjustment.
    bool isAdjustment(const nQVSEK110::tCalibrationContext& context, tStatus2& status) const;

    static constexpr u32 kTextLimit = 5; // letters of the calibration text

    const tDeviceCapabilityRecord* record = nullptr;
};
}
