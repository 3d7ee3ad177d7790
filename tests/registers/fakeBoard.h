// A board that keeps a log of its register writes and answers every read with the same word.
#pragma once

#include "platform/bus/iBoardModel.h"
#include "platform/qvvunp/iDeviceTree.h"

#include <ostream>
#include <utility>
#include <vector>

struct tWrite {
    u32 offset, width, value;
    bool operator==(const tWrite&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const tWrite& write)
    {
        // The stream is set back to decimal at the end, because hex would otherwise stick to
        // whatever the caller prints next. A 16-bit write of 0x4C2 to 0x118 prints as 0x118:16 =
        // 0x4c2.
        return out << std::hex << "0x" << write.offset << ":" << std::dec << write.width << std::hex
                   << " = 0x" << write.value << std::dec;
    }
};
using tWrites = std::vector<tWrite>;

struct tFakeBoard : iBoardModel {
    static constexpr u32 kKey = 7;

    // The node refers to this very object, so the destructor has to remove it before the memory
    // goes.
    tFakeBoard() : node(nSimulation::addBoard({.key = kKey, .model = this})) {}
    ~tFakeBoard() override { nSimulation::removeBoard(node); }

    u32 read(tBusSpace, u32, u32) override
    {
        ++reads;
        return answer;
    }
    void write(tBusSpace, u32 offset, u32 width, u32 value) override
    {
        log.push_back({offset, width, value});
    }
    bool isInterruptAsserted() override { return interrupt; }
    u32 getDMARequest(i32) override { return 0; }
    u32 readDMA(i32, void*, u32) override { return 0; }
    u32 writeDMA(i32, const void*, u32) override { return 0; }

    // Empties the log as it returns it, so a check sees just the writes since the last call.
    tWrites takeLog() { return std::exchange(log, {}); }

    iDeviceNode* node;
    tWrites log;
    u32 answer = 0, reads = 0;
    bool interrupt = false;
};
