// A simulated board with the analog-input primitives over it. Input c carries c + 1 V, at +-10 V:
//
//     tAnalogInputBench bench;
//     bench.configure(kDMATransfer, {0, 3}, 100); // 100 scans of two inputs, 10000 a second
//     bench.ai.commit(bench.status); ...
//
// The records may be changed after configure; apply hands them over.
#pragma once

#include "source/qvtarvp/dravik/zevra/ai/tAISubsystem.h"
#include "tests/support/tOpenedBoard.h"

#include <cmath>
#include <vector>

struct tAnalogInputBench : tOpenedBoard {
    static constexpr u32 kEndless = 0; // scans of a continuous acquisition
    static constexpr u64 kScanPeriod = 100 * kMicrosecond;

    explicit tAnalogInputBench(const tModel& model = kModelQ318) : tOpenedBoard(model)
    {
        for (u32 channel = 0; channel < 16; ++channel) board.setInput(channel, channel + 1.0);
        EXPECT_EQ(status.code, 0);
    }

    // Scans of the inputs against ground, each 100 us; conversions 10 us apart.
    void configure(nQVUJP100::tAITransferMechanism mechanism, const std::vector<i32>& inputs, u32 scans)
    {
        frontEnd.scanList.clear();
        for (const i32 input : inputs) {
            nQVUJP100::tAIScanEntry& entry = frontEnd.scanList.emplace_back();
            entry.positiveInput = input;
            entry.negativeInput = 257;
        }
        frontEnd.scanList.back().lastOfGroup = 1;

        timing.timing = {.timingMode = nQVUJP100::kSampleClocked,
                         .conversionDelay = 20, // ticks of 50 ns
                         .conversionDivisor = 200,
                         .startDelay = 2000,
                         .sampleClockDivisor = 2000,
                         .acquisitionMode = scans == kEndless ? nQVUJP100::kContinuousAcquisition
                                                              : nQVUJP100::kFiniteAcquisition,
                         .posttriggerSamples = scans};
        timing.applyTriggers = 1;
        timing.triggers = {};
        timing.triggers.fastConvertTimebase = 1; // conversions count ticks of 20 MHz,
        timing.triggers.scanEnd.source = 19;     // and a scan ends with the entry marked last
        subsystem.transferMechanism = mechanism;
        apply();
    }

    void apply()
    {
        ai.configure(subsystem, status);
        ai.scanningFrontEnd.configure(frontEnd, status);
        ai.timingController.configure(timing, status);
        ai.deviceFIFO.configure(fifo, status);
        EXPECT_EQ(status.code, 0);
    }

    // What is in the FIFO now.
    std::vector<i16> readFIFO()
    {
        std::vector<i16> samples;
        i16 sample = 0;
        while (!ai.deviceFIFO.isFIFOEmpty(status) && ai.deviceFIFO.readSample(&sample, status))
            samples.push_back(sample);
        return samples;
    }

    i16 codeOf(i32 input) const { return static_cast<i16>(std::lround((input + 1) / 10.0 * 32768)); }

    nQVUJP100::tAISubsystem ai{*record.ai, bus, info, status};

    nQVUJP100::tAISubsystemRuntimeData subsystem;
    nQVUJP100::tAIScanningFrontEndRuntimeData frontEnd;
    nQVUJP100::tAITimingControllerRuntimeData timing;
    nQVUJP100::tAIDeviceFIFORuntimeData fifo;
};
