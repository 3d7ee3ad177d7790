// A task as a user of the framework has it: channels by name, attributes, scaled values. The module's experts
// do the rest.
//
//     tDrivenBoard board(kModelQ318); // "Dev1"
//     tUserTask task(u"Dev1/ai0:1", nQVBEVA100::kAnalogInputChannel);
//     task.setTiming(kSampleRate, 1000.0);   // all setters and getters go by the attribute's id
//     task.setTiming(kSamplesPerChannel, u64{10});
//     ASSERT_EQ(task.start(), 0) << task.report();
//     EXPECT_NEAR(task.read(10)[1], 2.5, 1e-3); // scan 0, second channel
//
// Each call has a status of its own, answers its code, and leaves it in `status`.
#pragma once

#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvbevfp/userAttributes.h"
#include "platform/qvkwalp/statusText.h"

#include <gtest/gtest.h>

class tUserTask {
public:
    tUserTask() = default;
    tUserTask(const tWString& channels, i32 channelType)
    {
        EXPECT_EQ(create(channels, channelType), 0) << report();
    }

    i32 create(const tWString& channels, i32 channelType)
    {
        return call([&] {
            std::vector<tWString> created;
            task.createChannels(channels, channelType, created, status);
            channelCount += created.size();
        });
    }

    template <class T> i32 setTiming(i32 id, const T& value)
    {
        return call([&] { nQVTEQ100::setTiming(task, id, value, status); });
    }
    template <class T> i32 setChannel(i32 id, const T& value, const std::vector<tWString>& channels = {})
    {
        return call([&] { nQVTEQ100::setChannels(task, id, value, channels, status); });
    }
    template <class T> i32 setDevice(i32 id, const T& value)
    {
        return call([&] { nQVTEQ100::setDevice(task, id, value, status); });
    }

    // The coerced values: what the board does. Verify first.
    template <class T> T getTiming(i32 id)
    {
        status.clear();
        return nQVTEQ100::getTiming<T>(task, id, status);
    }
    template <class T> T getChannel(i32 id, const tWString& channel)
    {
        status.clear();
        return nQVTEQ100::getChannel<T>(task, id, channel, status);
    }
    template <class T> T getDevice(i32 id)
    {
        status.clear();
        return nQVTEQ100::getDevice<T>(task, id, status);
    }

    i32 verify()
    {
        return call([&] { task.verify(status); });
    }
    i32 verifyAgain() // although nothing has changed
    {
        return call([&] {
            task.setNotVerified(status);
            task.verify(status);
        });
    }
    i32 commit()
    {
        return call([&] { task.commit(status); });
    }
    i32 start()
    {
        return call([&] { task.start(status); });
    }
    i32 stop()
    {
        return call([&] { task.stop(status); });
    }
    i32 uncommit()
    {
        return call([&] { task.uncommit(status); });
    }
    i32 waitUntilDone(u32 timeoutMs = 10000)
    {
        return call([&] { task.waitUntilDone(timeoutMs, status); });
    }

    // By scan, channels in order of creation; shorter than asked after an error.
    std::vector<double> read(u32 scans, u32 timeoutMs = 10000)
    {
        std::vector<double> values(scans * channelCount);
        call([&] { values.resize(task.readScaled(values.data(), scans, timeoutMs, status) * channelCount); });
        return values;
    }
    i32 write(const std::vector<double>& values, u32 timeoutMs = 10000)
    {
        return call([&] {
            const u32 scans = static_cast<u32>(values.size() / std::max<std::size_t>(channelCount, 1));
            const u32 written = task.writeScaled(values.data(), scans, timeoutMs, status);
            EXPECT_TRUE(written == scans || status.code);
        });
    }

    // The last error in words.
    std::string report() const { return nSimulation::toText(status); }

    nQVTEQ100::tTask task;
    tStatus2 status; // of the last call

private:
    i32 call(auto&& work)
    {
        status.clear();
        work();
        return status.code;
    }
    std::size_t channelCount = 0;
};
