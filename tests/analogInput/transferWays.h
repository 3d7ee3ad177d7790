// The ways to move samples from the board to a reader, each linked as its supervisor does it.
#pragma once

#include "platform/qvgrop/tDMATransferCoordinator.h"
#include "tests/analogInput/tAnalogInputBench.h"

// Gives the tests one interface to readers that work very differently. Some ways let DMA or
// interrupts fill a stream buffer from which the reader takes its samples; in the others the
// reader calls a transfer primitive itself. A run calls link, the subsystem's commit, arm, the
// subsystem's arm and start, then read, and later the subsystem's disarm, disarm, the subsystem's
// uncommit and unlink. Both sides hold plain pointers or references to each other, so unlink has
// to come before a way is destroyed while its bench lives on.
struct tWay {
    explicit tWay(tAnalogInputBench& bench) : bench(bench), ai(bench.ai) {}
    virtual ~tWay() = default;

    virtual void link(tStatus2&) {} // before the commit
    virtual void arm(tStatus2&) {}
    virtual void disarm(tStatus2&) {}
    virtual void unlink(tStatus2&) {}
    // Waits up to 100 ms for so many scans. Fewer are the last ones; none come with the reason.
    virtual std::vector<i16> read(u32 scans, tStatus2& status) = 0;
    virtual void cancel(tStatus2&) = 0;

    tAnalogInputBench& bench;
    nQVUJP100::tAISubsystem& ai;
    u32 ends = 0; // how often the end of the run was told

protected:
    // Counts the entries of the bench's record as it is now, not as it was committed. A test that
    // changes the scan list during a run must bring it back to the same length before it reads.
    u32 getScanSize() const { return static_cast<u32>(bench.frontEnd.scanList.size()); }
    static constexpr u32 kTimeout = 100; // milliseconds
};

// --- through a stream buffer

struct tStreamWay : tWay {
    using tWay::tWay;
    // Sets the buffer up anew for each run, with 10000 elements of one scan each, so that nothing
    // of an earlier run is read.
    void arm(tStatus2& status) override
    {
        buffer.configure(10000, getScanSize() * sizeof(i16), 0, 0, status);
        ends = 0;
    }
    // Waits for the bytes of all scans, then takes only what the wait found and shrinks the vector
    // to it. For 100 scans of two inputs it wants 400 bytes; if 120 are there, 60 samples come
    // back.
    std::vector<i16> read(u32 scans, tStatus2& status) override
    {
        std::vector<i16> samples(scans * getScanSize());
        const u32 wanted = static_cast<u32>(samples.size() * sizeof(i16));
        const u32 there = buffer.waitForData(wanted, kTimeout, status);
        samples.resize(buffer.read(reinterpret_cast<u8*>(samples.data()), there, status) / sizeof(i16));
        return samples;
    }
    void cancel(tStatus2&) override { buffer.cancelWait(); }

    nQVGRORL100::tStreamBuffer buffer;
};

struct tDMAWay : tStreamWay {
    using tStreamWay::tStreamWay;
    struct tCoordinator final : nQVGRODR100::tDMATransferCoordinator {
        tCoordinator(nQVGRODR100::tDMAChannel& channel, tDMAWay& way)
            : tDMATransferCoordinator(channel.getBus(), channel, way.buffer, 0), way(way)
        {
        }
        // Counts the end and still hands it to the base class, which does the real work of ending
        // the transfer.
        u32 endOfTransfer(const tStatus2& reason, tStatus2& status) override
        {
            ++way.ends;
            return tDMATransferCoordinator::endOfTransfer(reason, status);
        }
        tDMAWay& way;
    };

    // Reserves a channel and puts a coordinator between it and the buffer. The primitive gets the
    // channel's number and a plain pointer; the coordinator stays owned by this way.
    void link(tStatus2& status) override
    {
        channel = channels.reserveChannel(status);
        coordinator = std::make_unique<tCoordinator>(*channel, *this);
        ai.dmaTransfer.dmaChannel = static_cast<i32>(channel->getNumber());
        ai.dmaTransfer.dmaStream = coordinator.get();
    }
    // The buffer must be configured before the coordinator starts to move data into it.
    void arm(tStatus2& status) override
    {
        tStreamWay::arm(status);
        coordinator->start(0, status);
    }
    void disarm(tStatus2& status) override { coordinator->stop(status); }
    // Takes things down in reverse: the primitive forgets the coordinator before it is destroyed,
    // and the coordinator goes before the channel it refers to.
    void unlink(tStatus2& status) override
    {
        ai.dmaTransfer.dmaChannel = -1;
        ai.dmaTransfer.dmaStream = nullptr;
        coordinator.reset();
        channels.releaseChannel(channel, status);
    }
    // Wakes both the transfer primitive and the wait on the buffer, since the reading thread sits
    // in the latter.
    void cancel(tStatus2& status) override
    {
        ai.dmaTransfer.signalThread(status);
        tStreamWay::cancel(status);
    }

    nQVGRODR100::tVUNDMAReservationStrategy channels{bench.kKey, bench.status};
    nQVGRODR100::tDMAChannel* channel = nullptr;
    std::unique_ptr<tCoordinator> coordinator;
};

struct tInterruptWay : tStreamWay, nQVUJP100::tBaseAIInterruptTransferPrimitive::iDestination {
    using tStreamWay::tStreamWay;
    struct tFIFOReader final : nQVHOLQL100::iReadable<u8> {
        explicit tFIFOReader(nQVUJP100::tBaseAIDeviceFIFOPrimitive& fifo) : fifo(fifo) {}
        // Translates between bytes and samples: a count of 5 bytes asks for 2 samples and reports
        // at most 4 bytes.
        u32 read(u8* bytes, u32 count, tStatus2& status) override
        {
            return fifo.readSamples(bytes, count / sizeof(i16), status) * sizeof(i16);
        }
        nQVUJP100::tBaseAIDeviceFIFOPrimitive& fifo;
    };

    void link(tStatus2& status) override
    {
        ai.interruptTransfer.notifyReserved(status);
        ai.interruptTransfer.destination = this;
    }
    void unlink(tStatus2& status) override
    {
        ai.interruptTransfer.destination = nullptr;
        ai.interruptTransfer.notifyReleased(status);
    }
    // Lets the buffer pull the bytes straight from the FIFO through the reader, and returns how
    // many it took.
    u32 write(u32 byteCount, tStatus2& status) override
    {
        return buffer.writeFrom(&reader, byteCount, status);
    }
    // The buffer has to learn the reason too, because the reader waits there and gets it after the
    // last samples.
    void endOfTransfer(const tStatus2& reason, tStatus2& status) override
    {
        ++ends;
        buffer.endOfTransfer(reason, status);
    }

    tFIFOReader reader{ai.deviceFIFO};
};

// --- on the reader's thread

struct tSinkWay : tWay, nQVDOSK110::iSoftwareActionStreamWritable {
    QV_OBJECT(tSinkWay, nQVDOSK110::iSoftwareActionStreamWritable)
    using tWay::tWay;
    // Adds 1 for an action that tells the end and 0 for other kinds.
    void write(const nQVDOSK110::tSoftwareAction& action, tStatus2&) override
    {
        ends += action.kind == nQVDOSK110::kIsDone;
    }
    void registerEvent(u32, tStatus2&) override {}
    void unregisterEvent(u32, tStatus2&) override {}
    void arm(tStatus2&) override { ends = 0; }
};

template <u32 waitMode> struct tImmediateWay : tSinkWay {
    using tSinkWay::tSinkWay;
    // Only startsScans, the sink and the wait mode are set here. Other options keep what a test
    // gave them, even from an earlier run. Without startsScans a read waits for scans that the
    // sample clock paces.
    void link(tStatus2& status) override
    {
        ai.immediateTransfer.onReserve(status);
        ai.immediateTransfer.setDoneSink(this);
        ai.immediateTransfer.setWaitMode(waitMode);
        ai.immediateTransfer.options.startsScans = false;
    }
    void unlink(tStatus2& status) override
    {
        ai.immediateTransfer.setDoneSink(nullptr);
        ai.immediateTransfer.onRelease(status);
    }
    // The primitive returns whole scans, so the vector is cut to that number times the scan size.
    std::vector<i16> read(u32 scans, tStatus2& status) override
    {
        std::vector<i16> samples(scans * getScanSize());
        u32 bytes = 0;
        const u32 done =
            ai.immediateTransfer.read(samples.data(), scans, status, bytes, kTimeout, kMilliseconds);
        samples.resize(done * getScanSize());
        return samples;
    }
    void cancel(tStatus2&) override { ai.immediateTransfer.abortWait(); }
};

template <u32 blocks, u32 yields> struct tImmediateDMAWay : tSinkWay {
    using tSinkWay::tSinkWay;
    void link(tStatus2& status) override
    {
        ai.immediateDMATransfer.options = {.newestScanMode = 0, .blockingMode = blocks, .yieldMode = yields};
        // Switched off because the tests read whenever they like; a test of late reads replaces
        // the options after link.
        ai.immediateDMATransfer.options.lateCheck = 0;
        ai.immediateDMATransfer.doneSink = this;
        ai.immediateDMATransfer.reserveChannel(status);
    }
    void unlink(tStatus2& status) override
    {
        ai.immediateDMATransfer.releaseChannel(status);
        ai.immediateDMATransfer.doneSink = nullptr;
    }
    // This primitive delivers each sample as a 32-bit word. Ten scans of two inputs give 80 bytes,
    // thus 20 words, which are narrowed to 16 bits on return.
    std::vector<i16> read(u32 scans, tStatus2& status) override
    {
        std::vector<i32> words(scans * getScanSize());
        u32 bytes = 0;
        ai.immediateDMATransfer.readScans(words.data(), scans, status, bytes, kTimeout, kMilliseconds);
        return {words.begin(), words.begin() + bytes / sizeof(i32)};
    }
    // Ends the run with an empty reason, so the waiting read returns without an error.
    void cancel(tStatus2& status) override { ai.immediateDMATransfer.finishRun({}, status); }
};

// A loop that waits for each sample clock and then reads its scan.
template <i32 polls> struct tClockWay : tImmediateWay<nQVUJP100::kPoll> {
    using tImmediateWay::tImmediateWay;
    // This primitive is committed here and not by the subsystem, so the polling choice must be set
    // before.
    void link(tStatus2& status) override
    {
        tImmediateWay::link(status);
        ai.wfnscPrimitive.parameters.polling = polls;
        ai.wfnscPrimitive.setTimeout(kTimeout, status);
        ai.wfnscPrimitive.commit(status);
    }
    void arm(tStatus2& status) override
    {
        tImmediateWay::arm(status);
        ai.wfnscPrimitive.arm(status);
    }
    void unlink(tStatus2& status) override
    {
        ai.wfnscPrimitive.uncommit(status);
        tImmediateWay::unlink(status);
    }
    // Takes one scan for each clock. It stops at an error or an empty read and returns the scans
    // it has until then.
    std::vector<i16> read(u32 scans, tStatus2& status) override
    {
        std::vector<i16> samples;
        for (u32 scan = 0; scan < scans && status.code == 0; ++scan) {
            ai.wfnscPrimitive.waitForNextSampleClock(status);
            const std::vector<i16> one = tImmediateWay::read(1, status);
            if (one.empty()) break;
            samples.insert(samples.end(), one.begin(), one.end());
        }
        return samples;
    }
    // The reader may be waiting for the clock or for the samples, so both waits are aborted.
    void cancel(tStatus2& status) override
    {
        ai.wfnscPrimitive.abortWait();
        tImmediateWay::cancel(status);
    }
};
