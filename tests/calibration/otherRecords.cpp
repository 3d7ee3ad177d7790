// What the EEPROM keeps beside the results of calibrations: a password, a text, and the states in which
// digital lines come up. They go to the chip at once and alone, also in the middle of a calibration.
#include "source/qvtarvr/eeprom/manufacturingEEPROMAccess.h"
#include "tests/calibration/tSessionBench.h"
#include "tests/support/powerupStates.h"

using namespace nQVLUD000;

namespace {
// A session bench for one fixed model that can be set up on the EEPROM bytes of an earlier bench.
// Handing those bytes to a new bench is how these tests restart the driver: what the old manager
// had only in memory is gone, and what reached the chip is still there.
struct tRecordsBench : tSessionBench {
    explicit tRecordsBench(std::shared_ptr<tEEPROMBytes> content = nullptr)
        : tSessionBench(kModelQ318, std::move(content))
    {
    }

    // Two entries go out in one call, with masks 0xF0 and 0x0F and the same output values, so a
    // write that stops between them leaves a mixture that a test can recognise.
    void setPowerupStates(u32 outputValues)
    {
        const tPowerupState states[] = {{1, 0xF0, outputValues}, {1, 0x0F, outputValues}};
        usePowerupStates(status,
                         [&](iProgPowerupPrim& primitive) { primitive.setPowerupStates(states, 2, status); });
    }
    // Puts the entries into one flat list, two numbers each: index 0 is the mask of the first
    // entry and index 1 its output values. The copy is made inside the callback, while the
    // primitive that gave the pointer is in use.
    std::vector<u32> getPowerupStates()
    {
        std::vector<u32> values;
        usePowerupStates(status, [&](iProgPowerupPrim& primitive) {
            u32 count = 0;
            const tPowerupState* states = primitive.getPowerupStates(&count, status);
            for (u32 i = 0; i < count; ++i)
                values.insert(values.end(), {states[i].tristateMask, states[i].outputValues});
        });
        return values;
    }

    // Tells by the status code whether the password is taken; a warning counts as open. The code
    // is taken before closing so that a refusal does not reach expectClean, and the cancel runs in
    // both cases, which leaves no session in the way of the next try.
    bool opensWith(const std::u16string& password)
    {
        manager->openSession(password, handle, status);
        const bool isOpen = takeCode() >= 0;
        close(kCancel);
        expectClean();
        return isOpen;
    }
};

// What the chip has, as a driver finds it that is loaded anew.
template <class Check> void afterRestart(std::shared_ptr<tEEPROMBytes> eeprom, Check&& check)
{
    tRecordsBench bench(std::move(eeprom));
    check(bench);
    bench.expectClean();
}

TEST(RecordsBesideACalibration, TakeNothingOfItToTheChip)
{
    // Outlives the inner block, so the bytes remain when the first bench and its manager are gone.
    std::shared_ptr<tEEPROMBytes> eeprom;
    {
        tRecordsBench bench;
        eeprom = bench.eeprom;
        const tRecordsBench::tBytes before = bench.getSection(bench.kExternalBase);
        bench.open();
        // The adjustment now waits without a commit. A record written by storing the whole image
        // would carry it along, and the section would differ from the copy taken before.
        bench.adjust();
        bench.setPowerupStates(0x5A);
        bench.manager->setCalibrationText(u"lab 3", bench.status);
        bench.manager->changePassword({}, u"abcd", bench.status);
        bench.expectClean();
        bench.close(bench.kCancel);
        EXPECT_EQ(bench.getSection(bench.kExternalBase), before);
    }
    afterRestart(eeprom, [](tRecordsBench& bench) {
        std::u16string text;
        bench.manager->getCalibrationText(text, bench.status);
        EXPECT_EQ(text, u"lab 3");
        EXPECT_TRUE(bench.opensWith(u"abcd"));
        EXPECT_EQ(bench.getPowerupStates()[1], 0x5Au);
    });
}

TEST(RecordsBesideACalibration, AreWrittenWhollyOrNot)
{
    constexpr i32 kLastAddress = 1023;
    constexpr u8 kTwoBytes[] = {1, 2};
    for (const auto refusals : {tRecordsBench::kOneByte, tRecordsBench::kAllBytes}) {
        u32 first = 0;
        // Moves the failure on by one byte per round until the password change goes through. From
        // "abcd" to "wxyz" the rounds 0 to 3 fail and round 4 succeeds; the break there skips the
        // increment, so first stays 4.
        for (bool hasFailed = true; hasFailed; ++first) {
            SCOPED_TRACE(std::to_string(refusals) + " refused after " + std::to_string(first));
            std::shared_ptr<tEEPROMBytes> eeprom;
            std::u16string text;
            // Asked twice in each failing round: of the manager that saw the failure and of a new
            // one on the same bytes. Both must find the old values.
            const auto expectOld = [&](tRecordsBench& bench) {
                bench.manager->getCalibrationText(text, bench.status);
                EXPECT_EQ(text, u"lab 3");
                EXPECT_TRUE(bench.opensWith(u"abcd"));
                EXPECT_FALSE(bench.opensWith(u"wxyz"));
                bench.expectClean();
            };
            {
                tRecordsBench bench;
                eeprom = bench.eeprom;
                bench.manager->changePassword({}, u"abcd", bench.status);
                bench.manager->setCalibrationText(u"lab 3", bench.status);
                bench.expectClean();
                hasFailed = bench.refusingBytes(
                    refusals, first, [&] { bench.manager->changePassword(u"abcd", u"wxyz", bench.status); });
                EXPECT_EQ(bench.takeCode(), hasFailed ? -50400 : 0);
                if (!hasFailed) break;
                // Fails in each round that gets here, as "lab 3" and "other" differ in all five
                // letters and first is 3 at most.
                bench.refusingBytes(refusals, first,
                                    [&] { bench.manager->setCalibrationText(u"other", bench.status); });
                EXPECT_EQ(bench.takeCode(), -50400);
                expectOld(bench);
                // When the chip refused all bytes, the old ones could not be put back either, so
                // the repair has to wait for a later write. Two bytes from address 1023 would run
                // on to 1024, and that call is turned down with -50013.
                if (refusals == bench.kAllBytes) {
                    EXPECT_EQ(writeEEPROM_MultiByte("Dev1", kLastAddress, kTwoBytes, 2), -50013);
                    bench.storeSomethingElse(); // what waits is still there after the failure of others
                }
            }
            afterRestart(eeprom, expectOld);
        }
        EXPECT_EQ(first, 4u) << "each letter has one byte that changes";
    }
}

TEST(PowerUpStates, ThatFailHalfWayAreMadeWholeByTheNextWriteBack)
{
    u32 first = 0;
    for (bool hasFailed = true; hasFailed; ++first) {
        SCOPED_TRACE("refused after " + std::to_string(first));
        std::shared_ptr<tEEPROMBytes> eeprom;
        {
            tRecordsBench bench;
            eeprom = bench.eeprom;
            // Unlike the password, which falls back to its old value, a failed set of states is
            // carried forward: after the next write-back both entries must have the new 0xA5,
            // whichever byte was refused.
            hasFailed = bench.refusingBytes(bench.kOneByte, first, [&] { bench.setPowerupStates(0xA5); });
            EXPECT_EQ(bench.takeCode(), hasFailed ? -50400 : 0);
            bench.storeSomethingElse();
        }
        afterRestart(eeprom, [](tRecordsBench& bench) {
            // The last pair, 0xFF and 0, belongs to an entry that setPowerupStates does not write;
            // it has to read the same in each round.
            EXPECT_EQ(bench.getPowerupStates(), (std::vector<u32>{0xF0, 0xA5, 0x0F, 0xA5, 0xFF, 0}));
        });
    }
    // There is no break here, so first ends one above the round that succeeded: more than 4 means
    // that at least four rounds failed.
    EXPECT_GT(first, 4u);
}
}
