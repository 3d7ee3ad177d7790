// Text conversion between code pages and UTF-16, and bounded wide printing.
#pragma once

#include "platform/crt/types.h"

enum : i32 { kConversionTooSmall = -122, kConversionFailed = -1 };
i32 convertToWide(u32 codePage, const char* source, u32 length, char16_t* target, u32 capacity);
i32 convertToNarrow(u32 codePage, const char16_t* source, u32 length, char* target, u32 capacity);

u32 formatWide(char16_t* buffer, u32 capacity, const char16_t* format, ...);
