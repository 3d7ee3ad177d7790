/*
 * Routes a signal from a source that the user can choose to a given destination, with the polarity
 * taken from an edge or level attribute where there is one. The constructors register the
 * attributes with the site and attach them to the routing strategy. When a route is specified, the
 * source is set and resolved if it has changed, then the destination is set and the route
 * compiled. The derived classes turn their attribute into a modifier and pass it to the base.
 * Errors travel in the status, which the constructors test before they go on.
 */
#include "source/qvtarvx/tInputRouteExpert.h"

#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
tInputRouteExpert::tInputRouteExpert(const tRouteSite& site, i32 sourceID, tOnboardDefault onboardDefault,
                                     tStatus2& status)
    : sourceAttribute(sourceID), onboardDefault(onboardDefault)
{
    if (status.code < 0) return;
    initialize(site, status);
    site.attributes->add(sourceAttribute, status);
    // The strategy is not touched once initialising or adding the attribute has failed.
    if (status.code >= 0) strategy->attachAttributeToSource(sourceID, status);
}

bool tInputRouteExpert::isDefaultMarker(const tWString& source) const
{
    // Where no onboard default is allowed, an empty name or OnboardClock is treated like any other
    // source.
    return onboardDefault == tOnboardDefault::allowed && (source.empty() || source == u"OnboardClock");
}

const tWString& tInputRouteExpert::getResolvedDefault(tStatus2& status)
{
    // Resolved at the first use and then kept. An empty result is not kept, so the next call tries
    // again.
    if (resolvedDefault.empty()) resolvedDefault = resolve(sourceAttribute.getDefaultValue(), status);
    return resolvedDefault;
}

bool tInputRouteExpert::isDefaultSource(tStatus2& status)
{
    if (!isReady(status)) return false;
    const tWString& source = sourceAttribute.getCoercedValue(status);
    if (isDefaultMarker(source)) return true;
    // Like is compared with like: a verified source has been replaced by its full name, so it is
    // held against the resolved default; before that the default is taken as it was given.
    const tWString& reference =
        sourceAttribute.verified ? getResolvedDefault(status) : sourceAttribute.getDefaultValue();
    return terminals->isSameTerminal(source, reference, *device, status) != 0;
}

void tInputRouteExpert::resolveSource(tStatus2& status)
{
    const tWString fullName = resolve(sourceAttribute.getCoercedValue(status), status);
    sourceAttribute.setCoercedValue(fullName, status);
}

// The routing library gets the source as the user gave it; the attribute keeps the full name. The source is
// set again only after a change: by the user, by an expert that coerced it, or by a route from another
// terminal.
void tInputRouteExpert::specifyInputRoute(const tWString& destination, u32 modifiers, tStatus2& status,
                                          const std::string& group)
{
    if (!isReady(status)) return;
    // Held by reference and not copied, because the steps below replace the coerced value and then
    // read it again through this name: first the default for the strategy, then the full name for
    // resolvedSource.
    const tWString& source = sourceAttribute.getCoercedValue(status);
    if (!sourceAttribute.verified || routeChanged || source.str() != resolvedSource.str()) {
        if (isDefaultMarker(source))
            sourceAttribute.setCoercedValue(sourceAttribute.getDefaultValue(), status);
        // Must come before resolveSource, which overwrites the name that the user gave.
        strategy->setSource(source, status);
        resolveSource(status);
        sourceAttribute.markVerified(status);
        // After an error both members keep their old values, so a pending routeChanged makes the
        // next call set the source again.
        if (status.code >= 0) {
            resolvedSource = source;
            routeChanged = false;
        }
    }
    strategy->setDestination(destination, status);
    // Done last, as the route needs both its source and its destination. It runs on each call,
    // even if the source was not set again.
    compile(modifiers, group, status);
}

tEdgeInvertibleInputRouteExpert::tEdgeInvertibleInputRouteExpert(const tRouteSite& site, i32 sourceID,
                                                                 i32 edgeID, tOnboardDefault onboardDefault,
                                                                 tStatus2& status)
    : tInputRouteExpert(site, sourceID, onboardDefault, status), edgeAttribute(edgeID)
{
    // The base constructor can report failure only through the status, so it is tested again here.
    // The edge attribute cannot be added any earlier, since members are constructed after the
    // base.
    if (status.code < 0) return;
    site.attributes->add(edgeAttribute, status);
    strategy->attachAttributeToPolarity(edgeID, status);
}

u32 tEdgeInvertibleInputRouteExpert::getEdgeModifiers(tStatus2& status)
{
    // Any edge other than falling counts as rising and gives a plain signal.
    return edgeAttribute.getCoercedValue(status) == nQVBEVA100::kFalling ? kInvertedSignal : kPlainSignal;
}

void tEdgeInvertibleInputRouteExpert::specifySingleRouteWithEdge(const tWString& source,
                                                                 const tWString& destination,
                                                                 tStatus2& status, const std::string& group)
{
    // Tested before the edge is read, as the modifiers are worked out before specifySingleRoute is
    // entered.
    if (!isReady(status)) return;
    specifySingleRoute(source, destination, getEdgeModifiers(status), status, group);
    // The route uses the source passed in, while this step replaces the attribute's own value with
    // its full name.
    resolveSource(status);
}

void tEdgeInvertibleInputRouteExpert::specifyInputRouteWithEdge(const tWString& destination, tStatus2& status,
                                                                const std::string& group)
{
    // Readiness is left to specifyInputRoute, which tests it first.
    if (status.code >= 0) specifyInputRoute(destination, getEdgeModifiers(status), status, group);
}

tLevelInvertibleInputRouteExpert::tLevelInvertibleInputRouteExpert(const tRouteSite& site, i32 sourceID,
                                                                   i32 levelID, bool invertPolarity,
                                                                   tOnboardDefault onboardDefault,
                                                                   tStatus2& status)
    : tInputRouteExpert(site, sourceID, onboardDefault, status),
      levelAttribute(levelID),
      invertPolarity(invertPolarity)
{
    if (status.code < 0) return;
    site.attributes->add(levelAttribute, status);
    strategy->attachAttributeToPolarity(levelID, status);
}

u32 tLevelInvertibleInputRouteExpert::invert(u32 modifiers) const
{
    // Without invertPolarity the modifiers pass unchanged. With it the result is one of two
    // values: an inverted signal becomes plain, and anything else becomes inverted.
    if (!invertPolarity) return modifiers;
    return modifiers == kInvertedSignal ? kPlainSignal : kInvertedSignal;
}

void tLevelInvertibleInputRouteExpert::specifySingleRoute(const tWString& source, const tWString& destination,
                                                          u32 modifiers, tStatus2& status,
                                                          const std::string& group)
{
    // The base is named explicitly, since an unqualified call would come back to this override
    // without end.
    tInputRouteExpert::specifySingleRoute(source, destination, invert(modifiers), status, group);
}

void tLevelInvertibleInputRouteExpert::specifyInputRoute(const tWString& destination, u32 modifiers,
                                                         tStatus2& status, const std::string& group)
{
    tInputRouteExpert::specifyInputRoute(destination, invert(modifiers), status, group);
}

void tLevelInvertibleInputRouteExpert::specifyInputRouteWithLevel(const tWString& destination,
                                                                  tStatus2& status, const std::string& group)
{
    if (status.code < 0) return;
    const bool isLow = levelAttribute.getCoercedValue(status) == nQVBEVA100::kLow;
    // Calls the override of this class, so invertPolarity is applied on top of the level. A low
    // level asks for an inverted signal, which becomes plain if invertPolarity is set; a high
    // level then ends up inverted. Inverting here as well would cancel that.
    specifyInputRoute(destination, isLow ? kInvertedSignal : kPlainSignal, status, group);
}
}
