// What a calibration has measured, by context. An entry is found by a part of its context.
#pragma once

#include "platform/qvbrqp/tObject.h"
#include "source/qvtarvr/cal/tCalibrationContext.h"

namespace nQVSEK110 {
class tCalibrationDataMap : public virtual tObject {
public:
    QV_OBJECT(tCalibrationDataMap, tObject)
    using tValues = std::vector<nQVBIM100::tValuePtr>;

    // All of them mean the first entry whose context contains the given one, even when a later one is equal
    // to it. False without an error when there is none.
    bool getValues(const tCalibrationContext& context, tValues& values, tStatus2& status) const;
    void setValues(const tCalibrationContext& context, const tValues& values, tStatus2& status);
    void eraseEntry(const tCalibrationContext& context, tStatus2& status);
    void clearEntries(tStatus2& status);

    // What of a context tells one entry from another. Empty on an error.
    static tCalibrationContext makeDataMapKey(const tCalibrationContext& context, tStatus2& status);
    bool getValuesForKey(const tCalibrationContext& context, tValues& values, tStatus2& status) const;

private:
    using tEntries = std::map<tCalibrationContext, tValues>;
    tEntries::const_iterator findEntry(const tCalibrationContext& context, tStatus2& status) const;

    tEntries entries;
};
}
