// The task object as the routing library asks for it.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbrqp/tObject.h"
#include "platform/qvkwalp/tStatus2.h"

namespace nQVWEV220 {
class iPrimitiveSettingsManager : public virtual tObject {
public:
    QV_CLASS_ID(iPrimitiveSettingsManager, tObject)
    virtual u32 getHostIdentifier(tStatus2&) = 0; // 0: this machine, always
    virtual void getHostName(tWString& name, tStatus2&) = 0;
};
}
