// A task that samples or drives the lines of port 0 with each edge of a clock.
//
//     tClockedTask task(kByDMA, false, 100); // an input of 100 samples
//     task.commit();
//     task.start();
//     tLineClock clock(board);
//     EXPECT_EQ(task.read(100), countUp(100));
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/digitalRegisters.h"
#include "source/qvtarvr/cdio/tCDIImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDIInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDI_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDI_FIFOSettings.h"
#include "source/qvtarvr/cdio/tCDOImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDOInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDO_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDO_FIFOSettings.h"
#include "tests/support/tDigitalTask.h"
#include "tests/support/tLineClock.h"

// Builds a clocked digital task for one of three ways of moving samples, in either direction. The
// constructor adds the parts in the order in which their settings need each other's ids, then
// deploys them. From then on the calls go commit(), start(), read() or write(), stop(),
// uncommit(), and each addresses the parts by the ids kept in the fields. By DMA or at interrupt
// time, samples pass through the task's buffer; with kByCaller the transfer supervisor itself is
// the stream.
inline constexpr u32 kHalfFIFO = 1024;
enum tWay { kByDMA, kAtInterruptTime, kByCaller };

struct tClockedTask : tDigitalTask {
    // The stream width is the line count rounded up to whole bytes: 8 lines give 1 byte a sample,
    // 9 give 2 and 32 give 4.
    tClockedTask(tWay way, bool isOutput, u32 total, u32 lineCount = 32, u32 clockSignal = kPFI4)
        : tDigitalTask((lineCount + 7) / 8), way(way), isOutput(isOutput), total(total)
    {
        // Keeps the lowest lineCount lines: 8 gives a shift by 24 and the mask 0xFF. The count has
        // to be 1 to 32, as a shift by 32 is undefined.
        auto levels = describeLines(isOutput ? kClockedOutput : kClockedInput, kAllLines >> (32 - lineCount));
        lines = add(levels, "nQVUJR100::tCDIOImmedDigSupervisor");
        using namespace nQVUJRLP100::nDravik;
        clock = isOutput ? addClock(cdoMode, clockSignal) : addClock(cdiMode, clockSignal);
        // The buffer comes before the DMA coordinator and the transfer, because both refer to
        // buffer.ofBoard.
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
        using namespace nQVUJR100;
        // The FIFO is added before its transfer, since the settings for interrupts carry the
        // FIFO's id.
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
            // 10'000 * 1e-9 is 1e-5, so the interval follows the period of tLineClock, 10
            // microseconds.
            settings.sampleInterval = tSSTimeAbsolute(kClockPeriod * 1e-9);
            addImmediateTransfer(settings, nPrimitiveName::CDIImmediateTransfer,
                                 "nQVUJR100::tBaseCDIImmediateTransferSupervisor");
        }
    }
    void addOutput()
    {
        using namespace nQVUJR100;
        fifo = addFIFO(tCDO_FIFOSettings(), nPrimitiveName::CDO_FIFO, "nQVUJR100::tBaseCDO_FIFOSupervisor");
        if (way == kByDMA) {
            tCDO_DMATransferSettings settings;
            settings.mode = total != 0;
            // The cast makes the count signed, so a total has to stay below 2^31.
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
        // A later uncommit() takes the FIFO, transfer and lines in the reverse of this order.
        control({{clock, kCommit}, {lines, kCommit}});
        if (way != kByCaller) control({{buffer.stream, kCommit}});
        control({{transfer, kCommit}, {fifo, kCommit}});
    }
    void start()
    {
        getActions().reset();
        // Start runs from the buffer towards the lines: each part is ready before the one that
        // feeds it or draws on it, and the transfer starts last.
        if (way != kByCaller) control({{buffer.stream, kStart}, {transfer, kArm}});
        control({{fifo, kArm}});
        if (way == kByDMA) control({{dma.coordinator, kStart}});
        control({{transfer, kStart}});
    }
    void stop()
    {
        // The exact mirror of start(): the transfer that was started last stops first, and the
        // buffer's stream, started first, stops last.
        control({{transfer, kStop}});
        if (way == kByDMA) control({{dma.coordinator, kStop}});
        control({{fifo, kDisarm}});
        if (way != kByCaller) control({{transfer, kDisarm}, {buffer.stream, kStop}});
    }
    // The clock's route and the buffer's stream get no action here.
    void uncommit() { control({{fifo, kUncommit}, {transfer, kUncommit}, {lines, kUncommit}}); }

    // The sink and the timeout count only with kByCaller; the other ways go through readBuffer(),
    // which takes neither.
    std::vector<u32> read(u32 count, nQVPIRK100::iTimingSink* sink = nullptr, u32 timeoutMs = 1000)
    {
        if (way != kByCaller) return readBuffer(buffer.stream, count);
        std::vector<u8> bytes(count * sampleBytes);
        auto& reader = find<nQVPIRK100::iInputStreamPrimitiveSupervisor>(transfer);
        const u32 done =
            reader.getInputStream(status)->read(count, timeoutMs, bytes.data(), nullptr, sink, status);
        // Fewer samples than asked for may arrive, and the result shrinks with them: 60 of 100
        // samples at 4 bytes leave 240 bytes, hence 60 numbers.
        bytes.resize(done * sampleBytes);
        return fromBytes(bytes);
    }
    u32 write(std::span<const u32> samples)
    {
        // A caller writes straight to the transfer; otherwise the samples go to the task's side of
        // the buffer.
        const u32 stream = way == kByCaller ? transfer : buffer.stream;
        auto& writer = find<nQVPIRK100::iOutputStreamPrimitiveSupervisor>(stream);
        // The temporary from toBytes() lives until this whole statement ends, so its pointer stays
        // valid during the write.
        return writer.getOutputStream(status)->write(static_cast<u32>(samples.size()), 1000,
                                                     toBytes(samples).data(), nullptr, status);
    }
    // A caller gets an error when the FIFO is full, so it stays a little ahead of the clock.
    void writeWithClock(std::span<const u32> samples)
    {
        // Each piece adds 500 samples and waits for 400 periods, so the lead grows by 100 a piece:
        // 300 after three.
        constexpr u32 kPiece = 500, kAhead = 100;
        // The number of samples has to be a multiple of kPiece, because first() and subspan() may
        // not reach past the end.
        for (; !samples.empty(); samples = samples.subspan(kPiece)) {
            EXPECT_EQ(write(samples.first(kPiece)), kPiece);
            tDrivenBoard::wait((kPiece - kAhead) * kClockPeriod);
        }
    }

    const tWay way;
    const bool isOutput;
    const u32 total; // 0: until it is stopped
    // Runtime ids from add(). The add...Transfer() helpers set the last one.
    u32 clock, lines, fifo, transfer;
    // Set except with kByCaller, so code that uses it has to check the way first.
    tBuffer buffer;
    // Set only with kByDMA.
    tDMA dma;

private:
    u32 addFIFO(auto settings, const char* primitive, const char* supervisor)
    {
        settings.identifier = getIdentifier(primitive);
        settings.primaryModeFlag = way != kByCaller; // half full
        return add(settings, supervisor);
    }
    // Needs dma to be filled already, as the constructor does before it adds the output or input.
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
        // Four units of transfer: 4 * 1024 is 4096 samples.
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
