// A board that is calibrated by a procedure. It exists in memory only: its driver client has a storage, an
// info provider with a description, and a thermometer; a supplier gives the measured values.
//
//     tProcedureBench bench;
//     tMemory::measured = {0.5, 2.0};
//     bench.manager->selfCalibrate(bench.status);
//     EXPECT_EQ(bench.getResult(kSelfCalibrationSection), ...);
#pragma once

#include "includes/qvhavr/createAs.h"
#include "platform/qvbevfp/attributeIDs.h"
#include "platform/qvvoskp/tDriverBroker.h"
#include "source/qvtarvr/cal/procedureAttributes.h"
#include "source/qvtarvr/cal/tCalInfoProvider.h"
#include "source/qvtarvr/cal/tCalibrationDataMap.h"
#include "source/qvtarvr/cal/values.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "tests/support/tSimulatedTime.h"

using namespace nQVSEK110;
using nQVBIM100::tValuePtr;

// All that lasts, and what the neighbours do next.
struct tMemory {
    using tSections = std::map<u32, std::map<tCalibrationContext, tValuePtr>>;
    // chip is what lasts on the board, cache is what readValue and storeValue work on. flushCache
    // copies the cache to the chip, loadCache the chip to the cache.
    static inline tSections chip, cache;
    static inline bool isConnected, hasTransaction, hasReadAccess;
    static inline tValuePtr measured;
    // NaN stands for a board without a sensor, see tClient::getTemperature.
    static inline double degrees;
    static inline std::string failing; // an operation of the storage
    static inline u32 supplierCount;

    static constexpr i32 kFailure = -77;

    // Two maps are equal when neither sorts before the other, so operator< is enough for contexts
    // and values.
    static bool holds(const tSections& sections, const tSections& expected)
    {
        return !(sections < expected) && !(expected < sections);
    }
};

// Allocations fail in the module, not in its neighbours.
struct tUndisturbed {
    // Keeps the countdown and sets it to 0 until the scope ends. Scopes may nest: with 3 left, the
    // outer one keeps 3, the inner one finds and restores 0, and the outer one puts 3 back.
    tUndisturbed() : left(untilFailure ? std::exchange(*untilFailure, 0) : 0) {}
    ~tUndisturbed()
    {
        if (untilFailure) *untilFailure = left;
    }
    tUndisturbed(const tUndisturbed&) = delete;
    tUndisturbed& operator=(const tUndisturbed&) = delete;

    static inline u64* untilFailure = nullptr; // set by the test that wants failures
    const u64 left;
};

struct tStorage final : iCalibrationStorage {
    QV_OBJECT(tStorage, iCalibrationStorage)

    void connect(tStatus2& status) override { tMemory::isConnected = run("connect", status); }
    // A disconnect that fails leaves the storage connected, which expectDisconnected then notices.
    void disconnect(tStatus2& status) override { tMemory::isConnected = !run("disconnect", status); }
    void beginTransaction(tStatus2& status) override { tMemory::hasTransaction = run("begin", status); }
    void endTransaction(tStatus2& status) override
    {
        tMemory::hasTransaction = !run("end", status);
        // The read access ends here even if the transaction could not be ended.
        tMemory::hasReadAccess = false;
    }
    void selectSection(u32 wanted, tStatus2& status) override
    {
        if (run("select", status)) section = wanted;
    }
    void flushCache(tStatus2& status) override
    {
        const tUndisturbed scope;
        if (run("flush", status)) tMemory::chip = tMemory::cache;
    }
    void loadCache(tStatus2& status) override
    {
        const tUndisturbed scope;
        // Set before run, which then refuses because of the code. Read access comes from
        // invalidateCache, called outside a transaction.
        if (status.code >= 0 && !tMemory::hasReadAccess) status.code = kNoReadAccess;
        if (run("load", status)) tMemory::cache = tMemory::chip;
    }
    // Overwrites the self-calibration with the external one, whatever section is selected, and
    // reloads the cache so that both agree.
    void copySection(tStatus2& status) override
    {
        const tUndisturbed scope;
        if (!run("copy", status)) return;
        tMemory::chip[kSelfCalibrationSection] = tMemory::chip[kExternalCalibrationSection];
        tMemory::cache = tMemory::chip;
    }
    // Reaches the cache alone; without a later flushCache the chip keeps its old value.
    void storeValue(const tCalibrationContext& context, const tValuePtr& value, tStatus2& status) override
    {
        const tUndisturbed scope;
        if (run("store", status)) tMemory::cache[section][context] = value;
    }
    // Goes to chip and cache at once and so needs no flush, but a transaction has to be open
    // unless an error comes in.
    void writeValue(const tCalibrationContext& context, const tValuePtr& value, tStatus2& status) override
    {
        const tUndisturbed scope;
        EXPECT_TRUE(status.code < 0 || tMemory::hasTransaction);
        if (run("write", status)) tMemory::cache[section][context] = tMemory::chip[section][context] = value;
    }
    void readValue(const tCalibrationContext& context, tValuePtr& value, tStatus2& status) override
    {
        const tUndisturbed scope;
        if (!run("read", status)) return;
        const auto found = tMemory::cache[section].find(context);
        // A missing text record is no error and leaves value untouched; another missing record
        // gives kNoRecord.
        if (found != tMemory::cache[section].end())
            value = found->second;
        else if (!isText(context))
            status.code = kNoRecord;
    }

    u32 getSection(tStatus2&) override { return section; }
    u32 queryStorage(tStatus2&) override { return 0; }
    void invalidateCache(tStatus2& status) override
    {
        // Grants read access outside a transaction and takes it away within one. The cached values
        // stay.
        if (status.code >= 0) tMemory::hasReadAccess = !tMemory::hasTransaction;
    }
    void updateValue(const tCalibrationContext&, const tValuePtr&, tStatus2&) override {}

private:
    static constexpr i32 kNoRecord = -78, kNoReadAccess = -50009;

    static bool isText(const tCalibrationContext& context)
    {
        i32 record = 0;
        return dropped([&](tStatus2& scratch) {
            return context.findI32Attribute(kTextRecordAttribute, record, scratch);
        });
    }
    // The gate before the operations: an earlier code below 0 stops them, and the one named in
    // tMemory::failing fails with kFailure. With failing = "flush", flushCache reports -77 and the
    // chip stays as it was.
    bool run(const char* operation, tStatus2& status) const
    {
        if (status.code >= 0 && tMemory::failing == operation) status.code = tMemory::kFailure;
        return status.code >= 0;
    }

    // A storage without a call of selectSection works on the external section; StoredResult relies
    // on that.
    u32 section = kExternalCalibrationSection;
};

struct tSupplier final : iCalibrationDataSupplier {
    QV_OBJECT(tSupplier, iCalibrationDataSupplier)
    tSupplier() { ++tMemory::supplierCount; }
    void initialize(tDriverProxy*, tStatus2&) override {}
    // Whatever context is asked for, the same measured value is put under the key of that context.
    void supplyData(const tCalibrationContext& context, tCalibrationDataMap& data, tStatus2& status) override
    {
        const tUndisturbed scope;
        data.setValues(data.makeDataMapKey(context, status), {tMemory::measured}, status);
    }
};

// One measurement, whose result is stored as 1 + 2 * second coefficient, in single precision.
namespace nDescription {
using tAttribute = tCalInfoAttribute;
// Constant term first: of the measured {0.0, 3.0} the second coefficient is 3, and 1 + 2 * 3 = 7
// is stored.
inline constexpr double kPolynomial[] = {1.0, 2.0};
inline constexpr tAttribute kChannel{nQVBEVA100::kPhysicalChannel, "ai0"},
    kHigh{nQVBEVA100::kAIRangeHigh, 10.0}, kLow{nQVBEVA100::kAIRangeLow, -10.0},
    kType{kAdjustmentType, 14734}, kSupplier{kSupplierClass, "test::tSupplier"},
    kStrategy{kStrategyClass, "nQVSEKPR4UJR100::tBaseScalingStorageStrategy"},
    kDelegate{kDelegateClass, "nQVSEKPR4UJR100::tPassThroughFormattingStorageStrategy"},
    kSecondCoefficient{10717, 14684}, kScale{10754, std::span(kPolynomial)}, kFloat{10755, 14703};

inline constexpr const tAttribute* kMeasurement[] = {&kChannel, &kHigh, &kLow, &kType, &kSupplier};
// Channel, range and type are repeated from the measurement; the rest says how the coefficient is
// chosen, scaled and stored.
inline constexpr const tAttribute* kResult[] = {
    &kChannel, &kHigh, &kLow, &kType, &kStrategy, &kDelegate, &kSecondCoefficient, &kScale, &kFloat};
inline constexpr tCalInfoContext kMeasurements[] = {kMeasurement}, kResults[] = {kResult};
inline constexpr tCalInfo::tAdjustment kAdjustments[] = {{14734, kMeasurements}};
inline constexpr tCalInfo::tRecords kRecords{.hasTime = 1, .hasTemperature = 1, .textLimit = 5};
inline constexpr tCalInfo kInfo{
    .name = "nQVSEKPR4UJR100::tDataCollector",
    .adjustments = kAdjustments,
    .records = &kRecords,
    .results = kResults,
    .dataPlaces = {},
};
}

struct tDescribedBoard {
    // The description is not copied and has to outlive the board. A copy of the board would still
    // point to the calibration inside the first one.
    explicit tDescribedBoard(const tCalInfo& info)
    {
        calibration.informationTable = &info;
        record.calibration = &calibration;
    }
    tDeviceCapabilityRecord record = getCapabilityRecords().front();
    // Copied while record still points to the entry of the table; the constructor redirects the
    // pointer afterwards, so tests change their own copy. This needs record to be declared first.
    tCalibrationCaps calibration = *record.calibration;
};

struct tClient final : nQVDOSK120::iDriverClient, nQVSEK100::iCalibrationTemperature {
    QV_OBJECT(tClient, nQVDOSK120::iDriverClient, nQVSEK100::iCalibrationTemperature)
    void initialize(tDriverProxy&, tStatus2& status) override { info.useRecord(&board.record, status); }
    void initializeDevice(tStatus2&) override {}
    void rebuildDevice(tStatus2&) override {}
    // The storage and the provider are members, so they last as long as the client and must not be
    // deleted by the caller.
    tObject* getInterface(const tClass& wanted, tStatus2&) override
    {
        if (wanted == tClass(&iCalibrationStorage::___classID)) return &storage;
        if (wanted == tClass(&iCalibrationInfoProvider::___classID)) return &info;
        return wanted == tClass(&iCalibrationTemperature::___classID) ? this : nullptr;
    }
    double getTemperature(tStatus2& status) override
    {
        constexpr i32 kNoSensor = -200338;
        if (std::isnan(tMemory::degrees)) status.code = kNoSensor;
        return tMemory::degrees;
    }

    const tDescribedBoard board{nDescription::kInfo};
    nQVUJR100::tCalInfoProvider info;
    tStorage storage;
};

struct tProcedureBench : tSimulatedTime {
    static constexpr tGUID kBoard{9, 9, 9, 9};
    // The first pair says how closeSession ends, the second which calibration getTime and
    // getTemperature ask about. They are not section numbers.
    static constexpr u32 kCommit = 0, kCancel = 1, kSelf = 0, kExternal = 1; // kinds

    tProcedureBench()
    {
        // The memory is static and would keep the state of an earlier test. Both sections exist
        // from the start, because holds takes an empty section and a missing one for different.
        tMemory::chip = tMemory::cache = {{kSelfCalibrationSection, {}}, {kExternalCalibrationSection, {}}};
        tMemory::isConnected = tMemory::hasTransaction = tMemory::hasReadAccess = false;
        tMemory::supplierCount = 0;
        tMemory::failing.clear();
        tMemory::degrees = 25.0;
        measure({0.0, 0.0});
        // The driver is loaded first, so that the client is there when the manager is initialized.
        load();
        manager->initialize(&device, status);
        collector = nQVBRQ100::cast<iCalibrationDataCollector>(
            manager->getInterface(tClass(&iCalibrationDataCollector::___classID), status));
        expectClean();
    }
    ~tProcedureBench()
    {
        // The manager goes before the driver is unloaded; as a member it would otherwise outlive
        // it. collector came from the manager and must not be used from here on.
        manager.reset();
        nQVDOSK120::tDriverBroker::unloadDriver(kBoard, status);
        expectDisconnected();
    }

    void load()
    {
        nQVDOSK120::tDriverBroker::tClasses classes;
        classes.client = "test::tClient";
        nQVDOSK120::tDriverBroker::loadDriver(kBoard, 1, classes, status);
    }
    void measure(std::vector<double> coefficients) { tMemory::measured = toValue(coefficients, status); }
    // An error does not skip the later calls: collect and closeSession get it in status. The
    // session is opened with the empty password.
    void calibrateExternally(u32 action)
    {
        manager->openSession(u"", handle, status);
        collector->collect({}, status);
        manager->closeSession(action, handle, status);
    }

    // The one result that is stored.
    float getResult(u32 section) const
    {
        // The result is the entry with a storage strategy; entries without one are passed over.
        // The scratch status is new for each entry, because a failed lookup leaves its error
        // there.
        for (const auto& [context, value] : tMemory::chip[section]) {
            tStatus2 scratch;
            context.getWStringAttribute(kStrategyClass, scratch);
            if (scratch.code >= 0) return fromValue<float>(value, scratch);
        }
        // NaN equals nothing, so a comparison with a missing result fails.
        return NAN;
    }
    tSSTimeAbsolute now() { return tVUNSysInfo::getTime(&status.code); }
    tSSTimeAbsolute getTime(u32 kind)
    {
        tSSTimeAbsolute time;
        manager->getCalibrationTime(time, kind, status);
        return time;
    }
    double getTemperature(u32 kind) { return manager->getCalibrationTemperature(kind, status); }

    static void expectDisconnected()
    {
        EXPECT_FALSE(tMemory::isConnected);
        EXPECT_FALSE(tMemory::hasTransaction || tMemory::hasReadAccess);
    }
    i32 takeCode()
    {
        const i32 code = status.code;
        status.clear();
        return code;
    }
    void expectClean() { EXPECT_EQ(takeCode(), 0) << status.getFile() << ' ' << status.getLine(); }

    // Declared before device and manager, whose initializers use it.
    tStatus2 status;
    tDriverProxy device{kBoard, status};
    std::unique_ptr<iCalibrationManager> manager =
        createAs<iCalibrationManager>("nQVSEKPR4UJR100::tCalibrationManager", status);
    iCalibrationDataCollector* collector = nullptr;
    void* handle = nullptr;
};
