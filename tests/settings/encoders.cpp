/*
 * Runs a table of encoder functions, each with one input and the code expected for it. The
 * functions take a bare number and no status, so a refusal shows in the returned code alone. What
 * stands for a refusal differs: encodeStartSelect turns 32 into 0, while encodeConvertSelect turns
 * 0xFFFFFFFF into 28.
 */
#include "source/qvtarvp/dravik/encoders.h"

#include <gtest/gtest.h>

using namespace nQVUJP100;

TEST(Encoders, RefuseWhatAFieldMustNotReceive)
{
    // Rows sit on both sides of a boundary where they can: encodeTwoBitCode passes 3 and turns 4
    // into 0.
    struct tCase {
        u32 (*encode)(u32);
        u32 value, code;
    };
    // clang-format off
    const tCase cases[] = {
        {encodeStartSelect, 31, 31},        {encodeStartSelect, 32, 0},
        {encodeTimebaseDivisor, 18, 18},    {encodeTimebaseDivisor, 28, 0},    {encodeTimebaseDivisor, 30, 30},
        {encodeTimebaseDivisorAlt, 19, 0},  {encodeTimebaseDivisorAlt, 17, 17},
        {encodeAOSourceSelect, 18, 0},      {encodeAOSourceSelect, 19, 19},    {encodeAOSourceSelect, 29, 0},
        {encodeConvertSelect, 0, 28},       {encodeConvertSelect, 18, 28},     {encodeConvertSelect, 29, 29},
        {encodeConvertSelect, 0xFFFFFFFF, 28},
        {encodeAnalogTriggerValue2, 1, 0},  {encodeAnalogTriggerValue2, 3, 2}, {encodeAnalogTriggerValue2, 4, 1},
        {encodeAnalogTriggerValue3, 4, 6},  {encodeAnalogTriggerValue3, 5, 0},
        {encodePLLReferenceSelect, 1, 11},  {encodePLLReferenceSelect, 8, 27}, {encodePLLReferenceSelect, 9, 20},
        {encodePLLReferenceSelect, 11, 11}, {encodeTwoBitCode, 3, 3},          {encodeTwoBitCode, 4, 0},
        {isPolarityActive, 2, 1},           {isPolarityActive, 3, 0},
        {isNonZeroOne, 1, 1},               {isNonZeroOne, 2, 0},
    };
    // clang-format on
    for (const tCase& each : cases)
        EXPECT_EQ(each.encode(each.value), each.code) << "case " << &each - cases << ", value " << each.value;
}
