// A board that plays waveforms out of a stream buffer, and keeps what left it.
#pragma once

#include "platform/qvgrop/tDMATransferCoordinator.h"
#include "source/qvtarvp/ao/iAOStreamAdapter.h"
#include "source/qvtarvp/dravik/ao/tDravikAOSubsystem.h"
#include "source/qvtarvp/iDoneObserver.h"
#include "tests/support/tOpenedBoard.h"

#include <cmath>

// Plays a computed waveform through the simulated board's outputs and compares every recorded
// update with it. Samples go from a stream buffer through tBufferSource into the output FIFO, and
// the timing controller clocks them out. tWaveformBench connects these parts in its constructor; a
// test then fills the buffer, chooses a finite or endless run, and calls commit() and start() in
// that order. The source also notes how far the outputs had come when each kind of end was told,
// so that tests can check the order of events.
constexpr u64 kMicrosecond = tOpenedBoard::kMicrosecond, kMillisecond = tOpenedBoard::kMillisecond;

struct tOutputBoard : tOpenedBoard {
    explicit tOutputBoard(const tModel& model) : tOpenedBoard(model, calibratedEEPROM(model))
    {
        EXPECT_EQ(status.code, 0);
        // expectWaveform() and the counts in tBufferSource read board.outputs, so recording must
        // be on before anything plays.
        board.recordsOutputs = true;
    }

    nQVUJP100::tDravikAOSubsystem outputs{record, bus, info, status};
};

// Takes samples out of the buffer, as the run-time's supervisor does, and notes when the ends are told.
class tBufferSource : public nQVUJP100::iAOStreamAdapter,
                      public nQVUJP100::iDoneObserver,
                      nQVHOLQL100::iWriteable<u8> {
public:
    tBufferSource(nQVUJP100::tBaseAO_FIFOPrimitive& fifo, const tSimulatedBoard& board)
        : fifo(fifo), board(board)
    {
    }
    u32 transfer(u32 count, tStatus2& status) override
    {
        // Counts are samples here but bytes in the buffer, two to a sample. The buffer calls back
        // write(), which reports only what the FIFO accepted: 3 samples of 8 make 6 bytes.
        const u32 given = buffer.readInto(this, 2 * count, status) / 2;
        taken += given;
        return given;
    }
    u32 transferOne(tStatus2& status) override { return transfer(1, status); }
    u32 forward(const tStatus2& reason, tStatus2& status) override
    {
        reasons.push_back(reason);
        // Noted before the end is passed on, so it shows what had left the board at that moment.
        updatesAtEnd = board.outputs.size();
        return buffer.endOfTransfer(reason, status);
    }
    u32 query() override { return 0; }

    void notifyDone(const tStatus2&, tStatus2&) override {}
    void signalDone() override
    {
        ++doneCount;
        // If this is 0 after the end was signalled, the signal came before any forwarded reason.
        reasonsWhenDone = reasons.size();
        updatesWhenDone = board.outputs.size();
    }

    nQVGRORL100::tStreamBuffer buffer;
    std::vector<tStatus2> reasons;
    u32 doneCount = 0, taken = 0; // taken: samples
    std::size_t updatesAtEnd = 0, updatesWhenDone = 0, reasonsWhenDone = 0;

private:
    u32 write(const u8* bytes, u32 count, tStatus2& status) override
    {
        return 2 * fifo.writeSamples(reinterpret_cast<const i16*>(bytes), count / 2, status);
    }

    nQVUJP100::tBaseAO_FIFOPrimitive& fifo;
    const tSimulatedBoard& board;
};

// Two channels, an update each 10 us. The second output gets the first sample of each set.
struct tWaveformBench : tOutputBoard {
    static constexpr u64 kUpdate = 10 * kMicrosecond;
    static constexpr u32 kSetBytes = 4;
    // The FIFO gets the channels in this order, and expectWaveform() uses it to find the output
    // that belongs to each place in a set.
    static constexpr u32 kOrder[] = {1, 0};

    tWaveformBench() : tOutputBoard(kModelQ318)
    {
        fifo.setChannels(kOrder, status);
        fifo.setDataSource(&source);
        fifo.setDMAChannel(dmaChannel);
        fifo.setConditionMode(2);
        timing.setDoneObserver(&source);
        // Must match kUpdate: 200 ticks in 10 us are 50 ns each.
        timing.configuration.period = 200;
    }
    ~tWaveformBench()
    {
        // Users go before what they use: first the clock, then the FIFO, then the transfer, and
        // the channel is released last.
        timing.uncommit(status);
        fifo.uncommit(status);
        coordinator.stop(status);
        strategy.releaseChannel(dmaChannel, status);
    }

    // Runs from -30000 to 29999, which fits an i16, and repeats after 60000 samples. Neighbours
    // differ by 7, so a lost or swapped sample shows.
    static i16 getSample(u64 index) { return static_cast<i16>(index * 7 % 60000 - 30000); }

    // Sets of samples that continue the waveform.
    void fill(u32 sets)
    {
        std::vector<i16> samples(2 * sets);
        // filled carries on between calls: after fill(2) has written samples 0 to 3, the next call
        // begins with sample 4.
        for (i16& sample : samples) sample = getSample(filled++);
        EXPECT_EQ(source.buffer.write(reinterpret_cast<const u8*>(samples.data()), kSetBytes * sets, status),
                  kSetBytes * sets);
    }
    void setFinite(u32 sets, u32 samplesOfWaveform)
    {
        // The timing controller counts sets, the FIFO single samples, so a waveform of 100 sets
        // has 200 samples.
        timing.configuration.firstPassSamples = sets;
        timing.configuration.passCount = 1;
        fifo.setTotalSamples(samplesOfWaveform);
    }
    void setEndless()
    {
        timing.configuration.sampleMode = nQVUJP100::kAOContinuous;
        fifo.setTotalSamples(~0ull);
    }

    void commit()
    {
        fifo.commit(status);
        timing.commit(status);
    }
    void start()
    {
        // The FIFO starts before the timing controller, so that it is ready when the first update
        // asks for data.
        fifo.arm(status);
        fifo.start(status);
        timing.arm(status);
        timing.start(status);
    }

    // Every set that left the board, in order; the waveform starts anew after `period` sets.
    void expectWaveform(u32 sets, u64 period = ~0ull) const
    {
        // Later updates may exist and are not looked at.
        ASSERT_GE(board.outputs.size(), sets);
        for (u32 i = 0; i < sets; ++i)
            for (u32 place = 0; place < 2; ++place)
                ASSERT_EQ(std::lround(board.outputs[i].values[kOrder[place]] * 3200),
                          getSample(i % period * 2 + place))
                    << "set " << i;
    }

    nQVUJP100::tBaseAO_FIFOPrimitive& fifo = *outputs.fifo;
    nQVUJP100::tBaseAOTimingControllerPrimitive& timing = *outputs.timingController;
    tBufferSource source{fifo, board};
    nQVGRODR100::tVUNDMAReservationStrategy strategy{kKey, status};
    nQVGRODR100::tDMAChannel* dmaChannel = strategy.reserveChannel(status);
    // Needs the reserved channel and the source's buffer, so it is declared after both.
    nQVGRODR100::tDMATransferCoordinator coordinator{bus.getPlatformBus(), *dmaChannel, source.buffer, 1};
    u64 filled = 0; // samples
};
