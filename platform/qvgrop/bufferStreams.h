// Settings and supervisors of stream buffers.
#pragma once

#include "platform/qvbevfp/streams.h"
#include "platform/qvgrop/tStreamBuffer.h"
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
}

namespace nQVGROL100 {
enum tBehavior : u32 { kYield = 2, kSleep = 3, kPoll = 4 };
}
namespace nQVGRORL100 {
class tBufferStreamSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tBufferStreamSettings, tPrimitiveSettings)
    virtual std::string getSupervisorClassName() const = 0;
    void setAccessorDeployment(u32);
    void setBufferUpdaterDispatcherName(const std::string&);
    void acceptChanges();
};
class tBufferStreamUserModeSettings : public tBufferStreamSettings {
public:
    QV_OBJECT(tBufferStreamUserModeSettings, tBufferStreamSettings)
    void setKernelPrimitiveID(u32);
    void setMainBufferSizeInSampleAggregates(u32);
    void setSampleAggregateSizeInBytes(u32);
    void setBehavior(nQVGROL100::tBehavior);
    void setSleepTime(u32 ms);
    u32 requiresModifiedLinks() const; // 1 when an id changed since acceptChanges
};
class tBufferInputStreamUserModeSettings : public tBufferStreamUserModeSettings {
public:
    QV_OBJECT(tBufferInputStreamUserModeSettings, tBufferStreamUserModeSettings)
    void setMirrorBufferSizeInSampleAggregates(u32);
    void setIsContinuous(u32);
    void setIsOverwritingInMainBufferAllowed(u32);
    void setPreReferenceTriggerSampleAggregates(u32);
    void setTotalSampleAggregatesToAcquire(u64);
    void setSampleAggregatesPerSecond(double);
    void setIsDAQEventMessagingEnabled(u32);
};
class tBufferOutputStreamUserModeSettings : public tBufferStreamUserModeSettings {
public:
    QV_OBJECT(tBufferOutputStreamUserModeSettings, tBufferStreamUserModeSettings)
    void setIsRegenerationFromMainBufferAllowed(u32);
    void setUseOnlyOnboardMemory(u32);
    void setSampleAggregatesProducedPrimitiveID(u32);
    void setSampleAggregatesProducedControlCode(u32);
    void setDeviceFIFOTransferRequestConditionInBytes(u32);
};
class tBufferInputStreamKernelModeSettings : public tBufferStreamSettings {
public:
    QV_OBJECT(tBufferInputStreamKernelModeSettings, tBufferStreamSettings)
};
class tBufferOutputStreamKernelModeSettings : public tBufferStreamSettings {
public:
    QV_OBJECT(tBufferOutputStreamKernelModeSettings, tBufferStreamSettings)
};
}
