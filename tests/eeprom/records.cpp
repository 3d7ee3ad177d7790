// Records of the calibration layout, texts, and the states in which digital lines come up.
#include "source/qvtarvp/dravik/zevra/eeprom/tZevra10DIOEEPROMContentMap.h"
#include "source/qvtarvr/eeprom/progPowerupPrimitives.h"
#include "tests/eeprom/tEEPROMBench.h"

using namespace nQVUJR100;

namespace {
// These tests cover the layers above the bytes. A content map turns a record's name or keys into
// an address and a length, tEEPROM moves the record straight or through the cache, and the
// power-up primitives keep line states in such records. Map and front end are shared by the steps
// of a test, and so is the section selected in the map. Some tests build the EEPROM object anew
// after changing the bytes; front's pointer stays good because the optional builds it in the same
// place.
struct EEPROMRecords : tEEPROMBench {
    EEPROMRecords() { front.initialize(status); }

    u32 getWord(u32 address) const
    {
        u32 word = 0;
        // The byte at the lowest address is the highest: 12 34 56 78 gives 0x12345678.
        for (u32 i = 0; i < 4; ++i) word = word << 8 | (*bytes)[address + i];
        return word;
    }

    tPelraCalEEPROMContentMap map{record};
    tEEPROM front{&map, &*eeprom};
};

constexpr tScaledRange volts(i32 limit, i16 exponent)
{
    // The range is symmetric, and the exponent scales the limit: volts(500000, -6) is half a volt
    // either way.
    return {{-limit, exponent, kVolts}, {limit, exponent, kVolts}};
}

TEST_F(EEPROMRecords, LieWhereTheLayoutHasThem)
{
    enum { kInput = 1, kOutput = 2 };
    constexpr u32 kSelf = kSelfCalibrationSection, kExternal = kExternalCalibrationSection;
    // The addresses are written as sums to show the layout. Output 3 of the self-calibration lies
    // at 400 for the section, 140 for the outputs, 3 * 49 for the outputs before it and 13 within
    // its own: 700. Where the layout has no such record, address and length are 0 and the line
    // tells which check refused it.
    const struct {
        u32 section;
        tCalibrationItem item;
        u32 address, length, errorLine;
    } cases[] = {
        // the order and the coefficients of the polynomials
        {kSelf, {5, kInput, 0, {}, 1}, 416, 1, 0},
        {kSelf, {4, kInput, 0, {}, 1}, 417, 4, 0},
        {kExternal, {1, kInput, 0, {}, 4}, 64 + 16 + 51 + 13, 4, 0},
        {kSelf, {1, kOutput, 3, {}, 1}, 400 + 140 + 3 * 49 + 13, 4, 0},
        // gain and offset of a range
        {kSelf, {4, kInput, 0, volts(100, -3), 0}, 536, 4, 0},
        {kSelf, {3, kInput, 0, volts(500000, -6), 0}, 400 + 16 + 68 + 32, 4, 0},
        {kExternal, {4, kOutput, 1, volts(1, 0), 0}, 64 + 140 + 49 + 17 + 24 + 4, 4, 0},
        // what the layout does not have
        {kSelf, {4, 3, 0, {}, 1}, 0, 0, 226},
        {kSelf, {6, kInput, 0, {}, 1}, 0, 0, 465},
        {kSelf, {0, kInput, 0, {}, 1}, 0, 0, 465},
        {kSelf, {4, kInput, 0, volts(3, 0), 0}, 0, 0, 491},
        {kSelf, {5, kInput, 0, volts(1, 0), 0}, 0, 0, 503},
        {kSelf, {4, kInput, 0, {}, 5}, 0, 0, 512},
        {kSelf, {6, kOutput, 0, {}, 1}, 0, 0, 569},
        {kSelf, {4, kOutput, 0, volts(500, -3), 0}, 0, 0, 592},
        {kSelf, {2, kOutput, 0, volts(1, 0), 0}, 0, 0, 604},
        {kSelf, {4, kOutput, 0, {}, 2}, 0, 0, 613},
    };
    for (const auto& [section, item, address, length, errorLine] : cases) {
        // A fresh status for each case, so that an expected error does not reach the next one.
        tStatus2 status;
        map.selectSection(section, status);
        const tEEPROMPlace place = map.locateRecordByKeys(item, status);
        EXPECT_EQ(place.address, address);
        EXPECT_EQ(place.length, length) << address;
        EXPECT_EQ(status.getLine(), errorLine);
        EXPECT_EQ(status.code, errorLine ? -50003 : 0);
    }

    map.selectSection(kExternal, status);
    EXPECT_EQ(map.locateRecordById(kCalibrationTemperatureRecord, status).address, 72u);
    EXPECT_EQ(map.locateRecordById(kConverterWordsRecord, status).address, 64u + 140);
    // Without the section's start the address counts from 0 within the section: 72 - 64 = 8.
    map.setSectionRelative(false, status);
    EXPECT_FALSE(map.isSectionRelative());
    EXPECT_EQ(map.locateRecordById(kCalibrationTemperatureRecord, status).address, 8u);
    EXPECT_EQ(map.locateTextRecord(kSecondPasswordRecord, status).address, 746u);
    EXPECT_EQ(map.locateTextRecord(kCalibrationTextRecord, status).address, 756u);
}

TEST_F(EEPROMRecords, TheHeaderHasAByteOfItsOwn)
{
    (*bytes)[2] = 0x5A;
    // The byte was changed behind the object's cache, so a new object is made and front is
    // initialized again before the map is asked.
    eeprom.emplace(bus->getChip(), tEEPROMWindow{}, false, status);
    front.initialize(status);
    EXPECT_EQ(map.getHeaderByte(status), 0x5Au);
    EXPECT_EQ(status.code, 0);
    // With an error already in the status the answer is 0 and not the 0x5A found before.
    status.code = -1000;
    EXPECT_EQ(map.getHeaderByte(status), 0u);
}

TEST_F(EEPROMRecords, PowerUpStatesLieBehindTheCalibration)
{
    const tZevra10DIOEEPROMContentMap fixedMap(record);
    // The maps differ in the kinds they know: kind 1 is refused by the first and lies at 964 in
    // the second, while kind 0 is at 916 in the first and refused by the second.
    const struct {
        const iEEPROMContentMap& map;
        u32 kind, index, address, errorLine;
    } cases[] = {
        {map, 0, 0, 916, 0},      {map, 2, 1, 931, 0},     {map, 4, 2, 929, 0},
        {map, 1, 0, 0, 344},      {map, 0, 3, 0, 344},     {fixedMap, 1, 0, 964, 0},
        {fixedMap, 2, 0, 900, 0}, {fixedMap, 0, 0, 0, 64}, {fixedMap, 1, 3, 0, 64},
    };
    for (const auto& [map, kind, index, address, errorLine] : cases) {
        tStatus2 status;
        EXPECT_EQ(map.locatePowerupRecord(kind, index, status).address, address);
        EXPECT_EQ(status.getLine(), errorLine);
    }
}

TEST_F(EEPROMRecords, MoveOnlyAsAWhole)
{
    const float volts = 5;
    float found = 0;
    front.readRecordById(kReferenceVoltageRecord, &found, 4, status);
    EXPECT_EQ(found, volts) << "as the start image has it";

    front.beginWriteAccess(status);
    // Three bytes for a record of four are refused before anything is sent. The same holds below
    // for one byte given by keys.
    front.writeRecordById(kReferenceVoltageRecord, &volts, 3, status);
    EXPECT_EQ(status.getLine(), 448u);
    EXPECT_EQ(takeCode(), -50005);
    const u32 word = 0x12345678;
    const tCalibrationItem item{4, 2, 0, {}, 1};
    front.writeCachedRecordByKeys(item, &word, 1, status);
    EXPECT_EQ(status.getLine(), 388u);
    EXPECT_EQ(takeCode(), -50005);
    EXPECT_EQ(countByteWrites(), 0);

    front.writeCachedRecordByKeys(item, &word, 4, status);
    front.flushCache(status);
    // No section was selected here, so the record lies in the one in force after initialize(),
    // which starts at 400.
    EXPECT_EQ(getWord(400 + 140 + 1), word);
    EXPECT_EQ(status.code, 0);
}

TEST_F(EEPROMRecords, ATextFillsItsRecordWithZeros)
{
    front.beginWriteAccess(status);
    // Lengths count bytes, not characters: five characters of char16_t are 10.
    front.writeStringById(kCalibrationTextRecord, u"abcde", 10, status);
    front.writeCachedStringById(kCalibrationTextRecord, u"xy", 4, status);
    char16_t text[6] = {};
    front.readCachedStringById(kCalibrationTextRecord, text, 10, status);
    EXPECT_EQ(std::u16string_view(text), u"xy");
    EXPECT_EQ((*bytes)[757], 'a') << "the chip still has the old text";
    front.flushCache(status);
    // Characters lie high byte first, so "xy" is 00 78 00 79. The old "cd" at 760 is overwritten
    // with zeros, so no tail of the longer text remains.
    EXPECT_EQ(getWord(756), u32{'x'} << 16 | 'y');
    EXPECT_EQ(getWord(760), 0u);
    EXPECT_EQ(status.code, 0);

    board.clearWrites();
    // Twelve bytes are more than the record holds. The length of 3 further down is refused with
    // another code, as it would split a character.
    front.writeStringById(kCalibrationTextRecord, u"abcdef", 12, status);
    EXPECT_EQ(takeCode(), -50005);
    front.writeStringById(kCalibrationTextRecord, u"abcdef", 3, status);
    EXPECT_EQ(takeCode(), -50150);
    front.readStringById(kCalibrationTextRecord, text, 3, status);
    EXPECT_EQ(takeCode(), -50150);
    EXPECT_EQ(countByteWrites(), 0);
}

TEST_F(EEPROMRecords, BlocksFollowEachOther)
{
    u16 words[3] = {};
    // Three blocks of two bytes, taken from 16, 18 and 20.
    front.readCachedBlocks(16, words, 2, 3, status);
    EXPECT_EQ(words[0], 736);
    EXPECT_EQ(words[2], 64);
    // The first block would still fit, but the second ends at 1026, beyond the 1024 bytes.
    front.readCachedBlocks(1022, words, 2, 2, status);
    EXPECT_EQ(takeCode(), -50010);
}

TEST_F(EEPROMRecords, TheExternalCalibrationReplacesTheOther)
{
    constexpr u32 kSectionLength = 336, kTakenBytes = 60, kPollsUntilTimeout = 51;
    // The target is filled with a value of its own, so that a half-finished copy can be told from
    // one that was undone.
    std::fill_n(bytes->begin() + 400, kSectionLength, u8{0xFF});
    eeprom.emplace(bus->getChip(), tEEPROMWindow{}, false, status);
    front.setMapValue(kExternalCalibrationSection, status);
    front.beginWriteAccess(status);
    u32 polls = 0;
    // The status reads busy only from poll 61 to poll 111. The copy has begun by then and runs
    // into its timeout. Later polls find the chip ready, which lets the bytes already copied be
    // put back.
    board.overrideRead(eepromStatus.offset, 16, [&] {
        ++polls;
        return u32{polls > kTakenBytes && polls <= kTakenBytes + kPollsUntilTimeout};
    });
    front.copySection(status);
    EXPECT_EQ(takeCode(), -50400);
    EXPECT_EQ(std::count(bytes->begin() + 400, bytes->begin() + 736, 0xFF), kSectionLength) << "as it was";
    EXPECT_EQ(front.getMapValue(status), kExternalCalibrationSection);

    // An empty function ends the override, so the same copy now goes through.
    board.overrideRead(eepromStatus.offset, 16, {});
    front.copySection(status);
    EXPECT_EQ(status.code, 0);
    // The 336 bytes from 64 now stand at 400 as well. The external section stays selected, just as
    // it did after the failure.
    EXPECT_TRUE(std::equal(bytes->begin() + 64, bytes->begin() + 400, bytes->begin() + 400));
    EXPECT_EQ(front.getMapValue(status), kExternalCalibrationSection);
}

TEST_F(EEPROMRecords, AMissingObjectIsReported)
{
    u32 word = 0;
    tEEPROM withoutMap(nullptr, &*eeprom), withoutEEPROM(&map, nullptr);
    withoutMap.readRecordById(kReferenceVoltageRecord, &word, 4, status);
    EXPECT_EQ(status.getLine(), 462u);
    EXPECT_EQ(takeCode(), -50004);
    withoutEEPROM.readBytes(0, &word, 4, status);
    EXPECT_EQ(status.getLine(), 262u);
    EXPECT_EQ(takeCode(), -50004);
    // Plain bytes need no map and a change of section needs no EEPROM, so the missing object does
    // not matter to these two calls.
    withoutMap.readBytes(0, &word, 4, status);
    withoutEEPROM.setMapValue(kSelfCalibrationSection, status);
    EXPECT_EQ(status.code, 0);
}

TEST_F(EEPROMRecords, AreReachedThroughObjectsThatKnowTheirClass)
{
    iBaseEEPROM* const access = &*eeprom;
    EXPECT_EQ(tEEPROM::___DUDADECast(&front, &tEEPROM::___classID), &front);
    // tEEPROM works on an iBaseEEPROM but is not one, so this cast gives null.
    EXPECT_EQ(tEEPROM::___DUDADECast(&front, &iBaseEEPROM::___classID), nullptr);
    EXPECT_EQ(iBaseEEPROM::___DUDADECast(access, &iBaseEEPROM::___classID), access);
}

using PowerUpStates = EEPROMRecords;

TEST_F(PowerUpStates, OfAllPortsAreKept)
{
    // With 0x55 everywhere behind the calibration there is no signature, and the constructor has
    // to write one.
    std::fill_n(bytes->begin() + 896, 128, u8{0x55});
    eeprom.emplace(bus->getChip(), tEEPROMWindow{}, false, status);
    tDravikProgPowerupPrimitive primitive(front, record, 3, status);
    const u8 signature[] = {(*bytes)[915], (*bytes)[957], (*bytes)[907], (*bytes)[929]};
    EXPECT_TRUE(std::ranges::equal(signature, std::array{0x28, 0x72, 0x24, 0xDE}));
    EXPECT_EQ(getWord(916), 0x55555555u) << "the states stay";
    board.clearWrites();
    // A second primitive finds the signature and writes nothing, which spares the chip needless
    // writes.
    tDravikProgPowerupPrimitive(front, record, 3, status);
    EXPECT_EQ(countByteWrites(), 0) << "the signature is there";

    // The position is the port, and the first member tells whether its state is given. Four
    // entries are one more than there are ports, and the whole call is refused.
    const tPowerupState given[] = {{1, 0xF0, 0x3C}, {1, 0x1FF, 0x1AA}, {0, 1, 1}, {1, 0, 0}};
    primitive.setPowerupStates(given, 4, status);
    EXPECT_EQ(takeCode(), -50150);
    EXPECT_EQ(countByteWrites(), 0);

    primitive.setPowerupStates(given, 3, status);
    // The mask is stored inverted: 0xF0 becomes 0x0F. On the next port 0x1FF is cut to eight bits,
    // and its inverse is the 0 at 959.
    EXPECT_EQ(getWord(916), 0x0Fu);
    EXPECT_EQ((*bytes)[959], 0);
    EXPECT_EQ((*bytes)[958], 0x55) << "not given";
    u32 count = 0;
    const tPowerupState* states = primitive.getPowerupStates(&count, status);
    ASSERT_EQ(status.code, 0);
    ASSERT_EQ(count, 3u);
    EXPECT_EQ(states[0].tristateMask, 0xF0u);
    EXPECT_EQ(states[0].outputValues, 0x3Cu);
    EXPECT_EQ(states[1].tristateMask, 0xFFu);
    EXPECT_EQ(states[1].outputValues, 0xAAu);
    // The third port was not given, so its 0x55 is still there and reads back inverted.
    EXPECT_EQ(states[2].tristateMask, 0xAAu);
    EXPECT_TRUE(areRegistersReachable());

    board.faults.eepromBusy = true;
    primitive.setPowerupStates(&states[2], 1, status);
    EXPECT_EQ(status.code, -50400);
    // The access is closed after a failed write, too; otherwise the registers would stay hidden.
    EXPECT_TRUE(areRegistersReachable());
    // The status still carries the error of the write, so no states are handed out.
    EXPECT_EQ(primitive.getPowerupStates(&count, status), nullptr);
}

TEST_F(PowerUpStates, OfAFixedPortAreAllDrivenOrNone)
{
    const struct {
        // With a split width of 4 the two halves move apart: 0xAB is stored as 0xB << 4 and 0xA <<
        // 12, together 0xA0B0. Without a split, 0x5 moves up by 6 and becomes 0x140.
        u32 productID, splitWidth, given, mask, stored, readMask;
    } cases[] = {
        {0x716B, 4, 0xAB, 0, 0xA0B0, 0},
        {0x716B, 0, 0x5, 0, 0x5 << 6, 0},
        {0x716B, 0, 0x5, 0x2, 0x5 << 6, 0xF},
        {0x727B, 0, 0x5, 0x2, 0x5 << 6, 0},
    };
    for (const auto& [productID, splitWidth, given, mask, stored, readMask] : cases) {
        const tDeviceCapabilityRecord& fixed = *findCapabilityRecord(productID, status.code);
        tZevra10DIOEEPROMContentMap map(fixed);
        tEEPROM front(&map, &*eeprom);
        tDravikSinglePortProgPowerupPrimitive primitive(front, fixed, 0, 1, splitWidth);
        const tPowerupState state{1, mask, given};
        primitive.setPowerupStates(&state, 1, status);
        // One masked line is enough to leave the whole port undriven: mask 0x2 stores 0. The first
        // product then reads back 0xF for its four lines, the other one 0.
        EXPECT_EQ(getWord(964), mask ? 0 : 0x01010101u);
        EXPECT_EQ(getWord(900), stored);
        u32 count = 0;
        const tPowerupState* found = primitive.getPowerupStates(&count, status);
        ASSERT_TRUE(found);
        EXPECT_EQ(found->tristateMask, readMask);
        EXPECT_EQ(found->outputValues, given);
    }
}
}
