// Reference voltages that a pulse width sets. Values are those of the chip's registers; an unchanged one is
// not written again, and callers flush posted writes.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class iReferenceVoltagePrimitive {
public:
    virtual ~iReferenceVoltagePrimitive() = default;
    virtual void setReferenceValue(u32 value, tStatus2& status) = 0;
};

// The voltage that the calibration measures.
class tDravikCalibrationPWMPrimitive final : public iReferenceVoltagePrimitive {
public:
    explicit tDravikCalibrationPWMPrimitive(nQVUJRLP100::nDravik::tDravik& chip) : chip(chip) {}
    void setReferenceValue(u32 value, tStatus2& status) override;

private:
    nQVUJRLP100::nDravik::tDravik& chip;
};

// One of the two levels of the analog trigger.
class tDravikGeneralPWMPrimitive final : public iReferenceVoltagePrimitive {
public:
    tDravikGeneralPWMPrimitive(nQVUJRLP100::nDravik::tDravik& chip, u32 index) : chip(chip), index(index) {}
    void setReferenceValue(u32 value, tStatus2& status) override;

private:
    nQVUJRLP100::nDravik::tDravik& chip;
    const u32 index;
};
}
