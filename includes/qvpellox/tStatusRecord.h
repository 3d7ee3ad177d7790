// The fixed-size status record through which the string functions report. Callers with a status object put
// a tLocalStatusRecord in between:
//
//     tLocalStatusRecord record(status);
//     wideToNarrow(name, narrowName, 0, record);
//
// It starts with what the status holds, and hands its outcome back at the end of the block.
#pragma once

#include "includes/qvhavr/tErrorSource.h"

inline constexpr tErrorSource kStringSource{"includes/qvpellox/mxa/nString"};

struct tStatusRecord {
    u32 size = sizeof(tStatusRecord); // in a shorter record only the code counts
    i32 code = 0;
    char component[10] = "";
    char file[101] = "";
    u32 line = 0;
    u32 extra = 0;
    u8 reserved[36] = {};
};
static_assert(sizeof(tStatusRecord) == 164);

// Answers false when the record keeps the code that it has. Of a long file name the two ends are kept.
bool setStatusRecord(tStatusRecord& record, i32 code, const char* component, const char* file, u32 line);

class tLocalStatusRecord : public tStatusRecord {
public:
    explicit tLocalStatusRecord(tStatus2& status);
    ~tLocalStatusRecord();
    tLocalStatusRecord(const tLocalStatusRecord&) = delete;
    tLocalStatusRecord& operator=(const tLocalStatusRecord&) = delete;

private:
    tStatus2& status;
};
