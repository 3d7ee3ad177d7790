/*
 * Looks a driver parameter up in two INI files in turn, opening and parsing each anew, and stops
 * at the first that yields a number.
 */
#include "includes/qvhavr/impl/tFileDriverParametersDataProvider.h"

#include "includes/qvhavr/tIniFile.h"

namespace nQVHAVR100 {
namespace {
bool lookUp(const char* fileName, const char* section, const char* key, u32& value, tStatus2& status)
{
    tIniFile file;
    file.open(status);
    // A file that does not load, or lacks the section or the key, answers false, and the caller
    // goes on to the next.
    if (!file.load(fileName, status)) return false;
    if (!file.hasSection(section, status) || !file.hasKey(section, key, status)) return false;
    file.getU32(section, key, value, status);
    return status.code >= 0;
}
}

bool tFileDriverParametersDataProvider::getU32Parameter(const std::string& section, const std::u16string& key,
                                                        u32& value, tStatus2& status)
{
    if (status.code < 0) return false;
    std::string narrowKey; // the low byte of each unit
    // Names outside Latin-1 can collide: unit 0x0141 becomes 0x41, "A".
    if (!allocating(status.code, [&] { narrowKey.assign(key.begin(), key.end()); })) return false;
    for (const char* file : files)
        if (lookUp(file, section.c_str(), narrowKey.c_str(), value, status)) return true;
    return false;
}
}
