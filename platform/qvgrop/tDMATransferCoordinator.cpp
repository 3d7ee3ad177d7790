#include "platform/qvgrop/tDMATransferCoordinator.h"

#include <algorithm>
#include <cstring>

namespace nQVGRODR100 {
namespace {
class tBytes : public nQVHOLQL100::iReadable<u8> { // what the channel brings, as the buffer takes it
public:
    explicit tBytes(const void* bytes) : next(static_cast<const u8*>(bytes)) {}
    u32 read(u8* items, u32 count, tStatus2&) override
    {
        std::memcpy(items, next, count);
        next += count;
        return count;
    }

private:
    const u8* next;
};
}

tDMATransferCoordinator::tDMATransferCoordinator(iBus& bus, tDMAChannel& channel,
                                                 nQVGRORL100::tStreamBuffer& buffer, u32 isOutput)
    : bus(&bus), channel(&channel), buffer(buffer), isOutput(isOutput)
{
}

tDMATransferCoordinator::~tDMATransferCoordinator()
{
    dropped([&](tStatus2& scratch) { stop(scratch); });
}

void tDMATransferCoordinator::setChannel(tDMAChannel& newChannel)
{
    channel = &newChannel;
    bus = &newChannel.getBus();
}

void tDMATransferCoordinator::start(u64 totalBytes, tStatus2& status)
{
    if (status.code < 0) return;
    total = totalBytes;
    done = 0;
    told = false;
    running = allocating(
        status.code, [&] { nSimulation::attachDMAPort(*bus, static_cast<i32>(channel->getNumber()), this); });
}

void tDMATransferCoordinator::stop(tStatus2&)
{
    if (!running) return;
    running = false;
    nSimulation::attachDMAPort(*bus, static_cast<i32>(channel->getNumber()), nullptr);
}

// Callers hold their locks: this must not wait. The board does not notice that only the last sample is
// missing.
u32 tDMATransferCoordinator::endOfTransfer(const tStatus2& reason, tStatus2& status)
{
    constexpr i32 kRanOut = -200016;
    if (isOutput && running && done < total && reason.code == 0) {
        tStatus2 missing;
        missing.code = kRanOut;
        return buffer.endOfTransfer(missing, status);
    }
    return buffer.endOfTransfer(reason, status);
}

void tDMATransferCoordinator::setReader(nQVHOLQL100::iReadable<u8>* newReader, tStatus2&)
{
    reader = newReader;
}

void tDMATransferCoordinator::setDataMovementCompleteObserver(
    iCoordinatorDataMovementCompleteObserver* newObserver, tStatus2&)
{
    observer = newObserver;
}

// What a full buffer does not take waits in the channel, and ends in an overflow of the board. Bytes past the
// total are taken and dropped: the board's driver waits until the FIFO is empty.
u32 tDMATransferCoordinator::store(const void* bytes, u32 count)
{
    if (isOutput) return 0;
    const u32 wanted = capToTotal(count);
    tBytes source(bytes);
    const u32 stored = dropped([&](tStatus2& scratch) { return buffer.writeFrom(&source, wanted, scratch); });
    done += stored;
    return stored < wanted ? stored : count;
}

u32 tDMATransferCoordinator::load(void* bytes, u32 count)
{
    if (!isOutput) return 0;
    const u32 given = dropped(
        [&](tStatus2& scratch) { return buffer.read(static_cast<u8*>(bytes), capToTotal(count), scratch); });
    done += given;
    return given;
}

void tDMATransferCoordinator::moved()
{
    if (!wantsMoved()) return;
    told = true;
    dropped([&](tStatus2& scratch) {
        if (observer) observer->dataMovementComplete(scratch);
    });
    dropped([&](tStatus2& scratch) { channel->tellTransferComplete(scratch); });
}

u32 tDMATransferCoordinator::capToTotal(u32 count) const
{
    return total ? static_cast<u32>(std::min<u64>(count, total - done)) : count;
}
}
