// An opened board whose clocks and triggers a test sets through the primitives.
#pragma once

#include "tests/support/tOpenedBoard.h"

struct tClockBench : testing::Test, tOpenedBoard {
    tClockBench() : tOpenedBoard(kModelQ318) {}
};
