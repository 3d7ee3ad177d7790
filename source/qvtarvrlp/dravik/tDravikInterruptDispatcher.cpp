/*
 * Leads an interrupt from the chip's status bits to the installed handlers, driven by one constant
 * table with a row for each enable. The primary pass goes through groups, their rows and the
 * causes in a row, and ends in callPrimary, whose answers set bits in `pending`; the secondary
 * pass takes these bits and makes the later calls. A source is served only if its user enabled it
 * and a primary handler is installed. Registration and handlers change under `lock`; the state
 * that the passes read as well changes inside runAtomic.
 */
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
// Stands for "this row has no such field": the code tests `width` before it uses an optional
// field.
constexpr tField kNoField{};

constexpr u64 bitOf(tInterruptSource source)
{
    // Without the test kNone would shift by 255, which is undefined for 64 bits. With 0 it adds
    // nothing to a row's `sources` and never matches in `enabled`.
    return source == kNone ? 0 : u64{1} << source;
}
}

struct tCause {
    tInterruptSource source = kNone;
    tField condition = kNoField;
};

// What some rows have on top of one bit in each of three registers.
struct tSourceSpecials {
    tField disable = kNoField;    // switched off by a command; without one, by enable = 0
    tField fifoFlags = kNoField;  // empty 1, half full 2, full 4: the condition does not hold
    u32 restingFlags = 0;         //   while they read this
    tField alsoEnable = kNoField; // switched together with enable, before it
    tField alwaysOff = kNoField;  // cleared by every change
};

// One enable of the chip, with the source that it switches, or a pair of them.
struct tSourceRow {
    // The second cause stays kNone in a row with a single source. With two, both hang on the same
    // enable and the same acknowledge, so neither can be switched or acknowledged alone.
    tCause causes[2];
    tField enable;
    tField acknowledge;
    tSourceSpecials special;
    u64 sources; // one bit each

    // Being consteval, it lets rows exist only as compile-time constants, and `sources` is always
    // derived from the two causes.
    consteval tSourceRow(tCause first, tField enable, tField acknowledge = kNoField, tCause second = {},
                         tSourceSpecials special = {})
        : causes{first, second},
          enable(enable),
          acknowledge(acknowledge),
          special(special),
          sources(bitOf(first.source) | bitOf(second.source))
    {
    }
};

namespace {
// In the order in which the handlers are called.
// clang-format off
constexpr tSourceRow kSources[] = {
    // source            condition                     enable                        acknowledge                second of the pair
    {{kAIFIFOOverflow,   aiStatus.fifoOverflow},       aiInterrupts.errors,          aiAcknowledge.errors,      {kAIOverrun, aiStatus.converterOverrun}},
    {{kAIFIFO,           aiStatus.pending},            aiInterrupts.fifo,            kNoField,                  {},
        {.fifoFlags = aiStatus.bits(12, 14), .restingFlags = 1}},
    {{kAIRecordEnd,      aiStatus.recordEnded},        aiInterrupts.recordEnded,     aiAcknowledge.recordEnded},
    {{kAISource4,        aiStatus.bit7},               aiInterrupts.bit1,            aiAcknowledge.bit9},
    {{kAISource5,        aiStatus.bit8},               aiInterrupts.bit2,            aiAcknowledge.bit10},
    {{kAIScanStart,      aiStatus.scanStarted},        aiInterrupts.scanStarted,     aiAcknowledge.scanStarted},
    {{kAIScanEnd,        aiStatus.scanEnded},          aiInterrupts.scanEnded,       aiAcknowledge.scanEnded},
    {{kCounter0B,        counterStatus[0].interruptB}, counterRequests[0].interrupt, aiAcknowledge.counter0B,   {},
        {.alsoEnable = counterRequests[0].enable, .alwaysOff = aiInterrupts.bit8}},
    {{kCounter0A,        aiStatus.counter0A},          aiInterrupts.counter0A,       aiAcknowledge.counter0A},

    // source            condition                     enable                        acknowledge
    {{kAOGenerationEnd,  aoStatus.generationEnded},    aoInterrupts.generationEnded, aoAcknowledge.generationEnded},
    {{kAOUnderflow,      aoStatus.fifoRanDry},         aoInterrupts.fifoRanDry,      aoAcknowledge.fifoRanDry},
    {{kAOFIFO,           aoStatus.fifoWantsData},      aoInterrupts.fifo,            kNoField,                  {},
        {.fifoFlags = aoStatus.bits(12, 14), .restingFlags = 6}},
    {{kAOStartTrigger,   aoStatus.startTriggered},     aoInterrupts.startTriggered,  aoAcknowledge.startTriggered},
    {{kAOSource16,       aoStatus.bit10},              aoInterrupts.bit3,            aoAcknowledge.bit11},
    {{kAOSource17,       aoArmStatus.bit2},            aoInterrupts.bit4,            aoAcknowledge.bit12},
    {{kAORearmedEnd,     aoStatus.rearmedEnded},       aoInterrupts.rearmedEnded,    aoAcknowledge.rearmedEnded},
    {{kAOUpdate,         aoStatus.updated},            aoInterrupts.updated,         aoAcknowledge.updated},
    {{kCounter1B,        counterStatus[1].interruptB}, counterRequests[1].interrupt, aoAcknowledge.counter1B,   {},
        {.alsoEnable = counterRequests[1].enable, .alwaysOff = aoInterrupts.bit10}},
    {{kCounter1A,        aoStatus.counter1A},          aoInterrupts.counter1A,       aoAcknowledge.counter1A},

    // source          condition                            enable                                   acknowledge                                second of the pair
    {{kCDOBufferError, correlatedStatus.outputBufferError}, correlatedCommand.enableOutputErrors,    correlatedCommand.acknowledgeOutputErrors, {kCDOOverrun, correlatedStatus.outputOverrun},
        {.disable = correlatedCommand.disableOutputErrors}},
    {{kCDIBufferError, correlatedStatus.inputBufferError},  correlatedCommand.enableInputErrors,     correlatedCommand.acknowledgeInputErrors,  {kCDIOverrun, correlatedStatus.inputOverrun},
        {.disable = correlatedCommand.disableInputErrors}},
    {{kCDIData,        correlatedStatus.inputAvailable},    correlatedCommand.enableInputAvailable,  kNoField,                                  {},
        {.disable = correlatedCommand.disableInputAvailable}},
    {{kCDOData,        correlatedStatus.outputRequested},   correlatedCommand.enableOutputRequested, kNoField,                                  {},
        {.disable = correlatedCommand.disableOutputRequested}},
    {{kCDOEmpty,       correlatedStatus.outputEmpty},       correlatedCommand.enableOutputEmpty,     kNoField,                                  {},
        {.disable = correlatedCommand.disableOutputEmpty}},
    {{kAOFIFOError0,   aoFIFOErrors.error(0)},              aoFIFOInterrupts.error(0)},
    {{kAOFIFOError1,   aoFIFOErrors.error(1)},              aoFIFOInterrupts.error(1)},
    {{kAOFIFOError2,   aoFIFOErrors.error(2)},              aoFIFOInterrupts.error(2)},
    {{kAOFIFOError3,   aoFIFOErrors.error(3)},              aoFIFOInterrupts.error(3)},

    // One bit a line, and a second status register: see dispatchChangeDetection.
    {{kChangeDetection, changedLines.bits(0, 31)}, armChangeDetection.bits(0, 31), kNoField, {},
        {.disable = disarmChangeDetection.bits(0, 31)}},
};
// clang-format on

constexpr auto kRowOfSource = [] {
    std::array<u8, kInterruptSourceCount> rows{};
    // Both sources of a pair get the same index: kAIFIFOOverflow and kAIOverrun both lead to row
    // 0. Number 19 belongs to no row and keeps the initial 0 too, so rowOf must not be asked for
    // it.
    for (u8 row = 0; row < std::size(kSources); ++row)
        for (u32 source = 0; source < rows.size(); ++source)
            if (kSources[row].sources >> source & 1) rows[source] = row;
    return rows;
}();
constexpr const tSourceRow& rowOf(tInterruptSource source)
{
    return kSources[kRowOfSource[source]];
}
constexpr u32 kAllLines = ~u32{0};
// The largest value that fits the field, moved down to bit 0: 1 for a single bit, 7 for bits 12 to
// 14, 0xFFFFFFFF for a whole 32-bit register.
constexpr u32 allOnes(tField field)
{
    return field.mask() >> field.shift;
}
}

// Rows with an enable and a pending bit of their own on top.
struct tSourceGroup {
    tField enable, pending;
    const tSourceRow* rows;
    u64 sources; // of all its rows

    // Takes the stretch of kSources from the row of `first` to the row of `last`, both included.
    // The rows of a group must therefore stay together in the table, and a new row joins a group
    // by its place alone.
    constexpr tSourceGroup(tField enable, tField pending, tInterruptSource first, tInterruptSource last)
        : enable(enable), pending(pending), rows(&rowOf(first)), sources(0)
    {
        for (const tSourceRow* row = rows; row <= &rowOf(last); ++row) sources |= row->sources;
    }
};

// Change detection lies behind the last row of the third group and belongs to none, which is why
// the primary pass handles it separately.
static constexpr tSourceGroup kGroups[] = {
    {interruptControl.groupA, aiStatus.pending, kAIFIFOOverflow, kCounter0A},
    {interruptControl.groupB, aoStatus.pending, kAOGenerationEnd, kCounter1A},
    {groupCInterrupts.enable, groupCStatus.pending, kCDOBufferError, kAOFIFOError3},
};

// The status registers of a group, each as it was when the pass first looked at it: handlers read them, too.
class tStatusWords {
public:
    // Reads the register with the group's pending bit at once. Many conditions are in the same
    // register, so they need no further read.
    tStatusWords(tDravik& chip, u16 firstID, tStatus2& status) : chip(chip), status(status)
    {
        read(first, firstID);
    }
    u32 get(tField field)
    {
        // One spare word is enough because rows that use the same further register are neighbours:
        // the third group reads correlatedStatus once, then aoFIFOErrors once. Going back to a
        // register after another took the slot would read it again, with whatever the handlers
        // changed meanwhile.
        if (field.id != first.id && field.id != latest.id) read(latest, field.id);
        return ((field.id == first.id ? first : latest).value & field.mask()) >> field.shift;
    }

private:
    struct tWord {
        // No register has been read yet; the first request for another register than `first` fills
        // the word.
        u16 id = 0xFFFF;
        u32 value = 0;
    };
    void read(tWord& word, u16 id) { word = {id, chip.refresh(tDravikLayout::registers[id], status)}; }

    tDravik& chip;
    tStatus2& status;
    tWord first, latest;
};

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
    // Forced, since handlers may still be installed. It has to come before the members go, because
    // the bus holds pointers to the two resolvers, and before the lock is closed, because it takes
    // that lock.
    detachHandler(nullptr, true);
    syncClose(lock, nullptr);
}

void tDravikInterruptDispatcher::install(tInterruptSource source, iPrimary* primary, iSecondary* secondary,
                                         tStatus2& status)
{
    tSyncScope scope(lock, status);
    if (!scope) return;
    // Does nothing if the interrupt is registered already. An interrupt that arrives before the
    // handlers are stored finds none installed and passes the source over.
    attach(status);
    if (status.code >= 0 && registration) setHandlers(source, {primary, secondary});
}

// Leaves the source's enable as it is, so the user disables it first: without a handler nothing
// acknowledges the source any more. The registration goes only if no other primary handler is
// left.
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
    // The passes read both pointers without taking `lock`, so the pair is exchanged in a step that
    // no interrupt divides.
    runAtomic(bus, nullptr, [&](tStatus2&) {
        handlers[source] = installed;
        pending &= ~bitOf(source); // what waits was the former handler's
    });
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
    // Only after the registration, so that the groups are not switched on while nobody answers the
    // interrupt.
    enableInterrupts(status);
    return registration != 0;
}

bool tDravikInterruptDispatcher::detach(tStatus2& status, bool force)
{
    // Only primary handlers count; an entry with just a secondary one does not keep the
    // registration.
    const auto isInstalled = [](const tHandlers& entry) { return entry.primary != nullptr; };
    if (!registration || (!force && std::ranges::any_of(handlers, isInstalled))) return false;
    // The reverse of attach: the groups are silenced before the bus forgets the resolvers.
    disableInterrupts(status);
    bus.unregisterInterrupt(&registration, &status.code);
    registration = 0;
    return true;
}

void tDravikInterruptDispatcher::switchInterrupts(u32 value, tStatus2& status)
{
    runAtomic(bus, status, [&](tStatus2& scratch) {
        for (const tSourceGroup& group : kGroups) chip.write(group.enable, value, scratch);
    });
}

void tDravikInterruptDispatcher::enable(tInterruptSource source, tStatus2& status, u32 lines)
{
    runAtomic(bus, status, [&](tStatus2& scratch) {
        const tSourceRow& row = rowOf(source);
        if (row.special.alsoEnable.width) chip.write(row.special.alsoEnable, 1, scratch);
        chip.write(row.enable, lines & allOnes(row.enable), scratch);
        if (row.special.alwaysOff.width) chip.write(row.special.alwaysOff, 0, scratch);
        enabled |= bitOf(source);
        // The whole pair is noted here but only the one source in `enabled`, since the chip's
        // enable serves both while each user asks for his own.
        commandedOn |= row.sources;
    });
}

void tDravikInterruptDispatcher::disable(tInterruptSource source, tStatus2& status)
{
    runAtomic(bus, status, [&](tStatus2& scratch) {
        const tSourceRow& row = rowOf(source);
        if (row.special.alsoEnable.width) chip.write(row.special.alsoEnable, 0, scratch);
        // Where a command switches the source off, writing 0 to the enabling field would not do
        // it; the disabling field gets ones instead, which for change detection means all 32
        // lines.
        if (row.special.disable.width)
            chip.write(row.special.disable, allOnes(row.special.disable), scratch);
        else
            chip.write(row.enable, 0, scratch);
        if (row.special.alwaysOff.width) chip.write(row.special.alwaysOff, 0, scratch);
        enabled &= ~bitOf(source);
        // The partner loses its chip enable too but keeps its bit in `enabled`. After disabling
        // kCDOBufferError, kCDOOverrun is silent, and it is served again as soon as either of the
        // two is enabled.
        commandedOn &= ~row.sources;
        pending &= ~bitOf(source);
    });
}

bool tDravikInterruptDispatcher::isEnabled(tInterruptSource source) const
{
    // Both are needed: the user's bit tells the two sources of a pair apart, and the second test
    // notices an enable that is off in the chip.
    return (enabled & bitOf(source)) && isSwitchedOn(rowOf(source));
}

// What the chip has. A reset of an engine clears it behind the dispatcher's back; only what is switched by
// commands cannot be looked up.
inline bool tDravikInterruptDispatcher::isSwitchedOn(const tSourceRow& row) const
{
    if (row.special.disable.width) return commandedOn & row.sources;
    return chip.get(row.enable) && (!row.special.alsoEnable.width || chip.get(row.special.alsoEnable));
}

bool tDravikInterruptDispatcher::isAIFIFOEnabled() const
{
    return chip.get(aiInterrupts.fifo);
}

bool tDravikInterruptDispatcher::areAIErrorsEnabled() const
{
    return chip.get(aiInterrupts.errors);
}

bool tDravikInterruptDispatcher::readAIFIFOCondition(tStatus2& status)
{
    // Uses the flags of the table row, as the primary pass does, but not the row's condition bit.
    // Flags of 1 mean empty and give false; 0, some data but less than half, gives true.
    const tSourceSpecials& fifo = rowOf(kAIFIFO).special;
    return status.code >= 0 && chip.read(fifo.fifoFlags, status) != fifo.restingFlags;
}

bool tDravikInterruptDispatcher::readAIFIFOOverflow(tStatus2& status)
{
    return status.code >= 0 && chip.read(aiStatus.fifoOverflow, status);
}

void tDravikInterruptDispatcher::acknowledgeAIErrors(tStatus2* status)
{
    tStatus2 scratch;
    // Overflow and overrun share this acknowledge, so whoever needs to know which one occurred has
    // to look before.
    chip.write(aiAcknowledge.errors, 1, status ? *status : scratch);
}

// ------------------------------------------------------------------------------------------ the two passes

// The parts of the pass answer in bits. 0: a secondary call is wanted, 1: handled.
u32 tDravikInterruptDispatcher::runPrimaryPass()
{
    tStatus2 scratch;
    u32 result = 0;
    // Groups without an enabled source are skipped before any of their registers is read.
    for (const tSourceGroup& group : kGroups)
        if (enabled & group.sources) result |= dispatchGroup(group, scratch);
    if (enabled & bitOf(kChangeDetection)) result |= dispatchChangeDetection(scratch);
    // A wanted secondary call outweighs the rest: 1 and 2 together make 3, which is returned as 1.
    // Otherwise 2 says handled and 0 says that nothing here was ours.
    return result & 1 ? 1 : result;
}

inline u32 tDravikInterruptDispatcher::dispatchGroup(const tSourceGroup& group, tStatus2& status)
{
    if (!chip.get(group.enable)) return 0;
    tStatusWords words(chip, group.pending.id, status);
    if (!words.get(group.pending)) return 0;
    u32 result = 0;
    // A copy from the start of the pass, because handlers may enable and disable sources.
    // dispatchRow looks at `enabled` again, so a source switched off meanwhile is not called.
    u64 left = enabled & group.sources;
    for (const tSourceRow* row = group.rows; left; ++row) {
        if (left & row->sources) result |= dispatchRow(*row, words, status);
        // Takes out both sources of a pair, so its row runs once. The loop ends at the last row
        // wanted, and cannot leave the group since each bit in `left` belongs to one of its rows.
        left &= ~row->sources;
    }
    return result;
}

// The first handler of a pair may switch both off; the second is called all the same, for its error would be
// acknowledged unseen.
inline u32 tDravikInterruptDispatcher::dispatchRow(const tSourceRow& row, tStatusWords& words,
                                                   tStatus2& status)
{
    if (!isSwitchedOn(row)) return 0;
    u32 result = 0;
    for (const tCause& cause : row.causes) {
        if (!(enabled & bitOf(cause.source)) || !isInstalled(cause.source)) continue;
        if (!words.get(cause.condition)) continue;
        const tField flags = row.special.fifoFlags;
        // The condition bit alone is not enough for a FIFO. For kAOFIFO the resting value is 6,
        // half full and full together: there is no room, so the handler is not called.
        if (flags.width && words.get(flags) == row.special.restingFlags) continue;
        result |= callPrimary(cause.source);
    }
    // After both handlers, and only if one of them took the interrupt; if all answer kNotMine, the
    // event stays unacknowledged.
    if (result && row.acknowledge.width) chip.write(row.acknowledge, 1, status);
    return result;
}

inline u32 tDravikInterruptDispatcher::dispatchChangeDetection(tStatus2& status)
{
    if (!isInstalled(kChangeDetection)) return 0;
    // Missed changes are looked at only when no line shows a change; either is reason enough to
    // call the handler.
    if (!chip.refresh(changedLines, status) && !chip.refresh(missedChanges, status)) return 0;
    const u32 answer = callPrimary(kChangeDetection);
    if (!answer) return 0;
    // Not before the handler has run, which may want to read the lines that changed.
    chip.write(clearChangedLines, kAllLines, status);
    // Read afresh, since the first look may have been skipped and more changes may have been
    // missed while the handler ran.
    if (chip.refresh(missedChanges, status)) chip.write(clearMissedChanges, kAllLines, status);
    return answer;
}

inline u32 tDravikInterruptDispatcher::callPrimary(tInterruptSource source)
{
    const u32 answer = handlers[source].primary->handleInterrupt();
    // Set after the handler returns, so a handler that disables its own source and then asks for a
    // secondary call still gets it. Any other answer withdraws a call that was still waiting from
    // an earlier interrupt.
    pending = answer == kSecondaryWanted ? pending | bitOf(source) : pending & ~bitOf(source);
    return answer == kNotMine ? 0 : answer == kSecondaryWanted ? 1 : 2;
}

u32 tDravikInterruptDispatcher::runSecondaryPass()
{
    u64 due = 0;
    // Fetches and clears in one step, so a bit set from now on waits for the next pass instead of
    // getting lost. Several interrupts of one source before this point make a single call.
    runAtomic(bus, nullptr, [&](tStatus2&) { due = std::exchange(pending, 0); });
    // Clears the lowest bit each round, so the calls follow the numbers of the sources and not the
    // order of the table: 0b1010 gives source 1, then 3. They run outside runAtomic.
    for (; due; due &= due - 1)
        if (iSecondary* secondary = handlers[std::countr_zero(due)].secondary)
            secondary->handleSecondaryInterrupt();
    return 1;
}
}
