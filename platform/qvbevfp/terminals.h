// Through which supervisor the data of a task pass, and in what form.
#pragma once

#include "platform/qvbevfp/names.h"
#include "platform/qvvoskp/tControlOperation.h"
#include "platform/qvvoskp/tEnvironmentID.h"

namespace nQVFENQ200 {
// Has no content; the virtual destructor lets the factory delete each kind through this type.
class iStreamFlavor { // a marker
public:
    virtual ~iStreamFlavor() = default;
};
class iBufferInputStreamFlavor : public iStreamFlavor {
public:
    // kNoReferenceTrigger, kOneReferenceTrigger or kOnboardMemoryTrigger
    virtual void setReferenceTriggerCode(u32 code, tStatus2& status) = 0;
};
// The caller owns what a create method returns, which is null on an error, and gives it back to
// destroyStreamFlavor. Terminals do not do that.
struct tStreamFlavorFactory {
    static iStreamFlavor* createInputStreamFlavor(tStatus2&);
    static iStreamFlavor* createOutputStreamFlavor(tStatus2&);
    static iStreamFlavor* createBufferInputStreamFlavor(tStatus2&); // is an iBufferInputStreamFlavor
    static iStreamFlavor* createBufferOutputStreamFlavor(tStatus2&);
    static void destroyStreamFlavor(iStreamFlavor* flavor, tStatus2&); // accepts null
};

// Copies share one flavour, so it must outlive them all. Setting another pointer does not delete
// the one before.
class tTerminal { // a value; borrows its flavour
public:
    const tEnvironmentID& getEnvironment() const { return environment; }
    void setEnvironment(const tEnvironmentID& value) { environment = value; }
    u32 getRawDataWidth() const { return rawDataWidth; }
    void setRawDataWidth(u32 bytesPerScan) { rawDataWidth = bytesPerScan; }
    u32 getPrimitiveID() const { return primitiveID; }
    void setPrimitiveID(u32 runtimeID) { primitiveID = runtimeID; }
    iStreamFlavor* getStreamFlavorPtr() const { return streamFlavor; }
    void setStreamFlavorPtr(iStreamFlavor* flavor) { streamFlavor = flavor; }
    u32 getMaskingEnabled() const { return maskingEnabled; }
    void setMaskingEnabled(u32 value) { maskingEnabled = value; }

private:
    tEnvironmentID environment;
    u32 rawDataWidth = 0;
    // Stays so until an ID is set; by that ID tTask::findData looks up the supervisor for the
    // data.
    u32 primitiveID = nQVDOSK100::kNoRuntimeID;
    iStreamFlavor* streamFlavor = nullptr;
    u32 maskingEnabled = 0;
};

// Tells a task which terminals its data pass. tTask::findData clears what it had, asks the board
// for this interface and adds each terminal received.
class iTerminalProviderExpert : public virtual tObject {
public:
    QV_CLASS_ID(iTerminalProviderExpert, tObject)
    virtual void getStreamTerminals(iItemAdder<tTerminal>& to, u32& changed, tStatus2& status) = 0;
};
}
