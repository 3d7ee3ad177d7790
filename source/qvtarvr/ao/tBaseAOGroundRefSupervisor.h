// Lets a task switch the ground reference of the analog outputs.
#pragma once

#include "source/qvtarvp/ao/tBaseAOGroundRefPrimitive.h"
#include "source/qvtarvr/ao/tAOGroundRefSettings.h"
#include "source/qvtarvr/tActionSupervisor.h"

namespace nQVUJR100 {
// Offers a task three requests on top of the usual actions: enable the ground reference, disable
// it, and ask for its state. The action table leads each request to its private method.
class tBaseAOGroundRefSupervisor final
    : public tActionSupervisor<tBaseAOGroundRefSupervisor, nQVUJP100::tBaseAOGroundRefPrimitive,
                               tAOGroundRefSettings> {
public:
    QV_OBJECT(tBaseAOGroundRefSupervisor, iPrimitiveSupervisor)
    tBaseAOGroundRefSupervisor();

    using enum tAOGroundRefSettings::tControlCode;

private:
    static const tAction kActions[];
    void enable(tStatus2& status);
    void disable(tStatus2& status);
    void writeEnabled(iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status);
    // The line goes into the error report and tells the three callers apart.
    bool isSwitchable(u32 line, tStatus2& status) const;
};
}
