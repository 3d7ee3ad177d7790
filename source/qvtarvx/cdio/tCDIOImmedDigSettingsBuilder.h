// The settings of static lines on boards whose lines can be clocked.
#pragma once

#include "platform/qvfuxp/settingsBuilders.h"

namespace nQVUJX100 {
// Plugs into the platform's builder of static line settings by overriding a single step, which
// gets the settings to fill, a subdevice, lines, the device and a primitive name, and answers a
// string; failures go into status.
class tCDIOImmedDigSettingsBuilder final : public nQVFUX100::tImmedDigSettingsBuilder {
public:
    QV_OBJECT(tCDIOImmedDigSettingsBuilder, nQVFUX100::tImmedDigSettingsBuilder)

protected:
    std::string _populateIDAndAdditionalSettings(nQVFAW110::tImmedDigSettings& settings,
                                                 nQVFUX100::tSubdeviceNode* subdevice,
                                                 const std::vector<nQVFUX100::tLineNode*>& lines,
                                                 const tGUID& device, const std::string& primitiveName,
                                                 tStatus2& status) override;
};
}
