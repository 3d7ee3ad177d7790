// Settings of the supervisors that lend a DMA channel and move data over it.
#pragma once

#include "platform/qvgrop/tDMATransferCoordinator.h"
#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

// Every setter stores the value of its name. Values that no supervisor reads are kept all the same.
namespace nQVGRODR100 {
class tDMATapPrimitiveSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tDMATapPrimitiveSettings, tPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    std::string getSupervisorClassName() const; // "nQVGRODR100::tDMATapPrimitiveSupervisor"
    void setDeviceGUID(const tGUID& value) { deviceGUID = value; }

    tGUID deviceGUID;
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
    void setTotalSampleAggregatesToTransfer(u64 value) { totalSampleAggregatesToTransfer = value; }
    void setIsContinuous(u32 value) { isContinuous = value; }

    u32 kernelModePrimitiveID = nQVDOSK100::kNoRuntimeID;
    u32 tapPrimitiveID = nQVDOSK100::kNoRuntimeID;
    tGUID deviceGUID;
    u32 sampleAggregateSizeInBytes = 1;
    u64 totalSampleAggregatesToTransfer = 0;
    u32 isContinuous = 0;
};
}
