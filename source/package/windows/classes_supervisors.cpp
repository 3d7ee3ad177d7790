#include "source/package/windows/classRows.h"
#include "source/qvtarvr/ai/tAIImmediateDMATransferSupervisor.h"
#include "source/qvtarvr/ai/tBaseAIDeviceFIFOSupervisor.h"
#include "source/qvtarvr/ai/tBaseAIImmediateTransferSupervisor.h"
#include "source/qvtarvr/ai/tBaseAIInterruptTransferSupervisor.h"
#include "source/qvtarvr/ai/tBaseAIScanningFrontEndSupervisor.h"
#include "source/qvtarvr/ai/tBaseAISubsystemSupervisor.h"
#include "source/qvtarvr/ai/tBaseAITimingControllerSupervisor.h"
#include "source/qvtarvr/ai/tBaseAI_ADCSupervisor.h"
#include "source/qvtarvr/ai/tBaseAI_DMATransferSupervisor.h"
#include "source/qvtarvr/ai/tBaseAI_WFNSCSupervisor.h"
#include "source/qvtarvr/ao/tBaseAOGroundRefSupervisor.h"
#include "source/qvtarvr/ao/tBaseAOTimingControllerSupervisor.h"
#include "source/qvtarvr/ao/tBaseAO_DACSupervisor.h"
#include "source/qvtarvr/ao/tBaseAO_DACTransferSupervisor.h"
#include "source/qvtarvr/ao/tBaseAO_FIFOSupervisor.h"
#include "source/qvtarvr/cal/tCalPWMSupervisor.h"
#include "source/qvtarvr/cdio/iCDI_DMATransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDIImmediateTransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDIInterruptTransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDI_DMATransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDI_FIFOSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDOImmediateTransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDOInterruptTransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDO_DMATransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDO_FIFOSupervisor.h"
#include "source/qvtarvr/cdio/tCDIOImmedDigSupervisor.h"
#include "source/qvtarvr/dravik/ctr/tDravikFREQOUTSupervisor.h"
#include "source/qvtarvr/dravik/dio/tChangeDetectionSupervisor.h"
#include "source/qvtarvr/dravik/dio/tDravikFixedDirectionDigSupervisor.h"
#include "source/qvtarvr/dravik/tDravikLineFilterSupervisor.h"
#include "source/qvtarvr/eeprom/tBaseEEPROMSupervisor.h"
#include "source/qvtarvr/iOutputTimingControllerSupervisor.h"
#include "source/qvtarvr/tBaseAnalogTriggerSupervisor.h"
#include "source/qvtarvr/tRemoteChildDeviceDisablerSupervisor.h"
#include "source/qvtarvr/teds/tTEDSSupervisor.h"

namespace {
constexpr tClassRow kRows[] = {
    concrete<nQVUJR100::tBaseAITimingControllerSupervisor>("nQVUJR100::tBaseAITimingControllerSupervisor"),
    concrete<nQVUJR100::tBaseAI_ADCSupervisor>("nQVUJR100::tBaseAI_ADCSupervisor"),
    concrete<nQVUJR100::tBaseAIDeviceFIFOSupervisor>("nQVUJR100::tBaseAIDeviceFIFOSupervisor"),
    concrete<nQVUJR100::tBaseAIScanningFrontEndSupervisor>("nQVUJR100::tBaseAIScanningFrontEndSupervisor"),
    concrete<nQVUJR100::tBaseAISubsystemSupervisor>("nQVUJR100::tBaseAISubsystemSupervisor"),
    concrete<nQVUJR100::tBaseAI_DMATransferSupervisor>("nQVUJR100::tBaseAI_DMATransferSupervisor"),
    concrete<nQVUJR100::tBaseAIInterruptTransferSupervisor>("nQVUJR100::tBaseAIInterruptTransferSupervisor"),
    concrete<nQVUJR100::tBaseAI_WFNSCSupervisor>("nQVUJR100::tBaseAI_WFNSCSupervisor"),
    concrete<nQVUJR100::tAIImmediateTransferSupervisor>("nQVUJR100::tAIImmediateTransferSupervisor"),
    concrete<nQVUJR100::tAIImmediateDMATransferSupervisor>("nQVUJR100::tAIImmediateDMATransferSupervisor"),
    concrete<nQVUJR100::tBaseAIImmediateTransferSupervisor<nQVUJP100::tBaseAIImmediateTransferPrimitive>>(
        "nQVUJR100::tBaseAIImmediateTransferSupervisor<nQVTARVP::tBaseAIImmediateTransferPrimitive>"),
    concrete<nQVUJR100::tBaseAIImmediateTransferSupervisor<nQVUJP100::tBaseAIImmediateDMATransferPrimitive>>(
        "nQVUJR100::tBaseAIImmediateTransferSupervisor<nQVTARVP::tBaseAIImmediateDMATransferPrimitive>"),
    concrete<nQVUJR100::tBaseAnalogTriggerSupervisor>("nQVUJR100::tBaseAnalogTriggerSupervisor"),
    concrete<nQVUJR100::tBaseAO_DACSupervisor>("nQVUJR100::tBaseAO_DACSupervisor"),
    concrete<nQVUJR100::tBaseAO_DACTransferSupervisor>("nQVUJR100::tBaseAO_DACTransferSupervisor"),
    concrete<nQVUJR100::tBaseAO_FIFOSupervisor>("nQVUJR100::tBaseAO_FIFOSupervisor"),
    concrete<nQVUJR100::tBaseAOGroundRefSupervisor>("nQVUJR100::tBaseAOGroundRefSupervisor"),
    concrete<nQVUJR100::tBaseAOTimingControllerSupervisor>("nQVUJR100::tBaseAOTimingControllerSupervisor"),
    abstract<nQVUJR100::iOutputTimingControllerSupervisor>("nQVUJR100::iOutputTimingControllerSupervisor"),
    concrete<nQVUJR100::tCalPWMSupervisor>("nQVUJR100::tCalPWMSupervisor"),
    abstract<nQVUJR100::iCDI_DMATransferSupervisor>("nQVUJR100::iCDI_DMATransferSupervisor"),
    concrete<nQVUJR100::tBaseCDI_DMATransferSupervisor>("nQVUJR100::tBaseCDI_DMATransferSupervisor"),
    concrete<nQVUJR100::tBaseCDI_FIFOSupervisor>("nQVUJR100::tBaseCDI_FIFOSupervisor"),
    concrete<nQVUJR100::tBaseCDIImmediateTransferSupervisor>(
        "nQVUJR100::tBaseCDIImmediateTransferSupervisor"),
    concrete<nQVUJR100::tBaseCDIInterruptTransferSupervisor>(
        "nQVUJR100::tBaseCDIInterruptTransferSupervisor"),
    concrete<nQVUJR100::tBaseCDO_DMATransferSupervisor>("nQVUJR100::tBaseCDO_DMATransferSupervisor"),
    concrete<nQVUJR100::tBaseCDO_FIFOSupervisor>("nQVUJR100::tBaseCDO_FIFOSupervisor"),
    concrete<nQVUJR100::tBaseCDOImmediateTransferSupervisor>(
        "nQVUJR100::tBaseCDOImmediateTransferSupervisor"),
    concrete<nQVUJR100::tBaseCDOInterruptTransferSupervisor>(
        "nQVUJR100::tBaseCDOInterruptTransferSupervisor"),
    concrete<nQVUJR100::tCDIOImmedDigSupervisor>("nQVUJR100::tCDIOImmedDigSupervisor"),
    concrete<nQVUJR100::tChangeDetectionSupervisor>("nQVUJR100::tChangeDetectionSupervisor"),
    concrete<nQVUJR100::tDravikFREQOUTSupervisor>("nQVUJR100::tDravikFREQOUTSupervisor"),
    concrete<nQVUJR100::tTEDSSupervisor>("nQVUJR100::tTEDSSupervisor"),

    concrete<nQVUJR100::tDravikLineFilterSupervisor>("nQVUJR100::tDravikLineFilterSupervisor"),
    concrete<nQVUJR100::tDravikPFIDigSupervisor>("nQVUJR100::tDravikPFIDigSupervisor"),
    concrete<nQVUJR100::tDravikFixedDirectionDigSupervisor>("nQVUJR100::tDravikFixedDirectionDigSupervisor"),
    concrete<nQVUJR100::tDravik37PinDigSupervisor>("nQVUJR100::tDravik37PinDigSupervisor"),

    concrete<nQVUJR100::tRemoteChildDeviceDisablerSupervisor>(
        "nQVUJR100::tRemoteChildDeviceDisablerSupervisor"),
    abstract<nQVUJR100::tBaseEEPROMSupervisor>("nQVUJR100::tBaseEEPROMSupervisor"),
    concrete<nQVUJR100::tEEPROMSupervisor>("nQVUJR100::tEEPROMSupervisor"),
};
}

constinit const tClassGroup kSupervisorClasses = kRows;
