// What carries settings and control arguments: parameter blocks and identifiers.
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "platform/qvvoskp/resourceIdentifiers.h"

#include <gtest/gtest.h>

using namespace nQVDOSK100;

TEST(ParameterBlock, NothingMovesPastTheEnd)
{
    // Ten bytes are exactly filled: 2 for the number, 4 for the text length and 2 for each of the
    // two characters. The next byte gets the warning 88800.
    tFixedSizeControlParameterBlock block(10);
    tStatus2 status;
    block.writeU16(7, status);
    block.writeWString(u"ab", status);
    EXPECT_EQ(status.code, 0);
    block.writeU8(1, status);
    EXPECT_EQ(status.code, 88800);

    status.clear();
    // Reading has its own position and starts at the first byte, although writing has reached the
    // end.
    EXPECT_EQ(block.readU16(status), 7);
    // The eight bytes after the number, low byte first, are the length 2 and then the two
    // characters.
    EXPECT_EQ(block.readU64(status), 2 + (u64{'a'} << 32) + (u64{'b'} << 48));
    EXPECT_EQ(block.readU8(status), 0);
    EXPECT_EQ(status.code, 88800);
    EXPECT_EQ(block.getObjectReader().readU32(status.code), 0u); // an error replaces the warning
    EXPECT_EQ(status.code, -50150);
}

TEST(ParameterBlock, ATextThatDoesNotFitWholeIsNotTouched)
{
    // The first word is taken as a text length far beyond the block, so both kinds of read must
    // fail without moving on.
    u32 words[] = {0xFFFFFFFF, 5};
    tFixedSizeControlParameterBlock block(words, sizeof words);
    tStatus2 status;
    EXPECT_TRUE(block.readWString(status).empty());
    EXPECT_EQ(status.code, 88800);
    status.clear();
    EXPECT_TRUE(block.getObjectReader().readString(status.code).empty());
    EXPECT_EQ(status.code, -50150);
    status.clear();
    // Needs 4 + 6 bytes where 8 are left. The length is not written either, so both words read
    // back unchanged.
    block.writeWString(u"abc", status);
    EXPECT_EQ(status.code, 88800);
    EXPECT_EQ(block.readU32(status), 0xFFFFFFFF);
    EXPECT_EQ(block.readU32(status), 5u);
}

TEST(Identifiers, TheBoardEqualsEachOfItsResources)
{
    // An identifier of the board alone matches by device, while two resources of one device also
    // compare their names.
    const tGUID device{{1, 2, 3, 4}};
    const tGUIDIdentifier board(device);
    tGeneralIdentifier adc(device, "AI_ADC", 0), fifo(device, "AO_FIFO", 0);
    EXPECT_TRUE(board.equalTo(adc) && adc.equalTo(board));
    EXPECT_FALSE(board.equalTo(tGeneralIdentifier()));
    EXPECT_FALSE(adc.equalTo(fifo));
    EXPECT_FALSE(adc.equalTo(tMaskedIdentifier()));

    // A copy has no next identifier; an assignment keeps the one that is there.
    const tMaskedIdentifier lines(3);
    adc.setNextIdentifier(&lines);
    EXPECT_EQ(tGeneralIdentifier(adc).getNextIdentifier(), nullptr);
    adc = fifo;
    EXPECT_TRUE(adc.equalTo(fifo));
    EXPECT_EQ(adc.getNextIdentifier(), &lines);
}
