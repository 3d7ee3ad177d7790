#include "platform/crt/text.h"

#include <cerrno>
#include <charconv>
#include <cstdarg>
#include <cstring>
#include <iconv.h>
#include <string_view>

namespace {
constexpr const char* kWideSet = "UTF-16LE";

const char* getCharacterSet(u32 codePage)
{
    switch (codePage) {
    case 0:
    case 1252: return "CP1252";
    case 932: return "CP932";
    case 936: return "GBK";
    case 949: return "UHC";
    default: return nullptr;
    }
}

// Converts piece by piece, so that it can also only measure. Sizes are bytes. What the other set cannot hold
// is replaced.
i32 convert(const char* fromSet, const char* source, std::size_t length, std::size_t sourceUnit,
            const char* toSet, char* target, std::size_t capacity, std::string_view replacement)
{
    if (!fromSet || !toSet) return kConversionFailed;
    const iconv_t converter = iconv_open(toSet, fromSet);
    if (converter == reinterpret_cast<iconv_t>(-1)) return kConversionFailed;

    std::size_t written = 0;
    bool fits = true;
    const auto put = [&](const char* bytes, std::size_t count) {
        fits = fits && (!target || count <= capacity - written);
        if (fits && target) std::memcpy(target + written, bytes, count);
        if (fits) written += count;
    };
    while (length > 0 && fits) {
        char piece[256];
        char* end = piece;
        std::size_t room = sizeof piece;
        char* next = const_cast<char*>(source); // iconv only reads
        const std::size_t outcome = iconv(converter, &next, &length, &end, &room);
        const bool unknown = outcome == static_cast<std::size_t>(-1) && errno != E2BIG;
        source = next;
        put(piece, end - piece);
        if (!unknown) continue;
        put(replacement.data(), replacement.size());
        source += sourceUnit;
        length -= sourceUnit;
    }
    iconv_close(converter);
    return fits ? static_cast<i32>(written) : kConversionTooSmall;
}
}

i32 convertToWide(u32 codePage, const char* source, u32 length, char16_t* target, u32 capacity)
{
    const i32 bytes = convert(getCharacterSet(codePage), source, length, 1, kWideSet,
                              reinterpret_cast<char*>(target), std::size_t{capacity} * 2, {"?\0", 2});
    return bytes < 0 ? bytes : bytes / 2;
}

i32 convertToNarrow(u32 codePage, const char16_t* source, u32 length, char* target, u32 capacity)
{
    return convert(kWideSet, reinterpret_cast<const char*>(source), std::size_t{length} * 2, 2,
                   getCharacterSet(codePage), target, capacity, "?");
}

u32 formatWide(char16_t* buffer, u32 capacity, const char16_t* format, ...)
{
    if (capacity == 0) return 0;
    u32 written = 0;
    const auto put = [&](char16_t unit) {
        if (written + 1 < capacity) buffer[written++] = unit;
    };
    va_list arguments;
    va_start(arguments, format);
    for (; *format; ++format) {
        if (*format != u'%') {
            put(*format);
            continue;
        }
        if (*++format == u'l') ++format; // long numbers have 32 bits here
        const i64 value = *format == u'd' ? i64{va_arg(arguments, i32)} : i64{va_arg(arguments, u32)};
        char digits[12];
        const char* end = std::to_chars(digits, digits + sizeof digits, value).ptr;
        for (const char* digit = digits; digit != end; ++digit) put(*digit);
    }
    va_end(arguments);
    buffer[written] = 0;
    return written;
}
