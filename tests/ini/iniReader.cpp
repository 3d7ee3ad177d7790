/*
 * Feeds small files to the ini reader and compares the sections and keys it builds, flattened to
 * one line of text. Loading fills a tIniObject according to options that must be set beforehand;
 * lookups then work on that object without the file. The cases cover odd line ends, quotes,
 * duplicates, values continued over several lines, refused files and the limits of numbers.
 */
#include "includes/qvhavr/iniReader.h"
#include "tests/support/tTemporaryFile.h"

#include <gtest/gtest.h>

#include <ctime>

using namespace std::string_literals;

namespace {
// The whole content on one line: [section]key=value|key=value|
std::string describe(const tIniObject& ini)
{
    std::string text;
    for (const auto& section : ini.sections) {
        text += "[" + section.name + "]";
        for (const auto& key : section.keys) text += key.name + "=" + key.value + "|";
    }
    return text;
}

TEST(IniReader, readsFiles)
{
    // Keys before the first section or below a broken heading are dropped, unless the options
    // allow them, as with 10, where the section is "(null)". A semicolon starts a comment only at
    // the start of a line. A repeated section or key is merged into the first one, which keeps its
    // spelling and place. "Line1" starts a value and the following "LineN" entries extend it
    // whatever their name, so x gets "123"; after the plain z=0, "w Line2" is an ordinary key.
    const struct {
        std::string file, content;
        u32 options = kIniDoubleQuotes;
    } cases[] = {
        {"[A]\nk=1", "[A]k=1|"},
        {"\xEF\xBB\xBF[A]\r\nk=1\r\n", "[A]k=1|"},
        {"[A]\n\r\n\rk=1\0l=2"s, "[A]k=1|l=2|"},
        {"k=0\n  [ A b ] rest\n k = 1 ; all of it \n#c=2\n;d=3\n", "[A b]k=1 ; all of it|#c=2|"},
        {"[]\nk=1\n[B\nk=2\n[C]\n=3\nword\ne=\n", "[C]"},
        {"[A]\ne=\nq='x'\nd=\"x\"\no=\"\n", "[A]e=|q=x|d=x|o=\"|", 7},
        {"[A]\nq='x'\nd=\"x\"\n", "[A]q='x'|d=x|"},
        {"a:=1\n[A]\nb:2=3\n", "[(null)]a=1|[A]b=2=3|", 10},
        {"[A]\nk=1\n[B]\nx=1\n[ a ]\nK=2\nl=3\n", "[A]k=2|l=3|[B]x=1|"},
        {"[A]\nx Line1=1\nx Line3=3\ny Line2=2\nz=0\nw Line2=w\nv Line1=4\nu Line1=5\n",
         "[A]x=123|z=0|w Line2=w|v=4|u=5|"},
        // Long lines end where they end, whatever their length.
        {";" + std::string(254, '-') + "\n[A]\nk=1\n", "[A]k=1|"},
        {"[A]\n" + std::string(511, 'n') + " Line1=1", "[A]" + std::string(511, 'n') + "=1|"},
        {"[A]\n\xE9=\xFF\n", "[A]\xE9=\xFF|"},
    };
    for (const auto& c : cases) {
        tIniObject ini;
        EXPECT_EQ(iniSetOptions(ini, c.options), 1);
        // The temporary file lives until the end of this statement, which is long enough because
        // loading reads it completely.
        EXPECT_EQ(iniLoadFile(ini, tTemporaryFile(c.file).getName()), 0);
        EXPECT_EQ(describe(ini), c.content) << c.file;
    }
}

TEST(IniReader, readsLongFilesInTime)
{
    std::string text;
    // The headings alternate, so nearly every one must be merged into a section that has grown
    // long. Searching it from the start each time would take quadratic time.
    for (u32 number = 0; number < 40'000; ++number) {
        text += number % 2 ? "[A]\n" : "[B]\n";
        text += "key" + std::to_string(number) + " Line1=a\nkey" + std::to_string(number) + " Line2=b\n";
    }
    tIniObject ini;
    const tTemporaryFile file(text);
    // Processor time, so that waiting for a busy machine does not count.
    const std::clock_t start = std::clock();
    EXPECT_EQ(iniLoadFile(ini, file.getName()), 0);
    EXPECT_LT(std::clock() - start, 3 * CLOCKS_PER_SEC); // a hundred times what it takes
    ASSERT_EQ(ini.sections.size(), 2u);
    // Number 0 is even, so B comes first and gets half of the 40,000 keys. Its last value joins
    // "a" and "b" from two lines.
    EXPECT_EQ(ini.sections[0].keys.size(), 20'000u);
    EXPECT_EQ(ini.sections[0].keys.back().value, "ab");
}

TEST(IniReader, keepsDuplicatesAndLetterCaseWhenAsked)
{
    const tTemporaryFile file("[A]\nk=1\nK=2\nk=3\n[a]\nl=4\n[A]\nm=5\n");
    // Merging follows the letter case: when it counts, K stays beside k and [a] beside [A].
    // Without merging, nothing is joined, but a lookup may still ignore the case.
    const struct {
        bool mergesDuplicates, isCaseSensitive;
        std::string content;
        bool findsOtherCase;
    } cases[] = {
        {true, false, "[A]k=3|l=4|m=5|", true},
        {true, true, "[A]k=3|K=2|m=5|[a]l=4|", false},
        {false, false, "[A]k=1|K=2|k=3|[a]l=4|[A]m=5|", true},
    };
    for (const auto& c : cases) {
        const auto ini = iniCreate(0);
        ini->mergesDuplicates = c.mergesDuplicates;
        ini->isCaseSensitive = c.isCaseSensitive;
        EXPECT_EQ(iniLoadFile(*ini, file.getName()), 0);
        EXPECT_EQ(describe(*ini), c.content);
        EXPECT_TRUE(iniHasKey(*ini, "A", "k"));
        // With case counting, " a" finds the section [a], which holds just l.
        EXPECT_EQ(iniHasKey(*ini, " a", "K "), c.findsOtherCase);
    }
    EXPECT_EQ(iniCreate(1), nullptr);
}

TEST(IniReader, refusesFilesThatItCannotRead)
{
    tIniObject ini;
    // The byte order marks of UTF-16 and UTF-32 in both byte orders. The suffix s keeps the zero
    // bytes, at which a plain literal would end.
    for (const std::string& start : {"\xFF\xFE["s, "\xFE\xFF"s, "\0\0\xFE\xFF"s, "\xFF\xFE\0\0"s})
        EXPECT_EQ(iniLoadFile(ini, tTemporaryFile(start).getName()), kIniWideText);
    EXPECT_EQ(iniLoadFile(ini, "/tmp/no such file"), kIniNoFile);
    // A directory exists but has no content to read, so the result differs from that of a missing
    // file.
    EXPECT_EQ(iniLoadFile(ini, "/tmp"), kIniNotRead);
}

TEST(IniReader, readsNumbers)
{
    // 4294967295 is the largest u32; one more is refused instead of wrapping to 0. A sign must
    // touch its digits, and minus is refused even before 0. Blank text gives 0, the same result as
    // a missing key or section.
    const struct {
        const char* text;
        i32 result;
        u32 value = 0;
    } cases[] = {
        {"\" 42 \"", 1, 42},          {"+7", 1, 7},           {"4294967295", 1, 4294967295},
        {"4294967296", kIniNoNumber}, {"-0", kIniNoNumber},   {"+ 7", kIniNoNumber},
        {"1 2", kIniNoNumber},        {"0x10", kIniNoNumber}, {"\" \"", 0},
    };
    for (const auto& c : cases) {
        tIniObject ini;
        iniLoadFile(ini, tTemporaryFile("[A]\nk="s + c.text).getName());
        u32 value = 0;
        EXPECT_EQ(iniGetU32(ini, " a", "K ", value), c.result) << c.text;
        EXPECT_EQ(value, c.value) << c.text;
        EXPECT_EQ(iniGetU32(ini, "A", "other", value), 0);
        EXPECT_EQ(iniGetU32(ini, "B", "k", value), 0);
    }
}
}
