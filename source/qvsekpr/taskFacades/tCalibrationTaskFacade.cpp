/*
 * Drives a task through the MAPI calls and fills its channel and timing attributes from a
 * calibration context. Channel attributes come from tables of rows, each looked up in the context
 * with the type of its kind and set under the same id; what is absent is skipped without an error.
 * The AI and AO classes copy their own rows first and then let the base add timing, excitation and
 * adjustment type. Work on the task passes through requireTask, so a task has to be created first,
 * and after an error nothing more is set.
 */
#include "source/qvsekpr/taskFacades/tCalibrationTaskFacade.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvwolt/genericAttributes.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvr/cal/procedureAttributes.h"
#include "source/qvtarvr/cal/values.h"

#include <optional>

namespace nQVSEKPR4UJR100 {
using namespace nQVBEVA100;
using namespace nQVWOLT100;

static constexpr tErrorSource kSource{"source/qvsekpr/taskFacades/tCalibrationTaskFacade"};

tCalibrationTaskFacade::~tCalibrationTaskFacade()
{
    // The qualified name shows that no override in a derived class can run here, since that part
    // of the object is already gone.
    dropped([&](tStatus2& scratch) { tCalibrationTaskFacade::destroyTask(scratch); });
}

void tCalibrationTaskFacade::createTask(const tWString& text, tStatus2& status)
{
    if (status.code < 0) return;
    // MAPICreateTask overwrites the pointer, so the task before it has to be destroyed first. An
    // error on entry returns earlier and leaves that task in place.
    destroyTask(status);
    MAPICreateTask(task, {}, tConstCache::emptyStrW, tConstCache::emptyStrW, nullptr, text, status);
}

void tCalibrationTaskFacade::destroyTask(tStatus2& status)
{
    // The member is cleared before the call, so a failing destroy is not repeated by the
    // destructor, and a second call does nothing.
    if (task) MAPIDestroyTask(std::exchange(task, nullptr), nullptr, status);
}

// ------------------------------------------------------------------------------------------------ the task

bool tCalibrationTaskFacade::requireTask(u32 line, tStatus2& status) const
{
    // An error that is already in status is kept rather than replaced by -50004. The line tells
    // which caller found no task.
    if (status.code >= 0 && !task) kSource.report(status, -50004, line);
    return status.code >= 0;
}

void tCalibrationTaskFacade::run(void (iTask::*operation)(tStatus2&), u32 lineWithoutTask, tStatus2& status)
{
    if (requireTask(lineWithoutTask, status)) (task->*operation)(status);
}
void tCalibrationTaskFacade::taskOperationA(tStatus2& status)
{
    run(&iTask::commit, 95, status);
}
void tCalibrationTaskFacade::taskOperationB(tStatus2& status)
{
    run(&iTask::start, 112, status);
}
void tCalibrationTaskFacade::taskOperationC(tStatus2& status)
{
    run(&iTask::stop, 129, status);
}
void tCalibrationTaskFacade::taskOperationD(tStatus2& status)
{
    run(&iTask::uncommit, 146, status);
}

// Only the derived classes know the type of their channels.
void tCalibrationTaskFacade::createChannels(const tWString&, u32, tStatus2& status)
{
    kSource.report(status, -50150, 177);
}
void tAITaskFacade::createChannels(const tWString& channels, u32 number, tStatus2& status)
{
    tCalibrationTaskFacade::createChannels(channels, number, kAnalogInputChannel, status);
}
void tAOTaskFacade::createChannels(const tWString& channels, u32 number, tStatus2& status)
{
    tCalibrationTaskFacade::createChannels(channels, number, kAnalogOutputChannel, status);
}

void tCalibrationTaskFacade::createChannels(const tWString& channels, u32 number, i32 channelType,
                                            tStatus2& status)
{
    constexpr i32 kNoLineGrouping = 0;
    if (!requireTask(193, status)) return;
    std::vector<tWString> names, created;
    // The names are parsed into a local list and kept only once the channels exist, so a failure
    // leaves channelNames as it was.
    parseColonSyntaxStringToVectorW(channels, names, status);
    MAPICreateChannel(task, {}, channels, number, channelType, kNoLineGrouping, {}, created, status);
    if (status.code >= 0) channelNames = std::move(names);
}

// ------------------------------------------------------------------------------------- what a context says

// What does not work for lack of memory is no answer.
static void requireMemory(const tStatus2& scratch)
{
    constexpr i32 kNoMemory = -50352;
    // Thrown rather than returned, because find would otherwise report the attribute as absent and
    // the setting would be dropped silently. Callers therefore run find inside allocating.
    if (scratch.code == kNoMemory) throw std::bad_alloc();
}

// Empty where the context has no such attribute, or one of another type.
template <class T> static std::optional<T> find(const nQVSEK110::tCalibrationContext& context, i32 id)
{
    nQVBIM100::tValuePtr value;
    // A status of its own keeps a missing attribute from becoming an error of the caller.
    tStatus2 scratch;
    context.findAttribute(id, value, scratch);
    const T found = fromValue<T>(value, scratch);
    requireMemory(scratch);
    return scratch.code < 0 ? std::nullopt : std::optional(found);
}

void tCalibrationTaskFacade::copyToChannels(std::span<const tChannelRow> rows,
                                            const tCalibrationContext& context, tStatus2& status) const
{
    allocating(status.code, [&] {
        for (const tChannelRow& row : rows) copyToChannels(row, context, status);
    });
}

void tCalibrationTaskFacade::copyToChannels(const tChannelRow& row, const tCalibrationContext& context,
                                            tStatus2& status) const
{
    // T follows from the setter, so one choice of kind fixes both the type looked up in the
    // context and the type set on the channels.
    const auto copy = [&]<class T>(u32 (*set)(iAttribute*, const T&, tStatus2&), u32 lineWithoutTask) {
        std::optional<T> value = find<T>(context, row.id);
        // The alternative is only a second place to look; the value still goes to row.id. Without
        // kMaximum but with kAIRangeHigh at 5.0, the channels get kMaximum 5.0; with kMaximum at
        // 2.0, the 5.0 is ignored.
        if (!value && row.alternative) value = find<T>(context, row.alternative);
        // The value is tested first, so an attribute that the context lacks raises no error even
        // without a task.
        if (value && requireTask(lineWithoutTask, status))
            setChannelAttributeValue(task, {}, row.id, *value, set, status);
    };
    switch (row.kind) {
    case kI32: return copy(setByUser<i32>, 139);
    case kObservedI32: return copy(setObservedByUser, 191);
    case kU32: return copy(setByUser<u32>, 139);
    case kDouble: return copy(setByUser<double>, 139);
    case kText: return copy(setByUser<tWString>, 139);
    }
}

template <class T> void tCalibrationTaskFacade::setTiming(i32 id, const T& value, tStatus2& status) const
{
    if (requireTask(268, status)) setTimingAttributeValue(task, {}, id, value, status);
}
template <class T>
void tCalibrationTaskFacade::copyToTiming(i32 id, const tCalibrationContext& context, tStatus2& status) const
{
    if (const auto value = find<T>(context, id)) setTiming(id, *value, status);
}

void tCalibrationTaskFacade::configure(const tCalibrationContext& context, tStatus2& status)
{
    constexpr tChannelRow kFirst[] = {{10748, kU32}}, kExcitation[] = {{kExcitationSource, kI32}},
                          kType[] = {{nQVSEK110::kAdjustmentType, kI32}};
    allocating(status.code, [&] {
        copyToChannels(kFirst, context, status);

        const auto timebaseRate = find<double>(context, kTimebaseRate);
        const auto timebaseSource = find<tWString>(context, kTimebaseSource);
        // Rate and source are set as a pair or not at all: a context with only a rate leaves the
        // timebase of the task alone.
        if (timebaseRate && timebaseSource) {
            setTiming(kTimebaseRate, *timebaseRate, status);
            setTiming(kTimebaseSource, *timebaseSource, status);
        }
        copyToTiming<i32>(kSampleTimingType, context, status);
        copyToTiming<i32>(kAcquisitionType, context, status);
        copyToTiming<double>(kSampleRate, context, status);
        // The context holds the count as u32 but the timing attribute is set as u64, which is why
        // copyToTiming, with one type for both, does not fit.
        if (const auto count = find<u32>(context, kSamplesPerChannel))
            setTiming(kSamplesPerChannel, u64{*count}, status);

        copyToChannels(kExcitation, context, status);
        if (status.code < 0 || !find<i32>(context, nQVSEK110::kAdjustmentType)) return;
        tStatus2 scratch; // most channels do not have the attribute
        // Reading the attribute is the test for whether the channels have it. A failure stays in
        // scratch and merely skips the copy, except for lack of memory, which must not pass for a
        // missing attribute.
        if (requireTask(218, scratch))
            getCommonChannelAttributeValue(task, {}, nQVSEK110::kAdjustmentType, scratch);
        requireMemory(scratch);
        if (scratch.code >= 0) copyToChannels(kType, context, status);
    });
}

void tAITaskFacade::configure(const tCalibrationContext& context, tStatus2& status)
{
    constexpr i32 kFacadesOwn = 4644, kGate = 12659;
    static constexpr tChannelRow kRows[] = {
        {kAutoZeroMode, kObservedI32},
        {kMaximum, kDouble, kAIRangeHigh},
        {kMinimum, kDouble, kAIRangeLow},
        {kExcitationQuantity, kI32},
        {kExcitationValue, kDouble},
        {kAITerminalConfiguration, kI32},
        {kResistanceConfiguration, kI32},
        {kBridgeConfiguration, kI32},
        {10765, kU32},
        {10766, kU32},
        {12217, kU32},
        {kProbeFactor, kDouble},
        {kAICoupling, kI32},
        {kADCTimingMode, kI32},
        {4144, kDouble},
        {kBridgeResistance, kDouble},
        {kTerminalName, kText},
        {12221, kU32},
        {kFilterEnable, kU32},
    };
    static constexpr tChannelRow kGatedRows[] = {
        {kGate, kU32}, {12661, kI32}, {12662, kU32}, {12660, kDouble}};

    allocating(status.code, [&] {
        copyToChannels(kRows, context, status);
        if (status.code < 0) return;
        // A context without the attribute keeps the earlier value, which is 10.0 until one has
        // been found.
        attribute4644 = find<double>(context, kFacadesOwn).value_or(attribute4644);
        // Presence of the gate counts, not its value: a gate of 0 still copies all four rows.
        // Without it the other three are ignored, even if the context has them.
        if (find<u32>(context, kGate)) copyToChannels(kGatedRows, context, status);
    });
    // The return above leaves only the lambda, so this runs after an error too; requireTask then
    // keeps it from setting anything.
    tCalibrationTaskFacade::configure(context, status);
}

void tAOTaskFacade::configure(const tCalibrationContext& context, tStatus2& status)
{
    static constexpr tChannelRow kRows[] = {
        {kHighLimit, kDouble}, {kLowLimit, kDouble}, {kAOTerminalConfiguration, kI32},
        {10776, kI32},         {10857, kU32},        {10858, kU32},
        {10777, kDouble},      {10859, kU32},        {10786, kI32},
        {10862, kU32},
    };
    copyToChannels(kRows, context, status);
    tCalibrationTaskFacade::configure(context, status);
}
}
