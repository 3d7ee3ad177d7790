// Single values: ranges, both kinds of converters, the ground reference; and how an end is posted.
#include "source/qvtarvr/tDoneObserver.h"
#include "tests/analogOutput/tOutputBench.h"

using namespace nQVUJP100;

namespace {
TEST(AnalogOutputRange, ComesFromTheSelectedVoltages)
{
    // Rows without an error compare the voltage; the others compare the code and the line that
    // reported it. The voltages belong to sample 8192, a quarter of 32768. Reference 0 thus spans
    // 10.24 V, and an external reference of 3 V gives 3 * 0.256 = 0.768 V before the offset of -2
    // V is added.
    constexpr struct {
        u32 channel, reference, offset;
        double volts; // for a quarter of the range
        i32 error = 0;
        u32 line = 0;
    } kCases[] = {
        // clang-format off
        {0, 0,  7,  2.56},
        {0, 1,  7,  1.28},
        {0, 5,  7,  0.512},
        {0, 6,  1,  5.256},
        {0, 3,  4,  0.256 * 3 - 2}, // APFI0 and APFI1
        {0, 10, 7,  0.256 * 4},     // output 2
        {3, 0,  10, 2.56 + 4},
        {2, 10, 7,  0, -200153, 184},
        {3, 11, 7,  0, -200153, 191},
        {0, 2,  7,  0, -200153, 139},
        {0, 99, 7,  0, -200153, 195},
        {0, 0,  0,  0, -200269, 267},
        {0, 0,  6,  0, -200268, 212},
        {1, 0,  9,  0, -1,      239},
        // clang-format on
    };
    tOutputBoard bench(kModelQ325);
    bench.board.setAPFI(0, 3);
    bench.board.setAPFI(1, -2);
    const auto& dacs = bench.outputs.dacs;
    ASSERT_EQ(dacs.size(), 4u);
    // Puts output 2 at 12800 / 3200 = 4 V. The rows that take it as reference or offset depend on
    // this, so it has to come before the loop.
    dacs[2]->writeSample(12800, bench.status);
    for (const auto& each : kCases) {
        // A fresh status for each row, so that an expected error doesn't spill into the next one.
        tStatus2 status;
        tBaseAO_DACPrimitive& dac = *dacs[each.channel];
        // Restored at the end of the pass, because several rows share a converter and each should
        // differ from the default only in its two codes.
        const tAO_DACConfiguration before = dac.configuration;
        dac.configuration.referenceCode = each.reference;
        dac.configuration.offsetCode = each.offset;
        dac.commit(status);
        EXPECT_EQ(status.code, each.error) << each.reference << ", " << each.offset;
        EXPECT_EQ(status.getLine(), each.line);
        if (!each.error) {
            dac.writeSample(8192, status);
            EXPECT_NEAR(bench.board.getOutput(each.channel), each.volts, 1e-9)
                << each.reference << ", " << each.offset;
        }
        dac.configuration = before;
        dac.uncommit(status);
    }
}

TEST(AnalogOutputRange, AConverterThatTakesNoSampleIsReported)
{
    tOutputBoard bench(kModelQ318);
    bench.board.faults.dacBusy = true;
    tBaseAO_DACPrimitive& dac = *bench.outputs.dacs[1];
    dac.writeSample(1, bench.status);
    EXPECT_EQ(bench.status.code, 0); // nobody waits for it
    // The fault stays and the write is the same; only these two settings and the commit make the
    // converter's silence an error.
    dac.configuration.dacMode = 1;
    dac.configuration.updateMode = 2;
    dac.commit(bench.status);
    dac.writeSample(1, bench.status);
    EXPECT_EQ(bench.status.code, -200474);
    EXPECT_EQ(bench.status.getLine(), 305u);
}

TEST(AnalogOutputPulseWidths, StandForVoltages)
{
    tOutputBoard bench(kModelQ301);
    const auto& dacs = bench.outputs.dacs;
    ASSERT_EQ(dacs.size(), 2u);
    for (u32 channel = 0; channel < 2; ++channel) {
        EXPECT_NEAR(bench.board.getOutput(channel), 0, 0.02);
        for (const i32 sample : {0, 127, 128, 32768, 65535}) {
            // Samples above 32767 turn negative as i16 but keep their bits, and the expected
            // voltage treats them as unsigned: 0 stands for -5.12 V, 32768 for 0 V.
            const i16 code = static_cast<i16>(sample);
            EXPECT_EQ(dacs[channel]->writeSamples(&code, 1, bench.status), 1u);
            EXPECT_DOUBLE_EQ(bench.board.getOutput(channel), (sample - 32768.0) / 6400);
        }
    }
    dacs[0]->configuration.referenceCode = 2;
    dacs[0]->commit(bench.status);
    EXPECT_EQ(bench.status.code, -200153);
    EXPECT_EQ(bench.status.getLine(), 158u);
    EXPECT_STREQ(bench.status.getFile(), "source/qvtarvp/dravik/ao/tDravikAO_PWM_DACPrimitive");

    // The bench's status still holds the error from the commit above.
    tStatus2 status;
    bench.outputs.fifo->setRegeneration(1, status);
    EXPECT_EQ(status.code, -223749);
    bench.outputs.fifo->setWriteSize(7);
    EXPECT_EQ(bench.outputs.fifo->getWriteSize(), 1u); // there is no FIFO
}

TEST(AnalogOutputGround, IsSwitchedAndRemembered)
{
    tOutputBoard bench(kModelQ318);
    tBaseAOGroundRefPrimitive& ground = *bench.outputs.groundRef;
    EXPECT_EQ(ground.getGroundRef(), 0u);
    ground.enableGroundRef(bench.status);
    EXPECT_EQ(ground.getGroundRef(), 1u);
    // getGroundRef() tells what the driver remembers, lastWrite() what reached the board; the two
    // must agree.
    EXPECT_EQ(bench.board.lastWrite(0xA3), 1u);
    ground.disableGroundRef(bench.status);
    EXPECT_EQ(bench.board.lastWrite(0xA3), 0u);
}

// A run-time that cannot take errors.
struct tActions : nQVDOSK110::iSoftwareActionStreamWritable {
    QV_OBJECT(tActions, iSoftwareActionStreamWritable)
    void write(const nQVDOSK110::tSoftwareAction& action, tStatus2& status) override
    {
        // Ignores calls that arrive with an error, as a run-time may. The end is therefore
        // recorded only if the observer doesn't hand on the status that the failed post left
        // behind.
        if (status.code < 0) return;
        kinds.push_back(action.kind);
        // Recorded first and failed afterwards, so the test sees the attempt as well as the error.
        if (action.kind == nQVDOSK110::kStatus) status.code = -50352;
    }
    void registerEvent(u32, tStatus2&) override {}
    void unregisterEvent(u32, tStatus2&) override {}
    std::vector<u32> kinds;
};

TEST(AnalogOutputEnd, IsPostedEvenWhenItsErrorIsNot)
{
    using nQVDOSK110::kIsDone;
    tActions actions;
    nQVUJR100::tDoneObserver observer(actions);
    tStatus2 outcome, status;
    observer.notifyDone(outcome, status);
    // A good outcome posts the end alone, with no status before it.
    EXPECT_EQ(actions.kinds, std::vector<u32>{kIsDone});
    EXPECT_EQ(status.code, 0);
    outcome.code = -200016;
    actions.kinds.clear();
    observer.notifyDone(outcome, status);
    EXPECT_EQ(actions.kinds, (std::vector<u32>{nQVDOSK110::kStatus, kIsDone}));
    // The end was posted in spite of the failure, and the failure still reaches the caller.
    EXPECT_EQ(status.code, -50352);
}
}
