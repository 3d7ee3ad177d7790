// Child devices give way to their board, from this host and from another one.
#include "source/qvtarvr/tRemoteChildDeviceDisabler.h"
#include "source/qvtarvr/tRemoteChildDeviceDisablerSupervisor.h"
#include "tests/driverClient/tChildren.h"

namespace {
const nQVDOSK100::tRegisteredClass<tChild> kChild{"test::tChild"};

template <class Disabler> class ChildDevices : public testing::Test {
protected:
    std::string takeCalls() { return std::exchange(tChildren::calls, {}); }

    tStatus2 status;
    tClientBench bench;
    const i32 loaded = bench.load();
    tChildren children{bench};
    tDriverProxy driver{kBoard, "far", status};
    Disabler disabler{driver, status};
};
using tBoth = testing::Types<tChildDeviceDisabler, tRemoteChildDeviceDisabler>;
TYPED_TEST_SUITE(ChildDevices, tBoth);

TYPED_TEST(ChildDevices, AreSuspendedFromTheLastAndResumedFromTheFirst)
{
    for (int round = 0; round < 2; ++round) {
        this->disabler.disableAll(this->status);
        EXPECT_EQ(this->takeCalls(), "-3 -2 -1 ");
        this->disabler.enableAll(this->status);
        EXPECT_EQ(this->takeCalls(), "+1 +2 +3 ");
        EXPECT_EQ(this->status.code, 0);
    }
}

TYPED_TEST(ChildDevices, AreSuspendedTogetherOrNotAtAll)
{
    tChildren::failing = 1;
    this->disabler.disableAll(this->status);
    EXPECT_EQ(this->status.code, -77);
    EXPECT_EQ(this->takeCalls(), "-3 -2 +2 +3 ");
}

TYPED_TEST(ChildDevices, RunAgainBesideOneThatIsGone)
{
    this->disabler.disableAll(this->status);
    tDriverBroker::unloadDriver(tChildren::getGUID(1), this->status);
    this->takeCalls();
    this->disabler.enableAll(this->status);
    EXPECT_EQ(this->takeCalls(), "+2 +3 ");
    EXPECT_EQ(this->status.code, -50002);
    EXPECT_EQ(this->status.getLine(), 159u);
}

TEST(RemoteSupervisor, ServesAgainWhenItWasNotRemoved)
{
    tClientBench bench;
    tStatus2 status;
    EXPECT_EQ(bench.load(), 0);
    const tChildren children(bench);
    tRemoteChildDeviceDisablerSettings settings;
    tRuntimeHost runtime;
    runtime.create("far", status);
    settings.runtimePrimitiveID = runtime->allocateHandle(status);
    const tGUID devices[] = {{{1, 1, 1, 1}}, kBoard}; // the second one counts
    for (const tGUID& device : devices) {
        runtime->finalizeRuntime(status);
        settings.deviceGUID = device;
        runtime.deploy(settings, "nQVUJR100::tRemoteChildDeviceDisablerSupervisor", {}, status);
        EXPECT_EQ(status.code, 0);
    }
    runtime->control({settings.runtimePrimitiveID, tRemoteChildDeviceDisablerSupervisor::kDisableAll},
                     nullptr, nullptr, status);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(tChildren::calls, "-3 -2 -1 ");
}
}
