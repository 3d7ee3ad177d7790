#include "source/qvtarvrlp/dravik/tDravikInterruptDispatcher.h"

#include "includes/qvhavr/runAtomic.h"
#include "includes/qvhavr/tSyncScope.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace nQVUJRLP100 {
using namespace nDravik;

namespace {
constexpr tInterruptSource kNone{0xFF};
constexpr tField kNoField{};
}

// What some sources have on top of one bit in each of three registers.
struct tSourceSpecials {
    tField disable = kNoField;                 // switched off by a command; without one, by enable = 0
    tField fifoFlags = kNoField;               // empty 1, half full 2, full 4: the condition does not hold
    u32 restingFlags = 0;                      //   while they read this
    tField alsoEnable = kNoField;              // switched together with enable, before it
    tField alwaysOff = kNoField;               // cleared by every change
    tInterruptSource alsoAcknowledged = kNone; // unless that one is enabled
};

struct tSourceRow {
    tInterruptSource source;
    tField condition;
    tField enable;
    tField acknowledge = kNoField;
    tInterruptSource pair = kNone; // shares enable and acknowledge
    tSourceSpecials special = {};
};

struct tSourceGroup {
    tField enable;
    tField pending;
    u32 rows; // of the table, one bit each
};

namespace {
// In the order in which the handlers are called.
// clang-format off
constexpr tSourceRow kSources[] = {
    // source         condition                    enable                        acknowledge                pair
    {kAIFIFOOverflow, aiStatus.fifoOverflow,       aiInterrupts.errors,          aiAcknowledge.errors,      kAIOverrun},
    {kAIOverrun,      aiStatus.converterOverrun,   aiInterrupts.errors,          aiAcknowledge.errors,      kAIFIFOOverflow},
    {kAIFIFO,         aiStatus.pending,            aiInterrupts.fifo,            kNoField,                  kNone,
         {.fifoFlags = aiStatus.bits(12, 14), .restingFlags = 1}},
    {kAIRecordEnd,    aiStatus.recordEnded,        aiInterrupts.recordEnded,     aiAcknowledge.recordEnded},
    {kAISource4,      aiStatus.bit7,               aiInterrupts.bit1,            aiAcknowledge.bit9},
    {kAISource5,      aiStatus.bit8,               aiInterrupts.bit2,            aiAcknowledge.bit10},
    {kAIScanStart,    aiStatus.scanStarted,        aiInterrupts.scanStarted,     aiAcknowledge.scanStarted},
    {kAIScanEnd,      aiStatus.scanEnded,          aiInterrupts.scanEnded,       aiAcknowledge.scanEnded,   kNone,
         {.alsoAcknowledged = kAIScanStart}},
    {kCounter0B,      counterStatus[0].interruptB, counterRequests[0].interrupt, aiAcknowledge.counter0B,   kNone,
         {.alsoEnable = counterRequests[0].enable, .alwaysOff = aiInterrupts.bit8}},
    {kCounter0A,      aiStatus.counter0A,          aiInterrupts.counter0A,       aiAcknowledge.counter0A},

    // source          condition                    enable                        acknowledge                    pair
    {kAOGenerationEnd, aoStatus.generationEnded,    aoInterrupts.generationEnded, aoAcknowledge.generationEnded},
    {kAOUnderflow,     aoStatus.fifoRanDry,         aoInterrupts.fifoRanDry,      aoAcknowledge.fifoRanDry},
    {kAOFIFO,          aoStatus.fifoWantsData,      aoInterrupts.fifo,            kNoField,                      kNone,
         {.fifoFlags = aoStatus.bits(12, 14), .restingFlags = 6}},
    {kAOStartTrigger,  aoStatus.startTriggered,     aoInterrupts.startTriggered,  aoAcknowledge.startTriggered},
    {kAOSource16,      aoStatus.bit10,              aoInterrupts.bit3,            aoAcknowledge.bit11},
    {kAOSource17,      aoArmStatus.bit2,            aoInterrupts.bit4,            aoAcknowledge.bit12},
    {kAORearmedEnd,    aoStatus.rearmedEnded,       aoInterrupts.rearmedEnded,    aoAcknowledge.rearmedEnded},
    {kAOUpdate,        aoStatus.updated,            aoInterrupts.updated,         aoAcknowledge.updated},
    {kCounter1B,       counterStatus[1].interruptB, counterRequests[1].interrupt, aoAcknowledge.counter1B,       kNone,
         {.alsoEnable = counterRequests[1].enable, .alwaysOff = aoInterrupts.bit10}},
    {kCounter1A,       aoStatus.counter1A,          aoInterrupts.counter1A,       aoAcknowledge.counter1A},

    // source         condition                           enable                                   acknowledge                                pair
    {kCDOBufferError, correlatedStatus.outputBufferError, correlatedCommand.enableOutputErrors,    correlatedCommand.acknowledgeOutputErrors, kCDOOverrun,
         {.disable = correlatedCommand.disableOutputErrors}},
    {kCDOOverrun,     correlatedStatus.outputOverrun,     correlatedCommand.enableOutputErrors,    correlatedCommand.acknowledgeOutputErrors, kCDOBufferError,
         {.disable = correlatedCommand.disableOutputErrors}},
    {kCDIBufferError, correlatedStatus.inputBufferError,  correlatedCommand.enableInputErrors,     correlatedCommand.acknowledgeInputErrors,  kCDIOverrun,
         {.disable = correlatedCommand.disableInputErrors}},
    {kCDIOverrun,     correlatedStatus.inputOverrun,      correlatedCommand.enableInputErrors,     correlatedCommand.acknowledgeInputErrors,  kCDIBufferError,
         {.disable = correlatedCommand.disableInputErrors}},
    {kCDIData,        correlatedStatus.inputAvailable,    correlatedCommand.enableInputAvailable,  kNoField,                                  kNone,
         {.disable = correlatedCommand.disableInputAvailable}},
    {kCDOData,        correlatedStatus.outputRequested,   correlatedCommand.enableOutputRequested, kNoField,                                  kNone,
         {.disable = correlatedCommand.disableOutputRequested}},
    {kCDOEmpty,       correlatedStatus.outputEmpty,       correlatedCommand.enableOutputEmpty,     kNoField,                                  kNone,
         {.disable = correlatedCommand.disableOutputEmpty}},
    {kAOFIFOError0,   aoFIFOErrors.error(0),              aoFIFOInterrupts.error(0)},
    {kAOFIFOError1,   aoFIFOErrors.error(1),              aoFIFOInterrupts.error(1)},
    {kAOFIFOError2,   aoFIFOErrors.error(2),              aoFIFOInterrupts.error(2)},
    {kAOFIFOError3,   aoFIFOErrors.error(3),              aoFIFOInterrupts.error(3)},

    // One bit a line, and a second status register: see dispatchChangeDetection.
    {kChangeDetection, changedLines.bits(0, 31), armChangeDetection.bits(0, 31), kNoField, kNone,
         {.disable = disarmChangeDetection.bits(0, 31)}},
};
// clang-format on
static_assert(std::size(kSources) <= 32);

constexpr auto kRowOfSource = [] {
    std::array<u8, kInterruptSourceCount> rows{};
    for (u8 row = 0; row < std::size(kSources); ++row) rows[kSources[row].source] = row;
    return rows;
}();
constexpr const tSourceRow& rowOf(tInterruptSource source)
{
    return kSources[kRowOfSource[source]];
}
constexpr u32 rowBit(tInterruptSource source)
{
    return source == kNone ? 0 : u32{1} << kRowOfSource[source];
}
constexpr u32 rowsFrom(tInterruptSource first, tInterruptSource last)
{
    return 2 * rowBit(last) - rowBit(first);
}

constexpr tSourceGroup kGroups[] = {
    {interruptControl.groupA, aiStatus.pending, rowsFrom(kAIFIFOOverflow, kCounter0A)},
    {interruptControl.groupB, aoStatus.pending, rowsFrom(kAOGenerationEnd, kCounter1A)},
    {groupCInterrupts.enable, groupCStatus.pending, rowsFrom(kCDOBufferError, kAOFIFOError3)},
};

constexpr u64 bitOf(tInterruptSource source)
{
    return source == kNone ? 0 : u64{1} << source;
}

constexpr u32 kAllLines = ~u32{0};
constexpr u32 allOnes(tField field)
{
    return field.mask() >> field.shift;
}
}

tDravikInterruptDispatcher::tDravikInterruptDispatcher(tDravik& chip, u32 interruptIdentifier,
                                                       tStatus2& status)
    : chip(chip),
      bus(chip.getBus()),
      interruptIdentifier(interruptIdentifier),
      lock(syncOpen({}, &status.code))
{
    // The chip keeps these enables when the module goes away.
    for (const tInterruptSource source : {kCDIData, kCDIBufferError, kCDOData, kCDOBufferError, kCDOEmpty})
        chip.write(rowOf(source).special.disable, 1, status);
}

tDravikInterruptDispatcher::~tDravikInterruptDispatcher()
{
    detachHandler(nullptr, true);
    syncClose(lock, nullptr);
}

void tDravikInterruptDispatcher::install(tInterruptSource source, iPrimary* primary, iSecondary* secondary,
                                         tStatus2& status)
{
    tSyncScope scope(lock, status);
    if (!scope) return;
    attach(status);
    if (status.code >= 0 && registration) setHandlers(source, {primary, secondary});
}

void tDravikInterruptDispatcher::remove(tInterruptSource source)
{
    tStatus2 scratch;
    tSyncScope scope(lock, scratch);
    if (!scope) return;
    setHandlers(source, {});
    detach(scratch, false);
}

void tDravikInterruptDispatcher::setHandlers(tInterruptSource source, const tHandlers& installed)
{
    runAtomic(bus, nullptr, [&](tStatus2&) {
        handlers[source] = installed;
        pending &= ~bitOf(source); // what waits was the former handler's
        updateLiveRows();
    });
}

void tDravikInterruptDispatcher::updateLiveRows()
{
    liveRows = 0;
    for (const tSourceRow& row : kSources)
        if (isInstalled(row.source) && (wanted & switched & bitOf(row.source)))
            liveRows |= rowBit(row.source);
}

bool tDravikInterruptDispatcher::attachHandler(tStatus2& status)
{
    tSyncScope scope(lock, status);
    return scope && attach(status);
}

bool tDravikInterruptDispatcher::detachHandler(tStatus2* status, bool force)
{
    tStatus2 scratch;
    tStatus2& used = status ? *status : scratch;
    tSyncScope scope(lock, used);
    return scope && detach(used, force);
}

bool tDravikInterruptDispatcher::attach(tStatus2& status)
{
    constexpr u32 kOrder = 0x7FFFFFFF; // after all others
    if (registration) return false;
    registration = bus.registerInterrupt(kOrder, interruptIdentifier, &primaryResolver, &secondaryResolver,
                                         &status.code);
    enableInterrupts(status);
    return registration != 0;
}

bool tDravikInterruptDispatcher::detach(tStatus2& status, bool force)
{
    const auto isInstalled = [](const tHandlers& entry) { return entry.primary != nullptr; };
    if (!registration || (!force && std::ranges::any_of(handlers, isInstalled))) return false;
    disableInterrupts(status);
    bus.unregisterInterrupt(&registration, &status.code);
    registration = 0;
    return true;
}

void tDravikInterruptDispatcher::switchInterrupts(u32 value, tStatus2& status)
{
    runAtomic(bus, status, [&](tStatus2& status) {
        for (const tSourceGroup& group : kGroups) chip.write(group.enable, value, status);
    });
}

void tDravikInterruptDispatcher::enable(tInterruptSource source, tStatus2& status, u32 lines)
{
    runAtomic(bus, status, [&](tStatus2& status) {
        const tSourceRow& row = rowOf(source);
        if (row.special.alsoEnable.width) chip.write(row.special.alsoEnable, 1, status);
        chip.write(row.enable, lines & allOnes(row.enable), status);
        if (row.special.alwaysOff.width) chip.write(row.special.alwaysOff, 0, status);
        wanted |= bitOf(source);
        switched |= bitOf(source) | bitOf(row.pair);
        updateLiveRows();
    });
}

void tDravikInterruptDispatcher::disable(tInterruptSource source, tStatus2& status)
{
    runAtomic(bus, status, [&](tStatus2& status) {
        const tSourceRow& row = rowOf(source);
        if (row.special.alsoEnable.width) chip.write(row.special.alsoEnable, 0, status);
        if (row.special.disable.width)
            chip.write(row.special.disable, allOnes(row.special.disable), status);
        else
            chip.write(row.enable, 0, status);
        if (row.special.alwaysOff.width) chip.write(row.special.alwaysOff, 0, status);
        wanted &= ~bitOf(source);
        switched &= ~(bitOf(source) | bitOf(row.pair));
        pending &= ~bitOf(source);
        updateLiveRows();
    });
}

bool tDravikInterruptDispatcher::isEnabled(tInterruptSource source) const
{
    return (wanted & switched & bitOf(source)) && isEnabledInChip(rowOf(source));
}

// A reset of an engine clears these enables behind the dispatcher's back.
bool tDravikInterruptDispatcher::isEnabledInChip(const tSourceRow& row) const
{
    if (row.special.disable.width) return true; // by command: nothing tells
    return chip.get(row.enable) && (!row.special.alsoEnable.width || chip.get(row.special.alsoEnable));
}

bool tDravikInterruptDispatcher::isSource0Enabled() const
{
    return chip.get(aiInterrupts.fifo);
}

bool tDravikInterruptDispatcher::isSource1Enabled() const
{
    return chip.get(aiInterrupts.errors);
}

bool tDravikInterruptDispatcher::readSource0Condition(tStatus2& status)
{
    const tSourceSpecials& fifo = rowOf(kAIFIFO).special;
    return status.code >= 0 && chip.read(fifo.fifoFlags, status) != fifo.restingFlags;
}

bool tDravikInterruptDispatcher::readSource1Status(tStatus2& status)
{
    return status.code >= 0 && chip.read(aiStatus.fifoOverflow, status);
}

void tDravikInterruptDispatcher::acknowledgeSources1And2(tStatus2* status)
{
    tStatus2 scratch;
    chip.write(aiAcknowledge.errors, 1, status ? *status : scratch);
}

// Bit 0: a secondary call is wanted, bit 1: handled.
u32 tDravikInterruptDispatcher::runPrimaryPass()
{
    tStatus2 scratch;
    u32 result = 0;
    for (const tSourceGroup& group : kGroups)
        if (liveRows & group.rows) result |= dispatchGroup(group, scratch);
    if (liveRows & rowBit(kChangeDetection)) result |= dispatchChangeDetection(scratch);
    return result & 1 ? 1 : result;
}

u32 tDravikInterruptDispatcher::dispatchGroup(const tSourceGroup& group, tStatus2& status)
{
    if (!chip.get(group.enable) || !chip.read(group.pending, status)) return 0;

    u32 result = 0;
    u32 unacknowledged = 0;
    u16 lastRead = group.pending.id;
    u32 left = group.rows;
    while ((left &= liveRows)) { // which changes when a handler disables a source
        const tSourceRow& row = kSources[std::countr_zero(left)];
        left &= left - 1;
        const bool isRead = row.condition.id == group.pending.id || row.condition.id == lastRead;
        if (!isRead) lastRead = row.condition.id;
        if (isRaised(row, isRead, status)) unacknowledged |= callPrimary(row.source);
        result |= unacknowledged;
        if (left & liveRows & rowBit(row.pair)) continue; // one acknowledge for both
        if (unacknowledged) acknowledge(row, status);
        unacknowledged = 0;
    }
    return result;
}

// Each status register is read once, and only for an installed source.
bool tDravikInterruptDispatcher::isRaised(const tSourceRow& row, bool isRead, tStatus2& status)
{
    if (!(isRead ? chip.get(row.condition) : chip.read(row.condition, status))) return false;
    const tField flags = row.special.fifoFlags;
    if (flags.width && chip.get(flags) == row.special.restingFlags) return false;
    return isEnabledInChip(row);
}

u32 tDravikInterruptDispatcher::dispatchChangeDetection(tStatus2& status)
{
    if (!chip.refresh(changedLines, status) && !chip.refresh(missedChanges, status)) return 0;
    const u32 answer = callPrimary(kChangeDetection);
    if (!answer) return 0;
    chip.write(clearChangedLines, kAllLines, status);
    if (chip.refresh(missedChanges, status)) chip.write(clearMissedChanges, kAllLines, status);
    return answer;
}

// Turns the handler's answer into the bits of the pass.
u32 tDravikInterruptDispatcher::callPrimary(tInterruptSource source)
{
    const u32 answer = handlers[source].primary->handleInterrupt();
    pending = answer == kSecondaryWanted ? pending | bitOf(source) : pending & ~bitOf(source);
    return answer == kNotMine ? 0 : answer == kSecondaryWanted ? 1 : 2;
}

void tDravikInterruptDispatcher::acknowledge(const tSourceRow& row, tStatus2& status)
{
    if (row.acknowledge.width) chip.write(row.acknowledge, 1, status);
    if (row.special.alsoAcknowledged == kNone) return;
    const tSourceRow& other = rowOf(row.special.alsoAcknowledged);
    if (!chip.get(other.enable)) chip.write(other.acknowledge, 1, status);
}

u32 tDravikInterruptDispatcher::runSecondaryPass()
{
    u64 due = 0;
    runAtomic(bus, nullptr, [&](tStatus2&) { due = std::exchange(pending, 0); });
    for (; due; due &= due - 1)
        if (iSecondary* secondary = handlers[std::countr_zero(due)].secondary)
            secondary->handleSecondaryInterrupt();
    return 1;
}
}
