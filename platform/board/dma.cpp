/*
 * Moves samples between the FIFOs and memory in two ways. Either the bus asks with getDMARequest()
 * how many bytes can move and then calls readDMA() or writeDMA(), or a channel started through the
 * bridge registers stores analog input into linked buffers by itself. The channel selects in the
 * written registers decide which FIFO a channel serves.
 */
#include "platform/board/parts.h"

#include <cstring>

using namespace nBoard;

// By channel selects

bool tDMA::isSelected(u32 channel, u32 reg, u32 lowBit) const
{
    constexpr u8 kCodes[] = {1, 2, 4, 8, 3, 5, 6, 7, 9, 10, 11, 12, 13, 14, 15, 0};
    const u32 code = all.written.get(reg, lowBit, 4);
    // A field of 0 selects no channel; without the first test it would match the last entry of the
    // table. The channel must be below 16.
    return code != 0 && code == kCodes[channel];
}

u32 tSimulatedBoard::getDMARequest(i32 channel)
{
    const tBoardParts& all = *parts_;
    const auto number = static_cast<u32>(channel);
    // A negative channel turns into a huge number and fails here too. A channel that runs a chain
    // asks for nothing, so readDMA() and writeDMA() leave its samples alone.
    if (number >= all.dma.channels.size() || all.dma.channels[number].runs) return 0;

    // The first matching select decides. Results are bytes: five waiting samples are 20 with an
    // 18-bit converter, 10 with a 16-bit one.
    if (all.dma.isSelected(number, kAnalogDMA, 0))
        return all.ai.fifo.getSize() * (all.model.adcBits > 16 ? 4 : 2);
    if (all.dma.isSelected(number, kCorrelatedDMA, 0)) {
        return all.correlated.input.fifo.getSize() * all.model.cdioWidth;
    }
    if (all.dma.isSelected(number, kAnalogDMA, 4))
        return all.written.isSet(kAODMA, 12) ? all.ao.getRoom() * 2 : 0;
    if (all.dma.isSelected(number, kCorrelatedDMA, 4)) {
        return all.correlated.output.fifo.getRoom() * all.model.cdioWidth;
    }
    return 0;
}

u32 tSimulatedBoard::readDMA(i32 channel, void* data, u32 byteCount)
{
    tBoardParts& all = *parts_;
    const u32 available = std::min(byteCount, getDMARequest(channel));
    const auto take = [&](u32 width, auto read) {
        u32 moved = 0;
        // Only whole samples move: 7 bytes at width 4 give one sample. The test of width prevents
        // an endless loop at 0.
        for (; width && moved + width <= available; moved += width) {
            const u32 sample = read();
            std::memcpy(static_cast<u8*>(data) + moved, &sample, width);
        }
        return moved;
    };
    if (available == 0) return 0;
    if (all.dma.isSelected(channel, kAnalogDMA, 0)) {
        return take(all.model.adcBits > 16 ? 4 : 2, [&] { return all.ai.readFIFO(); });
    }
    if (all.dma.isSelected(channel, kCorrelatedDMA, 0)) {
        return take(all.model.cdioWidth, [&] { return all.correlated.input.fifo.pop(); });
    }
    return 0;
}

u32 tSimulatedBoard::writeDMA(i32 channel, const void* data, u32 byteCount)
{
    tBoardParts& all = *parts_;
    const u32 room = std::min(byteCount, getDMARequest(channel));
    const auto give = [&](u32 width, auto write) {
        u32 moved = 0;
        for (; width && moved + width <= room; moved += width) {
            // The copy fills only the low bytes, so the others must start as 0.
            u32 sample = 0;
            std::memcpy(&sample, static_cast<const u8*>(data) + moved, width);
            write(sample);
        }
        return moved;
    };
    if (room == 0) return 0;
    // For an input channel the request counts waiting data, not room, so it must not be written
    // to.
    const bool isInput =
        all.dma.isSelected(channel, kAnalogDMA, 0) || all.dma.isSelected(channel, kCorrelatedDMA, 0);
    if (isInput) return 0;
    if (all.dma.isSelected(channel, kAnalogDMA, 4)) return give(2, [&](u32 sample) { all.ao.write(sample); });
    // Only correlated output is left here, as a channel without a select has no room and returned
    // above.
    return give(all.model.cdioWidth, [&](u32 sample) { all.correlated.output.fifo.push(sample); });
}

// By link chains: each channel walks a circle of buffers in memory on its own.

namespace {
// Copied straight out of memory by store(), so order and size of the fields must stay.
struct tLink {
    u32 byteCount, buffer, next; // bus addresses
};
}

static u8* getMemory(u32 busAddress)
{
    // A bus address is the pointer's own value, so buffers and links must lie in the low 4 GiB.
    return reinterpret_cast<u8*>(static_cast<std::uintptr_t>(busAddress));
}

constexpr u32 kOperation = 0x00, kControl = 0x04, kFirstLink = 0x20, kStatus = 0x3C;

u32 tDMA::readBridge(u32 channel, u32 offset) const
{
    return offset == kStatus ? channels[channel].linkFull << 19 : 0;
}

void tDMA::writeBridge(u32 number, u32 offset, u32 value)
{
    constexpr u32 kReset = 1u << 31, kStart = 1, kStop = 4, kLinkTaken = 32;
    tChannel& channel = channels[number];
    const auto has = [value](u32 bit) { return (value >> bit & 1) != 0; };
    switch (offset) {
    case kOperation:
        // Reset comes first and also forgets the first link, so a start in the same word does not
        // run.
        if (value & kReset) channel = {};
        if (value & kStop) channel.runs = false;
        if (value & kLinkTaken) channel.linkFull = false;
        if (value & kStart) {
            channel.runs = channel.firstLink != 0;
            channel.link = channel.firstLink;
            channel.filled = 0;
        }
        break;
    case kControl:
        if (has(31)) channel.interrupts = true;
        if (has(30)) channel.interrupts = false;
        if (has(19)) channel.linkInterrupts = true;
        if (has(18)) channel.linkInterrupts = false;
        break;
    case kFirstLink: channel.firstLink = value; break;
    }
    chainRuns = std::ranges::any_of(channels, &tChannel::runs);
    updateInterrupt();
    // Samples may have been waiting in the FIFO before the start.
    moveIntoChain();
}

void tDMA::moveIntoChain()
{
    if (!chainRuns) return;
    for (u32 number = 0; number < channels.size(); ++number) {
        if (!channels[number].runs || !isSelected(number, kAnalogDMA, 0)) continue;
        while (!all.ai.fifo.isEmpty()) store(channels[number], all.ai.readFIFO());
    }
}

void tDMA::store(tChannel& channel, u32 sample)
{
    tLink link;
    // The link is read anew for each sample. Its next is followed without a test, so the chain has
    // to be closed.
    std::memcpy(&link, getMemory(channel.link), sizeof link);
    // Takes four bytes whatever the converter's width; a buffer of 4096 bytes holds 1024 samples.
    // The end is tested only afterwards, so byteCount must be a multiple of 4.
    std::memcpy(getMemory(link.buffer) + channel.filled, &sample, sizeof sample);
    channel.filled += sizeof sample;
    if (channel.filled < link.byteCount) return;
    channel.filled = 0;
    channel.link = link.next;
    channel.linkFull = true;
    updateInterrupt();
}

void tDMA::updateInterrupt()
{
    isInterruptPending = std::ranges::any_of(channels, [](const tChannel& each) {
        // Stays pending until kLinkTaken or a reset clears linkFull, or one of the two enables is
        // taken back.
        return each.linkFull && each.interrupts && each.linkInterrupts;
    });
}
