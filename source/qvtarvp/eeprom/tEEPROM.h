// The way to the EEPROM of a board for everybody else: bytes by address, and records by name.
//
//     float volts = 0;
//     eeprom.setMapValue(kSelfCalibrationSection, status);
//     eeprom.readCachedRecordById(kReferenceVoltageRecord, &volts, sizeof volts, status);
//
// A record moves only as a whole: another size is refused with -50005. Sizes count bytes, also those of
// texts. iBaseEEPROM tells about access and cache.
//
// The driver uses this class directly. A request of a client or a calibration takes this road:
//
//     tTARVEEPROMRuntimeManager  makes a control code of it                source/qvtarvr/cal/managers/
//     tRuntimeHost               carries it to the driver's side           source/qvtarvr/
//     tEEPROMSupervisor          has the EEPROM to itself, calls tEEPROM   source/qvtarvr/eeprom/
//     tEEPROM                    finds the record in the content map       here
//     tDravikEEPROM              keeps the image, reaches the chip         source/qvtarvp/dravik/eeprom/
#pragma once

#include "source/qvtarvp/eeprom/iBaseEEPROM.h"
#include "source/qvtarvp/eeprom/iEEPROMContentMap.h"

namespace nQVUJP100 {
class tEEPROM {
public:
    QV_CLASS_ID(tEEPROM)

    // Both live longer. An operation whose object is missing reports -50004.
    tEEPROM(iEEPROMContentMap* contentMap, iBaseEEPROM* eeprom) : contentMap(contentMap), eeprom(eeprom) {}

    // Tells the content map what stands in the header of the EEPROM: at first, and after the header changed.
    // Ends an access that is open.
    void initialize(tStatus2& status);

    void beginReadAccess(tStatus2& status);
    void beginWriteAccess(tStatus2& status);
    void endAccess(tStatus2& status);
    void loadCache(tStatus2& status);
    void flushCache(tStatus2& status);

    void readBytes(u32 address, void* buffer, u32 count, tStatus2& status);
    void writeBytes(u32 address, const void* data, u32 count, tStatus2& status);
    void readCachedBytes(u32 address, void* buffer, u32 count, tStatus2& status);
    void writeCachedBytes(u32 address, const void* data, u32 count, tStatus2& status);
    void readCachedBlocks(u32 address, void* buffer, u32 blockSize, u32 blockCount, tStatus2& status);

    void setMapOptions(const void* buffer, u32 size, tStatus2& status);
    u32 getMapOption(tStatus2& status);
    u32 forwardToContentMap(u32 value, tStatus2& status);
    void setMapValue(u32 section, tStatus2& status); // selects the section of the records below
    u32 getMapValue(tStatus2& status);
    u32 getSectionValueA(u32 section, tStatus2& status); // its address
    u32 getSectionValueB(u32 section, tStatus2& status); // its length
    u32 getSectionValueC(u32 section, tStatus2& status);
    u32 getSectionValueD(u32 section, tStatus2& status);

    // Overwrites the self-calibration with the external one. Needs write access.
    void copySection(tStatus2& status);

    void readRecordByKeys(const tCalibrationItem& item, void* buffer, u32 size, tStatus2& status);
    void writeRecordByKeys(const tCalibrationItem& item, const void* data, u32 size, tStatus2& status);
    void readCachedRecordByKeys(const tCalibrationItem& item, void* buffer, u32 size, tStatus2& status);
    void writeCachedRecordByKeys(const tCalibrationItem& item, const void* data, u32 size, tStatus2& status);

    void readRecordById(u32 record, void* buffer, u32 size, tStatus2& status);
    void writeRecordById(u32 record, const void* data, u32 size, tStatus2& status);
    void readCachedRecordById(u32 record, void* buffer, u32 size, tStatus2& status);
    void writeCachedRecordById(u32 record, const void* data, u32 size, tStatus2& status);

    void readCachedPowerupRecord(u32 kind, u32 index, void* buffer, u32 size, tStatus2& status);
    void writeCachedPowerupRecord(u32 kind, u32 index, const void* data, u32 size, tStatus2& status);
    void flushPowerupRecord(u32 kind, u32 index, tStatus2& status); // and nothing else of the cache

    // A text may be shorter than its record; the rest is filled with zeros. When a straight write fails, the
    // record gets its old text back.
    void readStringById(u32 record, void* text, u32 size, tStatus2& status);
    void writeStringById(u32 record, const void* text, u32 size, tStatus2& status);
    void readCachedStringById(u32 record, void* text, u32 size, tStatus2& status);
    void writeCachedStringById(u32 record, const void* text, u32 size, tStatus2& status);

private:
    struct tErrorLines {
        u32 missing, mismatch;
    };
    template <auto move, class Record, class Buffer>
    void moveRecord(const Record& record, Buffer* buffer, u32 size, tErrorLines lines, tStatus2& status);
    tEEPROMPlace locateText(u32 record, u32 size, tErrorLines lines, tStatus2& status);
    template <auto move, class Buffer>
    void moveText(const tEEPROMPlace& place, Buffer* text, u32 size, tStatus2& status);
    void flushPlace(const tEEPROMPlace& place, tStatus2& status);
    template <class Steps> void replace(const tEEPROMPlace& place, tStatus2& status, Steps&& steps);

    iEEPROMContentMap* const contentMap;
    iBaseEEPROM* const eeprom;
    u32 byteOrder = kReverseBytes; // the content map's
};
}
