/*
 * Copies the settings of one output to its converter primitive and passes samples on to it. Commit
 * and uncommit go straight from the table to the primitive.
 */
#include "source/qvtarvr/ao/tBaseAO_DACSupervisor.h"

using namespace nQVDOSK100;
using nQVUJP100::tBaseAO_DACPrimitive;

namespace nQVUJR100 {
// clang-format off
const tBaseAO_DACSupervisor::tAction tBaseAO_DACSupervisor::kActions[] = {
    {kCommit,   up<&tBaseAO_DACPrimitive::commit>,     kCommitted},
    {kUncommit, down<&tBaseAO_DACPrimitive::uncommit>, kReady},
};
// clang-format on

tBaseAO_DACSupervisor::tBaseAO_DACSupervisor()
    : tActionSupervisor(
          {.source = {"source/qvtarvr/ao/tBaseAO_DACSupervisor"}, .noPrimitive = 248, .unsupported = 286},
          kActions)
{
}

void tBaseAO_DACSupervisor::configure(tStatus2&)
{
    // Replaces the whole configuration, so a field not named here falls back to its default. The
    // casts keep the bits: -1 would arrive as 4294967295.
    primitive->configuration = {.updateMode = static_cast<u32>(settings.updateMode),
                                .bipolar = static_cast<u32>(settings.bipolar),
                                .referenceFlag = static_cast<u32>(settings.referenceFlag),
                                .referenceCode = static_cast<u32>(settings.referenceCode),
                                .offsetCode = static_cast<u32>(settings.offsetCode),
                                .dacMode = settings.dacMode};
}

u32 tBaseAO_DACSupervisor::write(u32 count, u32, const void* data, const u16*, tStatus2& status)
{
    // Without a primitive the answer is 0 samples and no new error, so a caller has to look at the
    // count too.
    if (status.code < 0 || !primitive) return 0;
    return primitive->writeSamples(static_cast<const i16*>(data), count, status);
}
}
