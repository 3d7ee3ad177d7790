// A board with a user's task on its analog outputs.
#pragma once

#include "platform/qvbevfp/attributeIDs.h"
#include "tests/support/modelOf.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tUserTask.h"

#include <cmath>
#include <numbers>

class tOutputBench : public tDrivenBoard {
public:
    explicit tOutputBench(const tModel& model) : tDrivenBoard(model), model(model)
    {
        if (model.ao == tModel::kAmperes) low = 0.0, high = 0.02;
        if (model.ao == tModel::kPWM) low = -5.0, high = 5.0;
        tolerance = (high - low) / 32768;
    }

    // A task on the first outputs, with limits that take the whole range.
    std::unique_ptr<tUserTask> makeTask(u32 channelCount)
    {
        const std::u16string names =
            u"Dev1/ao0:" + std::u16string(1, static_cast<char16_t>(u'0' + channelCount - 1));
        auto task = std::make_unique<tUserTask>(names, nQVBEVA100::kAnalogOutputChannel);
        EXPECT_EQ(task->setChannel(nQVBEVA100::kHighLimit, high), 0) << task->report();
        EXPECT_EQ(task->setChannel(nQVBEVA100::kLowLimit, low), 0) << task->report();
        return task;
    }
    std::unique_ptr<tUserTask> makeClockedTask(u32 channelCount, i32 acquisition, double rate, u64 samples)
    {
        auto task = makeTask(channelCount);
        EXPECT_EQ(task->setTiming(nQVBEVA100::kSampleTimingType, nQVBEVA100::kSampleClock), 0);
        EXPECT_EQ(task->setTiming(nQVBEVA100::kAcquisitionType, acquisition), 0);
        EXPECT_EQ(task->setTiming(nQVBEVA100::kSampleRate, rate), 0);
        EXPECT_EQ(task->setTiming(nQVBEVA100::kSamplesPerChannel, samples), 0);
        return task;
    }

    // One period of a sine on the first channel, later ones each a quarter further. By scan.
    std::vector<double> makeSine(u32 scans, u32 channelCount) const
    {
        std::vector<double> values;
        for (u32 i = 0; i < scans; ++i)
            for (u32 channel = 0; channel < channelCount; ++channel) {
                const double phase = double(i) / scans + 0.25 * channel;
                values.push_back((high + low) / 2 +
                                 0.49 * (high - low) * std::sin(2 * std::numbers::pi * phase));
            }
        return values;
    }

    // The updates from `first` on show the waveform, again and again.
    void expectWaveform(const std::vector<double>& values, u32 channelCount, std::size_t updates,
                        std::size_t first = 0) const
    {
        ASSERT_GE(board.outputs.size(), first + updates);
        const std::size_t scans = values.size() / channelCount;
        for (std::size_t i = 0; i < updates; ++i)
            for (u32 channel = 0; channel < channelCount; ++channel)
                ASSERT_NEAR(board.outputs[first + i].values[channel],
                            values[i % scans * channelCount + channel], tolerance)
                    << "update " << i << ", channel " << channel;
    }
    // Nanoseconds between the last two updates.
    u64 getUpdatePeriod() const
    {
        const auto& outputs = board.outputs;
        return outputs.size() < 2 ? 0 : outputs.back().time - outputs[outputs.size() - 2].time;
    }

    const tModel model;
    double low = -10.0, high = 10.0, tolerance;
};
