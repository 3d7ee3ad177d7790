// What the timing engine of analog output is told, by rates and counts.
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/ao/tAOTimingExpert.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tKeepingTask.h"

using namespace nQVBEVA100;

namespace {
// Drives the timing expert of analog output directly, with a board, a task that keeps the settings
// it is handed, and no user task around them. The constructor looks up the capability record by
// the model's product ID and initializes the expert with it. A test then sets attributes, calls
// verify(), and looks at its code, at task.settings, or at coerced values through get().
// Attributes persist between verifications, so a test has to withdraw one wish before it can try
// the next on its own.
struct tOutputTiming {
    explicit tOutputTiming(const tModel& model = kModelQ318) : board(model)
    {
        const tDeviceCapabilityRecord* const record = findCapabilityRecord(model.productID, status.code);
        terminals.reset(nQVWEV220::tTerminalUtilitiesFactory::createTerminalUtilities(0, {}, status));
        expert.initializeAnalogOutput(
            {&task, std::make_shared<tHolqObject>(), terminals.get(), kDevice, record}, status);
        EXPECT_EQ(status.code, 0) << status.getFile() << ' ' << status.getLine();
    }
    template <class T> void set(i32 id, const T& value)
    {
        // A refused verification leaves its code in the shared status. It must go first, or the
        // expectation below would blame this attribute for it.
        status.clear();
        auto* const attribute =
            castToAttributeChecked<tAttribute<T>>(expert.getAttribute(id, status), status);
        // The expert need not offer an attribute: the last test finds no kSampleRate on one model.
        // The check avoids a null dereference in that case.
        if (attribute) attribute->setValue(nQVJUV200::kSetByUser, value, status);
        EXPECT_EQ(status.code, 0) << id;
    }
    // Reads with a status of its own, so the code of the last verify() stays as it was. There is
    // no null check here: ask only for attributes that the expert offers.
    template <class T> T get(i32 id)
    {
        tStatus2 scratch;
        return castToAttribute<tAttribute<T>>(expert.getAttribute(id, scratch))->getCoercedValue(scratch);
    }
    // Zero bufferSamples stands for a task without a buffer, which the expert judges differently:
    // see the refused counts below.
    i32 verify(u32 bufferSamples = 1000)
    {
        status.clear();
        expert.verifyTiming(bufferSamples, status);
        return status.code;
    }

    tDrivenBoard board;
    tKeepingTask<nQVUJR100::tAOTimingControllerSettings> task;
    std::unique_ptr<nQVWEV220::iTerminalUtilities> terminals;
    nQVUJX100::tAOTimingExpert expert;
    tStatus2 status;
};

// The engine counts in 32 bits.
TEST(OutputTiming, SplitsLongWaveformsIntoPasses)
{
    constexpr u32 kPass = 0xFFFFFFFF;
    // In each row, first + (passes - 1) * later gives the samples. The remainder goes into the
    // first pass and full passes follow: kPass + 1 samples are 1, then kPass. A single pass leaves
    // later at 0.
    constexpr struct {
        u64 samples;
        u32 first, later, passes;
    } kCases[] = {
        {2, 2, 0, 1},
        {kPass, kPass, 0, 1},
        {u64{kPass} + 1, 1, kPass, 2},
        {u64{kPass} * 2, kPass, kPass, 2},
        {u64{kPass} * kPass - 1, kPass - 1, kPass, kPass},
    };
    tOutputTiming timing;
    timing.set(kSampleTimingType, kSampleClock);
    timing.set(kAcquisitionType, kFinite);
    for (const auto& row : kCases) {
        timing.set(kSamplesPerChannel, row.samples);
        ASSERT_EQ(timing.verify(), 0) << row.samples;
        EXPECT_EQ(timing.task.settings->firstPassSamples, row.first) << row.samples;
        EXPECT_EQ(timing.task.settings->laterPassSamples, row.later) << row.samples;
        EXPECT_EQ(timing.task.settings->passCount, row.passes) << row.samples;
    }
    // One below and one above the accepted range, whose ends are the first and last rows of the
    // table. Widening the first factor to u64 keeps the product from wrapping.
    for (const u64 refused : {u64{1}, u64{kPass} * kPass}) {
        timing.set(kSamplesPerChannel, refused);
        EXPECT_EQ(timing.verify(), -200077) << refused;
        EXPECT_EQ(timing.verify(0), 0) << "without a buffer nobody counts";
    }
}

TEST(OutputTiming, FindsTheNearestRate)
{
    // The divisor is the timebase over the wanted rate, rounded: 2e7 / 3000 = 6666.67 becomes
    // 6667, and 30.5 goes up to 31. At 0.001 Hz, 20 MHz would need 2e10, more than 32 bits hold,
    // so 100 kHz serves with 1e8. The positive code for 2e6 is a warning: divisor and rate are
    // still set, though above the maximum.
    constexpr struct {
        double wanted;
        i32 code;
        u32 divisor;
        double rate, maximum;
    } kCases[] = {
        {1000.0, 0, 20000, 1000.0, 1e6},    {3000.0, 0, 6667, 2e7 / 6667, 1e6},
        {2e7 / 30.5, 0, 31, 2e7 / 31, 1e6}, {0.001, 0, 100'000'000, 0.001, 5e4}, // by the 100 kHz timebase
        {2e6, 200040, 10, 2e6, 1e6},
    };
    tOutputTiming timing;
    timing.set(kSampleTimingType, kSampleClock);
    // In the second round the first row follows the fastest one, so a result that depended on the
    // rate before it would show.
    for (u32 round = 0; round < 2; ++round)
        for (const auto& row : kCases) {
            timing.set(kSampleRate, row.wanted);
            EXPECT_EQ(timing.verify(), row.code) << row.wanted;
            EXPECT_EQ(timing.task.settings->period, row.divisor) << row.wanted;
            EXPECT_DOUBLE_EQ(timing.get<double>(kSampleRate), row.rate);
            EXPECT_DOUBLE_EQ(timing.get<double>(kMaximumSampleRate), row.maximum) << row.wanted;
        }
}

TEST(OutputTiming, RefusesWhatContradictsOnDemand)
{
    tOutputTiming timing;
    EXPECT_EQ(timing.verify(0), 0);
    EXPECT_FALSE(timing.task.settings) << "nothing runs";

    timing.set(kAcquisitionType, kHardwareTimedSinglePoint);
    EXPECT_EQ(timing.verify(0), -200997);
    // Takes back the single point, so that the next refusal can come only from the start trigger.
    timing.set(kAcquisitionType, kContinuous);
    timing.set(kStartTriggerType, kDigitalEdge);
    EXPECT_EQ(timing.verify(0), -200262);
    timing.set(kStartTriggerType, kNone);
    // This alone makes the engine necessary on demand: the same verification left no settings at
    // the top of the test.
    timing.set(kUpdatesTogether, u32{1});
    EXPECT_EQ(timing.verify(0), 0);
    EXPECT_TRUE(timing.task.settings) << "the engine updates all outputs together";
    timing.set(kSampleTimingType, kSampleClock);
    EXPECT_EQ(timing.verify(), -200831);
}

// Without a sample clock no timebase runs, whatever ran before.
TEST(OutputTiming, KnowsNoDelayInSecondsOnDemand)
{
    tOutputTiming timing;
    timing.set(kStartTriggerDelayUnits, kWidthInSeconds);
    for (u32 round = 0; round < 2; ++round) {
        timing.set(kSampleTimingType, kOnDemand);
        timing.set(kUpdatesTogether, u32{1});
        EXPECT_EQ(timing.verify(0), -200149);
        timing.set(kSampleTimingType, kSampleClock);
        // Must be withdrawn for the clocked half, since a sample clock refuses it with -200831, as
        // the test before shows. The second round then comes to on demand straight from a clocked
        // verification.
        timing.set(kUpdatesTogether, u32{0});
        EXPECT_EQ(timing.verify(), 0);
    }
}

TEST(OutputTiming, OffersOnlyItsKindWithoutAClock)
{
    tOutputTiming timing(kModelQ301);
    tStatus2 status;
    EXPECT_TRUE(timing.expert.getAttribute(kSampleTimingType, status));
    EXPECT_FALSE(timing.expert.getAttribute(kSampleRate, status));
    EXPECT_EQ(timing.verify(0), 0);
}
}
