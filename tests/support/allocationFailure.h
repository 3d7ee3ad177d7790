// Lets the allocations of the test program fail, one at a time. Included by one source of a program only,
// because it replaces the global operators.
//
//     failEachAllocation([&](auto&& failing) {
//         failing([&] { board.build(status); }); // its first allocation fails, in the next round its second
//         ... board.clear(); EXPECT_EQ(nAllocations::live, before);
//     });
#pragma once

#include "tests/support/allocationCount.h"

#include <cstdlib>
#include <gtest/gtest.h>
#include <new>
#include <utility>

[[gnu::noinline]] void* operator new(std::size_t size)
{
    using namespace nAllocations;
    const bool fails = (untilFailure != 0 && --untilFailure == 0) || (isFailing && isFailing());
    void* const memory = fails ? nullptr : std::malloc(size);
    if (!memory) throw std::bad_alloc();
    ++live;
    return memory;
}
[[gnu::noinline]] void* operator new(std::size_t size, const std::nothrow_t&) noexcept
{
    try {
        return operator new(size);
    } catch (const std::bad_alloc&) {
        return nullptr;
    }
}
[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    if (memory) --nAllocations::live;
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept
{
    operator delete(memory);
}

// Repeats the attempt until the work in it needs no more allocations. Answers the number of attempts.
template <class F> u64 failEachAllocation(F&& attempt, u64 first = 1)
{
    for (u64 number = first;; ++number) {
        SCOPED_TRACE("allocation " + std::to_string(number));
        bool hasFailed = false;
        attempt([&](auto&& work) {
            nAllocations::untilFailure = number;
            work();
            hasFailed = std::exchange(nAllocations::untilFailure, 0) == 0;
        });
        if (!hasFailed || testing::Test::HasFailure()) return number - first + 1;
    }
}
