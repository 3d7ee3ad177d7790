/*
 * Checks single attributes without a real task: when a change is refused, what counts as a change,
 * and how a value is exported and imported again. A new value passes the range first, then the
 * running task or the committal strategy, and only then replaces the old one and ends the verified
 * state. The import tests follow the same rule that a refused value leaves the attribute as it
 * was. The last test covers ranges whose ends may be missing, and the mapping of a value from one
 * range to another.
 */
#include "includes/qvjuv/tAttribute.h"
#include "includes/qvjuv/tOptionalRange.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "tests/attributes/tRecordingFacade.h"

#include <gtest/gtest.h>

#include <tuple>

namespace {
using namespace nQVJUV200;

// Answers 1 even when it fails, so a refusal has to be taken from the status and not from the
// answer.
struct tStrategy : iAttributeCommittalStrategy {
    i32 failure = 0;
    u32 calls = 0;
    u32 commit(tAttributeBase*, tStatus2& status) override
    {
        ++calls;
        if (failure) status.setCode(failure, "", "", 0);
        return 1;
    }
};

// A snapshot for comparing before and after. The coerced value is read with a scratch status, so
// an error in reading it doesn't reach the test's own status.
template <class Attribute> auto fieldsOf(Attribute& attribute)
{
    return std::tuple(attribute.getState(), attribute.verified, attribute.getUserDesiredValue(),
                      dropped([&](tStatus2& scratch) { return attribute.getCoercedValue(scratch); }));
}

// Whatever refuses a change, the attribute is as before, and takes the next one.
template <class T, class Range>
void expectRefusals(const T& byDefault, const T& wanted, const T& outside, const Range& range)
{
    tRecordingFacade task;
    tStrategy strategy;
    tStatus2 status;
    tAttribute<T> attribute{4932};
    attribute.owner = &task;
    attribute.setRange(tRangeFactory::getRangeInstancePtr(range, status), &range);
    attribute.setDefaultValue(byDefault, status);
    // Verified from the start, so a refused change that wrongly ended this state would show in the
    // snapshot.
    attribute.markVerified(status);
    const auto before = fieldsOf(attribute);

    const auto expectRefusal = [&](const T& value, i32 code) {
        tStatus2 refused;
        EXPECT_EQ(attribute.setValue(kSetByUser, value, refused), 0u);
        EXPECT_EQ(refused.code, code);
        EXPECT_EQ(fieldsOf(attribute), before) << code;
    };
    // Walks through the refusals one by one. Outside the range fails even at rest; a value in
    // range fails while the task runs and no strategy is there; with a strategy the code is the
    // strategy's own. The last call combines both reasons, and the range has to win before the
    // strategy is asked.
    expectRefusal(outside, -200077);
    task.running = 1;
    expectRefusal(wanted, -200557);
    attribute.committalStrategy = &strategy;
    strategy.failure = -200262;
    expectRefusal(wanted, -200262);
    expectRefusal(outside, -200077);
    EXPECT_EQ(strategy.calls, 1u) << "not for a value that is refused anyway";

    strategy.failure = 0;
    EXPECT_EQ(attribute.setValue(kSetByUser, wanted, status), 1u);
    // A change that succeeds leaves the attribute set by the user and not verified, and the
    // coerced value follows the wanted one. The default remains what it was.
    EXPECT_EQ(fieldsOf(attribute), std::tuple(u32{kSetByUser}, 0u, wanted, wanted));
    EXPECT_EQ(attribute.getDefaultValue(), byDefault);
    EXPECT_EQ(status.code, 0);
}

TEST(Attributes, stayAsTheyWereWhenAChangeIsRefused)
{
    constexpr tContinuousRangeFlyweight<double> kRates{1.0, 1e6, 0.0};
    expectRefusals<double>(1000.0, 250.0, 2e6, kRates);
    // Has to be static, because the constexpr range below keeps its address, and an automatic
    // array has no constant one.
    static constexpr const char16_t* kTerminals[] = {u"PFI0", u"PFI1"};
    constexpr tDiscreteRangeFlyweight<const char16_t*> kSources{kTerminals, 2, 0, 0, 0};
    expectRefusals<tWString>(u"PFI0", u"PFI1", u"PFI2", kSources);
}

TEST(Attributes, tellWhetherAnythingChanged)
{
    tStatus2 status;
    tTextAttribute source{5127};
    EXPECT_EQ(source.getState(), u32{kNothingSet});
    source.setDefaultValue(u"PFI0", status);
    source.markVerified(status);

    EXPECT_EQ(source.setValue(kDefault, u"pfi0", status), 0u) << "letter case does not count";
    EXPECT_EQ(source.verified, 1u);
    EXPECT_EQ(source.setCoercedValue(u"PFI0", status), 0u);
    // A new coerced value is reported as a change but leaves the attribute verified, unlike a new
    // value from the user.
    EXPECT_EQ(source.setCoercedValue(u"/Dev1/PFI0", status), 1u);
    EXPECT_EQ(source.verified, 1u);
    // The text is the same, but the state goes from default to set by the user, and that alone
    // counts and asks for a new verification.
    EXPECT_EQ(source.setValue(kSetByUser, u"PFI0", status), 1u) << "the same, but now on purpose";
    EXPECT_EQ(source.verified, 0u);

    tStrategy strategy;
    source.committalStrategy = &strategy;
    // Nothing differs this time, yet the answer is 1, because with a strategy in place its own
    // answer is passed on and it is called even for an equal value.
    EXPECT_EQ(source.setValue(kSetByUser, u"PFI0", status), 1u) << "the answer of the task";
    EXPECT_EQ(strategy.calls, 1u);
}

TEST(Attributes, travelWithKindAndSize)
{
    using tBytes = std::vector<u8>;
    const auto exported = [&](const iAttribute& attribute) {
        tStatus2 status;
        nQVDOSK100::tFixedSizeControlParameterBlock block(64);
        attribute.exportUserDesiredValue(block.getObjectWriter(), status);
        EXPECT_EQ(status.code, 0);
        // Takes more bytes than the short record of mode fills, so the comparison also shows that
        // nothing was written behind it.
        return tBytes(block.getBufferPtr(), block.getBufferPtr() + 24);
    };
    tStatus2 status;
    tAttribute<i32> mode{4935};
    mode.setValue(kSetByUser, 10388, status);
    EXPECT_EQ(exported(mode), (tBytes{1, 0, 0x47, 0x13, 0, 0, 4, 0, 0, 0, 0x94, 0x28, 0, 0, //
                                      0, 0, 0,    0,    0, 0, 0, 0, 0, 0}));
    tAttribute<std::vector<tWString>> lines{8597};
    lines.setValue(kSetByUser, {u"a", u""}, status);
    tBytes bytes = exported(lines);
    EXPECT_EQ(bytes, (tBytes{8, 0, 0x95, 0x21, 0, 0, 14, 0, 0, 0, 2, 0, 0, 0, 2, 0, 0, 0, 'a', 0, //
                             0, 0, 0,    0}));

    tAttribute<std::vector<tWString>> imported{8597};
    // Reads the bytes by reference, so the changes made to them below reach the next import.
    const auto import = [&](iAttribute& attribute) {
        nQVDOSK100::tFixedSizeControlParameterBlock block(bytes.data(), static_cast<u32>(bytes.size()));
        tStatus2 status;
        attribute.importUserDesiredValue(block.getObjectReader(), status);
        return status.code;
    };
    EXPECT_EQ(import(imported), 0);
    EXPECT_EQ(imported.getUserDesiredValue(), lines.getUserDesiredValue());
    // The bytes still hold a list of names, which an attribute for a whole number has to refuse.
    EXPECT_EQ(import(mode), -89000);
    constexpr u32 kSizeAt = 6;
    // One more than the true size no longer fits the content, and the import must leave the list
    // empty rather than half filled.
    ++bytes[kSizeAt];
    tAttribute<std::vector<tWString>> other{8597};
    EXPECT_EQ(import(other), -89000);
    EXPECT_TRUE(other.getUserDesiredValue().empty());
    bytes = exported(tAttribute<i32>{4935});
    // Kind and id are right here, but the size is that of an i64, so the attribute refuses and
    // keeps 10388.
    bytes[kSizeAt] = sizeof(i64);
    EXPECT_EQ(import(mode), -89000);
    EXPECT_EQ(mode.getUserDesiredValue(), 10388);
}

TEST(Attributes, areChosenWhenLoadedAsTheyWereWhenSaved)
{
    constexpr i32 kByDefault = 10388;
    const struct {
        std::vector<u8> saved;
        u32 state;
        i32 value;
    } cases[] = {
        {{1, 0, 0x47, 0x13, 0, 0, 4, 0, 0, 0, 0x94, 0x28, 0, 0}, kDefault, kByDefault},
        {{1, 0, 0x47, 0x13, 0, 0, 4, 0, 0, 0, 0x95, 0x28, 0, 0}, kSetByUser, kByDefault + 1},
        {{1, 0x80, 0x47, 0x13, 0, 0, 4, 0, 0, 0, 0x94, 0x28, 0, 0}, kSetByUser, kByDefault},
    };
    for (auto [saved, state, value] : cases) {
        tStatus2 status;
        tAttribute<i32> mode{4935};
        mode.setDefaultValue(kByDefault, status);
        nQVDOSK100::tFixedSizeControlParameterBlock from(saved.data(), static_cast<u32>(saved.size())),
            to(14);
        mode.importUserDesiredValue(from.getObjectReader(), status);
        EXPECT_EQ(std::pair(mode.getState(), mode.getUserDesiredValue()), std::pair(state, value));
        mode.exportUserDesiredValue(to.getObjectWriter(), status);
        // Exporting again has to give the very same bytes, so the mark appears only where the
        // value equals the default and was still chosen.
        EXPECT_EQ(std::vector<u8>(to.getBufferPtr(), to.getBufferPtr() + saved.size()), saved);
        EXPECT_EQ(status.code, 0);
    }
}

TEST(OptionalRanges, areOpenBelowButNotAbove)
{
    tStatus2 status;
    tOptionalRange range;
    // Without any end the range holds nothing. An upper end alone is enough to let in everything
    // below it, and both ends belong to the range.
    EXPECT_FALSE(range.contains(0.0, status));
    range.setSecond(5.0, status);
    EXPECT_TRUE(range.contains(-1e9, status) && range.contains(5.0, status));
    range.setFirst(-5.0, status);
    EXPECT_TRUE(range.contains(-5.0, status) && range.excludes(-5.1, status) && range.excludes(5.1, status));
    // 2.5 lies 7.5 above the lower end of a range 10 wide, so it maps to three quarters of 4.
    EXPECT_EQ(mapValueBetweenRanges(2.5, range, {0.0, 4.0}, status), 3.0);
    // The upper end has to be met exactly. Multiplying by a rounded 1 / 49 would give a little
    // less than 1.
    EXPECT_EQ(mapValueBetweenRanges(49.0, {0.0, 49.0}, {0.0, 1.0}, status), 1.0); // the ends meet
    EXPECT_EQ(status.code, 0);
    // A target without ends gives no place to map to: the result is 0 and the status tells why.
    EXPECT_EQ(mapValueBetweenRanges(2.5, range, {}, status), 0.0);
    EXPECT_EQ(status.code, -213706);
}
}
