// A driver module of a few lines: one board with the channels ai0 to ai3, of which ai1 passes an accessory.
// It writes down what the framework does with it. These tests run without the real module, so the fake
// classes can have the names that the framework asks for.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/attributeIDs.h"
#include "platform/qvbevfp/expressions.h"
#include "platform/qvbevfp/iDeviceExpert.h"
#include "platform/qvbevfp/tItemList.h"
#include "platform/qvbevfp/terminals.h"

#include <gtest/gtest.h>
#include <memory>

#include <string>

namespace nFakeModule {
using namespace nQVJUV200;
using namespace nQVFENQ200;

inline constexpr tGUID kBoard{{0xB0, 1, 2, 3}}, kAccessory{{0xAC, 1, 2, 3}};
inline constexpr i32 kGain = 700, kTimingWord = 701;

// "board.initialize ": each call; a supervisor's control codes are "engine=1 ".
inline std::string calls;
// Fails once with -999: "engine=2", "board.compile".
inline std::string failingCall;

inline void record(const std::string& call, tStatus2& status)
{
    if (status.code < 0) return;
    calls += call + ' ';
    if (call != failingCall) return;
    failingCall.clear();
    status.code = -999;
}
inline std::string takeCalls()
{
    return std::exchange(calls, {});
}

class tChannel : public iChannelExpert,
                 public iAttributeTransaction,
                 public virtual iInputProviderExpert,
                 public virtual iOutputProviderExpert {
public:
    QV_OBJECT(tChannel, iInputProviderExpert, iOutputProviderExpert)
    explicit tChannel(u32 index);
    void setChildChannelExpert(iChannelExpert*, tStatus2&) override {}
    iAttribute* queryChannelAttributePtr(i32, const tWString&, tStatus2&) override { return nullptr; }
    iAttribute* queryChannelAttributePtr(i32 id, tStatus2&) override
    {
        return id == kGain                      ? static_cast<iAttribute*>(&gain)
               : id == nQVBEVA100::kChannelType ? &type
                                                : nullptr;
    }
    tObject* queryChannelExpertInterfaceChainToParent(const tClass& wanted, tStatus2&) override;
    tObject* queryChannelExpertInterfaceChainToChild(const tClass&, tStatus2&) override { return nullptr; }
    void exportChannelAttributes(iObjectWriter&, tStatus2&) override {}
    iInputExpression* getScaledInputExpression(u32&, tStatus2&) override { return &inputScale; }
    iOutputExpression* getOutputExpression(u32&, tStatus2&) override { return &outputScale; }

    tAttribute<double> gain{kGain}; // raw samples in a unit
    tAttributeEnum<i32> type{nQVBEVA100::kChannelType};
    tInputDataSpecification input;
    tInputLinearScaleExpression inputScale;
    tOutputDataSpecification output;
    tOutputLinearScaleExpression outputScale;
};

class tBoardExpert : public iDeviceExpert,
                     public iTimingExpert,
                     public iControlProviderExpert,
                     public iTerminalProviderExpert {
public:
    QV_OBJECT(tBoardExpert, iDeviceExpert, iTimingExpert, iControlProviderExpert, iTerminalProviderExpert)
    explicit tBoardExpert(std::string name = "board");
    ~tBoardExpert() override;

    tObject* queryExpertInterface(const tClass& wanted, tStatus2&) override;
    iAttribute* queryDeviceAttributePtr(i32, const tWString&, tStatus2&) override { return nullptr; }
    iAttribute* queryDeviceAttributePtr(i32 id, tStatus2&) override
    {
        return id == nQVBEVA100::kOutputBufferSize ? &bufferSize : nullptr;
    }
    void initialize(iTaskFacade*, IholqObjectEZPtr, tStatus2&) override;
    void setParentExpert(iDeviceExpert* newParent, tStatus2&) override;
    void addChildExpert(iDeviceExpert*, tStatus2&) override;
    iChannelExpert* createChannel(const tWString&, const tPhysicalChannelConfigurationItr&,
                                  tStatus2&) override;
    void disableChannel(const tWString&, tStatus2&) override;
    void exportDeviceAttributes(iObjectWriter&, tStatus2&) override {}
    void analyzeChannels(tStatus2& status) override { record(name + ".channels", status); }
    void analyzeTiming(tStatus2& status) override { record(name + ".timing", status); }
    void compile(tStatus2&) override;

    iAttribute* getAttribute(i32 id, tStatus2&) override;
    void exportUserDesiredValues(iObjectWriter&, tStatus2&) override {}
    void addCommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2&) override;
    void addStartControlOperations(iItemAdder<tControlOperation>& to, tStatus2&) override;
    void addStopControlOperations(iItemAdder<tControlOperation>& to, tStatus2&) override;
    void addUncommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2&) override;
    void getStreamTerminals(iItemAdder<tTerminal>& to, u32& changed, tStatus2&) override;

private:
    void send(u32 id, const char* settingsName, tStatus2&);

    const std::string name;
    iTaskFacade* task = nullptr;
    iDeviceExpert* parent = nullptr;
    std::vector<std::pair<tWString, std::unique_ptr<tChannel>>> channels;
    u32 engineID = 0, bufferID = 0;
    bool isAdded = false;
    u32 compilations = 0;
    tAttribute<u32> bufferSize{nQVBEVA100::kOutputBufferSize};
    tAttributeEnum<i32> sampleTiming{nQVBEVA100::kSampleTimingType},
        acquisition{nQVBEVA100::kAcquisitionType};
    tAttribute<u32> timingWord{kTimingWord};
};
}
