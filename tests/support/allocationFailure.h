// Lets one allocation of the whole test program fail. Included by one source of a program only, because it
// replaces the global operators.
//
//     nAllocationFailure::countdown = 7; // the seventh from here on
#pragma once

#include "platform/crt/types.h"

#include <cstdlib>
#include <new>

namespace nAllocationFailure {
inline u64 countdown = 0; // 0: none fails
}

[[gnu::noinline]] void* operator new(std::size_t size)
{
    if (nAllocationFailure::countdown != 0 && --nAllocationFailure::countdown == 0) throw std::bad_alloc();
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}
