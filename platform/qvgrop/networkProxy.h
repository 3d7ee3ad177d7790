// Settings that join a reader on one host to the stream of another. Everything runs in one process here.
#pragma once

#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

namespace nQVGRORL100 {
class tNetworkProxyPrimitiveSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tNetworkProxyPrimitiveSettings, tPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    static std::string getBufferInputStreamNetworkProxyPrimitiveSupervisorClassName();
    static std::string getBufferInputStreamNetworkDispatcherPrimitiveSupervisorClassName();
    void setHostName(const std::string& value) { hostName = value; }
    void setPairName(const std::string& value) { pairName = value; }
    void setStreamPrimitiveID(u32 runtimeID) { streamPrimitiveID = runtimeID; } // dispatcher only
    void setSampleSizeInBytes(u32 value) { sampleSizeInBytes = value; }

    std::string hostName, pairName; // the pair name is all that proxy and dispatcher share
    u32 streamPrimitiveID = nQVDOSK100::kNoRuntimeID;
    u32 sampleSizeInBytes = 0;
};
}
