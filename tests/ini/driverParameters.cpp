#include "includes/qvhavr/impl/tFileDriverParametersDataProvider.h"
#include "includes/qvhavr/tDriverParameterStore.h"
#include "tests/support/tTemporaryFile.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

namespace {
TEST(DriverParameters, comeFromTheFirstFileThatHasThem)
{
    const tTemporaryFile first("[Board]\nboth=1\nword=abc\nblank=\"\"\n");
    const tTemporaryFile second("[board]\nboth=2\nsecond=3\nword=4\n");
    nQVHAVR100::tFileDriverParametersDataProvider provider(first.getName(), second.getName());
    const struct {
        const char16_t* key;
        u32 value;
        i32 code = 0;
    } cases[] = {
        {u"both", 1},    {u" SECOND ", 3},     {u"\u0162oth", 1}, // the low byte counts
        {u"missing", 0}, {u"word", 0, -50175}, {u"blank", 0, -50003},
    };
    for (const auto& c : cases) {
        tStatus2 status;
        u32 value = 0;
        EXPECT_EQ(provider.getU32Parameter("Board", c.key, value, status), c.value != 0);
        EXPECT_EQ(value, c.value);
        EXPECT_EQ(status.code, c.code);
        EXPECT_EQ(status.getLine(), c.code ? 153u : 0u);
    }

    nQVHAVR100::tFileDriverParametersDataProvider onlySecond("/tmp/no such file", second.getName());
    tStatus2 status;
    u32 value = 0;
    EXPECT_TRUE(onlySecond.getU32Parameter("Board", u"both", value, status));
    EXPECT_EQ(value, 2u);
}

TEST(DriverParameters, areLookedUpOnce)
{
    auto file = std::make_unique<tTemporaryFile>("[Board]\nk=5\n");
    nQVHAVR100::tFileDriverParametersDataProvider provider("/tmp/no such file", file->getName());
    tDriverParameterStore store(provider);
    tStatus2 status;
    u32 value = 0;
    EXPECT_FALSE(store.getU32Parameter("Board", u"other", value, status));
    EXPECT_TRUE(store.getU32Parameter("Board", u"k", value, status));
    file.reset();
    value = 0;
    EXPECT_TRUE(store.getU32Parameter("Board", u"k", value, status));
    EXPECT_EQ(value, 5u);
    EXPECT_EQ(status.code, 0);
}
}
