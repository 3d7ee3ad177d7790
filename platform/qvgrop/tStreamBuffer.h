// The ring buffer between a board and the reader or writer of a task.
#pragma once

#include "platform/qvgrop/iReadable.h"
#include "platform/qvvoskp/softwareActions.h"

#include <vector>

namespace nQVGRORL100 {
class iBufferWriteable : public nQVHOLQL100::iWriteable<u8> { // input: the buffer takes
public:
    virtual u32 writeFrom(nQVHOLQL100::iReadable<u8>* source, u32 count, tStatus2&) = 0;
};
class iBufferReadable : public nQVHOLQL100::iReadable<u8> { // output: the buffer gives
public:
    virtual u32 readInto(nQVHOLQL100::iWriteable<u8>* destination, u32 count, tStatus2&) = 0;
};

// One ring for both directions, counted in bytes. The board's side runs at interrupt level: no lock, no
// allocation, no waiting. Only one thread runs at a time, so plain counters do.
class tStreamBuffer : public iBufferWriteable, public iBufferReadable {
public:
    // Sizes and empties the ring. A total of 0 means no end; a finite one ends an input by itself.
    // `reuse`: new data replaces the oldest, and a reader that runs dry starts again with the first.
    void configure(u32 sampleAggregates, u32 aggregateBytes, u64 totalSampleAggregates, u32 reuse, tStatus2&);
    void release(); // frees the ring; until the next `configure` a wait answers 0 without an error
    void setSoftwareActions(nQVDOSK110::iSoftwareActionStreamWritable*); // null: nothing is posted
    void start() { isOld = false; } // of an output: what is written from here on joins the repeated data
    // After the stop of an output: forgets the end. Repeated data begins anew, until new data is written in
    // its place; of all other only what was written after the end is left, for the next run.
    void restart();

    // The board's side. Both answer how many bytes have moved; too little room or data is no error.
    u32 writeFrom(nQVHOLQL100::iReadable<u8>* source, u32 count, tStatus2&) override;
    u32 readInto(nQVHOLQL100::iWriteable<u8>* destination, u32 count, tStatus2&) override;
    u32 endOfTransfer(const tStatus2& reason, tStatus2&) override; // only the first end counts

    // The task's side, and the same for bytes in memory.
    u32 write(const u8* items, u32 count, tStatus2&) override;
    u32 read(u8* items, u32 count, tStatus2&) override;
    u32 getAvailable(tStatus2&) override;
    u32 getRemaining() override;

    // Answer the bytes that there are, whole sample aggregates, at most `count`: when all have come, at the
    // end, or with -200474 at the time-out. Nothing left after the end: its reason, or -200278 (-200288).
    u32 waitForData(u32 count, u32 timeoutMs, tStatus2&);
    u32 waitForSpace(u32 count, u32 timeoutMs, tStatus2&);
    u32 waitForEnd(u32 timeoutMs, tStatus2&); // 1 = it has come
    bool hasFailed() const { return ended && endReason.code < 0; }
    bool isCutShort() const { return ended && endReason.code != 0; } // failed, or stopped before the end
    void dropAllBut(u64 lastBytes);                                  // the reader goes on with them
    void cancelWait(); // a wait in progress answers 0 without an error

private:
    template <class Copy> u32 put(u32 count, Copy&& copy);
    template <class Copy> u32 take(u32 count, Copy&& copy);
    void skipReplacedData();
    template <class Condition> void waitUntil(Condition&& isMet, u32 timeoutMs, tStatus2&);
    template <class Amount>
    u32 waitForAmount(Amount&& amount, u32 count, u32 timeoutMs, i32 endCode, tStatus2&);

    bool isConfigured = false;
    std::vector<u8> ring;
    u32 capacity = 0, aggregate = 1;
    u32 writeAt = 0, readAt = 0; // places in the ring
    u64 written = 0, writtenAtEnd = 0;
    i64 unread = 0; // below 0 while data is repeated
    u64 total = 0;
    bool reuse = false;
    bool isOld = false; // the repeated data is that of a run that has ended

    bool ended = false;
    tStatus2 endReason;
    nQVDOSK110::iSoftwareActionStreamWritable* actions = nullptr;

    i64 wantedData = 0, wantedSpace = 0; // 0: nobody waits
    bool cancelled = false;
    tEvent changed{tEvent::automatic};
};
}
