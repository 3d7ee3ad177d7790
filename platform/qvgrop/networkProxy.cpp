/*
 * Lets a reader obtain a buffer stream by a shared name instead of a runtime ID. Linking a
 * dispatcher enters its stream in a process-wide map under the pair name; a proxy looks that name
 * up whenever it is asked for a reader and passes the request on to the stream. The dispatcher
 * therefore has to be linked before the proxy is asked, and once it is unlinked the name is no
 * longer found.
 */
#include "platform/qvgrop/networkProxy.h"

#include "platform/qvbevfp/streams.h"
#include "platform/qvvoskp/tPlainSupervisor.h"

#include <map>

namespace nQVGRORL100 {
using nQVDOSK100::tPlainSupervisor, nQVDOSK100::tRegisteredClass;
using nQVPIRK100::iBufferInputStreamPrimitiveSupervisor, nQVPIRK100::iBufferReader;

namespace {
std::map<std::string, iBufferInputStreamPrimitiveSupervisor*>& getPairs() // by pair name
{
    // Built on first use, so it does not depend on the order in which static objects of different
    // files are set up.
    static std::map<std::string, iBufferInputStreamPrimitiveSupervisor*> pairs;
    return pairs;
}

// On the host of the board: lends its stream to the proxy of the same name.
class tNetworkDispatcherSupervisor : public tPlainSupervisor {
public:
    QV_OBJECT(tNetworkDispatcherSupervisor, tPlainSupervisor)
    void deploy(const iPrimitiveSettings& given, tStatus2& status) override { take(settings, given, status); }
    void link(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override
    {
        auto* const stream =
            find<iBufferInputStreamPrimitiveSupervisor>(map, settings.streamPrimitiveID, status);
        if (!stream) return;
        // Kept apart from the settings, so that unlink erases the entry made here even if new
        // settings are deployed in between.
        linkedName = settings.pairName;
        allocating(status.code, [&] { getPairs()[linkedName] = stream; });
    }
    void unlink(tStatus2&) override { getPairs().erase(linkedName); }

private:
    tNetworkProxyPrimitiveSettings settings;
    std::string linkedName;
};

// On the host of the reader.
class tNetworkProxySupervisor : public tPlainSupervisor, public iBufferInputStreamPrimitiveSupervisor {
public:
    QV_OBJECT(tNetworkProxySupervisor, tPlainSupervisor, iBufferInputStreamPrimitiveSupervisor)
    void deploy(const iPrimitiveSettings& given, tStatus2& status) override { take(settings, given, status); }
    iBufferReader* getBufferReader(tStatus2& status) override
    {
        if (status.code < 0) return nullptr;
        // Looked up at each call and not stored, so the proxy may be set up before its dispatcher
        // is linked.
        const auto pair = getPairs().find(settings.pairName);
        if (pair != getPairs().end()) return pair->second->getBufferReader(status);
        status.code = -50004;
        return nullptr;
    }

private:
    tNetworkProxyPrimitiveSettings settings;
};

// These constants serve both the registration and the getters below, so a name handed out is one
// that is registered.
constexpr char kProxy[] = "nQVGRORL100::tBufferInputStreamNetworkProxyPrimitiveSupervisor";
constexpr char kDispatcher[] = "nQVGRORL100::tBufferInputStreamNetworkDispatcherPrimitiveSupervisor";
const tRegisteredClass<tNetworkProxySupervisor> kProxyClass{kProxy};
const tRegisteredClass<tNetworkDispatcherSupervisor> kDispatcherClass{kDispatcher};
const tRegisteredClass<tNetworkProxyPrimitiveSettings> kSettings{
    "nQVGRORL100::tNetworkProxyPrimitiveSettings"};
}

std::string tNetworkProxyPrimitiveSettings::getBufferInputStreamNetworkProxyPrimitiveSupervisorClassName()
{
    return kProxy;
}
std::string
tNetworkProxyPrimitiveSettings::getBufferInputStreamNetworkDispatcherPrimitiveSupervisorClassName()
{
    return kDispatcher;
}
}
