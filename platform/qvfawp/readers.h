// Readers that turn ports into samples.
#pragma once

#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvoskp/tPrimitiveSettings.h"

#include <utility>

namespace nQVFAW100 {
// Has no class id, so cast cannot lead to it; it is reached through getDigReadable of the
// supervisor.
class iDigReadable {
public:
    virtual ~iDigReadable() = default;
    // Fewer bytes than asked for mean that the sample is incomplete; the callers stop there.
    virtual u32 read(void* destination, u32 bytes, tStatus2&) = 0; // bytes stored
};
class iDigReadablePrimSup : public virtual tObject {
public:
    QV_CLASS_ID(iDigReadablePrimSup, tObject)
    virtual iDigReadable* getDigReadable(tStatus2&) = 0;
};

// One port; supervisor kImmedDigReaderSupName.
class tImmedDigStreamSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tImmedDigStreamSettings, tPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    // primitiveID is the runtime id of the supervisor that holds the lines. width counts bytes and
    // may be 4 at most, or the reader stores nothing.
    u32 lineMask = 0, primitiveID = nQVDOSK100::kNoRuntimeID, width = 0, word4 = 4;
};

// A stream over one readable; supervisor kDigInputStreamSupName.
class tDigStreamSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tDigStreamSettings, tPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    // width is the size of one scan in bytes and also the step from one scan to the next in the
    // buffer.
    u32 readableID = nQVDOSK100::kNoRuntimeID, width = 0, word3 = 4, word4 = 1;
};

// Several readables, one behind the other; supervisor "nQVFAW100::tDigCombiningReaderSup".
class tSplittingCombiningSettings : public tPrimitiveSettings {
public:
    QV_OBJECT(tSplittingCombiningSettings, tPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return nQVDOSK100::newCopy(*this, code); }
    // The order of the pairs is the order of the bytes in the sample.
    void setReadables(const std::vector<std::pair<u32, u32>>& idAndBytes, tStatus2&);
    const std::vector<std::pair<u32, u32>>& getReadables() const { return readables; }
    u32 word = 4;

private:
    std::vector<std::pair<u32, u32>> readables;
};
}
