// Registers that threads and interrupt handlers share.
#include "tests/registers/fakeBoard.h"

#include "includes/qvhavr/runAtomic.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/thread.h"

#include <gtest/gtest.h>

using namespace nQVUJRLP100::nDravik;
using nSimulation::tHostThread;

namespace {
// Unlike the fixture in registerMap.cpp, this one does not flush the registers or empty the log,
// so the tests look at the last write alone.
struct SharedRegisters : testing::Test {
    tFakeBoard board;
    tStatus2 status;
    iBus* bus = board.node->getBus(&status.code);
    tDravik chip{bus, bus->openWindow(0, 0, 0, 0, &status.code), status};
};

TEST_F(SharedRegisters, ThreadsLoseNoChange)
{
    const auto count = [&] {
        tStatus2 status;
        for (u32 i = 0; i < 10; ++i) {
            // The lock has to span the read, the sleep and the write. Without it both threads
            // could read the same old value during the sleep and one increment would be lost; with
            // it, 2 threads times 10 rounds end at 20.
            tRegisterScope lock(chip, {kAILock}, status);
            const u32 old = chip.get(aiRepeats);
            tThreadUtility::sleep(1);
            chip.write(aiRepeats, old + 1, status);
        }
    };
    tHostThread first(count), second(count);
    first.join();
    second.join();
    EXPECT_EQ(board.log.back(), (tWrite{0x180, 16, 20}));
}

// Two threads switch their sources on and off; the interrupt switches its own off.
TEST_F(SharedRegisters, ThreadsAndInterruptLoseNoChange)
{
    struct tResolver : iBusInterruptResolver {
        explicit tResolver(SharedRegisters& test) : test(test) {}
        u32 resolveInterrupt() override
        {
            test.chip.write(aiInterrupts.errors, 0, test.status);
            test.board.interrupt = false;
            return 2;
        }
        SharedRegisters& test;
    } resolver(*this);
    u32 registration = bus->registerInterrupt(0, 1, &resolver, nullptr, &status.code);
    chip.write(aiInterrupts.errors, 1, status);

    const auto toggle = [&](tField source) {
        tStatus2 status;
        for (u32 i = 0; i < 5; ++i) {
            runAtomic(*bus, status, [&](tStatus2& status) {
                // The interrupt is raised inside the atomic section, before the soft copy is read.
                // If the handler could run between that read and the write below, the old word
                // would switch errors on again.
                if (i == 2) board.interrupt = true;
                const u32 old = chip.get(aiInterrupts);
                chip.refresh(aiStatus, status); // time passes, but the interrupt waits
                chip.write(aiInterrupts, old ^ source.mask(), status);
            });
            tThreadUtility::yield();
        }
    };
    tHostThread first([&] { toggle(aiInterrupts.scanStarted); });
    tHostThread second([&] { toggle(aiInterrupts.scanEnded); });
    first.join();
    second.join();
    // The resolver is a local object, so it is unregistered before it goes out of scope.
    bus->unregisterInterrupt(&registration, &status.code);
    EXPECT_FALSE(board.interrupt);
    // Five toggles, an odd number, leave each source on: 0x08 and 0x10 together are 0x18. The
    // errors bit stays off, as the handler left it.
    EXPECT_EQ(board.log.back(), (tWrite{0x192, 16, 0x18}));
}

TEST_F(SharedRegisters, LocksAreGivenBackAfterAnError)
{
    {
        tRegisterScope locks(chip, {kPFILock, kAOLock}, status);
        // The error appears while the locks are held. The destructor must give them back all the
        // same.
        status.code = -1;
    }
    // This scope is still alive while the thread below runs. If it held kAOLock, the join would
    // not return.
    tRegisterScope nothing(chip, {kAOLock}, status); // on the error status: takes none
    bool entered = false;
    tHostThread([&] {
        tStatus2 own;
        tRegisterScope locks(chip, {kAOLock, kPFILock}, own);
        entered = own.code == 0;
    }).join();
    EXPECT_TRUE(entered);
}

TEST_F(SharedRegisters, LocksAreTakenInAscendingOrder)
{
    tRegisterScope low(chip, {kAOLock}, status);
    tHostThread other([&] {
        tStatus2 own;
        // Taken in the order given, kPFILock would be held here while waiting for kAOLock, and the
        // main thread, which holds kAOLock, would wait for kPFILock: a deadlock.
        tRegisterScope locks(chip, {kPFILock, kAOLock}, own); // waits here, and holds nothing yet
    });
    tThreadUtility::sleep(1);
    tRegisterScope high(chip, {kPFILock}, status);
    EXPECT_EQ(status.code, 0);
    // Released by hand, because low was declared before the thread and would otherwise be given
    // back after the thread object is destroyed.
    high.release();
    low.release();
}
}
