// Versions of this module, for callers in any language.
#pragma once

#include "platform/qvvunp/tSSVersion.h"

inline constexpr tSSVersion kCurrentVersion{0x1530C0A3};
inline constexpr tSSVersion kOldestCompatibleVersion{0x02004000};
inline constexpr char kVersionText[] = "21.3.0f163 2021/10/13 01:21:45 release";

extern "C" {
tSSVersion getCurrentVersion(i32& status); // the status is neither read nor changed
tSSVersion getOldestCompatibleVersion(i32& status);
// Sets an error unless the caller, who works with the versions from lower to upper, fits this module.
// The name of the calling component may be null.
void compareVersion(const tSSVersion& upper, const tSSVersion& lower, i32& status, const char* component);
}
