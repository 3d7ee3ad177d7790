#include "tests/calibration/tCalibrationBench.h"

using namespace nQVUJR100;

namespace {
constexpr double kCodes = 3.0; // how exact inputs and outputs are

// Reads and writes with the stored results, as tasks do.
struct tCalibrated : tCalibrationBench {
    using tCalibrationBench::tCalibrationBench;

    float read(u32 item, u32 subsystem, u32 channel, const tScaledRange& range, u32 kind)
    {
        return eeprom.readCalibrationFloat({item, subsystem, channel, range, kind}, status);
    }

    double measureInput(double volts, const tScaledRange& range, tReadingKind kind)
    {
        constexpr u32 kConverters[] = {0};
        board.setInput(0, volts);
        tPolynomial polynomial{};
        for (u32 i = 0; i < polynomial.size(); ++i)
            polynomial[i] = read(kCoefficientItem - i, kCalibratedInputs, 0, {}, kind);
        const double gain = read(kGainItem, kCalibratedInputs, 0, range, 0);
        const double offset = read(kOffsetItem, kCalibratedInputs, 0, range, 0);
        const auto means = library.acquireAverage({0, 8}, range, 10, kConverters, kind, status);
        return means.empty() ? NAN : gain * evaluate(polynomial, means[0]) + offset;
    }

    // In volts, or amperes.
    double setOutput(double level, u32 channel, const tCalibratedRange& range)
    {
        const double gain = read(kGainItem, kCalibratedOutputs, channel, range.range, 0);
        const double offset = read(kOffsetItem, kCalibratedOutputs, channel, range.range, 0);
        ao.configureChannel({.channel = channel, .referenceCode = static_cast<i32>(range.outputRange)},
                            status);
        const i64 code = std::lround(gain * level + offset);
        ao.writeSample(channel, static_cast<u32>(record.ao->isUnipolar ? std::max(code, i64{0}) : code),
                       status);
        return board.getOutput(channel);
    }

    void expectExactInputs()
    {
        const bool hasFilter = !record.ai->timing->frontEnd->filters.empty();
        for (const tAICalRange& range : record.calibration->ranges->inputs) {
            const double end = scaleByPowerOfTenExponent(range.range->high);
            const double code = 2.0 * end / (1 << record.ai->timing->converter->resolutionBits);
            for (const double share : {-0.95, -0.5, 0.0, 0.3, 0.95})
                for (const tReadingKind kind : {kPlain, kFiltered}) {
                    if (kind == kFiltered && !hasFilter) continue;
                    EXPECT_NEAR(measureInput(share * end, *range.range, kind), share * end, kCodes * code)
                        << "range " << end << ", kind " << kind;
                }
        }
    }

    void expectExactOutputs()
    {
        for (const tAOCalRange& limits : record.calibration->ranges->outputs) {
            const tCalibratedRange& range =
                *std::ranges::find(kCalibratedOutputRanges, limits.id, &tCalibratedRange::outputRange);
            const bool isCurrent = record.ao->current && record.ao->current->enabled;
            const double high = isCurrent ? 0.02 : scaleByPowerOfTenExponent(range.range.high);
            const double low = isCurrent ? 0.0 : -high;
            for (u32 channel = 0; channel < record.ao->channelCount; ++channel)
                for (const double share : {0.0, 0.3, 0.5, 1.0}) {
                    const double level = low + share * (high - low);
                    EXPECT_NEAR(setOutput(level, channel, range), level, kCodes * (high - low) / 65536)
                        << "output " << channel << ", range " << high;
                }
        }
    }
};

class tEachVariant : public testing::TestWithParam<tModel> {};

TEST_P(tEachVariant, isExactInAllRanges)
{
    constexpr double kExternal = 3.9;
    tCalibrated bench(GetParam());
    bench.board.setInput(0, kExternal);
    bench.calibrator->externalCalibrate(kExternal, bench.status);
    ASSERT_EQ(bench.status.code, 0) << bench.status.getFile() << ' ' << bench.status.getLine();
    bench.expectExactInputs();
    bench.expectExactOutputs();
    EXPECT_EQ(bench.status.code, 0);
}

INSTANTIATE_TEST_SUITE_P(models, tEachVariant, testing::ValuesIn(kModels),
                         [](const auto& info) { return "model" + std::to_string(info.index); });
}
