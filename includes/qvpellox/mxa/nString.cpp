#include "includes/qvpellox/mxa/nString.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <cstring>

namespace {
constexpr std::size_t kLongestText = 0x7FFFFFFF;

void report(tStatusRecord& record, i32 code, u32 line)
{
    setStatusRecord(record, code, kStringSource.component, kStringSource.file, line);
}

template <class Unit> std::size_t getTerminatedLength(const Unit* source, std::size_t length)
{
    return std::find(source, source + length, Unit{0}) - source;
}

// Error sites of one direction of the code-page conversion.
struct tConversionSites {
    i32 failure;
    u32 tooLong, noRoom, tooSmall, failed, noTerminator;
};
constexpr tConversionSites kToWide{-200811, 1707, 1723, 1735, 1739, 1746};
constexpr tConversionSites kToNarrow{-200810, 1762, 1778, 1791, 1795, 1802};

template <class Source, class Target>
u32 convertText(const tConversionSites& sites, i32 (*convert)(u32, const Source*, u32, Target*, u32),
                const Source* source, std::size_t length, Target* target, std::size_t capacity, u32 codePage,
                tStatusRecord& record, tTextMode mode)
{
    const auto fail = [&](i32 code, u32 line, u32 result = 0) {
        report(record, code, line);
        return result;
    };
    if (record.code < 0) return 0;
    if (length > kLongestText || capacity > kLongestText) return fail(-52005, sites.tooLong);
    if (mode == kTerminated) length = getTerminatedLength(source, length);

    i32 count = 0;
    if (length > 0) {
        if (target && capacity == 0) return fail(-52019, sites.noRoom);
        count = convert(codePage, source, length, target, target ? capacity : 0);
        if (count == kConversionTooSmall) return fail(-52019, sites.tooSmall, capacity);
        if (count <= 0) return fail(sites.failure, sites.failed);
    }
    if (!target || mode == kCounted) return count;
    if (static_cast<std::size_t>(count) == capacity) return fail(-52019, sites.noTerminator, count);
    target[count] = 0;
    return count;
}

// Measures, makes room, converts. After a failure the text is empty; on an earlier one it stays.
template <class String, class Convert>
void fillString(String& text, u32 line, tStatusRecord& record, Convert&& convert)
{
    if (record.code < 0) return;
    const u32 length = convert(nullptr, 0);
    i32 memory = 0;
    if (!allocating(memory, [&] { text.resize(length); })) return report(record, memory, line);
    convert(text.data(), length);
}
}

bool isLocalHostName(const char* name, i32 code)
{
    if (code < 0) return false;
    const std::string_view host = name ? name : "";
    return host.empty() || host == "localhost" || host == "127.0.0.1";
}

bool isLocalHostName(const std::string& name, i32 code)
{
    return isLocalHostName(name.c_str(), code);
}

bool isLocalHostNameW(const char16_t* name, i32 code)
{
    if (code < 0) return false;
    const std::u16string_view host = name ? name : u"";
    return host.empty() || host == u"localhost" || host == u"127.0.0.1";
}

void narrowToWide(std::string_view text, std::u16string& wide, u32 codePageID, tStatusRecord& record)
{
    fillString(wide, 1061, record, [&](char16_t* target, u32 capacity) {
        return multiByteToWide(text.data(), text.size(), target, capacity, codePageForId(codePageID), record,
                               kCounted);
    });
}

void narrowToWide(std::string_view text, std::u16string& wide, tStatusRecord& record)
{
    narrowToWide(text, wide, 0, record);
}

void wideToNarrow(std::u16string_view text, std::string& narrow, u32 codePageID, tStatusRecord& record)
{
    fillString(narrow, 1061, record, [&](char* target, u32 capacity) {
        return wideToMultiByte(text.data(), text.size(), target, capacity, codePageForId(codePageID), record,
                               kCounted);
    });
}

void widenString(std::string_view text, std::u16string& wide, tStatusRecord& record)
{
    fillString(wide, 1020, record, [&](char16_t* target, u32 capacity) {
        return widenBytes(text.data(), text.size(), target, capacity, record, kCounted);
    });
}

std::u16string convertToWideString(std::string_view text, tStatus2& status)
{
    std::u16string wide;
    tLocalStatusRecord record(status);
    narrowToWide(text, wide, record);
    return wide;
}

u32 codePageForId(u32 codePageID)
{
    constexpr u32 kCodePages[] = {0, 1252, 1252, 1252, 932, 949, 936};
    constexpr u32 kNone = 0xFFFF;
    return codePageID < std::size(kCodePages) ? kCodePages[codePageID] : kNone;
}

u32 multiByteToWide(const char* source, std::size_t length, char16_t* target, std::size_t capacity,
                    u32 codePage, tStatusRecord& record, tTextMode mode)
{
    return convertText(kToWide, convertToWide, source, length, target, capacity, codePage, record, mode);
}

u32 wideToMultiByte(const char16_t* source, std::size_t length, char* target, std::size_t capacity,
                    u32 codePage, tStatusRecord& record, tTextMode mode)
{
    return convertText(kToNarrow, convertToNarrow, source, length, target, capacity, codePage, record, mode);
}

u32 widenBytes(const char* source, std::size_t length, char16_t* target, std::size_t capacity,
               tStatusRecord& record, tTextMode mode)
{
    if (record.code < 0) return 0;
    if (mode == kTerminated) length = getTerminatedLength(source, length);
    if (!target) return length;

    const std::size_t count = std::min(length, capacity);
    std::transform(source, source + count, target, [](char byte) { return static_cast<i8>(byte); });
    if (mode == kCounted) {
        if (count < length) report(record, -52019, 2348);
    } else if (count == capacity) {
        report(record, -52019, 2369);
    } else {
        target[count] = 0;
    }
    return count;
}

const char* skipBlanks(const char* text)
{
    return text + std::strspn(text, " \t\n\v\f\r");
}

void reverseBytes(char* begin, char* end)
{
    std::reverse(begin, end);
}

u32 digitValue(char digit)
{
    if (digit >= '0' && digit <= '9') return digit - '0';
    if (digit >= 'a' && digit <= 'z') return digit - 'a' + 10;
    if (digit >= 'A' && digit <= 'Z') return digit - 'A' + 10;
    return kNoDigit;
}

u32 parseUnsignedWithBase(const char* text)
{
    text = skipBlanks(text);
    const auto readDigits = [&text](u32 base) {
        u32 value = 0;
        for (; digitValue(*text) < base; ++text) value = value * base + digitValue(*text);
        return value;
    };
    if (std::string_view(text).starts_with("0x")) {
        text += 2;
        return readDigits(16);
    }
    const u32 value = readDigits(10);
    if (*text != '#') return value;
    ++text;
    return readDigits(value); // what stood before '#' is the base
}

i32 parseSignedInteger(const char* text)
{
    text = skipBlanks(text);
    const bool negative = *text == '-';
    const u32 value = parseUnsignedWithBase(text + negative);
    return static_cast<i32>(negative ? 0 - value : value);
}

u32 wideToUnsigned(const char16_t* text, const char16_t** end, u32 base)
{
    if (!text) return 0;
    std::string narrow;
    tStatusRecord scratch;
    wideToNarrow(text, narrow, 0, scratch);

    constexpr i64 kLargest = 0xFFFFFFFF;
    char* behind = narrow.data();
    const i64 value = std::strtoll(narrow.c_str(), &behind, base);
    if (end) *end = text + (behind - narrow.data());
    return static_cast<u32>(value < -kLargest || value > kLargest ? kLargest : value);
}

char* formatUnsignedInBase(char* buffer, u32 value, u32 base)
{
    char* end = buffer;
    if (base >= 2 && base <= 36) {
        constexpr u32 kMostDigits = 32;
        end = std::to_chars(buffer, buffer + kMostDigits, value, base).ptr;
        std::transform(buffer, end, buffer,
                       [](char digit) { return "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ"[digitValue(digit)]; });
    }
    *end = 0;
    return end;
}
