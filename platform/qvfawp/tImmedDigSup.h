// The general supervisor of static digital lines.
#pragma once

#include "platform/qvfawp/iImmedDigPrim.h"
#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvoskp/resourceIdentifiers.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

namespace nQVFAW110 {
class tImmedDigSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tImmedDigSettings, tPrimitiveSettings)
    nQVDOSK100::tGeneralIdentifier identifier;
    u32 lineMode = 0, lineMask = 0;
    u32 enabledLines = 0, initialValueMask = 0, initialValues = 0;
    u32 readMask = 0, skip = 0;
};
}

namespace nQVFAW100 {
class iImmedDigPrimSup : public virtual tObject {
public:
    QV_CLASS_ID(iImmedDigPrimSup, tObject)
    virtual nQVFIP100::iImmedDigPrim* getImmedDigPrimPtr(tStatus2&) = 0; // null while nothing is reserved
    virtual u32 getLineMask() const = 0;
};
}
namespace nQVFAW110 {
class tImmedDigSup : public nQVFAW100::iImmedDigPrimSup, public iPrimitiveSupervisor {
public:
    QV_OBJECT(tImmedDigSup, nQVFAW100::iImmedDigPrimSup, iPrimitiveSupervisor)

protected:
    u32 state = 0; // 1 initialised, 2 reserved, 3 committed
    nQVFIP100::iImmedDigPrim* primitive = nullptr;
    nQVDOSK100::tGeneralIdentifier identifier; // and the words of tImmedDigSettings, by the same names
    iRuntimeFacade* facade = nullptr;
    u32 lineMode, lineMask, enabledLines, initialValueMask, initialValues, readMask, skip;
};
}
