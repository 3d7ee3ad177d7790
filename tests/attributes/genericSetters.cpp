/*
 * Drives the setters that work on any attribute id against a fake task with three attributes. The
 * fake is the task, its transaction and a committal strategy at once, so the calls of all three
 * roles land in one log and their order can be compared. Setting a channel attribute collects the
 * attributes and transactions from the task, begins, writes each value, asks for a new
 * verification if something changed, and ends. The timing setter works without a transaction.
 * Errors come back in the status, with a description that names the channel or the attribute.
 */
#include "includes/qvwolt/genericAttributes.h"

#include <gtest/gtest.h>

namespace {
using namespace nQVWOLT100;

// Three channels with one attribute each.
struct tRecordingTask final : iTask, iAttributeTransaction, nQVJUV200::iAttributeCommittalStrategy {
    tAttribute<double> attributes[3] = {tAttribute<double>(6110), tAttribute<double>(6110),
                                        tAttribute<double>(6110)};
    std::string log;

    // Ignores the id and hands out all three, so one call of a setter has three attributes to
    // change.
    void getTimingAttributes(i32, std::vector<iAttribute*>& out, tStatus2&) override
    {
        for (auto& attribute : attributes) out.push_back(&attribute);
    }
    void getChannelAttributes(i32 id, const std::vector<tWString>&, std::vector<iAttribute*>& out,
                              std::vector<iAttributeTransaction*>& transactions, tStatus2& status) override
    {
        getTimingAttributes(id, out, status);
        // One transaction stands for all three attributes, hence a single begin and end in the
        // log.
        transactions.push_back(this);
    }
    void begin(i32, tStatus2&) override { log += "begin "; }
    void end(i32, tStatus2&) override { log += "end "; }
    void setNotVerified(tStatus2&) override { log += "verify "; }
    // Reached only through an attribute that has this task as its committal strategy.
    u32 commit(nQVJUV200::tAttributeBase* attribute, tStatus2& status) override // refuses
    {
        attribute->setStatusAndDescription(-200077, status);
        return 0;
    }

    void createChannels(const tWString&, i32, std::vector<tWString>&, tStatus2&) override {}
    void verify(tStatus2&) override {}
    void commit(tStatus2&) override {}
    void start(tStatus2&) override {}
    void stop(tStatus2&) override {}
    void uncommit(tStatus2&) override {}
};

TEST(GenericSetters, setAllChannelsOnce)
{
    tRecordingTask task;
    tStatus2 status;
    // The second round finds -5 in place already, so it begins and ends without asking for a
    // verification.
    for (int round = 0; round < 2; ++round) setChannelAttributeValue(&task, {}, 6110, -5.0, status);
    EXPECT_EQ(task.log, "begin verify end begin end ");
    for (auto& attribute : task.attributes) EXPECT_EQ(attribute.getUserDesiredValue(), -5.0);

    task.log.clear();
    // Again only the change from -5 to -1 counts: three entries for two rounds, none of them a
    // begin or end.
    for (int round = 0; round < 2; ++round) setTimingAttributeValue(&task, {}, 6110, -1.0, status);
    EXPECT_EQ(task.log, "verify verify verify ");
    EXPECT_EQ(status.code, 0);

    // The attributes hold doubles, so an int is refused by type, and the -1 from before has to
    // survive.
    setChannelAttributeValue(&task, {}, 6110, 7, status);
    EXPECT_EQ(status.code, -89000) << "no whole number";
    EXPECT_EQ(task.attributes[0].getUserDesiredValue(), -1.0);
}

TEST(GenericSetters, nameTheChannelThatRefuses)
{
    tRecordingTask task;
    // Only the middle attribute refuses, which shows both what happens before a refusal and what
    // happens after it.
    task.attributes[1].committalStrategy = &task;
    tStatus2 status;
    setChannelAttributeValue(&task, {u"first", u"second", u"third"}, 6110, -5.0, status);

    EXPECT_EQ(status.code, -200077);
    const auto& items = dynamic_cast<nQVKWAL100::tStatus2Description&>(*status.getDescription()).getLines();
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[1].key, 0u);
    EXPECT_EQ(std::get<std::u16string>(items[1].value), u"second");
    // The transaction is closed in spite of the error, and the verification is asked for because
    // -5 already stands in the first attribute. The third is not reached and stays at 0.
    EXPECT_EQ(task.log, "begin verify end ") << "the first channel has changed all the same";
    const double expected[] = {-5.0, 0.0, 0.0};
    for (int i = 0; i < 3; ++i) EXPECT_EQ(task.attributes[i].getUserDesiredValue(), expected[i]) << i;
}

TEST(GenericSetters, reportWithTheAttribute)
{
    tStatus2 status;
    reportStatusWithPropertyID(4932, -200658, "qvujrp", "file", 200, status);
    EXPECT_EQ(status.code, -200658);
    EXPECT_EQ(status.getLine(), 200u);
    const auto& items = dynamic_cast<nQVKWAL100::tStatus2Description&>(*status.getDescription()).getLines();
    ASSERT_EQ(items.size(), 1u);
    EXPECT_EQ(std::get<nQVKWAL100::tPropertyIDReportable>(items[0].value).attributeID, 4932);
}
}
