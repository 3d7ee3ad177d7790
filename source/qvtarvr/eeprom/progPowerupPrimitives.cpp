/*
 * Stores the power-up states of digital ports in EEPROM records and reads them back, in two
 * layouts. One class handles all ports, with a record of output values and one of driven lines for
 * each port; the other handles a single port, whose values are moved to their place in a 32-bit
 * word and which is driven only as a whole. Clients speak of tristated lines and the records of
 * driven ones, so both classes invert on the way. Reads use the cached image, while store fills
 * the image and then flushes record by record.
 */
#include "source/qvtarvr/eeprom/progPowerupPrimitives.h"

#include "includes/qvhavr/bracketed.h"
#include "source/qvtarvp/eeprom/tEEPROM.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJR100 {
using nQVUJP100::tEEPROM;

namespace {
// The numbers select tables in the EEPROM, so they must not change. The class for all ports uses
// kDrivenLines, the one for a single port kDriven.
enum tPowerupTable : u32 {
    kDrivenLines = 0,
    kDriven = 1,
    kOutputValues = 2,
    kSignatureA = 3,
    kSignatureB = 4
};

constexpr u32 getMask(u32 lineCount)
{
    // 8 lines give 0xFF. Shifting a u32 by 32 is undefined, hence the separate case for full
    // width.
    return lineCount < 32 ? (1u << lineCount) - 1 : ~0u;
}

template <class F> void withReadAccess(tEEPROM& eeprom, tStatus2& status, F&& steps)
{
    bracketed(
        status, [&](tStatus2& scratch) { eeprom.beginReadAccess(scratch); },
        [&](tStatus2& scratch) { eeprom.endAccess(scratch); }, steps);
}

template <class Value> Value read(tEEPROM& eeprom, u32 table, u32 entry, tStatus2& status)
{
    // Starts at 0 so that a read that fails without delivering anything still returns a defined
    // value.
    Value value = 0;
    eeprom.readCachedPowerupRecord(table, entry, &value, sizeof value, status);
    return value;
}

// The steps name the records one by one: put(table, entry, value). All are in the image before the first goes
// to the chip, so that the next write-back makes them whole if the chip fails between them.
template <class Steps> void store(tEEPROM& eeprom, tStatus2& status, Steps&& steps)
{
    bracketed(
        status, [&](tStatus2& scratch) { eeprom.beginWriteAccess(scratch); },
        [&](tStatus2& scratch) { eeprom.endAccess(scratch); },
        [&] {
            // The steps run twice, here for the image and below for the chip. They must name the
            // same records both times and have no other effects.
            steps([&](u32 table, u32 entry, auto value) {
                eeprom.writeCachedPowerupRecord(table, entry, &value, sizeof value, status);
            });
            steps([&](u32 table, u32 entry, auto) { eeprom.flushPowerupRecord(table, entry, status); });
        });
}
}

// -------------------------------------------------------------------------------------------- all ports

tDravikProgPowerupPrimitive::tDravikProgPowerupPrimitive(tEEPROM& eeprom,
                                                         const tDeviceCapabilityRecord& record, u32 portCount,
                                                         tStatus2& status)
    : eeprom(eeprom), firstPortWidth(record.digital->ports[0].lineCount), states(portCount)
{
    // Creating the object can therefore already write to the EEPROM.
    checkSignature(status);
}

void tDravikProgPowerupPrimitive::checkSignature(tStatus2& status)
{
    constexpr struct {
        u32 table, entry;
        u8 value;
    } kSignature[] = {
        {kSignatureA, 0, 0x28}, {kSignatureA, 1, 0x72}, {kSignatureB, 0, 0x24}, {kSignatureB, 1, 0xDE}};

    // Stays true if the steps below do not run, and then nothing is written. One differing byte is
    // enough to store all four again.
    bool isThere = true;
    withReadAccess(eeprom, status, [&] {
        for (const auto& [table, entry, value] : kSignature)
            isThere &= read<u8>(eeprom, table, entry, status) == value;
    });
    if (isThere) return;
    store(eeprom, status, [&](auto&& put) {
        for (const auto& [table, entry, value] : kSignature) put(table, entry, value);
    });
}

u32 tDravikProgPowerupPrimitive::getLineMask(u32 port) const
{
    // Port 0 is as wide as the record says; the others count as 8 lines, which matches their
    // records of one byte.
    return port == 0 ? getMask(firstPortWidth) : 0xFF;
}

void tDravikProgPowerupPrimitive::setPowerupStates(const tPowerupState* given, u32 count, tStatus2& status)
{
    // More ports than the object was made for are an error. Fewer are fine: the rest keep their
    // records, as do ports that are not present.
    if (count > states.size()) status.code = mergeStatusCode(status.code, -50150);
    store(eeprom, status, [&](auto&& put) {
        for (u32 port = 0; port < count; ++port) {
            const auto& [present, tristateMask, outputValues] = given[port];
            if (!present) continue;
            const u32 drivenLines = ~tristateMask & getLineMask(port);
            if (port == 0) {
                // Values come before driven lines, and store flushes in this order, so a write
                // that stops between the two does not leave newly driven lines with old values.
                put(kOutputValues, port, outputValues);
                put(kDrivenLines, port, drivenLines);
            } else {
                // The type of the value sets the size of the record: one byte here, four for port
                // 0. readPort must read the same sizes.
                put(kOutputValues, port, static_cast<u8>(outputValues));
                put(kDrivenLines, port, static_cast<u8>(drivenLines));
            }
        }
    });
}

tPowerupState* tDravikProgPowerupPrimitive::getPowerupStates(u32* count, tStatus2& status)
{
    const auto readPort = [&](u32 table, u32 port) -> u32 {
        return port == 0 ? read<u32>(eeprom, table, port, status) : read<u8>(eeprom, table, port, status);
    };
    withReadAccess(eeprom, status, [&] {
        for (u32 port = 0; port < states.size(); ++port) {
            const u32 lines = getLineMask(port);
            // Turns driven lines back into tristated ones: a stored 0xF0 on 8 lines gives 0x0F.
            states[port] = {.present = 1,
                            .tristateMask = ~readPort(kDrivenLines, port) & lines,
                            .outputValues = readPort(kOutputValues, port) & lines};
        }
    });
    if (status.code < 0) return nullptr;
    *count = static_cast<u32>(states.size());
    // Points into the object, so the next call overwrites the states. On an error count is left
    // untouched.
    return states.data();
}

// --------------------------------------------------------------------------------------------- one port

tDravikSinglePortProgPowerupPrimitive::tDravikSinglePortProgPowerupPrimitive(
    tEEPROM& eeprom, const tDeviceCapabilityRecord& record, u32 entry, u32 port, u32 splitWidth)
    : eeprom(eeprom),
      record(record),
      entry(entry),
      splitWidth(splitWidth),
      lineMask(getMask(record.digital->ports[port].lineCount))
{
    // Adds up the widths of the ports before this one: after two ports of 8 lines the values begin
    // at bit 16.
    for (const tDigitalPortCaps& before : record.digital->ports.first(port)) bitOffset += before.lineCount;
}

u32 tDravikSinglePortProgPowerupPrimitive::toStored(u32 values) const
{
    if (splitWidth == 0) return values << bitOffset;
    const u32 group = getMask(splitWidth);
    // Spreads two groups of lines, leaving a gap below each. With a splitWidth of 4, 0xAB becomes
    // 0xA000 | 0xB0 = 0xA0B0. The shift binds tighter than the &, so the mask is moved first.
    return (values & group << splitWidth) << 2 * splitWidth | (values & group) << splitWidth;
}

u32 tDravikSinglePortProgPowerupPrimitive::fromStored(u32 stored) const
{
    if (splitWidth == 0) return stored >> bitOffset;
    const u32 group = getMask(splitWidth);
    // The reverse of toStored: 0xA0B0 gives 0xA0 | 0x0B = 0xAB.
    return (stored & group << 3 * splitWidth) >> 2 * splitWidth |
           (stored & group << splitWidth) >> splitWidth;
}

void tDravikSinglePortProgPowerupPrimitive::setPowerupStates(const tPowerupState* given, u32 count,
                                                             tStatus2& status)
{
    constexpr u32 kAllDriven = 0x01010101;
    if (count == 0 || !given->present) return;
    store(eeprom, status, [&](auto&& put) {
        put(kOutputValues, entry, toStored(given->outputValues));
        // One tristated line makes the whole port undriven: on 8 lines a mask of 0x01 stores 0,
        // while 0x100 lies outside the port and does not count.
        put(kDriven, entry, given->tristateMask & lineMask ? 0 : kAllDriven);
    });
}

tPowerupState* tDravikSinglePortProgPowerupPrimitive::getPowerupStates(u32* count, tStatus2& status)
{
    withReadAccess(eeprom, status, [&] {
        // Anything but 0 means driven. Boards of the kind kStatesOfDrivenOutputs count as driven
        // whatever the record says.
        const bool isDriven = read<u32>(eeprom, kDriven, entry, status) != 0 ||
                              record.digital->digitalKind == kStatesOfDrivenOutputs;
        state = {.present = 1,
                 .tristateMask = isDriven ? 0 : lineMask,
                 .outputValues = fromStored(read<u32>(eeprom, kOutputValues, entry, status))};
    });
    if (status.code < 0) return nullptr;
    *count = 1;
    // Points to a member that the next call overwrites.
    return &state;
}
}
