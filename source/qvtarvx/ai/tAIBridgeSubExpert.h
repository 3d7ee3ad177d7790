// The bridge that a channel measures. On boards without bridge inputs it only holds the attributes.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvx/ai/tAIChannelSite.h"

namespace nQVUJX100 {
class tTARVAttributeMap;

class tAIBridgeSubExpert {
public:
    void initialize(const tAIChannelSite& site, tTARVAttributeMap& map, tStatus2& status);
    u32 getBridgeConfigurationIndex(const tStatus2& status) const;

    // For the scan list.
    struct tBridgeWords {
        u32 configuration = 4; // none
        u32 shunt = 0;
        u32 isGrounded = 0;
    };
    // Also makes the terminal name and the coupling agree.
    tBridgeWords computeBridgeWords(tTextAttribute& terminalName,
                                    tAttributeEnum<nQVBEVA100::tCoupling>& coupling, tStatus2& status);

    tAttributeEnum<nQVBEVA100::tStrainGageBridgeType> strainGageType{nQVBEVA100::kStrainGageType};
    tAttributeEnum<nQVBEVA100::tBridgeConfiguration> configuration{nQVBEVA100::kBridgeConfiguration};
    tAttribute<u32> shunt{nQVBEVA100::kBridgeShunt};
    tAttributeEnum<nQVBEVA100::tShuntCalSelect> shuntSelect{nQVBEVA100::kBridgeShuntSelect};
    tAttribute<double> resistance{nQVBEVA100::kBridgeResistance}; // ohms

private:
    const tAIBridgeCaps* caps = nullptr;
};
}
