/*
 * Takes over line filter settings that arrive as the general settings type, and leaves its own
 * untouched unless strictCast yields this very type.
 */
#include "source/qvtarvr/dravik/tDravikLineFilterSettings.h"

#include "includes/qvhavr/tErrorSource.h"

namespace nQVUJR100 {
constexpr tErrorSource kSource{"source/qvtarvr/dravik/tDravikLineFilterSettings"};

void tDravikLineFilterSettings::assignFrom(const iPrimitiveSettings& source, tStatus2& status)
{
    if (const auto* settings = nQVBRQ100::strictCast<tDravikLineFilterSettings>(&source, status.code))
        kSource.allocating(status, 161, [&] { *this = *settings; });
}
}
