#include "includes/qvhavr/tIniFile.h"

#include "includes/qvhavr/tErrorSource.h"

static constexpr tErrorSource kSource{"includes/qvhavr/tIniFile"};

i32 iniResultToStatus(i32 result)
{
    switch (result) {
    case 0: return -50003; // a blank value
    case kIniNoFile:
    case -13:
    case -24:
    case kIniNotOpened:
    case -5003:
    case -5004: return -50204;
    case kIniNotRead: return -50207;
    case -5021:
    case kIniNoNumber:
    case -5023:
    case -5024: return -50175;
    case kIniNoMemory: return -50352;
    case -28: return -50203;
    case -5: return -50209;
    case -2: return -50005;
    default: return -50150;
    }
}

void tIniFile::open(tStatus2& status)
{
    if (status.code < 0) return;
    ini = iniCreate(0);
    if (!ini) kSource.report(status, -50352, 24);
}

bool tIniFile::load(const char* fileName, tStatus2& status)
{
    if (status.code < 0) return false;
    iniSetOptions(*ini, kIniDoubleQuotes);
    const i32 result = iniLoadFile(*ini, fileName);
    if (result < 0 && result != kIniNoFile) kSource.report(status, iniResultToStatus(result), 91);
    return result >= 0;
}

bool tIniFile::hasSection(const char* section, const tStatus2& status) const
{
    return status.code >= 0 && iniHasSection(*ini, section);
}

bool tIniFile::hasKey(const char* section, const char* key, const tStatus2& status) const
{
    return status.code >= 0 && iniHasKey(*ini, section, key);
}

void tIniFile::getU32(const char* section, const char* key, u32& value, tStatus2& status) const
{
    if (status.code < 0) return;
    const i32 result = iniGetU32(*ini, section, key, value);
    if (result < 1) kSource.report(status, iniResultToStatus(result), 153);
}
