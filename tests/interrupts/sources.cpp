// From the board's one interrupt line to the handlers of the chip's sources.
#include "platform/qvvunp/thread.h"
#include "tests/interrupts/tInterruptBench.h"

using namespace nQVUJRLP100;

namespace {
// One simulated board with its dispatcher for each test. Tests install counting handlers, enable
// sources, raise register values on the board and compare the calls and the writes that follow.
struct InterruptSources : testing::Test {
    void install(tInterruptSource source, tCountingHandler& handler)
    {
        // The same handler serves both passes, so its two counters tell how far an interrupt came.
        dispatcher.install(source, &handler, &handler, status);
    }

    // The order matters: the bus comes from the board, the chip from the bus and the dispatcher
    // from the chip. They are destroyed the other way round.
    tRaisedBoard board;
    tStatus2 status;
    iBus* bus = board.node->getBus(&status.code);
    nDravik::tDravik chip{bus, bus->openWindow(0, 0, 0, 0, &status.code), status};
    tDravikInterruptDispatcher dispatcher{chip, 1, status};
};

// One way a source can show itself. Register values are offset, width in bits and value. For
// kAIFIFOOverflow, 0x8400 at 0x104 is the pending bit 0x8000 plus the source's own 0x0400.
struct tCase {
    tInterruptSource source;
    tRegisterValues status;
    // The writes expected from the primary pass, in order. It is empty for sources such as the
    // FIFO levels, which end when the data is moved and not by an acknowledge.
    tRegisterValues acknowledge;
};

// clang-format off
const tCase kCases[] = {
    {kAIFIFO,          {{0x104, 16, 0x8000}}, {}},                                   // not empty
    {kAIFIFO,          {{0x104, 16, 0xB000}}, {}},                                   // half full
    {kAIFIFOOverflow,  {{0x104, 16, 0x8400}}, {{0x104, 16, 0x2000}}},
    {kAIOverrun,       {{0x104, 16, 0x8800}}, {{0x104, 16, 0x2000}}},
    {kAIRecordEnd,     {{0x104, 16, 0x8040}}, {{0x104, 16, 0x0100}}},
    {kAISource4,       {{0x104, 16, 0x8080}}, {{0x104, 16, 0x0200}}},
    {kAISource5,       {{0x104, 16, 0x8100}}, {{0x104, 16, 0x0400}}},
    {kAIScanStart,     {{0x104, 16, 0x8020}}, {{0x104, 16, 0x0800}}},
    {kAIScanEnd,       {{0x104, 16, 0x8010}}, {{0x104, 16, 0x1000}}},
    {kAOGenerationEnd, {{0x106, 16, 0x8080}}, {{0x106, 16, 0x0100}}},
    {kAOFIFO,          {{0x106, 16, 0x9002}}, {}},
    {kAOFIFOError0,    {{0x88, 8, 1}, {0xA1, 8, 1}}, {}},
    {kAOFIFOError1,    {{0x88, 8, 1}, {0xA1, 8, 2}}, {}},
    {kAOFIFOError2,    {{0x88, 8, 1}, {0xA1, 8, 4}}, {}},
    {kAOFIFOError3,    {{0x88, 8, 1}, {0xA1, 8, 8}}, {}},
    {kAOUnderflow,     {{0x106, 16, 0x8200}}, {{0x106, 16, 0x2000}}},
    {kAOStartTrigger,  {{0x106, 16, 0x8100}}, {{0x106, 16, 0x0200}}},
    {kAOSource16,      {{0x106, 16, 0x8400}}, {{0x106, 16, 0x0800}}},
    {kAOSource17,      {{0x106, 16, 0x8000}, {0x13A, 16, 4}}, {{0x106, 16, 0x1000}}},
    {kAORearmedEnd,    {{0x106, 16, 0x8040}}, {{0x106, 16, 0x0080}}},
    {kAOUpdate,        {{0x106, 16, 0x8020}}, {{0x106, 16, 0x0400}}},
    {kCDIData,         {{0x88, 8, 1}, {0x224, 32, 1 << 18}}, {}},
    {kCDIBufferError,  {{0x88, 8, 1}, {0x224, 32, 1 << 20}}, {{0x224, 32, 0x8000}}},
    {kCDIOverrun,      {{0x88, 8, 1}, {0x224, 32, 1 << 19}}, {{0x224, 32, 0x8000}}},
    {kCDOData,         {{0x88, 8, 1}, {0x224, 32, 1 << 2}},  {}},
    {kCDOBufferError,  {{0x88, 8, 1}, {0x224, 32, 1 << 4}},  {{0x224, 32, 0x4000}}},
    {kCDOOverrun,      {{0x88, 8, 1}, {0x224, 32, 1 << 3}},  {{0x224, 32, 0x4000}}},
    {kCDOEmpty,        {{0x88, 8, 1}, {0x224, 32, 1 << 0}},  {}},
    {kChangeDetection, {{0x240, 32, 0x10}}, {{0x250, 32, ~0u}}},
    {kChangeDetection, {{0x244, 32, 0x10}}, {{0x250, 32, ~0u}, {0x254, 32, ~0u}}},
    {kCounter0B,       {{0x104, 16, 0x8000}, {0x1B8, 16, 0x8000}}, {{0x104, 16, 0x8000}}},
    {kCounter0A,       {{0x104, 16, 0x8008}}, {{0x104, 16, 0x4000}}},
    {kCounter1B,       {{0x106, 16, 0x8000}, {0x1BA, 16, 0x8000}}, {{0x106, 16, 0x8000}}},
    {kCounter1A,       {{0x106, 16, 0x8008}}, {{0x106, 16, 0x4000}}},
};
// clang-format on

TEST_F(InterruptSources, EachReachesItsHandlerInBothPassesUntilDisabled)
{
    for (const tCase& it : kCases) {
        SCOPED_TRACE(testing::Message() << "source " << u32{it.source} << ", " << it.status.back());
        tCountingHandler handler(board);
        install(it.source, handler);
        // Installing alone must not let the interrupt through.
        board.raise(it.status);
        EXPECT_EQ(handler.primary, 0u) << "not enabled yet";

        dispatcher.enable(it.source, status);
        // Drops the writes made by enabling, so that the comparison below sees the acknowledge
        // alone.
        board.takeWrites();
        board.raise(it.status);
        EXPECT_EQ(board.takeWrites(), it.acknowledge);
        // The acknowledge has been written although the secondary pass is yet to run; settle lets
        // it run.
        EXPECT_EQ(handler.secondary, 0u);
        nSimulation::settle();
        EXPECT_EQ(handler.primary, 1u);
        EXPECT_EQ(handler.secondary, 1u);

        dispatcher.disable(it.source, status);
        // The same registers again: the source is still pending on the chip but must reach nobody.
        board.raise(it.status);
        nSimulation::settle();
        EXPECT_EQ(handler.primary, 1u);
        // The handler ends with this turn of the loop, so the dispatcher has to let go of it
        // first.
        dispatcher.remove(it.source);
    }
    EXPECT_EQ(status.code, 0);
}

TEST_F(InterruptSources, LevelsRestWhileTheirFIFONeedsNothing)
{
    tCountingHandler handler(board);
    for (const tInterruptSource source : {kAIFIFO, kAOFIFO}) {
        install(source, handler);
        dispatcher.enable(source, status);
    }
    // Both groups are pending, but 0x1000 at 0x104 marks an empty input and 0xE002 a full output.
    // A handler called now could move nothing, and with a level the interrupt would come straight
    // back.
    board.raise({{0x104, 16, 0x9000}, {0x106, 16, 0xE002}}); // input empty, output full
    EXPECT_EQ(handler.primary, 0u);
}

// What the simulated board does by itself, up to the line that falls with the acknowledge.
TEST_F(InterruptSources, EventsOfTheBoardArriveOnce)
{
    using tBoard = tSimulatedBoard;
    constexpr std::pair<tInterruptSource, tBoard::tEvent> kEvents[] = {
        {kAIFIFOOverflow, tBoard::kAIOverflow},     {kAIOverrun, tBoard::kAIOverrun},
        {kCDIBufferError, tBoard::kCDIBufferError}, {kCDIOverrun, tBoard::kCDIOverrun},
        {kCDOBufferError, tBoard::kCDOBufferError}, {kCDOOverrun, tBoard::kCDOOverrun},
        {kCounter0A, tBoard::kCounter0A},           {kCounter0B, tBoard::kCounter0B},
        {kCounter1A, tBoard::kCounter1A},           {kCounter1B, tBoard::kCounter1B},
    };
    // The board now drives the interrupt line from its own state, where the other tests raise it
    // by hand.
    board.usesOwnLine = true;
    for (const auto& [source, event] : kEvents) {
        SCOPED_TRACE(testing::Message() << "source " << u32{source});
        tCountingHandler handler(board);
        install(source, handler);
        dispatcher.enable(source, status);
        board.inject(event);
        nSimulation::takeInterrupts();
        nSimulation::settle();
        // A single call shows that the acknowledge has reached the board: a line that stayed up
        // would bring the interrupt again.
        EXPECT_EQ(handler.primary, 1u);
        EXPECT_EQ(handler.secondary, 1u);
        dispatcher.disable(source, status);
        dispatcher.remove(source);
    }
}

TEST_F(InterruptSources, PairsShareAcknowledgeAndEnable)
{
    // The value in both has the bits of the two sources set: 0x8C00 is 0x8000 with 0x0400 and
    // 0x0800, 0x180000 is bits 20 and 19, and 0x18 is bits 4 and 3. The first pair needs one
    // register for everything, the others announce themselves at 0x88.
    constexpr struct {
        tInterruptSource first, second;
        tRegisterValue pending, both, acknowledge;
    } kPairs[] = {
        {kAIFIFOOverflow, kAIOverrun, {0x104, 16, 0x8C00}, {0x104, 16, 0x8C00}, {0x104, 16, 0x2000}},
        {kCDIBufferError, kCDIOverrun, {0x88, 8, 1}, {0x224, 32, 0x180000}, {0x224, 32, 0x8000}},
        {kCDOBufferError, kCDOOverrun, {0x88, 8, 1}, {0x224, 32, 0x18}, {0x224, 32, 0x4000}},
    };
    for (const auto& pair : kPairs) {
        SCOPED_TRACE(testing::Message() << "source " << u32{pair.first});
        // The second handler answers 1, handled without a secondary call; the first one asks for
        // it by default. That is why their secondary counts differ below.
        tCountingHandler first(board), second(board, 1);
        install(pair.first, first);
        install(pair.second, second);
        dispatcher.enable(pair.first, status);
        dispatcher.enable(pair.second, status);
        board.takeWrites();
        board.raise({pair.pending, pair.both});
        nSimulation::settle();
        // Two handlers ran, yet the shared acknowledge is written once.
        EXPECT_EQ(board.takeWrites(), tRegisterValues{pair.acknowledge});
        EXPECT_EQ(first.secondary, 1u);
        EXPECT_EQ(second.secondary, 0u);

        dispatcher.disable(pair.first, status);
        board.raise({pair.pending, pair.both});
        // Switching the first off has silenced the second as well, since they share one enable on
        // the chip.
        EXPECT_EQ(second.primary, 1u);
        dispatcher.enable(pair.second, status);
        board.raise({pair.pending, pair.both});
        // Enabling the second brings the shared enable back, but the first stays off in the
        // dispatcher and is not called.
        EXPECT_EQ(second.primary, 2u);
        EXPECT_EQ(first.primary, 1u);
        dispatcher.remove(pair.first);
        dispatcher.remove(pair.second);
    }
}

// One acknowledge serves both: the second error would be lost.
TEST_F(InterruptSources, TheSecondOfAPairIsHeardWhenTheFirstSwitchesItselfOff)
{
    const struct {
        tInterruptSource first, second;
        tRegisterValues status;
    } kPairs[] = {
        {kAIFIFOOverflow, kAIOverrun, {{0x104, 16, 0x8C00}}},
        {kCDIBufferError, kCDIOverrun, {{0x88, 8, 1}, {0x224, 32, 0x180000}}},
    };
    for (const auto& pair : kPairs) {
        SCOPED_TRACE(testing::Message() << "source " << u32{pair.first});
        // Runs a test's own code in the middle of the primary pass, before it answers.
        struct tEnding : tCountingHandler {
            using tCountingHandler::tCountingHandler;
            u32 handleInterrupt() override
            {
                onCall();
                return tCountingHandler::handleInterrupt();
            }
            std::function<void()> onCall;
        } first(board);
        tCountingHandler second(board);
        // Disables its own source and makes the dispatcher read the status register again, which
        // now says 0. The second handler is reached only if the pass goes by what it read at its
        // start.
        first.onCall = [&] {
            tStatus2 own;
            dispatcher.disable(pair.first, own);
            board.overrideRead(0x104, 16, [] { return 0; });
            dispatcher.readAIFIFOOverflow(own); // the chip has other news by now
        };
        install(pair.first, first);
        install(pair.second, second);
        dispatcher.enable(pair.first, status);
        dispatcher.enable(pair.second, status);
        board.raise(pair.status);
        EXPECT_EQ(first.primary, 1u);
        EXPECT_EQ(second.primary, 1u);
        // The second was not disabled by name, but its enable went with that of the first.
        board.raise(pair.status);
        EXPECT_EQ(second.primary, 1u) << "off together with the first";
        dispatcher.remove(pair.first);
        dispatcher.remove(pair.second);
    }
}

// The first error of an input ends it: the handler switches all its sources off.
TEST_F(InterruptSources, AHandlerMayDisableAndRemoveWhatWouldFollow)
{
    struct tStopping : tCountingHandler {
        using tCountingHandler::tCountingHandler;
        u32 handleInterrupt() override
        {
            tStatus2 own;
            // Unlike the handler in the test before, this one switches its neighbours off by name,
            // so they must not be called any more, even though they were pending when the pass
            // began.
            for (const tInterruptSource source : {kCDIBufferError, kCDIOverrun, kCDIData})
                dispatcher->disable(source, own);
            // Takes the registration away while the pass is still under way, so the dispatcher
            // must look again before it calls what follows.
            dispatcher->remove(kCDIData);
            return tCountingHandler::handleInterrupt();
        }
        tDravikInterruptDispatcher* dispatcher = nullptr;
    } stopping(board);
    // The inherited constructors know nothing of this pointer, so it is set before the handler can
    // be called.
    stopping.dispatcher = &dispatcher;
    tCountingHandler other(board);
    install(kCDIBufferError, stopping);
    install(kCDIOverrun, other);
    install(kCDIData, other);
    for (const tInterruptSource source : {kCDIBufferError, kCDIOverrun, kCDIData})
        dispatcher.enable(source, status);
    // 0x1C0000 is bits 18 to 20: data, overrun and buffer error at once.
    board.raise({{0x88, 8, 1}, {0x224, 32, 0x1C0000}});
    EXPECT_EQ(stopping.primary, 1u);
    EXPECT_EQ(other.primary, 0u);
    EXPECT_EQ(board.lastWrite(0x224), 0x8000u) << "acknowledged all the same";
}

TEST_F(InterruptSources, ScanEndLeavesTheScanStartToItsOwnHandler)
{
    tCountingHandler handler(board);
    install(kAIScanEnd, handler);
    dispatcher.enable(kAIScanEnd, status);
    // Enabled without a handler. The board reports the end alone, and acknowledging the start too
    // would write 0x0800 beside the expected 0x1000.
    dispatcher.enable(kAIScanStart, status);
    board.takeWrites();
    board.raise({{0x104, 16, 0x8010}});
    EXPECT_EQ(board.takeWrites(), (tRegisterValues{{0x104, 16, 0x1000}}));
}

TEST_F(InterruptSources, AllAreSwitchedAtOnce)
{
    tCountingHandler handler(board);
    install(kAIRecordEnd, handler);
    dispatcher.enable(kAIRecordEnd, status);
    // The common switch leaves the choice of single sources alone: after enableInterrupts the
    // record end works without being enabled again.
    dispatcher.disableInterrupts(status);
    board.raise({{0x104, 16, 0x8040}});
    EXPECT_EQ(handler.primary, 0u);
    dispatcher.enableInterrupts(status);
    board.raise({{0x104, 16, 0x8040}});
    EXPECT_EQ(handler.primary, 1u);
}

TEST_F(InterruptSources, TheInputFIFOCanBePolled)
{
    EXPECT_FALSE(dispatcher.isAIFIFOEnabled() || dispatcher.areAIErrorsEnabled());
    dispatcher.enable(kAIFIFO, status);
    EXPECT_TRUE(dispatcher.isAIFIFOEnabled());
    EXPECT_FALSE(dispatcher.areAIErrorsEnabled());
    dispatcher.enable(kAIOverrun, status);
    EXPECT_TRUE(dispatcher.areAIErrorsEnabled());

    // 0x1000 marks an empty FIFO, so 0 means that data is there. 0x3000 and 0x5400 ask for reading
    // in spite of that bit, and 0x0400 in the last one is the overflow.
    constexpr struct {
        u32 flags;
        bool wantsReading, hasOverflown;
    } kCases[] = {{0x1000, false, false}, {0, true, false}, {0x3000, true, false}, {0x5400, true, true}};
    tStatus2 failed;
    failed.code = -1;
    for (const auto& it : kCases) {
        SCOPED_TRACE(it.flags);
        board.overrideRead(0x104, 16, [&] { return it.flags; });
        EXPECT_EQ(dispatcher.readAIFIFOCondition(status), it.wantsReading);
        EXPECT_EQ(dispatcher.readAIFIFOOverflow(status), it.hasOverflown);
        // After an earlier error both answers are false, whatever the register says.
        EXPECT_FALSE(dispatcher.readAIFIFOCondition(failed) || dispatcher.readAIFIFOOverflow(failed));
    }

    board.takeWrites();
    // A failed status suppresses the write, whereas a null status is allowed and lets it happen.
    dispatcher.acknowledgeAIErrors(&failed);
    EXPECT_TRUE(board.takeWrites().empty());
    dispatcher.acknowledgeAIErrors(nullptr);
    EXPECT_EQ(board.takeWrites(), (tRegisterValues{{0x104, 16, 0x2000}}));
}

TEST_F(InterruptSources, NothingIsAcknowledgedThatNobodyHandled)
{
    // The answer 0 says that the handler did not take the interrupt. It is called, but the source
    // stays pending on the chip.
    tCountingHandler handler(board, 0);
    install(kAIRecordEnd, handler);
    dispatcher.enable(kAIRecordEnd, status);
    board.takeWrites();
    board.raise({{0x104, 16, 0x8040}});
    EXPECT_EQ(handler.primary, 1u);
    EXPECT_TRUE(board.takeWrites().empty());
}

TEST_F(InterruptSources, DisablingDropsTheWaitingSecondaryCall)
{
    tCountingHandler handler(board);
    install(kAIRecordEnd, handler);
    dispatcher.enable(kAIRecordEnd, status);
    board.raise({{0x104, 16, 0x8040}});
    // Falls between the two passes: the primary call has happened, and the secondary one it asked
    // for must not reach a disabled source.
    dispatcher.disable(kAIRecordEnd, status);
    nSimulation::settle();
    EXPECT_EQ(handler.primary, 1u);
    EXPECT_EQ(handler.secondary, 0u);
}

// Taking the registration back waits for a running secondary pass; a new handler comes just then.
TEST_F(InterruptSources, AHandlerInstalledWhileTheLastOneLeavesIsCalled)
{
    struct tSlow : tCountingHandler {
        using tCountingHandler::tCountingHandler;
        void handleSecondaryInterrupt() override { tThreadUtility::sleep(5); }
    } leaving(board);
    tCountingHandler coming(board);
    install(kAIRecordEnd, leaving);
    dispatcher.enable(kAIRecordEnd, status);
    board.raise({{0x104, 16, 0x8040}});
    nSimulation::settle();
    // Removing runs on a thread of its own because it may block. The short sleep lets it begin
    // before the new handler is installed.
    nSimulation::tHostThread remover([&] { dispatcher.remove(kAIRecordEnd); });
    tThreadUtility::sleep(1);
    install(kAOUpdate, coming);
    dispatcher.enable(kAOUpdate, status);
    // Joined before the board raises anything, so that the removal cannot interfere with the
    // result any more.
    remover.join();
    board.raise({{0x106, 16, 0x8020}});
    EXPECT_EQ(coming.primary, 1u);
    EXPECT_TRUE(dispatcher.detachHandler(nullptr, true)) << "the bus would go on calling";
}

TEST_F(InterruptSources, TheLastHandlerTakesTheRegistrationAlong)
{
    tCountingHandler first(board), second(board);
    install(kAIRecordEnd, first);
    EXPECT_FALSE(dispatcher.attachHandler(status)) << "the first handler did that";
    install(kAOUpdate, second);
    // One handler remains, so the registration with the bus has to stay.
    dispatcher.remove(kAIRecordEnd);
    dispatcher.enable(kAOUpdate, status);
    board.raise({{0x106, 16, 0x8020}});
    EXPECT_EQ(second.primary, 1u);

    board.takeWrites();
    dispatcher.remove(kAOUpdate);
    // With the last handler gone, 0x8000 is written to 0x176 and taken back, and then 0x88 is
    // cleared. The comparison pins this order.
    EXPECT_EQ(board.takeWrites(), (tRegisterValues{{0x176, 16, 0x8000}, {0x176, 16, 0}, {0x88, 8, 0}}));
    EXPECT_FALSE(dispatcher.detachHandler(nullptr, true)) << "nothing left to give back";

    tStatus2 failed;
    // With an error already in the status, install leaves the source without a handler.
    failed.code = -1;
    dispatcher.install(kAIRecordEnd, &first, &first, failed);
    EXPECT_FALSE(dispatcher.isInstalled(kAIRecordEnd));
}
}
