/*
 * Looks up numeric driver parameters in two ini files, where the first file wins and the second
 * fills its gaps. The provider reads the files, the store in front of it remembers what was found,
 * and the reader's results are translated into status codes. Lookups are also run with failing
 * allocations, to show that such an error is reported and not remembered.
 */
#include "includes/qvhavr/impl/tFileDriverParametersDataProvider.h"
#include "includes/qvhavr/tDriverParameterStore.h"
#include "includes/qvhavr/tIniFile.h"
#include "tests/support/allocationFailure.h"
#include "tests/support/tTemporaryFile.h"

#include <gtest/gtest.h>
#include <optional>

using namespace std::string_literals;

namespace {
TEST(DriverParameters, comeFromTheFirstFileThatHasThem)
{
    const tTemporaryFile first("[Board]\nboth=1\nword=abc\nblank=\"\"\n");
    const tTemporaryFile second("[board]\nboth=2\nsecond=3\nword=4\n");
    nQVHAVR100::tFileDriverParametersDataProvider provider(first.getName(), second.getName());
    // Section and key match without regard to letter case and outer blanks. U+0162 has the low
    // byte 0x62, which is "b", so that key reads "both". The first file's "abc" is an error even
    // though the second has word=4: a bad value does not pass the search on. A missing key yields
    // no code, a blank value does.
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

    // A first file that does not exist is skipped without an error.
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
    // With the file gone, the second lookup can succeed only from what the store kept.
    file.reset();
    value = 0;
    EXPECT_TRUE(store.getU32Parameter("Board", u"k", value, status));
    EXPECT_EQ(value, 5u);
    EXPECT_EQ(status.code, 0);
}

TEST(DriverParameters, reportWhatHadNoMemory)
{
    const tTemporaryFile file("[Board]\nk=5\n");
    nQVHAVR100::tFileDriverParametersDataProvider provider(file.getName(), "/tmp/no such file");
    // Repeats the body with a later allocation failing each time. The store is made anew inside,
    // since a remembered value would need no lookup.
    const u64 attempts = failEachAllocation([&](auto&& failing) {
        tDriverParameterStore store(provider);
        tStatus2 status;
        u32 value = 0;
        bool found = false;
        failing([&] { found = store.getU32Parameter("Board", u"k", value, status); });
        EXPECT_EQ(status.code, found ? 0 : -50352);
        status.clear();
        // The failure must not be kept as "no such parameter".
        EXPECT_TRUE(store.getU32Parameter("Board", u"k", value, status)) << "the next time";
    });
    EXPECT_GT(attempts, 1u);

    tStatus2 status;
    tIniFile ini;
    // Makes the very next allocation fail, which is the first one of open.
    nAllocations::untilFailure = 1;
    ini.open(status);
    EXPECT_EQ(status.code, -50352);
    EXPECT_EQ(status.getLine(), 24u);

    failEachAllocation([](auto&& failing) {
        tIniObject missing;
        failing([&] { EXPECT_EQ(iniLoadFile(missing, "/tmp/no such file"), kIniNoFile); });
    });
}

TEST(DriverParameters, translateTheReadersResults)
{
    // Several results share one code. Result 0, which the reader gives for a blank number, becomes
    // -50003, the code of the blank parameter in the first test.
    const struct {
        i32 code;
        std::vector<i32> results;
    } cases[] = {
        {-50204, {-22, -24, -13, -5001, -5003, -5004}},
        {-50203, {-28}},
        {-50207, {-5002}},
        {-50175, {-5021, -5022, -5023, -5024}},
        {-50352, {-12}},
        {-50209, {-5}},
        {-50005, {-2}},
        {-50003, {0}},
        {-50150, {-1, -3, -5005}},
    };
    for (const auto& c : cases)
        for (const i32 result : c.results) EXPECT_EQ(iniResultToStatus(result), c.code) << result;
}
}
