#include "source/package/windows/classRows.h"
#include "source/qvtarvx/ao/tAOChannelExpert.h"
#include "source/qvtarvx/ao/tAODeviceExpert.h"
#include "source/qvtarvx/ao/tAOTimingExpert.h"
#include "source/qvtarvx/ao/tDeprecatedAODeviceExpert.h"
#include "source/qvtarvx/ao/tPelraCalAOCalibrationDataRetriever.h"

namespace {
constexpr tClassRow kRows[] = {
    concrete<nQVUJX100::tAODeviceExpert>("nQVUJX100::tAODeviceExpert"),
    concrete<nQVUJX100::tDeprecatedAODeviceExpert>("nQVUJX100::tDeprecatedAODeviceExpert"),
    concrete<nQVUJX100::tAOChannelExpert>("nQVUJX100::tAOChannelExpert"),
    abstract<nQVUJX100::iAOCalibrationDataRetriever>("nQVUJX100::iAOCalibrationDataRetriever"),
    concrete<nQVUJX100::tPelraCalAOCalibrationDataRetriever>(
        "nQVUJX100::tPelraCalAOCalibrationDataRetriever"),
    concrete<nQVUJX100::tAOTimingExpert>("nQVUJX100::tAOTimingExpert"),
};
}

constinit const tClassGroup kAnalogOutputExpertClasses = kRows;
