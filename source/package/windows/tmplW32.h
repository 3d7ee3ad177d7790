// Entry of the module.
#pragma once

#include "platform/crt/types.h"

enum tAttachReason : u32 { kProcessDetach = 0, kProcessAttach = 1, kThreadAttach = 2, kThreadDetach = 3 };

// The load object of this module calls it for the process; nobody reports threads on this system.
extern "C" bool DllMain(void* module, u32 reason, void* reserved);
