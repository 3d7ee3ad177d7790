/*
 * Checks that store objects can be read and written through IholqObjectEZPtr, and that the device
 * configuration finds a board's accessories in the same store. Both tests fill the simulated store
 * with hand-made objects, read them back, and empty its lists at the end so that the objects do
 * not reach a later test. Errors travel in one tStatus2, which has to be cleared after an expected
 * failure before the next call is judged.
 */
#include "platform/qvsolvcfp/tSOLVConfiguration.h"

#include <gtest/gtest.h>

namespace {
TEST(StoreObjects, areReadThroughTheirPointer)
{
    const auto store = nSimulation::getHolqStore();
    const auto device = std::make_shared<tHolqObject>();
    const auto blob = std::make_shared<tHolqObject>();
    device->guid = {{5, 6, 7, 8}};
    device->objects[20] = blob;
    store->lists[kHolqMembers] = {device};

    tStatus2 status;
    const IholqObjectEZPtr found = IholqObjectEZPtr(store).findObject(device->guid, status);
    EXPECT_EQ(found.get(), device.get());
    EXPECT_EQ(found.getStorage(status).get(), store.get());
    EXPECT_EQ(found.getU32Property(99, status), 0u); // absent: no error
    EXPECT_FALSE(found.getProperty(99, status));

    const u8 written[] = {1, 2, 3};
    u8 read[5] = {};
    u32 count = 0;
    found.getProperty(20, status).writeValue(3, written, status);
    found.getProperty(20, status).readValue(5, read, count, status);
    // The read ends at the three bytes that were written, although the buffer has room for five.
    EXPECT_EQ(count, 3u);
    EXPECT_EQ(read[2], 3);
    EXPECT_EQ(status.code, 0);

    EXPECT_FALSE(IholqObjectEZPtr(store).findObject(tGUID{{1, 1, 1, 1}}, status));
    EXPECT_EQ(status.code, -50401);
    status.clear();
    IholqObjectEZPtr().getU32Property(1, status);
    EXPECT_EQ(status.code, -50004);
    status.clear();
    // Makes calls on the device itself fail; the result is then an empty GUID next to the error
    // code.
    device->failure = kHolqUnspecified;
    EXPECT_EQ(found.getObjectGUID(status), tGUID());
    EXPECT_EQ(status.code, kHolqUnspecified);
    store->lists.clear();
}

TEST(StoreObjects, tellWhichAccessoriesABoardHas)
{
    const auto make = [](u32 word) {
        auto object = std::make_shared<tHolqObject>();
        object->guid.words[0] = word;
        return object;
    };
    const auto board = make(1), otherBoard = make(2), accessory = make(3), connection = make(4);
    // Only this object links the two: it holds the board and the accessory under separate property
    // ids, and neither of them refers to the other.
    connection->objects = {{kHolqConnectedBoard, board}, {kHolqConnectedAccessory, accessory}};
    const auto store = nSimulation::getHolqStore();
    store->lists[kHolqMembers] = {board, otherBoard, accessory, connection};
    nSimulation::setDeviceName(board->guid, u"Dev1");

    tStatus2 status;
    auto* configuration = nQVSOLVCF100::tSOLVConfiguration::initialize(u"", 0, status);
    auto& devices = *configuration->getDeviceConfiguration();
    std::vector<tGUID> accessories, connections;
    // The board is named "Dev1", so the lookup has to ignore case.
    const tGUID named = devices.getDeviceGuidByDeviceIdentifier(u"dev1", status);
    devices.getConnectedAccessoriesForDevice(named, accessories, connections, status);
    EXPECT_EQ(accessories, std::vector{accessory->guid});
    EXPECT_EQ(connections, std::vector{connection->guid});
    // Both vectors still hold the first board's results, so the call must empty them even when it
    // finds nothing.
    devices.getConnectedAccessoriesForDevice(otherBoard->guid, accessories, connections, status);
    EXPECT_TRUE(accessories.empty() && connections.empty());
    EXPECT_EQ(status.code, 0);
    devices.getDeviceGuidByDeviceIdentifier(u"Dev2", status);
    EXPECT_EQ(status.code, -50300);

    configuration->finalize(status);
    // The name is kept apart from the lists, and clearing those would leave it behind.
    nSimulation::setDeviceName(board->guid, u"");
    store->lists.clear();
}
}
