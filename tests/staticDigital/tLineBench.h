// An opened board with its static digital lines.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/board/board.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/simulation.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvp/dravik/zevra/dio/tDIOSubsystem.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <gtest/gtest.h>

struct tLineBench {
    explicit tLineBench(const tModel& model) : model(model)
    {
        for (const auto& lines : dio.immedDigPrimitives) lines->initializeLines({}, status);
        EXPECT_EQ(status.code, 0);
    }

    u32 read(u32 port, u32 lines = ~0u)
    {
        u32 value = 0;
        EXPECT_EQ(dio.immedDigPrimitives[port]->read(lines, &value, status), 1u);
        return value;
    }

    const tModel model;
    tStatus2 status;
    tSimulatedBoard board{model, blankEEPROM()};
    const std::unique_ptr<iDeviceNode, void (*)(iDeviceNode*)> node{
        nSimulation::addBoard({.key = 1, .productID = model.productID, .model = &board}),
        nSimulation::removeBoard};
    const tDeviceCapabilityRecord& record = *findCapabilityRecord(model.productID, status.code);
    const tGUID device{0x1234, 0, 0, {}};
    nQVUJP100::tDravikBus bus{*node, record, device, status};
    nQVUJRLP100::nDravik::tDravik& chip = bus.getChip();
    nQVUJP100::tDIOSubsystem dio{chip, *record.digital, status};
};
