// Analog-output tasks: supervisors of single parts, and a waveform out of the task's buffer.
//
//     tWaveformTask task(nQVUJP100::kAOByDMA, 1000, false); // 1000 sample sets, once
//     task.deploy();
//     task.commit();
//     task.write(task.stream, 1000, makeWaveform(1000).data());
//     task.start();
#pragma once

#include "platform/qvgrop/bufferStreams.h"
#include "platform/qvgrop/dmaStreams.h"
#include "source/qvtarvp/ao/tBaseAOTimingControllerPrimitive.h"
#include "source/qvtarvp/ao/tBaseAO_FIFOPrimitive.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/ao/settings.h"
#include "source/qvtarvr/ao/tAO_DACSettings.h"
#include "source/qvtarvr/ao/tAO_DACTransferSettings.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tTask.h"

#include <numeric>

using enum nQVDOSK100::tActionCode;

// Assembles analog-output tasks from DACs, a timing engine and a FIFO, and links them to a buffer
// for whole waveforms. Written samples enter the stream and its buffer; the FIFO draws on the part
// named by fifo.sourceKey, which is the DMA coordinator or the buffer itself. The settings of
// timing and FIFO are fields that are filled in before the call that adds them.
inline constexpr u64 kUpdate = 10 * tDrivenBoard::kMicrosecond;

inline i16 getSample(u32 index)
{
    // A ramp in steps of 7 that wraps within the range of i16: index 0 gives -30000, 8571 gives
    // 29997 and 8572 starts over at -29996.
    return static_cast<i16>(index * 7 % 60000 - 30000);
}
// The samples of a set lie next to each other: with 2 channels, channel 1 of set 3 is index 7,
// which is -29951.
inline std::vector<i16> makeWaveform(u32 sets, u32 channels = 2)
{
    std::vector<i16> samples(channels * sets);
    for (u32 i = 0; i < samples.size(); ++i) samples[i] = getSample(i);
    return samples;
}

struct tOutputTask : tTask {
    u32 addDAC(i32 channel)
    {
        nQVUJR100::tAO_DACSettings settings;
        settings.identifier = {kDevice, nPrimitiveName::AO_DAC, channel};
        return add(settings, "nQVUJR100::tBaseAO_DACSupervisor");
    }
    u32 addTiming()
    {
        timing.identifier = {kDevice, nPrimitiveName::AOTiming, 0};
        // Overwrites any period set before, while the other timing fields keep what the caller put
        // there.
        timing.period = 200;
        return add(timing, "nQVUJR100::tBaseAOTimingControllerSupervisor");
    }
    // The source, DMA channel and total have to be in the settings before this call, which fills
    // in only the rest.
    u32 addFIFO(nQVUJP100::tAOTransferMode mode, u32 channels = 2)
    {
        fifo.identifier = {kDevice, nPrimitiveName::AO_FIFO, 0};
        fifo.transferMode = mode;
        fifo.channels.resize(channels);
        std::iota(fifo.channels.begin(), fifo.channels.end(), 0);
        fifo.conditionMode = 2;
        return add(fifo, "nQVUJR100::tBaseAO_FIFOSupervisor");
    }
    u32 write(u32 stream, u32 sets, const void* samples, const u16* mask = nullptr)
    {
        return find<nQVPIRK100::iOutputStreamPrimitiveSupervisor>(stream).getOutputStream(status)->write(
            sets, 1000, samples, mask, status);
    }

    nQVUJR100::tAOTimingControllerSettings timing;
    nQVUJR100::tAO_FIFOSettings fifo;
};

// A waveform out of the task's buffer.
struct tWaveformTask : tOutputTask {
    // Leaves deploy() to the caller, who can still add parts before it.
    tWaveformTask(nQVUJP100::tAOTransferMode mode, u32 sets, bool isEndless, u32 channels = 2)
    {
        // One set holds a sample for each channel: 2 channels make 4 bytes.
        const u32 setBytes = channels * sizeof(i16);
        for (u32 channel = 0; channel < channels; ++channel) dacs.push_back(addDAC(channel));
        timing.sampleMode = isEndless;
        timing.firstPassSamples = sets;
        timing.passCount = 1;
        engine = addTiming();

        nQVGRORL100::tBufferOutputStreamKernelModeSettings buffer;
        // The FIFO's source for now; with DMA the coordinator takes its place below.
        const u32 bufferID = fifo.sourceKey = add(buffer, buffer.getSupervisorClassName());
        nQVGRORL100::tBufferOutputStreamUserModeSettings writer;
        writer.setKernelPrimitiveID(bufferID);
        writer.setMainBufferSizeInSampleAggregates(sets);
        writer.setSampleAggregateSizeInBytes(setBytes);
        // An endless task has to repeat the buffer's content, as the buffer holds just the given
        // number of sets.
        writer.setIsRegenerationFromMainBufferAllowed(isEndless);
        stream = add(writer, writer.getSupervisorClassName());

        if (mode == nQVUJP100::kAOByDMA) {
            nQVGRODR100::tDMATapPrimitiveSettings tap;
            tap.setDeviceGUID(kDevice);
            fifo.dmaChannelKey = add(tap, tap.getSupervisorClassName());
            nQVGRODR100::tDMATransferCoordinatorPrimitiveSettingsEx transfer;
            transfer.setDeviceGUID(kDevice);
            transfer.setRuntimeDMATapPrimitiveID(fifo.dmaChannelKey);
            transfer.setRuntimeBufferStreamKernelModePrimitiveID(bufferID);
            transfer.setSampleAggregateSizeInBytes(setBytes);
            transfer.setTotalSampleAggregatesToTransfer(sets);
            transfer.setIsContinuous(isEndless);
            coordinator = fifo.sourceKey = add(transfer, transfer.getSupervisorClassName());
        }
        // Counts single samples, not sets: 2 channels of 1000 sets make 2000. Widening to u64
        // first keeps the product from overflowing.
        fifo.totalSamples = isEndless ? ~0ull : u64{channels} * sets;
        fifoID = addFIFO(mode, channels);
    }

    void commit()
    {
        for (const u32 dac : dacs) control({{dac, kCommit}});
        control({{stream, kCommit}, {fifoID, kCommit}, {engine, kCommit}});
    }
    void start()
    {
        getActions().reset();
        // 0 means that there is no coordinator, because the transfer is not by DMA.
        if (coordinator) control({{coordinator, kStart}});
        // The engine starts last, when the FIFO and its source are already running.
        control({{fifoID, kArm}, {fifoID, kStart}, {engine, kStart}});
    }
    void stop()
    {
        // The engine goes first, so that updates end before their supply of samples does.
        control({{engine, kStop}, {fifoID, kStop}, {fifoID, kDisarm}});
        if (coordinator) control({{coordinator, kStop}});
        control({{stream, kStop}});
    }
    void uncommit()
    {
        // Runs against the order of commit(), with the DACs last. The stream gets no action here.
        control({{engine, kUncommit}, {fifoID, kUncommit}});
        for (const u32 dac : dacs) control({{dac, kUncommit}});
    }

    std::vector<u32> dacs;
    u32 engine, stream, fifoID, coordinator = 0;
};
