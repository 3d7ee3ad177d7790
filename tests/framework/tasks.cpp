// A task: what it asks of a module's experts and supervisors, and in which order.
#include "platform/qvbevfp/tTask.h"

#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvbevfp/userAttributes.h"
#include "platform/qvkwalp/statusText.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "tests/framework/tFakeModule.h"

#include <gtest/gtest.h>

using namespace nFakeModule;

namespace {
// Gives each test a fresh task on a simulated board with an accessory. The fake module logs the
// calls it receives and the tests compare that log as text, which pins both the steps and their
// order.
class Tasks : public testing::Test {
protected:
    // The device list, the device name, failingCall and the log live outside the fixture and
    // outlast a test, so they are set up or emptied here before the first step.
    Tasks()
    {
        for (const tGUID& guid : {kBoard, kAccessory}) {
            const auto entry = std::make_shared<tHolqObject>();
            entry->guid = guid;
            nSimulation::getHolqStore()->lists[kHolqMembers].push_back(entry);
        }
        // The accessory gets no name here; the tests reach it through the board's channel
        // Dev1/ai1.
        nSimulation::setDeviceName(kBoard, u"Dev1");
        failingCall.clear();
        takeCalls();
    }
    // The body runs before the member task is destroyed, so the task's own teardown finds the
    // device list empty and the name gone.
    ~Tasks() override
    {
        nSimulation::setDeviceName(kBoard, {});
        nSimulation::getHolqStore()->lists[kHolqMembers].clear();
    }
    // What a call made the module do; its code comes first when it failed.
    std::string after(auto&& call)
    {
        // A fresh status keeps an earlier error from carrying over, and taking the log empties it,
        // so the text covers this call alone. An error without calls reads "-50256: ", a success
        // without calls is the empty string.
        tStatus2 status;
        call(status);
        return (status.code ? std::to_string(status.code) + ": " : "") + takeCalls();
    }
    std::string afterCreating(const char16_t* names)
    {
        std::vector<tWString> created;
        return after([&](tStatus2& status) {
            task.createChannels(names, nQVBEVA100::kAnalogInputChannel, created, status);
        });
    }
    std::string afterCommit()
    {
        return after([&](tStatus2& status) { task.commit(status); });
    }
    std::string afterStart()
    {
        return after([&](tStatus2& status) { task.start(status); });
    }
    std::string afterStop()
    {
        return after([&](tStatus2& status) { task.stop(status); });
    }
    std::string afterUncommit()
    {
        return after([&](tStatus2& status) { task.uncommit(status); });
    }
    std::string afterVerify()
    {
        return after([&](tStatus2& status) { task.verify(status); });
    }
    void change()
    {
        // Makes the next commit or start verify again although no setting has changed. An error
        // would land in the scratch status, which no test looks at.
        dropped([&](tStatus2& scratch) { task.setNotVerified(scratch); });
    }

    nQVTEQ100::tTask task;
};

// The three stages for a task that uses the board alone. The blank at the end lets these constants
// be joined to longer logs.
constexpr char kVerification[] = "board.channels board.timing board.compile ";
// The number after "=" is the control code sent to a supervisor: 1 on commit, 2 on start, 3 on
// stop, 4 on uncommit. The digit after "reserve" rises with a new verification, not with a new
// reservation: uncommit and start without a change reserve with 1 again.
constexpr char kDeployment[] = "engine.reserve1 buffer.reserve1 engine=1 buffer=1 ";
// Takes kDeployment back in reverse order, the buffer before the engine, and cancels both before
// it releases either.
constexpr char kTakeDown[] = "buffer.cancel engine.cancel buffer.release engine.release ";
}

TEST_F(Tasks, createTheExpertsOfAllDevicesThatAChannelPasses)
{
    EXPECT_EQ(afterCreating(u"Dev1/ai0"), "board.initialize board.create ");
    // ai1 lies behind the accessory, so its expert is initialized below the board's. The board's
    // expert exists since ai0 and is not initialized a second time.
    EXPECT_EQ(afterCreating(u"Dev1/ai1"), "accessory.initializeBelowParent board.child board.create ");
    EXPECT_EQ(afterCreating(u" dev1/AI2:3"), "board.create board.create ");
    // A stage passes through the experts of both devices before the next stage begins.
    EXPECT_EQ(afterVerify(),
              "board.channels accessory.channels board.timing board.compile accessory.compile ");
    // Index 2 counts over the three calls above: ai0, ai1, then ai2. The name comes back in the
    // device's spelling, not as the " dev1/AI2" that was asked for.
    EXPECT_EQ(task.getChannelName(2), u"Dev1/ai2");
}

TEST_F(Tasks, keepNothingOfChannelsThatCannotAllBeCreated)
{
    // ai0 is created before ai9 turns out to be missing, so it is disabled again. The board's
    // expert then has no channel left and is ended as well.
    EXPECT_EQ(afterCreating(u"Dev1/ai0, Dev1/ai9"),
              "-200170: board.initialize board.create board.disable board.end ");
    EXPECT_EQ(afterVerify(), "-213705: ") << "no channels";
    EXPECT_EQ(afterCreating(u"Dev1/ai0"), "board.initialize board.create ");
    // ai2 is new but ai0 is a duplicate, so ai2 is taken back. There is no board.end this time,
    // because the expert still serves the ai0 of the call before.
    EXPECT_EQ(afterCreating(u"Dev1/ai2, Dev1/ai0"), "-200371: board.create board.disable ");
    // An expert whose initialization fails is still ended, but there is no channel to disable.
    failingCall = "accessory.initializeBelowParent";
    EXPECT_EQ(afterCreating(u"Dev1/ai1"), "-999: accessory.initializeBelowParent accessory.end ");
    EXPECT_EQ(afterCreating(u"Other/ai1"), "-50300: ");
    EXPECT_EQ(afterCreating(u"Dev1/ai3:x"), "-200170: ");
    // After all these failures the task holds exactly ai0, so it verifies without the accessory
    // and starts normally.
    EXPECT_EQ(afterStart(), std::string(kVerification) + kDeployment + "buffer=2 engine=2 ");
}

TEST_F(Tasks, nameTheChannelThatCannotBeCreated)
{
    // An entry without a device is reported by itself. A range without an end spoils the splitting
    // of the list, so there the whole text is reported.
    constexpr struct {
        const char16_t* names;
        const char* report;
    } kCases[] = {{u"Dev1/ai0, ai2, Dev1/ai3", "-50300: physical channel ai2"},
                  {u"Dev1/ai0, Dev1/ai1:", "-200170: physical channel Dev1/ai0, Dev1/ai1:"}};
    for (const auto& [names, report] : kCases) {
        tStatus2 status;
        std::vector<tWString> created;
        task.createChannels(names, nQVBEVA100::kAnalogInputChannel, created, status);
        EXPECT_EQ(nSimulation::toText(status), report);
    }
}

TEST_F(Tasks, goThroughTheirLifeAsOftenAsWanted)
{
    afterCreating(u"Dev1/ai0");
    // The commit verifies first, since nobody has done so yet, and then deploys.
    EXPECT_EQ(afterCommit(), std::string(kVerification) + kDeployment);
    EXPECT_EQ(afterCommit(), "");
    for (int run = 0; run < 2; ++run) {
        // A committed task needs just the start codes. The buffer hears of the start before the
        // engine, and of the stop after it.
        EXPECT_EQ(afterStart(), "buffer=2 engine=2 ");
        EXPECT_EQ(afterStart(), "-50256: ") << "it runs already";
        EXPECT_EQ(afterStop(), "engine=3 buffer=3 ");
        EXPECT_EQ(afterStop(), "");
    }
    EXPECT_EQ(afterUncommit(), std::string("buffer=4 engine=4 ") + kTakeDown);
    EXPECT_EQ(afterUncommit(), "");
    // The start commits by itself. The settings are unchanged since the first verification, so
    // that is not repeated.
    EXPECT_EQ(afterStart(), std::string(kDeployment) + "buffer=2 engine=2 ");
    // Uncommitting a running task stops it first, hence the codes 3 before the codes 4.
    EXPECT_EQ(afterUncommit(), std::string("engine=3 buffer=3 buffer=4 engine=4 ") + kTakeDown);
}

// Experts may ask supervisors while they compile, so these stay up until the new settings take their place.
TEST_F(Tasks, takeChangesOverWithTheNextCommit)
{
    afterCreating(u"Dev1/ai0");
    afterStart();
    change();
    EXPECT_EQ(afterCommit(), kVerification) << "a running task goes on";
    EXPECT_EQ(afterStop(), "engine=3 buffer=3 ");
    // The commit above has only verified. The start takes the old deployment down and reserves
    // anew, now with 2 because the settings were compiled a second time.
    EXPECT_EQ(afterStart(), std::string("buffer=4 engine=4 ") + kTakeDown +
                                "engine.reserve2 buffer.reserve2 engine=1 buffer=1 buffer=2 engine=2 ");
    afterStop();
    change();
    failingCall = "board.compile";
    // board.compile is the last stage, so the log looks complete despite the error. No take-down
    // follows: the failure comes before the old deployment is touched.
    EXPECT_EQ(afterStart(), std::string("-999: ") + kVerification);
    // A failed verification does not count, so it begins again with the first stage. failingCall
    // strikes once, which is why this attempt succeeds.
    EXPECT_EQ(afterVerify(), kVerification);
    EXPECT_EQ(afterVerify(), "");
}

TEST_F(Tasks, leaveNothingCommittedWhenAStepFails)
{
    // The calls run up to the failing one and then go backwards. If reserving fails, the
    // supervisors are released without a cancel; once both are reserved, they are cancelled too. A
    // failure of engine=2 undoes the commit as well, without sending codes 3 or 4.
    const struct {
        const char* failing;
        std::string calls;
    } cases[] = {
        {"buffer.reserve1", "engine.reserve1 buffer.reserve1 buffer.release engine.release "},
        {"engine=1", std::string("engine.reserve1 buffer.reserve1 engine=1 ") + kTakeDown},
        {"buffer=1", kDeployment + std::string(kTakeDown)},
        {"engine=2", kDeployment + std::string("buffer=2 engine=2 ") + kTakeDown},
    };
    afterCreating(u"Dev1/ai0");
    // Verified beforehand, so that the expected logs begin with the deployment.
    afterVerify();
    for (const auto& [failing, calls] : cases) {
        SCOPED_TRACE(failing);
        failingCall = failing;
        EXPECT_EQ(afterStart(), "-999: " + calls);
        // The failed start has cleaned up already; neither call may find anything left to do.
        EXPECT_EQ(afterStop() + afterUncommit(), "");
    }
    EXPECT_EQ(afterStart(), std::string(kDeployment) + "buffer=2 engine=2 ");
    failingCall = "engine=3";
    // An error while stopping is reported, yet the buffer still gets its code. The uncommit below
    // likewise goes through to the last release.
    EXPECT_EQ(afterStop(), "-999: engine=3 buffer=3 ");
    failingCall = "buffer=4";
    EXPECT_EQ(afterUncommit(), std::string("-999: buffer=4 engine=4 ") + kTakeDown);
}

TEST_F(Tasks, giveTheBufferTheSizeOfWhatIsWrittenFirst)
{
    afterCreating(u"Dev1/ai0, Dev1/ai2");
    tStatus2 status;
    auto* const size =
        castToAttribute<tAttribute<u32>>(task.getDeviceAttribute(nQVBEVA100::kOutputBufferSize, status));
    // The cast gives null when the attribute is of another type, and the pointer is used from here
    // on.
    ASSERT_NE(size, nullptr);
    const double volts[] = {1, -2, 3.14, 4, 5, 6};
    double answer[6] = {};
    EXPECT_EQ(task.read(answer, 1, 0, status), 0u);
    EXPECT_EQ(status.code, -200475) << "not committed";
    status.clear();
    // Three samples for each of two channels, six values in all. The size becomes 3, the samples
    // per channel, and not 6.
    EXPECT_EQ(task.writeScaled(volts, 3, 0, status), 3u);
    EXPECT_EQ(size->getCoercedValue(status), 3u);
    EXPECT_EQ(size->getState(), kSetByExpert);
    EXPECT_EQ(task.readScaled(answer, 3, 0, status), 3u);
    EXPECT_EQ(status.code, 0);
    // 3.14 comes back as 3.1: the values went through the coarser steps of the fake board instead
    // of being copied.
    const double rounded[] = {1, -2, 3.1, 4, 5, 6};
    for (u32 i = 0; i < 6; ++i) EXPECT_DOUBLE_EQ(answer[i], rounded[i]);

    size->setValue(kSetByUser, 7, status);
    change();
    // Without the user's 7 this write would have set the size to 2.
    EXPECT_EQ(task.writeScaled(volts, 2, 0, status), 2u);
    EXPECT_EQ(size->getCoercedValue(status), 7u) << "the user knows better";
}

TEST_F(Tasks, refuseAttributesUntilTheyHaveChannels)
{
    using namespace nQVTEQ100;
    EXPECT_EQ(after([&](tStatus2& status) { setTiming(task, 1, 1.0, status); }), "-213705: ");
    EXPECT_EQ(after([&](tStatus2& status) { setDevice(task, 1, 1.0, status); }), "-213705: ");
    EXPECT_EQ(after([&](tStatus2& status) { setChannels(task, 1, 1.0, {}, status); }), "-213705: ");
}

TEST_F(Tasks, answerAttributesByTheirPlace)
{
    using namespace nQVWOLT100;
    afterCreating(u"Dev1/ai0:2");
    std::vector<iAttribute*> found;
    std::vector<iAttributeTransaction*> transactions;
    tStatus2 status;
    // An empty list of names stands for all channels of the task, here three on two devices.
    getChannelAttributeList(&task, kGain, {}, found, transactions, status);
    EXPECT_EQ(found.size(), 3u);
    EXPECT_EQ(transactions.size(), 3u);
    // The results replace what the vectors held, so the count is 1 and not 4.
    getChannelAttributeList(&task, kGain, {u"dev1/ai1"}, found, transactions, status);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0], task.getChannel(u"Dev1/ai1", status)->queryChannelAttributePtr(kGain, status));
    getTimingAttributePtrList(&task, {}, kTimingWord, found, status);
    EXPECT_EQ(found.size(), 1u);
    EXPECT_EQ(status.code, 0);

    tWString context;
    getChannelAttributeErrorContext(&task, kGain, {}, 2, context, status);
    EXPECT_EQ(context, u"Dev1/ai2");
    getChannelAttributeList(&task, 999, {}, found, transactions, status);
    EXPECT_EQ(status.code, -200452);
    // ai3 exists on the board, but this task has not created it, so its name is refused.
    getChannelAttributeList(&task, kGain, {u"Dev1/ai3"}, found, transactions, status.clear());
    EXPECT_EQ(status.code, -200170);
}

// Between verification and commit there is nobody to hear a control code; that is no error.
TEST_F(Tasks, sendControlCodesOnlyToWhatIsDeployed)
{
    afterCreating(u"Dev1/ai0");
    tStatus2 status;
    nQVDOSK100::tFixedSizeControlParameterBlock answer(4);
    // The 5 is a marker: with nobody to answer, the block must come back unchanged.
    answer.writeU32(5, status);
    // Allocated here and given to no supervisor. The test relies on rising IDs: the one before it,
    // unknown - 1, belongs to the buffer.
    const u32 unknown = task.allocateRuntimeID(status);
    EXPECT_EQ(after([&](tStatus2& code) { task.control({unknown, 1}, nullptr, &answer, code); }), "");
    EXPECT_EQ(answer.readU32(status), 5u);
    EXPECT_EQ(task.isDeployed(status), 0u);
    task.start(status);
    EXPECT_EQ(task.isDeployed(status) && task.isRunning(status), 1u);
    takeCalls();
    EXPECT_EQ(after([&](tStatus2& code) { task.control({unknown, 1}, nullptr, nullptr, code); }), "");
    EXPECT_EQ(after([&](tStatus2& code) {
                  task.control({unknown - 1, 77}, nullptr, nullptr, code);
              }),
              "buffer=77 ");
}

TEST_F(Tasks, findChannelsByEachOfTheirNames)
{
    using namespace nQVSOLVCF100;
    tStatus2 status;
    tSOLVConfiguration* const configuration = tSOLVConfiguration::initialize(IholqObjectEZPtr(), status);
    tDeviceConfiguration& known = *configuration->getDeviceConfiguration();
    std::vector<tPhysicalChannelMapping> found;
    // "LAST" is a second name of ai3, and the answer carries the channel's real name.
    known.getDeviceChain(kBoard, u"LAST", found, status);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].channelNames, std::vector<tWString>{u"ai3"});
    known.getDeviceChain(kBoard, u"port0", found, status);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].expertClassName, "test::tBoardExpert") << "that of its lines";
    EXPECT_EQ(found[0].channelNames, std::vector<tWString>{u"port0"});
    // Asked for its components, port0 is broken down into its two channels, whereas the device
    // chain above keeps it whole.
    known.getComponentList(kBoard, u"port0", found, status);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].channelNames, (std::vector<tWString>{u"ai2", u"ai3"}));
    // An unknown name empties the list of the previous call and is no error.
    known.getComponentList(kBoard, u"port7", found, status);
    EXPECT_TRUE(found.empty());
    EXPECT_EQ(status.code, 0);
    configuration->finalize(status);
}

TEST(TaskNames, areListsWithRanges)
{
    // Just the number at the end of a name runs, downwards too; the 0 of port0 stays. The end of a
    // range may repeat the device or leave it out, and blank entries vanish.
    const struct {
        const char16_t* text;
        std::vector<tWString> names;
    } cases[] = {
        {u"ai0:2, ai5", {u"ai0", u"ai1", u"ai2", u"ai5"}},
        {u"Dev1/ai2:0", {u"Dev1/ai2", u"Dev1/ai1", u"Dev1/ai0"}},
        {u"Dev1/ai0:Dev1/ai1", {u"Dev1/ai0", u"Dev1/ai1"}},
        {u"Dev1/port0/line3:4", {u"Dev1/port0/line3", u"Dev1/port0/line4"}},
        {u" , ", {}},
    };
    for (const auto& [text, names] : cases) {
        tStatus2 status;
        std::vector<tWString> found;
        nQVWOLT100::parseColonSyntaxStringToVectorW(text, found, status);
        EXPECT_EQ(found, names);
        EXPECT_EQ(status.code, 0);
    }
}
