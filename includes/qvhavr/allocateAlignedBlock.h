// Memory that the board reaches by DMA, aligned to 8 bytes; null when there is none. Free it with _memDelete.
#pragma once

#include "platform/qvvunp/memory.h"

inline void* allocateAlignedBlock(u32 size, u32 heap, u32 flags)
{
    i32 scratch = 0;
    return tMemBlockReferenceBase::allocate(size, heap, &scratch, flags, 8);
}
