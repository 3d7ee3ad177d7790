// A user's day with each board model: volts in and out, lines, a trigger. Then the converter drifts, the
// board calibrates itself, and measures as before.
#include "platform/qvbevfp/attributeIDs.h"
#include "tests/support/leftovers.h"
#include "tests/support/modelOf.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tUserTask.h"

using namespace nQVBEVA100;

namespace {
// Takes the simulated board of one capability record through a user's tasks, lets it drift and
// calibrates it. A known voltage on input 0 must come back through measure(), a clocked task that
// waits for a trigger, while expectOutputs() and expectLines() drive the board by tasks and look
// at its pins from outside. The fixture derives range, volts and tolerance from the record before
// the test body runs.
struct UserRoad : testing::TestWithParam<const tDeviceCapabilityRecord*> {
    const tDeviceCapabilityRecord& record = *GetParam();
    const tModel model = modelOf(record);
    const bool measuresCurrent = !record.ai->timing->frontEnd->intervals->rules.empty();
    const double range = measuresCurrent ? 1.0 : record.ai->timing->frontEnd->high, volts = 0.7 * range;
    // The codes spread over -range to +range, so one code is range / 2^(adcBits - 1). With 16 bits
    // and a range of 10 that is 0.000305, and four of them make 0.00122.
    const double tolerance = range / (1 << (model.adcBits - 1)) * 4; // a few codes

    // The mean of a clocked task that each kind of trigger starts.
    double measure(tSimulatedBoard& board)
    {
        constexpr u32 kScans = 100, kSelectorOfPFI1 = 2;
        tUserTask task(u"Dev1/ai0", kAnalogInputChannel);
        EXPECT_EQ(task.setChannel(kMaximum, range), 0) << task.report();
        EXPECT_EQ(task.setChannel(kMinimum, -range), 0) << task.report();
        EXPECT_EQ(task.setTiming(kSampleTimingType, kSampleClock), 0) << task.report();
        EXPECT_EQ(task.setTiming(kStartTriggerDigitalSource, tWString(u"PFI1")), 0) << task.report();
        double sum = 0;
        // A record without an analog trigger is measured by the digital edge alone, and the mean
        // is then taken over 100 values instead of 200.
        const std::vector<i32> kinds =
            record.ai->trigger ? std::vector{kDigitalEdge, kAnalogEdge} : std::vector{kDigitalEdge};
        for (const i32 kind : kinds) {
            EXPECT_EQ(task.setTiming(kStartTriggerType, kind), 0) << task.report();
            if (kind == kAnalogEdge) {
                EXPECT_EQ(task.setTiming(kStartTriggerAnalogSource, tWString(u"APFI0")), 0) << task.report();
                EXPECT_EQ(task.setTiming(kStartTriggerLevel, 3.0), 0) << task.report();
                // The input lies below the level of 3.0 before the start, so that the later step
                // to 4.0 crosses it upwards.
                board.setAPFI(0, 0.0);
            }
            EXPECT_EQ(task.start(), 0) << task.report();
            // Without this check a task that ignored its trigger would still deliver the right
            // mean.
            EXPECT_TRUE(task.read(1, 100).empty()) << "before the trigger";
            kind == kAnalogEdge ? board.setAPFI(0, 4.0) : board.pulse(kSelectorOfPFI1);
            for (const double value : task.read(kScans)) sum += value;
            EXPECT_EQ(task.stop(), 0) << task.report();
        }
        return sum / (kScans * kinds.size());
    }

    void expectOutputs(const tSimulatedBoard& board)
    {
        for (u32 channel = 0; channel < model.aoChannels; ++channel) {
            const double value = model.ao == tModel::kAmperes ? 0.01 : 3.0;
            tUserTask task(u"Dev1/ao" + std::u16string(1, static_cast<char16_t>(u'0' + channel)),
                           kAnalogOutputChannel);
            EXPECT_EQ(task.setChannel(kHighLimit, value), 0) << task.report();
            EXPECT_EQ(task.start(), 0) << task.report();
            EXPECT_EQ(task.write({value}), 0) << task.report();
            EXPECT_NEAR(board.getOutput(channel), value, value * 1e-3) << channel;
        }
    }

    void expectLines(const tSimulatedBoard& board)
    {
        for (const tDigitalChannelCaps& line : record.terminals->digitalChannels) {
            // Ports as a whole and lines of input ports are passed over; the first line left is
            // tried and ends the loop.
            if (line.isPort || record.digital->ports[line.subdevice].direction == kInputPort) continue;
            const u64 before = getPins(board);
            tUserTask task(u"Dev1/" + std::u16string(line.name), kDigitalOutputChannel);
            EXPECT_EQ(task.start(), 0) << task.report();
            const u32 levels = ~0u;
            EXPECT_EQ(task.task.write(&levels, 1, 100, task.status), 1u) << task.report();
            // The task writes ones in all 32 bits, yet just the named line may move.
            EXPECT_EQ(std::popcount(getPins(board) ^ before), 1);
            const u32 low = 0;
            task.task.write(&low, 1, 100, task.status);
            break;
        }
    }
    // PFI pins sit above the 32 bits of the lines, so one popcount covers both. The widening must
    // come before the shift, since shifting a 32-bit value by 32 is undefined.
    static u64 getPins(const tSimulatedBoard& board) { return board.getLines() | u64{board.getPFI()} << 32; }
};
}

TEST_P(UserRoad, LeadsFromWishesToVoltsAndBack)
{
    {
        // The inner block destroys the bench before expectNothingLeft() looks for leftovers.
        tDrivenBoard bench(model);
        tSimulatedBoard& board = bench.board;
        board.logsWrites = false;
        board.setInput(0, volts);
        EXPECT_NEAR(measure(board), volts, tolerance);
        expectOutputs(board);
        expectLines(board);

        board.faults.adcGainError = 0.004;
        // Shows that the drift is visible at all: 0.004 of 0.7 range is 0.0028 range, against a
        // tolerance of 0.00195 range at 12 bits.
        EXPECT_GT(std::abs(measure(board) - volts), tolerance);
        tStatus2 status;
        bench.device.selfCalibrate(status);
        EXPECT_EQ(status.code, 0) << nSimulation::toText(status);
        EXPECT_NEAR(measure(board), volts, tolerance);
        expectOutputs(board);
    }
    expectNothingLeft(kDevice);
}

INSTANTIATE_TEST_SUITE_P(Table, UserRoad, testing::ValuesIn(getRecords()),
                         [](const auto& info) { return plainNameOf(*info.param); });
