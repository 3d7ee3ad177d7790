// Typed values of calibration data, without silent losses: a tValuePtr that cannot copy its value for lack of
// memory is empty, and says nothing.
//
//     storage->writeValue(context, toValue(tWString(u"text"), status), status);
//     const double degrees = fromValue<double>(value, status); // -89000 when it is none, or empty
#pragma once

#include "platform/qvbevfp/tValue.h"

template <class T> nQVBIM100::tValuePtr toValue(T value, tStatus2& status)
{
    if (status.code < 0) return {};
    nQVBIM100::tValuePtr made{nQVBIM100::tValue<T>(std::move(value))};
    if (!made.get()) status.code = -50352;
    return made;
}

template <class T> T fromValue(const nQVBIM100::tValuePtr& value, tStatus2& status)
{
    if (status.code >= 0 && !value.get()) status.code = -89000;
    return status.code < 0 ? T{} : nQVBIM100::tValue<T>(*value.get(), status).get();
}

// After a copy of what holds values, inside `allocating`.
template <class T> void requireWholeCopy(const T& copy, const T& original)
{
    if (copy != original) throw std::bad_alloc();
}
