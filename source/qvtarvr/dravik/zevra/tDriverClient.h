// One user's view of a board: the framework creates it by name, binds it to the driver with a proxy, and asks
// it for the interfaces of the board.
#pragma once

#include "platform/qvbevfp/calibration.h"
#include "platform/qvtwelp/deviceCapabilities.h"
#include "platform/qvvoskp/tDriverBroker.h"
#include "source/qvtarvr/cal/tLM50CalibrationTemperature.h"
#include "source/qvtarvr/tAttributeReflector.h"
#include "source/qvtarvr/tChildDeviceDisabler.h"

namespace nQVUJR100 {
class tDriverClient final : public nQVDOSK120::iDriverClient,
                            public nQVDOSK100::iDriverClientCompatibilityAdapter,
                            public nQVSEK100::iCalibrationManagerBroker,
                            public nQVHUW100::iReadableDeviceAttributes,
                            public nQVHUW100::iWriteableDeviceAttributes,
                            public nQVJUV200::iDigitalPowerupStatesAccessor {
public:
    QV_OBJECT(tDriverClient, nQVDOSK120::iDriverClient, nQVDOSK100::iDriverClientCompatibilityAdapter,
              nQVSEK100::iCalibrationManagerBroker, nQVHUW100::iReadableDeviceAttributes,
              nQVHUW100::iWriteableDeviceAttributes, nQVJUV200::iDigitalPowerupStatesAccessor)

    void initialize(tDriverProxy& board, tStatus2& status) override;
    // Checks that the EEPROM belongs to this model. Nobody else uses the board meanwhile.
    void initializeDevice(tStatus2& status) override;
    void rebuildDevice(tStatus2& status) override;
    tObject* getInterface(const tClass& wanted, tStatus2& status) override;

    void suspendDriver(tStatus2& status) override;
    void resumeDriver(tStatus2& status) override;

    nQVSEK110::iCalibrationManager* getCalibrationManager(tStatus2& status) override;
    void releaseCalibrationManager(tStatus2& status) override;

    // Attributes are read only.
    void getAttribute(i32 id, const tWString& physicalChannel, nQVBIM100::tValuePtr& value,
                      tStatus2& status) override;
    void setAttribute(i32 id, const tWString& physicalChannel, const nQVBIM100::iValue& value,
                      tStatus2& status) override;
    void setAttribute(i32 id, const nQVBIM100::iValue& value, tStatus2& status) override;

    void getPowerupExpertClassName(std::string& name, tStatus2& status) override;

private:
    void send(u32 code, tStatus2& status);
    void createChildDeviceDisabler(tStatus2& status);
    void initializeReflector(tStatus2& status);
    tObject* getCalibrationTemperature(tStatus2& status);
    bool hasPowerupStates() const;
    bool isLocal(tStatus2& status) const;

    const tDeviceCapabilityRecord* record = nullptr; // null until initialized
    std::unique_ptr<tDriverProxy> driver;
    bool isSimulated = false;
    std::unique_ptr<nQVSEK110::iCalibrationManager> calibrationManager;           // while it is lent
    std::unique_ptr<tPelraCalCalibrationTemperatureDataScaler> temperatureScaler; // from the first request on
    std::unique_ptr<tLM50CalibrationTemperature> temperature;                     // the same
    std::unique_ptr<iChildDeviceDisabler> childDeviceDisabler;                    // from the first start on
    tAttributeReflector reflector;
    bool isReflectorInitialized = false;
};
}
