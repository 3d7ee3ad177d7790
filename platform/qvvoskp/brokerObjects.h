// The broker's objects as C++ owns them: made by class name, given back to their class, copied, registered.
#pragma once

#include "platform/qvbrqp/iCloneableExternalizable.h"
#include "platform/qvbrqp/tClassImplementation.h"
#include "platform/qvkwalp/tStatus2.h"

#include <memory>

namespace nQVDOSK100 {
struct tDestroyByClass {
    void operator()(tObject* object) const
    {
        i32 code = 0;
        object->getClass(code).deleteInstance(object, code);
    }
};
template <class T> using tBrokerObject = std::unique_ptr<T, tDestroyByClass>;

// Empty with an error when the class is unknown, abstract or no T.
template <class T> tBrokerObject<T> createObject(const char* className, tStatus2& status)
{
    const tClass record = tClass::forName(className, status.code);
    tBrokerObject<tObject> object(record.newInstance(status.code));
    T* part = nQVBRQ100::strictCast<T>(object.get(), status.code);
    if (part) object.release();
    return tBrokerObject<T>(part);
}

template <class T> std::unique_ptr<T> cloneOf(const T& source, tStatus2& status)
{
    std::unique_ptr<nQVBRQ100::iCloneable> copy(source.clone(status.code));
    T* part = nQVBRQ100::strictCast<T>(copy.get(), status.code);
    if (part) copy.release();
    return std::unique_ptr<T>(part);
}

// What a `clone` operation answers for a class that can be copied.
template <class T> nQVBRQ100::iCloneable* newCopy(const T& source, i32& code)
{
    T* copy = nullptr;
    if (code >= 0) allocating(code, [&] { copy = new T(source); });
    return copy;
}

// Enters a default-constructible class under its full name until the library is unloaded:
//
//     const tRegisteredClass<tRouteSupervisor> kSupervisor{"nQVWEV220::tRouteSupervisor"};
template <class T> struct tRegisteredClass : nQVBRQ100::tClassImplementation {
    explicit tRegisteredClass(const char* fullName)
        : tClassImplementation(fullName, create, destroy, &T::___classID)
    {
    }

private:
    static tObject* create(i32& code)
    {
        T* object = nullptr;
        if (code >= 0) allocating(code, [&] { object = new T; });
        return object;
    }
    static void destroy(tObject* object, i32&) { delete object; }
};
}
