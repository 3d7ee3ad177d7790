// Lines that a signal-conditioning chassis borrows, and the bytes that go over them.
#include "tests/staticDigital/tLineBench.h"

using namespace nQVUJP100;
using namespace nQVUJRLP100::nDravik;

namespace {
using tRouting = tDravikCommRoutingPrimitive;

// Stands in for the owner of the lines and checks the bargain: no line is taken twice, and none is
// given back that isn't held.
struct tReserver final : iDigReserver {
    void reserveLines(u32 lines, tStatus2& status) override
    {
        // A refusal leaves held as it was, so a caller has nothing to release here.
        if (refuses) return reportCode(&status.code, -50103);
        EXPECT_EQ(held & lines, 0u) << "reserved twice";
        held |= lines;
    }
    void releaseLines(u32 lines, tStatus2& status) override
    {
        // A release must come with a status of its own. The caller's may already hold an error, as
        // in disconnectAll below, and the lines still have to be given back.
        EXPECT_EQ(status.code, 0);
        EXPECT_EQ(held & lines, lines) << "not reserved";
        held &= ~lines;
    }
    u32 held = 0;
    bool refuses = false;
};

// The references are bound to parts of bench, so bench has to be declared before them.
struct CommRouting : testing::Test {
    CommRouting() { setReservers(routing); }
    void setReservers(tRouting& to)
    {
        to.setPortLineReserver(&port, status);
        to.setPFILineReserver(&pfi, status);
    }

    // Everything that a connection changes.
    void expectConnected(bool lines, bool enable)
    {
        EXPECT_EQ(port.held, lines ? 0x17u : 0u);
        EXPECT_EQ(pfi.held, lines ? 0x400u : 0u);
        EXPECT_EQ(bench.chip.get(portDirection), lines ? 0x7u : 0u);
        EXPECT_EQ(bench.chip.get(pfiDirection), lines ? 0x400u : 0u);
        EXPECT_EQ(bench.board.lastWrite(0x21C), lines ? 7u : 0u);
        // Bit 2 stands for the line route and bit 1 for the enable route, so both together give
        // 0x6. The other bits belong to other users of the register and are masked out.
        EXPECT_EQ(*bench.board.lastWrite(0x13) & 0x6, (lines ? 0x4u : 0u) | (enable ? 0x2u : 0u));
        EXPECT_EQ(*bench.board.lastWrite(0x15) & 1, enable ? 1u : 0u);
    }

    tLineBench bench{kModelQ318};
    tStatus2& status = bench.status;
    tRouting& routing = bench.dio.signalConditioning->commRoutingPrimitive;
    tReserver port, pfi;
};

TEST_F(CommRouting, HoldsItsLinesAsLongAsTheLineRouteStands)
{
    // The steps build on each other, so their order matters. Connecting 3 while the line route
    // stands must not reserve again, which tReserver would report. Dropping the line route frees
    // the lines even though the enable route stays. The last step leaves both connected for the
    // failure case below.
    struct {
        void (tRouting::*step)(u32, tStatus2&);
        u32 routes;
        bool lines, enable;
    } constexpr kSteps[] = {
        {&tRouting::connect, 0, false, false},
        {&tRouting::connect, tRouting::kLineRoute, true, false},
        {&tRouting::connect, 3, true, true},
        {&tRouting::disconnect, tRouting::kEnableRoute, true, false},
        {&tRouting::connect, 2, true, true},
        {&tRouting::disconnect, tRouting::kLineRoute, false, true},
        {&tRouting::disconnect, 3, false, false},
        {&tRouting::connect, 3, true, true},
    };
    for (const auto& it : kSteps) {
        SCOPED_TRACE(testing::Message() << "step " << &it - kSteps);
        (routing.*it.step)(it.routes, status);
        expectConnected(it.lines, it.enable);
    }
    EXPECT_EQ(status.code, 0);

    tStatus2 failed;
    failed.code = -1000;
    // An error that is already there must not stop the cleanup, nor may the cleanup replace it.
    routing.disconnectAll(failed);
    expectConnected(false, false);
    EXPECT_EQ(failed.code, -1000);
}

TEST_F(CommRouting, ThatFailsLeavesNoReservation)
{
    pfi.refuses = true;
    routing.connect(3, status);
    EXPECT_EQ(status.code, -50103);
    // One reserver refuses and the other doesn't, so whatever the port side granted has to be
    // returned. The enable route, which needs no lines, isn't made either.
    expectConnected(false, false);

    tStatus2 missing;
    routing.setPFILineReserver(nullptr, missing);
    // One status goes through both calls, so the expected code and line hold whichever of them
    // reports.
    routing.connect(tRouting::kEnableRoute, missing);
    EXPECT_EQ(missing.code, -50004);
    EXPECT_EQ(missing.getLine(), 192u);
}

TEST_F(CommRouting, WithoutPortLinesHasTheEnableRouteOnly)
{
    tRouting without(bench.chip, nullptr, status);
    setReservers(without);
    tStatus2 refused;
    // The request for both routes is refused as a whole. A separate status takes the error, so
    // that the valid request after it starts without one.
    without.connect(3, refused);
    EXPECT_EQ(refused.code, -50004);
    expectConnected(false, false);
    without.connect(tRouting::kEnableRoute, status);
    expectConnected(false, true);
    EXPECT_EQ(status.code, 0);
}

TEST_F(CommRouting, SharesItsRegisterWithLinesAndClock)
{
    auto& conditioning = *bench.dio.signalConditioning;
    routing.connect(tRouting::kEnableRoute, status);
    conditioning.vormImmedDigPrimitive.write(0x6, 0x2, status);
    conditioning.swTimingController.setClockLine(0, status);
    EXPECT_EQ(bench.board.lastWrite(0x13), 0x32u); // mode 1, line 1, enable route

    u32 levels = 0;
    bench.board.setSerialInput(1);
    conditioning.vormImmedDigPrimitive.read(0x16, &levels, status);
    // 0x2 is the level written above, 0x10 comes from the serial input, and bit 2 of the mask
    // reads low.
    EXPECT_EQ(levels, 0x12u);
}

TEST(TimingControllers, ExchangeBytesOrMoveTheClock)
{
    tLineBench bench(kModelQ318);
    tStatus2& status = bench.status;
    auto& engine = bench.dio.signalConditioning->hwTimingController;
    auto& clock = bench.dio.signalConditioning->swTimingController;

    tStatus2 refused;
    // The engine and the manual clock exclude each other: a transfer needs the engine enabled,
    // moving the clock needs it disabled, and both refusals carry the same code.
    engine.startTransfer(refused);
    EXPECT_EQ(refused.code, -223748);
    EXPECT_EQ(engine.isTransferring(status), 0u);

    engine.enable(status);
    for (const u8 sent : {0xA5, 0x3C}) {
        engine.writeData(sent, status);
        engine.startTransfer(status);
        // The start must return before the byte is through, so at least one poll has to find it
        // under way. The loop also ends on an error, which would otherwise leave it spinning.
        u32 polls = 0;
        while (status.code >= 0 && engine.isTransferring(status)) ++polls;
        EXPECT_GT(polls, 0u);
        EXPECT_EQ(engine.readData(status), sent); // the board sends it back
    }
    // Without this the old refusal would still be stored and the next check would pass by itself.
    refused.clear();
    clock.setClockLine(0, refused);
    EXPECT_EQ(refused.code, -223748);

    engine.disable(status);
    clock.setClockLine(0, status);
    EXPECT_EQ(*bench.board.lastWrite(0x13) & 0x81, 0u);
    EXPECT_EQ(status.code, 0);
}
}
