#include "source/package/windows/classRows.h"
#include "source/qvtarvx/Accessories/tCJCAccessoryChannelExpert.h"
#include "source/qvtarvx/Accessories/tCJCAccessoryDeviceExpert.h"
#include "source/qvtarvx/Accessories/tChildAccessoriesPhysicalChannelMapper.h"
#include "source/qvtarvx/Accessories/tConnectionDeviceExpert.h"
#include "source/qvtarvx/iCapsProvider.h"
#include "source/qvtarvx/iChipAnalogTriggerSubExpert.h"
#include "source/qvtarvx/iHardwareCalibrationDataRetriever.h"
#include "source/qvtarvx/tChannelExpert.h"
#include "source/qvtarvx/tOutputRouteExpert.h"
#include "source/qvtarvx/tPhysicalChannelSupplier.h"
#include "source/qvtarvx/tTimingExpert.h"
#include "source/qvtarvx/tWaitForNextSampleClockExpert.h"

namespace {
constexpr tClassRow kRows[] = {
    abstract<nQVUJX100::iCapsProvider>("nQVUJX100::iCapsProvider"),
    abstract<nQVUJX100::iHardwareCalibrationDataRetriever>("nQVUJX100::iHardwareCalibrationDataRetriever"),
    abstract<nQVUJX100::iAnalogTriggerCalibrationDataRetriever>(
        "nQVUJX100::iAnalogTriggerCalibrationDataRetriever"),

    // Channels
    concrete<nQVUJX100::tPhysicalChannelSupplier>("nQVUJX100::tPhysicalChannelSupplier"),
    concrete<nQVUJX100::tTARVPhysicalChannelSupplier>("nQVUJX100::tTARVPhysicalChannelSupplier"),
    abstract<nQVUJX100::tChannelExpertScaler>("nQVUJX100::tChannelExpertScaler"),
    abstract<nQVUJX100::tScalingChannelExpert>("nQVUJX100::tScalingChannelExpert"),

    // Accessories
    concrete<nQVUJX100::tChildAccessoriesPhysicalChannelMapper>(
        "nQVUJX100::tChildAccessoriesPhysicalChannelMapper"),
    concrete<nQVUJX100::tConnectionDeviceExpert>("nQVUJX100::tConnectionDeviceExpert"),
    concrete<nQVUJX100::tCJCAccessoryDeviceExpert>("nQVUJX100::tCJCAccessoryDeviceExpert"),
    concrete<nQVUJX100::tCJCAccessoryChannelExpert>("nQVUJX100::tCJCAccessoryChannelExpert"),

    // Timing
    concrete<nQVUJX100::tTimingExpert>("nQVUJX100::tTimingExpert"),
    concrete<nQVUJX100::tWaitForNextSampleClockExpert>("nQVUJX100::tWaitForNextSampleClockExpert"),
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
