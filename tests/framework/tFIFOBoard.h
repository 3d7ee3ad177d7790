// A board that is one FIFO behind a DMA channel. Its converter is the test.
#pragma once

#include "platform/bus/iBoardModel.h"
#include "platform/qvgrop/tDMAChannel.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/simulation.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <deque>

inline constexpr tGUID kDevice{{7, 7, 7, 7}};
inline constexpr u64 kMillisecond = 1'000'000;

class tFIFOBoard : public iBoardModel {
public:
    tFIFOBoard()
    {
        nSimulation::tBoard record;
        record.key = kDeviceKey;
        record.model = this;
        node = nSimulation::addBoard(record);
        nQVGRODR100::tDeviceRegistrar::registerDevice(kDevice, &channels, status);
    }
    virtual ~tFIFOBoard()
    {
        nQVGRODR100::tDeviceRegistrar::unregisterDevice(kDevice, status);
        nSimulation::removeBoard(node);
        EXPECT_EQ(status.code, 0);
    }

    u32 read(tBusSpace, u32, u32) override { return 0; }
    void write(tBusSpace, u32, u32, u32) override {}
    bool isInterruptAsserted() override { return false; }
    u32 getDMARequest(i32) override
    {
        return static_cast<u32>(isOutput ? kDepth - fifo.size() : fifo.size());
    }
    u32 readDMA(i32, void* data, u32 byteCount) override
    {
        if (isOutput) return 0;
        byteCount = std::min<u32>(byteCount, fifo.size());
        std::copy_n(fifo.begin(), byteCount, static_cast<u8*>(data));
        fifo.erase(fifo.begin(), fifo.begin() + byteCount);
        return byteCount;
    }
    u32 writeDMA(i32, const void* data, u32 byteCount) override
    {
        byteCount = std::min<u32>(byteCount, kDepth - fifo.size());
        fifo.insert(fifo.end(), static_cast<const u8*>(data), static_cast<const u8*>(data) + byteCount);
        return byteCount;
    }

    void convert(u32 count) // input: ascending bytes
    {
        while (count--) fifo.push_back(next++);
    }
    void convertEveryMillisecond(u32 bytes, u32 times)
    {
        for (u32 i = 1; i <= times; ++i)
            nSimulation::schedule(nSimulation::now() + i * kMillisecond, [=, this] { convert(bytes); });
    }

    static constexpr u32 kDepth = 16;
    bool isOutput = false;
    std::deque<u8> fifo;
    u8 next = 0;

private:
    static constexpr u32 kDeviceKey = 77;
    tStatus2 status;
    iDeviceNode* node;

public:
    nQVGRODR100::tVUNDMAReservationStrategy channels{kDeviceKey, status};
};
