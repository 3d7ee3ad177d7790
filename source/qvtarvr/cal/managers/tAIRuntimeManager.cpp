/*
 * Keeps a small run-time of supervisors for calibration readings and runs finite acquisitions on
 * it. Creating it goes from handles to default settings, which refer to those handles, then to the
 * supervisors and the start. Each configureAcquisition changes settings and queues the updates;
 * readSamples applies them, goes through a table of steps, reads the scans and undoes the steps in
 * reverse. Whether the board has DMA and whether it is local, both found by the constructor,
 * decide which parts take part.
 */
#include "source/qvtarvr/cal/managers/tAIRuntimeManager.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvpellox/mxa/nString.h"
#include "platform/qvgrop/iReadable.h"
#include "platform/qvvoskp/tDriverBroker.h"
#include "platform/qvvunp/process.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/cal/managers/suspendedBoard.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <cstring>
#include <ranges>

namespace nQVUJR100 {
using namespace nQVDOSK100;
using nQVGRORL100::tNetworkProxyPrimitiveSettings;
using nQVUJP100::tAIScanEntry;

static constexpr tErrorSource kSource{"source/qvtarvr/cal/managers/tAIRuntimeManager"};

// An update in configureAcquisition has to name the same environment in which addSupervisors put
// the part.
static const tEnvironmentID kUserEnvironment(kUserSide, 0), kTargetEnvironment(kKernelSide, 0);

tAIRuntimeManager::tAIRuntimeManager(tDriverProxy& driver, const tDeviceCapabilityRecord& record,
                                     tStatus2& status)
    : record(record), hasDMA(record.ai->transfers->dma)
{
    if (status.code < 0) return;
    device = driver.getDeviceGUID(status);
    hostName = driver.getHostName(status);
    isLocal = isLocalHostName(hostName, 0);
    // Comes before createRuntime, whose default settings already use the sample size for the
    // lengths and the network parts.
    setSampleSizeInBytes(record.ai->samples->sampleSize, status);
    createRuntime(status);
}

// --------------------------------------------------------------------------------------- the run-time

void tAIRuntimeManager::createRuntime(tStatus2& status)
{
    if (status.code < 0 || runtime) return;
    runtime.create(hostName, status);
    // Handles come first because the default settings store those of other parts, such as the
    // buffer and FIFO keys of the interrupt transfer.
    allocateRuntimeHandles(status);
    allocating(status.code, [&] { applyDefaultSettings(status); });
    addSupervisors(status);
    runtime.start(status);
    explainSuspendedBoard(status);
    if (status.code < 0) destroyRuntime(status); // the next acquisition tries again
}

void tAIRuntimeManager::destroyRuntime(tStatus2& status)
{
    runtime.destroy(status);
}

void tAIRuntimeManager::allocateRuntimeHandles(tStatus2& status)
{
    if (status.code < 0) return;
    const auto allocate = [&](std::initializer_list<tPrimitiveSettings*> parts) {
        for (tPrimitiveSettings* part : parts) part->runtimePrimitiveID = runtime->allocateHandle(status);
    };
    allocate({&frontEnd, &timing, &adc, &fifo, &subsystem, &stream, &buffer});
    // DMA and interrupt transfer exclude each other, so only the parts of one get handles.
    if (hasDMA)
        allocate({&tap, &coordinator, &dmaTransfer});
    else
        allocate({&interruptTransfer});
    if (!isLocal) allocate({&networkProxy, &networkDispatcher});
}

// What all acquisitions have in common.
void tAIRuntimeManager::applyDefaultSettings(tStatus2& status)
{
    if (status.code < 0) return;
    // The names are the same for every board; the device GUID ties the identifier to this one.
    const auto identify = [&](auto& settings, const char* name) {
        settings.identifier = tGeneralIdentifier(device, name, 0);
    };
    identify(frontEnd, nPrimitiveName::AIScanningFrontEnd);
    identify(timing, nPrimitiveName::AITimingController);
    identify(adc, nPrimitiveName::AI_ADC);
    identify(fifo, nPrimitiveName::AIDeviceFIFO);
    identify(subsystem, nPrimitiveName::AISubsystem);
    // Both transfers are identified, though addSupervisors adds only the one that hasDMA selects.
    identify(dmaTransfer, nPrimitiveName::AI_DMATransfer);
    identify(interruptTransfer, nPrimitiveName::AIInterruptTransfer);

    // These are references into the timing settings, so the assignments below change them
    // directly. The binding relies on the order of the three members.
    auto& [counts, applyTriggers, triggers] = timing.runtimeData;
    // The clock divisor and the number of samples are left out here, as configureAcquisition sets
    // them for each acquisition.
    counts.timingMode = nQVUJP100::kSampleClocked;
    counts.acquisitionMode = nQVUJP100::kFiniteAcquisition;
    counts.conversionDelay = 2;
    counts.conversionDivisor = 20;
    counts.startDelay = 500;
    applyTriggers = 1; // no signal comes from outside
    triggers.fastConvertTimebase = 1;
    triggers.scanEnd.source = nQVUJP100::kLastOfGroup;

    subsystem.runtimeData.transferMechanism =
        hasDMA ? nQVUJP100::kDMATransfer : nQVUJP100::kInterruptTransfer;
    interruptTransfer.bufferSupervisorKey = buffer.runtimePrimitiveID;
    interruptTransfer.fifoSupervisorKey = fifo.runtimePrimitiveID;

    constexpr u32 kWithInterrupts = 1, kWithDMA = 3;
    // The stream is on the user side and reaches the buffer on the kernel side by this handle.
    stream.setKernelPrimitiveID(buffer.runtimePrimitiveID);
    stream.setAccessorDeployment(hasDMA ? kWithDMA : kWithInterrupts);
    buffer.setAccessorDeployment(hasDMA ? kWithDMA : kWithInterrupts);
    if (hasDMA) describeDMA(status);
    constexpr u32 kAnyLength = 1000;
    // Gives the supervisors some valid length to start with, for one channel; configureAcquisition
    // replaces it.
    setLength(sampleSize, kAnyLength);

    if (isLocal) return;
    // Proxy and dispatcher belong together by this name, so both get the same one, and a generated
    // GUID keeps it apart from other pairs.
    const std::string pairName = tSSGUID::generateGUID(&status.code).toString();
    for (tNetworkProxyPrimitiveSettings* side : {&networkProxy, &networkDispatcher}) {
        side->setPairName(pairName);
        side->setHostName(hostName);
        side->setSampleSizeInBytes(sampleSize);
    }
    networkDispatcher.setStreamPrimitiveID(stream.runtimePrimitiveID);
}

void tAIRuntimeManager::describeDMA(tStatus2& status)
{
    // Stream and buffer have to name the same dispatcher; the device GUID keeps the names of two
    // boards apart.
    const std::string dispatcher = "nQVQZR100::tAIRuntimeManager::" + device.toString();
    stream.setBufferUpdaterDispatcherName(dispatcher);
    buffer.setBufferUpdaterDispatcherName(dispatcher);

    const tAISampleCaps& samples = *record.ai->samples;
    nQVGRODR100::tDMAConfigParamBlock channel;
    channel.set(0, 1, status);
    channel.set(2, samples.elementSize, status);
    channel.set(3, 4, status);
    channel.setEnumerated(0, 0, status);
    tap.setDeviceGUID(device);
    tap.setConfigParamBlock(channel);

    constexpr u32 kBufferCoordinator = 5;
    coordinator.setDeviceGUID(device);
    // The coordinator knows both ends of the transfer by handle: the tap and the kernel-side
    // buffer.
    coordinator.setRuntimeDMATapPrimitiveID(tap.runtimePrimitiveID);
    coordinator.setRuntimeBufferStreamKernelModePrimitiveID(buffer.runtimePrimitiveID);
    coordinator.setObserveErrorEvents(1);
    coordinator.setObservePauseEvents(1);
    coordinator.setBufferCoordinatorToUse(kBufferCoordinator);

    dmaTransfer.endpointIdentifier = tGeneralIdentifier(device, nPrimitiveName::KelvaneEndpointManager, 0);
    // Called indexes, but they take run-time handles, like the keys of the interrupt transfer.
    dmaTransfer.deviceFIFOSupervisorIndex = fifo.runtimePrimitiveID;
    dmaTransfer.dmaChannelSupervisorIndex = tap.runtimePrimitiveID;
    dmaTransfer.coordinatorSupervisorIndex = coordinator.runtimePrimitiveID;
    // True where a sample is smaller than the element that carries it, as with samples of 2 bytes
    // in elements of 4; false for equal sizes.
    dmaTransfer.useAIReadable = samples.sampleSize < samples.elementSize;
    dmaTransfer.bytesPerSample = samples.sampleSize;
}

void tAIRuntimeManager::addSupervisors(tStatus2& status)
{
    // The capability record names the classes for the board's own parts, so models can differ;
    // stream, buffer, tap, coordinator and network parts name their classes themselves.
    const tAIClasses& classes = *record.ai->classes;
    const auto add = [&](const tPrimitiveSettings& settings, const std::string& supervisorClass,
                         const tEnvironmentID& environment = kTargetEnvironment) {
        runtime.add(settings, supervisorClass.c_str(), environment, status);
    };
    add(frontEnd, classes.scanningFrontEnd);
    add(timing, classes.timingController);
    add(adc, classes.adc);
    add(fifo, classes.deviceFIFO);
    add(subsystem, classes.subsystem);
    add(stream, stream.getSupervisorClassName(), kUserEnvironment);
    add(buffer, buffer.getSupervisorClassName());
    if (hasDMA) {
        add(tap, tap.getSupervisorClassName());
        add(coordinator, coordinator.getSupervisorClassName());
        add(dmaTransfer, classes.dmaTransfer);
    } else {
        add(interruptTransfer, classes.interruptTransfer);
    }
    if (isLocal) return;
    // The dispatcher shares the environment of the stream, while the proxy, from which findReader
    // takes its reader, gets a separate one on the user side.
    constexpr u32 kNetworkProxy = 10;
    add(networkDispatcher,
        tNetworkProxyPrimitiveSettings::getBufferInputStreamNetworkDispatcherPrimitiveSupervisorClassName(),
        kUserEnvironment);
    add(networkProxy,
        tNetworkProxyPrimitiveSettings::getBufferInputStreamNetworkProxyPrimitiveSupervisorClassName(),
        tEnvironmentID(kUserSide, kNetworkProxy));
}

// ------------------------------------------------------------------------------------ an acquisition

void tAIRuntimeManager::setLength(u32 scanBytes, u32 scans)
{
    // The buffers are as long as the whole acquisition, so no scan has to make room for a later
    // one: 1000 scans of 2 channels with 2 bytes each take 4000 bytes.
    stream.setSampleAggregateSizeInBytes(scanBytes);
    stream.setTotalSampleAggregatesToAcquire(scans);
    stream.setMainBufferSizeInSampleAggregates(scans);
    coordinator.setSampleAggregateSizeInBytes(scanBytes);
    coordinator.setTotalSampleAggregatesToTransfer(scans);
    coordinator.setPageLockedBufferSizeInSampleAggregates(scans);
}

static tAIScanEntry makeScanEntry(const tAIAcquisition& acquisition, u32 channel)
{
    tAIScanEntry entry;
    // Each entry closes a group of its own; the default settings end a scan on this mark.
    entry.lastOfGroup = 1;
    entry.attribute104 = acquisition.attribute104;
    entry.range = acquisition.range;
    entry.negativeInput = acquisition.negativeInput;
    entry.positiveInput = acquisition.positiveInput;
    // The only field in which the entries of one acquisition differ: all converters measure the
    // same inputs in the same range.
    entry.mux = channel;
    entry.filter = acquisition.filter;
    return entry;
}

// The supervisors hear of it with the next reading.
void tAIRuntimeManager::configureAcquisition(const tAIAcquisition& acquisition, tStatus2& status)
{
    // Builds the run-time again if an earlier failure has destroyed it; otherwise this does
    // nothing.
    createRuntime(status);
    prepareSampleBuffer(acquisition, status);
    allocating(status.code, [&] {
        if (status.code < 0) return;
        auto& scanList = frontEnd.runtimeData.scanList;
        scanList.clear();
        for (const u32 channel : acquisition.channels)
            scanList.push_back(makeScanEntry(acquisition, channel));
    });
    if (status.code < 0) return;

    auto& counts = timing.runtimeData.timing;
    // Only the low 16 bits are kept: 83 stays 83, but 65536 would become 0.
    counts.sampleClockDivisor = static_cast<u16>(acquisition.clockDivisor);
    // The converter needs some samples beyond those asked for. With 39 extra ones, 1000 scans make
    // the timing count 1039, while the stream below still expects 1000.
    counts.posttriggerSamples = record.ai->timing->converter->extraSamples + samplesPerChannel;
    setLength(sampleSize * channelCount, samplesPerChannel);

    runtime.update(frontEnd, kTargetEnvironment, status);
    if (hasDMA) {
        runtime.update(coordinator, kTargetEnvironment, status);
        runtime.update(tap, kTargetEnvironment, status);
        runtime.update(dmaTransfer, kTargetEnvironment, status);
    } else {
        runtime.update(interruptTransfer, kTargetEnvironment, status);
    }
    runtime.update(timing, kTargetEnvironment, status);
    runtime.update(stream, kUserEnvironment, status);
    stream.acceptChanges();
    buffer.acceptChanges();
    coordinator.acceptChanges();
}

namespace {
// Takes bytes until its buffer is full.
class tArrayWriter final : public nQVHOLQL100::iWriteable<u8> {
public:
    // Borrows the buffer, whose size is in bytes; it must outlive the writer.
    tArrayWriter(void* buffer, std::size_t size) : next(static_cast<u8*>(buffer)), room(size) {}
    u32 write(const u8* bytes, u32 count, tStatus2& status) override
    {
        constexpr i32 kFull = 88800;
        if (status.code < 0 || status.code == kFull) return 0;
        // The minimum is taken in the wider type, as room may exceed 32 bits; the result is never
        // above count, so it fits again. With room for 6 bytes and 10 offered, 6 are copied and
        // answered, and the status gets the positive code for a full buffer.
        const u32 taken = static_cast<u32>(std::min<std::size_t>(count, room));
        std::memcpy(next, bytes, taken);
        next += taken;
        room -= taken;
        if (taken < count) status.code = mergeStatusCode(status.code, kFull);
        return taken;
    }
    u32 writeByte(const u8* byte, tStatus2& status) override { return write(byte, 1, status); }
    u32 getRemaining() override { return static_cast<u32>(room); }

private:
    u8* next;
    std::size_t room;
};
}

nQVPIRK100::iBufferReader* tAIRuntimeManager::findReader(tStatus2& status)
{
    using tReader = nQVPIRK100::iBufferInputStreamPrimitiveSupervisor;
    // For a remote board the samples arrive through the proxy, not from the stream itself.
    const u32 source = isLocal ? stream.runtimePrimitiveID : networkProxy.runtimePrimitiveID;
    auto* supervisor = nQVBRQ100::strictCast<tReader>(runtime->getSupervisor(source, status), status.code);
    // A failed cast leaves its error in the status, which keeps readSamples from using the null
    // reader.
    return supervisor ? supervisor->getBufferReader(status) : nullptr;
}

// Who takes samples is ready before there are any.
auto tAIRuntimeManager::getSteps() const -> std::array<tStep, 9>
{
    // Read downwards to start and upwards to stop: the subsystem starts last and so stops first.
    // The table is made anew for each call because a new run-time brings new handles. Without DMA
    // the rows of tap and coordinator remain, and send passes over them.
    return {{
        {subsystem.runtimePrimitiveID, kCommit, kUncommit},
        {tap.runtimePrimitiveID, kCommit, kUncommit},
        {coordinator.runtimePrimitiveID, kCommit, kUncommit},
        {stream.runtimePrimitiveID, kCommit, kUncommit},
        {stream.runtimePrimitiveID, kStart, kStop},
        {subsystem.runtimePrimitiveID, kArm, kDisarm},
        {coordinator.runtimePrimitiveID, kStart, kStop},
        {tap.runtimePrimitiveID, kStart, kStop},
        {subsystem.runtimePrimitiveID, kStart, kStop},
    }};
}

void tAIRuntimeManager::send(u32 part, u32 code, tStatus2& status)
{
    // A part without a handle counts as done without an error, so the same table serves boards
    // with and without DMA.
    if (part != kNoRuntimeID) runtime->control({part, code}, nullptr, nullptr, status);
}

// Answers how many steps were done: those are to be undone.
u32 tAIRuntimeManager::startAcquisition(tStatus2& status)
{
    // A failing step is not counted: if the fourth fails, the answer is 3, and the third, second
    // and first are undone in that order.
    u32 done = 0;
    for (const tStep& step : getSteps()) {
        send(step.part, step.action, status);
        if (status.code < 0) break;
        // Happens once, after the subsystem's commit. That step is counted by then, so if settling
        // fails, the loop ends in its next turn and the commit is still undone.
        if (++done == 1) runtime->settle(status);
    }
    return done;
}

void tAIRuntimeManager::stopAcquisition(u32 done, tStatus2& status)
{
    const auto steps = getSteps();
    // Each undo works on a scratch status, so an error from the reading or from another undo
    // doesn't keep the remaining steps from being undone.
    for (const tStep& step : std::views::reverse(std::span(steps).first(done)))
        merged(status, [&](tStatus2& scratch) { send(step.part, step.undo, scratch); });
}

u32 tAIRuntimeManager::readSamples(void* samples, tStatus2& status)
{
    constexpr u32 kTimeout = 3000; // milliseconds
    constexpr i32 kOverflow = -200010, kOverwritten = -200361, kStoppedEarly = 200010;
    if (status.code < 0) return 0;
    if (!runtime) {
        kSource.report(status, -223748, 612);
        return 0;
    }
    // Here the updates queued by configureAcquisition reach the supervisors; it has to happen
    // before the first step.
    runtime.applyChanges(status);
    explainSuspendedBoard(status);
    auto* reader = findReader(status);

    const u32 done = startAcquisition(status);
    u32 scans = 0;
    if (status.code >= 0) {
        // Starting with size_t keeps the whole product out of 32-bit arithmetic. With 4 bytes, 2
        // channels and 1000 scans it is 8000.
        tArrayWriter writer(samples, std::size_t{sampleSize} * channelCount * samplesPerChannel);
        scans = reader->read(0, samplesPerChannel, 0, 0, kTimeout, writer, 0, status);
    }
    // Both codes for lost samples become one error. It is set before the stop, so whatever
    // stopping reports is merged with it.
    if (status.code == kOverflow || status.code == kOverwritten) kSource.report(status.clear(), -201188, 673);
    stopAcquisition(done, status);
    // Checked after the stop, which can add this warning itself. It is dropped only when every
    // scan has come: with 999 of 1000 it stays.
    if (scans == samplesPerChannel && status.code == kStoppedEarly) status.clear();
    return scans;
}

void tAIRuntimeManager::sendADCControl(tStatus2& status)
{
    if (status.code < 0) return;
    if (!runtime) return kSource.report(status, -50150, 701);
    // Goes straight to the converter's supervisor, outside the steps of an acquisition. No
    // run-time is built for it, hence the test above.
    send(adc.runtimePrimitiveID, tAI_ADCSettings::kRuntimeControl, status);
}
}
