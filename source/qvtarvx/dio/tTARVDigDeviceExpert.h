// Static digital lines of a board in a task.
#pragma once

#include "platform/qvfuxp/tDigDeviceExpert.h"

namespace nQVUJX100 {
// Plugs a board's own capabilities and settings builder into the framework through the two
// `_create` hooks, and extends `compile` by a check of the output lines. That check needs the
// capabilities to be of the type created here, as does the builder below.
class tTARVDigDeviceExpert : public nQVFUX100::tDigDeviceExpert {
public:
    QV_OBJECT(tTARVDigDeviceExpert, nQVFUX100::tDigDeviceExpert)
    void compile(tStatus2& status) override;

protected:
    nQVFUX100::tDigDeviceCapabilities* _createDeviceCapabilities(tStatus2& status) override;
    nQVFUX100::tImmedDigSettingsBuilder* _createImmedDigSettingsBuilder(tStatus2& status) override;
    void _verifyOutputLines(tStatus2& status); // -200012: a line of an output cannot drive
};

// Fills in the address of each port and returns the name of its supervisor class, which comes from
// the board's capability record.
class tTARVDigSettingsBuilder : public nQVFUX100::tImmedDigSettingsBuilder {
public:
    QV_OBJECT(tTARVDigSettingsBuilder, nQVFUX100::tImmedDigSettingsBuilder)

protected:
    std::string _populateIDAndAdditionalSettings(nQVFAW110::tImmedDigSettings& settings,
                                                 nQVFUX100::tSubdeviceNode* subdevice,
                                                 const std::vector<nQVFUX100::tLineNode*>& lines,
                                                 const tGUID& device, const std::string& primitiveName,
                                                 tStatus2& status) override;
};
}
