// Settings and supervisors of stream buffers.
#pragma once

#include "platform/qvbevfp/streams.h"
#include "platform/qvgrop/tStreamBuffer.h"
#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

namespace nQVGROL100 {
// The values are fixed explicitly, so reordering the names does not change what is stored.
// User-mode settings begin with `kYield`.
enum tBehavior : u32 { kYield = 2, kSleep = 3, kPoll = 4 }; // how a reader waits
}
namespace nQVGRORL100 {
// The supervisor interfaces derive virtually because one supervisor implements several of them and
// must still contain a single `iPrimitiveSupervisor`.
class iBufferWriteablePrimitiveSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(iBufferWriteablePrimitiveSupervisor, iPrimitiveSupervisor)
    virtual iBufferWriteable* getBufferWriteable(tStatus2&) = 0;
};
// Besides giving access to the buffer, this interface marks the direction: the DMA coordinator
// treats a stream that has it as output.
class iBufferReadablePrimitiveSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(iBufferReadablePrimitiveSupervisor, iPrimitiveSupervisor)
    virtual iBufferReadable* getBufferReadable(tStatus2&) = 0;
};
// For consumers that need only bytes; the output stream returns the same buffer here as through
// `iBufferReadable`.
class iReadablePrimitiveSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(iReadablePrimitiveSupervisor, iPrimitiveSupervisor)
    virtual nQVHOLQL100::iReadable<u8>* getReadable(tStatus2&) = 0;
};
// What both kernel-mode streams offer to the DMA supervisors of this library.
class iStreamBufferSupervisor : public virtual iPrimitiveSupervisor {
public:
    // The buffer stays the property of the supervisor, so the reference is valid only as long as
    // that lives.
    QV_CLASS_ID(iStreamBufferSupervisor, iPrimitiveSupervisor)
    virtual tStreamBuffer& getStreamBuffer() = 0;
};
}

// The kernel-mode stream owns the buffer; the user-mode stream of the same task sizes it and serves the task.
// Every setter stores the value of its name. Values that no supervisor reads are kept all the same.
namespace nQVGRORL100 {
// Common part of the settings for both modes and both directions. It stays abstract: each concrete
// class names the supervisor that is to serve it.
class tBufferStreamSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tBufferStreamSettings, tPrimitiveSettings)
    virtual std::string getSupervisorClassName() const = 0;
    void setAccessorDeployment(u32 value) { accessorDeployment = value; }
    void setBufferUpdaterDispatcherName(const std::string& value) { bufferUpdaterDispatcherName = value; }
    // To be called once changed ids have been dealt with; until then `requiresModifiedLinks` keeps
    // reporting them.
    void acceptChanges() { linksModified = 0; }

    u32 accessorDeployment = 0;
    std::string bufferUpdaterDispatcherName;

protected:
    // Compares before it stores, so setting the same id again is no change. The flag does not look
    // back: going from 5 to 7 and back to 5 leaves it at 1, although the id is the old one.
    void setLink(u32& link, u32 runtimeID)
    {
        if (link != runtimeID) linksModified = 1;
        link = runtimeID;
    }
    // One flag for all links of an object; it does not tell which id changed.
    u32 linksModified = 0;
};

// What input and output share on the user-mode side: the link to the buffer's owner, and the size
// of the ring.
class tBufferStreamUserModeSettings : public tBufferStreamSettings {
public:
    QV_OBJECT(tBufferStreamUserModeSettings, tBufferStreamSettings)
    void setKernelPrimitiveID(u32 runtimeID) { setLink(kernelPrimitiveID, runtimeID); }
    // Counted in scans, not bytes. A reference-triggered input run may get a larger ring than
    // this.
    void setMainBufferSizeInSampleAggregates(u32 value) { mainBufferSizeInSampleAggregates = value; }
    // The factor between scans and bytes. The user-mode supervisor counts a size of 0 as 1 when it
    // converts between them.
    void setSampleAggregateSizeInBytes(u32 value) { sampleAggregateSizeInBytes = value; }
    void setBehavior(nQVGROL100::tBehavior value) { behavior = value; }
    void setSleepTime(u32 ms) { sleepTime = ms; }
    u32 requiresModifiedLinks() const { return linksModified; } // an id changed since `acceptChanges`

    // The user-mode supervisor looks up the owner of the buffer by this id in `link`, so it has to
    // be set before that.
    u32 kernelPrimitiveID = nQVDOSK100::kNoRuntimeID;
    u32 mainBufferSizeInSampleAggregates = 0;
    u32 sampleAggregateSizeInBytes = 1;
    nQVGROL100::tBehavior behavior = nQVGROL100::kYield;
    u32 sleepTime = 0;
};

// Together the continuous flag, the pre-trigger count and the total choose the kind of run:
// endless, finite, or finite around a reference trigger.
class tBufferInputStreamUserModeSettings : public tBufferStreamUserModeSettings {
public:
    QV_OBJECT(tBufferInputStreamUserModeSettings, tBufferStreamUserModeSettings)
    std::string getSupervisorClassName() const override;
    // Each concrete class clones itself, so a copy made through the base keeps its full type.
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    void setIsContinuous(u32 value) { isContinuous = value; }
    // Has no effect on a reference-triggered run, where the supervisor overwrites in any case.
    void setIsOverwritingInMainBufferAllowed(u32 value) { isOverwritingInMainBufferAllowed = value; }
    // More than 0 in a finite run switches to reference-trigger handling: reads wait for the end,
    // and the ring holds the whole run.
    void setPreReferenceTriggerSampleAggregates(u32 value) { preReferenceTriggerSampleAggregates = value; }
    // Where a plain finite run ends, or how many scans a triggered run keeps for reading. Ignored
    // if the run is continuous.
    void setTotalSampleAggregatesToAcquire(u64 value) { totalSampleAggregatesToAcquire = value; }
    void setSampleAggregatesPerSecond(double value) { sampleAggregatesPerSecond = value; }
    void setMirrorBufferSizeInSampleAggregates(u32 value) { mirrorBufferSizeInSampleAggregates = value; }
    void setIsDAQEventMessagingEnabled(u32 value) { isDAQEventMessagingEnabled = value; }

    u32 isContinuous = 0;
    u32 isOverwritingInMainBufferAllowed = 0;
    u32 preReferenceTriggerSampleAggregates = 0;
    u64 totalSampleAggregatesToAcquire = 0;
    double sampleAggregatesPerSecond = 0;
    u32 mirrorBufferSizeInSampleAggregates = 0;
    u32 isDAQEventMessagingEnabled = 0;
};

class tBufferOutputStreamUserModeSettings : public tBufferStreamUserModeSettings {
public:
    QV_OBJECT(tBufferOutputStreamUserModeSettings, tBufferStreamUserModeSettings)
    std::string getSupervisorClassName() const override;
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    // Reaches the buffer at the commit, so a change after that waits for the next one.
    void setIsRegenerationFromMainBufferAllowed(u32 value) { isRegenerationFromMainBufferAllowed = value; }
    void setUseOnlyOnboardMemory(u32 value) { useOnlyOnboardMemory = value; }
    // This id is a link like the kernel-mode one and raises the same flag, whereas the control
    // code below is a plain value.
    void setSampleAggregatesProducedPrimitiveID(u32 value) { setLink(producedPrimitiveID, value); }
    void setSampleAggregatesProducedControlCode(u32 value) { producedControlCode = value; }
    void setDeviceFIFOTransferRequestConditionInBytes(u32 value) { requestConditionInBytes = value; }

    u32 isRegenerationFromMainBufferAllowed = 0;
    u32 useOnlyOnboardMemory = 0;
    u32 producedPrimitiveID = nQVDOSK100::kNoRuntimeID;
    u32 producedControlCode = 0;
    u32 requestConditionInBytes = 0;
};

// Adds no values of its own, because the user-mode stream sizes the buffer; the class serves to
// name the input supervisor.
class tBufferInputStreamKernelModeSettings : public tBufferStreamSettings {
public:
    QV_OBJECT(tBufferInputStreamKernelModeSettings, tBufferStreamSettings)
    std::string getSupervisorClassName() const override;
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
};

// Differs from the input class in the supervisor it names, and through that in the direction of
// the transfer.
class tBufferOutputStreamKernelModeSettings : public tBufferStreamSettings {
public:
    QV_OBJECT(tBufferOutputStreamKernelModeSettings, tBufferStreamSettings)
    std::string getSupervisorClassName() const override;
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
};
}
