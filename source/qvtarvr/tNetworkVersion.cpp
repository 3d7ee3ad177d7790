#include "source/qvtarvr/tNetworkVersion.h"

#include "objects/codegen/qvujr/version.h"
#include "platform/qvkwalp/statusCode.h"

namespace nQVUJR100 {
void tNetworkVersion::getVersion(u32& version, i32& code)
{
    if (code >= 0) version = getCurrentVersion(code).packed;
}

void tNetworkVersion::getProductName(std::string& name, i32& code)
{
    if (code >= 0) allocating(code, [&] { name = "QV-Vantrum"; });
}

static tNetworkVersion networkVersion;

tNetworkVersion& getNetworkVersion()
{
    return networkVersion;
}
}
