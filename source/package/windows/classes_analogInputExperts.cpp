#include "source/package/windows/classRows.h"
#include "source/qvtarvx/ai/tAIConversionLevelTimingExpert.h"

namespace {
constexpr tClassRow kRows[] = {
    abstract<nQVUJX100::tAITimingExpert>("nQVUJX100::tAITimingExpert"),
    concrete<nQVUJX100::tAIConversionLevelTimingExpert>("nQVUJX100::tAIConversionLevelTimingExpert"),
};
}

constinit const tClassGroup kAnalogInputExpertClasses = kRows;
