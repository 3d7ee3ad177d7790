/*
 * Works out when a task's analog outputs update and turns the answer into settings of the timing
 * engine. After `initializeAnalogOutput`, `verifyTiming` takes the attributes through a fixed
 * chain: rate, kind of timing, timebase, clock, fastest rate, triggers and at last the engine. The
 * steps share `timing`, which `chooseTiming` fills, and `engine.settings`, to which the triggers
 * add before `commitEngine` hands it over. The control operations read `timing` later, so they
 * belong after a verification. A negative status code is an error and stops the steps that check
 * it; a positive one is a warning.
 */
#include "source/qvtarvx/ao/tAOTimingExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/toInteger.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ao/tAOTimingExpert"};
constexpr char16_t kSampleClockTerminal[] = u"ao/SampleClock";
}

void tAOTimingExpert::initializeAnalogOutput(const tTimingSite& newSite, tStatus2& status)
{
    if (status.code < 0) return;
    initializeTiming(newSite, tAOTimingExpertAttributeHash, kSampleClockTerminal, status);
    if (status.code < 0) return;

    const tRouteSite routes = getRouteSite();
    sampleClockExportRoute.initializeOutputRoute(routes, kSampleClockExport, status);
    addAttributes(attributes, status, samplesPerChannel, acquisitionType, sampleTimingType, maximumRate,
                  updatesTogether, transferInterval, attribute12540, initialSamples, lateIsWarning, waitMode);
    maximumRate.setDefaultValue(0.0, status);
    analogTrigger = std::make_unique<tAnalogTriggerSubExpert>(site.task, site.terminals, site.device,
                                                              *capabilities, status);
    // Both trigger experts below are told whether there is an analog trigger, so its set-up must
    // have succeeded before it is asked.
    if (status.code < 0) return;
    const bool hasAnalogTrigger = !analogTrigger->isDisabled();
    startTrigger =
        std::make_unique<tStartTriggerExpert>(routes, hasAnalogTrigger, u"ao/StartTrigger", status);
    pauseTrigger =
        std::make_unique<tPauseTriggerExpert>(routes, hasAnalogTrigger, u"ao/PauseTrigger", status);
    applyAOTimingDefaults(capabilities, &attributes, status);
    setUpSettings({site.task, site.device, {2, 0}},
                  {{engine, nPrimitiveName::AOTiming, getCaps().classes->timingController}}, status);
    engine.settings.withoutHardware = isAlternateDevice;
    engine.settings.appliesRoutes = 0; // clock and triggers come by the routes of this expert
    // An empty list of timebase divisors leaves the expert incomplete even without an error,
    // because `raiseRate` takes the last entry of that list. While this is false, no commit or
    // uncommit operations are added.
    isComplete = status.code >= 0 && !timebaseDivisors.empty();
}

// Dereferences `capabilities` without a check, so it may be called only once they are set.
const tAOCaps& tAOTimingExpert::getCaps() const
{
    return *capabilities->ao;
}

// Without a sample clock there is nothing to choose but the kind of timing.
iAttribute* tAOTimingExpert::getAttribute(i32 id, tStatus2& status)
{
    // The attributes can be asked for before the set-up, when `getCaps` would follow a null
    // pointer.
    if (status.code < 0 || !capabilities) return nullptr;
    const bool isOffered = getCaps().minimumUpdateDivisor != 0 || id == sampleTimingType.id;
    return isOffered ? tTimingExpert::getAttribute(id, status) : nullptr;
}

auto tAOTimingExpert::verifyTiming(u32 bufferSamples, tStatus2& status) -> tTiming
{
    if (!isReady(status)) return {};
    // A minimum divisor of 0 marks a board without a sample clock. `timing` then keeps its
    // defaults, both false, since `chooseTiming` is not reached; the control operations add just
    // those of the base class.
    if (getCaps().minimumUpdateDivisor == 0) {
        sampleTimingType.markVerified(status);
        return {};
    }

    raiseRate(status);
    chooseTiming(status);
    verifyReferenceClock(status);
    verifyTimebaseExport(status);
    selectTimebase(status);
    // Updating together makes the task hardware timed although its type is on demand, so any other
    // type contradicts it.
    if (timing.updatesTogether && sampleTimingType.getCoercedValue(status) != kOnDemand)
        kSource.report(status, -200831, 168);
    // Null unless the clock comes from outside. The start trigger needs to know, as its delay is
    // checked against that source.
    tTextAttribute* const externalSource = verifyClock(status);
    verifyUpdateRate(status);
    verifyTriggers(externalSource, status);
    // Both branches matter when a task is verified again: a route or an engine that the last
    // verification set up must go once the timing is no longer by hardware.
    if (timing.isHardwareTimed)
        sampleClockExportRoute.specifyOutputRoute(kSampleClockTerminal, kPlainSignal, status);
    else
        sampleClockExportRoute.releaseRoute(status);
    analogTrigger->verify(status);
    if (timing.isHardwareTimed)
        commitEngine(bufferSamples, status);
    else
        engine.remove(status);
    return timing;
}

// Each verification starts from the rate that the user wants.
void tAOTimingExpert::raiseRate(tStatus2& status)
{
    // The slowest rate uses the largest update divisor on the most divided timebase. With 20 MHz,
    // a maximum of 65,536 and a last divisor of 200 that is 1.53, rounded down to 1 sample per
    // second. The factor `double{1}` makes the product a floating-point one, so that large integer
    // limits cannot wrap.
    const double slowest = std::floor(capabilities->timebase->frequency /
                                      (double{1} * getCaps().maximumUpdateDivisor * timebaseDivisors.back()));
    startAnew(status, sampleRate);
    if (!(sampleRate.getCoercedValue(status) < slowest)) return;
    // A positive code, so the rate is still raised below. Boards whose maximum chunk count is 0
    // get the raised rate without the warning.
    if (getCaps().maximumChunkCount != 0) kSource.report(status, 200027, 192);
    sampleRate.setCoercedValue(slowest, status);
}

// The only place that fills `timing`. Hardware timing follows from the sample clock or from
// updating together. An on-demand task cannot also ask for hardware-timed single points, and the
// report names both attributes because either could be changed.
void tAOTimingExpert::chooseTiming(tStatus2& status)
{
    const i32 type = sampleTimingType.getCoercedValue(status);
    timing.updatesTogether = updatesTogether.getCoercedValue(status) != 0;
    timing.isHardwareTimed = type == kSampleClock || timing.updatesTogether;
    const i32 acquisition = acquisitionType.getCoercedValue(status);
    if (type != kOnDemand || acquisition != kHardwareTimedSinglePoint) return;
    kSource.report(status, -200997, 209,
                   tReport()
                       .enumConflict(sampleTimingType.id, type)
                       .newLine()
                       .enumConflict(acquisitionType.id, acquisition));
}

void tAOTimingExpert::selectTimebase(tStatus2& status)
{
    if (status.code < 0) return;
    const tAOCaps& caps = getCaps();
    f64k rate;
    // Once the user has set the divisor, `rate` stays unset here, and the start trigger gets it in
    // that state to find the rate of its delay.
    if (sampleDivisor.isDefaultValueInEffect()) rate = sampleRate.getCoercedValue(status);
    const f64k delayRate = startTrigger->getDelayRate(rate, status);
    tDivisors divisors;
    findTimebaseDivisorRange(rate, caps.minimumUpdateDivisor, caps.maximumUpdateDivisor, divisors, status);
    // The timebase serves the sample clock and the start delay, so both are searched with the same
    // `divisors`. The answer for the clock is dropped; the default divisor is the one for the
    // delay.
    const u32 divisor = findTimebaseDivisorRange(delayRate, caps.minimumUpdatePeriod,
                                                 caps.maximumUpdateDivisor, divisors, status);
    // With on-demand timing or updates by software the board's own clock gives no updates, so its
    // timebase route is only released.
    verifyTimebase({.defaultDivisor = divisor,
                    .target = u"ao/SampleClockTimebase",
                    .releaseOnly = !timing.isHardwareTimed || timing.updatesTogether},
                   false, status);
}

// Answers null for outputs that update together: the clock terminal is tied low and no source from
// outside can drive it.
tTextAttribute* tAOTimingExpert::verifyClock(tStatus2& status)
{
    if (timing.updatesTogether) {
        routeTerminal(u"Low", kSampleClockTerminal, status); // software gives the updates
        return nullptr;
    }
    return verifySampleClock({.minimumDivisor = getCaps().minimumUpdateDivisor,
                              .maximumDivisor = getCaps().maximumUpdateDivisor,
                              .target = kSampleClockTerminal,
                              .toDivisor = roundToU32,
                              .releaseOnly = !timing.isHardwareTimed},
                             status)
        .externalSource;
}

// Finds the fastest rate, and lets the user change the rate of the own clock while the task runs.
void tAOTimingExpert::verifyUpdateRate(tStatus2& status)
{
    if (status.code < 0) return;
    const tAOCaps& caps = getCaps();
    auto* const timebaseRate =
        castToAttributeChecked<tAttribute<double>>(attributes.getAttributePtr(kTimebaseRate, status), status);
    if (!timebaseRate) return;
    const double frequency = timebaseRate->getCoercedValue(status);
    const double fastest = capabilities->timebase->frequency / caps.minimumUpdatePeriod;
    // The rate is bound by the smallest divisor and by the fastest update of the board. For a
    // board timebase of 100 MHz and a minimum period of 32, the fastest is 3.125 MHz. A task
    // timebase of 20 MHz gives 6.4, rounded up to 7, thus 2.857 MHz; a minimum divisor of 2 would
    // allow 10 MHz, so the lower value wins. Rounding down to 6 would exceed the fastest rate.
    maximumRate.setCoercedValue(std::min(frequency / caps.minimumUpdateDivisor,
                                         frequency / ceilToU32WithTolerance(frequency / fastest)),
                                status);
    const double rate = sampleRate.getCoercedValue(status);
    // Only a warning: the rate stays as it is. On-demand tasks are left out, as no clock runs at
    // that rate.
    if (rate > fastest && sampleTimingType.getCoercedValue(status) != kOnDemand)
        kSource.report(status, 200040, 275);

    // The attribute holds a plain pointer to the strategy, so it is cleared before the strategy is
    // destroyed. Every return below then leaves the attribute without one.
    sampleRate.committalStrategy = nullptr;
    updateRateStrategy.reset();
    if (isClockExternal || !timing.isHardwareTimed || timing.updatesTogether) return;
    // Called with a new divisor when the rate changes. It writes the period and commits the engine
    // again, using the status of that commit. The lambda holds `this`, which is sound because this
    // expert owns the strategy that keeps it.
    const auto keepDivisor = [this](u32 divisor, tStatus2& committing) {
        engine.settings.period = divisor;
        engine.commit(committing);
    };
    updateRateStrategy = std::make_unique<tUpdateRateCommittalStrategy>(
        tUpdateRateSite{.task = site.task,
                        .engine = engine.getRuntimeID(),
                        .timebaseRate = timebaseRate,
                        .divisor = &sampleDivisor,
                        .minimumDivisor = caps.minimumUpdateDivisor,
                        .maximumDivisor = caps.maximumUpdateDivisor,
                        .rate = rate,
                        .keepDivisor = keepDivisor},
        status);
    sampleRate.committalStrategy = updateRateStrategy.get();
}

void tAOTimingExpert::verifyTriggers(tTextAttribute* externalSource, tStatus2& status)
{
    if (status.code < 0) return;
    analogTrigger->reset();
    if (!timing.isHardwareTimed) return refuseTriggers(status);
    // Both triggers verify against the same analog trigger, which was reset above. `verifyTiming`
    // verifies the analog trigger itself only afterwards, when both have had their turn.
    const tTriggerRequest request{sampleTimingType, *analogTrigger, nullptr};
    f64k tickRate; // without the sample clock its timebase is unknown, whatever an earlier one was
    if (!timing.updatesTogether) tickRate = timebase->getVerifiedFrequency(status);
    // The delay goes straight into the engine's settings, so this must run before `commitEngine`.
    engine.settings.initialDelay = startTrigger->verify(request,
                                                        {.sampleRate = sampleRate.getCoercedValue(status),
                                                         .tickRate = tickRate,
                                                         .excludingDelay = externalSource,
                                                         .minimumTicks = getCaps().minimumStartDelay,
                                                         .maximumTicks = getCaps().maximumStartDelay},
                                                        status);
    pauseTrigger->verify(request, status);
}

void tAOTimingExpert::refuseTriggers(tStatus2& status)
{
    // The casts give the list one element type. A trigger set to none only releases its routes;
    // the first one that is set ends the loop with an error, so a second is not reported.
    for (tTriggerExpert* trigger : {static_cast<tTriggerExpert*>(startTrigger.get()),
                                    static_cast<tTriggerExpert*>(pauseTrigger.get())}) {
        const i32 type = trigger->triggerType.getCoercedValue(status);
        if (type == kNone) {
            trigger->releaseRoutes(status);
            continue;
        }
        const tReport report =
            tConflictReport().enumeration(trigger->triggerType.id, type).attribute(sampleTimingType);
        return kSource.report(status, -200262, 326, report);
    }
}

// The engine counts in passes: one of `firstPassSamples`, then some of `laterPassSamples`.
void tAOTimingExpert::countSamples(u32 bufferSamples, tStatus2& status)
{
    const tAOCaps& caps = getCaps();
    nQVUJR100::tAOTimingControllerSettings& settings = engine.settings;
    const u64 count = samplesPerChannel.getCoercedValue(status);
    if (acquisitionType.getCoercedValue(status) != kFinite || timing.updatesTogether || bufferSamples == 0) {
        // Without a finite, clocked and buffered task there is no count to keep, so the counters
        // take values from the board's limits, whatever the number of samples says.
        settings.firstPassSamples = settings.laterPassSamples = caps.maximumChunk - 1;
        settings.passCount = caps.maximumChunkCount - 1;
        return;
    }

    // Both are 64 bits wide, so that the product below cannot wrap at 32 bits.
    const u64 minimum = caps.minimumSamples, pass = caps.maximumChunk;
    const u64 maximum = pass * caps.maximumChunkCount - 1;
    const u64 wanted = samplesPerChannel.getUserDesiredValue();
    if (wanted < minimum || wanted > maximum)
        return kSource.report(status, -200077, 351,
                              tReport().outside(samplesPerChannel.id, wanted, minimum, maximum));
    // The odd remainder goes first. With passes of 1,000, a count of 2,500 gives a first pass of
    // 500, later ones of 1,000 and 3 passes. A count of 2,000 leaves no remainder and gives 1,000,
    // 1,000 and 2. A count of 800 fits in one pass, so the later size is 0.
    const u64 rest = count % pass;
    settings.firstPassSamples = static_cast<u32>(rest ? rest : pass);
    settings.laterPassSamples = count <= pass ? 0 : caps.maximumChunk;
    settings.passCount = static_cast<u32>(count / pass + (rest ? 1 : 0));
}

void tAOTimingExpert::commitEngine(u32 bufferSamples, tStatus2& status)
{
    enum tSampleMode : i32 { kCounted = 0, kEndless = 1, kSinglePoints = 2 };
    struct tWaitCode {
        i32 mode;
        u32 code;
    };
    constexpr tWaitCode kWaitCodes[] = {{kWaitForInterrupt, 0}, {kPoll, 1}, {kYield, 2}, {kSleep, 3}};
    constexpr u32 kLeastInitialSamples = 10;

    if (status.code < 0) return;
    countSamples(bufferSamples, status);
    // `countSamples` can refuse the number of samples, and its settings must not reach the engine
    // then.
    if (status.code < 0) return;
    nQVUJR100::tAOTimingControllerSettings& settings = engine.settings;
    const i32 acquisition = acquisitionType.getCoercedValue(status);
    const bool isBuffered = bufferSamples != 0;
    // Single points are what remains: a task without a buffer, or an acquisition type that is
    // neither finite nor continuous.
    settings.sampleMode = kSinglePoints;
    if (isBuffered && acquisition == kFinite) settings.sampleMode = kCounted;
    if (isBuffered && acquisition == kContinuous) settings.sampleMode = kEndless;
    // With a clock from outside the divisor does not apply; `period` keeps its earlier value and
    // the flag on the next line tells the two cases apart.
    if (!isClockExternal) settings.period = sampleDivisor.getCoercedValue(status);
    settings.periodFlag = isClockExternal;
    settings.triggerOptionG = isBuffered;
    settings.withoutFIFO = !isBuffered || timing.updatesTogether || acquisition == kHardwareTimedSinglePoint;

    // A smaller value is raised to 10 and written back, so that the user reads what is in effect.
    if (initialSamples.getCoercedValue(status) < kLeastInitialSamples)
        initialSamples.setCoercedValue(kLeastInitialSamples, status);
    settings.initialSamples = initialSamples.getCoercedValue(status);
    settings.lateIsWarning = lateIsWarning.getCoercedValue(status);
    // A wait mode that the table lacks counts as 0, the same as waiting for the interrupt.
    settings.polling = 0;
    for (const tWaitCode& row : kWaitCodes)
        if (row.mode == waitMode.getCoercedValue(status)) settings.polling = row.code;
    engine.commit(status);
}

// --- control operations

void tAOTimingExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code < 0 || !isComplete) return;
    tTimingExpert::addCommitControlOperations(to, status);
    if (!timing.isHardwareTimed) return;
    startTrigger->addCommitControlOperations(to, status);
    pauseTrigger->addCommitControlOperations(to, status);
    analogTrigger->addCommitControlOperations(to, status);
    sampleClockExportRoute.addCommitControlOperations(to, status);
    // The engine comes last, after the clock, triggers and routes that it depends on.
    addControlOperations(to, {{&engine, nQVDOSK100::kCommit}}, status);
}

void tAOTimingExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code < 0 || !isComplete) return;
    // The engine goes first here, before its triggers and routes, and the base class's operations
    // go last.
    if (timing.isHardwareTimed) {
        addControlOperations(to, {{&engine, nQVDOSK100::kUncommit}}, status);
        startTrigger->addUncommitControlOperations(to, status);
        pauseTrigger->addUncommitControlOperations(to, status);
        sampleClockExportRoute.addUncommitControlOperations(to, status);
        analogTrigger->addUncommitControlOperations(to, status);
    }
    tTimingExpert::addUncommitControlOperations(to, status);
}

void tAOTimingExpert::addArmControlOperations(tControlOperations& to, tStatus2& status)
{
    tTimingExpert::addArmControlOperations(to, status);
    // The start of the engine is not added here; the device expert adds it right after these
    // operations.
    if (timing.isHardwareTimed) analogTrigger->addArmControlOperations(to, status);
}
}
