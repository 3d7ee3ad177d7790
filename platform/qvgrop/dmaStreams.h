// Settings of the supervisors that lend a DMA channel and move data over it.
#pragma once

#include "platform/qvgrop/tDMATransferCoordinator.h"
#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

#include <map>

// Every setter stores the value of its name. Values that no supervisor reads are kept all the same.
namespace nQVGRODR100 {
// Holds plain and enumerated values in separate maps, so the same key can occur in both without
// one replacing the other.
class tDMAConfigParamBlock { // what a board's DMA hardware wants to know; a value
public:
    void set(u32 key, u32 value, tStatus2& status) { store(values, key, value, status); }
    // Enumerated values have keys of their own.
    void setEnumerated(u32 key, u32 value, tStatus2& status) { store(enumerated, key, value, status); }

    std::map<u32, u32> values, enumerated;

private:
    // Setting a key again replaces its value. After an earlier error nothing is stored, so a
    // series of calls needs only one check at the end; running out of memory is reported in the
    // status too.
    static void store(std::map<u32, u32>& map, u32 key, u32 value, tStatus2& status)
    {
        if (status.code >= 0) allocating(status.code, [&] { map[key] = value; });
    }
};

// Tells the tap which board is to lend the channel.
class tDMATapPrimitiveSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tDMATapPrimitiveSettings, tPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    std::string getSupervisorClassName() const; // "nQVGRODR100::tDMATapPrimitiveSupervisor"
    // The tap looks up the board by this GUID when it reserves, so a later change has no effect on
    // a channel already held.
    void setDeviceGUID(const tGUID& value) { deviceGUID = value; }
    // Copies both maps; changing the caller's block afterwards does not affect these settings.
    void setConfigParamBlock(const tDMAConfigParamBlock& value) { configParamBlock = value; }

    tGUID deviceGUID;
    tDMAConfigParamBlock configParamBlock;
};

// Describes one transfer: the two supervisors to join and the amount to move. The coordinator's
// supervisor works with the two ids, the scan size, the total and the continuous flag; it reaches
// the board through the tap, not through the GUID kept here.
class tDMATransferCoordinatorPrimitiveSettingsEx : public tPrimitiveSettings {
public:
    QV_OBJECT(tDMATransferCoordinatorPrimitiveSettingsEx, tPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    std::string getSupervisorClassName() const; // "nQVGRODR100::tDMATransferCoordinatorPrimitiveSupervisor"
    // Both ids are resolved in `link`, so they have to be set before it. A new id takes effect
    // only when the supervisor is linked again.
    void setRuntimeBufferStreamKernelModePrimitiveID(u32 value) { kernelModePrimitiveID = value; }
    void setRuntimeDMATapPrimitiveID(u32 value) { tapPrimitiveID = value; }
    void setDeviceGUID(const tGUID& value) { deviceGUID = value; }
    void setSampleAggregateSizeInBytes(u32 value) { sampleAggregateSizeInBytes = value; }
    // Counted in scans; the supervisor multiplies by the scan size at each start. Disregarded
    // while the continuous flag is set.
    void setTotalSampleAggregatesToTransfer(u64 value) { totalSampleAggregatesToTransfer = value; }
    void setIsContinuous(u32 value) { isContinuous = value; }
    void setPageLockedBufferSizeInSampleAggregates(u32 value)
    {
        pageLockedBufferSizeInSampleAggregates = value;
    }
    void setThresholdInSampleAggregates(u32 value) { thresholdInSampleAggregates = value; }
    void setIsOverTransferInPageLockedBufferAllowed(u32 value)
    {
        isOverTransferInPageLockedBufferAllowed = value;
    }
    void setObserveSampleAggregatesTransferredEvents(u32 value)
    {
        observeSampleAggregatesTransferredEvents = value;
    }
    void setObserveTransferCompleteEvents(u32 value) { observeTransferCompleteEvents = value; }
    void setObserveErrorEvents(u32 value) { observeErrorEvents = value; }
    void setObservePauseEvents(u32 value) { observePauseEvents = value; }
    void setBufferCoordinatorToUse(u32 value) { bufferCoordinatorToUse = value; }
    // Unlike the stream settings, this class keeps no record of changed ids, so there is nothing
    // to reset.
    void acceptChanges() {}

    u32 kernelModePrimitiveID = nQVDOSK100::kNoRuntimeID;
    u32 tapPrimitiveID = nQVDOSK100::kNoRuntimeID;
    tGUID deviceGUID;
    // With this default the total is a number of bytes.
    u32 sampleAggregateSizeInBytes = 1;
    u64 totalSampleAggregatesToTransfer = 0;
    u32 isContinuous = 0;
    u32 pageLockedBufferSizeInSampleAggregates = 0;
    u32 thresholdInSampleAggregates = 0;
    u32 isOverTransferInPageLockedBufferAllowed = 0;
    u32 observeSampleAggregatesTransferredEvents = 0;
    u32 observeTransferCompleteEvents = 0;
    u32 observeErrorEvents = 0;
    u32 observePauseEvents = 0;
    u32 bufferCoordinatorToUse = 0;
};
}
