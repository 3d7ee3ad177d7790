// Says which measurement a piece of calibration data belongs to: a few attributes with their values.
//
//     nQVSEK110::tCalibrationContext context;
//     context.setI32Attribute(kAdjustmentType, 14830, status);
//     const double volts = context.getDoubleAttribute(kReferenceVoltage, status); // missing: -50150
#pragma once

#include "platform/qvbevfp/tValue.h"

#include <map>

namespace nQVSEK110 {
class tCalibrationContext {
public:
    using tValuePtr = nQVBIM100::tValuePtr;

    void assign(const tCalibrationContext& other, tStatus2& status);
    void clear(tStatus2& status);

    void setAttribute(i32 id, const tValuePtr& value, tStatus2& status); // in place of the one before
    void setI32Attribute(i32 id, i32 value, tStatus2& status);
    void setAttributes(const tCalibrationContext& other, tStatus2& status); // all that the other one has

    // False without an error when there is none.
    bool findAttribute(i32 id, tValuePtr& value, tStatus2& status) const;
    bool findI32Attribute(i32 id, i32& value, tStatus2& status) const;

    // Any number converts to any other. An attribute that is missing: -50150, and -1, 0, 0.0, no text or an
    // untouched vector.
    i32 getI32Attribute(i32 id, tStatus2& status) const;
    u32 getU32Attribute(i32 id, tStatus2& status) const;
    double getDoubleAttribute(i32 id, tStatus2& status) const;
    void getDoubleVectorAttribute(i32 id, std::vector<double>& values, tStatus2& status) const;
    tWString getWStringAttribute(i32 id, tStatus2& status) const;

    // Every attribute of the other one is here, with an equal value.
    bool contains(const tCalibrationContext& other, tStatus2& status) const;

    // The order of keys: the one with fewer attributes first, then the one with the larger id at the first
    // difference, then by value.
    friend bool operator<(const tCalibrationContext& a, const tCalibrationContext& b);

private:
    template <class T> T get(i32 id, T missing, u32 line, tStatus2& status) const;

    std::map<i32, tValuePtr> attributes;
};
}
