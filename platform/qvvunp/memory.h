// Platform memory, and memory that the board reaches by DMA.
#pragma once

#include "platform/crt/types.h"

#include <cstddef>

void* _memNewUsingCRT(std::size_t size, u32 flags, i32* status); // flags 0, 4: no difference
void _memDelete(void* block);                                    // null: nothing; frees blocks of both kinds
struct tMemBlockReferenceBase {
    static void* allocate(u32 size, u32 heap, i32* status, u32 flags, u32 alignment); // DMA memory
};
inline u32 getBusAddress(const void* dmaBlock)
{
    return static_cast<u32>(reinterpret_cast<std::uintptr_t>(dmaBlock));
}
