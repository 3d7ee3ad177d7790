// A user's task on digital lines. Its data are raw: bit 3 of a scan is line 3 of the port, and the data of
// the PFI lines stand behind those of port 0.
//
//     tLinesTask task(u"Dev1/port0/line3", kDigitalOutputChannel);
//     task.put({8});
//     EXPECT_EQ(board.getLines(), 8u);
#pragma once

#include "platform/qvbevfp/attributeIDs.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tUserTask.h"

#include <cstring>

using namespace nQVBEVA100;

using tNames = std::vector<tWString>;

struct tLinesTask : tUserTask {
    tLinesTask(const tWString& lines, i32 channelType, u32 scanBytes = 1)
        : tUserTask(lines, channelType), scanBytes(scanBytes)
    {
    }

    std::vector<u32> get(u32 scans, u32 timeoutMs = 1000)
    {
        std::vector<u8> bytes(std::size_t{scans} * scanBytes);
        status.clear();
        std::vector<u32> levels(task.read(bytes.data(), scans, timeoutMs, status));
        for (std::size_t scan = 0; scan < levels.size(); ++scan)
            std::memcpy(&levels[scan], &bytes[scan * scanBytes], scanBytes);
        return levels;
    }
    u32 put(const std::vector<u32>& levels, u32 timeoutMs = 1000) // scans written
    {
        std::vector<u8> bytes(levels.size() * scanBytes);
        for (std::size_t scan = 0; scan < levels.size(); ++scan)
            std::memcpy(&bytes[scan * scanBytes], &levels[scan], scanBytes);
        status.clear();
        return task.write(bytes.data(), static_cast<u32>(levels.size()), timeoutMs, status);
    }
    void expectGood(i32 code) { EXPECT_GE(code, 0) << report(); }

    const u32 scanBytes; // up to 4
};
