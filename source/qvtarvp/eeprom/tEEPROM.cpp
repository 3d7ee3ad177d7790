/*
 * Joins a board's EEPROM with the content map that knows where its records lie, so that callers
 * can name a record instead of an address. A record call asks the map for the place, checks its
 * length against the caller's size and moves the bytes straight to or from the chip or through the
 * cached image. initialize has to come first, since it feeds the header to the map and takes over
 * the byte order for later transfers. Texts move letter by letter, and replace puts old bytes back
 * when overwriting them on the chip fails.
 */
#include "source/qvtarvp/eeprom/tEEPROM.h"

#include "includes/qvhavr/tErrorSource.h"

#include <vector>

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/eeprom/tEEPROM"};

constexpr i32 kMissing = -50004, kMismatch = -50005;

// Whether the operation may go on.
bool isReady(bool hasObjects, u32 line, tStatus2& status)
{
    if (status.code >= 0 && !hasObjects) kSource.report(status, kMissing, line);
    return status.code >= 0;
}

// Gives the two numbers a type of their own, so that the overloads of locate, and with them
// moveRecord, can tell a power-up record from a record id, which is a plain u32.
struct tPowerupRecord {
    u32 kind, index;
};

tEEPROMPlace locate(const iEEPROMContentMap& map, const tCalibrationItem& item, tStatus2& status)
{
    return map.locateRecordByKeys(item, status);
}
tEEPROMPlace locate(const iEEPROMContentMap& map, u32 record, tStatus2& status)
{
    return map.locateRecordById(record, status);
}
tEEPROMPlace locate(const iEEPROMContentMap& map, const tPowerupRecord& record, tStatus2& status)
{
    return map.locatePowerupRecord(record.kind, record.index, status);
}
}

void tEEPROM::initialize(tStatus2& status)
{
    if (!isReady(contentMap && eeprom, 871, status)) return;
    tEEPROMHeader header;
    // Each base has its length two bytes behind it: the base of the self-calibration lies at 24,
    // its length at 26. The references let the loop below fill the header directly.
    const struct {
        u32 address;
        u32& word;
    } words[] = {
        {16, header.textAreaBase},          {20, header.externalCalibrationBase},
        {24, header.selfCalibrationBase},   {28, header.calibrationTextAddress},
        {18, header.textAreaLength},        {22, header.externalCalibrationLength},
        {26, header.selfCalibrationLength}, {30, header.calibrationTextCapacity},
    };
    eeprom->beginReadAccess(status);
    for (const auto& [address, word] : words) {
        u16 value = 0;
        // Uses the default byte order, since the map is asked for the order of the records only
        // afterwards. After an error the remaining reads do nothing.
        eeprom->readBytes(address, sizeof value, &value, status);
        word = value;
    }
    u8 headerByte = 0;
    eeprom->readBytes(2, sizeof headerByte, &headerByte, status);
    header.headerByte = headerByte;
    // The access has to be ended even when a read failed, and endAccess does nothing on an error
    // status, so it gets a separate one.
    merged(status, [&](tStatus2& scratch) { eeprom->endAccess(scratch); });

    contentMap->initialize(header, status);
    byteOrder = contentMap->getByteOrder();
}

// -------------------------------------------------------------------------------------- access and bytes

void tEEPROM::beginReadAccess(tStatus2& status)
{
    // Apart from initialize, no method here opens an access by itself: the caller has to open one
    // before a transfer to or from the chip and end it afterwards.
    if (isReady(eeprom, 163, status)) eeprom->beginReadAccess(status);
}

void tEEPROM::beginWriteAccess(tStatus2& status)
{
    if (isReady(eeprom, 180, status)) eeprom->beginWriteAccess(status);
}

void tEEPROM::endAccess(tStatus2& status)
{
    // With an error status the access stays open, so after a failed transfer the caller has to
    // pass a status without an error.
    if (isReady(eeprom, 193, status)) eeprom->endAccess(status);
}

void tEEPROM::flushCache(tStatus2& status)
{
    if (isReady(eeprom, 210, status)) eeprom->flushCache(status);
}

void tEEPROM::loadCache(tStatus2& status)
{
    if (isReady(eeprom, 223, status)) eeprom->loadCache(status);
}

void tEEPROM::writeBytes(u32 address, const void* data, u32 count, tStatus2& status)
{
    if (isReady(eeprom, 236, status)) eeprom->writeBytes(address, count, data, status, byteOrder);
}

void tEEPROM::writeCachedBytes(u32 address, const void* data, u32 count, tStatus2& status)
{
    if (isReady(eeprom, 249, status)) eeprom->writeCachedBytes(address, count, data, status, byteOrder);
}

void tEEPROM::readBytes(u32 address, void* buffer, u32 count, tStatus2& status)
{
    if (isReady(eeprom, 262, status)) eeprom->readBytes(address, count, buffer, status, byteOrder);
}

void tEEPROM::readCachedBytes(u32 address, void* buffer, u32 count, tStatus2& status)
{
    if (isReady(eeprom, 275, status)) eeprom->readCachedBytes(address, count, buffer, status, byteOrder);
}

void tEEPROM::readCachedBlocks(u32 address, void* buffer, u32 blockSize, u32 blockCount, tStatus2& status)
{
    if (!isReady(eeprom, 289, status) || blockSize == 0) return;
    u8* block = static_cast<u8*>(buffer);
    // Reads block by block, because the byte order applies within each call. With a block size of
    // 2 and a count of 3 from address 40, the reads start at 40, 42 and 44, and each block is
    // ordered by itself.
    for (u32 i = 0; i < blockCount && status.code >= 0; ++i) {
        eeprom->readCachedBytes(address, blockSize, block, status, byteOrder);
        address += blockSize;
        block += blockSize;
    }
}

// ------------------------------------------------------------------------------------------- content map

void tEEPROM::setMapOptions(const void* buffer, u32 size, tStatus2& status)
{
    if (isReady(contentMap, 44, status)) contentMap->setOptions(buffer, size, status);
}

u32 tEEPROM::getMapOption(tStatus2& status)
{
    return isReady(contentMap, 70, status) ? contentMap->getOption() : 0;
}

void tEEPROM::setMapValue(u32 section, tStatus2& status)
{
    // Chooses the section in which the calls by keys and by id look up their records, until
    // another one is chosen.
    if (isReady(contentMap, 85, status)) contentMap->selectSection(section, status);
}

u32 tEEPROM::getMapValue(tStatus2& status)
{
    return isReady(contentMap, 98, status) ? contentMap->getSelectedSection() : 0;
}

u32 tEEPROM::getSectionValueB(u32 section, tStatus2& status)
{
    return isReady(contentMap, 111, status) ? contentMap->getSectionLength(section, status) : 0;
}

u32 tEEPROM::getSectionValueA(u32 section, tStatus2& status)
{
    return isReady(contentMap, 124, status) ? contentMap->getSectionBase(section, status) : 0;
}

u32 tEEPROM::getSectionValueC(u32 section, tStatus2& status)
{
    return isReady(contentMap, 137, status) ? contentMap->getSectionValueC(section, status) : 0;
}

u32 tEEPROM::getSectionValueD(u32 section, tStatus2& status)
{
    return isReady(contentMap, 150, status) ? contentMap->getSectionValueD(section, status) : 0;
}

u32 tEEPROM::forwardToContentMap(u32 value, tStatus2& status)
{
    return isReady(contentMap, 938, status) ? contentMap->forward(value, status) : 0;
}

// Works by address, so the selected section does not matter and stays.
void tEEPROM::copySection(tStatus2& status)
{
    if (!isReady(contentMap && eeprom, 821, status)) return;
    std::vector<u8> section;
    const u32 size = contentMap->getSectionLength(kExternalCalibrationSection, status);
    if (!allocating(status.code, [&] { section.resize(size); })) return;
    // This read and the cached write below both use the default byte order, so the write undoes
    // what the read reordered and the section arrives with its bytes as they were.
    eeprom->readBytes(contentMap->getSectionBase(kExternalCalibrationSection, status), size, section.data(),
                      status);
    const tEEPROMPlace own{contentMap->getSectionBase(kSelfCalibrationSection, status), size};
    replace(own, status, [&] {
        eeprom->writeCachedBytes(own.address, size, section.data(), status);
        eeprom->flushCache(status);
    });
}

// Takes a part of the image to the chip. What else waits there may be a calibration that is not wanted yet.
// A byte that the chip does not take stays for the next write-back, and so do those behind it.
void tEEPROM::flushPlace(const tEEPROMPlace& place, tStatus2& status)
{
    for (u32 i = 0; i < place.length && status.code >= 0; ++i) {
        u8 byte = 0;
        // A single byte has no order, so the default one will do whatever the records use.
        eeprom->readCachedBytes(place.address + i, sizeof byte, &byte, status);
        eeprom->writeBytes(place.address + i, sizeof byte, &byte, status);
    }
}

// Half of a new password opens for nobody, and half of a calibration measures wrongly. So when the steps
// fail, the place gets back what it had.
template <class Steps> void tEEPROM::replace(const tEEPROMPlace& place, tStatus2& status, Steps&& steps)
{
    std::vector<u8> before;
    // The memory is taken before the steps begin, so a failure here leaves the place untouched.
    if (status.code < 0 || !allocating(status.code, [&] { before.resize(place.length); })) return;
    dropped([&](tStatus2& scratch) { // a place outside the EEPROM is for the steps to refuse
        readCachedBytes(place.address, before.data(), place.length, scratch);
    });
    steps();
    if (status.code >= 0) return;
    // The steps may have changed the image, as in copySection, or the chip directly, as in
    // writeStringById, so the old bytes go into the image and from there to the chip. The scratch
    // status lets this run despite the error, and the caller still sees the error of the steps.
    dropped([&](tStatus2& scratch) {
        writeCachedBytes(place.address, before.data(), place.length, scratch);
        flushPlace(place, scratch);
    });
}

// ----------------------------------------------------------------------------------------------- records

template <auto move, class Record, class Buffer>
void tEEPROM::moveRecord(const Record& record, Buffer* buffer, u32 size, tErrorLines lines, tStatus2& status)
{
    if (!isReady(contentMap && eeprom, lines.missing, status)) return;
    // The type of record picks the overload of locate. Records by keys and by id depend on the
    // selected section, and the result is used as an address in the EEPROM, so the map must not be
    // giving places from the start of the section.
    const tEEPROMPlace place = locate(*contentMap, record, status);
    if (status.code < 0) return;
    // A record is moved whole or not at all: 2 bytes for a record of 4 are refused with -50005
    // before anything is transferred.
    if (place.length != size) return kSource.report(status, kMismatch, lines.mismatch);
    (eeprom->*move)(place.address, size, buffer, status, byteOrder);
}

void tEEPROM::writeRecordByKeys(const tCalibrationItem& item, const void* data, u32 size, tStatus2& status)
{
    moveRecord<&iBaseEEPROM::writeBytes>(item, data, size, {317, 326}, status);
}

void tEEPROM::readRecordByKeys(const tCalibrationItem& item, void* buffer, u32 size, tStatus2& status)
{
    moveRecord<&iBaseEEPROM::readBytes>(item, buffer, size, {348, 357}, status);
}

void tEEPROM::writeCachedRecordByKeys(const tCalibrationItem& item, const void* data, u32 size,
                                      tStatus2& status)
{
    moveRecord<&iBaseEEPROM::writeCachedBytes>(item, data, size, {379, 388}, status);
}

void tEEPROM::readCachedRecordByKeys(const tCalibrationItem& item, void* buffer, u32 size, tStatus2& status)
{
    moveRecord<&iBaseEEPROM::readCachedBytes>(item, buffer, size, {410, 419}, status);
}

void tEEPROM::writeRecordById(u32 record, const void* data, u32 size, tStatus2& status)
{
    moveRecord<&iBaseEEPROM::writeBytes>(record, data, size, {439, 448}, status);
}

void tEEPROM::readRecordById(u32 record, void* buffer, u32 size, tStatus2& status)
{
    moveRecord<&iBaseEEPROM::readBytes>(record, buffer, size, {462, 471}, status);
}

void tEEPROM::writeCachedRecordById(u32 record, const void* data, u32 size, tStatus2& status)
{
    moveRecord<&iBaseEEPROM::writeCachedBytes>(record, data, size, {485, 494}, status);
}

void tEEPROM::readCachedRecordById(u32 record, void* buffer, u32 size, tStatus2& status)
{
    moveRecord<&iBaseEEPROM::readCachedBytes>(record, buffer, size, {508, 518}, status);
}

void tEEPROM::writeCachedPowerupRecord(u32 kind, u32 index, const void* data, u32 size, tStatus2& status)
{
    moveRecord<&iBaseEEPROM::writeCachedBytes>(tPowerupRecord{kind, index}, data, size, {774, 783}, status);
}

void tEEPROM::readCachedPowerupRecord(u32 kind, u32 index, void* buffer, u32 size, tStatus2& status)
{
    moveRecord<&iBaseEEPROM::readCachedBytes>(tPowerupRecord{kind, index}, buffer, size, {797, 806}, status);
}

void tEEPROM::flushPowerupRecord(u32 kind, u32 index, tStatus2& status)
{
    if (!isReady(contentMap && eeprom, 790, status)) return;
    // Only the bytes of this record go out, 964 to 967 for a place {964, 4}. A failed lookup gives
    // {0, 0}, which moves nothing.
    flushPlace(contentMap->locatePowerupRecord(kind, index, status), status);
}

// ------------------------------------------------------------------------------------------------- texts

tEEPROMPlace tEEPROM::locateText(u32 record, u32 size, tErrorLines lines, tStatus2& status)
{
    if (!isReady(contentMap && eeprom, lines.missing, status)) return {};
    if (size % sizeof(char16_t) != 0) reportCode(&status.code, -50150);
    const tEEPROMPlace place = contentMap->locateTextRecord(record, status);
    // Unlike a record, a text may be shorter than its place; only a longer one is refused.
    if (status.code >= 0 && place.length < size) kSource.report(status, kMismatch, lines.mismatch);
    return place;
}

// Letter by letter, since each has the byte order of the records. With reversed records a text begins at the
// end of its place.
template <auto move, class Buffer>
void tEEPROM::moveText(const tEEPROMPlace& place, Buffer* text, u32 size, tStatus2& status)
{
    constexpr u32 kLetterSize = sizeof(char16_t);
    if (status.code < 0) return;
    const auto getAddress = [&](u32 offset) {
        // In a place {100, 8} the letters go to 100, 102, 104 and 106, or with kept bytes to 106,
        // 104, 102 and 100. locateText has ensured that size is even and fits, so the subtraction
        // cannot fall below zero.
        return place.address + (byteOrder == kReverseBytes ? offset : place.length - kLetterSize - offset);
    };
    u32 offset = 0;
    for (; offset < size; offset += kLetterSize)
        (eeprom->*move)(getAddress(offset), kLetterSize, text + offset, status, byteOrder);
    // A const buffer means writing. The rest of the place then gets zero letters, so that nothing
    // of a longer old text stays: with 4 bytes for a place of 8, offsets 4 and 6 are cleared. A
    // size of 0 clears the whole text.
    if constexpr (std::is_const_v<Buffer>) {
        constexpr char16_t kFiller = 0;
        for (; offset + kLetterSize <= place.length && status.code >= 0; offset += kLetterSize)
            (eeprom->*move)(getAddress(offset), kLetterSize, &kFiller, status, byteOrder);
    }
}

void tEEPROM::writeStringById(u32 record, const void* text, u32 size, tStatus2& status)
{
    const tEEPROMPlace place = locateText(record, size, {535, 546}, status);
    replace(place, status,
            [&] { moveText<&iBaseEEPROM::writeBytes>(place, static_cast<const u8*>(text), size, status); });
}

void tEEPROM::readStringById(u32 record, void* text, u32 size, tStatus2& status)
{
    const tEEPROMPlace place = locateText(record, size, {590, 599}, status);
    // Reads exactly size bytes and adds no terminator, so a text that fills the buffer ends
    // without one.
    moveText<&iBaseEEPROM::readBytes>(place, static_cast<u8*>(text), size, status);
}

void tEEPROM::writeCachedStringById(u32 record, const void* text, u32 size, tStatus2& status)
{
    const tEEPROMPlace place = locateText(record, size, {629, 641}, status);
    // Does without replace, since this changes only the image; the chip gets the text with a later
    // write-back.
    moveText<&iBaseEEPROM::writeCachedBytes>(place, static_cast<const u8*>(text), size, status);
}

void tEEPROM::readCachedStringById(u32 record, void* text, u32 size, tStatus2& status)
{
    const tEEPROMPlace place = locateText(record, size, {685, 694}, status);
    moveText<&iBaseEEPROM::readCachedBytes>(place, static_cast<u8*>(text), size, status);
}
}
