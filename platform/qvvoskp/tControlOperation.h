// Control codes that a run-time sends to supervisors.
#pragma once

#include "platform/qvvoskp/names.h"

namespace nQVDOSK100 {
enum tActionCode : u32 { kCommit = 1, kStart = 2, kStop = 3, kUncommit = 4, kArm = 4100, kDisarm = 4101 };
inline constexpr u32 kNoRuntimeID = 0xFFFFFFFF;

struct tControlOperation {
    u32 runtimeID = kNoRuntimeID;
    u32 code = 0;
};
}
