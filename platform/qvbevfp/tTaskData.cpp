/*
 * Moves scans between the caller's bytes and the supervisors of a task. `addTerminal` sorts a
 * supervisor into the sources, the sinks or both, and adds up the bytes of a scan. `read` and
 * `write` then go through one of these lists with `moveScans`, which leaves the single move to
 * `readFrom` or `writeTo`. These choose the way by the interfaces that the supervisor has: a
 * buffer, a stream or static lines. The lists hold bare pointers, so they must not be used once
 * the supervisors are gone.
 */
#include "platform/qvbevfp/tTaskData.h"

#include "platform/qvbevfp/streams.h"
#include "platform/qvfawp/tImmedDigSup.h"
#include "platform/qvgrop/iReadable.h"

#include <cstring>

namespace nQVTEQ100 {
using nQVBRQ100::cast, nQVFAW100::iImmedDigPrimSup;
using namespace nQVPIRK100;

namespace {
constexpr i32 kNoDataThisWay = -50256;

class tMemory : public nQVHOLQL100::iWriteable<u8> { // where a buffer puts the scans
public:
    explicit tMemory(u8* bytes) : next(bytes) {}
    u32 write(const u8* items, u32 count, tStatus2&) override
    {
        // The memory behind `next` must have room for all that the reader delivers. Each piece
        // lands right behind the one before.
        std::memcpy(next, items, count);
        next += count;
        return count;
    }

private:
    u8* next;
};

nQVFIP100::iImmedDigPrim* getLines(iImmedDigPrimSup& port, tStatus2& status)
{
    nQVFIP100::iImmedDigPrim* const lines = port.getImmedDigPrimPtr(status);
    // Missing lines without an error become -50004, so callers can take null as a failure whose
    // code is in the status.
    if (!lines && status.code >= 0) status.code = -50004;
    return status.code < 0 ? nullptr : lines;
}

// Static lines: each scan is the state of the port at that moment.
u32 readLines(iImmedDigPrimSup& port, u8* scans, u32 width, u32 count, tStatus2& status)
{
    u32 done = 0;
    for (; done < count && status.code >= 0; ++done) {
        u32 levels = 0;
        nQVFIP100::iImmedDigPrim* const lines = getLines(port, status);
        if (!lines || !lines->read(port.getLineMask(), &levels, status)) break;
        // Copies the first `width` bytes of the levels. The offset is computed in `std::size_t`,
        // as a product of two u32 could wrap with many scans. With a width of 4, scan 5 starts at
        // byte 20.
        std::memcpy(scans + std::size_t{done} * width, &levels, width);
    }
    return done;
}

u32 writeLines(iImmedDigPrimSup& port, const u8* scans, u32 width, u32 count, tStatus2& status)
{
    u32 done = 0;
    for (; done < count && status.code >= 0; ++done) {
        // Has to start at zero: a port with a width of 1 fills one byte of the four, and the
        // others would be undefined.
        u32 levels = 0;
        std::memcpy(&levels, scans + std::size_t{done} * width, width);
        nQVFIP100::iImmedDigPrim* const lines = getLines(port, status);
        if (!lines || !lines->write(port.getLineMask(), levels, status)) break;
    }
    return done;
}
}

void tTaskData::addTerminal(const nQVFENQ200::tTerminal& terminal, iPrimitiveSupervisor* supervisor,
                            tStatus2& status)
{
    if (status.code < 0) return;
    const u32 width = terminal.getRawDataWidth();
    const bool isPort = cast<iImmedDigPrimSup>(supervisor);
    // The levels of a port pass through one u32 in `readLines` and `writeLines`, so a port with
    // more than 4 bytes is refused here.
    if (!supervisor || !width || (isPort && width > sizeof(u32))) {
        status.code = -50004;
        return;
    }
    const auto add = [&](tEnds& to) {
        // The width counts only when the entry is in the list, so `scanBytes` stays the sum of the
        // widths when memory runs out.
        if (allocating(status.code, [&] { to.ends.push_back({supervisor, width}); })) to.scanBytes += width;
    };
    const bool isSource = isPort || cast<iBufferInputStreamPrimitiveSupervisor>(supervisor) ||
                          cast<iInputStreamPrimitiveSupervisor>(supervisor);
    if (isSource) add(sources);
    if (isPort || cast<iOutputStreamPrimitiveSupervisor>(supervisor)) add(sinks);
}

void tTaskData::clear()
{
    sources = sinks = {};
}

// Moves all scans at once where one terminal has them whole.
template <class Byte, class Move>
u32 tTaskData::moveScans(const tEnds& all, Byte* scans, u32 count, tStatus2& status, Move&& move)
{
    if (status.code >= 0 && all.ends.empty()) status.code = kNoDataThisWay;
    if (status.code < 0) return 0;
    if (all.ends.size() == 1) return move(all.ends.front(), scans, count);
    // With several terminals a scan is made of pieces, so the scans go one by one. With widths of
    // 1 and 2, scan 1 starts at byte 3 and its second piece at byte 4. Each piece gets the full
    // timeout, so the whole call may take longer.
    for (u32 done = 0; done < count; ++done)
        for (const tEnd& end : all.ends) {
            // Only whole scans are counted. Terminals earlier in the list may have moved their
            // piece of this one already.
            if (!move(end, scans, 1)) return done;
            scans += end.width;
        }
    return count;
}

u32 tTaskData::read(u8* scans, u32 count, u32 timeoutMs, tStatus2& status)
{
    return moveScans(sources, scans, count, status, [&](const tEnd& end, u8* to, u32 scanCount) {
        return readFrom(end, to, scanCount, timeoutMs, status);
    });
}

u32 tTaskData::write(const u8* scans, u32 count, u32 timeoutMs, tStatus2& status)
{
    return moveScans(sinks, scans, count, status, [&](const tEnd& end, const u8* from, u32 scanCount) {
        return writeTo(end, from, scanCount, timeoutMs, status);
    });
}

u32 tTaskData::readFrom(const tEnd& end, u8* scans, u32 count, u32 timeoutMs, tStatus2& status)
{
    // The buffer comes before the stream, so a supervisor with both interfaces is read through its
    // buffer.
    if (auto* buffered = cast<iBufferInputStreamPrimitiveSupervisor>(end.supervisor)) {
        iBufferReader* const reader = buffered->getBufferReader(status);
        tMemory memory(scans);
        return reader ? reader->read(0, count, 0, 0, timeoutMs, memory, 0, status) : 0;
    }
    if (auto* streaming = cast<iInputStreamPrimitiveSupervisor>(end.supervisor)) {
        iInputStream* const stream = streaming->getInputStream(status);
        return stream ? stream->read(count, timeoutMs, scans, nullptr, nullptr, status) : 0;
    }
    if (auto* port = cast<iImmedDigPrimSup>(end.supervisor))
        return readLines(*port, scans, end.width, count, status);
    status.code = kNoDataThisWay;
    return 0;
}

u32 tTaskData::writeTo(const tEnd& end, const u8* scans, u32 count, u32 timeoutMs, tStatus2& status)
{
    if (auto* streaming = cast<iOutputStreamPrimitiveSupervisor>(end.supervisor)) {
        iOutputStream* const stream = streaming->getOutputStream(status);
        return stream ? stream->write(count, timeoutMs, scans, nullptr, status) : 0;
    }
    if (auto* port = cast<iImmedDigPrimSup>(end.supervisor))
        return writeLines(*port, scans, end.width, count, status);
    status.code = kNoDataThisWay;
    return 0;
}
}
