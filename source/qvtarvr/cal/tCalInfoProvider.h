// Tells calibration procedures what the calibration of a board looks like. All that it knows stands in the
// board's capability record.
#pragma once

#include "platform/qvbevfp/calibration.h"
#include "source/qvtarvr/cal/tCalibrationContext.h"
#include "source/qvtarvrlp/tCalInfo.h"

#include <map>

struct tDeviceCapabilityRecord;

namespace nQVUJR100 {
class tCalInfoProvider final : public nQVSEK110::iCalibrationInfoProvider {
public:
    QV_OBJECT(tCalInfoProvider, nQVSEK110::iCalibrationInfoProvider)
    using tCalibrationContext = nQVSEK110::tCalibrationContext;
    using tValuePtr = nQVBIM100::tValuePtr;

    void initialize(u32 productID, tStatus2& status) override;
    void useRecord(const tDeviceCapabilityRecord* record, tStatus2& status);

    void getInfoValue(const tCalibrationContext&, i32 id, tValuePtr& value, tStatus2& status) override;
    void getCollectionContexts(const tCalibrationContext& request, std::vector<tCalibrationContext>& out,
                               tStatus2& status) override;
    void getStorageContexts(u32 section, std::vector<tCalibrationContext>& out, tStatus2& status) override;
    // Empty without an error when there is no place for such data.
    void getCalDataContext(const tCalibrationContext& context, i32 dataType, tCalibrationContext& out,
                           tStatus2& status) override;

private:
    bool isReady(tStatus2& status) const;
    void extend(tCalibrationContext& context, tCalInfoContext by, tStatus2& status);
    const tValuePtr& getValue(const tCalInfoAttribute& attribute, tStatus2& status);

    const tCalInfo* info = nullptr; // null until initialized
    const tDeviceCapabilityRecord* board = nullptr;
    std::map<const tCalInfoAttribute*, tValuePtr> values; // of the attributes that were asked for
};
}
