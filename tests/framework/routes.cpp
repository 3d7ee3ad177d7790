// Routes of a board: who holds a terminal, and what the board is told.
#include "platform/qvwev2p/tPoolOfRoutingPools.h"
#include "platform/qvwev2p/tRouteSupervisor.h"

#include <gtest/gtest.h>

using namespace nQVWEV210;
using namespace nQVWEV220;

namespace {
// One device with fake routables goes through the global routing pools, and the tests read what
// reaches the hardware from text logs. Adding the device writes the idle values and takes a
// reference on its topography; removing it gives the reference back. Reservations decide who may
// drive a terminal: routes with the same source share a destination, while reserved terminals and
// whole boards exclude others. Supervisors add the life of a route on top: initialize, reserve,
// control, then release, with idle values written once the last holder lets go.
int references = 0;

// The node creates this object from its class name, so the tests have no pointer to it and count
// references in a global instead.
class tTopography : public nQVWEV230::iReferenceCountingTopography {
public:
    QV_OBJECT(tTopography, nQVWEV230::iReferenceCountingTopography)
    nQVBRQ100::iCloneable* clone(i32&) const override { return nullptr; }
    void writeExternal(iObjectWriter&, i32&) const override {}
    void readExternal(iObjectReader&, i32&) override {}
    const tTopographyInformation* getTopographyInformation() override { return nullptr; }
    void addReference(i32&) override { ++references; }
    void releaseReference(i32&) override { --references; }
};
const nQVDOSK100::tRegisteredClass<tTopography> kTopography{"test::tTopography"};

class tRoutable : public iRoutableResource { // "key=value ... ; " for each commit
public:
    // Routes must write in batches through setValues; a single write fails the test.
    void setValue(u32, u32, tStatus2&) override { FAIL(); }
    void setValues(const std::vector<tRouteValue>& values, tStatus2& status) override
    {
        for (const auto& [key, value] : values)
            log += std::to_string(key) + "=" + std::to_string(value) + " ";
        // The values are logged even when an error follows, and the separator is then missing
        // because commitValues sees the negative code.
        status.code = nextError;
    }
    void commitValues(tStatus2& status) override
    {
        if (status.code >= 0) log += "; ";
    }
    std::string take() { return std::exchange(log, {}); }
    std::string log;
    i32 nextError = 0;
};

class Routes : public testing::Test {
protected:
    Routes()
    {
        node.setTopographyClassName("test::tTopography", status);
        // The first two routables are the same chip, so the writes for both end up in one log.
        node.addRoutable2(0, &chip, nullptr, 10, 0, 0, status);
        node.addRoutable2(1, &chip, nullptr, 70, 0, 0, status);
        node.addRoutable2(2, &analogInput, nullptr, 15, 0, 0, status);
        tPoolOfRoutingPools::addDevice(device, &node, status);
        // Takes the idle writes out of the log so that each test sees only its own.
        idle = chip.take();
    }
    // The pools hold a pointer to the node, so the device has to go before the members do. A test
    // that has already removed it causes no trouble: the pools then answer nullptr.
    ~Routes() override { tPoolOfRoutingPools::removeDevice(device, status); }

    // A route to a PFI line; its selector has the line's name as key.
    tRouteSettings route(u32 task, const std::string& source, u32 line)
    {
        tRouteSettings settings;
        settings.runtimePrimitiveID = task;
        settings.device = device;
        settings.source = source;
        settings.destinations = {"pfi" + std::to_string(line)};
        settings.writes = {{kChip, line, task, 0}};
        return settings;
    }
    template <class F> i32 codeOf(F&& call)
    {
        tStatus2 outcome;
        call(outcome);
        return outcome.code;
    }
    i32 reserve(const tRouteSettings& settings)
    {
        return codeOf([&](tStatus2& outcome) { tPoolOfRoutingPools::reserveRoute(settings, outcome); });
    }

    tStatus2 status;
    const tGUID device{{4, 4, 4, 4}};
    tRoutable chip, analogInput;
    tRoutingDeviceNode node{status};
    std::string idle;
};
}

TEST_F(Routes, ownTheBoardFromItsFirstIdleValuesOn)
{
    EXPECT_EQ(idle, "44=0 87=0 88=0 89=0 90=0 91=0 92=0 ; ");
    EXPECT_EQ(references, 1);
    EXPECT_EQ(codeOf([&](tStatus2& outcome) { tPoolOfRoutingPools::addDevice(device, &node, outcome); }),
              -50103);

    // A chip error while the idle values are written makes adding fail. The count stays at 1 and
    // the second device is unknown afterwards, so nothing is left half added.
    chip.nextError = -12;
    const tGUID other{{5, 5, 5, 5}};
    EXPECT_EQ(codeOf([&](tStatus2& outcome) { tPoolOfRoutingPools::addDevice(other, &node, outcome); }), -12);
    EXPECT_EQ(references, 1);
    EXPECT_EQ(tPoolOfRoutingPools::removeDevice(other, status), nullptr);
    // Removal hands the node back to the caller, who still owns it.
    EXPECT_EQ(tPoolOfRoutingPools::removeDevice(device, status), &node);
    EXPECT_EQ(references, 0);
    EXPECT_EQ(status.code, 0);
}

TEST_F(Routes, giveADestinationOneDriver)
{
    EXPECT_EQ(reserve(route(1, "ai/sampleclock", 0)), 0);
    // The same source may drive the line for several tasks, but another source is refused until
    // the last of them has released it.
    EXPECT_EQ(reserve(route(2, "ai/sampleclock", 0)), 0);
    EXPECT_EQ(reserve(route(3, "ai/starttrigger", 0)), -50103);
    EXPECT_EQ(reserve(route(3, "ai/starttrigger", 1)), 0);

    tPoolOfRoutingPools::releaseRoute(route(1, "ai/sampleclock", 0), status);
    // Task 2 still holds the line, so the release by task 1 isn't enough.
    EXPECT_EQ(reserve(route(3, "ai/starttrigger", 0)), -50103);
    tPoolOfRoutingPools::releaseRoute(route(2, "ai/sampleclock", 0), status);
    EXPECT_EQ(reserve(route(3, "ai/starttrigger", 0)), 0);
}

TEST_F(Routes, keepOffReservedTerminalsAndBoards)
{
    const auto reserveTerminal = [&](const char16_t* name) {
        return codeOf(
            [&](tStatus2& outcome) { tPoolOfRoutingPools::reserveTerminal(name, device, outcome); });
    };
    const auto reserveAll = [&] {
        return codeOf([&](tStatus2& outcome) { tPoolOfRoutingPools::reserveAll(device, outcome); });
    };
    EXPECT_EQ(reserveTerminal(u"PFI0"), 0);
    EXPECT_EQ(reserveTerminal(u"pfi0"), -50103);
    EXPECT_EQ(reserve(route(1, "ai/sampleclock", 0)), -50103);
    EXPECT_EQ(reserve(route(1, "pfi0", 1)), 0) << "routes may read from it";
    // PFI1 is now the destination of a route, which blocks a terminal reservation just as another
    // reservation would.
    EXPECT_EQ(reserveTerminal(u"PFI1"), -50103);
    EXPECT_EQ(reserveAll(), -50103);

    tPoolOfRoutingPools::releaseTerminal(u"PFI0", device, status);
    tPoolOfRoutingPools::releaseRoute(route(1, "pfi0", 1), status);
    // The whole board is granted only after both the terminal and the route have gone; from then
    // on it blocks single terminals and routes alike.
    EXPECT_EQ(reserveAll(), 0);
    EXPECT_EQ(reserveAll(), -50103);
    EXPECT_EQ(reserveTerminal(u"PFI0"), -50103);
    EXPECT_EQ(reserve(route(1, "ai/sampleclock", 0)), -50103);
    tPoolOfRoutingPools::releaseAll(device, status);
    EXPECT_EQ(reserveTerminal(u"PFI0"), 0);
}

TEST_F(Routes, goIdleWithTheirLastHolder)
{
    tRouteSettings settings = route(1, "ai/sampleclock", 3);
    // The writes alternate between routables on purpose: the two for the analog input must still
    // arrive as one batch with a single commit.
    settings.writes = {{kAnalogInput, 2, 30, 0}, {kChip, 3, 7, 0}, {kAnalogInput, 3, 1, 0}};
    tRouteSupervisor first, second;
    for (tRouteSupervisor* supervisor : {&first, &second}) {
        supervisor->initialize(settings, nullptr, status);
        supervisor->reserveResource(status);
        supervisor->control(1, nullptr, nullptr, status);
        EXPECT_EQ(chip.take(), "3=7 ; ");
        EXPECT_EQ(analogInput.take(), "2=30 3=1 ; ");
        // The next supervisor gets another task number with the same source and line, so the two
        // share the route rather than collide.
        ++settings.runtimePrimitiveID;
    }
    first.control(4, nullptr, nullptr, status);
    first.releaseResource(status);
    // The second supervisor still uses the route, so the first leaves without any write.
    EXPECT_EQ(chip.take(), "");
    second.commitCancel(status); // still connected
    second.commitCancel(status);
    second.releaseResource(status);
    // Two cancels and a release produce just one idle write for each routable.
    EXPECT_EQ(chip.take(), "3=0 ; ");
    EXPECT_EQ(analogInput.take(), "2=0 3=0 ; ");
    EXPECT_EQ(status.code, 0);
    first.control(2, nullptr, nullptr, status);
    EXPECT_EQ(status.code, -50256);
}
