// The EEPROM beside the board chip. It shows in the chip's window when the bridge chip is switched over to
// it, and then no register of the chip does. So it shows for each single byte only.
#pragma once

#include "platform/bus/iBus.h"
#include "source/qvtarvp/dravik/eeprom/tBaseDravikEEPROM.h"

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
struct tEEPROMWindow {
    static constexpr u32 kStoredSize = 0xFFFFFFFF; // the size stands in the EEPROM itself

    u32 offset = 0x400; // in the chip's window
    u32 size = 1024;
    u32 sizeWordOffset = 0;
};

// Shows the chip again after a process that was killed while the EEPROM did.
void hideEEPROM(iBus& bus, tStatus2& status);

class tDravikEEPROM final : public tBaseDravikEEPROM {
public:
    // A simulated board has no EEPROM: reads answer 0, and writes stay in the image.
    tDravikEEPROM(nQVUJRLP100::nDravik::tDravik& chip, const tEEPROMWindow& window, bool simulated,
                  tStatus2& status);
    ~tDravikEEPROM() override;
    tDravikEEPROM(const tDravikEEPROM&) = delete;
    tDravikEEPROM& operator=(const tDravikEEPROM&) = delete;

    void readBytes(u32 address, u32 count, void* buffer, tStatus2& status, u32 byteOrder) override;
    void writeBytes(u32 address, u32 count, const void* data, tStatus2& status, u32 byteOrder) override;
    void loadCache(tStatus2& status) override;
    void flushCache(tStatus2& status) override;
    void beginReadAccess(tStatus2& status) override;
    void beginWriteAccess(tStatus2& status) override;
    void endAccess(tStatus2& status) override;

private:
    void loadImage(const tEEPROMWindow& window, tStatus2& status);
    u8 readByte(u32 address, tStatus2& status);
    void writeByte(u32 address, u8 value, tStatus2& status);
    void waitForWrite(tStatus2& status);
    u8 readChip(u32 address, tStatus2& status);
    template <class F> void showEEPROM(tStatus2& status, F&& access);
    void enableAccess(bool enabled, tStatus2& status);

    nQVUJRLP100::nDravik::tDravik& chip;
    iBus& bus;
    const u32 windowOffset;
    const bool simulated;
    tWindow bridgeSpace = 0, chipWindow = 0;
    enum { kReadAccess, kWriteAccess, kClosed } accessMode = kClosed;
};
}
