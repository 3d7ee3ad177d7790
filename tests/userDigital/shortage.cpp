// A digital task that runs out of memory says so; the next try, with enough, works.
#include "tests/support/allocationFailure.h"
#include "tests/support/tLineClock.h"
#include "tests/userDigital/tLinesTask.h"

TEST(DigitalShortage, WhileATaskChangesItsKind)
{
    struct tKind {
        i32 timing, acquisition;
    };
    // Each kind is changed into the next one and the last into the first, which makes four
    // changes.
    constexpr tKind kKinds[] = {{kOnDemand, kContinuous},
                                {kSampleClock, kFinite},
                                {kChangeDetection, kContinuous},
                                {kChangeDetection, kHardwareTimedSinglePoint}};
    tDrivenBoard bench(kModelQ318);
    // The body is repeated many times and nothing here looks at the log.
    bench.board.logsWrites = false;
    tLinesTask task(u"Dev1/port0", kDigitalInputChannel);
    // What any of the kinds needs is set once, so choose has to change only two settings.
    task.expectGood(task.setTiming(kRisingEdgeLines, tNames{u"Dev1/port0/line0"}));
    task.expectGood(task.setTiming<tWString>(kSampleClockSource, u"PFI4"));
    task.expectGood(task.setTiming(kSamplesPerChannel, u64{4}));
    const auto choose = [&](const tKind& kind) {
        task.expectGood(task.setTiming(kSampleTimingType, kind.timing));
        task.expectGood(task.setTiming(kAcquisitionType, kind.acquisition));
    };
    for (u32 kind = 0; kind < std::size(kKinds); ++kind) {
        const tKind &from = kKinds[kind], &to = kKinds[(kind + 1) % std::size(kKinds)];
        SCOPED_TRACE(kind);
        failEachAllocation([&](auto&& failing) {
            // Each try begins from the same verified state, whatever the failed one before has
            // left.
            choose(from);
            ASSERT_EQ(task.verifyAgain(), 0) << task.report();
            choose(to);
            i32 code = 0;
            // Memory is short only during this call; the settings before it and the run after it
            // have enough.
            failing([&] { code = task.verifyAgain(); });
            EXPECT_TRUE(code == 0 || code == -50352) << task.report();

            bench.board.setLines(~0u, 0);
            ASSERT_EQ(task.start(), 0) << task.report();
            bench.board.setLines(~0u, 5);
            bench.board.pulse(kPFI4);
            bench.wait(tDrivenBoard::kMillisecond);
            EXPECT_EQ(task.get(1), std::vector{5u}) << task.report();
            // The finite kind has had one of its four samples and is stopped early, so the result
            // is not compared.
            task.stop();
        });
    }
}

TEST(DigitalShortage, WhileATaskIsMade)
{
    for (const tModel& model : {kModelQ301, kModelQ318}) {
        tDrivenBoard bench(model);
        failEachAllocation([&](auto&& failing) {
            const tWString names = u"Dev1/port1/line0";
            tUserTask task;
            i32 creation = 0, verification = 0;
            failing([&] {
                creation = task.create(names, kDigitalOutputChannel);
                // Positive codes are warnings, so only a negative one skips the verification,
                // whose code then stays 0.
                if (creation >= 0) verification = task.verify();
            });
            for (const i32 code : {creation, verification}) EXPECT_TRUE(code == 0 || code == -50352) << code;
            if (creation < 0) {
                // The same task object must be usable again after its creation has failed.
                EXPECT_EQ(task.create(names, kDigitalOutputChannel), 0) << task.report();
            }
            // Has to work even if only the verification ran out of memory.
            EXPECT_EQ(task.start(), 0) << task.report();
        });
    }
}
