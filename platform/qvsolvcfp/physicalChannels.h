// Physical channels of a board, and who describes them.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbrqp/tObject.h"
#include "platform/qvkwalp/tStatus2.h"

#include <vector>

namespace nQVSOLVCF100 {
class tSOLVConfiguration;
struct tPhysicalChannelInfo {
    tGUID device, secondDevice;
    u32 channelWord = 0;
    u32 kind = 0;          // 0 user channel, 1 internal ("_..."), 2 ghost
    u32 lineWords[3] = {}; // of a digital line: the second is its subdevice, the third its number there
    u32 flagWord = 0;

    void setName(const tWString&, tStatus2&);
    void setSupportedTerminalConfigurationTypes(const std::vector<i32>&, tStatus2&);
    void setExpert(const std::string& className, tStatus2&); // empty on a port
    void setUsageTypes(const std::vector<i32>&, tStatus2&);  // combined values, e.g. 1200010420 digital input
    void setExpansionList(const std::vector<tWString>&, tStatus2&); // a port's lines; empty on a line
    void setAliases(const std::vector<tWString>&, tStatus2&);       // "line3", "PFI0"

    tWString name;
    std::vector<i32> terminalConfigurations, usageTypes;
    std::string expert;
    std::vector<tWString> expansionList, aliases;
};

class iPhysicalChannelSupplier : public virtual tObject {
public:
    QV_CLASS_ID(iPhysicalChannelSupplier, tObject)
    virtual void supplyPhysicalChannels(const tGUID& device, std::vector<tPhysicalChannelInfo>& list,
                                        tSOLVConfiguration& configuration, tStatus2&) = 0;
};

struct tPhysicalChannelMapping {
    tGUID device;
    std::vector<tWString> channelNames; // the first names the channel
    std::string expertClassName;        // device expert to create for it
};

// Adds the accessories that stand between a board's channel and the user.
class iParentPhysicalChannelMapper : public virtual tObject {
public:
    QV_CLASS_ID(iParentPhysicalChannelMapper, tObject)
    virtual void mapPhysicalChannel(tSOLVConfiguration& configuration, const tPhysicalChannelMapping& channel,
                                    std::vector<tPhysicalChannelMapping>& result, tStatus2&) = 0;
};

// "Dev1/port0/line3" gives "Dev1" and "port0/line3"; without a "/" the device is empty.
void parseFullyQualifiedPhysicalChannel(const tWString& name, tWString& device, tWString& channel, tStatus2&);
}
