// What the supervisors answer besides samples: control codes, times of reads, cancelled waits.
#include "platform/qvvunp/simulation.h"
#include "source/qvtarvr/ai/tBaseAIInterruptTransferSupervisor.h"
#include "tests/analogInputTasks/tTaskBench.h"
#include "tests/support/tTimedLoop.h"

#include <algorithm>
#include <set>

using namespace nQVDOSK100;

namespace {
struct AnalogInputCommands : testing::Test, tTaskBench {
    // Gives the code alone and uses a status of its own, so an expected refusal does not end up in
    // the status of the fixture, which the tests want clean at their end.
    i32 control(tTestTask& task, u32 part, u32 code, iControlParameterBlock* in = nullptr,
                iControlParameterBlock* out = nullptr)
    {
        tStatus2 answer;
        task.runtime->control({part, code}, in, out, answer);
        return answer.code;
    }
};

// Keeps the last times that a read reported. What was not reported stays at its default, which the
// test of on-demand reads relies on.
struct tTimes final : nQVPIRK100::iTimingSink {
    void setFirstSampleTime(const tSSTimeAbsolute& time, tStatus2&) override { first = time; }
    void setSampleInterval(const tSSTimeAbsolute& time, tStatus2&) override { interval = time; }
    tSSTimeAbsolute first, interval;
};
}

TEST_F(AnalogInputCommands, ATimedLoopRunsWithEachScanOfItsTask)
{
    // The loop can be tied to the task through the transfer or through the timing. Both ways must
    // give the same number of runs.
    for (const bool isTransfers : {false, true}) {
        const auto task = makeTask<tImmediateDMATask>(10, status);
        task->addTransfer(status);
        auto& transfer = static_cast<tImmediateTask&>(*task).transfer;
        tPrimitiveSettings none;
        // The loop is a primitive without settings of its own. Its id is what the timing or the
        // transfer refers to.
        const u32 loop = task->add(none, "tTimedLoop", status);
        (isTransfers ? transfer.schedulerKey : task->timing.schedulerActionSupervisorIndex) = loop;
        // The timing and the transfer were changed after they had been added, so the loop below
        // hands both to their supervisors before the task itself is deployed.
        task->timing.runtimeData.timing.timedLoopSignal = nQVUJP100::kScanStartLoop;
        for (const tPrimitiveSettings* changed :
             {static_cast<tPrimitiveSettings*>(&task->timing), static_cast<tPrimitiveSettings*>(&transfer)})
            task->findSupervisor<iPrimitiveSupervisor>(changed->runtimePrimitiveID, status)
                ->deploy(*changed, status);
        task->deploy(status);
        task->commit(status);
        task->start(status);
        // Ten scans of two channels make 20 samples.
        EXPECT_EQ(task->take(10, status).size(), 20u);
        task->stop(status);
        // Ten in both passes, so the count has to begin anew with each loop.
        EXPECT_EQ(tTimedLoop::runs, 10u);
        EXPECT_EQ(status.code, 0);
    }
}

TEST_F(AnalogInputCommands, AFailedReservationIsTakenBackAtOnce)
{
    const struct {
        const char* className;
        i32 code;
        u32 line;
    } kRows[] = {
        {"nQVUJR100::tAIImmediateDMATransferSupervisor", -50150, 190},
        {"nQVUJR100::tBaseAIImmediateTransferSupervisor<nQVTARVP::tBaseAIImmediateDMATransferPrimitive>",
         -50256, 375}, // not made to be used alone
    };
    for (const auto& row : kRows) {
        SCOPED_TRACE(row.className);
        const auto task = makeTask<tImmediateDMATask>(10, status);
        task->addTransfer(status);
        auto& transfer = static_cast<tImmediateTask&>(*task).transfer;
        // A mode that does not exist makes the reservation fail on its way, when something may
        // already have been taken.
        transfer.waitMode = 4; // there is none
        const u32 id = task->add(transfer, row.className, status);
        task->runtime->initializeRuntime(status);
        // Nothing has complained so far: the bad mode is found only by the reservation.
        EXPECT_EQ(status.code, 0);

        tStatus2 answer;
        task->findSupervisor<iPrimitiveSupervisor>(id, status)->reserveResource(answer);
        EXPECT_EQ(answer.code, row.code);
        EXPECT_EQ(answer.getLine(), row.line);
        // No release is called in between. The supervisor has to undo its own registrations and
        // resources before it returns the error, or these checks would still find them.
        EXPECT_EQ(task->runtime->getSoftwareActionStream().getRegistrations(nQVDOSK110::kIsDone), 0u);
        expectFree();
    }
}

TEST_F(AnalogInputCommands, AnImmediateTaskNeedsATimeOutWithAUnit)
{
    const auto task = makeTask<tImmediateTask>(10, status);
    auto& transfer = static_cast<tImmediateTask&>(*task).transfer;
    transfer.timeout = 5;
    // The settings are wrong before the transfer is added, yet adding it succeeds. The unit is
    // looked at when the task is deployed.
    transfer.timeoutUnit = 9; // there is none
    task->addTransfer(status);
    EXPECT_EQ(status.code, 0);
    task->deploy(status);
    EXPECT_EQ(status.code, -50003);
}

TEST(AnalogInputDestination, PassesAFlushOnToItsBuffer)
{
    // Answers a flush with 7, a number that the destination would not give by itself.
    struct tBuffer final : nQVGRORL100::iBufferWriteable {
        u32 write(const u8*, u32, tStatus2&) override { return 0; }
        u32 writeFrom(nQVHOLQL100::iReadable<u8>*, u32, tStatus2&) override { return 0; }
        u32 flush(tStatus2&) override { return 7; }
    } buffer;
    tStatus2 status;
    nQVUJR100::tAIInterruptTransferDestination destination;
    // Without a buffer there is nothing to flush: the answer is 0 and not an error.
    EXPECT_EQ(destination.flush(status), 0u);
    destination.buffer = &buffer;
    EXPECT_EQ(destination.flush(status), 7u);
}

TEST_F(AnalogInputCommands, TheSubsystemAloneStartsAndAllRefuseUnknownCodes)
{
    // A class and the place in its source where it refuses a code that it does not know. The two
    // immediate supervisors share one place, because a common base answers for both. The positions
    // move with edits to those sources.
    struct tRow {
        const char* className;
        std::string_view file;
        u32 line;
    };
    // clang-format off
    constexpr tRow kSupervisors[] = {
        {"nQVUJR100::tBaseAITimingControllerSupervisor",  "ai/tBaseAITimingControllerSupervisor",  165},
        {"nQVUJR100::tBaseAI_ADCSupervisor",              "ai/tBaseAI_ADCSupervisor",              161},
        {"nQVUJR100::tBaseAIDeviceFIFOSupervisor",        "ai/tBaseAIDeviceFIFOSupervisor",        181},
        {"nQVUJR100::tBaseAIScanningFrontEndSupervisor",  "ai/tBaseAIScanningFrontEndSupervisor",  199},
        {"nQVUJR100::tBaseAISubsystemSupervisor",         "ai/tBaseAISubsystemSupervisor",         156},
        {"nQVUJR100::tBaseAI_DMATransferSupervisor",      "ai/tBaseAI_DMATransferSupervisor",      330},
        {"nQVUJR100::tBaseAIInterruptTransferSupervisor", "ai/tBaseAIInterruptTransferSupervisor", 204},
        {"nQVUJR100::tBaseAI_WFNSCSupervisor",            "ai/tBaseAI_WFNSCSupervisor",            255},
        {"nQVUJR100::tAIImmediateTransferSupervisor",     "ai/tBaseAIImmediateTransferSupervisor", 214},
        {"nQVUJR100::tAIImmediateDMATransferSupervisor",  "ai/tBaseAIImmediateTransferSupervisor", 214},
    };
    // clang-format on
    constexpr u32 kUnknown = 5;
    // Each command gets a new status, which is returned whole because the tests look at file and
    // line too.
    const auto tell = [](iPrimitiveSupervisor& supervisor, u32 code) {
        tStatus2 answer;
        supervisor.control(code, nullptr, nullptr, answer);
        return answer;
    };
    // Collects the classes met over all tasks, so that the check at the end can tell whether a row
    // was never tried.
    std::set<std::string_view> found;
    using tMake = std::unique_ptr<tTestTask> (*)(u32, tStatus2&);
    // None of these tasks has all the supervisors, so four kinds are walked through.
    for (const tMake make : {tMake(makeTask<tDMATask>), tMake(makeTask<tInterruptTask>),
                             tMake(makeTask<tImmediateDMATask>), tMake(makeTask<tClockTask<0>>)}) {
        const auto task = make(20, status);
        task->addTransfer(status);
        // The order matters: the second pass undeploys what the first one deployed.
        for (const bool isDeployed : {true, false}) {
            isDeployed ? task->deploy(status) : task->runtime->undeployRuntime(status);
            // Ids are consecutive from the timing's on, and the walk ends at the first id without
            // a supervisor. That last search must not set an error, since status is checked at the
            // end.
            u32 id = task->timing.runtimePrimitiveID; // the first; the others follow it
            while (auto* supervisor = task->runtime->getSupervisor(id++, status)) {
                const auto row = std::ranges::find_if(kSupervisors, [&](const tRow& each) {
                    return supervisor->getClass(status.code) == tClass::forName(each.className, status.code);
                });
                if (row == std::end(kSupervisors)) continue; // the framework's
                SCOPED_TRACE(row->className);
                found.insert(row->className);
                if (!isDeployed) { // a step down may come once more, and finds nothing to do
                    dropped([&](tStatus2& scratch) { supervisor->unlinkResource(scratch); });
                    dropped([&](tStatus2& scratch) { supervisor->releaseResource(scratch); });
                }
                // A deployed supervisor lets its own class refuse the code. After the undeployment
                // the common controller answers first with -50004, so the class is not reached and
                // the expected place is the same for all.
                const tStatus2 answer = tell(*supervisor, kUnknown);
                EXPECT_EQ(answer.code, isDeployed ? -50256 : -50004);
                EXPECT_EQ(answer.getLine(), isDeployed ? row->line : 30);
                EXPECT_TRUE(std::string_view(answer.getFile())
                                .ends_with(isDeployed ? row->file : "qvhavr/tAutoController"));
                const bool starts = row->file == "ai/tBaseAISubsystemSupervisor";
                // The subsystem is left out because it accepts the start. For the others a start
                // is as unknown as any other code.
                if (isDeployed && !starts) {
                    EXPECT_EQ(tell(*supervisor, kStart).code, -50256);
                }
            }
        }
    }
    // A row whose class turned up in no task would otherwise pass unnoticed.
    EXPECT_EQ(found.size(), std::size(kSupervisors));
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogInputCommands, TheConverterTakesItsRuntimeControl)
{
    const auto task = makeTask<tDMATask>(20, status);
    task->addTransfer(status);
    task->deploy(status);
    // This code needs no parameter block in either direction.
    EXPECT_EQ(control(*task, task->adc.runtimePrimitiveID, 4102), 0);
}

TEST_F(AnalogInputCommands, InputsOfACommittedScanListCanBeExchanged)
{
    const auto task = makeTask<tDMATask>(20, status);
    task->addTransfer(status);
    task->deploy(status);
    task->commit(status);

    // Three values of 4 bytes: the entry of the list, then two signed numbers. The block of 11
    // bytes below is just one short.
    tFixedSizeControlParameterBlock inputs(12);
    inputs.writeU32(0, status);
    inputs.writeI32(3, status);
    inputs.writeI32(257, status);
    const u32 frontEnd = task->frontEnd.runtimePrimitiveID;
    // No block at all and a block that is too short are told apart by their codes.
    EXPECT_EQ(control(*task, frontEnd, 4104), -50004);
    tFixedSizeControlParameterBlock tooShort(11);
    EXPECT_EQ(control(*task, frontEnd, 4104, &tooShort), -50150);
    EXPECT_EQ(control(*task, frontEnd, 4104, &inputs), 0);

    // 4 bytes for the entry, then 8 for each end: the number, its power of ten and its unit, so 4
    // + 2 * 8 = 20.
    tFixedSizeControlParameterBlock range(20); // the second entry from -5 V to 5 V
    for (const i32 volts : {-5, 5}) {
        // The entry is written once, in the pass for the low end, and has to come before both
        // ends.
        if (volts < 0) range.writeU32(1, status);
        range.writeI32(volts, status);
        range.writeU16(0, status);
        range.writeU16(kVolts, status);
    }
    EXPECT_EQ(control(*task, frontEnd, 4103, &range), 0);

    task->start(status);
    const std::vector<i16> samples = task->take(1, status);
    // The second code belongs to the new range of 5 V: 26214 / 32768 * 5 is 4.0 V. On a range of
    // 10 V the same voltage would give about 13107.
    EXPECT_EQ(samples, (std::vector<i16>{kFourVolts, 26214}));
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogInputCommands, WaitsForTheSampleClockNeedACommittedTaskAndWholeBlocks)
{
    const auto task = makeTask<tClockTask<0>>(0, status);
    task->addTransfer(status);
    task->deploy(status);
    tFixedSizeControlParameterBlock timeout(4), shortBlock(3), tooShortForAPointer(7);
    // The same command as after the commit. Here it is refused for the state of the task and not
    // for its blocks.
    EXPECT_EQ(control(*task, task->clockWaits, 400), -200475);
    task->commit(status);
    task->start(status);
    EXPECT_EQ(control(*task, task->clockWaits, 400), 0);
    EXPECT_EQ(control(*task, task->clockWaits, 401), -50004);
    // The time-out takes 4 bytes, so 3 are too few, while a missing block has a code of its own.
    EXPECT_EQ(control(*task, task->clockWaits, 401, &shortBlock), -50150);
    // This command also needs a block to write a pointer to. 7 bytes are one short of a 64-bit
    // pointer.
    EXPECT_EQ(control(*task, task->clockWaits, 402, &timeout), -50004);
    EXPECT_EQ(control(*task, task->clockWaits, 402, &timeout, &tooShortForAPointer), -50150);
    // The refusals above went into statuses of their own, so this covers only the preparation of
    // the task.
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogInputCommands, ReadsTellWhenTheirFirstSampleWasTaken)
{
    for (const u32 onDemand : {0u, 1u}) {
        const auto task = makeTask<tImmediateTask>(0, status);
        auto& reads = static_cast<tImmediateTask&>(*task);
        task->addTransfer(status);
        reads.transfer.onDemand = onDemand;
        // The setting was changed after the transfer had been added, so its supervisor has to be
        // given it again.
        task->findSupervisor<iPrimitiveSupervisor>(reads.transfer.runtimePrimitiveID, status)
            ->deploy(reads.transfer, status);
        if (onDemand) {
            task->timing.runtimeData.timing.timingMode = nQVUJP100::kSoftwareTimed;
            task->timing.runtimeData.timing.softwareTimed = 1;
            task->findSupervisor<iPrimitiveSupervisor>(task->timing.runtimePrimitiveID, status)
                ->deploy(task->timing, status);
        }
        task->deploy(status);
        task->commit(status);
        if (onDemand) // each read starts its scan
            task->control(task->subsystem.runtimePrimitiveID, kArm, status);
        else
            task->start(status);
        const tSSTimeAbsolute begin = tVUNSysInfo::getTime(&status.code);
        tTimes one, two;
        // These five scans are read without a sink. They still count, so the first time reported
        // below is that of the sixth scan.
        reads.takeAs<i16>(5, nullptr, status); // nobody asks, but time goes on
        reads.takeAs<i16>(10, &one, status);
        reads.takeAs<i16>(10, nullptr, status);
        reads.takeAs<i16>(10, &two, status);
        EXPECT_EQ(status.code, 0);
        if (onDemand) {
            // Reads on demand have no fixed distance, so no interval is reported and only the
            // order of the times can be checked.
            EXPECT_EQ(two.interval, tSSTimeAbsolute());
            EXPECT_GT(two.first, one.first);
        } else {
            EXPECT_EQ(two.interval, reads.transfer.samplePeriod);
            EXPECT_GT(one.first, begin);
            tSSTimeAbsolute expected = one.first;
            // From the first sample of one to the first of two there are the ten scans of one and
            // the ten that were read without a sink, which makes 20 periods.
            expected += reads.transfer.samplePeriod * 20;
            EXPECT_EQ(two.first, expected);
        }
    }
}

TEST_F(AnalogInputCommands, ABlockedReaderCanBeReleasedByAnotherThread)
{
    using tMake = std::unique_ptr<tTestTask> (*)(u32, tStatus2&);
    for (const tMake make : {tMake(makeTask<tImmediateTask>), tMake(makeTask<tImmediateDMATask>),
                             tMake(makeTask<tClockTask<0>>)}) {
        const auto task = make(0, status);
        task->addTransfer(status);
        task->deploy(status);
        task->commit(status); // never started: nothing comes
        // Tasks with clock waits block there, the others in their transfer. The cast holds only
        // for immediate tasks, which are the ones without clock waits here.
        const u32 reader = task->clockWaits != kNoRuntimeID
                               ? task->clockWaits
                               : static_cast<tImmediateTask&>(*task).transfer.runtimePrimitiveID;
        const u64 begin = nSimulation::now();
        {
            // Lives in a block of its own, inside the life of the task and the id that it refers
            // to, and is gone before the time is checked.
            nSimulation::tHostThread other([&] {
                i32 scratch = 0;
                // The pause lets the reader block first, so that the cancellation meets a wait
                // that is under way.
                tTimerTimeWaster::sleep(1'000'000, &scratch);
                // Each thread has its own status; sharing the one of the fixture would mix up
                // their results.
                tStatus2 cancelling;
                task->findSupervisor<iPrimitiveSupervisor>(reader, cancelling)->requestCancel(cancelling);
            });
            tStatus2 reading;
            task->clockWaits != kNoRuntimeID ? void(control(*task, reader, 400))
                                             : void(task->take(1, reading));
        }
        // Only the time is checked. The codes of the released wait are dropped, since what matters
        // is that it returned early.
        EXPECT_LT(nSimulation::now() - begin, 50'000'000u);
    }
}
