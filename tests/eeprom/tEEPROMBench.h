// A board with its EEPROM, opened as the driver opens it.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/board/board.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "source/qvtarvp/dravik/eeprom/tDravikEEPROM.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvp/eeprom/tEEPROM.h"
#include "source/qvtarvp/eeprom/tPelraCalEEPROMContentMap.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <gtest/gtest.h>

using namespace nQVUJP100;
using namespace nQVUJRLP100::nDravik;

// A simulated board with calibrated content is put into the device tree, and a bus and an EEPROM
// object are opened on it. Tests may change the shared bytes directly, which is as if the chip
// itself had changed. One status runs through a test's steps until takeCode() empties it. Marks
// set in the bridge beforehand let areRegistersReachable() tell whether an access put everything
// back.
struct tEEPROMBench : testing::Test {
    tEEPROMBench()
    {
        // Each register holds its own offset, so two that were restored the wrong way round would
        // be noticed. This comes before the EEPROM object, which may touch them.
        for (const u32 offset : {0xC0, 0xC4, 0xF4}) board.write(tBusSpace::bridge, offset, 32, offset);
        eeprom.emplace(bus->getChip(), tEEPROMWindow{}, false, status);
        EXPECT_EQ(status.code, 0);
        board.clearWrites();
    }
    ~tEEPROMBench() override
    {
        // The object may still have an access open and needs the bus to end it, so it goes first.
        eeprom.reset();
        bus.reset();
        nSimulation::removeBoard(node);
    }

    // The chip answers, and the bridge shows what it showed before.
    bool areRegistersReachable()
    {
        tStatus2 scratch;
        bool isRestored = bus->getChip().refresh(pllStatus, scratch) == 0;
        for (const u32 offset : {0xC0, 0xC4, 0xF4})
            isRestored &= board.read(tBusSpace::bridge, offset, 32) == offset;
        // A register that was never written counts as 0.
        return isRestored && board.lastWrite(0x30, tBusSpace::configuration).value_or(0) == 0;
    }

    // How often the chip was given a byte of the EEPROM.
    auto countByteWrites() const
    {
        return std::ranges::count_if(board.writes, [](const tSimulatedBoard::tWrite& write) {
            return write.space == tBusSpace::chip && write.bits == 8 && write.offset >= 0x400;
        });
    }

    void endAccess()
    {
        // A status of its own, so that an error left in the test's status neither stops the
        // closing nor is lost.
        tStatus2 scratch;
        eeprom->endAccess(scratch);
        EXPECT_EQ(scratch.code, 0);
        EXPECT_TRUE(areRegistersReachable());
    }

    i32 takeCode() // and go on without an error
    {
        const i32 code = status.code;
        status.clear();
        return code;
    }

    std::shared_ptr<tEEPROMBytes> bytes = calibratedEEPROM(kModelQ318);
    tSimulatedBoard board{kModelQ318, bytes};
    iDeviceNode* node = nSimulation::addBoard({.key = 1, .productID = kModelQ318.productID, .model = &board});
    tStatus2 status;
    // Takes status.code, so status has to be declared above it. The bus in turn needs node and
    // record.
    const tDeviceCapabilityRecord& record = *findCapabilityRecord(kModelQ318.productID, status.code);
    std::unique_ptr<tDravikBus> bus = std::make_unique<tDravikBus>(*node, record, tGUID{}, status);
    std::optional<tDravikEEPROM> eeprom;
};
