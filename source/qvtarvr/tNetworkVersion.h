// The version under which this module offers its boards to other hosts.
#pragma once

#include "platform/qvbrqp/iNetworkVersion.h"

namespace nQVUJR100 {
class tNetworkVersion final : public nQVKOTRPCServer100::iNetworkVersion {
public:
    QV_OBJECT(tNetworkVersion, nQVKOTRPCServer100::iNetworkVersion)
    void getVersion(u32& version, i32& code) override;
    void getCompatibleVersion(u32& version, i32& code) override { getVersion(version, code); }
    void getProductName(std::string& name, i32& code) override;
};

tNetworkVersion& getNetworkVersion(); // the one that all clients hand out
}
