/*
 * Checks how errors are kept, described and turned into text, and how classes are created by name.
 * A code goes into a status or a plain record under one rule of precedence, and a description may
 * travel with it, shared between copies of the status. Several tests take memory away or count it,
 * because the code must survive even when its details can't. The last tests register a class for
 * the life of an object and look it up through the broker.
 */
#include "includes/qvhavr/bracketed.h"
#include "includes/qvhavr/createAs.h"
#include "includes/qvpellox/tConflictingAttributesStatusDescription.h"
#include "includes/qvpellox/tDeviceGUIDStatusDescriptionISRSafe.h"
#include "includes/qvpellox/tGenericStatusDescription.h"
#include "platform/qvbrqp/tClassImplementation.h"
#include "platform/qvkwalp/statusText.h"
#include "tests/support/allocationFailure.h"

#include <gtest/gtest.h>

using namespace nQVKWAL100;
using namespace nQVUJR100::nQVPELLOX_1_0;

namespace {
// One rule for the status object, the bare code and the record.
TEST(Status, keepsTheFirstOfTheWorst)
{
    // Zero gives way to any code, a positive one only to a negative one, and a negative one to
    // nothing. So 5 then 9 stays 5, 5 then -1 becomes -1, and -2 then -3 stays -2.
    const struct {
        i32 stored, next, result;
    } cases[] = {
        {0, 0, 0},   {0, 7, 7},   {0, -1, -1}, {5, 0, 5},    {5, 9, 5},
        {5, -1, -1}, {-2, 0, -2}, {-2, 9, -2}, {-2, -3, -2},
    };
    for (const auto& c : cases) {
        // Comparing the results is enough, because no row repeats a nonzero code.
        const bool taken = c.result != c.stored;
        tStatus2 status, other;
        tStatusRecord record;
        status.setCode(c.stored, "first", "a", 1);
        setStatusRecord(record, c.stored, "first", "a", 1);
        other.setCode(c.next, "next", "b", 2);
        // Copied before status takes the next code below, so that merging and setting start from
        // the same state.
        tStatus2 merged = status;
        merged.merge(other);

        EXPECT_EQ(mergeStatusCode(c.stored, c.next), c.result);
        EXPECT_EQ(setStatusRecord(record, c.next, "next", "b", 2), taken);
        EXPECT_EQ(record.code, c.result);
        // The return value is the code if it was taken and 0 if it was not, even when an older
        // error stays in place.
        EXPECT_EQ(status.setCode(c.next, "next", "b", 2), taken ? c.next : 0);
        for (const tStatus2* outcome : {&status, &merged}) {
            EXPECT_EQ(outcome->code, c.result);
            // The line shows whose report survived: 2 for the next one, 1 for the stored one. A
            // code of 0 leaves no line behind.
            EXPECT_EQ(outcome->getLine(), taken ? 2u : c.stored ? 1u : 0u);
        }
    }
}

// Interrupts report, too.
TEST(Status, needsNoMemoryForACode)
{
    const i64 before = nAllocations::live;
    tStatus2 status, other;
    status.setCode(-1, "a component with a long name", "includes/a/file/with/a/long/name", 9);
    other.merge(status);
    // Compared while both objects are alive, so any memory that they still held would show in the
    // count.
    EXPECT_EQ(nAllocations::live, before);
    EXPECT_STREQ(other.getFile(), "includes/a/file/with/a/long/name");
}

TEST(Status, cutsTextsToTheRecord)
{
    const std::string hundred(100, 'a');
    tStatusRecord record;
    setStatusRecord(record, 1, "twelve chars", hundred.c_str(), 1);
    // The component keeps nine characters. The file name keeps a hundred, and a longer one loses
    // its middle: of 102 characters the first 49 and the last 49 stay, with two dots between them.
    EXPECT_STREQ(record.component, "twelve ch");
    EXPECT_EQ(record.file, hundred);
    setStatusRecord(record, -1, "", ("1" + hundred + "2").c_str(), 1);
    EXPECT_EQ(record.file, "1" + std::string(48, 'a') + ".." + std::string(48, 'a') + "2");

    // A record states its own size, and a small one gets just what fits: the code arrives, the
    // file text stays untouched, and the call still counts as taken.
    tStatusRecord shortRecord{.size = 8};
    EXPECT_TRUE(setStatusRecord(shortRecord, -1, "c", "f", 1));
    EXPECT_EQ(shortRecord.code, -1);
    EXPECT_STREQ(shortRecord.file, "");
}

// The status must have a description of this type: the cast throws for another type, and there is
// no check for null. The reference points into the description, so it must not outlive it.
const std::vector<tStatus2Description::tLine>& getLines(const tStatus2& status)
{
    return dynamic_cast<tStatus2Description&>(*status.getDescription()).getLines();
}

TEST(Status, carriesItsDescription)
{
    const tGUID device{{1, 2, 3, 4}};
    tStatus2 status;
    {
        tGenericStatusDescription description;
        description.addGUIDItem(1, device);
        description.addStringItem(2, "PFI0");
        // The description is destroyed at the end of this block, so the status has to keep its own
        // hold on the contents that are read afterwards.
        status.setCodeWithDescription(-50103, &description, "qvujrp", "file", 9);
    }
    ASSERT_EQ(getLines(status).size(), 2u);
    EXPECT_EQ(std::get<tGUID>(getLines(status)[0].value), device);
    EXPECT_TRUE(std::get<std::u16string>(getLines(status)[1].value) == u"PFI0");

    const tStatus2 copy = status; // shares the details
    // The status passed last decides whether the item is added. This one holds -50103, so the
    // count stays at 2; with the fresh scratch it becomes 3, and the copy sees it because the
    // details are shared.
    dynamic_cast<tStatus2Description&>(*status.getDescription()).addReportItem(36, 7u, status);
    EXPECT_EQ(getLines(copy).size(), 2u) << "an error status takes no items";
    tStatus2 scratch;
    dynamic_cast<tStatus2Description&>(*status.getDescription()).addReportItem(36, 7u, scratch);
    EXPECT_EQ(getLines(copy).size(), 3u);
    // Clearing lets go of this status's share alone, so the copy still knows its line.
    EXPECT_EQ(status.clear().getDescription(), nullptr);
    EXPECT_EQ(copy.getLine(), 9u);

    const tDeviceGUIDStatusDescriptionISRSafe failing(device);
    EXPECT_TRUE(failing.findMatchingUsageType(1));
}

TEST(Status, takesAnotherDescription)
{
    tStatus2 status;
    status.setCode(-1, "component", "file", 9);
    // Shares the report that is about to get a description. setDescription must not reach it, so
    // it still has none at the end.
    const tStatus2 before = status;
    tStatus2Description description;
    // Must add nothing, as status holds an error. Otherwise there would be four lines below
    // instead of three.
    description.addHeader(86, status); // not on an error
    tStatus2 scratch;
    description.addHeader(86, scratch);
    description.addNewLine(scratch);
    description.addReportItem(1, 5u, scratch);
    status.setDescription(description);

    using tLine = tStatus2Description::tLine;
    const auto& lines = getLines(status);
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_TRUE(lines[0].kind == tLine::header && lines[1].kind == tLine::newLine &&
                lines[2].kind == tLine::item);
    EXPECT_FALSE(description.findMatchingUsageType(86)) << "a header is no item";
    EXPECT_EQ(status.getLine(), 9u);
    EXPECT_EQ(before.getDescription(), nullptr);
}

TEST(Status, goesWithoutDetailsForWhichThereIsNoMemory)
{
    // Long enough to need heap memory when it is copied into an item, and built out here so that
    // its own allocation isn't among the failing ones.
    const std::u16string text(100, u'a');
    failEachAllocation([&](auto&& failing) {
        tStatus2 status, scratch;
        failing([&] {
            tStatus2Description description;
            allocating(scratch.code, [&] {
                description.addReportItem(19, std::vector<i32>{1, 2, 3}, scratch);
                description.addReportItem(30, text, scratch);
            });
            status.setCodeWithDescription(-200077, &description, "component", "file", 9);
        });
        // The code has to arrive in every run. The items may be lost, and then scratch says so
        // with -50352.
        EXPECT_EQ(status.code, -200077);
        EXPECT_TRUE(scratch.code == 0 || scratch.code == -50352);
    });
}

TEST(Status, survivesStepsWithoutMemory)
{
    // Memory runs out once while opening and once in the step itself. The closing must run exactly
    // once in both cases, and its own -1 must not replace the -50352.
    for (const bool isOpening : {true, false}) {
        tStatus2 status;
        u32 closings = 0;
        const auto fail = [] { throw std::bad_alloc(); };
        bracketed(
            status, [&](tStatus2&) { isOpening ? fail() : void(); },
            [&](tStatus2& scratch) {
                ++closings;
                scratch.code = -1;
            },
            fail);
        EXPECT_EQ(status.code, -50352);
        EXPECT_EQ(closings, 1u);
    }
}

TEST(Status, listsConflictingAttributes)
{
    tConflictingAttributesStatusDescription description;
    description.addEnumAttribute(100, -5);
    description.addU32Attribute(101, 5);
    description.addDoubleAttribute(102, 0.5);
    description.addStringAttribute(103, u"ai0");
    const auto& lines = description.getLines();
    ASSERT_EQ(lines.size(), 8u);
    for (u32 i = 0; i < 8; i += 2) {
        EXPECT_EQ(lines[i].key, 43u);
        EXPECT_EQ(std::get<tPropertyIDReportable>(lines[i].value).attributeID, static_cast<i32>(100 + i / 2));
        EXPECT_EQ(lines[i + 1].key, 25u);
    }
    EXPECT_EQ(std::get<tEnumPropertyReportable>(lines[1].value).value, -5);
    EXPECT_EQ(std::get<u32>(lines[3].value), 5u);
    EXPECT_EQ(std::get<double>(lines[5].value), 0.5);
    EXPECT_EQ(description.getStatus().code, 0);
}

// The broker
TEST(Status, tellsPeopleWhatIsWrong)
{
    tStatus2 status, scratch;
    EXPECT_EQ(nSimulation::toText(status), "0");
    status.code = -200474;
    // A bare code has no source or description, so the text is the number alone.
    EXPECT_EQ(nSimulation::toText(status), "-200474");

    tStatus2Description description;
    description.addReportItem(43, tPropertyIDReportable{4935}, scratch);
    description.addReportItem(83, tEnumPropertyReportable{4935, 10388}, scratch);
    description.addNewLine(scratch);
    description.addReportItem(0, std::u16string(u"Dev1/ai0"), scratch);
    description.addReportItem(19, std::vector<double>{0.5, 2}, scratch);
    description.addReportItem(42, std::vector<std::u16string>{u"ai0", u"APFI0"}, scratch);
    // No label is known for 999, so the key itself is printed rather than the item being dropped.
    description.addReportItem(999, 7u, scratch);
    // Cleared first, because the earlier -200474 would otherwise keep its place.
    status.clear().setCodeWithDescription(-200077, &description, "qvujrp", "source/somewhere", 12);
    EXPECT_EQ(nSimulation::toText(status),
              "-200077 from source/somewhere, line 12: attribute 4935, value 10388, channel Dev1/ai0, "
              "allowed 0.5 2, valid names ai0 APFI0, item 999 7");
}

// The virtual base rules out a static_cast from tObject down to this class, so getting from a
// created object to iNamed takes a lookup at run time.
class iNamed : public virtual tObject {
public:
    QV_CLASS_ID(iNamed, tObject)
};
class tThing final : public iNamed {
public:
    QV_OBJECT(tThing, iNamed)
};

TEST(Broker, createsRegisteredClasses)
{
    using nQVBRQ100::tClassImplementation;
    const auto create = [](i32&) -> tObject* { return new tThing; };
    const auto destroy = [](tObject* object, i32&) { delete object; };
    tStatus2 status;
    {
        const tClassImplementation thing("nTest::tThing", create, destroy, &tThing::___classID);
        {
            // A second registration under the same name must change nothing, neither while it
            // exists nor when it ends. If it won, the creation below would meet its null
            // functions.
            const tClassImplementation ignored("nTest::tThing", nullptr, nullptr, &tObject::___classID);
        }

        tObject* object = tClass::forName("nTest::tThing", status.code).newInstance(status.code);
        ASSERT_NE(object, nullptr);
        // Goes back through the object's class, so that the destroy function registered with it
        // does the deleting.
        object->getClass(status.code).deleteInstance(object, status.code);
        EXPECT_NE(createAs<iNamed>("nTest::tThing", status), nullptr);
        EXPECT_EQ(status.code, 0);
    }
    // The registration ended with the block, so the same name now yields null and -50004.
    EXPECT_EQ(createAs<iNamed>("nTest::tThing", status), nullptr);
    EXPECT_EQ(status.code, -50004);
    // Lets the next check prove its own error instead of finding this one.
    status.clear();
    EXPECT_EQ(tThing::staticGetClass(status.code).newInstance(status.code), nullptr);
    EXPECT_EQ(status.code, -50004);
}

TEST(Broker, printsIdentifiers)
{
    constexpr tGUID guid{{0xD516205E, 0x38032FE4, 0xEF8B5B11, 0x965D8728}};
    // The first word prints as it is, the second with its low half in front: 38032FE4 becomes
    // 2fe4-3803. The last two go byte by byte from the lowest, so EF8B5B11 becomes 115b-8bef.
    EXPECT_EQ(guid.toString(), "d516205e-2fe4-3803-115b-8bef28875d96");
}
}
