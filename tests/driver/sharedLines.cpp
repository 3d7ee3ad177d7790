// Lines of a board that several tasks and routes want.
#include "tests/driver/tDriverBench.h"

#include "platform/qvfawp/tImmedDigSup.h"
#include "platform/qvkwalp/reportKeys.h"
#include "platform/qvkwalp/tStatus2Description.h"
#include "platform/qvvoskp/iRuntime.h"
#include "platform/qvvoskp/tEnvironmentID.h"
#include "source/qvtarvr/dravik/tDravikLineFilterSupervisor.h"

using namespace nQVDOSK110;
using enum nQVKWAL100::tReportKey;
using nQVFAW110::tImmedDigSettings;
using nQVUJR100::tDravikLineFilterSettings;
using nQVWEV210::tPoolOfRoutingPools;

namespace {
// A task with one supervisor. Each step answers its code and leaves the status for a closer look.
class tLineTask {
public:
    // Writes the task's own ID into the caller's settings before they are added. An error from
    // applying them stays in the status, where a test can read it without deploying.
    tLineTask(const std::string& className, tPrimitiveSettings& settings)
    {
        settings.runtimePrimitiveID = id;
        changes->addSpecification(settings, className, {}, status);
        runtime->applyChangeList(changes, status);
    }
    // A status of its own keeps earlier failures of the task out of the cleaning up. The runtime
    // goes before the change list that was applied to it.
    ~tLineTask()
    {
        tStatus2 scratch;
        tRuntimeFactory::destroyRuntime(runtime, scratch);
        tRuntimeSpecificationChangeListFactory::destroyChangeList(changes, scratch);
    }
    i32 change(tPrimitiveSettings& settings)
    {
        status.clear();
        settings.runtimePrimitiveID = id;
        // The list still holds the specification added by the constructor, or an earlier update.
        // Without clearing, it would be applied a second time along with the new settings.
        changes->clear(status);
        changes->updateSpecification(settings, {}, 0, status);
        runtime->applyChangeList(changes, status);
        return status.code;
    }
    // Both steps report to the same status, so the code returned covers initializing as well as
    // deploying.
    i32 deploy()
    {
        status.clear();
        runtime->initializeRuntime(status);
        runtime->deployRuntime(status);
        return status.code;
    }
    i32 control(u32 code)
    {
        status.clear();
        runtime->control({id, code}, nullptr, nullptr, status);
        return status.code;
    }
    i32 undeploy()
    {
        status.clear();
        runtime->undeployRuntime(status);
        return status.code;
    }

    template <class T> T getReported(u32 key) const // T() when the status does not say it
    {
        const auto* description = dynamic_cast<nQVKWAL100::tStatus2Description*>(status.getDescription());
        // A line counts only if its key matches and its value has the type asked for; the first
        // such line wins. A matching key with a value of another type is passed over as if it were
        // not there.
        if (description)
            for (const auto& line : description->getLines())
                if (line.key == key && std::get_if<T>(&line.value)) return std::get<T>(line.value);
        return {};
    }

    // Must stay the first member: the initializers of the runtime, the change list and the ID
    // below all report to it, and members are initialized in the order they are declared.
    tStatus2 status;

private:
    iRuntime* runtime = tRuntimeFactory::createRuntime("", status);
    iRuntimeSpecificationChangeList* changes =
        tRuntimeSpecificationChangeListFactory::createChangeList(status);
    const u32 id = runtime->allocateHandle(status);
};

constexpr u32 kOutput = 1;

struct DigitalLines : testing::Test {
    i32 takeTerminal(const char16_t* name)
    {
        tStatus2 status;
        tPoolOfRoutingPools::reserveTerminal(name, bench.guid, status);
        return status.code;
    }
    // Finds out by trying: it takes the terminal and gives it straight back if that worked, so the
    // answer changes nothing. Any failure to take it counts as not free.
    bool isFree(const char16_t* name)
    {
        tStatus2 status;
        const bool taken = takeTerminal(name) < 0;
        if (!taken) tPoolOfRoutingPools::releaseTerminal(name, bench.guid, status);
        return !taken;
    }
    // Bit n of the mask is output n of port 1, whose terminal is PFI(6+n). A mask of 0x3 therefore
    // stands for PFI6 and PFI7, and 0x7 adds PFI8.
    tImmedDigSettings makeOutputs(u32 lines)
    {
        tImmedDigSettings settings;
        settings.identifier = tGeneralIdentifier(bench.guid, "ImmedDigPrim", 1);
        settings.lineMode = kOutput;
        settings.lineMask = settings.enabledLines = lines;
        return settings;
    }

    tDriverBench bench{kModelQ316};
    // Declared after the bench, because it loads the bench's board while the fixture is being
    // built. Each test checks the code first.
    const i32 loaded = bench.load();
};
}

TEST_F(DigitalLines, keepRoutesFromTheirTerminals)
{
    ASSERT_EQ(loaded, 0);
    tImmedDigSettings settings = makeOutputs(0x3);
    tLineTask task("nQVUJR100::tDravik37PinDigSupervisor", settings);
    ASSERT_EQ(task.deploy(), 0);
    EXPECT_FALSE(isFree(u"PFI6"));
    EXPECT_FALSE(isFree(u"PFI7"));
    EXPECT_TRUE(isFree(u"PFI0"));
    EXPECT_EQ(task.control(nQVDOSK100::kCommit), 0);
    // This supervisor has no such request and answers with the code for unknown ones, while a
    // commit is accepted.
    EXPECT_EQ(task.control(nQVDOSK100::kUncommit), -50256);

    // New settings while it runs do not make it give back what is somebody else's.
    settings = makeOutputs(0x7);
    // The new mask is accepted, but PFI8 is not reserved for the running task, so the test can
    // take it next. Undeploying must then release the two terminals taken at deployment and not go
    // by the newer mask, which would also free PFI8.
    EXPECT_EQ(task.change(settings), 0);
    EXPECT_EQ(takeTerminal(u"PFI8"), 0);
    EXPECT_EQ(task.undeploy(), 0);
    EXPECT_TRUE(isFree(u"PFI6"));
    EXPECT_TRUE(isFree(u"PFI7"));
    EXPECT_FALSE(isFree(u"PFI8"));
}

TEST_F(DigitalLines, areReservedAllOrNone)
{
    ASSERT_EQ(loaded, 0);
    tImmedDigSettings settings = makeOutputs(0xF);
    tLineTask task("nQVUJR100::tDravik37PinDigSupervisor", settings);
    // With PFI8 gone, a task that wants PFI6 to PFI9 fails partway. The PFI6 it could have had
    // must be free again afterwards, and so must the primitive, while PFI8 stays with its holder.
    ASSERT_EQ(takeTerminal(u"PFI8"), 0);
    EXPECT_EQ(task.deploy(), -200022);
    EXPECT_EQ(task.getReported<std::u16string>(kLineItem), u"PFI8");
    EXPECT_EQ(task.getReported<tGUID>(kDeviceItem), bench.guid);
    EXPECT_TRUE(isFree(u"PFI6"));
    EXPECT_FALSE(isFree(u"PFI8")) << "it was not the task's";
    EXPECT_EQ(bench.reserve("ImmedDigPrim", 1), 0) << "the lines are free, too";
    bench.release("ImmedDigPrim", 1);

    // Bit 4 would be a fifth output and the port has four, so the task is refused when it is
    // deployed and not when it is created.
    tImmedDigSettings tooWide = makeOutputs(0x10);
    tLineTask other("nQVUJR100::tDravik37PinDigSupervisor", tooWide);
    EXPECT_EQ(other.deploy(), -50150) << "four outputs";
}

TEST(LineFilters, areSharedByTasksThatAgree)
{
    constexpr u32 kPFI = 0, kKLAV = 1, kSmall = 1, kMedium = 2, kLarge = 3, kPFIFilter = 0xB0;
    constexpr char kSupervisor[] = "nQVUJR100::tDravikLineFilterSupervisor";
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    // Builds settings that all name the same filter primitive, so the tasks below meet over one
    // set of lines. Each request gives a line, a filter and the kind of line.
    const auto want = [&](std::vector<nQVUJR100::tLineFilterEntry> requests) {
        tDravikLineFilterSettings settings;
        settings.identifier = tGeneralIdentifier(bench.guid, "tDravikLineFilterPrimitive", 0);
        settings.requests = std::move(requests);
        return settings;
    };

    auto ofA = want({{3, kLarge, kPFI}, {3, kSmall, kPFI}, {7, kMedium, kKLAV}}); // the last one counts
    auto ofB = want({{3, kSmall, kPFI}, {5, kMedium, kPFI}});
    auto ofC = want({{6, kLarge, kPFI}, {3, kMedium, kPFI}});
    tLineTask a(kSupervisor, ofA), b(kSupervisor, ofB), c(kSupervisor, ofC);
    EXPECT_EQ(a.deploy(), 0);
    EXPECT_EQ(b.deploy(), 0);
    EXPECT_EQ(c.deploy(), -200645);
    EXPECT_EQ(c.getReported<tGUID>(kDeviceItem), bench.guid);
    EXPECT_EQ(c.getReported<std::u16string>(kLineItem), u"PFI3");
    EXPECT_EQ(c.getReported<std::u16string>(kRejectedItem), u"Medium Filter");
    EXPECT_EQ(c.getReported<std::u16string>(kOtherFilterItem), u"Small Filter");
    EXPECT_EQ(bench.control(tDriver::kReserveBoard), -50103);

    EXPECT_EQ(b.control(nQVDOSK100::kCommit), 0);
    EXPECT_EQ(bench.board.lastWrite(kPFIFilter), kSmall << 6 | kMedium << 10);

    auto changed = want({{3, kLarge, kPFI}});
    // Changing the settings of a running task succeeds, and so does its commit, but the
    // reservation from its deployment stands. The register keeps the small filter that both tasks
    // agreed on.
    EXPECT_EQ(a.change(changed), 0);
    EXPECT_EQ(a.control(nQVDOSK100::kCommit), 0);
    EXPECT_EQ(bench.board.lastWrite(kPFIFilter), kSmall << 6 | kMedium << 10) << "nobody has agreed";

    EXPECT_EQ(a.undeploy(), 0);
    // A shared line becomes free with its last user: one task has gone and the other still holds
    // the small filter, so medium is refused until that one is undeployed too.
    EXPECT_EQ(c.deploy(), -200645) << "B still uses the line";
    EXPECT_EQ(b.undeploy(), 0);
    EXPECT_EQ(c.deploy(), 0);
    EXPECT_EQ(c.undeploy(), 0);
    // With every task undeployed no line is held any longer, so the whole board can be reserved,
    // which was refused while the tasks were running.
    EXPECT_EQ(bench.control(tDriver::kReserveBoard), 0);

    for (const nQVUJR100::tLineFilterEntry& missing :
         {nQVUJR100::tLineFilterEntry{16, kSmall, kPFI}, {8, kSmall, kKLAV}}) {
        auto settings = want({missing});
        // Line numbers past the end are refused as soon as the settings are applied, so the status
        // is read right after construction, without deploying.
        EXPECT_EQ(tLineTask(kSupervisor, settings).status.code, -50150);
    }
}

TEST(LineFilters, thatTheBoardRefusesHurtOneTaskOnly)
{
    constexpr u32 kPFI = 0, kSmall = 1, kNone = 9, kPFIFilter = 0xB0;
    constexpr char kSupervisor[] = "nQVUJR100::tDravikLineFilterSupervisor";
    tDriverBench bench(kModelQ318);
    ASSERT_EQ(bench.load(), 0);
    tDravikLineFilterSettings wrong, right;
    wrong.identifier = right.identifier = tGeneralIdentifier(bench.guid, "tDravikLineFilterPrimitive", 0);
    // This filter value passes the deployment and is turned down only at the commit, which is the
    // step under test.
    wrong.requests = {{3, kNone, kPFI}, {4, kNone, kPFI}};
    right.requests = {{5, kSmall, kPFI}};
    tLineTask refused(kSupervisor, wrong), other(kSupervisor, right);
    EXPECT_EQ(refused.deploy(), 0);
    EXPECT_EQ(other.deploy(), 0);
    // The second attempt shows that the failure repeats for the task that caused it, and that the
    // other task can still commit after it.
    for (u32 attempt = 0; attempt < 2; ++attempt) {
        EXPECT_EQ(other.control(nQVDOSK100::kCommit), 0);
        EXPECT_EQ(refused.control(nQVDOSK100::kCommit), -50005);
    }
    EXPECT_EQ(refused.undeploy(), 0);
    EXPECT_EQ(other.control(nQVDOSK100::kCommit), 0);
    EXPECT_EQ(bench.board.lastWrite(kPFIFilter), kSmall << 10);
}

// The second call is refused with -50150 although it brings the very same settings: a supervisor
// can be initialized once and is not meant to be used again for another task.
TEST(LineFilters, bindTheirSupervisorToOneTask)
{
    const tDravikLineFilterSettings settings;
    nQVUJR100::tDravikLineFilterSupervisor supervisor;
    tStatus2 status;
    supervisor.initialize(settings, nullptr, status);
    EXPECT_EQ(status.code, 0);
    supervisor.initialize(settings, nullptr, status);
    EXPECT_EQ(status.code, -50150);
    EXPECT_EQ(status.getLine(), 65u);
}
