// What a board publishes about its digital ports and lines.
#include "source/qvtarvr/tAttributeRequest.h"

namespace nQVUJR100 {
using namespace nQVBEVA100;

using tRequest = tAttributeRequest;

static bool isCorrelated(const tRequest& request, const tDigitalChannelCaps& channel)
{
    const auto ports = request.record.digital->ports;
    return channel.subdevice < ports.size() && ports[channel.subdevice].isCorrelated;
}

// The port or line of a name, when it can be used in the direction.
static const tDigitalChannelCaps* findChannel(const tRequest& request, const tWString& name, u32 usageType,
                                              tStatus2& status)
{
    const auto* channel =
        findChannelByName(request.record.terminals->digitalChannels, name.str(), status.code);
    if (channel && channel->usageTypes->contains(usageType)) return channel;
    if (status.code >= 0) kReflectorSource.report(status, kNotReflected, channel ? 2051 : 2015);
    return nullptr;
}

// Whether the named port or line has a sample clock. A name that only the hardware configuration knows stands
// for the first of its lines.
static bool isNamedCorrelated(tRequest& request, u32 usageType)
{
    tStatus2 search;
    const tDigitalChannelCaps* channel = findChannel(request, request.channelName, usageType, search);
    if (!channel && request.configuration) {
        tStatus2 expansion;
        std::vector<tWString> lines;
        request.configuration->getDeviceConfiguration()->expandPortPhysicalChannel(
            request.device, request.channelName, lines, expansion);
        if (lines.size() > 1) channel = findChannel(request, lines.front(), usageType, expansion);
        if (channel) search.clear();
    }
    request.status.merge(search);
    return channel && isCorrelated(request, *channel);
}

template <u32 usageType> static bool publishIsCorrelated(tRequest& request)
{
    return request.publish(u32(isNamedCorrelated(request, usageType)));
}

static bool publishIsDravikCorrelated(tRequest& request)
{
    return request.publish(
        u32(isNamedCorrelated(request, kDigitalInput) && request.record.chipFamily == kDravikChips));
}

template <u32 usageType> static bool publishAcquisitionTypes(tRequest& request)
{
    if (!isNamedCorrelated(request, usageType)) return false;
    const tCorrelatedDigitalCaps* correlated = request.record.correlatedDigital;
    return request.publishAcquisitionTypes(correlated && correlated->hasHardwareTimedSinglePoint);
}

template <u32 usageType, double tCorrelatedDigitalCaps::*rate> static bool publishRate(tRequest& request)
{
    const auto channels = request.record.terminals->digitalChannels;
    if (!anySupports(channels, usageType)) return request.notReflected(2132);
    const bool isClocked = std::ranges::any_of(channels, [&](const tDigitalChannelCaps& channel) {
        return channel.usageTypes->contains(usageType) && isCorrelated(request, channel);
    });
    const tCorrelatedDigitalCaps* correlated = request.record.correlatedDigital;
    return isClocked && correlated && request.publish(correlated->*rate);
}

// The number of lines of a port, when the hardware configuration offers the port for the direction.
template <u32 usageType> static bool publishLineCount(tRequest& request)
{
    if (!request.configuration) return request.notReflected(2198);
    nQVSOLVCF100::tDeviceConfiguration& devices = *request.configuration->getDeviceConfiguration();
    const u32 lineCount = devices.getNumLinesInPort(request.device, request.channelName, request.status);
    if (lineCount > 1) {
        const tWString deviceName = devices.getDeviceIdentifier(request.device, request.status);
        const i32 usage = usageTypeFromIndex(usageType, request.status.code);
        std::vector<tWString> names;
        devices.getFilteredDevicePhysicalChannelsFromUsageType(request.device, {usage}, names,
                                                               request.status);
        const tWString fullName(deviceName.str() + u"/" + request.channelName.str());
        if (std::ranges::count(names, fullName)) return request.publish(lineCount);
    }
    return request.notReflected(2198);
}

template <auto member> static bool publishExtra(tRequest& request)
{
    const tSubsystemExtraCaps* extra = request.record.extra;
    return extra && extra->digital && request.publish(extra->digital->*member);
}

static constexpr tAttributeRow kAttributes[] = {
    {9033 /* extra value 1 */, publishExtra<&tDigitalExtraCaps::attribute9033>},
    {9034 /* extra value 2 */, publishExtra<&tDigitalExtraCaps::attribute9034>},
    {9050 /* extra value 3 */, publishExtra<&tDigitalExtraCaps::attribute9050>},
    {9040 /* extra value 4 */, publishExtra<&tDigitalExtraCaps::attribute9040>},
    {9041 /* extra value 5 */, publishExtra<&tDigitalExtraCaps::attribute9041>},
    {10649 /* highest input rate */, publishRate<kDigitalInput, &tCorrelatedDigitalCaps::maximumInputRate>},
    {10650 /* highest output rate */,
     publishRate<kDigitalOutput, &tCorrelatedDigitalCaps::maximumOutputRate>},
    {10660 /* input lines */, publishLineCount<kDigitalInput>},
    {10661 /* input has a sample clock */, publishIsCorrelated<kDigitalInput>},
    {10662 /* the same, on this chip */, publishIsDravikCorrelated},
    {10663 /* output lines */, publishLineCount<kDigitalOutput>},
    {10664 /* output has a sample clock */, publishIsCorrelated<kDigitalOutput>},
    {12256 /* acquisition types, input */, publishAcquisitionTypes<kDigitalInput>},
    {12257 /* acquisition types, output */, publishAcquisitionTypes<kDigitalOutput>},
    {12362 /* always 0 */, [](auto& request) { return request.publish(u32(0)); }},
    {12363 /* always 0 */, [](auto& request) { return request.publish(u32(0)); }},
};

std::span<const tAttributeRow> getDigitalAttributes()
{
    return kAttributes;
}
}
