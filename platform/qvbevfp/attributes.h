// What an attribute is to the framework: an id, an owner that may lock it, and the strategies that carry a
// change to a running task or bring a fresh value from there.
#pragma once

#include "platform/crt/tWString.h"
#include "platform/qvbevfp/iTaskFacade.h"

namespace nQVJUV200 {
class tAttributeBase;

class iAttributeCommittalStrategy {
public:
    virtual ~iAttributeCommittalStrategy() = default;
    virtual u32 commit(tAttributeBase* attribute, tStatus2& status) = 0; // non-zero: verify the task again
};
class iAttributeRetrievalStrategy {
public:
    virtual ~iAttributeRetrievalStrategy() = default;
    virtual void retrieve(tAttributeBase* attribute, tStatus2& status) = 0; // writes the coerced value
};
class iAttributeObserver {
public:
    virtual ~iAttributeObserver() = default;
    virtual void onAttributeChanged(const tAttributeBase* previous, tAttributeBase* attribute,
                                    tStatus2& status) = 0;
};

class tAttributeBase {
public:
    explicit tAttributeBase(i32 id = 0) : id(id) {}
    tAttributeBase(const tAttributeBase&) = default;
    tAttributeBase& operator=(const tAttributeBase&) = default;
    virtual ~tAttributeBase() = default;

    i32 getID(tStatus2& status) const;
    virtual void importUserDesiredValue(iObjectReader& reader, tStatus2& status) = 0;
    virtual void exportUserDesiredValue(iObjectWriter& writer, tStatus2& status) const = 0;
    // Names the attribute, and who reports it when that is not the framework.
    void setStatusAndDescription(i32 code, tStatus2& status, const char* component = "qvbevfp",
                                 const char* file = "tAttributeBase") const;
    u32 _invokeCommittalStrategy(tStatus2& status); // 0 without a strategy
    void _invokeRetrievalStrategy(tStatus2& status);

    // Attributes own none of these.
    i32 id;
    iTaskFacade* owner = nullptr; // while its task runs, only attributes with a committal strategy change
    iAttributeCommittalStrategy* committalStrategy = nullptr;
    iAttributeRetrievalStrategy* retrievalStrategy = nullptr;
    u32 verified = 0;
};
using iAttribute = tAttributeBase;

class iAttributeProvider {
public:
    virtual ~iAttributeProvider() = default;
    virtual iAttribute* getAttributePtr(i32 id, const tWString& channel, tStatus2& status) = 0;
    virtual iAttribute* getAttributePtr(i32 id, tStatus2& status) = 0; // null, no status: not held
};
class iAttributeRangeInitializer : public virtual tObject {
public:
    QV_CLASS_ID(iAttributeRangeInitializer, tObject)
    virtual void initialize(iAttributeProvider* provider, tStatus2& status) = 0;
};
class iAttributeTransaction { // the argument is the attribute's id
public:
    virtual ~iAttributeTransaction() = default;
    virtual void begin(i32, tStatus2&) {}
    virtual void end(i32, tStatus2&) {}
};
}
using nQVJUV200::iAttribute, nQVJUV200::iAttributeTransaction;
