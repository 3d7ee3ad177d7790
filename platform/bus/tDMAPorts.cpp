#include "platform/bus/tDMAPorts.h"

#include <algorithm>
#include <utility>

namespace nSimulation {
i32 tDMAPorts::acquire()
{
    const auto free = std::ranges::find(channels, false, &tChannel::isTaken);
    if (free == channels.end()) return -1;
    free->isTaken = true;
    return static_cast<i32>(free - channels.begin());
}

void tDMAPorts::release(i32 channel)
{
    if (static_cast<u32>(channel) < channels.size()) channels[channel].isTaken = false;
}

void tDMAPorts::attach(i32 number, iDMAPort* port)
{
    if (static_cast<u32>(number) >= channels.size()) return;
    tChannel& channel = channels[number];
    if (channel.port) --attachedCount;
    channel.port = nullptr;
    channel.incoming.count = channel.outgoing.count = 0;
    // The old call is gone, and not running, at the end of this block.
    const auto revoked = std::exchange(channel.moved, nullptr);
    if (!port) return;
    channel.moved = std::make_unique<tDeferredCall>([port] { port->moved(); });
    channel.port = port;
    ++attachedCount;
}

void tDMAPorts::moveAll(iBoardModel& board)
{
    for (u32 number = 0; number < channels.size(); ++number) {
        tChannel& channel = channels[number];
        bool hasMoved = false;
        while (channel.port) {
            const u32 request = board.getDMARequest(static_cast<i32>(number));
            if (request == 0 && channel.incoming.count == 0) break;
            if (!movePiece(board, static_cast<i32>(number), channel, request)) break;
            hasMoved = true;
        }
        if (hasMoved && channel.port && channel.port->wantsMoved()) channel.moved->request();
    }
}

// Bytes moved. What the port did not take keeps the bus from reading more.
u32 tDMAPorts::movePiece(iBoardModel& board, i32 number, tChannel& channel, u32 request)
{
    const u32 size = std::min(request, kPieceSize);
    tPiece &in = channel.incoming, &out = channel.outgoing;
    if (!in.count) in.count = board.readDMA(number, in.bytes.data(), size);
    if (in.count) return in.drop(channel.port->store(in.bytes.data(), in.count));
    if (!out.count) out.count = channel.port->load(out.bytes.data(), size);
    return out.count ? out.drop(board.writeDMA(number, out.bytes.data(), out.count)) : 0;
}

u32 tDMAPorts::tPiece::drop(u32 moved)
{
    moved = std::min(moved, count);
    std::copy(bytes.begin() + moved, bytes.begin() + count, bytes.begin());
    count -= moved;
    return moved;
}
}
