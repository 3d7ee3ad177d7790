/*
 * Checks that tWString compares and searches by folded letters, where one letter may count as
 * several. The first test runs a table of pairs through equality and both directions of less-than;
 * the second checks the index that find returns, or -1.
 */
#include "includes/qvpellox/caseInsensitive.h"
#include "platform/crt/tWString.h"

#include <gtest/gtest.h>

namespace {
TEST(Comparison, ordersFoldedTexts)
{
    const struct {
        const char16_t *a, *b;
        i32 order;
    } cases[] = {
        {u"", u"", 0},
        {u"abc", u"ABD", -1},
        {u"ab", u"abc", -1},
        {u"abc", u"ab", 1},
        {u"Dev1/AI0", u"dev1/ai0", 0},
        {u"STRASSE", u"stra\u00DFe", 0},
        {u"a\uFB03x", u"AFFIX", 0},
        {u"\uFB03", u"FF", 1},      // one side ends inside a folded letter
        {u"\u0130", u"i\u0307", 0}, // capital i with dot
        {u"\u0130", u"i", 1},
        {u"\u00B5", u"\u03BC", 0},  // the micro sign is folded,
        {u"\u039C", u"\u03BC", -1}, // Greek letters are not
        {u"\u017F\u0178\u01C4\u1E9B\u216B\u24B6\uFF21", u"s\u00FF\u01C6\u1E61\u217B\u24D0\uFF41", 0},
        {u"\uFFFF", u"\uFFFE", 1},
    };
    for (const auto& c : cases) {
        const tWString a(c.a), b(c.b);
        EXPECT_EQ(a == b, c.order == 0) << a.size() << " " << b.size();
        EXPECT_EQ(a < b, c.order < 0) << a.size() << " " << b.size();
        // For equal texts both directions must be false, or the order would not be strict.
        EXPECT_EQ(c.order > 0, b < a) << a.size() << " " << b.size();
    }
}

TEST(Comparison, findsFoldedTexts)
{
    const tWString text(u"xxstra\u00DFe");
    // The index counts letters of the text as written: two x come before the match, and the single
    // sharp s answers to SS.
    EXPECT_EQ(text.find(u"STRASSE"), 2);
    EXPECT_EQ(text.find(u"STRAS"), 2); // ends inside a folded letter
    EXPECT_EQ(text.find(u"X", 1), 1);
    EXPECT_EQ(text.find(u"X", 2), -1);
    EXPECT_EQ(text.find(u"x", 100), -1);
    EXPECT_EQ(text.find(u"straßenbahn"), -1);
    EXPECT_EQ(text.find(u""), -1);
    EXPECT_EQ(tWString(std::u16string(u"a\0b", 3)).find(u""), 1);
}
}
