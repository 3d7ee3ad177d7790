// Text conversions between code pages and UTF-16, and numbers in text.
//
// The conversions report through a status record and do nothing when it holds an error already.
#pragma once

#include "includes/qvpellox/tStatusRecord.h"
#include "platform/crt/text.h"

#include <string>
#include <string_view>

// True for no name at all, "localhost" and "127.0.0.1", in exactly this spelling; false on an error code.
bool isLocalHostName(const char* name, i32 code);
bool isLocalHostName(const std::string& name, i32 code);
bool isLocalHostNameW(const char16_t* name, i32 code);

// Whole strings. The character sets have ids of their own: 0 the system's, 1 to 3 Western European,
// 4 Japanese, 5 Korean, 6 simplified Chinese.
void narrowToWide(std::string_view text, std::u16string& wide, u32 codePageID, tStatusRecord& record);
void narrowToWide(std::string_view text, std::u16string& wide, tStatusRecord& record); // the system's set
void wideToNarrow(std::u16string_view text, std::string& narrow, u32 codePageID, tStatusRecord& record);
void widenString(std::string_view text, std::u16string& wide, tStatusRecord& record);
std::u16string convertToWideString(std::string_view text, tStatus2& status); // in the system's character set

// Buffers. They answer the units written, or needed when there is no target.
enum tTextMode {
    kCounted,    // the whole source; no terminator is written
    kTerminated, // the source up to its first NUL, and a terminator behind it
};
u32 codePageForId(u32 codePageID);
u32 multiByteToWide(const char* source, std::size_t length, char16_t* target, std::size_t capacity,
                    u32 codePage, tStatusRecord& record, tTextMode mode);
u32 wideToMultiByte(const char16_t* source, std::size_t length, char* target, std::size_t capacity,
                    u32 codePage, tStatusRecord& record, tTextMode mode);
// Each byte becomes a unit, as a signed number: 0xE9 gives 0xFFE9.
u32 widenBytes(const char* source, std::size_t length, char16_t* target, std::size_t capacity,
               tStatusRecord& record, tTextMode mode);

// Short names with numbers in them: formatWideString(u"Connector %lu", number). At most 63 units.
template <class... Numbers> std::u16string formatWideString(const char16_t* format, Numbers... numbers)
{
    char16_t text[64];
    return {text, formatWide(text, 64, format, numbers...)};
}

const char* skipBlanks(const char* text);
void reverseBytes(char* begin, char* end);
inline constexpr u32 kNoDigit = 0xFFFFFFFF;
u32 digitValue(char digit);                  // up to 35 for letters, else kNoDigit
u32 parseUnsignedWithBase(const char* text); // 42, 0x2A, 16#2A, 2#101010
i32 parseSignedInteger(const char* text);    // the same behind an optional minus
// Saturates; a negative number counts back from 2^32. `end` takes the place behind the number. A null text is
// 0.
u32 wideToUnsigned(const char16_t* text, const char16_t** end, u32 base);
// Answers the place of the terminator. Outside the bases 2 to 36 the text is empty.
char* formatUnsignedInBase(char* buffer, u32 value, u32 base);
