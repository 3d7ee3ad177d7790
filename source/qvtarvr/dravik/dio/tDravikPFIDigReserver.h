// Lend digital lines to functions of the board that are no static lines of a task.
#pragma once

#include "platform/qvbrqp/tGUID.h"
#include "source/qvtarvp/dravik/dio/tDravikCommRoutingPrimitive.h"

#include <span>

namespace nQVUJR100 {
// PFI lines: keeps routes from driving them. The lines of a mask are PFI0 to PFI15, or those that a map
// names.
class tDravikPFIDigReserver final : public nQVUJP100::iDigReserver {
public:
    using tMap = std::span<const u8>;
    explicit tDravikPFIDigReserver(const tGUID& device, tMap map = {}) : device(device), map(map) {}

    void reserveLines(u32 lines, tStatus2& status) override; // all or none
    void releaseLines(u32 lines, tStatus2& status) override;

private:
    u32 getLineCount() const { return map.empty() ? 16 : static_cast<u32>(map.size()); }
    std::u16string getTerminal(u32 line) const;

    tGUID device;
    tMap map;
};

// Lines of port 0: reserved as a task reserves them.
class tDravikFrontConnectorDigReserver final : public nQVUJP100::iDigReserver {
public:
    explicit tDravikFrontConnectorDigReserver(const tGUID& device) : device(device) {}

    void reserveLines(u32 lines, tStatus2& status) override;
    void releaseLines(u32 lines, tStatus2& status) override;

private:
    tGUID device;
};
}
