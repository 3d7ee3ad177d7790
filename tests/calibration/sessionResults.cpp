// What users get from a calibration: results in the chip, with which the board is exact.
#include "source/qvtarvp/eeprom/calibrationItems.h"
#include "source/qvtarvr/cal/leastSquares.h"
#include "source/qvtarvr/cal/managers/tAIRuntimeManager.h"
#include "source/qvtarvr/cal/managers/tAORuntimeManager.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "source/qvtarvr/driverRequests.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "tests/calibration/tSessionBench.h"

using namespace nQVUJP100;
using namespace nQVUJR100;

namespace {
// The tolerance is given in codes and turned into volts or amperes for each range, so a small
// range is held to the same relative exactness as a large one.
constexpr double kCodes = 3.0;        // how exact inputs and outputs are
constexpr double kOutputEnds = 1.024; // their converters reach a little further than their ranges

// Reads and writes with the results of a section, as tasks do.
struct tCalibratedBoard {
    // The section is selected before the first read, since reads name an item but no section. The
    // managers in this object can hold the inputs and outputs as long as it lives, so it must be
    // gone before the board is calibrated again.
    tCalibratedBoard(tSessionBench& bench, u32 section) : board(bench.board), status(bench.status)
    {
        eeprom.open(&bench.driver, status);
        eeprom.connect(status);
        eeprom.selectSection(section, status);
    }

    float read(u32 item, u32 subsystem, u32 channel, const tScaledRange& range, u32 kind)
    {
        return eeprom.readCalibrationFloat({item, subsystem, channel, range, kind}, status);
    }

    // Turns the mean code into volts as gain * polynomial(code) + offset. The polynomial is shared
    // by all ranges but read for the given kind; gain and offset belong to the range and are read
    // with kind 0. Input 1 is measured with the results of channel 0, as the inputs share one set.
    double measureInput(double volts, const tScaledRange& range, u32 kind)
    {
        constexpr u32 kFiltered = 2;
        board.setInput(1, volts);
        tPolynomial polynomial{};
        // The coefficients lie at descending item numbers: coefficient 0 at kCoefficientItem,
        // coefficient 1 at the number below it, and so on.
        for (u32 i = 0; i < polynomial.size(); ++i)
            polynomial[i] = read(kCoefficientItem - i, kCalibratedInputs, 0, {}, kind);
        const double gain = read(kGainItem, kCalibratedInputs, 0, range, 0);
        const double offset = read(kOffsetItem, kCalibratedInputs, 0, range, 0);
        double code = 0.0;
        // Kind 2 switches the filter on, so the acquisition runs in the way that belongs to the
        // coefficients read above.
        ai.configureAcquisition({.positiveInput = 1,
                                 .negativeInput = kAIGround,
                                 .range = range,
                                 .clockDivisor = 200,
                                 .samplesPerChannel = 10,
                                 .filter = kind == kFiltered},
                                status);
        ai.readChannelAverages(&code, status);
        return gain * evaluate(polynomial, code) + offset;
    }

    // In volts, or amperes.
    double setOutput(double level, u32 channel, const tCalibratedRange& range)
    {
        const double gain = read(kGainItem, kCalibratedOutputs, channel, range.range, 0);
        const double offset = read(kOffsetItem, kCalibratedOutputs, channel, range.range, 0);
        ao.configureChannel({.channel = channel, .referenceCode = static_cast<i32>(range.outputRange)},
                            status);
        // Goes the other way round from an input: here gain turns volts or amperes into codes. At
        // the lowest level of a unipolar output the sum can fall below 0; a code of -2 would
        // become 4294967294 as u32, so it is raised to 0. Other outputs need their negative codes.
        const i64 code = std::lround(gain * level + offset);
        ao.writeSample(channel, static_cast<u32>(record.ao->isUnipolar ? std::max(code, i64{0}) : code),
                       status);
        return board.getOutput(channel);
    }

    void expectExactInputs()
    {
        // Boards without filters have one kind of acquisition to check, the others two.
        const u32 kinds = record.ai->timing->frontEnd->filters.empty() ? 1 : 2;
        for (const tAICalRange& range : record.calibration->ranges->inputs) {
            const double end = scaleByPowerOfTenExponent(range.range->high);
            // The size of one code in volts: 16 bits over -10 to 10 V give 20 / 65536, about 0.31
            // mV, so three codes allow about 0.92 mV.
            const double code = 2.0 * end / (1 << record.ai->timing->converter->resolutionBits);
            for (const double share : {-0.95, -0.5, 0.0, 0.3, 0.95})
                for (u32 kind = 1; kind <= kinds; ++kind)
                    EXPECT_NEAR(measureInput(share * end, *range.range, kind), share * end, kCodes * code)
                        << "range " << end << ", kind " << kind;
        }
    }

    void expectExactOutputs()
    {
        for (const tAOCalRange& limits : record.calibration->ranges->outputs) {
            // The result of the search is used without a test for the end, so each id in the
            // capability record must have its entry in kCalibratedOutputRanges.
            const tCalibratedRange& range =
                *std::ranges::find(kCalibratedOutputRanges, limits.id, &tCalibratedRange::outputRange);
            // Current outputs are checked from 0 to 0.02 A, voltage outputs from -high to high.
            const bool isCurrent = record.ao->current && record.ao->current->enabled;
            const double high = isCurrent ? 0.02 : scaleByPowerOfTenExponent(range.range.high);
            const double low = isCurrent ? 0.0 : -high;
            // The 65536 codes are spread over 1.024 times the range: for 10 V one code is 20.48 /
            // 65536 = 0.3125 mV, for a current output 0.3125 uA.
            const double code = kOutputEnds * (high - low) / 65536;
            for (u32 channel = 0; channel < record.ao->channelCount; ++channel)
                for (const double share : {0.0, 0.3, 0.5, 1.0}) {
                    // A share of 0.3 is -4 V on a range of 10 V, and 6 mA on a current output.
                    const double level = low + share * (high - low);
                    EXPECT_NEAR(setOutput(level, channel, range), level, kCodes * code)
                        << "output " << channel << ", range " << high;
                }
        }
    }

    // The order matters: the driver needs status, the record is found by the product ID that the
    // driver gives, and the two managers need the record.
    tSimulatedBoard& board;
    tStatus2& status;
    nQVDOSK120::tDriverProxy driver{kDevice, status};
    const tDeviceCapabilityRecord& record =
        *findCapabilityRecord(queryU32(driver, tDriver::kGetProductID, status), status.code);
    tTARVEEPROMRuntimeManager eeprom;
    tAIRuntimeManager ai{driver, record, status};
    tAORuntimeManager ao{"", kDevice, record, status};
};

void expectExact(tSessionBench& bench, u32 section)
{
    tCalibratedBoard board(bench, section);
    board.expectExactInputs();
    // expectExactOutputs reads through record.ao without a test, so it must not run on a board
    // that has none.
    if (board.record.ao) board.expectExactOutputs();
    bench.expectClean();
}

class tEachCalibrator : public testing::TestWithParam<tModel> {};

TEST_P(tEachCalibrator, MakesTheBoardExact)
{
    const tModel& model = GetParam();
    tSessionBench bench(model, setUpEEPROM(model));
    const tEEPROMBytes before = *bench.eeprom;
    // Self-calibration depends on a reference that an external calibration has measured. Without
    // one it has to stop with -201294 and leave each byte of the chip alone.
    bench.manager->selfCalibrate(bench.status);
    EXPECT_EQ(bench.takeCode(), -201294) << "the reference was never measured";
    EXPECT_TRUE(*bench.eeprom == before);

    bench.calibrateExternally();
    bench.expectClean();
    EXPECT_NEAR(bench.getFloat(bench.kExternalBase + 12), model.aiRangeSet == 1 ? 3.75 : 5.0, 0.001);
    expectExact(bench, nQVUJP100::kExternalCalibrationSection);
    // An external calibration fills both sections alike, down to the time.
    EXPECT_EQ(bench.getSection(bench.kSelfBase), bench.getSection(bench.kExternalBase));

    const auto external = bench.getSection(bench.kExternalBase);
    // The board changes after its external calibration, so the results in both sections no longer
    // fit it. The exactness checked below has to come from the new self-calibration, which must
    // leave the external section untouched.
    bench.board.faults.adcGainError = -0.003;
    bench.manager->selfCalibrate(bench.status);
    bench.expectClean();
    expectExact(bench, nQVUJP100::kSelfCalibrationSection);
    EXPECT_EQ(bench.getSection(bench.kExternalBase), external);
    bench.expectFree();
}

// All kinds of calibrations and outputs; the other models share the data of these.
constexpr tModel kWithoutOutputs{0x70B0, 16, 2, 0, tModel::kNone, 0, 1, false, 6};
// Names of tests have to be unique and may consist of letters, digits and underscores; the index
// of the model gives that.
INSTANTIATE_TEST_SUITE_P(models, tEachCalibrator,
                         testing::Values(kModelQ301, kModelQ307, kModelQ316, kModelQ318, kModelQ325,
                                         kWithoutOutputs),
                         [](const auto& info) { return "model" + std::to_string(info.index); });
}
