// What cannot work is refused by name, and the task works as soon as it is corrected.
#include "tests/userAnalogInput/tInputTask.h"

#include <algorithm>

namespace {
// Each row of the table holds settings that cannot work, the code and names that the report must
// give, and the settings that put the task right. The main test clocks a new task on two channels,
// applies the wrong settings, takes the first negative code from a setter or from start, and
// searches the report. It then applies the right settings to the same task and measures. All rows
// run on uncommitted and on committed tasks. The last test lets tasks compete for parts of the
// board and looks for the names of those parts in the loser's report.
constexpr i32 kAttribute10894 = 10894;

constexpr const char16_t *kAll = u"", *kFirst = u"Dev1/ai0", *kSecond = u"Dev1/ai1"; // channels
struct tSetting {
    i32 id;
    // The type written in a row is the type that the setter gets: 10 is an i32 and 10.0 a double.
    // The rows with a whole number as a limit or as a rate rest on this, and counts need their u
    // or u64 for the same reason.
    std::variant<i32, u32, u64, double, const char16_t*> value;
    const char16_t* channel = nullptr; // null: an attribute of the task
};

// Answers the code.
i32 apply(tInputTask& task, const tSetting& setting)
{
    return std::visit(
        [&](const auto& given) {
            using tGiven = std::remove_cvref_t<decltype(given)>;
            using tValue = std::conditional_t<std::is_same_v<tGiven, const char16_t*>, tWString, tGiven>;
            // Text is kept in the table as a pointer and becomes a tWString only here. The other
            // types are passed on as they are.
            const tValue value(given);
            // Compares addresses, not text. A row that means all channels has to use kAll itself,
            // as another literal with the same text may have another address.
            if (setting.channel == kAll) return task.setChannel(setting.id, value);
            if (setting.channel) return task.setChannel(setting.id, value, {setting.channel});
            // Without a channel, the id alone decides which setter is called. A row with another
            // attribute that belongs to setDevice must have its id added here, or it goes to
            // setTiming.
            const bool isOfDevice = setting.id == kInputBufferSize || setting.id == kReadWaitMode;
            return isOfDevice ? task.setDevice(setting.id, value) : task.setTiming(setting.id, value);
        },
        setting.value);
}

// Copies the attribute ids and the texts out of a status's description, so they can still be
// searched when the task has moved on.
struct tReported {
    std::vector<i32> attributes;
    std::vector<std::u16string> texts;

    explicit tReported(const tStatus2& status)
    {
        using namespace nQVKWAL100;
        // Null if there is no description or it is of another type. Both lists then stay empty,
        // and a row that expects a name fails.
        const auto* const description = dynamic_cast<tStatus2Description*>(status.getDescription());
        if (!description) return;
        for (const auto& line : description->getLines()) {
            // A line holds one kind of value, so at most one of these three tests applies to it.
            // Lines of other kinds are passed over.
            if (const auto* const property = std::get_if<tPropertyIDReportable>(&line.value))
                attributes.push_back(property->attributeID);
            if (const auto* const value = std::get_if<tEnumPropertyReportable>(&line.value))
                attributes.push_back(value->attributeID);
            if (const auto* const text = std::get_if<std::u16string>(&line.value)) texts.push_back(*text);
        }
    }
};

struct tRefusal {
    const char* name;
    // Applied in this order, up to the first one that is refused.
    std::vector<tSetting> wrong;
    // May come from a setter or only from start. The test does not tell the two apart.
    i32 code;
    std::vector<i32> attributes; // that the report names
    const char16_t* channel;     // so does it this one; null: the task is to blame
    // Applied on top of the wrong settings, which are not undone, so what remains of them has to
    // work too. Empty where the setter itself refuses: the value from before must then still hold.
    std::vector<tSetting> right;
};
// Every row begins from this clock of 40 scans at 1000 a second, and the figures in the table
// depend on it. With 39 pretrigger samples, for example, a single scan is left after the trigger,
// and the row expects that to be refused.
const std::vector<tSetting> kClocked = {{kSampleTimingType, kSampleClock},
                                        {kAcquisitionType, kFinite},
                                        {kSampleRate, 1000.0},
                                        {kSamplesPerChannel, u64{40}}};

// clang-format off
const tRefusal kRefusals[] = {
    // Channels
    {"range too wide", {{kMaximum, 20.0, kSecond}},
     -200077, {kMaximum}, kSecond, {{kMaximum, 10.0, kSecond}}},
    {"empty range", {{kMaximum, -10.0, kSecond}},
     -200082, {kMinimum, kMaximum}, kSecond, {{kMaximum, 10.0, kSecond}}},
    {"no such input", {{kPhysicalChannel, u"Dev1/ai99", kSecond}},
     -200170, {}, u"ai99", {{kPhysicalChannel, kSecond, kSecond}}},
    {"a whole number as a limit", {{kMaximum, 10, kSecond}},
     -89000, {kMaximum}, kSecond, {}},
    {"channels disagree", {{kAITransferMechanism, kTransferByInterrupt, kSecond}},
     -200106, {kAITransferMechanism}, kSecond, {{kAITransferMechanism, kTransferByInterrupt, kFirst}}},
    // Transfers
    {"interrupts without a clock", {{kAITransferMechanism, kTransferByInterrupt, kAll}, {kSampleTimingType, kOnDemand}},
     -200218, {kSampleTimingType, kAITransferMechanism}, nullptr, {{kSampleTimingType, kSampleClock}}},
    {"a buffer without a clock", {{kInputBufferSize, 1000u}, {kSampleTimingType, kOnDemand}},
     -200217, {kInputBufferSize, kSampleTimingType}, nullptr, {{kSampleTimingType, kSampleClock}}},
    {"a buffer that is passed by", {{kInputBufferSize, 1000u}, {kAITransferMechanism, kTransferImmediate, kAll}},
     -200847, {kInputBufferSize, kAITransferMechanism}, nullptr, {{kAITransferMechanism, kTransferByDMA, kAll}}},
    {"interrupts without a buffer", {{kInputBufferSize, 0u}, {kAITransferMechanism, kTransferByInterrupt, kAll}},
     -200845, {kAITransferMechanism, kInputBufferSize}, nullptr, {{kInputBufferSize, 1000u}}},
    {"a buffer for single points", {{kInputBufferSize, 1000u}, {kAcquisitionType, kHardwareTimedSinglePoint}},
     -200690, {kInputBufferSize, kAcquisitionType}, nullptr, {{kAcquisitionType, kFinite}}},
    {"a part of an interval", {{kInputTransferInterval, 7u}},
     -200877, {kInputTransferInterval}, nullptr, {{kInputTransferInterval, 10u}}},
    {"a reader without the trigger", {{kReferenceTriggerType, kDigitalEdge}, {kAITransferMechanism, kTransferImmediate, kAll}},
     -200077, {kReferenceTriggerType, kAITransferMechanism}, nullptr, {{kReferenceTriggerType, kNone}}},
    {"a trigger without a buffer", {{kReferenceTriggerType, kDigitalEdge}, {kInputBufferSize, 0u}, {kAITransferMechanism, kTransferByDMA, kAll}},
     -200077, {kReferenceTriggerType, kAITransferMechanism}, nullptr, {{kReferenceTriggerType, kNone}}},
    // Waits
    {"a buffer that interrupts", {{kReadWaitMode, kWaitForInterrupt}},
     -200691, {kReadWaitMode}, nullptr, {{kReadWaitMode, kPoll}}},
    {"sleep without a buffer", {{kReadWaitMode, kSleep}, {kSampleTimingType, kOnDemand}},
     -200924, {kReadWaitMode, kSampleTimingType}, nullptr, {{kSampleTimingType, kSampleClock}}},
    {"two ways to wait", {{kAcquisitionType, kHardwareTimedSinglePoint}, {kReadWaitMode, kWaitForInterrupt}, {kClockWaitMode, kPoll}},
     -200989, {kClockWaitMode, kReadWaitMode}, nullptr, {{kClockWaitMode, kWaitForInterrupt}}},
    // Timing
    {"one sample", {{kSamplesPerChannel, u64{1}}},
     -200077, {kSamplesPerChannel}, nullptr, {{kSamplesPerChannel, u64{40}}}},
    {"a rate that nothing reaches", {{kSampleRate, 1e9}},
     -200077, {kSampleRate}, nullptr, {{kSampleRate, 1000.0}}},
    {"a whole number as a rate", {{kSampleRate, 1000}},
     -89000, {kSampleRate}, nullptr, {}},
    {"no scans after the trigger", {{kReferenceTriggerType, kDigitalEdge}, {kPretriggerSamples, 39u}},
     -200213, {kPretriggerSamples, kSamplesPerChannel}, nullptr, {{kReferenceTriggerType, kNone}}},
    {"a trigger for an endless task", {{kReferenceTriggerType, kDigitalEdge}, {kAcquisitionType, kContinuous}},
     -200358, {kReferenceTriggerType, kAcquisitionType}, nullptr, {{kReferenceTriggerType, kNone}}},
    {"a trigger on a channel of others", {{kStartTriggerType, kAnalogEdge}, {kStartTriggerAnalogSource, u"Dev1/ai7"}},
     -200265, {kStartTriggerAnalogSource}, nullptr, {{kStartTriggerType, kNone}}},
    {"a start trigger on the second channel", {{kStartTriggerType, kAnalogEdge}, {kStartTriggerAnalogSource, kSecond}},
     -200131, {kStartTriggerAnalogSource}, nullptr, {{kStartTriggerType, kNone}}},
};
// clang-format on
}

TEST(AnalogInputRefusals, NameTheirCauseAndLeaveAWorkingTask)
{
    tDrivenBoard bench(kModelQ318);
    bench.board.setInput(0, 1.0);
    bench.board.setInput(1, 2.0);
    // On a committed task the wrong settings, and later the right ones, have to take the place of
    // a configuration already in force.
    for (const bool isCommitted : {false, true})
        for (const tRefusal& refusal : kRefusals) {
            SCOPED_TRACE(refusal.name);
            tInputTask task(u"Dev1/ai0:1");
            for (const tSetting& setting : kClocked) task.expectGood(apply(task, setting));
            if (isCommitted) task.expectGood(task.commit());

            i32 code = 0;
            // Nothing more is set after a refusal, so no later call comes between it and the
            // reading of its report.
            for (const tSetting& setting : refusal.wrong)
                if (code >= 0) code = apply(task, setting);
            // Many rows are made of settings that are each accepted and only clash with one
            // another, which start has to find.
            if (code >= 0) code = task.start();
            EXPECT_EQ(code, refusal.code) << task.report();
            // Taken before the correction, while the status is still that of the refusal.
            const tReported reported(task.status);
            for (const i32 id : refusal.attributes)
                EXPECT_TRUE(std::ranges::count(reported.attributes, id)) << id;
            // A whole text of the report must equal the name, a part of one is not enough. That is
            // why the row for a missing input asks for ai99 without its device. A null channel
            // asks for nothing.
            const bool namesChannel = !refusal.channel || std::ranges::count(reported.texts, refusal.channel);
            EXPECT_TRUE(namesChannel);

            for (const tSetting& setting : refusal.right) task.expectGood(apply(task, setting));
            ASSERT_EQ(task.start(), 0) << task.report();
            const std::vector<double> values = task.read(40);
            ASSERT_EQ(task.status.code, 0) << task.report();
            // The last of the 40 scans: with two channels, 2 * 39 = 78 is ai0 and 79 is ai1. A
            // value in these places shows that the whole read was filled.
            EXPECT_NEAR(values[78], 1.0, 1e-3);
            EXPECT_NEAR(values[79], 2.0, 1e-3);
        }
}

// The second task has nothing else to go by.
TEST(TakenParts, AreNamed)
{
    // Looks for an exact match, so upper and lower case count: the line exported as PFI5 is
    // expected in the report as pfi5.
    const auto isNamed = [](const tUserTask& task, const std::u16string& name) {
        return std::ranges::count(tReported(task.status).texts, name) > 0;
    };
    const std::vector<tWString> kExport{u"/Dev1/PFI5"};
    tDrivenBoard bench(kModelQ318);
    tInputTask first(u"Dev1/ai0"), second(u"Dev1/ai1");
    first.expectGood(first.setTiming(kSampleClockExport, kExport));
    // This task is never stopped here, so it holds the analog input and PFI5 against both of the
    // tasks that follow.
    ASSERT_EQ(first.start(), 0) << first.report();
    // Another channel does not help, as the two tasks need the same scanning part of the board.
    EXPECT_EQ(second.start(), -50103);
    EXPECT_TRUE(isNamed(second, u"AIScanningFrontEnd")) << second.report();

    tUserTask lines(u"Dev1/port0/line0", kDigitalInputChannel);
    EXPECT_EQ(lines.setTiming(kSampleTimingType, kSampleClock), 0);
    // A clock from PFI4 leaves PFI5 as the only line that both tasks ask for.
    EXPECT_EQ(lines.setTiming<tWString>(kSampleClockSource, u"/Dev1/PFI4"), 0);
    EXPECT_EQ(lines.setTiming(kSampleClockExport, kExport), 0);
    // The setters above have all answered 0: the conflict comes up only when the task claims its
    // parts.
    EXPECT_EQ(lines.start(), -50103);
    EXPECT_TRUE(isNamed(lines, u"di/sampleclock") && isNamed(lines, u"pfi5")) << lines.report();
}
