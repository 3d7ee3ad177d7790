// The bus of a board: windows, bus lock, interrupts, DMA channels and their ports.
#include "platform/bus/iBoardModel.h"
#include "platform/bus/iDMAPort.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/thread.h"
#include "platform/qvvunp/time.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>

using namespace nSimulation;

namespace {
struct tAccess {
    tBusSpace space;
    u32 offset, width, value;
    bool operator==(const tAccess&) const = default;
};

// Keeps its writes, answers each read with all its bits in a row, and has one interrupt cause and one FIFO.
struct tFakeBoard : iBoardModel {
    // The answer is the same for each width, so the bus has to cut it: 8 bits leave 0x21, 16 bits
    // leave 0x4321.
    u32 read(tBusSpace space, u32 offset, u32 width) override
    {
        lastRead = {space, offset, width, 0};
        return 0x87654321;
    }
    void write(tBusSpace space, u32 offset, u32 width, u32 value) override
    {
        writes.push_back({space, offset, width, value});
    }
    bool isInterruptAsserted() override { return isLineUp; }
    u32 getDMARequest(i32 channel) override
    {
        // Bytes to fetch and bytes of room go into one number; each test uses just one of the two,
        // so the other adds 0. Only channel 1 ever asks.
        return channel == 1 ? static_cast<u32>(fifo.size()) + room : 0;
    }
    u32 readDMA(i32, void* data, u32 count) override
    {
        // The bus has to fetch in pieces of at most 64 bytes, which the expected FIFO sizes in the
        // input test rest on.
        EXPECT_LE(count, 64u);
        const std::size_t moved = fifo.copy(static_cast<char*>(data), count);
        fifo.erase(0, moved);
        return static_cast<u32>(moved);
    }
    u32 writeDMA(i32, const void* data, u32 count) override
    {
        output.append(static_cast<const char*>(data), count);
        // room is unsigned and isn't checked here, so the caller must keep to what getDMARequest
        // told.
        room -= count;
        return count;
    }

    tAccess lastRead{};
    std::vector<tAccess> writes;
    bool isLineUp = false;
    std::string fifo, output;
    u32 room = 0; // in the output FIFO
};

// Turns a lambda into a resolver. In these tests a primary answers 0 for "not mine", 2 for "dealt
// with" and 1 for "dealt with, and run my secondary".
struct tResolver : iBusInterruptResolver {
    explicit tResolver(std::function<u32()> answer) : answer(std::move(answer)) {}
    u32 resolveInterrupt() override { return answer(); }
    std::function<u32()> answer;
};

struct tOperation : iBusAtomicOperation {
    explicit tOperation(std::function<i32()> body) : body(std::move(body)) {}
    i32 execute() override { return body(); }
    std::function<i32()> body;
};

// Each member needs the ones above it: node points to board, bus comes from node, chip from bus.
// The destructor takes the board out of the tree while the model still exists. Resolvers and ports
// are locals of the tests and die before that, so a test has to unregister or detach them itself.
struct Bus : testing::Test {
    tFakeBoard board;
    iDeviceNode* node = addBoard({.key = 1, .model = &board});
    i32 status = 0;
    iBus& bus = *node->getBus(&status);
    tWindow chip = bus.openWindow(0, 0, 0, 0, &status);

    ~Bus() override { removeBoard(node); }
    // The value read doesn't matter. An access passes time, runs events that are due, moves DMA
    // data and looks at the interrupt line.
    void poll() { bus.read8(chip, 0); }
};

TEST_F(Bus, WindowsShowTheirSpaceFromTheirOffset)
{
    const struct {
        std::function<tWindow(i32*)> open;
        tBusSpace space;
        u32 offset;
        i32 code;
    } cases[] = {
        {[&](i32* code) { return bus.openWindow(0, 0, 0, 0, code); }, tBusSpace::chip, 0, 0},
        {[&](i32* code) { return bus.openWindow(0, 0, 0x100, 196, code); }, tBusSpace::chip, 0x100, 0},
        {[&](i32* code) { return bus.openWindow(1, 3, 0, 0, code); }, tBusSpace::chip, 0, 0},
        {[&](i32* code) { return bus.openWindow(1, 2, 0x600, 0, code); }, tBusSpace::bridge, 0x600, 0},
        {[&](i32* code) { return bus.openWindow(3, 1, 0, 0, code); }, tBusSpace::configuration, 0, 0},
        {[&](i32* code) { return bus.openResource(0x7A616C74, code); }, tBusSpace::bridge, 0, 0},
        {[&](i32* code) { return bus.openWindow(2, 2, 0, 0, code); }, {}, 0, -50150},
        {[&](i32* code) { return bus.openResource(0x7A616C75, code); }, {}, 0, -50300},
    };
    // A failed open must give both the code and a window of 0; the rest of the loop is for windows
    // that opened.
    for (const auto& [open, space, offset, expected] : cases) {
        i32 code = 0;
        tWindow window = open(&code);
        EXPECT_EQ(code, expected);
        EXPECT_EQ(window != 0, expected == 0);
        if (!window) continue;
        board.writes.clear();
        // The extra argument here and in read32 below must not change what reaches the board.
        bus.write8(window, 4, 0xA1, 0x40000000);
        bus.write16(window, 6, 0xA1B2);
        bus.write32(window, 8, 0xA1B2C3D4);
        EXPECT_EQ(board.writes, (std::vector<tAccess>{{space, offset + 4, 8, 0xA1},
                                                      {space, offset + 6, 16, 0xA1B2},
                                                      {space, offset + 8, 32, 0xA1B2C3D4}}));
        EXPECT_EQ(bus.read8(window, 1), 0x21u);
        EXPECT_EQ(bus.read16(window, 2), 0x4321u);
        EXPECT_EQ(bus.read32(window, 4, 0xC0000000), 0x87654321u);
        EXPECT_EQ(board.lastRead, (tAccess{space, offset + 4, 32, 0}));

        // Releasing sets the variable to 0, and releasing 0 again does nothing. The copy keeps the
        // old number, to show that a closed window drops its writes and reads all ones.
        const tWindow stale = window;
        bus.releaseWindow(&window);
        bus.releaseWindow(&window);
        EXPECT_EQ(window, 0u);
        for (const tWindow closed : {window, stale}) {
            bus.write8(closed, 0, 1);
            EXPECT_EQ(bus.read16(closed, 0), 0xFFFFu);
            EXPECT_EQ(board.writes.size(), 3u);
        }
    }
}

TEST_F(Bus, WithoutAModelStaysSilent)
{
    iDeviceNode* silent = addBoard({.key = 2});
    iBus& other = *silent->getBus(&status);
    const tWindow window = other.openWindow(0, 0, 0, 0, &status);
    other.write8(window, 0, 1);
    // An open window with no model behind it reads 0, unlike a closed one.
    EXPECT_EQ(other.read32(window, 0), 0u);
    removeBoard(silent);
}

TEST_F(Bus, ReadSeesTheMomentAtWhichItReturns)
{
    const u64 start = now();
    schedule(start + 250, [&] { board.fifo = "x"; });
    while (board.fifo.empty()) poll();
    // An event due at the very moment a read ends has to run before the read returns; otherwise
    // the loop would need one more read and end later.
    EXPECT_EQ(now(), start + 250);
}

TEST_F(Bus, AtomicOperationsRunOnceAndKeepInterruptsOut)
{
    std::string order;
    tResolver primary([&] {
        EXPECT_TRUE(isAtInterruptLevel());
        order += 'i';
        board.isLineUp = false;
        return 2;
    });
    u32 handle = bus.registerInterrupt(1, 1, &primary, nullptr, &status);
    tOperation inner([&] {
        order += 'b';
        // The line goes up and a register is written while both operations hold the lock. The
        // handler still has to wait until the outer one ends, so 'i' comes after 'c' and not after
        // 'b'.
        board.isLineUp = true;
        bus.write8(chip, 0, 1);
        return 0;
    });
    tOperation outer([&] {
        order += 'a';
        bus.runAtomic(inner, nullptr);
        order += 'c';
        return -5;
    });
    bus.runAtomic(outer, &status);
    EXPECT_EQ(order, "abci");
    EXPECT_EQ(status, -5);
    // The operation runs although the status already holds an error, but its own -5 doesn't
    // replace the earlier -3.
    status = -3;
    bus.runAtomic(outer, &status); // on an error status too
    EXPECT_EQ(order, "abciabci");
    EXPECT_EQ(status, -3);
    bus.unregisterInterrupt(&handle, &status);
    EXPECT_EQ(handle, 0u);
    board.isLineUp = true;
    // The line is up with nobody registered: the order stays at its eight letters and the poll
    // simply returns.
    poll();
    EXPECT_EQ(order.size(), 8u);
}

TEST_F(Bus, AsksPrimariesInOrderUntilTheLineIsDown)
{
    std::string order;
    u32 causes = 0;
    // name and cause are copied since they end with this call; order and causes are shared by all
    // three resolvers.
    const auto handler = [&](char name, u32 cause) {
        return tResolver([&, name, cause] {
            order += name;
            if (!(causes & cause)) return 0;
            causes &= ~cause;
            board.isLineUp = causes != 0;
            return 2;
        });
    };
    tResolver last = handler('z', 1), first = handler('a', 2), second = handler('b', 4);
    // The first argument sets the order, lowest first, and equal ones go by registration. So 'z'
    // is asked last although it was registered first.
    u32 handles[] = {bus.registerInterrupt(0x7FFFFFFF, 1, &last, nullptr, &status),
                     bus.registerInterrupt(0, 1, &first, nullptr, &status),
                     bus.registerInterrupt(0, 1, &second, nullptr, &status)};
    // With 7, 'a' clears 2 and the line stays up, 'b' clears 4, and 'z' clears 1 and lowers it.
    // With 8 all three say no, and the line stays up without an end to the program.
    const struct {
        u32 causes;
        const char* order;
    } cases[] = {{0, ""}, {1, "abz"}, {7, "abz"}, {8, "abz"}};
    for (const auto& [cause, expected] : cases) {
        order.clear();
        causes = cause;
        board.isLineUp = cause != 0;
        bus.write8(chip, 0, 0);
        EXPECT_EQ(order, expected) << cause;
    }
    order.clear();
    poll(); // nobody resolved cause 8, so the next point tries again
    EXPECT_EQ(order, "abz");
    for (u32& handle : handles) bus.unregisterInterrupt(&handle, &status);
}

// With a hundred boards in a process each register access would ask them all.
TEST_F(Bus, OthersAreAskedOnlyWhenTheyMayHaveAnInterrupt)
{
    struct tWatched : tFakeBoard {
        bool isInterruptAsserted() override
        {
            ++questions;
            return isLineUp;
        }
        u32 questions = 0;
    } other;
    iDeviceNode* const otherNode = addBoard({.key = 2, .model = &other});
    iBus& otherBus = *otherNode->getBus(&status);
    tResolver resolver([&] { return other.isLineUp = false, 2; });
    u32 registration = otherBus.registerInterrupt(0, 1, &resolver, nullptr, &status);
    // Gets anything left over from the registration out of the way before the count starts at 0.
    poll();
    other.questions = 0;
    for (int access = 0; access < 100; ++access) poll();
    EXPECT_EQ(other.questions, 0u);

    schedule(now() + 250, [&] { other.isLineUp = true; });
    poll();
    // One read is shorter than 250 ns, so the event hasn't run yet and the other board still isn't
    // asked.
    EXPECT_TRUE(other.questions == 0 && !other.isLineUp);
    poll();
    poll();
    EXPECT_TRUE(other.questions > 0 && !other.isLineUp) << "an event may concern any board";
    // Raised with no event this time, so it's an access to this board itself that must make the
    // bus ask.
    other.isLineUp = true;
    const tWindow otherChip = otherBus.openWindow(0, 0, 0, 0, &status);
    otherBus.read8(otherChip, 0);
    EXPECT_FALSE(other.isLineUp);
    otherBus.unregisterInterrupt(&registration, &status);
    removeBoard(otherNode);
}

TEST_F(Bus, InterruptsReachAThreadThatWaits)
{
    bool isDone = false;
    tResolver primary([&] {
        board.isLineUp = false;
        return 1;
    });
    tResolver secondary([&] {
        isDone = true;
        return 0;
    });
    u32 handle = bus.registerInterrupt(1, 1, &primary, &secondary, &status);
    const u64 start = now();
    schedule(start + 5'000'000, [&] { board.isLineUp = true; });
    // This thread makes no bus access while it waits, so the interrupt has to be delivered by the
    // passing of time alone. The fifth sleep ends at the moment of the interrupt; if the thread
    // woke first, it would sleep once more and end at 6 ms.
    tHostThread waiter([&] {
        while (!isDone) tThreadUtility::sleep(1);
        EXPECT_EQ(now(), start + 5'000'000); // its own deadline, after the interrupt of the same moment
    });
    waiter.join();
    bus.unregisterInterrupt(&handle, &status);
}

TEST_F(Bus, SecondaryPassesRunOnceLaterAndOutsideTheLock)
{
    int passes = 0;
    tResolver primary([&] {
        board.isLineUp = false;
        return 1;
    });
    // Adds to passes before it sleeps, so a pass counts from its start and is then busy for 10 ms.
    tResolver secondary([&] {
        EXPECT_FALSE(isAtInterruptLevel());
        ++passes;
        tThreadUtility::sleep(10);
        return 0;
    });
    u32 handle = bus.registerInterrupt(1, 1, &primary, &secondary, &status);
    // The primary runs within the write and lowers the line at once; only the secondary is put
    // off.
    const auto interrupt = [&] {
        board.isLineUp = true;
        bus.write8(chip, 0, 0);
        EXPECT_FALSE(board.isLineUp);
    };
    // Two requests before the first pass starts are merged into one pass.
    interrupt();
    interrupt();
    EXPECT_EQ(passes, 0);
    settle();
    EXPECT_EQ(passes, 1);
    interrupt(); // while the first pass runs: wants another one
    interrupt();
    // The first pass ends after 10 ms and the second starts there, so it's 5 ms into its sleep
    // when this returns.
    tThreadUtility::sleep(15);
    EXPECT_EQ(passes, 2);

    interrupt(); // queued behind the running pass, and dropped with the registration
    const u64 start = now();
    status = -1;
    bus.unregisterInterrupt(&handle, &status); // waits for the running one, also on an error status
    // The second pass has 5 ms left, which is just how long unregistering takes.
    EXPECT_EQ(now() - start, 5'000'000u);
    tThreadUtility::sleep(30);
    EXPECT_EQ(passes, 2);
}

TEST_F(Bus, ResolversMayUnregisterFromTheirOwnCalls)
{
    u32 primaryHandle = 0, secondaryHandle = 0;
    int calls = 0;
    // Takes itself out while the bus goes through the primaries. It leaves the line up, so the bus
    // must still get on to the next one.
    tResolver primary([&] {
        ++calls;
        bus.unregisterInterrupt(&primaryHandle, nullptr);
        return 1;
    });
    tResolver other([&] {
        board.isLineUp = false;
        return 1;
    });
    // Unregistering normally waits for a running pass. Here the caller is that pass, so waiting
    // would never end.
    tResolver secondary([&] {
        ++calls;
        bus.unregisterInterrupt(&secondaryHandle, nullptr);
        return 0;
    });
    primaryHandle = bus.registerInterrupt(1, 1, &primary, &secondary, &status);
    secondaryHandle = bus.registerInterrupt(2, 1, &other, &secondary, &status);
    board.isLineUp = true;
    poll();
    settle();
    EXPECT_EQ(calls, 2); // each once; the removed registration gets no secondary call
    EXPECT_EQ(secondaryHandle, 0u);
}

TEST_F(Bus, EndsWithAMessageWhenNobodyAcknowledges)
{
    // This style starts the test program anew for the child instead of going on in a plain fork,
    // which matters in a process that may have other threads.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // Claims the interrupt each time but leaves the line up. A line that nobody claims is only
    // tried again later; a claimed one that stays up ends the program.
    tResolver primary([] { return 2; });
    EXPECT_DEATH(
        {
            bus.registerInterrupt(1, 1, &primary, nullptr, &status);
            board.isLineUp = true;
            poll();
        },
        "nobody acknowledges");
}

TEST_F(Bus, GivesOutTheLowestFreeDMAChannel)
{
    for (const i32 expected : {0, 1, 2}) EXPECT_EQ(bus.acquireDMAChannel(&status), expected);
    // There are three channels. Running out gives -1 and an error code, which is reset below so
    // that the next call starts without an error.
    EXPECT_EQ(bus.acquireDMAChannel(&status), -1);
    EXPECT_EQ(status, -50103);
    status = 0;
    bus.releaseDMAChannel(1);
    // Releasing -1, as after a failed acquire, must change nothing.
    bus.releaseDMAChannel(-1);
    EXPECT_EQ(bus.acquireDMAChannel(&status), 1);
}

// The memory side of a DMA channel. store and load run at interrupt level, where data is moved,
// and moved is called later outside it, if wantsMoved says so. store may take less than offered;
// the channel has to keep the rest and offer it first next time.
struct tPort : iDMAPort {
    u32 store(const void* bytes, u32 count) override
    {
        EXPECT_TRUE(isAtInterruptLevel());
        const u32 taken = std::min(count, room);
        received.append(static_cast<const char*>(bytes), taken);
        room -= taken;
        return taken;
    }
    u32 load(void* bytes, u32 count) override
    {
        const std::size_t given = toSend.copy(static_cast<char*>(bytes), count);
        toSend.erase(0, given);
        return static_cast<u32>(given);
    }
    void moved() override
    {
        EXPECT_FALSE(isAtInterruptLevel());
        ++movements;
        if (onMoved) onMoved();
    }
    bool wantsMoved() override { return isInterested; }
    bool isInterested = true;
    std::string received, toSend;
    // Room for input data, unlike the board's room, which is for output.
    u32 room = 0;
    int movements = 0;
    std::function<void()> onMoved;
};

TEST_F(Bus, InputDataWaitsForRoomInItsOrder)
{
    std::string data;
    for (char i = 0; i < 100; ++i) data += i;
    tPort port;
    attachDMAPort(bus, 1, &port);
    board.fifo = data;
    // Round one fetches 64 bytes, the port takes 40 and 24 wait. Round two moves nothing. Round
    // three takes those 24, fetches the last 36 and takes 6, so 70 are in and 30 wait for the last
    // round.
    for (const u32 room : {40u, 0u, 30u, 1000u}) {
        port.room = room;
        poll();
        EXPECT_EQ(port.received, data.substr(0, port.received.size()));
        EXPECT_EQ(board.fifo.size(), port.received.size() < 64 ? 36u : 0u) << room; // at most one piece waits
    }
    EXPECT_EQ(port.received, data);
    settle();
    EXPECT_EQ(port.movements, 3); // none for the round that moved nothing

    port.room = 0; // what waits in the channel is dropped with the port
    board.fifo = "old";
    // Fetches "old" into the channel, where it waits because the port has no room.
    poll();
    attachDMAPort(bus, 1, nullptr);
    tPort next;
    next.room = 100;
    attachDMAPort(bus, 1, &next);
    board.fifo = "new";
    bus.write8(chip, 0, 0);
    EXPECT_EQ(next.received, "new");
    settle();
    EXPECT_EQ(next.movements, 1);
    // Data goes on moving, but the port is no longer told of it.
    next.isInterested = false;
    board.fifo = "newer";
    poll();
    settle();
    EXPECT_EQ(next.received, "newnewer");
    EXPECT_EQ(next.movements, 1);
    next.isInterested = true;
    board.fifo = "newest";
    bus.write8(chip, 0, 0);
    // The queued call must be dropped, as a port may be gone once it's detached.
    attachDMAPort(bus, 1, nullptr); // with its call still queued
    settle();
    EXPECT_EQ(next.movements, 1);
}

TEST_F(Bus, OutputDataFillsTheRoomOfTheBoard)
{
    tPort port;
    port.toSend = std::string(150, 's');
    attachDMAPort(bus, 1, &port);
    // The port has 150 bytes: 100 fill the room now, and the next round sends the last 50 although
    // there is room for 100.
    board.room = 100;
    bus.write8(chip, 0, 0);
    EXPECT_EQ(board.output.size(), 100u);
    board.room = 100;
    bus.write8(chip, 0, 0);
    EXPECT_EQ(board.output.size(), 150u);

    // Detaching waits for a running call.
    bool isRunning = false;
    port.onMoved = [&] {
        isRunning = true;
        tThreadUtility::sleep(3);
        isRunning = false;
    };
    // Returns while the call is in its sleep of 3 ms, so the next line finds it running.
    settle();
    EXPECT_TRUE(isRunning);
    attachDMAPort(bus, 1, nullptr);
    EXPECT_FALSE(isRunning);
    EXPECT_EQ(port.movements, 1);
}
}
