#include "source/qvtarvp/eeprom/tPelraCalEEPROMContentMap.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvp/eeprom/calibrationItems.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/eeprom/tPelraCalEEPROMContentMap"};

constexpr i32 kUnknownRecord = -50003;

// A section: time, temperature and reference voltage, then a block for each converter, then one for each
// output. A block holds its polynomials, then the lines of its ranges.
constexpr u32 kBlocks = 16;
constexpr u32 kWordSize = 4;
constexpr u32 kPolynomialSize = 1 + 4 * kWordSize; // the order, then the coefficients
constexpr u32 kLineSize = 2 * kWordSize;           // gain, offset

struct tBlockLayout {
    u32 polynomialCount;
    std::span<const tCalibratedRange> ranges;
    struct {
        u32 item, range, rangeItem, kind;
    } errorLines;

    constexpr u32 getSize() const
    {
        return polynomialCount * kPolynomialSize + static_cast<u32>(ranges.size()) * kLineSize;
    }
};
constexpr tBlockLayout kInputBlock{4, kCalibratedRanges, {465, 491, 503, 512}};
constexpr tBlockLayout kOutputBlock{1, kCalibratedOutputRanges, {569, 592, 604, 613}};

tEEPROMPlace refuse(u32 line, tStatus2& status)
{
    kSource.report(status, kUnknownRecord, line);
    return {};
}

u32 findInPolynomial(const tBlockLayout& block, const tCalibrationItem& item, tStatus2& status)
{
    if (item.kind > block.polynomialCount) return refuse(block.errorLines.kind, status).address;
    const u32 polynomial = (item.kind - 1) * kPolynomialSize;
    if (item.item == kOrderItem) return polynomial;
    if (item.item == 0 || item.item > kOrderItem) return refuse(block.errorLines.item, status).address;
    return polynomial + 1 + (kCoefficientItem - item.item) * kWordSize;
}

u32 findInLine(const tBlockLayout& block, const tCalibrationItem& item, tStatus2& status)
{
    const auto range = std::ranges::find_if(block.ranges, [&](const tCalibratedRange& each) {
        i32 scratch = 0;
        return tScaledValue::rangeEquals(each.range, item.range, scratch);
    });
    if (range == block.ranges.end()) return refuse(block.errorLines.range, status).address;
    if (item.item != kGainItem && item.item != kOffsetItem)
        return refuse(block.errorLines.rangeItem, status).address;
    const auto index = static_cast<u32>(range - block.ranges.begin());
    return block.polynomialCount * kPolynomialSize + index * kLineSize + (item.item - kGainItem) * kWordSize;
}
}

tPelraCalEEPROMContentMap::tPelraCalEEPROMContentMap(const tDeviceCapabilityRecord& record)
    : converterCount(record.ai->converterCount)
{
}

void tPelraCalEEPROMContentMap::initialize(const tEEPROMHeader& given, tStatus2& status)
{
    if (status.code >= 0) header = given;
}

u32 tPelraCalEEPROMContentMap::getHeaderByte(const tStatus2& status) const
{
    return status.code < 0 ? 0 : header.headerByte;
}

void tPelraCalEEPROMContentMap::setSectionRelative(bool inEEPROM, const tStatus2& status)
{
    if (status.code >= 0) sectionRelative = inEEPROM;
}

void tPelraCalEEPROMContentMap::selectSection(u32 section, tStatus2& status)
{
    if (status.code >= 0) selectedSection = section;
}

u32 tPelraCalEEPROMContentMap::getSectionBase(u32 section, tStatus2& status) const
{
    if (status.code < 0) return 0;
    return section == kSelfCalibrationSection ? header.selfCalibrationBase : header.externalCalibrationBase;
}

u32 tPelraCalEEPROMContentMap::getSectionLength(u32 section, tStatus2& status) const
{
    if (status.code < 0) return 0;
    return section == kSelfCalibrationSection ? header.selfCalibrationLength
                                              : header.externalCalibrationLength;
}

u32 tPelraCalEEPROMContentMap::getSectionValueC(u32, tStatus2& status) const
{
    kSource.unsupported(status, 386);
    return ~0u;
}

u32 tPelraCalEEPROMContentMap::getSectionValueD(u32, tStatus2& status) const
{
    kSource.unsupported(status, 395);
    return ~0u;
}

tEEPROMPlace tPelraCalEEPROMContentMap::inSelectedSection(tEEPROMPlace place, tStatus2& status) const
{
    if (status.code < 0) return {};
    if (sectionRelative) place.address += getSectionBase(selectedSection, status);
    return place;
}

tEEPROMPlace tPelraCalEEPROMContentMap::locateRecordByKeys(const tCalibrationItem& item,
                                                           tStatus2& status) const
{
    if (status.code < 0) return {};
    if (item.subsystem != kCalibratedInputs && item.subsystem != kCalibratedOutputs)
        return refuse(226, status);

    const bool isInput = item.subsystem == kCalibratedInputs;
    const tBlockLayout& block = isInput ? kInputBlock : kOutputBlock;
    const u32 first = isInput ? kBlocks : kBlocks + converterCount * kInputBlock.getSize();
    const u32 offset = (item.kind == 0 ? findInLine : findInPolynomial)(block, item, status);
    return inSelectedSection(
        {first + item.channel * block.getSize() + offset, item.item == kOrderItem ? 1 : kWordSize}, status);
}

tEEPROMPlace tPelraCalEEPROMContentMap::locateRecordById(u32 record, tStatus2& status) const
{
    if (status.code < 0) return {};
    switch (record) {
    case kCalibrationTimeRecord: return inSelectedSection({0, 8}, status);
    case kCalibrationTemperatureRecord: return inSelectedSection({8, kWordSize}, status);
    case kReferenceVoltageRecord: return inSelectedSection({12, kWordSize}, status);
    case kConverterWordsRecord:
        return inSelectedSection(
            {kBlocks + converterCount * kInputBlock.getSize(), converterCount * kWordSize}, status);
    default: return refuse(262, status);
    }
}

tEEPROMPlace tPelraCalEEPROMContentMap::locateTextRecord(u32 record, tStatus2& status) const
{
    constexpr u32 kPasswordSize = 10;
    if (status.code < 0) return {};
    switch (record) {
    case kCalibrationTextRecord: return {header.calibrationTextAddress, header.calibrationTextCapacity};
    case kSecondPasswordRecord: return {header.textAreaBase + kPasswordSize, kPasswordSize};
    case kPasswordRecord: return {header.textAreaBase, kPasswordSize};
    default: return refuse(305, status);
    }
}

const tEEPROMPlace* tPelraCalEEPROMContentMap::find(std::span<const tPowerupRecords> records, u32 kind,
                                                    u32 index)
{
    const auto found = std::ranges::find(records, kind, &tPowerupRecords::kind);
    return found != records.end() && index < found->places.size() ? &found->places[index] : nullptr;
}

tEEPROMPlace tPelraCalEEPROMContentMap::locatePowerupRecord(u32 kind, u32 index, tStatus2& status) const
{
    static constexpr tPowerupRecords kRecords[] = {
        {0, {{{916, 4}, {959, 1}, {958, 1}}}},
        {2, {{{908, 4}, {931, 1}, {930, 1}}}},
        {3, {{{915, 1}, {957, 1}, {957, 1}}}},
        {4, {{{907, 1}, {929, 1}, {929, 1}}}},
    };
    if (status.code < 0) return {};
    const tEEPROMPlace* place = find(kRecords, kind, index);
    if (!place) return refuse(344, status);
    return *place;
}
}
