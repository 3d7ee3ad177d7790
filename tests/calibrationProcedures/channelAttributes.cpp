// Attributes of several channels at once: an observer may refuse a value, and a common one may not exist.
#include "includes/qvwolt/genericAttributes.h"
#include "platform/qvbevfp/attributeIDs.h"

#include <gtest/gtest.h>

namespace {
using namespace nQVWOLT100;

struct ChannelAttributes : testing::Test,
                           iTask,
                           nQVJUV200::iAttributeObserver,
                           nQVJUV200::iAttributeCommittalStrategy {
    static constexpr i32 kRefused = 13;

    ChannelAttributes()
    {
        for (auto& attribute : attributes) attribute.setDefaultValue(1, status);
        attributes[1].observer = this;
    }
    void set(i32 value)
    {
        setChannelAttributeValue(this, {}, nQVBEVA100::kAutoZeroMode, value, setObservedByUser, status);
    }

    void onAttributeChanged(const nQVJUV200::tAttributeBase* previous, nQVJUV200::tAttributeBase* attribute,
                            tStatus2& status) override
    {
        const auto valueOf = [](const auto* which) {
            return dynamic_cast<const tAttribute<i32>&>(*which).getUserDesiredValue();
        };
        log += std::to_string(valueOf(previous)) + ">" + std::to_string(valueOf(attribute)) + " ";
        if (valueOf(attribute) == kRefused) status.code = -77;
    }
    u32 commit(nQVJUV200::tAttributeBase*, tStatus2&) override { return 0; }

    void getTimingAttributes(i32, std::vector<iAttribute*>&, tStatus2&) override {}
    void getChannelAttributes(i32, const std::vector<tWString>&, std::vector<iAttribute*>& out,
                              std::vector<iAttributeTransaction*>&, tStatus2&) override
    {
        for (auto& attribute : attributes) out.push_back(&attribute);
    }
    void setNotVerified(tStatus2&) override { log += "changed "; }
    void verify(tStatus2&) override { log += "verified "; }
    void createChannels(const tWString&, i32, std::vector<tWString>&, tStatus2&) override {}
    void commit(tStatus2&) override {}
    void start(tStatus2&) override {}
    void stop(tStatus2&) override {}
    void uncommit(tStatus2&) override {}

    tAttributeObservable<i32> attributes[2] = {tAttributeObservable<i32>(nQVBEVA100::kAutoZeroMode),
                                               tAttributeObservable<i32>(nQVBEVA100::kAutoZeroMode)};
    std::string log;
    tStatus2 status;
};

TEST_F(ChannelAttributes, TellTheirObserver)
{
    set(2);
    set(2);
    EXPECT_EQ(log, "1>2 changed ");
    attributes[0].committalStrategy = attributes[1].committalStrategy = this;
    log.clear();
    set(3);
    EXPECT_EQ(log, "2>3 ") << "the running task has taken it";
    EXPECT_EQ(status.code, 0);

    set(kRefused);
    EXPECT_EQ(status.code, -77);
    EXPECT_EQ(attributes[0].getUserDesiredValue(), kRefused);
    EXPECT_EQ(attributes[1].getUserDesiredValue(), 3);
    EXPECT_EQ(attributes[1].getState(), nQVJUV200::kSetByUser);
}

TEST_F(ChannelAttributes, HaveACommonValueOrNone)
{
    EXPECT_EQ(getCommonChannelAttributeValue(this, {}, nQVBEVA100::kAutoZeroMode, status), 1);
    EXPECT_EQ(log, "verified ");
    EXPECT_EQ(status.code, 0);
    attributes[1].setCoercedValue(2, status);
    const struct {
        tChannelNames channels;
        i32 code;
    } cases[] = {{{}, -200658}, {{u"a"}, -200659}, {{u"a", u"b"}, -200657}};
    for (const auto& [channels, code] : cases) {
        EXPECT_EQ(getCommonChannelAttributeValue(this, channels, nQVBEVA100::kAutoZeroMode, status), 0);
        EXPECT_EQ(status.code, code);
        status.clear();
    }
}
}
