#include "source/qvtarvx/ai/tAIConversionLevelTimingExpert.h"

#include "includes/qvhavr/createAs.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "platform/qvvunp/process.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJX100 {
void tAIConversionLevelTimingExpert::initializeAnalogInput(const tTimingSite& newSite, tStatus2& status)
{
    if (status.code < 0) return;
    initializeTiming(newSite, tAIConversionLevelTimingExpertAttributeHash, u"ai/SampleClock", status);
    if (status.code < 0) return;

    const tRouteSite routes = getRouteSite();
    const tAIClasses& classes = *capabilities->ai->classes;
    analogTrigger = std::make_unique<tAnalogTriggerSubExpert>(site.task, site.terminals, site.device,
                                                              *capabilities, status);
    const bool hasAnalogTrigger = !analogTrigger->isDisabled();
    startTrigger =
        std::make_unique<tStartTriggerExpert>(routes, hasAnalogTrigger, u"ai/StartTrigger", status);
    referenceTrigger =
        std::make_unique<tReferenceTriggerExpert>(routes, hasAnalogTrigger, u"ai/ReferenceTrigger", status);
    pauseTrigger =
        std::make_unique<tPauseTriggerExpert>(routes, hasAnalogTrigger, u"ai/PauseTrigger", status);

    sampleCompleteRoute.initialize(routes, status);
    sampleClockExportRoute = createAs<tOutputRouteExpert>(classes.sampleOutputRoute, status);
    if (sampleClockExportRoute)
        sampleClockExportRoute->initializeOutputRoute(routes, nQVBEVA100::kSampleClockExport, status);
    convertTimebaseRoute.initialize(routes, status);
    convertClockRoute = std::make_unique<tEdgeInvertibleInputRouteExpert>(
        routes, nQVBEVA100::kConvertClockSource, nQVBEVA100::kConvertClockEdge, tOnboardDefault::allowed,
        status);
    convertClockExportRoute.initializeOutputRoute(routes, nQVBEVA100::kConvertClockExport, status);
    holdCompleteExportRoute = std::make_unique<tInvertibleOutputRouteExpert>(
        routes, nQVBEVA100::kAccessoryAdvanceExport, nQVBEVA100::kAccessoryAdvancePolarity, false, status);

    setUpSettings({site.task, site.device, {2, 0}},
                  {{settings, "AITimingController", classes.timingController}}, status);
    addAttributes(attributes, status, acquisitionType, samplesPerChannel, sampleTimingType, maximumSampleRate,
                  attribute5768, convertRate, convertDivisor, convertTimebaseSource, maximumConvertRate,
                  delayUnits, delay, sampleClockExportAction, signalValue, signalKind, timeoutSeconds,
                  transferInterval, initialSamples, lateIsWarning, waitMode, attribute10592);
    applyAITimingDefaults(capabilities, &attributes, status);
    isComplete = status.code >= 0 && !timebaseDivisors.empty();
}

auto tAIConversionLevelTimingExpert::getAnalogTriggerSourceAttributes(tStatus2& status) -> tTriggerSources
{
    if (!isReady(status)) return {};
    return {startTrigger->getChannelSourceAttribute(*analogTrigger, status),
            referenceTrigger->getChannelSourceAttribute(*analogTrigger, status),
            pauseTrigger->getChannelSourceAttribute(*analogTrigger, status)};
}

bool tAIConversionLevelTimingExpert::needsStartControlOperation(tStatus2& status)
{
    return status.code >= 0 && isComplete &&
           sampleTimingType.getCoercedValue(status) == nQVBEVA100::kSampleClock &&
           startTrigger->triggerType.getCoercedValue(status) == nQVBEVA100::kNone;
}

void tAIConversionLevelTimingExpert::commitSettings(bool stampProcess, bool clearSignal, tStatus2& status)
{
    if (!isReady(status)) return;
    if (stampProcess) settings.settings.runtimeData.timing.processID = tProcessUtility::getCurrentProcessId();
    if (clearSignal) {
        settings.settings.schedulerActionSupervisorIndex = nQVUJR100::kNotSet;
        settings.settings.runtimeData.timing.timedLoopSignal = nQVUJP100::kNoTimedLoop;
    }
    settings.commit(status, 1);
}

void tAIConversionLevelTimingExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code < 0 || !isComplete) return;
    convertTimebaseRoute.addCommitControlOperations(to, status);
    convertClockRoute->addCommitControlOperations(to, status);
    holdCompleteExportRoute->addCommitControlOperations(to, status);
    convertClockExportRoute.addCommitControlOperations(to, status);
    sampleCompleteRoute.addCommitControlOperations(to, status);
    sampleClockExportRoute->addCommitControlOperations(to, status);
    startTrigger->addCommitControlOperations(to, status);
    referenceTrigger->addCommitControlOperations(to, status);
    pauseTrigger->addCommitControlOperations(to, status);
    analogTrigger->addCommitControlOperations(to, status);
    tAITimingExpert::addCommitControlOperations(to, status);
}

void tAIConversionLevelTimingExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code < 0 || !isComplete) return;
    tAITimingExpert::addUncommitControlOperations(to, status);
    analogTrigger->addUncommitControlOperations(to, status);
    pauseTrigger->addUncommitControlOperations(to, status);
    referenceTrigger->addUncommitControlOperations(to, status);
    startTrigger->addUncommitControlOperations(to, status);
    sampleClockExportRoute->addUncommitControlOperations(to, status);
    sampleCompleteRoute.addUncommitControlOperations(to, status);
    convertClockExportRoute.addUncommitControlOperations(to, status);
    holdCompleteExportRoute->addUncommitControlOperations(to, status);
    convertClockRoute->addUncommitControlOperations(to, status);
    convertTimebaseRoute.addUncommitControlOperations(to, status);
}

void tAIConversionLevelTimingExpert::addArmControlOperations(tControlOperations& to, tStatus2& status)
{
    if (isComplete) analogTrigger->addArmControlOperations(to, status);
}

const tAIDivisorCaps& tAIConversionLevelTimingExpert::getLimits() const
{
    return *capabilities->ai->divisors;
}

double tAIConversionLevelTimingExpert::getMasterFrequency() const
{
    return capabilities->timebase->frequency;
}
}
