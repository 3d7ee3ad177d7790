/*
 * Turns the control codes of a task into calls on the output timing engine. The action table pairs
 * a code with its handlers and the state that follows; some rows call the engine directly, others
 * go through methods that first look at its state or at withoutHardware. onInitialize has to come
 * before configure, which lends the engine the done observer made there, and onRelease takes it
 * back. A loop can also wait without a control code, through waitForNextSampleClock, which frames
 * the wait with calls to the facade.
 */
#include "source/qvtarvr/ao/tBaseAOTimingControllerSupervisor.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
namespace {
using tSelf = tBaseAOTimingControllerSupervisor;
using tEngine = nQVUJP100::tBaseAOTimingControllerPrimitive;

// Shared by the base class, which gets it in the constructor, and by waitForNextSampleClock, which
// reports a missing primitive itself because it is not reached through the table.
constexpr tActionErrors kErrors{.source = {"source/qvtarvr/ao/tBaseAOTimingControllerSupervisor"},
                                .noPrimitive = 319,
                                .unsupported = 714};
}

// clang-format off
const tSelf::tAction tSelf::kActions[] = {
    {kCommit,            up<&tEngine::commit>,                                   kCommitted},
    {kStart,             up<&tSelf::start>,                                      kRunning},
    {kStop,              down<&tSelf::stop>,                                     kCommitted},
    {kStopNow,           down<&tSelf::stop>,                                     kCommitted},
    {kUncommit,          down<&tEngine::uncommit>,                               kReady},

    {kRearmForEnd,       up<&tSelf::whileRunning<&tEngine::rearmForEnd>>,        kCommitted},
    {kRearmForGenerationEnd,
        up<&tSelf::whileRunning<&tEngine::rearmForGenerationEnd>>,               kCommitted},
    {kPause,             up<&tSelf::pause>,                                      kUnchanged},
    {kResume,            up<&tSelf::resume>,                                     kUnchanged},
    {kSetPeriod,         up<&tSelf::setPeriod>,                                  kUnchanged},

    {kIsCommitted,       answer<&tSelf::hasReached<nQVUJP100::kCommitted>>,      kUnchanged},
    {kIsArmed,           answer<&tSelf::hasReached<nQVUJP100::kArmed>>,          kUnchanged},
    {kIsRunning,         answer<&tSelf::hasReached<nQVUJP100::kRunning>>,        kUnchanged},
    {kIsPaused,          answer<&tSelf::isPaused>,                               kUnchanged},
    {kGetPosition,       up<&tSelf::writePosition>,                              kUnchanged},

    {kWait,              up<&tSelf::wait>,                                       kUnchanged},
    {kSetTimeoutAndWait, up<&tSelf::setTimeout, &tSelf::wait>,                   kUnchanged},
    {kGetWaitInterface,  up<&tSelf::setTimeout, &tSelf::writeWaitInterface>,     kUnchanged},
};
// clang-format on

tBaseAOTimingControllerSupervisor::tBaseAOTimingControllerSupervisor() : tActionSupervisor(kErrors, kActions)
{
}

// -------------------------------------------------------------------------------------------------- set-up

void tBaseAOTimingControllerSupervisor::onInitialize(tStatus2& status)
{
    // The observer is built on the stream of these events, so linking has to succeed before
    // getStream is dereferenced.
    events.link(facade, status);
    if (status.code >= 0) doneObserver.emplace(*events.getStream());
}

// The engine keeps what the routes have set, unless the settings are to replace it.
void tBaseAOTimingControllerSupervisor::configure(tStatus2& status)
{
    nQVUJP100::tAOTimingConfiguration& to = primitive->configuration;
    // Only the value 1 overwrites these six fields. With any other value the engine keeps the
    // clock and trigger it has, while everything below is still copied.
    if (settings.appliesRoutes == 1) {
        to.updateSelectA = settings.updateSelectA;
        to.updateSelectAFlag = settings.updateSelectAFlag;
        to.updateSelectB = settings.updateSelectB;
        to.updateSelectBFlag = settings.updateSelectBFlag;
        to.startTriggerSelect = settings.startTriggerSelect;
        to.startTriggerFlag = settings.startTriggerFlag;
    }
    to.period = settings.period;
    to.periodFlag = settings.periodFlag;
    to.firstPassSamples = settings.firstPassSamples;
    to.laterPassSamples = settings.laterPassSamples;
    to.passCount = settings.passCount;
    to.sampleMode = settings.sampleMode;
    to.startOptionA = settings.startOptionA;
    to.startOptionB = settings.startOptionB;
    to.startOptionC = settings.startOptionC;
    to.initialDelay = settings.initialDelay;
    to.startEnable = settings.startEnable;
    to.triggerOptionD = settings.triggerOptionD;
    to.triggerOptionE = settings.triggerOptionE;
    to.triggerOptionF = settings.triggerOptionF;
    to.triggerOptionG = settings.triggerOptionG;
    to.withoutFIFO = settings.withoutFIFO;
    to.initialSamples = settings.initialSamples;
    to.lateIsWarning = settings.lateIsWarning;
    to.polling = settings.polling;
    // The engine gets a bare pointer to an object this supervisor owns. It needs the observer from
    // onInitialize and is withdrawn in onRelease.
    primitive->setDoneObserver(&*doneObserver);
    if (settings.exportA == 1) primitive->enableExportA(status);
}

void tBaseAOTimingControllerSupervisor::onReserve(tStatus2& status)
{
    // A simulated device reserves no events, though the observer is still set in configure.
    if (!primitive->getDeviceInfo().simulated)
        events.reserve({nQVDOSK110::kIsDone, nQVDOSK110::kStatus}, status);
}

void tBaseAOTimingControllerSupervisor::onRelease(tStatus2& status)
{
    // Detached before the events are released, so that the engine no longer points at an observer
    // whose stream is being given up. The primitive may be null here.
    if (primitive) primitive->setDoneObserver(nullptr);
    events.release(status);
}

// ----------------------------------------------------------------------------------------------------- runs

void tBaseAOTimingControllerSupervisor::start(tStatus2& status)
{
    // A start from the committed state arms first; an engine that is already armed goes straight
    // to start. Both calls share one status.
    if (primitive->getState() == nQVUJP100::kCommitted) primitive->arm(status);
    primitive->start(status);
}

// A finite generation may have ended by itself. One that still waits for its trigger is not over.
void tBaseAOTimingControllerSupervisor::stop(tStatus2& status)
{
    // Serves kStop and kStopNow alike. In states other than armed and running the engine is left
    // alone, so a second stop adds no error.
    const nQVUJP100::tDrivenState state = primitive->getState();
    if (state == nQVUJP100::kArmed || state == nQVUJP100::kRunning) primitive->stop(status);
}

// Without hardware a task learns what the supervisor's own state says, and nothing else happens.
bool tBaseAOTimingControllerSupervisor::isRunning() const
{
    // The setting is tested first, so a task without hardware does not touch the primitive, which
    // may then be null.
    return !settings.withoutHardware && primitive->getState() == nQVUJP100::kRunning;
}

template <auto state> u32 tBaseAOTimingControllerSupervisor::hasReached(tStatus2&)
{
    if (settings.withoutHardware) return tracker.getState() == tSupStateTracker::kCommitted;
    // Tests for equality, not for having passed the state: a running engine answers 0 to
    // kIsCommitted and kIsArmed.
    return primitive->getState() == state;
}

template <auto operation> void tBaseAOTimingControllerSupervisor::whileRunning(tStatus2& status)
{
    // The operation is a template argument, so one guard serves both rearm codes. Outside a run
    // the request is dropped without an error.
    if (isRunning()) ((*primitive).*operation)(status);
}

u32 tBaseAOTimingControllerSupervisor::isPaused(tStatus2&)
{
    // Also the guard of resume, so without hardware there is nothing to resume.
    return !settings.withoutHardware && primitive->isPauseActive();
}

void tBaseAOTimingControllerSupervisor::pause(tStatus2& status)
{
    // A pause asked for while the engine is only armed is ignored, not remembered.
    if (isRunning()) primitive->setPause(1, status);
}

void tBaseAOTimingControllerSupervisor::resume(tStatus2& status)
{
    // Asks for the pause and not for the running state, so an unpaused engine gets no call.
    if (isPaused(status)) primitive->setPause(0, status);
}

void tBaseAOTimingControllerSupervisor::setPeriod(tBlock* in, tBlock* out, tStatus2& status)
{
    // Both blocks are checked before anything happens: a period is not changed when there is
    // nowhere to put the answer.
    if (!requireBlock(in, status) || !requireBlock(out, status)) return;
    u32 period;
    // The order matters: period has no value until readArgs succeeds, and only then is it passed
    // on. Without hardware the arguments are not even read.
    const bool isTaken =
        !settings.withoutHardware && readArgs(in, status, period) && primitive->setPeriod(period, status);
    // The answer is 4 bytes: 1 if the engine took the period, 0 if not.
    writeResults(out, status, u32{isTaken});
}

void tBaseAOTimingControllerSupervisor::writePosition(tBlock*, tBlock* out, tStatus2& status)
{
    // The question has a status of its own, so its failure does not fail the command. The caller
    // finds the code in the answer, behind the 8 bytes of the position. Without hardware the
    // position is 0 and this status stays as it was made.
    tStatus2 asking;
    const u64 position = settings.withoutHardware ? 0 : primitive->getPosition(asking);
    writeResults(out, status, position, asking.code);
}

// ---------------------------------------------------------------------------------------------------- waits

void tBaseAOTimingControllerSupervisor::wait(tStatus2& status)
{
    // Without hardware this returns at once, with status untouched.
    if (!settings.withoutHardware) primitive->waitForNextSampleClock(status);
}

void tBaseAOTimingControllerSupervisor::setTimeout(tBlock* in, tBlock*, tStatus2& status)
{
    u32 milliseconds;
    // The argument is read before the setting is looked at, so the block is handled alike with and
    // without hardware; only the engine call is left out.
    if (readArgs(in, status, milliseconds) && !settings.withoutHardware)
        primitive->setTimeout(milliseconds, status);
}

void tBaseAOTimingControllerSupervisor::writeWaitInterface(tBlock*, tBlock* out, tStatus2& status)
{
    // The cast matters: with several base classes the interface can lie at another address than
    // the object, and the receiver reads the pointer as the interface. It is valid only as long as
    // this supervisor lives.
    writeResults(out, status, static_cast<iWaitForNextSampleClockSupervisor*>(this));
}

void tBaseAOTimingControllerSupervisor::waitForNextSampleClock(tStatus2& status)
{
    if (status.code < 0) return;
    // A missing primitive is an error only with hardware, since wait does not use it otherwise.
    if (!primitive && !settings.withoutHardware)
        return kErrors.source.report(status, -50004, kErrors.noPrimitive);
    // If the facade refuses, there is nothing to end, so endWait is not called.
    if (!facade->beginWait(status)) return;
    wait(status);
    // Runs even when the wait has failed, so a wait that was begun is also ended. It gets a
    // scratch status instead of the one that wait may have put an error in.
    merged(status, [&](tStatus2& scratch) { facade->endWait(scratch); });
}

// Only a loop that writes its samples without the FIFO waits.
void tBaseAOTimingControllerSupervisor::requestCancel(tStatus2&)
{
    // With nothing reserved the primitive is null, and the request does nothing.
    if (primitive && settings.withoutFIFO) primitive->abortWait();
}
}
