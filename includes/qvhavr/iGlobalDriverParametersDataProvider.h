// Answers the numbers by which an installation tunes its drivers.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

#include <string>

namespace nQVHAVR100 {
class iGlobalDriverParametersDataProvider {
public:
    virtual ~iGlobalDriverParametersDataProvider() = default;
    // True when the key exists; only then is the value set.
    virtual bool getU32Parameter(const std::string& section, const std::u16string& key, u32& value,
                                 tStatus2& status) = 0;
};
}
