// The channels of a board by name, as the hardware configuration offers them to tasks.
#include "platform/qvsolvcfp/physicalChannels.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "tests/support/tDrivenBoard.h"

#include <algorithm>
#include <gtest/gtest.h>

// Puts a simulated board in place, opens the configuration store and looks up a few channels of
// the device by name, comparing their expert, terminal configurations, expansion and aliases. The
// board has to exist before the store is initialized, and the lookups come before finalize.
TEST(PhysicalChannels, ComeFromTheBoardsRecord)
{
    tDrivenBoard board(kModelQ318);
    tStatus2 status;
    auto* const store = nQVSOLVCF100::tSOLVConfiguration::initialize(u"", 0, status);
    ASSERT_EQ(status.code, 0);
    const auto& channels = store->getDeviceConfiguration()->getPhysicalChannels(kDevice, status);
    EXPECT_EQ(status.code, 0) << status.getFile() << ' ' << status.getLine();
    const auto find = [&](const char16_t* name) {
        const auto found =
            std::ranges::find(channels, tWString(name), &nQVSOLVCF100::tPhysicalChannelInfo::name);
        EXPECT_NE(found, channels.end());
        return *found;
    };
    EXPECT_EQ(find(u"ai0").expert, "nQVUJX100::tAIDeviceExpert");
    EXPECT_EQ(find(u"ai0").terminalConfigurations.size(), 3u);
    EXPECT_EQ(find(u"port0").expansionList.size(), 8u);
    EXPECT_TRUE(find(u"port0").aliases.empty());
    EXPECT_EQ(find(u"port0/line7").aliases, (std::vector<tWString>{u"line7"}));
    // Lines are counted on across ports: the eight lines of port0 take line0 to line7, so the
    // first line of port1 is line8.
    EXPECT_EQ(find(u"port1/line0").aliases, (std::vector<tWString>{u"line8", u"PFI0"}));
    store->finalize(status);
}
