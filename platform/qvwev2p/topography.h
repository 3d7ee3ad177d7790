// Which routes a board has, in compressed form.
#pragma once

#include "platform/qvbrqp/iCloneableExternalizable.h"
#include "platform/qvkwalp/tStatus2.h"
#include "platform/qvvunp/tSSVersion.h"

namespace nQVWEV210 {
// What the decompressor makes. Only its address matters: nobody looks inside.
struct tTopographyInformation {
    u32 reserved = 0;
};
struct tComponentConfigurationNode { // an element of an array
    // Stays 0 in each element that the decompressor makes, so elements are told apart by their
    // place in the array, not by this field.
    u32 index = 0;
};
class iTopography : public virtual nQVBRQ100::iCloneableExternalizable {
public:
    QV_CLASS_ID(iTopography, nQVBRQ100::iCloneableExternalizable)
    virtual const tTopographyInformation* getTopographyInformation() = 0;
};
}
namespace nQVWEV230 {
class iReferenceCountingTopography : public nQVWEV210::iTopography {
public:
    QV_CLASS_ID(iReferenceCountingTopography, nQVWEV210::iTopography)
    virtual void addReference(i32& code) = 0;
    virtual void releaseReference(i32& code) = 0;
};
}

namespace nQVWEV210 {
class tDecompressor {
public:
    // Null on an error, with `cookie` left as it was; otherwise `cookie` holds the same address as
    // the result.
    static const tComponentConfigurationNode* decompressComponents(tSSVersion, u32 rawSize, const u8* data,
                                                                   u32 size, const u32* words, u32 wordCount,
                                                                   void*& cookie, tStatus2&);
    // Sets both references to null and does not look at the status, so it also frees after an
    // error.
    static void cleanupComponentDecompression(const tComponentConfigurationNode*& table, void*& cookie,
                                              tStatus2&);
    static const tTopographyInformation* decompressTopography(tSSVersion, u32 rawSize, const u8* data,
                                                              u32 size, const u32* words, u32 wordCount,
                                                              const char* const terminalSets[32],
                                                              void*& cookie, i32& code);
    // Like the other cleanup, it accepts null and then leaves the counter alone.
    static void cleanupTopographyDecompression(const tTopographyInformation*& information, void*& cookie,
                                               i32& code);
    // Back at 0 when each successful decompression has been cleaned up.
    static u32 liveTables, liveTopographies; // for tests
    // Shared by both decompressions: the first one called without an error takes it.
    static i32 nextError;                    // for tests: the next decompression fails with it, once
};
}
