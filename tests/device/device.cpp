// The board as one object: what it has on each model, and what remains of one that could not be built.
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/board/board.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "source/qvtarvp/dravik/ao/tDravikAOSubsystem.h"
#include "source/qvtarvp/dravik/referenceVoltage.h"
#include "source/qvtarvp/dravik/tDravikAnalogTriggerPrimitive.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvp/dravik/tDravikCDIOSubsystem.h"
#include "source/qvtarvp/dravik/tDravikFREQOUTPrimitive.h"
#include "source/qvtarvp/dravik/tDravikPLLPrimitive.h"
#include "source/qvtarvp/dravik/tPCIDravikLineFilterPrimitive.h"
#include "source/qvtarvp/dravik/zevra/ai/tAISubsystem.h"
#include "source/qvtarvp/dravik/zevra/dio/tDIOSubsystem.h"
#include "source/qvtarvp/dravik/zevra/tZevraDevice.h"
#include "source/qvtarvp/eeprom/tEEPROM.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "tests/support/allocationFailure.h"

#include <gtest/gtest.h>

using namespace nQVUJP100;

// A record that the table does not have, as the device finds it.
static const tDeviceCapabilityRecord* changedRecord = nullptr;

// Looks at changedRecord first, so that a test can put an altered copy in place of the table's
// entry for the same productID; other products still come from the table. Without a match it sets
// status and returns null, and on success status keeps what it had.
const tDeviceCapabilityRecord* findCapabilityRecord(u32 productID, i32& status)
{
    if (changedRecord && changedRecord->productID == productID) return changedRecord;
    for (const tDeviceCapabilityRecord& record : getCapabilityRecords())
        if (record.productID == productID) return &record;
    status = -223747;
    return nullptr;
}

namespace {
constexpr u32 kKey = 1;

// The order of the members matters: node needs productID and the address of board, so both come
// before it. The destructor takes the board out of the simulation while the board still exists.
struct tDeviceBench {
    explicit tDeviceBench(const tDeviceCapabilityRecord& record) : productID(record.productID)
    {
        initDeviceInfoRecord(deviceInfo, &guid, kKey, *node, &record, status);
    }
    ~tDeviceBench() { nSimulation::removeBoard(node); }

    // Can be called again on the same bench. The status is handed over as it stands, so an error
    // of an earlier build meets the next one unless the test clears it first.
    std::unique_ptr<tZevraDevice> build()
    {
        return std::make_unique<tZevraDevice>(kKey, guid, deviceInfo, status);
    }

    // All ones in 16 bits count as no answer from the register; another value means that it can be
    // reached.
    bool areRegistersReachable() { return board.read(tBusSpace::chip, 0x1C8, 16) != 0xFFFF; }

    const u32 productID;
    // The model and its EEPROM are the same for each bench; only the productID given to addBoard
    // follows the record.
    tSimulatedBoard board{kModelQ318, calibratedEEPROM(kModelQ318)};
    iDeviceNode* node = nSimulation::addBoard({.key = kKey, .productID = productID, .model = &board});
    tGUID guid;
    tDeviceInfoRecord deviceInfo;
    tStatus2 status;
};

// Goes through findCapabilityRecord, so a changed record is found here too. The result is
// dereferenced unchecked: the productID must be known.
const tDeviceCapabilityRecord& find(u32 productID)
{
    i32 code = 0;
    return *findCapabilityRecord(productID, code);
}

TEST(Device, HasWhatItsModelHas)
{
    // Presence is compared as a bool on both sides below, so a part that the record does not name
    // fails the test just as a missing one does.
    for (const tDeviceCapabilityRecord& record : getCapabilityRecords()) {
        SCOPED_TRACE(record.modelName);
        tDeviceBench bench(record);
        const std::unique_ptr<tZevraDevice> device = bench.build();
        ASSERT_EQ(bench.status.code, 0) << bench.status.getFile() << ' ' << bench.status.getLine();
        EXPECT_EQ(device->capabilityRecord, &record);
        EXPECT_TRUE(device->aiSubsystem && device->dioSubsystem && device->freqOutPrimitive &&
                    device->pllPrimitive && device->calibrationFunctions.calibrationPWM);
        EXPECT_EQ(device->lineFilters.size(), 1u);
        // Ends the test on a mismatch, since the next check reads through aoSubsystem.
        ASSERT_EQ(device->aoSubsystem != nullptr, record.ao != nullptr);
        if (record.ao) {
            EXPECT_EQ(device->aoSubsystem->dacs.size(), record.ao->channelCount);
        }
        EXPECT_EQ(device->cdioSubsystem != nullptr, record.correlatedDigital != nullptr);
        const bool hasTrigger = record.ai->trigger;
        EXPECT_EQ(device->analogTrigger != nullptr, hasTrigger);
        EXPECT_EQ(device->generalPWM0 && device->generalPWM1, hasTrigger);
        EXPECT_TRUE(bench.areRegistersReachable());
    }
}

TEST(Device, StartsWithItsSwitchesSet)
{
    // Empty stands for no write at all, which differs from a written 0: element 4 must get a 0 on
    // 0x70AC and nothing on the other three.
    constexpr std::optional<u32> kNotWritten;
    const struct {
        u32 productID;
        std::optional<u32> element3, element4;
    } cases[] = {
        {0x70B8, kNotWritten, kNotWritten}, // PCI-Q318
        {0x71E0, 1, kNotWritten},           // PCI-Q320, 80 inputs
        {0x716C, kNotWritten, kNotWritten}, // PCI-Q309, the same
        {0x70AC, kNotWritten, 0},           // PCI-Q325
    };
    for (const auto& [productID, element3, element4] : cases) {
        tDeviceBench bench(find(productID));
        // The returned device dies at the end of this statement. The board belongs to the bench
        // and outlives it, so the writes looked up below include those of the destructor.
        bench.build();
        const auto lastWrite = [&](u32 element) {
            return bench.board.lastWrite(nQVUJRLP100::nDravik::staticAIControl[element].offset);
        };
        EXPECT_EQ(lastWrite(2), 0u);
        EXPECT_EQ(lastWrite(3), element3) << productID;
        EXPECT_EQ(lastWrite(4), element4) << productID;
        EXPECT_EQ(bench.board.lastWrite(0x170), 0x1800u);
    }
}

TEST(Device, RedirectedWritesReachTheLines)
{
    tDeviceBench bench(find(kModelQ318.productID));
    const std::unique_ptr<tZevraDevice> device = bench.build();
    // 0x5A mixes high and low lines, so levels that stay 0, come back inverted (0xA5) or are all
    // high do not pass.
    bench.board.setLines(0xFF, 0x5A);
    u32 levels = 0;
    device->cdioSubsystem->writeRedirector.read(0xFF, &levels, bench.status);
    EXPECT_EQ(bench.status.code, 0);
    EXPECT_EQ(levels, 0x5Au);
}

TEST(Device, RefusesAModelThatItOnlyKnows)
{
    tDeviceCapabilityRecord record = find(kModelQ318.productID);
    record.isUnsupported = 1;
    changedRecord = &record;
    // The three refusals share one error code, so only the place that the status records tells
    // them apart. Taking parts out of the record removes the earlier refusal and lets the next one
    // show.
    const auto check = [&](u32 line) {
        tDeviceBench bench(record);
        const std::unique_ptr<tZevraDevice> device = bench.build();
        EXPECT_FALSE(device->aiSubsystem || device->aoSubsystem);
        EXPECT_EQ(bench.status.code, -50256);
        EXPECT_EQ(bench.status.getLine(), line);
    };
    check(373);
    record.ai = nullptr;
    record.eeprom = nullptr; // whose layout counts the inputs
    check(396);
    record.ao = nullptr;
    check(476);
    // The record is local to this test; a pointer left here would dangle, and the next lookup of
    // whatever product would read through it.
    changedRecord = nullptr;
}

TEST(Device, IsNotBuiltWithoutItsBoard)
{
    tDeviceBench bench(find(kModelQ318.productID));
    nSimulation::hideDeviceTree(true);
    bench.build();
    // Shown again before the second build, so that what stops that one is the error still in
    // status and not a missing tree.
    nSimulation::hideDeviceTree(false);
    EXPECT_EQ(bench.status.code, -50352);
    EXPECT_EQ(bench.status.getLine(), 136u);

    const std::unique_ptr<tZevraDevice> device = bench.build(); // on the error
    EXPECT_FALSE(device->deviceNode || device->bus);
    EXPECT_TRUE(bench.board.writes.empty());
}

// The sanitizer finds what a failed device leaves allocated; here the board and the next device tell.
TEST(Device, OneThatFailsHalfWayLeavesNothingBehind)
{
    for (const u32 productID : {kModelQ318.productID, kModelQ301.productID}) {
        tDeviceBench bench(find(productID));
        bench.board.logsWrites = false;
        bench.build(); // the simulation has all that it needs now
        constexpr u64 kBehindTheDeviceItself = 2;
        const u64 attempts = failEachAllocation(
            [&](auto&& failing) {
                std::unique_ptr<tZevraDevice> device;
                // Without this, an error of the previous attempt would go into the next build and
                // hide where its own allocation fails.
                bench.status.clear();
                failing([&] { device = bench.build(); });
                // Reads the device without a null check, so the failures must come behind the
                // allocation of the device object itself.
                const bool isWhole = device->pllPrimitive && device->calibrationFunctions.calibrationPWM;
                // A missing part is fine with a negative code, and so is a whole device; a
                // half-built one that reports no error is not.
                EXPECT_TRUE(bench.status.code < 0 || isWhole);
                // Destroyed before the registers are read, so that the check sees the board as the
                // device leaves it.
                device.reset();
                EXPECT_TRUE(bench.areRegistersReachable());
            },
            kBehindTheDeviceItself);
        EXPECT_EQ(bench.status.code, 0);
        // Keeps the test from passing on a loop that ended after the first few allocations and
        // never reached the later parts.
        EXPECT_GT(attempts, 30u);
    }
}
}
