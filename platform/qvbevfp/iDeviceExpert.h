// Device experts and the interfaces that a task asks them for.
#pragma once

#include "platform/holq/IholqObjectEZPtr.h"
#include "platform/qvbevfp/iChannelExpert.h"

namespace nQVJUV200 {
class iDeviceExpertAccessor : public virtual tObject {
public:
    QV_CLASS_ID(iDeviceExpertAccessor, tObject)
    virtual tObject* queryExpertInterface(const tClass& type, tStatus2& status) = 0;
    virtual iAttribute* queryDeviceAttributePtr(i32 id, const tWString& channel, tStatus2& status) = 0;
    virtual iAttribute* queryDeviceAttributePtr(i32 id, tStatus2& status) = 0;
};

// What one device contributes to a task: a board, or an accessory in front of it. `tTask` calls its experts
// in this order:
//
//     created    initialize, then createChannel for each channel
//     verified   analyzeChannels of all devices, analyzeTiming of the board, compile of all devices
//     committed, started, stopped, uncommitted
//                the operations of iControlProviderExpert
class iDeviceExpert : public virtual iDeviceExpertAccessor {
public:
    QV_CLASS_ID(iDeviceExpert, iDeviceExpertAccessor)
    virtual void initialize(iTaskFacade* task, IholqObjectEZPtr device, tStatus2& status) = 0;
    virtual void setParentExpert(iDeviceExpert* parent, tStatus2& status) = 0;
    virtual void addChildExpert(iDeviceExpert* child, tStatus2& status) = 0;
    virtual iChannelExpert* createChannel(const tWString& name, const tPhysicalChannelConfigurationItr& at,
                                          tStatus2& status) = 0;
    virtual void disableChannel(const tWString& name, tStatus2& status) = 0;
    virtual void exportDeviceAttributes(iObjectWriter& writer, tStatus2& status) = 0;
    virtual void analyzeChannels(tStatus2& status) = 0;
    virtual void analyzeTiming(tStatus2& status) = 0;
    virtual void compile(tStatus2& status) = 0;
};

class iTimingExpert : public virtual tObject {
public:
    QV_CLASS_ID(iTimingExpert, tObject)
    virtual iAttribute* getAttribute(i32 id, tStatus2& status) = 0;
    virtual void exportUserDesiredValues(iObjectWriter& writer, tStatus2& status) = 0;
};

class iSupportedSyncStrategies : public virtual tObject {
public:
    QV_CLASS_ID(iSupportedSyncStrategies, tObject)
    virtual void getSupportedSyncStrategies(iItemAdder<std::string>& classNames, tStatus2& status) = 0;
};

class iControlProviderExpert : public virtual tObject {
public:
    QV_CLASS_ID(iControlProviderExpert, tObject)
    virtual void addCommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status) = 0;
    virtual void addStartControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status) = 0;
    virtual void addStopControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status) = 0;
    virtual void addUncommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status) = 0;
};

class iWaitForNextSampleClockExpert : public virtual tObject {
public:
    QV_CLASS_ID(iWaitForNextSampleClockExpert, tObject)
    // `late` is written only when a wait took place: preset it.
    virtual void waitForNextSampleClock(double timeoutSeconds, u32& late, tStatus2& status) = 0;
};
}
