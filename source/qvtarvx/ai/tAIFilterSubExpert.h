// The input filter of an analog-input channel. A task uses it on all channels or on none.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/attributeIDs.h"
#include "source/qvtarvx/ai/tAIChannelSite.h"

namespace nQVUJX100 {
class tTARVAttributeMap;

class tAIFilterSubExpert {
public:
    void initialize(const tAIChannelSite& site, tTARVAttributeMap& map, tStatus2& status);
    bool hasFilter() const { return frontEnd && !frontEnd->filters.empty(); }
    // The number of the slowest filter that passes the frequency, from 1; 0: none.
    u32 getFilterIndex(tStatus2& status);
    bool areAllVerified() const { return enable.verified && frequency.verified; }
    void checkFilterEnable(bool isFirst, u32& shared, tStatus2& status);

    tAttribute<u32> enable{nQVBEVA100::kFilterEnable};
    tAttribute<double> frequency{nQVBEVA100::kFilterFrequency}; // hertz

private:
    const tAIFrontEndCaps* frontEnd = nullptr;
};
}
