// What a task offers to experts.
#pragma once

#include "platform/qvbevfp/names.h"
#include "platform/qvvoskp/tControlOperation.h"
#include "platform/qvvoskp/tEnvironmentID.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

namespace nQVJUV200 {
class iTaskFacade : public virtual tObject {
public:
    QV_CLASS_ID(iTaskFacade, tObject)
    virtual u32 allocateRuntimeID(tStatus2& status) = 0;         // never 0xFFFFFFFF
    // Differs from remove in tTask: it ignores the status and an unknown number, so that it also
    // works while cleaning up after a failure.
    virtual void releaseRuntimeID(u32 id, tStatus2& status) = 0; // always
    virtual void add(const iPrimitiveSettings& settings, const std::string& supervisorClass,
                     const tEnvironmentID& where, tStatus2& status) = 0;
    // In tTask it does nothing after a failure and reports -50004 for a number that it does not
    // know.
    virtual void remove(u32 id, const tEnvironmentID& where, tStatus2& status) = 0;
    virtual void modify(const iPrimitiveSettings& settings, const tEnvironmentID& where, u32 linksChanged,
                        tStatus2& status) = 0;
    // A failed status gives 0 as well, so 0 alone does not prove that the task stands still.
    virtual u32 isRunning(tStatus2& status) = 0;
    virtual u32 isDeployed(tStatus2& status) = 0;
    virtual void control(const tControlOperation& operation, iControlParameterBlock* in,
                         iControlParameterBlock* out, tStatus2& status) = 0;
};
}
