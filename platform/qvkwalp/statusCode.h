// Bare status codes: which code may replace which, and where allocation failures end.
#pragma once

#include "platform/crt/types.h"

#include <memory>
#include <new>
#include <stdexcept>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

// May the new code replace the stored one?
constexpr bool isStatusOverridden(i32 stored, i32 code)
{
    return code != 0 && (stored == 0 || (stored > 0 && code < 0));
}
constexpr i32 mergeStatusCode(i32 a, i32 b)
{
    return isStatusOverridden(a, b) ? b : a;
}

// The same for the status words of platform calls, which may be null.
constexpr bool hasFailed(const i32* status)
{
    return status && *status < 0;
}
constexpr void reportCode(i32* status, i32 code)
{
    if (status) *status = mergeStatusCode(*status, code);
}

// Runs work; an allocation failure in it becomes -50352 and the answer false.
template <class F> bool allocating(i32& code, F&& work)
{
    try {
        work();
        return true;
    } catch (const std::bad_alloc&) {
    } catch (const std::length_error&) {
    }
    code = mergeStatusCode(code, -50352);
    return false;
}
