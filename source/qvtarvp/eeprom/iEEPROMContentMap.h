// Where the records of the calibration layout lie in a board's EEPROM.
#pragma once

#include "platform/qvkwalp/tStatus2.h"
#include "source/qvtarvrlp/tScaledValue.h"

namespace nQVUJP100 {
// The results of a calibration lie in two sections of equal layout.
enum tCalibrationSection : u32 { kSelfCalibrationSection = 14693, kExternalCalibrationSection = 14694 };

enum tCalibrationRecord : u32 { // in the selected section
    kCalibrationTimeRecord = 14687,
    kCalibrationTemperatureRecord = 14688,
    kReferenceVoltageRecord = 14689,
    kConverterWordsRecord = 15914, // one word a converter
};

enum tTextRecord : u32 {
    kCalibrationTextRecord = 14690,
    kSecondPasswordRecord = 14691,
    kPasswordRecord = 14692
};

// One number of a calibration. Inputs have polynomials (kinds 1 to 4) and lines for each range (kind 0),
// outputs polynomials of kind 1 only.
struct tCalibrationItem {
    u32 item;           // tCalibrationItemNumber
    u32 subsystem;      // tCalibratedSubsystem
    u32 channel;        // converter of an input, number of an output
    tScaledRange range; // of kind 0 only
    u32 kind;
};

struct tEEPROMPlace {
    u32 address = 0, length = 0;
};

// The words at the start of the EEPROM.
struct tEEPROMHeader {
    u32 selfCalibrationBase = 0xFFFFFFFF;
    u32 externalCalibrationBase = 0xFFFFFFFF;
    u32 textAreaBase = 0xFFFFFFFF;
    u32 calibrationTextAddress = 0xFFFFFFFF;
    u32 selfCalibrationLength = 0;
    u32 externalCalibrationLength = 0;
    u32 textAreaLength = 0;
    u32 calibrationTextCapacity = 0;
    u32 headerByte = 0;
};

// On an error status nothing happens, and places are {0, 0}.
class iEEPROMContentMap {
public:
    virtual ~iEEPROMContentMap() = default;
    virtual void initialize(const tEEPROMHeader& header, tStatus2& status) = 0;

    virtual void setOptions(const void* buffer, u32 size, tStatus2& status) = 0;
    virtual u32 getOption() const = 0;
    virtual u32 forward(u32 value, tStatus2& status) = 0;
    virtual u32 getByteOrder() const = 0; // tEEPROMByteOrder of all records

    virtual u32 getHeaderByte(const tStatus2& status) const = 0;

    virtual void selectSection(u32 section, tStatus2& status) = 0;
    virtual u32 getSelectedSection() const = 0;
    virtual u32 getSectionBase(u32 section, tStatus2& status) const = 0;
    virtual u32 getSectionLength(u32 section, tStatus2& status) const = 0;
    virtual u32 getSectionValueC(u32 section, tStatus2& status) const = 0;
    virtual u32 getSectionValueD(u32 section, tStatus2& status) const = 0;

    // In the selected section: their addresses in the EEPROM, or from the start of the section.
    virtual void setSectionRelative(bool inEEPROM, const tStatus2& status) = 0;
    virtual bool isSectionRelative() const = 0;
    virtual tEEPROMPlace locateRecordByKeys(const tCalibrationItem& item, tStatus2& status) const = 0;
    virtual tEEPROMPlace locateRecordById(u32 record, tStatus2& status) const = 0;

    virtual tEEPROMPlace locateTextRecord(u32 record, tStatus2& status) const = 0;
    virtual tEEPROMPlace locatePowerupRecord(u32 kind, u32 index, tStatus2& status) const = 0;
};
}
