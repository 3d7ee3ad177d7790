// The control codes of the clocked-digital supervisors and of change detection, one table each.
#include "platform/qvfawp/names.h"
#include "platform/qvfawp/readers.h"
#include "platform/qvfawp/tImmedDigSup.h"
#include "platform/qvgrop/bufferStreams.h"
#include "platform/qvgrop/dmaStreams.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/cdio/tBaseCDIImmediateTransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDIInterruptTransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDI_DMATransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDI_FIFOSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDOImmediateTransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDOInterruptTransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDO_DMATransferSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDO_FIFOSupervisor.h"
#include "source/qvtarvr/dravik/dio/tChangeDetectionSupervisor.h"
#include "tests/supervisors/tActionBench.h"

using namespace nQVUJR100;
using enum nQVDOSK100::tActionCode;

namespace {
// --- what has been switched on by commands, and not off again

struct tCommand {
    // A command is one or more bits in the register at this offset; a write counts as the command
    // if it has any of them set.
    u32 offset, bits;
};
u32 isOn(const tSimulatedBoard& board, tCommand on, tCommand off)
{
    // Replays the writes from the first to the last, because the last value alone does not tell: a
    // later write with neither bit leaves the state as it was. Writing 0x8, then 0x100, leaves the
    // input running, as the second has no stop bit. Within one write off is tried before on, so a
    // write with both ends up on.
    u32 state = 0;
    for (const auto& write : board.writes) {
        if (write.offset == off.offset && write.value & off.bits) state = 0;
        if (write.offset == on.offset && write.value & on.bits) state = 1;
    }
    return state;
}

// Input and output share this register with separate bits, so what is written for one direction
// does not change what is seen for the other.
constexpr u32 kCommand = 0x224;
// Used as a template argument, so that one set of see functions serves both directions; tOutput
// has the same four names with its own bits.
struct tInput {
    static constexpr tCommand start{kCommand, 1 << 3}, stop{kCommand, 1 << 2};
    static constexpr tCommand enable{kCommand, 1 << 8}, disable{kCommand, 1 << 9};
};
struct tOutput {
    static constexpr tCommand start{kCommand, 1 << 1}, stop{kCommand, 1 << 0};
    static constexpr tCommand enable{kCommand, 1 << 6}, disable{kCommand, 1 << 7};
};
template <class Direction> u32 seeErrors(tSimulatedBoard& board) // 1 interrupt
{
    return isOn(board, Direction::enable, Direction::disable);
}
template <class Direction> u32 seeRun(tSimulatedBoard& board) // 1 the FIFO runs
{
    return isOn(board, Direction::start, Direction::stop);
}
template <class Direction> u32 seeDMA(tSimulatedBoard& board) // 1 there is a channel, 2 the FIFO runs
{
    // A running FIFO outranks the channel. That is why stop from running falls from 2 to 1, the
    // channel being still there, and only disarm brings it to 0.
    return seeRun<Direction>(board) ? 2 : board.lastWrite(0x7).value_or(0) != 0;
}
u32 seeChanges(tSimulatedBoard& board) // 1 armed
{
    // Start and stop are separate registers here, and any set bit counts. A write of 0 to either
    // changes nothing.
    return isOn(board, {0x248, ~0u}, {0x24C, ~0u});
}

// --- partners

template <class Buffer> void addDMA(auto& settings, tTask& task)
{
    // The order follows from the keys: adding a partner to the task gives its key, and the
    // coordinator needs those of the buffer and the tap, so it is added last. The settings under
    // test keep the keys of the tap and the coordinator, not that of the buffer.
    Buffer buffer;
    nQVGRODR100::tDMATapPrimitiveSettings tap;
    tap.setDeviceGUID(kDevice);
    nQVGRODR100::tDMATransferCoordinatorPrimitiveSettingsEx coordinator;
    coordinator.setRuntimeBufferStreamKernelModePrimitiveID(
        task.add(buffer, buffer.getSupervisorClassName()));
    settings.dmaChannelId = task.add(tap, tap.getSupervisorClassName());
    coordinator.setRuntimeDMATapPrimitiveID(settings.dmaChannelId);
    settings.coordinatorId = task.add(coordinator, coordinator.getSupervisorClassName());
}
template <class Buffer, class FIFOSettings>
void addBufferAndFIFO(auto& settings, tTask& task, const char* resource, const char* supervisor)
{
    // Buffer and FIFO do not refer to each other; the transfer's settings bring them together by
    // key. The two types are named by the caller, as input and output differ in both.
    Buffer buffer;
    settings.bufferSupervisorKey = task.add(buffer, buffer.getSupervisorClassName());
    FIFOSettings fifo;
    fifo.identifier = {kDevice, resource, 0};
    settings.fifoSupervisorKey = task.add(fifo, supervisor);
    settings.chunkLimit = settings.transferUnit = 1;
}
// Somebody who has to hear of the FIFO's errors.
template <class Buffer, class Settings>
void addObserver(tTask& task, const char* resource, const char* supervisor)
{
    // The transfer is a full one with its own DMA partners. Its key is dropped, so the FIFO's
    // settings do not name it: it takes part only by being in the same task.
    Settings transfer;
    transfer.identifier = {kDevice, resource, 0};
    addDMA<Buffer>(transfer, task);
    task.add(transfer, supervisor);
}
void addReader(tChangeDetectionSettings& settings, tTask& task)
{
    nQVFAW110::tImmedDigSettings lines;
    lines.identifier = {kDevice, nPrimitiveName::ImmedDigLatchingPrim, 0};
    // Mask, width, sample size and rising edges are all 1, one line throughout. The lines are
    // added first because the reader names them by key, and the settings then name the reader.
    lines.lineMask = 1;
    nQVFAW100::tImmedDigStreamSettings reader;
    reader.primitiveID = task.add(lines, "nQVFAW110::tImmedDigSup");
    reader.width = settings.sampleSize = settings.risingEdges = 1;
    settings.readableKey = task.add(reader, nQVFAW100::kImmedDigReaderSupName);
}

// clang-format off
std::vector<tActionSheet> getSheets()
{
    using tInputBuffer = nQVGRORL100::tBufferInputStreamKernelModeSettings;
    using tOutputBuffer = nQVGRORL100::tBufferOutputStreamKernelModeSettings;

    // One table serves both directions; only the see function differs. The digit comes from
    // seeErrors, so a1 after arm means that the interrupt is on, and disarm must switch it off
    // again.
    const std::vector<tActionRow> fifo = { //  ready     committed  armed
                {kCommit,                     {"c0"}},
                {kArm,                        {"",       "a1"}},
                {kDisarm,                     {"c0",     "c0",      "c0"}},
                {kUncommit,                   {"r0",     "r0"}},
    };
    // The digit is seeDMA's: arming brings the channel, starting the FIFO. Stop from ready or
    // committed leaves the supervisor armed, but with 0, as no channel was ever set up.
    const std::vector<tActionRow> dma = { //   ready     committed  armed    running
                {kCommit,                     {"c0"}},
                {kArm,                        {"",       "a1"}},
                {kStart,                      {"",       "",        "x2"}},
                {kStop,                       {"a0",     "a0",      "a1",    "a1"}},
                {kDisarm,                     {"c0",     "c0",      "c0"}},
                {kUncommit,                   {"r0",     "r0"}},
    };
    // The digit is seeRun's, so arming shows nothing yet and only start gives 1.
    const std::vector<tActionRow> interrupt = { // ready committed  armed    running
                {kCommit,                     {"c0"}},
                {kArm,                        {"",       "a0"}},
                {kStart,                      {"",       "",        "x1"}},
                {kStop,                       {"a0",     "a0",      "a0",    "a0"}},
                {kDisarm,                     {"c0",     "c0",      "c0"}},
                {kUncommit,                   {"r0",     "r0"}},
    };
    // These supervisors have no arm step: start goes straight from committed to running and stop
    // straight back, so the armed column stays empty.
    const std::vector<tActionRow> immediate = { // ready committed  armed    running
                {kCommit,                     {"c0"}},
                {kStart,                      {"",       "x1"}},
                {kStop,                       {"c0",     "c0",      "",      "c0"}},
                {kUncommit,                   {"r0",     "r0"}},
    };

    return {
        sheet<tBaseCDI_FIFOSupervisor>({
            .name = "tBaseCDI_FIFOSupervisor", .resource = nPrimitiveName::CDI_FIFO,
            .noPrimitive = 166, .unsupported = 231, .rows = fifo},
            [](tCDI_FIFOSettings&, tTask& task) {
                // The FIFO's own settings need no change. What this sheet needs is a second
                // supervisor in the task, which is why its function takes the task as well.
                addObserver<tInputBuffer, tCDI_DMATransferSettings>(
                    task, nPrimitiveName::CDI_DMATransfer, "nQVUJR100::tBaseCDI_DMATransferSupervisor");
            }, seeErrors<tInput>),
        sheet<tBaseCDO_FIFOSupervisor>({
            .name = "tBaseCDO_FIFOSupervisor", .resource = nPrimitiveName::CDO_FIFO,
            .noPrimitive = 166, .unsupported = 231, .rows = fifo},
            [](tCDO_FIFOSettings&, tTask& task) {
                addObserver<tOutputBuffer, tCDO_DMATransferSettings>(
                    task, nPrimitiveName::CDO_DMATransfer, "nQVUJR100::tBaseCDO_DMATransferSupervisor");
            }, seeErrors<tOutput>),

        sheet<tBaseCDI_DMATransferSupervisor>({
            .name = "tBaseCDI_DMATransferSupervisor", .resource = nPrimitiveName::CDI_DMATransfer,
            .noPrimitive = 196, .unsupported = 289, .rows = dma},
            addDMA<tInputBuffer, tCDI_DMATransferSettings>, seeDMA<tInput>),
        sheet<tBaseCDO_DMATransferSupervisor>({
            .name = "tBaseCDO_DMATransferSupervisor", .resource = nPrimitiveName::CDO_DMATransfer,
            .noPrimitive = 195, .unsupported = 288, .rows = dma},
            addDMA<tOutputBuffer, tCDO_DMATransferSettings>, seeDMA<tOutput>),

        sheet<tBaseCDIInterruptTransferSupervisor>({
            .name = "tBaseCDIInterruptTransferSupervisor", .resource = nPrimitiveName::CDIInterruptTransfer,
            .noPrimitive = 224, .unsupported = 317, .rows = interrupt},
            [](tCDIInterruptTransferSettings& settings, tTask& task) {
                // The input settings call this field sampleMode and the output ones mode, so the
                // two interrupt sheets cannot share a generic function as the immediate ones do.
                settings.sampleMode = nQVUJP100::kCDIOContinuous;
                addBufferAndFIFO<tInputBuffer, tCDI_FIFOSettings>(
                    settings, task, nPrimitiveName::CDI_FIFO, "nQVUJR100::tBaseCDI_FIFOSupervisor");
            }, seeRun<tInput>),
        sheet<tBaseCDOInterruptTransferSupervisor>({
            .name = "tBaseCDOInterruptTransferSupervisor", .resource = nPrimitiveName::CDOInterruptTransfer,
            .noPrimitive = 224, .unsupported = 317, .rows = interrupt},
            [](tCDOInterruptTransferSettings& settings, tTask& task) {
                settings.mode = nQVUJP100::kCDIOContinuous;
                addBufferAndFIFO<tOutputBuffer, tCDO_FIFOSettings>(
                    settings, task, nPrimitiveName::CDO_FIFO, "nQVUJR100::tBaseCDO_FIFOSupervisor");
            }, seeRun<tOutput>),

        sheet<tBaseCDIImmediateTransferSupervisor>({
            .name = "tBaseCDIImmediateTransferSupervisor", .resource = nPrimitiveName::CDIImmediateTransfer,
            .noPrimitive = 229, .unsupported = 297, .rows = immediate},
            [](auto& settings) { settings.sampleMode = nQVUJP100::kCDIOContinuous; }, seeRun<tInput>),
        sheet<tBaseCDOImmediateTransferSupervisor>({
            .name = "tBaseCDOImmediateTransferSupervisor", .resource = nPrimitiveName::CDOImmediateTransfer,
            .noPrimitive = 229, .unsupported = 295, .rows = immediate},
            [](auto& settings) { settings.sampleMode = nQVUJP100::kCDIOContinuous; }, seeRun<tOutput>),

        sheet<tChangeDetectionSupervisor>({
            .name = "tChangeDetectionSupervisor", .resource = nPrimitiveName::ChangeDetectionPrim,
            .noPrimitive = 384, .unsupported = 476,
            .rows = { //                       ready     committed  armed    running
                {kCommit,                     {"c0"}},
                {kStart,                      {"",       "x1"}},
                {kStop,                       {"c0",     "c0",      "",      "c0"}},
                {kUncommit,                   {"r0",     "r0"}},
                {tChangeDetectionSupervisor::kHasMissed, {"r0=0", "c0=0", "", "x1=0"}},
            }}, addReader, seeChanges),
    };
}
// clang-format on

TEST(DigitalSupervisorControlCodes, DoWhatTheTablesSay)
{
    // The list returned by getSheets lives until the loop is over, so the reference to each sheet
    // stays valid.
    for (const tActionSheet& sheet : getSheets()) {
        SCOPED_TRACE(sheet.name);
        // Each sheet gets a bench of its own, so no partner added for one supervisor is left in
        // the bench of the next.
        tActionBench(sheet).tryAll();
    }
}
}
