/*
 * Reads and writes single bytes or blocks in the EEPROM of a board that is given by name. The
 * exported functions hand their steps to useEEPROM, which finds the board, opens a proxy to its
 * driver, creates the EEPROM manager named in the capability record, and runs the steps while the
 * board is reserved. Writers go through changeEEPROM, which adds write access and tidies the image
 * after a failure. The final status code is the return value.
 */
#include "source/qvtarvr/eeprom/manufacturingEEPROMAccess.h"

#include "includes/qvhavr/createAs.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "source/qvtarvr/driverRequests.h"
#include "source/qvtarvr/tAttributeReflector.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

using namespace nQVUJR100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvr/eeprom/manufacturingEEPROMAccess"};

struct tBoard {
    tGUID device;
    const tDeviceCapabilityRecord* record = nullptr;
};

// A board whose record has no EEPROM gives -200152, reported under the errorLine of the calling
// function.
tBoard findBoard(const char* name, u32 errorLine, tStatus2& status)
{
    tBoard board;
    auto* configuration = getHardwareConfigurationSession(status);
    if (!configuration) return board;
    auto* devices = configuration->getDeviceConfiguration();
    const std::string_view narrow(name);
    // Each char becomes one char16_t, so the name is taken as plain ASCII.
    board.device =
        devices->getDeviceGuidByDeviceIdentifier(std::u16string(narrow.begin(), narrow.end()), status);
    board.record = findCapabilityRecord(devices->getProductNumber(board.device, status), status.code);
    if (status.code >= 0 && !board.record->eeprom) kSource.report(status, -200152, errorLine);
    return board;
}

// The steps find the EEPROM connected, and the board reserved.
template <class Steps> i32 useEEPROM(const char* name, const void* bytes, u32 errorLine, Steps&& steps)
{
    tStatus2 status;
    // Refused before the hardware configuration is touched.
    if (!name || !bytes) return -50150;
    allocating(status.code, [&] {
        const tBoard board = findBoard(name, errorLine, status);
        if (status.code < 0) return;
        // Declared before the EEPROM manager, which is opened with its address, so that it is
        // destroyed after the manager.
        tDriverProxy driver(board.device, status);
        const auto eeprom =
            createAs<tTARVEEPROMRuntimeManager>(board.record->eeprom->runtimeManagerClass, status);
        if (!eeprom) return;
        eeprom->open(&driver, status);
        withEEPROM(*eeprom, status,
                   [&] { withReservedBoard(driver, status, [&] { steps(*eeprom, status); }); });
    });
    return status.code;
}

// After a write that failed half way: its bytes must not wait in the image for the next one who stores it.
// Reading takes them from the chip. Those of others stay, such as a password that the chip has refused.
void forgetChanges(tTARVEEPROMRuntimeManager& eeprom, i32 address, u32 count, tStatus2& status)
{
    withEEPROMAccess(eeprom, kForReading, status, [&] {
        // The value is thrown away; only the effect of the read on the image counts.
        u8 byte = 0;
        for (u32 i = 0; i < count && status.code >= 0; ++i)
            eeprom.readBytes(static_cast<u32>(address) + i, &byte, sizeof byte, status);
    });
}

template <class Steps>
i32 changeEEPROM(const char* name, const void* bytes, i32 address, u32 count, u32 errorLine, Steps&& steps)
{
    return useEEPROM(name, bytes, errorLine, [&](auto& eeprom, tStatus2& status) {
        withEEPROMAccess(eeprom, kForWriting, status, [&] { steps(eeprom, status); });
        // Write access has ended here, so forgetChanges can begin its own for reading, with the
        // board still reserved. Its errors are dropped, and the caller gets the one that stopped
        // the write.
        if (status.code < 0)
            dropped([&](tStatus2& scratch) { forgetChanges(eeprom, address, count, scratch); });
    });
}
}

i32 writeEEPROM(const char* device, i32 address, u32 value)
{
    return changeEEPROM(device, &value, address, 1, 65, [&](auto& eeprom, tStatus2& status) {
        // Only the lowest byte is stored: 0x1234 writes 0x34.
        eeprom.writeByte(static_cast<u32>(address), static_cast<u8>(value), status);
    });
}

i32 writeEEPROM_MultiByte(const char* device, i32 startAddress, const u8* bytes, u32 count)
{
    return changeEEPROM(device, bytes, startAddress, count, 137, [&](auto& eeprom, tStatus2& status) {
        for (u32 i = 0; i < count && status.code >= 0; ++i)
            eeprom.writeCachedByte(static_cast<u16>(static_cast<u32>(startAddress) + i), bytes[i], status);
        // One flush after the loop, so the bytes are in the image before the chip gets them. With
        // a count of 0 the loop does nothing, but the flush is still called.
        eeprom.flushCache(status);
    });
}

i32 setEEPROM(const char* device, i32 address, const u8* value)
{
    return changeEEPROM(device, value, address, 1, 285, [&](auto& eeprom, tStatus2& status) {
        eeprom.writeCachedByte(static_cast<u32>(address), *value, status);
        // The flush takes no address, so it is not limited to this byte.
        eeprom.flushCache(status);
    });
}

i32 readEEPROM_MultiByte(const char* device, i32 startAddress, u8* buffer, u32 count)
{
    // Reading leaves no changes to undo, so it bypasses changeEEPROM. The buffer must have room
    // for count bytes.
    return useEEPROM(device, buffer, 220, [&](auto& eeprom, tStatus2& status) {
        withEEPROMAccess(eeprom, kForReading, status,
                         [&] { eeprom.readBlock(buffer, static_cast<u32>(startAddress), count, status); });
    });
}

i32 readEEPROM(const char* device, i32 address, u8* buffer)
{
    return readEEPROM_MultiByte(device, address, buffer, 1);
}
