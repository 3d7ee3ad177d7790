// Settings and supervisors of stream buffers.
#pragma once

#include "platform/qvbevfp/streams.h"
#include "platform/qvgrop/tStreamBuffer.h"
#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

namespace nQVGRORL100 {
class iBufferWriteablePrimitiveSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(iBufferWriteablePrimitiveSupervisor, iPrimitiveSupervisor)
    virtual iBufferWriteable* getBufferWriteable(tStatus2&) = 0;
};
class iBufferReadablePrimitiveSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(iBufferReadablePrimitiveSupervisor, iPrimitiveSupervisor)
    virtual iBufferReadable* getBufferReadable(tStatus2&) = 0;
};
class iReadablePrimitiveSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(iReadablePrimitiveSupervisor, iPrimitiveSupervisor)
    virtual nQVHOLQL100::iReadable<u8>* getReadable(tStatus2&) = 0;
};
// What both kernel-mode streams offer to the DMA supervisors of this library.
class iStreamBufferSupervisor : public virtual iPrimitiveSupervisor {
public:
    QV_CLASS_ID(iStreamBufferSupervisor, iPrimitiveSupervisor)
    virtual tStreamBuffer& getStreamBuffer() = 0;
};
}

// The kernel-mode stream owns the buffer; the user-mode stream of the same task sizes it and serves the task.
// Every setter stores the value of its name. Values that no supervisor reads are kept all the same.
namespace nQVGRORL100 {
class tBufferStreamSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tBufferStreamSettings, tPrimitiveSettings)
    virtual std::string getSupervisorClassName() const = 0;
};

class tBufferStreamUserModeSettings : public tBufferStreamSettings {
public:
    QV_OBJECT(tBufferStreamUserModeSettings, tBufferStreamSettings)
    void setKernelPrimitiveID(u32 runtimeID) { kernelPrimitiveID = runtimeID; }
    void setMainBufferSizeInSampleAggregates(u32 value) { mainBufferSizeInSampleAggregates = value; }
    void setSampleAggregateSizeInBytes(u32 value) { sampleAggregateSizeInBytes = value; }

    u32 kernelPrimitiveID = nQVDOSK100::kNoRuntimeID;
    u32 mainBufferSizeInSampleAggregates = 0;
    u32 sampleAggregateSizeInBytes = 1;
};

class tBufferInputStreamUserModeSettings : public tBufferStreamUserModeSettings {
public:
    QV_OBJECT(tBufferInputStreamUserModeSettings, tBufferStreamUserModeSettings)
    std::string getSupervisorClassName() const override;
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    void setIsContinuous(u32 value) { isContinuous = value; }
    void setIsOverwritingInMainBufferAllowed(u32 value) { isOverwritingInMainBufferAllowed = value; }
    void setPreReferenceTriggerSampleAggregates(u32 value) { preReferenceTriggerSampleAggregates = value; }
    void setTotalSampleAggregatesToAcquire(u64 value) { totalSampleAggregatesToAcquire = value; }
    void setSampleAggregatesPerSecond(double value) { sampleAggregatesPerSecond = value; }

    u32 isContinuous = 0;
    u32 isOverwritingInMainBufferAllowed = 0;
    u32 preReferenceTriggerSampleAggregates = 0;
    u64 totalSampleAggregatesToAcquire = 0;
    double sampleAggregatesPerSecond = 0;
};

class tBufferOutputStreamUserModeSettings : public tBufferStreamUserModeSettings {
public:
    QV_OBJECT(tBufferOutputStreamUserModeSettings, tBufferStreamUserModeSettings)
    std::string getSupervisorClassName() const override;
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    void setIsRegenerationFromMainBufferAllowed(u32 value) { isRegenerationFromMainBufferAllowed = value; }

    u32 isRegenerationFromMainBufferAllowed = 0;
};

class tBufferInputStreamKernelModeSettings : public tBufferStreamSettings {
public:
    QV_OBJECT(tBufferInputStreamKernelModeSettings, tBufferStreamSettings)
    std::string getSupervisorClassName() const override;
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
};

class tBufferOutputStreamKernelModeSettings : public tBufferStreamSettings {
public:
    QV_OBJECT(tBufferOutputStreamKernelModeSettings, tBufferStreamSettings)
    std::string getSupervisorClassName() const override;
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
};
}
