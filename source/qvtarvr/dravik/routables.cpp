/*
 * Takes the values of routes as pairs of key and value and brings them to the hardware blocks. The
 * chip's routable writes registers at once, under their locks, and filters some of these writes.
 * The routables of the phase-locked loop and of analog input and output only store values in
 * setValue; commitValues passes them to the primitive they borrow. For these three a key is a
 * position in a fixed order, so the order of their tables must match the keys the routing library
 * sends.
 */
#include "source/qvtarvr/dravik/routables.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/ai/tBaseAITimingControllerPrimitive.h"
#include "source/qvtarvp/ao/tBaseAOTimingControllerPrimitive.h"
#include "source/qvtarvp/dravik/tDravikPLLPrimitive.h"

#include <utility>

namespace nQVUJR100 {
using namespace nQVUJRLP100::nDravik;

// ------------------------------------------------------------------------------------------------- chip

static bool isInitialWriteFiltered(u32 offset)
{
    // Compares whole registers, not fields: a write to one field of a direction or PFI source
    // register is dropped like a write to its neighbours.
    return offset == portDirection.offset || offset == pfiDirection.offset ||
           std::ranges::find(pfiSources, offset, &tRegister::offset) != pfiSources.end();
}

bool tDravikRoutable::isDropped(u32 key, tStatus2& status) const
{
    const u32 offset = chip.getRegisterOffset(key, status); // always: it refuses unknown registers
    return filtersInitialWrites && isInitialWriteFiltered(offset);
}

// Registers without a lock have no routes.
void tDravikRoutable::setValue(u32 key, u32 value, tStatus2& status)
{
    if (isDropped(key, status)) return;
    const u8 lock = chip.getRegisterLock(key, status);
    if (lock == 0) return;
    tRegisterScope scope(chip, {lock}, status);
    chip.writeFieldById(key, value, status);
}

void tDravikRoutable::setValues(const std::vector<tRouteValue>& values, tStatus2& status)
{
    tRegisterLockSet locks;
    // Collects the locks of all the keys before the first write, so a key that fails here leaves
    // the registers untouched.
    for (const auto& [key, value] : values) locks.add(chip.getRegisterLock(key, status));
    if (status.code < 0) return;

    // One scope holds all the locks until the last value is written, which makes the values one
    // step for others that take these locks.
    tRegisterScope scope(chip, locks, status);
    for (const auto& [key, value] : values)
        if (chip.getRegisterLock(key, status) && !isDropped(key, status))
            chip.writeFieldById(key, value, status);
}

void tDravikRoutable::endInitialWrites(const tStatus2& status)
{
    // After a failed start the filter stays on.
    if (status.code >= 0) filtersInitialWrites = false;
}

void tDravikWrapperFor37PinZevraRoutable::setValue(u32 key, u32 value, tStatus2& status)
{
    constexpr u32 kFirstOutput = 6, kLastOutput = 9;
    // The field index is one above the line number: PFI6 has index 7, PFI9 index 10. Only the
    // value 0 is swallowed; other values for these directions pass.
    for (u32 line = kFirstOutput; line <= kLastOutput; ++line)
        if (key == getFieldID(pfiDirection.id, 1 + line) && value == 0) return;
    tDravikRoutable::setValue(key, value, status);
}

void tDravikWrapperFor37PinZevraRoutable::setValues(const std::vector<tRouteValue>& values, tStatus2& status)
{
    // Goes through setValue so that each key meets the filter above. Each value therefore takes
    // its lock by itself, not all in one scope as in the base class.
    for (const auto& [key, value] : values) setValue(key, value, status);
}

// -------------------------------------------------------------------------------------- phase-locked loop

void tPLLRoutable::setValue(u32 key, u32 value, tStatus2&)
{
    if (key < staged.size()) staged[key] = value;
}

void tPLLRoutable::commitValues(tStatus2& status)
{
    if (status.code < 0) return;
    // Names the staged values by key: 0 the reference, 1 and 2 the two values of the ratio.
    auto& [reference, value1, value2] = staged;
    auto& settings = pll.settings;
    // Taking a value also empties its slot; an empty slot keeps the setting as it was.
    settings.pllValue1 = std::exchange(value1, {}).value_or(settings.pllValue1);
    settings.pllValue2 = std::exchange(value2, {}).value_or(settings.pllValue2);
    // With only keys 1 and 2 staged, the new ratio rests in the settings and the loop is not
    // programmed until a commit brings key 0.
    if (!reference) return;
    settings.referenceSelect = *std::exchange(reference, {});
    pll.program(status);
}

// --------------------------------------------------------------------------------- analog input and output

void tAIRoutable::setValue(u32 key, u32 value, tStatus2& status)
{
    // The key is the index in this table. fastConvertTimebase has no polarity, so from key 12 on
    // the pairs shift: the pause trigger has its source at 13 and its polarity at 14.
    i32* const values[] = {
        &triggers.convertClock.source,
        &triggers.convertClock.inverted,
        &triggers.sampleClock.source,
        &triggers.sampleClock.inverted,
        &triggers.scanEnd.source,
        &triggers.scanEnd.inverted,
        &triggers.startTrigger.source,
        &triggers.startTrigger.inverted,
        &triggers.referenceTrigger.source,
        &triggers.referenceTrigger.inverted,
        &triggers.sampleClockTimebase.source,
        &triggers.sampleClockTimebase.inverted,
        &triggers.fastConvertTimebase,
        &triggers.pauseTrigger.source,
        &triggers.pauseTrigger.inverted,
    };
    if (status.code >= 0 && key < std::size(values)) *values[key] = static_cast<i32>(value);
}

void tAIRoutable::commitValues(tStatus2& status)
{
    // The record keeps its values after a commit, so signals that were not set again are handed
    // over as before.
    if (status.code >= 0) timing.configureTriggers(triggers);
}

void tAORoutable::setValue(u32 key, u32 value, tStatus2&)
{
    // Two keys for each of the four signals: key 5 is the flag of signal 2, the start trigger.
    // Keys from 8 on are ignored.
    if (key >= 2 * signals.size()) return;
    tSignal& signal = signals[key / 2];
    signal.values[key % 2] = value;
    signal.isChanged = true;
}

void tAORoutable::commitValues(tStatus2& status)
{
    auto& to = timing.configuration;
    // Rows follow the order of signals, and each row that of values: select, then flag.
    const std::array<u32*, 2> targets[] = {{&to.updateSelectA, &to.updateSelectAFlag},
                                           {&to.updateSelectB, &to.updateSelectBFlag},
                                           {&to.startTriggerSelect, &to.startTriggerFlag},
                                           {&to.pauseSelect, &to.pauseFlag}};
    for (u32 i = 0; i < signals.size(); ++i) {
        // The exchange stands first so that the mark is cleared even when an error stops the copy.
        if (!std::exchange(signals[i].isChanged, false) || status.code < 0) continue;
        for (const u32 part : {0, 1}) *targets[i][part] = signals[i].values[part];
    }
}
}
