// Suspends the drivers of the devices that hang off a board, and lets them run again.
#pragma once

#include "platform/qvvoskp/tDriverBroker.h"

#include <memory>
#include <vector>

namespace nQVUJR100 {
class iChildDeviceDisabler {
public:
    virtual ~iChildDeviceDisabler() = default;
    virtual void disableAll(tStatus2& status) = 0; // all or none
    virtual void enableAll(tStatus2& status) = 0;  // as many as possible
};

class tChildDeviceDisabler final : public iChildDeviceDisabler {
public:
    tChildDeviceDisabler(tDriverProxy& board, tStatus2& status);
    void disableAll(tStatus2& status) override;
    void enableAll(tStatus2& status) override;

private:
    using tStep = void (nQVDOSK100::iDriverClientCompatibilityAdapter::*)(tStatus2&);
    static void stepChild(tStep step, const tGUID& child, tStatus2& status);
    void collectChildren(tStatus2& status);

    const std::unique_ptr<tDriverProxy> board;
    std::vector<tGUID> children;
};
}
