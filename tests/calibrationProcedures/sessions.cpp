// What a procedure measures comes back from the board as it was.
#include "tests/calibrationProcedures/tProcedureBench.h"

namespace {
const nQVDOSK100::tRegisteredClass<tClient> kClient{"test::tClient"};
const nQVDOSK100::tRegisteredClass<tSupplier> kSupplier{"test::tSupplier"};

struct CalibrationProcedure : testing::Test, tProcedureBench {
    void expectStamp(u32 kind, const tSSTimeAbsolute& begin, double degrees)
    {
        EXPECT_GT(getTime(kind), begin);
        EXPECT_EQ(getTemperature(kind), degrees);
        expectClean();
    }
};

TEST_F(CalibrationProcedure, StoresEachResultWithItsOwnTimeAndTemperature)
{
    for (const double degrees : {21.0, 35.5}) {
        const tSSTimeAbsolute begin = now();
        tMemory::degrees = degrees;
        measure({0.5, degrees});
        manager->selfCalibrate(status);
        expectClean();
        EXPECT_EQ(getResult(kSelfCalibrationSection), 1 + 2 * degrees);
        expectStamp(kSelf, begin, degrees);
    }
    EXPECT_TRUE(std::isnan(getResult(kExternalCalibrationSection)));
    getTime(kExternal);
    EXPECT_EQ(takeCode(), -200445) << "there is none yet";

    const tSSTimeAbsolute begin = now();
    tMemory::degrees = 18.0;
    measure({0.0, 4.0});
    calibrateExternally(kCommit);
    expectClean();
    EXPECT_EQ(handle, nullptr);
    EXPECT_EQ(getResult(kExternalCalibrationSection), 9);
    EXPECT_EQ(getResult(kSelfCalibrationSection), 9) << "the copy";
    expectStamp(kExternal, begin, 18.0);
    EXPECT_EQ(tMemory::supplierCount, 1u);
}

TEST_F(CalibrationProcedure, ForgetsWhatIsCancelled)
{
    measure({0.0, 1.0});
    calibrateExternally(kCancel);
    manager->openSession(u"", handle, status);
    manager->closeSession(kCommit, handle, status);
    expectClean();
    EXPECT_TRUE(std::isnan(getResult(kExternalCalibrationSection)));
    EXPECT_EQ(getTemperature(kExternal), 25.0) << "a commit is a calibration, even without results";
}

// What a commit could not store is gone, and a self-calibration is none of its own.
TEST_F(CalibrationProcedure, StoresOnlyWhatItsSessionCollected)
{
    const auto commitNothing = [&] {
        manager->openSession(u"", handle, status);
        manager->closeSession(kCommit, handle, status);
        expectClean();
        EXPECT_TRUE(std::isnan(getResult(kExternalCalibrationSection)));
    };
    measure({0.0, 1.0});
    tMemory::failing = "flush";
    calibrateExternally(kCommit);
    EXPECT_EQ(takeCode(), tMemory::kFailure);
    tMemory::failing.clear();
    commitNothing();

    measure({0.0, 4.0});
    manager->selfCalibrate(status);
    commitNothing();
    EXPECT_EQ(getResult(kSelfCalibrationSection), 9) << "nothing replaces it";
}

TEST_F(CalibrationProcedure, NeedsNoThermometer)
{
    tMemory::degrees = NAN;
    manager->selfCalibrate(status);
    expectClean();
    getTemperature(kSelf);
    EXPECT_EQ(takeCode(), -200445);
}

TEST_F(CalibrationProcedure, HasOneSession)
{
    void* other = nullptr;
    manager->closeSession(kCommit, handle, status);
    EXPECT_EQ(takeCode(), -200112) << "there is none";
    manager->closeSession(kCancel, handle, status);
    expectClean();
    EXPECT_TRUE(tMemory::chip[kExternalCalibrationSection].empty());

    measure({0.0, 4.0});
    manager->openSession(u"", handle, status);
    collector->collect({}, status);
    manager->openSession(u"", other, status);
    EXPECT_EQ(takeCode(), -225346);
    manager->openSession(u"wrong", other, status);
    EXPECT_EQ(takeCode(), -200110);
    manager->closeSession(kCommit, other, status);
    EXPECT_EQ(takeCode(), -200112);
    manager->closeSession(kCommit, handle, status);
    expectClean();
    EXPECT_EQ(getResult(kExternalCalibrationSection), 9) << "of the first";
}

TEST_F(CalibrationProcedure, IsGuardedByTwoPasswords)
{
    manager->changePassword(u"", u"Abcde", status);
    EXPECT_EQ(takeCode(), -200109);
    manager->changePassword(u"", u"Abcd", status);
    expectClean();

    tCalibrationContext second;
    second.setI32Attribute(kTextRecordAttribute, 14691, status);
    auto& chip = tMemory::chip[kExternalCalibrationSection];
    tMemory::cache[kExternalCalibrationSection][second] = chip[second] = toValue(tWString(u"Maker"), status);
    const tMemory::tSections before = tMemory::chip;
    for (const auto& [password, code] :
         {std::pair{u"Abcd", 0}, {u"Maker", 0}, {u"abcd", -200110}, {u"", -200110}, {u"Abc", -200110}}) {
        manager->openSession(password, handle, status);
        EXPECT_EQ(takeCode(), code);
        EXPECT_EQ(handle != nullptr, code == 0);
        manager->closeSession(kCancel, handle, status);
        expectClean();
    }
    manager->changePassword(u"abcd", u"new", status);
    EXPECT_EQ(takeCode(), -200110);
    EXPECT_TRUE(tMemory::holds(tMemory::chip, before));
}

// A number where the password should be, and one in place of coefficients.
TEST_F(CalibrationProcedure, ChangesNothingWithAValueOfTheWrongType)
{
    measure({0.0, 1.0});
    manager->selfCalibrate(status);
    const tMemory::tSections good = tMemory::chip;
    tMemory::measured = toValue(7.0, status);
    manager->selfCalibrate(status);
    EXPECT_EQ(takeCode(), -89000);
    EXPECT_TRUE(tMemory::holds(tMemory::chip, good));
    EXPECT_TRUE(tMemory::holds(tMemory::cache, good))
        << "the time alone would reach the board with the next result";

    tCalibrationContext password;
    password.setI32Attribute(kTextRecordAttribute, 14692, status);
    tMemory::cache[kExternalCalibrationSection][password] = toValue(1234, status);
    manager->changePassword(u"", u"new", status);
    EXPECT_EQ(takeCode(), -89000);
    manager->openSession(u"", handle, status);
    EXPECT_EQ(takeCode(), -89000);
    EXPECT_EQ(handle, nullptr);
    EXPECT_TRUE(tMemory::holds(tMemory::chip, good));
}

TEST_F(CalibrationProcedure, KeepsAText)
{
    std::u16string text;
    manager->getCalibrationText(text, status);
    EXPECT_EQ(text, u"");
    manager->setCalibrationText(u"Lab 3", status);
    expectClean();
    manager->setCalibrationText(u"Lab 34", status);
    EXPECT_EQ(takeCode(), 200013);
    manager->getCalibrationText(text, status);
    EXPECT_EQ(text, u"Lab 34") << "all of it";
    EXPECT_EQ(manager->getCalibrationTextLimit(status), 5u);
    EXPECT_EQ(manager->isSelfCalibrationSupported(status), 1u);
    EXPECT_EQ(manager->getCalibrationInfoValue(status),
              getCapabilityRecords()[0].calibration->informationValue);
    expectClean();
}

// Wherever the storage fails: the error is reported, nobody stays connected, and the next calibration works.
TEST_F(CalibrationProcedure, SurvivesAFailingStorage)
{
    for (const char* operation : {"connect", "begin", "select", "store", "flush", "copy"}) {
        SCOPED_TRACE(operation);
        tMemory::failing = operation;
        manager->copyCalibrationSection(status);
        takeCode();
        manager->openSession(u"", handle, status);
        if (takeCode() == 0) {
            collector->collect({}, status);
            manager->closeSession(kCommit, handle, status);
            EXPECT_EQ(takeCode(), tMemory::kFailure);
        }
        tMemory::failing.clear();
        EXPECT_EQ(handle, nullptr);
        expectDisconnected();
        EXPECT_TRUE(tMemory::holds(tMemory::chip, tMemory::cache));

        const tSSTimeAbsolute begin = now();
        calibrateExternally(kCommit);
        expectStamp(kExternal, begin, 25.0);
    }
}

TEST_F(CalibrationProcedure, KeepsWhatWasReadBeforeTheStorageFails)
{
    manager->selfCalibrate(status);
    expectClean();
    tMemory::failing = "disconnect";
    EXPECT_EQ(getTemperature(kSelf), 25.0);
    EXPECT_EQ(takeCode(), tMemory::kFailure);
    tMemory::isConnected = false;
}

// A collector takes nothing from one board to the next.
TEST_F(CalibrationProcedure, BeginsAnewWithEachBoard)
{
    manager->openSession(u"", handle, status);
    collector->collect({}, status);
    collector->initializeCollector(&device, status);
    manager->closeSession(kCommit, handle, status);
    expectClean();
    EXPECT_TRUE(std::isnan(getResult(kExternalCalibrationSection)));
    manager->selfCalibrate(status);
    expectClean();
    EXPECT_EQ(tMemory::supplierCount, 2u);
}

TEST_F(CalibrationProcedure, NeedsADriverClientWithAStorage)
{
    nQVDOSK120::tDriverBroker::unloadDriver(kBoard, status);
    manager->initialize(&device, status);
    EXPECT_EQ(takeCode(), -50300);
    manager->openSession(u"", handle, status);
    EXPECT_EQ(takeCode(), -200445);
    std::u16string text;
    manager->getCalibrationText(text, status);
    EXPECT_EQ(takeCode(), -50004);
    load();
    manager->initialize(&device, status);
    manager->selfCalibrate(status);
    expectClean();
}
}
