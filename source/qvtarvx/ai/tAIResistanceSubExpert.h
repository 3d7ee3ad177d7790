// How many wires a resistance is measured with.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvx/ai/tAIChannelSite.h"

namespace nQVUJX100 {
class tTARVAttributeMap;

class tAIResistanceSubExpert {
public:
    void initialize(const tAIChannelSite& site, tTARVAttributeMap& map, tStatus2& status);
    // 0 on boards that measure no resistance.
    i32 getResistanceConfiguration(const tAIMeasurement& measurement, i32 usageType, tStatus2& status);

    tAttributeEnum<nQVBEVA100::tResistanceConfiguration> configuration{nQVBEVA100::kResistanceConfiguration};

private:
    const tAIResistanceCaps* caps = nullptr;
};
}
