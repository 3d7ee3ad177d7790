#include "source/qvtarvr/cal/tPelraCalCalibrationRangeChecker.h"
#include "tests/calibration/tCalibrationBench.h"

using namespace nQVUJP100;
using namespace nQVUJR100;

namespace {
const tDeviceCapabilityRecord& findRecord(const tModel& model)
{
    i32 code = 0;
    return *findCapabilityRecord(model.productID, code);
}

TEST(calibrationFits, findTheLineAndTheCubicThatPointsLieOn)
{
    constexpr double kRawCodes[] = {-30000, -17000, -5000, 0, 4000, 16000, 31000};
    constexpr tPolynomial kExpected{12.5, 1.002, -3e-7, 2e-12};
    std::array<double, std::size(kRawCodes)> onLine{}, onCubic{};
    for (std::size_t i = 0; i < onLine.size(); ++i) {
        onLine[i] = 3276.8 * kRawCodes[i] - 20.0;
        onCubic[i] = evaluate(kExpected, kRawCodes[i]);
    }
    double residual = 1;
    const tLine line = linearFit(kRawCodes, onLine, &residual);
    EXPECT_NEAR(line.slope, 3276.8, 1e-9);
    EXPECT_NEAR(line.intercept, -20.0, 1e-6);
    EXPECT_NEAR(residual, 0.0, 1e-12);
    constexpr double kX[] = {-1, 0, 1}, kY[] = {1, -2, 1};
    linearFit(kX, kY, &residual);
    EXPECT_DOUBLE_EQ(residual, 2.0);
    const tPolynomial polynomial = polynomialFit(kRawCodes, onCubic);
    for (std::size_t i = 0; i < kExpected.size(); ++i)
        EXPECT_NEAR(polynomial[i] / kExpected[i], 1.0, 1e-9) << "coefficient " << i;
}

TEST(linearityTable, interpolatesAndKeepsTheShiftOfItsEnds)
{
    struct {
        double reading, measured[3], ideal[3], expected;
        i32 code;
    } const cases[] = {
        {-5, {0, 10, 20}, {1, 12, 20}, -4, 0},         {5, {0, 10, 20}, {1, 12, 20}, 6.5, 0},
        {20, {0, 10, 20}, {1, 12, 20}, 20, 0},         {25, {0, 10, 20}, {1, 12, 20}, 25, 0},
        {25, {0, 20, 10}, {1, 12, 20}, 35, 0}, // out of order
        {NAN, {0, 10, 20}, {1, 12, 20}, NAN, -200157},
    };
    for (const auto& [reading, measured, ideal, expected, code] : cases) {
        tStatus2 status;
        const double straightened = applyLinearityTable(reading, measured, ideal, status);
        EXPECT_EQ(status.code, code);
        EXPECT_TRUE(code < 0 || std::abs(straightened - expected) < 1e-12) << reading;
    }
    tStatus2 status;
    applyLinearityTable(1.0, {}, {}, status);
    EXPECT_EQ(status.code, -200157);
}

TEST(calibrationLimits, areExclusive)
{
    tStatus2 status;
    const tDeviceCapabilityRecord& record = findRecord(kModelQ307);
    const auto check = [&](double value, tLimitedResult result) {
        return checkAIValue(value, kRange10V, result, record, status);
    };
    const double limit = record.calibration->ranges->inputs[0].limits.offset.upper;
    EXPECT_FALSE(check(limit, &tCalRangeLimits::offset));
    EXPECT_TRUE(check(0.4149, &tCalRangeLimits::offset));
    EXPECT_FALSE(check(0.0001526, &tCalRangeLimits::gain));
    EXPECT_TRUE(check(0.0001527, &tCalRangeLimits::gain));
    EXPECT_FALSE(check(NAN, &tCalRangeLimits::gain));
    EXPECT_FALSE(checkAIValue(0.0, kRange2V, &tCalRangeLimits::offset, record, status)) << "no such range";
    EXPECT_FALSE(checkAOValue(1638.4, 0, &tCalRangeLimits::gain, record, status));
    EXPECT_TRUE(checkAOValue(3200.0, 0, &tCalRangeLimits::gain, record, status));
    EXPECT_FALSE(checkAOValue(3200.0, 6, &tCalRangeLimits::gain, record, status));
    EXPECT_EQ(status.code, 0);
}

TEST(outputClipping, looksAtTheEndsThatTheOutputHas)
{
    struct {
        tModel model;
        u32 range;
        bool isBipolar;
        double gain, offset;
        bool expected;
        i32 code;
    } const cases[] = {
        {kModelQ307, 0, true, 3276.8, 0.0, false, 0}, // 10 V would be the code 32768
        {kModelQ307, 0, true, 3276.7, 0.0, true, 0},
        {kModelQ307, 0, true, 3276.7, -2.0, false, 0},      // at -10 V
        {kModelQ316, 0, false, 3212500.0, -200.0, true, 0}, // only the upper end of a current
        {kModelQ316, 0, false, 3300000.0, 0.0, false, 0},
        {kModelQ301, 1, true, 6400.0, 32768.0, true, 0}, // unsigned codes
        {kModelQ301, 1, true, 6400.0, 31000.0, false, 0},
        {kModelQ307, 3, true, 3200.0, 0.0, false, -200157},
    };
    for (const auto& [model, range, isBipolar, gain, offset, expected, code] : cases) {
        tStatus2 status;
        EXPECT_EQ(checkAOClipping(gain, offset, range, isBipolar, findRecord(model), status), expected)
            << gain << ' ' << offset;
        EXPECT_EQ(status.code, code);
    }
}

struct tLibrary : testing::Test, tCalibrationBench {
    tLibrary() : tCalibrationBench(kModelQ307) {}

    std::u16string getReport()
    {
        const auto* description = dynamic_cast<nQVKWAL100::tStatus2Description*>(status.getDescription());
        if (!description || description->getLines().empty()) return u"none";
        return std::get<std::u16string>(description->getLines().back().value);
    }
    float readOffset()
    {
        tStatus2 scratch;
        return eeprom.readCalibrationFloat({kOffsetItem, kCalibratedInputs, 0, kRange5V, 0}, scratch);
    }
};

TEST_F(tLibrary, waitsForTheSourceAsLongAsTheChangeNeeds)
{
    struct {
        double percent;
        tPelraCalSWCalibrationLib::tPWMWait wait;
        u64 microseconds;
    } const steps[] = {
        {90, tPelraCalSWCalibrationLib::kWaitForChange, 30000}, // the first step may come from anywhere
        {90, tPelraCalSWCalibrationLib::kWaitForChange, 0},
        {10, tPelraCalSWCalibrationLib::kWaitForChange, 23999},
        {10, tPelraCalSWCalibrationLib::kWaitFully, 50000},
    };
    board.logsWrites = true;
    for (const auto& [percent, wait, microseconds] : steps) {
        const u64 start = nSimulation::now();
        const tPWMState state = library.setPWMDuty(percent, 8500, status, wait);
        EXPECT_EQ(state.periodTicks, 4706u);
        EXPECT_NEAR((nSimulation::now() - start) / 1000.0, microseconds, 100.0);
        EXPECT_EQ(board.lastWrite(0x40), percent == 90 ? 471u << 16 | 4235 : 4236u << 16 | 470);
    }
    library.stopPWM(status);
    EXPECT_EQ(board.lastWrite(0x40), 0u);
    EXPECT_EQ(status.code, 0);
}

TEST_F(tLibrary, measuresWithAnotherSourceAndACountOfItsOwn)
{
    constexpr u32 kScans = 0x124, kCount = 100;
    library.setPWMTimebase(20'000'000);
    library.setPWMSettleTime(1000);
    const u64 start = nSimulation::now();
    EXPECT_EQ(library.setPWMDuty(50, 8500, status, library.kWaitForChange).periodTicks, 2353u);
    EXPECT_NEAR((nSimulation::now() - start) / 1000.0, 1000.0, 100.0);

    tLinearity linearity;
    board.logsWrites = true;
    library.setAcquisitionDivisor(83);
    library.fitLinearity(kFirstConverter, kRange10V, kPlain, {&linearity, 1}, status, kCount);
    EXPECT_EQ(board.lastWrite(kScans), kCount - 1);
    EXPECT_EQ(status.code, 0);
}

TEST_F(tLibrary, findsTheReferenceByBothComparisons)
{
    constexpr double kExternal = 6.0;
    tLinearity straight;
    for (u32 i = 0; i < kLinearityPointCount; ++i) straight.measured[i] = straight.ideal[i] = i;
    const tReadout readout{kFirstConverter, {&straight, 1}};
    library.setAcquisitionDivisor(83);
    board.faults.adcCubic = 0.0;
    board.setInput(0, kExternal);
    for (const auto comparison :
         {tPelraCalSWCalibrationLib::kAgainstPWM, tPelraCalSWCalibrationLib::kAgainstGround})
        EXPECT_NEAR(library.measureReferenceVoltage(kExternal, kRange10V, readout, status, comparison), 5.0,
                    0.001);
    board.setInput(0, 0.0);
    EXPECT_EQ(library.measureReferenceVoltage(kExternal, kRange10V, readout, status), 0.0);
    EXPECT_EQ(takeCode(), -200157) << "nothing is connected";
}

TEST_F(tLibrary, storesNoResultThatIsImplausible)
{
    struct {
        tGainOffset line;
        tScaledRange range;
        const char16_t* report;
    } const cases[] = {
        {{.offset = 0.3, .gain = 0.00015}, kRange5V, u"k5V_5V_offset"},
        {{.offset = 0.01, .gain = 0.0005}, {{-5000, -3, kVolts}, {5000, -3, kVolts}}, u"k5V_5V_gain"},
    };
    for (const auto& [line, range, report] : cases) {
        library.storeAIGainOffset(line, 0, range, status);
        EXPECT_EQ(getReport(), report);
        EXPECT_EQ(takeCode(), -201294);
        EXPECT_EQ(readOffset(), 0.0F);
    }
    EXPECT_NEAR(library.applyStoredGainOffset(100, 0, kRange5V, status), 0.06, 1e-6) << "it stays here";
    library.storeAIGainOffset({.offset = 0.01, .gain = 0.00015}, 0, kRange5V, status);
    EXPECT_EQ(readOffset(), 0.01F);
    library.storeAIGainOffset({}, 0, kRange20mA, status);
    EXPECT_EQ(takeCode(), -200157);
}

TEST_F(tLibrary, parksAnOutputWhoseCalibrationFails)
{
    constexpr tPolynomial kVoltsPerCode{0.0, 10.0 / 32768};
    library.setAcquisitionDivisor(83);
    board.faults.dacFullScale = 0.99;
    library.calibrateAOChannel(1, 0, -30000, 30000, kVoltsPerCode, kPlain, status);
    EXPECT_EQ(getReport(), u"k10V_10V_clipping");
    EXPECT_EQ(takeCode(), -201295);
    EXPECT_EQ(board.getOutput(1), 0.0);

    ao.destroyRuntime(status);
    library.calibrateAOChannel(1, 0, -30000, 30000, kVoltsPerCode, kPlain, status);
    EXPECT_EQ(takeCode(), -50150);
}
}
