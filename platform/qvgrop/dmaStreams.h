// Settings and supervisors of DMA channels and coordinators.
#pragma once

#include "platform/qvgrop/tDMATransferCoordinator.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

namespace nQVGRODR100 {
class tDMAConfigParamBlock { // a value
public:
    void set(u32 key, u32 value, tStatus2&);
    void setEnumerated(u32 key, u32 value, tStatus2&); // a key space of its own
};
class tDMATapPrimitiveSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tDMATapPrimitiveSettings, tPrimitiveSettings)
    std::string getSupervisorClassName() const; // "nQVGRODR100::tDMATapPrimitiveSupervisor"
    void setDeviceGUID(const tGUID&);
    void setConfigParamBlock(const tDMAConfigParamBlock&);
};
class tDMATransferCoordinatorPrimitiveSettingsEx : public tPrimitiveSettings {
public:
    QV_OBJECT(tDMATransferCoordinatorPrimitiveSettingsEx, tPrimitiveSettings)
    std::string getSupervisorClassName() const; // "nQVGRODR100::tDMATransferCoordinatorPrimitiveSupervisor"
    void setRuntimeBufferStreamKernelModePrimitiveID(u32);
    void setRuntimeDMATapPrimitiveID(u32);
    void setDeviceGUID(const tGUID&);
    void setSampleAggregateSizeInBytes(u32);
    void setPageLockedBufferSizeInSampleAggregates(u32);
    void setThresholdInSampleAggregates(u32);
    void setTotalSampleAggregatesToTransfer(u64);
    void setIsContinuous(u32);
    void setIsOverTransferInPageLockedBufferAllowed(u32);
    void setObserveSampleAggregatesTransferredEvents(u32);
    void setObserveTransferCompleteEvents(u32);
    void setObserveErrorEvents(u32);
    void setObservePauseEvents(u32);
    void setBufferCoordinatorToUse(u32);
    void acceptChanges();
};
}
