// A simulated board as the framework presents it: it is in the device tree and in the configuration store,
// as "Dev1" unless it has another number, and its driver is loaded.
//
//     tSimulatedDevice device(kModelQ318, guid, status);
//     device.board.setInput(0, 2.5);
//
// The board measures exactly, until `board.faults` says otherwise. Before it goes, destroy or uncommit its
// tasks, and close its calibration sessions.
#pragma once

#include "host/tStoredDevice.h"
#include "platform/board/board.h"
#include "platform/qvbevfp/calibration.h"
#include "platform/qvbrqp/tClassImplementation.h"
#include "platform/qvvoskp/driverInterfaces.h"
#include "platform/qvvoskp/tDriverBroker.h"
#include "platform/qvvunp/iDeviceTree.h"

class tSimulatedDevice {
public:
    tSimulatedDevice(const tModel& model, const tGUID& guid, tStatus2& status,
                     std::shared_ptr<tEEPROMBytes> eeprom = nullptr, // null: calibrated
                     u32 number = 1, u32 kind = 0)
        : board(model, eeprom ? std::move(eeprom) : calibratedEEPROM(model)),
          guid(guid),
          stored(guid, model.productID, getName(number)),
          node(nSimulation::addBoard({.key = number,
                                      .productID = model.productID,
                                      .kind = kind,
                                      .dmaChannelCount = model.dmaChannels,
                                      .model = &board}))
    {
        nQVDOSK120::tDriverBroker::loadDriver(guid, number,
                                              {.driver = "nQVUJR100::tDriver",
                                               .initializer = "nQVUJR100::tDriverInitializer",
                                               .finalizer = "nQVUJR100::tDriverFinalizer",
                                               .client = "nQVUJR100::tDriverClient"},
                                              status);
    }
    ~tSimulatedDevice()
    {
        dropped([&](tStatus2& scratch) { nQVDOSK120::tDriverBroker::unloadDriver(guid, scratch); });
        nSimulation::removeBoard(node);
    }
    tSimulatedDevice(const tSimulatedDevice&) = delete;
    tSimulatedDevice& operator=(const tSimulatedDevice&) = delete;

    // Measures the board's own references, and stores what it finds. Tasks that are created later use it.
    void selfCalibrate(tStatus2& status) const
    {
        using tBroker = nQVSEK100::iCalibrationManagerBroker;
        tObject* const object = nQVDOSK120::tDriverBroker::createDriverClient(guid, status);
        auto* const client = nQVBRQ100::cast<nQVDOSK120::iDriverClient>(object);
        tObject* const found =
            client ? client->getInterface(tBroker::staticGetClass(status.code), status) : nullptr;
        auto* const broker = nQVBRQ100::cast<tBroker>(found);
        auto* const manager = broker ? broker->getCalibrationManager(status) : nullptr;
        if (manager)
            manager->selfCalibrate(status);
        else
            status.code = mergeStatusCode(status.code, -50004);
        merged(status,
               [&](tStatus2& scratch) { nQVDOSK120::tDriverBroker::destroyDriverClient(object, scratch); });
    }

    tSimulatedBoard board;

private:
    static std::u16string getName(u32 number)
    {
        const std::string digits = std::to_string(number);
        return u"Dev" + std::u16string(digits.begin(), digits.end());
    }

    const tGUID guid;
    const tStoredDevice stored;
    iDeviceNode* const node;
};
