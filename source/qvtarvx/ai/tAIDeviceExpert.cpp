/*
 * Sets up the analog inputs of one board for a task, makes and removes their channels, and answers
 * queries for attributes and interfaces. The set-up runs in a fixed order: the board is identified
 * first, and calibration, digitizer, timing and transfers are then built on its capability record.
 * Channels may be stacked on those of a parent expert, so making and disabling them involves both
 * levels. Interface queries hand out plain pointers to objects that stay owned here.
 */
#include "source/qvtarvx/ai/tAIDeviceExpert.h"

#include "includes/qvhavr/createAs.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "platform/qvbevfp/iChannelTaskFacade.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "source/qvtarvp/primitiveNames.h"

namespace nQVUJX100 {
using nQVFENQ200::tStreamFlavorFactory, nQVGRODX100::tDMAExpertFactory;

// The code of the class look-up is local and dropped, so a query by type leaves the caller's
// status alone.
template <class T> static bool isClass(const tClass& type)
{
    i32 code = 0;
    return type == T::staticGetClass(code);
}

// --- set-up

void tAIDeviceExpert::initialize(iTaskFacade* newTask, IholqObjectEZPtr device, tStatus2& status)
{
    if (status.code < 0) return;
    allocating(status.code, [&] {
        task = newTask;
        attributes.initialize(task, tAIDeviceExpertAttributeHash, status);
        addAttributes(attributes, status, bufferSize, onboardBufferSize, overwriteMode, readWaitMode,
                      readSleepTime, attribute8903, checksLateReads);
        terminals = createTerminalUtilities(task, status);
        identifyBoard(device, status);
        readDeviceName(device, status);
        // The steps below dereference `capabilities` without a test, so a failure up to here has
        // to end the set-up.
        if (status.code < 0) return;

        const tCalibrationCaps* const caps = capabilities->calibration;
        // A board without calibration capabilities gets a dummy retriever instead of none, so the
        // site below is filled in the same way for both sorts of board.
        calibration = createRetriever<iAICalibrationDataRetriever>(
            caps ? caps->aiDataRetrieverClass : "nQVUJX100::tDummyAICalibrationDataRetriever", device,
            status);
        if (capabilities->ai->isLabStation)
            scopeCorrection = createRetriever<iCalibrationDataRetriever>(
                caps ? "nQVUJX100::tBaseOndrelCalibrationDataRetriever"
                     : "nQVUJX100::tDummyAICalibrationDataRetriever",
                device, status);
        if (status.code < 0) return;

        // The site carries raw pointers to the name and to both retrievers. They have to exist
        // before this point, and replacing a retriever later would leave the pointer in the site
        // dangling.
        const tAIChannelSite site{.task = task,
                                  .board = capabilities,
                                  .deviceName = &deviceName,
                                  .calibration = calibration.get(),
                                  .scopeCorrection = scopeCorrection.get(),
                                  .isAlternateDevice = isAlternateDevice};
        digitizer = std::make_unique<tAIDigitizerSubExpert>(site, device, attributes, status);
        applyAIDeviceDefaults(capabilities, &attributes, status);
        // The result of the cast is dropped; what counts is the error code that it may leave in
        // the status.
        nQVBRQ100::strictCast<nQVJUV200::iChannelTaskFacade>(task, status.code);
        createTiming(device, status);
        setUpTransfers(status);
        if (capabilities->isLabStation) {
            const tWEVRouteSpecifierStrategyParamBlock strategy;
            shuntRoute = std::make_unique<tRouteExpert>();
            shuntRoute->initialize({task, terminals.get(), &guid, &strategy, &attributes}, status);
        }
    });
    // Judged after the whole block, so that the early returns inside it count as failures too.
    isComplete = status.code >= 0;
}

void tAIDeviceExpert::readDeviceName(const IholqObjectEZPtr& device, tStatus2& status)
{
    auto* const configuration =
        nQVSOLVCF100::tSOLVConfiguration::initialize2(device.getStorage(status), status);
    if (!configuration) return;
    deviceName = configuration->getDeviceConfiguration()->getDeviceIdentifier(guid, status);
    // Finalizing gets a scratch status, so it does not start out with an error from reading the
    // name.
    merged(status, [&](tStatus2& scratch) { configuration->finalize(scratch); });
}

template <class Retriever>
std::unique_ptr<Retriever> tAIDeviceExpert::createRetriever(const char* className,
                                                            const IholqObjectEZPtr& device,
                                                            tStatus2& status) const
{
    auto retriever = createAs<Retriever>(className, status);
    // Without calibration capabilities the retriever goes back as it was made, with no device data
    // loaded. In the other case it is returned even when loading fails, and only the status tells.
    if (!retriever || !capabilities->calibration) return retriever;
    retriever->initialize(device, capabilities, status);
    retriever->loadCalibrationData(status);
    return retriever;
}

void tAIDeviceExpert::createTiming(const IholqObjectEZPtr& device, tStatus2& status)
{
    if (status.code < 0) return;
    timing = createAs<tAITimingExpert>(capabilities->ai->classes->timingExpert, status);
    if (timing) timing->initializeAnalogInput({task, device, terminals.get(), guid, capabilities}, status);
}

void tAIDeviceExpert::setUpTransfers(tStatus2& status)
{
    if (status.code < 0) return;
    dmaExpert.reset(tDMAExpertFactory::createInputExpert(status));
    if (dmaExpert) dmaExpert->initialize(task, status);

    const tAIClasses& classes = *capabilities->ai->classes;
    // Each row ties a settings manager to the name of its primitive and to the class that this
    // board uses for it. The stream settings name neither. They are split by side: this list is
    // for the kernel, the call after it for user mode.
    setUpSettings(
        {task, guid, kKernelSide},
        {
            {subsystem, nPrimitiveName::AISubsystem, classes.subsystem},
            {fifo, nPrimitiveName::AIDeviceFIFO, classes.deviceFIFO},
            {immediateTransfer, nPrimitiveName::AIImmediateTransfer, classes.immediateTransfer},
            {immediateDMATransfer, nPrimitiveName::AIImmediateDMATransfer, classes.immediateDMATransfer},
            {dmaTransfer, nPrimitiveName::AI_DMATransfer, classes.dmaTransfer},
            {clockWaits, nPrimitiveName::AI_WFNSCPrimitive, classes.wfnsc},
            {interruptTransfer, nPrimitiveName::AIInterruptTransfer, classes.interruptTransfer},
            {kernelModeStream},
        },
        status);
    setUpSettings({task, guid, kUserSide}, {{userModeStream}}, status);
    // On an alternate device both immediate transfers go without events, while the DMA transfer
    // only has its done events suppressed.
    immediateTransfer.settings.noEvents = isAlternateDevice;
    immediateDMATransfer.settings.noEvents = isAlternateDevice;
    dmaTransfer.settings.doneEventsSuppressed = isAlternateDevice;

    streamFlavor.reset(tStreamFlavorFactory::createInputStreamFlavor(status));
    bufferFlavor.reset(tStreamFlavorFactory::createBufferInputStreamFlavor(status));
}

// --- channels

iChannelExpert* tAIDeviceExpert::createChannel(const tWString& name,
                                               const nQVJUV200::tPhysicalChannelConfigurationItr& at,
                                               tStatus2& status)
{
    if (!isReady(status)) return nullptr;
    iChannelExpert* channel = nullptr;
    allocating(status.code, [&] {
        // The parent's channel is made first, because the digitizer takes it as the lower layer of
        // the new one. Without a parent that layer is null.
        iChannelExpert* const below =
            parent ? parent->createChannel(name, at.getParentPhysicalChannelConfigurationItr(), status)
                   : nullptr;
        if (status.code < 0) return;
        channel =
            digitizer->createChannelExpert(name, at.getPhysicalChannelConfigurationRef(), below, status);
        // Undoes the parent's half when no channel came out here, so that the two levels stay in
        // step. The scratch status is needed because `disableChannel` does nothing when it is
        // handed a failed one.
        if (!channel && parent) dropped([&](tStatus2& scratch) { parent->disableChannel(name, scratch); });
    });
    return channel;
}

void tAIDeviceExpert::disableChannel(const tWString& name, tStatus2& status)
{
    if (status.code < 0) return;
    if (digitizer) digitizer->removeChannelExpert(name);
    if (parent) parent->disableChannel(name, status);
}

void tAIDeviceExpert::analyzeChannels(tStatus2& status)
{
    if (isReady(status)) allocating(status.code, [&] { digitizer->prepareScanning(status); });
}

// --- attributes and interfaces

// Some attributes are for special front ends only.
iAttribute* tAIDeviceExpert::queryDeviceAttributePtr(i32 id, tStatus2& status)
{
    constexpr struct {
        i32 id;
        u32 frontEndKind;
    } kSpecial[] = {{10726, 6}, {10727, 6}, {10902, 7}, {10903, 7}, {10904, 7}, {10905, 7}};
    // Null as long as the board is unknown or when it has no front-end kind; the special
    // attributes are then all withheld. For example, 10902 is passed on to the base class only if
    // the kind is 7. A refusal returns null and sets no error.
    const u32* const kind = capabilities ? capabilities->ai->frontEndKind : nullptr;
    for (const auto& row : kSpecial)
        if (row.id == id && (!kind || *kind != row.frontEndKind)) return nullptr;
    return tAnalogDeviceExpert::queryDeviceAttributePtr(id, status);
}

tObject* tAIDeviceExpert::queryExpertInterface(const tClass& type, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    if (isClass<nQVFENQ200::iTerminalProviderExpert>(type) || isClass<iControlProviderExpert>(type) ||
        isClass<iCapsProvider>(type))
        return this;
    if (isClass<nQVJUV200::iTimingExpert>(type)) return timing.get();
    if (isClass<nQVJUV200::iSupportedSyncStrategies>(type))
        return nQVBRQ100::cast<nQVJUV200::iSupportedSyncStrategies>(timing.get());
    if (isClass<nQVJUV200::iWaitForNextSampleClockExpert>(type)) return clockWaitExpert.get();
    if (isClass<nQVPYN100::iAccessoryControlOperationSequence>(type)) {
        // Made on the first request and then kept. `compile` empties the sequence if it exists, so
        // a caller that holds the pointer finds it cleared after a verification.
        if (!accessories)
            allocating(status.code, [&] {
                accessories = std::make_unique<nQVPYN100::tAccessoryControlOperationSequence>(status);
            });
        return accessories.get();
    }
    // A class that matches nothing ends in null without an error, as does this request before the
    // digitizer exists.
    const bool isMaster = digitizer && isClass<nQVPYN100::iSynchronousScanningMaster>(type);
    return isMaster ? digitizer->getScanningMaster() : nullptr;
}
}
