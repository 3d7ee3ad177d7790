// The frequency output as its user has it: any frequency of its band, at the connector.
#include "platform/qvbevfp/attributeIDs.h"
#include "tests/support/modelOf.h"
#include "tests/support/tClockedTask.h"
#include "tests/support/tUserTask.h"

#include <cmath>

using namespace nQVBEVA100;

namespace {
const tWString kChannel(u"Dev1/freqout");

// The task comes with its channel, so a test can choose a frequency at once or go on with the
// default one.
struct FrequencyOutput : testing::Test {
    tDrivenBoard bench{kModelQ325};
    tUserTask task{kChannel, kFrequencyOutputChannel};

    // The setter has to accept the value; whether the board can make it is answered by verify,
    // whose code is returned for the test to judge. After a good verify, getFrequency gives the
    // frequency that the board makes, not the wanted one.
    i32 verify(double frequency)
    {
        EXPECT_EQ(task.setChannel(kFrequency, frequency), 0) << task.report();
        return task.verify();
    }
    double getFrequency() { return task.getChannel<double>(kFrequency, kChannel); }
};

// The lowest that is not below the wanted one.
double getNextFrequency(double wanted)
{
    // There are two series: 1e5 / 16 to 1e5 is 6250 to 100,000, and 1e7 / 16 to 1e7 is 625,000 to
    // 10,000,000. For 3e6, 1e7 / 3 is high enough and 1e7 / 4 is not; 2e5 falls into the gap and
    // goes up to 625,000. The search starts from the highest frequency of all.
    double next = 1e7;
    for (const double timebase : {1e5, 1e7})
        for (u32 divisor = 1; divisor <= 16; ++divisor)
            if (timebase / divisor >= wanted) next = std::min(next, timebase / divisor);
    return next;
}

TEST_F(FrequencyOutput, GivesTheNextFrequencyAtOrAboveTheWanted)
{
    // Steps of 0.3 % from the lowest frequency, 1e5 / 16, visit both series and the gap between
    // them.
    for (double wanted = 6250.0; wanted < 1e7; wanted *= 1.003) {
        ASSERT_EQ(verify(wanted), 0) << task.report();
        ASSERT_DOUBLE_EQ(getFrequency(), getNextFrequency(wanted)) << wanted;
    }
    // Each frequency that it has, also when it comes out of a calculation a little too high or too low.
    for (const double timebase : {1e5, 1e7})
        for (u32 divisor = 1; divisor <= 16; ++divisor)
            for (const double error : {0.0, 1e-15, -1e-15, 1e-12, -1e-12}) {
                const double exact = timebase / divisor;
                // A strict comparison would lift 1e7 / 3 with an error of 1e-12 to 5e6, so small
                // errors have to be forgiven. A little less than 6250 must pass as well, and the
                // cap keeps the wanted value from rising above 1e7.
                ASSERT_EQ(verify(std::min(exact * (1 + error), 1e7)), 0) << task.report();
                ASSERT_DOUBLE_EQ(getFrequency(), exact) << error;
            }
}

TEST_F(FrequencyOutput, RefusesWhatLiesOutsideItsBand)
{
    // These values pass the setter and fail in verify, unlike 1.1e7 below, which the setter itself
    // turns down.
    for (const double wanted : {6249.0, 1.0, 0.0}) {
        EXPECT_EQ(verify(wanted), -200736) << wanted;
        // The cast gives null for any other kind of description, and the assertion then ends the
        // test before report is used.
        auto* const report = dynamic_cast<nQVKWAL100::tStatus2Description*>(task.status.getDescription());
        ASSERT_TRUE(report);
        EXPECT_TRUE(report->findMatchingUsageType(0)) << "names the channel";
        EXPECT_TRUE(report->findMatchingUsageType(1)) << "and the board";
    }
    EXPECT_EQ(task.setChannel(kFrequency, 1.1e7), -200077);
    EXPECT_EQ(verify(1e4), 0) << "after a refusal it goes on";
    EXPECT_EQ(task.start(), 0) << task.report();
    EXPECT_EQ(task.stop(), 0) << task.report();
}

// Clocked digital output hears it.
TEST_F(FrequencyOutput, ReachesTheBoard)
{
    constexpr u32 kSignal = 42, kSamples = 20;
    // Wanted frequency and the nanoseconds between edges after rounding up: 3e6 becomes 1e7 / 3 or
    // 300 ns, 2e5 becomes 1e7 / 16 or 1,600 ns, and 3e4 becomes 1e5 / 3 or 30,000 ns.
    constexpr std::pair<double, u64> kPeriods[] = {{1e7, 100},    {3e6, 300},    {2e5, 1'600},
                                                   {1e5, 10'000}, {3e4, 30'000}, {6250.0, 160'000}};
    for (const auto& [frequency, period] : kPeriods) {
        ASSERT_EQ(verify(frequency), 0) << task.report();
        tClockedTask listener(kByDMA, true, kSamples, 32, kSignal);
        listener.commit();
        listener.write(countUp(kSamples));
        // The listener starts before the output does, so that it hears the first edge.
        listener.start();
        // The record is emptied here, so that its size counts the updates of this round alone.
        bench.board.lineOutputs.clear();
        ASSERT_EQ(task.start(), 0) << task.report();
        // Two periods more than there are samples: all 20 updates have come by then, and one too
        // many would show in the size.
        bench.wait((kSamples + 2) * period);
        const auto& updates = bench.board.lineOutputs;
        ASSERT_EQ(updates.size(), kSamples);
        // Twenty updates have 19 gaps between them; at 1e7 that makes 19 * 100 = 1,900 ns.
        EXPECT_EQ(updates.back().time - updates.front().time, (kSamples - 1) * period);

        EXPECT_EQ(listener.getActions().waitUntilDone(1000, listener.status), 1u);
        listener.stop();
        listener.uncommit();
        EXPECT_EQ(listener.status.code, 0) << listener.status.getFile();
        EXPECT_EQ(task.stop(), 0) << task.report();
        EXPECT_EQ(task.waitUntilDone(), 0) << task.report();
    }
}

TEST_F(FrequencyOutput, LeavesTheBoardWhereItsUserWants)
{
    constexpr u32 kPFISources = 0x1D0, kFrequencySignal = 10, kReferenceSignal = 14;
    const auto getSource = [&](u32 line) {
        return bench.board.lastWrite(kPFISources + 2 * (line / 3)).value_or(0) >> 5 * (line % 3) & 0x1F;
    };
    // No terminal has been named yet, so this commit shows the default one.
    ASSERT_EQ(task.commit(), 0) << task.report();
    EXPECT_EQ(task.getChannel<tWString>(kFrequencyTerminal, kChannel), tWString(u"/Dev1/PFI14"));
    EXPECT_EQ(getSource(14), kFrequencySignal);

    ASSERT_EQ(task.setChannel(kFrequencyTerminal, tWString(u"PFI3")), 0) << task.report();
    ASSERT_EQ(task.setTiming(kReferenceClockExport, std::vector<tWString>{u"/Dev1/PFI4"}), 0)
        << task.report();
    // A second commit moves the signal without an uncommit before it. Both lines are in register
    // 0x1D2, PFI3 from bit 0 and PFI4 from bit 5.
    ASSERT_EQ(task.commit(), 0) << task.report();
    EXPECT_EQ(getSource(3), kFrequencySignal);
    EXPECT_EQ(getSource(4), kReferenceSignal);
}

struct tListener {
    const char16_t* channel;
    i32 channelType, source; // attribute that names the line
    bool waitsForPFI0 = false;
};
constexpr char16_t kInput[] = u"Dev1/ai0", kOutput[] = u"Dev1/ao0", kPort[] = u"Dev1/port0";
constexpr tListener kListeners[] = {
    {kInput, kAnalogInputChannel, kSampleClockSource},
    {kInput, kAnalogInputChannel, kSampleClockSource, true},
    {kInput, kAnalogInputChannel, kConvertClockSource},
    {kInput, kAnalogInputChannel, kTimebaseSource},
    {kInput, kAnalogInputChannel, kStartTriggerDigitalSource},
    {kInput, kAnalogInputChannel, kReferenceTriggerDigitalSource},
    {kOutput, kAnalogOutputChannel, kSampleClockSource},
    {kOutput, kAnalogOutputChannel, kSampleClockSource, true},
    {kOutput, kAnalogOutputChannel, kTimebaseSource},
    {kOutput, kAnalogOutputChannel, kStartTriggerDigitalSource},
    {kPort, kDigitalInputChannel, kSampleClockSource},
    {kPort, kDigitalOutputChannel, kSampleClockSource},
};

TEST_F(FrequencyOutput, DrivesOtherFunctionsOverALine)
{
    constexpr u32 kScans = 20, kPFI0 = 1;
    constexpr double kRate = 1e4;
    const tWString line(u"/Dev1/PFI4");
    ASSERT_EQ(verify(kRate), 0) << task.report();
    ASSERT_EQ(task.setChannel(kFrequencyTerminal, line), 0) << task.report();
    ASSERT_EQ(task.start(), 0) << task.report();
    for (const tListener& row : kListeners) {
        // The subtraction gives the index because row refers into the array; with a copy it would
        // not.
        SCOPED_TRACE(testing::Message() << "row " << &row - kListeners);
        tUserTask listener(row.channel, row.channelType);
        const auto set = [&](i32 id, const auto& value) {
            EXPECT_EQ(listener.setTiming(id, value), 0) << listener.report();
        };
        // The line then feeds the timebase, and the sample clock is divided from it: 1e4 / 4 =
        // 2,500 scans a second.
        const bool hasTimebase = row.source == kTimebaseSource;
        set(kSampleTimingType, kSampleClock);
        set(kAcquisitionType, kFinite);
        set(kSamplesPerChannel, u64{kScans});
        set(kSampleRate, hasTimebase ? kRate / 4 : kRate);
        if (hasTimebase) set(kTimebaseRate, kRate);
        // In the start trigger row PFI0 is provisional: the set of row.source replaces it with the
        // output's line and so has to come last. Rows with waitsForPFI0 keep PFI0.
        if (row.source == kStartTriggerDigitalSource || row.waitsForPFI0) {
            set(kStartTriggerType, kDigitalEdge);
            set(kStartTriggerDigitalSource, tWString(u"/Dev1/PFI0"));
        }
        if (row.source == kReferenceTriggerDigitalSource) {
            set(kReferenceTriggerType, kDigitalEdge);
            set(kPretriggerSamples, u32{5});
        }
        set(row.source, line);

        const std::vector<u32> scans(kScans);
        if (row.channelType == kAnalogOutputChannel || row.channelType == kDigitalOutputChannel)
            listener.task.write(scans.data(), kScans, 0, listener.status);
        ASSERT_EQ(listener.start(), 0) << listener.report();
        if (row.waitsForPFI0) {
            // At 1e4 about ten edges pass in this millisecond, so the trigger meets a clock that
            // already runs.
            bench.wait(tDrivenBoard::kMillisecond);
            bench.board.pulse(kPFI0);
        }
        EXPECT_EQ(listener.waitUntilDone(100), 0) << listener.report();
        EXPECT_EQ(listener.stop(), 0) << listener.report();
    }
}

TEST_F(FrequencyOutput, IsTheOnlyOneOfItsBoard)
{
    // The name in capitals is the same channel, which the task already has.
    EXPECT_EQ(task.create(u"Dev1/FREQOUT", kFrequencyOutputChannel), -200371);
    tUserTask other(kChannel, kFrequencyOutputChannel);
    ASSERT_EQ(task.start(), 0) << task.report();
    // Two tasks may hold the channel, but the board's output belongs to the one that started first
    // until its uncommit.
    EXPECT_EQ(other.start(), -50103);
    EXPECT_EQ(task.uncommit(), 0) << task.report();
    EXPECT_EQ(other.start(), 0) << other.report();
}

TEST(FrequencyOutputOfEachModel, HasALineOfTheConnector)
{
    for (const tDeviceCapabilityRecord* model : getRecords()) {
        SCOPED_TRACE(model->modelName);
        const std::span<const tDigitalPortCaps> ports = model->digital->ports;
        // The default line goes by the size of port 0: six lines give PFI8, two give PFI5, and
        // other sizes PFI14.
        const auto [line, name] = ports[0].lineCount == 6   ? std::pair(8, u"/Dev1/PFI8")
                                  : ports[0].lineCount == 2 ? std::pair(5, u"/Dev1/PFI5")
                                                            : std::pair(14, u"/Dev1/PFI14");
        tDrivenBoard bench(modelOf(*model));
        // With the pins held high from outside, a low level on the line shows that the board
        // drives it.
        bench.board.setPFI(0xFFFF, 0xFFFF); // but for the pins that the board drives
        tUserTask task(kChannel, kFrequencyOutputChannel);
        ASSERT_EQ(task.start(), 0) << task.report();
        EXPECT_EQ(task.getChannel<tWString>(kFrequencyTerminal, kChannel), tWString(name));
        EXPECT_FALSE(bench.board.getPFI() >> line & 1);
        EXPECT_EQ(task.stop(), 0) << task.report();
    }
}
}
