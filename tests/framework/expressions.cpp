// Scale expressions between raw samples and the user's units.
#include "platform/qvbevfp/expressions.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace nQVFENQ200;

// Scale expressions are linked by pointers and called at the outer end. On input, evaluate asks
// the expression behind it first, down to the sample that decodes the scan, and scales the answer
// on the way back. On output, write checks or scales the value and hands it on until the sample
// stores the raw integer. The last test covers the default buffer size derived from a sample rate.
TEST(InputExpressions, evaluateFromTheSampleOutwards)
{
    // From offset 2 the low byte comes first: FE FF reads as 0xFFFE, which is 65534 unsigned and
    // -2 signed. The loop ends on kRawI32, so the sample stays at -2 for the expressions below.
    const u8 scan[] = {0, 0, 0xFE, 0xFF, 0xFF, 0xFF};
    tInputDataSpecification sample;
    sample.setByteOffset(2);
    const struct {
        u32 type;
        double value;
    } cases[] = {{kRawU16, 65534}, {kRawI16, -2}, {kRawU32, 4294967294}, {kRawI32, -2}};
    for (const auto& [type, value] : cases) {
        sample.setDataType(type);
        EXPECT_EQ(sample.evaluate(scan), value);
    }
    tInputPolynomialScaleExpression polynomial;
    polynomial.setInputPtr(&sample);
    polynomial.setScalingValues({1, 2, 3}); // 1 - 4 + 12
    tInputLinearScaleExpression linear;
    linear.setInputPtr(&polynomial);
    // Slope, then offset: the polynomial gives 9, and 0.5 * 9 + 1 = 5.5.
    linear.setScalingValues(0.5, 1);
    EXPECT_EQ(linear.evaluate(scan), 5.5);
    tInputSubtractExpression difference;
    difference.setMinuendPtr(&linear);
    difference.setSubtrahendPtr(&sample);
    // 5.5 - (-2) = 7.5; both operands read the same scan.
    EXPECT_EQ(difference.evaluate(scan), 7.5);
    tInputPieceWisePolynomialScaleExpression pieces;
    pieces.setInputPtr(&sample);
    // Each bound starts the range of the polynomial at the same index. The sample -2 lies exactly
    // on the second bound and already takes {0, 10}: 0 + 10 * -2 = -20.
    pieces.setScalingValues({{1}, {0, 10}, {3}}, {-100, -2, 5});
    EXPECT_EQ(pieces.evaluate(scan), -20);
}

TEST(OutputExpressions, refuseWhatTheUserMustNotAskFor)
{
    tOutputDataSpecification sample;
    sample.setDataType(kRawI16);
    tOutputLinearScaleExpression linear;
    linear.setScalingValues(3276.8, 0);
    linear.setOutputPtr(&sample);
    tOutputLimitVerifyingExpression head;
    head.setScaledLimits(-10, 10);
    // 10 passes the limit check but is then coerced to 9.999, and 9.999 * 3276.8 = 32764.7 rounds
    // to 32765. Unreduced it would be 32768, one more than an i16 holds.
    head.setCoercedScaledLimits(-10, 9.999);
    head.setOutputPtr(&linear);
    const struct {
        double value;
        i32 code;
        i16 raw;
    } cases[] = {
        {1, 0, 3277}, {10, 0, 32765}, {-10, 0, -32768}, {10.001, -200077, 7}, {std::nan(""), -200077, 7}};
    for (const auto& [value, code, expected] : cases) {
        tStatus2 status;
        // A refused write must leave the buffer alone, so the 7 has to survive for 10.001 and NaN.
        i16 raw = 7;
        head.write(value, reinterpret_cast<u8*>(&raw), status);
        EXPECT_EQ(status.code, code);
        EXPECT_EQ(raw, expected);
    }
    tStatus2 status;
    i16 raw = 0;
    // This enters behind the limit check, so 99 * 3276.8 reaches the sample and is clamped there.
    linear.write(99, reinterpret_cast<u8*>(&raw), status);
    EXPECT_EQ(raw, 32767) << "saturates";
}

TEST(ContinuousBuffers, holdASecondWithinLimits)
{
    tStatus2 status;
    // Zero and NaN fall back to the minimum of 1000, 5000 is one second of samples, and 2e9 is cut
    // to 1000000.
    EXPECT_EQ(getDefaultContinuousBufferSize(0, status), 1000u);
    EXPECT_EQ(getDefaultContinuousBufferSize(std::nan(""), status), 1000u);
    EXPECT_EQ(getDefaultContinuousBufferSize(5000, status), 5000u);
    EXPECT_EQ(getDefaultContinuousBufferSize(2e9, status), 1000000u);
}
