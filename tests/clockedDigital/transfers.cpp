// Transfers that run by themselves, with the host's buffer at their other end.
#include "tests/clockedDigital/tRig.h"

namespace {
// Runs the clocked digital input and output transfers on a simulated board and compares what
// arrives with the counted numbers that were sent. Samples travel between a FIFO and the host's
// buffer, moved by DMA or by interrupts. tByDMA and tByInterrupt offer commit, start and stop with
// the same signatures, so tRun and the typed tests work with either. Within committed, a run fills
// or sizes the buffer, starts the transfer, then the clock, waits for the end and stops. Expected
// errors and warnings go to statuses of their own, because the rig's shared status must still be 0
// when it is destroyed.
constexpr u32 kWidth = 4, kDepth = 2047, kHalf = 1024;

// What the framework and the supervisors do with a transfer, in their order.
struct tHost : tRig {
    // The channel is reserved in the body, when `channels` exists, and before the members of a
    // derived host are built, which already dereference dmaChannel.
    tHost() { dmaChannel = channels.reserveChannel(status); }
    // Runs after the coordinators of tByDMA are gone, so none of them outlives the reservation. A
    // failed release still shows, since ~tRig checks the status later.
    ~tHost() { channels.releaseChannel(dmaChannel, status); }

    nQVGRODR100::tVUNDMAReservationStrategy channels{kKey, status};
    nQVGRODR100::tDMAChannel* dmaChannel;
    nQVGRORL100::tStreamBuffer buffer;
    // The direction of the current run. coordinator(), configureBuffer() and
    // tByInterrupt::commit() read it, so it has to be set before them; committed() does that.
    bool isOutput = false;
};

struct tByDMA : tHost {
    template <class Transfer> void commit(Transfer& transfer, auto& fifo, u32 total)
    {
        // Partner, configuration and channel come before registerObservers: once registered, a DMA
        // transfer refuses configure and setPartner with -223748.
        partner.setCoordinator(&coordinator());
        transfer.configure({total ? kCDIOFinite : kCDIOContinuous}, status);
        transfer.setPartner(&partner, status);
        transfer.setDMAChannel(dmaChannel);
        transfer.registerObservers(status);
        // Without a third argument the flag is just noted and does not reach the hardware yet.
        // Once handlers are installed, a FIFO without it is not ready.
        fifo.setPrimaryModeFlag(1, status);
        transfer.commit(status);
        fifo.installHandlers(status);
    }
    template <class Transfer> void start(Transfer& transfer, auto& fifo, u32 total)
    {
        transfer.arm(status);
        fifo.enableInterrupts(status);
        // The coordinator counts bytes, so 5000 samples become 20000; 0 stands for a continuous
        // run. It is started before the transfer, so that the channel is running when samples
        // begin to move.
        coordinator().start(total * kWidth, status);
        transfer.start(status);
    }
    template <class Transfer> void stop(Transfer& transfer, auto& fifo, tStatus2& outcome)
    {
        // Only what the transfer says about the run goes to `outcome`. The remaining steps report
        // to the shared status, so a test that expects a warning or an error still notices a
        // failing cleanup.
        transfer.stop(outcome);
        coordinator().stop(status);
        transfer.disarm(status);
        fifo.disableInterrupts(status);
    }
    nQVGRODR100::tDMATransferCoordinator& coordinator() { return isOutput ? output : input; }

    // Both directions share one channel and one buffer, and differ in the last argument. Only the
    // coordinator that isOutput selects is started.
    nQVGRODR100::tDMATransferCoordinator input{bus.getPlatformBus(), *dmaChannel, buffer, 0};
    nQVGRODR100::tDMATransferCoordinator output{bus.getPlatformBus(), *dmaChannel, buffer, 1};
    tCDIO_DMATransferPartner partner;
};

struct tByInterrupt : tHost {
    template <class Transfer> void commit(Transfer& transfer, auto& fifo, u32 total)
    {
        // Both ends are linked whatever the direction, but just one becomes the partner below.
        source.link(&buffer, &cdio.cdoFIFO);
        destination.link(&buffer, &cdio.cdiFIFO);
        if (isOutput)
            transfer.setPartner(&source);
        else
            transfer.setPartner(&destination);
        // The total is fixed here for all runs of this commit, while with DMA it is handed over
        // again at each start. The prefill is at most half a FIFO: 1024 for a total of 5000, 100
        // for 100, and 0 for a continuous run.
        transfer.configure({.chunkLimit = chunkLimit,
                            .transferUnit = kHalf,
                            .mode = total ? kCDIOFinite : kCDIOContinuous,
                            .totalSamples = total,
                            .prefillCount = prefill ? prefill : std::min(kHalf, total)});
        transfer.registerObservers(status);
        fifo.setPrimaryModeFlag(1, status);
        transfer.commit(status);
        fifo.installHandlers(status);
    }
    // The unnamed total keeps the signature equal to that of tByDMA::start; this mechanism got its
    // total in commit.
    template <class Transfer> void start(Transfer& transfer, auto& fifo, u32)
    {
        transfer.arm(status);
        fifo.enableInterrupts(status);
        transfer.start(status);
    }
    template <class Transfer> void stop(Transfer& transfer, auto& fifo, tStatus2& outcome)
    {
        transfer.stop(outcome);
        transfer.disarm(status);
        fifo.disableInterrupts(status);
    }

    // A prefill of 0 selects the default computed in commit. Both values are read there, so a test
    // must set them before it calls committed. The default chunkLimit is 4094 samples, two full
    // FIFOs.
    u32 prefill = 0, chunkLimit = 2 * kDepth;
    tCDIInterruptTransferDestination destination;
    tCDOInterruptTransferSource source;
};

// Adds to either host what does not depend on the mechanism. Since the base is a template
// parameter, its members need `this->` to be found.
template <class Host> struct tRun : Host {
    auto& inputTransfer()
    {
        // The branch not taken is discarded, which lets `auto&` deduce one type although the two
        // transfers are of different classes.
        if constexpr (std::is_same_v<Host, tByDMA>)
            return this->cdio.cdiDMATransfer;
        else
            return this->cdio.cdiInterruptTransfer;
    }
    auto& outputTransfer()
    {
        if constexpr (std::is_same_v<Host, tByDMA>)
            return this->cdio.cdoDMATransfer;
        else
            return this->cdio.cdoInterruptTransfer;
    }

    // Calls `work` with the transfer and the FIFO of a direction, between commit and uncommit.
    template <class Work> void committed(bool output, u32 total, Work&& work)
    {
        // Comes first, since commit and, later, the buffer and the coordinator depend on the
        // direction.
        this->isOutput = output;
        const auto run = [&](auto& transfer, auto& fifo) {
            this->commit(transfer, fifo, total);
            // A failed commit returns from this lambda, so `work` does not run on a transfer that
            // is not set up. It does not leave the calling test.
            ASSERT_EQ(this->status.code, 0);
            work(transfer, fifo);
            transfer.uncommit(this->status);
            fifo.removeHandlers();
            transfer.unregisterObservers(this->status);
        };
        if (output) return run(outputTransfer(), this->cdio.cdoFIFO);
        // Makes the lines inputs, so that the FIFO samples the counting clock and not levels
        // driven by the board itself.
        this->readLines();
        run(inputTransfer(), this->cdio.cdiFIFO);
    }

    // Gives an output its samples.
    void configureBuffer(u32 room, u32 total, u32 filled)
    {
        // The buffer is told a total just for inputs; for an output the argument is ignored and 0
        // is passed. The first argument is in samples, while write() below takes bytes.
        this->buffer.configure(room, kWidth, this->isOutput ? 0 : total, 0, this->status);
        const std::vector<u32> samples = countUp(filled);
        this->buffer.write(reinterpret_cast<const u8*>(samples.data()), filled * kWidth, this->status);
    }
    std::vector<u32> readBuffer()
    {
        // Takes whatever is there at the moment without waiting; an empty buffer gives an empty
        // vector.
        std::vector<u32> samples(this->buffer.getAvailable(this->status) / kWidth);
        this->buffer.read(reinterpret_cast<u8*>(samples.data()), samples.size() * kWidth, this->status);
        return samples;
    }
    // How the host heard of the end.
    tStatus2 waitForReason()
    {
        tStatus2 reason;
        EXPECT_EQ(this->buffer.waitForEnd(1000, reason), 1u);
        // Empties the buffer, so that the request for one more sample below cannot be met by data
        // left over and has to give the reason for the end.
        readBuffer();
        this->buffer.waitForData(kWidth, 0, reason);
        return reason;
    }
};

// A fixture is built anew for each test, so every test and mechanism begins with its own board,
// channel and buffer. Runs inside one test share them.
template <class Host> struct Transfers : testing::Test {
    tRun<Host> rig;
};
using tMechanisms = testing::Types<tByDMA, tByInterrupt>;
TYPED_TEST_SUITE(Transfers, tMechanisms);
}

// The totals lie around the sizes that matter: a single sample, one below half a FIFO, exactly
// half, a full FIFO, and 5000, which is 4 halves and a rest of 904. Two runs within one commit
// show that nothing of the first is carried into the second.
TYPED_TEST(Transfers, moveExactlyTheSamplesOfAFiniteRun)
{
    auto& rig = this->rig;
    for (const bool isOutput : {false, true})
        for (const u32 total : {1, 1023, 1024, 2047, 5000})
            rig.committed(isOutput, total, [&](auto& transfer, auto& fifo) {
                for (const char* run : {"first run", "second run"}) {
                    SCOPED_TRACE(testing::Message()
                                 << (isOutput ? "output of " : "input of ") << total << ", " << run);
                    // Has to precede the start, because an output takes its first samples from the
                    // buffer. The room of 6000 exceeds the largest total, so the buffer cannot cut
                    // a run short.
                    rig.configureBuffer(6000, total, isOutput ? total : 0);
                    rig.start(transfer, fifo, total);
                    // The clock comes after the start: its count begins afresh here, and an input
                    // that was not yet running would miss the first numbers.
                    rig.startClock();
                    tStatus2 outcome;
                    EXPECT_EQ(rig.buffer.waitForEnd(1000, outcome), 1u);
                    tThreadUtility::sleep(30); // the clock goes on: nothing more may come
                    // `outcome` already holds the result of the wait, so the check below covers
                    // both the wait and the stop.
                    rig.stop(transfer, fifo, outcome);
                    EXPECT_EQ(outcome.code, 0);
                    EXPECT_EQ(isOutput ? rig.takeOutputs() : rig.readBuffer(), countUp(total));
                }
            });
}

// At 100 samples per millisecond the 3000 samples need 30 ms. A stop after 15 ms finds about 1500
// done; after 25 ms about 500 are left, few enough to sit in the FIFO alone. Both must give the
// warning 200010.
TYPED_TEST(Transfers, thatAreStoppedEarlyWarnAndLeaveNothingToTheNextRun)
{
    auto& rig = this->rig;
    for (const bool isOutput : {false, true}) {
        SCOPED_TRACE(isOutput ? "output" : "input");
        rig.committed(isOutput, 3000, [&](auto& transfer, auto& fifo) {
            // The second time the last output samples are on their way.
            for (const u32 milliseconds : {15, 25}) {
                rig.configureBuffer(6000, 3000, isOutput ? 3000 : 0);
                rig.start(transfer, fifo, 3000);
                rig.startClock();
                tThreadUtility::sleep(milliseconds);
                tStatus2 outcome;
                rig.stop(transfer, fifo, outcome);
                EXPECT_EQ(outcome.code, 200010);
                // The buffer must have ended by the time stop returns, hence the timeout of 0;
                // otherwise a waiting host would hang after an early stop.
                EXPECT_EQ(rig.buffer.waitForEnd(0, rig.status), 1u);
            }
            // A complete run follows in the same commit. Samples left in the FIFO or the buffer by
            // the stopped runs would shift or lengthen the count compared below.
            rig.configureBuffer(6000, 3000, isOutput ? 3000 : 0);
            rig.start(transfer, fifo, 3000);
            rig.startClock();
            tStatus2 outcome;
            rig.buffer.waitForEnd(1000, outcome);
            rig.stop(transfer, fifo, outcome);
            EXPECT_EQ(outcome.code, 0);
            EXPECT_EQ(isOutput ? rig.takeOutputs() : rig.readBuffer(), countUp(3000));
        });
    }
}

// The FIFO stays armed between a stop and the next start.
TYPED_TEST(Transfers, canBeStartedAgainWithoutAnotherArm)
{
    constexpr u32 kCommands = 0x224, kStopOutput = 1, kStopInput = 4;
    auto& rig = this->rig;
    for (const bool isOutput : {false, true})
        rig.committed(isOutput, 0, [&](auto& transfer, auto& fifo) {
            rig.configureBuffer(6000, 0, isOutput ? 3000 : 0);
            rig.start(transfer, fifo, 0);
            // Only the transfer is stopped and started here, without disarm, arm or the
            // coordinator. A continuous run has no total to fall short of, so the shared status
            // must stay 0.
            transfer.stop(rig.status);
            transfer.start(rig.status);
            if (!isOutput) {
                rig.configureBuffer(6000, 0, 0);
                rig.startClock();
                tThreadUtility::sleep(15); // 1500 samples
                rig.stopClock();
                // One half is all that can be relied on: of about 1500 samples, 1024 fill a unit
                // and the others may still wait in the FIFO.
                EXPECT_GE(rig.readBuffer().size(), kHalf);
            }
            // Logging is switched on just for this stop, so that the command found must come from
            // the restarted run and not from the first stop.
            rig.board.logsWrites = true;
            rig.board.clearWrites();
            transfer.stop(rig.status);
            EXPECT_TRUE(std::ranges::any_of(rig.board.writes, [&](const auto& write) {
                return write.offset == kCommands && write.value == (isOutput ? kStopOutput : kStopInput);
            }));
            rig.board.logsWrites = false;
            rig.stop(transfer, fifo, rig.status);
        });
}

TYPED_TEST(Transfers, thatAreStartedAgainForgetThatTheLastRunWasComplete)
{
    auto& rig = this->rig;
    for (const bool isOutput : {false, true})
        rig.committed(isOutput, 100, [&](auto& transfer, auto& fifo) {
            SCOPED_TRACE(isOutput ? "output" : "input");
            rig.configureBuffer(6000, 100, isOutput ? 100 : 0);
            rig.start(transfer, fifo, 100);
            rig.startClock();
            EXPECT_EQ(rig.buffer.waitForEnd(1000, rig.status), 1u);
            // The run was complete, so this stop gives no warning and can use the shared status.
            transfer.stop(rig.status);
            EXPECT_EQ(rig.status.code, 0);
            rig.stopClock();

            // With the clock halted, the new run cannot move its 100 samples. If the transfer
            // still remembered the earlier completion, the stop below would return 0 instead of
            // 200010.
            transfer.start(rig.status);
            tStatus2 outcome;
            transfer.stop(outcome);
            EXPECT_EQ(outcome.code, 200010);
            // Stopping once more may warn again, which must not reach the shared status. The
            // scratch status goes to transfer.stop alone; the other steps of rig.stop still report
            // normally.
            dropped([&](tStatus2& scratch) { rig.stop(transfer, fifo, scratch); });
            EXPECT_EQ(fifo.getProgrammedPrimaryModeFlag(rig.status), 1);
        });
}

TYPED_TEST(Transfers, endWithWhatWentWrong)
{
    constexpr bool isDMA = std::is_same_v<TypeParam, tByDMA>;
    using tBoard = tSimulatedBoard;
    // Each case gives the error and the source line that reported it, which tells apart places
    // that use the same code. The lines differ by mechanism, and have to be adapted when lines are
    // added above those places.
    const struct {
        bool isOutput;
        std::optional<tBoard::tEvent> event;
        u32 room, filled; // of the host's buffer, in samples
        i32 code;
        u32 line;
    } kCases[] = {
        {false, tBoard::kCDIOverrun, 6000, 0, -200715, isDMA ? 352u : 457u},
        {true, tBoard::kCDOOverrun, 6000, 6000, -200716, isDMA ? 493u : 617u},
        {false, {}, 1000, 0, isDMA ? -200010 : -200222, isDMA ? 330u : 352u},   // a host that does not read
        {true, {}, 6000, 3000, isDMA ? -200016 : -200290, isDMA ? 471u : 453u}, // one that does not write
    };
    auto& rig = this->rig;
    // Total 0 makes the run continuous, so each error has to end both kinds. In the third case
    // 1000 samples of room are full after about 10 ms; in the fourth, the 3000 written last for
    // about 30 ms. Both are well within the second that waitForReason allows.
    for (const auto& it : kCases)
        for (const u32 total : {0, 5000}) {
            SCOPED_TRACE(testing::Message() << it.code << " of " << total);
            rig.committed(it.isOutput, total, [&](auto& transfer, auto& fifo) {
                rig.configureBuffer(it.room, total, it.filled);
                rig.start(transfer, fifo, total);
                rig.startClock();
                tThreadUtility::sleep(1);
                // Injected a millisecond after the clock began, while the run is under way. The
                // buffers of these two cases hold more than 5000 samples, so the event is the sole
                // cause of the end.
                if (it.event) rig.board.inject(*it.event);
                const tStatus2 reason = rig.waitForReason();
                EXPECT_EQ(reason.code, it.code);
                EXPECT_EQ(reason.getLine(), it.line);
                dropped([&](tStatus2& scratch) { rig.stop(transfer, fifo, scratch); });
            });
        }
}

TEST(InterruptTransfers, endWhenOneInterruptMovesTooMuch)
{
    tRun<tByInterrupt> rig;
    // Lowers the limit from 4094 to 1024 samples, no more than a single transferUnit. It must be
    // set before committed, which copies it into the configuration.
    rig.chunkLimit = kHalf;
    for (const auto& [isOutput, line] : {std::pair{false, 406u}, {true, 519u}})
        rig.committed(isOutput, 5000, [&](auto& transfer, auto& fifo) {
            rig.configureBuffer(6000, 5000, isOutput ? 5000 : 0);
            rig.start(transfer, fifo, 5000);
            rig.startClock();
            const tStatus2 reason = rig.waitForReason();
            EXPECT_EQ(reason.code, -200322);
            EXPECT_EQ(reason.getLine(), line);
            dropped([&](tStatus2& scratch) { rig.stop(transfer, fifo, scratch); });
        });
}

TEST(InterruptInput, takesWhatItFindsInTheFIFOWhenItIsArmed)
{
    tRun<tByInterrupt> rig;
    rig.committed(false, 0, [&](auto& transfer, auto& fifo) {
        rig.configureBuffer(6000, 0, 0);
        // The FIFO runs before the transfer does. In 15 ms it collects about 1500 samples: more
        // than the 1024 of one unit and fewer than the 2047 that it holds, so it does not overrun.
        fifo.start(rig.status);
        rig.startClock();
        tThreadUtility::sleep(15);
        rig.stopClock();
        rig.start(transfer, fifo, 0);
        // The clock is halted, so no new sample can trigger the move. One unit of 1024 must come
        // over on arming, and the remaining 476 or so stay behind because they do not fill
        // another.
        EXPECT_EQ(rig.readBuffer(), countUp(kHalf));
        rig.stop(transfer, fifo, rig.status);
    });
}

// 2^31 samples of 4 bytes are 2^33 bytes, which is 0 in 32 bits. Computed that way, the move would
// seem to fit into the room of 100 samples; it must be refused like one for which the host left no
// room.
TEST(InterruptInput, refusesAMoveWhoseSizeNeedsMoreThan32Bits)
{
    tRun<tByInterrupt> rig;
    rig.readLines();
    auto& transfer = rig.cdio.cdiInterruptTransfer;
    rig.destination.link(&rig.buffer, &rig.cdio.cdiFIFO);
    transfer.setPartner(&rig.destination);
    // Set up by hand, because the commit of the host fixes the unit at kHalf. The largest
    // chunkLimit keeps that check from ending the run first.
    transfer.configure({.chunkLimit = ~0u, .transferUnit = 1u << 31, .mode = kCDIOContinuous});
    transfer.registerObservers(rig.status);
    rig.cdio.cdiFIFO.setPrimaryModeFlag(0, rig.status);
    transfer.commit(rig.status);
    rig.cdio.cdiFIFO.installHandlers(rig.status);
    rig.configureBuffer(100, 0, 0);
    rig.start(transfer, rig.cdio.cdiFIFO, 0);
    rig.startClock();
    const tStatus2 reason = rig.waitForReason();
    EXPECT_EQ(reason.code, -200222);
    EXPECT_EQ(reason.getLine(), 352u);
    rig.stop(transfer, rig.cdio.cdiFIFO, rig.status);
    rig.cdio.cdiFIFO.removeHandlers();
    transfer.unregisterObservers(rig.status);
}

// An armed FIFO asks for samples, also when there is no run that could bring them.
TEST(InterruptOutput, silencesAFIFOThatWasArmedAloneUntilItStarts)
{
    tRun<tByInterrupt> rig;
    rig.committed(true, 3000, [&](auto& transfer, auto& fifo) {
        dropped([&](tStatus2& scratch) { transfer.stop(scratch); });
        fifo.enableInterrupts(rig.status);
        // The FIFO is empty and its interrupts are enabled, so its demand would keep the line
        // asserted if nothing silenced it.
        EXPECT_FALSE(rig.board.isInterruptAsserted());

        rig.configureBuffer(6000, 0, 3000);
        // Interrupts are enabled already, so arm and start are called directly. The start must
        // bring back the demand that was silenced, or the run would stall.
        transfer.arm(rig.status);
        transfer.start(rig.status);
        rig.startClock();
        EXPECT_EQ(rig.buffer.waitForEnd(1000, rig.status), 1u);
        rig.stop(transfer, fifo, rig.status);
        EXPECT_EQ(rig.takeOutputs(), countUp(3000));
    });
}

// The 1500 prefilled samples fit into the FIFO and exceed the total of 1200. They all go out, so
// the end must be found although the count has passed the total and does not meet it exactly.
TEST(InterruptOutput, endsWhenMoreThanItsTotalWasPrefilled)
{
    tRun<tByInterrupt> rig;
    rig.prefill = 1500;
    rig.committed(true, 1200, [&](auto& transfer, auto& fifo) {
        rig.configureBuffer(6000, 0, 3000);
        rig.start(transfer, fifo, 1200);
        rig.startClock();
        EXPECT_EQ(rig.buffer.waitForEnd(1000, rig.status), 1u);
        rig.stop(transfer, fifo, rig.status);
        EXPECT_EQ(rig.takeOutputs(), countUp(1500));
    });
}

TEST(InterruptOutput, doesNotEndWhenItsFIFOIsEmptyForAMoment)
{
    tRun<tByInterrupt> rig;
    rig.committed(true, 3000, [&](auto& transfer, auto& fifo) {
        rig.configureBuffer(6000, 0, 3000);
        rig.start(transfer, fifo, 3000);
        rig.startClock();
        // About 500 of 3000 samples are out when the clock halts, so the run is far from its end.
        tThreadUtility::sleep(5);
        rig.stopClock();
        constexpr u32 kStatus = 0x224, kEmpty = 1;
        // The register that takes commands when written gives the status when read. For 30 ms it
        // claims an empty FIFO, which must not be mistaken for the end while samples are still to
        // be written.
        rig.board.overrideRead(kStatus, 32, [] { return kEmpty; });
        tThreadUtility::sleep(30);
        rig.board.overrideRead(kStatus, 32, {});
        // continueClock keeps the outputs recorded so far, where startClock would clear them; the
        // comparison below needs all 3000.
        rig.continueClock();
        EXPECT_EQ(rig.buffer.waitForEnd(1000, rig.status), 1u);
        rig.stop(transfer, fifo, rig.status);
        EXPECT_EQ(rig.takeOutputs(), countUp(3000));
    });
}

// An empty FIFO counts as the end only between begin and end, and the callback runs once even if
// it is reported twice. end() returns true because the end was found.
TEST(OutputEnd, isFoundOnceAndOnlyWhileItIsExpected)
{
    tRig rig;
    u32 stops = 0;
    tCDIORun run;
    tCDOEndWatch watch(rig.cdio.cdoFIFO, run, [&](tStatus2&) { ++stops; });
    watch.onFIFOEmpty(rig.status); // late, from the run before
    EXPECT_EQ(stops, 0u);
    watch.begin(rig.status);
    watch.onFIFOEmpty(rig.status);
    watch.onFIFOEmpty(rig.status);
    EXPECT_EQ(stops, 1u);
    EXPECT_TRUE(watch.end(rig.status));
}

TEST(Transfers, refuseWhatIsMissingOrComesTooLate)
{
    tRun<tByDMA> rig;
    auto& dma = rig.cdio.cdiDMATransfer;
    // Gives every step a fresh status, so that an expected refusal neither hides the next one nor
    // reaches the shared status.
    const auto codeOf = [](auto&& step) {
        tStatus2 outcome;
        step(outcome);
        return outcome.code;
    };
    EXPECT_EQ(codeOf([&](tStatus2& s) { rig.cdio.cdoInterruptTransfer.commit(s); }), -50004);

    // A finite run needs a partner to observe its end, so registering fails. The default
    // configuration below registers without one, but the transfer is then not ready.
    dma.configure({.mode = kCDIOFinite}, rig.status);
    EXPECT_EQ(codeOf([&](tStatus2& s) { dma.registerObservers(s); }), -50004) << "nobody to see the end";
    dma.unregisterObservers(rig.status);
    dma.configure({}, rig.status);
    EXPECT_TRUE(dma.isReady());
    dma.registerObservers(rig.status);
    EXPECT_EQ(dma.getState(), dma.kRegistered);
    EXPECT_FALSE(dma.isReady()) << "no partner";
    EXPECT_EQ(codeOf([&](tStatus2& s) { dma.configure({}, s); }), -223748);
    EXPECT_EQ(codeOf([&](tStatus2& s) { dma.setPartner(&rig.partner, s); }), -223748);
    EXPECT_EQ(codeOf([&](tStatus2& s) { dma.arm(s); }), -50150) << "no DMA channel";

    // A channel number is enough for arming. From here the states are walked back in reverse:
    // disarm, uncommit to kRegistered, unregister to kIdle.
    dma.setDMAChannelNumber(static_cast<i32>(rig.dmaChannel->getNumber()));
    rig.board.logsWrites = true;
    dma.arm(rig.status);
    EXPECT_EQ(rig.board.lastWrite(0x7), 1u);
    EXPECT_EQ(dma.getState(), dma.kArmed);
    dma.start(rig.status);
    dma.stop(rig.status); // without a partner there is nobody to tell
    dma.disarm(rig.status);
    EXPECT_EQ(rig.board.lastWrite(0x7), 0u);
    dma.uncommit(rig.status);
    EXPECT_EQ(dma.getState(), dma.kRegistered);
    dma.unregisterObservers(rig.status);
    EXPECT_EQ(dma.getState(), dma.kIdle);

    auto& interrupt = rig.cdio.cdiInterruptTransfer;
    EXPECT_TRUE(interrupt.isReady());
    interrupt.registerObservers(rig.status);
    EXPECT_TRUE(rig.cdio.cdiFIFO.hasObservers(kCDIOData));
    EXPECT_FALSE(interrupt.isReady()) << "no settings";
    // Unlike the DMA transfer, this one takes its settings after registering, and becomes ready
    // through them.
    interrupt.configure({.chunkLimit = 1, .transferUnit = 1, .mode = kCDIOContinuous});
    EXPECT_TRUE(interrupt.isReady());
    interrupt.unregisterObservers(rig.status);
    EXPECT_FALSE(rig.cdio.cdiFIFO.hasObservers(kCDIOData));
}

// About 50 of the 100 samples are out after 500 microseconds. Constructing a second subsystem on
// the same registers must stop both directions and empty the FIFOs, or the rest would appear
// during the next millisecond.
TEST(FIFOs, startWithoutWhatADeadProcessLeft)
{
    tRig rig;
    auto& input = rig.cdio.cdiFIFO;
    auto& output = rig.cdio.cdoFIFO;
    input.start(rig.status);
    output.start(rig.status);
    const std::vector<u32> samples = countUp(100);
    output.write(samples.data(), 400, rig.status);
    rig.startClock();
    rig.wait(500 * rig.kMicrosecond);

    // Takes the place of the next process; its constructor does all the work that is checked here.
    const tDravikCDIOSubsystem next(*rig.record.correlatedDigital, rig.bus, rig.info, rig.status);
    const std::size_t before = rig.takeOutputs().size();
    EXPECT_GT(before, 0u);
    tThreadUtility::sleep(1);
    EXPECT_TRUE(rig.takeOutputs().empty());
    EXPECT_TRUE(input.isEmpty(rig.status));
    EXPECT_TRUE(output.isEmpty(rig.status));
}

TEST(FIFOs, needAConditionToMoveSamples)
{
    tRig rig;
    tStatus2 failed;
    failed.code = -1000;
    EXPECT_TRUE(rig.cdio.isReady());
    EXPECT_FALSE(tDravikCDIOSubsystem(*rig.record.correlatedDigital, rig.bus, rig.info, failed).isReady());
    // `oneSample` is the flag that is programmed before any is set: 0 for the input, 2 for the
    // output. With a failed status nothing is programmed, and reading the flag back gives 1
    // whatever the hardware holds.
    const auto check = [&](auto& fifo, i32 oneSample) {
        EXPECT_TRUE(fifo.isReady());
        fifo.installHandlers(rig.status);
        EXPECT_FALSE(fifo.isReady());
        fifo.setPrimaryModeFlag(1, failed, true);
        EXPECT_EQ(fifo.getProgrammedPrimaryModeFlag(rig.status), oneSample);
        EXPECT_EQ(fifo.getProgrammedPrimaryModeFlag(failed), 1);
        fifo.setPrimaryModeFlag(1, rig.status);
        EXPECT_EQ(fifo.getProgrammedPrimaryModeFlag(rig.status), oneSample) << "not yet";
        EXPECT_TRUE(fifo.isReady());
        fifo.setPrimaryModeFlag(1, rig.status, true);
        EXPECT_EQ(fifo.getProgrammedPrimaryModeFlag(rig.status), 1);
        fifo.removeHandlers();
    };
    check(rig.cdio.cdiFIFO, 0);
    check(rig.cdio.cdoFIFO, 2);

    EXPECT_FALSE(rig.cdio.cdiFIFO.isBit17Set(rig.status));
    rig.board.overrideRead(0x224, 32, [] { return 1u << 17; });
    EXPECT_TRUE(rig.cdio.cdiFIFO.isBit17Set(rig.status));
    EXPECT_EQ(rig.cdio.cdoFIFO.writeOne(1, rig.status), kWidth);
    // The return value counts bytes: 4 for one sample, 0 when the status has failed already.
    EXPECT_EQ(rig.cdio.cdoFIFO.writeOne(1, failed), 0u);
}

// An observer of the FIFO's interrupts that disarms it when it is told of an error.
struct tObserver : iCDIO_FIFOObserver {
    explicit tObserver(tBaseCDO_FIFOPrimitive& fifo) : fifo(fifo) {}
    u32 onInterrupt(tCDIOInterrupt kind, tStatus2& status) override
    {
        ++told;
        fifo.disableInterrupt(kind, status);
        // The qualified name calls the base version directly, past any override. After an overrun
        // the whole FIFO is disarmed, after other interrupts just the one kind.
        if (kind == kCDIOOverrun) fifo.tBaseCDIO_FIFOPrimitive::disableInterrupts(status);
        return 1;
    }
    void onSecondaryInterrupt(tCDIOInterrupt, tStatus2&) override { ++toldLater; }
    tBaseCDO_FIFOPrimitive& fifo;
    u32 told = 0, toldLater = 0;
};

TEST(FIFOObservers, behindOneThatDisarmsTheFIFOAreNotTold)
{
    tRig rig;
    tBaseCDO_FIFOPrimitive& fifo = rig.cdio.cdoFIFO;
    tObserver first(fifo), second(fifo);
    // Observers are told in the order in which they were added, so `first` gets the chance to
    // disarm the FIFO before `second` is reached.
    for (const tCDIOInterrupt kind : {kCDIOOverrun, kCDIOEmpty})
        for (tObserver* each : {&first, &second}) fifo.addObserver(kind, each, rig.status);
    fifo.installHandlers(rig.status);
    fifo.enableInterrupts(rig.status);
    rig.board.inject(tSimulatedBoard::kCDOOverrun);
    nSimulation::takeInterrupts();
    nSimulation::settle();
    EXPECT_EQ(first.told, 1u);
    EXPECT_EQ(second.told, 0u);
    EXPECT_EQ(first.toldLater, 0u);

    // Nothing was written, so the FIFO is empty and this interrupt comes at once. `first` now
    // disables just this kind, which leaves the FIFO armed, and so `second` is told as well.
    fifo.enableInterrupt(kCDIOEmpty, rig.status);
    nSimulation::settle();
    EXPECT_EQ(first.told, 2u);
    EXPECT_EQ(second.told, 1u);
    EXPECT_EQ(second.toldLater, 1u);
    fifo.removeHandlers();
}
