// A user's analog-input task:
//
//     tDrivenBoard bench(kModelQ318);
//     tInputTask task(u"Dev1/ai0:1");
//     task.setRange({u"Dev1/ai1"}, 0.2);
//     task.setClock(kFinite, 1000, 50);
#pragma once

#include "platform/qvbevfp/attributeIDs.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tUserTask.h"

using namespace nQVBEVA100;

// Adds to a user's task the settings that analog-input tests make most, for its channels and its
// clock. Each goes through expectGood, which records a failure on a negative code, lets warnings
// pass and does not end the test.
struct tInputTask : tUserTask {
    explicit tInputTask(const tWString& channels) : tUserTask(channels, kAnalogInputChannel) {}

    // 0 as rate or count: as it is.
    void setClock(i32 acquisition, double rate = 0, u64 count = 0)
    {
        // Makes a task that was on demand a clocked one, even if only the acquisition type is
        // wanted.
        expectGood(setTiming(kSampleTimingType, kSampleClock));
        expectGood(setTiming(kAcquisitionType, acquisition));
        if (rate > 0) expectGood(setTiming(kSampleRate, rate));
        if (count) expectGood(setTiming(kSamplesPerChannel, count));
    }
    void setMechanism(i32 mechanism) { expectGood(setChannel(kAITransferMechanism, mechanism)); }
    void setRange(const std::vector<tWString>& channels, double volts) // no names: all
    {
        // Between the two calls old and new limits are mixed, such as -0.2 to 10 V, which is still
        // not an empty range.
        expectGood(setChannel(kMinimum, -volts, channels));
        expectGood(setChannel(kMaximum, volts, channels));
    }
    void expectGood(i32 code) { EXPECT_GE(code, 0) << report(); }
};
