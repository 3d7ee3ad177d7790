// Access to the EEPROM for tools that know nothing of the module but the names of its functions.
#include "platform/qvvoskp/tResourcePool.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "tests/support/tDrivenBoard.h"

#include <dlfcn.h>

namespace {
template <class Function> Function* find(const char* name)
{
    void* const symbol = dlsym(RTLD_DEFAULT, name);
    EXPECT_NE(symbol, nullptr) << name;
    return reinterpret_cast<Function*>(symbol);
}

struct ExportedFunctions : testing::Test, tSimulatedTime {
    static constexpr u32 kSize = 1024;

    const std::shared_ptr<tEEPROMBytes> eeprom = calibratedEEPROM(kModelQ318);
    tStatus2 status;
    tSimulatedDevice device{kModelQ318, kDevice, status, eeprom};

    i32 (*const writeByte)(const char*, i32, u32) = find<i32(const char*, i32, u32)>("writeEEPROM");
    i32 (*const writeBytes)(const char*, i32, const u8*,
                            u32) = find<i32(const char*, i32, const u8*, u32)>("writeEEPROM_MultiByte");
    i32 (*const setByte)(const char*, i32, const u8*) = find<i32(const char*, i32, const u8*)>("setEEPROM");
    i32 (*const readBytes)(const char*, i32, u8*,
                           u32) = find<i32(const char*, i32, u8*, u32)>("readEEPROM_MultiByte");
    i32 (*const readByte)(const char*, i32, u8*) = find<i32(const char*, i32, u8*)>("readEEPROM");
};

TEST_F(ExportedFunctions, ReadAndWriteBytes)
{
    constexpr u8 kBytes[] = {1, 2, 3, 4};
    u8 read[4] = {};
    EXPECT_EQ(writeBytes("dev1", 1000, kBytes, 4), 0) << "names have no letter case";
    EXPECT_EQ(writeByte("Dev1", 1001, 0x1FF), 0);
    EXPECT_EQ(setByte("Dev1", 1002, &kBytes[3]), 0);
    EXPECT_EQ(readBytes("Dev1", 1000, read, 4), 0);
    EXPECT_EQ(std::vector<u8>(read, read + 4), (std::vector<u8>{1, 0xFF, 4, 4}));
    EXPECT_TRUE(std::equal(read, read + 4, eeprom->begin() + 1000));
    EXPECT_EQ(readByte("Dev1", 1003, read), 0);
    EXPECT_EQ(read[0], 4);
    EXPECT_EQ(writeBytes("Dev1", 0, kBytes, 0), 0);
}

TEST_F(ExportedFunctions, RefuseWhatIsNotThere)
{
    u8 byte = 0;
    EXPECT_EQ(readByte(nullptr, 0, &byte), -50150);
    EXPECT_EQ(readByte("Dev1", 0, nullptr), -50150);
    EXPECT_EQ(writeBytes("Dev1", 0, nullptr, 1), -50150);
    EXPECT_LT(readByte("Dev2", 0, &byte), 0);
    EXPECT_EQ(readByte("Dev1", kSize, &byte), -50010);
    EXPECT_EQ(writeByte("Dev1", -1, 0), -50013);
}

// What such a write has left in the image would go to the chip with the next one.
TEST_F(ExportedFunctions, ForgetAWriteThatFailsHalfWay)
{
    const tEEPROMBytes before = *eeprom;
    constexpr u8 kBytes[] = {1, 2, 3, 4};
    EXPECT_EQ(writeBytes("Dev1", kSize - 2, kBytes, 4), -50013);
    EXPECT_EQ(setByte("Dev1", 1000, &before[1000]), 0);
    EXPECT_TRUE(*eeprom == before);
}

TEST_F(ExportedFunctions, RespectOtherClients)
{
    using nQVDOSK120::tDriverBroker;
    u8 byte = 7;
    const tEEPROMBytes before = *eeprom;
    nQVDOSK100::tResourcePool& pool = *nQVDOSK100::tResourcePool::instance(status);
    const nQVDOSK100::tGeneralIdentifier converter(kDevice, nPrimitiveName::AI_ADC, 0);
    pool.reserveResource(converter, nullptr, status);
    EXPECT_EQ(setByte("Dev1", 1000, &byte), -50103) << "a task runs";
    pool.releaseResource(converter, nullptr, status);

    nQVDOSK120::tDriverProxy driver(kDevice, status);
    nQVUJR100::tTARVEEPROMRuntimeManager other;
    other.open(&driver, status);
    withEEPROM(other, status, [&] {
        driver.control(12, nullptr, nullptr, status);
        EXPECT_EQ(setByte("Dev1", 1000, &byte), -50103);
        pool.reserveResource(converter, nullptr, status);
        EXPECT_EQ(status.code, -50103) << "the board is still reserved";
        status.clear();
        driver.control(13, nullptr, nullptr, status);
    });
    EXPECT_TRUE(*eeprom == before);
    EXPECT_EQ(setByte("Dev1", 1000, &byte), 0);
    EXPECT_EQ(status.code, 0);
}
}
