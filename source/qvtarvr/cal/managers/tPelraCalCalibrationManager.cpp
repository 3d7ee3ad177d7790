#include "source/qvtarvr/cal/managers/tPelraCalCalibrationManager.h"

#include "includes/qvhavr/createAs.h"
#include "includes/qvpellox/mxa/nString.h"
#include "platform/qvkwalp/reportKeys.h"
#include "source/qvtarvr/cal/calibrators/iHOLQCalBlobUpdater.h"
#include "source/qvtarvr/cal/calibrators/tPelraCalBoardCalibrator.h"
#include "source/qvtarvr/cal/managers/tAIRuntimeManager.h"
#include "source/qvtarvr/cal/managers/tAORuntimeManager.h"
#include "source/qvtarvr/cal/managers/tCalPWMRuntimeManager.h"
#include "source/qvtarvr/cal/managers/tTARVEEPROMRuntimeManager.h"
#include "source/qvtarvr/cal/timeCounts.h"
#include "source/qvtarvr/driverRequests.h"
#include "source/qvtarvr/tChildDeviceDisabler.h"

namespace nQVUJR100 {
using namespace nQVUJP100; // sections and records

static constexpr tErrorSource kSource{"source/qvtarvr/cal/managers/tPelraCalCalibrationManager"};

constexpr u32 kCommitSession = 0, kCancelSession = 1;
constexpr i32 kMissingComponent = -200157;

tPelraCalCalibrationManager::tPelraCalCalibrationManager() = default;

tPelraCalCalibrationManager::~tPelraCalCalibrationManager()
{
    void* handle = session;
    dropped([&](tStatus2& scratch) { closeSession(kCancelSession, handle, scratch); });
    dropped([&](tStatus2& scratch) { releaseRoutes(scratch); });
}

void tPelraCalCalibrationManager::attachDevice(const tGUID& boardDevice,
                                               const tDeviceCapabilityRecord* boardRecord,
                                               tDriverProxy* board, tStatus2& status)
{
    if (status.code < 0) return;
    record = boardRecord;
    device = boardDevice;
    driver.reset(board->getDriver(status));
    if (status.code < 0) return;
    allocating(status.code, [&] {
        childDeviceDisabler = std::make_unique<tChildDeviceDisabler>(*driver, status);
        eeprom = std::make_unique<tTARVEEPROMRuntimeManager>();
    });
    if (eeprom) eeprom->open(driver.get(), status);
    if (status.code < 0) eeprom.reset(); // then nothing works
}

// ------------------------------------------------------------------------------- the EEPROM and the board

bool tPelraCalCalibrationManager::requireEEPROM(u32 line, tStatus2& status) const
{
    if (status.code >= 0 && !eeprom) kSource.report(status, -50004, line);
    return status.code >= 0;
}

void tPelraCalCalibrationManager::connectEEPROM(tStatus2& status)
{
    if (!isSessionConnected) eeprom->connect(status);
}

// A session stays connected, and on its section.
void tPelraCalCalibrationManager::disconnectEEPROM(tStatus2& status)
{
    if (isSessionConnected)
        eeprom->selectSection(kExternalCalibrationSection, status);
    else
        eeprom->disconnect(status);
}

template <class Steps> void tPelraCalCalibrationManager::withConnection(tStatus2& status, Steps&& steps)
{
    bracketed(
        status, [&](tStatus2& scratch) { connectEEPROM(scratch); },
        [&](tStatus2& scratch) { disconnectEEPROM(scratch); }, steps);
}

// Nobody else uses the board during the steps.
template <class Steps> void tPelraCalCalibrationManager::withWriteAccess(tStatus2& status, Steps&& steps)
{
    const auto withoutChildren = [&] {
        bracketed(
            status, [&](tStatus2& scratch) { childDeviceDisabler->disableAll(scratch); },
            [&](tStatus2& scratch) { childDeviceDisabler->enableAll(scratch); },
            [&] {
                withReserved(*driver, tDriver::kReserveBoard, tDriver::kReleaseBoard, status,
                             [&] { withEEPROMAccess(*eeprom, kForWriting, status, steps); });
            });
    };
    if (hasRoutes) return withoutChildren();
    withReserved(*driver, tDriver::kReserveRoutes, tDriver::kReleaseRoutes, status, withoutChildren);
}

void tPelraCalCalibrationManager::reserveRoutes(tStatus2& status)
{
    if (status.code < 0 || hasRoutes) return;
    driver->control(tDriver::kReserveRoutes, nullptr, nullptr, status);
    hasRoutes = status.code >= 0;
}

void tPelraCalCalibrationManager::releaseRoutes(tStatus2& status)
{
    if (!hasRoutes) return;
    driver->control(tDriver::kReleaseRoutes, nullptr, nullptr, status);
    hasRoutes = status.code < 0;
}

// ------------------------------------------------------------------------------------------- calibrations

void tPelraCalCalibrationManager::openSession(const std::u16string& password, void*& handle, tStatus2& status)
{
    if (status.code < 0) return;
    if (!record || !record->calibration->hasExternalCalibration) return kSource.report(status, -200445, 164);
    if (!checkPassword(password, status)) return kSource.report(status, -200110, 198);
    if (session) return kSource.report(status, -224628, 181);

    const bool staysConnected = !record->calibration->informationTable;
    if (staysConnected) eeprom->connect(status);
    isSessionConnected = staysConnected && status.code >= 0;
    withConnection(status, [&] { sessionImage = readSection(kExternalCalibrationSection, status); });
    isAdjustmentAttempted = isAdjusted = false;
    if (status.code >= 0) {
        session = handle = static_cast<nQVSEK100::iCalibrationManager*>(this);
        return;
    }
    handle = nullptr;
    isSessionConnected = false;
    merged(status, [&](tStatus2& scratch) { eeprom->disconnect(scratch); });
}

void tPelraCalCalibrationManager::closeSession(u32 action, void*& handle, tStatus2& status)
{
    if (status.code < 0) return;
    if (handle != session || (!session && action == kCommitSession))
        return kSource.report(status, -200112, 218);
    if (!session) return;
    session = handle = nullptr;

    tOutcome outcome = kForgotten;
    if (action == kCommitSession && !isAdjustmentAttempted) outcome = kRenewed;
    if (action == kCommitSession && isAdjusted) outcome = kAdjusted;
    withConnection(status, [&] {
        eeprom->selectSection(kExternalCalibrationSection, status);
        finishSession(outcome, sessionImage, status);
    });
    isSessionConnected = false;
    merged(status, [&](tStatus2& scratch) { eeprom->disconnect(scratch); });
    merged(status, [&](tStatus2& scratch) { releaseRoutes(scratch); });
}

// Measures into the selected section. The parts of a calibration take the board's resources, so they are
// there only while it runs.
template <class Run> void tPelraCalCalibrationManager::runCalibrator(tStatus2& status, Run&& run)
{
    allocating(status.code, [&] {
        const std::string host = driver->getHostName(status);
        tAIRuntimeManager ai(*driver, *record, status);
        tAORuntimeManager ao(host, device, *record, status);
        tCalPWMRuntimeManager pwm(host, device, *record, status);
        tPelraCalSWCalibrationLib library;
        const auto calibrator =
            createAs<tPelraCalBoardCalibrator>(record->calibration->boardCalibratorClass, status);
        reserveRoutes(status);
        if (status.code < 0) return;
        calibrator->initialize(eeprom.get(), &ai, &ao, &pwm, &library, record, driver.get(), status);
        if (status.code >= 0) run(*calibrator);
        stampMeasurements(*calibrator, status);
        merged(status, [&](tStatus2& scratch) { pwm.destroyRuntime(scratch); });
        merged(status, [&](tStatus2& scratch) { ai.destroyRuntime(scratch); });
        merged(status, [&](tStatus2& scratch) { ao.destroyRuntime(scratch); });
    });
}

void tPelraCalCalibrationManager::stampMeasurements(iPelraCalBoardCalibrator& calibrator, tStatus2& status)
{
    const auto write = [&](u32 stamp, double value) {
        const float stored = static_cast<float>(value);
        eeprom->writeRecordById(stamp, &stored, sizeof stored, status);
    };
    if (eeprom->getSection(status) == kExternalCalibrationSection)
        write(kReferenceVoltageRecord, calibrator.getReferenceVoltage(status));
    if (record->calibration->hasTemperatureSensor)
        write(kCalibrationTemperatureRecord, calibrator.readBoardTemperature(status));
}

static void checkReference(double volts, const tVoltageReference& allowed, tStatus2& status)
{
    using enum nQVKWAL100::tReportKey;
    if (volts >= allowed.low && volts <= allowed.high) return;
    nQVKWAL100::tStatus2Description limits;
    dropped([&](tStatus2& scratch) {
        limits.addReportItem(kLowestItem, allowed.low, scratch);
        limits.addReportItem(kHighestItem, allowed.high, scratch);
    });
    kSource.report(status, -200153, 601, limits);
}

void tPelraCalCalibrationManager::externalCalibrate(double referenceVoltage, tStatus2& status)
{
    if (!requireEEPROM(589, status)) return;
    isAdjustmentAttempted = true;
    checkReference(referenceVoltage, *record->calibration->externalReference, status);
    if (status.code < 0) return;
    if (!session) return kSource.report(status, -50150, 608);

    withConnection(status, [&] {
        eeprom->selectSection(kExternalCalibrationSection, status);
        const tSectionImage before = readSection(kExternalCalibrationSection, status);
        runCalibrator(status, [&](iPelraCalBoardCalibrator& calibrator) {
            calibrator.externalCalibrate(referenceVoltage, status);
        });
        if (status.code < 0) restoreSection(before); // a good adjustment before this one still counts
    });
    if (status.code == kMissingComponent) kSource.report(status.clear(), -200546, 639);
    if (status.code >= 0) isAdjusted = true;
    if (!isSessionConnected) dropped([&](tStatus2& scratch) { releaseRoutes(scratch); });
}

void tPelraCalCalibrationManager::selfCalibrate(tStatus2& status)
{
    tBaseTARVCalibrationManager::selfCalibrate(status);
    if (!requireEEPROM(499, status)) return;
    if (!isLocalHostName(driver->getHostName(status), status.code))
        return kSource.report(status, -50150, 488);
    if (session && isAdjustmentAttempted) return kSource.report(status, -224628, 493);

    // The result counts, not how the board was left.
    const auto disconnect = [&](tStatus2&) {
        dropped([&](tStatus2& scratch) { disconnectEEPROM(scratch); });
    };
    bracketed(
        status, [&](tStatus2& scratch) { connectEEPROM(scratch); }, disconnect,
        [&] {
            eeprom->selectSection(kSelfCalibrationSection, status);
            const tSectionImage before = readSection(kSelfCalibrationSection, status);
            runCalibrator(status,
                          [&](iPelraCalBoardCalibrator& calibrator) { calibrator.selfCalibrate(status); });
            finishSession(kAdjusted, before, status);
            dropped([&](tStatus2& scratch) { releaseRoutes(scratch); });
        });
    if (status.code == kMissingComponent) kSource.report(status.clear(), -200545, 521);
}

// Stores what the selected section has become, or forgets it.
void tPelraCalCalibrationManager::finishSession(tOutcome outcome, const tSectionImage& before,
                                                tStatus2& status)
{
    const bool isExternal = eeprom->getSection(status) == kExternalCalibrationSection;
    bool isStored = false;
    const auto writeBack = [&] {
        eeprom->flushCache(status);
        isStored = status.code >= 0;
        if (isStored) return;
        restoreSection(before); // at once, or the board would be left with halves of two calibrations
        dropped([&](tStatus2& scratch) { eeprom->flushCache(scratch); });
    };

    if (outcome != kForgotten) {
        const tSSTimeAbsolute now = tVUNSysInfo::getTime(&status.code);
        const i64 seconds = toCount(now, kCountSeconds, kHalfToEven, status);
        eeprom->writeRecordById(kCalibrationTimeRecord, &seconds, sizeof seconds, status);
    }
    if (outcome == kRenewed)
        withReserved(*driver, tDriver::kReserveBoard, tDriver::kReleaseBoard, status,
                     [&] { withEEPROMAccess(*eeprom, kForWriting, status, writeBack); });
    if (outcome == kAdjusted) {
        withWriteAccess(status, [&] {
            writeBack();
            if (isExternal) eeprom->copySection(status);
        });
        updateStoredCalibration(status);
    }
    if (!isStored) restoreSection(before);
}

// Tasks find the calibration in the configuration store.
void tPelraCalCalibrationManager::updateStoredCalibration(tStatus2& status)
{
    const std::string host = driver->getHostName(status);
    if (status.code >= 0) runHOLQCalBlobUpdater(*record, device, host, *eeprom, status);
}

// Empty on an error: then there is nothing that could be put back.
auto tPelraCalCalibrationManager::readSection(u32 section, tStatus2& status) -> tSectionImage
{
    tSectionImage image;
    const tEEPROMPlace place = eeprom->getSectionPlace(section, status);
    if (status.code < 0 || !allocating(status.code, [&] { image.bytes.resize(place.length); })) return {};
    image.address = place.address;
    eeprom->readBlock(image.bytes.data(), place.address, place.length, status);
    if (status.code < 0) image.bytes.clear();
    return image;
}

void tPelraCalCalibrationManager::restoreSection(const tSectionImage& before)
{
    for (u32 i = 0; i < before.bytes.size(); ++i)
        dropped([&](tStatus2& scratch) {
            u8 present = 0;
            eeprom->readBlock(&present, before.address + i, sizeof present, scratch);
            if (present != before.bytes[i])
                eeprom->writeCachedByte(before.address + i, before.bytes[i], scratch);
        });
}

void tPelraCalCalibrationManager::copyCalibrationSection(tStatus2& status)
{
    if (!requireEEPROM(549, status)) return;
    if (session && isAdjustmentAttempted) return kSource.report(status, -224628, 553);
    withConnection(status, [&] {
        withWriteAccess(status, [&] {
            eeprom->flushCache(status); // the copy is made from the chip
            eeprom->copySection(status);
        });
        updateStoredCalibration(status);
    });
}

// ------------------------------------------------------------------------------------------------- records

struct tPelraCalCalibrationManager::tRecordErrors {
    u32 noEEPROM, badKind;
    struct {
        i32 code;
        u32 line;
    } neverCalibrated[2]; // by kind
};

template <class T>
T tPelraCalCalibrationManager::readStamp(u32 stamp, u32 kind, const tRecordErrors& errors, tStatus2& status)
{
    constexpr u32 kSections[] = {kSelfCalibrationSection, kExternalCalibrationSection};
    T value{};
    if (!requireEEPROM(errors.noEEPROM, status)) return value;
    withConnection(status, [&] {
        if (kind >= std::size(kSections)) return kSource.report(status, -50003, errors.badKind);
        eeprom->selectSection(kSections[kind], status);
        eeprom->readRecordById(stamp, &value, sizeof value, status);
        const auto [code, line] = errors.neverCalibrated[kind];
        if (status.code >= 0 && value == T{}) kSource.report(status, code, line);
    });
    return status.code < 0 ? T{} : value;
}

void tPelraCalCalibrationManager::getCalibrationTime(tSSTimeAbsolute& time, u32 kind, tStatus2& status)
{
    constexpr tRecordErrors kErrors{265, 288, {{-200541, 274}, {-200543, 283}}};
    const i64 seconds = readStamp<i64>(kCalibrationTimeRecord, kind, kErrors, status);
    time = fromCount(seconds, kCountSeconds, status);
}

double tPelraCalCalibrationManager::getCalibrationTemperature(u32 kind, tStatus2& status)
{
    constexpr tRecordErrors kErrors{313, 339, {{-200542, 324}, {-200544, 334}}};
    if (status.code >= 0 && record && !record->calibration->hasTemperatureSensor)
        kSource.report(status, -200338, 346);
    return readStamp<float>(kCalibrationTemperatureRecord, kind, kErrors, status);
}

bool tPelraCalCalibrationManager::checkPassword(const std::u16string& password, tStatus2& status)
{
    bool isRight = false;
    if (!requireEEPROM(879, status)) return false;
    withConnection(status, [&] {
        eeprom->selectSection(kExternalCalibrationSection, status);
        for (const u32 text : {kPasswordRecord, kSecondPasswordRecord})
            isRight = isRight || password == eeprom->readCachedWString(text, kTextLimit, status);
    });
    return isRight && status.code >= 0;
}

void tPelraCalCalibrationManager::changePassword(const std::u16string& from, const std::u16string& to,
                                                 tStatus2& status)
{
    constexpr std::size_t kLongest = 4;
    if (status.code < 0) return;
    if (to.size() > kLongest) return kSource.report(status, -200109, 364);
    if (!requireEEPROM(373, status)) return;
    if (!checkPassword(from, status)) return kSource.report(status, -200110, 402);
    withConnection(status, [&] {
        eeprom->selectSection(kExternalCalibrationSection, status);
        withWriteAccess(status, [&] { eeprom->writeWString(kPasswordRecord, to, status); });
    });
}

void tPelraCalCalibrationManager::getCalibrationText(std::u16string& text, tStatus2& status)
{
    if (!requireEEPROM(417, status)) return;
    withConnection(status,
                   [&] { text = eeprom->readCachedWString(kCalibrationTextRecord, kTextLimit, status); });
}

void tPelraCalCalibrationManager::setCalibrationText(const std::u16string& text, tStatus2& status)
{
    if (!requireEEPROM(438, status)) return;
    withConnection(status, [&] {
        withWriteAccess(status, [&] { eeprom->writeWString(kCalibrationTextRecord, text, status); });
    });
    if (text.size() > kTextLimit) kSource.report(status, 200013, 461);
}

u32 tPelraCalCalibrationManager::getCalibrationTextLimit(tStatus2& status)
{
    return status.code < 0 ? 0 : kTextLimit;
}
u32 tPelraCalCalibrationManager::getCalibrationInfoValue(tStatus2& status)
{
    return status.code < 0 || !record ? 0 : record->calibration->informationValue;
}
}
