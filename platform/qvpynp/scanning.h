// Signal-conditioning accessories that take part in a scan. None of the known ones does: these objects keep
// what they are given and change nothing in a task. Accessories with real answers override the operations.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbevfp/names.h"

#include <vector>

namespace nQVPYN100 {
class tSynchronousScanningProtocol : public virtual tObject { // one for each channel
public:
    QV_OBJECT(tSynchronousScanningProtocol, tObject)
    virtual void setChannelName(const tWString& name, tStatus2& status);
    virtual void setRawDataType(u32 code, tStatus2& status);
    virtual u32 usesSynchronousScanning(tStatus2& status);
    virtual void setByteOffset(u32 offset, tStatus2& status);
    virtual std::u16string getName(tStatus2& status);
    virtual std::u16string getRequiredPredecessorName(tStatus2& status); // empty: any
    virtual double getScanTime(tStatus2& status);
    virtual void setScanTime(double seconds, tStatus2& status);

    tWString channelName;
    u32 rawDataType = 0, byteOffset = 0;

private:
    double scanTime = 0;
};
using iSynchronousScanningProtocol = tSynchronousScanningProtocol;

class tTrackHoldProtocol : public virtual tObject {
public:
    QV_OBJECT(tTrackHoldProtocol, tObject)
    virtual double getFirstConversionDelay(tStatus2& status); // seconds
    virtual double getScanOverhead(tStatus2& status);         // seconds
    virtual u32 usesFirstConversionDelay(tStatus2& status);
};
using iTrackHoldProtocol = tTrackHoldProtocol;

class tSynchronousScanningMaster : public virtual tObject { // one for each analog-input task
public:
    QV_OBJECT(tSynchronousScanningMaster, tObject)
    struct tPinNames { // by communication mode, 0 and 1
        tWString names[2];
    };

    virtual void initialize(const tGUID& device, tStatus2& status);
    virtual void setAccessoryAdvanceOutputTerminalAttribute(i32 id, tStatus2& status);
    virtual void setAccessoryAdvancePulsePolarityAttribute(i32 id, tStatus2& status);
    virtual void setAdvancePinName(u32 commMode, const tWString& pin, tStatus2& status);
    virtual void setSyncPinName(u32 commMode, const tWString& pin, tStatus2& status);
    virtual void setTrackAndHoldPinName(u32 commMode, const tWString& pin, tStatus2& status);
    // The list may hold nulls: channels without a protocol.
    virtual void setScanningProtocolPtrVtr(const std::vector<tSynchronousScanningProtocol*>& protocols,
                                           tStatus2& status);
    virtual const std::vector<tSynchronousScanningProtocol*>& getScanningProtocolPtrVtr();

    tGUID device;
    i32 advanceOutputTerminalAttribute = 0, advancePulsePolarityAttribute = 0;
    tPinNames advancePin, syncPin, trackAndHoldPin;

private:
    std::vector<tSynchronousScanningProtocol*> protocols;
};
using iSynchronousScanningMaster = tSynchronousScanningMaster;

// What accessories add to the control operations of a task: nothing.
class tAccessoryControlOperationSequence : public virtual tObject {
public:
    QV_OBJECT(tAccessoryControlOperationSequence, tObject)
    using tOperations = iItemAdder<tControlOperation>;
    explicit tAccessoryControlOperationSequence(tStatus2&) {}
    virtual void clear(tStatus2&) {}
    virtual void addTriggerRoutingCommitOperations(tOperations&, tStatus2&) {}
    virtual void addScanningCommitOperations(tOperations&, tStatus2&) {}
    virtual void addPreScanningStartOperations(tOperations&, tStatus2&) {}
    virtual void addScanningStartOperations(tOperations&, tStatus2&) {}
    virtual void addScanningStopOperations(tOperations&, tStatus2&) {}
    virtual void addPostScanningStopOperations(tOperations&, tStatus2&) {}
    virtual void addScanningUncommitOperations(tOperations&, tStatus2&) {}
    virtual void addTriggerRoutingUncommitOperations(tOperations&, tStatus2&) {}
};
using iAccessoryControlOperationSequence = tAccessoryControlOperationSequence;
}
