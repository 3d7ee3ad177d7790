/*
 * Keeps one decompressed copy of the routing data for each variant and kind of data, and counts
 * its users. The overloads of decompress and cleanUp are chosen by the type of the data pointer,
 * which lets one template serve both component tables and topographies. The lock of each object
 * guards its count, pointer and cookie.
 */
#include "source/qvtarvr/dravik/zevra/tRouteData.h"

#include "includes/qvhavr/tCriticalSectionLock.h"

namespace nQVUJR100 {
using namespace nQVWEV210;

namespace {
constexpr tSSVersion kGeneratorVersion{0x01004012};
constexpr u8 kCompressed[] = {0}; // the routing library has the contents
constexpr u32 kWords[] = {0};

void decompress(const tZevraVariant& variant, const tComponentConfigurationNode*& table, void*& cookie,
                tStatus2& status)
{
    table =
        tDecompressor::decompressComponents(kGeneratorVersion, variant.componentsSize, kCompressed,
                                            sizeof kCompressed, kWords, std::size(kWords), cookie, status);
}
void decompress(const tZevraVariant& variant, const tTopographyInformation*& graph, void*& cookie,
                tStatus2& status)
{
    graph = tDecompressor::decompressTopography(kGeneratorVersion, variant.topographySize, kCompressed,
                                                sizeof kCompressed, kWords, std::size(kWords),
                                                variant.terminalSets.names.data(), cookie, status.code);
}

void cleanUp(const tComponentConfigurationNode*& table, void*& cookie, tStatus2& status)
{
    tDecompressor::cleanupComponentDecompression(table, cookie, status);
}
void cleanUp(const tTopographyInformation*& graph, void*& cookie, tStatus2& status)
{
    tDecompressor::cleanupTopographyDecompression(graph, cookie, status.code);
}
}

template <class Item> tRouteData<Item>& tRouteData<Item>::of(tZevraVariantID id)
{
    // Indexed by tZevraVariantID, so the order must follow the enum: kPXI is 3 and finds the
    // fourth element. The array is built at the first call, once for each Item.
    static tRouteData all[] = {tRouteData(kNoKLAV37Pin), tRouteData(kNoKLAV),    tRouteData(kPXI37Pin),
                               tRouteData(kPXI),         tRouteData(kKLAV37Pin), tRouteData(kKLAV)};
    return all[id];
}

template <class Item> tRouteData<Item>::~tRouteData()
{
    // The shared objects are static and end with the program, when no caller is left to take an
    // error.
    dropped([&](tStatus2& scratch) { cleanUp(data, cookie, scratch); });
}

template <class Item> void tRouteData<Item>::acquire(tStatus2& status)
{
    if (status.code < 0) return;
    tCriticalSectionLock held(lock);
    // Decompression happens under the lock, so a second user waits until the data are there. If it
    // fails the count stays 0, and the next acquire tries again.
    if (userCount == 0) decompress(variant, data, cookie, status);
    if (!data) status.code = mergeStatusCode(status.code, -50352);
    if (status.code >= 0) ++userCount;
}

template <class Item> void tRouteData<Item>::release(tStatus2& status)
{
    // A status with an error releases nothing. A user who has met an error after acquire needs a
    // fresh status here, or the data stay counted as used.
    if (status.code < 0) return;
    tCriticalSectionLock held(lock);
    // With two users the count goes from 2 to 1 and the data stay; from 1 to 0 they are freed. A
    // surplus release at 0 is ignored.
    if (userCount > 0 && --userCount == 0) cleanUp(data, cookie, status);
}

// The members are defined in this source file, so an Item without a line here would not link.
template class tRouteData<tComponentConfigurationNode>;
template class tRouteData<tTopographyInformation>;
}
