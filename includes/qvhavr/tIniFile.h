// One INI file, reporting through a status. On an error status nothing happens.
#pragma once

#include "includes/qvhavr/iniReader.h"
#include "platform/qvkwalp/tStatus2.h"

class tIniFile {
public:
    bool load(const char* fileName, tStatus2& status); // false, without an error, when there is no such file
    bool hasSection(const char* section, const tStatus2& status) const;
    bool hasKey(const char* section, const char* key, const tStatus2& status) const;
    void getU32(const char* section, const char* key, u32& value, tStatus2& status) const;

private:
    tIniObject ini;
};
