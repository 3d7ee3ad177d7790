#include "source/qvtarvr/tDriverInitializer.h"

#include "source/qvtarvr/cal/calibrators/iHOLQCalBlobUpdater.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "source/qvtarvr/driverRequests.h"
#include "source/qvtarvr/eeprom/eepromCommands.h"

#include <algorithm>
#include <array>

namespace nQVUJR100 {
namespace {
constexpr u32 kProductIDAddress = 0; // 0 there: a new EEPROM
constexpr u32 kLastHeaderAddress = 0x1E, kPasswordsEnd = 756;

void writeWord(tTARVEEPROMRuntimeManager& eeprom, u32 address, u16 value, tStatus2& status)
{
    eeprom.writeBytes(address, &value, sizeof value, status);
}

// The product id is written first, its upper byte before the lower one. A process that was killed meanwhile
// has left all from the end of the header to the passwords blank.
bool isEEPROMInitialised(const tDeviceCapabilityRecord& record, tTARVEEPROMRuntimeManager& eeprom,
                         tStatus2& status)
{
    u16 productID = 0;
    std::array<u8, kPasswordsEnd - kLastHeaderAddress> rest{};
    withEEPROM(eeprom, kForReading, status, [&] {
        eeprom.readBytes(kProductIDAddress, &productID, sizeof productID, status);
        eeprom.readBytes(kLastHeaderAddress, rest.data(), sizeof rest, status);
    });
    const auto own = static_cast<u16>(record.productID);
    const bool isBegun = productID == own || productID == (own & 0xFF00);
    const bool isRestBlank = std::ranges::all_of(rest, [](u8 byte) { return byte == 0; });
    return productID != 0 && !(isBegun && isRestBlank);
}

// Places of the passwords, the two calibrations and the calibration text.
void writeHeader(const tDeviceCapabilityRecord& record, tTARVEEPROMRuntimeManager& eeprom, tStatus2& status)
{
    constexpr struct {
        u32 address;
        u16 value;
    } kHeader[] = {{0x10, 736}, {0x12, 20},  {0x14, 64},  {0x16, 336},
                   {0x18, 400}, {0x1A, 336}, {0x1C, 756}, {kLastHeaderAddress, 10}};
    writeWord(eeprom, kProductIDAddress, static_cast<u16>(record.productID), status);
    for (const auto& [address, value] : kHeader) writeWord(eeprom, address, value, status);
}

void writeFirstLoadDefaults(const tDeviceCapabilityRecord& record, tTARVEEPROMRuntimeManager& eeprom,
                            tStatus2& status)
{
    if (status.code < 0) return;
    withEEPROM(eeprom, kForWriting, status, [&] { writeHeader(record, eeprom, status); });
    withEEPROM(eeprom, kForReading, status, [&] { eeprom.loadContentMapHeader(status); });
    withEEPROM(eeprom, kForWriting, status, [&] {
        eeprom.writeWString(nQVUJP100::kPasswordRecord, std::u16string(kShortMakerTag), status);
        eeprom.writeWString(nQVUJP100::kSecondPasswordRecord, std::u16string(kLongMakerTag), status);
        eeprom.flushCache(status);
    });
    if (status.code >= 0) return;
    dropped([&](tStatus2& scratch) { // the next load tries again
        withEEPROM(eeprom, kForWriting, scratch, [&] { writeWord(eeprom, kProductIDAddress, 0, scratch); });
    });
}
}

void tDriverInitializer::initialize(tDriverProxy& driver, tStatus2& status)
{
    const auto build = [&] { driver.control(tDriver::kBuild, nullptr, nullptr, status); };
    const bool isSimulated = queryU32(driver, tDriver::kIsSimulated, status) != 0;
    if (status.code < 0) return;
    if (isSimulated) return build();

    const tDeviceCapabilityRecord* record =
        findCapabilityRecord(queryU32(driver, tDriver::kGetProductID, status), status.code);
    if (status.code < 0) return;
    build();
    if (!record->eeprom) return;

    tTARVEEPROMRuntimeManager eeprom;
    eeprom.open(&driver, status);
    if (!isEEPROMInitialised(*record, eeprom, status)) writeFirstLoadDefaults(*record, eeprom, status);
    withEEPROM(eeprom, status,
               [&] { runHOLQCalBlobUpdater(*record, driver.getDeviceGUID(status), "", eeprom, status); });
}
}
