// Registers and interrupts, over a board model that does nothing.
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/board/board.h"
#include "platform/qvgrop/tStreamBuffer.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/simulation.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvp/dravik/zevra/ai/tAISubsystem.h"
#include "source/qvtarvr/ai/tBaseAIInterruptTransferSupervisor.h"
#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "tests/bench/tPair.h"

#include <cstring>

using namespace nQVUJP100;
using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;

namespace {
// Measures four ways through the driver, each paired in kPairs with a bare form that makes the
// needed accesses itself. Both forms run on the same quiet board: raise sets a cause and a number
// of samples, and the interrupt is answered before raise returns to the loop. The module form
// opens a tDravikBus and goes through its dispatcher or the AI subsystem, while the bare form
// registers a resolver on the bus. Each module form and each interrupt form ends with
// expectNoError, which ends the program if something went wrong.
constexpr u32 kProduct = kModelQ318.productID;

// Its interrupt line falls with an acknowledge, or when the last sample has been read.
struct tQuietBoard final : iBoardModel {
    u32 read(tBusSpace, u32 offset, u32) override
    {
        // Without a raised line the status shows an empty FIFO and no cause.
        if (offset == aiStatus.offset) return isRaised ? cause : aiStatus.fifoEmpty.mask();
        // Counts down from the number given to raise: with 2048 samples the line stays up until
        // the 2048th read.
        if (offset == aiFIFO.offset && --samples == 0) isRaised = false;
        return 0;
    }
    void write(tBusSpace, u32 offset, u32, u32) override
    {
        if (offset == aiAcknowledge.offset) isRaised = false;
    }
    bool isInterruptAsserted() override { return isRaised; }
    u32 getDMARequest(i32) override { return 0; }
    u32 readDMA(i32, void*, u32) override { return 0; }
    u32 writeDMA(i32, const void*, u32) override { return 0; }

    void raise(u32 causeBits, u32 sampleCount = 0)
    {
        cause = aiStatus.pending.mask() | causeBits;
        samples = sampleCount;
        isRaised = true;
        // Cause, samples and line are set first, because the answer to the interrupt reads them
        // during this call.
        nSimulation::takeInterrupts();
    }

    u32 cause = 0, samples = 0;
    bool isRaised = false;
};

struct tBareBench {
    tBareBench() = default;
    ~tBareBench() { nSimulation::removeBoard(node); }
    // A copy would remove the same node a second time, and the node knows the board by its
    // address.
    tBareBench(const tBareBench&) = delete;
    tBareBench& operator=(const tBareBench&) = delete;

    void expectNoError() const
    {
        expect(status.code == 0, "the module reports an error");
        // A line still up after the loop means that the last interrupt was neither acknowledged
        // nor read to its end.
        expect(!board.isRaised, "nobody took the interrupt");
    }

    tStatus2 status;
    tQuietBoard board;
    // Initialized after board, whose address it takes, and before bus and chip, which are made
    // from it. The order of these members matters.
    iDeviceNode* const node = nSimulation::addBoard({.key = 1, .productID = kProduct, .model = &board});
    iBus& bus = *node->getBus(&status.code);
    const tWindow chip = bus.openWindow(0, 0, 0, 0, &status.code);
};

// The base removes the node in its destructor, which runs after opened is gone.
struct tModuleBench : tBareBench {
    const tDeviceCapabilityRecord& record = *findCapabilityRecord(kProduct, status.code);
    tDravikBus opened{*node, record, tGUID{}, status};
};

// ------------------------------------------------------------------------------------------------ register

void changeField(benchmark::State& state)
{
    tModuleBench bench;
    tDravik& registers = bench.opened.getChip();
    u32 value = 0;
    for (auto _ : state) registers.write(aiTiming.continuous, value ^= 1, bench.status);
    bench.expectNoError();
}

void writeRegister(benchmark::State& state)
{
    tBareBench bench;
    u16 value = 0;
    // Alternates between 2 and 0, so each write changes the register as changeField does.
    for (auto _ : state) bench.bus.write16(bench.chip, aiTiming.offset, value ^= 2);
}

// ---------------------------------------------------------------------------------------------- interrupts

struct tHandler final : nQVHAVR100::iInterruptHandler {
    u32 handleInterrupt() override { return 1; }
};

void dispatchInterrupt(benchmark::State& state)
{
    tModuleBench bench;
    tHandler handler;
    tDravikInterruptDispatcher& dispatcher = bench.opened.getDispatcher();
    // The handler is installed before its interrupt is enabled, so no interrupt can come without
    // one.
    dispatcher.install(kAIRecordEnd, &handler, nullptr, bench.status);
    dispatcher.enable(kAIRecordEnd, bench.status);
    for (auto _ : state) bench.board.raise(aiStatus.recordEnded.mask());
    bench.expectNoError();
}

// Reads the cause and acknowledges it.
struct tBareAnswer final : iBusInterruptResolver {
    explicit tBareAnswer(tBareBench& bench) : bench(bench) {}
    u32 resolveInterrupt() override
    {
        benchmark::DoNotOptimize(bench.bus.read16(bench.chip, aiStatus.offset));
        // Lowers the board's line. Without it expectNoError would stop the run.
        bench.bus.write16(bench.chip, aiAcknowledge.offset, aiAcknowledge.recordEnded.mask());
        return 2;
    }
    // Empty, because answerBare calls finish on whichever answer it is given.
    void finish() {}
    tBareBench& bench;
};

// Where the samples go, in both forms.
struct tSampleBuffer final : nQVGRORL100::tStreamBuffer {
    // taken has room for the whole buffer, 16384 * 2 = 32768 bytes, so a single read empties it.
    explicit tSampleBuffer(tStatus2& status) : status(status), taken(kCapacity * sizeof(i16))
    {
        configure(kCapacity, sizeof(i16), 0, 0, status);
    }
    void emptyWhenFull()
    {
        // Waits for exactly no room left. That works when the samples of an interrupt divide the
        // capacity: 2048 fill it after 8 interrupts, 1 after 16384.
        if (getRemaining() == 0) read(taken.data(), static_cast<u32>(taken.size()), status);
    }

    static constexpr u32 kCapacity = 16384;
    tStatus2& status;
    std::vector<u8> taken;
};

// Reads the cause, the samples into the buffer, and whether there are more.
struct tBareTransfer final : iBusInterruptResolver, nQVHOLQL100::iReadable<u8> {
    // It is both the resolver and the source that its buffer reads from, so the copy into the
    // buffer runs through read below.
    explicit tBareTransfer(tBareBench& bench) : bench(bench), buffer(bench.status) {}
    u32 resolveInterrupt() override
    {
        benchmark::DoNotOptimize(bench.bus.read16(bench.chip, aiStatus.offset));
        // The size is worked out before the reads count board.samples down: 2048 samples make 4096
        // bytes.
        buffer.writeFrom(this, bench.board.samples * sizeof(i16), bench.status);
        benchmark::DoNotOptimize(bench.bus.read16(bench.chip, aiStatus.offset));
        return 2;
    }
    u32 read(u8* items, u32 count, tStatus2&) override
    {
        // One 32-bit read of the FIFO yields one 16-bit sample, so count has to be even. 4096
        // bytes take 2048 reads, the last of which lowers the line.
        for (u32 at = 0; at < count; at += sizeof(i16)) {
            const auto sample = static_cast<i16>(bench.bus.read32(bench.chip, aiFIFO.offset));
            std::memcpy(items + at, &sample, sizeof sample);
        }
        return count;
    }
    u32 getAvailable(tStatus2&) override { return bench.board.samples * sizeof(i16); }
    void finish() { buffer.emptyWhenFull(); }

    tBareBench& bench;
    tSampleBuffer buffer;
};

// Each interrupt brings so many samples; the times are those of one.
template <class Answer, u32 samples = 1> void answerBare(benchmark::State& state)
{
    tBareBench bench;
    Answer answer(bench);
    u32 registration = bench.bus.registerInterrupt(0, 1, &answer, nullptr, &bench.status.code);
    // Counts each pass as that many iterations, which divides the time of an interrupt by its
    // samples.
    while (state.KeepRunningBatch(samples)) {
        bench.board.raise(aiStatus.recordEnded.mask(), samples);
        answer.finish();
    }
    // Comes before answer is destroyed, as the bus was given its address.
    bench.bus.unregisterInterrupt(&registration, nullptr);
    bench.expectNoError();
}

// As the supervisors link it. With several samples an interrupt the FIFO asks when it is half full.
template <u32 samples> void transferSamples(benchmark::State& state)
{
    tModuleBench bench;
    tStatus2& status = bench.status;
    const tDeviceInfoRecord deviceInfo{&bench.opened.getDeviceGUID(), 1, bench.node, false, &bench.record};
    // Built on bench.opened and declared after it, so it is destroyed first.
    tAISubsystem ai(*bench.record.ai, bench.opened, deviceInfo, status);

    tSampleBuffer buffer(status);
    nQVUJR100::tAIInterruptTransferDestination destination;
    destination.buffer = &buffer;
    destination.readable.fifo = &ai.deviceFIFO;
    // Linked before the observers and the transfer are committed. The destination and its buffer
    // have to outlive the loop below.
    ai.interruptTransfer.destination = &destination;

    // With one sample the half-full condition and threshold stay off, and the raise below then
    // sends the pending bit with no other cause.
    constexpr bool kHalfFull = samples > 1;
    ai.deviceFIFO.configure(
        {.conditionSelect = kHalfFull, .thresholdSelect = kHalfFull, .interruptThreshold = samples}, status);
    // The steps go from reserving through committing to arming. The FIFO is committed before the
    // transfer that reads it but armed after it, so the transfer is ready by the time the FIFO is.
    ai.interruptTransfer.notifyReserved(status);
    ai.interruptTransfer.commitObservers(status);
    ai.deviceFIFO.commit(status);
    ai.interruptTransfer.commit(status);
    ai.interruptTransfer.arm(status);
    ai.deviceFIFO.arm(status);

    while (state.KeepRunningBatch(samples)) {
        bench.board.raise(kHalfFull ? aiStatus.fifoHalfFull.mask() : 0, samples);
        // Part of the measured time, as is finish in the bare form, so the ratio compares like
        // with like.
        buffer.emptyWhenFull();
    }
    bench.expectNoError();
}

// Above 1000 scans a second a task takes half a FIFO with each interrupt. Slower ones take each sample at
// once: a single word then pays for the whole way from the dispatcher to the buffer, through seven objects.
constexpr u32 kHalfFIFO = 2048;
// The texts are also the keys under which the results are found again, so each must be unique.
constexpr tPair kPairs[] = {
    {"change of a register field, with its flush", changeField, writeRegister},
    {"interrupt through the dispatcher", dispatchInterrupt, answerBare<tBareAnswer>},
    {"sample by interrupt, half a FIFO at a time", transferSamples<kHalfFIFO>,
     answerBare<tBareTransfer, kHalfFIFO>},
    {"sample by interrupt, one at a time", transferSamples<1>, answerBare<tBareTransfer>},
};
}

// The span points into a constant array that lives as long as the program.
std::span<const tPair> getBusPairs()
{
    return kPairs;
}
