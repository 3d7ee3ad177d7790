/*
 * Times a register field, an interrupt and a sample transfer through the driver, each next to the
 * bus accesses alone. The fixtures put a quiet board on a simulated node; the module fixture opens
 * the driver's bus on top of it. Interrupt runs call raise on the board, which has the interrupt
 * taken before the next iteration. Setup and loop share one status, which the module runs look at
 * once at the end, so that the check costs nothing in the loop.
 */
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/bus/iBoardModel.h"
#include "platform/qvgrop/tStreamBuffer.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/simulation.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvp/dravik/zevra/ai/tAISubsystem.h"
#include "source/qvtarvr/ai/tBaseAIInterruptTransferSupervisor.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <benchmark/benchmark.h>

using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;
using namespace nQVUJP100;

namespace {
// Its interrupt line falls with a write to the acknowledge register or with the first read of the
// FIFO, so one raise stands for at most one sample.
struct tQuietBoard final : iBoardModel {
    u32 read(tBusSpace, u32 offset, u32) override
    {
        // While the line is down the status shows an empty FIFO, which tells a reader to stop.
        if (offset == aiStatus.offset) return isUp ? raised : aiStatus.fifoEmpty.mask();
        if (offset == aiFIFO.offset) isUp = false;
        return 0;
    }
    void write(tBusSpace, u32 offset, u32, u32) override
    {
        if (offset == aiAcknowledge.offset) isUp = false;
    }
    bool isInterruptAsserted() override { return isUp; }
    u32 getDMARequest(i32) override { return 0; }
    u32 readDMA(i32, void*, u32) override { return 0; }
    u32 writeDMA(i32, const void*, u32) override { return 0; }
    void raise(u32 status)
    {
        raised = status | aiStatus.pending.mask();
        isUp = true;
        // The cause and the line have to be set before this, as the interrupt code reads them back
        // through read.
        nSimulation::takeInterrupts();
    }
    u32 raised = 0;
    bool isUp = false;
};

struct tBench {
    // Runs before the members are destroyed, so the board model still exists while its node is
    // removed.
    ~tBench() { nSimulation::removeBoard(node); }
    tQuietBoard board;
    tStatus2 status;
    // The members below build on one another in the order of their declaration: the node takes the
    // address of board, plain comes from the node and window from plain. Moving one up would use
    // it before it is set.
    iDeviceNode* node = nSimulation::addBoard({.key = 1, .productID = 0x70B8, .model = &board});
    iBus& plain = *node->getBus(&status.code);
    tWindow window = plain.openWindow(0, 0, 0, 0, &status.code);
};
// Its bus is destroyed before the destructor of tBench removes the node that the bus was built on.
struct tModuleBench : tBench {
    ~tModuleBench() = default;
    const tDeviceCapabilityRecord& record = *findCapabilityRecord(0x70B8, status.code);
    tDravikBus bus{*node, record, tGUID{}, status};
    tDravik& chip = bus.getChip();
};

void fieldModule(benchmark::State& state)
{
    tModuleBench bench;
    u32 value = 0;
    // The value goes 1, 0, 1 and so on, so each write changes the field.
    for (auto _ : state) bench.chip.write(aiTiming.continuous, value ^= 1, bench.status);
    if (bench.status.code) state.SkipWithError("status");
}
void fieldBare(benchmark::State& state)
{
    tBench bench;
    u32 value = 0;
    for (auto _ : state) bench.plain.write16(bench.window, aiTiming.offset, value ^= 1);
}
struct tHandler : nQVHAVR100::iInterruptHandler {
    u32 handleInterrupt() override { ++count; return 1; }
    u64 count = 0;
};
void interruptModule(benchmark::State& state)
{
    tModuleBench bench;
    tHandler handler;
    bench.bus.getDispatcher().install(kAIRecordEnd, &handler, nullptr, bench.status);
    bench.bus.getDispatcher().enable(kAIRecordEnd, bench.status);
    for (auto _ : state) bench.board.raise(aiStatus.recordEnded.mask());
    // The count shows that each raise reached the handler exactly once. A lost interrupt would
    // otherwise pass as a fast one.
    if (bench.status.code || handler.count != state.iterations()) state.SkipWithError("status");
}
void interruptPlain(benchmark::State& state)
{
    tBench bench;
    // No interrupt is raised here: the accesses are made straight from the loop, which leaves out
    // the cost of getting into a handler.
    for (auto _ : state) {
        benchmark::DoNotOptimize(bench.plain.read16(bench.window, aiStatus.offset));
        bench.plain.write16(bench.window, aiAcknowledge.offset, 0x100);
    }
}
// Makes the bare accesses inside an interrupt. With sample the read of the FIFO lowers the line,
// otherwise the acknowledge does.
template <bool sample> struct tResolver : iBusInterruptResolver {
    tResolver(tBench& b) : b(b) {}
    u32 resolveInterrupt() override {
        benchmark::DoNotOptimize(b.plain.read16(b.window, aiStatus.offset));
        if (sample) {
            benchmark::DoNotOptimize(b.plain.read32(b.window, aiFIFO.offset));
            benchmark::DoNotOptimize(b.plain.read16(b.window, aiStatus.offset));
        } else b.plain.write16(b.window, aiAcknowledge.offset, 0x100);
        return 2; }
    tBench& b;
};
template <bool sample> void interruptResolver(benchmark::State& state)
{
    tBench bench;
    tResolver<sample> r(bench);
    u32 h = bench.plain.registerInterrupt(0, 0, &r, nullptr, &bench.status.code);
    for (auto _ : state) bench.board.raise(aiStatus.recordEnded.mask());
    // The resolver is registered by address, so it is taken off before it goes out of scope.
    bench.plain.unregisterInterrupt(&h, nullptr);
}
void sampleModule(benchmark::State& state)
{
    tModuleBench bench;
    tStatus2& status = bench.status;
    const tDeviceInfoRecord deviceInfo{&bench.bus.getDeviceGUID(), 1, bench.node, false, &bench.record};
    tAISubsystem ai{*bench.record.ai, bench.bus, deviceInfo, status};
    nQVGRORL100::tStreamBuffer buffer;
    // 10000 items of 2 bytes, which is what the 20000 bytes of taken hold: one read empties a full
    // buffer.
    buffer.configure(10000, 2, 0, 0, status);
    nQVUJR100::tAIInterruptTransferDestination destination;
    destination.buffer = &buffer;
    destination.readable.fifo = &ai.deviceFIFO;
    // The destination is linked before the transfer is committed and armed, and it has to live as
    // long as the loop runs.
    ai.interruptTransfer.destination = &destination;
    ai.interruptTransfer.notifyReserved(status);
    ai.interruptTransfer.commitObservers(status);
    ai.deviceFIFO.configure({}, status);
    ai.deviceFIFO.commit(status);
    ai.interruptTransfer.commit(status);
    ai.interruptTransfer.arm(status);
    ai.deviceFIFO.arm(status);
    std::vector<u8> taken(20000);
    for (auto _ : state) {
        // No cause beyond the pending bit. As the empty bit is missing from the status too, the
        // FIFO looks filled until its first read.
        bench.board.raise(0);
        // With one sample an interrupt this empties the buffer once in 10000 rounds, so its cost
        // is spread thin and the buffer has room for the next sample.
        if (!buffer.getRemaining()) buffer.read(taken.data(), 20000, status);
    }
    if (status.code) state.SkipWithError("status");
}
void samplePlain(benchmark::State& state)
{
    tBench bench;
    for (auto _ : state) {
        benchmark::DoNotOptimize(bench.plain.read16(bench.window, aiStatus.offset));
        benchmark::DoNotOptimize(bench.plain.read32(bench.window, aiFIFO.offset));
        benchmark::DoNotOptimize(bench.plain.read16(bench.window, aiStatus.offset));
    }
}
BENCHMARK(fieldModule);
BENCHMARK(fieldBare);
BENCHMARK(interruptModule);
BENCHMARK(interruptPlain);
BENCHMARK(interruptResolver<false>);
BENCHMARK(sampleModule);
BENCHMARK(samplePlain);
BENCHMARK(interruptResolver<true>);
}
BENCHMARK_MAIN();
