/*
 * Builds the settings that move samples between a board's FIFO and the task, by one of three
 * transfers. `initialize` comes first: it fills the pointers that the other steps share and sets
 * `isComplete`, without which `buildSettings` refuses to work. `buildSettings` lets `buildStream`
 * choose the transfer; the chosen path drops the rival settings, commits its own and gives the
 * channel group the ID of the stream. Later questions about terminals and DMA operations are
 * answered by whether the DMA settings are in the task. `Direction` supplies the types and the
 * table row, a derived class the `describe` hooks.
 */
#include "source/qvtarvx/cdio/tCDIOStreamSettingsBuilder.h"

#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvx/cdio/tCDIOInputStreamSettingsBuilder.h"
#include "source/qvtarvx/cdio/tCDIOOutputStreamSettingsBuilder.h"
#include "source/qvtarvx/sampleTransfers.h"

namespace nQVUJX100 {
using namespace nQVFUX100;
using nQVBRQ100::strictCast, nQVGRODX100::tDMAExpertFactory, nQVGRODX100::tDMAOption;

// Overloaded on the kind of expert, so that the template can write `create(dmaExpert, status)` for
// input and output alike.
static void create(tFrameworkObject<nQVGRODX100::iInputDMADataTransferExpert>& expert, tStatus2& status)
{
    expert.reset(tDMAExpertFactory::createInputExpert(status));
}
static void create(tFrameworkObject<nQVGRODX100::iOutputDMADataTransferExpert>& expert, tStatus2& status)
{
    expert.reset(tDMAExpertFactory::createOutputExpert(status));
}

// --- set-up

template <class Direction>
void tCDIOStreamSettingsBuilder<Direction>::initialize(iTaskFacade* task,
                                                       iDigControlProviderExpert* newControlProviders,
                                                       tDigDeviceCapabilities* newCapabilities,
                                                       tLineTree* newLineTree, tChannelGroup* newGroup,
                                                       tStatus2& status)
{
    constexpr const tCDIODirectionRow& row = Direction::kRow;
    controlProviders = newControlProviders;
    lineTree = newLineTree;
    group = newGroup;
    // A failed cast leaves through the next line and so skips the assignment of `isComplete` at
    // the end; `buildSettings` relies on that flag before it uses the pointers.
    board = strictCast<tCDIODeviceCapabilities>(newCapabilities, status.code);
    if (!board) return;
    node = strictCast<tCDIODeviceNode>(&lineTree->getDeviceNodeRef(), status.code);
    flavor.reset(row.createFlavor(status));
    bufferFlavor.reset(row.createBufferFlavor(status));

    // Returns by value, so each `c_str()` below points into a temporary that lasts until the
    // `setUpSettings` statement ends. Keep the calls inside that statement.
    const auto nameOf = [&](const tCDIODirectionRow::tResource& resource) {
        return board->getSupervisorName(resource.supervisor);
    };
    const tSettingsPlace kernelSide{task, board->getDeviceGUID(), kKernelSide};
    setUpSettings(kernelSide,
                  {
                      {fifo, row.fifo.name, nameOf(row.fifo).c_str()},
                      {interruptTransfer, row.interruptTransfer.name, nameOf(row.interruptTransfer).c_str()},
                      {immediateTransfer, row.immediateTransfer.name, nameOf(row.immediateTransfer).c_str()},
                      {dmaTransfer, row.dmaTransfer.name, nameOf(row.dmaTransfer).c_str()},
                      {kernelModeStream},
                  },
                  status);
    setUpSettings({task, board->getDeviceGUID(), kUserSide}, {{userModeStream}}, status);
    setUpMore(kernelSide, status);
    create(dmaExpert, status);
    if (dmaExpert) dmaExpert->initialize(task, status);
    // One test covers all the steps above, because they report into the same `status`. A positive
    // code still counts as complete.
    isComplete = status.code >= 0;
}

// --- the stream

template <class Direction> void tCDIOStreamSettingsBuilder<Direction>::buildSettings(tStatus2& status)
{
    // An error that the caller brings along is kept; -50004 is set only where there is none and
    // `initialize` did not get to its end.
    if (status.code >= 0 && !isComplete) status.code = -50004;
    if (status.code < 0) return;
    buildStream(status);
    controlProviders->addProvider(this, 1, 1, status);
}

// The row says which member of the node holds the mechanism, so input and output share this
// switch. Both DMA values take the same path. An unknown value is an error only if the row has a
// line for it; otherwise `status` stays as it is and nothing is built.
template <class Direction> void tCDIOStreamSettingsBuilder<Direction>::buildStream(tStatus2& status)
{
    constexpr const tCDIODirectionRow& row = Direction::kRow;
    switch ((node->*row.mechanism).value) {
    case nQVBEVA100::kTransferByDMA:
    case nQVBEVA100::kTransferAsDMA: return buildDMATransfer(status);
    case nQVBEVA100::kTransferByInterrupt: return buildInterruptTransfer(status);
    case nQVBEVA100::kTransferImmediate: return buildImmediateTransfer(status);
    default:
        if (row.mechanismLine) row.source.report(status, -50003, row.mechanismLine);
    }
}

// Used by the transfers by interrupt and by DMA, for which the direction decides when the FIFO
// asks to be served. The immediate transfer bypasses this and commits `fifo` itself.
template <class Direction> void tCDIOStreamSettingsBuilder<Direction>::commitFIFO(tStatus2& status)
{
    fifo.settings.primaryModeFlag = getRequest().code;
    fifo.settings.secondaryModeFlag = 1;
    fifo.commit(status);
}

// The last step of each transfer. After an error the group is not told of a stream whose settings
// may not have reached the task.
template <class Direction> void tCDIOStreamSettingsBuilder<Direction>::setStream(u32 stream, tStatus2& status)
{
    if (status.code >= 0) (group->*Direction::kRow.setStreamID)(stream, status);
}

// --- at interrupt time, through a buffer

template <class Direction>
void tCDIOStreamSettingsBuilder<Direction>::buildInterruptTransfer(tStatus2& status)
{
    removeDMATransfer();
    removeImmediateTransfer();
    commitFIFO(status);

    auto& stream = userModeStream.settings;
    // Links the two halves of the buffer: the user-mode stream names the kernel-mode one by its
    // runtime ID, and the transfer further down names the same one as its buffer.
    stream.setKernelPrimitiveID(kernelModeStream.getRuntimeID());
    stream.setMainBufferSizeInSampleAggregates(node->bufferSize);
    stream.setSampleAggregateSizeInBytes(board->getSampleWidth());
    stream.setAccessorDeployment(1);
    describe(stream);
    // Kept in a variable because two commits need the same answer: that of the user-mode stream
    // and, after `acceptChanges`, that of the interrupt transfer.
    const u32 linksChanged = stream.requiresModifiedLinks();
    userModeStream.commit(status, linksChanged);
    stream.acceptChanges();
    kernelModeStream.settings.setAccessorDeployment(1);
    kernelModeStream.commit(status);
    kernelModeStream.settings.acceptChanges();

    auto& transfer = interruptTransfer.settings;
    transfer.bufferSupervisorKey = kernelModeStream.getRuntimeID();
    transfer.fifoSupervisorKey = fifo.getRuntimeID();
    // Twice the FIFO: a depth of 1024 gives a limit of 2048.
    transfer.chunkLimit = 2 * getFIFODepth();
    describe(transfer, status);
    interruptTransfer.commit(status, linksChanged);
    // The task meets the samples at the user-mode end of the buffer, hence the user side and the
    // buffer's flavor. The immediate transfer has no buffer and uses the kernel side and `flavor`
    // instead.
    terminal =
        makeTerminal({kUserSide, board->getSampleWidth(), userModeStream.getRuntimeID(), bufferFlavor.get()});
    setStream(userModeStream.getRuntimeID(), status);
}

// --- on the caller's thread

template <class Direction>
void tCDIOStreamSettingsBuilder<Direction>::buildImmediateTransfer(tStatus2& status)
{
    removeInterruptTransfer();
    removeDMATransfer();
    auto& transfer = immediateTransfer.settings;
    transfer.fifoSupervisorKey = fifo.getRuntimeID();
    transfer.fifoDepth = getFIFODepth();
    transfer.sampleMode = isFinite();
    transfer.totalSamples = node->samplesPerChannel;
    // Of the `describe` hooks only this one is not const, so a direction may also change members
    // such as `fifo` in it. It therefore has to run before both commits.
    describe(transfer);
    fifo.commit(status);
    immediateTransfer.commit(status);
    terminal =
        makeTerminal({kKernelSide, board->getSampleWidth(), immediateTransfer.getRuntimeID(), flavor.get()});
    setStream(immediateTransfer.getRuntimeID(), status);
}

// --- by DMA, through a buffer of the DMA expert

template <class Direction> void tCDIOStreamSettingsBuilder<Direction>::buildDMATransfer(tStatus2& status)
{
    removeInterruptTransfer();
    removeImmediateTransfer();
    // The expert must know everything before `build`. An error here ends the path before the
    // expert is built and before the settings below are committed.
    describeDMA(status);
    if (status.code < 0) return;
    dmaExpert->build(status);

    auto& transfer = dmaTransfer.settings;
    // Both IDs come from the expert once it is built; they tie the transfer to its DMA channel and
    // coordinator.
    transfer.dmaChannelId = dmaExpert->getDMAChannelID(status);
    transfer.coordinatorId = dmaExpert->getCoordinatorID(status);
    if (board->getBusKind() == kBusUSB)
        transfer.endpointIdentifier = {board->getDeviceGUID(), nPrimitiveName::KelvaneEndpointManager, 0};
    describe(transfer);
    dmaTransfer.commit(status, 1);
    commitFIFO(status);
    // The stream belongs to the expert here, so `terminal` is not filled in; `getStreamTerminals`
    // asks the expert for it.
    setStream(dmaExpert->getStreamPrimitiveID(status), status);
}

template <class Direction> void tCDIOStreamSettingsBuilder<Direction>::describeDMA(tStatus2& status)
{
    constexpr const tCDIODirectionRow& row = Direction::kRow;
    describeInterval(*dmaExpert, {row.intervalID, node->*row.interval, node->bufferSize}, row.source,
                     row.intervalLine, status);
    const u32 sampleWidth = board->getSampleWidth();
    dmaExpert->setDeviceGUID(board->getDeviceGUID(), status);
    dmaExpert->setSampleAggregateSizeInBytes(sampleWidth, status);
    dmaExpert->setSampleAggregatesPerSecond(node->sampleRate, status);
    dmaExpert->setBufferSize(node->bufferSize, status);
    dmaExpert->setIsBufferReuseAllowed(node->*row.isBufferReused, status);
    dmaExpert->setWaitBehavior(getWaitBehavior(node->waitMode), status);
    dmaExpert->setSleepTime(node->sleepTimeMs, status);
    if (board->getBusKind() == kBusUSB) describeEndpoint(status);

    nQVGRODR100::tDMAConfigParamBlock hardware = describeSamples(sampleWidth, sampleWidth, status);
    // The direction has its say after the general values, so it can replace them, and before the
    // block is handed over, so that its changes to `hardware` still count.
    describe(*dmaExpert, hardware, status);
    dmaExpert->setConfigParamBlock(hardware, status);
}

template <class Direction> void tCDIOStreamSettingsBuilder<Direction>::describeEndpoint(tStatus2& status)
{
    constexpr u32 kLastVariant = 2;
    for (const u32 value : {255u, 2u}) dmaExpert->setOption(tDMAOption::endpoint, value, status);
    for (const auto choice : Direction::kRow.endpointChoices)
        dmaExpert->setOption(tDMAOption::endpoint, (node->*choice).value, status);
    // Passed on only up to `kLastVariant`: a bus word of 1 becomes an option, a 3 does not.
    if (board->getBusWord() <= kLastVariant)
        dmaExpert->setOption(tDMAOption::endpoint, board->getBusWord(), status);
}

// --- what the task no longer needs

template <class Direction> void tCDIOStreamSettingsBuilder<Direction>::removeInterruptTransfer()
{
    using tAll = std::initializer_list<tSettingsManagerBase*>;
    // Those that refer to another go first: the transfer and the user-mode stream both hold the ID
    // of the kernel-mode stream, which is removed last. Failures end in the scratch status and do
    // not stop the next removal.
    for (tSettingsManagerBase* settings : tAll{&interruptTransfer, &userModeStream, &kernelModeStream})
        dropped([&](tStatus2& scratch) { settings->remove(scratch); });
}

template <class Direction> void tCDIOStreamSettingsBuilder<Direction>::removeImmediateTransfer()
{
    dropped([&](tStatus2& scratch) { immediateTransfer.remove(scratch); });
}

// The expert may have settings in the task although those of the transfer did not get there.
template <class Direction> void tCDIOStreamSettingsBuilder<Direction>::removeDMATransfer()
{
    dropped([&](tStatus2& scratch) { dmaTransfer.remove(scratch); });
    // There is no expert if `initialize` stopped early or could not create one.
    if (dmaExpert) dropped([&](tStatus2& scratch) { dmaExpert->release(scratch); });
}

template <class Direction> void tCDIOStreamSettingsBuilder<Direction>::releaseSettings(tStatus2&)
{
    // All three are removed, whichever was built. The FIFO goes last because the interrupt and
    // immediate transfers refer to it by its ID.
    removeInterruptTransfer();
    removeDMATransfer();
    removeImmediateTransfer();
    dropped([&](tStatus2& scratch) { fifo.remove(scratch); });
}

// --- for the task

template <class Direction>
void tCDIOStreamSettingsBuilder<Direction>::getStreamTerminals(iItemAdder<nQVFENQ200::tTerminal>& to,
                                                               u32& changed, tStatus2& status)
{
    if (status.code < 0) return;
    // The DMA settings being in the task means that the expert owns the stream; otherwise
    // `terminal` holds what the last build made. `changed` is set in both cases, but left alone
    // when `status` comes in with an error.
    if (dmaTransfer.isAdded())
        dmaExpert->getStreamTerminals(to, changed, status);
    else
        to.add(terminal, status);
    changed = 1;
}

template <class Direction>
void tCDIOStreamSettingsBuilder<Direction>::addDMAOperations(tAddOperations add, tControlOperations& to,
                                                             tStatus2& status) const
{
    // `add` selects which of the expert's operations to append. With another transfer in use,
    // nothing is added and `status` stays as it is.
    if (status.code >= 0 && dmaTransfer.isAdded()) ((*dmaExpert).*add)(to, status);
}

// The member functions are defined in this source file, so each direction in use must be
// instantiated here or its users will not link.
template class tCDIOStreamSettingsBuilder<tCDIOInputStream>;
template class tCDIOStreamSettingsBuilder<tCDIOOutputStream>;
}
