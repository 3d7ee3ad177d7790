// The framework asks for these classes by name: what it cannot find, it cannot use.
#include "host/tModuleFile.h"
#include "platform/qvbrqp/tClassImplementation.h"

#include <gtest/gtest.h>

#include <set>
#include <span>

namespace {
// One group of class names under a common namespace. The test joins the two parts with "::", so
// "nPXIZevra" and "tTopography" are looked up as "nPXIZevra::tTopography".
struct tNames {
    std::string space;
    // Relative to space, and possibly with a nested namespace: "nCurrentSensor::tSensorChannelARI"
    // in the group nQVUJX100 is asked for as "nQVUJX100::nCurrentSensor::tSensorChannelARI".
    // Template arguments are written out with their namespace too, because the name goes to the
    // lookup as plain text.
    std::vector<std::string> classes;
};

// Classes whose newInstance has to deliver an object: 170 names. tTopography occurs six times,
// once per namespace, and these are six different classes. A class that becomes abstract has to
// move to kAbstract; the total at the end of the test then stays the same.
const tNames kConcrete[] = {
    {"nQVUJR100",
     {"tAIDeviceFIFOSettings",
      "tAIImmediateDMATransferSupervisor",
      "tAIImmediateTransferSettings",
      "tAIImmediateTransferSupervisor",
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
      "tAttributeReflector",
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
      "tCDIImmediateTransferSettings",
      "tCDIInterruptTransferSettings",
      "tCDIOImmedDigSupervisor",
      "tCDI_DMATransferSettings",
      "tCDI_FIFOSettings",
      "tCDOImmediateTransferSettings",
      "tCDOInterruptTransferSettings",
      "tCDO_DMATransferSettings",
      "tCDO_FIFOSettings",
      "tCalInfoProvider",
      "tCalPWMSettings",
      "tCalPWMSupervisor",
      "tChangeDetectionSettings",
      "tChangeDetectionSupervisor",
      "tDravik37PinDigSupervisor",
      "tDravikFREQOUTPrimitiveSettings",
      "tDravikFREQOUTSupervisor",
      "tDravikFixedDirectionDigSupervisor",
      "tDravikLineFilterIdentifier",
      "tDravikLineFilterSettings",
      "tDravikLineFilterSupervisor",
      "tDravikPFIDigSupervisor",
      "tDriver",
      "tDriverClient",
      "tDriverFinalizer",
      "tDriverInitializer",
      "tEEPROMSettings",
      "tEEPROMSupervisor",
      "tEmptySettings",
      "tKLAV37PinRoutableRegistrar",
      "tKLAVRoutableRegistrar",
      "tLM50CalibrationTemperature",
      "tNetworkVersion",
      "tNoKLAV37PinRoutableRegistrar",
      "tNoKLAVRoutableRegistrar",
      "tOutputDMATransferSettings",
      "tOutputTimingControllerSettings",
      "tPCIDravikChangeDetectionPrimitive",
      "tPXI37PinRoutableRegistrar",
      "tPXIRoutableRegistrar",
      "tPelraCalBoardCalibrator",
      "tPelraCalCalibrationManager",
      "tPelraCalHOLQLoader",
      "tRUMXDeviceCapabilities",
      "tRemoteChildDeviceDisablerSettings",
      "tRemoteChildDeviceDisablerSupervisor",
      "tRemotingCalibrationManager",
      "tRemotingCalibrationManagerSettings",
      "tRemotingCalibrationManagerSupervisor",
      "tSimulatedCalibrationManager",
      "tTARVEEPROMRuntimeManager",
      "tTARV_GUIDIdentifier",
      "tTEDSSettings",
      "tTEDSSupervisor",
      "tUJBasicBoardCalibrator",
      "tUJBestBoardCalibrator",
      "tUJBetterBoardCalibrator",
      "tUJGoodBoardCalibrator"}},
    {"nNoKLAVZevra37Pin", {"tTopography"}},
    {"nNoKLAVZevra", {"tTopography"}},
    {"nPXIZevra37Pin", {"tTopography"}},
    {"nPXIZevra", {"tTopography"}},
    {"nKLAVZevra37Pin", {"tTopography"}},
    {"nKLAVZevra", {"tTopography"}},
    {"nQVUJX100",
     {"nCurrentSensor::tSensorChannelARI",
      "nICTempSensor::tSensorChannelARI",
      "tAIChannelExpert",
      "tAIConversionLevelTimingExpert",
      "tAIDeviceExpert",
      "tAOChannelExpert",
      "tAODeviceExpert",
      "tAOTimingExpert",
      "tAPFIAnalogTriggerSubExpert",
      "tCDIOChannelExpert",
      "tCDIODeviceExpert",
      "tCDIOInputStreamSettingsBuilder",
      "tCDIOOutputStreamSettingsBuilder",
      "tCJCAccessoryChannelExpert",
      "tCJCAccessoryDeviceExpert",
      "tChildAccessoriesPhysicalChannelMapper",
      "tConnectionDeviceExpert",
      "tDeprecatedAODeviceExpert",
      "tDravikFREQOUTDeviceExpert",
      "tDravikFREQOUTTimingExpert",
      "tDravikLineFilterExpert",
      "tFixedFreqTimebaseSubExpert",
      "tNonTristatingDigChannelExpert",
      "tNonTristatingDigDeviceExpert",
      "tOutputRouteExpert",
      "tPelraCalAICalibrationDataRetriever",
      "tPelraCalAOCalibrationDataRetriever",
      "tPhysicalChannelSupplier",
      "tSampleOutputRouteExpert",
      "tTARVDigDeviceExpert",
      "tTARVPhysicalChannelSupplier",
      "tTRM_01AIChanARI",
      "tTRM_01CJCChanARI",
      "tTRM_01CJCSensorARI",
      "tTRM_03AIChanARI",
      "tTRM_03CJCChanARI",
      "tTRM_03CJCSensorARI",
      "tTRM_04AIChanARI",
      "tTRM_04CJCChanARI",
      "tTRM_04CJCSensorARI",
      "tTRM_05AIChanARI",
      "tTRM_05CJCChanARI",
      "tTRM_05CJCSensorARI",
      "tTRM_08AIChanCJC0ARI",
      "tTRM_08AIChanCJC1ARI",
      "tTRM_08AIChanCJC2ARI",
      "tTRM_08AutoZeroChanARI",
      "tTRM_08CJCChanARI",
      "tTRM_08CJCSensorARI",
      "tTimingExpert",
      "tWEVRouteSpecifierStrategy",
      "tWEVRouteSpecifierStrategyParamBlock",
      "tWaitForNextSampleClockExpert"}},
    {"nQVSEKPR4UJR100",
     {"tAITaskFacade", "tAOTaskFacade", "tBaseScalingStorageStrategy", "tCalibrationManager",
      "tCalibrationTaskFacade", "tDataCollector", "tPassThroughFormattingStorageStrategy"}},
};
// Classes that can be found by name but not created: 1 + 8 + 13 = 22 names. They are listed so
// that the test notices when one of them is no longer registered, or when it can suddenly be
// instantiated.
const tNames kAbstract[] = {
    {"nQVSEKPR4UJR100", {"tBaseDataSupplier"}},
    {"nQVUJR100",
     {"iCDI_DMATransferSupervisor", "iHOLQCalBlobUpdater", "iOutputTimingControllerSupervisor",
      "iPelraCalBoardCalibrator", "iZevraRoutableRegistrar", "tBaseEEPROMSupervisor",
      "tBaseTARVCalibrationManager", "tChangeDetectionPrimitive"}},
    {"nQVUJX100",
     {"iAICalibrationDataRetriever", "iAOCalibrationDataRetriever", "iAnalogTriggerCalibrationDataRetriever",
      "iCalibrationDataRetriever", "iCapsProvider", "iChipAnalogTriggerSubExpert",
      "iHardwareCalibrationDataRetriever", "iRouteSpecifierStrategy", "iRouteSpecifierStrategyParamBlock",
      "tAITimingExpert", "tChannelExpertScaler", "tScalingChannelExpert", "tTimebaseSubExpert"}},
};
}

// Looks up each listed name, tries to create an object and deletes what was created. It works from
// fixed lists instead of asking the framework what is registered, so a class that drops out of the
// module shows up as a failed lookup.
TEST(Load, makesEveryClassThatTheFrameworkKnows)
{
    // What newInstance reports for an abstract class. The lookup before it still gives 0, which
    // tells "known but abstract" from "unknown".
    constexpr i32 kIsAbstract = -88306;
    // Has to live until the last object is deleted, because the classes and their code belong to
    // the loaded module.
    const tModuleFile module;
    // Without the module the lookups below would have nothing to find, so the test ends here with
    // the loader's own message.
    ASSERT_TRUE(module) << module.getError();
    // Full names that were found and tried. Being a set, it counts a name that was entered twice
    // just once, which makes the total at the end too small.
    std::set<std::string> seen;
    // Runs one table against one expected code. The lambda returns nothing, as the ASSERT inside
    // it requires: a failed ASSERT leaves the lambda but not the test, so the other table is still
    // tried.
    const auto expectCreation = [&](std::span<const tNames> list, i32 expected) {
        for (const auto& [space, classes] : list)
            for (const std::string& name : classes) {
                // Adds the full name to the message of any check that fails in this round; the
                // checks themselves show nothing but codes.
                SCOPED_TRACE(space + "::" + name);
                // Starts at 0 for each name, so that the -88306 of one abstract class cannot be
                // taken for a failure of the next lookup.
                i32 code = 0;
                const tClass wanted = tClass::forName((space + "::" + name).c_str(), code);
                // A name that is not found ends this table at once, since there is no class to
                // create an object from. The names after it are not tried and are missing from
                // seen.
                ASSERT_EQ(code, 0);
                tObject* const object = wanted.newInstance(code);
                EXPECT_EQ(code, expected);
                // Code and pointer have to agree: an object with code 0, a null pointer with
                // -88306. This catches a class that reports an error and still hands out an
                // object.
                EXPECT_EQ(object != nullptr, expected == 0);
                // The class that made the object also deletes it. An abstract class has given
                // none, so there is nothing to delete.
                if (object) wanted.deleteInstance(object, code);
                // Looks at the code again after the deletion: for a concrete class it must still
                // be 0. For an abstract class nothing has happened in between and the value is the
                // one from above.
                EXPECT_EQ(code, expected);
                seen.insert(space + "::" + name);
            }
    };
    expectCreation(kConcrete, 0);
    expectCreation(kAbstract, kIsAbstract);
    // 170 concrete and 22 abstract names. The number is written out on purpose: a line lost from a
    // table, a duplicate or a table that was left early changes the sum. Whoever adds a class to a
    // table has to raise it.
    EXPECT_EQ(seen.size(), 192u);
}
