#include "source/package/windows/classRows.h"
#include "source/qvtarvx/iCapsProvider.h"
#include "source/qvtarvx/iChipAnalogTriggerSubExpert.h"
#include "source/qvtarvx/tChannelExpert.h"
#include "source/qvtarvx/tOutputRouteExpert.h"
#include "source/qvtarvx/tTimingExpert.h"

namespace {
constexpr tClassRow kRows[] = {
    abstract<nQVUJX100::iCapsProvider>("nQVUJX100::iCapsProvider"),

    // Channels
    abstract<nQVUJX100::tChannelExpertScaler>("nQVUJX100::tChannelExpertScaler"),
    abstract<nQVUJX100::tScalingChannelExpert>("nQVUJX100::tScalingChannelExpert"),

    // Timing
    concrete<nQVUJX100::tTimingExpert>("nQVUJX100::tTimingExpert"),
    abstract<nQVUJX100::tTimebaseSubExpert>("nQVUJX100::tTimebaseSubExpert"),
    concrete<nQVUJX100::tFixedFreqTimebaseSubExpert>("nQVUJX100::tFixedFreqTimebaseSubExpert"),
    abstract<nQVUJX100::iChipAnalogTriggerSubExpert>("nQVUJX100::iChipAnalogTriggerSubExpert"),
    concrete<nQVUJX100::tAPFIAnalogTriggerSubExpert>("nQVUJX100::tAPFIAnalogTriggerSubExpert"),

    // Routes
    abstract<nQVUJX100::iRouteSpecifierStrategy>("nQVUJX100::iRouteSpecifierStrategy"),
    concrete<nQVUJX100::tWEVRouteSpecifierStrategy>("nQVUJX100::tWEVRouteSpecifierStrategy"),
    abstract<nQVUJX100::iRouteSpecifierStrategyParamBlock>("nQVUJX100::iRouteSpecifierStrategyParamBlock"),
    concrete<nQVUJX100::tWEVRouteSpecifierStrategyParamBlock>(
        "nQVUJX100::tWEVRouteSpecifierStrategyParamBlock"),
    concrete<nQVUJX100::tOutputRouteExpert>("nQVUJX100::tOutputRouteExpert"),
    concrete<nQVUJX100::tSampleOutputRouteExpert>("nQVUJX100::tSampleOutputRouteExpert"),
};
}

constinit const tClassGroup kExpertClasses = kRows;
