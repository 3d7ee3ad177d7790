/*
 * Converts values between types, sorts them in their holder and copies it, with conversion errors
 * read from one status that runs through all the conversions.
 */
#include "platform/qvbevfp/tValue.h"

#include <gtest/gtest.h>

namespace {
using nQVBIM100::tValue, nQVBIM100::tValuePtr;

// A string needs its type spelled out, as hold(u"a") would deduce a pointer.
template <class T> tValuePtr hold(T value)
{
    return tValuePtr(tValue<T>(std::move(value)));
}

TEST(Values, convertBetweenNumbers)
{
    tStatus2 status;
    EXPECT_EQ(tValue<u32>(tValue<i32>(7), status).get(), 7u);
    EXPECT_EQ(tValue<double>(tValue<u8>(200), status).get(), 200.0);
    // Too large a number stops at the limit of the type and NaN becomes 0, both without an error.
    EXPECT_EQ(tValue<i32>(tValue<double>(1e300), status).get(), 0x7FFFFFFF);
    EXPECT_EQ(tValue<i32>(tValue<double>(std::nan("")), status).get(), 0);
    EXPECT_EQ(tValue<tWString>(tValue<tWString>(u"ai0"), status).get(), tWString(u"AI0"));
    EXPECT_EQ(status.code, 0);
    // Text is not parsed: even a digit gives 0 and an error.
    EXPECT_EQ(tValue<i32>(tValue<tWString>(u"7"), status).get(), 0);
    EXPECT_EQ(status.code, -89000);
}

TEST(Values, sortByTypeAndThenByValue)
{
    const double notANumber = std::nan("");
    // Type goes before value, so i32 6 stands before u32 1. NaN follows the other doubles and
    // equals itself, which sorting needs; "a" before "B" shows that case is ignored.
    const std::vector<tValuePtr> ascending = {tValuePtr(),
                                              hold<i32>(5),
                                              hold<i32>(6),
                                              hold<u32>(1),
                                              hold(-1.0),
                                              hold(2.0),
                                              hold(notANumber),
                                              hold<tWString>(u"a"),
                                              hold<tWString>(u"B"),
                                              hold(std::vector<i32>{1}),
                                              hold(std::vector<i32>{1, 0}),
                                              hold(std::vector<i32>{2})};
    // All 144 pairs are compared in both directions.
    for (std::size_t a = 0; a < ascending.size(); ++a) {
        for (std::size_t b = 0; b < ascending.size(); ++b) {
            EXPECT_EQ(ascending[a] < ascending[b], a < b) << a << " and " << b;
            EXPECT_EQ(ascending[a] == ascending[b], a == b) << a << " and " << b;
        }
    }
    // A copy holds an equal value at an address of its own.
    const tValuePtr copy = ascending[3];
    EXPECT_TRUE(copy == ascending[3]);
    EXPECT_NE(copy.get(), ascending[3].get());
}
}
