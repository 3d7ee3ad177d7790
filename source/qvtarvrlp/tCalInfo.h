// What calibration procedures may know about a board: which measurements they take, and where the results are
// kept. Each is described by a context, a set of attributes:
//
//     constexpr tCalInfoAttribute kSupplier{kSupplierClass, "nExample::tSupplier"};
//     constexpr tCalInfoAttribute kLimit{kAIRangeHigh, 10.0};
//     constexpr const tCalInfoAttribute* kHighRange[] = {&kSupplier, &kLimit};
//
// No board of the product table has such a description.
#pragma once

#include "platform/crt/types.h"

#include <span>
#include <variant>

struct tCalInfoAttribute {
    i32 id;
    std::variant<std::monostate, double, u32, i32, const char*, std::span<const char* const>,
                 std::span<const double>, std::span<const i32>>
        value;
};
using tCalInfoContext = std::span<const tCalInfoAttribute* const>;

struct tCalInfo {
    struct tAdjustment {
        i32 type;
        std::span<const tCalInfoContext> measurements;
    };
    struct tRecords { // besides the results
        u32 hasTime = 0, hasTemperature = 0;
        u32 hasText = 0, textLimit = 0;
        u32 hasSecondPassword = 0, hasPassword = 0;
    };
    struct tDataPlace {
        i32 dataType;
        tCalInfoContext condition; // what a context must contain
        tCalInfoContext addition;  // what it then gets
    };

    const char* name;
    std::span<const tAdjustment> adjustments;
    const tRecords* records;
    std::span<const tCalInfoContext> results;
    std::span<const tDataPlace> dataPlaces;
};
