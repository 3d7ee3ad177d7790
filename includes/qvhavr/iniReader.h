// Reads an INI file into memory and answers what its sections and keys hold.
//
//     [Board]
//     Mode = 3
//     ; Keys that go on from line to line become one, here Path = a;b.
//     Path Line1 = "a;"
//     Path Line2 = "b"
//
// Results are numbers of the reader's own: negative for failures.
#pragma once

#include "platform/crt/types.h"

#include <memory>
#include <string>
#include <vector>

enum tIniResult : i32 {
    kIniWideText = -3, // the file holds UTF-16 or UTF-32
    kIniNoMemory = -12,
    kIniNoFile = -22,
    kIniNotOpened = -5001, // the file exists
    kIniNotRead = -5002,
    kIniNoNumber = -5022,
};

enum tIniOption : u32 {
    kIniEmptyValues = 1, // keys without a value count; else their lines are ignored
    kIniDoubleQuotes = 2,
    kIniSingleQuotes = 4, // values lose the quotes around them
    kIniColons = 8,       // ':' separates too, and keys before the first section go to "(null)"
};

struct tIniObject {
    struct tKey {
        std::string name, value;
    };
    struct tSection {
        std::string name;
        std::vector<tKey> keys;
    };
    std::vector<tSection> sections;
    mutable std::size_t lastSection = 0; // found by the latest look-up, which is often repeated
    u32 options = kIniDoubleQuotes;
    // A repeated header continues its section, and a repeated key replaces its value.
    bool mergesDuplicates = true;
    // Names are compared byte for byte, not without letter case and the blanks around them.
    bool isCaseSensitive = false;
};

std::unique_ptr<tIniObject> iniCreate(u32 reserved); // null without memory, and for anything but 0
i32 iniSetOptions(tIniObject& ini, u32 options);     // always 1

i32 iniLoadFile(tIniObject& ini, const char* fileName); // 0, or a failure; what was read before it stays
bool iniHasSection(const tIniObject& ini, const char* section);
bool iniHasKey(const tIniObject& ini, const char* section, const char* key);
// 1 and the value; 0 when the key is missing or blank; kIniNoNumber.
i32 iniGetU32(const tIniObject& ini, const char* section, const char* key, u32& value);
