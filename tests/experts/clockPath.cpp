// From a wanted rate to timebase, divisor and routes.
#include "platform/qvwev2p/tRouteSpecifier.h"
#include "tests/experts/tTimingBench.h"

#include <functional>

using namespace nQVBEVA100;

// Runs the clock side of a timing expert on a tTimingBench and compares the coerced attributes and
// the compiled routes with expected values. A test sets attributes as a user would, calls
// verifyClock, verifyReference or a single step of them, and reads back what came out. Each test
// keeps one bench for all its rows, so a row also shows that nothing of the row before it lingers.
// Routes are looked at either through tRouteSpecifier::lastCompiled, a static that has to be read
// right after the call in question, or by destination in the task.
TEST(ClockPath, CoercesTheRateToWhatTheTimebasesDivideTo)
{
    struct tCase {
        double wanted, coerced;
        i32 code;
        const char16_t* timebase;
    };
    // The 20 MHz timebase serves as long as a 32-bit divisor reaches the rate. 3000 Hz needs
    // 6666.67, which is floored to 6666 and gives about 3000.3 Hz. 0.001 Hz would need 2e10, too
    // much for 32 bits, so the 100 kHz timebase divides by 1e8. 1e-5 Hz is too slow even for that
    // one: the divisor stays at its maximum and a positive code warns.
    constexpr tCase kCases[] = {
        {1000.0, 1000.0, 0, u"/Dev1/20MHzTimebase"},
        {3000.0, 2.0e7 / 6666, 0, u"/Dev1/20MHzTimebase"},
        {0.001, 0.001, 0, u"/Dev1/100kHzTimebase"},
        {5.0e6, 5.0e6, 0, u"/Dev1/20MHzTimebase"},
        {1.0e-5, 1.0e5 / 0xFFFFFFFF, 200017, u"/Dev1/100kHzTimebase"},
        {250.0, 250.0, 0, u"/Dev1/20MHzTimebase"}, // and one more good rate after all that
    };
    tTimingBench bench;
    for (const tCase& row : kCases) {
        bench.set(kSampleRate, row.wanted);
        for (int run = 0; run < 2; ++run) { // a second verification finds the same
            EXPECT_EQ(bench.verifyClock(), row.code) << row.wanted;
            EXPECT_DOUBLE_EQ(bench.getNumber(kSampleRate), row.coerced);
            EXPECT_EQ(bench.get<tTextAttribute>(kTimebaseSource).getCoercedValue(bench.status), row.timebase);
        }
    }
}

TEST(ClockPath, DividesInStepsWhereTheClockDoes)
{
    struct tCase {
        double ticks; // of the wanted period
        u32 maximum, divisor, quotient;
        std::span<const u32> quotients;
    };
    // Static, because the constexpr table below holds spans of it, and a constant expression may
    // only point to objects of static storage.
    static constexpr u32 kPowers[] = {1, 2, 4, 8};
    // The divisor is a multiple of the step 4, and the quotient is divisor / 4. 27 ticks would
    // allow 24, but its quotient 6 is not among the powers, so 16 with quotient 4 is taken;
    // without a list 24 stands. 500 ticks end at 8 * 4 = 32, the largest that the list allows.
    constexpr tCase kCases[] = {
        {27, 1000, 16, 4, kPowers}, {32, 1000, 32, 8, kPowers},  {500, 1000, 32, 8, kPowers},
        {27, 1000, 24, 6, {}},      {5000, 1000, 1000, 250, {}}, // without a warning
    };
    tTimingBench bench;
    // Chooses the 20 MHz timebase. The loop calls only verifySampleClock, which divides whatever
    // timebase was verified before it.
    bench.verifyClock();
    for (const tCase& row : kCases) {
        bench.set(kSampleRate, 2.0e7 / row.ticks);
        for (int run = 0; run < 2; ++run) {
            const auto clock = bench.verifySampleClock({.minimumDivisor = 4,
                                                        .maximumDivisor = row.maximum,
                                                        .target = u"ai/SampleClock",
                                                        .toDivisor = floorToU32WithTolerance,
                                                        .divisorStep = 4,
                                                        .quotients = row.quotients},
                                                       bench.status);
            EXPECT_EQ(bench.status.code, 0) << row.ticks;
            EXPECT_EQ(clock.quotient, row.quotient) << row.ticks;
            EXPECT_DOUBLE_EQ(clock.rate.valueOr(0), 2.0e7 / row.divisor) << row.ticks;
        }
    }
}

TEST(ClockPath, TimebaseCanBeSilent)
{
    tTimingBench bench;
    const auto getSource = [&](bool isSilent) {
        bench.verifyTimebase(
            {.defaultDivisor = 1, .target = u"ai/SampleClockTimebase", .lowSource = isSilent}, false,
            bench.status);
        EXPECT_EQ(bench.status.code, 0);
        return nQVWEV220::tRouteSpecifier::lastCompiled.source;
    };
    // The silent call stands between two ordinary ones, so that the last line shows the low source
    // to be a matter of one call and not a state of the expert.
    EXPECT_EQ(getSource(false), u"20MHzTimebase");
    EXPECT_EQ(getSource(true), u"Low");
    EXPECT_EQ(getSource(false), u"20MHzTimebase");
}

TEST(ClockPath, RoutesNameTheGroupThatTheyPassThrough)
{
    tTimingBench bench;
    auto& route = *bench.sampleClockRoute;
    const tWString source(u"PFI3"), target(u"ai/SampleClock");
    const std::function<void(const std::string&)> kWays[] = {
        [&](const std::string& group) { route.specifyRoute(source, {target}, 0, bench.status, group); },
        [&](const std::string& group) {
            route.specifySingleRouteWithEdge(source, target, bench.status, group);
        },
        [&](const std::string& group) { route.specifyInputRouteWithEdge(target, bench.status, group); },
    };
    // The group belongs to the one route it is given with. Had the specifier kept it, the call
    // without a group would still compile with "Trunk".
    for (const auto& specify : kWays) {
        specify("Trunk");
        EXPECT_EQ(nQVWEV220::tRouteSpecifier::lastCompiled.group, "Trunk");
        route.specifyInputRouteWithEdge(target, bench.status); // and the next one is free again
        EXPECT_EQ(nQVWEV220::tRouteSpecifier::lastCompiled.group, "");
    }
    EXPECT_EQ(bench.status.code, 0);
}

TEST(ClockPath, NamedTimebaseAndRateHaveToAgree)
{
    tTimingBench bench;
    bench.set(kTimebaseRate, 1.0e5); // a rate alone chooses its timebase
    // The frequency already follows from the rate attribute here, before any verification has run.
    EXPECT_EQ(bench.timebase->getSourceFrequency(bench.status).get(bench.status), 1.0e5);
    EXPECT_EQ(bench.verifyClock(), 0);
    EXPECT_EQ(bench.get<tTextAttribute>(kTimebaseSource).getCoercedValue(bench.status),
              u"/Dev1/100kHzTimebase");
    // 100 kHz out of a 100 kHz timebase would take a divisor of 1, while verifyClock asks for at
    // least 2. The 5.0e4 further down is the fastest rate that passes.
    bench.set(kSampleRate, 1.0e5);
    EXPECT_EQ(bench.verifyClock(), -200332);
    bench.set(kSampleRate, 5.0e4);
    EXPECT_EQ(bench.verifyClock(), 0);
    // The empty name returns to the board's own clock. The timebase rate set by the user has to
    // survive both changes.
    for (const char16_t* clock : {u"PFI3", u""}) { // another clock meanwhile does not make it forget
        bench.set<tWString>(kSampleClockSource, clock);
        EXPECT_EQ(bench.verifyClock(), 0);
    }
    EXPECT_EQ(bench.getNumber(kTimebaseRate), 1.0e5);

    // The rate is still 1.0e5 from above, so naming the 20 MHz timebase contradicts it until the
    // rate is changed too.
    bench.set<tWString>(kTimebaseSource, u"20MHzTimebase");
    EXPECT_EQ(bench.verifyClock(), -200308);
    bench.set(kTimebaseRate, 2.0e7);
    EXPECT_EQ(bench.verifyClock(), 0);
    EXPECT_DOUBLE_EQ(bench.getNumber(kTimebaseRate), 2.0e7);
}

TEST(ClockPath, RatesBetweenTheReachOfTwoTimebasesLeaveTheChoice)
{
    tTimingBench bench;
    tTimingBench::tDivisors divisors;
    // With divisors from 2 to 10 the 20 MHz timebase reaches 2 MHz to 10 MHz and the 100 kHz one
    // 10 kHz to 50 kHz. 1 MHz lies between them, so the answer is 1 and as many divisors remain as
    // the record lists.
    EXPECT_EQ(bench.findTimebaseDivisorRange(1.0e6, 2, 10, divisors, bench.status), 1u);
    EXPECT_EQ(divisors.size(),
              findCapabilityRecord(kModelQ318.productID, bench.status.code)->timebase->divisors.size());
}

TEST(ClockPath, ClocksFromOutsideHaveTheRateThatTheUserStates)
{
    tTimingBench bench;
    EXPECT_EQ(bench.verifyClock(), 0);
    EXPECT_EQ(bench.clock.externalSource, nullptr);

    bench.set<tWString>(kSampleClockSource, u"PFI3");
    EXPECT_EQ(bench.verifyClock(), 0);
    ASSERT_NE(bench.clock.externalSource, nullptr);
    EXPECT_EQ(bench.clock.externalSource->getCoercedValue(bench.status), u"/Dev1/PFI3");
    // No rate has been set yet, and the board cannot know the speed of an outside clock, so the
    // rate is 0 and not an error.
    EXPECT_EQ(bench.clock.rate.get(bench.status), 0.0);
    EXPECT_EQ(nQVWEV220::tRouteSpecifier::lastCompiled.source, u"PFI3"); // as the user gave it

    bench.set(kSampleRate, 3000.0);
    EXPECT_EQ(bench.verifyClock(), 0);
    EXPECT_EQ(bench.clock.rate.get(bench.status), 3000.0);

    bench.set<tWString>(kSampleClockSource, u"onboardclock");
    EXPECT_EQ(bench.verifyClock(), 0);
    EXPECT_EQ(bench.clock.externalSource, nullptr);
    // The own clock makes 2e7 / 6666 of the wanted 3000, while the outside clock above had exactly
    // 3000.
    EXPECT_NE(bench.clock.rate.get(bench.status), 3000.0);
    bench.set<tWString>(kSampleClockSource, u"PFI3");
    EXPECT_EQ(bench.verifyClock(), 0);
    EXPECT_EQ(bench.clock.rate.get(bench.status), 3000.0); // not what the own clock has made of it
    // An outside clock is not divided, so the divisor falls back to its default and does not keep
    // the 6666 of the own clock.
    EXPECT_EQ(bench.sampleDivisor.getCoercedValue(bench.status), bench.sampleDivisor.getDefaultValue());
}

TEST(ClockPath, ReferenceClockHasTheRateOfItsSource)
{
    struct tCase {
        const char16_t* source;
        double wanted; // 0: as it is
        i32 code;
        double coerced;
        const char *clock, *rate; // sources of the routes
    };
    // The order of the rows matters. The first KLAV3 row fails because no rate has been set so
    // far. The 2e7 of the refused PXI_Clk10 row stays set, and the second KLAV3 row succeeds with
    // it.
    constexpr tCase kCases[] = {
        {u"None", 0, 0, 1e7, "none", nullptr},
        {u"KLAV3", 0, -200735, 0, nullptr, nullptr}, // from outside, and nobody says how fast
        {u"None", 0, 0, 1e7, "none", nullptr},
        {u"OnboardClock", 0, 0, 1e7, "10mhzrefclock", "10mhzrefclockrate"},
        {u"20MHzRefClock", 0, 0, 2e7, "20mhzrefclock", "20mhzrefclockrate"},
        {u"PXI_Clk10", 2e7, -200744, 0, nullptr, nullptr},
        {u"KLAV3", 0, 0, 2e7, "klav3", "20mhzrefclockrate"},
        {u"PXI_Clk10", 1e7, 0, 1e7, "pxi_clk10", "10mhzrefclockrate"},
        {u"None", 0, 0, 1e7, "none", nullptr},
    };
    tTimingBench bench;
    const auto getSource = [&](const char* destination) -> std::string {
        const auto* const route = bench.task.findRoute(destination);
        return route ? route->source : "";
    };
    bench.set<std::vector<tWString>>(kReferenceClockExport, {u"PFI5", u"PFI6"});
    for (const tCase& row : kCases) {
        SCOPED_TRACE(testing::Message() << tWString(row.source).size() << ' ' << row.wanted);
        bench.set<tWString>(kReferenceClockSource, row.source);
        // 0 leaves the attribute alone, so a rate from an earlier row remains in force.
        if (row.wanted > 0) bench.set(kReferenceClockRate, row.wanted);
        for (int run = 0; run < 2; ++run) {
            ASSERT_EQ(bench.verifyReference(), row.code);
            // Rows that fail have null as their clock, which must not reach the comparison with a
            // std::string below.
            if (row.code < 0) continue;
            EXPECT_EQ(bench.getNumber(kReferenceClockRate), row.coerced);
            EXPECT_EQ(getSource("refclock"), row.clock);
            EXPECT_EQ(getSource("refclockrate"), row.rate ? row.rate : "");
        }
    }
    // The last row used None: the board's reference input is then routed from "none", yet the
    // export still carries the 10 MHz clock.
    EXPECT_EQ(getSource("pfi5"), "10mhzrefclock"); // and the board exports it
    EXPECT_EQ(getSource("pfi6"), "10mhzrefclock");
}
