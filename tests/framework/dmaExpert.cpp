// Buffered transfers as the DMA expert describes them, run on a board with one FIFO.
#include "platform/qvbevfp/iTaskFacade.h"
#include "platform/qvbevfp/tItemList.h"
#include "platform/qvbevfp/tTaskData.h"
#include "platform/qvbevfp/tTaskRuntime.h"
#include "platform/qvgrop/tDMAExpert.h"
#include "platform/qvvunp/thread.h"
#include "tests/framework/tFIFOBoard.h"

#include <numeric>

using namespace nQVGRODX100;

namespace {
constexpr u32 kScanBytes = 2;

// Connects the expert to a real run-time: what the expert registers through the facade ends up
// there. Control operations do not come this way; the fixture collects them from the expert and
// sends them itself.
class tRegistry : public iTaskFacade {
public:
    QV_OBJECT(tRegistry, iTaskFacade)
    u32 allocateRuntimeID(tStatus2& status) override { return runtime.allocateID(status); }
    // Releasing an ID and removing its settings both drop the entry, so the run-time may be asked
    // to drop the same ID by either way.
    void releaseRuntimeID(u32 id, tStatus2&) override { runtime.drop(id); }
    void add(const iPrimitiveSettings& settings, const std::string& supervisorClass,
             const tEnvironmentID& where, tStatus2& status) override
    {
        runtime.add(settings, supervisorClass, where, status);
    }
    void remove(u32 id, const tEnvironmentID&, tStatus2&) override { runtime.drop(id); }
    void modify(const iPrimitiveSettings& settings, const tEnvironmentID& where, u32 flag,
                tStatus2& status) override
    {
        runtime.modify(settings, where, flag, status);
    }
    u32 isRunning(tStatus2&) override { return 0; }
    u32 isDeployed(tStatus2&) override { return 0; }
    void control(const tControlOperation&, iControlParameterBlock*, iControlParameterBlock*,
                 tStatus2&) override
    {
    }
    nQVTEQ100::tTaskRuntime runtime;
};

class DMAExperts : public testing::Test {
protected:
    void describe(iDMADataTransferExpert& expert, u32 isContinuous, u64 total)
    {
        expert.initialize(&registry, status);
        expert.setDeviceGUID(kDevice, status);
        expert.setSampleAggregateSizeInBytes(kScanBytes, status);
        expert.setIsContinuous(isContinuous, status);
        expert.setTotalSampleAggregates(total, status);
    }
    // The order matters: the expert registers its settings, the deployment makes supervisors of
    // them, and only then can the terminal be joined with its supervisor for reading or writing.
    // The commit comes last.
    void build(iDMADataTransferExpert& expert)
    {
        expert.build(status);
        registry.runtime.deploy(status);
        nQVJUV200::tItemList<nQVFENQ200::tTerminal> terminals;
        u32 changed = 0;
        expert.getStreamTerminals(terminals, changed, status);
        // A failed assertion leaves this helper but not the test that called it.
        ASSERT_EQ(terminals.items.size(), 1u);
        EXPECT_EQ(changed, 1u);
        // A terminal from an earlier build would otherwise still be there when the same fixture
        // builds again.
        data.clear();
        data.addTerminal(terminals.items[0],
                         registry.runtime.getSupervisor(terminals.items[0].getPrimitiveID()), status);
        send(expert, &iDMADataTransferExpert::addCommitControlOperations);
        EXPECT_EQ(status.code, 0);
    }
    // The expert does not carry out a step itself but lists the operations for it. The member
    // pointer chooses the step, and the three operations are run in the order of the list.
    void send(iDMADataTransferExpert& expert,
              void (iDMADataTransferExpert::*add)(iItemAdder<tControlOperation>&, tStatus2&))
    {
        nQVJUV200::tItemList<tControlOperation> operations;
        (expert.*add)(operations, status);
        EXPECT_EQ(operations.items.size(), 3u);
        for (const auto& operation : operations.items)
            registry.runtime.control(operation, nullptr, nullptr, status);
    }

    tStatus2 status;
    tFIFOBoard board;
    // Declared after the board and before the data, so the terminals go first, then the
    // supervisors, and the board last.
    tRegistry registry;
    nQVTEQ100::tTaskData data;
};
}

TEST_F(DMAExperts, acquireAgainWithOtherNumbers)
{
    iInputDMADataTransferExpert expert;
    describe(expert, 0, 10);
    // One expert is built twice with different totals, with no release in between. The buffer has
    // 34 scans for both.
    for (const u32 total : {10, 4}) {
        expert.setTotalSampleAggregates(total, status);
        build(expert);
        EXPECT_EQ(expert.getBufferSize(status), 34u);
        send(expert, &iDMADataTransferExpert::addStartControlOperations);
        // Four bytes in each of five milliseconds are 20 bytes, or ten scans: exactly enough for
        // the first total and more than the second needs.
        board.convertEveryMillisecond(2 * kScanBytes, 5);
        u8 scans[20];
        EXPECT_EQ(data.read(scans, total, 1000, status), total);
        // The board's bytes count up, so the last must be the first plus 19 for ten scans and plus
        // 7 for four. Comparing with the first byte makes the check independent of where the count
        // stood when the run began.
        EXPECT_EQ(scans[0] + total * kScanBytes - 1, scans[total * kScanBytes - 1]);
        EXPECT_EQ(registry.runtime.getSoftwareActions().waitUntilDone(1000, status), 1u);
        // The conversions go on for five milliseconds, also when four scans were enough. They are
        // over before the stop.
        tThreadUtility::sleep(10);
        send(expert, &iDMADataTransferExpert::addStopControlOperations);
        send(expert, &iDMADataTransferExpert::addUncommitControlOperations);
    }
    // After the release the expert has nothing to commit, so its list stays empty instead of
    // naming primitives that are gone.
    expert.release(status);
    nQVJUV200::tItemList<tControlOperation> none;
    expert.addCommitControlOperations(none, status);
    EXPECT_TRUE(none.items.empty());
    build(expert); // a released expert can build again
}

TEST_F(DMAExperts, deliverOnlyTheScansAroundAReferenceTrigger)
{
    iInputDMADataTransferExpert expert;
    describe(expert, 0, 4);
    expert.setPretriggerSampleAggregates(2, status);
    build(expert);
    send(expert, &iDMADataTransferExpert::addStartControlOperations);
    board.convertEveryMillisecond(2 * kScanBytes, 10);
    auto* coordinator = nQVBRQ100::cast<nQVGRODR100::iDMATransferCoordinatorSupervisor>(
                            registry.runtime.getSupervisor(expert.getCoordinatorID(status)))
                            ->getCoordinator(status);
    // The board converts for ten milliseconds, and the end that a reference trigger would bring
    // comes one later, with a status without an error. By then 40 bytes, 0 to 39, have arrived.
    nSimulation::schedule(nSimulation::now() + 11 * kMillisecond,
                          [&] { coordinator->endOfTransfer({}, status); });
    std::vector<u8> scans(8);
    EXPECT_EQ(data.read(scans.data(), 1, 1000, status), 1u);
    // The second read goes on where the first stopped, so its data belongs one scan, two bytes,
    // further on.
    EXPECT_EQ(data.read(scans.data() + 2, 3, 1000, status), 3u);
    // Two scans before the end of the pretrigger part and two after it make four, the last 8 of
    // the 40 bytes. The older ones are not delivered.
    EXPECT_EQ(scans, (std::vector<u8>{32, 33, 34, 35, 36, 37, 38, 39}));
}

TEST_F(DMAExperts, chooseABufferUnlessTheyAreGivenOne)
{
    iInputDMADataTransferExpert expert;
    describe(expert, 1, 20);
    const struct {
        double rate;
        u64 total;
        u32 size;
    } cases[] = {{0, 20, 1000}, {5000, 20, 5000}, {5000, 7000, 7000}, {5000, 0x200000000, 0xFFFFFFFF}};
    for (const auto& [rate, total, size] : cases) {
        expert.setSampleAggregatesPerSecond(rate, status);
        expert.setTotalSampleAggregates(total, status);
        expert.build(status);
        EXPECT_EQ(expert.getBufferSize(status), size);
    }
    expert.setBufferSize(50, status);
    expert.build(status);
    EXPECT_EQ(expert.getBufferSize(status), 50u);
    expert.build(status);
    // The total is still the huge one of the last case, so the expert's own choice is the limit
    // again.
    EXPECT_EQ(expert.getBufferSize(status), 0xFFFFFFFF) << "the given size counts once";
    EXPECT_EQ(status.code, 0);
}

// The board's FIFO takes the waveform once and repeats it by itself, also when the buffer could repeat it.
TEST_F(DMAExperts, fillTheOnboardMemoryOnce)
{
    board.isOutput = true;
    iOutputDMADataTransferExpert expert;
    describe(expert, 1, 3);
    expert.setBufferSize(3, status);
    // Repeating from the buffer stays allowed in both rounds, so the round with only onboard
    // memory shows that this setting goes first.
    expert.setIsBufferReuseAllowed(1, status);
    std::vector<u8> waveform(3 * kScanBytes);
    std::iota(waveform.begin(), waveform.end(), u8{1});
    for (const u32 onlyOnboard : {1, 0}) {
        expert.setUseOnlyOnboardMemory(onlyOnboard, status);
        // The given size counts for one build, so it is set again for each.
        expert.setBufferSize(3, status);
        build(expert);
        // The data is written once per build, before the start and without waiting. The second run
        // below must manage without another write.
        EXPECT_EQ(data.write(waveform.data(), 3, 0, status), 3u);
        for (u32 run = 0; run < 2; ++run) {
            // Emptied before each start, so what is found afterwards was put there by this run.
            board.fifo.clear();
            send(expert, &iDMADataTransferExpert::addStartControlOperations);
            tThreadUtility::sleep(2);
            // With only onboard memory the six bytes of the waveform arrive once. Otherwise the
            // buffer is repeated until the FIFO is full. Both begin with the first scan.
            EXPECT_EQ(board.fifo.size(), onlyOnboard ? waveform.size() : tFIFOBoard::kDepth);
            EXPECT_TRUE(std::equal(waveform.begin(), waveform.end(), board.fifo.begin()));
            send(expert, &iDMADataTransferExpert::addStopControlOperations);
        }
        // Needed before the next round builds the expert with the other setting.
        send(expert, &iDMADataTransferExpert::addUncommitControlOperations);
    }
    EXPECT_EQ(status.code, 0);
}
