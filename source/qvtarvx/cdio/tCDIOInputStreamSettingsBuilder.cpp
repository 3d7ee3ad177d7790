/*
 * Builds the settings of an input stream and lists the control operations that run it. setUpMore
 * prepares the managers; buildStream then branches on node->streamKind. A sample clock uses the
 * base class's transfers alone, a hardware change puts change detection in front of them, and a
 * software change replaces them with port readers. The describe overloads turn the node's choices
 * into each type of settings. Change detection leaves its runtime id, a committed flag and the
 * mask of reserved lines in the node, and releaseSettings clears them.
 */
#include "source/qvtarvx/cdio/tCDIOInputStreamSettingsBuilder.h"

#include "platform/qvfawp/names.h"
#include "source/qvtarvx/sampleTransfers.h"

namespace nQVUJX100 {
using namespace nQVFUX100;
using namespace nQVBEVA100;
using enum nQVDOSK100::tActionCode;

namespace {
constexpr const tErrorSource& kSource = tCDIOInputStream::kRow.source;
constexpr u32 kPortZero = 0;
}

void tCDIOInputStreamSettingsBuilder::setUpMore(const tSettingsPlace& place, tStatus2& status)
{
    if (status.code < 0) return;
    setUpSettings(
        place,
        {
            {changeDetection, nPrimitiveName::ChangeDetectionPrim, "nQVUJR100::tChangeDetectionSupervisor"},
            {watchedLines, nQVFAW100::kImmedDigPrimName,
             board->getStaticSupervisorName(kPortZero, status).c_str()},
            {combinedReader, nullptr, "nQVFAW100::tDigCombiningReaderSup"},
        },
        status);
    // Counts the ports of the board, not of the task, because buildReaders indexes by port number.
    // The vector gets its full size before the loop, so no reader moves once it is set up.
    const std::size_t portCount = board->getPortCapsList().size();
    kSource.allocating(status, 1206, [&] { portReaders = decltype(portReaders)(portCount); });
    for (auto& reader : portReaders)
        setUpSettings(place, {{reader, nullptr, nQVFAW100::kImmedDigReaderSupName}}, status);
}

void tCDIOInputStreamSettingsBuilder::buildStream(tStatus2& status)
{
    // Snapshots come first because they fill in sampleSize and readableKey, which
    // buildChangeDetection then commits with the rest of its settings.
    if (node->streamKind == kSoftwareChangeStream) buildSnapshots(status);
    if (node->streamKind != kSampleClockStream) buildChangeDetection(status);
    if (node->streamKind != kSoftwareChangeStream) tCDIOStreamSettingsBuilder::buildStream(status);
}

// --- what input adds to the transfers

auto tCDIOInputStreamSettingsBuilder::getRequest() const -> tRequest
{
    // Answers a code for the condition and the samples it waits for. With half a FIFO being 512
    // samples, kInputHalfFull gives {1, 512} and kInputNotEmpty {0, 1}; an unknown condition gets
    // code -1 with 512.
    switch (node->inputRequestCondition.value) {
    case kInputNotEmpty: return {0, 1};
    case kInputHalfFull: return {1, getHalfFIFO()};
    default: return {-1, getHalfFIFO()};
    }
}

void tCDIOInputStreamSettingsBuilder::describe(nQVGRORL100::tBufferInputStreamUserModeSettings& stream) const
{
    stream.setMirrorBufferSizeInSampleAggregates(0);
    stream.setIsContinuous(node->sampleMode == kContinuous);
    stream.setIsOverwritingInMainBufferAllowed(node->overwrite);
    stream.setPreReferenceTriggerSampleAggregates(0);
    stream.setTotalSampleAggregatesToAcquire(isFinite() ? node->samplesPerChannel : 0);
    stream.setSampleAggregatesPerSecond(node->sampleRate);
}

void tCDIOInputStreamSettingsBuilder::describe(nQVUJR100::tCDIInterruptTransferSettings& transfer,
                                               tStatus2&) const
{
    transfer.sampleMode = isFinite();
    transfer.transferUnit = getRequest().sampleCount;
    transfer.totalSamples = isFinite() ? node->samplesPerChannel : 0;
}

void tCDIOInputStreamSettingsBuilder::describe(nQVUJR100::tCDIImmediateTransferSettings& transfer)
{
    transfer.keepNewest = transfer.warnWhenDataRemain = isSinglePoint();
    // Seconds between two samples: 1000 Hz gives 0.001. A rate of 0 gives an interval of 0 instead
    // of a division by zero.
    transfer.sampleInterval = tSSTimeAbsolute(node->sampleRate > 0.0 ? 1.0 / node->sampleRate : 0.0);
}

void tCDIOInputStreamSettingsBuilder::describe(nQVUJR100::tCDI_DMATransferSettings& transfer) const
{
    transfer.finite = isFinite();
}

void tCDIOInputStreamSettingsBuilder::describe(nQVGRODX100::iInputDMADataTransferExpert& expert,
                                               nQVGRODR100::tDMAConfigParamBlock&, tStatus2& status) const
{
    expert.setIsContinuous(node->sampleMode == kContinuous, status);
    expert.setPretriggerSampleAggregates(0, status);
    expert.setTotalSampleAggregates(node->samplesPerChannel, status);
}

// --- changes of lines

void tCDIOInputStreamSettingsBuilder::buildSnapshots(tStatus2& status)
{
    const u32 sampleSize = buildReaders(status);
    if (status.code < 0) return;
    changeDetection.settings.sampleSize = sampleSize;
    terminal = makeTerminal({kKernelSide, sampleSize, changeDetection.getRuntimeID(), flavor.get()});
    group->setInputStreamID(changeDetection.getRuntimeID(), status);
    // buildStream skips the base class for this kind of stream, so transfers left from an earlier
    // build have to go here.
    removeDMATransfer();
    removeImmediateTransfer();
    removeInterruptTransfer();
}

// A snapshot has the lines of all ports, one port behind the other. Answers its size in bytes.
u32 tCDIOInputStreamSettingsBuilder::buildReaders(tStatus2& status)
{
    std::vector<std::pair<u32, u32>> readers; // runtime id, bytes
    u32 sampleSize = 0;
    // Clears every reader first, so that a port which has left the task since the last build keeps
    // none.
    for (auto& reader : portReaders) reader.remove(status);
    for (const tSubdeviceNode* port : lineTree->getSubdevices()) {
        // The port number is the index into portReaders, so it is checked before use. The status
        // test below also ends the loop after the commit of an earlier port failed.
        if (status.code >= 0 && port->getNumber() >= portReaders.size()) kSource.report(status, -50150, 715);
        if (status.code < 0) return 0;
        auto& reader = portReaders[port->getNumber()];
        reader.settings.lineMask = port->getLineMask();
        reader.settings.primitiveID = port->immediatePrimitiveID;
        reader.settings.width = port->getBytePortWidth();
        reader.commit(status);
        kSource.allocating(status, 732,
                           [&] { readers.emplace_back(reader.getRuntimeID(), port->getByteCount()); });
        sampleSize += port->getByteCount();
    }

    // A single port is read directly, and a combined reader from an earlier build is removed. From
    // two ports on, change detection reads through the combined reader, which gets each port's id
    // and byte count in the order of the loop above.
    if (readers.size() < 2) {
        changeDetection.settings.readableKey = readers.empty() ? kNoRuntimeID : readers.front().first;
        combinedReader.remove(status);
    } else {
        changeDetection.settings.readableKey = combinedReader.getRuntimeID();
        combinedReader.settings.setReadables(readers, status);
        combinedReader.commit(status, 1);
    }
    return sampleSize;
}

void tCDIOInputStreamSettingsBuilder::buildChangeDetection(tStatus2& status)
{
    if (status.code < 0) return;
    u32 rising = 0, falling = 0;
    for (const u32 lines : node->risingEdgeMasks) rising |= lines;
    for (const u32 lines : node->fallingEdgeMasks) falling |= lines;
    const u32 linesOfOthers = rising | falling;
    for (const tSubdeviceNode* port : lineTree->getSubdevices())
        for (tLineNode* each : port->getLines()) {
            const auto* const line = nQVBRQ100::strictCast<tCDIOLineNode>(each, status.code);
            if (!line) return;
            const u32 bit = 1u << (line->getLineNumber() & 31);
            if (line->detectsRisingEdges) rising |= bit;
            if (line->detectsFallingEdges) falling |= bit;
        }

    const bool isByHardware = node->streamKind == kHardwareChangeStream;
    // Only a hardware change stream that does not transfer by interrupt names the DMA transfer in
    // transferKey; otherwise the key is kNoRuntimeID.
    const bool endsTransfer = isByHardware && node->inputTransferMechanism.value != kTransferByInterrupt;
    nQVUJR100::tChangeDetectionSettings& changes = changeDetection.settings;
    changes.schedulerKey = node->changeDetectionAttribute8784;
    changes.risingEdges = rising;
    changes.fallingEdges = falling;
    changes.transferKey = endsTransfer ? dmaTransfer.getRuntimeID() : kNoRuntimeID;
    changes.withoutBuffer = isByHardware;
    changes.stopAfterLimit = isFinite();
    changes.sampleLimit = node->samplesPerChannel;
    changeDetection.commit(status, 1);
    // The node learns the id and the committed flag only after the commit succeeded.
    if (status.code < 0) return;
    node->changeDetectionRuntimeID = changeDetection.getRuntimeID();
    node->changeDetectionCommitted = 1;
    reserveWatchedLines(linesOfOthers, status);
}

// Nobody else may drive them meanwhile.
void tCDIOInputStreamSettingsBuilder::reserveWatchedLines(u32 lines, tStatus2& status)
{
    // lastCombinedMask starts at 0, so a task without lines of others has nothing to commit here.
    if (lines == node->lastCombinedMask) return;
    watchedLines.settings.lineMask = lines;
    watchedLines.commit(status);
    // Recorded only on success, so that the next build tries again after a failure.
    if (status.code >= 0) node->lastCombinedMask = lines;
}

void tCDIOInputStreamSettingsBuilder::releaseSettings(tStatus2& status)
{
    tCDIOStreamSettingsBuilder::releaseSettings(status);
    // dropped is not given status, so a failure to remove these two stays out of the caller's
    // result, whereas merged gets status for the readers. Change detection goes before the readers
    // it can refer to.
    dropped([&](tStatus2& scratch) { changeDetection.remove(scratch); });
    dropped([&](tStatus2& scratch) { watchedLines.remove(scratch); });
    for (auto& reader : portReaders) merged(status, [&](tStatus2& scratch) { reader.remove(scratch); });
    merged(status, [&](tStatus2& scratch) { combinedReader.remove(scratch); });
    if (!node) return;
    node->changeDetectionRuntimeID = kNoRuntimeID;
    node->changeDetectionCommitted = 0;
    // watchedLines is gone by now. With the old mask left here, reserveWatchedLines would take the
    // same lines for reserved and skip the commit.
    node->lastCombinedMask = 0;
}

// --- control operations

void tCDIOInputStreamSettingsBuilder::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    // Change detection follows the DMA transfer whose id it may hold, and the DMA expert's
    // operations come last.
    addControlOperations(to,
                         {{&userModeStream, kCommit},
                          {&fifo, kCommit},
                          {&interruptTransfer, kCommit},
                          {&immediateTransfer, kCommit},
                          {&dmaTransfer, kCommit},
                          {&watchedLines, kCommit},
                          {&changeDetection, kCommit}},
                         status);
    addDMAOperations(&iControlProviderExpert::addCommitControlOperations, to, status);
}

void tCDIOInputStreamSettingsBuilder::addStartControlOperations(tControlOperations& to, tStatus2& status)
{
    // The DMA expert goes first, then arming, then starting. Change detection starts last, so that
    // the stream and its transfers are started before changes are watched for.
    addDMAOperations(&iControlProviderExpert::addStartControlOperations, to, status);
    addControlOperations(to,
                         {{&fifo, kArm},
                          {&interruptTransfer, kArm},
                          {&dmaTransfer, kArm},
                          {&userModeStream, kStart},
                          {&interruptTransfer, kStart},
                          {&immediateTransfer, kStart},
                          {&dmaTransfer, kStart},
                          {&changeDetection, kStart}},
                         status);
}

void tCDIOInputStreamSettingsBuilder::addStopControlOperations(tControlOperations& to, tStatus2& status)
{
    // The transfers and the user mode stream stop before anything is disarmed. The DMA expert,
    // first at the start, comes last.
    addControlOperations(to,
                         {{&dmaTransfer, kStop},
                          {&interruptTransfer, kStop},
                          {&immediateTransfer, kStop},
                          {&userModeStream, kStop},
                          {&dmaTransfer, kDisarm},
                          {&interruptTransfer, kDisarm},
                          {&fifo, kDisarm},
                          {&changeDetection, kStop}},
                         status);
    addDMAOperations(&iControlProviderExpert::addStopControlOperations, to, status);
}

void tCDIOInputStreamSettingsBuilder::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    // Runs against the order of commit: the DMA expert and change detection lead, the FIFO and the
    // user mode stream close.
    addDMAOperations(&iControlProviderExpert::addUncommitControlOperations, to, status);
    addControlOperations(to,
                         {{&changeDetection, kUncommit},
                          {&dmaTransfer, kUncommit},
                          {&interruptTransfer, kUncommit},
                          {&immediateTransfer, kUncommit},
                          {&fifo, kUncommit},
                          {&userModeStream, kUncommit}},
                         status);
}
}
