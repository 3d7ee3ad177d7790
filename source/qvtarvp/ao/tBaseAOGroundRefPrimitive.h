// Switches the ground reference of the analog outputs.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class tDravikBus;

class tBaseAOGroundRefPrimitive {
public:
    tBaseAOGroundRefPrimitive(tDravikBus& bus, tStatus2& status);
    void enableGroundRef(tStatus2& status);
    void disableGroundRef(tStatus2& status);
    u32 getGroundRef() const; // 1: on

private:
    void switchReference(u32 on, tStatus2& status);

    nQVUJRLP100::nDravik::tDravik& chip;
};
}
