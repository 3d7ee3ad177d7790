// Interrupts and DMA of the counters.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVYTR100 {
class tCtrPair;
class tYTRCtrHelper;
class tYTRCtrInterruptDispatcher;
class iYTRCtrInterruptTap { // the library asks nothing of it
public:
    virtual ~iYTRCtrInterruptTap() = default;
};
}
namespace nQVYTRR100 {
class iYTRDMATap {
public:
    virtual ~iYTRDMATap() = default;
    virtual void attachDMAChannel(u32 channel, u32 counter, tStatus2&) = 0;
    virtual void detachDMAChannel(u32 channel, u32 counter, tStatus2&) = 0;
    virtual void enableDMA(u32 counter, tStatus2&) = 0;
    virtual void disableDMA(u32 counter, tStatus2&) = 0;
};
}
