// Channel experts, and where a channel stands in its chain of devices.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbevfp/names.h"

#include <memory>
#include <vector>

namespace nQVJUV200 {
class tPhysicalChannelConfiguration { // one entry of a channel's device chain
public:
    tPhysicalChannelConfiguration() = default;
    tPhysicalChannelConfiguration(std::vector<tWString> names, u32 endpoint, tWString endpointDevice,
                                  const tGUID& component)
        : physicalChannelNames(std::move(names)),
          endpoint(endpoint),
          endpointDeviceIdentifier(std::move(endpointDevice)),
          componentGUID(component)
    {
    }
    // Without the device; the first is the channel's.
    const std::vector<tWString>& getPhysicalChannelNameVtrRef() const { return physicalChannelNames; }
    u32 isEndpoint() const { return endpoint; } // 1 on the board's own entry
    const tWString& getEndpointDeviceIdentifierRef() const { return endpointDeviceIdentifier; } // "Dev1"
    const tGUID& getComponentGUIDRef() const { return componentGUID; }

private:
    std::vector<tWString> physicalChannelNames;
    u32 endpoint = 0;
    tWString endpointDeviceIdentifier;
    tGUID componentGUID;
};

// A place in a device chain. Copies share the chain, which runs from the board to its last accessory.
class tPhysicalChannelConfigurationItr {
public:
    using tChain = std::vector<tPhysicalChannelConfiguration>;
    tPhysicalChannelConfigurationItr(std::shared_ptr<const tChain> chain, std::size_t index)
        : chain(std::move(chain)), index(index)
    {
    }
    const tPhysicalChannelConfiguration& getPhysicalChannelConfigurationRef() const
    {
        return (*chain)[index];
    }
    // The entry before; the board's own has none and gives itself.
    tPhysicalChannelConfigurationItr getParentPhysicalChannelConfigurationItr() const
    {
        return {chain, index ? index - 1 : 0};
    }

private:
    std::shared_ptr<const tChain> chain;
    std::size_t index;
};

// A parent is nearer to the hardware, a child nearer to the user.
class iChannelExpert {
public:
    virtual ~iChannelExpert() = default;
    virtual void setChildChannelExpert(iChannelExpert* child, tStatus2& status) = 0;
    virtual iAttribute* queryChannelAttributePtr(i32 id, const tWString& channel, tStatus2& status) = 0;
    virtual iAttribute* queryChannelAttributePtr(i32 id, tStatus2& status) = 0;
    virtual tObject* queryChannelExpertInterfaceChainToParent(const tClass& type, tStatus2& status) = 0;
    virtual tObject* queryChannelExpertInterfaceChainToChild(const tClass& type, tStatus2& status) = 0;
    virtual void exportChannelAttributes(iObjectWriter& writer, tStatus2& status) = 0;
};

class iChannelExpertScaler : public virtual tObject {
public:
    QV_CLASS_ID(iChannelExpertScaler, tObject)
    virtual double scale(double value, u32 selector, u32 direction, u32 p3, u32* indicator, // may be null
                         tStatus2& status) = 0;
};
}
