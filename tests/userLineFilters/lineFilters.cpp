// Filters on the lines from which counters take their signals, as the counter library asks for them.
#include "includes/qvhavr/createAs.h"
#include "platform/qvbevfp/tItemList.h"
#include "platform/qvytrrp/iFilterLineManager.h"
#include "source/qvtarvr/dravik/tDravikLineFilterSettings.h"
#include "source/qvtarvx/frameworkObjects.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tUserTask.h"

using namespace nQVUJR100;

namespace {
constexpr double kSmallWidth = 1.25e-7, kMediumWidth = 6.425e-6, kLargeWidth = 0.00256;
constexpr u32 kPFIFilters = 0xB0; // register: 2 bits a line

// A task whose counter needs filters. Its channel is a line that no other of these tasks uses.
struct tCounterTask : tUserTask {
    // The channel name takes a single digit, so line has to be 0 to 9.
    explicit tCounterTask(u32 line)
        : tUserTask(u"Dev1/port0/line" + std::u16string(1, static_cast<char16_t>(u'0' + line)),
                    nQVBEVA100::kDigitalInputChannel)
    {
        filters->initialize(kDevice, 1, &task, terminals.get(), status);
        EXPECT_EQ(status.code, 0) << report();
    }

    // The width has a default in any case, but it counts as set by the user only when pulseWidth
    // is given; this is how the rows without a width reach their own error. The attributes are
    // locals and gone after the call, so the request cannot rely on their addresses later.
    i32 want(const tWString& terminal, std::optional<double> pulseWidth, u32 enabled = 1)
    {
        status.clear();
        tTextAttribute name(1);
        tAttribute<u32> enable(2), unsupported(4);
        tAttribute<double> width(3);
        name.setDefaultValue(terminal, status);
        enable.setDefaultValue(enabled, status);
        unsupported.setDefaultValue(0, status);
        width.setDefaultValue(0.0, status);
        if (pulseWidth) width.setValue(nQVJUV200::kSetByUser, *pulseWidth, status);
        filters->requestLineFilter(&name, &enable, &width, &unsupported, status);
        return status.code;
    }
    // A conflict with other tasks ends this at the first step, before the task is committed anew.
    // Otherwise the control operations are collected after the commit and carried out through the
    // task.
    i32 commitFilters()
    {
        status.clear();
        filters->commitFilterSettings(status);
        if (status.code < 0 || uncommit() < 0 || commit() < 0) return status.code;
        nQVJUV200::tItemList<tControlOperation> operations;
        filters->addCommitControlOperations(operations, status);
        // One operation is expected however many lines have filters: the first task below asks for
        // two.
        EXPECT_EQ(operations.items.size(), 1u);
        for (const tControlOperation& each : operations.items) task.control(each, nullptr, nullptr, status);
        return status.code;
    }
    std::optional<std::pair<u32, u32>> findLine(const tWString& terminal)
    {
        u32 line = 0, kind = 0;
        if (!filters->getFilterLine(terminal, line, kind, status)) return std::nullopt;
        return std::pair(line, kind);
    }

    // terminals stands before filters because the filters work with its raw pointer: members are
    // destroyed in reverse order, so it outlives them.
    nQVUJX100::tFrameworkObject<nQVWEV220::iTerminalUtilities> terminals =
        nQVUJX100::createTerminalUtilities(&task, status);
    std::unique_ptr<nQVYTRR100::iFilterLineManager> filters =
        createAs<nQVYTRR100::iFilterLineManager>("nQVUJX100::tDravikLineFilterExpert", status);
};

struct LineFilters : testing::Test {
    tDrivenBoard bench{kModelQ318};
    // PFI3 has bits 6 and 7, PFI15 bits 30 and 31. Without a write the filter counts as 0.
    u32 getFilter(u32 line) { return bench.board.lastWrite(kPFIFilters).value_or(0) >> 2 * line & 3; }
};

TEST_F(LineFilters, AreSharedByTasksThatAgree)
{
    tCounterTask first(0), second(1), third(2);
    // The line is named with its device here and without it by the other tasks; both names must
    // lead to the same filter.
    EXPECT_EQ(first.want(u"/Dev1/PFI3", kSmallWidth), 0) << first.report();
    EXPECT_EQ(first.want(u"PFI5", kLargeWidth), 0) << first.report();
    EXPECT_EQ(first.commitFilters(), 0) << first.report();
    EXPECT_EQ(getFilter(3), kSmallFilter);
    EXPECT_EQ(getFilter(5), kLargeFilter);

    EXPECT_EQ(second.want(u"PFI3", kSmallWidth), 0);
    EXPECT_EQ(second.want(u"PFI4", kMediumWidth), 0);
    EXPECT_EQ(second.commitFilters(), 0) << second.report();
    EXPECT_EQ(getFilter(4), kMediumFilter);

    // A request is compared with those of its own task; other tasks come into it at the commit.
    EXPECT_EQ(third.want(u"PFI3", kMediumWidth), 0) << "nobody knows yet";
    EXPECT_EQ(third.commitFilters(), -200645);
    EXPECT_EQ(first.uncommit(), 0);
    EXPECT_EQ(third.commitFilters(), -200645) << "the second still uses it";
    EXPECT_EQ(second.uncommit(), 0);
    // The third task does not ask again: its request has outlived two refused commits.
    EXPECT_EQ(third.commitFilters(), 0) << third.report();
    EXPECT_EQ(getFilter(3), kMediumFilter);
}

TEST_F(LineFilters, OfOneTaskChangeOnlyBetweenCommits)
{
    tCounterTask task(0);
    EXPECT_EQ(task.want(u"PFI3", kSmallWidth), 0);
    EXPECT_EQ(task.want(u"PFI3", kSmallWidth), 0) << "the same again";
    EXPECT_EQ(task.want(u"PFI3", kMediumWidth), -200774) << "its own inputs disagree";
    // PFI3 and KLAV3 share the number 3, so a line is known by its kind and number together.
    EXPECT_EQ(task.want(u"KLAV3", kMediumWidth), 0) << "another line of this number";
    EXPECT_EQ(task.commitFilters(), 0) << task.report();

    // After a commit the task may ask for another width, and the first new request replaces the
    // committed one. The next, which disagrees with it, is refused and leaves the medium width in
    // place.
    EXPECT_EQ(task.want(u"PFI3", kMediumWidth), 0);
    EXPECT_EQ(task.want(u"PFI3", kLargeWidth), -200645);
    EXPECT_EQ(task.commitFilters(), 0) << task.report();
    EXPECT_EQ(getFilter(3), kMediumFilter);
}

TEST_F(LineFilters, RefuseWhatTheBoardCannotFilter)
{
    struct tRow {
        const char16_t* terminal;
        std::optional<double> width;
        u32 enabled;
        i32 code;
    };
    // 1e-6 is none of the three widths, and PFI16 is one past the last line. A filter that is not
    // enabled is accepted even where none could exist.
    constexpr tRow kRows[] = {
        {u"PFI3", 1e-6, 1, -200077},         {u"PFI3", std::nullopt, 1, -200771},
        {u"PFI16", kSmallWidth, 1, -200772}, {u"ai/SampleClock", kSmallWidth, 1, -200772},
        {u"PFI16", kSmallWidth, 0, 0},       {u"PFI3", std::nullopt, 0, 0},
    };
    // One task serves all rows, so a refusal must not spoil the request that follows.
    tCounterTask task(0);
    for (const tRow& row : kRows) EXPECT_EQ(task.want(row.terminal, row.width, row.enabled), row.code);
}

TEST_F(LineFilters, KnowTheirLines)
{
    using tLine = std::optional<std::pair<u32, u32>>;
    // Empty braces mean that the name has no filter line. Case does not matter, PXI_Trig7 is
    // another name of KLAV7, and the numbers end at 15 for PFI and at 7 for the trigger lines.
    const std::pair<const char16_t*, tLine> kLines[] = {
        {u"PFI0", {{0, kPFILine}}},
        {u"/Dev1/pfi15", {{15, kPFILine}}},
        {u"PFI16", {}},
        {u"PFI", {}},
        {u"PFIx", {}},
        {u"KLAV7", {{7, kKLAVLine}}},
        {u"PXI_Trig7", {{7, kKLAVLine}}},
        {u"PXI_Trig8", {}},
        {u"PXI_Trig12", {}},
        {u"Ctr0Gate", {}},
        {u"", {}},
    };
    tCounterTask task(0);
    for (const auto& [terminal, line] : kLines) EXPECT_EQ(task.findLine(terminal), line);
}

// The framework also asks experts whose initialisation has failed.
TEST(LineFiltersWithoutABoard, RefuseToWork)
{
    tStatus2 status;
    const auto filters =
        createAs<nQVYTRR100::iFilterLineManager>("nQVUJX100::tDravikLineFilterExpert", status);
    filters->initialize(kDevice, 0, nullptr, nullptr, status);
    EXPECT_LT(status.code, 0);
    // The failed initialisation is wiped from the status, so that the code below is the commit's
    // own.
    status.clear();
    filters->commitFilterSettings(status);
    EXPECT_EQ(status.code, -50004);
}
}
