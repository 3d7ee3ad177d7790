// Values that a status description can carry.
#pragma once

#include "platform/qvbrqp/tGUID.h"

#include <string>
#include <variant>
#include <vector>

namespace nQVKWAL100 {
// A type of its own, so that the variant can tell an attribute's number from a plain i32.
struct tPropertyIDReportable {
    i32 attributeID;
};
// toText prints only `value`, not the number of the attribute it belongs to.
struct tEnumPropertyReportable {
    i32 attributeID;
    i32 value;
};
using tReportValue = std::variant<i32, u32, u64, double, std::u16string, std::vector<i32>,
                                  std::vector<double>, std::vector<std::u16string>, nQVBRQ100::tGUID,
                                  tPropertyIDReportable, tEnumPropertyReportable>;
}
