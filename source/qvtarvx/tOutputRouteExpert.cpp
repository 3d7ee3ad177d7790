#include "source/qvtarvx/tOutputRouteExpert.h"

#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
void tOutputRouteExpert::initializeOutputRoute(const tRouteSite& site, i32 terminalsID, tStatus2& status)
{
    if (status.code < 0) return;
    initialize(site, status);
    if (status.code < 0) return;
    terminalsAttribute.id = terminalsID;
    site.attributes->add(terminalsAttribute, status);
    strategy->attachAttributeToDestination(terminalsID, status);

    using nQVWEV220::iPrimitiveSettingsManager;
    auto* const manager = nQVBRQ100::strictCast<iPrimitiveSettingsManager>(site.task, status.code);
    terminalOperation.initialize(manager, status);
    terminalOperation.setDefaultDevice(*device, status);
    terminalOperation.setWhatToDo(0, status);
}

void tOutputRouteExpert::specifyOutputRoute(const tWString& source, u32 modifiers, tStatus2& status,
                                            const tWString* operationTerminal)
{
    if (!isReady(status)) return;
    std::vector<tWString> resolvedNames, destinations;
    bool hasOperation = false;
    for (const tWString& terminal : terminalsAttribute.getCoercedValue(status)) {
        if (terminal.empty()) continue;
        resolvedNames.push_back(resolve(terminal, status));
        if (operationTerminal && terminals->isSameTerminal(terminal, *operationTerminal, *device, status)) {
            terminalOperation.setTerminal(*operationTerminal, status);
            hasOperation = true;
        } else {
            destinations.push_back(resolvedNames.back());
        }
    }
    terminalsAttribute.setCoercedValue(resolvedNames, status);

    if (hasOperation)
        terminalOperation.compile(status);
    else
        terminalOperation.release(status);
    specifyRoute(source, destinations, modifiers, status);
}

// The terminal operation goes first both ways.
void tOutputRouteExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code < 0) return;
    if (terminalOperation.expectsCommitControlOperation(status))
        to.add(terminalOperation.getCommitControlOperation(status), status);
    tRouteExpert::addCommitControlOperations(to, status);
}

void tOutputRouteExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code < 0) return;
    if (terminalOperation.expectsUncommitControlOperation(status))
        to.add(terminalOperation.getUncommitControlOperation(status), status);
    tRouteExpert::addUncommitControlOperations(to, status);
}

tInvertibleOutputRouteExpert::tInvertibleOutputRouteExpert(const tRouteSite& site, i32 terminalsID,
                                                           i32 polarityID, bool invertPolarity,
                                                           tStatus2& status)
    : polarityAttribute(polarityID), invertPolarity(invertPolarity)
{
    initializeOutputRoute(site, terminalsID, status);
    if (status.code < 0) return;
    site.attributes->add(polarityAttribute, status);
    strategy->attachAttributeToPolarity(polarityID, status);
}

void tInvertibleOutputRouteExpert::specifyOutputRouteWithPolarity(const tWString& source, tStatus2& status)
{
    if (status.code < 0) return;
    const bool isActiveLow = polarityAttribute.getCoercedValue(status) == nQVBEVA100::kActiveLow;
    specifyOutputRoute(source, isActiveLow != invertPolarity ? kInvertedSignal : kPlainSignal, status);
}

void tSampleOutputRouteExpert::initializeOutputRoute(const tRouteSite& site, i32 terminalsID,
                                                     tStatus2& status)
{
    if (status.code < 0) return;
    tOutputRouteExpert::initializeOutputRoute(site, terminalsID, status);
    pulseRoute.initialize(site, status);
}

void tSampleOutputRouteExpert::specifyOutputRoute(const tWString& source, u32 modifiers, tStatus2& status,
                                                  const tWString* operationTerminal)
{
    if (status.code < 0) return;
    pulseRoute.specifySingleRoute(source, u"ai/SamplePulse", modifiers, status);
    tOutputRouteExpert::specifyOutputRoute(u"ai/SampleClock", modifiers, status, operationTerminal);
}

// The pulse goes first both ways.
void tSampleOutputRouteExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    pulseRoute.addCommitControlOperations(to, status);
    tOutputRouteExpert::addCommitControlOperations(to, status);
}

void tSampleOutputRouteExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    pulseRoute.addUncommitControlOperations(to, status);
    tOutputRouteExpert::addUncommitControlOperations(to, status);
}
}
