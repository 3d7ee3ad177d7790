// Sets the reference voltage that a calibration measures.
#pragma once

#include "source/qvtarvp/dravik/referenceVoltage.h"
#include "source/qvtarvr/ao/settings.h"
#include "source/qvtarvr/tActionSupervisor.h"

namespace nQVUJR100 {
class tCalPWMSupervisor final
    : public tActionSupervisor<tCalPWMSupervisor, nQVUJP100::iReferenceVoltagePrimitive, tCalPWMSettings> {
public:
    QV_OBJECT(tCalPWMSupervisor, iPrimitiveSupervisor)
    tCalPWMSupervisor();

    enum tControlCode : u32 { kSetReferenceValue = 256 }; // takes 4 bytes; there is nothing to commit

private:
    static const tAction kActions[];
    void setReferenceValue(iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status);
};
}
