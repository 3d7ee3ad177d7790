// DMA channels of a board, and who lends them.
#pragma once

#include "platform/bus/iBus.h"
#include "platform/qvbrqp/tGUID.h"
#include "platform/qvbrqp/tObject.h"
#include "platform/qvkwalp/tStatus2.h"

#include <vector>

class iDeviceNode;

namespace nQVGRODR100 {
class iDMATransferCompleteObserver {
public:
    virtual ~iDMATransferCompleteObserver() = default;
    virtual void onDMATransferComplete(tStatus2&) = 0;
    virtual void observerHook(tStatus2&) {} // never called
};

class tDMAChannel {
public:
    u32 getNumber() const { return number; } // 0 to 15
    iBus& getBus() const { return bus; }
    void addObserver(iDMATransferCompleteObserver*, tStatus2&);
    void removeObserver(iDMATransferCompleteObserver*, tStatus2&);
    void tellTransferComplete(tStatus2&); // deferred thread

private:
    friend class tVUNDMAReservationStrategy;
    tDMAChannel(iBus& bus, u32 number) : bus(bus), number(number) {}

    iBus& bus;
    const u32 number;
    std::vector<iDMATransferCompleteObserver*> observers; // null: a free place
};

class tVUNDMAReservationStrategy { // lends the DMA channels of one board
public:
    tVUNDMAReservationStrategy(u32 deviceKey, tStatus2&);
    tDMAChannel* reserveChannel(tStatus2&);
    void releaseChannel(tDMAChannel*, tStatus2&);

private:
    const u32 deviceKey;
};

struct tDeviceRegistrar { // borrows the strategies
    static void registerDevice(const tGUID&, tVUNDMAReservationStrategy*, tStatus2&);
    static void unregisterDevice(const tGUID&, tStatus2&);
    static tVUNDMAReservationStrategy* find(const tGUID&, tStatus2&); // for the tap; unknown: null and -50004
};

class iDMAChannelSupervisor : public virtual tObject {
public:
    QV_CLASS_ID(iDMAChannelSupervisor, tObject)
    virtual tDMAChannel* getDMAChannel(tStatus2&) = 0;
    virtual u32 getDMAChannelNumber(tStatus2&) = 0;
};
}
