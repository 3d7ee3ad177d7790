// Which devices exist: names, product ids, accessories and channels.
#pragma once

#include "platform/holq/IholqObjectEZPtr.h"
#include "platform/qvsolvcfp/physicalChannels.h"

#include <deque>

namespace nQVSOLVCF100 {
class tDeviceConfiguration {
public:
    explicit tDeviceConfiguration(tSOLVConfiguration& configuration) : configuration(configuration) {}

    u32 getProductNumber(const tGUID& device, tStatus2&);
    tWString getDeviceIdentifier(const tGUID& device, tStatus2&);
    tGUID getDeviceGuidByDeviceIdentifier(const tWString& name, tStatus2&);
    void getConnectedAccessoriesForDevice(const tGUID& board, std::vector<tGUID>& accessories,
                                          std::vector<tGUID>& connections, tStatus2&); // of equal length
    const std::vector<tPhysicalChannelInfo>& getPhysicalChannels(const tGUID& board, tStatus2&);
    u32 getNumLinesInPort(const tGUID& board, const tWString& channel, tStatus2&);
    void expandPortPhysicalChannel(const tGUID& board, const tWString& channel, std::vector<tWString>& lines,
                                   tStatus2&);
    void getFilteredDevicePhysicalChannelsFromUsageType(const tGUID& board,
                                                        const std::vector<i32>& usageTypes,
                                                        std::vector<tWString>& names, tStatus2&);
    // The devices that a channel passes, the board first; ports stay whole, in the component list they are
    // expanded to their lines. Empty without an error when the board has no such channel.
    void getDeviceChain(const tGUID& board, const tWString& channel,
                        std::vector<tPhysicalChannelMapping>& list, tStatus2&);
    void getComponentList(const tGUID& board, const tWString& channel,
                          std::vector<tPhysicalChannelMapping>& list, tStatus2&);

private:
    const tPhysicalChannelInfo* findChannel(const tGUID& board, const tWString& name, tStatus2&);
    void mapChannel(const tGUID& board, const tPhysicalChannelInfo&, std::vector<tWString> names,
                    std::vector<tPhysicalChannelMapping>& list, tStatus2&);

    struct tBoardChannels {
        tGUID board;
        std::vector<tPhysicalChannelInfo> channels;
    };
    tSOLVConfiguration& configuration;
    std::deque<tBoardChannels> knownChannels; // grows without moving what callers refer to
};

class tSOLVConfiguration {
public:
    static tSOLVConfiguration* initialize(const std::u16string& name, u32 flags, tStatus2&);
    // An empty configuration means the local store.
    static tSOLVConfiguration* initialize(const IholqObjectEZPtr& configuration, tStatus2&);
    static tSOLVConfiguration* initialize2(const IholqObjectEZPtr& storage, tStatus2&);
    void finalize(tStatus2&);                       // destroys the object
    tDeviceConfiguration* getDeviceConfiguration(); // lives as long as this
    IholqObjectEZPtr getStorage();
    void enableHOLQChangeDetection() {}
    static u32 getCapabilityByCLSID(const IholqObjectEZPtr& device, const tGUID& classID,
                                    IholqObjectEZPtr& capability, tStatus2&);

private:
    explicit tSOLVConfiguration(IholqObjectEZPtr storage) : storage(std::move(storage)) {}

    const IholqObjectEZPtr storage;
    tDeviceConfiguration devices{*this};
};
}

namespace nSimulation {
void setDeviceName(const tGUID& device, const tWString& name); // an empty name forgets the device
}
