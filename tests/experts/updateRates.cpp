// What becomes of a sample rate that the user changes after the verification.
#include "platform/qvbevfp/attributeIDs.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvx/tUpdateRateCommittalStrategy.h"

#include <gtest/gtest.h>

using namespace nQVBEVA100;

namespace {
// A task whose timing engine takes divisors, or does not.
class tGeneratingTask final : public iTaskFacade {
public:
    QV_OBJECT(tGeneratingTask, iTaskFacade)
    u32 allocateRuntimeID(tStatus2&) override { return 1; }
    // The strategy under test is judged by what it asks of the timing engine, so the calls that
    // register and change settings are accepted and ignored.
    void releaseRuntimeID(u32, tStatus2&) override {}
    void add(const iPrimitiveSettings&, const std::string&, const tEnvironmentID&, tStatus2&) override {}
    void remove(u32, const tEnvironmentID&, tStatus2&) override {}
    void modify(const iPrimitiveSettings&, const tEnvironmentID&, u32, tStatus2&) override {}
    // Running and deployed follow the same flag: this task is either both or neither.
    u32 isRunning(tStatus2&) override { return runs; }
    u32 isDeployed(tStatus2&) override { return runs; }
    void control(const tControlOperation&, iControlParameterBlock* in, iControlParameterBlock* out,
                 tStatus2& status) override
    {
        // The divisor is recorded before the answer is given, so a refused one is in the list too.
        // The cases that are not taken depend on this.
        divisors.push_back(in->readU32(status));
        // The answer goes back as a word in the output block, not as an error: a refusal leaves
        // the status at 0.
        out->writeU32(takes, status);
    }

    bool runs = true, takes = true;
    std::vector<u32> divisors;
};
}

TEST(UpdateRates, ReachARunningEngineThatCanMakeThem)
{
    struct tCase {
        const char* name;
        bool runs, takes;
        double rate;
        i32 code;
        u32 mustVerify;
        double coerced;
        u32 divisor; // that the engine is told; 0: nothing
    };
    // With a timebase of 1e5 a rate of 3000 needs 33.3, so the divisor becomes 33 and the rate 1e5
    // / 33, about 3030.3. 50001 would need less than the minimum divisor 2: an error, and the rate
    // stays at 1000. 0.5 would need 200000: the maximum 100000 is used instead, which makes 1,
    // with a warning. A task that is not running gets no divisor, and its new rate is left to the
    // next verification, even 1e6, which is beyond this engine.
    constexpr tCase kCases[] = {
        {"taken", true, true, 3000, 0, 0, 1e5 / 33, 33},
        {"the same again", true, true, 3000, 0, 0, 1e5 / 33, 33},
        {"not taken", true, false, 2000, 0, 1, 2000, 50},
        {"the fastest", true, true, 5e4, 0, 0, 5e4, 2},
        {"too fast", true, true, 50001, -200490, 0, 1000, 0},
        {"too slow", true, true, 0.5, 200027, 0, 1, 100000},
        {"not running", false, true, 1e6, 0, 1, 1e6, 0},
        {"not running, the committed rate", false, true, 1000, 0, 0, 1000, 0},
    };
    for (const tCase& row : kCases) {
        SCOPED_TRACE(row.name);
        tStatus2 status;
        tGeneratingTask task;
        tAttribute<double> rate{kSampleRate}, timebaseRate{kTimebaseRate};
        tAttribute<u32> divisor{kSampleDivisor};
        // The three defaults agree with each other, 1e5 / 100 = 1000, and are set before the
        // strategy is attached, so they do not pass through it.
        rate.setDefaultValue(1000.0, status);
        timebaseRate.setDefaultValue(1e5, status);
        divisor.setDefaultValue(100, status);
        u32 kept = 0;
        nQVUJX100::tUpdateRateCommittalStrategy strategy(
            {.task = &task,
             .engine = 7,
             .timebaseRate = &timebaseRate,
             .divisor = &divisor,
             .minimumDivisor = 2,
             .maximumDivisor = 100000,
             .rate = 1000.0,
             .keepDivisor = [&](u32 taken, tStatus2&) { kept = taken; }},
            status);
        rate.committalStrategy = &strategy;
        task.runs = row.runs;
        task.takes = row.takes;
        for (int again = 0; again < 2; ++again) { // the second time nothing is left to do
            status.clear();
            EXPECT_EQ(rate.setValue(nQVJUV200::kSetByUser, row.rate, status), row.mustVerify);
            // A warning comes the first time only, since by then the coerced rate is what was
            // asked for or what it became. An error comes again at the second try, because nothing
            // was changed by the first.
            EXPECT_EQ(status.code, again && row.code > 0 ? 0 : row.code);
            EXPECT_DOUBLE_EQ(rate.getCoercedValue(status), row.coerced);
        }
        // The first divisor is compared, and the length of the list is bounded separately below.
        // An empty list counts as 0, the table's mark for an engine that is told nothing.
        EXPECT_EQ(task.divisors.empty() ? 0 : task.divisors[0], row.divisor);
        EXPECT_EQ(kept, row.takes ? row.divisor : 0);
        // The divisor attribute moves together with the kept value. After a refusal it still reads
        // 100, although the rate attribute already shows the new rate.
        EXPECT_EQ(divisor.getCoercedValue(status), kept ? kept : 100) << "what the engine runs with";
        // Once the engine has taken a divisor, setting the same rate again must not reach it.
        // After a refusal a second request is allowed.
        EXPECT_LE(task.divisors.size(), row.takes ? 1u : 2u);
    }
}

// Here the engine takes the divisor but storing it in the settings fails at first. The strategy
// must not regard the rate as done then, or the settings would keep the old divisor for good.
TEST(UpdateRates, AreToldAgainUntilTheSettingsHaveThem)
{
    tStatus2 status;
    tGeneratingTask task;
    tAttribute<double> rate{kSampleRate}, timebaseRate{kTimebaseRate};
    tAttribute<u32> divisor{kSampleDivisor};
    rate.setDefaultValue(1000.0, status);
    timebaseRate.setDefaultValue(1e5, status);
    i32 failure = -50352;
    nQVUJX100::tUpdateRateCommittalStrategy strategy(
        {.task = &task,
         .timebaseRate = &timebaseRate,
         .divisor = &divisor,
         .maximumDivisor = 100000,
         .rate = 1000.0,
         .keepDivisor = [&](u32, tStatus2& keeping) { keeping.code = failure; }},
        status);
    rate.committalStrategy = &strategy;
    for (const i32 code : {-50352, 0}) {
        status.clear();
        failure = code;
        rate.setValue(nQVJUV200::kSetByUser, 2000.0, status);
        EXPECT_EQ(status.code, code);
    }
    // Two entries of 1e5 / 2000 = 50: the engine was told again although the rate was the same,
    // unlike in the test above where the second call is silent.
    EXPECT_EQ(task.divisors, std::vector<u32>(2, 50));
    EXPECT_EQ(divisor.getCoercedValue(status), 50u);
}
