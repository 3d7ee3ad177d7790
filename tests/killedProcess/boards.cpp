// A process was killed, at any of its register writes, and the next one uses the board.
#include "platform/qvvunp/memory.h"
#include "tests/support/powerupStates.h"
#include "tests/support/tLineClock.h"
#include "tests/userDigital/tLinesTask.h"

#include <cmath>

namespace {
using tWrites = std::vector<tSimulatedBoard::tWrite>;

constexpr u32 kScans = 100;
constexpr double kRate = 100000;
constexpr double kTolerance = 0.01;

// Each setting must return exactly 0, so a warning fails the test as well. The rate is kRate; a
// caller that wants another one has to set it after this call.
void setClock(tUserTask& task, i32 acquisition)
{
    EXPECT_EQ(task.setTiming(kSampleTimingType, kSampleClock), 0);
    EXPECT_EQ(task.setTiming(kAcquisitionType, acquisition), 0);
    EXPECT_EQ(task.setTiming(kSampleRate, kRate), 0);
    EXPECT_EQ(task.setTiming(kSamplesPerChannel, u64{kScans}), 0);
}

// ------------------------------------------------------------------------------------- the killed process

void load(tDrivenBoard&) {}

// Reads 100 scans of two channels, hence 200 values, from a continuous task that is not stopped
// explicitly. The register writes logged on the way are what the test later cuts off at various
// points.
void measure(tDrivenBoard&)
{
    tUserTask task(u"Dev1/ai0:1", kAnalogInputChannel);
    setClock(task, kContinuous);
    task.setChannel(kAITransferMechanism, i32{kTransferByDMA});
    EXPECT_EQ(task.start(), 0) << task.report();
    EXPECT_EQ(task.read(kScans).size(), 2 * kScans) << task.report();
}

void measureWithoutBuffer(tDrivenBoard&)
{
    tUserTask task(u"Dev1/ai0:1", kAnalogInputChannel);
    setClock(task, kHardwareTimedSinglePoint);
    // Replaces the 100000 that setClock() has just set; placed before that call, it would be
    // overwritten.
    task.setTiming(kSampleRate, 1000.0);
    task.setChannel(kAITransferMechanism, i32{kTransferByDMA});
    EXPECT_EQ(task.start(), 0) << task.report();
    EXPECT_EQ(task.read(1).size(), 2u) << task.report();
}

void drive(tDrivenBoard& bench)
{
    tUserTask task(u"Dev1/ao0:1", kAnalogOutputChannel);
    task.setChannel(kHighLimit, 10.0);
    task.setChannel(kLowLimit, -10.0);
    setClock(task, kContinuous);
    task.setChannel(kAOTransferMechanism, i32{kTransferByDMA});
    // 200 values are 100 for each of the two channels, and they have to be there before the start.
    EXPECT_EQ(task.write(std::vector<double>(2 * kScans, 3.0)), 0) << task.report();
    EXPECT_EQ(task.start(), 0) << task.report();
    // At 100000 samples per second one millisecond is 100 scans, as many as were written above.
    bench.wait(bench.kMillisecond);
}

// The direction is a template argument so that both variants have the plain signature that
// tJob::run points to.
template <i32 direction> void clockLines(tDrivenBoard& bench)
{
    tLinesTask task(u"Dev1/port0", direction);
    setClock(task, kContinuous);
    EXPECT_EQ(task.setTiming<tWString>(kSampleClockSource, u"/Dev1/PFI4"), 0);
    const bool isInput = direction == kDigitalInputChannel;
    task.setChannel(isInput ? kDITransferMechanism : kDOTransferMechanism, i32{kTransferByDMA});
    // Output levels go in before the start, so that the first clock edge already finds data.
    if (!isInput) task.put(countUp(kScans));
    EXPECT_EQ(task.start(), 0) << task.report();
    // Made after the start, so its edges meet a running task; it lives until the wait below is
    // over.
    const tLineClock clock(bench.board);
    bench.wait(2 * bench.kMillisecond);
}

void storePowerupStates(tDrivenBoard&)
{
    constexpr nQVLUD000::tPowerupState kStates[] = {{1, 0xFF, 0x5A}, {1, 0xFF, 0xA5}, {1, 0xFF, 0x11}};
    tStatus2 status;
    usePowerupStates(status, [&](auto& primitive) { primitive.setPowerupStates(kStates, 3, status); });
    EXPECT_EQ(status.code, 0);
}

// --------------------------------------------------------------------------------------- the next process

// A board as the other process has left it, and its driver.
class tInheritedBoard : public tSimulatedTime {
public:
    // Order matters here: the inputs are set and the old writes replayed while no driver is
    // loaded, then the driver has to cope with whatever state it finds. The outcome of the load
    // stays in status for the test to check.
    tInheritedBoard(const tModel& model, std::span<const tSimulatedBoard::tWrite> left)
        : board(model, calibratedEEPROM(model)), stored(kDevice, model.productID, u"Dev1")
    {
        board.logsWrites = false;
        // drive() counts the recorded outputs, so recording has to be on, while the log of writes
        // is of no use on this board.
        board.recordsOutputs = true;
        // Channel 0 gets 1 V, channel 1 gets 2 V and so on; measure() relies on these values.
        for (u32 i = 0; i < 8; ++i) board.setInput(i, i + 1.0);
        for (const auto& write : left) replay(write);
        // Gives whatever the replayed writes have started a millisecond of simulated time to run
        // with no driver present.
        wait(kMillisecond);
        nQVDOSK120::tDriverBroker::loadDriver(kDevice, 1,
                                              {.driver = "nQVUJR100::tDriver",
                                               .initializer = "nQVUJR100::tDriverInitializer",
                                               .finalizer = "nQVUJR100::tDriverFinalizer",
                                               .client = "nQVUJR100::tDriverClient"},
                                              status);
    }
    // The driver goes first, while its device node is still registered; the board itself is a
    // member and outlives both steps.
    ~tInheritedBoard()
    {
        dropped([&](tStatus2& scratch) { nQVDOSK120::tDriverBroker::unloadDriver(kDevice, scratch); });
        nSimulation::removeBoard(node);
    }

    void measure()
    {
        tUserTask task(u"Dev1/ai0:1", kAnalogInputChannel);
        setClock(task, kFinite);
        task.setChannel(kAITransferMechanism, i32{kTransferByDMA});
        EXPECT_EQ(task.start(), 0) << task.report();
        const std::vector<double> values = task.read(kScans, 100);
        ASSERT_EQ(values.size(), 2 * kScans) << task.report();
        // Scans are interleaved, so even indices belong to ai0 with 1 V and odd ones to ai1 with 2
        // V.
        for (u32 i = 0; i < values.size(); ++i) ASSERT_NEAR(values[i], 1 + i % 2, kTolerance) << i;
        EXPECT_EQ(task.stop(), 0) << task.report();
    }
    // Writes a sine of 100 samples to ao1 and compares it, sample by sample, with what the board
    // has put out. An extra or missing sample fails on the count before the values are looked at.
    void drive()
    {
        std::vector<double> wave;
        for (u32 i = 0; i < kScans; ++i) wave.push_back(3 * std::sin(0.1 * i));
        tUserTask task(u"Dev1/ao1", kAnalogOutputChannel);
        task.setChannel(kHighLimit, 10.0);
        task.setChannel(kLowLimit, -10.0);
        setClock(task, kFinite);
        task.setChannel(kAOTransferMechanism, i32{kTransferByDMA});
        EXPECT_EQ(task.write(wave), 0) << task.report();
        // Cleared after the write and before the start, so that the count below covers just this
        // run.
        board.outputs.clear();
        EXPECT_EQ(task.start(), 0) << task.report();
        EXPECT_EQ(task.waitUntilDone(100), 0) << task.report();
        ASSERT_EQ(board.outputs.size(), kScans);
        for (u32 i = 0; i < kScans; ++i) ASSERT_NEAR(board.outputs[i].values[1], wave[i], kTolerance) << i;
    }
    // Both directions use the same counting levels: the input task must read them from the lines
    // and the output task must put them there. Each turn of the loop has its own task and clock,
    // which end before the next turn begins.
    void clockLines()
    {
        const std::vector<u32> levels = countUp(kScans);
        for (const i32 direction : {kDigitalInputChannel, kDigitalOutputChannel}) {
            tLinesTask task(u"Dev1/port0", direction);
            setClock(task, kFinite);
            EXPECT_EQ(task.setTiming<tWString>(kSampleClockSource, u"/Dev1/PFI4"), 0);
            const bool isInput = direction == kDigitalInputChannel;
            task.setChannel(isInput ? kDITransferMechanism : kDOTransferMechanism, i32{kTransferByDMA});
            if (!isInput) {
                EXPECT_EQ(task.put(levels), kScans) << task.report();
            }
            EXPECT_EQ(task.start(), 0) << task.report();
            // Drops what was recorded up to the start; from here on the clock's edges should yield
            // exactly kScans entries.
            board.lineOutputs.clear();
            const tLineClock clock(board);
            if (isInput) {
                EXPECT_EQ(task.get(kScans, 100), levels) << task.report();
                continue;
            }
            EXPECT_EQ(task.waitUntilDone(100), 0) << task.report();
            ASSERT_EQ(board.lineOutputs.size(), kScans);
            // The mask limits the comparison to the lowest eight lines.
            for (u32 i = 0; i < kScans; ++i) ASSERT_EQ(board.lineOutputs[i].levels & 0xFF, levels[i]);
        }
    }

    tSimulatedBoard board;
    tStatus2 status; // of the load

private:
    // The memory that a DMA channel was given is no longer there; something else is in its place.
    void replay(const tSimulatedBoard::tWrite& write)
    {
        // Being static, the block is allocated at the first replayed write and then shared by all
        // boards of this test program. It is kept, so a replayed link has valid memory to point
        // to.
        static u32* const lost = allocateLink();
        // Picks bridge registers such as 0x520 and 0x620, but neither 0x420, which is too low, nor
        // 0x524, whose low byte differs. A zero written there is replayed unchanged, as it points
        // to no memory.
        const bool isLink =
            write.space == tBusSpace::bridge && write.offset >= 0x500 && (write.offset & 0xFF) == 0x20;
        board.write(write.space, write.offset, write.bits,
                    isLink && write.value ? getBusAddress(lost) : write.value);
    }

    // Builds one block of 256 words, 1024 bytes. Three words are the header, so the buffer has 253
    // words and the byte count is 1012. The next link is the block itself, so a channel that
    // follows it goes round in this memory and never reaches any other.
    static u32* allocateLink() // {byte count, buffer, next link}, and the buffer
    {
        constexpr u32 kWords = 256, kHeader = 3;
        auto* const link =
            static_cast<u32*>(tMemBlockReferenceBase::allocate(kWords * sizeof(u32), 0, nullptr, 0, 16));
        link[0] = (kWords - kHeader) * sizeof(u32);
        link[1] = getBusAddress(link + kHeader);
        link[2] = getBusAddress(link);
        return link;
    }

    const tStoredDevice stored;
    // Declared after board, whose address it takes; members are initialised in the order of their
    // declaration.
    iDeviceNode* const node = nSimulation::addBoard(
        {.key = 1, .productID = kModelQ318.productID, .dmaChannelCount = 6, .model = &board});
};

// The name becomes part of the test's name, for which GoogleTest accepts letters and digits, so no
// spaces or dashes.
struct tJob {
    const char* name;
    void (*run)(tDrivenBoard& bench);
};
struct KilledWhile : testing::TestWithParam<tJob> {};

// Runs the job once on a good board and keeps its log of writes. Then, for up to 40 lengths, a
// fresh board gets the beginning of that log, as if the process had died right there, and must
// load, measure, drive and clock lines normally.
TEST_P(KilledWhile, LeavesABoardThatWorks)
{
    constexpr u32 kKills = 40;
    tWrites writes;
    std::size_t first = 0;
    {
        tDrivenBoard bench(kModelQ318);
        // Setting up the bench has already written registers. For the other jobs the kills begin
        // after those writes; for load, which does nothing itself, they begin at zero and so fall
        // within the setup.
        if (GetParam().run != load) first = bench.board.writes.size();
        GetParam().run(bench);
        // Copied while the bench exists, since the log belongs to its board; the writes of the
        // bench's own teardown are thus left out.
        writes = bench.board.writes;
    }
    // With 1000 writes, 200 of them from the setup, the step is 800 / 40 + 1 = 21, giving counts
    // 200, 221 and so on up to 998. The added 1 keeps the step above zero when a job makes fewer
    // than 40 writes.
    const std::size_t step = (writes.size() - first) / kKills + 1;
    // A count equal to the size is allowed and means a kill after the last write. The first
    // failure ends the loop, so the trace names the shortest log that failed.
    for (std::size_t count = first; count <= writes.size() && !HasFailure(); count += step) {
        SCOPED_TRACE(testing::Message() << "after " << count << " of " << writes.size() << " writes");
        tInheritedBoard bench(kModelQ318, std::span(writes).first(count));
        ASSERT_EQ(bench.status.code, 0) << bench.status.getFile() << ' ' << bench.status.getLine();
        bench.measure();
        bench.drive();
        bench.clockLines();
    }
}

INSTANTIATE_TEST_SUITE_P(Jobs, KilledWhile,
                         testing::Values(tJob{"Loading", load}, tJob{"Measuring", measure},
                                         tJob{"MeasuringWithoutBuffer", measureWithoutBuffer},
                                         tJob{"Driving", drive},
                                         tJob{"ReadingLines", clockLines<kDigitalInputChannel>},
                                         tJob{"WritingLines", clockLines<kDigitalOutputChannel>},
                                         tJob{"StoringPowerupStates", storePowerupStates}),
                         [](const auto& job) { return job.param.name; });
}
