/*
 * Checks conversions between narrow and wide text, the reading and printing of integers, and the
 * test for a local host name. The conversions come in two layers: one fills strings and takes a
 * small id for the character set, the other fills the caller's array and takes a code page such as
 * 1252. Both report into a record with a code and a line, which has to be cleared before the next
 * check.
 */
#include "includes/qvpellox/mxa/nString.h"

#include <gtest/gtest.h>

namespace {
TEST(Conversion, goesBothWaysThroughEachCharacterSet)
{
    const struct {
        u32 id;
        const char* narrow;
        const char16_t* wide;
    } cases[] = {
        {0, "\x80 caf\xE9", u"€ café"}, {3, "Dev1", u"Dev1"},   {4, "\x93\xFA\x96{", u"日本"},
        {5, "\xC7\xD1", u"한"},         {6, "\xD6\xD0", u"中"}, {1, "", u""},
    };
    for (const auto& c : cases) {
        tStatusRecord record;
        // Both targets start with old text, so a conversion that appends to them or leaves them
        // alone is noticed.
        std::u16string wide = u"old";
        std::string narrow = "old";
        narrowToWide(c.narrow, wide, c.id, record);
        wideToNarrow(c.wide, narrow, c.id, record);
        EXPECT_EQ(record.code, 0);
        EXPECT_TRUE(wide == c.wide) << c.id;
        EXPECT_EQ(narrow, c.narrow);
    }
}

TEST(Conversion, replacesWhatTheTargetCannotHold)
{
    tStatusRecord record;
    std::string narrow;
    const std::u16string text = std::u16string(300, u'a') + u"日b";
    wideToNarrow(text, narrow, 0, record);
    EXPECT_EQ(narrow, std::string(300, 'a') + "?b");
    std::u16string wide;
    narrowToWide("a\xC7", wide, 5, record); // half a letter
    EXPECT_TRUE(wide == u"a?");
    EXPECT_EQ(record.code, 0);
}

TEST(Conversion, reportsFailuresAtTheirLines)
{
    char16_t wide[4] = {u'-', u'-', u'-', u'-'};
    char narrow[4];
    const auto expect = [](tStatusRecord& record, i32 code, u32 line) {
        EXPECT_EQ(record.code, code);
        EXPECT_EQ(record.line, line);
        record = {};
    };
    tStatusRecord record;
    // The length 5 runs past the zero, yet the answer is 3: with kTerminated the conversion ends
    // at the zero and does not count it.
    EXPECT_EQ(multiByteToWide("abc\0d", 5, wide, 4, 1252, record, kTerminated), 3u);
    EXPECT_TRUE(std::u16string(wide) == u"abc");
    // Three letters fit but their terminator does not: the count is still 3, and the record gets
    // an error.
    EXPECT_EQ(multiByteToWide("abc", 3, wide, 3, 1252, record, kTerminated), 3u);
    expect(record, -52019, 1746);
    EXPECT_EQ(multiByteToWide("abc", 3, wide, 2, 1252, record, kCounted), 2u);
    expect(record, -52019, 1735);
    EXPECT_EQ(wideToMultiByte(u"abc", 3, narrow, 0, 1252, record, kCounted), 0u);
    expect(record, -52019, 1778);
    // A length of 2^31 exceeds a signed 32-bit integer. It has to be refused before the source is
    // read, which holds only four characters.
    EXPECT_EQ(wideToMultiByte(u"abc", std::size_t{1} << 31, narrow, 4, 1252, record, kCounted), 0u);
    expect(record, -52005, 1762);
    std::string text = "old";
    // Id 7 is refused and empties the target; the next call finds that error in the record and
    // leaves its target alone.
    wideToNarrow(u"abc", text, 7, record);
    EXPECT_EQ(text, "");
    text = "old";
    wideToNarrow(u"abc", text, 0, record); // does nothing any more
    EXPECT_EQ(text, "old");
    expect(record, -200810, 1795);

    EXPECT_EQ(widenBytes("\xE9z", 2, wide, 2, record, kTerminated), 2u);
    // The byte is widened with its sign: 0xE9 is negative as a signed char and becomes 0xFFE9, not
    // 0x00E9.
    EXPECT_EQ(wide[0], 0xFFE9);
    expect(record, -52019, 2369);
}

TEST(Conversion, bridgesToAStatus)
{
    tStatus2 status;
    EXPECT_TRUE(convertToWideString("Dev1", status) == u"Dev1");
    EXPECT_EQ(status.code, 0);
    status.setCode(-50150, "other", "file", 7);
    EXPECT_TRUE(convertToWideString("Dev1", status).empty());
    EXPECT_STREQ(status.getComponent(), "other");
}

TEST(Numbers, areReadInManyBases)
{
    // Digits before # give the base: 16#fF is 15 * 16 + 15 = 255, and 2#101 is 4 + 1 = 5.
    const struct {
        const char* text;
        i32 value;
    } cases[] = {
        {"42 V", 42}, {"  -0x1F", -31}, {"10#99", 99}, {"7#8", 0}, {"16#fF", 255},
        {"2#101", 5}, {"0#1", 0},       {"  ", 0},     {"", 0},    {"0x", 0},
    };
    for (const auto& c : cases) EXPECT_EQ(parseSignedInteger(c.text), c.value) << c.text;

    const char16_t* const text = u" 12ab";
    const char16_t* end = nullptr;
    EXPECT_EQ(wideToUnsigned(text, &end, 10), 12u);
    EXPECT_EQ(end, text + 3);
    // Too large a number stays at the maximum, even with a minus. A smaller one is negated modulo
    // 2^32: 4294967296 - 5 = 4294967291.
    EXPECT_EQ(wideToUnsigned(u"4294967296", nullptr, 10), 0xFFFFFFFF);
    EXPECT_EQ(wideToUnsigned(u"-5", nullptr, 10), 4294967291);
    EXPECT_EQ(wideToUnsigned(u"-4294967296", nullptr, 10), 0xFFFFFFFF);
    EXPECT_EQ(wideToUnsigned(nullptr, nullptr, 10), 0u);
}

TEST(Numbers, areWrittenInManyBases)
{
    // Base 2 needs the most room: 32 digits and the terminator.
    char text[33];
    EXPECT_EQ(formatUnsignedInBase(text, 255, 16), text + 2);
    EXPECT_STREQ(text, "FF");
    formatUnsignedInBase(text, 0xFFFFFFFF, 2);
    EXPECT_EQ(std::string(text), std::string(32, '1'));
    for (u32 base : {0, 1, 37}) {
        EXPECT_EQ(formatUnsignedInBase(text, 255, base), text);
        EXPECT_STREQ(text, "");
    }
    char digits[] = "1234";
    // The second pointer is one past the last byte to move, so 123 is reversed and 4 stays.
    reverseBytes(digits, digits + 3);
    EXPECT_STREQ(digits, "3214");
    EXPECT_TRUE(formatWideString(u"port%lu/line%d", u32{4000000000}, -1) == u"port4000000000/line-1");
}

TEST(HostNames, ofTheLocalMachine)
{
    for (const char* name : {static_cast<const char*>(nullptr), "", "localhost", "127.0.0.1"})
        EXPECT_TRUE(isLocalHostName(name, 0));
    EXPECT_FALSE(isLocalHostName("Localhost", 0));
    EXPECT_TRUE(isLocalHostName(std::string(), 0));
    EXPECT_FALSE(isLocalHostName("localhost", -1));
    EXPECT_TRUE(isLocalHostNameW(u"localhost", 0));
    EXPECT_FALSE(isLocalHostNameW(u"far", 0));
}
}
