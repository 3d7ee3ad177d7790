// One INI file, reporting through a status. On an error status nothing happens.
//
//     tIniFile file;
//     file.open(status);
//     if (file.load("/example.ini", status)) file.getU32("Board", "Mode", mode, status);
#pragma once

#include "includes/qvhavr/iniReader.h"
#include "platform/qvkwalp/tStatus2.h"

i32 iniResultToStatus(i32 result); // the status code for a result of the reader

class tIniFile {
public:
    void open(tStatus2& status);                       // before all others
    bool load(const char* fileName, tStatus2& status); // false, without an error, when there is no such file
    bool hasSection(const char* section, const tStatus2& status) const;
    bool hasKey(const char* section, const char* key, const tStatus2& status) const;
    void getU32(const char* section, const char* key, u32& value, tStatus2& status) const;

private:
    std::unique_ptr<tIniObject> ini;
};
