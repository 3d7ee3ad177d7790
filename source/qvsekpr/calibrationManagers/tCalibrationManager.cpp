/*
 * Runs calibrations of one board and keeps their texts, password and stamps in the board's
 * storage. initialize connects the board and fetches storage, info provider and collector, along
 * with two support flags that the calibration and password methods check before they do any work.
 * An external calibration spans openSession and closeSession, between which the caller can measure
 * with the collector from getInterface, while selfCalibrate collects, stamps and stores in one
 * call. Access to the records goes through withStorage, with writes nested in withTransaction.
 */
#include "source/qvsekpr/calibrationManagers/tCalibrationManager.h"

#include "includes/qvhavr/bracketed.h"
#include "includes/qvhavr/tErrorSource.h"
#include "source/qvsekpr/tNamedObject.h"
#include "source/qvtarvr/cal/procedureAttributes.h"
#include "source/qvtarvr/cal/tCalibrationContext.h"
#include "source/qvtarvr/cal/values.h"

namespace nQVSEKPR4UJR100 {
using namespace nQVSEK110;
using nQVBIM100::tValuePtr;

static constexpr tErrorSource kSource{"source/qvsekpr/calibrationManagers/tCalibrationManager"};
constexpr i32 kNotSupported = -200445, kWrongPassword = -200110;

void tCalibrationManager::initialize(tDriverProxy* device, tStatus2& status)
{
    if (status.code < 0) return;
    if (!device) return kSource.report(status, -50150, 78);
    // A second call starts from nothing, because session, collector and interface pointers belong
    // to the board before.
    close();
    board.open(*device, status);
    storage = board.getInterface<iCalibrationStorage>(status);
    info = board.getInterface<iCalibrationInfoProvider>(status);
    hasExternalCalibration = getInfo<u32>(kHasExternalCalibration, status);
    hasSelfCalibration = getInfo<u32>(kHasSelfCalibration, status);
    allocating(status.code, [&] {
        const tWString className = getInfo<tWString>(kCollectorClass, status);
        collector = createNamed<iCalibrationDataCollector>(className, status);
    });
    if (collector) collector->initializeCollector(board.getDriver(), status);
    // A failure in any step takes everything down again. The support flags are then 0, so
    // openSession and selfCalibrate answer kNotSupported before they reach the null collector.
    if (status.code < 0) close();
}

// The collector goes before the board, whose driver it was initialized with. An open session ends
// here too, without storing.
void tCalibrationManager::close()
{
    session = nullptr;
    hasExternalCalibration = hasSelfCalibration = 0;
    collector.reset();
    info = nullptr;
    storage = nullptr;
    board.close();
}

// The manager keeps ownership, so the pointer is good until the next initialize or the end of the
// manager. Asking for another class yields null and leaves the status as it was.
tObject* tCalibrationManager::getInterface(const tClass& wanted, tStatus2& status)
{
    const bool isCollector = wanted == tClass(&iCalibrationDataCollector::___classID);
    return status.code >= 0 && isCollector ? collector.get() : nullptr;
}

template <class T> T tCalibrationManager::getInfo(i32 attribute, tStatus2& status)
{
    tValuePtr value;
    // info is null before initialize and after a failed one. The error is set here so that callers
    // such as getCalibrationTextLimit need no check of their own.
    if (status.code >= 0 && !info) status.code = -50004;
    if (status.code >= 0) info->getInfoValue({}, attribute, value, status);
    return fromValue<T>(value, status);
}

u32 tCalibrationManager::getCalibrationTextLimit(tStatus2& status)
{
    return getInfo<u32>(kTextLimit, status);
}
u32 tCalibrationManager::getCalibrationInfoValue(tStatus2& status)
{
    return getInfo<u32>(kBoardInformation, status);
}
u32 tCalibrationManager::isSelfCalibrationSupported(tStatus2& status)
{
    // The answer was read once by initialize. Before that it is 0, without an error.
    return status.code < 0 ? 0 : hasSelfCalibration;
}

// ------------------------------------------------------------------------------------------- calibrations

void tCalibrationManager::openSession(const std::u16string& password, void*& handle, tStatus2& status)
{
    if (status.code < 0) return;
    if (!hasExternalCalibration) return kSource.report(status, kNotSupported, 224);
    // The password is checked ahead of the open session, so a wrong one gives kWrongPassword even
    // while a session is open.
    if (!checkPassword(password, status)) return kSource.report(status, kWrongPassword, 219);
    if (session) return kSource.report(status, -225346, 214);
    // The handle is the address of this object, and session doubles as the flag for an open
    // session: null means that there is none.
    session = handle = static_cast<nQVSEK100::iCalibrationManager*>(this);
    collector->setContext({}, status);
    collector->clearData(status); // of earlier sessions and self-calibrations
    // If the collector can't be prepared, the session is taken back, and the caller holds no
    // handle that closeSession would accept as an open one.
    if (status.code < 0) session = handle = nullptr;
}

void tCalibrationManager::closeSession(u32 action, void*& handle, tStatus2& status)
{
    constexpr u32 kCommit = 0;
    if (status.code < 0) return;
    // With no session open, a null handle passes for any action but kCommit: action 1 returns
    // quietly in the next line, action 0 gives -200112.
    if (handle != session || (!session && action == kCommit)) return kSource.report(status, -200112, 254);
    if (!session) return;
    // The session ends before anything is stored, so a commit that fails can't be repeated with
    // the same handle.
    session = handle = nullptr;
    if (action != kCommit) return collector->clearData(status);
    // Time and temperature become entries of the collected data, which store then writes. They
    // have to be there first.
    collector->stamp(kExternalCalibrationSection, status);
    collector->store(kExternalCalibrationSection, status);
}

// Asks for neither password nor session. What it measured stays in the collector afterwards, which
// is why openSession clears the data.
void tCalibrationManager::selfCalibrate(tStatus2& status)
{
    constexpr i32 kSelfCalibration = 14734;
    if (status.code < 0) return;
    if (!hasSelfCalibration) return kSource.report(status, kNotSupported, 524);
    tCalibrationContext adjustment;
    adjustment.setI32Attribute(kAdjustmentType, kSelfCalibration, status);
    // An empty context replaces the one set before, so the adjustment alone describes what to
    // collect.
    collector->setContext({}, status);
    collector->collect(adjustment, status);
    collector->stamp(kSelfCalibrationSection, status);
    collector->store(kSelfCalibrationSection, status);
}

void tCalibrationManager::copyCalibrationSection(tStatus2& status)
{
    if (status.code < 0) return;
    if (!hasExternalCalibration) return kSource.report(status, kNotSupported, 564);
    withStorage(status, [&] { withTransaction(status, [&] { storage->copySection(status); }); });
}

// ------------------------------------------------------------------------------------------------- records

template <class Steps> void tCalibrationManager::withStorage(tStatus2& status, Steps&& steps)
{
    // The lambdas below dereference storage, so a missing one has to become an error before
    // bracketed gets them.
    if (status.code >= 0 && !storage) status.code = -50004;
    bracketed(
        status, [&](tStatus2& scratch) { storage->connect(scratch); },
        [&](tStatus2& scratch) { storage->disconnect(scratch); }, steps);
}

// Belongs inside withStorage, which makes the check for a null storage that is left out here.
template <class Steps> void tCalibrationManager::withTransaction(tStatus2& status, Steps&& steps)
{
    bracketed(
        status, [&](tStatus2& scratch) { storage->beginTransaction(scratch); },
        [&](tStatus2& scratch) { storage->endTransaction(scratch); }, steps);
}

// The storage finds a value of the wanted type, and may leave it.
template <class T> T tCalibrationManager::readValue(const tCalibrationContext& record, tStatus2& status)
{
    // A record that the storage leaves alone comes back as T{}, for example 0.0 for a double.
    tValuePtr value = toValue(T{}, status);
    storage->readValue(record, value, status);
    return fromValue<T>(value, status);
}

static tCalibrationContext makeTextRecord(i32 record, tStatus2& status)
{
    tCalibrationContext context;
    context.setI32Attribute(kTextRecordAttribute, record, status);
    return context;
}

// Needs a connected storage. The section is the caller's business: changePassword selects one
// first, setCalibrationText doesn't.
void tCalibrationManager::writeText(i32 record, const std::u16string& text, tStatus2& status)
{
    withTransaction(status, [&] {
        const tValuePtr value = toValue(tWString(text), status);
        storage->writeValue(makeTextRecord(record, status), value, status);
    });
}

void tCalibrationManager::getCalibrationText(std::u16string& text, tStatus2& status)
{
    withStorage(status, [&] {
        text = readValue<tWString>(makeTextRecord(nQVUJP100::kCalibrationTextRecord, status), status).str();
    });
}

void tCalibrationManager::setCalibrationText(const std::u16string& text, tStatus2& status)
{
    withStorage(status, [&] { writeText(nQVUJP100::kCalibrationTextRecord, text, status); });
    const u32 limit = getCalibrationTextLimit(status);
    // The limit is compared after the write, and the whole text has gone to the storage by then.
    // The code is positive, so the tests for code < 0 take it as a warning. With a limit of 4, a
    // text of 6 units is written and 200013 reported.
    if (status.code >= 0 && text.size() > limit) kSource.report(status, 200013, 467);
}

// Letter case counts, unlike in other texts.
bool tCalibrationManager::checkPassword(const std::u16string& password, tStatus2& status)
{
    bool isRight = false;
    // Either record may match. Once the first one does, the second is not read.
    withStorage(status, [&] {
        storage->selectSection(kExternalCalibrationSection, status);
        for (const i32 record : {nQVUJP100::kPasswordRecord, nQVUJP100::kSecondPasswordRecord})
            isRight =
                isRight || readValue<tWString>(makeTextRecord(record, status), status).str() == password;
    });
    // A match counts only if the storage worked to the end, so an error while disconnecting also
    // turns the answer into false.
    return isRight && status.code >= 0;
}

void tCalibrationManager::changePassword(const std::u16string& from, const std::u16string& to,
                                         tStatus2& status)
{
    constexpr std::size_t kLongest = 4;
    if (status.code < 0) return;
    if (!hasExternalCalibration) return kSource.report(status, kNotSupported, 403);
    // Length is counted in UTF-16 units, and before the storage is touched: too long a new
    // password gives -200109 even if the old one is wrong.
    if (to.size() > kLongest) return kSource.report(status, -200109, 373);
    if (!checkPassword(from, status)) return kSource.report(status, kWrongPassword, 397);
    withStorage(status, [&] {
        // checkPassword selected this section under a connection that has ended since, so it is
        // selected again. kSecondPasswordRecord keeps its text.
        storage->selectSection(kExternalCalibrationSection, status);
        writeText(nQVUJP100::kPasswordRecord, to, status);
    });
}

// Reads with a status of its own, so that whatever goes wrong while reading reaches the caller as
// kNotSupported. The line argument tells the two callers apart in that report.
template <class T> T tCalibrationManager::readStamp(u32 kind, bool isTime, u32 line, tStatus2& status)
{
    constexpr u32 kSections[] = {kSelfCalibrationSection, kExternalCalibrationSection}; // by kind
    if (status.code < 0) return {};
    T value{};
    bool isRead = false;
    tStatus2 reading;
    // Kind 0 is the self-calibration, 1 the external one. Kind 2 has no entry in kSections, so
    // reading must have failed before the steps that index it.
    if (kind >= std::size(kSections)) reading.code = kNotSupported;
    withStorage(reading, [&] {
        const auto& [time, temperature] = getStamps(kSections[kind]);
        tCalibrationContext stamp;
        stamp.setAttribute(isTime ? time : temperature, {}, reading);
        storage->selectSection(kSections[kind], reading);
        value = readValue<T>(stamp, reading);
        // Noted inside the steps, because reading may still pick up an error after them. A value
        // that was read is then returned together with that error.
        isRead = reading.code >= 0;
    });
    if (isRead)
        status.merge(reading); // the storage may still fail to disconnect
    else
        kSource.report(status, kNotSupported, line);
    return value;
}

void tCalibrationManager::getCalibrationTime(tSSTimeAbsolute& time, u32 kind, tStatus2& status)
{
    time = readStamp<tSSTimeAbsolute>(kind, true, 300, status);
}
double tCalibrationManager::getCalibrationTemperature(u32 kind, tStatus2& status)
{
    return readStamp<double>(kind, false, 343, status);
}
}
