// Access to the registers of one layout: a soft copy and a dirty flag for each register.
//
//     chip.set(aiTiming.continuous, 1, status); // changes the soft copy; a change marks the register
//     chip.flush(aiTiming, status);             // writes a marked register; its strobe bits fall back to 0
//     chip.write(aiCommand.rewind, 1, status);  // both at once
//     chip.read(aiStatus.fifoEmpty, status);    // reads the register into its soft copy; get() takes that
//
// A write with kForce sends an unmarked register too. Registers of access kDirect have no soft copy: a write
// sends the field with all other bits 0. On an error status nothing changes or goes out, and reads answer all
// ones.
//
// Tables reach fields by number instead, through ids that getFieldID() makes of register and field number.
// These operations check what the others leave to the compiler. `Layout` has
//     registers           every register, each at its id (makeRegisterTable)
//     numberedFields      the fields with a number, in the order of their registers
//     lockCount           locks are numbered from 1
//     source, lines       where errors are reported
//     ignoresIdleFlush    whether flushing by number, where nothing waits to be written, is no error
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "includes/regmapsupport/tMemMappedAddressSpace.h"
#include "includes/regmapsupport/tRegister.h"
#include "includes/regmapsupport/tRegisterLocks.h"

#include <algorithm>
#include <cassert>
#include <optional>
#include <span>

inline constexpr bool kForce = true;

// The source lines of the errors by number.
struct tRegisterMapLines {
    u32 getRegisterOffset, isDirty, markDirty, clearDirty;         // bad register id
    u32 getRegister, flushById, setFieldById, writeFieldById;      // bad register id, or no numbered fields
    u32 flush, refresh, setField, writeField, getField, readField; // the register cannot do that
    u32 badField, badValue;
};

// All registers of a layout in the order of their ids. Takes registers and arrays of registers, in any order;
// a missing or double id does not compile.
template <std::size_t count, class... Row>
consteval std::array<tRegister, count> makeRegisterTable(const Row&... rows)
{
    std::array<tRegister, count> table = {};
    std::size_t found = 0;
    const auto place = [&](const tRegister& row) {
        if (table[row.id].width) throw "two registers have this id";
        table[row.id] = row;
        ++found;
    };
    const auto placeAll = [&](const auto& row) {
        if constexpr (requires { row.size(); })
            for (const tRegister& element : row) place(element);
        else
            place(row);
    };
    (placeAll(rows), ...);
    if (found != count) throw "a register is missing";
    return table;
}

// The id of a field for the operations by number: bits 0 to 24 hold the register, bits 27 to 31, 26 and 25
// the field number. Number 0 is the whole register.
constexpr u32 kRegisterIDMask = 0x1FFFFFF;
constexpr u32 getFieldID(u32 registerID, u32 number)
{
    return registerID | (number & 31) << 27 | (number >> 5 & 1) << 26 | (number >> 6 & 1) << 25;
}
constexpr u32 getFieldNumber(u32 fieldID)
{
    return fieldID >> 27 | (fieldID >> 26 & 1) << 5 | (fieldID >> 25 & 1) << 6;
}

constexpr u32 getRegisterID(const tNumberedFields& fields)
{
    return fields.first.id;
}

template <class Layout> class tRegisterMap : public tRegisterLocks {
public:
    static constexpr u32 kCount = Layout::registers.size();
    static_assert(std::ranges::is_sorted(Layout::numberedFields, {}, getRegisterID));

    const tMemMappedAddressSpace& getAddressSpace() const { return space; }
    iBus& getBus() const { return *space.getBus(); }
    void flushPostedWrites(tStatus2& status) { getBus().flushPostedWrites(&status.code); }

    void set(tField field, u32 value, tStatus2& status)
    {
        assert(row(field).access == kWritten);
        if (status.code >= 0) store(field, value);
    }
    void set(const tRegister& reg, u32 value, tStatus2& status) { set(whole(reg), value, status); }

    void write(tField field, u32 value, tStatus2& status, bool force = false)
    {
        const tRegister& reg = row(field);
        if (reg.access == kDirect)
            return space.write(reg.offset, reg.width, value << field.shift & field.mask(), status);
        set(field, value, status);
        flush(reg, status, force);
    }
    void write(const tRegister& reg, u32 value, tStatus2& status, bool force = false)
    {
        write(whole(reg), value, status, force);
    }

    void flush(const tRegister& reg, tStatus2& status, bool force = false)
    {
        assert(reg.access == kWritten);
        if (status.code < 0 || !(force || dirty[reg.id])) return;
        space.write(reg.offset, reg.width, copies[reg.id], status);
        copies[reg.id] &= reg.keeps;
        dirty[reg.id] = false;
    }

    u32 refresh(const tRegister& reg, tStatus2& status)
    {
        assert(reg.access == kRead);
        return copies[reg.id] = space.read(reg.offset, reg.width, status);
    }

    u32 get(tField field) const { return (copies[field.id] & field.mask()) >> field.shift; }
    u32 get(const tRegister& reg) const { return copies[reg.id]; }

    // From the hardware, when the register can be read.
    u32 read(tField field, tStatus2& status)
    {
        if (row(field).access == kRead) refresh(row(field), status);
        return get(field);
    }

    // Before a new start: every written register goes out with its next flush, and nothing counts as read.
    void resetSoftCopies(tStatus2& status);

    // By number. A register without numbered fields is not reached this way, and has no lock here.
    u32 getRegisterOffset(u32 id, tStatus2& status) const; // ~0 on an error
    bool isDirty(u32 id, tStatus2& status) const;
    void markDirty(u32 id, tStatus2& status);
    void clearDirty(u32 id, tStatus2& status);
    u8 getRegisterLock(u32 fieldID, tStatus2& status) const; // 0: none
    void flushById(u32 fieldID, tStatus2& status, bool force = false);
    u32 refreshById(u32 fieldID, tStatus2& status);
    void setFieldById(u32 fieldID, u32 value, tStatus2& status);
    void writeFieldById(u32 fieldID, u32 value, tStatus2& status, bool force = false);
    u32 getFieldById(u32 fieldID, tStatus2& status) const;
    u32 readFieldById(u32 fieldID, tStatus2& status);
    bool isWritableById(u32 fieldID, tStatus2& status) const;
    bool isReadableById(u32 fieldID, tStatus2& status) const;

    // Where a field lies in its register: 0 for a number that no field has, ~0 beyond the last one.
    u32 getFieldMask(u32 fieldID, tStatus2& status) const;
    u32 getFieldShift(u32 fieldID, tStatus2& status) const;

protected:
    explicit tRegisterMap(tStatus2& status) : tRegisterLocks(Layout::lockCount, status) {}
    ~tRegisterMap() = default;

    tMemMappedAddressSpace space;

private:
    static constexpr i32 kBadID = -50003, kBadValue = -50005, kNotReadable = -50009, kNotWritable = -50012;
    static constexpr u32 kNoValue = 0xDEADBEEF;
    static constexpr const tRegisterMapLines& kLines = Layout::lines;

    static constexpr const tRegister& row(tField field) { return Layout::registers[field.id]; }
    static constexpr tField whole(const tRegister& reg) { return {reg.id, 0, reg.width}; }
    static u32 allOnes(const tRegister& reg) { return whole(reg).mask(); }
    static u32 allOnesById(u32 fieldID)
    {
        const u32 id = fieldID & kRegisterIDMask;
        return id < kCount ? allOnes(Layout::registers[id]) : ~0u;
    }

    void store(tField field, u32 value)
    {
        u32& copy = copies[field.id];
        const u32 changed = (copy ^ value << field.shift) & field.mask();
        copy ^= changed;
        if (changed) dirty[field.id] = true;
    }

    static bool isRegister(u32 id, u32 line, tStatus2& status);
    static auto getNumberedFields(u32 id);
    static const tRegister* findRegister(u32 fieldID, u32 line, tStatus2& status);
    static std::optional<tField> findField(const tRegister& reg, u32 fieldID, tStatus2& status);
    static std::optional<tField> describeField(u32 fieldID, tStatus2& status);
    static std::optional<tField> findField(const tRegister& reg, u32 fieldID, u32 value, tStatus2& status);

    std::array<u32, kCount> copies = {};
    std::array<bool, kCount> dirty = {};
};

template <class Layout> void tRegisterMap<Layout>::resetSoftCopies(tStatus2& status)
{
    if (status.code < 0) return;
    for (const tRegister& reg : Layout::registers) {
        if (reg.access == kRead || reg.clearedByReset) copies[reg.id] = 0;
        if (reg.access == kWritten) dirty[reg.id] = true;
    }
}

template <class Layout> bool tRegisterMap<Layout>::isRegister(u32 id, u32 line, tStatus2& status)
{
    if (status.code < 0) return false;
    if ((id & kRegisterIDMask) < kCount) return true;
    Layout::source.report(status, kBadID, line);
    return false;
}

template <class Layout> auto tRegisterMap<Layout>::getNumberedFields(u32 id)
{
    return std::ranges::equal_range(Layout::numberedFields, id, {}, getRegisterID);
}

template <class Layout>
const tRegister* tRegisterMap<Layout>::findRegister(u32 fieldID, u32 line, tStatus2& status)
{
    if (!isRegister(fieldID, line, status)) return nullptr;
    const u32 id = fieldID & kRegisterIDMask;
    if (!getNumberedFields(id).empty()) return &Layout::registers[id];
    Layout::source.report(status, kBadID, line);
    return nullptr;
}

template <class Layout>
std::optional<tField> tRegisterMap<Layout>::findField(const tRegister& reg, u32 fieldID, tStatus2& status)
{
    const u32 number = getFieldNumber(fieldID);
    if (number == 0) return whole(reg);
    for (const tNumberedFields& fields : getNumberedFields(reg.id)) {
        const u32 index = number - fields.number;
        if (index >= fields.count) continue;
        tField field = fields.first;
        field.shift = static_cast<u8>(field.shift + index * field.width);
        return field;
    }
    Layout::source.report(status, kBadID, kLines.badField);
    return {};
}

template <class Layout> std::optional<tField>
tRegisterMap<Layout>::findField(const tRegister& reg, u32 fieldID, u32 value, tStatus2& status)
{
    const std::optional<tField> field = findField(reg, fieldID, status);
    if (!field || value <= field->mask() >> field->shift) return field;
    Layout::source.report(status, kBadValue, kLines.badValue);
    return {};
}

template <class Layout> u32 tRegisterMap<Layout>::getRegisterOffset(u32 id, tStatus2& status) const
{
    if (!isRegister(id, kLines.getRegisterOffset, status)) return ~0u;
    return Layout::registers[id & kRegisterIDMask].offset;
}

template <class Layout> bool tRegisterMap<Layout>::isDirty(u32 id, tStatus2& status) const
{
    return isRegister(id, kLines.isDirty, status) && dirty[id & kRegisterIDMask];
}

template <class Layout> void tRegisterMap<Layout>::markDirty(u32 id, tStatus2& status)
{
    if (isRegister(id, kLines.markDirty, status)) dirty[id & kRegisterIDMask] = true;
}

template <class Layout> void tRegisterMap<Layout>::clearDirty(u32 id, tStatus2& status)
{
    if (isRegister(id, kLines.clearDirty, status)) dirty[id & kRegisterIDMask] = false;
}

template <class Layout> u8 tRegisterMap<Layout>::getRegisterLock(u32 fieldID, tStatus2& status) const
{
    if (!isRegister(fieldID, kLines.getRegister, status)) return 0;
    const u32 id = fieldID & kRegisterIDMask;
    return getNumberedFields(id).empty() ? 0 : Layout::registers[id].lock;
}

template <class Layout> void tRegisterMap<Layout>::flushById(u32 fieldID, tStatus2& status, bool force)
{
    const tRegister* reg = findRegister(fieldID, kLines.flushById, status);
    if (!reg) return;
    if (reg->access == kWritten) return flush(*reg, status, force);
    const bool isWaiting = (force || dirty[reg->id]) && reg->access != kDirect;
    if (Layout::ignoresIdleFlush && !isWaiting) return;
    Layout::source.report(status, kNotWritable, kLines.flush);
}

template <class Layout> u32 tRegisterMap<Layout>::refreshById(u32 fieldID, tStatus2& status)
{
    const auto find = [&](tStatus2& outcome) { return findRegister(fieldID, kLines.getRegister, outcome); };
    const tRegister* reg = status.code < 0 ? dropped(find) : find(status);
    if (reg && reg->access == kRead) return refresh(*reg, status); // leaves all ones on an error status
    if (!reg || status.code < 0) return allOnesById(fieldID);
    Layout::source.report(status, kNotReadable, kLines.refresh);
    return kNoValue;
}

template <class Layout> void tRegisterMap<Layout>::setFieldById(u32 fieldID, u32 value, tStatus2& status)
{
    const tRegister* reg = findRegister(fieldID, kLines.setFieldById, status);
    if (!reg) return;
    if (reg->access == kDirect) return Layout::source.report(status, kNotWritable, kLines.setField);
    const std::optional<tField> field = findField(*reg, fieldID, value, status);
    if (!field) return;
    const bool wasDirty = dirty[reg->id];
    store(*field, value);
    if (reg->access == kRead) dirty[reg->id] = wasDirty; // there is nothing to write
}

template <class Layout>
void tRegisterMap<Layout>::writeFieldById(u32 fieldID, u32 value, tStatus2& status, bool force)
{
    const tRegister* reg = findRegister(fieldID, kLines.writeFieldById, status);
    if (!reg) return;
    if (reg->access == kRead) return Layout::source.report(status, kNotWritable, kLines.writeField);
    const std::optional<tField> field = findField(*reg, fieldID, value, status);
    if (field) write(*field, value, status, force);
}

template <class Layout> u32 tRegisterMap<Layout>::getFieldById(u32 fieldID, tStatus2& status) const
{
    const tRegister* reg = findRegister(fieldID, kLines.getRegister, status);
    if (!reg) return allOnesById(fieldID);
    if (reg->access == kDirect) {
        Layout::source.report(status, kNotReadable, kLines.getField);
        return kNoValue;
    }
    const std::optional<tField> field = findField(*reg, fieldID, status);
    return field ? get(*field) : allOnes(*reg);
}

template <class Layout> u32 tRegisterMap<Layout>::readFieldById(u32 fieldID, tStatus2& status)
{
    const tRegister* reg = findRegister(fieldID, kLines.getRegister, status);
    if (!reg) return ~0u;
    if (reg->access == kDirect) {
        Layout::source.report(status, kNotReadable, kLines.readField);
        return kNoValue;
    }
    const std::optional<tField> field = findField(*reg, fieldID, status);
    return field ? read(*field, status) : allOnes(*reg);
}

template <class Layout> bool tRegisterMap<Layout>::isWritableById(u32 fieldID, tStatus2& status) const
{
    if (!isRegister(fieldID, kLines.getRegister, status)) return false;
    const u32 id = fieldID & kRegisterIDMask;
    return Layout::registers[id].access != kRead && !getNumberedFields(id).empty();
}

template <class Layout> bool tRegisterMap<Layout>::isReadableById(u32 fieldID, tStatus2& status) const
{
    if (!isRegister(fieldID, kLines.getRegister, status)) return false;
    const u32 id = fieldID & kRegisterIDMask;
    return Layout::registers[id].access == kRead && !getNumberedFields(id).empty();
}

template <class Layout>
std::optional<tField> tRegisterMap<Layout>::describeField(u32 fieldID, tStatus2& status)
{
    const tRegister* reg = findRegister(fieldID, kLines.getRegister, status);
    if (!reg) return {};
    const tNumberedFields& last = getNumberedFields(reg->id).back();
    tStatus2 unassigned;
    const std::optional<tField> field = findField(*reg, fieldID, unassigned);
    if (field || getFieldNumber(fieldID) < last.number) return field.value_or(tField{});
    Layout::source.report(status, kBadID, kLines.badField);
    return {};
}

template <class Layout> u32 tRegisterMap<Layout>::getFieldMask(u32 fieldID, tStatus2& status) const
{
    const std::optional<tField> field = describeField(fieldID, status);
    return field ? field->mask() : ~0u;
}

template <class Layout> u32 tRegisterMap<Layout>::getFieldShift(u32 fieldID, tStatus2& status) const
{
    const std::optional<tField> field = describeField(fieldID, status);
    return field ? field->shift : ~0u;
}
