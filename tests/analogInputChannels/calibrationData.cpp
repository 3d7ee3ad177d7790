// From the calibration in the configuration store to the polynomial of a channel.
#include "platform/holq/tHolqObject.h"
#include "source/qvtarvrlp/variants.h"
#include "source/qvtarvx/ai/tPelraCalAICalibrationDataRetriever.h"

#include <bit>
#include <cmath>
#include <gtest/gtest.h>

namespace {
using namespace nQVUJX100;

// For the 10 V range, 20 V wide, one code is about 0.000305 V.
constexpr double kCode = 1.0 / 65536; // of a range's width

// The fixture builds a device with one calibration capability, whose data load() copies out of
// words. Tests change words or the device first and then call load(), which makes a new retriever;
// getCoefficients() asks that retriever for the polynomial of a range. Changes made after load()
// to words do not reach the stored data until the next load().
struct AnalogInputCalibrationData : testing::Test {
    AnalogInputCalibrationData()
    {
        const auto capability = std::make_shared<tHolqObject>();
        capability->classID = kHolqCalibrationClass;
        capability->objects[kHolqCalibrationData] = data;
        device->numbers = {{kHolqIsAvailable, 1}};
        device->lists[kHolqCapabilities] = {capability};

        // Each polynomial takes five words: its degree, then the coefficients from the constant
        // term up. A 1 in the linear term alone lets codes pass unchanged.
        for (u32 polynomial = 0; polynomial < 4; ++polynomial) {
            words[5 * polynomial] = 3;
            setFloat(5 * polynomial + 2, 1.0f);
        }
        for (u32 line = 0; line < 7; ++line) { // 0.1 V to 10 V
            constexpr double kWidths[] = {0.2, 0.4, 1, 2, 4, 10, 20};
            // The ranges follow at word 20, each with a gain and an offset. The offset stays 0
            // unless a test sets it.
            setFloat(20 + 2 * line, static_cast<float>(kWidths[line] * kCode));
        }
    }
    void setFloat(u32 word, float value) { words[word] = std::bit_cast<u32>(value); }

    i32 load(u32 byteCount = sizeof words)
    {
        status.clear();
        const u8* const bytes = reinterpret_cast<const u8*>(words);
        data->value.assign(bytes, bytes + byteCount);
        retriever = std::make_unique<tPelraCalAICalibrationDataRetriever>();
        retriever->initialize(device, findCapabilityRecord(0x70B8, status.code), status);
        retriever->loadCalibrationData(status);
        return status.code;
    }
    // The status is cleared first, so the code belongs to this call alone and not to an earlier
    // load().
    std::vector<double> getCoefficients(const tScaledRange& range, u32 mode = 1)
    {
        std::vector<double> coefficients;
        status.clear();
        retriever->getCoefficients(coefficients, range, mode, u"ai0", status);
        return coefficients;
    }
    using tCoefficients = std::vector<double>;

    const std::shared_ptr<tHolqObject> device = std::make_shared<tHolqObject>(),
                                       data = std::make_shared<tHolqObject>();
    u32 words[86] = {}; // inputs, then outputs
    std::unique_ptr<tPelraCalAICalibrationDataRetriever> retriever;
    tStatus2 status;
};

TEST_F(AnalogInputCalibrationData, CombinesPolynomialAndRange)
{
    setFloat(1, 2.0f);
    setFloat(3, 0.5f);
    setFloat(20 + 2 * 5 + 1, 0.001f); // offset of the 5 V range
    ASSERT_EQ(load(), 0);
    const double gain = static_cast<float>(10 * kCode), offset = 0.001f;
    // The range applies to the result of the polynomial: offset + gain * (2 + x + 0.5 x²). The
    // comparison is exact, so the expected offset must be the float 0.001f, not the double 0.001.
    EXPECT_EQ(getCoefficients(kRange5V), (tCoefficients{2 * gain + offset, gain, 0.5 * gain, 0.0}));
    EXPECT_EQ(status.code, 0);

    retriever->nominal = {.gain = gain, .offset = 0.25, .hasUserOffset = true};
    // The user's offset replaces the whole constant term, including the part from the polynomial;
    // it is not added to it.
    EXPECT_EQ(getCoefficients(kRange5V)[0], 0.25);
}

TEST_F(AnalogInputCalibrationData, GivesNominalValuesInPlaceOfUnlikelyOnes)
{
    setFloat(3, 0.5f);
    setFloat(20 + 2 * 6, static_cast<float>(40 * kCode)); // gain of the 10 V range
    ASSERT_EQ(load(), 0);
    const tCoefficients coefficients = getCoefficients(kRange10V);
    // A gain of twice the expected size brings a positive code, a warning, and the call still
    // delivers. The nominal values replace the polynomial too: its 0.5 is gone from the square
    // term, though the size stays 4.
    EXPECT_EQ(status.code, 200041);
    ASSERT_EQ(coefficients.size(), 4u);
    EXPECT_NEAR(coefficients[1] / (20 * kCode), 1, 0.02);
    EXPECT_EQ(coefficients[2], 0.0);
}

TEST_F(AnalogInputCalibrationData, RefusesWhatIsNotThere)
{
    // The input part has 20 + 14 words, or 136 bytes, so one byte less is refused, and the later
    // query fails with the same code.
    EXPECT_EQ(load(135), -200157);
    EXPECT_TRUE(getCoefficients(kRange10V).empty());
    EXPECT_EQ(status.code, -200157);

    ASSERT_EQ(load(), 0);
    getCoefficients(kRange20mA);
    EXPECT_EQ(status.code, -200157);
    // Modes count from 1 and there are four polynomials, so 5 has none.
    getCoefficients(kRange10V, 5);
    EXPECT_EQ(status.code, -200157);

    words[0] = 2; // the first polynomial must be there, the last need not
    words[15] = 2;
    EXPECT_EQ(load(), 200016);
    EXPECT_EQ(getCoefficients(kRange10V).size(), 4u);
    // Words 0 and 15 hold the degrees of the polynomials behind modes 1 and 4. With 2 in place of
    // 3 the load only warns; mode 1 still gives four coefficients, mode 4 a single one.
    EXPECT_EQ(getCoefficients(kRange10V, 4).size(), 1u);

    device->numbers[kHolqDeviceStatus] = static_cast<u32>(-201003);
    EXPECT_EQ(load(), -201003);
    // The device status set above is still there, so this also shows that a missing device is
    // reported ahead of it.
    device->numbers[kHolqIsAvailable] = 0;
    EXPECT_EQ(load(), -200324);
}

TEST_F(AnalogInputCalibrationData, IsNotNeededOnAlternateDevices)
{
    device->numbers[kHolqIsAlternateDevice] = 1;
    ASSERT_EQ(load(0), 0);
    // No stored bytes are needed: the answer is a straight line through 0 that spreads 20 V over
    // 65534 steps, not the 65536 of kCode.
    EXPECT_EQ(getCoefficients(kRange10V), (tCoefficients{0.0, 20.0 / 65534}));
}

TEST(ChannelNames, EndInNumbers)
{
    struct tCase {
        const char16_t* name;
        std::optional<u32> number;
        i32 code;
    };
    // A missing number is no error, but a missing name is. Leading zeros are dropped. Ten digits
    // give no number even where the value, as here, would fit into 32 bits.
    for (const tCase& row : {tCase{u"ai12", 12, 0},
                             {u"ai007", 7, 0},
                             {u"ai", {}, 0},
                             {u"12", {}, -50150},
                             {u"ai999999999", 999999999, 0},
                             {u"ai1000000000", {}, 0}}) {
        tStatus2 status;
        EXPECT_EQ(parseTrailingNumber(row.name, status), row.number);
        EXPECT_EQ(status.code, row.code);
    }
}
}
