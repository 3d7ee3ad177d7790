// Base of the framework's own supervisors.
#pragma once

#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvoskp/tControlOperation.h"

namespace nQVDOSK100 {
// Takes every step and the codes 1 to 4 without doing anything: derived classes override what they need.
class tPlainSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(tPlainSupervisor, iPrimitiveSupervisor)
    void initialize(const iPrimitiveSettings& settings, iRuntimeFacade* runtime, tStatus2& status) override
    {
        facade = runtime;
        deploy(settings, status);
    }
    void deploy(const iPrimitiveSettings&, tStatus2&) override {}
    void link(iPrimitiveSupervisorMap*, tStatus2&) override {}
    void reserveResource(tStatus2&) override {}
    void linkResource(tStatus2&) override {}
    void unlinkResource(tStatus2&) override {}
    void releaseResource(tStatus2&) override {}
    void unlink(tStatus2&) override {}
    void control(u32 code, iControlParameterBlock*, iControlParameterBlock*, tStatus2& status) override
    {
        if (status.code >= 0 && (code < kCommit || code > kUncommit)) status.code = -50256;
    }
    void requestCancel(tStatus2&) override {}
    void commitCancel(tStatus2&) override {}

protected:
    // Copies the settings when they are of the wanted class.
    template <class T> static void take(T& own, const iPrimitiveSettings& given, tStatus2& status)
    {
        const T* const settings = nQVBRQ100::strictCast<T>(&given, status.code);
        if (settings) allocating(status.code, [&] { own = *settings; });
    }
    template <class T> static T* find(iPrimitiveSupervisorMap* map, u32 runtimeID, tStatus2& status)
    {
        if (status.code < 0) return nullptr;
        return nQVBRQ100::strictCast<T>(map->getSupervisor(runtimeID, status), status.code);
    }

    iRuntimeFacade* facade = nullptr;
};
}
