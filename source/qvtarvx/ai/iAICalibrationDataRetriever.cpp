/*
 * Reads the channel number from the end of a name, refusing numbers that are too long.
 */
#include "source/qvtarvx/ai/iAICalibrationDataRetriever.h"

#include "includes/qvhavr/tErrorSource.h"

namespace nQVUJX100 {
static constexpr tErrorSource kSource{"source/qvtarvx/ai/iAICalibrationDataRetriever"};

std::optional<u32> parseTrailingNumber(const tWString& name, tStatus2& status)
{
    if (status.code < 0) return {};
    const std::u16string_view text = name.str();
    const std::size_t last = text.find_last_not_of(u"0123456789");
    // An empty name ends up here too, since it has no character that is not a digit.
    if (last == text.npos) {
        kSource.report(status, -50150, 48);
        return {};
    }
    const std::u16string_view digits = text.substr(last + 1);
    if (digits.empty()) return {};
    u32 number = 0;
    for (const char16_t digit : digits) {
        constexpr u32 kLargest = 999'999'999;
        // Checked before multiplying, so number cannot overflow: after nine digits, 100000000
        // exceeds 99999999 and a tenth is refused. Leading zeros do not count towards the nine.
        if (number > kLargest / 10) return {};
        number = number * 10 + (digit - u'0');
    }
    return number;
}
}
