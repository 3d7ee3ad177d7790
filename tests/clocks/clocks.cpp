// Frequency output, phase-locked loop and line filters.
#include "source/qvtarvp/dravik/tDravikFREQOUTPrimitive.h"
#include "source/qvtarvp/dravik/tDravikPLLPrimitive.h"
#include "source/qvtarvp/dravik/tPCIDravikLineFilterPrimitive.h"
#include "tests/clocks/tClockBench.h"

using namespace nQVUJP100;
using namespace nQVUJRLP100::nDravik;

namespace {
using FrequencyOutput = tClockBench;
using PLL = tClockBench;
using LineFilters = tClockBench;

constexpr i32 kEarlierError = -1000;

TEST_F(FrequencyOutput, DividesOneOfTwoTimebases)
{
    tDravikFREQOUTPrimitive output(chip, info);
    // Counts by draining: the input is cleared, started, left to run and stopped, then cdiFIFO is
    // refreshed until inputEmpty reads nonzero, one refresh per pulse. Clearing first keeps
    // leftovers of an earlier count out of the sum.
    const auto countPulses = [&] { // in a millisecond, by a clocked input that listens
        chip.write(cdiMode.clockSource, 32 + 10, status);
        chip.write(correlatedCommand.clearInput, 1, status);
        chip.write(correlatedCommand.startInput, 1, status);
        wait(kMillisecond + kMicrosecond);
        chip.write(correlatedCommand.stopInput, 1, status);
        u32 pulses = 0;
        for (; !chip.read(correlatedStatus.inputEmpty, status); ++pulses) chip.refresh(cdiFIFO, status);
        return pulses;
    };

    struct {
        u32 select;
        u16 divisor;
        // Pulses are the timebase ticks of a millisecond over the divisor. Select 0 gives 10000
        // ticks: 10000 / 15 = 666.7, and 10000 / 16 = 625 because divisor 0 counts as 16. Selects
        // 7 and 1 both give 100 ticks: 100 / 5 = 20 and 100 / 1 = 100.
        u32 pulses;
    } constexpr kCases[] = {{0, 15, 667}, {0, 0, 625}, {7, 5, 20}, {1, 1, 100}};
    for (const auto& [select, divisor, pulses] : kCases) {
        SCOPED_TRACE(testing::Message() << "timebase " << select << ", divisor " << divisor);
        output.setTimebaseSelect(select, status);
        output.setDivisor(divisor, status);
        output.program(status);
        // Programming alone must not set the output running; that takes start().
        EXPECT_EQ(countPulses(), 0u);
        output.start(status);
        // One pulse either way is allowed, as 666.7 is not a whole number and the window is a
        // microsecond longer than a millisecond.
        EXPECT_NEAR(countPulses(), pulses, 1);
        output.stop(status);
    }
    EXPECT_EQ(status.code, 0);

    output.start(status);
    // The last case, 100 pulses, is still programmed here. Under an earlier error stop() does
    // nothing, so the pulses go on, whereas reset() does its work all the same and leaves the
    // error code as it was.
    tStatus2 failed;
    failed.code = kEarlierError;
    output.stop(failed);
    EXPECT_EQ(countPulses(), 100u);
    output.reset(failed);
    EXPECT_EQ(countPulses(), 0u);
    EXPECT_EQ(failed.code, kEarlierError);
    EXPECT_EQ(board.lastWrite(0x170), 1u); // for the next user: divisor 1, fast timebase
}

TEST_F(PLL, LocksOrTellsThatItDidNot)
{
    tDravikPLLPrimitive pll(chip);
    pll.settings = {.referenceSelect = 3, .pllValue1 = 0x81, .pllValue2 = 5};
    const u64 start = nSimulation::now();
    pll.program(status);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(chip.read(pllStatus.locked, status), 1u);
    // Measured in simulated time, so the speed of the host does not matter.
    EXPECT_LT(nSimulation::now() - start, 2 * 100 * kMicrosecond);
    // The low twelve bits are 5 << 8 | 0x81 = 0x581: pllValue1 in the low byte, pllValue2 above
    // it.
    EXPECT_EQ(board.lastWrite(0x1C6), 0x7581u);
    EXPECT_EQ(board.lastWrite(0x1C4), 0x6Du); // reference code 13

    pll.settings.referenceSelect = 0;
    pll.program(status);
    EXPECT_EQ(chip.read(pllStatus.locked, status), 0u);

    board.faults.pllNeverLocks = true;
    pll.program(status); // nobody waits for a loop that is off
    EXPECT_EQ(status.code, 0);
    pll.settings.referenceSelect = 3;
    // The pass with the loop off left the status at 0, so the error below belongs to this pass,
    // which has a reference again and waits in vain.
    pll.program(status);
    EXPECT_EQ(status.code, -200245);
    EXPECT_EQ(status.getLine(), 119u);
}

TEST_F(LineFilters, ReachTheChipLineByLine)
{
    tPCIDravikLineFilterPrimitive filters(chip, record.lineGroups[0]);
    filters.setLineFilter(0, 1, kFilteredPFI, status);
    filters.setLineFilter(15, 3, kFilteredPFI, status);
    filters.setLineFilter(7, 2, kFilteredKLAV, status);
    filters.setLineFilter(99, 2, 2, status); // a kind without filters
    filters.program(status);
    EXPECT_EQ(board.lastWrite(0xB0), 0xC0000001u);
    EXPECT_EQ(board.lastWrite(0xB4), 0x00008000u);
    EXPECT_EQ(status.code, 0);

    board.clearWrites();
    // Nothing was set since the last program(), so no register is written again.
    filters.program(status);
    EXPECT_TRUE(board.writes.empty());

    for (const auto& [line, kind] : {std::pair{16u, kFilteredPFI}, {8u, kFilteredKLAV}}) {
        tStatus2 refused;
        filters.setLineFilter(line, 1, kind, refused);
        EXPECT_EQ(refused.code, -50150);
    }
    // The value 4 does not fit in the two bits of a line. The error keeps program() from writing,
    // so the list of writes stays as empty as clearWrites() left it.
    filters.setLineFilter(3, 4, kFilteredPFI, status);
    filters.program(status);
    EXPECT_EQ(status.code, -50005);
    EXPECT_TRUE(board.writes.empty());
}
}
