// Filters that a task needs on lines of the board.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
enum tLineKind : u32 { kPFILine = 0, kKLAVLine = 1 };
enum tLineFilter : u32 {
    kNoFilter = 0,
    kSmallFilter = 1,
    kMediumFilter = 2,
    kLargeFilter = 3,
    // In the supervisor's table such a line is passed over, so the chip keeps what it has there.
    kAnyFilter = 4, // the task does not mind
};

struct tLineFilterEntry {
    u32 line = 0;
    // An entry left at this default still asks for something: setFilters writes kNoFilter to the
    // chip like the other settings.
    u32 setting = kNoFilter;
    u32 kind = kPFILine;

    auto fields(auto&& visit) { return visit(kind, line, setting); }
};

struct tDravikLineFilterSettings : tSettings<tDravikLineFilterSettings> {
    QV_OBJECT(tDravikLineFilterSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    std::vector<tLineFilterEntry> requests;

    void assignFrom(const iPrimitiveSettings& source, tStatus2& status);

    auto fields(auto&& visit) { return visit(runtimePrimitiveID, identifier, appended(requests)); }
};
}
