// Converts collected coefficients to the form in which a board stores them. This class only passes the work
// to a delegate, which each context names; the delegates derive from it.
#pragma once

#include "platform/qvbevfp/calibration.h"
#include "source/qvsekpr/tBoardConnection.h"

#include <map>

namespace nQVSEKPR4UJR100 {
class tBaseScalingStorageStrategy : public nQVSEK110::iCalibrationStorageStrategy {
public:
    QV_OBJECT(tBaseScalingStorageStrategy, nQVSEK110::iCalibrationStorageStrategy)
    using tCalibrationContext = nQVSEK110::tCalibrationContext;
    using tCalibrationDataMap = nQVSEK110::tCalibrationDataMap;

    void initialize(tDriverProxy* device, tStatus2& status) override;
    u32 query(tStatus2&) override { return 0; }
    void storeData(const tCalibrationContext& context, tCalibrationDataMap& data,
                   nQVSEK110::iCalibrationStorage* to, tStatus2& status) override;

    virtual void setOwner(tBaseScalingStorageStrategy* owner, tStatus2& status); // for delegates only
    virtual void getCoefficients(const tCalibrationContext& context, tCalibrationDataMap& data,
                                 std::vector<double>& coefficients, tStatus2& status);

protected:
    // By the polynomial of the context.
    static double scale(double value, const tCalibrationContext& context, tStatus2& status);
    // As the type that the context names. Integers keep the low bits of the whole part.
    static nQVBIM100::tValuePtr format(double value, const tCalibrationContext& context, tStatus2& status);

private:
    tBaseScalingStorageStrategy* findDelegate(const tCalibrationContext& context, tStatus2& status);

    tBoardConnection board;
    std::map<tWString, std::unique_ptr<tBaseScalingStorageStrategy>> delegates; // by class name
};
}
