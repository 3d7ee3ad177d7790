// Tasks that set static lines of a clocked port, and tasks that sample lines when they change.
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/digitalRegisters.h"
#include "platform/qvfawp/names.h"
#include "platform/qvfawp/readers.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvr/cdio/tCDI_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDI_FIFOSettings.h"
#include "source/qvtarvr/dravik/settings.h"
#include "tests/support/tDigitalTask.h"
#include "tests/support/tTimedLoop.h"

using namespace nQVUJR100;
using namespace nQVUJRLP100::nDravik;

namespace {
// Sends control codes to tasks on digital lines and checks the levels and samples that the
// simulated board then shows. Tests of static lines deploy one supervisor of lines and compare
// what the board drives after a commit, a release or a drive. Tests of change detection build a
// chain in which latched lines feed a reader and the change supervisor reads from it; change()
// then moves the levels and read() or a buffer fetches the samples. Parts are added before the
// deployment, and the ids they get address them afterwards.
constexpr char kLinesSupervisor[] = "nQVUJR100::tCDIOImmedDigSupervisor";

// Returns a status of its own, so that an error that a test expects does not stay in task.status.
// A size below four makes a block too short for the mask.
tStatus2 control(tTask& task, u32 id, u32 code, u32 lines, u32 size = sizeof(u32))
{
    tStatus2 status;
    nQVDOSK100::tFixedSizeControlParameterBlock in(&lines, size);
    task.runtime->control({id, code}, &in, nullptr, status);
    return status;
}

TEST(StaticLinesTask, ShowsTheFirstLevelsAsSoonAsItIsCommitted)
{
    // The initial values 0x35 under the mask 0xFF replace only the low byte: 0xFF00FF00 becomes
    // 0xFF00FF35. An input drives nothing and a skip of 1 leaves the values out, so both keep the
    // old levels. The clocked output sends its first levels as one sample through the FIFO.
    struct {
        iImmedDigPrim::tLineMode mode;
        u32 skip, readMask, levels;
        std::size_t samples; // that went through the FIFO
    } constexpr kCases[] = {
        {kInput, 0, 0, 0xFF00FF00, 0},
        {kOutput, 0, kAllLines, 0xFF00FF35, 0},
        {kOutput, 1, kAllLines, 0xFF00FF00, 0},
        {kClockedOutput, 0, kAllLines, 0xFF00FF35, 1},
    };
    for (const auto& it : kCases) {
        SCOPED_TRACE(testing::Message() << "mode " << it.mode << ", skip " << it.skip);
        tDrivenBoard bench(kModelQ325);
        bench.board.setLines(kAllLines, 0xFF00FF00);
        tDigitalTask task;
        auto settings = tDigitalTask::describeLines(it.mode);
        settings.skip = it.skip;
        settings.readMask = it.readMask;
        settings.initialValueMask = 0xFF;
        settings.initialValues = 0x35;
        const u32 lines = task.add(settings, kLinesSupervisor);
        task.deploy();
        // The uncommit comes before the checks, so the levels must also outlast it.
        task.control({{lines, kCommit}, {lines, kUncommit}});
        EXPECT_EQ(bench.board.getLines(), it.levels);
        EXPECT_EQ(bench.board.lineOutputs.size(), it.samples);
        EXPECT_EQ(task.status.code, 0);
    }
}

TEST(StaticLinesTask, ReleasesAndDrivesItsOwnLines)
{
    using enum nQVFAW110::tImmedDigSup::tControlCode;
    tDrivenBoard bench(kModelQ325);
    tDigitalTask task;
    auto settings = tDigitalTask::describeLines(kOutput);
    settings.lineMask = settings.enabledLines = 0xFF;
    const u32 lines = task.add(settings, kLinesSupervisor);
    task.deploy();
    task.control({{lines, kCommit}});

    // The task owns only the low eight lines. Releasing 0xF0F takes 0x0F from them and leaves
    // 0xF0, as the higher bits are not its own; driving 0x101 adds bit 0 and gives 0xF1; releasing
    // 0 changes nothing.
    struct {
        u32 code, lines, driven;
    } constexpr kSteps[] = {
        {kReleaseLines, 0xF0F, 0xF0}, {kDriveLines, 0x101, 0xF1}, {kReleaseLines, 0, 0xF1}};
    for (const auto& step : kSteps) {
        EXPECT_EQ(control(task, lines, step.code, step.lines).code, 0);
        // Writes ones to all eight lines, so that the levels on the board equal the mask of the
        // lines still driven.
        task.find<nQVFAW100::iImmedDigPrimSup>(lines)
            .getImmedDigPrimPtr(task.status)
            ->write(0xFF, 0xFF, task.status);
        EXPECT_EQ(bench.board.getLines(), step.driven);
        task.control({{lines, kCommit}}); // which lines it drives stays
        EXPECT_EQ(bench.board.getLines(), step.driven);
    }

    // For each code, the places where a missing and a too short block are reported. They follow
    // the supervisor's source and have to be updated when it moves.
    struct {
        u32 code, noBlock, tooShort;
    } constexpr kLinesOfErrors[] = {{kReleaseLines, 316, 322}, {kDriveLines, 352, 358}};
    for (const auto& [code, noBlock, tooShort] : kLinesOfErrors) {
        // Three bytes, one fewer than the mask needs.
        const tStatus2 shortBlock = control(task, lines, code, 1, 3);
        EXPECT_EQ(shortBlock.code, -50150);
        EXPECT_EQ(shortBlock.getLine(), tooShort);
        tStatus2 status;
        task.runtime->control({lines, code}, nullptr, nullptr, status);
        EXPECT_EQ(status.code, -50004);
        EXPECT_EQ(status.getLine(), noBlock);
    }
    EXPECT_EQ(control(task, lines, 99, 0).code, -50256);
    EXPECT_EQ(task.status.code, 0);
}

TEST(StaticLinesTask, KeepsItsOtherClockedOutputsWhenItDrivesSomeAgain)
{
    using enum nQVFAW110::tImmedDigSup::tControlCode;
    tDrivenBoard bench(kModelQ325);
    tDigitalTask task;
    auto settings = tDigitalTask::describeLines(kClockedOutput, 0xFF);
    const u32 lines = task.add(settings, kLinesSupervisor);
    task.deploy();
    task.control({{lines, kCommit}});
    // Releasing 0x0F from 0xFF leaves 0xF0. Driving 0x03 after that has to add to the lines still
    // driven and give 0xF3; writing just 0x03 would switch off the upper four.
    EXPECT_EQ(control(task, lines, kReleaseLines, 0x0F).code, 0);
    EXPECT_EQ(bench.board.lastWrite(cdoLines.offset), 0xF0u);
    EXPECT_EQ(control(task, lines, kDriveLines, 0x03).code, 0);
    EXPECT_EQ(bench.board.lastWrite(cdoLines.offset), 0xF3u);
    EXPECT_EQ(task.status.code, 0);
}

// Holds the parts that the tests of change detection share. The bench is declared before the task,
// so the task is destroyed first and its board is still there.
struct ChangeDetectionTask : testing::Test {
    // Samples of all lines, latched at each change.
    u32 addLatchedLines(iImmedDigPrim::tLineMode mode = kInput)
    {
        auto lines = tDigitalTask::describeLines(mode);
        lines.identifier = tDigitalTask::getIdentifier(nPrimitiveName::ImmedDigLatchingPrim);
        nQVFAW100::tImmedDigStreamSettings reader;
        reader.lineMask = kAllLines;
        reader.width = kSampleBytes;
        // The lines are added first because the reader needs their id. The function returns the id
        // of the reader, so port keeps that of the lines for a test that commits them itself.
        reader.primitiveID = port = task.add(lines, kLinesSupervisor);
        return task.add(reader, nQVFAW100::kImmedDigReaderSupName);
    }
    // Adds the settings as they are at this moment: the keys of the reader, the scheduler or the
    // transfer must be set before the call.
    u32 addChanges()
    {
        settings.identifier = tDigitalTask::getIdentifier(nPrimitiveName::ChangeDetectionPrim);
        settings.risingEdges = settings.fallingEdges = kAllLines;
        settings.sampleSize = kSampleBytes;
        return task.add(settings, "nQVUJR100::tChangeDetectionSupervisor");
    }
    // Counting up makes each step a real change, as bit 0 flips each time, and lets a sample tell
    // which change it belongs to: the third one since the start reads 3. The wait gives the task
    // time before the next.
    void change(u32 count)
    {
        for (u32 i = 0; i < count; ++i) {
            bench.board.setLines(kAllLines, ++levels);
            bench.wait(10 * tDrivenBoard::kMicrosecond);
        }
    }
    // Asking also clears the mark: a second question right after a 1 gets a 0.
    u32 hasMissed(u32 changes)
    {
        constexpr u32 kHasMissed = 256;
        nQVDOSK100::tFixedSizeControlParameterBlock answer(4);
        task.runtime->control({changes, kHasMissed}, nullptr, &answer, task.status);
        return answer.readU32(task.status);
    }
    std::vector<u32> read(u32 changes, u32 count, u32 timeoutMs, tStatus2& status)
    {
        std::vector<u32> samples(count);
        auto& reader = task.find<nQVPIRK100::iInputStreamPrimitiveSupervisor>(changes);
        // The vector has room for count samples while the read fills it and then shrinks to the
        // number returned, so a cancelled read gives an empty one.
        samples.resize(
            reader.getInputStream(status)->read(count, timeoutMs, samples.data(), nullptr, nullptr, status));
        return samples;
    }

    tDrivenBoard bench{kModelQ325};
    tDigitalTask task;
    tChangeDetectionSettings settings;
    u32 port = 0;
    u32 levels = 0;
};

TEST_F(ChangeDetectionTask, SamplesTheLinesAtEachChange)
{
    settings.readableKey = addLatchedLines();
    const u32 changes = addChanges();
    task.deploy();
    task.control({{changes, kCommit}});
    // The second run starts without a new commit. The actions are reset first, or the wait at its
    // end would be satisfied by the end of the first run.
    for (u32 run = 0; run < 2; ++run) {
        task.getActions().reset();
        task.control({{changes, kStart}});
        for (u32 i = 0; i < 3; ++i) {
            change(1);
            EXPECT_EQ(read(changes, 1, 10, task.status), std::vector{levels});
        }
        EXPECT_EQ(hasMissed(changes), 0u);
        // Five changes without a read between them: only the newest sample is kept, and the loss
        // is reported once.
        change(5);
        EXPECT_EQ(read(changes, 1, 10, task.status), std::vector{levels});
        tStatus2 withoutBlock;
        task.runtime->control({changes, 256}, nullptr, nullptr, withoutBlock);
        EXPECT_EQ(withoutBlock.code, -50004);
        EXPECT_EQ(hasMissed(changes), 1u);
        EXPECT_EQ(hasMissed(changes), 0u);

        nSimulation::tHostThread other([&] {
            bench.wait(tDrivenBoard::kMillisecond);
            dropped(
                [&](tStatus2& scratch) { task.find<iPrimitiveSupervisor>(changes).requestCancel(scratch); });
        });
        // No change is coming and the timeout is the longest possible, so it is the cancel that
        // ends this read, without a sample and without an error.
        EXPECT_TRUE(read(changes, 1, 0xFFFFFFFF, task.status).empty());
        task.control({{changes, kStop}});
        // A timeout of 0 does not wait: the stop must already have told the end.
        EXPECT_EQ(task.getActions().waitUntilDone(0, task.status), 1u);
    }
    task.control({{changes, kUncommit}});
    task.end();
    EXPECT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();
}

TEST_F(ChangeDetectionTask, RunsATimedLoopWithEachChange)
{
    settings.readableKey = addLatchedLines();
    tPrimitiveSettings none;
    settings.schedulerKey = task.add(none, "tTimedLoop");
    const u32 changes = addChanges();
    task.deploy();
    task.control({{changes, kCommit}, {changes, kStart}});
    // The samples are never read here, yet each of the five changes must run the loop once.
    change(5);
    EXPECT_EQ(tTimedLoop::runs, 5u);
    task.end();
    EXPECT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();
}

// Each change is a clock of the input; the end of the one is the end of the other.
TEST_F(ChangeDetectionTask, CanClockAnInputByDMA)
{
    constexpr u32 kChangeSignal = 32 + 9;
    settings.readableKey = addLatchedLines(kClockedInput);
    const u32 clock = task.addClock(cdiMode, kChangeSignal);
    tCDI_FIFOSettings fifoSettings;
    fifoSettings.identifier = tDigitalTask::getIdentifier(nPrimitiveName::CDI_FIFO);
    const u32 fifo = task.add(fifoSettings, "nQVUJR100::tBaseCDI_FIFOSupervisor");
    // The total of 0, here and for the DMA, makes the transfer continuous, so it ends with the
    // stop of the change detection and not after a number of samples.
    const auto buffer = task.addInputBuffer(0);
    const auto dma = task.addDMA(buffer.ofBoard, 0);
    tCDI_DMATransferSettings transferSettings;
    transferSettings.identifier = tDigitalTask::getIdentifier(nPrimitiveName::CDI_DMATransfer);
    transferSettings.dmaChannelId = dma.tap;
    transferSettings.coordinatorId = dma.coordinator;
    const u32 transfer = task.add(transferSettings, "nQVUJR100::tBaseCDI_DMATransferSupervisor");
    settings.transferKey = transfer;
    const u32 changes = addChanges();
    task.deploy();

    // The path is made ready from its end to its start: all parts are committed, the buffer, the
    // DMA and the FIFO follow, and the change detection starts last. A change that came earlier
    // would find nothing to take its sample.
    task.control({{clock, kCommit}, {port, kCommit}, {transfer, kCommit}, {fifo, kCommit}});
    task.control({{changes, kCommit}, {buffer.stream, kStart}, {transfer, kArm}, {fifo, kArm}});
    task.control({{dma.coordinator, kStart}, {transfer, kStart}, {changes, kStart}});
    change(100);
    const std::vector<u32> samples = task.readBuffer(buffer.stream, 100);
    // Leaves the test if samples are missing, as front and back need at least one. With 100 of
    // them, 1 at the front and 100 at the back show that none was lost at either end.
    ASSERT_EQ(samples.size(), 100u);
    EXPECT_EQ(samples.front(), 1u);
    EXPECT_EQ(samples.back(), 100u);

    task.control({{changes, kStop}});
    EXPECT_EQ(task.getActions().waitUntilDone(0, task.status), 1u);
    task.end();
    EXPECT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();
}
}
