/*
 * Splits terminal names into a device and a local name, compares them, and builds full names
 * again. Resolving, splitting and comparing start from read(), which takes the part before the
 * first slash for a device and falls back to the default device if there is none. Devices are
 * looked up through one configuration, which the factory initializes and the object finalizes when
 * it is destroyed.
 */
#include "platform/qvwev2p/iTerminalUtilities.h"

#include "platform/qvsolvcfp/tSOLVConfiguration.h"

namespace nQVWEV220 {
using nQVSOLVCF100::tDeviceConfiguration, nQVSOLVCF100::tSOLVConfiguration;

namespace {
struct tTerminal {
    tGUID device;
    std::u16string localName;
};

// Terminals have ASCII names. Names of channels pass through here, too.
std::string toNarrow(const std::u16string& text)
{
    std::string narrow;
    // One character comes out for each code unit, so names that differ only in non-ASCII
    // characters become equal here.
    for (const char16_t c : text) narrow += c < 0x80 ? static_cast<char>(c) : '?';
    return narrow;
}

class tTerminalUtilities final : public iTerminalUtilities {
public:
    explicit tTerminalUtilities(tSOLVConfiguration* configuration) : configuration(configuration) {}
    ~tTerminalUtilities() override
    {
        dropped([&](tStatus2& scratch) { configuration->finalize(scratch); });
    }

    void getTerminalName(const tGUID& device, const tWString& terminal, tWString& fullName,
                         tStatus2& status) override
    {
        const tWString deviceName = devices().getDeviceIdentifier(device, status);
        if (status.code < 0) return;
        allocating(status.code, [&] { fullName = u"/" + deviceName.str() + u"/" + terminal.str(); });
    }

    void resolveTerminalName(const tWString& name, const tGUID& defaultDevice, tWString& fullName,
                             tStatus2& status) override
    {
        // After an earlier error read() would return an empty local name and fullName would be
        // cleared; returning here leaves it as it was.
        if (status.code < 0) return;
        const tTerminal terminal = read(name, defaultDevice, status);
        if (terminal.localName.empty())
            fullName = {};
        else
            getTerminalName(terminal.device, terminal.localName, fullName, status);
    }

    void getTerminalDeviceAndName(const tWString& name, const tGUID& defaultDevice, tGUID& device,
                                  std::string& localName, tStatus2& status) override
    {
        const tTerminal terminal = read(name, defaultDevice, status);
        if (status.code < 0 || !allocating(status.code, [&] { localName = toNarrow(terminal.localName); }))
            return;
        // Written last, so that device keeps its old value when reading or copying the name fails.
        device = terminal.device;
    }

    u32 isSameTerminal(const tWString& a, const tWString& b, const tGUID& defaultDevice,
                       tStatus2& status) override
    {
        // With Dev1 as the default device, "PFI0" and "/Dev1/PFI0" both read as Dev1 and "PFI0",
        // so they are the same. If either name can't be read, the answer is 0.
        const tTerminal first = read(a, defaultDevice, status), second = read(b, defaultDevice, status);
        return status.code >= 0 && first.device == second.device &&
               tWString(first.localName) == tWString(second.localName);
    }

private:
    tDeviceConfiguration& devices() { return *configuration->getDeviceConfiguration(); }

    // "PFI0", "ai/SampleClock": local names; "Dev1/PFI0", "/Dev1/PFI0": full ones.
    tTerminal read(const tWString& name, const tGUID& defaultDevice, tStatus2& status)
    {
        tTerminal terminal{defaultDevice, {}};
        if (status.code < 0) return terminal;
        allocating(status.code, [&] {
            const bool isFull = name.str().starts_with(u'/');
            terminal.localName = name.str().substr(isFull ? 1 : 0);
            const std::size_t slash = terminal.localName.find(u'/');
            // "/PFI0" ends here as "PFI0" on the default device, without a lookup.
            if (slash == std::u16string::npos) return;
            // The lookup has its own status because it may fail for a good name: in
            // "ai/SampleClock", "ai" is no device, and the whole text stays a local name. Only
            // after a leading slash must the first part be a device, so only then does the error
            // reach the caller.
            tStatus2 search;
            const tGUID device =
                devices().getDeviceGuidByDeviceIdentifier(terminal.localName.substr(0, slash), search);
            if (search.code >= 0)
                terminal = {device, terminal.localName.substr(slash + 1)};
            else if (isFull)
                status.merge(search);
        });
        return terminal;
    }

    tSOLVConfiguration* const configuration;
};
}

iTerminalUtilities* tTerminalUtilitiesFactory::createTerminalUtilities(u32, const tWString&, tStatus2& status)
{
    iTerminalUtilities* utilities = nullptr;
    tSOLVConfiguration* const configuration = tSOLVConfiguration::initialize(IholqObjectEZPtr(), status);
    if (!configuration) return nullptr;
    // Until the new object exists nobody else would finalize the configuration. The scratch status
    // keeps the allocation error in status.
    if (!allocating(status.code, [&] { utilities = new tTerminalUtilities(configuration); }))
        dropped([&](tStatus2& scratch) { configuration->finalize(scratch); });
    return utilities;
}

void tTerminalUtilitiesFactory::destroyTerminalUtilities(iTerminalUtilities* utilities, tStatus2&)
{
    // Null is fine here, so the result of a failed create can be passed in.
    delete utilities;
}
}
