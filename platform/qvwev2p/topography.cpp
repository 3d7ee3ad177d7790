/*
 * Hands out zeroed tables instead of unpacking the data, and keeps count of those still alive.
 * Both kinds share `create` and `destroy`; what differs is the element type, the length and the
 * counter. Cleanup takes the pointer by reference and clears it, so cleaning up the same pointer
 * twice does no harm.
 */
#include "platform/qvwev2p/topography.h"

#include <utility>

namespace nQVWEV210 {
u32 tDecompressor::liveTables = 0;
u32 tDecompressor::liveTopographies = 0;
i32 tDecompressor::nextError = 0;

namespace {
constexpr u32 kComponentCount = 125; // the largest board addresses the elements 0 to 124

template <class T> const T* create(u32 count, u32& live, void*& cookie, i32& code)
{
    // A planted error is used up here, and nothing is allocated then; a call that comes in with an
    // error leaves it for the next one.
    if (code >= 0) code = mergeStatusCode(code, std::exchange(tDecompressor::nextError, 0));
    T* table = nullptr;
    if (code < 0 || !allocating(code, [&] { table = new T[count]; })) return nullptr;
    // Counted only after the allocation, so a failed call changes neither the counter nor
    // `cookie`.
    ++live;
    cookie = table;
    return table;
}

template <class T> void destroy(const T*& table, u32& live, void*& cookie)
{
    if (table) --live;
    delete[] std::exchange(table, nullptr);
    cookie = nullptr;
}
}

// The compressed blocks are small ones of the drivers' own, and are not read.
const tComponentConfigurationNode* tDecompressor::decompressComponents(tSSVersion, u32, const u8*, u32,
                                                                       const u32*, u32, void*& cookie,
                                                                       tStatus2& status)
{
    return create<tComponentConfigurationNode>(kComponentCount, liveTables, cookie, status.code);
}

void tDecompressor::cleanupComponentDecompression(const tComponentConfigurationNode*& table, void*& cookie,
                                                  tStatus2&)
{
    destroy(table, liveTables, cookie);
}

const tTopographyInformation* tDecompressor::decompressTopography(tSSVersion, u32, const u8*, u32, const u32*,
                                                                  u32, const char* const[32], void*& cookie,
                                                                  i32& code)
{
    // An array of one, because `destroy` uses `delete[]`.
    return create<tTopographyInformation>(1, liveTopographies, cookie, code);
}

void tDecompressor::cleanupTopographyDecompression(const tTopographyInformation*& information, void*& cookie,
                                                   i32&)
{
    destroy(information, liveTopographies, cookie);
}
}
