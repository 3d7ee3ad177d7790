// The driver of one board. The framework creates it by name and tells it the board; from then on everybody
// talks to it in control codes:
//
//     driver.initialize(deviceGUID, deviceKey, status);
//     driver.control(tDriver::kBuild, nullptr, nullptr, status); // now tasks find the board's resources
//
// tDriver.cpp knows the board and its suspension, tDriver_control.cpp the codes, tDriverBoard what is built.
#pragma once

#include "platform/qvvoskp/driverInterfaces.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/tSyncAtomicU32.h"
#include "source/qvtarvp/tDeviceInfoPrimitive.h"

#include <memory>

namespace nQVDOSK100 {
class tResourcePool;
}

namespace nQVUJR100 {
class tChildDeviceGUIDList;
class tDriverBoard;

class tDriver final : public nQVVUN170::nDeviceEvents::iObserverConfirmPowerSuspend,
                      public nQVDOSK100::iDriver {
public:
    QV_OBJECT(tDriver, nQVDOSK100::iDriver)
    tDriver();
    ~tDriver() override;

    // Answers go to the output block: 4 bytes, unless it says more.
    enum tControlCode : u32 {
        kBuild = 8,
        kRebuild = 1, // this and the next are refused with -50103 while anybody holds a resource of the board
        kSuspend = 2, // afterwards the framework knows a board without resources
        kResume = 3,
        kReserveRoutes = 5, // twice reserves once, here and below
        kReleaseRoutes = 6,
        kReserveBoard = 0xC, // keeps tasks off the board
        kReleaseBoard = 0xD,

        kGetDeviceKey = 7,
        kGetProductID = 0xB,
        kIsSimulated = 0x13,
        kGetNodeTag = 0x1C,
        kGetZero = 0x20,
        kCountChildDevices = 0x23, // takes a snapshot
        kGetChildDevices = 0x24,   // the GUIDs of the last snapshot, 16 bytes each
        kNothing = 0x25,
    };

    void initialize(const tGUID& device, u32 deviceKey, tStatus2& status) override;
    void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out,
                 tStatus2& status) override;
    u32 confirmPowerSuspend(u32, u32, i32*) override { return reservationCount == 0; }

private:
    // Control codes
    void rebuild(tStatus2& status);
    void suspend(tStatus2& status);
    void resume(tStatus2& status);
    void build(tStatus2& status);
    void reserveRoutes(tStatus2& status);
    void releaseRoutes(tStatus2& status);
    void reserveBoard(tStatus2& status);
    void releaseBoard(tStatus2& status);

    void createBoard(tStatus2& status);
    void unregisterBoard(); // afterwards nobody finds the board, and it can be deleted
    void holdBoard(tStatus2& status);
    void dropHold(tStatus2& status);
    void checkIdle(tStatus2& status) const;
    void addSuspendPlaceholder(tStatus2& status);
    void removeSuspendPlaceholder();
    tDeviceEventRequest getPowerSuspendRequest();
    bool wantsPowerEvents() const;

    tGUID deviceGUID;
    nQVUJP100::tDeviceInfoRecord deviceInfo; // of the board; its primitives use it, too
    u32 productID = 0;
    u32 nodeTag = 0x3F3F3F3F; // "????"
    nQVDOSK100::tResourcePool* resourcePool = nullptr;
    std::unique_ptr<tChildDeviceGUIDList> childDevices;

    // Resources that tasks hold, and control codes that run: zero when the power may go.
    tSyncAtomicU32 reservationCount = 0;

    std::unique_ptr<tDriverBoard> board;                   // null unless built, or just being built
    std::unique_ptr<iLeafResourcePool> suspendPlaceholder; // what the pool has in its place
    bool suspended = false;
    bool hasBuildFailed = false; // there is no board; the next rebuild or resume tries again
    bool deviceReserved = false; // by kReserveBoard
    bool routesReserved = false; // by kReserveRoutes
};
}
