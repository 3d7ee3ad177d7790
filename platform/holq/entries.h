// Entries of the configuration store libraries.
#pragma once

#include "platform/holq/tHolqObject.h"

using tHolqInitialize = i32 (*)(u32 zero);
using tHolqGetConfiguration = i32 (*)(const char16_t* host, u32 flags, std::shared_ptr<tHolqObject>* object);
