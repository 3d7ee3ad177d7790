/*
 * Builds the analog outputs of one board for a task: it sets up timing and transfer, creates and
 * drops channels, and lists the operations that commit, start, stop and uncommit them.
 * `initialize` must succeed first, since `isComplete` guards the control operations. `usesDMA`
 * decides there whether the DMA expert takes part. The order in each list counts: samples must be
 * ready before the timing engine starts, and the engine must stop before their supply does.
 */
#include "source/qvtarvx/ao/tDeprecatedAODeviceExpert.h"

#include "includes/qvhavr/createAs.h"
#include "includes/qvhavr/tErrorSource.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVDOSK100;
using nQVFENQ200::tStreamFlavorFactory, nQVGRODX100::tDMAExpertFactory;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ao/tDeprecatedAODeviceExpert"};
}

// --- set-up

void tDeprecatedAODeviceExpert::initialize(iTaskFacade* newTask, IholqObjectEZPtr newConfiguration,
                                           tStatus2& status)
{
    if (status.code < 0) return;
    task = newTask;
    configuration = std::move(newConfiguration);
    allocating(status.code, [&] {
        identifyBoard(configuration, status);
        // The order of these steps matters: the timing expert receives the terminals and
        // capabilities, and the defaults are applied to attributes that have been added before.
        if (status.code >= 0) terminals = createTerminalUtilities(task, status);
        attributes.initialize(task, tDeprecatedAODeviceExpertAttributeHash, status);
        addAttributes(attributes, status, bufferSize, onboardBufferSize, regenerationMode, writeWaitMode,
                      writeSleepTime);
        applyAODeviceDefaults(capabilities, &attributes, status);
        createTiming(status);
        setUpTransfers(status);
    });
    isComplete = status.code >= 0;
}

void tDeprecatedAODeviceExpert::createTiming(tStatus2& status)
{
    if (status.code < 0) return;
    // The class comes from the capability record, so boards can have timing experts of their own.
    timing = createAs<tAOTimingExpert>(capabilities->ao->classes->timingExpert, status);
    if (timing)
        timing->initializeAnalogOutput({task, configuration, terminals.get(), guid, capabilities}, status);
}

void tDeprecatedAODeviceExpert::setUpTransfers(tStatus2& status)
{
    if (status.code < 0) return;
    dmaExpert.reset(tDMAExpertFactory::createOutputExpert(status));
    if (dmaExpert) dmaExpert->initialize(task, status);

    const tAOClasses& classes = *capabilities->ao->classes;
    setUpSettings({task, guid, kKernelSide},
                  {{groundReference, nPrimitiveName::AOGroundRef, classes.groundReference}}, status);
    using enum nQVUJR100::tAOGroundRefSettings::tControlCode;
    // The switch addresses the ground reference by its runtime ID, so the settings must have been
    // set up first.
    if (status.code >= 0)
        groundReferenceSwitch.setUp(groundReference.getRuntimeID(), kEnable, kDisable, task);
    setUpSettings({task, guid, kUserSide}, {{userModeStream}}, status);
    setUpSettings({task, guid, kKernelSide},
                  {{kernelModeStream},
                   {fifo, nPrimitiveName::AO_FIFO, classes.fifo},
                   {dacTransfer, nullptr, classes.dacTransfer}},
                  status);
    // On an alternate device the ground reference is marked as disabled.
    groundReference.settings.groundRefDisabled = isAlternateDevice;

    streamFlavor.reset(tStreamFlavorFactory::createOutputStreamFlavor(status));
    bufferFlavor.reset(tStreamFlavorFactory::createBufferOutputStreamFlavor(status));
}

// --- channels

iChannelExpert* tDeprecatedAODeviceExpert::createChannel(
    const tWString& name, const nQVJUV200::tPhysicalChannelConfigurationItr& at, tStatus2& status)
{
    if (!isReady(status)) return nullptr;
    // Both pointers live outside the lambda, so that the clean-up below can tell how far it came.
    tAOChannelExpert* channel = nullptr;
    iChannelExpert* below = nullptr;
    allocating(status.code, [&] {
        const std::vector<tWString>& names =
            at.getPhysicalChannelConfigurationRef().getPhysicalChannelNameVtrRef();
        // Only the first physical name counts. The list may be empty, and `front` would then be
        // undefined.
        const tAOChannelCaps* const physical =
            findPhysicalChannel(names.empty() ? tWString() : names.front(), name, status);
        if (!physical) return;
        // The channel in the parent comes first, because the one made here is linked to it. An
        // unknown or repeated physical channel has returned by now, so the parent is not touched
        // for it.
        if (parent)
            below = parent->createChannel(name, at.getParentPhysicalChannelConfigurationItr(), status);
        channel = addChannel(name, physical->index, below, status);
    });
    // Takes the parent's channel back when this one failed. The scratch status keeps the first
    // error in `status` from being replaced by one of the clean-up.
    if (!channel && below) dropped([&](tStatus2& scratch) { parent->disableChannel(name, scratch); });
    return channel;
}

// Each physical channel can be in the task once.
const tAOChannelCaps* tDeprecatedAODeviceExpert::findPhysicalChannel(const tWString& name,
                                                                     const tWString& channel,
                                                                     tStatus2& status) const
{
    const tAOChannelCaps* const physical =
        findChannelByName(capabilities->terminals->aoChannels, name.str(), status.code);
    const tReport report = tReport().item(kDeviceItem, guid).item(kPhysicalChannelItem, name);
    if (!physical) {
        kSource.report(status, -200170, 143, report);
        return nullptr;
    }
    for (const auto& other : channels) {
        // Compares indexes and not names, so a physical channel is recognised however the task
        // calls it.
        if (other->getIndex() != physical->index) continue;
        kSource.report(status, -200371, 148, tReport(report).item(kTaskChannelItem, channel));
        return nullptr;
    }
    return physical;
}

// One that could not load its data is not kept: the next channel tries again.
iAOCalibrationDataRetriever* tDeprecatedAODeviceExpert::provideCalibration(tStatus2& status)
{
    if (status.code < 0) return nullptr;
    if (calibration) return calibration.get();
    auto loaded =
        createAs<iAOCalibrationDataRetriever>(capabilities->calibration->aoDataRetrieverClass, status);
    if (!loaded) return nullptr;
    loaded->initialize(configuration, capabilities, status);
    loaded->load(status);
    // Kept only after a successful load. Otherwise `loaded` is destroyed on return and the answer
    // is null.
    if (status.code >= 0) calibration = std::move(loaded);
    return calibration.get();
}

tAOChannelExpert* tDeprecatedAODeviceExpert::addChannel(const tWString& name, u32 index,
                                                        iChannelExpert* below, tStatus2& status)
{
    const tAOChannelSite site{.task = task,
                              .board = capabilities,
                              .device = guid,
                              .terminals = terminals.get(),
                              .calibration = provideCalibration(status),
                              .isAlternateDevice = isAlternateDevice};
    // Filling `site` may already have failed, as the calibration is loaded there for the first
    // channel.
    if (status.code < 0) return nullptr;
    auto channel = std::make_unique<tAOChannelExpert>();
    // Null for the first channel of the task; each later one is given the first.
    tAOChannelExpert* const first = channels.empty() ? nullptr : channels.front().get();
    channel->initializeAnalogOutput(site, name, index, below, first, status);
    if (status.code < 0) return nullptr;
    // Only an initialized channel enters the list. The list holds pointers, so the address
    // answered below stays valid when the list grows.
    channels.push_back(std::move(channel));
    if (below) below->setChildChannelExpert(channels.back().get(), status);
    return channels.back().get();
}

void tDeprecatedAODeviceExpert::disableChannel(const tWString& name, tStatus2& status)
{
    if (status.code < 0) return;
    const auto isNamed = [&](const auto& channel) { return channel->getName() == name; };
    const auto found = std::find_if(channels.begin(), channels.end(), isNamed);
    // An unknown name is no error, and the parent is not asked about it either.
    if (found == channels.end()) return;
    (*found)->removeSettings(status);
    // Destroys the channel, so its settings had to leave the task on the line before. The parent's
    // channel of the same name follows.
    channels.erase(found);
    if (parent) merged(status, [&](tStatus2& scratch) { parent->disableChannel(name, scratch); });
}

// The answers remain owned by this expert. `clockWaits` may be null, so a known interface can get
// a null answer just as an unknown one does.
tObject* tDeprecatedAODeviceExpert::queryExpertInterface(const tClass& type, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    if (type == nQVFENQ200::iTerminalProviderExpert::staticGetClass(status.code) ||
        type == iControlProviderExpert::staticGetClass(status.code))
        return this;
    if (type == nQVJUV200::iTimingExpert::staticGetClass(status.code)) return timing.get();
    if (type == nQVJUV200::iWaitForNextSampleClockExpert::staticGetClass(status.code))
        return clockWaits.get();
    return nullptr;
}

// --- control operations

void tDeprecatedAODeviceExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    // After a failed set-up the timing or the DMA expert may be null, so nothing is added then.
    if (status.code < 0 || !isComplete) return;
    addControlOperations(to, {{&groundReference, kCommit}}, status);
    // The stream settings on the next line are listed with or without DMA; only the DMA expert's
    // operations depend on the flag.
    if (usesDMA) dmaExpert->addCommitControlOperations(to, status);
    addControlOperations(to, {{&userModeStream, kCommit}, {&kernelModeStream, kCommit}}, status);
    for (const auto& channel : channels) channel->addCommitControlOperations(to, status);
    addControlOperations(to, {{&dacTransfer, kCommit}, {&fifo, kCommit}}, status);
    // The timing comes last, when the channels, the converter transfer and the FIFO have their
    // operations in the list.
    timing->addCommitControlOperations(to, status);
}

// The first samples are in the FIFO before the engine starts.
void tDeprecatedAODeviceExpert::addStartControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code < 0 || !isComplete) return;
    if (usesDMA) {
        // With DMA the FIFO is armed before the transfer starts. Without it both halves of the
        // stream start first and the FIFO is armed after them.
        addControlOperations(to, {{&fifo, kArm}}, status);
        dmaExpert->addStartControlOperations(to, status);
    } else {
        addControlOperations(to, {{&userModeStream, kStart}, {&kernelModeStream, kStart}, {&fifo, kArm}},
                             status);
    }
    addControlOperations(to, {{&fifo, kStart}}, status);
    timing->addArmControlOperations(to, status);
    // Comes after the arming of the analog trigger, so that the trigger is ready when the engine
    // begins to run.
    addControlOperations(to, {{&timing->getEngine(), kStart}}, status);
}

void tDeprecatedAODeviceExpert::addStopControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code < 0 || !isComplete) return;
    // The engine stops first, so that no update asks for samples while the FIFO and then the
    // stream or DMA are shut down. This is roughly the start in reverse.
    addControlOperations(
        to, {{&timing->getEngine(), kStop}, {&fifo, kStop}, {&fifo, kDisarm}, {&dacTransfer, kStop}}, status);
    for (const auto& channel : channels) channel->addStopControlOperations(to, status);
    if (usesDMA) dmaExpert->addStopControlOperations(to, status);
    addControlOperations(to, {{&userModeStream, kStop}, {&kernelModeStream, kStop}}, status);
}

void tDeprecatedAODeviceExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code < 0 || !isComplete) return;
    // The timing is released before the FIFO and the converter transfer, and the streams go last,
    // after the channels and DMA.
    addControlOperations(to, {{&groundReference, kUncommit}}, status);
    timing->addUncommitControlOperations(to, status);
    addControlOperations(to, {{&fifo, kUncommit}, {&dacTransfer, kUncommit}}, status);
    for (const auto& channel : channels) channel->addUncommitControlOperations(to, status);
    if (usesDMA) dmaExpert->addUncommitControlOperations(to, status);
    addControlOperations(to, {{&userModeStream, kUncommit}, {&kernelModeStream, kUncommit}}, status);
}

void tDeprecatedAODeviceExpert::getStreamTerminals(iItemAdder<nQVFENQ200::tTerminal>& to, u32& changed,
                                                   tStatus2& status)
{
    if (status.code < 0) return;
    // Set before the branch, so that the DMA expert, which receives `changed` too, can still have
    // its say. Without DMA the value stays 1 and the expert's own terminal is added.
    changed = 1;
    if (usesDMA) return dmaExpert->getStreamTerminals(to, changed, status);
    to.add(terminal, status);
}
}
