// From the calibration in the configuration store to the line that turns volts into codes.
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/ao/tPelraCalAOCalibrationDataRetriever.h"

#include <bit>
#include <cmath>
#include <gtest/gtest.h>

namespace {
using namespace nQVUJX100;

// The values are those that getCoefficients takes as its reference.
enum tReference : u32 { k10V = 0, k5V = 1, kAPFI0 = 3, k2V = 5, k1V = 6, kGround = 7 };

struct AnalogOutputCalibrationData : testing::Test {
    AnalogOutputCalibrationData()
    {
        // The retriever finds its data by way of the device's list of capabilities, so all three
        // objects have to be linked before load.
        const auto capability = std::make_shared<tHolqObject>();
        capability->classID = kHolqCalibrationClass;
        capability->objects[kHolqCalibrationData] = data;
        device->numbers = {{kHolqIsAvailable, 1}};
        device->lists[kHolqCapabilities] = {capability};
        const float gains[] = {32000.0f, 16000.0f, 6400.0f, 3200.0f};
        // Adding the channel number makes each gain unique, so a line taken from the wrong channel
        // shows: channel 1 has 6401 at 5 V, not 6400.
        for (u32 channel = 0; channel < 4; ++channel)
            for (u32 line = 0; line < 4; ++line)
                setLine(channel, line, gains[line] + static_cast<float>(channel), 10.0f);
    }
    void setLine(u32 channel, u32 line, float gain, float offset)
    {
        u32* const words = &stored[34 + 13 * channel + 5 + 2 * line]; // behind the inputs
        words[0] = std::bit_cast<u32>(gain);
        words[1] = std::bit_cast<u32>(offset);
    }
    // Builds a new retriever each time, so nothing of an earlier load remains. A smaller byteCount
    // cuts the data off at its end.
    i32 load(u32 byteCount = sizeof stored)
    {
        status.clear();
        const u8* const bytes = reinterpret_cast<const u8*>(stored);
        data->value.assign(bytes, bytes + byteCount);
        retriever = std::make_unique<tPelraCalAOCalibrationDataRetriever>();
        retriever->initialize(device, findCapabilityRecord(0x70AC, status.code), status);
        retriever->load(status);
        return status.code;
    }
    using tCoefficients = std::vector<double>;
    // Clears the status first, so a code checked afterwards belongs to this call. The offset comes
    // before the gain.
    tCoefficients getCoefficients(u32 reference, u32 channel = 0)
    {
        tCoefficients coefficients;
        status.clear();
        retriever->getCoefficients(coefficients, reference, channel, status);
        return coefficients;
    }

    const std::shared_ptr<tHolqObject> device = std::make_shared<tHolqObject>(),
                                       data = std::make_shared<tHolqObject>();
    u32 stored[86] = {};
    std::unique_ptr<tPelraCalAOCalibrationDataRetriever> retriever;
    tStatus2 status;
};

TEST_F(AnalogOutputCalibrationData, HasALineForEachReferenceAndChannel)
{
    ASSERT_EQ(load(), 0);
    EXPECT_EQ(getCoefficients(k10V), (tCoefficients{10, 3200}));
    EXPECT_EQ(getCoefficients(k5V, 1), (tCoefficients{10, 6401}));
    EXPECT_EQ(getCoefficients(k2V, 2), (tCoefficients{10, 16002}));
    EXPECT_EQ(getCoefficients(k1V, 3), (tCoefficients{10, 32003}));
    retriever->offsetValue = 0.5;
    // The offset of 0.5 V costs 0.5 * 3200 = 1600 codes.
    EXPECT_EQ(getCoefficients(k10V), (tCoefficients{10 - 1600, 3200}));
    EXPECT_EQ(status.code, 0);
}

TEST_F(AnalogOutputCalibrationData, GivesNominalValuesInPlaceOfUnlikelyOnes)
{
    // Only the gain is unlikely here, so the stored offset of 10 stays. With NAN in both, the
    // offset becomes 0.
    setLine(0, 3, 5000.0f, 10.0f);
    setLine(1, 3, NAN, NAN);
    ASSERT_EQ(load(), 0);
    EXPECT_EQ(getCoefficients(k10V), (tCoefficients{10, 3244.4}));
    EXPECT_EQ(status.code, 200042);
    EXPECT_EQ(getCoefficients(k10V, 1), (tCoefficients{0, 3244.4}));
    EXPECT_EQ(status.code, 200042);
}

TEST_F(AnalogOutputCalibrationData, LeavesExternalReferencesToTheNominalScale)
{
    ASSERT_EQ(load(), 0);
    retriever->nominalGain = 8192.0;
    retriever->offsetValue = 2.0;
    // The line changes nothing here; the scale is given by getGain and getOffset instead, the
    // latter as -2 * 8192 = -16384.
    EXPECT_EQ(getCoefficients(kAPFI0), (tCoefficients{0, 1}));
    EXPECT_EQ(retriever->getGain(status), 8192.0);
    EXPECT_EQ(retriever->getOffset(status), -16384.0);
    // Called for its effect: an internal reference sets the gain back to 1 and the offset to 0.
    getCoefficients(k10V);
    EXPECT_EQ(retriever->getGain(status), 1.0);
    EXPECT_EQ(retriever->getOffset(status), 0.0);
}

TEST_F(AnalogOutputCalibrationData, RefusesWhatIsNotThere)
{
    // 340 bytes are one word short of the 344.
    EXPECT_EQ(load(340), -200157);
    EXPECT_TRUE(getCoefficients(k10V).empty());
    EXPECT_EQ(status.code, -200157);
    ASSERT_EQ(load(), 0);
    // Channels end at 3, and ground has no line of its own.
    for (const auto& [reference, channel] : {std::pair{k10V, 4u}, std::pair{kGround, 0u}}) {
        EXPECT_TRUE(getCoefficients(reference, channel).empty());
        EXPECT_EQ(status.code, -200157);
    }
}

TEST_F(AnalogOutputCalibrationData, IsNotNeededOnAlternateDevices)
{
    device->numbers[kHolqIsAlternateDevice] = 1;
    ASSERT_EQ(load(0), 0);
    retriever->offsetValue = 0.5;
    // The offset of 0.5 is not applied here, or the first value would be -1622.2.
    EXPECT_EQ(getCoefficients(k10V), (tCoefficients{0, 3244.4}));
}
}
