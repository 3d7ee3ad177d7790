// Tasks whose clocks and triggers come from routes alone, each from a terminal to a terminal.
#include "platform/qvbevfp/iTaskFacade.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvwev2p/iPrimitiveSettingsManager.h"
#include "platform/qvwev2p/tRouteSpecifier.h"
#include "tests/analogInputTasks/tTaskBench.h"

#include <deque>

using namespace nQVWEV220;

namespace {
// Hands the routes to the run-time of a task.
class tRegistry : public iTaskFacade, public iPrimitiveSettingsManager {
public:
    // The registry keeps only a reference, so the run-time must outlive it. Here acquire()
    // declares the task first, then the registry, then the routes, and C++ destroys them in the
    // reverse order.
    QV_OBJECT(tRegistry, iTaskFacade, iPrimitiveSettingsManager)
    explicit tRegistry(nQVDOSK110::iRuntime& runtime) : runtime(runtime) {}
    u32 allocateRuntimeID(tStatus2& status) override { return runtime.allocateHandle(status); }
    void releaseRuntimeID(u32, tStatus2&) override {}
    // Each call builds a change list for one specification, applies it to the run-time at once and
    // destroys it again. There is no early return, so the list is destroyed after an error as
    // well.
    void add(const iPrimitiveSettings& settings, const std::string& supervisorClass,
             const tEnvironmentID& where, tStatus2& status) override
    {
        using tFactory = nQVDOSK110::tRuntimeSpecificationChangeListFactory;
        auto* changes = tFactory::createChangeList(status);
        changes->addSpecification(settings, supervisorClass, where, status);
        runtime.applyChangeList(changes, status);
        tFactory::destroyChangeList(changes, status);
    }
    void remove(u32, const tEnvironmentID&, tStatus2&) override {}
    void modify(const iPrimitiveSettings&, const tEnvironmentID&, u32, tStatus2&) override {}
    u32 isRunning(tStatus2&) override { return 0; }
    u32 isDeployed(tStatus2&) override { return 0; }
    void control(const tControlOperation&, iControlParameterBlock*, iControlParameterBlock*,
                 tStatus2&) override
    {
    }
    u32 getHostIdentifier(tStatus2&) override { return 0; }
    void getHostName(tWString&, tStatus2&) override {}

private:
    nQVDOSK110::iRuntime& runtime;
};

// timebaseRate has to be the rate of the terminal that timebase names, because acquire() computes
// its divisor from it.
struct tSignals {
    const char16_t *timebase, *startTrigger;
    u32 timebaseRate;
};

// Volts and seconds of simulated time are the same number here, so each sample tells when it was taken.
void acquire(const tSignals& signals)
{
    constexpr u32 kScans = 50, kRate = 100;
    // In nanoseconds, hence 1.5 s. It lies well beyond the 0.5 s that 50 scans take at 100 a
    // second, so a run that starts by itself is over before the trigger comes.
    constexpr u64 kTriggerTime = 1'500'000'000;
    tTaskBench bench;
    bench.board.setInput(1, [start = nSimulation::now()](u64 time) { return (time - start) * 1e-9; });
    const tAnalogInputTask::tPlan plan{.channels = {1}, .scansPerSecond = kRate, .scans = kScans};
    tDMATask task(tTaskBench::kDevice, plan, bench.status);
    auto& timing = task.timing.runtimeData;
    timing.applyTriggers = 0;
    // Both count ticks of the sample clock timebase: 20'000'000 / 100 = 200'000, or 100'000 / 100
    // = 1'000. The division is an integer one, so the rate must be a multiple of kRate.
    timing.timing.sampleClockDivisor = timing.timing.startDelay = signals.timebaseRate / kRate;
    task.addTransfer(bench.status);

    tRegistry registry(*task.runtime);
    // A deque doesn't move its elements when it grows at the end, so every route keeps its address
    // from initialize() to the loop that commits it.
    std::deque<tRouteSpecifier> routes;
    // Both clocks are routed in two steps, the timebase first and then the clock made from it.
    // Only the sample clock timebase and the start trigger differ between calls.
    const std::pair<const char16_t*, const char16_t*> terminals[] = {
        {signals.timebase, u"ai/SampleClockTimebase"},
        {u"ai/SampleClockTimebase", u"ai/SampleClock"},
        {u"20MHzTimebase", u"ai/ConvertClockTimebase"},
        {u"ai/ConvertClockTimebase", u"ai/ConvertClock"},
        {u"ai/SampleEnd", u"ai/SampleStop"},
        {signals.startTrigger, u"ai/StartTrigger"},
        {u"Software", u"ai/ReferenceTrigger"},
        {u"High", u"ai/PauseTrigger"},
    };
    for (const auto& [source, destination] : terminals) {
        tRouteSpecifier& route = routes.emplace_back();
        route.initialize(&registry, bench.status);
        route.setDefaultDevice(tTaskBench::kDevice, bench.status);
        route.setSource(source, bench.status);
        route.setDestination(destination, bench.status);
        route.compile(bench.status);
    }
    task.deploy(bench.status);
    // Routes are committed one by one through the task, after deploy() and before the task's own
    // commit.
    for (tRouteSpecifier& route : routes) {
        const tControlOperation connect = route.getCommitControlOperation(bench.status);
        task.control(connect.runtimeID, connect.code, bench.status);
    }
    task.commit(bench.status);
    task.start(bench.status);
    // Scheduled before read(), which blocks until the scans are in. The 8 is bit 3, the line PFI3.
    const u64 trigger =
        nSimulation::schedule(nSimulation::now() + kTriggerTime, [&] { bench.board.setPFI(8, 8); });
    const std::vector<i16> samples = task.read(kScans, 10000, bench.status);
    // A software start leaves this event pending, and its lambda refers to the local bench. It is
    // cancelled ahead of the assertions, since a failing ASSERT returns at once.
    nSimulation::cancel(trigger);
    ASSERT_EQ(bench.status.code, 0);
    ASSERT_EQ(samples.size(), kScans);
    constexpr double kCodesPerVolt = 3276.8;
    // The first and last of 50 samples are 49 periods apart: 0.49 s, so 0.49 V or about 1605.6
    // codes.
    EXPECT_NEAR(samples.back() - samples.front(), (kScans - 1) * kCodesPerVolt / kRate, 2);
    const bool isTriggered = std::u16string_view(signals.startTrigger) == u"PFI3";
    // 1.5 V is 4915.2 codes. Only a run that waited for PFI3 can begin above that.
    EXPECT_EQ(samples.front() > kCodesPerVolt * kTriggerTime * 1e-9, isTriggered);
    task.stop(bench.status);
    task.uncommit(bench.status);
    EXPECT_EQ(bench.status.code, 0);
}
}

TEST(RoutedSignals, driveATaskFromEitherTimebase)
{
    // The divisors 200'000 and 1'000 both give a period of 10 ms, so the same expectations hold
    // for both.
    acquire({u"20MHzTimebase", u"Software", 20'000'000});
    acquire({u"100kHzTimebase", u"Software", 100'000});
}

TEST(RoutedSignals, startATaskFromOutside)
{
    acquire({u"20MHzTimebase", u"PFI3", 20'000'000});
}
