/*
 * Builds the settings of an output stream, adds a second, small input stream that reads the lines
 * back, and lists the control operations. The base class builds the transfers and asks getRequest
 * and the describe overloads for what is particular to output. Much depends on isRepeatedOnboard:
 * when the FIFO repeats a waveform by itself, the buffer size takes the place of the sample count.
 * Read-back is built only after the base class has added a FIFO, and it is released before the
 * base class's settings.
 */
#include "source/qvtarvx/cdio/tCDIOOutputStreamSettingsBuilder.h"

#include "platform/qvfawp/names.h"
#include "source/qvtarvp/cdio/tCDIOTransferPrimitive.h"
#include "source/qvtarvx/sampleTransfers.h"

#include <algorithm>

namespace nQVUJX100 {
using namespace nQVFUX100;
using namespace nQVBEVA100;
using enum nQVDOSK100::tActionCode;
using enum nQVUJP100::tCDIOSampleMode;
using nQVGRODX100::tDMAOption;

namespace {
constexpr const tErrorSource& kSource = tCDIOOutputStream::kRow.source;
}

void tCDIOOutputStreamSettingsBuilder::setUpMore(const tSettingsPlace& place, tStatus2& status)
{
    // An input flavor in an output builder, because reading back is an input stream of its own.
    readBackFlavor.reset(nQVFENQ200::tStreamFlavorFactory::createInputStreamFlavor(status));
    setUpSettings(place,
                  {{lineReader, nullptr, nQVFAW100::kImmedDigReaderSupName},
                   {readBackStream, nullptr, nQVFAW100::kDigInputStreamSupName}},
                  status);
}

void tCDIOOutputStreamSettingsBuilder::buildStream(tStatus2& status)
{
    tCDIOStreamSettingsBuilder::buildStream(status);
    // Has to follow the base class, whose build decides whether the FIFO settings are added.
    if (fifo.isAdded()) buildReadBack(status);
}

// --- what output adds to the transfers

auto tCDIOOutputStreamSettingsBuilder::getRequest() const -> tRequest
{
    // Half full or less waits for room for half a FIFO, not full counts with the whole depth. Code
    // 2 is tested again by the interrupt transfer; an unknown condition gives {-1, 0}.
    switch (node->outputRequestCondition.value) {
    case kOutputHalfFullOrLess: return {1, getHalfFIFO()};
    case kOutputNotFull: return {2, getFIFODepth()};
    default: return {-1, 0};
    }
}

void tCDIOOutputStreamSettingsBuilder::describe(
    nQVGRORL100::tBufferOutputStreamUserModeSettings& stream) const
{
    // A finite output that fits into the FIFO asks for exactly its own samples instead of the
    // count of the request condition. The setter below wants bytes: 512 samples of 4 bytes give
    // 2048.
    const u32 requested =
        node->samplesFitOnboard ? static_cast<u32>(node->onboardSampleCount) : getRequest().sampleCount;
    stream.setIsRegenerationFromMainBufferAllowed(node->allowRegeneration);
    stream.setUseOnlyOnboardMemory(node->useOnlyOnboardMemory.value);
    stream.setDeviceFIFOTransferRequestConditionInBytes(board->getSampleWidth() * requested);
}

void tCDIOOutputStreamSettingsBuilder::describe(nQVUJR100::tCDOInterruptTransferSettings& transfer,
                                                tStatus2& status) const
{
    const tRequest request = getRequest();
    // Not full moves single samples, the other conditions half a FIFO at a time.
    transfer.transferUnit = request.code == 2 ? 1 : getHalfFIFO();
    transfer.mode = isFinite() ? kCDIOFinite : kCDIOContinuous;
    transfer.totalSamples = isFinite() ? node->samplesPerChannel : nQVUJR100::kNotSet;
    // A finite task must not prefill more than it has: with a request of 2048 samples and 100
    // samples per channel, 100 are prefilled. Without an end, it is the full 2048.
    transfer.prefillCount =
        isFinite() ? std::min(request.sampleCount, node->samplesPerChannel) : request.sampleCount;
    // From here on only endless output that the FIFO repeats by itself. A board that cannot do
    // this gets an error; otherwise the whole buffer is prefilled, since the FIFO can repeat only
    // what it holds.
    if (isFinite() || !isRepeatedOnboard()) return;
    if (!board->getRegeneratesFromFIFO()) return kSource.report(status, -200656, 612);
    transfer.mode = kCDIORegenerated;
    transfer.prefillCount = node->bufferSize;
}

void tCDIOOutputStreamSettingsBuilder::describe(nQVUJR100::tCDOImmediateTransferSettings& transfer)
{
    transfer.word5 = transfer.writePath = isSinglePoint();
    // This write to the FIFO settings is why the overload cannot be const.
    fifo.settings.secondaryModeFlag = 0;
}

void tCDIOOutputStreamSettingsBuilder::describe(nQVUJR100::tCDO_DMATransferSettings& transfer) const
{
    // Finite wins over repetition. For continuous output the method leaves totalSamples and
    // prefillCount as they were; a repeated waveform uses the buffer size as its total.
    transfer.mode = isFinite() ? kCDIOFinite : isRepeatedOnboard() ? kCDIORegenerated : kCDIOContinuous;
    if (transfer.mode == kCDIOContinuous) return;
    transfer.totalSamples = static_cast<i32>(isFinite() ? node->samplesPerChannel : node->bufferSize);
    transfer.prefillCount = static_cast<i32>(getRequest().sampleCount);
}

// The FIFO takes a waveform only once that it repeats without end.
void tCDIOOutputStreamSettingsBuilder::describe(nQVGRODX100::iOutputDMADataTransferExpert& expert,
                                                nQVGRODR100::tDMAConfigParamBlock& hardware,
                                                tStatus2& status) const
{
    constexpr u32 kRequestMode = 65540, kRequestWhenNotFull = 65551;
    const u32 isOnboardOnly = node->useOnlyOnboardMemory.value;
    // Set whatever outputRequestCondition says; the node's condition is not asked here.
    hardware.setEnumerated(kRequestMode, kRequestWhenNotFull, status);
    expert.setUseOnlyOnboardMemory(isOnboardOnly, status);
    // For endless output from onboard memory, one pass over the buffer is the whole transfer: with
    // a buffer of 500 samples the total is 500, whatever samplesPerChannel says. For the same
    // reason the expert is not told that it is continuous.
    expert.setTotalSampleAggregates(isOnboardOnly && !isFinite() ? node->bufferSize : node->samplesPerChannel,
                                    status);
    expert.setIsContinuous(!isOnboardOnly && node->sampleMode == kContinuous, status);
    const u32 sampleWidth = board->getSampleWidth();
    // Both options are in bytes; only USB boards get the endpoint option, with the width of one
    // sample.
    expert.setOption(tDMAOption::deviceFIFO, sampleWidth * getFIFODepth(), status);
    if (board->getBusKind() == kBusUSB) expert.setOption(tDMAOption::endpoint, sampleWidth, status);
}

// --- what the lines show

void tCDIOOutputStreamSettingsBuilder::buildReadBack(tStatus2& status)
{
    // Without a port there is nothing to read back, and front() below needs at least one.
    if (status.code < 0 || lineTree->getSubdevices().empty()) return;
    const tSubdeviceNode& port = *lineTree->getSubdevices().front();
    const u32 width = board->getSampleWidth();
    lineReader.settings.lineMask = port.getLineMask();
    lineReader.settings.primitiveID = port.immediatePrimitiveID;
    lineReader.settings.width = width;
    // The stream reads through lineReader, so it takes that reader's id, and the reader is
    // committed before it.
    readBackStream.settings.readableID = lineReader.getRuntimeID();
    readBackStream.settings.width = width;
    lineReader.commit(status);
    readBackStream.commit(status);
    readBackTerminal =
        makeTerminal({kKernelSide, width, readBackStream.getRuntimeID(), readBackFlavor.get()});
    // Gives an output task an input stream as well, which is how its group comes to know the
    // read-back.
    group->setInputStreamID(readBackStream.getRuntimeID(), status);
}

void tCDIOOutputStreamSettingsBuilder::getStreamTerminals(iItemAdder<nQVFENQ200::tTerminal>& to, u32& changed,
                                                          tStatus2& status)
{
    tCDIOStreamSettingsBuilder::getStreamTerminals(to, changed, status);
    // Added behind the base class's terminals, and not at all when those failed.
    if (status.code >= 0) to.add(readBackTerminal, status);
}

void tCDIOOutputStreamSettingsBuilder::releaseSettings(tStatus2& status)
{
    // The read-back goes first, and its failures stay out of status because dropped is not given
    // it.
    dropped([&](tStatus2& scratch) { lineReader.remove(scratch); });
    dropped([&](tStatus2& scratch) { readBackStream.remove(scratch); });
    tCDIOStreamSettingsBuilder::releaseSettings(status);
}

// --- control operations

void tCDIOOutputStreamSettingsBuilder::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    addControlOperations(to, {{&userModeStream, kCommit}}, status);
    addDMAOperations(&iControlProviderExpert::addCommitControlOperations, to, status);
    addControlOperations(to,
                         {{&dmaTransfer, kCommit},
                          {&interruptTransfer, kCommit},
                          {&immediateTransfer, kCommit},
                          {&fifo, kCommit}},
                         status);
}

void tCDIOOutputStreamSettingsBuilder::addStartControlOperations(tControlOperations& to, tStatus2& status)
{
    // The user mode stream starts before the DMA expert, and both before the transfers, so that
    // the source of samples runs before anything draws on it.
    addControlOperations(
        to, {{&dmaTransfer, kArm}, {&interruptTransfer, kArm}, {&fifo, kArm}, {&userModeStream, kStart}},
        status);
    addDMAOperations(&iControlProviderExpert::addStartControlOperations, to, status);
    addControlOperations(
        to, {{&interruptTransfer, kStart}, {&immediateTransfer, kStart}, {&dmaTransfer, kStart}}, status);
}

void tCDIOOutputStreamSettingsBuilder::addStopControlOperations(tControlOperations& to, tStatus2& status)
{
    // Goes back from the hardware to the computer: transfers, DMA expert, user mode stream.
    // Disarming waits until all of these have stopped.
    addControlOperations(
        to, {{&dmaTransfer, kStop}, {&interruptTransfer, kStop}, {&immediateTransfer, kStop}}, status);
    addDMAOperations(&iControlProviderExpert::addStopControlOperations, to, status);
    addControlOperations(
        to,
        {{&userModeStream, kStop}, {&fifo, kDisarm}, {&interruptTransfer, kDisarm}, {&dmaTransfer, kDisarm}},
        status);
}

void tCDIOOutputStreamSettingsBuilder::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    // Reverses commit: the FIFO leads, the transfers follow, then the DMA expert, and the user
    // mode stream goes last.
    addControlOperations(to,
                         {{&fifo, kUncommit},
                          {&interruptTransfer, kUncommit},
                          {&immediateTransfer, kUncommit},
                          {&dmaTransfer, kUncommit}},
                         status);
    addDMAOperations(&iControlProviderExpert::addUncommitControlOperations, to, status);
    addControlOperations(to, {{&userModeStream, kUncommit}}, status);
}
}
