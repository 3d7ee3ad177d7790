// A simulated board, opened as the driver opens it. Benches derive from it and add the parts that they test:
//
//     struct tClockBench : tOpenedBoard {
//         tClockBench() : tOpenedBoard(kModelQ318) {}
//         tDravikFREQOUTPrimitive output{chip, info};
//     };
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/board/board.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/simulation.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvp/tDeviceInfoPrimitive.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "tests/support/tSimulatedTime.h"

#include <memory>

// Puts a simulated board into the simulation's device tree, looks up its capability record and
// opens a bus on it, whose chip the benches use. The fields are initialised in the order of their
// declaration and each builds on earlier ones, so that order has to stay.
struct tOpenedBoard : tSimulatedTime {
    static constexpr u32 kKey = 5;

    // The model has to be one that findCapabilityRecord() knows, as its result is dereferenced at
    // once.
    explicit tOpenedBoard(const tModel& model, std::shared_ptr<tEEPROMBytes> eeprom = blankEEPROM())
        : board(model, std::move(eeprom)),
          node(nSimulation::addBoard({.key = kKey,
                                      .productID = model.productID,
                                      .dmaChannelCount = model.dmaChannels,
                                      .model = &board}),
               nSimulation::removeBoard),
          record(*findCapabilityRecord(model.productID, status.code)),
          bus(*node, record, device, status)
    {
        EXPECT_EQ(status.code, 0);
    }

    // Comes first because the record's lookup and the bus both report into it.
    tStatus2 status;
    const tGUID device{1, 2, 3, 4};
    tSimulatedBoard board;
    // Declared after the board, so it is removed from the tree before the board is destroyed.
    const std::unique_ptr<iDeviceNode, void (*)(iDeviceNode*)> node;
    const tDeviceCapabilityRecord& record;
    const nQVUJP100::tDeviceInfoRecord info{&device, kKey, node.get(), false, &record};
    nQVUJP100::tDravikBus bus;
    nQVUJRLP100::nDravik::tDravik& chip = bus.getChip();
};
