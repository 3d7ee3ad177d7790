// Clocked digital tasks, from the settings of their parts to the lines and back.
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/digitalRegisters.h"
#include "source/qvtarvr/cdio/tCDIImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDIInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDI_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDI_FIFOSettings.h"
#include "source/qvtarvr/cdio/tCDOImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDOInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDO_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDO_FIFOSettings.h"
#include "tests/digitalTasks/tDigitalTask.h"

#include <numeric>
#include <span>

using namespace nQVUJR100;
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr u32 kPFI4 = 5, kHalfFIFO = 1024;
constexpr u64 kPeriod = 10 * tDrivenBoard::kMicrosecond;
const tSSTimeAbsolute kInterval(kPeriod * 1e-9);
enum tWay { kByDMA, kAtInterruptTime, kByCaller };

std::vector<u32> countUp(u32 count)
{
    std::vector<u32> numbers(count);
    std::iota(numbers.begin(), numbers.end(), 0);
    return numbers;
}

struct tClockedTask : tDigitalTask {
    tClockedTask(tWay way, bool isOutput, u32 total) : way(way), isOutput(isOutput), total(total)
    {
        auto levels = describeLines(isOutput ? kClockedOutput : kClockedInput);
        lines = add(levels, "nQVUJR100::tCDIOImmedDigSupervisor");
        clock = isOutput ? addClock(cdoMode, kPFI4) : addClock(cdiMode, kPFI4);
        if (way != kByCaller) buffer = isOutput ? addOutputBuffer() : addInputBuffer(total);
        if (way == kByDMA) dma = addDMA(buffer.ofBoard, total);
        if (isOutput)
            addOutput();
        else
            addInput();
        deploy();
    }

    void addInput()
    {
        fifo = addFIFO(tCDI_FIFOSettings(), nPrimitiveName::CDI_FIFO, "nQVUJR100::tBaseCDI_FIFOSupervisor");
        if (way == kByDMA) {
            tCDI_DMATransferSettings settings;
            settings.finite = total != 0;
            addDMATransfer(settings, nPrimitiveName::CDI_DMATransfer,
                           "nQVUJR100::tBaseCDI_DMATransferSupervisor");
        } else if (way == kAtInterruptTime) {
            tCDIInterruptTransferSettings settings;
            settings.sampleMode = total != 0;
            addInterruptTransfer(settings, nPrimitiveName::CDIInterruptTransfer,
                                 "nQVUJR100::tBaseCDIInterruptTransferSupervisor");
        } else {
            tCDIImmediateTransferSettings settings;
            settings.sampleInterval = kInterval;
            addImmediateTransfer(settings, nPrimitiveName::CDIImmediateTransfer,
                                 "nQVUJR100::tBaseCDIImmediateTransferSupervisor");
        }
    }
    void addOutput()
    {
        fifo = addFIFO(tCDO_FIFOSettings(), nPrimitiveName::CDO_FIFO, "nQVUJR100::tBaseCDO_FIFOSupervisor");
        if (way == kByDMA) {
            tCDO_DMATransferSettings settings;
            settings.mode = total != 0;
            settings.totalSamples = static_cast<i32>(total);
            settings.prefillCount = kHalfFIFO;
            addDMATransfer(settings, nPrimitiveName::CDO_DMATransfer,
                           "nQVUJR100::tBaseCDO_DMATransferSupervisor");
        } else if (way == kAtInterruptTime) {
            tCDOInterruptTransferSettings settings;
            settings.mode = total != 0;
            settings.prefillCount = kHalfFIFO;
            addInterruptTransfer(settings, nPrimitiveName::CDOInterruptTransfer,
                                 "nQVUJR100::tBaseCDOInterruptTransferSupervisor");
        } else {
            tCDOImmediateTransferSettings settings;
            addImmediateTransfer(settings, nPrimitiveName::CDOImmediateTransfer,
                                 "nQVUJR100::tBaseCDOImmediateTransferSupervisor");
        }
    }

    // In the order in which each finds what it needs: the FIFO's interrupts after who observes them.
    void commit()
    {
        control({{clock, kCommit}, {lines, kCommit}});
        if (way != kByCaller) control({{buffer.stream, kCommit}});
        control({{transfer, kCommit}, {fifo, kCommit}});
    }
    void start()
    {
        getActions().reset();
        if (way != kByCaller) control({{buffer.stream, kStart}, {transfer, kArm}});
        control({{fifo, kArm}});
        if (way == kByDMA) control({{dma.coordinator, kStart}});
        control({{transfer, kStart}});
    }
    void stop()
    {
        control({{transfer, kStop}});
        if (way == kByDMA) control({{dma.coordinator, kStop}});
        control({{fifo, kDisarm}});
        if (way != kByCaller) control({{transfer, kDisarm}, {buffer.stream, kStop}});
    }
    void uncommit() { control({{fifo, kUncommit}, {transfer, kUncommit}, {lines, kUncommit}}); }

    std::vector<u32> read(u32 count, nQVPIRK100::iTimingSink* sink = nullptr, u32 timeoutMs = 1000)
    {
        if (way != kByCaller) return readBuffer(buffer.stream, count);
        std::vector<u32> samples(count);
        auto& reader = find<nQVPIRK100::iInputStreamPrimitiveSupervisor>(transfer);
        samples.resize(
            reader.getInputStream(status)->read(count, timeoutMs, samples.data(), nullptr, sink, status));
        return samples;
    }
    u32 write(std::span<const u32> samples)
    {
        const u32 stream = way == kByCaller ? transfer : buffer.stream;
        auto& writer = find<nQVPIRK100::iOutputStreamPrimitiveSupervisor>(stream);
        return writer.getOutputStream(status)->write(static_cast<u32>(samples.size()), 1000, samples.data(),
                                                     nullptr, status);
    }
    // A caller gets an error when the FIFO is full, so it stays a little ahead of the clock.
    void writeWithClock(std::span<const u32> samples)
    {
        constexpr u32 kPiece = 500, kAhead = 100;
        for (; !samples.empty(); samples = samples.subspan(kPiece)) {
            EXPECT_EQ(write(samples.first(kPiece)), kPiece);
            tDrivenBoard::wait((kPiece - kAhead) * kPeriod);
        }
    }

    const tWay way;
    const bool isOutput;
    const u32 total; // 0: until it is stopped
    u32 clock, lines, fifo, transfer;
    tBuffer buffer;
    tDMA dma;

private:
    u32 addFIFO(auto settings, const char* primitive, const char* supervisor)
    {
        settings.identifier = getIdentifier(primitive);
        settings.primaryModeFlag = way != kByCaller; // half full
        return add(settings, supervisor);
    }
    void addDMATransfer(auto& settings, const char* primitive, const char* supervisor)
    {
        settings.identifier = getIdentifier(primitive);
        settings.dmaChannelId = dma.tap;
        settings.coordinatorId = dma.coordinator;
        transfer = add(settings, supervisor);
    }
    void addInterruptTransfer(auto& settings, const char* primitive, const char* supervisor)
    {
        settings.identifier = getIdentifier(primitive);
        settings.bufferSupervisorKey = buffer.ofBoard;
        settings.fifoSupervisorKey = fifo;
        settings.chunkLimit = 4 * kHalfFIFO;
        settings.transferUnit = kHalfFIFO;
        settings.totalSamples = total;
        transfer = add(settings, supervisor);
    }
    void addImmediateTransfer(auto& settings, const char* primitive, const char* supervisor)
    {
        settings.identifier = getIdentifier(primitive);
        settings.sampleMode = total != 0;
        settings.totalSamples = total;
        transfer = add(settings, supervisor);
    }
};

struct tClockedBoard : tDrivenBoard {
    tClockedBoard() : tDrivenBoard(kModelQ325) { board.logsWrites = false; }
    ~tClockedBoard() { nSimulation::cancel(nextClock); }

    // From now on each clock finds the next number on the lines of an input.
    void startClock()
    {
        nSimulation::cancel(nextClock);
        board.lineOutputs.clear();
        number = 0;
        scheduleClock();
    }
    std::vector<u32> getOutputs() const
    {
        std::vector<u32> levels;
        for (const auto& each : board.lineOutputs) levels.push_back(each.levels);
        return levels;
    }

private:
    void scheduleClock()
    {
        nextClock = nSimulation::schedule(nSimulation::now() + kPeriod, [this] {
            board.setLines(kAllLines, number++);
            board.pulse(kPFI4);
            scheduleClock();
        });
    }
    u64 nextClock = 0;
    u32 number = 0;
};

struct ClockedLinesTask : testing::TestWithParam<std::tuple<bool, tWay>> {
    const bool isOutput = std::get<0>(GetParam());
    const tWay way = std::get<1>(GetParam());
    tClockedBoard bench;
};
std::string getName(const testing::TestParamInfo<std::tuple<bool, tWay>>& info)
{
    constexpr const char* kWays[] = {"ByDMA", "AtInterruptTime", "ByCaller"};
    return std::string(std::get<0>(info.param) ? "Output" : "Input") + kWays[std::get<1>(info.param)];
}
INSTANTIATE_TEST_SUITE_P(Each, ClockedLinesTask,
                         testing::Combine(testing::Bool(),
                                          testing::Values(kByDMA, kAtInterruptTime, kByCaller)),
                         getName);

TEST_P(ClockedLinesTask, MovesEachSampleOnceAndTellsItsEnd)
{
    constexpr u32 kTotal = 5000; // more than the FIFO holds
    const std::vector<u32> samples = countUp(kTotal);
    tClockedTask task(way, isOutput, kTotal);
    for (u32 commit = 0; commit < 2; ++commit) {
        task.commit();
        for (u32 run = 0; run < 2; ++run) {
            const bool isWrittenBefore = isOutput && way != kByCaller;
            if (isWrittenBefore) {
                EXPECT_EQ(task.write(samples), kTotal);
            }
            task.start();
            bench.startClock();
            if (isOutput && !isWrittenBefore) task.writeWithClock(samples);
            if (!isOutput) {
                EXPECT_EQ(task.read(kTotal), samples);
            }
            EXPECT_EQ(task.getActions().waitUntilDone(1000, task.status), 1u);
            if (isOutput) {
                EXPECT_EQ(bench.getOutputs(), samples);
            }
            task.stop();
            ASSERT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();
        }
        task.uncommit();
    }
    task.end();
    EXPECT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();
}

TEST_P(ClockedLinesTask, LeavesTheBoardToTheNextWhenItIsCancelled)
{
    const std::vector<u32> samples = countUp(2000);
    for (u32 run = 0; run < 2; ++run) {
        tClockedTask task(way, isOutput, 0);
        task.commit();
        if (isOutput && way != kByCaller) task.write(samples);
        task.start();
        bench.startClock();
        if (isOutput && way == kByCaller) task.write(samples);
        if (!isOutput) {
            EXPECT_EQ(task.read(2000), samples);
        }
        bench.wait(100 * kPeriod);
        task.end();
        EXPECT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();

        const std::size_t atEnd = bench.board.lineOutputs.size();
        EXPECT_EQ(atEnd > 0, isOutput);
        bench.wait(100 * kPeriod);
        EXPECT_EQ(bench.board.lineOutputs.size(), atEnd);
        EXPECT_FALSE(bench.board.isInterruptAsserted());
    }
}

TEST(ClockedInputTask, TellsWhenTheSamplesOfEachReadWereTaken)
{
    struct tTimes final : nQVPIRK100::iTimingSink {
        void setFirstSampleTime(const tSSTimeAbsolute& time, tStatus2&) override { times.push_back(time); }
        void setSampleInterval(const tSSTimeAbsolute& time, tStatus2&) override { interval = time; }
        std::vector<tSSTimeAbsolute> times;
        tSSTimeAbsolute interval;
    } sink;
    tClockedBoard bench;
    tClockedTask task(kByCaller, false, 0);
    task.commit();
    task.start();
    bench.startClock();
    task.read(10, &sink);
    task.read(20); // nobody asks, but time goes on
    task.read(0, &sink);
    task.read(10, &sink);
    ASSERT_EQ(sink.times.size(), 2u);
    EXPECT_EQ(sink.times[1], sink.times[0] += kInterval * 30);
    EXPECT_EQ(sink.interval, kInterval);

    nSimulation::tHostThread other([&] {
        bench.wait(tDrivenBoard::kMillisecond);
        dropped([&](tStatus2& scratch) {
            task.find<iPrimitiveSupervisor>(task.transfer).requestCancel(scratch);
        });
    });
    EXPECT_LT(task.read(100'000, nullptr, 0xFFFFFFFF).size(), 200u);
    EXPECT_EQ(task.status.code, 0);
}

TEST(ClockedTask, FindsWrongPartnersWhenItIsDeployed)
{
    tClockedBoard bench;
    tDigitalTask task;
    auto lines = tDigitalTask::describeLines(kClockedInput);
    tCDIInterruptTransferSettings settings;
    settings.identifier = tDigitalTask::getIdentifier(nPrimitiveName::CDIInterruptTransfer);
    settings.bufferSupervisorKey = settings.fifoSupervisorKey =
        task.add(lines, "nQVUJR100::tCDIOImmedDigSupervisor");
    task.add(settings, "nQVUJR100::tBaseCDIInterruptTransferSupervisor");
    task.runtime->initializeRuntime(task.status);
    EXPECT_EQ(task.status.code, 0);
    task.runtime->deployRuntime(task.status);
    EXPECT_EQ(task.status.code, -89000);
}
}
