// The rate that a task reports is the one at which the board converts.
#include "tests/support/modelOf.h"
#include "tests/userAnalogInput/tInputTask.h"

namespace {
struct EveryModelsRates : testing::TestWithParam<const tDeviceCapabilityRecord*> {};
}

TEST_P(EveryModelsRates, AreThoseOfTheBoard)
{
    constexpr double kFastest = 0;
    const double slowest = GetParam()->productID == kModelQ301.productID ? 0.005 : 0.001;
    constexpr u32 kScans = 4;
    tDrivenBoard bench(modelOf(*GetParam()));
    std::vector<u64> times; // of the conversions of ai0
    bench.board.setInput(0, [&](u64 time) {
        times.push_back(time);
        return 0.0;
    });
    for (const tWString channels : {u"Dev1/ai0", u"Dev1/ai0:3"}) {
        tInputTask task(channels);
        task.setClock(kFinite, 1000, kScans);
        task.setRange({}, 1.0); // the one that all models have
        for (const double wanted : {slowest, 0.3, 7.0, 1000.0, 2999.0, kFastest, slowest}) {
            double rate = wanted;
            if (wanted == kFastest) {
                ASSERT_GE(task.verify(), 0) << task.report();
                rate = task.getTiming<double>(kMaximumSampleRate);
            }
            task.expectGood(task.setTiming(kSampleRate, rate));
            times.clear();
            ASSERT_EQ(task.start(), 0) << rate << ": " << task.report();
            ASSERT_EQ(task.read(kScans, 10'000'000).size() % kScans, 0u) << task.report();
            EXPECT_EQ(task.status.code, 0) << rate << ": " << task.report();
            task.stop();

            const double coerced = task.getTiming<double>(kSampleRate);
            EXPECT_NEAR(coerced / rate, 1, 0.05) << rate; // whole ticks
            ASSERT_EQ(times.size(), kScans);
            for (u32 scan = 1; scan < kScans; ++scan)
                EXPECT_NEAR((times[scan] - times[scan - 1]) * 1e-9 * coerced, 1, 1e-9) << rate;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Table, EveryModelsRates, testing::ValuesIn(getRecords()),
                         [](const auto& info) { return plainNameOf(*info.param); });

// The default rate is no wish: where the conversions of a scan have to follow each other, it gives way to a
// slow convert clock that the user sets.
TEST(DefaultRate, FollowsASlowConvertClock)
{
    struct tCase {
        const char16_t* channels;
        double rate;
        bool takesMore;
    };
    constexpr tCase kCases[] = {{u"Dev1/ai0", 1000.0, true}, {u"Dev1/ai0:3", 25.0, false}};
    tDrivenBoard bench(kModelQ318);
    for (const tCase& row : kCases) {
        tInputTask task(row.channels);
        task.setClock(kFinite, 0, 10);
        task.expectGood(task.setTiming(kConvertRate, 100.0));
        for (int run = 0; run < 2; ++run) {
            EXPECT_EQ(task.verifyAgain(), 0) << task.report();
            EXPECT_NEAR(task.getTiming<double>(kSampleRate), row.rate, 0.1);
        }
        task.expectGood(task.setTiming(kSampleRate, 1000.0)); // now it is one
        EXPECT_EQ(task.verify() >= 0, row.takesMore) << task.report();
    }
}
