// Acquires on one board, on a run-time that stays up between the acquisitions.
#pragma once

#include "platform/qvgrop/bufferStreams.h"
#include "platform/qvgrop/dmaStreams.h"
#include "platform/qvgrop/networkProxy.h"
#include "source/qvtarvr/ai/settings.h"
#include "source/qvtarvr/ai/tAIInterruptTransferSettings.h"
#include "source/qvtarvr/cal/managers/tBufferManagedAIRuntimeManager.h"
#include "source/qvtarvr/tRuntimeHost.h"

#include <array>

struct tDeviceCapabilityRecord;

namespace nQVUJR100 {
class tAIRuntimeManager final : public tBufferManagedAIRuntimeManager {
public:
    tAIRuntimeManager(tDriverProxy& driver, const tDeviceCapabilityRecord& record, tStatus2& status);

    void createRuntime(tStatus2& status) override;
    void destroyRuntime(tStatus2& status) override;
    void configureAcquisition(const tAIAcquisition& acquisition, tStatus2& status) override;
    u32 readSamples(void* buffer, tStatus2& status) override;
    void sendADCControl(tStatus2& status) override;

private:
    void allocateRuntimeHandles(tStatus2& status);
    void applyDefaultSettings(tStatus2& status);
    void describeDMA(tStatus2& status);
    void addSupervisors(tStatus2& status);
    void setLength(u32 scanBytes, u32 scans);
    nQVPIRK100::iBufferReader* findReader(tStatus2& status);

    struct tStep {
        u32 part, action, undo;
    };
    std::array<tStep, 9> getSteps() const;
    void send(u32 part, u32 code, tStatus2& status); // nothing to a part that the board does not need
    u32 startAcquisition(tStatus2& status);
    void stopAcquisition(u32 done, tStatus2& status);

    const tDeviceCapabilityRecord& record;
    const bool hasDMA; // else samples move at interrupt time
    tGUID device;
    std::string hostName;
    bool isLocal = true;

    // Each holds the handle of its supervisor. Those that the board does not need have none.
    tAIScanningFrontEndSettings frontEnd;
    tAITimingControllerSettings timing;
    tAI_ADCSettings adc;
    tAIDeviceFIFOSettings fifo;
    tAISubsystemSettings subsystem;
    nQVGRORL100::tBufferInputStreamUserModeSettings stream;
    nQVGRORL100::tBufferInputStreamKernelModeSettings buffer;
    nQVGRODR100::tDMATapPrimitiveSettings tap;
    nQVGRODR100::tDMATransferCoordinatorPrimitiveSettingsEx coordinator;
    tAI_DMATransferSettings dmaTransfer;
    tAIInterruptTransferSettings interruptTransfer;
    nQVGRORL100::tNetworkProxyPrimitiveSettings networkProxy, networkDispatcher;

    tRuntimeHost runtime;
};
}
