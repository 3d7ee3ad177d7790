// Terminal blocks between a board and its user.
#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/Accessories/accessoryCatalogue.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tUserTask.h"

using namespace nQVBEVA100;

namespace {
constexpr i32 kToGround = 10083; // the inputs are measured against the ground

// An accessory on a connector of the board, in the configuration store.
class tConnectedAccessory {
public:
    tConnectedAccessory(u32 productID, u32 connector)
    {
        std::vector<std::shared_ptr<tHolqObject>>& members = nSimulation::getHolqStore()->lists[kHolqMembers];
        accessory->guid = {9, productID, connector, 1};
        accessory->numbers = {{0x58C00010, productID}};
        connection->guid = {9, productID, connector, 2};
        connection->numbers = {{0x58C00021, connector}};
        for (const auto& member : members)
            if (member->guid == kDevice) connection->objects[0x20C0001E] = member;
        connection->objects[0x20C0001F] = accessory;
        members.push_back(accessory);
        members.push_back(connection);
    }
    ~tConnectedAccessory()
    {
        std::erase(nSimulation::getHolqStore()->lists[kHolqMembers], accessory);
        std::erase(nSimulation::getHolqStore()->lists[kHolqMembers], connection);
    }

private:
    std::shared_ptr<tHolqObject> accessory = std::make_shared<tHolqObject>();
    std::shared_ptr<tHolqObject> connection = std::make_shared<tHolqObject>();
};
}

TEST(Accessories, ChannelsHaveTheTerminalsOfTheirAccessory)
{
    tDrivenBoard board(kModelQ318);
    board.board.setInput(5, 1.25);
    const tConnectedAccessory accessory(0x44A, 0); // a terminal block with a cold-junction sensor
    tUserTask task(u"Dev1/ai5", kAnalogInputChannel);

    EXPECT_EQ(task.setChannel(4247, kToGround), 0) << task.report();

    EXPECT_EQ(task.getChannel<tWString>(8650, u"Dev1/ai5"), u"TRM-01") << task.report();
    EXPECT_EQ(task.getChannel<tWString>(8655, u"Dev1/ai5"), u"27") << task.report();
    EXPECT_EQ(task.getChannel<tWString>(6432, u"Dev1/ai5"), u"ai0") << task.report(); // measures the sensor
    EXPECT_EQ(task.getChannel<i32>(6271, u"Dev1/ai5"), kAnalogInputChannel); // the board's own attribute

    EXPECT_EQ(task.start(), 0) << task.report();
    EXPECT_NEAR(task.read(1).at(0), 1.25, 0.01) << task.report();
}

TEST(Accessories, FitTheConnectorsOfTheBoard)
{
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
