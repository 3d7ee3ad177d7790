/*
 * Reads the physical channels of a board once, keeps the digital ones and answers later lookups
 * from that copy. Channels with an expansion list stand for several lines, those without one are
 * single lines, and both are found by name or alias. The lookups set no error for an unknown name,
 * so callers must check the result.
 */
#include "platform/qvfuxp/tDigDeviceCapabilities.h"

#include <algorithm>

namespace nQVFUX100 {
using nQVSOLVCF100::tPhysicalChannelInfo, nQVSOLVCF100::tSOLVConfiguration;

static constexpr i32 kDigitalUsages[] = {1200010420, 1300010421}; // input, output

static tDigLine lineOf(const tPhysicalChannelInfo& channel)
{
    return {channel.lineWords[1], channel.lineWords[2], channel.name};
}

void tDigDeviceCapabilities::initialize(IholqObjectEZPtr object, tStatus2& status)
{
    const tGUID guid = object.getObjectGUID(status);
    tSOLVConfiguration* configuration = tSOLVConfiguration::initialize2(object, status);
    if (!configuration) return;
    allocating(status.code, [&] {
        device = guid;
        channels = configuration->getDeviceConfiguration()->getPhysicalChannels(device, status);
        // Must come before the count below, which would otherwise read line words of channels that
        // are not digital.
        std::erase_if(channels, [](const tPhysicalChannelInfo& channel) {
            return std::ranges::find_first_of(channel.usageTypes, kDigitalUsages) == channel.usageTypes.end();
        });
        // Lets a second initialize count from zero.
        ports.clear();
        for (const tPhysicalChannelInfo& channel : channels) {
            // A channel with an expansion list repeats lines that have entries of their own, so it
            // would be counted on top of them.
            if (!channel.expansionList.empty()) continue;
            // Fills the gaps so that index and number agree. If the first line seen is on
            // subdevice 2, entries 0, 1 and 2 are made and only the last gets a lineCount of 1.
            const u32 subdevice = lineOf(channel).subdevice;
            while (ports.size() <= subdevice) ports.push_back({static_cast<u32>(ports.size()), 0, 0});
            ++ports[subdevice].lineCount;
        }
    });
    // Runs even when the copying above has failed.
    merged(status, [&](tStatus2& scratch) { configuration->finalize(scratch); });
}

// The result points into channels and is good until the next initialize. The first match in list
// order wins.
const tPhysicalChannelInfo* tDigDeviceCapabilities::find(const tWString& name) const
{
    const auto found = std::ranges::find_if(channels, [&](const tPhysicalChannelInfo& channel) {
        return channel.name == name || std::ranges::count(channel.aliases, name);
    });
    return found != channels.end() ? &*found : nullptr;
}

// Leaves subdevice and line untouched when it answers 0.
u32 tDigDeviceCapabilities::findPhysicalChannelByName(const tWString& name, u32& subdevice, u32& line,
                                                      tStatus2& status)
{
    const tPhysicalChannelInfo* channel = status.code < 0 ? nullptr : find(name);
    if (!channel) return 0;
    subdevice = lineOf(*channel).subdevice;
    line = lineOf(*channel).line;
    return 1;
}

void tDigDeviceCapabilities::expandPhysicalChannel(const tWString& name, std::vector<tDigLine>& lines,
                                                   tStatus2& status)
{
    // Cleared before the status is looked at, so a failed call never leaves old lines behind.
    lines.clear();
    const tPhysicalChannelInfo* channel = status.code < 0 ? nullptr : find(name);
    if (!channel) return;
    allocating(status.code, [&] {
        if (channel->expansionList.empty()) lines.push_back(lineOf(*channel));
        // Names in the list that lead to no digital channel are left out without an error.
        for (const tWString& line : channel->expansionList)
            if (const tPhysicalChannelInfo* found = find(line)) lines.push_back(lineOf(*found));
    });
}
}
