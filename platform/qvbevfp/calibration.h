// Calibration interfaces.
#pragma once

#include "platform/qvbevfp/tValue.h"
#include "platform/qvvoskp/names.h"
#include "platform/qvvunp/tSSTimeAbsolute.h"

namespace nQVSEK110 {
// Declared ahead because the broker below returns this type, while its definition must wait for
// its base class in nQVSEK100.
class iCalibrationManager;
}
namespace nQVSEK100 {
class iCalibrationTemperature : public virtual tObject {
public:
    QV_CLASS_ID(iCalibrationTemperature, tObject)
    virtual double getTemperature(tStatus2& status) = 0; // degrees C
};
class iCalibrationManager : public virtual tObject {
public:
    QV_CLASS_ID(iCalibrationManager, tObject)
    virtual void openSession(const std::u16string& password, void*& handle, tStatus2& status) = 0;
    // The committing value is 0, so passing 1 in the sense of "yes, commit" discards the session.
    // The handle goes by reference, as in openSession, so the call can change the caller's copy.
    virtual void closeSession(u32 action, void*& handle, tStatus2& status) = 0; // 0 = commit, else cancel
    // Kind 0 is the self-calibration, 1 the external one.
    virtual void getCalibrationTime(tSSTimeAbsolute& time, u32 kind, tStatus2& status) = 0;
    // Check status before using the result: a plain double cannot tell a failure from a reading.
    virtual double getCalibrationTemperature(u32 kind, tStatus2& status) = 0;
    // Takes both passwords and no session handle, unlike closeSession.
    virtual void changePassword(const std::u16string& from, const std::u16string& to, tStatus2& status) = 0;
    virtual void getCalibrationText(std::u16string& text, tStatus2& status) = 0;
    virtual void setCalibrationText(const std::u16string& text, tStatus2& status) = 0;
    virtual u32 getCalibrationTextLimit(tStatus2& status) = 0;
    virtual u32 isSelfCalibrationSupported(tStatus2& status) = 0;
    virtual void selfCalibrate(tStatus2& status) = 0;
    virtual u32 getCalibrationInfoValue(tStatus2& status) = 0;
    virtual void copyCalibrationSection(tStatus2& status) = 0;
};
// Lends out the manager of the newer namespace, which also serves callers that know just the base
// interface.
class iCalibrationManagerBroker : public virtual tObject {
public:
    QV_CLASS_ID(iCalibrationManagerBroker, tObject)
    // The broker owns the manager. Releasing works on every status.
    virtual nQVSEK110::iCalibrationManager* getCalibrationManager(tStatus2& status) = 0;
    // Since a failed status does not stop it, a cleanup path can pass on the status it already
    // has. Drop the pointer from getCalibrationManager before this call, as its owner is the
    // broker.
    virtual void releaseCalibrationManager(tStatus2& status) = 0;
};
}
namespace nQVSEK110 {
// Incomplete types suffice here because the interfaces take them by reference or inside a vector
// reference. Code that creates or copies one needs the module's definition.
class tCalibrationContext; // the module defines both
class tCalibrationDataMap;

// Has the same name as its base, so inside this namespace the unqualified name means this class.
// The virtual bases leave a single tObject in a class that is manager and collector at once;
// without them its conversion to tObject would be ambiguous.
class iCalibrationManager : public virtual nQVSEK100::iCalibrationManager {
public:
    QV_CLASS_ID(iCalibrationManager, nQVSEK100::iCalibrationManager)
    virtual void initialize(tDriverProxy* device, tStatus2& status) = 0;
    virtual tObject* getInterface(const tClass& type, tStatus2& status) = 0;
};
class iCalibrationDataCollector : public virtual tObject {
public:
    QV_CLASS_ID(iCalibrationDataCollector, tObject)
    // Not `initialize`: one class of the module is manager and collector, and answers the two differently.
    virtual void initializeCollector(tDriverProxy* device, tStatus2& status) = 0;
    // Same signature as in the manager, so in a class that is both, one override answers for both
    // bases. That merging is what the separate name initializeCollector avoids.
    virtual tObject* getInterface(const tClass& type, tStatus2& status) = 0;
    virtual void setContext(const tCalibrationContext& context, tStatus2& status) = 0;
    // Fills an object that the caller supplies, so the caller needs the complete context type.
    virtual void getContext(tCalibrationContext& context, tStatus2& status) = 0;
    virtual void collect(const tCalibrationContext& context, tStatus2& status) = 0;
    virtual void clearData(tStatus2& status) = 0;
    virtual void stamp(u32 section, tStatus2& status) = 0;
    virtual void store(u32 section, tStatus2& status) = 0;
};
// Values reach the storage directly or through a cache, and the caller picks the way by the method
// it calls. After storeValue alone, a value is in the cache and must not be taken as written.
class iCalibrationStorage : public virtual tObject {
public:
    QV_CLASS_ID(iCalibrationStorage, tObject)
    virtual void connect(tStatus2& status) = 0;
    virtual void disconnect(tStatus2& status) = 0;
    // The value methods below have no section parameter, so the section is state that they share.
    // Code that switches it for a while can keep the result of getSection and select that again.
    virtual void selectSection(u32 section, tStatus2& status) = 0;
    virtual u32 getSection(tStatus2& status) = 0;
    virtual u32 queryStorage(tStatus2& status) = 0;
    virtual void invalidateCache(tStatus2& status) = 0;
    virtual void beginTransaction(tStatus2& status) = 0;
    virtual void endTransaction(tStatus2& status) = 0;
    virtual void flushCache(tStatus2& status) = 0;
    virtual void loadCache(tStatus2& status) = 0;
    virtual void copySection(tStatus2& status) = 0;
    // `writeValue` writes at once, `storeValue` into the cache.
    virtual void writeValue(const tCalibrationContext&, const nQVBIM100::tValuePtr& value,
                            tStatus2& status) = 0;
    virtual void storeValue(const tCalibrationContext&, const nQVBIM100::tValuePtr& value,
                            tStatus2& status) = 0;
    virtual void updateValue(const tCalibrationContext&, const nQVBIM100::tValuePtr& value,
                             tStatus2& status) = 0;
    // The pointer is a non-const reference here, so the call can point it at another value. The
    // writing methods take it const and leave the caller's pointer as it is.
    virtual void readValue(const tCalibrationContext&, nQVBIM100::tValuePtr& value, tStatus2& status) = 0;
};
// Set up from a product ID instead of a device, so its answers about contexts and values can be
// asked for without a tDriverProxy.
class iCalibrationInfoProvider : public virtual tObject {
public:
    QV_CLASS_ID(iCalibrationInfoProvider, tObject)
    virtual void initialize(u32 productID, tStatus2& status) = 0;
    virtual void getInfoValue(const tCalibrationContext&, i32 id, nQVBIM100::tValuePtr& value,
                              tStatus2& status) = 0;
    // Starts from one context, getStorageContexts from a section number. Both deliver through the
    // caller's vector.
    virtual void getCollectionContexts(const tCalibrationContext&, std::vector<tCalibrationContext>& out,
                                       tStatus2& status) = 0;
    virtual void getStorageContexts(u32 section, std::vector<tCalibrationContext>& out, tStatus2& status) = 0;
    virtual void getCalDataContext(const tCalibrationContext&, i32 dataType, tCalibrationContext& out,
                                   tStatus2& status) = 0;
};
// Fills a data map for a context; iCalibrationStorageStrategy takes such a map and brings it to a
// storage.
class iCalibrationDataSupplier : public virtual tObject {
public:
    QV_CLASS_ID(iCalibrationDataSupplier, tObject)
    virtual void initialize(tDriverProxy* device, tStatus2& status) = 0;
    virtual void supplyData(const tCalibrationContext&, tCalibrationDataMap& data, tStatus2& status) = 0;
};
class iCalibrationStorageStrategy : public virtual tObject {
public:
    QV_CLASS_ID(iCalibrationStorageStrategy, tObject)
    virtual void initialize(tDriverProxy* device, tStatus2& status) = 0;
    virtual u32 query(tStatus2& status) = 0; // 0 everywhere
    // The target comes with the call, not from initialize, so one strategy can serve several
    // storages. The map is not const: do not count on it being unchanged afterwards.
    virtual void storeData(const tCalibrationContext&, tCalibrationDataMap& data, iCalibrationStorage* to,
                           tStatus2& status) = 0;
};
}
