/*
 * Translates a source and a destination into the register writes that connect them. addRouteWrites
 * hands the pair to connect, which picks a builder by the destination: reference clock, connector
 * line, backplane line or an entry of kDestinations. An empty list from a builder means that there
 * is no such route. No hardware is touched here; each write carries a role, a key, the value to
 * connect and the idle value, and tPoolOfRoutingPools applies them. Names are compared exactly, so
 * they must have passed through getRoutingName.
 */
#include "platform/qvwev2p/routeTable.h"

#include <algorithm>
#include <array>
#include <optional>
#include <span>
#include <string_view>

namespace nQVWEV220 {
namespace {
using tName = std::string_view;

// Stands in polarityKey for a selector without polarity; connectSelector then writes the selection
// alone.
constexpr u32 kNoKey = 0xFFFFFFFF;
constexpr u32 kInverted = 2; // signal modifiers

struct tCode {
    tName source;
    u32 code;
};
// kLines means all that findLineCode knows, thus "low" and "analogcomparisonevent" as well.
// kLinesAndSignals adds kSignals, which are searched last.
enum tCommonSources : u32 { kNoOthers, kLines, kLinesAndSignals };

struct tDestination {
    tName name;
    tRoutableRole role;
    u32 selectKey, polarityKey;
    tCommonSources others; // besides its own sources
    std::array<tCode, 3> own = {};
};

// Signals that can leave the board, by the code of the selectors of its lines.
constexpr tCode kSignals[] = {
    {"ai/starttrigger", 1},  {"ai/referencetrigger", 2},    {"ai/sampleclock", 3},
    {"ai/convertclock", 4},  {"ao/sampleclock", 5},         {"ao/starttrigger", 6},
    {"di/sampleclock", 7},   {"do/sampleclock", 8},         {"changedetectionevent", 9},
    {"frequencyoutput", 10}, {"analogcomparisonevent", 12}, {"ai/holdcompleteevent", 13},
    {"10mhzrefclock", 14},   {"20mhztimebase", 15},         {"ai/pausetrigger", 17},
    {"ao/pausetrigger", 18},
};

// clang-format off
constexpr tDestination kDestinations[] = {
    {"ai/starttrigger",         kAnalogInput,   6,  7, kLines,    {{{"software", 0}}}},
    {"ai/referencetrigger",     kAnalogInput,   8,  9, kLines,    {{{"software", 0}}}},
    {"ai/pausetrigger",         kAnalogInput,  13, 14, kLines,    {{{"high", 0}}}},
    {"ai/sampleclock",          kAnalogInput,   2,  3, kLines,    {{{"ai/sampleclocktimebase", 0}, {"software", 18}}}},
    {"ai/sampleclocktimebase",  kAnalogInput,  10, 11, kLines,    {{{"20mhztimebase", 0}, {"100khztimebase", 19}}}},
    {"ai/convertclock",         kAnalogInput,   0,  1, kLines,    {{{"ai/convertclocktimebase", 0}}}},
    {"ai/convertclocktimebase", kAnalogInput,  12, kNoKey, kNoOthers,
                                    {{{"ai/sampleclocktimebase", 0}, {"20mhztimebase", 1}, {"mastertimebase", 1}}}},
    {"ai/samplestop",           kAnalogInput,   4,  5, kLines,    {{{"ai/sampleend", 19}}}},
    {"ao/starttrigger",         kAnalogOutput,  4,  5, kLines,    {{{"software", 0}}}},
    {"ao/pausetrigger",         kAnalogOutput,  6,  7, kLines,    {{{"high", 0}}}},
    {"ao/sampleclock",          kAnalogOutput,  0,  1, kLines,    {{{"ao/sampleclocktimebase", 0}}}},
    {"ao/sampleclocktimebase",  kAnalogOutput,  2,  3, kLines,    {{{"20mhztimebase", 0}, {"100khztimebase", 19}}}},
    {"di/sampleclock",          kChip, 0x08000069, 0x30000069, kLinesAndSignals},
    {"do/sampleclock",          kChip, 0x0800006A, 0x3000006A, kLinesAndSignals},
};
// clang-format on

std::optional<u32> findCode(std::span<const tCode> codes, tName source)
{
    const auto found = std::ranges::find(codes, source, &tCode::source);
    // Unused entries of tDestination::own have empty names, so an empty source would match one of
    // them and get code 0. It counts as not found instead.
    return found == codes.end() || source.empty() ? std::nullopt : std::optional(found->code);
}

// The number behind a stem: 12 in "pfi12".
std::optional<u32> findLine(tName name, tName stem, u32 count)
{
    if (!name.starts_with(stem)) return std::nullopt;
    const tName digits = name.substr(stem.size());
    // Comparing with the printed number instead of parsing refuses "pfi", "pfi05" and "pfi16"
    // without further tests, as none of them ends in exactly "0" to "15".
    for (u32 line = 0; line < count; ++line)
        if (digits == std::to_string(line)) return line;
    return std::nullopt;
}
std::optional<u32> findPFILine(tName name)
{
    return findLine(name, "pfi", 16);
}
std::optional<u32> findBackplaneLine(tName name)
{
    return findLine(name, "klav", 8);
}

// Codes that nearly all selectors of the chip share.
std::optional<u32> findLineCode(tName source)
{
    constexpr tCode kOthers[] = {{"analogcomparisonevent", 30}, {"low", 31}};
    if (const auto line = findPFILine(source)) return *line < 10 ? 1 + *line : 11 + *line;
    if (const auto line = findBackplaneLine(source)) return *line < 7 ? 11 + *line : 27;
    return findCode(kOthers, source);
}

// The field takes the top five bits and the register the rest: field 1 of register 105 is
// 0x08000069, the selectKey of "di/sampleclock". A field above 31 would lose bits.
constexpr u32 getFieldKey(u32 registerID, u32 field)
{
    return registerID | field << 27;
}

std::vector<tRouteWrite> connectSelector(const tDestination& to, tName source, u32 modifiers)
{
    constexpr u32 kFirstSignalCode = 32;
    // The selector's own codes come first, then the shared lines, then the signals; the first
    // match wins.
    std::optional<u32> code = findCode(to.own, source);
    if (!code && to.others != kNoOthers) code = findLineCode(source);
    if (!code && to.others == kLinesAndSignals) {
        code = findCode(kSignals, source);
        // The offset keeps signals clear of the line codes, which end at 31: "ai/starttrigger"
        // becomes 33. "analogcomparisonevent" doesn't get this far, since findLineCode has already
        // given it 30.
        if (code) *code += kFirstSignalCode;
    }
    if (!code) return {};
    std::vector<tRouteWrite> writes{{to.role, to.selectKey, *code, 0}};
    // An inverted "High" would be a pause without end.
    const u32 isInverted = modifiers == kInverted && source != "high";
    // Written for a plain route too, as 0, so that connecting doesn't depend on the polarity the
    // register held before.
    if (to.polarityKey != kNoKey) writes.push_back({to.role, to.polarityKey, isInverted, 0});
    return writes;
}

// A line of the connector selects its signal, then becomes an output.
std::vector<tRouteWrite> connectPFILine(u32 line, tName source)
{
    constexpr u32 kFirstSourceRegister = 87, kDirectionRegister = 44;
    const auto signal = findCode(kSignals, source);
    if (!signal) return {};
    std::vector<tRouteWrite> writes{
        {kChip, getFieldKey(kFirstSourceRegister + line / 3, 1 + line % 3), *signal, 0},
        {kChip, getFieldKey(kDirectionRegister, 1 + line), 1, 0}};
    // Where directions are fixed, one switch connects all outputs. It stays on: static ones need it, too.
    constexpr u32 kFirstFixedOutput = 6, kLastFixedOutput = 9, kFixedOutputsRegister = 173;
    if (line >= kFirstFixedOutput && line <= kLastFixedOutput)
        writes.push_back({kConnector, getFieldKey(kFixedOutputsRegister, 1), 1, 1});
    return writes;
}

std::vector<tRouteWrite> connectBackplaneLine(u32 line, tName source)
{
    constexpr u32 kSourceRegisters[] = {49, 51}, kDirectionRegister = 50, kLastSignal = 15;
    const auto signal = findCode(kSignals, source);
    // The fields here take codes up to 15 only, so "20mhztimebase" still passes while
    // "ai/pausetrigger" with 17 is no route.
    if (!signal || *signal > kLastSignal) return {};
    return {{kChip, getFieldKey(kSourceRegisters[line / 4], 1 + line % 4), *signal, 0},
            {kChip, getFieldKey(kDirectionRegister, 9 + line), 1, 0}};
}

std::vector<tRouteWrite> connectReferenceClock(tName source)
{
    constexpr tCode kOwn[] = {{"none", 0}, {"10mhzrefclock", 0}, {"20mhzrefclock", 0}, {"pxi_clk10", 10}};
    std::optional<u32> code = findCode(kOwn, source);
    if (const auto line = findBackplaneLine(source)) code = 1 + *line;
    if (!code) return {};
    return {{kPLL, 0, *code, 0}};
}

std::vector<tRouteWrite> connectReferenceRate(tName source)
{
    // Rate times multiplier is 80 MHz either way: 10 by 8 or 20 by 4.
    constexpr tCode kMultipliers[] = {{"10mhzrefclockrate", 8}, {"20mhzrefclockrate", 4}};
    const auto multiplier = findCode(kMultipliers, source);
    if (!multiplier) return {};
    return {{kPLL, 1, *multiplier, 0}, {kPLL, 2, 1, 0}};
}

std::vector<tRouteWrite> connect(tName source, tName destination, u32 modifiers)
{
    if (destination == "refclock") return connectReferenceClock(source);
    if (destination == "refclockrate") return connectReferenceRate(source);
    if (const auto line = findPFILine(destination)) return connectPFILine(*line, source);
    if (const auto line = findBackplaneLine(destination)) return connectBackplaneLine(*line, source);
    const auto selector = std::ranges::find(kDestinations, destination, &tDestination::name);
    if (selector == std::end(kDestinations)) return {};
    return connectSelector(*selector, source, modifiers);
}
}

std::string getRoutingName(const std::string& localName)
{
    constexpr tName kOtherBackplaneName = "pxi_trig";
    std::string name = localName;
    for (char& c : name)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + 'a' - 'A');
    // "PXI_Trig3" becomes "klav3", so both spellings meet in the same reservation. "pxi_trig8" is
    // no line and is only put in lower case.
    if (const auto line = findLine(name, kOtherBackplaneName, 8)) return "klav" + std::to_string(*line);
    return name;
}

void addRouteWrites(const std::string& source, const std::string& destination, u32 modifiers,
                    std::vector<tRouteWrite>& writes, tStatus2& status)
{
    constexpr tName kWithoutHardware = "ai/samplepulse"; // any signal can be called so
    // Such a route succeeds without writes, and its source isn't checked. An empty source goes on
    // and fails with -50150, since no builder knows this destination.
    if (status.code < 0 || (destination == kWithoutHardware && !source.empty())) return;
    allocating(status.code, [&] {
        const std::vector<tRouteWrite> found = connect(source, destination, modifiers);
        // Entries already in writes stay; a missing route appends nothing.
        if (found.empty()) status.code = -50150;
        writes.insert(writes.end(), found.begin(), found.end());
    });
}
}
