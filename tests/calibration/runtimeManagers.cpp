// The three managers through which a calibration measures and drives a board.
#include "platform/qvvoskp/tResourcePool.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvr/cal/managers/tAIRuntimeManager.h"
#include "source/qvtarvr/cal/managers/tAORuntimeManager.h"
#include "source/qvtarvr/cal/managers/tCalPWMRuntimeManager.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvrlp/variants.h"
#include "tests/support/tDrivenBoard.h"

#include <cmath>

using namespace nQVUJR100;

namespace {
// A driven board together with what the managers are built from: driver, capability record and
// status. The calls of a test report into this one status, so a test takes the code after each
// step whose outcome it wants to tell apart.
struct tManagerBench : tDrivenBoard {
    explicit tManagerBench(const tModel& model = kModelQ318) : tDrivenBoard(model), model(model) {}

    // Reads the code and clears it, so each call judges the steps since the one before; a second
    // call in a row gives 0.
    i32 takeCode()
    {
        const i32 code = status.code;
        status.clear();
        return code;
    }
    // Makes one complete acquisition and returns its mean in codes. The mean starts as NAN, which
    // equals nothing, so a manager that leaves the result unwritten fails the EXPECT_EQ of the
    // caller; after a failure the tests want 0.0.
    double measure(iAIRuntimeManager& ai, i32 input, const tScaledRange& range = kRange10V, u32 count = 100)
    {
        double mean = NAN;
        ai.configureAcquisition({.positiveInput = input,
                                 .negativeInput = kAIGround,
                                 .range = range,
                                 .clockDivisor = 83,
                                 .samplesPerChannel = count},
                                status);
        ai.readChannelAverages(&mean, status);
        return mean;
    }

    // Members are built in the order of their declaration. The driver and the record both use
    // status, and the record also needs model, so neither may move above them.
    const tModel model;
    tStatus2 status;
    nQVDOSK120::tDriverProxy driver{kDevice, status};
    const tDeviceCapabilityRecord& record = *findCapabilityRecord(model.productID, status.code);
};

TEST(AIRuntimeManager, MeasuresOneSignalAfterAnother)
{
    for (const tModel& model : {kModelQ301, kModelQ318, kModelQ325}) {
        tManagerBench bench(model);
        const tScaledRange range = *bench.record.ai->timing->frontEnd->defaultRange;
        // fullScale is half of the converter's span: with 16 bits it is 32768, so a quarter of the
        // range must read 8192 and minus half of it -16384.
        const double fullScale = 1 << (model.adcBits - 1), end = scaleByPowerOfTenExponent(range.high);
        bench.board.setInput(2, end / 4);
        bench.board.setInput(3, -end / 2);
        tAIRuntimeManager ai(bench.driver, bench.record, bench.status);
        EXPECT_EQ(bench.measure(ai, 2, range), fullScale / 4);
        // The counts go 100, 20000, 1, so the samples first need far more room and then hardly
        // any. A mean that reached beyond the single new sample would mix in codes of input 3,
        // which have the opposite sign.
        EXPECT_EQ(bench.measure(ai, 3, range, 20000), -fullScale / 2) << "a longer one";
        EXPECT_EQ(bench.measure(ai, 2, range, 1), fullScale / 4) << "a shorter one";
        ai.sendADCControl(bench.status);
        EXPECT_EQ(bench.takeCode(), 0);
    }
}

// The buffer of an acquisition that brings nothing has old samples, which nobody may take for its own.
TEST(AIRuntimeManager, AnswersNothingWhenSamplesAreLost)
{
    tManagerBench bench;
    tAIRuntimeManager ai(bench.driver, bench.record, bench.status);
    bench.board.setInput(2, 5.0);
    // Leaves samples of 16384 behind, so that a mean made of old ones would show up below in place
    // of 0.0.
    EXPECT_EQ(bench.measure(ai, 2), 16384);
    // The overflow is planned in simulated time before the acquisition starts, and strikes while
    // measure waits for its samples. The manager has to report it once and work again at the next
    // acquisition.
    nSimulation::schedule(nSimulation::now() + 50 * tManagerBench::kMicrosecond,
                          [&] { bench.board.inject(tSimulatedBoard::kAIOverflow); });
    EXPECT_EQ(bench.measure(ai, 2), 0.0);
    EXPECT_EQ(bench.takeCode(), -201188);
    EXPECT_EQ(bench.measure(ai, 2), 16384);
    EXPECT_EQ(bench.takeCode(), 0);
}

// The same when an acquisition ends early without a word.
TEST(AIRuntimeManager, TakesNoMeanOfTooFewSamples)
{
    // Takes the place of the hardware below the averaging of tBufferManagedAIRuntimeManager. It
    // delivers as many samples as scans says and reports no error, so the base class has to notice
    // a shortage from the returned count.
    struct tReader final : tBufferManagedAIRuntimeManager {
        void createRuntime(tStatus2&) override {}
        void destroyRuntime(tStatus2&) override {}
        void sendADCControl(tStatus2&) override {}
        void configureAcquisition(const tAIAcquisition& acquisition, tStatus2& status) override
        {
            prepareSampleBuffer(acquisition, status);
        }
        u32 readSamples(void* buffer, tStatus2&) override
        {
            // Writes no more than it reports. The buffer is prepared for 100 samples, so scans
            // must not go above 100.
            std::fill_n(static_cast<i16*>(buffer), scans, i16{500});
            return scans;
        }
        u32 scans = 0;
    };
    tStatus2 status;
    tReader reader;
    // The size of a sample is told before the buffer is prepared, and has to agree with the i16
    // that readSamples writes.
    reader.setSampleSizeInBytes(sizeof(i16), status);
    reader.configureAcquisition({0, 0, kRange10V, 100, 100}, status);
    // All samples are 500, so the mean of 99 of them would look right as well. The test therefore
    // asks for 0.0 and -200157 as soon as one sample is missing.
    for (const u32 scans : {100u, 99u, 0u}) {
        reader.scans = scans;
        double mean = NAN;
        reader.readChannelAverages(&mean, status);
        EXPECT_EQ(mean, scans == 100 ? 500.0 : 0.0);
        EXPECT_EQ(status.code, scans == 100 ? 0 : -200157);
        status.clear();
    }
}

TEST(AIRuntimeManager, TakesTheBoardOnlyWhileItHasARuntime)
{
    tManagerBench bench;
    tAIRuntimeManager first(bench.driver, bench.record, bench.status);
    // Is refused the board, since first has it, but the object stays usable: its next acquisition
    // asks for the board again.
    tAIRuntimeManager second(bench.driver, bench.record, bench.status);
    EXPECT_EQ(bench.takeCode(), -50103);
    first.destroyRuntime(bench.status);
    double mean;
    first.readChannelAverages(&mean, bench.status);
    // Without a runtime the two calls answer differently: -223748 for reading and -50150 for the
    // control.
    EXPECT_EQ(bench.takeCode(), -223748);
    first.sendADCControl(bench.status);
    EXPECT_EQ(bench.takeCode(), -50150);
    // This test has put nothing on input 2 yet, so 0.0 is a real reading; the code 0 that follows
    // tells it from the 0.0 of a failure.
    EXPECT_EQ(bench.measure(second, 2), 0.0) << "tries again";
    EXPECT_EQ(bench.takeCode(), 0);
    // Gives the board back, without which first could not get it again below.
    second.destroyRuntime(bench.status);

    bench.control(tDriver::kSuspend);
    // first lost its runtime above, so this call has to make a new one, which fails on a suspended
    // board. After the resume the same call must succeed with the same object.
    bench.measure(first, 2);
    EXPECT_EQ(bench.takeCode(), -200324);
    bench.control(tDriver::kResume);
    bench.board.setInput(2, -5.0);
    EXPECT_EQ(bench.measure(first, 2), -16384);
    EXPECT_EQ(bench.takeCode(), 0);
}

// Boards on other hosts, and boards without DMA, which the table does not have.
TEST(AIRuntimeManager, ReadsTheSameInOtherWays)
{
    // Differs from the ordinary driver in the host name alone. The board behind it is the same
    // simulated one, so an equal reading shows that the host makes no difference to the result.
    struct tRemoteDriver final : nQVDOSK120::tDriverProxy {
        using tDriverProxy::tDriverProxy;
        std::string getHostName(tStatus2&) override { return "far"; }
    };
    tManagerBench bench;
    bench.board.setInput(2, 5.0);
    tRemoteDriver remote(kDevice, bench.status);
    {
        // Lives in a block of its own, so that it gives up the board before the next manager asks
        // for it.
        tAIRuntimeManager ai(remote, bench.record, bench.status);
        EXPECT_EQ(bench.measure(ai, 2), 16384);
        EXPECT_EQ(bench.takeCode(), 0);
    }
    // The capability record points to the input data, and these point to the transfer data, so
    // taking DMA away needs a copy of all three; the shared table stays as it is. The copies are
    // declared before the manager and so outlive it.
    tAITransferCaps transfers = *bench.record.ai->transfers;
    tAICaps inputs = *bench.record.ai;
    tDeviceCapabilityRecord record = bench.record;
    transfers.dma = 0;
    inputs.transfers = &transfers;
    record.ai = &inputs;
    tAIRuntimeManager ai(bench.driver, record, bench.status);
    EXPECT_EQ(bench.measure(ai, 2, kRange10V, 5000), 16384);
    EXPECT_EQ(bench.takeCode(), 0);
}

TEST(AORuntimeManager, SetsOutputs)
{
    constexpr u32 kGroundReference = 0xA3;
    tManagerBench bench;
    tAORuntimeManager ao("", kDevice, bench.record, bench.status);
    // A write to a channel that has no configuration is dropped in silence: the output stays at
    // 0.0, and the code, which is first taken much further down, must still be 0.
    ao.writeSample(0, 16384, bench.status);
    EXPECT_EQ(bench.board.getOutput(0), 0.0) << "never configured";

    for (const auto& [reference, volts] : {std::pair{0, 10.0}, {1, 5.0}}) {
        for (const u32 channel : {1u, 0u}) {
            ao.configureChannel({.channel = channel, .referenceCode = reference}, bench.status);
            // Codes travel as u32, negative ones as two's complement. 16384 is half of 32768, so
            // the output is -0.5 * 1.024 * 10 = -5.12 V with reference 0 and -2.56 V with
            // reference 1.
            ao.writeSample(channel, static_cast<u32>(-16384), bench.status);
            EXPECT_EQ(bench.board.getOutput(channel), -0.5 * 1.024 * volts);
        }
    }
    ao.configureChannel({.channel = 0, .referenceCode = 0, .groundReference = 1}, bench.status);
    // Keeps what was written for the connected ground. Configuring the channel again without it
    // has to write another value, or the connection would remain.
    const auto connected = bench.board.lastWrite(kGroundReference);
    ao.configureChannel({.channel = 0, .referenceCode = 0}, bench.status);
    EXPECT_NE(bench.board.lastWrite(kGroundReference), connected);
    EXPECT_EQ(bench.takeCode(), 0);

    ao.configureChannel({.channel = 2, .referenceCode = 0}, bench.status);
    EXPECT_EQ(bench.takeCode(), -50150);
    ao.destroyRuntime(bench.status);
    EXPECT_EQ(bench.takeCode(), 0);
    // After destroyRuntime even a channel that worked before is refused, and so is a write. This
    // differs from the write at the top of the test, which had a runtime but no configuration and
    // gave no code.
    ao.configureChannel({.channel = 0, .referenceCode = 0}, bench.status);
    EXPECT_EQ(bench.takeCode(), -50150);
    ao.writeSample(0, 0, bench.status);
    EXPECT_EQ(bench.takeCode(), -50150);
}

// An output that a task holds is refused; the manager still has the others, and gets it later.
TEST(AORuntimeManager, GetsAnOutputWhenItIsFree)
{
    tManagerBench bench;
    tAORuntimeManager ao("", kDevice, bench.record, bench.status);
    nQVDOSK100::tResourcePool& pool = *nQVDOSK100::tResourcePool::instance(bench.status);
    // Names output 1 alone, so that output 0 can still be had while this one is reserved.
    const nQVDOSK100::tGeneralIdentifier output(kDevice, nPrimitiveName::AO_DAC, 1);
    pool.reserveResource(output, nullptr, bench.status);
    ao.configureChannel({.channel = 1, .referenceCode = 0}, bench.status);
    EXPECT_EQ(bench.takeCode(), -50103);
    ao.configureChannel({.channel = 0, .referenceCode = 0}, bench.status);
    EXPECT_EQ(bench.takeCode(), 0);
    pool.releaseResource(output, nullptr, bench.status);
    // Channel 1 is configured anew here because its first attempt failed, and that refusal must
    // not stick. Half of the 10 V range gives 0.5 * 1.024 * 10 = 5.12 V.
    for (const u32 channel : {0u, 1u}) {
        ao.configureChannel({.channel = channel, .referenceCode = 0}, bench.status);
        ao.writeSample(channel, 16384, bench.status);
        EXPECT_EQ(bench.board.getOutput(channel), 5.12);
    }
    EXPECT_EQ(bench.takeCode(), 0);
}

TEST(CalPWMRuntimeManager, LeavesNoPulsesBehind)
{
    // The shift binds more strongly than the or, so kHalf has 2000 in both of its 16-bit halves:
    // 0x07D007D0.
    constexpr u32 kPulses = 0x40, kHalf = 2000 << 16 | 2000;
    tManagerBench bench;
    {
        tCalPWMRuntimeManager pwm("", kDevice, bench.record, bench.status);
        pwm.writePulseSetting(kHalf, bench.status);
        EXPECT_EQ(bench.board.lastWrite(kPulses), kHalf);
        // Stops the pulses by writing 0. The repeated call below finds nothing left to destroy and
        // must not report an error.
        pwm.destroyRuntime(bench.status);
        EXPECT_EQ(bench.board.lastWrite(kPulses), 0u);
        pwm.destroyRuntime(bench.status);
        EXPECT_EQ(bench.takeCode(), 0);
        pwm.writePulseSetting(kHalf, bench.status);
        EXPECT_EQ(bench.takeCode(), -50150);

        pwm.createRuntime(bench.status);
        // A second createRuntime on a live runtime is accepted too; its code is covered by the
        // check at the end of the test.
        pwm.createRuntime(bench.status);
        pwm.writePulseSetting(kHalf, bench.status);
        EXPECT_EQ(bench.board.lastWrite(kPulses), kHalf);
    }
    // Nobody called destroyRuntime for the second runtime, so the destructor at the end of the
    // block has to write this 0.
    EXPECT_EQ(bench.board.lastWrite(kPulses), 0u);
    EXPECT_EQ(bench.takeCode(), 0);
}
}
