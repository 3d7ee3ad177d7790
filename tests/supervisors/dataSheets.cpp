// Commands to the data sheet of a sensor: what reaches the communicator, and blocks that are too small.
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "platform/qvvoskp/tResourcePool.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/resourcePools.h"
#include "source/qvtarvr/teds/tTEDSSupervisor.h"
#include "tests/support/tTask.h"

#include <gtest/gtest.h>

using namespace nQVUJR100;
using nQVDOSK100::tFixedSizeControlParameterBlock;

namespace {
// Writes down its calls, and fills what is read with the letter r.
struct tCommunicator : nQVUJP100::iTEDSCommunicator {
    // Each call overwrites the last one, so a test sees only the latest. That is enough to notice
    // an undo: a start that was taken back would leave "stop" here.
    void commit(tStatus2&) override { call = "commit"; }
    void arm(tStatus2&) override { call = "arm"; }
    void start(tStatus2&) override { call = "start"; }
    void stop(tStatus2&) override { call = "stop"; }
    void disarm(tStatus2&) override { call = "disarm"; }
    void uncommit(tStatus2&) override { call = "uncommit"; }
    void cancel(tStatus2&) override { call = "cancel"; }
    void readBytes(u32 a, u32 count, u32 c, u8* bytes, tStatus2&) override
    {
        // The count is not written down; it shows only in how many bytes get filled.
        call = "read " + std::to_string(a) + " " + std::to_string(c);
        std::fill_n(bytes, count, 'r');
    }
    void writeBytes(u32 a, u32 count, u32 c, const u8* bytes, tStatus2&) override
    {
        // The bytes come without a terminating zero, so the string is built from pointer and
        // count.
        call = "write " + std::to_string(a) + " " + std::to_string(c) + " " +
               std::string(reinterpret_cast<const char*>(bytes), count);
    }
    void readEightBytesA(u32 x, u8* bytes, tStatus2&) override { readEight("A ", x, bytes); }
    void readEightBytesB(u32 x, u8* bytes, tStatus2&) override { readEight("B ", x, bytes); }
    void readEight(const char* name, u32 x, u8* bytes)
    {
        call = name + std::to_string(x);
        std::fill_n(bytes, 8, 'r');
    }
    void writeEightBytes(u32 x, const u8* bytes, tStatus2&) override
    {
        call = "eight " + std::to_string(x) + " " + std::string(reinterpret_cast<const char*>(bytes), 8);
    }
    u32 readValue(u32 x, tStatus2&) override
    {
        call = "value " + std::to_string(x);
        // The low byte of the number is the same letter that the byte reads fill in, so one check
        // of the output's first byte serves all reads.
        return 'r';
    }
    std::string call;
};

TEST(DataSheet, CommandsReachTheCommunicator)
{
    using tSelf = tTEDSSupervisor;
    // One command with its input, the size of the output block and what is expected. Rows that
    // leave out error and line expect success, for which both are 0.
    struct tCase {
        u32 code;
        std::vector<u32> arguments;
        std::string_view data; // after the arguments
        // With 0 no output block is passed at all, which is a different case from one that is too
        // small: the first gives -50004, the second -50150.
        u32 outSize;
        std::string_view call;
        i32 error = 0;
        u32 line = 0;
    };
    // Added in 32 bits to the 12 bytes of three arguments, this count wraps around to 11, which
    // would seem to fit a block of 16 bytes. The row that uses it expects the same error as for
    // data that is one byte short.
    constexpr u32 kHuge = 0xFFFFFFFF;
    // clang-format off
    const tCase cases[] = {
        {tSelf::kReadBytes,       {7, 4, 9},     "",         4, "read 7 9"},
        {tSelf::kReadBytes,       {7, 4, 9},     "",         3, "",                 -50150, 202},
        {tSelf::kReadBytes,       {7, 4},        "",         4, "",                 -50150, 47},
        {tSelf::kReadBytes,       {7, 4},        "",         0, "",                 -50004, 29},
        {tSelf::kWriteBytes,      {7, 4, 9},     "abcd",     0, "write 7 9 abcd"},
        {tSelf::kWriteBytes,      {7, 4, 9},     "abc",      0, "",                 -50150, 223},
        {tSelf::kWriteBytes,      {7, kHuge, 9}, "abcd",     0, "",                 -50150, 223},
        {tSelf::kReadEightBytesA, {7},           "",         8, "A 7"},
        {tSelf::kReadEightBytesA, {7},           "",         7, "",                 -50150, 248},
        {tSelf::kReadEightBytesB, {7},           "",         8, "B 7"},
        {tSelf::kReadEightBytesB, {7},           "",         7, "",                 -50150, 269},
        {tSelf::kWriteEightBytes, {7},           "abcdefgh", 0, "eight 7 abcdefgh"},
        {tSelf::kWriteEightBytes, {7},           "abcdefg",  0, "",                 -50150, 289},
        {tSelf::kReadValue,       {7},           "",         4, "value 7"},
        {tSelf::kReadValue,       {7},           "",         0, "",                 -50004, 29},
        {nQVDOSK100::kCommit,     {},            "",         0, "commit"},
        {nQVDOSK100::kUncommit,   {},            "",         0, "uncommit"},
        {nQVDOSK100::kStart,      {},            "",         0, "start",            -50256, 315}, // and not undone
        {99,                      {},            "",         0, "",                 -50256, 315},
    };
    // clang-format on
    tTask task;
    tTEDSSettings settings;
    settings.identifier = {{}, nPrimitiveName::TEDSCommunicator, 0};
    const u32 id = task.add(settings, "nQVUJR100::tTEDSSupervisor");
    auto& supervisor = task.find<iPrimitiveSupervisor>(id);
    tStatus2 status;
    // The pool is not added yet and the task not deployed, so there is no communicator: the cancel
    // has to do without one, and commit answers -50004.
    supervisor.requestCancel(status);
    supervisor.control(nQVDOSK100::kCommit, nullptr, nullptr, status);
    EXPECT_EQ(status.code, -50004);
    EXPECT_EQ(status.getLine(), 166u);

    tCommunicator communicator;
    // The pool points to the communicator and is itself registered by address. Both are destroyed
    // before the task, which was declared earlier, so the task must be ended and the pool removed
    // while they still exist.
    tSingularResourcePool<nQVUJP100::iTEDSCommunicator*> lent(&communicator);
    auto& pool = *nQVDOSK100::tResourcePool::instance(task.status);
    pool.addResource(settings.identifier, &lent, task.status);
    task.deploy();
    for (const tCase& each : cases) {
        SCOPED_TRACE(testing::Message() << each.code << ' ' << each.data << ' ' << each.outSize);
        // The block has exactly the size of its contents: three arguments and "abcd" make 16
        // bytes. A row with a missing argument or byte is therefore really too short, with no
        // spare room to hide it.
        tFixedSizeControlParameterBlock in(static_cast<u32>(4 * each.arguments.size() + each.data.size()));
        tFixedSizeControlParameterBlock out(each.outSize);
        // Errors are expected in many rows, and one left over would spoil the next.
        status.clear();
        for (const u32 argument : each.arguments) in.writeU32(argument, status);
        for (const char byte : each.data) in.writeU8(static_cast<u8>(byte), status);
        communicator.call.clear();
        // For kReadBytes with two arguments, the missing output block is reported before the short
        // input: -50004 without a block, -50150 with one of four bytes.
        supervisor.control(each.code, &in, each.outSize ? &out : nullptr, status);
        EXPECT_EQ(status.code, each.error);
        EXPECT_EQ(status.getLine(), each.line);
        EXPECT_EQ(communicator.call, each.call);
        // After an error nothing has been read, so there is no letter to look for.
        if (each.outSize && !each.error) {
            EXPECT_EQ(*out.getBufferPtr(), 'r');
        }
    }
    // With the communicator in place, the same request that had nobody to reach at the start now
    // arrives as a cancel.
    supervisor.requestCancel(task.status);
    EXPECT_EQ(communicator.call, "cancel");
    task.end();
    pool.removeResource(settings.identifier, task.status);
    EXPECT_EQ(task.status.code, 0);
}
}
