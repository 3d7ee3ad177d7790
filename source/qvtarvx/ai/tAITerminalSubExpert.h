// Where an analog-input channel is wired: its physical channel, the terminal configuration and what it
// measures there.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvbevfp/iChannelExpert.h"
#include "platform/qvpynp/scanning.h"
#include "source/qvtarvx/ai/tAIChannelSite.h"

namespace nQVUJX100 {
class tChannelExpert;
class tTARVAttributeMap;

class tAITerminalSubExpert : public nQVJUV200::iAttributeCommittalStrategy {
public:
    void initialize(const tAIChannelSite& newSite, const tChannelExpert& newChannel,
                    const nQVJUV200::tPhysicalChannelConfiguration& configuration, tTARVAttributeMap& map,
                    tStatus2& status);

    tAIMeasurementKind getMeasurementKind() const;
    u32 getUsageTypeIndex(tStatus2& status) const;
    tAIMeasurement getMeasurement(tStatus2& status); // without the bridge configuration
    const tWString& getPhysicalChannelName() const { return physicalChannelName; }
    tWString getWantedChannel(tStatus2& status); // where the next verification moves it

    // The channel of that name in the board's capability record; null with -200170.
    const tAIChannelCaps* lookupDescriptor(const tWString& name, tStatus2& status);
    tAIInputCodes computeInputCodes(const tWString& name, tStatus2& status);
    tAIInputCodes computeOwnInputCodes(tStatus2& status)
    {
        return computeInputCodes(physicalChannelName, status);
    }

    void verify(tStatus2& status);
    bool hasSameTerminalConfiguration(tAITerminalSubExpert& other, tStatus2& status);
    void checkTerminalName(bool isFirst, tWString& shared, tStatus2& status);

    // Measures another physical channel from now on.
    u32 commit(nQVJUV200::tAttributeBase* attribute, tStatus2& status) override;

    tTextAttribute terminalName{nQVBEVA100::kTerminalName};
    tAttributeEnum<nQVBEVA100::tTerminalConfiguration> terminalConfiguration{
        nQVBEVA100::kAITerminalConfiguration};
    tTextAttribute physicalChannel{nQVBEVA100::kPhysicalChannel}; // its full name: "Dev1/ai0"
    tAttributeEnum<nQVBEVA100::tUsageTypeAI> usageType{nQVBEVA100::kAIUsageType};

    nQVPYN100::tSynchronousScanningProtocol* scanningProtocol = nullptr; // of an accessory; not owned

private:
    u32 getConfigurationIndex(tStatus2& status);
    bool checkPhysicalChannelName(u32 line, tStatus2& status) const;
    void checkConfiguration(const tWString& name, tStatus2& status);
    bool changePhysicalChannel(const tWString& name, tStatus2& status);
    u32 getNegativeInput(const tAIChannelCaps& input, u32 configuration) const;
    const tNamedInput* findTerminalNameEntry(const tWString& name, tStatus2& status) const;

    const tAIChannelSite* site = nullptr;
    const tChannelExpert* channel = nullptr;
    tWString physicalChannelName;
    tWString endpointDevice; // "Dev1"
    const tAIChannelCaps* lastFound = nullptr;
};
}
