// What runs tasks and what describes them: the framework asks for these classes by name.
#include "host/tModuleFile.h"
#include "platform/qvbrqp/tClassImplementation.h"

#include <gtest/gtest.h>

#include <span>

namespace {
// All in nQVUJR100.
constexpr const char* kSupervisorsAndPrimitives[] = {
    "tAIImmediateDMATransferSupervisor",
    "tAIImmediateTransferSupervisor",
    "tBaseAIDeviceFIFOSupervisor",
    "tBaseAIImmediateTransferSupervisor<nQVTARVP::tBaseAIImmediateDMATransferPrimitive>",
    "tBaseAIImmediateTransferSupervisor<nQVTARVP::tBaseAIImmediateTransferPrimitive>",
    "tBaseAIInterruptTransferSupervisor",
    "tBaseAIScanningFrontEndSupervisor",
    "tBaseAISubsystemSupervisor",
    "tBaseAITimingControllerSupervisor",
    "tBaseAI_ADCSupervisor",
    "tBaseAI_DMATransferSupervisor",
    "tBaseAI_WFNSCSupervisor",
    "tBaseAOGroundRefSupervisor",
    "tBaseAOTimingControllerSupervisor",
    "tBaseAO_DACSupervisor",
    "tBaseAO_DACTransferSupervisor",
    "tBaseAO_FIFOSupervisor",
    "tBaseAnalogTriggerSupervisor",
    "tBaseCDIImmediateTransferSupervisor",
    "tBaseCDIInterruptTransferSupervisor",
    "tBaseCDI_DMATransferSupervisor",
    "tBaseCDI_FIFOSupervisor",
    "tBaseCDOImmediateTransferSupervisor",
    "tBaseCDOInterruptTransferSupervisor",
    "tBaseCDO_DMATransferSupervisor",
    "tBaseCDO_FIFOSupervisor",
    "tCDIOImmedDigSupervisor",
    "tCalPWMSupervisor",
    "tChangeDetectionSupervisor",
    "tDravik37PinDigSupervisor",
    "tDravikFREQOUTSupervisor",
    "tDravikFixedDirectionDigSupervisor",
    "tDravikLineFilterSupervisor",
    "tDravikPFIDigSupervisor",
    "tEEPROMSupervisor",
    "tPCIDravikChangeDetectionPrimitive",
    "tTEDSSupervisor",
};
// Classes that are mostly settings; tDravikLineFilterIdentifier is the exception by name. They are
// expected to behave like the table above, so the split is for the reader and a class put in the
// other table would pass as well.
constexpr const char* kSettings[] = {
    "tAIDeviceFIFOSettings",
    "tAIImmediateTransferSettings",
    "tAIInterruptTransferSettings",
    "tAIScanningFrontEndSettings",
    "tAISubsystemSettings",
    "tAITimingControllerSettings",
    "tAI_ADCSettings",
    "tAI_DMATransferSettings",
    "tAI_WFNSCSettings",
    "tAOGroundRefSettings",
    "tAOImmedTransferSettings",
    "tAOInterruptTransferSettings",
    "tAOMemoryMappedSettings",
    "tAOTimingControllerSettings",
    "tAOWaitForNextSampleClockSettings",
    "tAO_DACSettings",
    "tAO_DACTransferSettings",
    "tAO_FIFOSettings",
    "tAnalogTriggerSettings",
    "tCDIImmediateTransferSettings",
    "tCDIInterruptTransferSettings",
    "tCDI_DMATransferSettings",
    "tCDI_FIFOSettings",
    "tCDOImmediateTransferSettings",
    "tCDOInterruptTransferSettings",
    "tCDO_DMATransferSettings",
    "tCDO_FIFOSettings",
    "tCalPWMSettings",
    "tChangeDetectionSettings",
    "tDravikFREQOUTPrimitiveSettings",
    "tDravikLineFilterIdentifier",
    "tDravikLineFilterSettings",
    "tEEPROMSettings",
    "tEmptySettings",
    "tOutputDMATransferSettings",
    "tOutputTimingControllerSettings",
    "tRemoteChildDeviceDisablerSettings",
    "tRemotingCalibrationManagerSettings",
    "tTEDSSettings",
};
// Known to the framework by name, yet without objects: creation has to end with -88306 and a null
// pointer.
constexpr const char* kAbstract[] = {
    "iCDI_DMATransferSupervisor",
    "iOutputTimingControllerSupervisor",
    "tBaseEEPROMSupervisor",
    "tChangeDetectionPrimitive",
};

// Creates and deletes one object per name, table by table. Unlike the test over complete lists, it
// keeps no total, so a line missing from a table goes unnoticed here.
TEST(Load, createsWhatRunsTasks)
{
    constexpr i32 kIsAbstract = -88306;
    // Outlives the objects, which are deleted within the loop while their code is still loaded.
    const tModuleFile module;
    ASSERT_TRUE(module) << module.getError();
    // The span takes tables of different lengths. A failed ASSERT leaves this lambda only, and the
    // next table is still tried.
    const auto expectCreation = [](std::span<const char* const> names, i32 expected) {
        // Makes a std::string of the literal, because two C strings could not be joined with "+"
        // below: "tEmptySettings" becomes "nQVUJR100::tEmptySettings".
        for (const std::string name : names) {
            // New for each name, so an expected -88306 does not reach the next lookup.
            i32 code = 0;
            const tClass wanted = tClass::forName(("nQVUJR100::" + name).c_str(), code);
            // Stops the table, as an unknown class cannot be asked for an object. The name is
            // appended to each check because no trace scope names it.
            ASSERT_EQ(code, 0) << name;
            tObject* object = wanted.newInstance(code);
            EXPECT_EQ(code, expected) << name;
            // The pointer must match the code: null exactly when an error is expected.
            EXPECT_EQ(object != nullptr, expected == 0) << name;
            if (object) wanted.deleteInstance(object, code);
        }
    };
    expectCreation(kSupervisorsAndPrimitives, 0);
    expectCreation(kSettings, 0);
    // The lookup inside must succeed here too; the error may come from newInstance alone.
    expectCreation(kAbstract, kIsAbstract);
}
}
