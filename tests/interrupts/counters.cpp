// The interrupts and the fields of the board's two counters.
#include "objects/codegen/qvytr/qvytr/tCtrPair.h"
#include "objects/codegen/qvytr/qvytr/tYTRCtrInterruptDispatcher.h"
#include "tests/interrupts/tInterruptBench.h"

using namespace nQVYTR100;

namespace {
// Members are built in this order: the pair needs the board and the status, both helpers need the
// pair, and the dispatcher works through the standalone helper.
struct Counters : testing::Test {
    tRaisedBoard board;
    tStatus2 status;
    tCtrPair pair{tRaisedBoard::kKey, 0x100, status};
    tYTRCtrHelper embedded{true, pair}, standalone{false, pair};
    tYTRCtrInterruptDispatcher dispatcher{standalone};
};

TEST_F(Counters, FieldsOfTheCounterInItsRegisters)
{
    embedded.writeCounterField(3, 53, 1, status); // counter 1: acknowledge A
    dispatcher.acknowledgeInterruptA(0, status);
    standalone.writeCounterField(0, 23, 1, status);
    standalone.writeCounterField(1, 56, 1, status);
    // One entry for each write above, in order: offset, width in bits, value. Acknowledging A
    // writes 0x4000 for either counter, at 0x104 for counter 0 and at 0x106 for counter 1.
    EXPECT_EQ(
        board.takeWrites(),
        (tRegisterValues{{0x106, 16, 0x4000}, {0x104, 16, 0x4000}, {0x1B8, 16, 1}, {0x196, 16, 0x400}}));
    // The value 2 has bit 0 clear and bit 1 set, so counter 0 reads 0 and counter 1 reads 1.
    board.overrideRead(0x136, 16, [] { return 2; });
    EXPECT_EQ(embedded.readCounterField(0, 68, status), 0u); // one register for both
    EXPECT_EQ(embedded.readCounterField(1, 68, status), 1u);
    EXPECT_EQ(status.code, 0);

    // Field 23 was accepted by the standalone helper above, but the embedded one lacks it. A
    // refused read answers with all bits set, and a refused write reaches no register.
    for (const u32 missing : {23u, 81u}) {
        tStatus2 refused;
        embedded.writeCounterField(0, missing, 1, refused);
        EXPECT_EQ(refused.code, -50003);
        refused.clear();
        EXPECT_EQ(embedded.readCounterField(0, missing, refused), 0xFFFFFFFF);
        EXPECT_EQ(refused.code, -50003);
    }
    EXPECT_TRUE(board.takeWrites().empty());
}

TEST_F(Counters, HandlerAComesBeforeHandlerB)
{
    constexpr u32 kSecondaryWanted = 1, kHandled = 2;
    tCountingHandler a(board), b(board);
    EXPECT_EQ(dispatcher.handlePrimaryInterrupt(0), kHandled) << "without a handler";
    // A has no handler for the secondary pass, B has one for both.
    dispatcher.getSourceA(0) = {&a, nullptr};
    dispatcher.getSourceB(0) = {&b, &b};
    dispatcher.enableInterruptA(0, status);
    board.takeWrites();

    // The value 8 reports A as pending. A takes the interrupt, so B is not asked.
    board.overrideRead(0x104, 16, [] { return 8; });
    EXPECT_EQ(dispatcher.handlePrimaryInterrupt(0), kSecondaryWanted);
    EXPECT_EQ(board.takeWrites(), (tRegisterValues{{0x104, 16, 0x4000}}));
    EXPECT_EQ(b.primary, 0u);
    // An answer of 0 means that the handler did nothing, so nothing is acknowledged.
    a.answer = 0;
    EXPECT_EQ(dispatcher.handlePrimaryInterrupt(0), kHandled);
    EXPECT_TRUE(board.takeWrites().empty());

    // With A not pending the interrupt goes to B, and its secondary call is left waiting.
    board.overrideRead(0x104, 16, [] { return 0; });
    EXPECT_EQ(dispatcher.handlePrimaryInterrupt(0), kSecondaryWanted);
    a.answer = 2;
    board.overrideRead(0x104, 16, [] { return 8; });
    dispatcher.handlePrimaryInterrupt(0); // A wants a secondary call that nobody takes
    // B's waiting call is made once; the second pass finds it used up.
    EXPECT_EQ(dispatcher.handleSecondaryInterrupt(), 4u);
    EXPECT_EQ(dispatcher.handleSecondaryInterrupt(), 4u);
    EXPECT_EQ(b.secondary, 1u);
}

TEST_F(Counters, DisablingDropsTheWaitingSecondaryCall)
{
    tCountingHandler handler(board);
    dispatcher.getSourceB(1) = {&handler, &handler};
    dispatcher.enableInterruptB(1, status);
    dispatcher.handlePrimaryInterrupt(1);
    // Comes between the two passes, so the secondary call that the primary one asked for has to be
    // withdrawn.
    dispatcher.disableInterruptB(1, status);
    dispatcher.handleSecondaryInterrupt();
    EXPECT_EQ(handler.primary, 1u);
    EXPECT_EQ(handler.secondary, 0u);
}
}
