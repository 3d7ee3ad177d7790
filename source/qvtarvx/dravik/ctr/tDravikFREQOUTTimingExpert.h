// Answers the timing attributes of a frequency output.
#pragma once

#include "platform/qvbevfp/iDeviceExpert.h"

namespace nQVUJX100 {
// Gives access to timing attributes that live in a manager owned elsewhere; initialize must come
// first, and the manager must outlive this object.
struct tDravikCtrAttributeManager;

class tDravikFREQOUTTimingExpert final : public nQVJUV200::iTimingExpert {
public:
    QV_OBJECT(tDravikFREQOUTTimingExpert, nQVJUV200::iTimingExpert)
    void initialize(tDravikCtrAttributeManager& newManager) { manager = &newManager; }

    iAttribute* getAttribute(i32 id, tStatus2& status) override;
    void exportUserDesiredValues(iObjectWriter& writer, tStatus2& status) override;

private:
    tDravikCtrAttributeManager* manager = nullptr; // the device expert's
};
}
