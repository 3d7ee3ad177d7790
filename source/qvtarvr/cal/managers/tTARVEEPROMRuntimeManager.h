// A client's way to the EEPROM of a board: runs an EEPROM supervisor beside the driver and sends it one
// request for each operation.
//
//     tTARVEEPROMRuntimeManager eeprom;
//     eeprom.open(&driver, status);
//     withEEPROM(eeprom, kForWriting, status, [&] { eeprom.writeByte(address, byte, status); });
//
// One client at a time is connected to a board, others get -50103. Requests work on the image of the EEPROM
// when they are called cached, else on the chip, which needs access. tEEPROM.h shows the road of a request.
#pragma once

#include "includes/qvhavr/bracketed.h"
#include "platform/qvbevfp/calibration.h"
#include "platform/qvvoskp/tDriverBroker.h"
#include "source/qvtarvp/eeprom/iEEPROMContentMap.h"
#include "source/qvtarvr/eeprom/tEEPROMSettings.h"
#include "source/qvtarvr/tRuntimeHost.h"

struct tDeviceCapabilityRecord;

namespace nQVUJR100 {
class tTARVEEPROMRuntimeManager : public nQVSEK110::iCalibrationStorage {
public:
    QV_OBJECT(tTARVEEPROMRuntimeManager, nQVSEK110::iCalibrationStorage)
    ~tTARVEEPROMRuntimeManager() override;

    void open(tDriverProxy* device, tStatus2& status); // once, before everything else
    bool isSimulated() const { return simulated; }     // the board; true until it is known
    void connect(tStatus2& status) override;
    void disconnect(tStatus2& status) override; // runs all its steps, whatever the status holds

    void invalidateCache(tStatus2& status) override;  // opens access for reading
    void beginTransaction(tStatus2& status) override; // opens access for writing
    void endTransaction(tStatus2& status) override;
    void flushCache(tStatus2& status) override;
    void loadCache(tStatus2& status) override;

    // Bytes by address
    void readBytes(u32 address, void* buffer, u32 size, tStatus2& status);
    void writeBytes(u32 address, const void* data, u32 size, tStatus2& status);
    void writeCachedBytes(u32 address, const void* data, u32 size, tStatus2& status);
    void writeByte(u32 address, u8 value, tStatus2& status);
    void writeCachedByte(u32 address, u8 value, tStatus2& status);
    void readBlock(void* buffer, u32 address, u32 length, tStatus2& status); // cached, in the chip's order

    // Records, by their numbers in iEEPROMContentMap.h. Texts have five letters at most.
    void loadContentMapHeader(tStatus2& status); // after the header was written
    u32 queryContentMap(tStatus2& status);
    void selectSection(u32 section, tStatus2& status) override;
    u32 getSection(tStatus2& status) override;
    void copySection(tStatus2& status) override;
    nQVUJP100::tEEPROMPlace getSectionPlace(u32 section, tStatus2& status);
    void readRecordById(u32 record, void* buffer, u32 size, tStatus2& status); // cached, as the next one
    void writeRecordById(u32 record, const void* data, u32 size, tStatus2& status);
    std::u16string readWString(u32 record, u32 length, tStatus2& status);
    std::u16string readCachedWString(u32 record, u32 length, tStatus2& status);
    void writeWString(u32 record, const std::u16string& text, tStatus2& status);
    void writeCachedWString(u32 record, const std::u16string& text, tStatus2& status);

    // Calibration items of the selected section, cached.
    using tItem = nQVUJP100::tCalibrationItem;
    u8 readCalibrationByte(const tItem& item, tStatus2& status);
    float readCalibrationFloat(const tItem& item, tStatus2& status);
    void writeCalibrationByte(const tItem& item, u8 value, tStatus2& status);
    void writeCalibrationFloat(const tItem& item, float value, tStatus2& status);

    // This storage has no typed values.
    u32 queryStorage(tStatus2& status) override;
    void writeValue(const nQVSEK110::tCalibrationContext&, const nQVBIM100::tValuePtr&,
                    tStatus2& status) override;
    void storeValue(const nQVSEK110::tCalibrationContext&, const nQVBIM100::tValuePtr&,
                    tStatus2& status) override;
    void updateValue(const nQVSEK110::tCalibrationContext&, const nQVBIM100::tValuePtr&,
                     tStatus2& status) override;
    void readValue(const nQVSEK110::tCalibrationContext&, nQVBIM100::tValuePtr&, tStatus2& status) override;

protected:
    // After each of the two single-byte writes, for those who keep a copy of the EEPROM.
    virtual void notifyWritten(u32, const void*, u32, tStatus2&) {}

private:
    void send(u32 command, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status);
    template <class Key> void read(u32 command, Key key, void* buffer, u32 size, tStatus2& status);
    template <class Key> void write(u32 command, Key key, const void* data, u32 size, tStatus2& status);
    u32 ask(u32 command, u32 onError, tStatus2& status);
    std::u16string readText(u32 command, u32 record, u32 length, tStatus2& status);

    tGUID device;
    std::string hostName;
    const tDeviceCapabilityRecord* record = nullptr;
    bool simulated = true;
    tEEPROMSettings settings;
    tRuntimeHost runtime;
    bool isCommitted = false; // the supervisor
};

// Connected during the steps.
template <class Steps> void withEEPROM(tTARVEEPROMRuntimeManager& eeprom, tStatus2& status, Steps&& steps)
{
    bracketed(
        status, [&](tStatus2& scratch) { eeprom.connect(scratch); },
        [&](tStatus2& scratch) { eeprom.disconnect(scratch); }, steps);
}

// With access to the chip during the steps.
enum tEEPROMAccess { kForReading, kForWriting };
template <class Steps> void withEEPROMAccess(tTARVEEPROMRuntimeManager& eeprom, tEEPROMAccess access,
                                             tStatus2& status, Steps&& steps)
{
    const auto begin = [&](tStatus2& scratch) {
        access == kForWriting ? eeprom.beginTransaction(scratch) : eeprom.invalidateCache(scratch);
    };
    bracketed(
        status, begin, [&](tStatus2& scratch) { eeprom.endTransaction(scratch); }, steps);
}

// Both.
template <class Steps>
void withEEPROM(tTARVEEPROMRuntimeManager& eeprom, tEEPROMAccess access, tStatus2& status, Steps&& steps)
{
    withEEPROM(eeprom, status, [&] { withEEPROMAccess(eeprom, access, status, steps); });
}
}
