// What the timing engine makes of its settings, as the samples show it.
#include "tests/analogInput/tAnalogInputBench.h"

using namespace nQVUJP100;

namespace {
// Judges timing settings by their results: the times at which inputs are converted, the number of
// samples in the FIFO, and the last values written to some registers. No test here moves samples
// to a reader, so they stay in the FIFO and can be counted there. Settings travel from the bench's
// records through apply to the primitives, and from there to the board with commit and arm. A
// record changed after configure therefore needs another apply before the commit.
constexpr i32 kPFI0 = 1, kPFI1 = 2, kPFI2 = 3;
}

TEST(AnalogInputTiming, AFiniteRunConvertsAtItsTimes)
{
    tAnalogInputBench bench;
    std::vector<u64> times;
    u64 start = 0;
    for (const u32 input : {1, 4})
        bench.board.setInput(input, [&](u64 time) { return times.push_back(time - start), 1; });
    bench.configure(kNoTransfer, {1, 4}, 3);
    // 4000 ticks of 50 ns make 200 us, twice the sample period, so a start delay confused with the
    // period would show in the first time.
    bench.timing.timing.startDelay = 4000;
    bench.apply();
    bench.ai.commit(bench.status);
    bench.ai.arm(bench.status);
    // Taken after the arm and directly before the start, so that the times count from the software
    // start. The callbacks see the new value because they hold the variable by reference.
    start = nSimulation::now();
    bench.ai.start(bench.status);
    bench.wait(tAnalogInputBench::kMillisecond);
    // The first scan after 200 us, the others 100 us apart; conversions after 1 us, 10 us apart.
    EXPECT_EQ(times, (std::vector<u64>{201'000, 211'000, 301'000, 311'000, 401'000, 411'000}));
    EXPECT_EQ(bench.status.code, 0);
}

TEST(AnalogInputTiming, SettingsDecideWhatIsMeasured)
{
    using tSettings = tAITimingControllerRuntimeData;
    const struct {
        const char* name;
        void (*change)(tSettings&);
        // Software starts in each run, one scan period apart; with 0 the run depends on the pulses
        // alone.
        u32 starts;
        std::vector<i32> pulses; // of signals from outside, one after the other
        size_t samples;          // of two inputs; two scans are asked for
    } kCases[] = {
        {"single samples", [](tSettings& it) { it.timing.timingMode = kSingleSample; }, 3, {}, 3},
        {"software-timed scans", [](tSettings& it) { it.timing.timingMode = kSoftwareTimed; }, 3, {}, 3 * 2},
        {"three conversions of each entry",
         [](tSettings& it) { it.timing.grouped = 1, it.timing.groupSize = 3; },
         1,
         {},
         2 * 2 * 3},
        {"scans from outside",
         [](tSettings& it) { it.triggers.sampleClock.source = kPFI0; },
         1,
         {kPFI0, kPFI0, kPFI0},
         2 * 2},
        {"scans and conversions from outside",
         [](tSettings& it) {
             it.triggers.sampleClock.source = kPFI0;
             // The first PFI1 pulse comes before any sample clock and converts nothing. The next
             // two fill the first scan and the last one begins the second: 2 + 1 = 3 samples.
             it.triggers.convertClock.source = kPFI1;
             it.timing.pacesConversions = 0;
         },
         1,
         {kPFI1, kPFI0, kPFI1, kPFI1, kPFI0, kPFI1},
         3},
        {"no start trigger", [](tSettings& it) { it.triggers.startTrigger.source = kPFI0; }, 1, {}, 0},
        {"one record for all start triggers",
         [](tSettings& it) { it.triggers.startTrigger.source = kPFI0; },
         0,
         {kPFI0, kPFI1, kPFI1, kPFI1, kPFI1, kPFI0},
         2 * 2},
        {"a record for each start trigger",
         [](tSettings& it) { it.triggers.startTrigger.source = kPFI0, it.timing.retriggered = 1; },
         0,
         {kPFI0, kPFI1, kPFI1, kPFI1, kPFI1, kPFI0},
         2 * 2 * 2},
        {"reference trigger after three scans",
         [](tSettings& it) {
             it.timing.pretriggerSamples = 3;
             it.triggers.sampleClock.source = kPFI2;
             // The first PFI0 pulse comes after only two of the three pretrigger scans and is
             // ignored. The second one counts; two more PFI2 pulses complete the record and the
             // last pulse adds nothing.
             it.triggers.referenceTrigger.source = kPFI0;
         },
         1,
         {kPFI2, kPFI2, kPFI0, kPFI2, kPFI0, kPFI2, kPFI2, kPFI2},
         (3 + 2) * 2},
        {"paused by a low level",
         [](tSettings& it) {
             // PFI0 gets no pulse here and idles low, so this polarity pauses the whole run and
             // the opposite one never does.
             it.triggers.pauseTrigger = {kPFI0, 0};
         },
         1,
         {},
         0},
        {"paused by a high level",
         [](tSettings& it) {
             it.triggers.pauseTrigger = {kPFI0, 1};
         },
         1,
         {},
         2 * 2},
    };
    for (const auto& it : kCases) {
        SCOPED_TRACE(it.name);
        tAnalogInputBench bench;
        bench.configure(kNoTransfer, {1, 4}, 2);
        it.change(bench.timing);
        bench.apply();
        for (u32 run = 0; run < 2; ++run) { // the second one without a commit
            if (run == 0) bench.ai.commit(bench.status);
            bench.ai.arm(bench.status);
            for (u32 start = 0; start < it.starts; ++start) {
                bench.ai.start(bench.status);
                bench.wait(tAnalogInputBench::kScanPeriod);
            }
            // In the start trigger cases PFI1 drives nothing and only passes time: the second PFI0
            // pulse comes at least 500 us after the first, when a record of two scans is over.
            for (const i32 signal : it.pulses) {
                bench.board.pulse(signal);
                bench.wait(tAnalogInputBench::kScanPeriod);
            }
            bench.wait(tAnalogInputBench::kMillisecond);
            // Counting also empties the FIFO, so the second run starts from nothing.
            EXPECT_EQ(bench.readFIFO().size(), it.samples);
            bench.ai.disarm(bench.status);
        }
        bench.ai.uncommit(bench.status);
        EXPECT_EQ(bench.status.code, 0);
    }
}

TEST(AnalogInputTiming, UncommitLeavesNothingOfATaskInTheRegisters)
{
    constexpr u32 kRegisters[] = {0x118, 0x1AE, 0x17C, 0x17E};
    tAnalogInputBench bench;
    // Both tasks share one bench, so a value that the second leaves in a register differs from
    // what the first left there. Each call starts from default triggers, because configure resets
    // them.
    const auto runTask = [&](void (*change)(tAITriggerRecord&)) {
        bench.configure(kNoTransfer, {1}, 1);
        change(bench.timing.triggers);
        bench.apply();
        bench.ai.commit(bench.status);
        bench.ai.arm(bench.status);
        bench.ai.disarm(bench.status);
        bench.ai.uncommit(bench.status);
        std::vector<std::optional<u32>> values;
        for (const u32 reg : kRegisters) values.push_back(bench.board.lastWrite(reg));
        return values;
    };
    const auto plain = runTask([](tAITriggerRecord&) {});
    const auto after = runTask([](tAITriggerRecord& triggers) {
        triggers.convertClock = {kPFI1, 1};
        triggers.pauseTrigger = {kPFI2, 1};
        triggers.scanEnd = triggers.startTrigger = {kPFI0, 1, 0, 0};
    });
    EXPECT_EQ(plain, after);
    EXPECT_EQ(bench.status.code, 0);
}
