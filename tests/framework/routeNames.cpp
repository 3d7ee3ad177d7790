// From the names of terminals to the values that a route writes.
#include "platform/qvbevfp/iTaskFacade.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "platform/qvwev2p/iPrimitiveSettingsManager.h"
#include "platform/qvwev2p/iTerminalUtilities.h"
#include "platform/qvwev2p/tRouteSpecifier.h"
#include "platform/qvwev2p/tRouteSupervisor.h"
#include "platform/qvwev2p/tTerminalOperationSpecifier.h"

#include <gtest/gtest.h>

#include <optional>

using namespace nQVWEV220;
using nQVWEV230::tTerminalOperationSpecifier;

namespace {
// Terminal names go in through a route specifier, and the register values come out in a fake
// registry. The specifier takes source, destinations and modifiers, and compile resolves the names
// against the default device and hands the finished settings to the registry. The registry keeps a
// copy and prints its writes as short text that the tables compare. Later tests follow a route
// from compilation to release, reserve a terminal without a route, and resolve names on their own.
// Device names are global to the simulation, so the fixture sets them before use and clears them
// afterwards.
constexpr tGUID kDevice{{1, 1, 1, 1}}, kOther{{2, 2, 2, 2}};

// It plays both the task and its settings manager. The optional enforces the protocol: add expects
// no route and modify expects one, so compiling again without a release has to arrive as modify.
class tRegistry : public iTaskFacade, public iPrimitiveSettingsManager { // knows one route at a time
public:
    QV_OBJECT(tRegistry, iTaskFacade, iPrimitiveSettingsManager)
    u32 allocateRuntimeID(tStatus2&) override { return 9; }
    // Giving back the ID drops the route too, so either this or remove empties the registry.
    void releaseRuntimeID(u32, tStatus2&) override { route.reset(); }
    void add(const iPrimitiveSettings& settings, const std::string& supervisorClass,
             const tEnvironmentID& where, tStatus2&) override
    {
        EXPECT_FALSE(route);
        EXPECT_EQ(supervisorClass, "nQVWEV220::tRouteSupervisor");
        EXPECT_EQ(where, tEnvironmentID(2, 0));
        // The settings are copied, so they stay readable after the caller's object is gone. The
        // reference cast throws if another kind of settings arrives.
        route = dynamic_cast<const tRouteSettings&>(settings);
    }
    void remove(u32, const tEnvironmentID&, tStatus2&) override { route.reset(); }
    void modify(const iPrimitiveSettings& settings, const tEnvironmentID&, u32, tStatus2&) override
    {
        EXPECT_TRUE(route);
        route = dynamic_cast<const tRouteSettings&>(settings);
    }
    u32 isRunning(tStatus2&) override { return 0; }
    u32 isDeployed(tStatus2&) override { return 0; }
    void control(const tControlOperation&, iControlParameterBlock*, iControlParameterBlock*,
                 tStatus2&) override
    {
    }
    u32 getHostIdentifier(tStatus2&) override { return 0; }
    void getHostName(tWString&, tStatus2&) override {}

    // "1.6=4": the value of key 6 of the analog-input routable; chip keys are register and field.
    std::string getWrites() const
    {
        // "none" means no route was registered; an empty string means a route that writes nothing.
        // The tests tell these two apart.
        if (!route) return "none";
        std::string text;
        for (const tRouteWrite& write : route->writes) {
            EXPECT_EQ(write.idle, 0u);
            // The low 27 bits hold the register or key and the bits above hold the field. Key (1
            // << 27) + 105 with role 0 and value 31 prints as "0.105:1=31"; a field of 0 is left
            // out.
            text += std::to_string(write.role) + "." + std::to_string(write.key & 0x7FFFFFF);
            if (write.key >> 27) text += ":" + std::to_string(write.key >> 27);
            text += "=" + std::to_string(write.value) + " ";
        }
        return text;
    }
    std::optional<tRouteSettings> route;
};

class RouteNames : public testing::Test {
protected:
    RouteNames()
    {
        nSimulation::setDeviceName(kDevice, u"Dev1");
        nSimulation::setDeviceName(kOther, u"Dev2");
        // Emplaced rather than built as a plain member, so that a test can destroy the specifier
        // early and watch the registry.
        route.emplace();
        route->initialize(&registry, status);
        route->setDefaultDevice(kDevice, status);
        route->setErrorOnIdenticalTerminals(1, status);
    }
    ~RouteNames() override
    {
        for (const tGUID& device : {kDevice, kOther}) nSimulation::setDeviceName(device, {});
    }
    // One status runs through the setters and compile, so an error from any of these steps can
    // show in the result. The fixture's status is not touched.
    i32 compile(const tWString& source, const std::vector<tWString>& destinations, u32 modifiers = 0)
    {
        tStatus2 outcome;
        route->setSource(source, outcome);
        route->setDestinations(destinations, outcome);
        route->setSignalModifiers(modifiers, outcome);
        route->compile(outcome);
        return outcome.code;
    }

    tStatus2 status;
    // Declared before the route so that it is destroyed after it: the specifier holds a pointer to
    // the registry and calls it while being destroyed.
    tRegistry registry;
    std::optional<tRouteSpecifier> route;
};
}

TEST_F(RouteNames, becomeTheValuesOfTheSelectors)
{
    constexpr u32 kInverted = 2;
    // Most rows give two writes: the number of the source, then its polarity. PFI9 gives 10, while
    // PFI10 jumps to 21, so the numbers don't simply follow the line. Only bit 2 of the modifiers
    // inverts: 5 lacks it and leaves the polarity at 0. Names match in either case, with or
    // without the device in front.
    const struct {
        tWString source, destination;
        u32 modifiers;
        std::string writes; // empty: no such route
    } cases[] = {
        {u"PFI9", u"ai/StartTrigger", 0, "1.6=10 1.7=0 "},
        {u"/Dev1/PFI10", u"Dev1/ai/ReferenceTrigger", kInverted, "1.8=21 1.9=1 "},
        {u"High", u"ai/PauseTrigger", kInverted, "1.13=0 1.14=0 "},
        {u"pfi0", u"AI/PAUSETRIGGER", kInverted, "1.13=1 1.14=1 "},
        {u"ai/SampleClockTimebase", u"ai/SampleClock", 5, "1.2=0 1.3=0 "},
        {u"Software", u"ai/SampleClock", 0, "1.2=18 1.3=0 "},
        {u"100kHzTimebase", u"ai/SampleClockTimebase", 0, "1.10=19 1.11=0 "},
        {u"AnalogComparisonEvent", u"ai/ConvertClock", 0, "1.0=30 1.1=0 "},
        {u"MasterTimebase", u"ai/ConvertClockTimebase", 0, "1.12=1 "},
        {u"PFI0", u"ai/ConvertClockTimebase", 0, ""},
        {u"anything", u"ai/SamplePulse", 0, ""},
        {u"KLAV7", u"ao/StartTrigger", 0, "2.4=27 2.5=0 "},
        {u"PXI_Trig3", u"ao/SampleClock", 0, "2.0=14 2.1=0 "},
        {u"Low", u"di/SampleClock", kInverted, "0.105:1=31 0.105:6=1 "},
        {u"ai/SampleClock", u"do/SampleClock", 0, "0.106:1=35 0.106:6=0 "},
        {u"KLAV2", u"RefClock", 0, "3.0=3 "},
        {u"20MHzRefClockRate", u"RefClockRate", 0, "3.1=4 3.2=1 "},
        {u"ao/PauseTrigger", u"PFI5", 0, "0.88:3=18 0.44:6=1 "},
        {u"FrequencyOutput", u"PXI_Trig6", 0, "0.51:3=10 0.50:15=1 "},
        {u"ai/PauseTrigger", u"KLAV0", 0, ""},
        {u"PFI1", u"PFI2", 0, ""},
        {u"PFI16", u"ai/StartTrigger", 0, ""},
        {u"ai/StartTrigger", u"ai/StartTrigger", 0, ""},
        {u"Dev2/PFI0", u"ai/StartTrigger", 0, ""},
        {u"", u"ai/StartTrigger", 0, ""},
        {u"PFI0", u"ai/Nothing", 0, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message()
                     << std::string(c.source.str().begin(), c.source.str().end()) << " to "
                     << std::string(c.destination.str().begin(), c.destination.str().end()));
        // Without this the next compile would modify the earlier route, and a failing row would
        // still show the old writes instead of "none".
        route->release(status);
        // This destination compiles without error for a source called "anything": a route is
        // registered, but it has no writes. The empty text in its row therefore doesn't mean a
        // refusal.
        const bool isNamed = c.destination == u"ai/SamplePulse";
        EXPECT_EQ(compile(c.source, {c.destination}, c.modifiers), c.writes.empty() && !isNamed ? -50150 : 0);
        EXPECT_EQ(registry.getWrites(), !c.writes.empty() || isNamed ? c.writes : "none");
    }
}

TEST_F(RouteNames, standInTheTaskFromCompilationToRelease)
{
    EXPECT_EQ(route->expectsControlOperations(status), 0u);
    EXPECT_EQ(compile(u"ai/SampleClock", {u"PFI0", u"", u"PXI_Trig1"}), 0);
    // The empty name is skipped, and the others are stored in lower case, PXI_Trig1 under the name
    // klav1.
    EXPECT_EQ(registry.route->destinations, (std::vector<std::string>{"pfi0", "klav1"}));
    EXPECT_EQ(route->getCommitControlOperation(status).runtimeID, 9u);
    const std::string writes = registry.getWrites();
    // One bad destination fails the whole compilation, including the good one before it.
    EXPECT_EQ(compile(u"ai/SampleClock", {u"PFI0", u"nowhere"}), -50150);
    EXPECT_EQ(registry.getWrites(), writes) << "the earlier route stays";
    EXPECT_EQ(route->expectsControlOperations(status), 1u);
    // With only empty destinations nothing remains to be routed, so the call succeeds and the task
    // has no control operations to expect.
    EXPECT_EQ(compile(u"ai/SampleClock", {u""}), 0);
    EXPECT_EQ(route->expectsControlOperations(status), 0u);
    EXPECT_EQ(compile(u"ai/SampleClock", {u"PFI0"}), 0);
    EXPECT_EQ(tRouteSpecifier::lastCompiled.source, u"ai/SampleClock");
    // Destroying the specifier takes its route out of the registry without an explicit release.
    route.reset();
    EXPECT_FALSE(registry.route);
}

TEST_F(RouteNames, canKeepATerminalFree)
{
    tTerminalOperationSpecifier terminal;
    terminal.initialize(&registry, status);
    terminal.setDefaultDevice(kDevice, status);
    terminal.setTerminal(u"/Dev1/PFI3", status);
    terminal.compile(status);
    // Keeping a terminal free uses the same registry as a route: the settings name the terminal as
    // destination but carry no writes, so the text below is empty and not "none".
    EXPECT_EQ(terminal.expectsCommitControlOperation(status), 1u);
    EXPECT_EQ(registry.route->destinations, std::vector<std::string>{"pfi3"});
    EXPECT_EQ(registry.getWrites(), "");
    terminal.release(status);
    EXPECT_EQ(terminal.expectsUncommitControlOperation(status), 0u);
    EXPECT_EQ(status.code, 0);
}

TEST_F(RouteNames, belongToADevice)
{
    auto* const terminals = tTerminalUtilitiesFactory::createTerminalUtilities(0, {}, status);
    // A name without a device gets the default one, a given device takes the spelling it was
    // registered with (dev2 becomes Dev2), and an empty name stays empty.
    const struct {
        tWString name, fullName;
    } cases[] = {
        {u"PFI0", u"/Dev1/PFI0"},
        {u"/Dev1/PFI0", u"/Dev1/PFI0"},
        {u"dev2/ai/SampleClock", u"/Dev2/ai/SampleClock"},
        {u"ai/SampleClock", u"/Dev1/ai/SampleClock"},
        {u"", u""},
    };
    for (const auto& [name, fullName] : cases) {
        tWString found;
        terminals->resolveTerminalName(name, kDevice, found, status);
        EXPECT_EQ(found.str(), fullName.str());
    }
    EXPECT_EQ(terminals->isSameTerminal(u"pfi1", u"/Dev1/PFI1", kDevice, status), 1u);
    // The terminal name is equal, but the device in the second name overrides the default.
    EXPECT_EQ(terminals->isSameTerminal(u"PFI1", u"Dev2/PFI1", kDevice, status), 0u);
    // Checked before the next call, which fails on purpose because Dev3 was never named.
    EXPECT_EQ(status.code, 0);
    tWString found;
    terminals->resolveTerminalName(u"/Dev3/PFI1", kDevice, found, status);
    EXPECT_EQ(status.code, -50300);
    tTerminalUtilitiesFactory::destroyTerminalUtilities(terminals, status);
}
