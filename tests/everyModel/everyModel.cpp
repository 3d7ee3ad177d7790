// Every board of the product table with its driver: what goes in comes out, and nothing is left behind.
#include "source/qvtarvr/dravik/settings.h"
#include "tests/support/leftovers.h"
#include "tests/support/modelOf.h"
#include "tests/support/tAnalogInputTask.h"
#include "tests/support/tClockedTask.h"
#include "tests/support/tOutputTask.h"

#include <cmath>

namespace {
// The test runs once for each record of the product table. The steps share one simulated board and
// run one after the other, each with tasks of its own that it ends before the next begins. A step
// puts known data in at one end, such as voltages, samples or line levels, and compares what
// arrives at the other. Record and model decide which steps a board takes part in.
struct EveryModel : testing::TestWithParam<const tDeviceCapabilityRecord*> {
    const tDeviceCapabilityRecord& record = *GetParam();
    const tModel model = modelOf(record);

    void expectGood(const tStatus2& status)
    {
        EXPECT_EQ(status.code, 0) << status.getFile() << ' ' << status.getLine();
    }

    // One scan takes all inputs; each has a voltage of its own.
    void measureEachInput(tSimulatedBoard& board)
    {
        SCOPED_TRACE("analog input");
        const tAIFrontEndCaps& frontEnd = *record.ai->timing->frontEnd;
        const u32 count = static_cast<u32>(record.terminals->aiChannels.size());
        // The sign alternates and the size grows: 0.04, -0.08, 0.12 and so on. Swapped inputs or a
        // lost sign would therefore show.
        const auto getVolts = [](u32 input) { return (input % 2 ? -0.04 : 0.04) * (input + 1); };
        tAnalogInputTask::tPlan plan{.channels = {},
                                     .scansPerSecond = 1000,
                                     .scans = 20,
                                     .sampleBytes = record.ai->samples->sampleSize};
        for (u32 input = 0; input < count; ++input) {
            // With eight inputs in pairs four apart, the upper four lie on the board's inputs 8 to
            // 11: input 5 is set as 9.
            const bool isUpperHalf = count == 8 && frontEnd.layout->pairOffset == 4 && input >= 4;
            board.setInput(isUpperHalf ? input + 4 : input, getVolts(input));
            plan.channels.push_back(static_cast<i32>(input));
        }

        tStatus2 status;
        tAnalogInputTask task(kDevice, plan, status);
        for (nQVUJP100::tAIScanEntry& entry : task.frontEnd.runtimeData.scanList) {
            const tCodeList& configurations =
                *record.terminals->aiChannels[entry.positiveInput].terminalConfigurations;
            // Inputs that cannot be single-ended are measured against their partner: with a pair
            // offset of 4, input 0 is paired with 4.
            if (!configurations.contains(kReferencedSingleEnded))
                entry.negativeInput = entry.positiveInput + static_cast<i32>(frontEnd.layout->pairOffset);
            entry.range = *frontEnd.defaultRange;
        }
        task.addDMATransfer(status);
        task.deploy(status);
        task.commit(status);
        task.start(status);
        // Narrow samples are widened with their sign, so one comparison serves both sizes.
        const std::vector<i32> samples = plan.sampleBytes == sizeof(i16)
                                             ? widen(task.read<i16>(plan.scans, 1000, status))
                                             : task.read<i32>(plan.scans, 1000, status);
        task.stop(status);
        task.uncommit(status);
        expectGood(status);

        std::vector<i32> expected;
        // Scans follow each other, so sample i belongs to input i % count. The full range takes
        // half of the codes: 0.04 V at a high limit of 10 V and 16 bits is 0.04 / 10 * 32768,
        // rounded to 131.
        for (u32 i = 0; i < plan.scans * count; ++i)
            expected.push_back(static_cast<i32>(
                std::lround(getVolts(i % count) / frontEnd.high * (1 << (model.adcBits - 1)))));
        EXPECT_EQ(samples, expected);
    }
    static std::vector<i32> widen(const std::vector<i16>& samples)
    {
        return {samples.begin(), samples.end()};
    }

    // The sample that makes the converter drive this level.
    i16 getCode(double level) const
    {
        switch (model.ao) {
        // Level 0 lies in the middle of the unsigned codes, at 32768, which is -32768 as an i16.
        case tModel::kPWM: return static_cast<i16>(std::lround(level / 5.12 * 32768) + 32768);
        // The codes are unsigned here, too: 0.0204 gives 65535, which the cast turns into -1. The
        // waveform holds i16 values, so both sides wrap alike.
        case tModel::kAmperes: return static_cast<i16>(std::lround(level / 0.0204 * 65535));
        default: return static_cast<i16>(std::lround(level / 10.24 * 32768));
        }
    }

    void playWaveform(tSimulatedBoard& board)
    {
        SCOPED_TRACE("analog output, a waveform");
        constexpr u32 kSets = 5000; // more than the FIFO holds
        const std::vector<i16> waveform = makeWaveform(kSets, model.aoChannels);
        tWaveformTask task(nQVUJP100::kAOByDMA, kSets, false, model.aoChannels);
        task.deploy();
        task.commit();
        // Updates from before the start would shift the comparison, so they are dropped.
        board.outputs.clear();
        // The whole waveform is written before the start, and the board takes it from there as the
        // FIFO empties.
        EXPECT_EQ(task.write(task.stream, kSets, waveform.data()), kSets);
        task.start();
        EXPECT_EQ(task.getActions().waitUntilDone(1000, task.status), 1u);
        task.stop();
        task.uncommit();
        expectGood(task.status);

        std::vector<i16> played;
        // The updates are turned back into codes channel by channel, in the order in which the
        // waveform interleaves them.
        for (const tSimulatedBoard::tUpdate& update : board.outputs)
            for (u32 channel = 0; channel < model.aoChannels; ++channel)
                played.push_back(getCode(update.values[channel]));
        EXPECT_EQ(played, waveform);
    }

    void setOutputs(tSimulatedBoard& board)
    {
        SCOPED_TRACE("analog output, single values");
        tOutputTask task;
        nQVUJR100::tAO_DACTransferSettings settings;
        for (u32 channel = 0; channel < model.aoChannels; ++channel)
            settings.dacSupervisorKeys.push_back(task.addDAC(static_cast<i32>(channel)));
        // The DACs were added first because the transfer's settings carry their keys. They are
        // also committed before it.
        const u32 transfer = task.add(settings, "nQVUJR100::tBaseAO_DACTransferSupervisor");
        task.deploy();
        for (const u32 dac : settings.dacSupervisorKeys) task.control({{dac, kCommit}});
        task.control({{transfer, kCommit}});
        for (u32 set = 0; set < 4; ++set) {
            const std::vector<i16> values = makeWaveform(set + 1, model.aoChannels);
            // Only the last set is written. On the fourth pass with two channels it begins at
            // index 6.
            const i16* last = &values[set * model.aoChannels];
            EXPECT_EQ(task.write(transfer, 1, last), 1u);
            // There is no start: the value has to be at the output as soon as write() returns.
            for (u32 channel = 0; channel < model.aoChannels; ++channel)
                EXPECT_EQ(getCode(board.getOutput(channel)), last[channel]) << channel;
        }
        task.end();
        expectGood(task.status);
    }

    // Both directions, where the port has them. What is no port of its own lies on PFI lines.
    void useStaticLines(tSimulatedBoard& board)
    {
        for (u32 port = 0; port < record.digital->ports.size(); ++port) {
            SCOPED_TRACE(testing::Message() << "static lines of port " << port);
            const tDigitalPortCaps& caps = record.digital->ports[port];
            const bool isPFI = model.fixedPorts || port > 0;
            // Eight lines give 0xFF. The shift needs between 1 and 32 lines, since shifting by 32
            // is undefined.
            const u32 mask = kAllLines >> (32 - caps.lineCount);
            // The outputs of a model with fixed ports begin at PFI 6, so the levels read back are
            // shifted down by 6 before the comparison.
            const u32 firstPFI = model.fixedPorts && caps.direction == kOutputPort ? 6 : 0;
            // The second pattern is the complement of the first, so each line is seen both high
            // and low.
            constexpr u32 kPatterns[] = {0xA5C3965A, 0x5A3C69A5};
            for (const iImmedDigPrim::tLineMode mode : {kInput, kOutput}) {
                // A port with one direction skips the other; a port with both goes through the
                // loop twice.
                if (caps.direction == (mode == kInput ? kOutputPort : kInputPort)) continue;
                tTask task;
                auto settings = tDigitalTask::describeLines(mode, mask);
                settings.identifier = {kDevice, "ImmedDigPrim", static_cast<i32>(port)};
                const u32 id = task.add(settings, caps.staticClass);
                task.deploy();
                task.control({{id, kCommit}});
                // Stops here on an error, as the lines are only usable after a good commit. It
                // leaves this function only; the steps that follow still run.
                ASSERT_EQ(task.status.code, 0) << task.status.getFile() << ' ' << task.status.getLine();
                auto& lines = *task.find<nQVFAW100::iImmedDigPrimSup>(id).getImmedDigPrimPtr(task.status);
                for (const u32 pattern : kPatterns) {
                    u32 seen = 0;
                    if (mode == kInput) {
                        isPFI ? board.setPFI(mask, pattern) : board.setLines(mask, pattern);
                        lines.read(mask, &seen, task.status);
                    } else {
                        lines.write(mask, pattern, task.status);
                        seen = (isPFI ? board.getPFI() >> firstPFI : board.getLines()) & mask;
                    }
                    EXPECT_EQ(seen, pattern & mask) << (mode == kInput ? "input" : "output");
                }
                task.end();
                expectGood(task.status);
            }
        }
    }

    void sampleLines(tSimulatedBoard& board)
    {
        SCOPED_TRACE("clocked input");
        constexpr u32 kSamples = 3000; // more than the FIFO holds
        const u32 lineCount = record.digital->ports[0].lineCount;
        tClockedTask task(kByDMA, false, kSamples, lineCount);
        task.commit();
        task.start();
        std::vector<u32> expected = countUp(kSamples);
        const u32 mask = kAllLines >> (32 - lineCount);
        // Only the port's own lines can be read back: on eight lines a sample of 0x1FF is expected
        // as 0xFF.
        for (u32& levels : expected) levels &= mask;
        // The clock is made after the start, so no edge comes before the task can take it, and it
        // lasts until the function ends.
        const tLineClock clock(board, mask);
        EXPECT_EQ(task.read(kSamples), expected);
        task.stop();
        task.uncommit();
        task.end();
        expectGood(task.status);
    }

    // The board's frequency output; where there are clocked lines, it is their clock.
    void divideTheClock(tSimulatedBoard& board)
    {
        SCOPED_TRACE("frequency output");
        constexpr u32 kRegister = 0x170, kOn = 1 << 15, kSlow = 1 << 14, kDivisor = 7;
        // Seven ticks of 10 microseconds make a period of 70.
        constexpr u64 kPeriod = kDivisor * 10 * tDrivenBoard::kMicrosecond; // of 100 kHz
        nQVUJR100::tDravikFREQOUTPrimitiveSettings settings;
        settings.identifier = {kDevice, nPrimitiveName::FREQ_OUT, 0};
        settings.timebaseSelect = 1;
        settings.divisor = kDivisor;
        tTask task;
        const u32 output = task.add(settings, "nQVUJR100::tDravikFREQOUTSupervisor");
        task.deploy();
        task.control({{output, kCommit}, {output, kStart}});
        // The register has to show both flags and the divisor: 0xC007 in the bits compared.
        EXPECT_EQ(*board.lastWrite(kRegister) & (kOn | kSlow | 0xF), kOn | kSlow | kDivisor);
        // Called between start and stop, because the lines need the running output as their clock.
        if (record.correlatedDigital) driveLines(board, kPeriod);
        task.control({{output, kStop}, {output, kUncommit}});
        EXPECT_FALSE(*board.lastWrite(kRegister) & kOn);
        task.end();
        expectGood(task.status);
    }
    void driveLines(tSimulatedBoard& board, u64 period)
    {
        SCOPED_TRACE("clocked output");
        constexpr u32 kFrequencyOutput = 32 + 10, kSamples = 3000;
        const u32 lineCount = record.digital->ports[0].lineCount;
        const u32 mask = kAllLines >> (32 - lineCount);
        const std::vector<u32> samples = countUp(kSamples);
        tClockedTask task(kByDMA, true, kSamples, lineCount, kFrequencyOutput);
        task.commit();
        EXPECT_EQ(task.write(samples), kSamples);
        board.lineOutputs.clear();
        task.start();
        EXPECT_EQ(task.getActions().waitUntilDone(1000, task.status), 1u);
        task.stop();
        task.uncommit();
        task.end();
        expectGood(task.status);

        // The size is asserted first, since the lines below index the list up to kSamples.
        ASSERT_EQ(board.lineOutputs.size(), kSamples);
        const u64 start = board.lineOutputs[0].time;
        for (u32 i = 0; i < kSamples; ++i) {
            ASSERT_EQ(board.lineOutputs[i].levels & mask, samples[i] & mask) << i;
            // Times count from the first update, so the delay after the start does not matter. At
            // a period of 70 microseconds, sample 3 comes 210 after it. Asserting ends the loop at
            // the first mismatch instead of reporting thousands.
            ASSERT_EQ(board.lineOutputs[i].time - start, i * period) << i;
        }
    }
};

TEST_P(EveryModel, DoesWhatItCanAndLeavesNothing)
{
    {
        // The inner block ends the bench, and the driver with it, before the search for leftovers
        // begins.
        tDrivenBoard bench(model);
        ASSERT_EQ(bench.loading.code, 0);
        measureEachInput(bench.board);
        // Models without an output FIFO play no waveform, but their single values are still tested
        // below.
        if (model.aoFIFODepth) playWaveform(bench.board);
        if (record.ao) setOutputs(bench.board);
        useStaticLines(bench.board);
        if (record.correlatedDigital) sampleLines(bench.board);
        divideTheClock(bench.board);
        // Once the tasks have ended, none of them may leave an interrupt pending.
        EXPECT_FALSE(bench.board.isInterruptAsserted());
    }
    expectNothingLeft(kDevice);
}

// A record added to the table is tested without a change here. Its plain name becomes part of the
// test's name, so it has to be unique and made of characters that GoogleTest accepts.
INSTANTIATE_TEST_SUITE_P(Table, EveryModel, testing::ValuesIn(getRecords()),
                         [](const auto& info) { return plainNameOf(*info.param); });
}
