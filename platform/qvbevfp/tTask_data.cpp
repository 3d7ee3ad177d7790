#include "platform/qvbevfp/tTask.h"

#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvbevfp/tItemList.h"
#include "platform/qvbevfp/userAttributes.h"
#include "platform/qvvunp/tCounted.h"
#include "platform/qvvunp/time.h"

namespace nQVTEQ100 {
using namespace nQVFENQ200;
using nQVJUV200::castToAttribute, nQVJUV200::tAttribute;

namespace {
constexpr i32 kNotStarted = -200475;
constexpr i32 kNoMoreData = -200278;

void giveTurn()
{
    constexpr u64 kTurn = 10'000; // ns
    dropped([&](tStatus2& scratch) { tTimerTimeWaster::sleep(kTurn, &scratch.code); });
}

// The expressions of all channels, as long as no compilation has changed them.
template <class Provider, class Expression>
void findExpressions(std::deque<tTaskChannel>& channels, Expression* (Provider::*get)(u32&, tStatus2&),
                     std::vector<Expression*>& expressions, tStatus2& status)
{
    constexpr i32 kNotScaled = -50256;
    if (status.code < 0 || expressions.size() == channels.size()) return;
    expressions.clear();
    for (tTaskChannel& channel : channels) {
        const tClass wanted = Provider::staticGetClass(status.code);
        auto* const provider =
            nQVBRQ100::cast<Provider>(channel.queryChannelExpertInterfaceChainToParent(wanted, status));
        u32 changed = 0;
        Expression* const expression = provider ? (provider->*get)(changed, status) : nullptr;
        if (!expression) status.code = mergeStatusCode(status.code, kNotScaled);
        if (status.code < 0) return;
        allocating(status.code, [&] { expressions.push_back(expression); });
    }
}
}

void tTask::findData(tStatus2& status)
{
    data.clear();
    nQVJUV200::tItemList<tTerminal> terminals;
    u32 changed = 0;
    if (auto* const provider = getBoardInterface<iTerminalProviderExpert>(status))
        provider->getStreamTerminals(terminals, changed, status);
    for (const tTerminal& terminal : terminals.items)
        data.addTerminal(terminal, runtime.getSupervisor(terminal.getPrimitiveID()), status);
}

// A reader comes first to what had arrived before the end.
void tTask::endDataCalls()
{
    if (dataCalls > 0) giveTurn();
    cancelWhile(dataCalls);
}

// A call may begin to wait just after it was told to end, so it is told until it is over.
void tTask::cancelWhile(const u32& calls)
{
    for (; calls > 0; giveTurn()) runtime.requestCancel();
}

void tTask::joinEndings()
{
    const tCounted thisCall(lateEndings);
    while (endings > 0) giveTurn();
}

void tTask::waitForEndings() const
{
    while (endings > 0 || lateEndings > 0) giveTurn();
}

// --- input

void tTask::requireData(tStatus2& status) const
{
    if (status.code >= 0 && !running && !isUpToDate()) status.code = kNotStarted;
}

u32 tTask::read(void* scans, u32 count, u32 timeoutMs, tStatus2& status)
{
    const tCounted thisCall(dataCalls);
    requireData(status);
    const u32 done = data.read(static_cast<u8*>(scans), count, timeoutMs, status);
    // Less than was asked: the run has ended by itself, or somebody has stopped it.
    if (done < count && status.code >= 0) status.code = running ? kNoMoreData : kNotStarted;
    return done;
}

u32 tTask::readScaled(double* values, u32 count, u32 timeoutMs, tStatus2& status)
{
    const tCounted thisCall(dataCalls);
    std::vector<u8> raw;
    std::vector<iInputExpression*> scales; // a verification in the meantime forgets those of the task
    const std::size_t scanBytes = data.getInputScanBytes();
    requireData(status);
    findExpressions(channels, &iInputProviderExpert::getScaledInputExpression, inputScales, status);
    if (status.code >= 0)
        allocating(status.code, [&] {
            scales = inputScales;
            raw.resize(count * scanBytes);
        });
    const u32 done = read(raw.data(), count, timeoutMs, status);
    for (u32 scan = 0; scan < done; ++scan)
        for (const iInputExpression* scale : scales) *values++ = scale->evaluate(&raw[scan * scanBytes]);
    return done;
}

// --- output

u32 tTask::write(const void* scans, u32 count, u32 timeoutMs, tStatus2& status)
{
    commitFor(count, status);
    return moveOut(static_cast<const u8*>(scans), count, timeoutMs, status);
}

u32 tTask::writeScaled(const double* values, u32 count, u32 timeoutMs, tStatus2& status)
{
    std::vector<u8> raw;
    const bool hasScales = isUpToDate(); // then a value that is refused leaves the last waveform alone
    if (hasScales) scale(values, count, raw, status);
    commitFor(count, status);
    if (!hasScales) scale(values, count, raw, status);
    return moveOut(raw.data(), count, timeoutMs, status);
}

void tTask::scale(const double* values, u32 count, std::vector<u8>& raw, tStatus2& status)
{
    findExpressions(channels, &iOutputProviderExpert::getOutputExpression, outputScales, status);
    if (status.code >= 0)
        allocating(status.code, [&] { raw.resize(std::size_t{count} * data.getOutputScanBytes()); });
    for (u32 scan = 0; scan < count && status.code >= 0; ++scan)
        for (const iOutputExpression* scale : outputScales)
            scale->write(*values++, raw.data() + std::size_t{scan} * data.getOutputScanBytes(), status);
}

u32 tTask::moveOut(const u8* scans, u32 count, u32 timeoutMs, tStatus2& status)
{
    const tCounted thisCall(dataCalls), thisWrite(writes);
    const bool wasInRun = isInRun();
    const u32 done = data.write(scans, count, timeoutMs, status);
    if (done > 0) nextWrite = tNextWrite::kJoinsLastOne;
    // The end of its run is an error, and so is a start that is still to come when nothing has moved.
    if (done < count && status.code >= 0 && !running && (wasInRun || done == 0)) status.code = kNotStarted;
    return done;
}

// The buffer that a commit has brought stays for a first write that fits, if nothing repeats or it has its
// default size. One that was made for other samples would let new ones join those that repeat, in place of
// replacing them. And with onboard memory only, the board repeats the whole buffer, whatever was written.
bool tTask::keepsBufferFor(u32 scans, tAttribute<u32>& size, tStatus2& status)
{
    if (!isUpToDate() || nextWrite != tNextWrite::kFollowsCommit || scans > size.getCoercedValue(status))
        return false;
    const i32 regeneration = getDevice<i32>(*this, nQVBEVA100::kRegenerationMode, status);
    if (regeneration == nQVBEVA100::kDoNotRegenerate) return true;
    return size.isDefaultValueInEffect() && !usesOnlyOnboardMemory(status);
}

bool tTask::usesOnlyOnboardMemory(tStatus2& status)
{
    for (const i32 id : {nQVBEVA100::kAOUseOnlyOnboardMemory, nQVBEVA100::kDOUseOnlyOnboardMemory}) {
        auto* const choice =
            castToAttribute<tAttribute<u32>>(channels.front().queryChannelAttributePtr(id, status));
        if (choice && choice->getCoercedValue(status)) return true;
    }
    return false;
}

// Data can be written before the start. Unless the user has chosen a buffer, it gets the size of the first of
// them, for each run anew. While another thread ends the run they are neither its own nor those of the next.
void tTask::commitFor(u32 scans, tStatus2& status)
{
    if (status.code >= 0 && endings > 0) status.code = kNotStarted;
    if (status.code < 0 || running || (isUpToDate() && nextWrite == tNextWrite::kJoinsLastOne)) return;
    const auto getTiming = [&](i32 id) {
        auto* const timing = getBoardInterface<nQVJUV200::iTimingExpert>(status);
        auto* const attribute =
            timing ? castToAttribute<tAttribute<i32>>(timing->getAttribute(id, status)) : nullptr;
        return attribute ? attribute->getCoercedValue(status) : 0;
    };
    const bool isBuffered = getTiming(nQVBEVA100::kSampleTimingType) == nQVBEVA100::kSampleClock &&
                            getTiming(nQVBEVA100::kAcquisitionType) != nQVBEVA100::kHardwareTimedSinglePoint;
    auto* const size = isBuffered && !devices.empty()
                           ? castToAttribute<tAttribute<u32>>(devices.front().expert->queryDeviceAttributePtr(
                                 nQVBEVA100::kOutputBufferSize, status))
                           : nullptr;
    if (size && !size->isSetByUser() && !keepsBufferFor(scans, *size, status) &&
        size->setValue(nQVJUV200::kSetByExpert, scans, status))
        setNotVerified(status);
    commit(status);
}

// --- waits

u32 tTask::waitForNextSampleClock(double timeoutSeconds, tStatus2& status)
{
    if (status.code >= 0 && !committed) status.code = kNotStarted;
    auto* const expert = getBoardInterface<nQVJUV200::iWaitForNextSampleClockExpert>(status);
    if (!expert) status.code = mergeStatusCode(status.code, -50256);
    const tCounted thisCall(dataCalls);
    u32 late = 0;
    if (status.code >= 0) expert->waitForNextSampleClock(timeoutSeconds, late, status);
    if (status.code >= 0 && !running) status.code = kNotStarted; // another thread has ended the run
    return late;
}

// A run that is being stopped tells its end first, and then what the stop has to say about it.
u32 tTask::waitUntilDone(u32 timeoutMs, tStatus2& status)
{
    const tCounted thisWait(waits);
    const u32 isDone = runtime.getSoftwareActions().waitUntilDone(timeoutMs, status);
    if (!isDone) return 0;
    waitForEndings();
    status.merge(ofStop);
    return 1;
}

// Whoever waited for the end of the last run hears of it before the next one begins.
void tTask::endWaits()
{
    const auto isDone = [&] {
        return dropped([&](tStatus2& now) { return runtime.getSoftwareActions().waitUntilDone(0, now); });
    };
    while (waits > 0 && isDone()) giveTurn();
}
}
