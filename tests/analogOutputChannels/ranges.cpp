// Which range the converter of an output takes for what the user asks for.
#include "platform/qvkwalp/reportKeys.h"
#include "tests/userAnalogOutput/tOutputBench.h"

#include <gtest/gtest.h>

using namespace nQVBEVA100;

namespace {
struct tWish {
    i32 attribute;
    double value;
};
// For a row that expects an error code the last three fields are not looked at, so such rows leave
// them out.
struct tRangeCase {
    const tModel& model;
    double lowLimit, highLimit;
    std::vector<tWish> wishes;
    i32 code = 0;
    double reference = 0.0;                   // volts
    double verifiedLow = 0, verifiedHigh = 0; // limits
};

// One task for all cases of a model: no case leaves anything to the next.
TEST(OutputRanges, FollowTheLimitsAndWishes)
{
    const tModel &twoRanges = kModelQ318, &fourRanges = kModelQ325, &current = kModelQ316;
    // Without wishes the smallest reference that holds the limits wins: -4 to 4 takes 5, -4 to 6
    // takes 10. A reference of 5 asked for by the user clips -10 to 7 to -5 to 5, but 5 to 7 is
    // refused. An offset shifts the range: 1 to 9 around 5 needs only 5, -4 to 8 reaches 9 below
    // the offset and needs 10, and -6 to 1 would need 11, which is refused. Rows of one model stay
    // together, so the bench is rebuilt only where the model changes.
    const tRangeCase cases[] = {
        {twoRanges, -4, 4, {}, 0, 5, -4, 4},
        {twoRanges, -4, 6, {}, 0, 10, -4, 6},
        {twoRanges, -4, 10.5, {}, -200077},
        {twoRanges, 4, -4, {}, -200082},
        {twoRanges, -1, 1, {{kAORangeLow, -5}, {kAORangeHigh, 5}}, 0, 5, -1, 1},
        {twoRanges, -1, 1, {{kAORangeHigh, 7}}, 0, 10, -1, 1},
        {twoRanges, -1, 1, {{kAORangeLow, -7}}, 0, 10, -1, 1},
        {twoRanges, -1, 1, {{kAORangeLow, 2}, {kAORangeHigh, 1}}, -200082},
        {twoRanges, -1, 1, {{kAORangeHigh, 10.5}}, -200077},
        {twoRanges, -10, 7, {{kReferenceValue, 5}}, 0, 5, -5, 5},
        {twoRanges, 5, 7, {{kReferenceValue, 5}}, -200868},
        {twoRanges, 6, 7, {{kAORangeHigh, 5}}, -200873},
        {twoRanges, -1, 1, {{kReferenceValue, 4}}, -200077},
        {twoRanges, -1, 1, {{kReferenceValue, 5}, {kAORangeHigh, 7}}, -200077},

        {fourRanges, 0.5, 1.5, {}, 0, 2, 0.5, 1.5},
        {fourRanges, 1, 9, {{kOffsetValue, 5}}, 0, 5, 1, 9},
        {fourRanges, -4, 8, {{kOffsetValue, 5}}, 0, 10, -4, 8},
        {fourRanges, -6, 1, {{kOffsetValue, 5}}, -200869},
        {fourRanges, 1, 9, {{kOffsetValue, 4}}, -200077},
        {fourRanges, 1, 9, {{kReferenceValue, 5}}, -200867},
        {fourRanges, 1, 9, {{kAORangeHigh, 5}}, -200872},
        {fourRanges, -5, 0, {{kReferenceValue, 5}, {kOffsetValue, 5}}, -200866},
        {fourRanges, -5, 0, {{kAORangeHigh, 5}, {kOffsetValue, 5}}, -200871},
        {fourRanges, 1, 9, {{kReferenceValue, 5}, {kOffsetValue, 5}}, 0, 5, 1, 9},

        {current, 0, 0.02, {}, 0, 10, 0, 0.02},
        {current, 0, 0.02, {{kAORangeLow, 0.004}}, 0, 10, 0, 0.02},
        {current, 0, 0.02, {{kAORangeLow, 0.004}, {kReferenceValue, 10}}, 0, 10, 0, 0.02},
        {current, 0, 0.02, {{kAORangeLow, 0.0}, {kAORangeHigh, 0.02}}, 0, 10, 0, 0.02},
        {current, 0, 0.02, {{kAORangeLow, 0.004}, {kAORangeHigh, 0.02}}, -200077},
        {current, -0.001, 0.02, {}, -200077},
    };
    std::unique_ptr<tOutputBench> bench;
    std::unique_ptr<tUserTask> task;
    for (const tRangeCase& row : cases) {
        SCOPED_TRACE(testing::Message() << "case " << &row - cases);
        // The task was made by the bench, so it has to go before the bench does.
        if (!bench || bench->model.productID != row.model.productID) {
            task.reset();
            bench.reset();
            bench = std::make_unique<tOutputBench>(row.model);
            task = bench->makeTask(1);
        }
        EXPECT_EQ(task->setChannel(kLowLimit, row.lowLimit), 0);
        EXPECT_EQ(task->setChannel(kHighLimit, row.highLimit), 0);
        // The setter takes even values that no range allows, such as 10.5. The refusal comes from
        // verify.
        for (const tWish& wish : row.wishes)
            EXPECT_EQ(task->setChannel(wish.attribute, wish.value), 0) << task->report();

        EXPECT_EQ(task->verify(), row.code) << task->report();
        if (row.code == 0) {
            EXPECT_EQ(task->getChannel<double>(kReferenceValue, u"Dev1/ao0"), row.reference);
            // For a current output the range is in amperes while the reference stays in volts, so
            // the two cannot be compared. For voltages the range is plus and minus the reference,
            // even where an offset moves the limits.
            const bool isCurrent = row.model.ao == tModel::kAmperes;
            EXPECT_EQ(task->getChannel<double>(kAORangeHigh, u"Dev1/ao0"), isCurrent ? 0.02 : row.reference);
            EXPECT_EQ(task->getChannel<double>(kAORangeLow, u"Dev1/ao0"), isCurrent ? 0.0 : -row.reference);
            EXPECT_EQ(task->getChannel<double>(kLowLimit, u"Dev1/ao0"), row.verifiedLow);
            EXPECT_EQ(task->getChannel<double>(kHighLimit, u"Dev1/ao0"), row.verifiedHigh);
            // A point off the middle shows a wrong gain as well as a wrong offset. Limits of -4
            // and 4 give 2, limits of 1 and 9 give 7.
            const double value = 0.25 * row.verifiedLow + 0.75 * row.verifiedHigh;
            EXPECT_EQ(task->write({value}), 0) << task->report();
            EXPECT_NEAR(bench->board.getOutput(0), value, bench->tolerance);
        }
        // Takes the wishes back by setting each default again, which ends the user's choice. The
        // limits need no such step, as each row sets both. The status is cleared first because a
        // refused row leaves its error there, and the task is marked as not verified because the
        // attributes were changed behind its back.
        for (const tWish& wish : row.wishes) {
            std::vector<iAttribute*> found;
            std::vector<iAttributeTransaction*> transactions;
            task->status.clear();
            task->task.getChannelAttributes(wish.attribute, {}, found, transactions, task->status);
            auto* const attribute = castToAttribute<tAttribute<double>>(found.at(0));
            attribute->setDefaultValue(attribute->getDefaultValue(), task->status);
            task->task.setNotVerified(task->status);
        }
    }
}

// Starts with an external reference of 10 V, so that only the terminal is left to choose.
struct OutputTerminals : testing::Test {
    OutputTerminals()
    {
        EXPECT_EQ(task->setChannel(kReferenceSource, kExternal), 0) << task->report();
        EXPECT_EQ(task->setChannel(kReferenceValue, 10.0), 0) << task->report();
    }
    // The setter accepts any name, so the answer about the terminal is the one from verify.
    i32 choose(const tWString& name)
    {
        EXPECT_EQ(task->setChannel(kReferenceTerminal, name), 0) << task->report();
        return task->verify();
    }
    tOutputBench bench{kModelQ325};
    std::unique_ptr<tUserTask> task = bench.makeTask(1);
};

TEST_F(OutputTerminals, HaveSeveralNames)
{
    // Each pair is what the user writes and what is read back after verifying. Letter case and the
    // device name may be missing or differ, but the result is not uniform: ao1 comes back without
    // a leading slash, Dev1/ao3 with one.
    const char16_t* const cases[][2] = {
        {u"apfi0", u"/Dev1/APFI0"},
        {u"/Dev1/APFI1", u"/Dev1/APFI1"},
        {u"ao1", u"Dev1/ao1"},
        {u"Dev1/ao3", u"/Dev1/ao3"},
    };
    for (const auto& [wanted, accepted] : cases) {
        EXPECT_EQ(choose(wanted), 0) << task->report();
        EXPECT_EQ(task->getChannel<tWString>(kReferenceTerminal, u"Dev1/ao0").str(), accepted);
    }
}

TEST_F(OutputTerminals, AreNotTheChannelsOwnOutput)
{
    // The channel's own output is refused in its short and its full form, as are another device, a
    // terminal outside the list and no name at all.
    for (const char16_t* const name : {u"ao0", u"/Dev1/ao0", u"/Dev2/APFI0", u"PFI0", u""}) {
        EXPECT_EQ(choose(name), -200077);
        using tLine = nQVKWAL100::tStatus2Description::tLine;
        const auto* const description =
            dynamic_cast<const nQVKWAL100::tStatus2Description*>(task->status.getDescription());
        ASSERT_TRUE(description);
        // The line is looked up by its key, so the test doesn't depend on where it stands in the
        // description.
        const auto list =
            std::ranges::find(description->getLines(), nQVKWAL100::kAllowedValuesItem, &tLine::key);
        ASSERT_NE(list, description->getLines().end());
        // ao0 is missing because the list is made for that channel; the other three outputs are
        // allowed.
        const std::vector<std::u16string> others{u"/Dev1/APFI0", u"/Dev1/APFI1", u"/Dev1/ao1", u"/Dev1/ao2",
                                                 u"/Dev1/ao3"};
        EXPECT_EQ(std::get<std::vector<std::u16string>>(list->value), others);
    }
    // After all the refusals a good name has to work at once. The ground reference then conflicts
    // with the external terminal, and this too shows only in verify.
    EXPECT_EQ(choose(u"APFI0"), 0) << task->report();
    EXPECT_EQ(task->setChannel(kGroundReference, u32{1}), 0) << task->report();
    EXPECT_EQ(task->verify(), -200974);
}
}
