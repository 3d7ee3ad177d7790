// The two kinds of rows of the class table.
#pragma once

#include "platform/qvkwalp/statusCode.h"
#include "source/package/windows/classTable.h"

template <class T> constexpr tClassRow concrete(const char* name)
{
    const auto create = [](i32& code) -> tObject* {
        if (code < 0) return nullptr;
        tObject* object = nullptr;
        allocating(code, [&] { object = new T; });
        return object;
    };
    const auto destroy = [](tObject* object, i32& code) {
        if (code >= 0) delete object;
    };
    return {name, create, destroy, &T::___classID};
}

// The name is known, so that the class can be asked for, but there are no objects of it.
template <class T> constexpr tClassRow abstract(const char* name)
{
    const auto refuse = [](i32& code) -> tObject* {
        code = mergeStatusCode(code, -88306);
        return nullptr;
    };
    const auto refuseDestroy = [](tObject*, i32& code) { code = mergeStatusCode(code, -88306); };
    return {name, refuse, refuseDestroy, &T::___classID};
}
