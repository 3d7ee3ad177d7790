// The routing library's way to the hardware of a board.
#include "tests/driver/tDriverBench.h"

#include "platform/qvwev2p/tRouteSupervisor.h"
#include "source/qvtarvp/ai/tBaseAITimingControllerPrimitive.h"
#include "source/qvtarvp/ao/tBaseAOTimingControllerPrimitive.h"
#include "source/qvtarvr/dravik/zevra/iZevraRoutableRegistrar.h"

using namespace nQVWEV210;
using namespace nQVWEV220;

namespace {
constexpr u32 kPFIDirection = 0x172, kPFISources = 0x1D0, kPLLSetup = 0x1C6; // offsets

// Packs a register and one of its fields into one number: the register in the low 27 bits, the
// field in the five bits above. Register 87 with field 2 gives 0x10000057. The register ID must
// stay below 2^27 or it would run into the field.
constexpr u32 getKey(u32 registerID, u32 field)
{
    return registerID | field << 27;
}

// Names the board by its GUID alone and leaves it to the routing pools to find the hardware, so
// the tests take the same way as a real route. The writes belong to this call and are moved into
// the route.
i32 connect(const tDriverBench& bench, std::vector<tRouteWrite> writes)
{
    tStatus2 status;
    tRouteSettings route;
    route.device = bench.guid;
    route.writes = std::move(writes);
    tPoolOfRoutingPools::writeRoute(route, true, status);
    return status.code;
}

// Releases the resource before returning, so the pointer is only borrowed: it must not be used
// after the board is rebuilt, suspended or unloaded. It is null if the resource is of another
// type.
template <class T> T* getPrimitive(tDriverBench& bench, const char* name)
{
    EXPECT_EQ(bench.reserve(name), 0);
    auto* resource = dynamic_cast<iTypeSafeResource<T*>*>(bench.reserved);
    bench.release(name);
    return resource ? resource->resource : nullptr;
}
}

TEST(DriverRoutes, writeToTheHardwareTheyGoThrough)
{
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    constexpr u32 kStatusWithoutLock = 46;
    // Two of these entries lead nowhere, the first and the one for signal 15. They must neither
    // fail the route nor keep the entries after them from being applied.
    EXPECT_EQ(connect(bench, {{kChip, kStatusWithoutLock, 1, 0}, // dropped, and no harm done
                              {kChip, getKey(87, 2), 5, 0},
                              {kAnalogInput, 6, 3, 0},
                              {kAnalogInput, 15, 9, 0}, // no such signal
                              {kAnalogOutput, 4, 7, 0},
                              {kAnalogOutput, 7, 1, 0}}),
              0);
    // Field 2 of this register is five bits wide and starts at bit 5, so the 5 written above is
    // stored as 0xA0.
    EXPECT_EQ(*bench.board.lastWrite(kPFISources) >> 5 & 0x1F, 5u);

    const auto* ai = getPrimitive<nQVUJP100::tBaseAITimingControllerPrimitive>(bench, "AITimingController");
    const auto* ao = getPrimitive<nQVUJP100::tBaseAOTimingControllerPrimitive>(bench, "AOTiming");
    ASSERT_TRUE(ai && ao);
    // The settings for the two timing controllers are checked in the primitives themselves, where
    // they end up as configuration and not as a register write seen here.
    EXPECT_EQ(ai->getTriggers().startTrigger.source, 3);
    EXPECT_EQ(ao->configuration.startTriggerSelect, 7u);
    EXPECT_EQ(ao->configuration.pauseFlag, 1u);
}

TEST(DriverRoutes, setTheRatioOfTheReferenceClockWithItsSource)
{
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    // The build writes registers of its own, which would hide whether the next route touches the
    // hardware.
    bench.board.clearWrites();
    // These two values are merely remembered; the write of key 0 that follows is what brings the
    // setup to the board. A route must therefore be able to set the ratio first without disturbing
    // the clock.
    EXPECT_EQ(connect(bench, {{kPLL, 1, 8, 0}, {kPLL, 2, 1, 0}}), 0);
    EXPECT_TRUE(bench.board.writes.empty());
    EXPECT_EQ(connect(bench, {{kPLL, 0, 1, 0}}), 0);
    EXPECT_TRUE(bench.board.lastWrite(kPLLSetup));
}

// The library clears all routes when it gets to know a board.
TEST(DriverRoutes, leaveOutputsWithAFixedDirectionAlone)
{
    constexpr u32 kOutputs = 0x3C0; // PFI6 to PFI9
    tDriverBench bench(kModelQ316);
    ASSERT_EQ(bench.load(), 0);
    EXPECT_EQ(*bench.board.lastWrite(kPFIDirection) & kOutputs, kOutputs);
    // The field for a line is its number plus one, so PFI6 is field 7. Trying to turn each fixed
    // output into an input is accepted with 0, but must not change the register.
    for (u32 line = 6; line < 10; ++line) EXPECT_EQ(connect(bench, {{kChip, getKey(44, 1 + line), 0, 0}}), 0);
    EXPECT_EQ(connect(bench, {{kChip, getKey(44, 1), 1, 0}}), 0);
    // PFI0 has a free direction and does change, while the four fixed outputs stay set: 0x3C0 | 1
    // = 0x3C1.
    EXPECT_EQ(*bench.board.lastWrite(kPFIDirection), kOutputs | 1);
}

TEST(DriverRoutes, areThoseOfTheBoardsVariant)
{
    // The 37-pin boards have one component more, the leading group of 10. The last two cases share
    // a topography and differ in their terminal sets alone: 0x1FF without bits 1 and 3 is 0x1F5.
    const struct {
        const tModel& model;
        const char* topography;
        u32 vertices, terminalSets;
        std::vector<u32> componentCounts;
    } cases[] = {
        {kModelQ301, "nNoKLAVZevra37Pin::tTopography", 193, 0xF, {10, 70, 15, 8, 2, 20}},
        {kModelQ316, "nKLAVZevra37Pin::tTopography", 190, 0x3B, {10, 70, 15, 8, 2, 20}},
        {kModelQ317, "nKLAVZevra::tTopography", 182, 0x1F5, {70, 15, 8, 2, 20}}, // without AO and APFI1
        {kModelQ325, "nKLAVZevra::tTopography", 182, 0x1FF, {70, 15, 8, 2, 20}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.topography);
        tDriverBench bench(c.model);
        ASSERT_EQ(bench.load(), 0);
        tStatus2 status;
        // Taking the node out of the pool is the way to look at it. It has to be put back at the
        // end of the round, so that the board is known again when the bench is taken down.
        tRoutingDeviceNode* node = tPoolOfRoutingPools::removeDevice(bench.guid, status);
        ASSERT_NE(node, nullptr);
        EXPECT_EQ(node->topographyClassName, c.topography);
        EXPECT_EQ(node->verticesCount, c.vertices);
        EXPECT_EQ(node->terminalSetsMask, c.terminalSets);
        EXPECT_EQ(node->device, bench.node);
        // Must hold before the loop, which indexes both lists by the same counter and begins with
        // the first routable.
        ASSERT_EQ(node->routables.size(), c.componentCounts.size());
        const auto* next = node->routables[0].first;
        for (u32 i = 0; i < c.componentCounts.size(); ++i) {
            const auto& routable = node->routables[i];
            EXPECT_EQ(routable.number, i);
            EXPECT_NE(routable.resource, nullptr);
            // The components of all routables lie in one array without gaps, so each slice begins
            // where the one before it ended. With counts of 70 and 15, the third begins at
            // component 85.
            EXPECT_EQ(routable.first, next);
            EXPECT_EQ(routable.count, c.componentCounts[i]);
            next += routable.count;
        }
        tPoolOfRoutingPools::addDevice(bench.guid, node, status);
        EXPECT_EQ(status.code, 0);
    }
}

TEST(DriverRoutes, shareTheirDataBetweenBoardsOfOneVariant)
{
    tDriverBench first(kModelQ318, 0, 1), second(kModelQ325, 0, 2);
    // The error strikes once: the first load fails with it, and the build after that gets through.
    tDecompressor::nextError = -50999;
    EXPECT_EQ(first.load(), -50999);
    EXPECT_EQ(first.control(tDriver::kBuild), 0) << "nothing is left of the failure";
    EXPECT_EQ(second.load(), 0);
    // Two boards of different models are loaded, yet there is one set of tables and one
    // topography. Both stay alive until the last board that uses them is unloaded, which is why
    // only the second bench can expect nothing left.
    EXPECT_EQ(tDecompressor::liveTables, 1u);
    EXPECT_EQ(tDecompressor::liveTopographies, 1u);
    first.unload();
    EXPECT_EQ(tDecompressor::liveTables, 1u);
    second.unload();
    second.expectNothingLeft();
}

// Uses a registrar without any board behind it. A second registration of the same GUID gives null
// and an error, and the node of the first must stay in the pool untouched.
TEST(DriverRoutes, areEnteredOnceForABoard)
{
    constexpr tGUID kBoard{{7, 7, 7, 7}};
    nQVUJR100::tZevraRoutableRegistrar<nQVUJR100::kKLAV> registrar;
    tStatus2 status;
    tRoutingDeviceNode* const node = registrar.registerBoard(kBoard, nullptr, {}, {}, status);
    ASSERT_NE(node, nullptr);
    EXPECT_EQ(registrar.registerBoard(kBoard, nullptr, {}, {}, status), nullptr);
    EXPECT_LT(status.code, 0);
    EXPECT_EQ(tPoolOfRoutingPools::removeDevice(kBoard, status.clear()), node);
    // Put back so that unregistering finds the node and releases it along with the shared tables;
    // the count of live tables confirms it.
    tPoolOfRoutingPools::addDevice(kBoard, node, status);
    registrar.unregisterBoard(kBoard, status);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(tDecompressor::liveTables, 0u);
}

// A route on a simulated board is reported as made, with code 0, but not one register is written.
TEST(DriverRoutes, ofASimulatedBoardEndNowhere)
{
    tDriverBench bench(kModelQ318, tDriverBench::kSimulatedKind);
    ASSERT_EQ(bench.load(), 0);
    bench.board.clearWrites();
    EXPECT_EQ(connect(bench, {{kChip, getKey(87, 2), 5, 0}}), 0);
    EXPECT_TRUE(bench.board.writes.empty());
}
