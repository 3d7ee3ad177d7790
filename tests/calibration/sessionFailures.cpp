// Calibrations that do not end as they should. The chip then has the old results or the new ones, nothing of
// the board stays reserved, and the same manager calibrates again.
#include "source/qvtarvr/cal/managers/tAIRuntimeManager.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "tests/calibration/tSessionBench.h"
#include "tests/support/allocationFailure.h"

using namespace nQVUJR100;

namespace {
// Lets one test body go over self-calibration and external calibration: run starts the calibration
// on a given bench, and base is where its results lie in the EEPROM. As run is a plain function
// pointer, its lambdas cannot capture and get all they need from the bench.
struct tCalibrationKind {
    const char* name;
    void (*run)(tSessionBench&);
    u32 base;
};
constexpr tCalibrationKind kKinds[] = {
    {"self", [](tSessionBench& bench) { bench.manager->selfCalibrate(bench.status); },
     tSessionBench::kSelfBase},
    {"external", [](tSessionBench& bench) { bench.calibrateExternally(); }, tSessionBench::kExternalBase},
};

TEST(CalibrationFailure, OfAnyDriverRequestLeavesOldOrNewResults)
{
    // These agree with the list of requests in ReservesTheBoardToWrite in sessionRules.cpp: six in
    // all, with 12 as the third. When that order changes, both places have to follow.
    constexpr u32 kRequests = 6, kThatReservesTheBoard = 3;
    constexpr u32 kBase = tSessionBench::kExternalBase;
    tSessionBench::tBytes complete; // of a calibration that ended well
    // Round 0 lets nothing fail and has to come first, since it fills complete, with which the
    // later rounds compare.
    for (u32 failing = 0; failing <= kRequests; ++failing) {
        SCOPED_TRACE("request " + std::to_string(failing));
        tSessionBench bench;
        // getResults leaves out the first 8 bytes of a section, where the time is, so that results
        // of calibrations made at different times can be compared.
        const auto before = bench.getResults(kBase);
        // Cleared after the bench is set up, so that the count of requests covers the calibration
        // alone.
        tWatchedDriver::codes.clear();
        tWatchedDriver::failing = failing;
        bench.calibrateExternally();
        EXPECT_TRUE(failing || tWatchedDriver::codes.size() == kRequests);
        // Switched off before the checks, which need a driver that works again.
        tWatchedDriver::failing = 0;
        bench.status.clear();
        bench.expectFree(); // a release that the driver never heard of is made up for here

        const auto after = bench.getResults(kBase);
        if (failing == 0) complete = after;
        EXPECT_TRUE(after == before || after == complete) << "half of the results";
        // Another write-back must not change the results any more. Half a calibration that still
        // waited in memory would come out here.
        bench.storeSomethingElse();
        EXPECT_EQ(bench.getResults(kBase), after);
        // Without the reservation nothing may be written, so of the two permitted outcomes this
        // round accepts the old results alone.
        if (failing == kThatReservesTheBoard) {
            EXPECT_EQ(after, before);
            bench.calibrateExternally(); // with the same manager
            EXPECT_EQ(bench.getResults(kBase), complete);
        }
        bench.expectClean();
    }
}

// Every step needs memory, so this interrupts a calibration nearly everywhere.
TEST(CalibrationFailure, ForWantOfMemoryLeavesOldOrNewResults)
{
    tSessionBench bench;
    const auto before = bench.getResults(bench.kSelfBase);
    u64 number = 1;
    // Walks through the allocations in growing steps: 1, 2, 3 and so on to 8, then 10 and 12; near
    // 100 the step is 13. Early failures are tried densely, later ones are sampled, and the first
    // calibration that succeeds ends the loop.
    for (bool isStored = false; !isStored; number += 1 + number / 8) {
        SCOPED_TRACE("allocation " + std::to_string(number));
        nAllocations::untilFailure = number;
        bench.manager->selfCalibrate(bench.status);
        // Switched off at once, since the checks that follow need memory themselves.
        nAllocations::untilFailure = 0;
        isStored = bench.takeCode() >= 0;

        const auto after = bench.getResults(bench.kSelfBase);
        // A reported failure must leave exactly the old results. The copy in before stays valid
        // for all rounds because the first success is also the last round.
        EXPECT_TRUE(isStored || after == before);
        bench.storeSomethingElse();
        EXPECT_EQ(bench.getResults(bench.kSelfBase), after);
        bench.expectFree();
    }
    EXPECT_GT(number, 500u);
}

TEST(CalibrationFailure, ToOpenASessionLeavesNone)
{
    tSessionBench bench;
    const u64 attempts = failEachAllocation([&](auto&& failing) {
        failing([&] { bench.open(); });
        const bool isOpen = bench.takeCode() >= 0;
        // A handle must exist exactly when opening succeeded. If a failed attempt left a session
        // behind, the second open below would be refused, as one session is allowed at a time.
        EXPECT_EQ(bench.handle != nullptr, isOpen);
        if (!isOpen) bench.open();
        bench.close(tSessionBench::kCancel);
        bench.expectClean();
        bench.expectFree();
    });
    EXPECT_GT(attempts, 10u);
}

TEST(CalibrationFailure, ToChangeThePasswordKeepsTheOldOne)
{
    tSessionBench bench;
    std::u16string password, next = u"abcd";
    const u64 attempts = failEachAllocation([&](auto&& failing) {
        failing([&] { bench.manager->changePassword(password, next, bench.status); });
        // The strings change places after each success, so password is what the chip should accept
        // now and next is what to try. Opening with it checks both outcomes: the old password
        // after a failure and the new one after a success.
        if (bench.takeCode() == 0) std::swap(password, next);
        bench.manager->openSession(password, bench.handle, bench.status);
        bench.close(bench.kCancel);
        bench.expectClean();
        bench.expectFree();
    });
    EXPECT_GT(attempts, 10u);
}

// The old results go back at once. If the chip takes nothing any more, the next write-back makes it whole.
TEST(CalibrationFailure, OfTheChipBringsTheOldResultsBack)
{
    constexpr u32 kTakenBytes = 60;
    for (const auto& [name, run, base] : kKinds) {
        for (const auto refusals : {tSessionBench::kOneByte, tSessionBench::kAllBytes}) {
            SCOPED_TRACE(name);
            tSessionBench bench;
            // The whole section is compared here, with its time, since a calibration that is taken
            // back must not leave a new time either.
            const auto before = bench.getSection(base);
            bench.refusingBytes(refusals, kTakenBytes, [&] { run(bench); });
            EXPECT_EQ(bench.takeCode(), -50400);
            // After one refused byte the chip takes the old bytes again at once. When it refuses
            // all that follow, the 60 bytes it took remain, which EXPECT_NE confirms, until the
            // next write-back restores the section.
            if (refusals == bench.kAllBytes) {
                EXPECT_NE(bench.getSection(base), before);
                bench.storeSomethingElse();
            }
            EXPECT_EQ(bench.getSection(base), before);
            bench.expectFree();
        }
    }
}

TEST(CalibrationFailure, IsTheAnswerWhileTheBoardIsInUse)
{
    tSessionBench bench;
    const auto& record = *findCapabilityRecord(bench.model.productID, bench.status.code);
    const tEEPROMBytes before = *bench.eeprom;
    for (const auto& [name, run, base] : kKinds) {
        SCOPED_TRACE(name);
        {
            // Has the inputs until the end of the block, so the calibration must be refused and
            // the EEPROM stay as it was.
            tAIRuntimeManager task(bench.driver, record, bench.status);
            run(bench);
            EXPECT_EQ(bench.takeCode(), -50103);
        }
        tTARVEEPROMRuntimeManager client;
        client.open(&bench.driver, bench.status);
        withEEPROM(client, bench.status, [&] {
            // Cleared when the client already has the EEPROM, so the list then shows what the
            // refused calibration itself sent, which must be nothing.
            tWatchedDriver::codes.clear();
            run(bench);
            EXPECT_EQ(bench.takeCode(), -50103);
            EXPECT_EQ(tWatchedDriver::codes, std::vector<u32>{}) << "these may be the other client's";
        });
        EXPECT_TRUE(*bench.eeprom == before);
        bench.expectFree();
        // With the board free again the same manager calibrates. This changes the chip, so the old
        // bytes are put back afterwards for the comparison of the next kind.
        run(bench);
        bench.expectClean();
        *bench.eeprom = before;
    }
}

TEST(CalibrationFailure, TellsThatTheBoardIsSuspended)
{
    void (*const uses[])(tSessionBench&) = {
        [](tSessionBench& bench) {
            std::u16string text;
            bench.manager->getCalibrationText(text, bench.status);
        },
        [](tSessionBench& bench) { bench.manager->selfCalibrate(bench.status); },
        [](tSessionBench& bench) { bench.open(); },
    };
    tSessionBench bench;
    // One bench serves all uses, so a refusal must not disturb those after it. Each use runs
    // twice, first on the suspended board and then, with the same manager, on the resumed one.
    for (const auto use : uses) {
        tDrivenBoard::control(tDriver::kSuspend);
        use(bench);
        EXPECT_EQ(bench.takeCode(), -200324);
        tDrivenBoard::control(tDriver::kResume);
        use(bench);
        bench.expectClean();
    }
}

// Others come while the calibration measures and stores. They are refused, and leave it alone.
TEST(CalibrationFailure, IsNotCausedByOtherClients)
{
    for (const auto& [name, run, base] : kKinds) {
        SCOPED_TRACE(name);
        tSessionBench bench;
        // A first calibration without company gives the results that the disturbed one has to
        // reach.
        run(bench);
        const auto expected = bench.getResults(base);
        const auto& record = *findCapabilityRecord(bench.model.productID, bench.status.code);
        bool isOver = false;
        u32 refusals = 0;
        {
            const nSimulation::tHostThread others([&] {
                const auto pause = [] { tSessionBench::wait(10 * tSessionBench::kMillisecond); };
                for (pause(); !isOver; pause()) {
                    // Each visitor reports into a status of its own, so its refusals can be
                    // counted and do not show up in that of the calibration.
                    tStatus2 task, client;
                    tAIRuntimeManager ai(bench.driver, record, task);
                    tTARVEEPROMRuntimeManager eeprom;
                    eeprom.open(&bench.driver, client);
                    withEEPROM(eeprom, kForWriting, client, [&] { eeprom.flushCache(client); });
                    // Counts the rounds in which both the inputs and the EEPROM were refused. With
                    // a pause of 10 ms before each round, more than 100 of them means that the
                    // calibration kept others out for over a second of simulated time.
                    refusals += task.code == -50103 && client.code == -50103;
                }
            });
            run(bench);
            // Set inside the block, while the thread still lives, because it is the condition that
            // ends the thread's loop.
            isOver = true;
        }
        bench.expectClean();
        EXPECT_GT(refusals, 100u);
        EXPECT_EQ(bench.getResults(base), expected);
        bench.expectFree();
    }
}

TEST(CalibrationFailure, OfAnAcquisitionEndsTheCalibration)
{
    for (const auto& [name, run, base] : kKinds) {
        SCOPED_TRACE(name);
        tSessionBench bench;
        const tEEPROMBytes before = *bench.eeprom;
        const u64 now = nSimulation::now();
        constexpr u64 kMillisecond = tSessionBench::kMillisecond;
        // One overflow per millisecond, from 500 to 1999 ms after now, meets whatever acquisition
        // runs in that time, without the test having to know when one starts.
        for (u64 time = 500; time < 2000; ++time)
            nSimulation::schedule(now + time * kMillisecond,
                                  [&] { bench.board.inject(tSimulatedBoard::kAIOverflow); });
        run(bench);
        EXPECT_EQ(bench.takeCode(), -201188);
        EXPECT_TRUE(*bench.eeprom == before);
        bench.storeSomethingElse();
        EXPECT_TRUE(*bench.eeprom == before);
        // Lets the remaining overflows pass. The last is due 1999 ms after the start, so a wait of
        // 2000 ms is enough wherever the calibration stopped.
        tSessionBench::wait(2000 * kMillisecond);
        run(bench);
        bench.expectClean();
    }
}
}
