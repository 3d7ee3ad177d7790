// What sessions allow, and the records that a manager keeps.
#include "source/qvtarvr/cal/managers/tAIRuntimeManager.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "tests/calibration/tSessionBench.h"

using namespace nQVUJR100;

namespace {
// Each test gets a new bench, and as the bench is a base class of the fixture, its members are
// used by their bare names.
struct CalibrationSession : testing::Test, tSessionBench {};

TEST_F(CalibrationSession, ForgetsWhatIsCancelled)
{
    const tEEPROMBytes before = *eeprom;
    open();
    adjust();
    expectClean();
    close(kCancel);
    EXPECT_EQ(handle, nullptr);
    expectClean();

    open();
    adjust();
    // This session is dropped together with its manager and not closed; the board must be free
    // afterwards all the same.
    manager.reset(); // in the middle of a session
    expectClean();
    expectFree();

    createManager();
    open();
    // Commits a session in which nothing was adjusted. Had one of the two abandoned adjustments
    // survived, this commit would store it.
    close(kCommit); // stores all that is in the image: here a new time
    expectClean();
    // The section begins with 8 bytes that hold the time, and getResults skips them. So the
    // results must equal the old ones, while the section as a whole must differ.
    EXPECT_EQ(getResults(kExternalBase),
              tBytes(before.begin() + kExternalBase + 8, before.begin() + kExternalBase + kSectionLength));
    EXPECT_NE(getSection(kExternalBase),
              tBytes(before.begin() + kExternalBase, before.begin() + kExternalBase + kSectionLength));
    // From the self section on, the chip is unchanged. A commit after an adjustment writes both
    // sections, as GoesOnAfterOtherOperations checks.
    EXPECT_TRUE(std::equal(before.begin() + kSelfBase, before.end(), eeprom->begin() + kSelfBase));
}

TEST_F(CalibrationSession, IsOneAtATime)
{
    void* other = nullptr;
    // Without a session a commit fails with -200112, but a cancel is accepted, so a test may
    // cancel without knowing whether a session is open.
    close(kCommit);
    EXPECT_EQ(takeCode(), -200112) << "there is none";
    close(kCancel);
    expectClean();
    adjust();
    EXPECT_EQ(takeCode(), -50150);

    open();
    adjust();
    // The refused caller gets no usable handle, and closing with what it has must not end the
    // session that is open.
    manager->openSession({}, other, status);
    EXPECT_EQ(takeCode(), -224628);
    manager->closeSession(kCommit, other, status);
    EXPECT_EQ(takeCode(), -200112);
    // Both operations would write a section while an adjustment waits, so they are refused. In a
    // session without an adjustment a self-calibration is allowed, as GoesOnAfterOtherOperations
    // shows.
    manager->selfCalibrate(status);
    EXPECT_EQ(takeCode(), -224628);
    manager->copyCalibrationSection(status);
    EXPECT_EQ(takeCode(), -224628);

    // Read from the chip while the adjustment still waits, so these are the old results. After all
    // the refusals the commit must still bring the new ones.
    const tBytes before = getResults(kExternalBase);
    close(kCommit);
    expectClean();
    EXPECT_NE(getResults(kExternalBase), before);
    expectFree();
}

TEST_F(CalibrationSession, KeepsAnAdjustmentWhenTheNextOneFails)
{
    const tDeviceCapabilityRecord& record = *findCapabilityRecord(model.productID, status.code);
    // Each case spoils a second adjustment in its own way, names the code it must answer, and
    // leaves the board fit for the steps after it.
    const struct {
        i32 code;
        std::function<void()> adjustAgain;
    } cases[] = {
        {-200153, [&] { adjust(volts * 10); }}, // a typing error
        {-50103,
         [&] {
             // Lives until the end of the lambda, so the inputs are free again before the session
             // is closed.
             const tAIRuntimeManager task(driver, record, status); // has the inputs
             adjust();
         }},
        {-200546,
         [&] {
             // The adjustment still claims the usual voltage while the input has 0, and that
             // disagreement is the error. The input is set back because the calibration at the end
             // of the round needs it.
             board.setInput(0, 0.0); // the reference came loose
             adjust();
             board.setInput(0, volts);
         }},
    };
    for (const auto& [code, adjustAgain] : cases) {
        // Changes the board in each round, so that its right results differ from those of the
        // round before. Otherwise a commit that stored nothing could go unnoticed.
        board.faults.adcGainError /= 2;
        open();
        adjust();
        adjustAgain();
        EXPECT_EQ(takeCode(), code);
        close(kCommit);
        expectClean();
        expectFree();
        // What the first adjustment stored is compared with a calibration in which nothing went
        // wrong; equal results mean that the failed adjustment left no trace.
        const tBytes stored = getResults(kExternalBase);
        calibrateExternally();
        EXPECT_EQ(stored, getResults(kExternalBase)) << code;
    }
}

// Records can be asked for and written between two adjustments, and do not disturb them.
TEST_F(CalibrationSession, GoesOnAfterOtherOperations)
{
    calibrateExternally();
    const tBytes expected = getResults(kExternalBase);
    open();
    manager->selfCalibrate(status); // nothing is adjusted yet
    adjust();
    tSSTimeAbsolute time;
    manager->getCalibrationTime(time, 0, status);
    EXPECT_GT(time, tSSTimeAbsolute(1'700'000'000));
    manager->setCalibrationText(u"lab 3", status);
    // The password changes in the middle of the session, which goes on with the handle it has.
    manager->changePassword({}, u"abcd", status);
    expectClean();
    // A second adjustment in the same session; the commit must give the same results as the
    // undisturbed calibration at the start.
    adjust();
    close(kCommit);
    expectClean();
    EXPECT_EQ(getResults(kExternalBase), expected);
    EXPECT_EQ(getSection(kSelfBase), getSection(kExternalBase));
}

// What each operation asks of the driver: nobody else is on the board while its EEPROM is written.
TEST_F(CalibrationSession, ReservesTheBoardToWrite)
{
    using tCodes = std::vector<u32>;
    constexpr u32 kCountChildren = 0x23;
    // Whole vectors are compared, so one request more, one fewer or one in another place fails the
    // test.
    const tCodes whole{5, kCountChildren, 12, 13, kCountChildren, 6};
    // Empties the list as it returns it, so each comparison sees the requests since the last one.
    // The first call throws away those of the set-up.
    const auto takeCodes = [] { return std::exchange(tWatchedDriver::codes, {}); };
    takeCodes();
    manager->setCalibrationText(u"text", status);
    EXPECT_EQ(takeCodes(), whole);
    manager->copyCalibrationSection(status);
    EXPECT_EQ(takeCodes(), whole);
    open();
    close(kCommit);
    // A session without an adjustment, opened and committed, sends just the requests 12 and 13 and
    // none of the four around them.
    EXPECT_EQ(takeCodes(), (tCodes{12, 13}));
    calibrateExternally();
    EXPECT_EQ(takeCodes(), whole);
    manager->setCalibrationText(u"text", status);
    EXPECT_EQ(takeCodes(), whole);
    expectClean();
}

TEST_F(CalibrationSession, TakesTheReferenceThatTheBoardCanMeasure)
{
    open();
    // One value just outside each limit, one with the wrong sign, and NaN. Ordered comparisons
    // with NaN are false, so a check for "below 3.5 or above 4.0" would let it through.
    for (const double refused : {3.49, 4.01, -3.9, std::nan("")}) {
        adjust(refused);
        // Has to be read before takeCode, which clears the status. The first two lines carry the
        // limits, the lower one first.
        const auto* description =
            dynamic_cast<const nQVKWAL100::tStatus2Description*>(status.getDescription());
        ASSERT_NE(description, nullptr);
        EXPECT_EQ(std::get<double>(description->getLines().at(0).value), 3.5);
        EXPECT_EQ(std::get<double>(description->getLines().at(1).value), 4.0);
        EXPECT_EQ(takeCode(), -200153);
    }
    // The limit itself is allowed. The input is set to the same voltage, since a reference that
    // differs from what the board measures is an error of its own.
    board.setInput(0, 3.5);
    adjust(3.5);
    close(kCancel);
    expectClean();
}

TEST_F(CalibrationSession, NeedsAPassword)
{
    // Five characters are too many and give -200109; the four of "abcd" are accepted below.
    manager->changePassword({}, u"12345", status);
    EXPECT_EQ(takeCode(), -200109);
    manager->changePassword(u"no", u"abcd", status);
    EXPECT_EQ(takeCode(), -200110);
    manager->changePassword({}, u"abcd", status);
    expectClean();
    const struct {
        const char16_t* password;
        i32 code;
    } cases[] = {{u"abcd", 0}, {u"", 0}, {u"ABCD", -200110}, {u"abc", -200110}}; // the second one is empty
    // "ABCD" shows that upper and lower case differ, and "abc" that the beginning of the password
    // is not enough.
    for (const auto& [password, code] : cases) {
        manager->openSession(password, handle, status);
        EXPECT_EQ(takeCode(), code);
        // Runs after refusals too. An open session left over from one round would make the next
        // one fail with -224628.
        close(kCancel);
    }
    expectClean();
}

TEST_F(CalibrationSession, LeavesRecords)
{
    // Starts with a value other than the default, so that it shows if a failing call leaves the
    // time as it was.
    tSSTimeAbsolute time(1);
    for (const auto& [kind, code] : {std::pair{0u, -200541}, {1u, -200543}, {2u, -50003}}) {
        manager->getCalibrationTime(time, kind, status);
        EXPECT_EQ(takeCode(), code);
        EXPECT_EQ(time, tSSTimeAbsolute());
    }
    manager->getCalibrationTemperature(0, status);
    EXPECT_EQ(takeCode(), -200338) << "this model has no sensor";

    std::u16string text;
    // Six letters meet a limit of five: the text is stored as "sixsi", and the positive code is a
    // warning, not an error.
    manager->setCalibrationText(u"sixsix", status);
    EXPECT_EQ(takeCode(), 200013);
    manager->getCalibrationText(text, status);
    EXPECT_EQ(text, u"sixsi");
    manager->setCalibrationText(u"", status);
    manager->getCalibrationText(text, status);
    EXPECT_EQ(text, u"");
    EXPECT_EQ(manager->getCalibrationTextLimit(status), 5u);
    EXPECT_EQ(manager->getCalibrationInfoValue(status), 12u);
    expectClean();
}

// As the framework finds it. Every manager sees what the others have stored.
TEST_F(CalibrationSession, StartsAtTheDriverClient)
{
    using tBroker = nQVSEK100::iCalibrationManagerBroker;
    tObject* object = nQVDOSK120::tDriverBroker::createDriverClient(kDevice, status);
    auto* client = nQVBRQ100::cast<nQVDOSK120::iDriverClient>(object);
    ASSERT_NE(client, nullptr);
    auto* broker =
        nQVBRQ100::cast<tBroker>(client->getInterface(tBroker::staticGetClass(status.code), status));
    ASSERT_NE(broker, nullptr);
    // Reached through the client object, so it must not be used after destroyDriverClient.
    nQVSEK110::iCalibrationManager* found = broker->getCalibrationManager(status);
    ASSERT_NE(found, nullptr);
    manager->setCalibrationText(u"seen", status);
    std::u16string text;
    found->getCalibrationText(text, status);
    EXPECT_EQ(text, u"seen");
    // The session stays open until the client is destroyed, which then has to end it and free the
    // board.
    found->openSession({}, handle, status);
    nQVDOSK120::tDriverBroker::destroyDriverClient(object, status); // with the session
    expectClean();
    expectFree();
}

TEST(CalibrationRecords, HaveTheTemperatureOfTheBoard)
{
    constexpr double kDegrees = 0.2; // the curve of the converter is not taken out
    tSessionBench bench(kModelQ318);
    // Kind 1 asks for the temperature of the external calibration, kind 0 for that of the
    // self-calibration. Before the first calibration there is none.
    bench.manager->getCalibrationTemperature(1, bench.status);
    EXPECT_EQ(bench.takeCode(), -200544);
    bench.board.setTemperature(31);
    bench.calibrateExternally();
    bench.expectClean();
    EXPECT_NEAR(bench.manager->getCalibrationTemperature(1, bench.status), 31, kDegrees);
    // The external calibration writes its results to both sections, so the self-calibration has
    // the same temperature until it is made anew.
    EXPECT_NEAR(bench.manager->getCalibrationTemperature(0, bench.status), 31, kDegrees);

    bench.board.setTemperature(40);
    bench.manager->selfCalibrate(bench.status);
    EXPECT_NEAR(bench.manager->getCalibrationTemperature(0, bench.status), 40, kDegrees);
    // The board is still at 40, so the 31 that follows cannot be a new measurement: it comes from
    // the external section, which is copied over that of the self-calibration.
    bench.manager->copyCalibrationSection(bench.status);
    EXPECT_NEAR(bench.manager->getCalibrationTemperature(0, bench.status), 31, kDegrees);
    EXPECT_EQ(bench.getSection(bench.kSelfBase), bench.getSection(bench.kExternalBase));
    bench.expectClean();
    bench.expectFree();
}
}
