/*
 * Holds the table through which classes are created, destroyed and identified by name. Each row is
 * built at compile time by one of two templates: `concrete` for classes that can be made,
 * `abstract` for names that are known but refuse both calls. `getClassTable` is the one entry
 * point, since the templates and the array are in an unnamed namespace. The functions in a row
 * report through a plain `i32` code, where a negative value is an error, and pass objects as
 * `tObject*`, so a user of the table needs no header of the classes.
 */
#include "source/package/windows/classTable.h"

#include "platform/qvkwalp/statusCode.h"
#include "source/qvtarvr/ai/settings.h"
#include "source/qvtarvr/ai/tAIImmediateDMATransferSupervisor.h"
#include "source/qvtarvr/ai/tAIImmediateTransferSettings.h"
#include "source/qvtarvr/ai/tAIInterruptTransferSettings.h"
#include "source/qvtarvr/ai/tAI_WFNSCSettings.h"
#include "source/qvtarvr/ai/tBaseAIDeviceFIFOSupervisor.h"
#include "source/qvtarvr/ai/tBaseAIImmediateTransferSupervisor.h"
#include "source/qvtarvr/ai/tBaseAIInterruptTransferSupervisor.h"
#include "source/qvtarvr/ai/tBaseAIScanningFrontEndSupervisor.h"
#include "source/qvtarvr/ai/tBaseAISubsystemSupervisor.h"
#include "source/qvtarvr/ai/tBaseAITimingControllerSupervisor.h"
#include "source/qvtarvr/ai/tBaseAI_ADCSupervisor.h"
#include "source/qvtarvr/ai/tBaseAI_DMATransferSupervisor.h"
#include "source/qvtarvr/ai/tBaseAI_WFNSCSupervisor.h"
#include "source/qvtarvr/ao/outputSettings.h"
#include "source/qvtarvr/ao/settings.h"
#include "source/qvtarvr/ao/tAOGroundRefSettings.h"
#include "source/qvtarvr/ao/tAO_DACSettings.h"
#include "source/qvtarvr/ao/tAO_DACTransferSettings.h"
#include "source/qvtarvr/ao/tBaseAOGroundRefSupervisor.h"
#include "source/qvtarvr/ao/tBaseAOTimingControllerSupervisor.h"
#include "source/qvtarvr/ao/tBaseAO_DACSupervisor.h"
#include "source/qvtarvr/ao/tBaseAO_DACTransferSupervisor.h"
#include "source/qvtarvr/ao/tBaseAO_FIFOSupervisor.h"
#include "source/qvtarvr/cal/calibrators/tPelraCalHOLQLoader.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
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
#include "source/qvtarvr/cdio/tCDIImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDIInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDIOImmedDigSupervisor.h"
#include "source/qvtarvr/cdio/tCDI_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDI_FIFOSettings.h"
#include "source/qvtarvr/cdio/tCDOImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDOInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDO_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDO_FIFOSettings.h"
#include "source/qvtarvr/dravik/ctr/tDravikFREQOUTSupervisor.h"
#include "source/qvtarvr/dravik/dio/tChangeDetectionPrimitive.h"
#include "source/qvtarvr/dravik/dio/tChangeDetectionSupervisor.h"
#include "source/qvtarvr/dravik/dio/tDravikFixedDirectionDigSupervisor.h"
#include "source/qvtarvr/dravik/settings.h"
#include "source/qvtarvr/dravik/tDravikLineFilterIdentifier.h"
#include "source/qvtarvr/dravik/tDravikLineFilterSettings.h"
#include "source/qvtarvr/dravik/tDravikLineFilterSupervisor.h"
#include "source/qvtarvr/dravik/zevra/iZevraRoutableRegistrar.h"
#include "source/qvtarvr/dravik/zevra/tDriver.h"
#include "source/qvtarvr/dravik/zevra/tDriverClient.h"
#include "source/qvtarvr/dravik/zevra/tTopography.h"
#include "source/qvtarvr/eeprom/tBaseEEPROMSupervisor.h"
#include "source/qvtarvr/eeprom/tEEPROMSettings.h"
#include "source/qvtarvr/iOutputTimingControllerSupervisor.h"
#include "source/qvtarvr/remoteSettings.h"
#include "source/qvtarvr/tAttributeReflector.h"
#include "source/qvtarvr/tBaseAnalogTriggerSupervisor.h"
#include "source/qvtarvr/tDriverFinalizer.h"
#include "source/qvtarvr/tDriverInitializer.h"
#include "source/qvtarvr/tEmptySettings.h"
#include "source/qvtarvr/tNetworkVersion.h"
#include "source/qvtarvr/tRUMXDeviceCapabilities.h"
#include "source/qvtarvr/tRemoteChildDeviceDisablerSupervisor.h"
#include "source/qvtarvr/tTARV_GUIDIdentifier.h"
#include "source/qvtarvr/teds/tTEDSSettings.h"
#include "source/qvtarvr/teds/tTEDSSupervisor.h"
#include "source/qvtarvx/iCapsProvider.h"

namespace {
// Makes the row of a class whose objects the table may create. The compiler makes a separate pair
// of functions for each `T`, so both know the full type while the row shows only `tObject`. The
// same template is also in classRows.h, so a change of rule here does not reach rows built with
// that one.
template <class T> constexpr tClassRow concrete(const char* name)
{
    // Captures nothing, so it can be stored as a plain function pointer and the row can be a
    // compile-time constant. The lambda runs only when someone asks for an object; building the
    // table constructs nothing.
    const auto create = [](i32& code) -> tObject* {
        // An earlier error is passed on unchanged and no constructor runs. Only negative codes
        // stop it: with -50150 the caller gets null and still sees -50150, while 0 or a positive
        // code goes on to the allocation.
        if (code < 0) return nullptr;
        // Starts as null and is assigned only after `new T` has finished, so a failed allocation
        // returns null with the error in `code`. That is why the result of `allocating` needs no
        // check here.
        tObject* object = nullptr;
        // Needs a default constructor, and a `T` without pure virtual functions: a class that has
        // some does not compile here and belongs under `abstract`. The assignment converts to the
        // `tObject` base, which may lie at another address than the `T` itself where the base is
        // virtual, so the pointer must be turned back with a proper cast, not reinterpreted.
        allocating(code, [&] { object = new T; });
        return object;
    };
    // Counterpart of `create`, for objects that came from `new`. With a negative code nothing is
    // deleted and the object stays with the caller, so a cleanup that must happen after an error
    // needs a code of its own that starts at 0. A null object is accepted, because `delete`
    // ignores null.
    const auto destroy = [](tObject* object, i32& code) {
        // Deletes through the base, which relies on `tObject` having a virtual destructor; without
        // one, deleting a derived object this way is undefined.
        if (code >= 0) delete object;
    };
    // The address of the ID goes in the row, not its value. A class that declares no `___classID`
    // of its own would give the one inherited from its base, and its row could then not be told
    // from the base's by ID.
    return {name, create, destroy, &T::___classID};
}

// The name is known, so that the class can be asked for, but there are no objects of it.
template <class T> constexpr tClassRow abstract(const char* name)
{
    // Unlike `create` above, this merges its error even into a code that is already negative;
    // `mergeStatusCode` decides what remains of the two. The null result is the same in both
    // cases, so the caller has to read the code to learn why there is no object.
    const auto refuse = [](i32& code) -> tObject* {
        code = mergeStatusCode(code, -88306);
        return nullptr;
    };
    // Refuses as well, and leaves the object alone: no object can have come from this row, so a
    // pointer passed here belongs to someone else. Null gets the error too, where the `destroy` of
    // a concrete row would quietly accept it.
    const auto refuseDestroy = [](tObject*, i32& code) { code = mergeStatusCode(code, -88306); };
    // The ID is real even though the functions refuse, so the row still ties the name to the
    // class. `T` has to be complete for this, which is why interface headers are included too.
    return {name, refuse, refuseDestroy, &T::___classID};
}

using namespace nQVUJR100; // the variants

// The name is a string typed by hand, and the compiler does not compare it with `T`:
// `tTopography<kPXI>` is entered as `nPXIZevra::tTopography`, and two supervisors write `nQVTARVP`
// where the type says `nQVUJP100`. Renaming a type therefore leaves its string as it was. Rows are
// grouped by subject, not sorted: `tDriver` stands before `tAttributeReflector`, so a search
// cannot rely on the order, and nothing here rejects a name entered twice. A new class needs its
// header above and one row. Being `constexpr`, the table is ready before any static constructor
// runs.
constexpr tClassRow kClasses[] = {
    // Experts
    abstract<nQVUJX100::iCapsProvider>("nQVUJX100::iCapsProvider"),

    // Driver
    concrete<nQVUJR100::tDriver>("nQVUJR100::tDriver"),
    concrete<nQVUJR100::tDriverInitializer>("nQVUJR100::tDriverInitializer"),
    concrete<nQVUJR100::tDriverFinalizer>("nQVUJR100::tDriverFinalizer"),
    concrete<nQVUJR100::tDriverClient>("nQVUJR100::tDriverClient"),
    concrete<nQVUJR100::tNetworkVersion>("nQVUJR100::tNetworkVersion"),
    concrete<nQVUJR100::tTARV_GUIDIdentifier>("nQVUJR100::tTARV_GUIDIdentifier"),

    // Routes, by variant of the boards
    abstract<nQVUJR100::iZevraRoutableRegistrar>("nQVUJR100::iZevraRoutableRegistrar"),
    concrete<tZevraRoutableRegistrar<kNoKLAV37Pin>>("nQVUJR100::tNoKLAV37PinRoutableRegistrar"),
    concrete<tZevraRoutableRegistrar<kNoKLAV>>("nQVUJR100::tNoKLAVRoutableRegistrar"),
    concrete<tZevraRoutableRegistrar<kPXI37Pin>>("nQVUJR100::tPXI37PinRoutableRegistrar"),
    concrete<tZevraRoutableRegistrar<kPXI>>("nQVUJR100::tPXIRoutableRegistrar"),
    concrete<tZevraRoutableRegistrar<kKLAV37Pin>>("nQVUJR100::tKLAV37PinRoutableRegistrar"),
    concrete<tZevraRoutableRegistrar<kKLAV>>("nQVUJR100::tKLAVRoutableRegistrar"),
    concrete<tTopography<kNoKLAV37Pin>>("nNoKLAVZevra37Pin::tTopography"),
    concrete<tTopography<kNoKLAV>>("nNoKLAVZevra::tTopography"),
    concrete<tTopography<kPXI37Pin>>("nPXIZevra37Pin::tTopography"),
    concrete<tTopography<kPXI>>("nPXIZevra::tTopography"),
    concrete<tTopography<kKLAV37Pin>>("nKLAVZevra37Pin::tTopography"),
    concrete<tTopography<kKLAV>>("nKLAVZevra::tTopography"),

    // What a board can do
    concrete<nQVUJR100::tAttributeReflector>("nQVUJR100::tAttributeReflector"),
    concrete<nQVUJR100::tRUMXDeviceCapabilities>("nQVUJR100::tRUMXDeviceCapabilities"),

    // Primitives
    abstract<nQVUJR100::tChangeDetectionPrimitive>("nQVUJR100::tChangeDetectionPrimitive"),
    concrete<nQVUJR100::tPCIDravikChangeDetectionPrimitive>("nQVUJR100::tPCIDravikChangeDetectionPrimitive"),

    // Supervisors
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

    // Calibration
    concrete<nQVUJR100::tTARVEEPROMRuntimeManager>("nQVUJR100::tTARVEEPROMRuntimeManager"),
    abstract<nQVUJR100::iHOLQCalBlobUpdater>("nQVUJR100::iHOLQCalBlobUpdater"),
    concrete<nQVUJR100::tPelraCalHOLQLoader>("nQVUJR100::tPelraCalHOLQLoader"),

    // Settings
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

// Gives a view, not a copy: a pointer to the first row and the number of rows. The array lives as
// long as the program, so the span may be kept, and its rows are read-only. It can be called
// during start-up, before other static objects are constructed.
std::span<const tClassRow> getClassTable()
{
    // The count comes from the array's type, so a row added or removed above needs no change here.
    return kClasses;
}
