/*
 * Checks where a reference or offset voltage comes from and turns it into the code for the
 * converter. A source is internal, with a voltage from a list, or external, with a terminal and a
 * voltage stated by the user. initialize has to come first, as the checks read its site and
 * options. For an external source verifyTerminal must also precede getCode, because it stores the
 * code that getCode returns.
 */
#include "source/qvtarvx/ao/tAOSource.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tolerance.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ao/tAOSource"};

struct tVoltageCode {
    double volts;
    i32 code;
};
// Internal voltages that getCode can translate. One that options.voltages offers needs a row here,
// or getCode fails with -50150.
constexpr tVoltageCode kVoltageCodes[] = {{10.0, 0}, {5.0, 1}, {2.0, 5}, {1.0, 6}, {0.0, 7}};

std::u16string widen(std::string_view name)
{
    // Copies char by char, which is right for ASCII names such as those in the table below.
    return {name.begin(), name.end()};
}
}

// A terminal that can feed the converter, with its code. The default of output matches no channel,
// so inputs such as APFI0 are open to all channels.
struct tAOTerminal {
    const char* name;
    i32 code;
    u32 output = 0xFFFFFFFF; // channel that drives it
};
// clang-format off
static constexpr tAOTerminal kTerminals[] = {
    {"EXTREF", 2}, {"APFI0", 3},  {"APFI1", 4},   {"AOGND", 7},
    {"ao0", 8, 0}, {"ao1", 9, 1}, {"ao2", 10, 2}, {"ao3", 11, 3},
};
// clang-format on

void tAOSource::initialize(const tAOChannelSite& newSite, u32 newChannel, const tOptions& newOptions)
{
    // Keeps a pointer, so the site must outlive this source.
    site = &newSite;
    channel = newChannel;
    options = newOptions;
}

bool tAOSource::isExternal(tStatus2& status)
{
    return selection.getCoercedValue(status) == nQVBEVA100::kExternal;
}

// ------------------------------------------------------------------------------------------------ terminals

void tAOSource::verifyTerminal(tStatus2& status)
{
    constexpr i32 kUnknownDevice = -50300;
    const tWString& wanted = terminal.getUserDesiredValue();
    tGUID device;
    std::string name;
    // A separate status, so that an unknown device can be dropped here and end in the list of
    // allowed terminals below. Other failures are merged.
    tStatus2 reading;
    site->terminals->getTerminalDeviceAndName(wanted, site->device, device, name, reading);
    if (reading.code != kUnknownDevice) status.merge(reading);
    if (status.code < 0) return;

    // A terminal of another device is refused whatever its name, as the names in the table are
    // those of the own board.
    const tAOTerminal* const found = device == site->device ? findAllowed(name) : nullptr;
    if (!found) {
        std::vector<std::u16string> allowed;
        for (const char* const other : options.terminals)
            if (findAllowed(other)) allowed.push_back(getFullName(other, status).str());
        return reportNotAllowed(kSource, status, 58, terminal.id, wanted.str(), allowed);
    }
    terminalCode = found->code;

    // An output keeps the form of a channel's name: "Dev1/ao1".
    const tWString fullName = getFullName(found->name, status);
    const bool isChannelName =
        findChannelByName(site->board->terminals->aoChannels, wanted.str(), status.code) != nullptr;
    // The full name starts with a slash, which a channel's name does not have: "/Dev1/ao1" becomes
    // "Dev1/ao1".
    terminal.setCoercedValue(isChannelName ? fullName.str().substr(1) : fullName, status);
}

const tAOTerminal* tAOSource::findAllowed(std::string_view name) const
{
    const std::u16string wanted = widen(name);
    const auto isWanted = [&](const char* known) { return wideNameEquals(widen(known), wanted); };
    // The terminal must be among those offered for this source; being in the table alone is not
    // enough.
    if (std::ranges::none_of(options.terminals, isWanted)) return nullptr;
    const auto* const found = std::ranges::find_if(kTerminals, isWanted, &tAOTerminal::name);
    // An output cannot feed itself: for channel 1, "ao1" is refused while "ao0" passes.
    return found != std::end(kTerminals) && found->output != channel ? found : nullptr;
}

tWString tAOSource::getFullName(const char* name, tStatus2& status) const
{
    tWString fullName;
    site->terminals->getTerminalName(site->device, widen(name), fullName, status);
    return fullName;
}

// ------------------------------------------------------------------------------------------------- voltages

double tAOSource::verifyValue(tStatus2& status)
{
    if (status.code < 0) return 0.0;
    const double wanted = value.getUserDesiredValue();
    if (isExternal(status)) {
        // Both ends of the external range are accepted, and the comparison has no tolerance.
        if (wanted < options.externalLow || wanted > options.externalHigh)
            kSource.report(status, -200077, 91,
                           tReport().outside(value.id, wanted, options.externalLow, options.externalHigh));
        return wanted;
    }
    for (const double volts : options.voltages)
        if (isNearlyEqual(volts, kTolerance, wanted)) return volts;
    reportNotAllowed(kSource, status, 97, value.id, wanted,
                     std::vector(options.voltages.begin(), options.voltages.end()));
    return 0.0;
}

i32 tAOSource::getCode(tStatus2& status)
{
    // Set by verifyTerminal; the voltage plays no part in the code of an external source.
    if (isExternal(status)) return terminalCode;
    const double volts = value.getCoercedValue(status);
    // Reads the coerced voltage, so the channel must have set it before: 5.0 gives code 1 and 0.0
    // gives code 7.
    for (const tVoltageCode& row : kVoltageCodes)
        if (isNearlyEqual(row.volts, kTolerance, volts)) return row.code;
    kSource.report(status, -50150, 106);
    return 7;
}
}
