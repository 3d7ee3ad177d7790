// All analog-input primitives of a board, and one object that drives them together through a task's life.
#pragma once

#include "source/qvtarvp/ai/tBaseAIDeviceFIFOPrimitive.h"
#include "source/qvtarvp/ai/tBaseAIImmediateTransferPrimitive.h"
#include "source/qvtarvp/ai/tBaseAIScanningFrontEndPrimitive.h"
#include "source/qvtarvp/ai/tBaseAITimingControllerPrimitive.h"
#include "source/qvtarvp/ai/tBaseAI_ADCPrimitive.h"
#include "source/qvtarvp/ai/tBaseAI_WFNSCPrimitive.h"
#include "source/qvtarvp/dravik/zevra/ai/tAIImmediateDMATransferPrimitive.h"
#include "source/qvtarvp/dravik/zevra/ai/tAIInterruptTransferPrimitive.h"
#include "source/qvtarvp/dravik/zevra/ai/tAI_DMATransferPrimitive.h"

#include <span>

struct tAICaps;

namespace nQVUJP100 {
struct tAITransferSteps; // those of one transfer mechanism

class tAISubsystem {
public:
    tAISubsystem(const tAICaps& caps, tDravikBus& bus, const tDeviceInfoRecord& deviceInfo, tStatus2& status);

    void configure(const tAISubsystemRuntimeData& given) { settings = given; }

    // A failed commit or arm undoes the steps that it completed.
    void commit(tStatus2& status);
    void arm(tStatus2& status);
    void start(tStatus2& status);
    void stop(tStatus2& status);
    void disarm(tStatus2& status);
    void uncommit(tStatus2& status);

private:
    const tDravikBus& initializeHardware(const tAICaps& caps, tDravikBus& bus, tStatus2& status);

    tAISubsystemRuntimeData settings;
    const tAITransferSteps* transfer; // of the committed task

public:
    // Each also serves tasks of its own. Destroyed from the last to the first.
    tAIScanningFrontEndPrimitive scanningFrontEnd;
    tAI_ADCPrimitive adc;
    tDravikAITimingControllerPrimitive timingController;
    tBaseAI_WFNSCPrimitive wfnscPrimitive;
    tAIDeviceFIFOPrimitive deviceFIFO;
    tBaseAIImmediateTransferPrimitive immediateTransfer;
    tAIImmediateDMATransferPrimitive immediateDMATransfer;
    tAI_DMATransferPrimitive dmaTransfer;
    tAIInterruptTransferPrimitive interruptTransfer;
};
using tBaseAISubsystem = tAISubsystem; // the boards have one kind
}
