// What a digital task makes of its user's wishes, and which of them contradict each other.
#include "tests/support/modelOf.h"
#include "tests/userDigital/tLinesTask.h"

#include <optional>

namespace {
using tSet = void (*)(tLinesTask&);

// Makes digital tasks from tables of wishes and checks what verification settles or refuses. A row
// names only the fields in which it differs from a clocked, continuous input. apply() turns them
// into attributes, and the tests then compare codes or the values the task has chosen. Later tests
// ask the same of several channels, of a port without a clock, and of the defaults of each model.
struct tWishes { // of an input by default; 0, null, or nothing: left open
    i32 direction = kDigitalInputChannel;
    i32 timing = kSampleClock, acquisition = kContinuous;
    u64 samples = 1000;
    std::optional<i32> mechanism{}, condition{};
    // An empty optional leaves the size to the task, whereas one that holds 0 is a wish for no
    // buffer.
    std::optional<u32> bufferSize{};
    tSet more = nullptr;
};

// Sets the wishes on a task that nobody has configured yet. Direction decides between the input
// and output forms of the channel and buffer attributes, so the task must have been created with
// the same direction.
void apply(const tWishes& wishes, tLinesTask& task)
{
    const bool isInput = wishes.direction == kDigitalInputChannel;
    task.expectGood(task.setTiming(kSampleTimingType, wishes.timing));
    task.expectGood(task.setTiming(kAcquisitionType, wishes.acquisition));
    task.expectGood(task.setTiming(kSamplesPerChannel, wishes.samples));
    // A clocked task needs a source, or it is refused with -200303. The other timing types get
    // none.
    if (wishes.timing == kSampleClock) task.expectGood(task.setTiming<tWString>(kSampleClockSource, u"PFI4"));
    // Change detection needs at least one line to watch. Outputs go without, as they are refused
    // whatever the lines.
    if (wishes.timing == kChangeDetection && isInput)
        task.expectGood(task.setTiming(kRisingEdgeLines, tNames{u"Dev1/port0/line0"}));
    if (wishes.mechanism)
        task.expectGood(
            task.setChannel(isInput ? kDITransferMechanism : kDOTransferMechanism, *wishes.mechanism));
    if (wishes.condition)
        task.expectGood(
            task.setChannel(isInput ? kDIRequestCondition : kDORequestCondition, *wishes.condition));
    if (wishes.bufferSize)
        task.expectGood(task.setDevice(isInput ? kInputBufferSize : kOutputBufferSize, *wishes.bufferSize));
    // Runs last so that it can replace what was set above, such as the clock source or the watched
    // lines.
    if (wishes.more) wishes.more(task);
}

struct Choices : testing::Test {
    tDrivenBoard bench{kModelQ318};
};
}

TEST_F(Choices, SettleHowSamplesTravel)
{
    constexpr i32 kInput = kDigitalInputChannel, kOutput = kDigitalOutputChannel;
    // At the default of 1000 samples a continuous input gets a buffer of 10000. A known rate of
    // 50000 raises it to 50000, a count of 20000 raises it to 20000, and a count of 2^32 is capped
    // at 0xFFFFFFFF because the size has 32 bits.
    const auto setRate = [](tLinesTask& task) { task.setTiming(kSampleRate, 50'000.0); };
    const auto writeOnce = [](tLinesTask& task) { task.setDevice(kRegenerationMode, kDoNotRegenerate); };
    // Half-full requests by interrupts are chosen for a clocked input of 1024 samples with a
    // buffer of 10000. With 1023 samples, a rate of 999, change detection, or a buffer of 2047,
    // the task falls back to kInputNotEmpty. An output without regeneration waits for the
    // half-empty FIFO, by interrupts with a buffer of 1024.
    const struct {
        const char* name;
        tWishes wishes;
        // What the task must settle on, which can overrule a wish: 1023 samples by interrupts ask
        // for kInputHalfFull and get kInputNotEmpty, as does the finite input by DMA.
        i32 mechanism, condition;
        u32 bufferSize;
    } cases[] = {
        {"continuous input", {}, kTransferByDMA, kInputNotEmpty, 10000},
        {"its rate is known", {.more = setRate}, kTransferByDMA, kInputNotEmpty, 50000},
        {"its count is larger", {.samples = 20000}, kTransferByDMA, kInputNotEmpty, 20000},
        {"its count is huge", {.samples = u64{1} << 32}, kTransferByDMA, kInputNotEmpty, 0xFFFFFFFF},
        {"short input", {.acquisition = kFinite, .samples = 10}, kTransferByDMA, kInputNotEmpty, 34},
        {"input without a buffer", {.bufferSize = 0}, kTransferImmediate, kInputNotEmpty, 0},
        {"long input by interrupts",
         {.samples = 1024, .mechanism = kTransferByInterrupt},
         kTransferByInterrupt,
         kInputHalfFull,
         10000},
        {"short input by interrupts",
         {.samples = 1023, .mechanism = kTransferByInterrupt, .condition = kInputHalfFull},
         kTransferByInterrupt,
         kInputNotEmpty,
         10000},
        {"slow input by interrupts",
         {.samples = 1024,
          .mechanism = kTransferByInterrupt,
          .more = [](tLinesTask& task) { task.setTiming(kSampleRate, 999.0); }},
         kTransferByInterrupt,
         kInputNotEmpty,
         1024},
        {"changes by interrupts",
         {.timing = kChangeDetection, .samples = 1024, .mechanism = kTransferByInterrupt},
         kTransferByInterrupt,
         kInputNotEmpty,
         10000},
        {"input by interrupts into less than the FIFO",
         {.samples = 1024, .mechanism = kTransferByInterrupt, .bufferSize = 2047},
         kTransferByInterrupt,
         kInputNotEmpty,
         2047},
        {"finite input by DMA",
         {.acquisition = kFinite, .samples = 5000, .condition = kInputHalfFull},
         kTransferByDMA,
         kInputNotEmpty,
         5000},
        {"input on demand", {.timing = kOnDemand}, kTransferImmediate, kInputNotEmpty, 0},
        {"output", {.direction = kOutput}, kTransferByDMA, kOutputNotFull, 1000},
        {"output without a buffer",
         {.direction = kOutput, .bufferSize = 0},
         kTransferImmediate,
         kOutputHalfFullOrLess,
         0},
        {"output that is written once, by interrupts",
         {.direction = kOutput, .mechanism = kTransferByInterrupt, .bufferSize = 1024, .more = writeOnce},
         kTransferByInterrupt,
         kOutputHalfFullOrLess,
         1024},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        const bool isInput = test.wishes.direction == kInput;
        tLinesTask task(u"Dev1/port0", test.wishes.direction);
        apply(test.wishes, task);
        for (u32 time = 0; time < 2; ++time) { // the second verification comes to the same
            ASSERT_EQ(task.verifyAgain(), 0) << task.report();
            const tWString port = u"Dev1/port0";
            EXPECT_EQ(task.getChannel<i32>(isInput ? kDITransferMechanism : kDOTransferMechanism, port),
                      test.mechanism);
            EXPECT_EQ(task.getChannel<i32>(isInput ? kDIRequestCondition : kDORequestCondition, port),
                      test.condition);
            EXPECT_EQ(task.getDevice<u32>(isInput ? kInputBufferSize : kOutputBufferSize), test.bufferSize);
        }
    }
}

TEST_F(Choices, MustNotContradictEachOther)
{
    constexpr i32 kOutput = kDigitalOutputChannel;
    // Each row adds a contradiction to the default wishes, or marks the edge of one. Finite counts
    // end at 2^32 - 2, and one more is refused. A count of 2^32 + 5 would look like 5 if cut to 32
    // bits, yet must still exceed the FIFO. Written once by interrupts, a buffer of 1023 is too
    // small, while 1024 passes in the test above.
    const struct {
        // Negative codes refuse the task, 0 accepts it, and a positive one such as 200036 only
        // warns.
        i32 code;
        const char* name;
        tWishes wishes;
    } cases[] = {
        {-200077, "no samples", {.acquisition = kFinite, .samples = 0}},
        {0, "as many as can be", {.acquisition = kFinite, .samples = 4294967294}},
        {-200077, "more", {.acquisition = kFinite, .samples = 4294967295}},
        {-200303,
         "no clock",
         {.more = [](tLinesTask& task) { task.setTiming<tWString>(kSampleClockSource, u""); }}},
        {-201002,
         "the rate is not that of the timebase",
         {.more = [](tLinesTask& task) { task.setTiming<tWString>(kSampleClockSource, u"20MHzTimebase"); }}},
        {200036, "too fast", {.more = [](tLinesTask& task) { task.setTiming(kSampleRate, 1.1e7); }}},
        {-200839, "the lines are not read", {.more = [](tLinesTask& task) { task.setChannel(6288, 0u); }}},
        {-200998, "single points, by a clock", {.acquisition = kHardwareTimedSinglePoint}},
        {-200997, "and on demand", {.timing = kOnDemand, .acquisition = kHardwareTimedSinglePoint}},
        {-200218, "on demand by DMA", {.timing = kOnDemand, .mechanism = kTransferByDMA}},
        {-200923,
         "on demand with a way to wait",
         {.timing = kOnDemand, .more = [](tLinesTask& task) { task.setDevice(kReadWaitMode, kPoll); }}},
        {-200216, "no buffer, but DMA", {.mechanism = kTransferByDMA, .bufferSize = 0}},
        {-200216, "a buffer, but no transfer", {.mechanism = kTransferImmediate, .bufferSize = 100}},
        {-200751,
         "changes of no line",
         {.timing = kChangeDetection,
          .more = [](tLinesTask& task) { task.setTiming(kRisingEdgeLines, tNames{u""}); }}},
        {-200751, "changes of outputs", {.direction = kOutput, .timing = kChangeDetection}},
        {-200648,
         "changes elsewhere",
         {.timing = kChangeDetection,
          .more = [](tLinesTask& task) { task.setTiming(kRisingEdgeLines, tNames{u"Dev2/port0/line0"}); }}},
        {-201020,
         "changes of a PFI line",
         {.timing = kChangeDetection,
          .more = [](tLinesTask& task) { task.setTiming(kFallingEdgeLines, tNames{u"Dev1/port1/line0"}); }}},
        {-200690,
         "snapshots into a buffer",
         {.timing = kChangeDetection, .acquisition = kHardwareTimedSinglePoint, .bufferSize = 100}},
        {-200996,
         "snapshots by DMA",
         {.timing = kChangeDetection, .acquisition = kHardwareTimedSinglePoint, .mechanism = kTransferByDMA}},
        {-200216,
         "changes at once into a buffer",
         {.timing = kChangeDetection, .mechanism = kTransferImmediate, .bufferSize = 100}},
        {-200294,
         "written once, from a small buffer",
         {.direction = kOutput,
          .mechanism = kTransferByInterrupt,
          .bufferSize = 1023,
          .more = [](tLinesTask& task) { task.setDevice(kRegenerationMode, kDoNotRegenerate); }}},
        {-200341,
         "more than the FIFO holds",
         {.direction = kOutput,
          .bufferSize = 2048,
          .more = [](tLinesTask& task) { task.setChannel(kDOUseOnlyOnboardMemory, 1u); }}},
        {-200341,
         "more samples than the FIFO holds",
         {.direction = kOutput,
          .acquisition = kFinite,
          .samples = (u64{1} << 32) + 5,
          .more = [](tLinesTask& task) { task.setChannel(kDOUseOnlyOnboardMemory, 1u); }}},
        {-200656,
         "the FIFO alone, but written once",
         {.direction = kOutput,
          .more =
              [](tLinesTask& task) {
                  // Without regeneration an output is accepted in the test above, so it is the
                  // combination with onboard memory that is refused here.
                  task.setChannel(kDOUseOnlyOnboardMemory, 1u);
                  task.setDevice(kRegenerationMode, kDoNotRegenerate);
              }}},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        // A new task for each row, since attributes persist and would carry one contradiction into
        // the next row.
        tLinesTask task(u"Dev1/port0", test.wishes.direction);
        apply(test.wishes, task);
        EXPECT_EQ(task.verify(), test.code) << task.report();

        // A refusal leaves nothing behind.
        task.expectGood(task.setTiming(kAcquisitionType, kContinuous));
        // Continuous and on demand together make clock, sample count and watched lines irrelevant,
        // so the same task should now start although those attributes are still set.
        task.expectGood(task.setTiming(kSampleTimingType, kOnDemand));
        // These rows keep a wish that on demand may contradict: DMA is refused there with -200218,
        // and a read wait mode with -200923.
        if (test.wishes.mechanism || test.wishes.timing == kOnDemand) continue;
        EXPECT_EQ(task.start(), 0) << task.report();
    }
}

TEST_F(Choices, OfAllChannelsAgree)
{
    tLinesTask task(u"Dev1/port0/line0", kDigitalInputChannel);
    ASSERT_EQ(task.verify(), 0) << task.report();
    // The channel joins after a successful verification, so the next one has to take it into
    // account.
    EXPECT_EQ(task.create(u"Dev1/port0/line1", kDigitalInputChannel), 0);
    EXPECT_EQ(task.verify(), 0) << "nobody has chosen anything";
    // Only line1 gets the wish. Line0 keeps its default, and the two channels of one task now
    // differ.
    task.expectGood(task.setChannel(kDIRequestCondition, kInputHalfFull, {u"Dev1/port0/line1"}));
    EXPECT_EQ(task.verify(), -200106);
}

TEST_F(Choices, NeedAPortWithAClock)
{
    // Port 0 could be clocked by itself; one line of port 1 in the same task is enough for the
    // refusal.
    tLinesTask task(u"Dev1/port0, Dev1/port1/line0", kDigitalInputChannel);
    apply({}, task);
    EXPECT_EQ(task.verify(), -201062);
}

// Every model starts with values that make a task without a further word.
TEST(Defaults, MakeATaskOnEveryModel)
{
    for (const tDeviceCapabilityRecord& record : getCapabilityRecords()) {
        SCOPED_TRACE(record.modelName);
        // The board lives for one round, so that Dev1 is a different model each time.
        tDrivenBoard bench(modelOf(record));
        for (const i32 direction : {kDigitalInputChannel, kDigitalOutputChannel}) {
            // Nothing is set on this task, so its start depends on the defaults alone.
            tLinesTask task(u"Dev1/port1/line0", direction);
            EXPECT_EQ(task.start(), 0) << task.report();
        }
        // The rest needs a port 0 that can be clocked, which the record tells.
        if (!record.correlatedDigital) continue;
        for (const i32 direction : {kDigitalInputChannel, kDigitalOutputChannel}) {
            tLinesTask task(u"Dev1/port0", direction);
            apply({.direction = direction}, task);
            EXPECT_EQ(task.verify(), 0) << task.report();
            // apply() sets no rate, so this value can only be the default.
            EXPECT_EQ(task.getTiming<double>(kSampleRate), 1000.0);
        }
    }
}
