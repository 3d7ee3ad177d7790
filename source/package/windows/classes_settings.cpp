#include "source/package/windows/classRows.h"
#include "source/qvtarvr/ai/settings.h"
#include "source/qvtarvr/ai/tAIImmediateTransferSettings.h"
#include "source/qvtarvr/ai/tAIInterruptTransferSettings.h"
#include "source/qvtarvr/ai/tAI_WFNSCSettings.h"
#include "source/qvtarvr/ao/outputSettings.h"
#include "source/qvtarvr/ao/settings.h"
#include "source/qvtarvr/ao/tAOGroundRefSettings.h"
#include "source/qvtarvr/ao/tAO_DACSettings.h"
#include "source/qvtarvr/ao/tAO_DACTransferSettings.h"
#include "source/qvtarvr/cdio/tCDIImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDIInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDI_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDI_FIFOSettings.h"
#include "source/qvtarvr/cdio/tCDOImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDOInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDO_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDO_FIFOSettings.h"
#include "source/qvtarvr/dravik/settings.h"
#include "source/qvtarvr/dravik/tDravikLineFilterIdentifier.h"
#include "source/qvtarvr/dravik/tDravikLineFilterSettings.h"
#include "source/qvtarvr/eeprom/tEEPROMSettings.h"
#include "source/qvtarvr/remoteSettings.h"
#include "source/qvtarvr/tEmptySettings.h"
#include "source/qvtarvr/teds/tTEDSSettings.h"

namespace {
constexpr tClassRow kRows[] = {
    concrete<nQVUJR100::tAOMemoryMappedSettings>("nQVUJR100::tAOMemoryMappedSettings"),
    concrete<nQVUJR100::tAI_WFNSCSettings>("nQVUJR100::tAI_WFNSCSettings"),
    concrete<nQVUJR100::tAIImmediateTransferSettings>("nQVUJR100::tAIImmediateTransferSettings"),
    concrete<nQVUJR100::tAIInterruptTransferSettings>("nQVUJR100::tAIInterruptTransferSettings"),
    concrete<nQVUJR100::tAO_DACSettings>("nQVUJR100::tAO_DACSettings"),
    concrete<nQVUJR100::tAO_DACTransferSettings>("nQVUJR100::tAO_DACTransferSettings"),
    concrete<nQVUJR100::tAO_FIFOSettings>("nQVUJR100::tAO_FIFOSettings"),
    concrete<nQVUJR100::tAOGroundRefSettings>("nQVUJR100::tAOGroundRefSettings"),
    concrete<nQVUJR100::tAOTimingControllerSettings>("nQVUJR100::tAOTimingControllerSettings"),
    concrete<nQVUJR100::tCalPWMSettings>("nQVUJR100::tCalPWMSettings"),
    concrete<nQVUJR100::tCDI_DMATransferSettings>("nQVUJR100::tCDI_DMATransferSettings"),
    concrete<nQVUJR100::tCDI_FIFOSettings>("nQVUJR100::tCDI_FIFOSettings"),
    concrete<nQVUJR100::tCDIImmediateTransferSettings>("nQVUJR100::tCDIImmediateTransferSettings"),
    concrete<nQVUJR100::tCDIInterruptTransferSettings>("nQVUJR100::tCDIInterruptTransferSettings"),
    concrete<nQVUJR100::tCDO_DMATransferSettings>("nQVUJR100::tCDO_DMATransferSettings"),
    concrete<nQVUJR100::tCDO_FIFOSettings>("nQVUJR100::tCDO_FIFOSettings"),
    concrete<nQVUJR100::tCDOImmediateTransferSettings>("nQVUJR100::tCDOImmediateTransferSettings"),
    concrete<nQVUJR100::tCDOInterruptTransferSettings>("nQVUJR100::tCDOInterruptTransferSettings"),
    concrete<nQVUJR100::tEEPROMSettings>("nQVUJR100::tEEPROMSettings"),
    concrete<nQVUJR100::tDravikFREQOUTPrimitiveSettings>("nQVUJR100::tDravikFREQOUTPrimitiveSettings"),
    concrete<nQVUJR100::tChangeDetectionSettings>("nQVUJR100::tChangeDetectionSettings"),
    concrete<nQVUJR100::tDravikLineFilterIdentifier>("nQVUJR100::tDravikLineFilterIdentifier"),
    concrete<nQVUJR100::tDravikLineFilterSettings>("nQVUJR100::tDravikLineFilterSettings"),
    concrete<nQVUJR100::tAnalogTriggerSettings>("nQVUJR100::tAnalogTriggerSettings"),
    concrete<nQVUJR100::tAIDeviceFIFOSettings>("nQVUJR100::tAIDeviceFIFOSettings"),
    concrete<nQVUJR100::tAIScanningFrontEndSettings>("nQVUJR100::tAIScanningFrontEndSettings"),
    concrete<nQVUJR100::tAISubsystemSettings>("nQVUJR100::tAISubsystemSettings"),
    concrete<nQVUJR100::tAITimingControllerSettings>("nQVUJR100::tAITimingControllerSettings"),
    concrete<nQVUJR100::tAI_ADCSettings>("nQVUJR100::tAI_ADCSettings"),
    concrete<nQVUJR100::tAI_DMATransferSettings>("nQVUJR100::tAI_DMATransferSettings"),
    concrete<nQVUJR100::tAOImmedTransferSettings>("nQVUJR100::tAOImmedTransferSettings"),
    concrete<nQVUJR100::tAOInterruptTransferSettings>("nQVUJR100::tAOInterruptTransferSettings"),
    concrete<nQVUJR100::tAOWaitForNextSampleClockSettings>("nQVUJR100::tAOWaitForNextSampleClockSettings"),
    concrete<nQVUJR100::tOutputDMATransferSettings>("nQVUJR100::tOutputDMATransferSettings"),
    concrete<nQVUJR100::tOutputTimingControllerSettings>("nQVUJR100::tOutputTimingControllerSettings"),
    concrete<nQVUJR100::tEmptySettings>("nQVUJR100::tEmptySettings"),
    concrete<nQVUJR100::tRemoteChildDeviceDisablerSettings>("nQVUJR100::tRemoteChildDeviceDisablerSettings"),
    concrete<nQVUJR100::tRemotingCalibrationManagerSettings>(
        "nQVUJR100::tRemotingCalibrationManagerSettings"),
    concrete<nQVUJR100::tTEDSSettings>("nQVUJR100::tTEDSSettings"),
};
}

constinit const tClassGroup kSettingsClasses = kRows;
