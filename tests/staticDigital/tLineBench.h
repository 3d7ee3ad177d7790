// An opened board with its static digital lines.
#pragma once

#include "source/qvtarvp/dravik/zevra/dio/tDIOSubsystem.h"
#include "tests/support/tOpenedBoard.h"

// The base opens the board first, so chip, record and status exist when dio is built from them.
struct tLineBench : tOpenedBoard {
    explicit tLineBench(const tModel& model) : tOpenedBoard(model)
    {
        // No states are given here; tests that need power-up levels initialize again with their
        // own.
        for (const auto& lines : dio.immedDigPrimitives) lines->initializeLines({}, status);
        EXPECT_EQ(status.code, 0);
    }

    u32 read(u32 port, u32 lines = ~0u)
    {
        u32 value = 0;
        EXPECT_EQ(dio.immedDigPrimitives[port]->read(lines, &value, status), 1u);
        return value;
    }

    nQVUJP100::tDIOSubsystem dio{chip, *record.digital, status};
};
