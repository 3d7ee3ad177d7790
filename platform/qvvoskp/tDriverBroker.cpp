#include "platform/qvvoskp/tDriverBroker.h"

#include "platform/qvvoskp/brokerObjects.h"

#include <list>

namespace nQVDOSK120 {
using nQVDOSK100::createObject, nQVDOSK100::tBrokerObject;

namespace {
struct tLoaded {
    tGUID device;
    tDriverBroker::tClasses classes;
    tBrokerObject<nQVDOSK100::iDriver> driver;
};

std::list<tLoaded>& getLoaded()
{
    static std::list<tLoaded> loaded; // a driver may load another one: places must not move
    return loaded;
}

tLoaded* find(const tGUID& device, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    for (tLoaded& loaded : getLoaded())
        if (loaded.device == device) return &loaded;
    status.code = -50300;
    return nullptr;
}
}

// --- loading

void tDriverBroker::loadDriver(const tGUID& device, u32 deviceKey, const tClasses& classes, tStatus2& status)
{
    if (status.code < 0) return;
    if (dropped([&](tStatus2& scratch) { return find(device, scratch); })) {
        status.code = -50103;
        return;
    }
    if (!allocating(status.code, [&] { getLoaded().push_back({device, classes, nullptr}); })) return;

    // After an error the driver stays: `unloadDriver` ends it as any other.
    tLoaded& loaded = getLoaded().back();
    if (!classes.driver.empty()) {
        loaded.driver = createObject<nQVDOSK100::iDriver>(classes.driver.c_str(), status);
        if (loaded.driver) loaded.driver->initialize(device, deviceKey, status);
    }
    if (!classes.initializer.empty()) {
        const auto initializer =
            createObject<nQVDOSK100::iDriverInitializer>(classes.initializer.c_str(), status);
        tDriverProxy proxy(device, status);
        if (initializer) initializer->initialize(proxy, status);
    }
}

void tDriverBroker::unloadDriver(const tGUID& device, tStatus2& status)
{
    tLoaded* loaded = find(device, status);
    if (!loaded) return;
    if (!loaded->classes.finalizer.empty())
        merged(status, [&](tStatus2& scratch) {
            const auto finalizer = createObject<iDriverFinalizer>(loaded->classes.finalizer.c_str(), scratch);
            tDriverProxy proxy(device, scratch);
            if (finalizer) finalizer->finalize(proxy, scratch);
        });
    loaded->driver.reset();
    getLoaded().remove_if([&](const tLoaded& entry) { return &entry == loaded; });
}

// --- control codes

void tDriverBroker::controlDriver(const tGUID& device, u32 code, iControlParameterBlock* in,
                                  iControlParameterBlock* out, tStatus2& status)
{
    const tLoaded* loaded = find(device, status);
    if (!loaded) return;
    if (loaded->driver)
        loaded->driver->control(code, in, out, status);
    else
        status.code = -50300;
}

void tDriverBroker::controlDriver(const tGUID& device, const std::string&, u32 code,
                                  iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status)
{
    controlDriver(device, code, in, out, status);
}

// --- clients

tObject* tDriverBroker::createDriverClient(const tGUID& device, const std::string& host, tStatus2& status)
{
    const tLoaded* loaded = find(device, status);
    if (!loaded) return nullptr;
    auto object = createObject<tObject>(loaded->classes.client.c_str(), status);
    if (auto* client = nQVBRQ100::cast<iDriverClient>(object.get())) { // the older client has no operations
        tDriverProxy proxy(device, host, status);
        client->initialize(proxy, status);
    }
    return status.code < 0 ? nullptr : object.release();
}

tObject* tDriverBroker::createDriverClient(const tGUID& device, tStatus2& status)
{
    return createDriverClient(device, "", status);
}

void tDriverBroker::destroyDriverClient(tObject* client, tStatus2&)
{
    tBrokerObject<tObject>{client}.reset();
}

// --- proxy

tDriverProxy::tDriverProxy(const tGUID& device, tStatus2&) : device(device) {}

tDriverProxy::tDriverProxy(const tGUID& device, const std::string& host, tStatus2& status) : device(device)
{
    allocating(status.code, [&] { this->host = host; });
}

tDriverProxy* tDriverProxy::getDriver(tStatus2& status)
{
    tDriverProxy* proxy = nullptr;
    if (status.code >= 0) allocating(status.code, [&] { proxy = new tDriverProxy(device, host, status); });
    return proxy;
}

void tDriverProxy::control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                           tStatus2& status)
{
    tDriverBroker::controlDriver(device, code, in, out, status);
}

tGUID tDriverProxy::getDeviceGUID(tStatus2& status)
{
    return status.code < 0 ? tGUID() : device;
}

std::string tDriverProxy::getHostName(tStatus2& status)
{
    std::string name;
    if (status.code >= 0) allocating(status.code, [&] { name = host; });
    return name;
}
}
