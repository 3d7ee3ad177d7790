// Base of every object that the broker creates, with casts by class id.
#pragma once

#include "platform/qvbrqp/tClass.h"

namespace nQVBRQ100 {
// The part of an object with this class id: its own id first, then the bases in order.
template <class Self, class... Bases> void* castThrough(Self* self, tClassID id)
{
    // Ids are compared by address: each class has a ___classID of its own, so its address alone
    // tells the class and the word's content is not looked at.
    if (id == &Self::___classID) return self;
    // The fold goes through the bases from left to right, each searching its own bases in turn,
    // and stops searching at the first hit. Passing self converts it to the base's pointer type,
    // so the address returned is that of the base part. Without bases the result is null.
    void* found = nullptr;
    ((found = found ? found : Bases::___DUDADECast(self, id)), ...);
    return found;
}

// For classes that leave the virtual casts to those derived from them. List every base that a cast
// should reach, each with an id of its own: a base left out is not searched. __VA_OPT__ drops the
// comma when there is none.
#define QV_CLASS_ID(Self, ...)                                                                               \
    static inline constinit const nQVBRQ100::tClassIDWord ___classID;                                        \
    static void* ___DUDADECast(Self* self, nQVBRQ100::tClassID id)                                           \
    {                                                                                                        \
        return nQVBRQ100::castThrough<Self __VA_OPT__(, ) __VA_ARGS__>(self, id);                            \
    }                                                                                                        \
    static const void* ___DUDADECast(const Self* self, nQVBRQ100::tClassID id)                               \
    {                                                                                                        \
        return ___DUDADECast(const_cast<Self*>(self), id);                                                   \
    }                                                                                                        \
    static nQVBRQ100::tClass staticGetClass(i32&)                                                            \
    {                                                                                                        \
        return nQVBRQ100::tClass(&___classID);                                                               \
    }

// For classes to be created: the overrides start the search at the class that contains the macro.
// A class derived from it needs the macro again, or else casts and getClass stop at the base and
// its own id is not found.
#define QV_OBJECT(Self, ...)                                                                                 \
    QV_CLASS_ID(Self, __VA_ARGS__)                                                                           \
    void* ___DUDADEDynamicCast(nQVBRQ100::tClassID id) override                                              \
    {                                                                                                        \
        return ___DUDADECast(this, id);                                                                      \
    }                                                                                                        \
    const void* ___DUDADEDynamicCast(nQVBRQ100::tClassID id) const override                                  \
    {                                                                                                        \
        return ___DUDADECast(this, id);                                                                      \
    }                                                                                                        \
    nQVBRQ100::tClass getClass(i32& code) const override                                                     \
    {                                                                                                        \
        return staticGetClass(code);                                                                         \
    }

class tObject { // always a virtual base
public:
    QV_CLASS_ID(tObject)
    virtual void* ___DUDADEDynamicCast(tClassID id) = 0;
    virtual const void* ___DUDADEDynamicCast(tClassID id) const = 0;
    virtual tClass getClass(i32& code) const = 0;
    tObject& ___BRQGetTObject() { return *this; }
    virtual ~tObject() = default;
};

// Null when the object is no T.
template <class T> T* cast(tObject* object)
{
    // The static_cast from void* is right only because castThrough had the pointer as a T* before
    // it became void*.
    return object ? static_cast<T*>(object->___DUDADEDynamicCast(&T::___classID)) : nullptr;
}
template <class T> const T* cast(const tObject* object)
{
    // Constness is only lifted for the call; the result is const again.
    return cast<T>(const_cast<tObject*>(object));
}
// The same, and then the code is -89000.
template <class T> T* strictCast(tObject* object, i32& code)
{
    if (code < 0) return nullptr;
    T* part = cast<T>(object);
    // A null object ends here too, since cast returns null for it.
    if (!part) code = -89000;
    return part;
}
template <class T> const T* strictCast(const tObject* object, i32& code)
{
    return strictCast<T>(const_cast<tObject*>(object), code);
}
}
