// The client's start: whose EEPROM it accepts, and what it leaves behind when a step fails.
#include "platform/qvbrqp/iNetworkVersion.h"
#include "platform/qvvoskp/tResourcePool.h"
#include "source/qvtarvp/eeprom/tEEPROM.h"
#include "source/qvtarvp/eeprom/tPelraCalEEPROMContentMap.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "source/qvtarvr/dravik/zevra/tDriverClient.h"
#include "source/qvtarvr/eeprom/tEEPROMAccessReservationStrategy.h"
#include "tests/driverClient/tChildren.h"
#include "tests/support/allocationFailure.h"

namespace {
using nQVUJP100::tEEPROM;

constexpr u32 kAccessEnable = 0x30; // in the board's configuration space

// The steps forward, from all around the client. One of them fails.
struct tSteps {
    static constexpr i32 kFailure = -77;
    static inline u32 current = 0, failing = 0;
    static void take(tStatus2& status)
    {
        if (status.code >= 0 && ++current == failing) status.code = kFailure;
    }
};

class tWatchedDriver final : public tDriverProxy {
public:
    using tDriverProxy::tDriverProxy;
    tDriverProxy* getDriver(tStatus2& status) override { return new tWatchedDriver(kBoard, status); }
    void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status) override
    {
        if (code != tDriver::kReleaseBoard && code != tDriver::kReleaseRoutes) tSteps::take(status);
        tDriverProxy::control(code, in, out, status);
    }
};

class tWatchedEEPROM final : public nQVUJP100::iBaseEEPROM {
public:
    explicit tWatchedEEPROM(tEEPROM& real) : real(real) {}
    void readBytes(u32 address, u32 count, void* buffer, tStatus2& status, u32) override
    {
        tSteps::take(status);
        real.readBytes(address, buffer, count, status);
    }
    void writeBytes(u32 address, u32 count, const void* data, tStatus2& status, u32) override
    {
        real.writeBytes(address, data, count, status);
    }
    void readCachedBytes(u32 address, u32 count, void* buffer, tStatus2& status, u32) override
    {
        real.readCachedBytes(address, buffer, count, status);
    }
    void writeCachedBytes(u32 address, u32 count, const void* data, tStatus2& status, u32) override
    {
        tSteps::take(status);
        real.writeCachedBytes(address, data, count, status);
    }
    void loadCache(tStatus2& status) override { real.loadCache(status); }
    void flushCache(tStatus2& status) override { real.flushCache(status); }
    void beginReadAccess(tStatus2& status) override
    {
        tSteps::take(status);
        real.beginReadAccess(status);
    }
    void beginWriteAccess(tStatus2& status) override { real.beginWriteAccess(status); }
    void endAccess(tStatus2& status) override { real.endAccess(status); }

private:
    tEEPROM& real;
};

struct tStartBench : tClientBench {
    explicit tStartBench(std::shared_ptr<tEEPROMBytes> content = calibratedEEPROM(kModelQ318))
        : tClientBench(std::move(content))
    {
        tSteps::failing = 0;
        EXPECT_EQ(load(), 0);
        client.initialize(driver, status);
        EXPECT_EQ(status.code, 0);
    }

    // The board lends its EEPROM through the steps.
    void watchEEPROM()
    {
        auto& pool = *nQVDOSK100::tResourcePool::instance(status);
        const nQVDOSK100::tGeneralIdentifier name(kBoard, nPrimitiveName::tEEPROM, 0);
        auto* lent = dynamic_cast<iTypeSafeResource<tEEPROM*>*>(pool.reserveResource(name, nullptr, status));
        ASSERT_NE(lent, nullptr);
        pool.releaseResource(name, nullptr, status);
        pool.removeResource(name, status);
        watched.emplace(*lent->resource);
        front.emplace(&map, &*watched);
        front->initialize(status);
        watchedPool.emplace(&*front);
        pool.addResource(name, &*watchedPool, status);
    }

    i32 sendToDriver(u32 code)
    {
        tStatus2 status;
        tDriverBroker::controlDriver(kBoard, code, nullptr, nullptr, status);
        return status.code;
    }

    tStatus2 status;
    tWatchedDriver driver{kBoard, status};
    tDriverClient client;
    nQVUJP100::tPelraCalEEPROMContentMap map{*findCapabilityRecord(kModelQ318.productID, status.code)};
    std::optional<tWatchedEEPROM> watched;
    std::optional<tEEPROM> front;
    std::optional<tEEPROMResourcePool> watchedPool;
};

TEST(ClientStart, AcceptsItsOwnEEPROMAndTheMakers)
{
    const struct {
        std::shared_ptr<tEEPROMBytes> bytes;
        i32 code;
    } cases[] = {
        {calibratedEEPROM(kModelQ318), 0},
        {foreignEEPROM(kModelQ318, u"QV"), 0},
        {foreignEEPROM(kModelQ318, u"QVUJ"), 0},
        {foreignEEPROM(kModelQ318), -200020},
        {foreignEEPROM(kModelQ318, u"QVU"), -200020},
    };
    for (const auto& [bytes, code] : cases) {
        tStartBench bench(bytes);
        const tEEPROMBytes before = *bytes;
        bench.client.initializeDevice(bench.status);
        EXPECT_EQ(bench.status.code, code);
        EXPECT_EQ(*bytes, before);
    }
}

TEST(ClientStart, LeavesNothingBehindWhicheverStepFails)
{
    tChildren::onStep = tSteps::take;
    u32 failing = 1;
    for (;; ++failing) {
        SCOPED_TRACE(failing);
        tStartBench bench;
        const tChildren children(bench);
        bench.watchEEPROM();
        tSteps::current = 0;
        tSteps::failing = failing;
        bench.client.initializeDevice(bench.status);
        const bool hasFailed = tSteps::current >= failing;
        tSteps::failing = 0;
        EXPECT_EQ(bench.status.code, hasFailed ? tSteps::kFailure : 0);
        EXPECT_TRUE(tChildren::suspended.empty()) << tChildren::calls;

        tStatus2 status;
        tTARVEEPROMRuntimeManager eeprom;
        eeprom.open(&bench.driver, status);
        withEEPROM(eeprom, kForWriting, status, [&] { eeprom.flushCache(status); });
        EXPECT_EQ(status.code, 0);
        EXPECT_EQ(bench.getWord(0), kModelQ318.productID);
        EXPECT_EQ(bench.sendToDriver(tDriver::kSuspend), 0) << "board or routes are still reserved";
        EXPECT_EQ(bench.sendToDriver(tDriver::kResume), 0);
        if (!hasFailed) break;
    }
    tChildren::onStep = nullptr;
    EXPECT_GT(failing, 12u);
}

template <class T> T* ask(tDriverClient& client, tStatus2& status)
{
    return nQVBRQ100::cast<T>(client.getInterface(T::staticGetClass(status.code), status));
}

TEST(ClientStart, GivesTheBoardBackWhenMemoryRunsOut)
{
    tStartBench bench;
    const tChildren children(bench);
    for (const char* host : {"", "a.host.on.the.other.side"}) {
        tDriverProxy driver(kBoard, host, bench.status);
        failEachAllocation([&](auto&& failing) {
            tStatus2 status;
            tDriverClient client;
            failing([&] {
                client.initialize(driver, status);
                client.initializeDevice(status);
                client.getCalibrationManager(status);
                if (auto* const sensor = ask<nQVSEK100::iCalibrationTemperature>(client, status))
                    sensor->getTemperature(status);
            });
            EXPECT_EQ(bench.sendToDriver(tDriver::kSuspend), 0) << "somebody holds the board";
            EXPECT_EQ(bench.sendToDriver(tDriver::kResume), 0);
            EXPECT_EQ(bench.getWord(0), kModelQ318.productID);
        });
    }
}

TEST(ClientStart, StaysAwayFromABoardThatAnotherClientUses)
{
    tStartBench bench;
    const tChildren children(bench);
    tTARVEEPROMRuntimeManager other;
    other.open(&bench.driver, bench.status);
    other.connect(bench.status);
    EXPECT_EQ(bench.sendToDriver(tDriver::kReserveRoutes), 0);
    EXPECT_EQ(bench.sendToDriver(tDriver::kReserveBoard), 0);

    bench.client.initializeDevice(bench.status);
    EXPECT_EQ(bench.status.code, -50103);
    EXPECT_EQ(tChildren::calls, "");
    EXPECT_EQ(bench.sendToDriver(tDriver::kSuspend), -50103) << "the other one's reservation is gone";

    bench.status.clear();
    other.selectSection(nQVUJP100::kExternalCalibrationSection, bench.status);
    EXPECT_EQ(other.getSection(bench.status), nQVUJP100::kExternalCalibrationSection);
    EXPECT_EQ(bench.status.code, 0);
    other.disconnect(bench.status);
    EXPECT_EQ(bench.sendToDriver(tDriver::kReleaseBoard), 0);
    EXPECT_EQ(bench.sendToDriver(tDriver::kReleaseRoutes), 0);
    bench.client.initializeDevice(bench.status);
    EXPECT_EQ(bench.status.code, 0);
}

TEST(EEPROMClient, HearsOfItsSingleBytes)
{
    struct tListening : tTARVEEPROMRuntimeManager {
        void notifyWritten(u32 address, const void* data, u32 length, tStatus2&) override
        {
            EXPECT_EQ(length, 1u);
            written.emplace_back(address, *static_cast<const u8*>(data));
        }
        std::vector<std::pair<u32, u8>> written;
    };
    tStartBench bench;
    tListening eeprom;
    EXPECT_TRUE(eeprom.isSimulated());
    eeprom.open(&bench.driver, bench.status);
    EXPECT_FALSE(eeprom.isSimulated());
    u8 found[2] = {};
    withEEPROM(eeprom, kForWriting, bench.status, [&] {
        eeprom.writeByte(800, 7, bench.status);
        eeprom.writeCachedByte(801, 8, bench.status);
        eeprom.readBlock(found, 800, 2, bench.status);
    });
    EXPECT_EQ(bench.status.code, 0);
    EXPECT_EQ(found[0], 7);
    EXPECT_EQ(found[1], 8);
    eeprom.connect(bench.status);
    eeprom.writeByte(800, 9, bench.status);
    EXPECT_EQ(std::exchange(bench.status.code, 0), -50012) << "no access";
    EXPECT_EQ(eeprom.written, (std::vector<std::pair<u32, u8>>{{800, 7}, {801, 8}}))
        << "of refused ones, too";
}

// The next one finds its access closed, and what it has cached.
TEST(EEPROMClient, MayGoAwayInTheMiddleOfAnAccess)
{
    tStartBench bench;
    bench.board.logsWrites = true;
    for (const auto begin :
         {&tTARVEEPROMRuntimeManager::invalidateCache, &tTARVEEPROMRuntimeManager::beginTransaction}) {
        {
            tTARVEEPROMRuntimeManager leaving;
            leaving.open(&bench.driver, bench.status);
            leaving.connect(bench.status);
            leaving.writeCachedByte(800, 7, bench.status);
            (leaving.*begin)(bench.status);
            EXPECT_EQ(bench.board.lastWrite(kAccessEnable, tBusSpace::configuration), 0xFu);
        }
        EXPECT_EQ(bench.board.lastWrite(kAccessEnable, tBusSpace::configuration), 0u);
        tTARVEEPROMRuntimeManager next;
        u8 cached = 0;
        next.open(&bench.driver, bench.status);
        next.connect(bench.status);
        next.readBlock(&cached, 800, 1, bench.status);
        EXPECT_EQ(cached, 7);
    }
    EXPECT_EQ(bench.status.code, 0);
}

TEST(Client, KnowsNoBoardAfterAFailedSecondTry)
{
    struct tSilentDriver final : tDriverProxy {
        using tDriverProxy::tDriverProxy;
        tDriverProxy* getDriver(tStatus2& status) override
        {
            if (isThere) return new tSilentDriver(kBoard, status);
            status.code = -77;
            return nullptr;
        }
        void control(u32, iControlParameterBlock*, iControlParameterBlock*, tStatus2& status) override
        {
            status.code = -77;
        }
        bool isThere = true;
    };
    tStartBench bench;
    tStatus2 status;
    tSilentDriver silent(kBoard, status);
    for (const bool isThere : {true, false}) {
        tStatus2 attempt;
        silent.isThere = isThere;
        bench.client.initialize(silent, attempt);
        EXPECT_EQ(attempt.code, -77);
        EXPECT_EQ(
            bench.client.getInterface(nQVHUW100::iDeviceAttributes::staticGetClass(status.code), status),
            nullptr);
        bench.client.initializeDevice(status);
        EXPECT_EQ(std::exchange(status.code, 0), -50150);

        bench.client.initialize(bench.driver, status);
        bench.client.initializeDevice(status);
        EXPECT_EQ(status.code, 0);
    }
}

TEST(Client, OffersWhatTheBoardHas)
{
    using namespace nQVHUW100;
    tStartBench bench;
    tStatus2& status = bench.status;
    tDriverClient& client = bench.client;
    for (int request = 0; request < 2; ++request) {
        iReadableDeviceAttributes* const attributes = ask<iReadableDeviceAttributes>(client, status);
        ASSERT_NE(attributes, nullptr);
        nQVBIM100::tValuePtr value;
        attributes->getAttribute(1, u"", value, status);
        EXPECT_EQ(std::exchange(status.code, 0), -200197);
    }
    EXPECT_NE(ask<nQVJUV200::iDigitalPowerupStatesAccessor>(client, status), nullptr);
    auto* const version = ask<nQVKOTRPCServer100::iNetworkVersion>(client, status);
    ASSERT_NE(version, nullptr);
    std::string name;
    version->getProductName(name, status.code);
    EXPECT_EQ(name, "QV-Vantrum");
    EXPECT_EQ(ask<nQVDOSK120::iDriverFinalizer>(client, status), nullptr);
    EXPECT_EQ(status.code, 0);

    tDriverClient unbound;
    EXPECT_EQ(ask<iReadableDeviceAttributes>(unbound, status), nullptr);
    EXPECT_EQ(status.code, 0);
    unbound.rebuildDevice(status);
    EXPECT_EQ(std::exchange(status.code, 0), -50150);
    unbound.initializeDevice(status);
    EXPECT_EQ(status.code, -50150);
}
}
