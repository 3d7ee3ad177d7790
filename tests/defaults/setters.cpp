// How a default reaches an attribute.
#include "includes/qvtolgen/implementation.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "tests/defaults/tHeldAttributes.h"

#include <gtest/gtest.h>

namespace {
using namespace nQVBEVA100;
using namespace nQVUJX100;

// Applies a single row to a single attribute through the same applyDefaults that the models use,
// and returns the error code, 0 if the row was taken.
i32 give(const tDefaultRow& row, iAttribute& attribute)
{
    tHeldAttributes held{&attribute};
    tStatus2 status;
    applyDefaults({&row, 1}, 0, &held, status);
    return status.code;
}

// Checks that a row sets the default and the range together: the value is in effect, allowed can
// be set by the user and refused cannot. The second round starts with allowed still set, so the
// default must replace a user's value as well.
template <class Attribute, class T>
void expectTaken(const tDefaultRow& row, const T& value, const T& allowed, const T& refused)
{
    Attribute attribute{row.attribute};
    tStatus2 status;
    for (int round = 0; round < 2; ++round) { // also over what the user has set
        EXPECT_EQ(give(row, attribute), 0);
        EXPECT_TRUE(attribute.isDefaultValueInEffect());
        EXPECT_EQ(attribute.getDefaultValue(), value);
        EXPECT_EQ(attribute.getUserDesiredValue(), value);
        EXPECT_EQ(attribute.getCoercedValue(status), value);
        attribute.setValue(nQVJUV200::kSetByUser, allowed, status);
        EXPECT_EQ(status.code, 0);
    }
    attribute.setValue(nQVJUV200::kSetByUser, refused, status);
    EXPECT_EQ(status.code, -200077);
}

TEST(DefaultRows, fitAttributesOfTheirKind)
{
    constexpr tDefaultRow kEdge{kStartTriggerDigitalEdge, kRising, kOneOf<kRising, kFalling>};
    expectTaken<tAttribute<i32>>(kEdge, kRising, kFalling, 7);
    expectTaken<tAttributeEnum<tEdge>>(kEdge, kRising, kFalling, 7);
    expectTaken<tAttributeObservable<i32>>(kEdge, kRising, kFalling, 7);
    // A row written with i32 values also fits an attribute of u32. The casts give the three
    // arguments one type, without which T could not be deduced.
    expectTaken<tAttribute<u32>>(kEdge, u32{kRising}, u32{kFalling}, 7u);
    expectTaken<tAttribute<u32>>({kOnboardInputBufferSize, 4095, kWithin<0, 4095>}, 4095u, 0u, 4096u);
    // The default of 11.0 lies outside its range of 0.0 to 10.0 and is taken nevertheless; the
    // range binds only what is set later, and 10.0 itself is still allowed.
    expectTaken<tAttribute<double>>({kMaximumSampleRate, 11.0, kWithin<0.0, 10.0>}, 11.0, 10.0, 10.5);
    // Text is compared without regard to case, so "AI0" passes where "ai0" is listed. tWString is
    // spelled out because the literals would deduce T as arrays of different lengths.
    expectTaken<tTextAttribute, tWString>({kTerminalName, u"", kOnlyText<u"ai0">}, u"", u"AI0", u"ai1");
    expectTaken<tNameAttribute, tWString>({kTerminalName, u"", kOnlyText<u"ai0">}, u"", u"AI0", u"ai1");

    tAttribute<std::vector<tWString>> lines{kRisingEdgeLines};
    EXPECT_EQ(give({kRisingEdgeLines, kListOfEmptyText}, lines), 0);
    EXPECT_EQ(lines.getDefaultValue(), std::vector<tWString>(1));
}

TEST(DefaultRows, leaveAttributesOfOtherTypesAlone)
{
    // Value and range must both fit a double attribute. The second row has a fitting value with a
    // list of integers, the third an integer with a fitting range, and both are refused.
    const tDefaultRow rows[] = {
        {1, 5},
        {1, 5.0, kOneOf<5>},
        {1, 5, kWithin<0.0, 9.0>},
        {1, u64{5}},
        {1, u"5"},
        {1, kListOfEmptyText},
        {1, u"5", {}},
        {1, nQVUJX100::tObserved{5}},
    };
    for (const tDefaultRow& row : rows) {
        SCOPED_TRACE(row.value.index());
        tAttribute<double> attribute{1};
        EXPECT_EQ(give(row, attribute), -89000);
        // A refused row leaves nothing half done: no value, no state and no range.
        EXPECT_EQ(attribute.getState(), u32{nQVJUV200::kNothingSet});
        EXPECT_EQ(attribute.getRange(), nullptr);
    }
}

TEST(DefaultRows, tellTheObserver)
{
    // Notes the user's value on both sides of a change, and can veto the change by returning an
    // error in status.
    struct : nQVJUV200::iAttributeObserver {
        i32 failure = 0, before = 0, after = 0;
        void onAttributeChanged(const iAttribute* previous, iAttribute* attribute, tStatus2& status) override
        {
            before = dynamic_cast<const tAttribute<i32>*>(previous)->getUserDesiredValue();
            after = dynamic_cast<tAttribute<i32>*>(attribute)->getUserDesiredValue();
            status.code = failure;
        }
    } observer;
    tAttributeObservable<i32> attribute{kAutoZeroMode};
    attribute.observer = &observer;
    tStatus2 status;
    // Gives the attribute a user's value and marks it as verified, so that there is something to
    // lose when the default is turned down.
    attribute.setValue(nQVJUV200::kSetByUser, 10244, status);
    attribute.markVerified(status);
    const tDefaultRow row{kAutoZeroMode, tObserved{kNone}, kOneOf<kNone>};

    // The observer already sees the new value when it fails, so the attribute has to be put back
    // afterwards: the value, who set it, the verified mark and the absent range.
    observer.failure = -200262;
    EXPECT_EQ(give(row, attribute), -200262);
    EXPECT_EQ(observer.before, 10244);
    EXPECT_EQ(observer.after, kNone);
    EXPECT_TRUE(attribute.isSetByUser() && attribute.verified);
    EXPECT_EQ(attribute.getUserDesiredValue(), 10244);
    EXPECT_EQ(attribute.getRange(), nullptr);

    // The same row goes through once the observer agrees, which shows that the failed attempt left
    // the attribute usable.
    observer.failure = 0;
    EXPECT_EQ(give(row, attribute), 0);
    EXPECT_EQ(attribute.getUserDesiredValue(), kNone);
    EXPECT_NE(attribute.getRange(), nullptr);
}
}
