#include "source/package/windows/classRows.h"
#include "source/qvtarvx/ai/tAIChannelExpert.h"
#include "source/qvtarvx/ai/tAIConversionLevelTimingExpert.h"
#include "source/qvtarvx/ai/tAIDeviceExpert.h"
#include "source/qvtarvx/ai/tPelraCalAICalibrationDataRetriever.h"

namespace {
constexpr tClassRow kRows[] = {
    concrete<nQVUJX100::tAIDeviceExpert>("nQVUJX100::tAIDeviceExpert"),
    concrete<nQVUJX100::tAIChannelExpert>("nQVUJX100::tAIChannelExpert"),
    abstract<nQVUJX100::iCalibrationDataRetriever>("nQVUJX100::iCalibrationDataRetriever"),
    abstract<nQVUJX100::iAICalibrationDataRetriever>("nQVUJX100::iAICalibrationDataRetriever"),
    concrete<nQVUJX100::tPelraCalAICalibrationDataRetriever>(
        "nQVUJX100::tPelraCalAICalibrationDataRetriever"),
    abstract<nQVUJX100::tAITimingExpert>("nQVUJX100::tAITimingExpert"),
    concrete<nQVUJX100::tAIConversionLevelTimingExpert>("nQVUJX100::tAIConversionLevelTimingExpert"),
};
}

constinit const tClassGroup kAnalogInputExpertClasses = kRows;
