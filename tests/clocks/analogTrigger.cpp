// The analog trigger, seen on a PFI line that shows its output, and the reference voltages.
#include "source/qvtarvp/dravik/referenceVoltage.h"
#include "source/qvtarvp/dravik/tDravikAnalogTriggerPrimitive.h"
#include "source/qvtarvp/dravik/tDravikPLLPrimitive.h"
#include "tests/clocks/tClockBench.h"

using namespace nQVUJP100;
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr u32 kLowLevel = 0x44, kHighLevel = 0x46; // register offsets

struct AnalogTrigger : tClockBench {
    AnalogTrigger()
    {
        constexpr u32 kTriggerOutput = 12;
        chip.write(pfiSource(0), kTriggerOutput, status);
        chip.write(pfiDirection.line(0), 1, status);
    }
    bool compare(double volts)
    {
        board.setAPFI(0, volts);
        wait(20 * kMicrosecond);
        return board.getPFI() & 1;
    }

    // Declared before the trigger and so destroyed after it, since the trigger still sets both
    // levels to 0 when it is destroyed.
    tDravikGeneralPWMPrimitive low{chip, 0}, high{chip, 1};
    std::optional<tDravikAnalogTriggerPrimitive> trigger{std::in_place,       high, low,
                                                         *record.ai->trigger, chip, status};
};

constexpr u32 kAPFI0 = 2;
// A step is 20 V / 1024, so 768 gives 768 * 20 / 1024 - 10 = 5 V and 512 gives 0 V.
constexpr u32 kFiveVolts = 768, kZeroVolts = 512; // of 1024 steps from -10 V to 10 V

TEST_F(AnalogTrigger, FiresOnLevelAndWindow)
{
    // Visits 2 V from below and from above, which tells the modes with memory from the window. In
    // mode 3, 6 V switches on, 2 V keeps it, -1 V switches off, and the last 2 V stays off.
    constexpr double kVolts[] = {-1, 2, 6, 2, -1, 2};
    struct {
        u32 mode;
        const char* fires;
    } constexpr kCases[] = {
        {0, "1...1."}, // below the low level
        {1, "..1..."}, // above the high one
        {2, ".1.1.1"}, // between
        {3, "..11.."}, // from above the high level until below the low one
        {4, "11..11"}, // the other way round
    };
    for (const auto& [mode, fires] : kCases) {
        SCOPED_TRACE(testing::Message() << "mode " << mode);
        trigger->configure(
            {.triggerSource = kAPFI0, .triggerMode = mode, .levelA = kFiveVolts, .levelB = kZeroVolts},
            status);
        trigger->commit(status);
        EXPECT_FALSE(compare(kVolts[0])) << "not armed yet";
        trigger->arm(status);
        std::string seen;
        for (const double volts : kVolts) seen += compare(volts) ? '1' : '.';
        EXPECT_EQ(seen, fires);
        trigger->uncommit(status);
        // Each mode fires at one of these three voltages, so silence at all of them shows that the
        // trigger is off.
        EXPECT_FALSE(compare(kVolts[0]) || compare(kVolts[1]) || compare(kVolts[2]));
    }
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogTrigger, WaitsUntilTheLevelsHaveSettledEachTime)
{
    trigger->configure({.triggerSource = kAPFI0, .triggerMode = 1, .levelA = kFiveVolts}, status);
    // The second commit has the same levels and must wait the 250 ms again.
    for (u32 commit = 0; commit < 2; ++commit) {
        const u64 start = nSimulation::now();
        trigger->commit(status);
        EXPECT_GE(nSimulation::now() - start, 250 * kMillisecond);
    }
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogTrigger, LeavesNothingBehind)
{
    // Looks at the last values written, so it may be asked only after a commit has touched these
    // registers.
    const auto isOff = [&] {
        return !(*board.lastWrite(0x17A) & 8) && *board.lastWrite(0x8C) == 3 &&
               *board.lastWrite(kLowLevel) == 0 && *board.lastWrite(kHighLevel) == 0;
    };
    const tDravikAnalogTriggerPrimitive::tConfiguration inside{kAPFI0, 2, kFiveVolts, kZeroVolts};
    trigger->configure(inside, status);
    {
        // Sleeping is forbidden at this level, so the commit fails at its wait for the levels and
        // has to undo what it wrote before.
        const nSimulation::tInterruptLevel nobodyMaySleep;
        tStatus2 failed;
        trigger->commit(failed);
        EXPECT_EQ(failed.code, -50006);
        EXPECT_TRUE(isOff());
    }
    trigger->commit(status);
    trigger->arm(status);
    EXPECT_FALSE(isOff());
    // Destroyed while armed, without uncommit: the destructor alone must switch everything off.
    trigger.reset();
    EXPECT_TRUE(isOff());
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogTrigger, IsUsableWithItsChip)
{
    EXPECT_TRUE(trigger->isUsable() && tDravikPLLPrimitive(chip).isUsable());
    tStatus2 failed;
    tDravik noChip(nullptr, 0, failed);
    failed.code = -1;
    EXPECT_FALSE(tDravikAnalogTriggerPrimitive(high, low, *record.ai->trigger, noChip, failed).isUsable());
    EXPECT_FALSE(tDravikPLLPrimitive(noChip).isUsable());
}

using ReferenceVoltages = tClockBench;

TEST_F(ReferenceVoltages, EachWritesItsOwnRegisterAndOnlyChanges)
{
    tDravikCalibrationPWMPrimitive calibration(chip);
    tDravikGeneralPWMPrimitive low(chip, 0), high(chip, 1);
    struct {
        iReferenceVoltagePrimitive& reference;
        u32 offset, bits, value;
    } const cases[] = {
        {calibration, 0x40, 32, 0x12345678}, {low, kLowLevel, 16, 100}, {high, kHighLevel, 16, 900}};
    for (const auto& [reference, offset, bits, value] : cases) {
        board.clearWrites();
        reference.setReferenceValue(value, status);
        // The repeated value must cause no second write. The assertion on the count also guards
        // the access to writes[0].
        reference.setReferenceValue(value, status);
        ASSERT_EQ(board.writes.size(), 1u);
        EXPECT_EQ(board.writes[0].offset, offset);
        EXPECT_EQ(board.writes[0].bits, bits);
        EXPECT_EQ(board.writes[0].value, value);
    }
}
}
