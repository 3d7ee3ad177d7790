// Names the place where a supervisor runs.
#pragma once

#include "platform/qvvoskp/names.h"

namespace nQVDOSK100 {
enum tEnvironmentKind : u32 { kUserSide = 1, kKernelSide = 2 }; // with the task, or with the driver

class tEnvironmentID {
public:
    tEnvironmentID() = default;
    tEnvironmentID(u32 kind, u32 value = 0);
    tEnvironmentID(u32 kind, const std::string& host); // value 0
    void setHostname(const std::string&, tStatus2&);
    bool operator==(const tEnvironmentID&) const = default; // kind, value and host

private:
    u32 kind = 0;
    u32 value = 0;
    std::string host;
};
}
