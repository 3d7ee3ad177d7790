// Settings of the supervisors that lend a DMA channel and move data over it.
#pragma once

#include "platform/qvgrop/tDMATransferCoordinator.h"
#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

#include <map>

// Every setter stores the value of its name. Values that no supervisor reads are kept all the same.
namespace nQVGRODR100 {
class tDMAConfigParamBlock { // a value
public:
    void set(u32 key, u32 value, tStatus2&);
    void setEnumerated(u32 key, u32 value, tStatus2&); // a key space of its own
    bool operator==(const tDMAConfigParamBlock&) const = default;

    std::map<u32, u32> values, enumerated;
};

class tDMATapPrimitiveSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tDMATapPrimitiveSettings, tPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    std::string getSupervisorClassName() const; // "nQVGRODR100::tDMATapPrimitiveSupervisor"
    void setDeviceGUID(const tGUID& value) { deviceGUID = value; }
    void setConfigParamBlock(const tDMAConfigParamBlock& value) { configParamBlock = value; }

    tGUID deviceGUID;
    tDMAConfigParamBlock configParamBlock;
};

class tDMATransferCoordinatorPrimitiveSettingsEx : public tPrimitiveSettings {
public:
    QV_OBJECT(tDMATransferCoordinatorPrimitiveSettingsEx, tPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    std::string getSupervisorClassName() const; // "nQVGRODR100::tDMATransferCoordinatorPrimitiveSupervisor"
    void setRuntimeBufferStreamKernelModePrimitiveID(u32 value) { kernelModePrimitiveID = value; }
    void setRuntimeDMATapPrimitiveID(u32 value) { tapPrimitiveID = value; }
    void setDeviceGUID(const tGUID& value) { deviceGUID = value; }
    void setSampleAggregateSizeInBytes(u32 value) { sampleAggregateSizeInBytes = value; }
    void setPageLockedBufferSizeInSampleAggregates(u32 value) { pageLockedBufferSize = value; }
    void setThresholdInSampleAggregates(u32 value) { threshold = value; }
    void setTotalSampleAggregatesToTransfer(u64 value) { totalSampleAggregatesToTransfer = value; }
    void setIsContinuous(u32 value) { isContinuous = value; }
    void setIsOverTransferInPageLockedBufferAllowed(u32 value) { isOverTransferAllowed = value; }
    void setObserveSampleAggregatesTransferredEvents(u32 value) { observeTransferred = value; }
    void setObserveTransferCompleteEvents(u32 value) { observeTransferComplete = value; }
    void setObserveErrorEvents(u32 value) { observeError = value; }
    void setObservePauseEvents(u32 value) { observePause = value; }
    void setBufferCoordinatorToUse(u32 value) { bufferCoordinatorToUse = value; }
    void acceptChanges() {} // nothing depends on what changed

    u32 kernelModePrimitiveID = nQVDOSK100::kNoRuntimeID;
    u32 tapPrimitiveID = nQVDOSK100::kNoRuntimeID;
    tGUID deviceGUID;
    u32 sampleAggregateSizeInBytes = 1;
    u32 pageLockedBufferSize = 0, threshold = 0; // sample aggregates
    u64 totalSampleAggregatesToTransfer = 0;
    u32 isContinuous = 0;
    u32 isOverTransferAllowed = 0;
    u32 observeTransferred = 0, observeTransferComplete = 0, observeError = 0, observePause = 0;
    u32 bufferCoordinatorToUse = 0;
};
}
