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

#include "includes/qvwolt/genericAttributes.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvbevfp/tTask.h"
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
        return call([&] {
            std::vector<iAttribute*> found;
            task.getTimingAttributes(id, found, status);
            for (iAttribute* attribute : found) set(attribute, value);
        });
    }
    template <class T> i32 setChannel(i32 id, const T& value, const std::vector<tWString>& channels = {})
    {
        return call([&] { nQVWOLT100::setChannelAttributeValue(&task, channels, id, value, status); });
    }
    template <class T> i32 setDevice(i32 id, const T& value)
    {
        return call([&] { set(task.getDeviceAttribute(id, status), value); });
    }

    // The coerced values: what the board does. Verify first.
    template <class T> T getTiming(i32 id)
    {
        std::vector<iAttribute*> found;
        call([&] { task.getTimingAttributes(id, found, status); });
        return get<T>(found.empty() ? nullptr : found[0]);
    }
    template <class T> T getChannel(i32 id, const tWString& channel)
    {
        std::vector<iAttribute*> found;
        std::vector<iAttributeTransaction*> transactions;
        call([&] { task.getChannelAttributes(id, {channel}, found, transactions, status); });
        return get<T>(found.empty() ? nullptr : found[0]);
    }
    template <class T> T getDevice(i32 id)
    {
        iAttribute* found = nullptr;
        call([&] { found = task.getDeviceAttribute(id, status); });
        return get<T>(found);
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
    template <class T> T get(iAttribute* attribute)
    {
        if constexpr (std::is_same_v<T, tWString>)
            if (auto* const name = castToAttribute<tNameAttribute>(attribute))
                return name->getCoercedValue(status);
        auto* const typed = castToAttributeChecked<tAttribute<T>>(attribute, status);
        return typed ? typed->getCoercedValue(status) : T{};
    }

    template <class T> void set(iAttribute* attribute, const T& value)
    {
        u32 isChanged = 0;
        tNameAttribute* name = nullptr;
        if constexpr (std::is_same_v<T, tWString>) {
            name = castToAttribute<tNameAttribute>(attribute);
            if (name) isChanged = setName(*name, value);
        }
        if (!name) isChanged = nQVWOLT100::setByUser(attribute, value, status);
        if (isChanged) task.setNotVerified(status);
    }

    // Names of terminals and channels may have an observer, which can refuse them.
    u32 setName(tNameAttribute& attribute, const tWString& value)
    {
        using tObservable =
            tAttributeObservable<tWString, nQVJUV200::tChannelNameAttributeSerializationStrategy>;
        auto* const observable = castToAttribute<tObservable>(&attribute);
        if (!observable || !observable->observer)
            return attribute.setValue(nQVJUV200::kSetByUser, value, status);
        const tObservable previous = *observable;
        const u32 isChanged = observable->_setValue(nQVJUV200::kSetByUser, value, status);
        if (status.code >= 0) observable->observer->onAttributeChanged(&previous, observable, status);
        if (status.code >= 0) return isChanged;
        dropped([&](tStatus2& scratch) { observable->restoreFrom(previous, scratch); });
        return 0;
    }

    std::size_t channelCount = 0;
};
