// Every kind of analog-input task, as the framework runs it: samples come out, and nothing is left behind.
#include "platform/qvvoskp/tResourcePool.h"
#include "tests/analogInputTasks/tTaskBench.h"

using namespace nQVDOSK100;
using nQVDOSK110::iRuntime;

namespace {
struct tTaskRow {
    const char* name;
    // A plain function pointer, so that each makeTask instance fits into one constexpr table.
    std::unique_ptr<tTestTask> (*make)(u32 scans, tStatus2& status);
    const char* transfer; // the resource that only this kind needs
};
// clang-format off
constexpr tTaskRow kTasks[] = {
    {"DMA",                      makeTask<tDMATask>,          nPrimitiveName::AI_DMATransfer},
    {"interrupts",               makeTask<tInterruptTask>,    nPrimitiveName::AIInterruptTransfer},
    {"immediate",                makeTask<tImmediateTask>,    nPrimitiveName::AIImmediateTransfer},
    {"immediate DMA",            makeTask<tImmediateDMATask>, nPrimitiveName::AIImmediateDMATransfer},
    {"sample clock, interrupts", makeTask<tClockTask<0>>,     nPrimitiveName::AI_WFNSCPrimitive},
    {"sample clock, polled",     makeTask<tClockTask<1>>,     nPrimitiveName::AI_WFNSCPrimitive},
};
// clang-format on

// Takes part in a task and fails at one step up; then every step down fails, too.
struct tSaboteur final : tPlainSupervisor {
    QV_OBJECT(tSaboteur, tPlainSupervisor)
    static constexpr i32 kFirst = -77777, kLater = -66666;
    // The first four are reached through the supervisor's own methods, the last three through
    // control codes that the test sends.
    static constexpr const char* kSteps[] = {"initialize", "link", "reserve", "link resource",
                                             "commit",     "arm",  "start"};
    // Static because the saboteur is created from its class name, and the test never holds the
    // object. Set it before the task is made.
    static inline std::string failing;
    static void reach(const char* step, tStatus2& status)
    {
        if (failing == step) status.code = kFirst;
    }
    // Overwrites whatever the status holds. The test still expects kFirst at the end, so errors on
    // the way down must not replace the one that began it.
    static void fall(tStatus2& status) { status.code = kLater; }

    void initialize(const iPrimitiveSettings&, iRuntimeFacade*, tStatus2& s) override
    {
        reach("initialize", s);
    }
    void link(iPrimitiveSupervisorMap*, tStatus2& s) override { reach("link", s); }
    void reserveResource(tStatus2& s) override { reach("reserve", s); }
    void linkResource(tStatus2& s) override { reach("link resource", s); }
    void control(u32 code, iControlParameterBlock*, iControlParameterBlock*, tStatus2& s) override
    {
        // Any code besides kCommit and kArm counts as the start.
        reach(code == kCommit ? "commit" : code == kArm ? "arm" : "start", s);
    }
    void commitCancel(tStatus2& s) override { fall(s); }
    void unlinkResource(tStatus2& s) override { fall(s); }
    void releaseResource(tStatus2& s) override { fall(s); }
    void unlink(tStatus2& s) override { fall(s); }
};
// Registers the class under the name that the test passes to add().
const tRegisteredClass<tSaboteur> kSaboteurClass{"tSaboteur"};

struct AnalogInputTasks : testing::TestWithParam<tTaskRow>, tTaskBench {
    std::unique_ptr<tTestTask> make(u32 scans)
    {
        auto task = GetParam().make(scans, status);
        task->addTransfer(status);
        return task;
    }
    void expectRun(tTestTask& task, u32 scans)
    {
        // Drops what an earlier run posted, so that its end can't be taken for the end of this
        // one.
        task.runtime->getSoftwareActionStream().reset();
        // Must be zero before the start, since the first sample of input 1 is expected to be 0.
        conversions = 0;
        task.start(status);
        EXPECT_EQ(status.code, 0);
        i16 expected = 0;
        // Two reads of unequal size show that the second goes on where the first stopped: 50 scans
        // are taken as 12 and 38.
        for (const u32 part : {scans / 4, scans - scans / 4}) {
            const std::vector<i16> samples = task.take(part, status);
            ASSERT_EQ(status.code, 0);
            ASSERT_EQ(samples.size(), 2 * part);
            // Samples are interleaved: even places hold the counting input 1, odd ones input 3.
            for (u32 i = 0; i < samples.size(); i += 2) {
                ASSERT_EQ(samples[i], expected++);
                ASSERT_EQ(samples[i + 1], kFourVolts);
            }
        }
    }
    void expectGoodTask()
    {
        const auto task = make(20);
        task->deploy(status);
        task->commit(status);
        expectRun(*task, 20);
        task->stop(status);
        task->uncommit(status);
        EXPECT_EQ(status.code, 0);
    }
};

TEST_P(AnalogInputTasks, RunTwiceInARowAndAgainAsNewTasks)
{
    // Two tasks, two deployments each and two runs per deployment: eight runs for every kind.
    for (u32 life = 0; life < 2; ++life) {
        const auto task = make(100);
        for (u32 deployment = 0; deployment < 2; ++deployment) {
            task->deploy(status);
            task->commit(status);
            for (u32 run = 0; run < 2; ++run) {
                expectRun(*task, 100);
                // All 100 scans have been read by now, so the run must report its own end before
                // stop() is called.
                EXPECT_TRUE(task->runtime->getSoftwareActionStream().waitUntilDone(100, status));
                task->stop(status);
            }
            task->uncommit(status);
            // Takes the deployment back, which lets the same task object be deployed again.
            task->runtime->finalizeRuntime(status);
            EXPECT_EQ(status.code, 0);
        }
        // The task still exists here, so finalizing alone must have freed the board.
        expectFree();
    }
}

TEST_P(AnalogInputTasks, MayEndInTheMiddleOfARun)
{
    // Planned with 0 scans, yet 50 are read below: the run is still going when it is cut off.
    const auto task = make(0);
    task->deploy(status);
    task->commit(status);
    expectRun(*task, 50);
    task->runtime->finalizeRuntime(status); // no stop, no uncommit
    EXPECT_EQ(status.code, 0);
    expectFree();
    expectGoodTask();
}

TEST_P(AnalogInputTasks, AnErrorAtAnyStepTakesTheEarlierStepsBack)
{
    for (const char* step : tSaboteur::kSteps) {
        SCOPED_TRACE(step);
        tSaboteur::failing = step;
        {
            const auto task = make(0);
            tPrimitiveSettings settings;
            const u32 saboteur = task->add(settings, "tSaboteur", status);
            task->deploy(status);
            task->commit(status);
            // The test sends these codes to the saboteur itself. After an early failure the
            // remaining calls still run, with the error already in status, and must leave it
            // alone.
            task->control(saboteur, kCommit, status);
            task->control(saboteur, kArm, status);
            task->start(status);
            task->control(saboteur, kStart, status);
            EXPECT_EQ(status.code, tSaboteur::kFirst);
            task->runtime->finalizeRuntime(status);
            // On the way down the saboteur sets -66666 at each step, yet the status must still
            // read -77777.
            EXPECT_EQ(status.code, tSaboteur::kFirst);
        }
        expectFree();
        expectGoodTask();
    }
}

TEST_P(AnalogInputTasks, ARefusedResourceLeavesNothingReserved)
{
    using namespace nPrimitiveName;
    tResourcePool& pool = *tResourcePool::instance(status);
    for (const char* name :
         {AITimingController, AIScanningFrontEnd, AI_ADC, AIDeviceFIFO, AISubsystem, GetParam().transfer}) {
        SCOPED_TRACE(name);
        const tGeneralIdentifier taken(kDevice, name, 0);
        // The test takes the resource first, so that the task finds it occupied when it deploys.
        pool.reserveResource(taken, nullptr, status);
        const auto task = make(20);
        // Making the task reserves nothing; the refusal comes only with deploy().
        EXPECT_EQ(status.code, 0);
        task->deploy(status);
        EXPECT_EQ(status.code, -50103);
        // Once the test's own reservation is gone, expectFree() can fail only over something the
        // task kept.
        pool.releaseResource(taken, nullptr, status);
        expectFree();
        expectGoodTask();
    }
}

// GoogleTest wants unique names without spaces or punctuation: "sample clock, polled" becomes
// "sampleclockpolled".
INSTANTIATE_TEST_SUITE_P(Kinds, AnalogInputTasks, testing::ValuesIn(kTasks), [](const auto& info) {
    std::string name;
    for (const char letter : std::string_view(info.param.name))
        if (std::isalnum(letter)) name += letter;
    return name;
});
}
