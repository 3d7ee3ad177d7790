// What the timing engine of analog input is told, by rates and channels.
#include "includes/qvhavr/createAs.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/ai/tAIConversionLevelTimingExpert.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tKeepingTask.h"
#include "tests/support/tOwnRecord.h"

#include <gtest/gtest.h>

using namespace nQVBEVA100;

namespace {
// Puts the timing expert of a capability record to work without a whole device expert around it.
// Tests set attributes as a user would; verify() then lets the expert check the request, commits,
// and copies what the engine would be told out of the task's settings, where divisors and delays
// are compared. Return codes follow the driver's signs: negative refuses, positive warns, 0
// accepts. The last test leaves the expert aside and works its settings strategy directly,
// prepareCommit() before commit().
struct tTimingOfInput {
    // A record of the test's own stands for a model that no board is.
    explicit tTimingOfInput(const tModel& model, const tDeviceCapabilityRecord* record = nullptr)
        : board(model)
    {
        if (!record) record = findCapabilityRecord(model.productID, status.code);
        terminals.reset(nQVWEV220::tTerminalUtilitiesFactory::createTerminalUtilities(0, {}, status));
        expert = createAs<nQVUJX100::tAITimingExpert>(record->ai->classes->timingExpert, status);
        // The expert gets plain pointers to the task, the terminals and the record, so a record of
        // the test's own must outlive this object.
        expert->initializeAnalogInput(
            {&task, std::make_shared<tHolqObject>(), terminals.get(), kDevice, record}, status);
        set(kSampleTimingType, kSampleClock);
        set(kAcquisitionType, kFinite);
    }
    template <class T> void set(i32 id, const T& value)
    {
        // Clears what an earlier verification left, since tests go on setting attributes after an
        // expected error or warning. T must be the attribute's exact type, which is why rates are
        // written as doubles.
        status.clear();
        auto* const attribute =
            castToAttributeChecked<tAttribute<T>>(expert->getAttribute(id, status), status);
        if (attribute) attribute->setValue(nQVJUV200::kSetByUser, value, status);
        EXPECT_EQ(status.code, 0) << id;
    }
    template <class T> T get(i32 id)
    {
        // A status of its own keeps reading an attribute from changing the code a test still wants
        // to look at. The attribute must exist and hold a T, as the cast is used unchecked.
        tStatus2 scratch;
        return castToAttribute<tAttribute<T>>(expert->getAttribute(id, scratch))->getCoercedValue(scratch);
    }
    i32 verify(u32 channels = 1) { return verify({.channelCount = channels}); }
    i32 verify(const nQVUJX100::tScanRequest& request)
    {
        status.clear();
        result = expert->verifySampleTiming(request, status);
        expert->commitSettings(false, false, status);
        // Settings exist once a commit has handed them over. After a refused request the engine
        // may still show the previous one, so tests compare it just for requests that passed.
        if (task.settings) engine = task.settings->runtimeData.timing;
        return status.code;
    }

    // The order counts: members are destroyed from the last to the first, so the expert goes
    // before the terminals and the task it points to.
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
    // Divisors count ticks of 20 MHz: 20e6 / 1000 Hz is 20000. At 0.001 Hz that would be 2e10, too
    // much for 32 bits, so the 100 kHz timebase takes over with 1e8. Conversions keep 280 ticks,
    // 14 us, while they fit; two channels at 100 kHz have 200 ticks, so each gets 100.
    constexpr tCase kCases[] = {
        {1000.0, 1, 20000, 280, 0},    {1000.0, 4, 20000, 280, 0},
        {10.0, 1, 2000000, 280, 0},    {0.001, 1, 100000000, 280, 0}, // of the 100 kHz timebase
        {100000.0, 2, 200, 100, 0},                                   // the conversions close up
        {500000.0, 1, 40, 40, 200012},                                // faster than the converter
    };
    // One expert serves all rows, so nothing of a slow rate may linger when a faster one follows.
    tTimingOfInput timing(kModelQ307);
    for (const tCase& row : kCases) {
        timing.set(kSampleRate, row.rate);
        for (int run = 0; run < 2; ++run) { // the second verification finds the same
            EXPECT_EQ(timing.verify(row.channels), row.code) << row.rate << ' ' << timing.status.getLine();
            EXPECT_EQ(timing.engine.sampleClockDivisor, row.sampleDivisor) << row.rate;
            EXPECT_EQ(timing.engine.conversionDivisor, row.convertDivisor) << row.rate;
        }
    }
    EXPECT_EQ(timing.engine.conversionDelay, 3u);
    EXPECT_EQ(timing.engine.startDelay, 2u);
    // No sample count was set, so this is the default of a finite acquisition.
    EXPECT_EQ(timing.engine.posttriggerSamples, 1000u);
    EXPECT_EQ(timing.get<i32>(kConvertTimebaseSource), k20MHzTimebase);
}

// A multiplexer wants 50 us for each channel; a track-and-hold waits 20 us before a scan and 10 us after it.
TEST(AnalogInputTiming, GivesAccessoriesTheirTime)
{
    constexpr u32 kMultiplexing = 1, kTrackAndHold = 3;
    struct tCase {
        u32 kind, channels;
        double minimumPeriod, rate;
        i32 code;
        u32 convertDivisor, delay;
        double maximumRate;
    };
    // At 1000 Hz the multiplexer gets 50 + 20 us, 1400 ticks. At 4000 Hz the period is 250 us:
    // four times 70 us do not fit but four times 50 us do, so the conversions spread to 62.5 us,
    // 1250 ticks, with a warning. At 6000 Hz even 200 us are too long for the period of 167 us,
    // and the request is refused.
    constexpr tCase kCases[] = {
        {kMultiplexing, 4, 50e-6, 1000, 0, 1400, 3, 1 / (4 * 70e-6)}, // 20 us more to settle
        {kMultiplexing, 4, 50e-6, 4000, 200011, 1250, 3, 1 / (4 * 70e-6)},
        {kMultiplexing, 4, 50e-6, 6000, -200332, 0, 0, 0},
        {kTrackAndHold, 4, 50e-6, 1000, 0, 1400, 400, 1 / (4 * 70e-6)},
        {kTrackAndHold, 4, 0, 1000, 0, 20, 400, 1 / (3 * 1e-6 + 30e-6)},
        {kTrackAndHold, 1, 0, 1000, 0, 16, 400, 1 / 30e-6},
    };
    tTimingOfInput timing(kModelQ318);
    for (const tCase& row : kCases) {
        SCOPED_TRACE(testing::Message() << "row " << &row - kCases);
        const bool isHeld = row.kind == kTrackAndHold;
        timing.set(kSampleRate, row.rate);
        EXPECT_EQ(timing.verify({.channelCount = row.channels,
                                 .synchronousScanning = row.kind,
                                 .minimumConvertPeriod = row.minimumPeriod,
                                 .overhead = isHeld ? 10e-6 : 0.0,
                                 .firstConvertDelay = isHeld ? 20e-6 : 0.0}),
                  row.code);
        if (row.code < 0) continue;
        EXPECT_EQ(timing.engine.conversionDivisor, row.convertDivisor);
        // The 20 us before a held scan are 400 ticks; the multiplexer has the usual 3.
        EXPECT_EQ(timing.engine.conversionDelay, row.delay);
        // For a held scan the longer of two times counts. With 70 us per conversion, four of them
        // take 280 us, more than three and the 30 us of waiting, 240 us. With 1 us the waiting
        // wins: 3 + 30 us against 4 us.
        EXPECT_NEAR(timing.get<double>(kMaximumSampleRate), row.maximumRate, 1e-6);
    }
}

// Nothing that was refused passes the second time.
TEST(AnalogInputTiming, KnowsTheLimitsOfItsConvertClock)
{
    struct tCase {
        i32 attribute;
        double value;
        i32 code;
    };
    // The delay is counted in ticks: 1 is too short, 5e9 exceeds 32 bits and 3 is accepted. The
    // rows share one expert, so the good delay must come before the row for the rate, or the
    // refused one would still stand.
    constexpr tCase kCases[] = {
        {kConvertDelay, 1, -200336},
        {kConvertDelay, 5e9, -200337},
        {kConvertDelay, 3, 0},
        {kConvertRate, 1e-5, 200018},
    };
    tTimingOfInput timing(kModelQ318);
    timing.set(kSampleRate, 1000.0);
    timing.set(kConvertTimebaseSource, kSampleClockTimebase);
    for (const tCase& row : kCases) {
        timing.set(row.attribute, row.value);
        for (int run = 0; run < 2; ++run) EXPECT_EQ(timing.verify(), row.code) << row.value;
    }
}

TEST(AnalogInputTiming, SaysNothingOfItsOwnClocksWhileOthersAreUsed)
{
    tTimingOfInput timing(kModelQ307);
    const auto getClocks = [&] {
        return std::tuple(timing.get<u32>(kSampleDivisor), timing.get<u32>(kConvertDivisor),
                          timing.get<double>(kConvertRate));
    };
    // Taken before a rate is set, as the picture of clocks that are not in use. The later
    // comparison must return to it and not to the divisors of 50 kHz.
    const auto unused = getClocks();
    timing.set(kSampleRate, 50000.0);
    EXPECT_EQ(timing.verify(4), 0);
    EXPECT_NE(getClocks(), unused);
    timing.set(kSampleClockSource, tWString(u"PFI3"));
    timing.set(kConvertClockSource, tWString(u"PFI2"));
    EXPECT_EQ(timing.verify(4), 0);
    EXPECT_EQ(getClocks(), unused);
}

// The scan list needs the rate to choose a timing mode of the converter.
TEST(AnalogInputTiming, EstimatesTheRateForFrontEndsWithTimingModes)
{
    constexpr u32 kHasTimingModes = 7;
    tOwnRecord record(kModelQ318.productID); // 16 and 20 ticks
    record.ai.frontEndKind = &kHasTimingModes;
    tTimingOfInput timing(kModelQ318, &record.board);
    timing.set(kSampleRate, 3000.0);
    for (const u32 channels : {1u, 2u}) {
        EXPECT_EQ(timing.verify(channels), 0); // what it made of the rate does not count
        auto estimate = timing.expert->estimateSampleRate(channels, timing.status);
        EXPECT_EQ(estimate.sampleTimingType, kSampleClock);
        EXPECT_EQ(estimate.sampleRate.valueOr(0), 3000.0);
        // 16 ticks of 20 MHz allow 1.25 MHz for one channel and 625 kHz for two.
        EXPECT_DOUBLE_EQ(estimate.maximumSampleRate, 2.0e7 / 16 / channels);

        // On demand the rate of 3000 set above no longer counts, and the estimate is the highest
        // rate possible.
        timing.set(kSampleTimingType, kOnDemand);
        estimate = timing.expert->estimateSampleRate(channels, timing.status);
        EXPECT_DOUBLE_EQ(estimate.sampleRate.valueOr(0), 2.0e7 / 16 / channels);
        timing.set(kSampleTimingType, kSampleClock);
    }
    timing.set(kSampleTimingType, kOnDemand);
    timing.set(kAcquisitionType, kHardwareTimedSinglePoint);
    timing.expert->estimateSampleRate(1, timing.status);
    // On demand and hardware-timed single points exclude each other. The last set() cleared the
    // status, so the code comes from the estimate.
    EXPECT_EQ(timing.status.code, -200997);
}

TEST(AnalogInputTiming, HidesWhatTheBoardCannotDo)
{
    struct tCase {
        void (*change)(tDeviceCapabilityRecord&);
        std::vector<i32> hidden;
        std::vector<std::string> strategies;
    };
    // Static, because the lambda in the table takes its address without a capture and the record
    // keeps it as its bus.
    static constexpr tBusCaps kPackets{.kind = kBusUSB, .accessories = {}, .dmaChannelCount = 0};
    const std::vector<i32> loopAttributes{kInitialSamples, kLateIsWarning, kClockWaitMode};
    const tCase kCases[] = {
        {[](auto&) {}, {}, {}},
        {[](auto& record) { record.hidesSignalKind = 1; }, {kSignalKind}, {}},
        {[](auto& record) { record.productFamily = "  ko"; }, {kSignalKind}, {}},
        {[](auto& record) { record.bus = nullptr; }, loopAttributes, {}},
        {[](auto& record) { record.bus = &kPackets; }, loopAttributes, {}},
        {[](auto& record) { record.isLabStation = 1; }, {}, {"nQVTEQ100::tOndrel2SyncStrategy"}},
    };
    for (const tCase& row : kCases) {
        SCOPED_TRACE(testing::Message() << "row " << &row - kCases);
        i32 code = 0;
        // A copy, so that the change does not reach the table or the next row.
        tDeviceCapabilityRecord record = *findCapabilityRecord(kModelQ318.productID, code);
        row.change(record);
        tTimingOfInput timing(kModelQ318, &record);
        // kSampleRate is in no row's hidden list, so it shows that the expert still hands out
        // attributes. Each count is 0 or 1 and compares with the negated pointer.
        for (const i32 id : {kSignalKind, kInitialSamples, kLateIsWarning, kClockWaitMode, kSampleRate})
            EXPECT_EQ(!timing.expert->getAttribute(id, timing.status), std::ranges::count(row.hidden, id))
                << id;
        EXPECT_EQ(timing.verify(), 0);

        nQVJUV200::tItemList<std::string> strategies;
        nQVBRQ100::cast<nQVJUV200::iSupportedSyncStrategies>(timing.expert.get())
            ->getSupportedSyncStrategies(strategies, timing.status);
        EXPECT_EQ(strategies.items, row.strategies);
    }
}

TEST(AnalogInputTiming, HandsItsSettingsOverOnceAndChangesThemAfterwards)
{
    tDrivenBoard board(kModelQ318);
    tKeepingTask<nQVUJR100::tAITimingControllerSettings> task;
    tStatus2 status;
    nQVUJX100::tAITimingSettingsStrategy strategy;
    strategy.initialize({&task, kDevice, {2, 0}}, "nQVUJR100::tBaseAITimingControllerSupervisor", status);
    // The 5 comes back as the scheduler index and kScanEndLoop as the loop signal in the tuples
    // below.
    strategy.setTimingMode({true, 2, 5, nQVUJP100::kScanEndLoop, 1.0}, status);
    strategy.setField16(7, status);
    const auto commit = [&](bool stampsProcess, bool clearsSignal) {
        strategy.prepareCommit(stampsProcess, clearsSignal, status);
        strategy.commit(status);
        const auto& settings = *task.settings;
        return std::tuple(settings.runtimeData.timing.processID != 0, settings.schedulerActionSupervisorIndex,
                          settings.runtimeData.timing.timedLoopSignal, settings.runtimeData.timing.word15);
    };
    EXPECT_EQ(commit(false, false), std::tuple(false, 5u, nQVUJP100::kScanEndLoop, 7u));
    // Clearing the signal also resets the scheduler index, while the 7 of setField16() stays.
    EXPECT_EQ(commit(true, true), std::tuple(true, nQVUJR100::kNotSet, nQVUJP100::kNoTimedLoop, 7u));
    // Two commits, one addition: the second one changed the settings the task already had.
    EXPECT_EQ(task.additions, 1u);
    EXPECT_EQ(status.code, 0);
}
