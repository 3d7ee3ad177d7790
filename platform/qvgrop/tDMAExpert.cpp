/*
 * Turns the values set for a buffered DMA transfer into four settings objects and hands them to
 * the task: tap, coordinator and buffer on the kernel side, the stream on the user side. Most
 * setters only store a value; build chooses the buffer size, fills the settings and sends them.
 * The input and output experts supply what differs by direction. initialize has to come first,
 * since it allocates the runtime IDs by which the settings refer to one another, and release takes
 * the settings out of the task again.
 */
#include "platform/qvgrop/tDMAExpert.h"

#include "platform/qvbevfp/expressions.h"
#include "platform/qvbevfp/iTaskFacade.h"
#include "platform/qvbevfp/tItemList.h"

#include <algorithm>

namespace nQVGRODX100 {
using nQVDOSK100::tActionCode, nQVDOSK100::kUserSide, nQVDOSK100::kKernelSide,
    nQVFENQ200::tStreamFlavorFactory;

namespace {
// An incoming error leaves the member as it was, so callers can chain setters and check the status
// once at the end.
template <class T> void assign(T& member, const T& value, const tStatus2& status)
{
    if (status.code >= 0) member = value;
}
}

iDMADataTransferExpert::~iDMADataTransferExpert()
{
    // An ID that was not allocated is still kNoRuntimeID and is skipped, which also keeps the null
    // task from being used if initialize never ran. Settings that the task still holds are not
    // removed here; that takes a call of release.
    dropped([&](tStatus2& scratch) {
        tStreamFlavorFactory::destroyStreamFlavor(flavor, scratch);
        for (const u32 id : {userModeID, kernelModeID, coordinatorID, tapID})
            if (id != nQVDOSK100::kNoRuntimeID) task->releaseRuntimeID(id, scratch);
    });
}

void iDMADataTransferExpert::initialize(iTaskFacade* newTask, tStatus2& status)
{
    // A second call changes nothing, even with another task, so IDs already given out stay valid.
    if (status.code < 0 || task) return;
    // Room for all four IDs is made now, so that send can note an ID without allocating after the
    // task has already accepted the settings. It comes before task is set: if it fails, initialize
    // can be called again.
    if (!allocating(status.code, [&] { addedIDs.reserve(4); })) return;
    task = newTask;
    for (u32* id : {&tapID, &coordinatorID, &kernelModeID, &userModeID})
        if (status.code >= 0) *id = task->allocateRuntimeID(status);
    flavor = createFlavor(status);
}

// --- what the transfer is like

void iDMADataTransferExpert::setDeviceGUID(const tGUID& device, tStatus2& status)
{
    if (status.code < 0) return;
    tap.setDeviceGUID(device);
    coordinator.setDeviceGUID(device);
}
void iDMADataTransferExpert::setConfigParamBlock(const nQVGRODR100::tDMAConfigParamBlock& block,
                                                 tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { tap.setConfigParamBlock(block); });
}
void iDMADataTransferExpert::setSampleAggregateSizeInBytes(u32 value, tStatus2& status)
{
    assign(sampleAggregateSizeInBytes, value, status);
}
void iDMADataTransferExpert::setIsContinuous(u32 value, tStatus2& status)
{
    assign(isContinuous, value, status);
}
void iDMADataTransferExpert::setTotalSampleAggregates(u64 value, tStatus2& status)
{
    assign(totalSampleAggregates, value, status);
}
void iDMADataTransferExpert::setSampleAggregatesPerSecond(double value, tStatus2& status)
{
    assign(sampleAggregatesPerSecond, value, status);
}
void iDMADataTransferExpert::setBufferSize(u32 sampleAggregates, tStatus2& status)
{
    // Stored as an optional, so that a requested size of 0 differs from no request.
    assign(wantedBufferSize, std::optional(sampleAggregates), status);
}
void iDMADataTransferExpert::setTransferInterval(u32 value, tStatus2& status)
{
    assign(transferInterval, value, status);
}
void iDMADataTransferExpert::setIsTransferIntervalEnabled(u32 value, tStatus2& status)
{
    assign(isTransferIntervalEnabled, value, status);
}
void iDMADataTransferExpert::setIsBufferReuseAllowed(u32 value, tStatus2& status)
{
    assign(isBufferReuseAllowed, value, status);
}
void iDMADataTransferExpert::setWaitBehavior(u32 value, tStatus2& status)
{
    assign(waitBehavior, value, status);
}
void iDMADataTransferExpert::setSleepTime(u32 ms, tStatus2& status)
{
    assign(sleepTime, ms, status);
}
void iDMADataTransferExpert::setOption(tDMAOption option, u32 value, tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { options[option] = value; });
}

void iInputDMADataTransferExpert::setPretriggerSampleAggregates(u64 value, tStatus2& status)
{
    assign(pretriggerSampleAggregates, value, status);
}
void iOutputDMADataTransferExpert::setUseOnlyOnboardMemory(u32 value, tStatus2& status)
{
    assign(useOnlyOnboardMemory, value, status);
}

// --- settings

void iDMADataTransferExpert::build(tStatus2& status)
{
    if (status.code >= 0 && !task) status.code = -50004;
    if (status.code < 0) return;
    // Reading the wish also clears it. After setBufferSize(1000) the first build uses 1000; a
    // second build of a finite input with a total of 500 uses 500.
    bufferSize = wantedBufferSize ? *std::exchange(wantedBufferSize, {}) : chooseBufferSize(status);

    coordinator.setRuntimeBufferStreamKernelModePrimitiveID(kernelModeID);
    coordinator.setRuntimeDMATapPrimitiveID(tapID);
    coordinator.setSampleAggregateSizeInBytes(sampleAggregateSizeInBytes);
    coordinator.setTotalSampleAggregatesToTransfer(totalSampleAggregates);
    // Follows endsAtTotal and not isContinuous. A finite input with 100 pretrigger aggregates is
    // continuous for the coordinator, though its user-side stream is still told that it is finite.
    // A continuous output from onboard memory only is the reverse: for the coordinator it ends at
    // the total.
    coordinator.setIsContinuous(!endsAtTotal());
    // A disabled interval is sent as 0, but the value set is kept for when it is enabled again.
    coordinator.setThresholdInSampleAggregates(isTransferIntervalEnabled ? transferInterval : 0);

    // The derived expert fills the fields of its direction first; the common ones are then set on
    // the same object.
    auto& stream = describeStream();
    stream.setKernelPrimitiveID(kernelModeID);
    stream.setMainBufferSizeInSampleAggregates(bufferSize);
    stream.setSampleAggregateSizeInBytes(sampleAggregateSizeInBytes);
    stream.setBehavior(static_cast<nQVGROL100::tBehavior>(waitBehavior));
    stream.setSleepTime(sleepTime);
    auto& buffer = getKernelModeSettings();

    // Everything is filled in before the first send. Once a send fails, the later ones return at
    // once, and release can still remove what was added before.
    send(tap, tapID, tap.getSupervisorClassName(), kKernelSide, status);
    send(coordinator, coordinatorID, coordinator.getSupervisorClassName(), kKernelSide, status);
    send(buffer, kernelModeID, buffer.getSupervisorClassName(), kKernelSide, status);
    send(stream, userModeID, stream.getSupervisorClassName(), kUserSide, status);
}

void iDMADataTransferExpert::send(tPrimitiveSettings& settings, u32 id, const std::string& supervisorClass,
                                  u32 environment, tStatus2& status)
{
    if (status.code < 0) return;
    const tEnvironmentID where(environment, 0);
    settings.setRuntimePrimitiveID(id, status);
    // Settings that the task holds are modified, others are added, so build can be repeated. The
    // ID is noted only after a successful add; release then does not try to remove settings that
    // the task refused.
    const bool isAdded = std::ranges::count(addedIDs, id);
    if (isAdded) return task->modify(settings, where, 1, status);
    task->add(settings, supervisorClass, where, status);
    if (status.code >= 0) allocating(status.code, [&] { addedIDs.push_back(id); });
}

void iDMADataTransferExpert::release(tStatus2& status)
{
    if (status.code < 0) return;
    // Goes from the back, so after a full build the order is stream, buffer, coordinator, tap.
    // Each removal has its own scratch status: a failure does not stop the loop, and the list
    // always ends up empty, so the next build adds everything anew.
    for (; !addedIDs.empty(); addedIDs.pop_back())
        merged(status, [&](tStatus2& scratch) {
            const u32 id = addedIDs.back();
            // The side has to match the one used in build, where only the stream goes to the user
            // side.
            task->remove(id, tEnvironmentID(id == userModeID ? kUserSide : kKernelSide, 0), scratch);
        });
}

// The board's driver ends an acquisition with a reference trigger: a total would stop it before the trigger.
u32 iInputDMADataTransferExpert::endsAtTotal() const
{
    return !isContinuous && !pretriggerSampleAggregates;
}

u32 iInputDMADataTransferExpert::chooseBufferSize(tStatus2& status) const
{
    constexpr u64 kLeast = 34, kMost = 0xFFFFFFFF;
    // A finite total of 10 gives 34, and one of 500 gives 500. A continuous transfer takes the
    // larger of the total and the default for its rate. The upper limit has to be applied in 64
    // bits: a total of 5000000000 becomes 4294967295, where a bare cast would leave 705032704.
    u64 size = totalSampleAggregates;
    if (isContinuous)
        size = std::max<u64>(size,
                             nQVFENQ200::getDefaultContinuousBufferSize(sampleAggregatesPerSecond, status));
    return static_cast<u32>(std::clamp(size, kLeast, kMost));
}

iDMADataTransferExpert::tUserModeSettings& iInputDMADataTransferExpert::describeStream()
{
    userMode.setIsContinuous(isContinuous);
    userMode.setIsOverwritingInMainBufferAllowed(isBufferReuseAllowed);
    // Limited before the cast, so that a huge count does not wrap to a small one.
    userMode.setPreReferenceTriggerSampleAggregates(
        static_cast<u32>(std::min<u64>(pretriggerSampleAggregates, 0xFFFFFFFF)));
    userMode.setTotalSampleAggregatesToAcquire(totalSampleAggregates);
    userMode.setSampleAggregatesPerSecond(sampleAggregatesPerSecond);
    return userMode;
}

nQVFENQ200::iStreamFlavor* iInputDMADataTransferExpert::createFlavor(tStatus2& status)
{
    return tStreamFlavorFactory::createBufferInputStreamFlavor(status);
}

// The FIFO of the board takes the waveform once and repeats it by itself.
u32 iOutputDMADataTransferExpert::endsAtTotal() const
{
    return !isContinuous || useOnlyOnboardMemory;
}

u32 iOutputDMADataTransferExpert::chooseBufferSize(tStatus2&) const
{
    // The buffer is as long as the waveform, with no lower limit as for input: a total of 10 gives
    // 10.
    return static_cast<u32>(std::min<u64>(totalSampleAggregates, 0xFFFFFFFF));
}

iDMADataTransferExpert::tUserModeSettings& iOutputDMADataTransferExpert::describeStream()
{
    userMode.setIsRegenerationFromMainBufferAllowed(isBufferReuseAllowed);
    userMode.setUseOnlyOnboardMemory(useOnlyOnboardMemory);
    return userMode;
}

nQVFENQ200::iStreamFlavor* iOutputDMADataTransferExpert::createFlavor(tStatus2& status)
{
    return tStreamFlavorFactory::createBufferOutputStreamFlavor(status);
}

// --- what others ask

u32 iDMADataTransferExpert::getBufferSize(tStatus2& status)
{
    // Zero until the first build; setBufferSize alone does not change the answer.
    return status.code < 0 ? 0 : bufferSize;
}
u32 iDMADataTransferExpert::getStreamPrimitiveID(tStatus2&)
{
    return userModeID;
}
u32 iDMADataTransferExpert::getKernelStreamID(tStatus2&)
{
    return kernelModeID;
}
u32 iDMADataTransferExpert::getCoordinatorID(tStatus2&)
{
    return coordinatorID;
}
u32 iDMADataTransferExpert::getDMAChannelID(tStatus2&)
{
    return tapID;
}

void iDMADataTransferExpert::addOperations(iItemAdder<tControlOperation>& to, u32 code,
                                           std::initializer_list<u32> ids, tStatus2& status) const
{
    // Adds nothing while the task holds no settings, that is before the first build and after
    // release, since the operations would name IDs unknown to it. Otherwise the order of ids is
    // the order in which they are added.
    for (const u32 id : ids)
        if (status.code >= 0 && !addedIDs.empty()) to.add({id, code}, status);
}
void iDMADataTransferExpert::addCommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status)
{
    // The tap comes before the coordinator, which refers to it by ID. The kernel-side buffer gets
    // no operation of its own here or in the three methods below.
    addOperations(to, nQVDOSK100::kCommit, {tapID, coordinatorID, userModeID}, status);
}
void iDMADataTransferExpert::addStartControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status)
{
    // The tap comes last, after the stream and the coordinator that handle its data; stop lists
    // the three in reverse.
    addOperations(to, nQVDOSK100::kStart, {userModeID, coordinatorID, tapID}, status);
}
void iDMADataTransferExpert::addStopControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status)
{
    addOperations(to, nQVDOSK100::kStop, {tapID, coordinatorID, userModeID}, status);
}
void iDMADataTransferExpert::addUncommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status)
{
    addOperations(to, nQVDOSK100::kUncommit, {userModeID, coordinatorID, tapID}, status);
}

void iDMADataTransferExpert::getStreamTerminals(iItemAdder<nQVFENQ200::tTerminal>& to, u32& changed,
                                                tStatus2& status)
{
    // With an incoming error changed keeps its old value, so the caller has to give it one
    // beforehand.
    if (status.code < 0) return;
    nQVFENQ200::tTerminal terminal;
    terminal.setEnvironment(tEnvironmentID(kUserSide, 0));
    terminal.setRawDataWidth(sampleAggregateSizeInBytes);
    terminal.setPrimitiveID(userModeID);
    // The flavor belongs to the expert and is destroyed with it.
    terminal.setStreamFlavorPtr(flavor);
    to.add(terminal, status);
    changed = 1;
}

// --- factory

namespace {
// Null after an incoming error or a failed allocation. A new expert has no task yet and needs
// initialize before build.
template <class T> T* create(tStatus2& status)
{
    T* expert = nullptr;
    if (status.code >= 0) allocating(status.code, [&] { expert = new T; });
    return expert;
}
}

iInputDMADataTransferExpert* tDMAExpertFactory::createInputExpert(tStatus2& status)
{
    return create<iInputDMADataTransferExpert>(status);
}
iOutputDMADataTransferExpert* tDMAExpertFactory::createOutputExpert(tStatus2& status)
{
    return create<iOutputDMADataTransferExpert>(status);
}
void tDMAExpertFactory::destroyInputExpert(iInputDMADataTransferExpert* expert, tStatus2&)
{
    // The destructor gives the runtime IDs back through the task, so the expert has to be
    // destroyed while the task still exists.
    delete expert;
}
void tDMAExpertFactory::destroyOutputExpert(iOutputDMADataTransferExpert* expert, tStatus2&)
{
    delete expert;
}
}
