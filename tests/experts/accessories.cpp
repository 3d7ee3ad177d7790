// Terminal blocks between a board and its user.
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/Accessories/accessoryCatalogue.h"
#include "tests/experts/tConnectedAccessory.h"
#include "tests/support/tUserTask.h"

#include <optional>

using namespace nQVBEVA100;

// Plugs accessories into the connectors of a driven board and reads back, through channel
// attributes, which accessory, cold junction and terminals a channel gets. The accessory's ID and
// its connector go into tConnectedAccessory, which is declared after the board and before the
// task, so it is there when the task is created and goes before the board does. The last test
// needs no board and asks the accessory catalogue directly.
TEST(Accessories, ServeTheInputsOfTheirConnector)
{
    struct tCase {
        const char16_t *channel, *accessory, *sensorChannel, *sensor;
    };
    // The sensor column is filled just where the channel is itself the one wired to the sensor,
    // ai0 and ai23. A neighbour such as ai1 names the sensor's channel but no sensor.
    constexpr tCase kCases[] = {
        {u"Dev1/ai0", u"TRM-01", u"ai0", u"nQVUJX100::tTRM_01CJCSensorARI"}, // measures the sensor
        {u"Dev1/ai1", u"TRM-01", u"ai0", u""},
        {u"Dev1/ai16", u"TRM-04", u"ai23", u""}, // the second connector begins here
        {u"Dev1/ai23", u"TRM-04", u"ai23", u"nQVUJX100::tTRM_04CJCSensorARI"},
    };
    tDrivenBoard board(kModelQ325);
    const tConnectedAccessory first(0x44A, 0), second(0x71C8, 1);
    tUserTask task(u"Dev1/ai0:1, Dev1/ai16, Dev1/ai23", kAnalogInputChannel);
    for (const tCase& row : kCases) {
        EXPECT_EQ(task.getChannel<tWString>(kAccessoryName, row.channel), row.accessory) << task.report();
        EXPECT_EQ(task.getChannel<tWString>(kColdJunctionChannel, row.channel), row.sensorChannel);
        EXPECT_EQ(task.getChannel<tWString>(kColdJunctionSensor, row.channel), row.sensor);
    }
    EXPECT_EQ(task.verify(), 0) << task.report();
}

TEST(Accessories, SensorsCanBeOutOfUse)
{
    tDrivenBoard board(kModelQ325);
    // The last argument switches the sensor off: the block keeps its name, but the cold-junction
    // channel becomes empty.
    const tConnectedAccessory accessory(0x44A, 0, false);
    tUserTask task(u"Dev1/ai1, Dev1/ai16", kAnalogInputChannel);
    EXPECT_EQ(task.getChannel<tWString>(kAccessoryName, u"Dev1/ai1"), u"TRM-01") << task.report();
    EXPECT_EQ(task.getChannel<tWString>(kColdJunctionChannel, u"Dev1/ai1"), u"") << task.report();
    EXPECT_EQ(task.getChannel<tWString>(kAccessoryName, u"Dev1/ai16"), u"") << "nothing is on its connector";
    EXPECT_EQ(task.verify(), 0) << task.report();
}

TEST(Accessories, ChannelsHaveTheTerminalsOfTheirAccessory)
{
    tDrivenBoard board(kModelQ318);
    board.board.setInput(5, 1.25);
    const tConnectedAccessory accessory(0x44A, 0); // a terminal block with a cold-junction sensor
    tUserTask task(u"Dev1/ai5", kAnalogInputChannel);

    EXPECT_EQ(task.setChannel(kAITerminalConfiguration, kReferenced), 0) << task.report();

    EXPECT_EQ(task.getChannel<tWString>(kAccessoryName, u"Dev1/ai5"), u"TRM-01") << task.report();
    // The block's own screw number; a board without a block would name an AIGND terminal here, as
    // the table of the next test shows.
    EXPECT_EQ(task.getChannel<tWString>(kNegativeTerminal, u"Dev1/ai5"), u"27") << task.report();
    EXPECT_EQ(task.getChannel<tWString>(kColdJunctionChannel, u"Dev1/ai5"), u"ai0")
        << task.report(); // measures the sensor
    EXPECT_EQ(task.getChannel<i32>(kChannelType, u"Dev1/ai5"),
              kAnalogInputChannel); // the board's own attribute

    EXPECT_EQ(task.start(), 0) << task.report();
    EXPECT_NEAR(task.read(1).at(0), 1.25, 0.01) << task.report();
}

// With and without a terminal block, before the first verification and while the task is committed.
TEST(Accessories, TerminalsFollowTheChannel)
{
    // The positive terminal is the same with and without a block. For the negative one, onBlock
    // replaces negative: ai3 against ground goes from AIGND/3 to 64, while the differential pair
    // keeps 60.
    struct tCase {
        const char16_t* input;
        i32 configuration;
        const char16_t *positive, *negative, *onBlock;
    };
    constexpr tCase kCases[] = {
        {u"Dev1/ai3", kDifferentialPair, u"30", u"60", u"60"},
        {u"Dev1/ai3", kReferenced, u"30", u"AIGND/3", u"64"},
        {u"Dev1/ai2", kReferenced, u"65", u"AIGND/2", u"32"},
        {u"Dev1/ai2", kNonReferenced, u"65", u"", u""},
    };
    tDrivenBoard board(kModelQ318);
    for (const bool hasBlock : {false, true}) {
        std::optional<tConnectedAccessory> block;
        if (hasBlock) block.emplace(0x44A, 0);
        // The channel keeps the name it was created with. Its physical channel moves to ai3 and
        // ai2 below, but the attributes are still asked for under Dev1/ai5.
        tUserTask task(u"Dev1/ai5", kAnalogInputChannel);
        for (const bool isCommitted : {false, true}) {
            // The first pass leaves the task unverified; the second commits it with the settings
            // of the last row and then changes it again.
            EXPECT_EQ(isCommitted ? task.commit() : 0, 0) << task.report();
            for (const tCase& row : kCases) {
                // The row number is a pointer difference, so the loop must take its rows by
                // reference.
                SCOPED_TRACE(testing::Message() << "block " << hasBlock << ", committed " << isCommitted
                                                << ", row " << &row - kCases);
                // The configuration changes before the input does, so the pair in between must be
                // accepted too: the committed pass starts by making ai2 differential and then
                // moves to ai3.
                EXPECT_EQ(task.setChannel(kAITerminalConfiguration, row.configuration), 0) << task.report();
                EXPECT_EQ(task.setChannel(kPhysicalChannel, tWString(row.input)), 0) << task.report();
                EXPECT_EQ(task.getChannel<tWString>(kPositiveTerminal, u"Dev1/ai5"), row.positive);
                EXPECT_EQ(task.getChannel<tWString>(kNegativeTerminal, u"Dev1/ai5"),
                          hasBlock ? row.onBlock : row.negative);
            }
        }
    }
}

TEST(Accessories, FitTheConnectorsOfTheBoard)
{
    // Board 0 means no board and skips the lookup. An accessory that is not found counts as 0
    // ground terminals.
    const auto find = [](u32 boardID, u32 accessoryID) {
        i32 code = 0;
        const auto* const board = boardID ? findCapabilityRecord(boardID, code) : nullptr;
        const nQVUJX100::tAccessory* const row = nQVUJX100::findAccessoryRow(accessoryID, board);
        return row ? row->groundTerminals.size() : 0;
    };
    EXPECT_EQ(find(0, 0x7184), 16u); // without a board, the first row
    EXPECT_EQ(find(kModelQ318.productID, 0x44A), 32u);
    EXPECT_EQ(find(0, 0x1234), 0u);
}
