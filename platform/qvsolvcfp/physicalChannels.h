// Physical channels of a board, and who describes them.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbrqp/tObject.h"
#include "platform/qvkwalp/tStatus2.h"

#include <vector>

namespace nQVSOLVCF100 {
class tSOLVConfiguration;
struct tPhysicalChannelInfo {
    tGUID device;
    u32 kind = 0; // 0 user channel, 1 internal ("_..."), 2 ghost
    u32 lineWords[3] = {};

    void setName(const tWString&, tStatus2&);
    void setUsageTypes(const std::vector<i32>&, tStatus2&); // combined values, e.g. 1200010420 digital input
    void setExpansionList(const std::vector<tWString>&, tStatus2&); // a port's lines; empty on a line
    void setAliases(const std::vector<tWString>&, tStatus2&);       // "line3", "PFI0"

    tWString name;
    std::vector<i32> usageTypes;
    std::vector<tWString> expansionList, aliases;
};

class iPhysicalChannelSupplier : public virtual tObject {
public:
    QV_CLASS_ID(iPhysicalChannelSupplier, tObject)
    virtual void supplyPhysicalChannels(const tGUID& device, std::vector<tPhysicalChannelInfo>& list,
                                        tSOLVConfiguration& configuration, tStatus2&) = 0;
};
}
