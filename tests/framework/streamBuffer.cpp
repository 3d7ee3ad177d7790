// The ring between a board and a task.
#include "platform/qvgrop/tStreamBuffer.h"
#include "platform/qvvunp/simulation.h"

#include <gtest/gtest.h>

#include <numeric>

using nQVGRORL100::tStreamBuffer;

namespace {
constexpr u64 kMillisecond = 1'000'000;

class tFIFO : public nQVHOLQL100::iReadable<u8>, public nQVHOLQL100::iWriteable<u8> { // counts up, keeps
public:
    u32 read(u8* items, u32 count, tStatus2&) override
    {
        count = std::min(count, available);
        available -= count;
        std::iota(items, items + count, next);
        next += count;
        return count;
    }
    u32 write(const u8* items, u32 count, tStatus2&) override
    {
        taken.insert(taken.end(), items, items + count);
        return count;
    }
    u8 next = 0;
    u32 available = 1000;
    std::vector<u8> taken;
};

class StreamBuffer : public testing::Test {
protected:
    std::vector<u8> read(u32 count)
    {
        std::vector<u8> items(count);
        items.resize(buffer.read(items.data(), count, status));
        return items;
    }
    i32 codeOfWait(u32 count, u32 timeoutMs, u32 expectedBytes)
    {
        tStatus2 outcome;
        EXPECT_EQ(buffer.waitForData(count, timeoutMs, outcome), expectedBytes);
        return outcome.code;
    }

    tStatus2 status;
    tStreamBuffer buffer;
    tFIFO fifo;
};
using tBytes = std::vector<u8>;
}

TEST_F(StreamBuffer, movesBytesAroundTheRing)
{
    buffer.configure(4, 2, 0, 0, status);
    EXPECT_EQ(buffer.writeFrom(&fifo, 6, status), 6u);
    EXPECT_EQ(read(4), (tBytes{0, 1, 2, 3}));
    EXPECT_EQ(buffer.writeFrom(&fifo, 9, status), 6u) << "less room than asked is no error";
    EXPECT_EQ(buffer.readInto(&fifo, 9, status), 8u);
    EXPECT_EQ(fifo.taken, (tBytes{4, 5, 6, 7, 8, 9, 10, 11}));
    fifo.available = 3;
    EXPECT_EQ(buffer.writeFrom(&fifo, 8, status), 3u);
    EXPECT_EQ(read(8), (tBytes{12, 13, 14}));
    EXPECT_EQ(status.code, 0);
}

TEST_F(StreamBuffer, wakesTheReaderWhenEnoughHasCome)
{
    buffer.configure(10, 2, 0, 0, status);
    const u64 start = nSimulation::now();
    for (u64 i = 1; i <= 5; ++i)
        nSimulation::schedule(start + i * kMillisecond, [this] { buffer.writeFrom(&fifo, 3, status); });
    EXPECT_EQ(codeOfWait(8, 1000, 8), 0);
    EXPECT_EQ(nSimulation::now(), start + 3 * kMillisecond);
    EXPECT_EQ(codeOfWait(20, 7, 14), -200474) << "whole sample aggregates only";
    EXPECT_EQ(nSimulation::now(), start + 10 * kMillisecond);
    EXPECT_EQ(codeOfWait(20, 0, 14), -200474);
}

TEST_F(StreamBuffer, wakesTheWriterWhenThereIsRoom)
{
    buffer.configure(4, 2, 0, 0, status);
    buffer.write(tBytes(8).data(), 8, status);
    const u64 start = nSimulation::now();
    for (u64 i = 1; i <= 3; ++i)
        nSimulation::schedule(start + i * kMillisecond, [this] { buffer.readInto(&fifo, 2, status); });
    EXPECT_EQ(buffer.waitForSpace(4, 1000, status), 4u);
    EXPECT_EQ(nSimulation::now(), start + 2 * kMillisecond);
    EXPECT_EQ(buffer.waitForSpace(8, 5, status), 6u);
    EXPECT_EQ(status.code, -200474);

    status.clear();
    buffer.write(tBytes(8).data(), 8, status);
    buffer.endOfTransfer({}, status);
    EXPECT_EQ(buffer.waitForSpace(2, 5, status), 0u);
    EXPECT_EQ(status.code, -200288);

    status.clear();
    buffer.restart();
    buffer.readInto(&fifo, 4, status);
    tStatus2 ranDry;
    ranDry.code = -200016;
    buffer.endOfTransfer(ranDry, status);
    EXPECT_EQ(buffer.waitForSpace(2, 5, status), 0u) << "there is room, but nobody takes the data";
    EXPECT_EQ(status.code, -200016);
    status.clear();
    buffer.restart();
    EXPECT_EQ(buffer.waitForSpace(2, 5, status), 2u);
}

TEST_F(StreamBuffer, replacesTheOldestUnreadSamples)
{
    buffer.configure(4, 2, 0, 1, status);
    EXPECT_EQ(buffer.writeFrom(&fifo, 8, status), 8u);
    EXPECT_EQ(read(2), (tBytes{0, 1}));
    EXPECT_EQ(buffer.writeFrom(&fifo, 5, status), 5u); // 5 to 7 are left of the old ones, 5 without its half
    EXPECT_EQ(codeOfWait(8, 0, 6), -200474);
    EXPECT_EQ(read(6), (tBytes{6, 7, 8, 9, 10, 11}));
}

TEST_F(StreamBuffer, repeatsOutputData)
{
    buffer.configure(8, 1, 0, 1, status);
    const tBytes data{1, 2, 3};
    buffer.write(data.data(), 3, status);
    EXPECT_EQ(buffer.readInto(&fifo, 2, status) + buffer.readInto(&fifo, 3, status), 5u);
    EXPECT_EQ(fifo.taken, (tBytes{1, 2, 3, 1, 2}));
    EXPECT_EQ(buffer.waitForSpace(8, 0, status), 8u) << "a write never waits";
    buffer.restart();
    EXPECT_EQ(read(3), data);
    buffer.restart();
    buffer.write(tBytes{4}.data(), 1, status);
    buffer.write(tBytes{5}.data(), 1, status);
    EXPECT_EQ(read(3), (tBytes{4, 5})) << "the next run has its own data";
    EXPECT_EQ(status.code, 0);
}

TEST_F(StreamBuffer, replacesRepeatedDataWhereTheyStand)
{
    buffer.configure(4, 1, 0, 1, status);
    buffer.write(tBytes{1, 2, 3, 4}.data(), 4, status);
    buffer.readInto(&fifo, 1, status);
    buffer.write(tBytes{5, 6}.data(), 2, status); // during the first pass
    buffer.readInto(&fifo, 4, status);
    buffer.readInto(&fifo, 3, status);
    EXPECT_EQ(fifo.taken, (tBytes{1, 6, 3, 4, 5, 6, 3, 4}));
}

TEST_F(StreamBuffer, keepsForTheNextRunWhatWasWrittenAfterTheLast)
{
    buffer.configure(6, 1, 0, 0, status);
    for (const bool hasEnded : {true, false}) {
        buffer.write(tBytes{1, 2, 3}.data(), 3, status);
        buffer.readInto(&fifo, 1, status);
        if (hasEnded) buffer.endOfTransfer({}, status);
        buffer.write(tBytes{4, 5}.data(), 2, status);
        buffer.restart();
        EXPECT_EQ(read(6), hasEnded ? (tBytes{4, 5}) : tBytes{});
    }
}

TEST_F(StreamBuffer, tellsTheEndOnceAndGivesTheReasonAfterTheLastSample)
{
    tStatus2 overflow, late, done;
    overflow.code = -200010;
    late.code = -200019;
    nQVDOSK110::tSoftwareActionStream actions;
    actions.registerEvent(1, status);
    buffer.setSoftwareActions(&actions);
    buffer.configure(4, 1, 0, 0, status);
    buffer.writeFrom(&fifo, 2, status);
    nSimulation::schedule(nSimulation::now() + kMillisecond, [&] {
        buffer.endOfTransfer(overflow, status);
        buffer.endOfTransfer(late, status);
    });
    EXPECT_EQ(codeOfWait(4, 1000, 2), 0);
    EXPECT_EQ(read(4).size(), 2u);
    EXPECT_EQ(codeOfWait(4, 1000, 0), -200010);
    EXPECT_EQ(actions.waitUntilDone(0, done), 1u);
    EXPECT_EQ(done.code, -200010);

    actions.reset(); // a finite input ends with its total
    buffer.configure(4, 1, 3, 0, status);
    buffer.writeFrom(&fifo, 3, status);
    done.clear();
    EXPECT_EQ(actions.waitUntilDone(0, done), 1u);
    EXPECT_EQ(done.code, 0);
    EXPECT_EQ(codeOfWait(4, 1000, 3), 0);
    read(3);
    EXPECT_EQ(codeOfWait(4, 1000, 0), -200278);
    EXPECT_EQ(status.code, 0);
}
