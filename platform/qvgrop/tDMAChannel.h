// DMA channels of a board, and who lends them.
#pragma once

#include "platform/qvbrqp/tGUID.h"
#include "platform/qvbrqp/tObject.h"
#include "platform/qvkwalp/tStatus2.h"

namespace nQVGRODR100 {
class tDMAChannel;
class tVUNDMAReservationStrategy { // lends the DMA channels of one board
public:
    tVUNDMAReservationStrategy(u32 deviceKey, tStatus2&);
    tDMAChannel* reserveChannel(tStatus2&);
    void releaseChannel(tDMAChannel*, tStatus2&);
};
struct tDeviceRegistrar {
    static void registerDevice(const tGUID&, tVUNDMAReservationStrategy*, tStatus2&);
    static void unregisterDevice(const tGUID&, tStatus2&);
    static tVUNDMAReservationStrategy* find(const tGUID&, tStatus2&); // for the tap; unknown: null and -50004
};

class iDMATransferCompleteObserver {
public:
    virtual void onDMATransferComplete(tStatus2&) = 0;
    virtual void observerHook(tStatus2&) {} // never called
};
class tDMAChannel {
public:
    u32 getNumber() const; // 0 to 15
    void addObserver(iDMATransferCompleteObserver*, tStatus2&);
    void removeObserver(iDMATransferCompleteObserver*, tStatus2&);
};
class iDMAChannelSupervisor : public virtual tObject {
public:
    QV_CLASS_ID(iDMAChannelSupervisor, tObject)
public:
    virtual tDMAChannel* getDMAChannel(tStatus2&) = 0;
    virtual u32 getDMAChannelNumber(tStatus2&) = 0;
};
}
