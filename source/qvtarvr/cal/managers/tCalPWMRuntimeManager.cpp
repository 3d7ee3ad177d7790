#include "source/qvtarvr/cal/managers/tCalPWMRuntimeManager.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/cal/tCalPWMSupervisor.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJR100 {
static constexpr tErrorSource kSource{"source/qvtarvr/cal/managers/tCalPWMRuntimeManager"};

tCalPWMRuntimeManager::tCalPWMRuntimeManager(const std::string& hostName, const tGUID& device,
                                             const tDeviceCapabilityRecord& record, tStatus2& status)
    : hostName(hostName), device(device), record(record)
{
    createRuntime(status);
}

tCalPWMRuntimeManager::~tCalPWMRuntimeManager()
{
    dropped([&](tStatus2& scratch) { destroyRuntime(scratch); });
}

void tCalPWMRuntimeManager::createRuntime(tStatus2& status)
{
    if (status.code < 0) return;
    destroyRuntime(status);
    runtime.create(hostName, status);
    if (status.code < 0) return;
    settings.runtimePrimitiveID = runtime->allocateHandle(status);
    allocating(status.code,
               [&] { settings.identifier = tGeneralIdentifier(device, nPrimitiveName::CalibrationPWM, 0); });
    runtime.add(settings, record.calibration->pwmSupervisorClass, {kKernelSide, 0}, status);
    runtime.start(status);
    isActive = status.code >= 0;
}

void tCalPWMRuntimeManager::writePulseSetting(u32 value, tStatus2& status)
{
    if (status.code < 0) return;
    if (!runtime) return kSource.report(status, -50150, 118);
    nQVDOSK100::tFixedSizeControlParameterBlock in(sizeof value);
    writeResults(&in, status, value);
    runtime->control({settings.runtimePrimitiveID, tCalPWMSupervisor::kSetReferenceValue}, &in, nullptr,
                     status);
}

void tCalPWMRuntimeManager::destroyRuntime(tStatus2& status)
{
    constexpr u32 kNoPulses = 0;
    if (std::exchange(isActive, false))
        merged(status, [&](tStatus2& scratch) { writePulseSetting(kNoPulses, scratch); });
    runtime.destroy(status);
}
}
