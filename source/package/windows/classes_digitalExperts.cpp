#include "source/package/windows/classRows.h"
#include "source/qvtarvx/cdio/tCDIOChannelExpert.h"
#include "source/qvtarvx/cdio/tCDIODeviceExpert.h"
#include "source/qvtarvx/cdio/tCDIOInputStreamSettingsBuilder.h"
#include "source/qvtarvx/cdio/tCDIOOutputStreamSettingsBuilder.h"
#include "source/qvtarvx/dio/tNonTristatingDigDeviceExpert.h"
#include "source/qvtarvx/dravik/ctr/tDravikFREQOUTDeviceExpert.h"
#include "source/qvtarvx/dravik/tDravikLineFilterExpert.h"

namespace {
constexpr tClassRow kRows[] = {
    concrete<nQVUJX100::tTARVDigDeviceExpert>("nQVUJX100::tTARVDigDeviceExpert"),
    concrete<nQVUJX100::tNonTristatingDigDeviceExpert>("nQVUJX100::tNonTristatingDigDeviceExpert"),
    concrete<nQVUJX100::tNonTristatingDigChannelExpert>("nQVUJX100::tNonTristatingDigChannelExpert"),
    concrete<nQVUJX100::tCDIODeviceExpert>("nQVUJX100::tCDIODeviceExpert"),
    concrete<nQVUJX100::tCDIOChannelExpert>("nQVUJX100::tCDIOChannelExpert"),
    concrete<nQVUJX100::tCDIOInputStreamSettingsBuilder>("nQVUJX100::tCDIOInputStreamSettingsBuilder"),
    concrete<nQVUJX100::tCDIOOutputStreamSettingsBuilder>("nQVUJX100::tCDIOOutputStreamSettingsBuilder"),

    // Frequency output, line filters
    concrete<nQVUJX100::tDravikFREQOUTDeviceExpert>("nQVUJX100::tDravikFREQOUTDeviceExpert"),
    concrete<nQVUJX100::tDravikFREQOUTTimingExpert>("nQVUJX100::tDravikFREQOUTTimingExpert"),
    concrete<nQVUJX100::tDravikLineFilterExpert>("nQVUJX100::tDravikLineFilterExpert"),
};
}

constinit const tClassGroup kDigitalExpertClasses = kRows;
