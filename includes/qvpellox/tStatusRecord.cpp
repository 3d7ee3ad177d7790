#include "includes/qvpellox/tStatusRecord.h"

#include <algorithm>
#include <string_view>

namespace {
// Cuts the text to the field and ends it with a NUL.
template <std::size_t size> void copyText(char (&field)[size], std::string_view text)
{
    std::fill_n(field, size, '\0');
    std::copy_n(text.begin(), std::min(text.size(), size - 1), field);
}
}

bool setStatusRecord(tStatusRecord& record, i32 code, const char* component, const char* file, u32 line)
{
    if (!isStatusOverridden(record.code, code)) return false;
    record.code = code;
    if (record.size < sizeof(tStatusRecord)) return true;

    copyText(record.component, component);
    copyText(record.file, file);
    const std::string_view name = file;
    if (name.size() > 100) {
        constexpr std::string_view kGap = "..";
        char* const end = std::copy(kGap.begin(), kGap.end(), record.file + 49);
        std::copy(name.end() - 49, name.end(), end);
    }
    record.line = line;
    record.extra = 0;
    return true;
}

tLocalStatusRecord::tLocalStatusRecord(tStatus2& status) : status(status)
{
    setStatusRecord(*this, status.code, status.getComponent(), status.getFile(), status.getLine());
}

// The record's own texts end here; a status needs literals.
tLocalStatusRecord::~tLocalStatusRecord()
{
    kStringSource.report(status, code, line);
}
