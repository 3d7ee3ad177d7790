// Time units, memory, points in time, versions and process services.
#include "platform/qvvunp/memory.h"
#include "platform/qvvunp/process.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/tSSTimeAbsolute.h"
#include "platform/qvvunp/tSSVersion.h"
#include "platform/qvvunp/time.h"

#include <gtest/gtest.h>

#include <cstring>
#include <limits>

namespace {
constexpr u64 kLargest = std::numeric_limits<u64>::max();

// Results are cut, not rounded: 1,999,999 ns give 1 ms. A result beyond 64 bits becomes the
// largest value without an error: 18,446,744,073 s still fit as nanoseconds, one second more does
// not. An unknown unit on either side gives 0 and -50003.
TEST(TimeUnits, Convert)
{
    const struct {
        u64 value;
        u32 from, to;
        u64 result;
        i32 code;
    } cases[] = {
        {700, kNanoseconds, kNanoseconds, 700, 0},
        {250000, kMicroseconds, kNanoseconds, 250'000'000, 0},
        {1, kSeconds, kMicroseconds, 1'000'000, 0},
        {1'999'999, kNanoseconds, kMilliseconds, 1, 0},
        {kLargest, kNanoseconds, kSeconds, 18'446'744'073, 0},
        {18'446'744'073, kSeconds, kNanoseconds, 18'446'744'073'000'000'000u, 0},
        {18'446'744'074, kSeconds, kNanoseconds, kLargest, 0},
        {1, 0, kNanoseconds, 0, -50003},
        {1, kNanoseconds, 5, 0, -50003},
    };
    for (const auto& [value, from, to, result, code] : cases) {
        i32 status = 0;
        EXPECT_EQ(tTimerUtility::convert(value, from, to, &status), result) << value << " x " << from;
        EXPECT_EQ(status, code);
    }
}

TEST(Memory, BoardReachesDMABlocksByTheirAddress)
{
    i32 status = 0;
    void* blocks[] = {tMemBlockReferenceBase::allocate(100'000, 0, &status, 40, 8),
                      tMemBlockReferenceBase::allocate(0, 0, &status, 40, 8), _memNewUsingCRT(24, 4, &status),
                      _memNewUsingCRT(0, 0, &status)};
    ASSERT_EQ(status, 0);
    for (void* block : blocks) EXPECT_EQ(reinterpret_cast<std::uintptr_t>(block) % 16, 0u);
    std::memset(blocks[0], 0x5A, 100'000);
    // The bus address is a number that, turned into a pointer, leads to the same bytes. Reading
    // the last of the 100,000 shows that the whole length can be reached from the one address.
    const std::uintptr_t address = getBusAddress(blocks[0]);
    EXPECT_EQ(reinterpret_cast<const u8*>(address)[99'999], 0x5A);
    // Blocks of both allocators go back the same way.
    for (void* block : blocks) _memDelete(block);
    _memDelete(nullptr);

    EXPECT_EQ(_memNewUsingCRT(std::numeric_limits<std::size_t>::max(), 0, &status), nullptr);
    EXPECT_EQ(status, -50352);
    // `status` still holds -50352 here, so even these small requests are refused: an error on
    // entry means no allocation.
    EXPECT_EQ(_memNewUsingCRT(8, 0, &status), nullptr);
    EXPECT_EQ(tMemBlockReferenceBase::allocate(8, 0, &status, 0, 0), nullptr);
}

// Words 0 and 1 hold the fraction, words 2 and 3 the signed seconds, as one 128-bit two's
// complement number. So -0.25 is -1 plus 0.75: all ones in the seconds, and 0.75 * 2^32 =
// 0xC0000000 in word 1. Values from 2^63 on, infinity and NaN give zero.
TEST(AbsoluteTime, KeepsSecondsAndFractionsInWords)
{
    const struct {
        double seconds;
        u32 words[4]; // least significant first
    } cases[] = {
        {1.5, {0, 0x80000000, 1, 0}},
        {-0.25, {0, 0xC0000000, 0xFFFFFFFF, 0xFFFFFFFF}},
        {0x1p62, {0, 0, 0, 0x40000000}},
        {0x1p63, {}},
        {std::numeric_limits<double>::infinity(), {}},
        {std::numeric_limits<double>::quiet_NaN(), {}},
    };
    for (const auto& [seconds, words] : cases) {
        const tSSTimeAbsolute time(seconds);
        // Starts at -1, whose upper words are all ones, so a setWord that left them alone would be
        // noticed.
        tSSTimeAbsolute copy(-1);
        for (u32 i = 0; i < 4; ++i) {
            EXPECT_EQ(time.getWord(i), words[i]) << seconds << " word " << i;
            copy.setWord(i, words[i]);
        }
        EXPECT_EQ(copy, time);
    }
    tSSTimeAbsolute time(-3);
    // 0.5 * 4,000,000,000 = 2,000,000,000, so the product must carry from the fraction into the
    // seconds; with -3 that makes 1,999,999,997.
    time += tSSTimeAbsolute(0.5) * 4'000'000'000u;
    EXPECT_EQ(time, tSSTimeAbsolute(1'999'999'997));
    // Fails if the words are compared as unsigned, since -1 would then be the largest value.
    EXPECT_LT(tSSTimeAbsolute(-1), tSSTimeAbsolute());
}

TEST(AbsoluteTime, FollowsTheClock)
{
    i32 status = 0;
    const tSSTimeAbsolute start = tVUNSysInfo::getTime(&status);
    EXPECT_GE(start, tSSTimeAbsolute(1'700'000'000));
    // 1000 ns short of 2.5 s, because the next getTime moves the clock by that much itself.
    tTimerTimeWaster::sleep(2'499'999'000, &status);
    tSSTimeAbsolute expected = start;
    expected += tSSTimeAbsolute(2.5); // the second reading adds the last microsecond
    const i128 error = tVUNSysInfo::getTime(&status).ticks - expected.ticks;
    // A nanosecond is no whole number of units of 2^-64 s, so the rounding of the readings may
    // differ by one unit.
    EXPECT_LE(error < 0 ? -error : error, 1); // in units of 2^-64 s
    status = -1;
    EXPECT_EQ(tVUNSysInfo::getTime(&status), tSSTimeAbsolute());
}

TEST(Version, AsText)
{
    const struct {
        u32 packed;
        const char* text;
    } cases[] = {{0x1530C0A3, "21.3.0f163"},
                 {0x02004000, "2.0.0a0"},
                 {0x01238001, "1.2.3b1"},
                 {0x00000007, "0.0.0d7"},
                 {0xFFFFFFFF, "255.15.15f16383"}};
    for (const auto& [packed, expected] : cases) {
        // Exactly enough for the longest text: "255.15.15f16383" has 15 characters and a
        // terminator.
        char text[16];
        // One byte, two groups of 4 bits, 2 bits for the letter (d, a, b, f) and 14 bits for the
        // last number. In 0x1530C0A3 these are 0x15 = 21, 3, 0, then 0xC0A3 with its top bits 11
        // for 'f' and 0xA3 = 163.
        tSSVersion{packed}.toString(text);
        EXPECT_STREQ(text, expected);
    }
}

TEST(Process, RecordsPackageEventsAndWritesOneLineAnEvent)
{
    // Taking the events also empties the record, so this drops whatever was logged before the
    // test.
    nSimulation::takePackageEvents();
    for (const u32 event : {1u, 2u})
        _pkgModulePackageEventLog(event, "module.so", "1.0.0f0", "handler", nullptr);
    EXPECT_EQ(nSimulation::takePackageEvents(), (std::vector<u32>{1, 2}));
    EXPECT_TRUE(nSimulation::takePackageEvents().empty());

    testing::internal::CaptureStderr();
    _vunLogEvent("source", "file:84 - ", 10, "", "%s failed with status %d\n", "module.so", -5);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "source: file:84 - module.so failed with status -5\n");

    i32 status = 0;
    EXPECT_NE(tSSGUID::generateGUID(&status), tSSGUID::generateGUID(&status));
    status = -1;
    EXPECT_EQ(tSSGUID::generateGUID(&status), tGUID());
}
}
