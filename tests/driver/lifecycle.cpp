// A driver from loading to unloading: what the framework finds of its board, and when the board is touched.
#include "tests/driver/tDriverBench.h"

#include "source/qvtarvr/tTARV_GUIDIdentifier.h"

namespace {
const tNames kAnalogInputNames{"AI_ADC",
                               "AIDeviceFIFO",
                               "AI_DMATransfer",
                               "AIImmediateTransfer",
                               "AIImmediateDMATransfer",
                               "AIInterruptTransfer",
                               "AIScanningFrontEnd",
                               "AISubsystem",
                               "AITimingController",
                               "AI_WFNSCPrimitive"};
const tNames kCounterNames{"nQVYTRR100::tYTRCounterResource", "nQVYTRR100::tYTRCounterResource 1",
                           "FREQ OUT"};
const tNames kClockedDigitalNames{
    "CDI_DMATransfer",         "CDI_FIFO",           "CDIInterruptTransfer", "CDIImmediateTransfer",
    "CDO_DMATransfer",         "CDO_FIFO",           "CDOInterruptTransfer", "CDOImmediateTransfer",
    "ImmedDigWriteRedirector", "ChangeDetectionPrim"};
const tNames kPortNames{"ImmedDigPrim", "ImmedDigPrim 1", "ImmedDigLatchingPrim", "ImmedDigLatchingPrim 1"};
const tNames kChassisAndPortNames{
    "VORMHWTimingController 2", "VORMSWTimingController 2", "ImmedDigPrim",
    "ImmedDigPrim 1",           "ImmedDigPrim 2",           "ImmedDigLatchingPrim",
    "ImmedDigLatchingPrim 1",   "VORMCommRoutingPrim 2"};
const tNames kCommonNames{"tDravikLineFilterPrimitive", "ProgPowerupPrim", "tEEPROM", "CalibrationPWM"};

// Keeps the order of the lists and does not drop duplicates, so the result is exactly what the
// cases spell out.
tNames join(std::initializer_list<tNames> lists)
{
    tNames all;
    for (const tNames& list : lists) all.insert(all.end(), list.begin(), list.end());
    return all;
}

// The model is held by reference and must outlive the case, which the models used here do as
// constants. The names are the case's own copy.
struct tBoardCase {
    const char* what;
    const tModel& model;
    tNames resources;
};
// The position of a case counts: the test that rebuilds a kModelQ325 board compares its resources
// with kBoards[2], so a new case belongs at the end.
const tBoardCase kBoards[] = {
    {"37 pins", kModelQ316,
     join({kAnalogInputNames,
           {"AO_DAC", "AO_DAC 1", "AO_FIFO", "AOGroundRef", "AOTiming"},
           kCounterNames,
           kPortNames,
           kCommonNames})},
    {"no analog output", kModelQ317,
     join({kAnalogInputNames,
           {"AnalogTrigger"},
           kCounterNames,
           kClockedDigitalNames,
           kChassisAndPortNames,
           kCommonNames})},
    {"everything", kModelQ325,
     join({kAnalogInputNames,
           {"AnalogTrigger", "AO_DAC", "AO_DAC 1", "AO_DAC 2", "AO_DAC 3", "AO_FIFO", "AOGroundRef",
            "AOTiming"},
           kCounterNames,
           kClockedDigitalNames,
           kChassisAndPortNames,
           kCommonNames})},
};
}

// Every case gets its own bench, so no board sees what an earlier one has left. The routes are
// reserved and never released, which means that unloading must also clear away a reservation still
// standing.
TEST(Driver, entersTheResourcesOfItsBoard)
{
    for (const tBoardCase& c : kBoards) {
        SCOPED_TRACE(c.what);
        tDriverBench bench(c.model);
        ASSERT_EQ(bench.load(), 0);
        EXPECT_EQ(bench.getResources(), c.resources);
        tStatus2 status;
        EXPECT_NE(nQVGRODR100::tDeviceRegistrar::find(bench.guid, status), nullptr);
        EXPECT_EQ(bench.control(tDriver::kReserveRoutes), 0) << "the routing library knows the board";
        bench.unload();
        bench.expectNothingLeft();
    }
}

TEST(Driver, clearsTheWatchedEdgesBeforeInterruptsAreOn)
{
    constexpr u32 kRisingEdges = 0x240, kFallingEdges = 0x244, kInterruptControl = 0x176;
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    std::vector<u32> order;
    // Keeps just the offsets, in the order of the writes. Writes of 0 to the interrupt control are
    // skipped because they turn nothing on. The expected list thus demands that both edge
    // registers are written once, before the first of exactly two writes that enable something.
    for (const auto& write : bench.board.writes)
        if (write.offset == kRisingEdges || write.offset == kFallingEdges ||
            (write.offset == kInterruptControl && write.value != 0))
            order.push_back(write.offset);
    EXPECT_EQ(order, (std::vector<u32>{kRisingEdges, kFallingEdges, kInterruptControl, kInterruptControl}));
}

TEST(Driver, answersWhatItKnowsOfTheBoard)
{
    tDriverBench bench(kModelQ318, tDriverBench::kSimulatedKind);
    ASSERT_EQ(bench.load(), 0);
    EXPECT_EQ(bench.query(tDriver::kGetDeviceKey), tDriverBench::kKey);
    EXPECT_EQ(bench.query(tDriver::kGetProductID), kModelQ318.productID);
    EXPECT_EQ(bench.query(tDriver::kGetNodeTag), 0x3F3F3F3Fu);
    EXPECT_EQ(bench.query(tDriver::kIsSimulated), 1u);
    EXPECT_EQ(bench.query(tDriver::kGetZero), 0u);

    // Two bytes cannot hold the product ID, which gives -50150. Having no block at all is a
    // different error, -50004.
    nQVDOSK100::tFixedSizeControlParameterBlock tooSmall(2);
    EXPECT_EQ(bench.control(tDriver::kGetProductID), -50004);
    EXPECT_EQ(bench.control(tDriver::kGetProductID, &tooSmall), -50150);
    EXPECT_EQ(bench.control(tDriver::kNothing), 0);
    // Codes the driver does not know get -50256, whereas kNothing above is known and answers 0.
    for (const u32 code : {0u, 4u, 9u, 0x19u, 0x1Au, 0x26u}) EXPECT_EQ(bench.control(code), -50256) << code;
}

// Two ways to fail: a board that is present but has a product ID the driver cannot place, and a
// key under which there is no board. In the first case whatever was set up by then must go with
// the unloading.
TEST(Driver, refusesABoardThatIsNotThereOrNotItsOwn)
{
    tModel model = kModelQ318;
    model.productID = 0x1234;
    tDriverBench unknownModel(model);
    EXPECT_EQ(unknownModel.load(), -223747);
    unknownModel.unload();
    unknownModel.expectNothingLeft();

    tStatus2 status;
    const tGUID guid{{5, 5, 5, 5}};
    constexpr u32 kNoBoard = 999;
    tDriverBroker::loadDriver(guid, kNoBoard, kDriverAlone, status);
    EXPECT_EQ(status.code, -50300);
    // The status is emptied between the calls so that the code read next belongs to the next call
    // and not to the one before.
    status.clear();
    tDriverBroker::controlDriver(guid, tDriver::kBuild, nullptr, nullptr, status);
    EXPECT_EQ(status.code, -50300);
    status.clear();
    tDriverBroker::unloadDriver(guid, status);
}

// Works on a tDriver directly, without the broker, to reach states in between: initialized but
// never built, and initialized for a key that has no board.
TEST(Driver, buildsNothingOnceItsBoardIsGone)
{
    const tDriverBench board(kModelQ318);
    tDriver driver;
    tStatus2 status;
    driver.initialize(board.guid, tDriverBench::kKey, status);
    EXPECT_EQ(status.code, 0);
    driver.control(tDriver::kRebuild, nullptr, nullptr, status);
    // Reads the code and resets it to 0 in one step, so the next initialize starts with a status
    // free of errors.
    EXPECT_EQ(std::exchange(status.code, 0), -50004) << "there was never one";
    constexpr u32 kNoBoard = 999;
    driver.initialize(board.guid, kNoBoard, status);
    EXPECT_EQ(status.code, -50300);
    status.clear();
    // The failed initialize is not forgotten: a later build gives the same -50300 instead of
    // falling back on the board of the first initialize.
    driver.control(tDriver::kBuild, nullptr, nullptr, status);
    EXPECT_EQ(status.code, -50300);
}

// A supervisor keeps a pointer to what it has reserved.
TEST(Driver, leavesABoardAloneThatATaskUses)
{
    tDriverBench bench(kModelQ325);
    ASSERT_EQ(bench.load(), 0);
    for (const char* name :
         {"AI_ADC", "AnalogTrigger", "AO_FIFO", "FREQ OUT", "ImmedDigPrim", "ImmedDigLatchingPrim",
          "ImmedDigWriteRedirector", "nQVYTRR100::tYTRCounterResource", "ProgPowerupPrim", "tEEPROM"}) {
        SCOPED_TRACE(name);
        ASSERT_EQ(bench.reserve(name), 0);
        // Kept to look at the object again after the three refused requests. The cast below reads
        // the object's type, so the object has to be the one reserved here and still alive.
        const auto* held = bench.reserved;
        // A single reserved resource is enough to block all three requests with -50103, including
        // a build of a board that is already built. Once it is released, the rebuild goes through.
        EXPECT_EQ(bench.control(tDriver::kRebuild), -50103);
        EXPECT_EQ(bench.control(tDriver::kBuild), -50103);
        EXPECT_EQ(bench.control(tDriver::kSuspend), -50103);
        EXPECT_NE(dynamic_cast<const iReservationStrategy*>(held), nullptr) << "it still exists";
        bench.release(name);
        EXPECT_EQ(bench.control(tDriver::kRebuild), 0);
    }
    // Ten rebuilds later, one for each name above, the board still offers exactly its original
    // resources, with none lost and none entered twice.
    EXPECT_EQ(bench.getResources(), kBoards[2].resources);
}

TEST(Driver, keepsASuspendedBoardFromTasks)
{
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    const tNames resources = bench.getResources();

    // The first round ends the suspension with a resume, the second with a build; both must bring
    // back the same resources. Going round twice also shows that a board can be suspended again
    // afterwards.
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(bench.control(tDriver::kSuspend), 0);
        EXPECT_EQ(bench.control(tDriver::kSuspend), 0) << "once is enough";
        EXPECT_EQ(bench.getResources(), tNames{});
        EXPECT_EQ(bench.reserve("", 1), -50103) << "the board is there, and taken";
        // Requests that need the built board are turned away with -200324 while it is suspended.
        // The product ID is still answered, since the driver itself stays loaded.
        for (const u32 code : {tDriver::kRebuild, tDriver::kReserveRoutes, tDriver::kReleaseRoutes,
                               tDriver::kReserveBoard, tDriver::kReleaseBoard})
            EXPECT_EQ(bench.control(code), -200324) << code;
        EXPECT_EQ(bench.query(tDriver::kGetProductID), kModelQ318.productID);

        EXPECT_EQ(bench.control(round == 0 ? tDriver::kResume : tDriver::kBuild), 0);
        EXPECT_EQ(bench.control(tDriver::kResume), 0) << "nothing to do";
        EXPECT_EQ(bench.getResources(), resources);
    }

    // The test ends in a suspension on purpose: unloading must work from there too, without a
    // resume in between.
    EXPECT_EQ(bench.control(tDriver::kSuspend), 0);
    bench.unload();
    bench.expectNothingLeft();
}

TEST(Driver, reservesTheWholeBoardForOneClient)
{
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    // A task's resource and the whole board exclude each other in both directions: with AI_ADC
    // reserved the board is refused, and further down, with the board reserved, AI_ADC is refused.
    ASSERT_EQ(bench.reserve("AI_ADC"), 0);
    EXPECT_EQ(bench.control(tDriver::kReserveBoard), -50103) << "a task uses it";
    bench.release("AI_ADC");

    // The EEPROM is the exception: holding it does not stand in the way of reserving the board. It
    // does still block a rebuild, as any resource in use would.
    ASSERT_EQ(bench.reserve("tEEPROM"), 0) << "as every client does first";
    // Asking a second time for what is already reserved is accepted and answers 0.
    for (int times = 0; times < 2; ++times) {
        EXPECT_EQ(bench.control(tDriver::kReserveRoutes), 0);
        EXPECT_EQ(bench.control(tDriver::kReserveBoard), 0);
    }
    EXPECT_EQ(bench.reserve("AI_ADC"), -50103);
    EXPECT_EQ(bench.control(tDriver::kRebuild), -50103) << "the EEPROM is in use";
    EXPECT_EQ(bench.control(tDriver::kReleaseBoard), 0);
    EXPECT_EQ(bench.control(tDriver::kReleaseRoutes), 0);
    bench.release("tEEPROM");

    // A rebuild ends both reservations, and they can be made anew.
    EXPECT_EQ(bench.control(tDriver::kReserveRoutes), 0);
    EXPECT_EQ(bench.control(tDriver::kReserveBoard), 0);
    // Nothing was released before this, and neither reservation blocks the rebuild. AI_ADC can be
    // had straight afterwards, which shows that the hold on the board is gone; reserving the board
    // anew then shuts it out again.
    EXPECT_EQ(bench.control(tDriver::kRebuild), 0);
    EXPECT_EQ(bench.reserve("AI_ADC"), 0);
    bench.release("AI_ADC");
    EXPECT_EQ(bench.control(tDriver::kReserveBoard), 0);
    EXPECT_EQ(bench.reserve("AI_ADC"), -50103);
}

// The driver answers 1 when the power may go and 0 while a resource is reserved. The answer
// follows the reservations of the moment, so each release brings back the 1. The driver is
// declared after the bench and is therefore destroyed first, while its board still exists.
TEST(Driver, letsThePowerGoWhenNothingIsInUse)
{
    tDriverBench bench(kModelQ318);
    tStatus2 status;
    tDriver driver;
    driver.initialize(bench.guid, tDriverBench::kKey, status);
    driver.control(tDriver::kBuild, nullptr, nullptr, status);
    ASSERT_EQ(status.code, 0);
    EXPECT_EQ(driver.confirmPowerSuspend(0, 0, nullptr), 1u);
    for (const char* name : {"AI_ADC", "ImmedDigPrim", "ImmedDigWriteRedirector"}) {
        ASSERT_EQ(bench.reserve(name), 0);
        EXPECT_EQ(driver.confirmPowerSuspend(0, 0, nullptr), 0u) << name;
        bench.release(name);
        EXPECT_EQ(driver.confirmPowerSuspend(0, 0, nullptr), 1u) << name;
    }
}

TEST(Driver, listsTheDevicesBelowItsBoard)
{
    constexpr u32 kClassA = 0x207A7162, kClassB = 0x7A716278;
    tDriverBench bench(kModelQ318);
    // The child of this second board has the same class as one of the bench's children, so class
    // alone cannot decide whose child it is.
    iDeviceNode* otherBoard = nSimulation::addBoard({.key = 99});
    const tGUID guids[] = {{{1}}, {{2}}, {{3}}};
    iDeviceNode* const a = nSimulation::addChild(*bench.node, kClassA, guids[0]);
    iDeviceNode* const b = nSimulation::addChild(*bench.node, kClassB, guids[1]);
    iDeviceNode* const foreign = nSimulation::addChild(*otherBoard, kClassA, guids[2]);
    ASSERT_EQ(bench.load(), 0);

    // One child is started twice and stopped once, so one entry for it remains. Together with the
    // other child that makes 2, and the foreign child never counts.
    for (iDeviceNode* started : {a, b, foreign, a}) nSimulation::startChild(*started);
    nSimulation::stopChild(*a);
    nSimulation::stopChild(*foreign);
    // Counting also takes the snapshot that kGetChildDevices hands out. A client can thus size its
    // block by the count, here two GUIDs, and the list still fits if a child goes in between. The
    // next count sees the change and answers 1.
    EXPECT_EQ(bench.query(tDriver::kCountChildDevices), 2u);
    nSimulation::stopChild(*b); // too late for the snapshot

    tStatus2 status;
    nQVDOSK100::tFixedSizeControlParameterBlock block(2 * sizeof(tGUID));
    EXPECT_EQ(bench.control(tDriver::kGetChildDevices, &block), 0);
    for (const tGUID& expected : {guids[1], guids[0]}) {
        tGUID child;
        child.readExternal(block.getObjectReader(), status.code);
        EXPECT_EQ(child, expected);
    }
    EXPECT_EQ(bench.query(tDriver::kCountChildDevices), 1u);
    bench.unload();
    nSimulation::startChild(*b); // nobody listens
    nSimulation::removeBoard(otherBoard);
}

// Only the device decides equality: the name and number in a general identifier are ignored, while
// a GUID with one different word, or an identifier of another kind, is unequal.
TEST(GUIDIdentifier, equalsEveryResourceOfItsDevice)
{
    const tGUID device{{1, 2, 4, 8}}, other{{1, 2, 4, 9}};
    const nQVUJR100::tTARV_GUIDIdentifier identifier(device);
    EXPECT_EQ(identifier.getHashCode(), 15u);
    EXPECT_TRUE(identifier.equalTo(tGeneralIdentifier(device, "AI_ADC", 3)));
    EXPECT_TRUE(identifier.equalTo(tGUIDIdentifier(device)));
    EXPECT_FALSE(identifier.equalTo(tGUIDIdentifier(other)));
    EXPECT_FALSE(identifier.equalTo(nQVDOSK100::tMaskedIdentifier(1)));

    i32 code = 0;
    nQVDOSK100::tFixedSizeControlParameterBlock block(20);
    // Starts out without the device, so the equality below can only come from what was written to
    // the block and read back.
    nQVUJR100::tTARV_GUIDIdentifier copy;
    identifier.writeExternal(block.getObjectWriter(), code);
    copy.readExternal(block.getObjectReader(), code);
    EXPECT_EQ(code, 0);
    EXPECT_TRUE(copy.equalTo(identifier));
}
