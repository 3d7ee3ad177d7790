/*
 * Gathers calibration measurements in data and writes them to the board's storage. The info
 * provider steers both halves: collect asks it what to measure and with which supplier classes,
 * storeSection asks it which places to fill. A place gets its value straight from data or through
 * a strategy class that it names. Between the two, stamp adds time and temperature, which store
 * erases again. info also serves as the sign of readiness, since a failed set-up leaves it null.
 */
#include "source/qvsekpr/dataCollectors/tDataCollector.h"

#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvr/cal/procedureAttributes.h"
#include "source/qvtarvr/cal/values.h"

#include <algorithm>

namespace nQVSEKPR4UJR100 {
using namespace nQVSEK110;
using nQVBIM100::tValuePtr;
using tValues = tCalibrationDataMap::tValues;

static constexpr tErrorSource kSource{"source/qvsekpr/dataCollectors/tDataCollector"};

void tDataCollector::initializeCollector(tDriverProxy* device, tStatus2& status)
{
    if (status.code < 0) return;
    if (!device) return kSource.report(status, -50150, 75);
    supplier = {}; // it and its results belong to the board before
    clearData(status);
    board.open(*device, status);
    info = board.getInterface<iCalibrationInfoProvider>(status);
    storage = board.getInterface<iCalibrationStorage>(status);
    // A stamp is a context with a single attribute and an empty value. It is the key under which
    // data holds the time or the temperature.
    const auto setUp = [&](tStamps& stamps, const tStampAttributes& attributes) {
        stamps.time.setAttribute(attributes.time, {}, status);
        stamps.temperature.setAttribute(attributes.temperature, {}, status);
    };
    setUp(selfCalibration, kSelfCalibrationStamps);
    setUp(externalCalibration, kExternalCalibrationStamps);
    if (status.code < 0) info = nullptr; // then nothing works
}

// data is a member, so the pointer is good as long as the collector lives, and it shows whatever
// is collected or cleared later.
tObject* tDataCollector::getInterface(const tClass& wanted, tStatus2& status)
{
    const bool isData = wanted == tClass(&tCalibrationDataMap::___classID);
    return status.code >= 0 && isData ? &data : nullptr;
}

void tDataCollector::setContext(const tCalibrationContext& newContext, tStatus2& status)
{
    context.assign(newContext, status);
}
void tDataCollector::getContext(tCalibrationContext& out, tStatus2& status)
{
    out.assign(context, status);
}
void tDataCollector::clearData(tStatus2& status)
{
    data.clearEntries(status);
    // If clearing failed, old measurements may still be there, so they go on counting as
    // collected.
    if (status.code >= 0) hasCollected = false;
}

void tDataCollector::collect(const tCalibrationContext& given, tStatus2& status)
{
    if (status.code < 0) return;
    if (!info) return kSource.report(status, -50004, 149);
    // Set before the first measurement, so a collection that breaks off half way counts too.
    // storeSection reads it to decide about copySection.
    hasCollected = true;
    allocating(status.code, [&] {
        tCalibrationContext request;
        // The request is a copy, so the attributes given for this one call don't stay in context
        // for the next.
        request.assign(context, status);
        request.setAttributes(given, status);
        std::vector<tCalibrationContext> measurements;
        info->getCollectionContexts(request, measurements, status);
        for (const tCalibrationContext& measurement : measurements) {
            const tWString className = measurement.getWStringAttribute(kSupplierClass, status);
            auto* const found = supplier.provide(className, board.getDriver(), status);
            // A missing supplier ends the whole collection. What earlier measurements put into
            // data stays there until clearData.
            if (!found) return;
            found->supplyData(measurement, data, status);
        }
    });
}

// ----------------------------------------------------------------------------------------------- stamps

auto tDataCollector::getStamps(u32 section) const -> const tStamps&
{
    // Every section other than the external one gets the stamps of the self-calibration.
    return section == kExternalCalibrationSection ? externalCalibration : selfCalibration;
}

void tDataCollector::stamp(u32 section, tStatus2& status)
{
    allocating(status.code, [&] {
        stampTime(getStamps(section).time, status);
        stampTemperature(getStamps(section).temperature, status);
    });
}

static tValues listOf(tValuePtr value) // a copy could lose it
{
    tValues values;
    values.push_back(std::move(value));
    return values;
}

bool tDataCollector::isStamped(const tCalibrationContext& stamp, tStatus2& status) const
{
    // Only whether there is an entry matters, so the values found are dropped.
    tValues found;
    return data.getValues(stamp, found, status);
}

void tDataCollector::stampTime(const tCalibrationContext& stamp, tStatus2& status)
{
    // The first stamp wins: stamped at 10:00 and again at 10:05 without a store between, the data
    // keeps 10:00. A missing info is passed over here because stampTemperature, which stamp calls
    // next, reports it.
    if (!info || isStamped(stamp, status)) return;
    const tSSTimeAbsolute now = tVUNSysInfo::getTime(&status.code);
    data.setValues(stamp, listOf(toValue(now, status)), status);
}

// Boards without a sensor have no temperature.
void tDataCollector::stampTemperature(const tCalibrationContext& stamp, tStatus2& status)
{
    constexpr i32 kNoSensor = -200338;
    if (status.code < 0) return;
    if (!info) return kSource.report(status, -50004, 249);
    if (isStamped(stamp, status)) return;
    // A separate status lets kNoSensor be dropped without a trace in the caller's status. Other
    // codes are merged into it.
    tStatus2 reading;
    auto* const sensor = board.getInterface<nQVSEK100::iCalibrationTemperature>(reading);
    const double degrees = sensor ? sensor->getTemperature(reading) : 0.0;
    if (reading.code == kNoSensor) return;
    status.merge(reading);
    data.setValues(stamp, listOf(toValue(degrees, status)), status);
}

// ----------------------------------------------------------------------------------------------- storing

void tDataCollector::store(u32 section, tStatus2& status)
{
    if (!info) return reportCode(&status.code, -50004);
    storeSection(section, status);
    const auto& [time, temperature] = getStamps(section);
    // This also happens after a failed store, so another try needs a new stamp. The measurements
    // themselves stay in data.
    for (const tCalibrationContext* stamp : {&time, &temperature}) // the next calibration has its own
        dropped([&](tStatus2& scratch) { data.eraseEntry(*stamp, scratch); });
}

// After a store that failed half way: nothing of it must wait in the image for the next write-back.
static void forgetChanges(iCalibrationStorage& storage)
{
    dropped([&](tStatus2& scratch) { storage.invalidateCache(scratch); }); // loading needs read access
    dropped([&](tStatus2& scratch) { storage.loadCache(scratch); });
    dropped([&](tStatus2& scratch) { storage.endTransaction(scratch); });
}

void tDataCollector::storeSection(u32 section, tStatus2& status)
{
    std::vector<tCalibrationContext> places;
    info->getStorageContexts(section, places, status);
    // The places are looked up before connecting, so there is nothing to undo if that fails.
    if (status.code < 0) return;

    // Shared by all places of this run and released at its end.
    tStrategy strategy;
    storage->connect(status);
    storage->beginTransaction(status);
    storage->selectSection(section, status);
    allocating(status.code, [&] {
        for (const tCalibrationContext& place : places) storeContext(place, strategy, status);
    });
    storage->flushCache(status);
    // The copy needs something measured since the last clearData. A session that is opened and
    // committed without a collect stores its stamps but copies nothing.
    if (section == kExternalCalibrationSection && hasCollected) storage->copySection(status);

    // From here on each step has a scratch status, so it runs after a failure as well and can't
    // replace the error that the caller is to see.
    dropped([&](tStatus2& scratch) { storage->endTransaction(scratch); });
    // Has to come before disconnect, because the image is loaded again from the storage.
    if (status.code < 0) forgetChanges(*storage);
    dropped([&](tStatus2& scratch) { storage->disconnect(scratch); });
}

void tDataCollector::storeContext(const tCalibrationContext& place, tStrategy& strategy, tStatus2& status)
{
    constexpr i32 kAsMeasured[] = {kExternalCalibrationStamps.time,
                                   kSelfCalibrationStamps.time,
                                   10718,
                                   kSelfCalibrationStamps.temperature,
                                   kExternalCalibrationStamps.temperature,
                                   kTextRecordAttribute};
    constexpr i32 kNothingMeasured = -225349;
    if (status.code < 0) return;

    tValuePtr value;
    const auto isIn = [&](i32 attribute) { return place.findAttribute(attribute, value, status); };
    // A place with one of these attributes takes the first value that data holds for it. If there
    // is none, the place is left as it is, without an error. The value that findAttribute fills in
    // isn't used.
    if (std::ranges::any_of(kAsMeasured, isIn)) {
        tValues values;
        if (data.getValues(place, values, status) && !values.empty())
            storage->storeValue(place, values.front(), status);
        return;
    }
    const tWString className = place.getWStringAttribute(kStrategyClass, status);
    auto* const found = strategy.provide(className, board.getDriver(), status);
    if (!found) return;
    found->storeData(place, data, storage, status);
    // A strategy without measurements is no failure of the store. If the code stayed, the check at
    // the top would skip every place that follows.
    if (status.code == kNothingMeasured) status.clear();
}
}
