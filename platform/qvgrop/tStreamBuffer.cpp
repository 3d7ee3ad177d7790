/*
 * Carries bytes between a board and a task through one ring. Both sides go through put and take,
 * which get the actual copying as a function, advance writeAt or readAt, and keep `unread` as the
 * balance between the two. They wake a waiting side only once the amount it asked for is there,
 * while endOfTransfer and cancelWait wake it in any case. configure has to come first: with a
 * capacity of 0 nothing moves and a wait returns at once.
 */
#include "platform/qvgrop/tStreamBuffer.h"

#include "platform/qvgrop/tDeadline.h"

#include <algorithm>
#include <cstring>

namespace nQVGRORL100 {
namespace {
constexpr i32 kTimedOut = -200474;
constexpr i32 kNoMoreData = -200278;
constexpr i32 kNoMoreSpace = -200288;
}

void tStreamBuffer::configure(u32 sampleAggregates, u32 aggregateBytes, u64 totalSampleAggregates, u32 reuse,
                              tStatus2& status)
{
    if (status.code < 0) return;
    aggregate = std::max(aggregateBytes, 1u);
    const u64 size = static_cast<u64>(sampleAggregates) * aggregate;
    // Places and counts are 32 bits wide, so a larger ring is refused with the code of an
    // allocation failure: 1073741824 aggregates of 8 bytes, for example.
    if (size > 0xFFFFFFFF) {
        status.code = -50352;
        return;
    }
    if (!allocating(status.code, [&] { ring.assign(size, 0); })) return;
    isConfigured = true;
    capacity = static_cast<u32>(size);
    total = totalSampleAggregates * aggregate;
    this->reuse = reuse;
    writeAt = readAt = 0;
    written = 0;
    unread = 0;
    ended = false;
    endReason.clear();
}

void tStreamBuffer::release()
{
    // The order matters: configure sets isConfigured, and clearing it afterwards is what keeps
    // later waits from reporting an end code for the capacity of 0.
    dropped([&](tStatus2& scratch) { configure(0, 1, 0, 0, scratch); });
    ring.shrink_to_fit();
    isConfigured = false;
}

void tStreamBuffer::setSoftwareActions(nQVDOSK110::iSoftwareActionStreamWritable* stream)
{
    actions = stream;
}

void tStreamBuffer::restart()
{
    // Must be taken before `ended` is cleared. With 200 bytes written at the end and 300 now, the
    // last 100 belong to the next run.
    const u64 nextRun = ended ? written - writtenAtEnd : 0;
    ended = false;
    endReason.clear();
    if (!reuse) return dropAllBut(nextRun);
    readAt = 0;
    unread = static_cast<i64>(std::min<u64>(written, capacity));
}

// --- the ring

// Takes bytes in two pieces at most: up to the end of the ring, and from its start.
template <class Copy> u32 tStreamBuffer::put(u32 count, Copy&& copy)
{
    count = std::min(count, getRemaining());
    u32 done = 0;
    while (done < count) {
        // With a capacity of 10, writeAt 8 and 5 bytes to come, 2 go to the end of the ring and 3
        // to its start, which leaves writeAt at 3.
        const u32 piece = std::min(count - done, capacity - writeAt);
        const u32 taken = std::min(copy(ring.data() + writeAt, done, piece), piece);
        writeAt += taken;
        if (writeAt == capacity) writeAt = 0;
        done += taken;
        if (taken < piece) break;
    }
    written += done;
    unread += done;
    if (wantedData && unread >= wantedData) changed.signal();
    return done;
}

// Gives bytes in the same way. Whoever asks for more than there is in a ring that is used again starts anew.
template <class Copy> u32 tStreamBuffer::take(u32 count, Copy&& copy)
{
    const u32 filled = written < capacity ? static_cast<u32>(written) : capacity;
    count = std::min(count, reuse ? filled : static_cast<u32>(unread));
    u32 done = 0;
    while (done < count) {
        // The wrap waits until another byte is wanted. While the ring is still filling, readAt may
        // rest at `filled`; if more is written meanwhile, the reader goes on with that instead of
        // the first byte.
        if (readAt == filled) readAt = 0;
        const u32 piece = std::min(count - done, filled - readAt);
        const u32 given = std::min(copy(ring.data() + readAt, done, piece), piece);
        readAt += given;
        done += given;
        if (given < piece) break;
    }
    // With `reuse` this can fall below 0: taking 4 bytes when 1 is unread leaves -3, which counts
    // as nothing available.
    unread -= done;
    if (wantedSpace && capacity - unread >= wantedSpace) changed.signal();
    return done;
}

// The reader goes on with the oldest whole sample aggregate behind the new data.
void tStreamBuffer::skipReplacedData()
{
    // The oldest byte lies at writeAt, perhaps inside an aggregate that is half overwritten. With
    // 16 bytes in aggregates of 4 and writeAt 6, bytes 6 and 7 are given up: readAt becomes 8 and
    // unread 14. A readAt equal to the capacity is fine, as take wraps it.
    const u32 split = writeAt % aggregate;
    readAt = split ? writeAt + aggregate - split : writeAt;
    unread = split ? capacity - (aggregate - split) : capacity;
}

void tStreamBuffer::dropAllBut(u64 lastBytes)
{
    if (unread <= 0 || static_cast<u64>(unread) <= lastBytes) return;
    const u64 dropped = static_cast<u64>(unread) - lastBytes;
    readAt = static_cast<u32>((readAt + dropped) % capacity);
    unread = static_cast<i64>(lastBytes);
}

u32 tStreamBuffer::writeFrom(nQVHOLQL100::iReadable<u8>* source, u32 count, tStatus2& status)
{
    if (status.code < 0) return 0;
    const u32 moved = put(count, [&](u8* to, u32, u32 piece) { return source->read(to, piece, status); });
    if (unread > capacity) skipReplacedData();
    // Compares the bytes written since configure, not those read, so the reader can still fetch
    // what is left after this end.
    if (total && written >= total && !ended) endOfTransfer({}, status);
    return moved;
}

u32 tStreamBuffer::readInto(nQVHOLQL100::iWriteable<u8>* destination, u32 count, tStatus2& status)
{
    if (status.code < 0) return 0;
    return take(count,
                [&](const u8* from, u32, u32 piece) { return destination->write(from, piece, status); });
}

u32 tStreamBuffer::write(const u8* items, u32 count, tStatus2& status)
{
    if (status.code < 0) return 0;
    const u32 taken = put(count, [&](u8* to, u32 done, u32 piece) {
        std::memcpy(to, items + done, piece);
        return piece;
    });
    unread = std::min<i64>(unread, capacity); // the board goes on where it is, in the new data or the old
    return taken;
}

u32 tStreamBuffer::read(u8* items, u32 count, tStatus2& status)
{
    if (status.code < 0) return 0;
    return take(count, [&](const u8* from, u32 done, u32 piece) {
        std::memcpy(items + done, from, piece);
        return piece;
    });
}

u32 tStreamBuffer::getAvailable(tStatus2& status)
{
    return status.code < 0 ? 0 : static_cast<u32>(std::max<i64>(unread, 0));
}

u32 tStreamBuffer::getRemaining()
{
    return reuse ? capacity : capacity - static_cast<u32>(unread);
}

// --- the end

// Runs on any status: the waiting side must hear of the end.
u32 tStreamBuffer::endOfTransfer(const tStatus2& reason, tStatus2& status)
{
    if (ended) return 1;
    ended = true;
    writtenAtEnd = written;
    endReason = reason;
    changed.signal();
    if (!actions) return 1;
    // The events are posted even when `status` already holds an error. After a failure the status
    // event goes out before the done event.
    merged(status, [&](tStatus2& scratch) {
        if (reason.code < 0) actions->write(nQVDOSK110::tSoftwareActionForStatusEvent(reason), scratch);
        actions->write(nQVDOSK110::tSoftwareActionForIsDoneEvent(), scratch);
    });
    return 1;
}

// --- waiting

// The event may be an old one: only the condition counts.
template <class Condition> void tStreamBuffer::waitUntil(Condition&& isMet, u32 timeoutMs, tStatus2& status)
{
    const tDeadline deadline(timeoutMs);
    // A cancel counts only for a wait in progress; an earlier one is forgotten here.
    cancelled = false;
    while (!isMet() && !cancelled) {
        i32 code = 0;
        // Every wake-up checks the condition again and waits only for what is left of the one
        // deadline. A condition met just as the wait fails still counts as success.
        if (changed.wait(deadline.getRemainingMs(), code) || isMet()) continue;
        status.code = code == -50550 ? kTimedOut : code;
        return;
    }
}

template <class Amount>
u32 tStreamBuffer::waitForAmount(Amount&& amount, u32 count, u32 timeoutMs, i32 endCode, tStatus2& status)
{
    // A request for 10 bytes in aggregates of 4 waits for 8. One above the capacity is cut down to
    // it, since it could never be met.
    const u32 wanted = std::min(count, capacity) / aggregate * aggregate;
    const auto there = [&] { return std::min(amount(), wanted) / aggregate * aggregate; };
    waitUntil([&] { return ended || !capacity || there() >= wanted; }, timeoutMs, status);
    if (cancelled) return 0;
    // Bytes that are left are handed out before the end is reported. Once there are none, an error
    // in endReason stands, and any other reason gives way to endCode.
    if (there() || status.code < 0) return there();
    if (ended) status.merge(endReason);
    if (status.code >= 0 && (ended || (isConfigured && !capacity))) status.code = endCode;
    return 0;
}

u32 tStreamBuffer::waitForData(u32 count, u32 timeoutMs, tStatus2& status)
{
    if (status.code < 0) return 0;
    wantedData = std::min(count, capacity);
    const auto available = [&] { return static_cast<u32>(std::max<i64>(unread, 0)); };
    const u32 there = waitForAmount(available, count, timeoutMs, kNoMoreData, status);
    wantedData = 0;
    return there;
}

u32 tStreamBuffer::waitForSpace(u32 count, u32 timeoutMs, tStatus2& status)
{
    if (status.code < 0) return 0;
    wantedSpace = std::min(count, capacity);
    // A room of 0 after a failure makes waitForAmount report that failure, even when the ring has
    // free space.
    const auto room = [&] { return hasFailed() ? 0 : getRemaining(); }; // nobody takes it
    const u32 there = waitForAmount(room, count, timeoutMs, kNoMoreSpace, status);
    wantedSpace = 0;
    return there;
}

u32 tStreamBuffer::waitForEnd(u32 timeoutMs, tStatus2& status)
{
    if (status.code >= 0) waitUntil([&] { return ended; }, timeoutMs, status);
    // An end through a failure also answers 1 and leaves `status` alone.
    return status.code >= 0 && ended;
}

void tStreamBuffer::cancelWait()
{
    cancelled = true;
    changed.signal();
}
}
