/*
 * Turns the settings of one edge or level trigger into two routes: one drives the trigger's own
 * terminal, the other exports that terminal. verifyTrigger picks the source of the first by
 * trigger type: the source given for "none", the digital source's terminal, or the output of the
 * analog comparator, which it configures on the way. The base class does this work, and the edge
 * and level classes supply the digital route and its polarity through virtual methods. Once the
 * routes are specified, the commit and uncommit methods collect their control operations. The
 * describe methods put the attributes that matter for the current type into error reports.
 */
#include "source/qvtarvx/tTriggerExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvx/tReport.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;

// Edge and level triggers differ in two type values and in the source and line given with an
// error. The shared code reads these from here, while the window and "none" types are the same
// constants for both.
struct tTriggerExpert::tKind {
    i32 analogType, digitalType;
    tErrorSource digitalSource;
    u32 noSourceLine;
    tErrorSource analogSource;
    u32 unavailableLine;
};
// Both records have static storage and constant initialisation, so the reference that a trigger
// keeps to one of them is valid before any constructor runs and stays so.
constinit const tTriggerExpert::tKind tTriggerExpert::kEdgeTrigger{
    kAnalogEdge,
    kDigitalEdge,
    {"source/qvtarvx/tEdgeTriggerExpert"},
    84,
    {"source/qvtarvx/tAnalogEdgeTriggerExpert"},
    214};
constinit const tTriggerExpert::tKind tTriggerExpert::kLevelTrigger{
    kAnalogLevel,
    kDigitalLevel,
    {"source/qvtarvx/tLevelTriggerExpert"},
    86,
    {"source/qvtarvx/tAnalogLevelTriggerExpert"},
    217};

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/tTriggerExpert"};
// The comparator's output, which serves as the source for level and window triggers alike.
constexpr char16_t kComparisonEvent[] = u"AnalogComparisonEvent";
}

// Keeps the terminal as a pointer without copying it, so the text must outlive the trigger. The
// attributes are not registered yet; the derived constructors do that through initializeTrigger.
tTriggerExpert::tTriggerExpert(const tKind& kind, const tTriggerIDs& ids, bool hasAnalogTrigger,
                               const char16_t* terminal)
    : triggerType(ids.type),
      terminal(terminal),
      kind(kind),
      hasAnalogTrigger(hasAnalogTrigger),
      triggerTerminal(ids.terminal),
      source(ids.source),
      slope(ids.slope),
      level(ids.level),
      hysteresis(ids.hysteresis),
      coupling(ids.coupling),
      windowSource(ids.windowSource),
      windowCondition(ids.windowCondition),
      windowTop(ids.windowTop),
      windowBottom(ids.windowBottom),
      windowCoupling(ids.windowCoupling)
{
}

void tTriggerExpert::initializeTrigger(const tRouteSite& site, i32 exportsID, tStatus2& status)
{
    exportRoute.initializeOutputRoute(site, exportsID, status);
    if (status.code < 0) return;
    addAttributes(*site.attributes, status, triggerType, triggerTerminal, source, slope, level, hysteresis,
                  coupling, windowSource, windowCondition, windowTop, windowBottom, windowCoupling);
    // The full terminal name depends on the device, so it is resolved here and becomes the
    // attribute's default value.
    tWString fullName;
    site.terminals->resolveTerminalName(terminal, *site.device, fullName, status);
    triggerTerminal.setDefaultValue(fullName, status);
}

void tTriggerExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    // The input route drives the terminal from which the export route starts, so it goes first
    // here and last in the uncommit.
    getInputRoute().addCommitControlOperations(to, status);
    exportRoute.addCommitControlOperations(to, status);
}

void tTriggerExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    exportRoute.addUncommitControlOperations(to, status);
    getInputRoute().addUncommitControlOperations(to, status);
}

void tTriggerExpert::releaseRoutes(tStatus2& status)
{
    getInputRoute().releaseRoute(status);
    exportRoute.releaseRoute(status);
}

// Answers null for digital triggers, for "none", for an analog source that is a dedicated
// terminal, and when the status has already failed.
tNameAttribute* tTriggerExpert::getChannelSourceAttribute(tAnalogTriggerSubExpert& analogTrigger,
                                                          tStatus2& status)
{
    if (status.code < 0) return nullptr;
    const i32 type = triggerType.getCoercedValue(status);
    tNameAttribute* const attribute = type == kind.analogType ? &source
                                      : type == kAnalogWindow ? &windowSource
                                                              : nullptr;
    return attribute && !analogTrigger.isDedicatedTerminal(*attribute, status) ? attribute : nullptr;
}

void tTriggerExpert::verifyTrigger(const tTriggerRequest& request, const char16_t* noneSource,
                                   tStatus2& status)
{
    if (status.code < 0) return;
    // This check does not depend on the type: a hysteresis set on a digital trigger is reported
    // too.
    if (!hasAnalogTrigger) reportUnavailable(status);

    // Whatever the type, one route drives the trigger's terminal.
    const i32 type = triggerType.getCoercedValue(status);
    if (type == kind.analogType) verifyLevel(request, status);
    if (type == kAnalogWindow) verifyWindow(request, status);
    if (type == kind.digitalType) verifyDigital(status);
    if (type == kNone) {
        // Without a trigger the terminal still gets a driver, which the owner names. This is also
        // the one type that on-demand sample timing accepts; the branch below reports the others.
        getInputRoute().specifySingleRoute(noneSource, terminal, kPlainSignal, status);
    } else if (request.sampleTiming.getCoercedValue(status) == kOnDemand) {
        const tReport report = tReport().enumeration(triggerType.id, type).attribute(request.sampleTiming);
        kSource.report(status, -200262, 83, report);
    }
    // The export starts at the trigger's terminal, behind any inversion on the input route, so it
    // carries the signal as the trigger sees it.
    exportRoute.specifyOutputRoute(terminal, kPlainSignal, status);
}

// The comparator knows "above" and "below" a level and "inside" a window. All else is an inverted route.
void tTriggerExpert::verifyLevel(const tTriggerRequest& request, tStatus2& status)
{
    const tTriggerSourceChannel* const channel =
        request.analogTrigger.verifySource(source, coupling, request.sourceChannel, *this, status);
    // Edge triggers store a slope in this attribute and level triggers a condition. Rising becomes
    // "above" and falling becomes "below", while other values pass unchanged. The comparator thus
    // settles the polarity and the route stays plain.
    i32 condition = slope.getCoercedValue(status);
    if (condition == kRising) condition = kAboveLevel;
    if (condition == kFalling) condition = kBelowLevel;
    request.analogTrigger.verifyLevelTrigger(condition, level, hysteresis, channel, *this, status);
    getInputRoute().specifySingleRoute(kComparisonEvent, terminal, kPlainSignal, status);
}

void tTriggerExpert::verifyWindow(const tTriggerRequest& request, tStatus2& status)
{
    const tTriggerSourceChannel* const channel = request.analogTrigger.verifySource(
        windowSource, windowCoupling, request.sourceChannel, *this, status);
    const i32 condition = windowCondition.getCoercedValue(status);
    // Take kLeavingWindow: the comparator is set to "inside", so its output ends as the signal
    // leaves, and the inverted route turns that into a start at the terminal. Entering and inside
    // need no inversion.
    const bool isInverted = condition == kLeavingWindow || condition == kOutsideWindow;
    request.analogTrigger.verifyWindowTrigger(kInsideWindow, windowTop, windowBottom, channel, *this, status);
    getInputRoute().specifySingleRoute(kComparisonEvent, terminal,
                                       isInverted ? kInvertedSignal : kPlainSignal, status);
}

void tTriggerExpert::verifyDigital(tStatus2& status)
{
    // After an earlier failure the source is not looked at, so an unread value is not taken for a
    // missing one.
    if (status.code < 0) return;
    if (!getInputRoute().sourceAttribute.getCoercedValue(status).empty())
        return specifyDigitalRoute(terminal, status);
    tReport report;
    // The description takes the path through describeDigital, which enters an empty source by its
    // id alone.
    describe(tTriggerAspect::source, report);
    kind.digitalSource.report(status, -200797, kind.noSourceLine, report);
}

// The board has no analog trigger: nobody may have asked anything of it.
void tTriggerExpert::reportUnavailable(tStatus2& status)
{
    tReport report;
    bool isAsked = false;
    // One report gathers the attributes that have been set, so a single error names them together,
    // and a trigger with none of them set raises nothing.
    const auto check = [&](auto& attribute, auto&& describeValue) {
        if (!attribute.isAttributeValueSet()) return;
        isAsked = true;
        describeValue(attribute);
    };
    const auto asValue = [&](auto& attribute) { report.attribute(attribute); };
    // Slope and window condition go in as plain numbers, taken as the user set them and not
    // coerced.
    const auto asNumber = [&](auto& attribute) {
        report.value(attribute.id, static_cast<double>(attribute.getUserDesiredValue()));
    };
    check(source, asValue);
    check(slope, asNumber);
    check(level, asValue);
    check(hysteresis, asValue);
    check(coupling, asValue);
    check(windowSource, asValue);
    check(windowCondition, asNumber);
    check(windowTop, asValue);
    check(windowBottom, asValue);
    check(windowCoupling, asValue);
    if (isAsked) kind.analogSource.report(status, -200214, kind.unavailableLine, report);
}

void tTriggerExpert::describe(tTriggerAspect aspect, tReport& report)
{
    // There is no status parameter here, so the type is read with a scratch status. An aspect that
    // does not fit the type adds nothing to the report, and under "none" that leaves the type
    // alone.
    const i32 type = dropped([&](tStatus2& scratch) { return triggerType.getCoercedValue(scratch); });
    if (aspect == tTriggerAspect::type)
        report.enumeration(triggerType.id, type);
    else if (type == kind.analogType)
        describeLevel(aspect, report);
    else if (type == kAnalogWindow)
        describeWindow(aspect, report);
    else if (type == kind.digitalType)
        describeDigital(aspect, report);
}

void tTriggerExpert::describeLevel(tTriggerAspect aspect, tReport& report)
{
    switch (aspect) {
    case tTriggerAspect::source: report.attribute(source); break;
    case tTriggerAspect::slope: report.attribute(slope); break;
    case tTriggerAspect::level: report.attribute(level); break;
    case tTriggerAspect::hysteresis: report.attribute(hysteresis); break;
    case tTriggerAspect::coupling: report.attribute(coupling); break;
    default: break;
    }
}

// The source and coupling aspects are shared with level triggers but lead to the window's own
// attributes here, so a caller need not know which analog type is set.
void tTriggerExpert::describeWindow(tTriggerAspect aspect, tReport& report)
{
    switch (aspect) {
    case tTriggerAspect::source: report.attribute(windowSource); break;
    case tTriggerAspect::windowCondition: report.attribute(windowCondition); break;
    case tTriggerAspect::windowTop: report.attribute(windowTop); break;
    case tTriggerAspect::windowBottom: report.attribute(windowBottom); break;
    case tTriggerAspect::coupling: report.attribute(windowCoupling); break;
    default: break;
    }
}

void tTriggerExpert::describeDigital(tTriggerAspect aspect, tReport& report)
{
    // The polarity is an edge in one derived class and a level in the other, hence the virtual
    // call.
    if (aspect == tTriggerAspect::slope) return describeDigitalPolarity(report);
    if (aspect != tTriggerAspect::source) return;
    tInputRouteExpert& route = getInputRoute();
    dropped([&](tStatus2& scratch) {
        route.resolveSource(scratch);
        if (route.sourceAttribute.getCoercedValue(scratch).empty())
            report.property(route.sourceAttribute.id);
        else
            report.attribute(route.sourceAttribute);
    });
}

// The digital route is built before the body runs, so it exists by the time initializeTrigger sets
// up the export and registers the shared attributes.
tEdgeTriggerExpert::tEdgeTriggerExpert(const tRouteSite& site, const tTriggerIDs& ids, bool hasAnalogTrigger,
                                       const char16_t* terminal, tStatus2& status)
    : tTriggerExpert(kEdgeTrigger, ids, hasAnalogTrigger, terminal),
      digitalRoute(site, ids.digitalSource, ids.digitalPolarity, tOnboardDefault::refused, status)
{
    initializeTrigger(site, ids.exports, status);
}

void tEdgeTriggerExpert::specifyDigitalRoute(const tWString& target, tStatus2& status)
{
    digitalRoute.specifyInputRouteWithEdge(target, status);
}

void tEdgeTriggerExpert::describeDigitalPolarity(tReport& report)
{
    report.attribute(digitalRoute.edgeAttribute);
}

// Same sequence as for the edge trigger, but the digitalPolarity id goes to a route that works
// with levels.
tLevelTriggerExpert::tLevelTriggerExpert(const tRouteSite& site, const tTriggerIDs& ids,
                                         bool hasAnalogTrigger, const char16_t* terminal, tStatus2& status)
    : tTriggerExpert(kLevelTrigger, ids, hasAnalogTrigger, terminal),
      digitalRoute(site, ids.digitalSource, ids.digitalPolarity, true, tOnboardDefault::refused, status)
{
    initializeTrigger(site, ids.exports, status);
}

void tLevelTriggerExpert::specifyDigitalRoute(const tWString& target, tStatus2& status)
{
    digitalRoute.specifyInputRouteWithLevel(target, status);
}

// Answers the slope aspect of a digital level trigger; the analog types report their own
// attributes instead.
void tLevelTriggerExpert::describeDigitalPolarity(tReport& report)
{
    report.attribute(digitalRoute.levelAttribute);
}
}
