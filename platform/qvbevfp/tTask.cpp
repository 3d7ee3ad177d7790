/*
 * Takes a task through its life: verify lets the device experts work out the configuration, commit
 * deploys it, start runs it, and stop and uncommit lead back. Each step up first performs the one
 * below it, and uncommit first stops. The flags verified, current, committed and running record
 * how far the task has come. The experts supply lists of control operations, which go to the
 * supervisors through the runtime. On the way back every operation is sent even if an earlier one
 * fails.
 */
#include "platform/qvbevfp/tTask.h"

#include "platform/qvbevfp/tItemList.h"
#include "platform/qvvunp/tCounted.h"

namespace nQVTEQ100 {
tTask::~tTask()
{
    // The order counts: the task is taken down while its experts still exist, then endings in
    // other threads are awaited, and the experts go last. A destructor cannot report, so the
    // status is dropped.
    dropped([&](tStatus2& scratch) { uncommit(scratch); });
    waitForEndings();
    endWaits();
    destroyExperts();
}

// --- verify, commit, start, stop, uncommit

void tTask::setNotVerified(tStatus2& status)
{
    if (status.code >= 0) verified = false;
}

// Supervisors that are deployed stay so until the next commit: some attributes are set through them.
void tTask::verify(tStatus2& status)
{
    requireChannels(status);
    if (status.code < 0 || verified) return;
    // Lowered before the experts begin, so a failure half way also leaves the deployed
    // configuration marked as outdated.
    current = false;
    inputScales.clear();
    outputScales.clear();
    // Each step covers all devices before the next begins, so the timing analysis finds the
    // channels of every device analyzed. The first device is the board, and front() needs it to
    // exist.
    for (tDevice& device : devices) device.expert->analyzeChannels(status);
    devices.front().expert->analyzeTiming(status); // and through it those of the accessories
    for (tDevice& device : devices) device.expert->compile(status);
    verified = status.code >= 0;
}

// While the task runs, a new configuration only waits for the next start.
void tTask::commit(tStatus2& status)
{
    waitForEndings(); // a reader hears of the end while another thread is still at it
    verify(status);
    if (status.code < 0 || running || isUpToDate()) return;
    // The old deployment has to go before the new one is set up.
    uncommit(status);
    runtime.deploy(status);
    if (status.code < 0) return;
    send(collect(&iControlProviderExpert::addCommitControlOperations, status), status);
    // Collected now and kept, because verify may change the experts' configuration while the task
    // runs. Stop and uncommit then still send what fits the deployed one.
    stopOperations = collect(&iControlProviderExpert::addStopControlOperations, status);
    uncommitOperations = collect(&iControlProviderExpert::addUncommitControlOperations, status);
    findData(status);
    committed = current = status.code >= 0;
    nextWrite = tNextWrite::kFollowsCommit;
    if (!committed) cancel(status);
}

void tTask::start(tStatus2& status)
{
    // The failed status keeps everything after commit from being done, so the run in progress goes
    // on.
    if (status.code >= 0 && running) status.code = -50256;
    commit(status);
    if (status.code < 0) return;
    endWaits();
    runtime.getSoftwareActions().reset();
    ofStop.clear();
    send(collect(&iControlProviderExpert::addStartControlOperations, status), status);
    // If a start operation fails, cancel takes down the whole deployment and not just the run, so
    // the task is no longer committed either.
    running = status.code >= 0;
    if (!running) cancel(status);
}

void tTask::stop(tStatus2& status)
{
    if (!running) return joinEndings();
    // Counted before `running` falls, so a thread that already sees the task as stopped can still
    // wait for this ending.
    const tCounted thisEnding(endings);
    running = false;
    cancelWhile(writes); // the rest of their data belongs to no later run
    nextWrite = tNextWrite::kBeginsAnew;
    // The operations get a status of their own, so ofStop keeps the result of this stop alone,
    // whatever failed before.
    merged(status, [&](tStatus2& scratch) {
        sendAlways(stopOperations, scratch);
        ofStop = scratch;
    });
    endDataCalls();
}

void tTask::uncommit(tStatus2& status)
{
    stop(status);
    if (!committed) return;
    const tCounted thisEnding(endings);
    // Lowered before anything is sent, so a second call returns above and does not send the
    // operations again.
    committed = false;
    endDataCalls();
    sendAlways(uncommitOperations, status);
    cancel(status);
}

// Whatever is still committed or running ends with its supervisor, the last one first.
void tTask::cancel(tStatus2& status)
{
    // Counts by itself because commit and start also come here directly. Called from uncommit, it
    // is simply counted twice until both scopes end.
    const tCounted thisEnding(endings);
    committed = false;
    endDataCalls();
    data.clear();
    merged(status, [&](tStatus2& scratch) { runtime.takeDown(scratch); });
}

// Takes a pointer to one of the provider's four methods, so one function serves all lists. Without
// a provider the list is empty.
std::vector<tControlOperation> tTask::collect(tAddOperations add, tStatus2& status) const
{
    nQVJUV200::tItemList<tControlOperation> operations;
    auto* const provider = getBoardInterface<iControlProviderExpert>(status);
    if (provider) (provider->*add)(operations, status);
    // A member of a local object is not moved by itself on return; without std::move the list
    // would be copied.
    return std::move(operations.items);
}

void tTask::send(const std::vector<tControlOperation>& operations, tStatus2& status)
{
    for (const tControlOperation& operation : operations)
        runtime.control(operation, nullptr, nullptr, status);
}

void tTask::sendAlways(const std::vector<tControlOperation>& operations, tStatus2& status)
{
    // A fresh status for each operation keeps one failure from holding back the rest, unlike in
    // send, where all share one.
    for (const tControlOperation& operation : operations)
        merged(status, [&](tStatus2& scratch) { runtime.control(operation, nullptr, nullptr, scratch); });
}

// --- what experts ask the task for

u32 tTask::allocateRuntimeID(tStatus2& status)
{
    return runtime.allocateID(status);
}
void tTask::releaseRuntimeID(u32 id, tStatus2&)
{
    runtime.drop(id);
}
void tTask::add(const iPrimitiveSettings& settings, const std::string& supervisorClass,
                const tEnvironmentID& where, tStatus2& status)
{
    runtime.add(settings, supervisorClass, where, status);
}
void tTask::remove(u32 id, const tEnvironmentID&, tStatus2& status)
{
    // After an earlier failure nothing is dropped here; releaseRuntimeID drops the number in any
    // case.
    if (status.code >= 0 && !runtime.drop(id)) status.code = -50004;
}
void tTask::modify(const iPrimitiveSettings& settings, const tEnvironmentID& where, u32 linksChanged,
                   tStatus2& status)
{
    runtime.modify(settings, where, linksChanged, status);
}
u32 tTask::isRunning(tStatus2& status)
{
    return status.code >= 0 && running;
}
u32 tTask::isDeployed(tStatus2& status)
{
    return status.code >= 0 && runtime.isDeployed();
}
void tTask::control(const tControlOperation& operation, iControlParameterBlock* in,
                    iControlParameterBlock* out, tStatus2& status)
{
    runtime.control(operation, in, out, status);
}
}
