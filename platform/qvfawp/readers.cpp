/*
 * Brings the levels of digital lines into a caller's buffer, through supervisors that are chained
 * by runtime id. At link time each one looks up its source in the map, at linkResource it fetches
 * the pointer to read through, and unlinkResource drops that pointer again. A read then runs from
 * the stream through its readable, which is a single port or a combination of several, down to the
 * primitive. deploy has to come before link, because the ids to look up are in the settings.
 */
#include "platform/qvfawp/readers.h"

#include "platform/qvbevfp/streams.h"
#include "platform/qvfawp/names.h"
#include "platform/qvfawp/tImmedDigSup.h"
#include "platform/qvvoskp/tPlainSupervisor.h"

#include <cstring>

namespace nQVFAW100 {
using nQVDOSK100::iPrimitiveSupervisorMap, nQVDOSK100::tPlainSupervisor, nQVDOSK100::tRegisteredClass;

// The first two read at interrupt time: no lock, no allocation.
namespace {
class tImmedDigReaderSup : public tPlainSupervisor, public iDigReadablePrimSup, public iDigReadable {
public:
    QV_OBJECT(tImmedDigReaderSup, tPlainSupervisor, iDigReadablePrimSup)
    void deploy(const iPrimitiveSettings& given, tStatus2& status) override { take(settings, given, status); }
    void link(iPrimitiveSupervisorMap* map, tStatus2& status) override
    {
        lines = find<iImmedDigPrimSup>(map, settings.primitiveID, status);
    }
    void linkResource(tStatus2& status) override
    {
        primitive = lines->getImmedDigPrimPtr(status);
        // The line supervisor gives null while it has reserved nothing; that becomes an error here
        // unless one is already set.
        if (!primitive && status.code >= 0) status.code = -50004;
    }
    void unlinkResource(tStatus2&) override { primitive = nullptr; }

    iDigReadable* getDigReadable(tStatus2&) override { return this; }
    u32 read(void* destination, u32 bytes, tStatus2& status) override
    {
        u32 value = 0;
        // The value passes through one u32, so a width above 4 bytes is refused, as is a buffer
        // too small for the sample. The result 0 is then the only sign: the status stays as it
        // was.
        if (status.code < 0 || !primitive || settings.width > sizeof value || bytes < settings.width)
            return 0;
        if (!primitive->read(settings.lineMask, &value, status)) return 0;
        // Copies the low bytes on a little-endian machine: width 1 and a value of 0x000000A5 store
        // A5.
        std::memcpy(destination, &value, settings.width);
        return settings.width;
    }

private:
    tImmedDigStreamSettings settings;
    iImmedDigPrimSup* lines = nullptr;
    nQVFIP100::iImmedDigPrim* primitive = nullptr;
};

class tDigCombiningReaderSup : public tPlainSupervisor, public iDigReadablePrimSup, public iDigReadable {
public:
    QV_OBJECT(tDigCombiningReaderSup, tPlainSupervisor, iDigReadablePrimSup)
    void deploy(const iPrimitiveSettings& given, tStatus2& status) override { take(settings, given, status); }
    void link(iPrimitiveSupervisorMap* map, tStatus2& status) override
    {
        // A second link must not append to the parts of the first.
        parts.clear();
        for (const auto& [runtimeID, bytes] : settings.getReadables()) {
            auto* supervisor = find<iDigReadablePrimSup>(map, runtimeID, status);
            if (status.code < 0) return;
            // The list grows here so that read can do without allocation.
            allocating(status.code, [&] { parts.push_back({supervisor, nullptr, bytes}); });
        }
    }
    void linkResource(tStatus2& status) override
    {
        for (tPart& part : parts) part.readable = part.supervisor->getDigReadable(status);
    }
    void unlinkResource(tStatus2&) override
    {
        for (tPart& part : parts) part.readable = nullptr;
    }

    iDigReadable* getDigReadable(tStatus2&) override { return this; }
    u32 read(void* destination, u32 bytes, tStatus2& status) override
    {
        u32 stored = 0;
        for (const tPart& part : parts) {
            // A part that cannot be read ends the scan instead of being skipped, or later parts
            // would move to wrong offsets. Parts of 1, 1 and 2 bytes with room for 3 give 2: after
            // two parts 1 byte is left, fewer than the third needs.
            if (!part.readable || bytes - stored < part.bytes) break;
            const u32 piece = part.readable->read(static_cast<u8*>(destination) + stored, part.bytes, status);
            stored += piece;
            if (piece < part.bytes) break;
        }
        return stored;
    }

private:
    struct tPart {
        iDigReadablePrimSup* supervisor;
        iDigReadable* readable;
        u32 bytes;
    };
    tSplittingCombiningSettings settings;
    std::vector<tPart> parts;
};

// Each scan is one read of the readable; a read never waits.
class tDigInputStreamSup : public tPlainSupervisor,
                           public nQVPIRK100::iInputStreamPrimitiveSupervisor,
                           public nQVPIRK100::iInputStream {
public:
    QV_OBJECT(tDigInputStreamSup, tPlainSupervisor, nQVPIRK100::iInputStreamPrimitiveSupervisor)
    void deploy(const iPrimitiveSettings& given, tStatus2& status) override { take(settings, given, status); }
    void link(iPrimitiveSupervisorMap* map, tStatus2& status) override
    {
        supervisor = find<iDigReadablePrimSup>(map, settings.readableID, status);
    }
    void linkResource(tStatus2& status) override { readable = supervisor->getDigReadable(status); }
    void unlinkResource(tStatus2&) override { readable = nullptr; }

    nQVPIRK100::iInputStream* getInputStream(tStatus2&) override { return this; }
    u32 read(u32 count, u32, void* buffer, const u8*, nQVPIRK100::iTimingSink*, tStatus2& status) override
    {
        if (!readable) return 0;
        u8* scan = static_cast<u8*>(buffer);
        // Only whole scans count. With count 4 and a short third read the result is 2, although
        // part of the third scan may already be in the buffer.
        for (u32 i = 0; i < count; ++i, scan += settings.width)
            if (readable->read(scan, settings.width, status) < settings.width) return i;
        return count;
    }
    u32 query(tStatus2&) override { return 0; }

private:
    tDigStreamSettings settings;
    iDigReadablePrimSup* supervisor = nullptr;
    iDigReadable* readable = nullptr;
};

const tRegisteredClass<tImmedDigReaderSup> kReader{kImmedDigReaderSupName};
const tRegisteredClass<tDigCombiningReaderSup> kCombiningReader{"nQVFAW100::tDigCombiningReaderSup"};
const tRegisteredClass<tDigInputStreamSup> kInputStream{kDigInputStreamSupName};
const tRegisteredClass<tImmedDigStreamSettings> kReaderSettings{"nQVFAW100::tImmedDigStreamSettings"};
const tRegisteredClass<tSplittingCombiningSettings> kCombiningSettings{
    "nQVFAW100::tSplittingCombiningSettings"};
const tRegisteredClass<tDigStreamSettings> kInputStreamSettings{"nQVFAW100::tDigStreamSettings"};
}

void tSplittingCombiningSettings::setReadables(const std::vector<std::pair<u32, u32>>& idAndBytes,
                                               tStatus2& status)
{
    if (status.code < 0) return;
    // The failure goes into a local code first, so that setCode can enter it in the status
    // together with its place.
    i32 code = 0;
    if (!allocating(code, [&] { readables = idAndBytes; }))
        status.setCode(code, "qvujrp", "includes/qvfaw/tSplittingCombiningSettings", 100);
}
}
