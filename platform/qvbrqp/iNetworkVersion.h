// Version under which a driver offers itself to other hosts.
#pragma once

#include "platform/qvbrqp/tObject.h"

#include <string>

namespace nQVKOTRPCServer100 {
class iNetworkVersion : public virtual nQVBRQ100::tObject {
public:
    QV_CLASS_ID(iNetworkVersion, nQVBRQ100::tObject)
    virtual void getVersion(u32& version, i32& code) = 0;
    virtual void getCompatibleVersion(u32& version, i32& code) = 0;
    virtual void getProductName(std::string& name, i32& code) = 0;
};
}
