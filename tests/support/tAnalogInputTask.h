// An analog-input task as the framework runs it. Settings say what each part of the board has to do; a
// run-time creates their supervisors by class name; control operations drive these.
//
//     tAnalogInputTask task(device, {.channels = {0, 1}, .scansPerSecond = 1000, .scans = 200}, status);
//     task.addDMATransfer(status);
//     task.deploy(status);
//     task.commit(status);
//     task.start(status);
//     const std::vector<i16> samples = task.read(200, 1000, status);
//     task.stop(status);
//     task.uncommit(status);
//
// Samples are interleaved, in the order of the channels. A task may be started again after a stop. Its end
// brings down whatever is still up.
#pragma once

#include "platform/qvgrop/bufferStreams.h"
#include "platform/qvgrop/dmaStreams.h"
#include "platform/qvvoskp/iRuntime.h"
#include "platform/qvvoskp/tEnvironmentID.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/ai/settings.h"

#include <vector>

class tAnalogInputTask {
public:
    struct tPlan {
        std::vector<i32> channels;
        u32 scansPerSecond = 1000;
        u32 scans = 0;                 // 0: until it is stopped
        u32 sampleBytes = sizeof(i16); // 4 on boards with 18 bits, which read i32
    };

    tAnalogInputTask(const tGUID& device, const tPlan& plan, tStatus2& status) : device(device), plan(plan)
    {
        runtime = nQVDOSK110::tRuntimeFactory::createRuntime("", status);
        describeScan();
        describeTiming();
        adc.identifier = getIdentifier(nPrimitiveName::AI_ADC);
        fifo.identifier = getIdentifier(nPrimitiveName::AIDeviceFIFO);
        subsystem.identifier = getIdentifier(nPrimitiveName::AISubsystem);
    }
    ~tAnalogInputTask()
    {
        dropped([&](tStatus2& scratch) { nQVDOSK110::tRuntimeFactory::destroyRuntime(runtime, scratch); });
    }
    tAnalogInputTask(const tAnalogInputTask&) = delete;
    tAnalogInputTask& operator=(const tAnalogInputTask&) = delete;

    // What every task needs. They may be changed until a transfer is added.
    nQVUJR100::tAIScanningFrontEndSettings frontEnd;
    nQVUJR100::tAITimingControllerSettings timing;
    nQVUJR100::tAI_ADCSettings adc;
    nQVUJR100::tAIDeviceFIFOSettings fifo;
    nQVUJR100::tAISubsystemSettings subsystem;

    // Samples go by DMA into a buffer, out of which `read` takes them.
    void addDMATransfer(tStatus2& status)
    {
        addInputs(nQVUJP100::kDMATransfer, status);
        const u32 buffer = addBuffer(status);

        nQVGRODR100::tDMATapPrimitiveSettings tapSettings;
        tapSettings.setDeviceGUID(device);
        tap = add(tapSettings, tapSettings.getSupervisorClassName(), status);

        nQVGRODR100::tDMATransferCoordinatorPrimitiveSettingsEx coordinatorSettings;
        coordinatorSettings.setDeviceGUID(device);
        coordinatorSettings.setRuntimeDMATapPrimitiveID(tap);
        coordinatorSettings.setRuntimeBufferStreamKernelModePrimitiveID(buffer);
        coordinatorSettings.setSampleAggregateSizeInBytes(getScanBytes());
        coordinatorSettings.setTotalSampleAggregatesToTransfer(plan.scans);
        coordinatorSettings.setIsContinuous(plan.scans == 0);
        coordinator = add(coordinatorSettings, coordinatorSettings.getSupervisorClassName(), status);

        nQVUJR100::tAI_DMATransferSettings transfer;
        transfer.identifier = getIdentifier(nPrimitiveName::AI_DMATransfer);
        transfer.deviceFIFOSupervisorIndex = fifo.runtimePrimitiveID;
        transfer.dmaChannelSupervisorIndex = tap;
        transfer.coordinatorSupervisorIndex = coordinator;
        transfer.bytesPerSample = plan.sampleBytes;
        add(transfer, "nQVUJR100::tBaseAI_DMATransferSupervisor", status);
    }

    // Creates the supervisors, joins them, and reserves what they need of the board.
    void deploy(tStatus2& status)
    {
        runtime->initializeRuntime(status);
        runtime->deployRuntime(status);
    }

    // The order counts: who takes samples is ready before there are any.
    void commit(tStatus2& status)
    {
        control(clockWaits, kCommit, status);
        control(subsystem.runtimePrimitiveID, kCommit, status);
        for (const u32 part : {tap, coordinator, stream}) control(part, kCommit, status);
    }
    void start(tStatus2& status)
    {
        for (const u32 part : {stream, coordinator, tap}) control(part, kStart, status);
        control(subsystem.runtimePrimitiveID, kArm, status);
        control(clockWaits, kArm, status);
        control(subsystem.runtimePrimitiveID, kStart, status);
    }
    void stop(tStatus2& status)
    {
        control(subsystem.runtimePrimitiveID, kStop, status);
        control(clockWaits, kDisarm, status);
        control(subsystem.runtimePrimitiveID, kDisarm, status);
        for (const u32 part : {tap, coordinator, stream}) control(part, kStop, status);
    }
    void uncommit(tStatus2& status)
    {
        for (const u32 part : {stream, coordinator, tap}) control(part, kUncommit, status);
        control(subsystem.runtimePrimitiveID, kUncommit, status);
        control(clockWaits, kUncommit, status);
    }

    // Waits until so many scans have come. Fewer come with a status that says why.
    template <class Sample = i16> std::vector<Sample> read(u32 scans, u32 timeoutMs, tStatus2& status)
    {
        struct tSamples final : nQVHOLQL100::iWriteable<u8> {
            u32 write(const u8* bytes, u32 count, tStatus2&) override
            {
                const auto* first = reinterpret_cast<const Sample*>(bytes);
                samples.insert(samples.end(), first, first + count / sizeof(Sample));
                return count;
            }
            std::vector<Sample> samples;
        } destination;
        using tReader = nQVPIRK100::iBufferInputStreamPrimitiveSupervisor;
        if (auto* reader = findSupervisor<tReader>(stream, status))
            reader->getBufferReader(status)->read(0, scans, 0, 0, timeoutMs, destination, 0, status);
        return destination.samples;
    }

protected:
    using enum nQVDOSK100::tActionCode;
    static constexpr u32 kTimebase = 20'000'000; // Hz, of the board's timing engine

    nQVDOSK100::tGeneralIdentifier getIdentifier(const char* primitive) const
    {
        return {device, primitive, 0};
    }
    u32 getScanBytes() const { return static_cast<u32>(plan.channels.size() * plan.sampleBytes); }

    void describeScan()
    {
        frontEnd.identifier = getIdentifier(nPrimitiveName::AIScanningFrontEnd);
        constexpr i32 kGround = 257;
        for (const i32 channel : plan.channels) { // each measures from -10 V to 10 V
            auto& entry = frontEnd.runtimeData.scanList.emplace_back();
            entry.positiveInput = channel;
            entry.negativeInput = kGround;
        }
        frontEnd.runtimeData.scanList.back().lastOfGroup = 1;
    }

    void describeTiming()
    {
        timing.identifier = getIdentifier(nPrimitiveName::AITimingController);
        const u32 scanPeriod = kTimebase / plan.scansPerSecond;
        const bool isFinite = plan.scans != 0;
        timing.runtimeData.timing = {
            .timingMode = nQVUJP100::kSampleClocked,
            .conversionDelay = 20,
            .conversionDivisor = kTimebase / 100'000, // conversions of a scan are 10 us apart
            .startDelay = scanPeriod,
            .sampleClockDivisor = scanPeriod,
            .acquisitionMode = isFinite ? nQVUJP100::kFiniteAcquisition : nQVUJP100::kContinuousAcquisition,
            .posttriggerSamples = plan.scans,
        };
        // No signal comes from outside: the engine runs from its own clock, as soon as it is started.
        timing.runtimeData.applyTriggers = 1;
        timing.runtimeData.triggers.fastConvertTimebase = 1;
        timing.runtimeData.triggers.scanEnd.source = nQVUJP100::kLastOfGroup;
    }

    void addInputs(nQVUJP100::tAITransferMechanism mechanism, tStatus2& status)
    {
        subsystem.runtimeData.transferMechanism = mechanism;
        add(timing, "nQVUJR100::tBaseAITimingControllerSupervisor", status);
        add(frontEnd, "nQVUJR100::tBaseAIScanningFrontEndSupervisor", status);
        add(adc, "nQVUJR100::tBaseAI_ADCSupervisor", status);
        add(fifo, "nQVUJR100::tBaseAIDeviceFIFOSupervisor", status);
        add(subsystem, "nQVUJR100::tBaseAISubsystemSupervisor", status);
    }

    // Answers the id of the side that takes the samples; the other one serves `read`.
    u32 addBuffer(tStatus2& status)
    {
        nQVGRORL100::tBufferInputStreamKernelModeSettings buffer;
        add(buffer, buffer.getSupervisorClassName(), status);

        nQVGRORL100::tBufferInputStreamUserModeSettings reader;
        reader.setKernelPrimitiveID(buffer.runtimePrimitiveID);
        reader.setMainBufferSizeInSampleAggregates(plan.scans ? plan.scans : 10'000);
        reader.setSampleAggregateSizeInBytes(getScanBytes());
        reader.setIsContinuous(plan.scans == 0);
        reader.setTotalSampleAggregatesToAcquire(plan.scans);
        reader.setSampleAggregatesPerSecond(plan.scansPerSecond);
        stream = add(reader, reader.getSupervisorClassName(), status);
        return buffer.runtimePrimitiveID;
    }

    // Creates the supervisor for the settings; answers the id under which it runs.
    u32 add(iPrimitiveSettings& settings, const std::string& supervisorClass, tStatus2& status)
    {
        using tFactory = nQVDOSK110::tRuntimeSpecificationChangeListFactory;
        const u32 id = runtime->allocateHandle(status);
        settings.setRuntimePrimitiveID(id, status);
        auto* changes = tFactory::createChangeList(status);
        if (!changes) return kNone;
        changes->addSpecification(settings, supervisorClass, nQVDOSK100::tEnvironmentID(2, 0), status);
        runtime->applyChangeList(changes, status);
        dropped([&](tStatus2& scratch) { tFactory::destroyChangeList(changes, scratch); });
        return id;
    }

    void control(u32 part, u32 code, tStatus2& status)
    {
        if (part != kNone) runtime->control({part, code}, nullptr, nullptr, status);
    }

    template <class T> T* findSupervisor(u32 id, tStatus2& status)
    {
        return nQVBRQ100::strictCast<T>(runtime->getSupervisor(id, status), status.code);
    }

    static constexpr u32 kNone = nQVDOSK100::kNoRuntimeID;

    const tGUID device;
    const tPlan plan;
    nQVDOSK110::iRuntime* runtime = nullptr;
    u32 stream = kNone, coordinator = kNone, tap = kNone, clockWaits = kNone;
};
