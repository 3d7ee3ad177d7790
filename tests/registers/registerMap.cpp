// The rules of soft copies, dirty flags, strobes and errors.
#include "tests/registers/fakeBoard.h"

#include "objects/codegen/qvytr/qvytr/tCtrPair.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

#include <gtest/gtest.h>

#include <functional>

using namespace nQVUJRLP100::nDravik;

namespace {
struct RegisterMap : testing::Test {
    // Flushes each register of the kWritten kind once, so that nothing is left dirty from
    // construction, and drops those writes from the log. The tests can then compare the whole log
    // with what they caused themselves.
    RegisterMap()
    {
        for (const tRegister& reg : tDravikLayout::registers)
            if (reg.access == kWritten) chip.flush(reg, status);
        board.takeLog();
    }
    // Members are built in this order: the bus comes from the board's node, and the chip needs the
    // bus, a window on it and the status. Destruction runs the other way, so the board goes last.
    tFakeBoard board;
    tStatus2 status;
    iBus* bus = board.node->getBus(&status.code);
    tDravik chip{bus, bus->openWindow(0, 0, 0, 0, &status.code), status};
};

TEST_F(RegisterMap, WritesWhatChanged)
{
    // set changes the soft copy and marks the register dirty, but does not touch the bus. Both
    // changes then go out in one write when the register is flushed.
    chip.set(aiTiming.timebase, 19, status);
    chip.set(aiTiming.continuous, 1, status);
    EXPECT_EQ(board.takeLog(), tWrites{});
    chip.flush(aiTiming, status);
    // timebase starts at bit 6 and continuous is bit 1, so the word is 19 * 64 + 2 = 0x4C2.
    EXPECT_EQ(board.takeLog(), (tWrites{{0x118, 16, 19 << 6 | 2}}));

    chip.write(aiTiming.continuous, 1, status); // no change
    chip.write(aiTiming, 19 << 6 | 2, status);
    EXPECT_EQ(board.takeLog(), tWrites{});
    // The last argument forces the write although the soft copy already holds this value. The
    // whole register goes out, not the one field.
    chip.write(aiTiming.continuous, 1, status, true);
    EXPECT_EQ(board.takeLog(), (tWrites{{0x118, 16, 19 << 6 | 2}}));

    chip.set(aiTiming.timebase, 0xFFFF, status); // what does not fit is cut off
    // timebase has five bits: 0xFFFF becomes 31 and the neighbouring bits stay as they were, which
    // gives 0x7C2.
    EXPECT_EQ(chip.get(aiTiming), 31u << 6 | 2);
}

// Strobe bits reach the board as ones but are zero again in the soft copy afterwards. If they
// stayed, a later write to another field of the register would fire them once more.
TEST_F(RegisterMap, StrobesFallAfterTheWrite)
{
    chip.write(aoCommand, 0xFFFF, status);
    // All 16 bits went out, but just bits 1 to 4, 11 and 12 are kept, which is 0x181E.
    EXPECT_EQ(chip.get(aoCommand), 0x181Eu);
    chip.write(aiCommand.rewind, 1, status);
    chip.write(aiCommand.rewind, 1, status); // again: nothing was kept
    EXPECT_EQ(board.takeLog(), (tWrites{{0x112, 16, 0xFFFF}, {0x110, 16, 4}, {0x110, 16, 4}}));
}

// A direct register has no soft copy to merge with. The second write is therefore 4 and not 5: the
// start bit written just before is not repeated.
TEST_F(RegisterMap, DirectFieldsGoOutAlone)
{
    chip.write(aiTrigger.start, 1, status);
    chip.write(aiTrigger.scanNow, 1, status);
    chip.write(clearChangedLines, ~0u, status);
    EXPECT_EQ(board.takeLog(), (tWrites{{0x108, 16, 1}, {0x108, 16, 4}, {0x250, 32, ~0u}}));
}

// portInput and portOutput share an offset but keep separate soft copies. Refreshing the input
// stores the word read from the board and must leave the 5 of the output alone, or the next flush
// would drive the lines with what was read from them.
TEST_F(RegisterMap, OneOffsetTwoRegisters)
{
    board.answer = 0x12345678;
    chip.write(portOutput, 5, status);
    EXPECT_EQ(chip.refresh(portInput, status), 0x12345678u);
    EXPECT_EQ(chip.get(portOutput), 5u);
}

// Both registers were already written with 5, so without new dirty marks the two flushes would
// send nothing. Soft copies that survive a reset are sent again with their old value.
TEST_F(RegisterMap, ResetMarksEveryWrittenRegister)
{
    chip.write(portOutput, 5, status);
    chip.write(aiTiming, 5, status);
    chip.resetSoftCopies(status);
    board.takeLog();
    chip.flush(portOutput, status); // falls back to 0
    chip.flush(aiTiming, status);   // keeps its value
    EXPECT_EQ(board.takeLog(), (tWrites{{0x24, 32, 0}, {0x118, 16, 5}}));
}

TEST_F(RegisterMap, DoesNothingOnAnError)
{
    // With an error in the status on entry, the calls below neither reach the board nor change a
    // soft copy, not even the forced write. The configuration scope writes nothing either, on
    // entry or on exit.
    status.code = -1;
    chip.set(aiTiming.continuous, 1, status);
    chip.write(aiTrigger.start, 1, status);
    chip.writeFieldById(getFieldID(pfiDirection.id, 1), 1, status);
    {
        tAIConfigurationScope configuration(chip, status);
        chip.write(aiTiming, 1, status, true);
    }
    // Reads answer with all ones instead: 1 for this one-bit field, 0xFFFF for the 16-bit soft
    // copy, ~0u for a read by number.
    EXPECT_EQ(chip.read(aiStatus.fifoEmpty, status), 1u);
    EXPECT_EQ(chip.get(aiStatus), 0xFFFFu);
    EXPECT_EQ(chip.readFieldById(aiEndStatus.id, status), ~0u);
    EXPECT_EQ(board.reads, 0u);
    EXPECT_EQ(board.takeLog(), tWrites{});
    // Still 0, so neither the set nor the forced write left a trace that a later flush could send.
    EXPECT_EQ(chip.get(aiTiming), 0u);
}

// Each scope writes a start bit when it is built and an end bit when it is destroyed. C++ destroys
// ao before ai, so the end bits come in reverse: 0x10, 0x20, the write itself, then 0x200 and
// 0x100.
TEST_F(RegisterMap, ConfigurationScopeBracketsTheWrites)
{
    {
        tAIConfigurationScope ai(chip, status);
        tAOConfigurationScope ao(chip, status);
        chip.write(aiTiming, 1, status);
    }
    EXPECT_EQ(
        board.takeLog(),
        (tWrites{
            {0x190, 16, 0x10}, {0x190, 16, 0x20}, {0x118, 16, 1}, {0x190, 16, 0x200}, {0x190, 16, 0x100}}));
}

TEST_F(RegisterMap, ReportsBadNumbers)
{
    // Each row makes one bad call by number and names the code and source line that it must
    // report. Values are checked here, not cut off: 32 does not fit the five-bit field and is
    // refused with -50005, whereas a set by field name keeps the low bits. The expected lines move
    // whenever code above them in tDravik is edited.
    const struct {
        const char* what;
        i32 code;
        u32 line; // 0: any
        std::function<void()> call;
    } cases[] = {
        {"offset", -50003, 190, [&] { EXPECT_EQ(chip.getRegisterOffset(174, status), ~0u); }},
        {"isDirty", -50003, 251, [&] { EXPECT_FALSE(chip.isDirty(174, status)); }},
        {"markDirty", -50003, 264, [&] { chip.markDirty(174, status); }},
        {"clearDirty", -50003, 277, [&] { chip.clearDirty(~0u, status); }},
        {"lock", -50003, 318, [&] { EXPECT_EQ(chip.getRegisterLock(174, status), 0); }},
        {"flush", -50003, 388, [&] { chip.flushById(aiCommand.id, status); }},
        {"set", -50003, 425, [&] { chip.setFieldById(~0u, 0, status); }},
        {"write, not by number", -50003, 437, [&] { chip.writeFieldById(aiCommand.id, 0, status); }},
        {"named field", -50003, 0, [&] { chip.setFieldById(getFieldID(aiOutputControl.id, 1), 0, status); }},
        {"value", -50005, 0, [&] { chip.setFieldById(getFieldID(pfiSources[0].id, 2), 32, status); }},
        {"whole value", -50005, 0, [&] { chip.writeFieldById(pfiSources[0].id, 0x10000, status); }},
        {"flush read", -50012, 22, [&] { chip.flushById(aiEndStatus.id, status, true); }},
        {"refresh written", -50009, 27, [&] { chip.refreshById(pfiDirection.id, status); }},
        {"set direct", -50012, 34, [&] { chip.setFieldById(aiAcknowledge.id, 0, status); }},
        {"write read", -50012, 42, [&] { chip.writeFieldById(aiEndStatus.id, 0, status); }},
        {"get direct", -50009, 48, [&] { EXPECT_EQ(chip.getFieldById(39, status), 0xDEADBEEF); }},
        {"read direct", -50009, 55, [&] { EXPECT_EQ(chip.readFieldById(39, status), 0xDEADBEEF); }},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        // An error left from the row before would make the call return early, and the row would
        // then check the old code.
        status.clear();
        test.call();
        EXPECT_EQ(status.code, test.code);
        EXPECT_EQ(test.line ? status.getLine() : 0, test.line);
        EXPECT_STREQ(status.getFile(), "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik");
    }
    status.clear();
    // An acknowledge has nothing to flush, and that is no error.
    chip.flushById(aiAcknowledge.id, status, true);
    EXPECT_EQ(status.code, 0);
    // Nothing has emptied the log since the fixture was built, so this also proves that none of
    // the refused calls above wrote to the board.
    EXPECT_EQ(board.takeLog(), tWrites{});
    EXPECT_EQ(chip.getRegisterLock(pfiDirection.id, status), kPFILock);
}

// Writable and readable are separate answers, and a valid register may have neither: aiCommand has
// a number but cannot be used through it. That is no error, unlike a number outside the map.
TEST_F(RegisterMap, TellsWhatARegisterCanByNumber)
{
    const struct {
        const tRegister& reg;
        bool isWritable, isReadable;
    } cases[] = {{pfiDirection, true, false},
                 {aiAcknowledge, true, false},
                 {aiEndStatus, false, true},
                 {aiCommand, false, false}}; // not by number
    for (const auto& [reg, isWritable, isReadable] : cases) {
        EXPECT_EQ(chip.isWritableById(reg.id, status), isWritable) << reg.id;
        EXPECT_EQ(chip.isReadableById(reg.id, status), isReadable) << reg.id;
    }
    // Without the force argument, flushing a read register is accepted, since it is not dirty. The
    // same call with force is refused with -50012.
    chip.flushById(aiEndStatus.id, status); // nothing waits
    EXPECT_EQ(status.code, 0);
    EXPECT_FALSE(chip.isReadableById(174, status));
    EXPECT_EQ(status.code, -50003);
    // The register was not read before, and the status still holds the error of the call above.
    // The answer is cut to the 16 bits of the register, so it is 0xFFFF and not ~0u.
    EXPECT_EQ(chip.getFieldById(aiEndStatus.id, status), 0xFFFFu) << "all ones of its width";
}

TEST(CounterPair, TellsWhereItsFieldsLie)
{
    const tFakeBoard board;
    tStatus2 status;
    nQVYTR100::tCtrPair counters(board.kKey, 0x100, status);
    // A known field that is left out answers mask 0 and shift 0 without an error. A field or
    // register number out of range answers ~0u for both, with -50003. A caller has to look at the
    // status to tell the two apart.
    constexpr struct {
        u32 reg, number, mask, shift;
        i32 code;
    } kCases[] = {{3, 6, 0x1F00, 8, 0},
                  {1, 0, 0xFFFF, 0, 0},
                  {1, 4, 0, 0, 0}, // left out
                  {1, 16, ~0u, ~0u, -50003},
                  {46, 1, ~0u, ~0u, -50003}};
    for (const auto& it : kCases) {
        SCOPED_TRACE(testing::Message() << "register " << it.reg << " field " << it.number);
        status.clear();
        EXPECT_EQ(counters.getFieldMask(getFieldID(it.reg, it.number), status), it.mask);
        EXPECT_EQ(status.code, it.code);
        // Cleared between the two queries, so that the shift is asked for on a clean status and
        // not after the error of the mask.
        status.clear();
        EXPECT_EQ(counters.getFieldShift(getFieldID(it.reg, it.number), status), it.shift);
    }
    for (const u32 unflushed : {23u, 34u}) {
        status.clear();
        counters.flushById(unflushed, status);
        EXPECT_EQ(status.code, -50012);
        EXPECT_EQ(status.getLine(), 20u);
    }
}

TEST(CounterPair, ReportsWhatIsMissing)
{
    using nQVYTR100::tCtrPair;
    const tFakeBoard board;
    // Hands back a copy of the status, so the code, line and component can be checked after the
    // counters are gone.
    const auto construct = [](u32 key) {
        tStatus2 status;
        tCtrPair counters(key, 0x100, status);
        return status;
    };
    EXPECT_EQ(construct(board.kKey).code, 0);
    const tStatus2 unknown = construct(board.kKey + 1);
    EXPECT_EQ(unknown.code, -50002);
    EXPECT_EQ(unknown.getLine(), 342u);
    EXPECT_STREQ(unknown.getComponent(), "qvytrp");
    // The switch is not tied to an object, so it is turned back by hand. The check in between is
    // an EXPECT for that reason: an ASSERT would leave the function on failure, and the tree would
    // stay hidden for the tests that follow.
    nSimulation::hideDeviceTree(true);
    EXPECT_EQ(construct(board.kKey).code, -50004);
    nSimulation::hideDeviceTree(false);
}
}
