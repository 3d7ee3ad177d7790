// Devices that hang off a board. Their drivers are clients that write down what they are asked.
#pragma once

#include "tests/driverClient/tClientBench.h"

#include <set>

// Three child devices are added under the bench's board, each with a driver that records its
// suspends and resumes. The fixture and the drivers share only static members: failing and onStep
// steer a tChild, calls and suspended take what it did. The bench has to be loaded first. The
// constructor resets calls, suspended and failing but leaves onStep as it is.
struct tChildren {
    explicit tChildren(tClientBench& bench)
    {
        constexpr u32 kChildClass = 0x207A7162;
        EXPECT_TRUE(bench.isLoaded) << "nobody hears of them";
        calls.clear();
        suspended.clear();
        failing = 0;
        for (const u32 number : {1, 2, 3}) {
            tStatus2 status;
            // Of the four class names only the last, the client, is given.
            tDriverBroker::loadDriver(getGUID(number), 0, {"", "", "", "test::tChild"}, status);
            nSimulation::startChild(*nSimulation::addChild(*bench.node, kChildClass, getGUID(number)));
        }
    }
    ~tChildren()
    {
        for (const u32 number : {1, 2, 3}) {
            tStatus2 status;
            tDriverBroker::unloadDriver(getGUID(number), status);
        }
    }
    static tGUID getGUID(u32 number) { return {{number, 9, 9, 9}}; }

    static inline std::string calls; // "-3 -2 +3": 3 and 2 were suspended, 3 runs again
    static inline std::set<u32> suspended;
    static inline u32 failing = 0;                       // the child that cannot be suspended
    static inline std::function<void(tStatus2&)> onStep; // may let it fail, too
};

class tChild final : public nQVDOSK120::iDriverClient, public nQVDOSK100::iDriverClientCompatibilityAdapter {
public:
    QV_OBJECT(tChild, nQVDOSK120::iDriverClient, nQVDOSK100::iDriverClientCompatibilityAdapter)
    void initialize(tDriverProxy& driver, tStatus2& status) override
    {
        // getGUID() put the child's number in the first word, so the driver learns here which
        // child it is.
        number = driver.getDeviceGUID(status).words[0];
    }
    void initializeDevice(tStatus2&) override {}
    void rebuildDevice(tStatus2&) override {}
    tObject* getInterface(const tClass&, tStatus2&) override { return this; }
    void suspendDriver(tStatus2& status) override
    {
        // The hook runs before anything is recorded. With failing = 2, child 2 returns -77 and
        // neither "-2" nor its number appears.
        if (tChildren::onStep) tChildren::onStep(status);
        if (number == tChildren::failing) status.code = -77;
        if (status.code < 0) return;
        allocating(status.code, [&] {
            tChildren::calls += "-" + std::to_string(number) + " ";
            tChildren::suspended.insert(number);
        });
    }
    void resumeDriver(tStatus2& status) override
    {
        // Erasing a number that is not in the set does nothing, so an unmatched resume still shows
        // in calls.
        tChildren::suspended.erase(number);
        allocating(status.code, [&] { tChildren::calls += "+" + std::to_string(number) + " "; });
    }

private:
    u32 number = 0;
};
