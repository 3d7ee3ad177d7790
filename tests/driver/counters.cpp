// The counters of a board, as the framework's counter library sees them.
#include "tests/driver/tDriverBench.h"

#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvr/dravik/tDravikYTRCompositeContainer.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace {
// One object can stand in both slots of an interrupt source, because it implements both interfaces
// and keeps a separate count for each call. A test can then tell whether both stages ran, and how
// often.
struct tHandler : nQVHAVR100::iInterruptHandler, nQVHAVR100::iSecondaryInterruptHandler {
    u32 handleInterrupt() override
    {
        ++primary;
        return 2;
    }
    void handleSecondaryInterrupt() override { ++secondary; }
    u32 primary = 0, secondary = 0;
};

struct DriverCounters : testing::Test {
    // Goes through all three simulation steps, so a test can read the handlers' counts as soon as
    // this returns.
    void inject(tSimulatedBoard::tEvent event)
    {
        bench.board.inject(event);
        nSimulation::takeInterrupts();
        nSimulation::settle();
    }

    tStatus2 status;
    // Declaration order matters from here on: the bus takes its node and GUID from the bench, and
    // the counters take the bus. They are destroyed in reverse, so nothing outlives what it was
    // built on.
    tDriverBench bench{kModelQ318};
    nQVUJP100::tDravikBus bus{*bench.node, *findCapabilityRecord(kModelQ318.productID, status.code),
                              bench.guid, status};
    nQVUJR100::tDravikYTRCompositeContainer counters{bench.key, bus, status};
};
}

TEST_F(DriverCounters, tellTheirInterruptsUntilTheyAreDisabled)
{
    EXPECT_EQ(&counters.interruptTap.chipDispatcher, &bus.getDispatcher());
    tHandler a, b;
    auto& dispatcher = counters.interruptDispatcher;
    dispatcher.getSourceA(1) = {&a, &a};
    dispatcher.getSourceB(0) = {&b, &b};
    dispatcher.enableInterruptA(1, status);
    dispatcher.enableInterruptB(0, status);
    inject(tSimulatedBoard::kCounter1A);
    EXPECT_EQ(a.primary, 1u);
    EXPECT_EQ(a.secondary, 1u);
    inject(tSimulatedBoard::kCounter0B);
    EXPECT_EQ(b.primary, 1u);
    EXPECT_EQ(b.secondary, 1u);

    dispatcher.disableInterruptA(1, status);
    dispatcher.disableInterruptB(0, status);
    inject(tSimulatedBoard::kCounter1A);
    inject(tSimulatedBoard::kCounter0B);
    // Still one call for each handler from the first round; the two events injected after
    // disabling add nothing.
    EXPECT_EQ(a.primary + b.primary, 2u);
    EXPECT_EQ(status.code, 0);
}

TEST_F(DriverCounters, takeTheirDMAChannels)
{
    constexpr u32 kSelect = 0xB, kRequests1 = 0x1BA;
    counters.dmaTap.attachDMAChannel(0, 0, status);
    // The register at kSelect gathers both attachments: channel 0 for counter 0 gives 0x01 and
    // channel 2 for counter 1 adds 0x40, hence 0x41 below. Detaching the second leaves 0x01.
    counters.dmaTap.attachDMAChannel(2, 1, status);
    counters.dmaTap.attachDMAChannel(1, 2, status); // no such counter
    EXPECT_EQ(bench.board.lastWrite(kSelect), 0x41u);
    EXPECT_EQ(bench.board.lastWrite(kRequests1), 1u);
    bench.board.clearWrites();
    counters.dmaTap.attachDMAChannel(2, 1, status);
    EXPECT_TRUE(bench.board.writes.empty()) << "nothing has changed";
    counters.dmaTap.detachDMAChannel(2, 1, status);
    EXPECT_EQ(bench.board.lastWrite(kSelect), 0x01u);
    EXPECT_EQ(bench.board.lastWrite(kRequests1), 0u);
    EXPECT_EQ(status.code, 0);
}
