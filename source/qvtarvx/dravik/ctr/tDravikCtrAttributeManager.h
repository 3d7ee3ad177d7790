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
    tAttributeEnum<nQVBEVA100::tSampleTimingType> sampleTimingType{nQVBEVA100::kSampleTimingType};
    tAttributeEnum<nQVBEVA100::tAcquisitionType> acquisitionType{nQVBEVA100::kAcquisitionType};
    tAttribute<u64> samplesPerChannel{nQVBEVA100::kSamplesPerChannel};
    std::unique_ptr<tRefClkSubExpert> referenceClock; // null, as the next: the board has none
    std::unique_ptr<tOutputRouteExpert> referenceClockExport;

    tTARVAttributeMap channelAttributes;
    tAttributeEnum<nQVBEVA100::tChannelType> channelType{nQVBEVA100::kChannelType};
    tAttributeEnum<nQVBEVA100::tUsageTypeCO> outputType{nQVBEVA100::kCOUsageType};
    tTextAttribute attribute6438{6438};
    tAttributeEnum<nQVBEVA100::tLevel> idleLevel{nQVBEVA100::kIdleLevel};
    tAttributeEnum<nQVBEVA100::tFrequencyUnits> units{nQVBEVA100::kFrequencyUnits};
    tAttribute<double> frequency{nQVBEVA100::kFrequency}; // hertz
    tAttribute<double> dutyCycle{nQVBEVA100::kDutyCycle};
    tAttribute<double> attribute665{665};
    tDravikCtrOutputRouteExpert outputRoute;
};
}
