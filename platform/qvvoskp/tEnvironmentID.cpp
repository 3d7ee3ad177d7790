#include "platform/qvvoskp/tEnvironmentID.h"

namespace nQVDOSK100 {
tEnvironmentID::tEnvironmentID(u32 kind, u32 value) : kind(kind), value(value) {}
tEnvironmentID::tEnvironmentID(u32 kind, const std::string& host) : kind(kind), host(host) {}

void tEnvironmentID::setHostname(const std::string& name, tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { host = name; });
}
}
