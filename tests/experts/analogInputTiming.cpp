// What the timing engine of analog input is told, by rates and channels.
#include "includes/qvhavr/createAs.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/ai/tAIConversionLevelTimingExpert.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tKeepingTask.h"

#include <gtest/gtest.h>

using namespace nQVBEVA100;

namespace {
struct tTimingOfInput {
    explicit tTimingOfInput(const tModel& model) : board(model)
    {
        const tDeviceCapabilityRecord* const record = findCapabilityRecord(model.productID, status.code);
        terminals.reset(nQVWEV220::tTerminalUtilitiesFactory::createTerminalUtilities(0, {}, status));
        expert = createAs<nQVUJX100::tAITimingExpert>(record->ai->classes->timingExpert, status);
        expert->initializeAnalogInput(
            {&task, std::make_shared<tHolqObject>(), terminals.get(), kDevice, record}, status);
        set(4935, kSampleClock);
        set(4864, kFinite);
    }
    template <class T> void set(i32 id, const T& value)
    {
        status.clear();
        auto* const attribute =
            castToAttributeChecked<tAttribute<T>>(expert->getAttribute(id, status), status);
        if (attribute) attribute->setValue(nQVJUV200::kSetByUser, value, status);
        EXPECT_EQ(status.code, 0) << id;
    }
    template <class T> T get(i32 id)
    {
        tStatus2 scratch;
        return castToAttribute<tAttribute<T>>(expert->getAttribute(id, scratch))->getCoercedValue(scratch);
    }
    i32 verify(u32 channels = 1)
    {
        status.clear();
        result = expert->verifySampleTiming({.channelCount = channels}, status);
        expert->commitSettings(false, false, status);
        if (task.settings) engine = task.settings->runtimeData.timing;
        return status.code;
    }

    tDrivenBoard board;
    tKeepingTask<nQVUJR100::tAITimingControllerSettings> task;
    std::unique_ptr<nQVWEV220::iTerminalUtilities> terminals;
    std::unique_ptr<nQVUJX100::tAITimingExpert> expert;
    nQVUJX100::tScanTiming result;
    nQVUJP100::tAITimingRecord engine; // what it is told
    tStatus2 status;
};
}

TEST(AnalogInputTiming, CountsTicksOfItsTimebases)
{
    struct tCase {
        double rate;
        u32 channels, sampleDivisor, convertDivisor;
        i32 code;
    };
    constexpr tCase kCases[] = {
        {1000.0, 1, 20000, 280, 0},    {1000.0, 4, 20000, 280, 0},
        {10.0, 1, 2000000, 280, 0},    {0.001, 1, 100000000, 280, 0}, // of the 100 kHz timebase
        {100000.0, 2, 200, 100, 0},                                   // the conversions close up
        {500000.0, 1, 40, 40, 200012},                                // faster than the converter
    };
    tTimingOfInput timing(kModelQ307);
    for (const tCase& row : kCases) {
        timing.set(4932, row.rate);
        for (int run = 0; run < 2; ++run) { // the second verification finds the same
            EXPECT_EQ(timing.verify(row.channels), row.code) << row.rate << ' ' << timing.status.getLine();
            EXPECT_EQ(timing.engine.sampleClockDivisor, row.sampleDivisor) << row.rate;
            EXPECT_EQ(timing.engine.conversionDivisor, row.convertDivisor) << row.rate;
        }
    }
    EXPECT_EQ(timing.engine.conversionDelay, 3u);
    EXPECT_EQ(timing.engine.startDelay, 2u);
    EXPECT_EQ(timing.engine.posttriggerSamples, 1000u);
    EXPECT_EQ(timing.get<i32>(4921), k20MHzTimebase);
}
