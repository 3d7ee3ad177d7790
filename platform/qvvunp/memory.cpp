/*
 * Serves ordinary memory from the C heap and DMA memory from anonymous mappings. A map of the DMA
 * blocks' sizes lets _memDelete tell the two kinds apart and unmap the right length.
 */
#include "platform/qvvunp/memory.h"

#include "platform/qvkwalp/statusCode.h"

#include <sys/mman.h>

#include <cstdlib>
#include <limits>
#include <map>

namespace {
// Sizes of the DMA blocks. Never destroyed: blocks may be freed when the process ends.
std::map<void*, std::size_t>& dmaBlocks()
{
    static auto* const blocks = new std::map<void*, std::size_t>;
    return *blocks;
}
}

void* _memNewUsingCRT(std::size_t size, u32, i32* status)
{
    if (hasFailed(status)) return nullptr;
    constexpr std::size_t kLargest = std::numeric_limits<std::ptrdiff_t>::max();
    // Size 0 asks for one byte, since malloc(0) may answer null, which would count as a failure
    // here.
    void* block = size <= kLargest ? std::malloc(std::max<std::size_t>(size, 1)) : nullptr;
    if (!block) reportCode(status, -50352);
    return block;
}

void _memDelete(void* block)
{
    if (const auto found = dmaBlocks().find(block); found != dmaBlocks().end()) {
        munmap(block, found->second);
        dmaBlocks().erase(found);
    } else {
        std::free(block);
    }
}

// Whole pages, which are aligned better than any caller asks.
void* tMemBlockReferenceBase::allocate(u32 size, u32, i32* status, u32, u32)
{
    if (hasFailed(status)) return nullptr;
    const std::size_t length = std::max<std::size_t>(size, 1);
    // MAP_32BIT keeps the address low enough for getBusAddress, which cuts it to 32 bits.
    void* block =
        mmap(nullptr, length, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_32BIT, -1, 0);
    if (block == MAP_FAILED) {
        reportCode(status, -50352);
        return nullptr;
    }
    i32 code = 0;
    if (allocating(code, [&] { dmaBlocks().emplace(block, length); })) return block;
    // A block without a recorded size would later reach std::free, so it is given back at once.
    munmap(block, length);
    reportCode(status, code);
    return nullptr;
}
