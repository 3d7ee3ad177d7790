/*
 * Plants a simulated device in a store, has the capabilities object read it, and compares the
 * answers per product ID. One test covers a product that is refused and an empty device pointer;
 * the last asks a freshly constructed object questions it has to refuse.
 */
#include "source/qvtarvr/tRUMXDeviceCapabilities.h"

#include <gtest/gtest.h>

namespace {
using nQVUJR100::tRUMXDeviceCapabilities;

// Assigns the member list instead of appending to it, so a second call takes the previous device
// out of the store.
std::shared_ptr<tHolqObject> enterDevice(u32 productID)
{
    auto device = std::make_shared<tHolqObject>();
    device->guid = {{productID, 0, 0, 1}};
    device->numbers[kHolqProductID] = productID;
    nSimulation::getHolqStore()->lists[kHolqMembers] = {device};
    return device;
}

TEST(DeviceCapabilities, tellTheKindOfBoard)
{
    const struct {
        u32 productID, firstFlag, secondFlag;
    } boards[] = {{0x70AF, 1, 0}, {0x7171, 0, 1}, {0x727A, 1, 1}};
    for (const auto& [productID, firstFlag, secondFlag] : boards) {
        tRUMXDeviceCapabilities capabilities;
        tStatus2 status;
        capabilities.initialize(nullptr, enterDevice(productID), status);
        EXPECT_EQ(status.code, 0);
        EXPECT_EQ(capabilities.getProductID(), productID);
        EXPECT_EQ(capabilities.getFirstDigitalFlag(), firstFlag);
        EXPECT_EQ(capabilities.getSecondDigitalFlag(), secondFlag);
        EXPECT_EQ(capabilities.getCounterValue(), 900.0);
    }
}

TEST(DeviceCapabilities, letGoOfTheDeviceAfterAFailure)
{
    const auto device = enterDevice(0x1234);
    // Counted after enterDevice, so the store's reference is already in it and only one kept by
    // initialize would change the number.
    const long references = device.use_count();
    tRUMXDeviceCapabilities capabilities;
    tStatus2 status;
    capabilities.initialize(nullptr, device, status);
    EXPECT_EQ(status.code, -50150);
    EXPECT_EQ(status.getLine(), 100u);
    EXPECT_EQ(device.use_count(), references);
    EXPECT_EQ(capabilities.getProductID(), 0u);
    EXPECT_EQ(capabilities.getChainWord(), 0u);
    EXPECT_EQ(capabilities.getCounterValue(), 0.0);
    EXPECT_EQ(capabilities.getSecondDigitalFlag(), 1u);

    // The status still carries -50150 from the unknown product; cleared, it can show the code for
    // the empty pointer.
    status.clear();
    capabilities.initialize(nullptr, IholqObjectEZPtr(), status);
    EXPECT_EQ(status.code, -50004);
}

TEST(DeviceCapabilities, refuseSomeQuestions)
{
    tRUMXDeviceCapabilities capabilities;
    // The refusals share one code, so the recorded source line tells them apart. Moving code in
    // that source changes the expected numbers.
    const auto expectRefusal = [&](auto question, auto answer, u32 line) {
        tStatus2 status;
        EXPECT_EQ((capabilities.*question)(status), answer);
        EXPECT_EQ(status.code, -50150);
        EXPECT_EQ(status.getLine(), line);
    };
    expectRefusal(&tRUMXDeviceCapabilities::getRefusedA, 0u, 217);
    expectRefusal(&tRUMXDeviceCapabilities::getRefusedB, 0u, 228);
    expectRefusal(&tRUMXDeviceCapabilities::getRefusedName, "", 240);
    expectRefusal(&tRUMXDeviceCapabilities::getRefusedValueA, -1.0, 251);
    expectRefusal(&tRUMXDeviceCapabilities::getRefusedValueB, -1.0, 262);
    expectRefusal(&tRUMXDeviceCapabilities::getRefusedValueC, -1.0, 274);
}
}
