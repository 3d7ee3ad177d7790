/*
 * Runs a digital task on a board with clocked lines: it supplies the library with parts of its
 * own, registers device and timing attributes, sets up clock and event routes, and compiles the
 * task. The base class calls the factories, and the casts here and in the channel group rely on
 * the types they make. initialize creates sampleClockRoute last, and its presence tells the later
 * steps that the setup got that far. compile then merges the channels' wishes into the device
 * node, picks the stream builder that fits and has it build the settings.
 */
#include "source/qvtarvx/cdio/tCDIODeviceExpert.h"

#include "includes/qvhavr/createAs.h"
#include "includes/qvhavr/tErrorSource.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "platform/qvfuxp/newObject.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvr/dravik/settings.h"
#include "source/qvtarvx/cdio/tCDIOChannelExpert.h"
#include "source/qvtarvx/cdio/tCDIOChannelGroup.h"
#include "source/qvtarvx/cdio/tCDIODeviceCapabilities.h"
#include "source/qvtarvx/cdio/tCDIOImmedDigSettingsBuilder.h"
#include "source/qvtarvx/tInputRouteExpert.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;
using namespace nQVFUX100;
using nQVBRQ100::strictCast;

static constexpr tErrorSource kSource{"source/qvtarvx/cdio/tCDIODeviceExpert"};

tCDIODeviceExpert::tCDIODeviceExpert() = default;
tCDIODeviceExpert::~tCDIODeviceExpert() = default;

// --- parts of its own in place of the library's

tDigDeviceCapabilities* tCDIODeviceExpert::_createDeviceCapabilities(tStatus2& status)
{
    return newObject<tCDIODeviceCapabilities>(status);
}
tImmedDigSettingsBuilder* tCDIODeviceExpert::_createImmedDigSettingsBuilder(tStatus2& status)
{
    return newObject<tCDIOImmedDigSettingsBuilder>(status);
}
tDigChannelExpert* tCDIODeviceExpert::_createChannelExpert(tStatus2& status)
{
    // release gives the new channel to the caller as a plain pointer. createChannel and the
    // channel group cast channels to this type, so another one here would break both.
    return createAs<tCDIOChannelExpert>("nQVUJX100::tCDIOChannelExpert", status).release();
}
tLineTree* tCDIODeviceExpert::_createLineTree(tStatus2& status)
{
    return newObject<tCDIOLineTree>(status);
}
tChannelGroup* tCDIODeviceExpert::_createChannelGroup(tStatus2& status)
{
    return newObject<tCDIOChannelGroup>(status);
}

// --- initialisation

void tCDIODeviceExpert::initialize(iTaskFacade* newTask, IholqObjectEZPtr device, tStatus2& status)
{
    tTARVDigDeviceExpert::initialize(newTask, device, status);
    if (status.code < 0) return;
    configuration = device;
    // Capabilities and line tree exist only after the base class has initialised, and both must be
    // of the types made by the factories above.
    board = strictCast<tCDIODeviceCapabilities>(capabilities, status.code);
    node = strictCast<tCDIODeviceNode>(&lineTree->getDeviceNodeRef(), status.code);
    allocating(status.code, [&] {
        initializeAttributes(status);
        // The routes refer to timingAttributes, so the attributes come first. The defaults follow
        // last, when there are registered attributes to receive them.
        initializeRoutes(status);
        if (status.code < 0) return;
        const tDeviceCapabilityRecord* const record = board->getRecord(status);
        applyCDIODeviceDefaults(record, &deviceAttributes, status);
        applyCDIOTimingDefaults(record, &timingAttributes, status);
    });
}

void tCDIODeviceExpert::initializeAttributes(tStatus2& status)
{
    deviceAttributes.initialize(task, tCDIODeviceExpertDeviceAttributeHash, status);
    addAttributes(deviceAttributes, status, inputBufferSize, onboardInputBufferSize, overwriteMode,
                  inputWaitMode, inputSleepTime, outputBufferSize, onboardOutputBufferSize, regenerationMode,
                  outputWaitMode, outputSleepTime);
    timingAttributes.initialize(task, tCDIODeviceExpertTimingAttributeHash, status);
    addAttributes(timingAttributes, status, sampleTimingType, acquisitionType, samplesPerChannel, sampleRate,
                  inputTransferInterval, outputTransferInterval, attribute12540, risingEdgeLines,
                  fallingEdgeLines, changeOverflow, signalValue, signalKind);
    // The overflow is not a stored setting: tOverflowRetrieval fetches it from the running task
    // when it is asked for.
    changeOverflow.retrievalStrategy = &overflowRetrieval;
}

void tCDIODeviceExpert::initializeRoutes(tStatus2& status)
{
    terminals = createTerminalUtilities(task, status);
    if (status.code < 0) return;
    const tRouteSite site{task, terminals.get(), &board->getDeviceGUID(), &routeStrategy, &timingAttributes};
    sampleClockExportRoute.initializeOutputRoute(site, kSampleClockExport, status);
    changeEventExportRoute.initializeOutputRoute(site, kChangeEventExport, status);
    if (status.code < 0) return;
    // Made only after the steps before it have succeeded. The commit and uncommit steps do nothing
    // while it is null, and compile refuses to run.
    sampleClockRoute = std::make_unique<tEdgeInvertibleInputRouteExpert>(
        site, kSampleClockSource, kSampleClockEdge, tOnboardDefault::refused, status);
}

nQVJUV200::iChannelExpert*
tCDIODeviceExpert::createChannel(const tWString& name, const nQVJUV200::tPhysicalChannelConfigurationItr& at,
                                 tStatus2& status)
{
    nQVJUV200::iChannelExpert* const created = tTARVDigDeviceExpert::createChannel(name, at, status);
    // The newest channel is at the back and the first at the front; with one channel there is
    // nothing to take over. Without this step, a second channel would keep its own default and
    // contradict a first one that the user had changed before. A value changed later on one
    // channel alone is not passed on, and the group's merge reports it.
    if (created && channels.size() > 1)
        static_cast<tCDIOChannelExpert*>(channels.back())
            ->takeOverTransfer(static_cast<tCDIOChannelExpert&>(*channels.front()), status);
    return created;
}

// --- attributes

iAttribute* tCDIODeviceExpert::queryDeviceAttributePtr(i32 id, tStatus2& status)
{
    static constexpr i32 kInputs[] = {kOverwriteMode, kInputBufferSize, kReadWaitMode, kReadSleepTime,
                                      kOnboardInputBufferSize};
    static constexpr i32 kOutputs[] = {kRegenerationMode, kOutputBufferSize, kWriteWaitMode, kWriteSleepTime,
                                       kOnboardOutputBufferSize};
    if (status.code < 0) return nullptr;
    if (!channels.empty()) {
        // The first channel speaks for the whole task. On an input task the ids of kOutputs are
        // not answered from deviceAttributes but go to the base class, and the other way round;
        // without channels each id goes there.
        const bool isInput = channels.front()->getChannelType(status) == 0;
        if (std::ranges::count(isInput ? kInputs : kOutputs, id))
            return deviceAttributes.getAttributePtr(id, status);
    }
    return tTARVDigDeviceExpert::queryDeviceAttributePtr(id, status);
}

// Outputs detect no changes.
iAttribute* tCDIODeviceExpert::getAttribute(i32 id, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    const bool isOutput = !channels.empty() && channels.front()->getChannelType(status) == 1;
    // This is a range of ids, so whatever lies between the two ends is hidden from outputs too.
    // While there are no channels nothing is hidden.
    if (isOutput && id >= kChangeOverflow && id <= kChangeEventExport) return nullptr;
    return timingAttributes.getAttributePtr(id, status);
}

void tCDIODeviceExpert::exportDeviceAttributes(iObjectWriter& writer, tStatus2& status)
{
    deviceAttributes.exportUserDesiredValues(writer, status);
    tTARVDigDeviceExpert::exportDeviceAttributes(writer, status);
}

void tCDIODeviceExpert::exportUserDesiredValues(iObjectWriter& writer, tStatus2& status)
{
    timingAttributes.exportUserDesiredValues(writer, status);
}

void tCDIODeviceExpert::tOverflowRetrieval::retrieve(nQVJUV200::tAttributeBase* attribute, tStatus2& status)
{
    if (status.code < 0) return;
    if (!expert.task->isDeployed(status)) return kSource.report(status, -200973, 130);
    auto* const overflow = castToAttributeChecked<tAttribute<u32>>(attribute, status);
    if (!overflow) return;
    u32 hasOverflowed = 0;
    // Only with immediate transfer is the driver asked; with other mechanisms the answer is 0
    // without a call.
    if (expert.node->inputTransferMechanism.value == kTransferImmediate) {
        nQVDOSK100::tFixedSizeControlParameterBlock answer(&hasOverflowed, sizeof hasOverflowed);
        expert.task->control(
            {expert.node->changeDetectionRuntimeID, nQVUJR100::tChangeDetectionSettings::kHasMissed}, nullptr,
            &answer, status);
    }
    // Any answer other than 0 becomes 1, so an answer of 4 is also stored as 1.
    overflow->setCoercedValue(hasOverflowed != 0, status);
}

// --- interfaces

tObject* tCDIODeviceExpert::queryExpertInterface(const tClass& type, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    // The cast picks the iTimingExpert part of this object, so that the returned pointer belongs
    // to the interface asked for.
    if (type == iTimingExpert::staticGetClass(status.code)) return static_cast<iTimingExpert*>(this);
    return tTARVDigDeviceExpert::queryExpertInterface(type, status);
}

void tCDIODeviceExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (!sampleClockRoute) return;
    allocating(status.code, [&] {
        sampleClockRoute->addCommitControlOperations(to, status);
        changeEventExportRoute.addCommitControlOperations(to, status);
        sampleClockExportRoute.addCommitControlOperations(to, status);
    });
}

void tCDIODeviceExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (!sampleClockRoute) return;
    allocating(status.code, [&] {
        // Runs in the same order as the commit, not in reverse: sample clock source, change event
        // export, sample clock export.
        sampleClockRoute->addUncommitControlOperations(to, status);
        changeEventExportRoute.addUncommitControlOperations(to, status);
        sampleClockExportRoute.addUncommitControlOperations(to, status);
    });
}

// --- compilation

void tCDIODeviceExpert::compile(tStatus2& status)
{
    // An earlier error is kept; -50004 is set only when the status is good but initialize never
    // got as far as the sample clock route.
    if (status.code >= 0 && !sampleClockRoute) status.code = -50004;
    if (status.code < 0) return;
    allocating(status.code, [&] {
        startCompile(status);
        controlProviders->addProvider(this, 1, 1, status);
        // The order counts. The group writes the merged choices into the node before a builder is
        // chosen, and setCoercedAndMarkVerified reads them back into the channels. buildSettings
        // comes last because provideStreamBuilder may have replaced streamBuilder.
        channelGroup->compile(status);
        _verifyOutputLines(status);
        provideStreamBuilder(verifyStream(status), status);
        if (status.code < 0) return;
        channelGroup->setCoercedAndMarkVerified(status);
        immediateBuilder->compile(status);
        streamBuilder->buildSettings(status);
    });
}

// Each kind of stream has a builder of its own, and clocked output another than clocked input. The old one
// stays until the new one is complete.
void tCDIODeviceExpert::provideStreamBuilder(tStreamKind kind, tStatus2& status)
{
    // Direction counts only for a sample clock stream and is 0 for the other kinds. Going from
    // clocked input to clocked output keeps the kind but changes direction from 0 to 1, so the
    // builder is replaced; a second compile with both unchanged keeps it.
    const u32 direction = kind == kSampleClockStream ? channelGroup->getDirection() : 0;
    if (status.code < 0 || (kind == node->streamKind && direction == clockedDirection)) return;
    std::unique_ptr<iDigStreamBuilder> builder(createStreamBuilder(kind, direction, status));
    if (status.code < 0) return;
    builder->initialize(task, controlProviders, capabilities, lineTree, channelGroup, status);
    if (status.code < 0) return;
    // Up to here a failure destroys only the new builder, and streamBuilder still points to the
    // old one. The old one has to give back its settings before it is deleted.
    streamBuilder->releaseSettings(status);
    if (status.code < 0) return;
    delete streamBuilder;
    streamBuilder = builder.release();
    // Noted only after the exchange, so a failed attempt is made again at the next compile.
    node->streamKind = kind;
    clockedDirection = direction;
}

iDigStreamBuilder* tCDIODeviceExpert::createStreamBuilder(tStreamKind kind, u32 direction, tStatus2& status)
{
    // On-demand streams use the library's own builder. A kind that is neither on demand nor
    // clocked arrives with direction 0 and therefore gets the input builder.
    if (kind == kOnDemandStream) return _createStreamBuilder(status);
    return createAs<iDigStreamBuilder>(direction == 1 ? "nQVUJX100::tCDIOOutputStreamSettingsBuilder"
                                                      : "nQVUJX100::tCDIOInputStreamSettingsBuilder",
                                       status)
        .release();
}
}
