/*
 * Builds the triggers, routes and attributes that time a scan, and passes commit, uncommit and arm
 * on to them in a fixed order. initializeAnalogInput has to come first, as it creates the objects
 * that the other methods use, and isComplete records that it got to its end. The methods that add
 * control operations test that flag before they touch a trigger or a route. Attributes that the
 * board does not support are kept from the users only, so the expert can go on working with their
 * defaults.
 */
#include "source/qvtarvx/ai/tAIConversionLevelTimingExpert.h"

#include "includes/qvhavr/createAs.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJX100 {
void tAIConversionLevelTimingExpert::initializeAnalogInput(const tTimingSite& newSite, tStatus2& status)
{
    if (status.code < 0) return;
    initializeTiming(newSite, tAIConversionLevelTimingExpertAttributeHash, u"ai/SampleClock", status);
    // After this error the triggers are not created and isComplete is not set. The lines below
    // need the capabilities, so they must not run.
    if (status.code < 0) return;

    const tRouteSite routes = getRouteSite();
    const tAIClasses& classes = *capabilities->ai->classes;
    // Created first, because each of the three triggers is told on creation whether the board has
    // an analog trigger to offer.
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
    // The board's capabilities name the class, so boards can differ in how they export the sample
    // clock. The result may be null, hence the test before it is initialized.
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

    settings->initialize({site.task, site.device, {2, 0}}, classes.timingController, status);
    // An attribute that is missing from this list is not in the collection that the next call
    // fills with the board's defaults, so a new member must be added here as well.
    addAttributes(attributes, status, acquisitionType, samplesPerChannel, sampleTimingType, maximumSampleRate,
                  attribute5768, convertRate, convertDivisor, convertTimebaseSource, maximumConvertRate,
                  delayUnits, delay, sampleClockExportAction, signalValue, signalKind, timeoutSeconds,
                  transferInterval, initialSamples, lateIsWarning, waitMode, attribute10592);
    applyAITimingDefaults(capabilities, &attributes, status);
    // A board without timebase divisors leaves the expert incomplete even though no error is
    // reported. Control operations are then not added.
    isComplete = status.code >= 0 && !timebaseDivisors.empty();
}

// What a board cannot do, its users do not see. The expert itself goes on with the defaults.
iAttribute* tAIConversionLevelTimingExpert::getAttribute(i32 id, tStatus2& status)
{
    // Hidden attributes are answered with null and no error. Code inside the class reads the
    // members directly and is not affected.
    return isHidden(id) ? nullptr : tAITimingExpert::getAttribute(id, status);
}

bool tAIConversionLevelTimingExpert::isHidden(i32 attributeID) const
{
    // Until the capabilities are known nothing is hidden.
    if (!capabilities) return false;
    const tBusCaps* const bus = capabilities->bus;
    switch (attributeID) {
    case nQVBEVA100::kSignalKind:
        return capabilities->hidesSignalKind || capabilities->productFamily == "  ko";
    case nQVBEVA100::kInitialSamples:
    case nQVBEVA100::kLateIsWarning:
    // Hidden on USB, on bus kind 9 and where the bus is unknown.
    case nQVBEVA100::kClockWaitMode: return !bus || bus->kind == kBusUSB || bus->kind == kBusKind9;
    default: return false;
    }
}

void tAIConversionLevelTimingExpert::getSupportedSyncStrategies(iItemAdder<std::string>& classNames,
                                                                tStatus2& status)
{
    // On boards other than lab stations the adder is left untouched, which is not an error.
    if (status.code < 0 || !capabilities || !capabilities->isLabStation) return;
    // Building the string can run out of memory, so it happens inside allocating, which is given
    // the status code.
    allocating(status.code, [&] { classNames.add("nQVTEQ100::tOndrel2SyncStrategy", status); });
}

auto tAIConversionLevelTimingExpert::getAnalogTriggerSourceAttributes(tStatus2& status) -> tTriggerSources
{
    // Until the expert is ready the answer is empty, and the trigger pointers are not touched.
    if (!isReady(status)) return {};
    return {startTrigger->getChannelSourceAttribute(*analogTrigger, status),
            referenceTrigger->getChannelSourceAttribute(*analogTrigger, status),
            pauseTrigger->getChannelSourceAttribute(*analogTrigger, status)};
}

bool tAIConversionLevelTimingExpert::needsStartControlOperation(tStatus2& status)
{
    // True only for sample clock timing without a start trigger. isComplete stands before the
    // trigger type because startTrigger is null until initialization.
    return status.code >= 0 && isComplete &&
           sampleTimingType.getCoercedValue(status) == nQVBEVA100::kSampleClock &&
           startTrigger->triggerType.getCoercedValue(status) == nQVBEVA100::kNone;
}

void tAIConversionLevelTimingExpert::commitSettings(bool stampProcess, bool clearSignal, tStatus2& status)
{
    if (!isReady(status)) return;
    // The two flags reach the settings through this call alone, so it must come before commit.
    // Both calls share the status, and commit is called after a failed preparation too.
    settings->prepareCommit(stampProcess, clearSignal, status);
    settings->commit(status);
}

// The convert timebase goes first, followed by the convert clock, the exports, the triggers and
// finally the base class. addUncommitControlOperations depends on this order.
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

// Exactly the reverse of the commit, so what was set up last is taken down first. A part that is
// added to one list belongs at the mirrored place in the other.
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
    // Of all the parts, only the analog trigger has something to add when the task is armed. A
    // failing status is passed on to it, not tested here.
    if (isComplete) analogTrigger->addArmControlOperations(to, status);
}

const tAIDivisorCaps& tAIConversionLevelTimingExpert::getLimits() const
{
    // Follows the capabilities without a test, so it may be called only after initialization. The
    // same holds for getMasterFrequency.
    return *capabilities->ai->divisors;
}

double tAIConversionLevelTimingExpert::getMasterFrequency() const
{
    return capabilities->timebase->frequency;
}
}
