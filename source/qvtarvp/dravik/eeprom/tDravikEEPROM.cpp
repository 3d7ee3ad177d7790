/*
 * Reads and writes a board's EEPROM through a window that normally shows the chip's registers, and
 * keeps an image of it in memory. The constructor loads the image; after that, reads are answered
 * from it, and writes reach the chip only for bytes that differ or are marked as changed. Callers
 * open read or write access first and end it afterwards. Each transfer turns the window to the
 * EEPROM and back in showEEPROM(). When simulated, EEPROM bytes are neither fetched nor stored.
 */
#include "source/qvtarvp/dravik/eeprom/tDravikEEPROM.h"

#include "includes/qvhavr/runAtomic.h"
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tTimeoutTimer.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

#include <algorithm>

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/eeprom/tDravikEEPROM"};

constexpr u16 kWriteEnable = 1;

// Registers of the bridge chip that say what its windows show.
constexpr u32 kWindowC0 = 0xC0, kWindowC4 = 0xC4, kWindowF4 = 0xF4;
constexpr u32 kEEPROMBase = 0x314;
constexpr u32 kShowEEPROM = 0x8A;
}

void hideEEPROM(iBus& bus, tStatus2& status)
{
    constexpr u32 kShown = 0xFF; // what a window shows, beside its address
    tWindow bridge = bus.openWindow(1, 2, 0, 0, &status.code);
    if (!bridge) return;
    // Only a window whose low byte is still 0x8A is cleared; one that shows something else stays
    // as it is.
    if ((bus.read32(bridge, kWindowC4) & kShown) == kShowEEPROM) bus.write32(bridge, kWindowC4, 0);
    bus.releaseWindow(&bridge);
}

tDravikEEPROM::tDravikEEPROM(tDravik& chip, const tEEPROMWindow& window, bool simulated, tStatus2& status)
    : chip(chip), bus(chip.getBus()), windowOffset(window.offset), simulated(simulated)
{
    if (status.code < 0) return;
    bridgeSpace = bus.openWindow(1, 2, 0, 0, &status.code);
    chipWindow = bus.openWindow(1, 3, 0, 0, &status.code);
    beginReadAccess(status);
    loadImage(window, status);
    // Access ends even when loading failed, hence the scratch status.
    merged(status, [&](tStatus2& scratch) { endAccess(scratch); });
}

tDravikEEPROM::~tDravikEEPROM()
{
    // Ends an access that the caller left open; an error has nowhere to go from a destructor.
    dropped([&](tStatus2& scratch) { endAccess(scratch); });
    bus.releaseWindow(&bridgeSpace);
    bus.releaseWindow(&chipWindow);
}

void tDravikEEPROM::loadImage(const tEEPROMWindow& window, tStatus2& status)
{
    u32 size = window.size;
    // The size may stand in the EEPROM itself, so it is read before the image can be allocated. A
    // simulated one takes the default size.
    if (size == tEEPROMWindow::kStoredSize) {
        size = tEEPROMWindow{}.size;
        if (!simulated) {
            showEEPROM(status, [&] { size = bus.read16(chipWindow, windowOffset + window.sizeWordOffset); });
        }
    }
    if (status.code < 0) return;
    const bool isAllocated = kSource.allocating(status, 88, [&] {
        // New elements are zero and unmarked, so a simulated image starts as zeros.
        image.resize(size);
        changedAddresses.resize(size);
    });
    if (!isAllocated || simulated) return;
    for (u32 i = 0; i < size; ++i) image[i] = readChip(i, status);
}

// ----------------------------------------------------------------------------------------------- access

void tDravikEEPROM::beginReadAccess(tStatus2& status)
{
    // An open write access stays as it is: it allows reading too.
    if (status.code < 0 || accessMode != kClosed) return;
    enableAccess(true, status);
    accessMode = kReadAccess;
}

void tDravikEEPROM::beginWriteAccess(tStatus2& status)
{
    // Read access can be raised to write access directly, without ending it first.
    if (status.code < 0 || accessMode == kWriteAccess) return;
    chip.write(eepromAccess, kWriteEnable, status, kForce);
    enableAccess(true, status);
    // The mode changes even if a step above failed, so that endAccess() still undoes what took
    // effect.
    accessMode = kWriteAccess;
}

void tDravikEEPROM::endAccess(tStatus2& status)
{
    if (status.code < 0 || accessMode == kClosed) return;
    if (accessMode == kWriteAccess) chip.write(eepromAccess, 0, status, kForce);
    enableAccess(false, status);
    accessMode = kClosed;
}

// For one access only, and under the bus lock: tasks that run meanwhile, and interrupts, need the registers.
template <class F> void tDravikEEPROM::showEEPROM(tStatus2& status, F&& access)
{
    runAtomic(bus, status, [&](tStatus2&) {
        // All three registers are saved and written back. Until then the chip's registers are out
        // of reach, so access() must keep to chipWindow.
        const u32 savedC0 = bus.read32(bridgeSpace, kWindowC0);
        bus.write32(bridgeSpace, kWindowC0, 0);
        const u32 savedC4 = bus.read32(bridgeSpace, kWindowC4);
        // The low byte selects what the window shows: a base of 0xD0000000 would give 0xD000008A.
        bus.write32(bridgeSpace, kWindowC4, bus.read32(bridgeSpace, kEEPROMBase) | kShowEEPROM);
        const u32 savedF4 = bus.read32(bridgeSpace, kWindowF4);
        bus.write32(bridgeSpace, kWindowF4, 0);
        // Posted writes could still be under way; without the flush, the access might meet the old
        // window.
        bus.flushPostedWrites(nullptr);
        access();
        bus.write32(bridgeSpace, kWindowC4, savedC4);
        bus.write32(bridgeSpace, kWindowC0, savedC0);
        bus.write32(bridgeSpace, kWindowF4, savedF4);
        bus.flushPostedWrites(nullptr);
    });
}

void tDravikEEPROM::enableAccess(bool enabled, tStatus2& status)
{
    constexpr u32 kAccessEnable = 0x30;
    tWindow configuration = bus.openWindow(3, 1, 0, 0, &status.code);
    bus.write32(configuration, kAccessEnable, enabled ? 0xF : 0);
    bus.releaseWindow(&configuration);
}

// ------------------------------------------------------------------------------------------------ bytes

void tDravikEEPROM::readBytes(u32 address, u32 count, void* buffer, tStatus2& status, u32 byteOrder)
{
    if (status.code < 0) return;
    u8* bytes = static_cast<u8*>(buffer);
    // Comes before the range check: a simulated read gives zeros for every address, whatever the
    // image holds.
    if (simulated) {
        std::fill_n(bytes, count, u8{0});
        return;
    }
    if (!isInside(address, count)) return kSource.report(status, -50010, 135);
    // After an error readByte() returns 0, so the rest of the buffer is filled with zeros.
    for (u32 i = 0; i < count; ++i) bytes[inBuffer(i, count, byteOrder)] = readByte(address + i, status);
}

void tDravikEEPROM::writeBytes(u32 address, u32 count, const void* data, tStatus2& status, u32 byteOrder)
{
    if (status.code < 0 || simulated) return;
    if (!isInside(address, count)) return kSource.report(status, -50013, 207);
    const u8* bytes = static_cast<const u8*>(data);
    // After the first error the remaining bytes are skipped; those before it are already in the
    // chip.
    for (u32 i = 0; i < count; ++i) writeByte(address + i, bytes[inBuffer(i, count, byteOrder)], status);
}

void tDravikEEPROM::loadCache(tStatus2& status)
{
    if (status.code < 0) return;
    if (accessMode != kReadAccess) return kSource.report(status, -50009, 276);
    // Only marked bytes are fetched again, so this discards cached writes that were not flushed.
    for (u32 address = 0; address < image.size(); ++address) readByte(address, status);
}

void tDravikEEPROM::flushCache(tStatus2& status)
{
    if (status.code < 0) return;
    if (accessMode != kWriteAccess) return kSource.report(status, -50012, 303);
    // writeByte() returns at once for unmarked bytes, so just the changed ones cost a write.
    for (u32 address = 0; address < image.size(); ++address) writeByte(address, image[address], status);
}

u8 tDravikEEPROM::readChip(u32 address, tStatus2& status)
{
    u8 value = 0;
    showEEPROM(status, [&] { value = bus.read8(chipWindow, windowOffset + address); });
    return value;
}

// The image is as good as the chip, except for bytes that the chip does not have yet.
u8 tDravikEEPROM::readByte(u32 address, tStatus2& status)
{
    if (status.code < 0) return 0;
    // A marked byte is replaced by what the chip holds, and its cached value is lost. This needs
    // an open access, for reading or writing; other bytes need none.
    if (changedAddresses[address]) {
        if (accessMode == kClosed) {
            kSource.report(status, -50009, 135);
            return 0;
        }
        image[address] = simulated ? 0 : readChip(address, status);
        changedAddresses[address] = false;
    }
    return image[address];
}

void tDravikEEPROM::writeByte(u32 address, u8 value, tStatus2& status)
{
    // An equal, unmarked byte succeeds even without write access. If the image holds 0x5A through
    // writeCachedBytes(), it is marked, and writing 0x5A still goes out.
    if (status.code < 0 || (image[address] == value && !changedAddresses[address])) return;
    if (accessMode != kWriteAccess) return kSource.report(status, -50012, 207);
    image[address] = value;
    // Marked before the chip is touched: if the write or the wait fails, the mark stays, and the
    // image is not taken for the chip's content.
    changedAddresses[address] = true;
    if (!simulated) {
        showEEPROM(status, [&] { bus.write8(chipWindow, windowOffset + address, value); });
        // Outside showEEPROM(), because it polls a chip register and sleeps, which must not happen
        // under the bus lock.
        waitForWrite(status);
    }
    if (status.code >= 0) changedAddresses[address] = false; // else the next write or flush tries again
}

void tDravikEEPROM::waitForWrite(tStatus2& status)
{
    constexpr u32 kMaximumSleeps = 50;
    for (u32 sleeps = 0; status.code >= 0 && chip.read(eepromStatus.writing, status) != 0;) {
        sleepTimeUnits(1);
        // The 51st sleep reports the timeout, and the error status then ends the loop.
        if (++sleeps > kMaximumSleeps) kSource.report(status, -50400, 674);
    }
}
}
