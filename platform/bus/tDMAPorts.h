// The DMA channels of one board: who has them, and the data that moves through them.
#pragma once

#include "platform/bus/iBoardModel.h"
#include "platform/bus/iDMAPort.h"
#include "platform/bus/tDeferredCall.h"

#include <array>
#include <memory>
#include <vector>

namespace nSimulation {
class tDMAPorts {
public:
    explicit tDMAPorts(u32 channelCount) : channels(channelCount) {}

    i32 acquire(); // the lowest free channel, -1: none
    void release(i32 channel);
    void attach(i32 channel, iDMAPort* port); // null detaches

    // Under the bus lock: moves what can move now.
    void move(iBoardModel& board)
    {
        if (attachedCount) moveAll(board);
    }

private:
    static constexpr u32 kPieceSize = 64;

    struct tPiece { // bytes on their way
        std::array<u8, kPieceSize> bytes;
        u32 count = 0;
        u32 drop(u32 moved);
    };
    struct tChannel {
        bool isTaken = false;
        iDMAPort* port = nullptr;
        std::unique_ptr<tDeferredCall> moved;
        tPiece incoming, outgoing;
    };
    void moveAll(iBoardModel& board);
    static u32 movePiece(iBoardModel& board, i32 number, tChannel& channel, u32 request);

    std::vector<tChannel> channels;
    u32 attachedCount = 0;
};
}
