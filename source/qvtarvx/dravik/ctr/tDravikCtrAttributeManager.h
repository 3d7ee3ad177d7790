// The attributes of a frequency output, in two sets: one for its timing, one for its channel. The routes that
// belong to them are here, too.
#pragma once

#include "source/qvtarvx/frameworkObjects.h"
#include "source/qvtarvx/tOutputRouteExpert.h"
#include "source/qvtarvx/tRefClkSubExpert.h"
#include "source/qvtarvx/tTARVAttributeMap.h"
#include "source/qvtarvx/tWEVRouteSpecifierStrategy.h"

namespace nQVUJX100 {
// Brings the signal of a counter to the terminal that the user names.
class tDravikCtrOutputRouteExpert final : public tRouteExpert {
public:
    void initializeOutputRoute(const tRouteSite& site, i32 terminalID, tStatus2& status);
    void routeOutput(const tWString& source, u32 modifiers, tStatus2& status);

    tTextAttribute terminalAttribute;
};

struct tDravikCtrAttributeManager {
    void initialize(iTaskFacade* task, const tGUID& newDevice, const tTimebaseCaps& caps, tStatus2& status);

    // What the routes need stands first, so that it goes last.
    tGUID device;
    tFrameworkObject<nQVWEV220::iTerminalUtilities> terminals;
    tWEVRouteSpecifierStrategyParamBlock routeStrategy;

    tTARVAttributeMap timingAttributes;
    tAttributeEnum<nQVBEVA100::tSampleTimingType> sampleTimingType{4935};
    tAttributeEnum<nQVBEVA100::tAcquisitionType> acquisitionType{4864};
    tAttribute<u64> samplesPerChannel{4880};
    std::unique_ptr<tRefClkSubExpert> referenceClock; // null, as the next: the board has none
    std::unique_ptr<tOutputRouteExpert> referenceClockExport;

    tTARVAttributeMap channelAttributes;
    tAttributeEnum<nQVBEVA100::tChannelType> channelType{6271};
    tAttributeEnum<nQVBEVA100::tUsageTypeCO> outputType{6325};
    tTextAttribute attribute6438{6438};
    tAttributeEnum<nQVBEVA100::tLevel> idleLevel{4464};
    tAttributeEnum<nQVBEVA100::tFrequencyUnits> units{6357};
    tAttribute<double> frequency{4472}; // hertz
    tAttribute<double> dutyCycle{4470};
    tAttribute<double> attribute665{665};
    tDravikCtrOutputRouteExpert outputRoute;
};
}
