// Drivers by the GUID of their board.
#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/tDriverBroker.h"

#include <gtest/gtest.h>

using namespace nQVDOSK120;

namespace {
// Four fakes are registered by name, and the tests pass those names to the broker, which builds
// and calls the objects itself. The fakes report back through one global string: the driver logs
// its start, control codes and deletion, and the client logs its host. The initializer and
// finalizer log nothing themselves but send control codes 8 and 9 through the proxy, so they show
// up as driver entries. A test loads a device, uses it through a proxy or a client, unloads it,
// and compares the string to prove which objects ran and in what order.
std::string calls;
// Both the driver and the client copy this into their status, so a negative value makes either
// start fail.
i32 initializeCode = 0;

class tDriver : public nQVDOSK100::iDriver {
public:
    QV_OBJECT(tDriver, nQVDOSK100::iDriver)
    ~tDriver() override { calls += "deleted "; }
    void initialize(const tGUID&, u32 deviceKey, tStatus2& status) override
    {
        calls += "driver" + std::to_string(deviceKey) + " ";
        status.code = initializeCode;
    }
    void control(u32 code, iControlParameterBlock*, iControlParameterBlock*, tStatus2&) override
    {
        calls += "control" + std::to_string(code) + " ";
    }
};
class tInitializer : public nQVDOSK100::iDriverInitializer {
public:
    QV_OBJECT(tInitializer, nQVDOSK100::iDriverInitializer)
    void initialize(tDriverProxy& driver, tStatus2& status) override
    {
        driver.control(8, nullptr, nullptr, status);
    }
};
class tFinalizer : public iDriverFinalizer {
public:
    QV_OBJECT(tFinalizer, iDriverFinalizer)
    void finalize(tDriverProxy& driver, tStatus2& status) override
    {
        driver.control(9, nullptr, nullptr, status);
    }
};
class tClient : public iDriverClient {
public:
    QV_OBJECT(tClient, iDriverClient)
    void initialize(tDriverProxy& driver, tStatus2& status) override
    {
        // Without a host the entry is a bare "client@ ", which the last test relies on.
        calls += "client@" + driver.getHostName(status) + " ";
        status.code = initializeCode;
    }
    void initializeDevice(tStatus2&) override {}
    void rebuildDevice(tStatus2&) override {}
    tObject* getInterface(const tClass&, tStatus2&) override { return nullptr; }
};
using nQVDOSK100::tRegisteredClass;
// The broker gets only strings, so the text here must match the entry in kClasses exactly.
const tRegisteredClass<tDriver> kDriver{"test::tDriver"};
const tRegisteredClass<tInitializer> kInitializer{"test::tInitializer"};
const tRegisteredClass<tFinalizer> kFinalizer{"test::tFinalizer"};
const tRegisteredClass<tClient> kClient{"test::tClient"};

const tGUID kDevice{{9, 8, 7, 6}};
const tDriverBroker::tClasses kClasses{"test::tDriver", "test::tInitializer", "test::tFinalizer",
                                       "test::tClient"};

class DriverBroker : public testing::Test {
protected:
    DriverBroker()
    {
        // Both globals outlive a test, so each test must start by resetting them.
        calls.clear();
        initializeCode = 0;
    }
    tStatus2 status;
};
}

TEST_F(DriverBroker, loadsControlsAndUnloads)
{
    tDriverBroker::loadDriver(kDevice, 5, kClasses, status);
    EXPECT_EQ(calls, "driver5 control8 ");

    tDriverProxy proxy(kDevice, "host", status);
    // The caller owns the proxy that getDriver hands out, hence the unique_ptr.
    const std::unique_ptr<tDriverProxy> other(proxy.getDriver(status));
    other->control(11, nullptr, nullptr, status);
    EXPECT_EQ(other->getHostName(status), "host");
    tObject* client = tDriverBroker::createDriverClient(kDevice, "host", status);
    EXPECT_NE(nQVBRQ100::cast<iDriverClient>(client), nullptr);
    tDriverBroker::destroyDriverClient(client, status);
    EXPECT_EQ(status.code, 0);

    tDriverBroker::unloadDriver(kDevice, status);
    // control9 comes before deleted: the finalizer needs a driver that is still alive.
    EXPECT_EQ(calls, "driver5 control8 control11 client@host control9 deleted ");
    EXPECT_EQ(status.code, 0);
    // The proxy outlives the driver and stays callable, but its device is no longer known, which
    // gives -50300.
    proxy.control(11, nullptr, nullptr, status);
    EXPECT_EQ(status.code, -50300);
}

TEST_F(DriverBroker, keepsADriverThatFailedUntilItIsUnloaded)
{
    initializeCode = -77;
    tDriverBroker::loadDriver(kDevice, 5, kClasses, status);
    EXPECT_EQ(status.code, -77);
    EXPECT_EQ(calls, "driver5 ") << "no initializer after an error";
    status.clear();
    // The status was cleared just before, so the -77 checked next comes from this call and not
    // from the load.
    EXPECT_EQ(tDriverBroker::createDriverClient(kDevice, status), nullptr);
    EXPECT_EQ(status.code, -77);
    status.clear();
    tDriverBroker::unloadDriver(kDevice, status);
    EXPECT_EQ(status.code, 0);
}

TEST_F(DriverBroker, knowsDevicesWithAClientAlone)
{
    // Empty names leave those roles out: the log ends up with the client's entry alone, with no
    // driver start, control or deletion.
    tDriverBroker::loadDriver(kDevice, 0, {"", "", "", "test::tClient"}, status);
    tObject* client = tDriverBroker::createDriverClient(kDevice, status);
    EXPECT_NE(client, nullptr);
    tDriverBroker::destroyDriverClient(client, status);
    tDriverBroker::unloadDriver(kDevice, status);
    EXPECT_EQ(calls, "client@ ");
    EXPECT_EQ(status.code, 0);
}
