/*
 * Builds the objects that calibration needs in the order in which they depend on each other:
 * access to the EEPROM, the map of its contents, the front that joins both, and last the reference
 * voltage. An error stops the sequence before the front or before the reference voltage, and the
 * caller gets the members made so far.
 */
#include "source/qvtarvp/dravik/zevra/eeprom/tZevraCalDeviceFunctions.h"

#include "includes/qvhavr/tErrorSource.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/dravik/eeprom/tDravikEEPROM.h"
#include "source/qvtarvp/dravik/referenceVoltage.h"
#include "source/qvtarvp/dravik/zevra/eeprom/tZevra10DIOEEPROMContentMap.h"
#include "source/qvtarvp/eeprom/tEEPROM.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
static constexpr tErrorSource kSource{"source/qvtarvp/dravik/zevra/eeprom/tZevraCalDeviceFunctions"};

// Defined here because the header only declares the types of the members, and unique_ptr needs the
// full types to delete them.
tZevraCalDeviceFunctions::tZevraCalDeviceFunctions() = default;
tZevraCalDeviceFunctions::tZevraCalDeviceFunctions(tZevraCalDeviceFunctions&&) noexcept = default;
tZevraCalDeviceFunctions& tZevraCalDeviceFunctions::operator=(tZevraCalDeviceFunctions&&) noexcept = default;
tZevraCalDeviceFunctions::~tZevraCalDeviceFunctions() = default;

static std::unique_ptr<iEEPROMContentMap> createContentMap(const tDeviceCapabilityRecord& record,
                                                           tStatus2& status)
{
    switch (record.eeprom->contentMap) {
    case kPelraCalContentMap: return std::make_unique<tPelraCalEEPROMContentMap>(record);
    case kZevra10DIOContentMap: return std::make_unique<tZevra10DIOEEPROMContentMap>(record);
    }
    kSource.report(status, -50150, 65);
    return nullptr;
}

tZevraCalDeviceFunctions createCalDeviceFunctions(const tDeviceCapabilityRecord& record,
                                                  nQVUJRLP100::nDravik::tDravik& chip, bool simulated,
                                                  tStatus2& status)
{
    tZevraCalDeviceFunctions made;
    if (status.code < 0 || !record.eeprom) return made;
    allocating(status.code, [&] {
        made.eeprom = std::make_unique<tDravikEEPROM>(chip, tEEPROMWindow{}, simulated, status);
        made.contentMap = createContentMap(record, status);
        // Catches a failed EEPROM as well as an unknown layout, for which createContentMap returns
        // null. The front gets plain pointers to both objects; they stay valid when made is moved,
        // since the objects themselves stay where they are.
        if (status.code < 0) return;
        made.eepromFront = std::make_unique<tEEPROM>(made.contentMap.get(), made.eeprom.get());
        made.eepromFront->initialize(status);
        if (status.code < 0) return;
        made.calibrationPWM = std::make_unique<tDravikCalibrationPWMPrimitive>(chip);
    });
    return made;
}
}
