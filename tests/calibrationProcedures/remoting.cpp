// A board on another host is calibrated through a supervisor there.
#include "source/qvtarvr/tRemotingCalibrationManager.h"
#include "source/qvtarvr/tRemotingCalibrationManagerSupervisor.h"
#include "tests/calibration/tSessionBench.h"

using namespace nQVUJR100;

namespace {
constexpr u32 kAllBits = 0xFFFFFFFF;

struct RemoteCalibration : testing::Test, tSessionBench {
    RemoteCalibration() : tSessionBench(kModelQ318)
    {
        using tBroker = nQVSEK100::iCalibrationManagerBroker;
        client = nQVDOSK120::tDriverBroker::createDriverClient(kDevice, "far", status);
        auto* const found = nQVBRQ100::cast<nQVDOSK120::iDriverClient>(client);
        auto* const broker =
            nQVBRQ100::cast<tBroker>(found->getInterface(tBroker::staticGetClass(status.code), status));
        remote = nQVBRQ100::cast<tRemotingCalibrationManager>(broker->getCalibrationManager(status));
        expectClean();
    }
    ~RemoteCalibration() override { nQVDOSK120::tDriverBroker::destroyDriverClient(client, status); }

    tObject* client = nullptr;
    tRemotingCalibrationManager* remote = nullptr;
};

TEST_F(RemoteCalibration, IsThatOfTheBoard)
{
    ASSERT_NE(remote, nullptr);
    const tBytes before = getResults(kSelfBase), external = getSection(kExternalBase);
    board.setTemperature(40);
    for (int round = 0; round < 2; ++round) {
        tSSTimeAbsolute time, stored;
        remote->selfCalibrate(status);
        expectClean();
        expectFree();
        remote->getCalibrationTime(time, 0, status);
        manager->getCalibrationTime(stored, 0, status);
        EXPECT_GT(stored, tSSTimeAbsolute(1'700'000'000));
        EXPECT_EQ(time, stored);
        EXPECT_NEAR(remote->getCalibrationTemperature(0, status), 40, 0.2);
        expectClean();
    }
    const tBytes results = getResults(kSelfBase);
    EXPECT_NE(results, before);
    EXPECT_EQ(getSection(kExternalBase), external);
    manager->selfCalibrate(status); // beside the board
    EXPECT_EQ(getResults(kSelfBase), results);
    expectClean();
}

TEST_F(RemoteCalibration, HasTheRecordsOfTheBoard)
{
    std::u16string text;
    remote->setCalibrationText(u"lab 3", status);
    expectClean();
    manager->getCalibrationText(text, status);
    EXPECT_EQ(text, u"lab 3");
    remote->setCalibrationText(u"lab 34", status);
    EXPECT_EQ(takeCode(), 200013) << "a warning comes back, too";
    remote->getCalibrationText(text, status);
    EXPECT_EQ(text, u"lab 3");
    EXPECT_EQ(remote->getCalibrationTextLimit(status), 5u);
    EXPECT_EQ(remote->isSelfCalibrationSupported(status), 1u);
    EXPECT_EQ(remote->getCalibrationInfoValue(status), manager->getCalibrationInfoValue(status));
    expectClean();
}

TEST_F(RemoteCalibration, HasNoSessions)
{
    remote->openSession({}, handle, status);
    EXPECT_EQ(takeCode(), -50256);
    remote->closeSession(kCommit, handle, status);
    EXPECT_EQ(takeCode(), -50256);
    remote->changePassword({}, u"abcd", status);
    EXPECT_EQ(takeCode(), -50256);
    remote->copyCalibrationSection(status);
    EXPECT_EQ(takeCode(), -50256);
}

struct tOddManager final : nQVSEK110::iCalibrationManager {
    QV_OBJECT(tOddManager, nQVSEK110::iCalibrationManager)
    u32 getCalibrationTextLimit(tStatus2&) override { return kAllBits; } // 2n + 8 is 6
    void selfCalibrate(tStatus2& status) override { status.code = -200157; }

    void initialize(tDriverProxy*, tStatus2&) override {}
    tObject* getInterface(const tClass&, tStatus2&) override { return nullptr; }
    void openSession(const std::u16string&, void*&, tStatus2&) override {}
    void closeSession(u32, void*&, tStatus2&) override {}
    void getCalibrationTime(tSSTimeAbsolute&, u32, tStatus2&) override {}
    double getCalibrationTemperature(u32, tStatus2&) override { return 0; }
    void changePassword(const std::u16string&, const std::u16string&, tStatus2&) override {}
    void getCalibrationText(std::u16string&, tStatus2&) override {}
    void setCalibrationText(const std::u16string&, tStatus2&) override {}
    u32 isSelfCalibrationSupported(tStatus2&) override { return 0; }
    u32 getCalibrationInfoValue(tStatus2&) override { return 0; }
    void copyCalibrationSection(tStatus2&) override {}
};
const nQVDOSK100::tRegisteredClass<tOddManager> kOddManager{"test::tOddManager"};

TEST_F(RemoteCalibration, ReportsWhatGoesWrongThere)
{
    std::u16string text = u"old";
    tSSTimeAbsolute time(1);
    remote->setManagerClass("test::tOddManager", status);
    remote->getCalibrationText(text, status);
    EXPECT_EQ(takeCode(), -50150);
    EXPECT_EQ(text, u"");
    remote->selfCalibrate(status);
    EXPECT_EQ(takeCode(), -200545);

    remote->setManagerClass("nowhere", status);
    EXPECT_EQ(remote->getCalibrationTextLimit(status), kAllBits);
    EXPECT_EQ(takeCode(), -50004);
    EXPECT_EQ(remote->isSelfCalibrationSupported(status), 0u);
    EXPECT_EQ(takeCode(), -50004);
    EXPECT_EQ(remote->getCalibrationTemperature(0, status), -1.0);
    EXPECT_EQ(takeCode(), -50004);
    remote->getCalibrationTime(time, 0, status);
    EXPECT_EQ(takeCode(), -50004);
    EXPECT_EQ(time, tSSTimeAbsolute());

    remote->setManagerClass("nQVUJR100::tPelraCalCalibrationManager", status);
    EXPECT_EQ(remote->getCalibrationTextLimit(status), 5u);
    expectClean();
}

TEST_F(RemoteCalibration, IsNotForBoardsOfThisHost)
{
    for (const char* host : {"", "localhost", "127.0.0.1"}) {
        tDriverProxy local(kDevice, host, status);
        tRemotingCalibrationManager here;
        here.initialize(&local, status);
        expectClean();
        EXPECT_EQ(here.getCalibrationTextLimit(status), kAllBits);
        EXPECT_EQ(takeCode(), -50150);
    }
}

TEST_F(RemoteCalibration, NeedsAManagerThere)
{
    tRemotingCalibrationManagerSettings settings;
    settings.deviceGUID = kDevice;
    tRemotingCalibrationManagerSupervisor supervisor;
    supervisor.deploy(tRemoteChildDeviceDisablerSettings(), status);
    EXPECT_EQ(takeCode(), -89000);
    supervisor.initialize(settings, nullptr, status);
    supervisor.reserveResource(status);
    EXPECT_EQ(takeCode(), -50004);
    supervisor.control(supervisor.kSelfCalibrate, nullptr, nullptr, status);
    EXPECT_EQ(takeCode(), -50004);

    settings.name = "nQVUJR100::tPelraCalCalibrationManager";
    supervisor.deploy(settings, status);
    supervisor.reserveResource(status);
    expectClean();
    for (const u32 code : {504, 511, 512}) {
        supervisor.control(code, nullptr, nullptr, status);
        EXPECT_EQ(takeCode(), -50256);
    }
    supervisor.control(supervisor.kGetTime, nullptr, nullptr, status);
    EXPECT_EQ(takeCode(), -50004) << "no blocks";
    supervisor.control(supervisor.kCopySection, nullptr, nullptr, status);
    expectClean();
}
}
