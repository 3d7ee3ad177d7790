// A board with its driver, and a task of every kind on it. Input 1 counts its conversions, so that every scan
// is another one; input 3 stands at 4 V.
//
//     tTaskBench bench;
//     const auto task = makeTask<tDMATask>(100, bench.status); // 100 scans, 10000 a second
//     task->addTransfer(bench.status);
//     task->deploy(bench.status); ...
#pragma once

#include "host/tSimulatedDevice.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "platform/qvvoskp/tPlainSupervisor.h"
#include "platform/qvvunp/time.h"
#include "source/qvtarvr/ai/tAIImmediateTransferSettings.h"
#include "source/qvtarvr/ai/tAIInterruptTransferSettings.h"
#include "source/qvtarvr/ai/tAI_WFNSCSettings.h"
#include "source/qvtarvr/dravik/zevra/tDriver.h"
#include "source/qvtarvr/iWaitForNextSampleClockSupervisor.h"
#include "tests/support/tAnalogInputTask.h"

#include <gtest/gtest.h>

// Sets up a simulated board whose input values can be predicted, and wraps each way of moving
// samples off it in a task with the same two calls, addTransfer() and take(). A test makes the
// task with makeTask(), adds the transfer, then deploys, commits and starts it before taking
// scans. DMA and interrupt tasks read through the task's stream, while the immediate ones look up
// their transfer supervisor and read from that. The clock task builds on the immediate one and
// waits for a sample clock before each scan. The bench's status is usually passed through all of
// it, so an early error stays visible to later steps until expectFree() clears it.
struct tTaskBench {
    static constexpr tGUID kDevice{1, 2, 3, 4};
    // At 3276.8 codes per volt, 4 V is 13107.2, which leaves 13107.
    static constexpr i16 kFourVolts = 13107;

    tTaskBench()
    {
        // One code is 10 / 32768 V, so conversion number n reads back as the code n. The lambda
        // captures this, which ties it to the bench's address.
        board.setInput(1, [this](u64) { return conversions++ * 10 / 32768.0; });
        board.setInput(3, 4.0);
        EXPECT_EQ(status.code, 0);
    }

    void tell(u32 code) { nQVDOSK120::tDriverBroker::controlDriver(kDevice, code, nullptr, nullptr, status); }

    // The board as a whole is only given away when no task holds anything of it.
    void expectFree()
    {
        // Callers may arrive with an expected error in status. Clearing it lets the reservation be
        // judged by itself, but also loses that error, so check it beforehand.
        status.clear();
        tell(nQVUJR100::tDriver::kReserveBoard);
        EXPECT_EQ(status.code, 0) << "something is still reserved";
        // Given back at once, so that the next task in the same test can reserve its parts.
        tell(nQVUJR100::tDriver::kReleaseBoard);
    }

    tStatus2 status;
    u32 conversions = 0;
    // Members are initialized in the order of their declaration: status must precede device, which
    // reports into it, and board refers into device.
    tSimulatedDevice device{kModelQ318, kDevice, status};
    tSimulatedBoard& board = device.board;
};

struct tTestTask : tAnalogInputTask {
    using tAnalogInputTask::tAnalogInputTask;
    virtual ~tTestTask() = default;
    virtual void addTransfer(tStatus2& status) = 0;
    virtual std::vector<i16> take(u32 scans, tStatus2& status) { return read(scans, kTimeout, status); }

    using tAnalogInputTask::add, tAnalogInputTask::control, tAnalogInputTask::findSupervisor;
    using tAnalogInputTask::clockWaits, tAnalogInputTask::runtime, tAnalogInputTask::stream;

protected:
    static constexpr u32 kTimeout = 100; // milliseconds
};

struct tDMATask final : tTestTask {
    using tTestTask::tTestTask;
    void addTransfer(tStatus2& status) override { addDMATransfer(status); }
};

struct tInterruptTask final : tTestTask {
    using tTestTask::tTestTask;
    void addTransfer(tStatus2& status) override
    {
        fifo.runtimeData.bytesPerSample = 0; // the board's counts, whatever the settings say
        addInputs(nQVUJP100::kInterruptTransfer, status);
        nQVUJR100::tAIInterruptTransferSettings transfer;
        transfer.identifier = getIdentifier(nPrimitiveName::AIInterruptTransfer);
        // The transfer finds its partners by key, so the buffer and the FIFO need their IDs before
        // the settings are added.
        transfer.bufferSupervisorKey = addBuffer(status);
        transfer.fifoSupervisorKey = fifo.runtimePrimitiveID;
        add(transfer, "nQVUJR100::tBaseAIInterruptTransferSupervisor", status);
    }
};

// Reads on the caller's thread: `stream` is the transfer itself. It takes no actions from the task.
struct tImmediateTask : tTestTask {
    using tTestTask::tTestTask;
    // A member, because takeAs() later looks up the supervisor by the ID kept in these settings.
    nQVUJR100::tAIImmediateTransferSettings transfer;

    void addTransfer(tStatus2& status) override
    {
        addImmediate(nQVUJP100::kImmediateTransfer, nPrimitiveName::AIImmediateTransfer,
                     "nQVUJR100::tAIImmediateTransferSupervisor", status);
    }
    std::vector<i16> take(u32 scans, tStatus2& status) override
    {
        return takeAs<i16>(scans, nullptr, status);
    }

    // Reads whole scans as the transfer's own word type and narrows them to i16. The result holds
    // only the scans that arrived: if 3 of 5 come in with two channels, it has 6 samples, not 10.
    template <class Word> std::vector<i16> takeAs(u32 scans, nQVPIRK100::iTimingSink* sink, tStatus2& status)
    {
        std::vector<Word> words(scans * plan.channels.size());
        auto* supervisor =
            findSupervisor<nQVPIRK100::iInputStreamPrimitiveSupervisor>(transfer.runtimePrimitiveID, status);
        if (!supervisor) return {};
        const u32 done =
            supervisor->getInputStream(status)->read(scans, kTimeout, words.data(), nullptr, sink, status);
        return {words.begin(), words.begin() + done * plan.channels.size()};
    }

protected:
    void addImmediate(nQVUJP100::tAITransferMechanism mechanism, const char* primitive,
                      const char* supervisor, tStatus2& status)
    {
        addInputs(mechanism, status);
        transfer.identifier = getIdentifier(primitive);
        transfer.onDemand = 0;
        // At 10,000 scans a second this is 100 us.
        transfer.samplePeriod = tSSTimeAbsolute(1.0 / plan.scansPerSecond);
        add(transfer, supervisor, status);
    }
};

struct tImmediateDMATask final : tImmediateTask {
    using tImmediateTask::tImmediateTask;
    void addTransfer(tStatus2& status) override
    {
        addImmediate(nQVUJP100::kImmediateDMATransfer, nPrimitiveName::AIImmediateDMATransfer,
                     "nQVUJR100::tAIImmediateDMATransferSupervisor", status);
    }
    std::vector<i16> take(u32 scans, tStatus2& status) override
    {
        // This transfer fills 32-bit words, so the buffer must be of i32; takeAs() narrows them
        // afterwards.
        return takeAs<i32>(scans, nullptr, status);
    }
};

// A loop that waits for each sample clock and then reads its scan.
template <i32 polls> struct tClockTask final : tImmediateTask {
    using tImmediateTask::tImmediateTask;
    void addTransfer(tStatus2& status) override
    {
        // The wait primitive delivers no samples, so the immediate transfer is still needed to
        // read each scan.
        tImmediateTask::addTransfer(status);
        nQVUJR100::tAI_WFNSCSettings waits;
        waits.identifier = getIdentifier(nPrimitiveName::AI_WFNSCPrimitive);
        waits.polling = polls;
        clockWaits = add(waits, "nQVUJR100::tBaseAI_WFNSCSupervisor", status);
    }
    std::vector<i16> take(u32 scans, tStatus2& status) override
    {
        // Sized for what they carry: a 32-bit timeout going in, a 64-bit pointer coming back.
        nQVDOSK100::tFixedSizeControlParameterBlock timeout(4), answer(8);
        timeout.writeU32(kTimeout, status);
        runtime->control({clockWaits, 402}, &timeout, &answer, status);
        // The pointer travels as an integer, so nothing checks its type. It is used only inside
        // the loop, which a failed control call keeps from running.
        auto* clock = reinterpret_cast<nQVUJR100::iWaitForNextSampleClockSupervisor*>(answer.readU64(status));
        std::vector<i16> samples;
        // Negative codes are errors and end the loop; positive ones are warnings and let it go on.
        while (scans-- && status.code >= 0) {
            clock->waitForNextSampleClock(status);
            for (const i16 sample : takeAs<i16>(1, nullptr, status)) samples.push_back(sample);
        }
        return samples;
    }
};

template <class Task> std::unique_ptr<tTestTask> makeTask(u32 scans, tStatus2& status)
{
    // Input 1 comes before input 3 in each scan, and expectRun() relies on that order.
    const tAnalogInputTask::tPlan plan{.channels = {1, 3}, .scansPerSecond = 10'000, .scans = scans};
    return std::make_unique<Task>(tTaskBench::kDevice, plan, status);
}
