// Buffered tasks over DMA: a board with one FIFO, the run-time, and the supervisors of buffer and channel.
#include "platform/qvgrop/dmaStreams.h"
#include "platform/qvgrop/bufferStreams.h"
#include "platform/qvgrop/networkProxy.h"
#include "platform/qvvunp/thread.h"
#include "tests/framework/tFIFOBoard.h"
#include "tests/support/tTask.h"

using namespace nQVGRORL100;
using namespace nQVGRODR100;
using namespace nQVDOSK110;

namespace {
constexpr u32 kScanBytes = 2;

// Both kinds of end are written into one string, so a test can check their order as well as their
// number.
class tEnds : public iDMATransferCompleteObserver, public iCoordinatorDataMovementCompleteObserver {
public:
    void onDMATransferComplete(tStatus2&) override { order += "channel "; }
    void dataMovementComplete(tStatus2&) override { order += "data "; }
    std::string order;
};

// Takes whatever it is offered and keeps it in order, so a read is never held up by its receiver
// and several reads can be joined.
class tReader : public nQVHOLQL100::iWriteable<u8> {
public:
    u32 write(const u8* items, u32 count, tStatus2&) override
    {
        bytes.insert(bytes.end(), items, items + count);
        return count;
    }
    std::vector<u8> bytes;
};

class DMAStreams : public testing::Test, protected tTask {
protected:
    ~DMAStreams() override
    {
        // Deconstruction comes before the check, so errors from taking the task down count as
        // well. Tests that provoke an error must use a status of their own.
        end();
        EXPECT_EQ(status.code, 0);
    }

    // Adds the primitives in the order in which they refer to each other: the tap and the
    // kernel-mode buffer, the coordinator that needs both IDs, and the user-mode stream that needs
    // the buffer. Buffer sizes and totals must be set before the call, since the settings are
    // deployed here.
    template <class KernelMode, class UserMode> void bringUp(KernelMode kernelMode, UserMode& userMode)
    {
        tDMATapPrimitiveSettings tap;
        tap.setDeviceGUID(kDevice);
        tapID = add(tap);
        coordinatorSettings.setRuntimeDMATapPrimitiveID(tapID);
        coordinatorSettings.setRuntimeBufferStreamKernelModePrimitiveID(add(kernelMode));
        coordinatorSettings.setSampleAggregateSizeInBytes(kScanBytes);
        coordinatorID = add(coordinatorSettings);
        userMode.setKernelPrimitiveID(coordinatorSettings.kernelModePrimitiveID);
        userMode.setSampleAggregateSizeInBytes(kScanBytes);
        streamID = add(userMode);
        deploy();
        ASSERT_EQ(status.code, 0);

        auto* supervisor = get<iDMATransferCoordinatorSupervisor>(coordinatorID);
        // The supervisors exist only after the deployment, so the observers cannot be attached
        // sooner.
        supervisor->getCoordinator(status)->setDataMovementCompleteObserver(&ends, status);
        get<iDMAChannelSupervisor>(tapID)->getDMAChannel(status)->addObserver(&ends, status);
    }
    template <class T> T* get(u32 handle)
    {
        return nQVBRQ100::cast<T>(runtime->getSupervisor(handle, status));
    }
    void control(std::initializer_list<u32> handles, u32 code)
    {
        // The operations go out in the order of the list, which lets a test say whether the
        // board's end or the reader's end comes first.
        for (const u32 handle : handles) runtime->control({handle, code}, nullptr, nullptr, status);
    }

    tFIFOBoard board;
    tDMATransferCoordinatorPrimitiveSettingsEx coordinatorSettings;
    u32 tapID = 0, coordinatorID = 0, streamID = 0;
    tEnds ends;

private:
    // Hides the base's function of the same name and asks the settings for their supervisor class.
    // Where one kind of settings has several such classes, the base's function must be called with
    // the name.
    template <class Settings> u32 add(Settings& settings)
    {
        return tTask::add(settings, settings.getSupervisorClassName());
    }
};
}

TEST_F(DMAStreams, acquireAFiniteNumberOfScans)
{
    tBufferInputStreamUserModeSettings userMode;
    userMode.setMainBufferSizeInSampleAggregates(10);
    userMode.setTotalSampleAggregatesToAcquire(10);
    coordinatorSettings.setTotalSampleAggregatesToTransfer(10);
    bringUp(tBufferInputStreamKernelModeSettings(), userMode);
    auto* reader = get<nQVPIRK100::iBufferInputStreamPrimitiveSupervisor>(streamID)->getBufferReader(status);

    for (u32 run = 0; run < 2; ++run) {
        // The finished first run has left the actions done. Without the reset the wait below could
        // succeed before the second run has ended.
        getActions().reset();
        // The start goes from the stream to the tap, so the receiving end is ready when the board
        // begins to deliver. The stop goes the other way round.
        control({streamID, coordinatorID, tapID}, 2);
        board.convertEveryMillisecond(5, 5); // 2.5 scans more than wanted
        tReader scans;
        EXPECT_EQ(reader->read(0, 4, 0, 0, 1000, scans, 0, status), 4u);
        EXPECT_EQ(reader->read(0, 6, 0, 0, 1000, scans, 0, status), 6u);
        EXPECT_EQ(scans.bytes.size(), 20u);
        // 25 bytes are converted and 20 read, so the second run does not begin at the count of 0.
        // The check therefore compares the last byte with the first.
        EXPECT_EQ(scans.bytes[0] + 19, scans.bytes[19]);
        EXPECT_EQ(getActions().waitUntilDone(1000, status), 1u);
        // Time for the 5 bytes beyond the total to arrive before the FIFO is looked at.
        tThreadUtility::sleep(5);
        EXPECT_TRUE(board.fifo.empty()) << "what comes after the total is dropped";
        // The data is complete before the channel is. The exchange also empties the record for the
        // next run.
        EXPECT_EQ(std::exchange(ends.order, {}), "data channel ");
        control({tapID, coordinatorID, streamID}, 3);
    }
}

TEST_F(DMAStreams, leaveWhatAFullBufferDoesNotTakeToTheBoard)
{
    tBufferInputStreamUserModeSettings userMode;
    userMode.setMainBufferSizeInSampleAggregates(4);
    userMode.setIsContinuous(1);
    coordinatorSettings.setIsContinuous(1);
    bringUp(tBufferInputStreamKernelModeSettings(), userMode);
    control({streamID, coordinatorID, tapID}, 2);
    board.convertEveryMillisecond(10, 2);
    tThreadUtility::sleep(3);
    // The buffer is full with four scans, 8 bytes, and nobody reads. The bytes that wait stay in
    // the FIFO and do not overwrite unread scans.
    EXPECT_EQ(board.fifo.size(), 10u);

    tStatus2 overflow, outcome;
    overflow.code = -200010;
    // The error is handed to the coordinator as the reason for the end, the way a board would
    // report an overflow.
    get<iDMATransferCoordinatorSupervisor>(coordinatorID)
        ->getCoordinator(status)
        ->endOfTransfer(overflow, status);
    control({coordinatorID}, 3);
    auto* reader = get<nQVPIRK100::iBufferInputStreamPrimitiveSupervisor>(streamID)->getBufferReader(status);
    tReader scans;
    // The scans that were already in the buffer are still delivered, and the reason for the end
    // comes with them. A reader thus gets 4 of the 6 it asked for and learns why there are no
    // more.
    EXPECT_EQ(reader->read(0, 6, 0, 0, 10, scans, 0, outcome), 4u);
    EXPECT_EQ(outcome.code, -200010);
    // An end with an error is not reported as a completed transfer to either observer.
    EXPECT_EQ(ends.order, "");
}

TEST_F(DMAStreams, readMoreThanTheBufferHolds)
{
    tBufferInputStreamUserModeSettings userMode;
    userMode.setMainBufferSizeInSampleAggregates(4);
    userMode.setIsContinuous(1);
    coordinatorSettings.setIsContinuous(1);
    bringUp(tBufferInputStreamKernelModeSettings(), userMode);
    control({streamID, coordinatorID, tapID}, 2);
    u32 waiting = 0; // bytes that the buffer had no room for
    // One scan comes each millisecond. What is still in the FIFO from the one before is counted
    // first, so a buffer that was not emptied in time shows up in the sum.
    for (u32 i = 1; i <= 30; ++i)
        nSimulation::schedule(nSimulation::now() + i * kMillisecond, [&] {
            waiting += board.fifo.size();
            board.convert(kScanBytes);
        });
    auto* reader = get<nQVPIRK100::iBufferInputStreamPrimitiveSupervisor>(streamID)->getBufferReader(status);
    tReader scans;
    // A single request for 30 scans through a buffer of 4: the read must take scans out while they
    // arrive, not wait until the whole number is there.
    EXPECT_EQ(reader->read(0, 30, 0, 0, 1000, scans, 0, status), 30u);
    EXPECT_EQ(waiting, 0u);
}

TEST_F(DMAStreams, keepTheScansAroundAReferenceTrigger)
{
    tBufferInputStreamUserModeSettings userMode;
    userMode.setMainBufferSizeInSampleAggregates(4);
    userMode.setTotalSampleAggregatesToAcquire(4);
    userMode.setPreReferenceTriggerSampleAggregates(2);
    // The buffer holds just the four wanted scans, so the transfer can go on before the trigger
    // only by replacing old ones.
    userMode.setIsOverwritingInMainBufferAllowed(1);
    // The transfer itself has no total. It ends when the coordinator is told to end, one
    // millisecond after the last conversion.
    coordinatorSettings.setIsContinuous(1);
    bringUp(tBufferInputStreamKernelModeSettings(), userMode);
    control({streamID, coordinatorID, tapID}, 2);
    board.convertEveryMillisecond(4, 5);
    auto* coordinator = get<iDMATransferCoordinatorSupervisor>(coordinatorID)->getCoordinator(status);
    nSimulation::schedule(nSimulation::now() + 6 * kMillisecond,
                          [&] { coordinator->endOfTransfer({}, status); });
    auto* reader = get<nQVPIRK100::iBufferInputStreamPrimitiveSupervisor>(streamID)->getBufferReader(status);
    tReader scans;
    EXPECT_EQ(reader->read(0, 4, 0, 0, 1000, scans, 0, status), 4u);
    // Five times four bytes are 0 to 19, and the last four scans are the bytes 12 to 19.
    EXPECT_EQ(scans.bytes, (std::vector<u8>{12, 13, 14, 15, 16, 17, 18, 19}));
}

TEST_F(DMAStreams, endAWaitingReadOnRequest)
{
    tBufferInputStreamUserModeSettings userMode;
    userMode.setMainBufferSizeInSampleAggregates(4);
    userMode.setIsContinuous(1);
    bringUp(tBufferInputStreamKernelModeSettings(), userMode);
    // Only the stream is started, so no data can come, and with the largest timeout just the
    // request from the other thread can end the read. It must return 0 scans without an error, as
    // the fixture demands a status of 0.
    control({streamID}, 2);
    nSimulation::tHostThread canceller([this] {
        tThreadUtility::sleep(2);
        runtime->getSupervisor(streamID, status)->requestCancel(status);
    });
    auto* reader = get<nQVPIRK100::iBufferInputStreamPrimitiveSupervisor>(streamID)->getBufferReader(status);
    tReader scans;
    EXPECT_EQ(reader->read(0, 4, 0, 0, 0xFFFFFFFF, scans, 0, status), 0u);
    // The thread uses the fixture, so it must be over before the test ends.
    canceller.join();
}

TEST_F(DMAStreams, generateMoreThanTheBufferHolds)
{
    board.isOutput = true;
    tBufferOutputStreamUserModeSettings userMode;
    userMode.setMainBufferSizeInSampleAggregates(6);
    coordinatorSettings.setTotalSampleAggregatesToTransfer(20);
    bringUp(tBufferOutputStreamKernelModeSettings(), userMode);
    auto* writer = get<nQVPIRK100::iOutputStreamPrimitiveSupervisor>(streamID)->getOutputStream(status);
    // Output is committed before the first write, and started only after the buffer has been
    // filled.
    control({tapID, coordinatorID, streamID}, 1);

    std::vector<u8> data(40), generated;
    for (u32 i = 0; i < 40; ++i) data[i] = static_cast<u8>(i);
    tStatus2 outcome;
    // The buffer takes 6 of the 20 scans. Nothing empties it yet, so the rest runs into the
    // timeout of 3 ms.
    EXPECT_EQ(writer->write(20, 3, data.data(), nullptr, outcome), 6u) << "nothing takes data yet";
    EXPECT_EQ(outcome.code, -200474);

    control({streamID, coordinatorID, tapID}, 2);
    // Plays the converter: it takes one scan each millisecond out of the FIFO, which makes room
    // for more from the buffer.
    for (u32 i = 1; i <= 20; ++i)
        nSimulation::schedule(nSimulation::now() + i * kMillisecond, [&] {
            for (u32 n = 0; n < kScanBytes && !board.fifo.empty(); ++n) {
                generated.push_back(board.fifo.front());
                board.fifo.pop_front();
            }
        });
    // Goes on after the 6 scans, 12 bytes, that were taken before. 14 do not fit into the buffer
    // at once, so the call has to wait while the board generates.
    EXPECT_EQ(writer->write(14, 1000, data.data() + 12, nullptr, status), 14u);
    // Longer than the 20 ms that the converter above needs, so every byte is out when the data is
    // compared.
    tThreadUtility::sleep(25);
    EXPECT_EQ(generated, data);
    EXPECT_EQ(ends.order, "data channel ");
    control({tapID, coordinatorID, streamID}, 3);
}

TEST_F(DMAStreams, lendAChannelToOneTaskAtATime)
{
    std::vector<tDMAChannel*> lent;
    // No task is brought up here, so the board's three channels are all free. The fourth request
    // gets a null pointer and an error instead of a shared channel.
    for (u32 i = 0; i < 3; ++i) lent.push_back(board.channels.reserveChannel(status));
    EXPECT_EQ(lent[2]->getNumber(), 2u);
    tStatus2 refused;
    EXPECT_EQ(board.channels.reserveChannel(refused), nullptr);
    EXPECT_EQ(refused.code, -50103);
    // The channels were reserved by hand, so no supervisor gives them back.
    for (tDMAChannel* channel : lent) board.channels.releaseChannel(channel, status);
}

TEST_F(DMAStreams, reachAReaderOnAnotherHost)
{
    tBufferInputStreamUserModeSettings userMode;
    userMode.setMainBufferSizeInSampleAggregates(4);
    userMode.setIsContinuous(1);
    coordinatorSettings.setIsContinuous(1);
    bringUp(tBufferInputStreamKernelModeSettings(), userMode);
    tNetworkProxyPrimitiveSettings pair;
    // The proxy and the dispatcher are made from the same settings, and the pair name is what they
    // have in common. The stream ID leads the dispatcher's side to the real stream.
    pair.setPairName("pair");
    pair.setStreamPrimitiveID(streamID);
    const u32 proxyID = tTask::add(pair, pair.getBufferInputStreamNetworkProxyPrimitiveSupervisorClassName());
    auto* proxy = get<nQVPIRK100::iBufferInputStreamPrimitiveSupervisor>(proxyID);
    tStatus2 unknown;
    // The proxy is there but its partner is not: asking for the reader gives null and an error.
    // The same proxy works once the dispatcher has been added and deployed, so the failure is not
    // remembered.
    EXPECT_EQ(proxy->getBufferReader(unknown), nullptr);
    EXPECT_EQ(unknown.code, -50004);
    tTask::add(pair, pair.getBufferInputStreamNetworkDispatcherPrimitiveSupervisorClassName());
    deploy();
    control({streamID, coordinatorID, tapID}, 2);
    board.convertEveryMillisecond(4, 1);
    tReader scans;
    EXPECT_EQ(proxy->getBufferReader(status)->read(0, 2, 0, 0, 1000, scans, 0, status), 2u);
    EXPECT_EQ(scans.bytes, (std::vector<u8>{0, 1, 2, 3}));
}
