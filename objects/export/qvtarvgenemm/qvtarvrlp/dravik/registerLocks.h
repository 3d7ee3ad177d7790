// Locks of the registers that several hardware functions share. Hold one while you change such a register:
// from the first change of its soft copy to the flush. Several are taken in ascending order (tRegisterScope).
#pragma once

#include "includes/regmapsupport/tRegister.h"

namespace nQVUJRLP100::nDravik {

enum tLock : u8 {
    kAILock = 1,             // analog-input engine
    kAIOutputLock,           // aiOutputControl
    kAOLock,                 // analog-output counters and channels
    kAOTimingLock,           // clocks and pause of the outputs, DMA requests
    kAOTriggerLock,          // aoTrigger
    kCDILock,                // clocked digital input
    kCDOLock,                // clocked digital output
    kPortLock,               // port and PFI levels, port directions
    kInterruptLock,          // interrupt enables and acknowledges
    kAnalogTriggerLock,      // analogTrigger
    kClockLock,              // frequency output and PLL
    kTriggerBusLock,         // trigger-bus routes
    kConfigurationLock,      // configurationCommand
    kPFILock,                // PFI directions and routes, line filters
    kSignalConditioningLock, // signalConditioningOutputs
    kAIScanListLock,         // aiScanListCommand
    kAIFIFOLock,             // aiFIFOCommand
    kAOFIFOLock,             // aoFIFOCommand
    kAnalogDMALock,          // analogDMA
    kCounterDMALock,         // counterDMA
    kCorrelatedDMALock,      // correlatedDMA
    kStaticAILock,           // staticAIControl
    kLockCount = kStaticAILock,
};

}
