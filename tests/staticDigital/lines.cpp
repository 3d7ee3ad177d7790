// Static lines, from the primitives to the pins.
#include "tests/staticDigital/tLineBench.h"

using namespace nQVUJP100;
using namespace nQVUJRLP100::nDravik;

namespace {
using enum nQVFIP100::iImmedDigPrim::tLineMode;

struct tPortCase {
    const char* name;
    const tModel& model;
    u32 port;
    u32 (*getPins)(const tSimulatedBoard&);
};
const tPortCase kPorts[] = {
    {"port 0", kModelQ325, 0, [](const tSimulatedBoard& board) { return board.getLines(); }},
    {"PFI", kModelQ325, 1, [](const tSimulatedBoard& board) { return board.getPFI(); }},
    {"fixed outputs", kModelQ316, 1, [](const tSimulatedBoard& board) { return board.getPFI() >> 6; }},
};

TEST(StaticLines, KeepWhatOtherLinesWereSetTo)
{
    for (const tPortCase& it : kPorts) {
        SCOPED_TRACE(it.name);
        tLineBench bench(it.model);
        iImmedDigPrimitive& lines = *bench.dio.immedDigPrimitives[it.port];
        const auto write = [&](u32 mask, u32 value) {
            EXPECT_EQ(lines.write(mask, value, bench.status), 1u);
        };

        lines.configureLines(0x3, kOutput, bench.status);
        write(0x3, 0x1);
        EXPECT_EQ(it.getPins(bench.board) & 0x3, 0x1u);
        lines.configureLines(0xC, kOutput, bench.status);
        write(0xC, ~0x4u);
        EXPECT_EQ(it.getPins(bench.board) & 0xF, 0x9u);
        lines.configureLines(0x9, kInput, bench.status);
        write(0x2, 0x2);
        lines.configureLines(0x9, kOutput, bench.status);
        EXPECT_EQ(it.getPins(bench.board) & 0xF, 0xBu);
        EXPECT_EQ(bench.read(it.port, 0xB), 0xBu);
        EXPECT_EQ(bench.status.code, 0);
    }
}

TEST(StaticLines, ReadInputsUnderTheMask)
{
    tLineBench bench(kModelQ325), fixed(kModelQ316);
    bench.board.setLines(~0u, 0xCAFE1234);
    bench.board.setPFI(~0u, 0xBEEF);
    fixed.board.setPFI(~0u, 0xFFFF);
    EXPECT_EQ(bench.read(0, 0xFFFF00FF), 0xCAFE0034u);
    // The mask is wider than the 16 pins set above: 0xBEEF under its low half, 0x0FF0, leaves
    // 0x0EE0.
    EXPECT_EQ(bench.read(1, 0xFF0FF0), 0x0EE0u);
    // Port 0 of this model has six input lines on the low PFI pins, so all ones read as 0x3F. A
    // write to it returns 0, where the ports that can be written return 1.
    EXPECT_EQ(fixed.read(0), 0x3Fu);
    EXPECT_EQ(fixed.dio.immedDigPrimitives[0]->write(1, 1, fixed.status), 0u);

    tStatus2 refused;
    EXPECT_EQ(bench.dio.query(refused), 0u);
    EXPECT_EQ(refused.code, -50256);
    // The line stored with the report is pinned as well, so a change to that number fails here
    // even if the code stays the same.
    EXPECT_EQ(refused.getLine(), 101u);

    tStatus2 failed;
    failed.code = -1000;
    // Starts at 1 so that the zero below must come from the call: with a failed status, read
    // returns 0 but still clears the value.
    u32 value = 1;
    EXPECT_EQ(bench.dio.immedDigPrimitives[0]->read(~0u, &value, failed), 0u);
    EXPECT_EQ(value, 0u);
}

TEST(StaticLines, ThatLeaveClockedOutputKeepTheirLevel)
{
    tLineBench bench(kModelQ325);
    iImmedDigPrimitive& lines = *bench.dio.immedDigPrimitives[0];
    lines.configureLines(0xFF, kClockedOutput, bench.status);
    bench.chip.write(cdoFIFO, 0x5A, bench.status);
    bench.chip.write(correlatedCommand.updateNow, 1, bench.status);
    ASSERT_EQ(bench.board.getLines(), 0x5Au);

    lines.configureLines(0x0F, kClockedOutput, bench.status);
    EXPECT_EQ(bench.board.getLines(), 0x5Au);
    lines.write(0x80, 0x80, bench.status);
    EXPECT_EQ(bench.board.getLines(), 0xDAu);
    // Lines that are asked to be static outputs take their static level instead of the clocked
    // one. It is 0 for the low four, so 0xDA becomes 0xD0.
    lines.configureLines(0x0F, kOutput, bench.status);
    EXPECT_EQ(bench.board.getLines(), 0xD0u);
}

TEST(StaticLines, ThatAreClockedInputsBecomePlainOnes)
{
    tLineBench bench(kModelQ325);
    iImmedDigPrimitive& lines = *bench.dio.immedDigPrimitives[0];
    lines.configureLines(0x0F, kClockedInput, bench.status);
    EXPECT_EQ(bench.chip.get(cdiLines), 0x0Fu);
    lines.configureLines(0x03, kInput, bench.status);
    EXPECT_EQ(bench.chip.get(cdiLines), 0x0Cu);

    bench.board.clearWrites();
    // Asking again for what is already set must cost no register write. The list is cleared just
    // before, so that earlier writes don't count.
    lines.configureLines(0x03, kInput, bench.status);
    EXPECT_TRUE(bench.board.writes.empty());
}

TEST(StaticLines, ComeUpAsTheirStatesTell)
{
    tLineBench bench(kModelQ325);
    const tPowerupState states[] = {{1, 0xFFFFFF0F, 0xA0}};
    for (const auto& lines : bench.dio.immedDigPrimitives) lines->initializeLines(states, bench.status);
    EXPECT_EQ(bench.board.getLines(), 0xA0u);
    EXPECT_EQ(bench.board.getPFI(), 0xA0u); // the second group has no state
    EXPECT_EQ(bench.chip.get(pfiDirection), 0x00F0u);

    // An input that becomes an output goes on with the level that it had.
    bench.board.setLines(0x1, 0x1);
    for (const auto& lines : bench.dio.immedDigPrimitives) lines->initializeLines(states, bench.status);
    // The pin drops after the initialization, so the 0x1 in 0xA1 is the level sampled back then,
    // not the one present when the line becomes an output.
    bench.board.setLines(0x1, 0x0);
    bench.dio.immedDigPrimitives[0]->configureLines(0x1, kOutput, bench.status);
    EXPECT_EQ(bench.board.getLines(), 0xA1u);
}

TEST(PFILines, AreWrittenPortByPort)
{
    tLineBench bench(kModelQ325);
    iImmedDigPrimitive& lines = *bench.dio.immedDigPrimitives[1];
    // Keeps the order of the writes and any repeats, because the test is about the sequence and
    // not just the final value.
    const auto written = [&](u32 offset) {
        std::vector<u32> values;
        for (const auto& write : bench.board.writes)
            if (write.offset == offset) values.push_back(write.value);
        return values;
    };
    bench.board.clearWrites();
    lines.write(0xFFFF, 0x1234, bench.status);
    lines.configureLines(0xFFFF, kOutput, bench.status);
    // Each step writes the full register with one more group of eight lines in it: 0x34 and then
    // 0x1234 for the levels, 0xFF and then 0xFFFF for the directions. Setting the directions must
    // not write the levels again.
    EXPECT_EQ(written(0x1DE), (std::vector<u32>{0x34, 0x1234}));
    EXPECT_EQ(written(0x172), (std::vector<u32>{0xFF, 0xFFFF}));
}

// Such a board connects all its outputs at once, so it must not do so before it knows a level.
TEST(FixedOutputs, DriveFromTheFirstValueOn)
{
    tLineBench bench(kModelQ316);
    iImmedDigPrimitive& outputs = *bench.dio.immedDigPrimitives[1];
    // Holds the four output pins high from outside. As long as the board doesn't drive, 0x3C0
    // shows; once it does, 0x5 shifted by 6 gives 0x140.
    bench.board.setPFI(0x3C0, 0x3C0);
    outputs.configureLines(0x1, kOutput, bench.status);
    EXPECT_EQ(bench.board.getPFI(), 0x3C0u);
    outputs.write(0xF, 0x5, bench.status);
    EXPECT_EQ(bench.board.getPFI(), 0x140u);

    const tPowerupState driven[] = {{1, 0, 0xA}}, off[] = {{1, 0xF, 0xA}};
    bench.board.clearWrites();
    outputs.initializeLines(driven, bench.status);
    EXPECT_FALSE(bench.board.lastWrite(0x1D0)) << "routes of other lines";
    EXPECT_EQ(bench.board.getPFI(), 0x280u);
    // All four lines are marked as undriven, so the level 0xA is not seen and the outside 0x3C0
    // comes back.
    outputs.initializeLines(off, bench.status);
    EXPECT_EQ(bench.board.getPFI(), 0x3C0u);
}

TEST(LatchedLines, StayUntilTheNextLatch)
{
    tLineBench bench(kModelQ325);
    tImmedDigLatchingPrimitive& latched = bench.dio.latchingPrimitives[0];
    const auto read = [&] {
        // A nonzero start proves that a read before any latch really delivers 0.
        u32 value = 1;
        latched.read(0xFF, &value, bench.status);
        return value;
    };
    bench.board.setLines(~0u, 0x111);
    EXPECT_EQ(read(), 0u);
    latched.latch(bench.status);
    // The pins move on after the latch, yet the read must give the earlier 0x111, cut by the mask
    // to 0x11.
    bench.board.setLines(~0u, 0x222);
    EXPECT_EQ(read(), 0x11u);
}
}
