// What users get from a calibration: results in the chip, with which the board is exact.
#include "source/qvtarvr/cal/managers/tAIRuntimeManager.h"
#include "source/qvtarvr/cal/managers/tAORuntimeManager.h"
#include "source/qvtarvr/cal/tCalibrationContext.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "tests/calibration/tSessionBench.h"

using namespace nQVUJR100;

namespace {
constexpr double kCodes = 3; // how exact inputs and outputs are

struct tMeasuringBench : tSessionBench {
    using tSessionBench::tSessionBench;

    // Through the results in a section: a polynomial, and a line for the range.
    double measure(double level, const tScaledRange& range, u32 rangeIndex, u32 base)
    {
        board.setInput(1, level);
        tAIRuntimeManager ai(driver, record, status);
        double code = 0, straight = 0;
        ai.configureAcquisition({.positiveInput = 1,
                                 .negativeInput = kAIGround,
                                 .range = range,
                                 .clockDivisor = 200,
                                 .samplesPerChannel = 10},
                                status);
        ai.readChannelAverages(&code, status);
        for (const u32 coefficient : {3, 2, 1, 0})
            straight = straight * code + getFloat(base + 17 + 4 * coefficient);
        const u32 line = base + 84 + 8 * rangeIndex;
        return getFloat(line) * straight + getFloat(line + 4);
    }
    double drive(double level, u32 channel, u32 rangeIndex, u32 base)
    {
        const u32 line = base + 140 + 49 * channel + 17 + 8 * rangeIndex;
        tAORuntimeManager ao("", kDevice, record, status);
        ao.configureChannel({.channel = channel, .referenceCode = getOutputRange()}, status);
        ao.writeSample(channel, std::lround(getFloat(line) * level + getFloat(line + 4)), status);
        return board.getOutput(channel);
    }
    i32 getOutputRange() const { return static_cast<i32>(record.calibration->ranges->outputs[0].id); }

    void expectExact(u32 base)
    {
        const tScaledRange range = *record.ai->timing->frontEnd->defaultRange;
        const double end = scaleByPowerOfTenExponent(range.high);
        const u32 index = end == 10 ? 0 : 1;
        for (const double share : {-0.9, 0.0, 0.4, 0.9})
            EXPECT_NEAR(measure(share * end, range, index, base), share * end, kCodes * end / 32768);
        for (u32 channel = 0; channel < record.ao->channelCount; ++channel)
            EXPECT_NEAR(drive(0.8 * end, channel, index, base), 0.8 * end, kCodes * end / 32768);
        expectClean();
    }

    const tDeviceCapabilityRecord& record = *findCapabilityRecord(model.productID, status.code);
};

class tEachCalibrator : public testing::TestWithParam<tModel> {};

TEST_P(tEachCalibrator, MakesTheBoardExact)
{
    tMeasuringBench bench(GetParam(), setUpEEPROM(GetParam()));
    const tEEPROMBytes before = *bench.eeprom;
    bench.manager->selfCalibrate(bench.status);
    EXPECT_EQ(bench.takeCode(), -201294) << "the reference was never measured";
    EXPECT_TRUE(*bench.eeprom == before);

    bench.calibrateExternally();
    bench.expectClean();
    EXPECT_NEAR(bench.getFloat(bench.kExternalBase + 12), GetParam().aiRangeSet == 1 ? 3.75 : 5.0, 0.001);
    bench.expectExact(bench.kExternalBase);
    EXPECT_EQ(bench.getSection(bench.kSelfBase), bench.getSection(bench.kExternalBase));

    const auto external = bench.getSection(bench.kExternalBase);
    bench.board.faults.adcGainError = -0.003;
    bench.manager->selfCalibrate(bench.status);
    bench.expectClean();
    bench.expectExact(bench.kSelfBase);
    EXPECT_EQ(bench.getSection(bench.kExternalBase), external);
    bench.expectFree();
}

INSTANTIATE_TEST_SUITE_P(models, tEachCalibrator,
                         testing::Values(kModelQ301, kModelQ307, kModelQ318, kModelQ325),
                         [](const auto& info) { return "model" + std::to_string(info.index); });
}
