// All analog-input primitives of a board, and one object that drives them together through a task's life.
//
// The order matters, and stands in the tables of tAISubsystem.cpp:
//     commit  The transfer's first step comes first: it adds the observers, and the engines install interrupt
//             handlers only for observers that they know. Then front end, timing engine, converter, FIFO;
//             last the transfer's second step, which may come twice.
//     arm     The FIFO is emptied before anything can fill it, the transfer is ready before the FIFO asks for
//             it, and the timing engine comes last: from then on samples may come.
//     start   The timing engine alone. The transfers run by themselves, or with each read.
// Disarm and uncommit go the same ways back. A commit copies all settings; what is configured later waits for
// the next one.
#pragma once

#include "source/qvtarvp/ai/tBaseAIImmediateDMATransferPrimitive.h"
#include "source/qvtarvp/ai/tBaseAIImmediateTransferPrimitive.h"
#include "source/qvtarvp/ai/tBaseAIInterruptTransferPrimitive.h"
#include "source/qvtarvp/ai/tBaseAI_DMATransferPrimitive.h"
#include "source/qvtarvp/ai/tBaseAI_WFNSCPrimitive.h"

namespace nQVUJP100 {
class tAISubsystem {
public:
    tAISubsystem(const tAICaps& caps, tDravikBus& bus, const tDeviceInfoRecord& deviceInfo, tStatus2& status);

    bool isComplete() const;
    void configure(const tAISubsystemRuntimeData& given, tStatus2& status);

    // A failed commit or arm takes back the steps that it completed.
    void commit(tStatus2& status);
    void arm(tStatus2& status);
    void start(tStatus2& status);
    void stop(tStatus2& status);
    void disarm(tStatus2& status);
    void uncommit(tStatus2& status);

    // Tasks use them one by one, too. Destroyed from the last to the first.
    tBaseAIScanningFrontEndPrimitive scanningFrontEnd;
    tBaseAI_ADCPrimitive adc;
    tBaseAITimingControllerPrimitive timingController;
    tBaseAI_WFNSCPrimitive wfnscPrimitive;
    tBaseAIDeviceFIFOPrimitive deviceFIFO;
    tBaseAIImmediateTransferPrimitive immediateTransfer;
    tBaseAIImmediateDMATransferPrimitive immediateDMATransfer;
    tBaseAI_DMATransferPrimitive dmaTransfer;
    tBaseAIInterruptTransferPrimitive interruptTransfer;

private:
    tAITransferPartners getPartners(tDravikBus& bus, const tDeviceInfoRecord& deviceInfo);

    tAISubsystemRuntimeData settings;
    i32 transferMechanism = kNoTransfer; // of the committed task, whatever is configured meanwhile
    tDrivenState state = kIdle;          // up to kArmed
};
}
