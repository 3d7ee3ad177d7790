#include "source/qvtarvr/cal/managers/tAORuntimeManager.h"

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvbevfp/streams.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/ao/tBaseAOGroundRefSupervisor.h"
#include "source/qvtarvr/cal/managers/suspendedBoard.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJR100 {
using namespace nQVDOSK100;

static constexpr tErrorSource kSource{"source/qvtarvr/cal/managers/tAORuntimeManager"};

static const tEnvironmentID kTargetEnvironment(kKernelSide, 0);

tAORuntimeManager::tAORuntimeManager(const std::string& hostName, const tGUID& device,
                                     const tDeviceCapabilityRecord& record, tStatus2& status)
    : device(device), record(record)
{
    runtime.create(hostName, status);
    if (!record.ao) return;
    allocating(status.code, [&] {
        groundReference.settings.identifier = tGeneralIdentifier(device, nPrimitiveName::AOGroundRef, 0);
        channels.resize(record.ao->channelCount);
        for (i32 index = 0; auto& channel : channels)
            channel.settings.identifier = tGeneralIdentifier(device, nPrimitiveName::AO_DAC, index++);
    });
}

tAORuntimeManager::~tAORuntimeManager()
{
    dropped([&](tStatus2& scratch) { destroyRuntime(scratch); });
}

// ------------------------------------------------------------------------------------ parts of the board

// With its settings as they are now. A part that is refused goes again: it would hold up the others.
template <class Settings>
void tAORuntimeManager::commit(tPart<Settings>& part, const char* supervisorClass, tStatus2& status)
{
    u32& handle = part.settings.runtimePrimitiveID;
    if (status.code < 0) return;
    if (handle == kNoRuntimeID) {
        handle = runtime->allocateHandle(status);
        runtime.add(part.settings, supervisorClass, kTargetEnvironment, status);
    } else {
        uncommit(part, status);
        runtime.update(part.settings, kTargetEnvironment, status);
    }
    runtime.start(status);
    explainSuspendedBoard(status);
    runtime->control({handle, kCommit}, nullptr, nullptr, status);
    part.isCommitted = status.code >= 0;
    if (part.isCommitted) return;
    dropped([&](tStatus2& scratch) { runtime->releaseHandle(handle, scratch); });
    handle = kNoRuntimeID;
}

template <class Settings> void tAORuntimeManager::uncommit(tPart<Settings>& part, tStatus2& status)
{
    if (status.code >= 0 && std::exchange(part.isCommitted, false))
        runtime->control({part.settings.runtimePrimitiveID, kUncommit}, nullptr, nullptr, status);
}

// -------------------------------------------------------------------------------------------- operations

void tAORuntimeManager::configureChannel(const tAOChannelSetup& setup, tStatus2& status)
{
    if (status.code < 0) return;
    if (!runtime || setup.channel >= channels.size()) return kSource.report(status, -50150, 161);

    if (record.ao->hasGroundReference && !groundReference.isCommitted)
        commit(groundReference, record.ao->classes->groundReference, status);

    auto& channel = channels[setup.channel];
    channel.settings.updateMode = setup.updateMode;
    channel.settings.bipolar = setup.bipolar;
    channel.settings.referenceFlag = setup.referenceFlag;
    channel.settings.referenceCode = setup.referenceCode;
    commit(channel, record.ao->classes->dac, status);

    if (record.ao->hasGroundReference) switchGroundReference(setup.groundReference, status);
}

void tAORuntimeManager::switchGroundReference(u32 isWanted, tStatus2& status)
{
    using enum tAOGroundRefSettings::tControlCode;
    if (refersToGround == (isWanted != 0)) return;
    runtime->control({groundReference.settings.runtimePrimitiveID, isWanted ? kEnable : kDisable}, nullptr,
                     nullptr, status);
    if (status.code >= 0) refersToGround = isWanted != 0;
}

void tAORuntimeManager::writeSample(u32 channel, u32 code, tStatus2& status)
{
    using tWriter = nQVPIRK100::iOutputStreamPrimitiveSupervisor;
    if (status.code < 0) return;
    if (!runtime) return kSource.report(status, -50150, 228);
    if (channel >= channels.size()) return;
    iPrimitiveSupervisor* dac = runtime->getSupervisor(channels[channel].settings.runtimePrimitiveID, status);
    if (!dac) return; // never configured
    const i16 sample = static_cast<i16>(code);
    if (auto* writer = nQVBRQ100::strictCast<tWriter>(dac, status.code))
        writer->getOutputStream(status)->write(1, 0, &sample, nullptr, status);
}

void tAORuntimeManager::destroyRuntime(tStatus2& status)
{
    if (status.code < 0) return;
    if (!runtime) return kSource.report(status, -50150, 265);
    for (auto& channel : channels) merged(status, [&](tStatus2& scratch) { uncommit(channel, scratch); });
    merged(status, [&](tStatus2& scratch) { uncommit(groundReference, scratch); });
    runtime.destroy(status);
}
}
