/*
 * Sets up the attributes and routes of a frequency output. `initialize` fills the timing map first
 * and the channel map second, and passes one route site to each route expert on the way.
 * `routeOutput` can be used once `initializeOutputRoute` has succeeded.
 */
#include "source/qvtarvx/dravik/ctr/tDravikCtrAttributeManager.h"

#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJX100 {
void tDravikCtrOutputRouteExpert::initializeOutputRoute(const tRouteSite& site, i32 terminalID,
                                                        tStatus2& status)
{
    initialize(site, status);
    if (status.code < 0) return;
    // The ID has to be set before the attribute is added to the map.
    terminalAttribute.id = terminalID;
    site.attributes->add(terminalAttribute, status);
    strategy->attachAttributeToDestination(terminalID, status);
}

void tDravikCtrOutputRouteExpert::routeOutput(const tWString& source, u32 modifiers, tStatus2& status)
{
    if (!isReady(status)) return;
    const tWString terminal = resolve(terminalAttribute.getCoercedValue(status), status);
    // Writes the resolved name back, so that a reader of the attribute sees the terminal that the
    // route really uses.
    terminalAttribute.setCoercedValue(terminal, status);
    specifySingleRoute(source, terminal, modifiers, status);
}

void tDravikCtrAttributeManager::initialize(iTaskFacade* task, const tGUID& newDevice,
                                            const tTimebaseCaps& caps, tStatus2& status)
{
    device = newDevice;
    terminals = createTerminalUtilities(task, status);
    // Points to members of this struct, which must therefore stay where it is while the routes use
    // them.
    tRouteSite site{task, terminals.get(), &device, &routeStrategy, &timingAttributes};

    timingAttributes.initialize(task, tDravikFREQOUTTimingExpertAttributeHash, status);
    addAttributes(timingAttributes, status, sampleTimingType, acquisitionType, samplesPerChannel);
    if (status.code >= 0 && caps.hasReferenceClock) {
        referenceClock = std::make_unique<tRefClkSubExpert>(site, caps, status);
        referenceClockExport = std::make_unique<tOutputRouteExpert>();
        referenceClockExport->initializeOutputRoute(site, nQVBEVA100::kReferenceClockExport, status);
    }

    // From here on the site leads to the channel map. Without the switch, the output terminal
    // would be added to the timing attributes.
    site.attributes = &channelAttributes;
    channelAttributes.initialize(task, tDravikFREQOUTChannelExpertAttributeHash, status);
    addAttributes(channelAttributes, status, channelType, outputType, attribute6438, idleLevel, units,
                  frequency, dutyCycle, attribute665);
    outputRoute.initializeOutputRoute(site, nQVBEVA100::kFrequencyTerminal, status);
}
}
