// The calibration layout of all boards, with the power-up records of those whose digital lines go both ways.
#pragma once

#include "source/qvtarvp/eeprom/iEEPROMContentMap.h"

#include <array>
#include <span>

struct tDeviceCapabilityRecord;

namespace nQVUJP100 {
class tPelraCalEEPROMContentMap : public iEEPROMContentMap {
public:
    explicit tPelraCalEEPROMContentMap(const tDeviceCapabilityRecord& record);
    void initialize(const tEEPROMHeader& given, tStatus2& status) override;

    // This layout has no options.
    void setOptions(const void*, u32, tStatus2&) override {}
    u32 getOption() const override { return 0; }
    u32 forward(u32 value, tStatus2&) override { return value; }
    u32 getByteOrder() const override { return 0; }

    u32 getHeaderByte(const tStatus2& status) const override;
    void selectSection(u32 section, tStatus2& status) override;
    u32 getSelectedSection() const override { return selectedSection; }
    u32 getSectionBase(u32 section, tStatus2& status) const override;
    u32 getSectionLength(u32 section, tStatus2& status) const override;
    u32 getSectionValueC(u32 section, tStatus2& status) const override;
    u32 getSectionValueD(u32 section, tStatus2& status) const override;

    void setSectionRelative(bool inEEPROM, const tStatus2& status) override;
    bool isSectionRelative() const override { return sectionRelative; }
    tEEPROMPlace locateRecordByKeys(const tCalibrationItem& item, tStatus2& status) const override;
    tEEPROMPlace locateRecordById(u32 record, tStatus2& status) const override;
    tEEPROMPlace locateTextRecord(u32 record, tStatus2& status) const override;
    tEEPROMPlace locatePowerupRecord(u32 kind, u32 index, tStatus2& status) const override;

protected:
    struct tPowerupRecords {
        u32 kind;
        std::array<tEEPROMPlace, 3> places; // by index; a length of 0: no record
    };
    static const tEEPROMPlace* find(std::span<const tPowerupRecords> records, u32 kind, u32 index);

private:
    tEEPROMPlace inSelectedSection(tEEPROMPlace place, tStatus2& status) const;

    const u32 converterCount;
    tEEPROMHeader header;
    u32 selectedSection = kSelfCalibrationSection;
    bool sectionRelative = true;
};
}
