// Samples that are written once and played once, by interrupts and by DMA.
#include "tests/userAnalogOutput/tOutputBench.h"

using namespace nQVBEVA100;

namespace {
constexpr double kRate = 1e4;

struct OutputStream : testing::Test {
    tOutputBench bench{kModelQ325}; // 4 outputs
    // Declared after the bench, the task is destroyed before the board that it uses.
    std::unique_ptr<tUserTask> task;
    u32 channels = 1;

    struct tSettings {
        i32 mechanism = kTransferByInterrupt;
        u32 channels = 1, buffer = 1000;
        u64 total = 0; // 0: no end
        double rate = kRate;
    };
    void prepare(const tSettings& settings)
    {
        // The old task has to go before the next one is made. Without this line the assignment
        // below would build the new one first, while the old one still exists.
        task.reset();
        channels = settings.channels;
        // A total of 0 gives a continuous task, for which 1000 stands in as the number of scans.
        task = bench.makeClockedTask(channels, settings.total ? kFinite : kContinuous, settings.rate,
                                     settings.total ? settings.total : 1000);
        EXPECT_EQ(task->setChannel(kAOTransferMechanism, settings.mechanism), 0) << task->report();
        // Without regeneration each sample is played once, and a run that gets no more samples
        // runs dry.
        EXPECT_EQ(task->setDevice(kRegenerationMode, kDoNotRegenerate), 0) << task->report();
        EXPECT_EQ(task->setDevice(kOutputBufferSize, settings.buffer), 0) << task->report();
    }

    // Samples of which no two near each other are the same.
    static std::vector<double> makeSteps(u32 first, u32 count)
    {
        std::vector<double> values;
        // The values depend on the index alone, so writer and checker make the same ones without
        // sharing data. Sample 0 is -8 V and sample 1 is -7.972 V. At sample 570 the count wraps
        // to 1, which gives -7.996 V, and the series repeats after 3989 samples.
        for (u32 i = first; i < first + count; ++i) values.push_back((i * 7 % 3989 - 2000.0) / 250);
        return values;
    }
    // Both numbers are in scans and become samples here: with 4 channels, scan 10 begins at sample
    // 40.
    i32 write(u32 first, u32 scans) { return task->write(makeSteps(first * channels, scans * channels)); }
    void expectAll(u32 scans, u32 first = 0)
    {
        bench.expectWaveform(makeSteps(first * channels, scans * channels), channels, scans);
    }
};

// Each write finds the buffer empty, but not the FIFO.
TEST_F(OutputStream, GoesOnWithWhatIsWrittenInTime)
{
    struct tRow {
        u32 channels, buffer, first, piece;
        bool isFinite;
    };
    // No piece is larger than its buffer, though some fill it to the last scan. They range from a
    // handful of scans to several thousand, with one to four channels.
    constexpr tRow kRows[] = {
        {1, 5000, 10, 3000, false},   {1, 9000, 1500, 8000, false}, {2, 1500, 1500, 700, false},
        {2, 2047, 2047, 2047, false}, {4, 1024, 1024, 1000, false}, {3, 7, 5, 7, false},
        {1, 10000, 9000, 500, true},  {3, 1365, 1, 1364, true},     {2, 20000, 20000, 2000, true}};
    constexpr u32 kPieces = 3, kLeft = 3; // samples in the FIFO at each further write
    for (const tRow& row : kRows) {
        SCOPED_TRACE(&row - kRows);
        const u32 total = row.first + kPieces * row.piece;
        prepare({.channels = row.channels, .buffer = row.buffer, .total = row.isFinite ? total : 0u});
        for (u32 run = 0; run < 2; ++run) {
            bench.board.outputs.clear();
            ASSERT_EQ(write(0, row.first), 0) << task->report();
            ASSERT_EQ(task->start(), 0) << task->report();
            for (u32 written = row.first; written < total; written += row.piece) {
                // Waits until all but 3 of the written scans have been played. After a first write
                // of 10 scans with none played, that is 7 periods of 100 µs. If fewer than 3 were
                // written there is no wait, and the comparison keeps the unsigned difference from
                // wrapping.
                const std::size_t played = bench.board.outputs.size() + kLeft;
                if (played < written) bench.wait((written - played) * static_cast<u64>(1e9 / kRate));
                ASSERT_EQ(write(written, row.piece), 0) << task->report();
            }
            // A finite run ends well after its total. A continuous one has no end, so it reports
            // that it ran dry, but only after it has played all that was written.
            EXPECT_EQ(task->waitUntilDone(), row.isFinite ? 0 : -200290) << task->report();
            EXPECT_EQ(bench.board.outputs.size(), total);
            expectAll(total);
            if (!row.isFinite) {
                EXPECT_EQ(write(total, 1), -200290) << "nobody would play it";
            }
            EXPECT_EQ(task->stop(), 0) << task->report();
        }
    }
}

TEST_F(OutputStream, HasTimeForItsInterruptsWhileItsBufferIsSmall)
{
    constexpr u32 kScans = 200;
    // One period at 50000 updates a second.
    constexpr u64 kUpdate = 20 * tDrivenBoard::kMicrosecond;
    for (const u64 total : {u64{kScans}, u64{0}}) {
        prepare({.buffer = kScans, .total = total, .rate = 5e4});
        bench.board.outputs.clear();
        ASSERT_EQ(write(0, kScans), 0) << task->report();
        ASSERT_EQ(task->start(), 0) << task->report();
        for (u32 i = 0; i < 3; ++i) {
            // While this object lives, interrupts are held off. The run has to last through 5
            // updates, 100 µs, on what the FIFO holds. At the end of each round the level drops,
            // and the waiting interrupts get their turn.
            const nSimulation::tInterruptLevel busy;
            const u64 end = nSimulation::now() + 5 * kUpdate;
            while (nSimulation::now() < end) nSimulation::passRegisterRead();
        }
        EXPECT_EQ(task->waitUntilDone(), total ? 0 : -200290) << task->report();
        expectAll(kScans);
    }
}

TEST_F(OutputStream, LeavesNothingOfAStoppedRunToTheNext)
{
    constexpr u32 kScans = 1000;
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt}) {
        SCOPED_TRACE(mechanism);
        prepare({.mechanism = mechanism, .buffer = 10 * kScans, .total = 30 * kScans});
        ASSERT_EQ(write(0, 10 * kScans), 0) << task->report();
        ASSERT_EQ(task->start(), 0) << task->report();
        // 15000 of the 30000 scans are written when the stop comes, so much of them lies unplayed
        // in the buffer and the FIFO. The stop says with 200010 that the run was cut short.
        EXPECT_EQ(write(10 * kScans, 5 * kScans), 0) << task->report();
        EXPECT_EQ(task->stop(), 200010);
        EXPECT_GE(task->waitUntilDone(), 0) << "nothing was missing";

        // The new samples begin at index 0 again, in three pieces. If anything of the old run were
        // left, it would be played before or between them.
        for (u32 piece = 0; piece < 3; ++piece) ASSERT_EQ(write(kScans * piece, kScans), 0) << task->report();
        bench.board.outputs.clear();
        ASSERT_EQ(task->start(), 0) << task->report();
        // The 3000 scans take 300 ms. The remaining 200 ms give leftovers the time to show
        // themselves.
        bench.wait(500 * bench.kMillisecond);
        expectAll(3 * kScans);
        task->stop();
    }
}

TEST_F(OutputStream, KeepsWhatIsWrittenForTheNextRunBeforeTheStop)
{
    constexpr u32 kScans = 300;
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt}) {
        SCOPED_TRACE(mechanism);
        prepare({.mechanism = mechanism, .total = kScans});
        ASSERT_EQ(write(0, kScans), 0) << task->report();
        for (u32 run = 0; run < 3; ++run) {
            bench.board.outputs.clear();
            ASSERT_EQ(task->start(), 0) << task->report();
            EXPECT_EQ(task->waitUntilDone(), 0) << task->report();
            // Run 0 plays scans 0 to 299, run 1 those from 300 and run 2 those from 600, so a
            // write that was lost or played twice shifts the waveform.
            expectAll(kScans, run * kScans);
            // The run is done but the task not yet stopped. The stop must not throw these samples
            // away, as the next run starts with them and without another write.
            ASSERT_EQ(write((run + 1) * kScans, kScans), 0) << task->report();
            EXPECT_EQ(task->stop(), 0) << task->report();
        }
    }
}

// However few they are, and although all would fit into the FIFO.
TEST_F(OutputStream, TellsWhenSamplesOfAFiniteRunAreMissing)
{
    constexpr struct {
        i32 mechanism, code;
    } kCases[] = {{kTransferByDMA, -200016}, {kTransferByInterrupt, -200290}};
    constexpr u32 kScans = 300;
    for (const auto& row : kCases)
        for (const u32 missing : {0, 1, 2}) {
            SCOPED_TRACE(testing::Message() << row.mechanism << ' ' << missing);
            prepare({.mechanism = row.mechanism, .total = kScans});
            for (u32 run = 0; run < 2; ++run) {
                bench.board.outputs.clear();
                // The second run starts one step further on, at -7.972 V and not at -8 V, so
                // samples left over from the first would be noticed.
                ASSERT_EQ(write(run, kScans - missing), 0) << task->report();
                ASSERT_EQ(task->start(), 0) << task->report();
                EXPECT_EQ(task->waitUntilDone(), missing ? row.code : 0) << task->report();
                // All that was written is still played before the run reports the gap.
                expectAll(kScans - missing, run);
                if (missing) {
                    EXPECT_EQ(write(0, missing), row.code) << "it comes too late";
                }
                // The error has been told by the wait and the write, and the stop does not repeat
                // it.
                EXPECT_EQ(task->stop(), 0) << task->report();
            }
        }
}
}
