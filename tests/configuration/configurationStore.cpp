#include "includes/qvhavr/configurationStore.h"
#include "platform/crt/library.h"

#include <gtest/gtest.h>

namespace {
TEST(ConfigurationStore, isReachedThroughItsLibraries)
{
    EXPECT_EQ(initializeConfigurationStore(), 0);
    i32 result = 1;
    EXPECT_EQ(getConfigurationStore(64, nullptr, &result).get(), nSimulation::getHolqStore().get());
    EXPECT_EQ(result, 0);
    EXPECT_FALSE(getConfigurationStore(64, u"far", &result));
    EXPECT_EQ(result, kHolqUnspecified);
}

// In a process of its own, because the libraries are looked for once a process.
TEST(ConfigurationStoreDeathTest, needsBothLibraries)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto findsNoStore = [] {
        i32 result = 0;
        return !getConfigurationStore(0, nullptr, &result) && result == kHolqUnspecified;
    };
    EXPECT_EXIT(
        {
            nSimulation::hideLibrary("holqutils.dll", true);
            const bool missing = findsNoStore();
            nSimulation::hideLibrary("holqutils.dll", false);
            std::exit(missing && findsNoStore() ? 0 : 1); // a failed attempt is not repeated
        },
        testing::ExitedWithCode(0), "");
}
}
