// Called by the framework when it has loaded a driver: has the board built, gives a new EEPROM its header and
// passwords, and copies the calibration into the configuration store.
#pragma once

#include "platform/qvvoskp/driverInterfaces.h"

namespace nQVUJR100 {
class tDriverInitializer final : public nQVDOSK100::iDriverInitializer {
public:
    QV_OBJECT(tDriverInitializer, nQVDOSK100::iDriverInitializer)
    void initialize(tDriverProxy& driver, tStatus2& status) override;
};
}
