// What a driver builds for its board: the device object, the resources that tasks reserve, and its routes.
//
//     tDriverBoard board(deviceGUID, deviceInfo, reservationCount);
//     board.create(status);
//     board.registerResources(pool, status); // now the framework knows them
//     ...
//     pool.removeResource(tGUIDIdentifier(deviceGUID), status);
//     board.unregisterRoutes(status);        // now it may be deleted
//
// tDriverBoard.cpp lists the resources; their names and numbers are those under which supervisors ask.
#pragma once

#include "platform/qvgrop/tDMAChannel.h"
#include "platform/qvvoskp/tResourcePool.h"
#include "source/qvtarvp/dravik/zevra/tZevraDevice.h"
#include "source/qvtarvr/dravik/dio/tDravikPFIDigReserver.h"
#include "source/qvtarvr/dravik/routables.h"
#include "source/qvtarvr/dravik/tDravikYTRCompositeContainer.h"
#include "source/qvtarvr/dravik/zevra/iZevraRoutableRegistrar.h"
#include "source/qvtarvr/resourcePools.h"

namespace nQVLUD000 {
class iProgPowerupPrim;
}

namespace nQVUJP100 {
class tBaseAO_DACPrimitive;
}

namespace nQVUJR100 {
class tChangeDetectionPrimitive;

class tDriverBoard {
public:
    tDriverBoard(const tGUID& deviceGUID, const nQVUJP100::tDeviceInfoRecord& deviceInfo,
                 tSyncAtomicU32& reservationCount);
    ~tDriverBoard();
    tDriverBoard(const tDriverBoard&) = delete;
    tDriverBoard& operator=(const tDriverBoard&) = delete;

    void create(tStatus2& status); // after an error there is what was made before it
    bool isComplete() const { return complete; }

    void registerResources(nQVDOSK100::tResourcePool& pool, tStatus2& status);
    void unregisterRoutes(); // and the DMA channels; also after a registration that failed half way
    iZevraRoutableRegistrar* getRegistrar() const { return registrar.get(); } // null: no routes

    // Puts the digital lines into the states that the EEPROM keeps for the power-up.
    void applyPowerupStates(tStatus2& status);

private:
    struct tResource {
        std::string name;
        i32 index;
        std::unique_ptr<iLeafResourcePool> pool;
    };

    // The steps of create.
    void createDevice(tStatus2& status);
    void createRoutables(tStatus2& status);
    void lendAnalogInput(tStatus2& status);
    void lendAnalogOutput(tStatus2& status);
    nQVUJP100::tBaseAO_DACPrimitive* getDAC(u32 channel) const; // null: no such output
    void createChangeDetection(tStatus2& status);
    void lendCounters(tStatus2& status);
    void lendClockedDigital(tStatus2&);
    void lendStaticDigital(tStatus2& status);
    void lendLineFilters(tStatus2& status);
    void lendPowerupStates(tStatus2& status);
    void lendCalibration(tStatus2& status);

    void initializeLines(tStatus2& status);
    void registerRoutes(tStatus2& status);

    template <class Pool, class... Arguments>
    void enter(const char* name, i32 index, Arguments&&... arguments);
    template <class Pool, class Resource> void lendFrom(const char* name, i32 index, Resource* resource);
    template <class Resource> void lend(const char* name, Resource* resource, i32 index = 0);
    void lendPort(const char* name, i32 index, nQVFIP100::iImmedDigPrim* lines, tStatus2& status);

    const tGUID deviceGUID;
    const nQVUJP100::tDeviceInfoRecord& deviceInfo;
    tSyncAtomicU32& reservationCount;
    bool complete = false;

    // Destroyed from the last to the first: each may use those above it.
    std::unique_ptr<nQVUJP100::tZevraDevice> device;
    std::unique_ptr<nQVGRODR100::tVUNDMAReservationStrategy> dmaReservationStrategy;
    std::unique_ptr<iZevraRoutableRegistrar> registrar;
    std::unique_ptr<tDravikRoutable> boardRoutable;
    std::unique_ptr<iRoutableResource> pllRoutable, aiRoutable, aoRoutable, counterRoutable;
    std::unique_ptr<tDravikYTRCompositeContainer> counters;
    std::unique_ptr<tChangeDetectionPrimitive> changeDetection;
    std::unique_ptr<nQVLUD000::iProgPowerupPrim> powerupPrimitive;
    tDravikFrontConnectorDigReserver frontConnectorReserver;
    tDravikPFIDigReserver pfiReserver;
    std::array<tPortReservationStrategy, 2> portStrategies;
    std::vector<std::unique_ptr<iLeafResourcePool>> portPools;
    std::vector<tResource> resources;
};
}
