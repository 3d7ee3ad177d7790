// The general supervisor of static digital lines.
#pragma once

#include "platform/qvfawp/iImmedDigPrim.h"
#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvoskp/resourceIdentifiers.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

namespace nQVFAW110 {
struct tImmedDigLines {
    using enum nQVFIP100::iImmedDigPrim::tLineMode;

    nQVDOSK100::tGeneralIdentifier identifier;
    u32 lineMode = kInput;
    u32 lineMask = 0;
    u32 enabledLines = 0; // those that drive: none of an input
    u32 initialValueMask = 0, initialValues = 0;
    u32 readMask = 0; // output lines that keep their present level at commit
    u32 skip = 0;     // commit touches no line
};
class tImmedDigSettings : public tPrimitiveSettings, public tImmedDigLines {
public:
    QV_OBJECT(tImmedDigSettings, tPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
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
// Reserves the lines of a task and sets their direction and first levels. Supervisors of boards extend it.
class tImmedDigSup : public nQVFAW100::iImmedDigPrimSup,
                     public iPrimitiveSupervisor,
                     protected tImmedDigLines {
public:
    QV_OBJECT(tImmedDigSup, nQVFAW100::iImmedDigPrimSup, iPrimitiveSupervisor)
    enum tControlCode : u32 { kReleaseLines = 256, kDriveLines = 257 }; // input block: the lines, u32

    nQVFIP100::iImmedDigPrim* getImmedDigPrimPtr(tStatus2&) override { return primitive; }
    u32 getLineMask() const override { return lineMask; }

    void initialize(const iPrimitiveSettings&, iRuntimeFacade*, tStatus2&) override;
    void deploy(const iPrimitiveSettings&, tStatus2&) override;
    void link(nQVDOSK100::iPrimitiveSupervisorMap*, tStatus2&) override {}
    void reserveResource(tStatus2&) override;
    void linkResource(tStatus2&) override {}
    void unlinkResource(tStatus2&) override {}
    void releaseResource(tStatus2&) override;
    void unlink(tStatus2&) override {}
    void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2&) override;
    void requestCancel(tStatus2&) override {}
    void commitCancel(tStatus2&) override;

protected:
    enum tState : u32 { kInitialised = 1, kReserved = 2, kCommitted = 3 };

    u32 state = 0;
    nQVFIP100::iImmedDigPrim* primitive = nullptr;
    iRuntimeFacade* facade = nullptr;

private:
    void commit(tStatus2&);
    void setInitialLevels(tStatus2&);
    void setEnabled(bool drive, iControlParameterBlock* lines, tStatus2&);
};
}
