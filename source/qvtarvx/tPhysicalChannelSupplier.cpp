#include "source/qvtarvx/tPhysicalChannelSupplier.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvpellox/mxa/nString.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/tPhysicalChannelSupplier"};

std::u16string wide(const char* text)
{
    const std::string_view name(text);
    return {name.begin(), name.end()};
}
}

void tPhysicalChannelSupplier::supplyPhysicalChannels(const tGUID& device, tList& list,
                                                      nQVSOLVCF100::tSOLVConfiguration& configuration,
                                                      tStatus2& status)
{
    if (status.code < 0) return;
    const u32 product = configuration.getDeviceConfiguration()->getProductNumber(device, status);
    const tDeviceCapabilityRecord* const record = findCapabilityRecord(product, status.code);
    if (!record) return;
    allocating(status.code, [&] {
        const tTerminalCaps& terminals = *record->terminals;
        for (const auto& inputs :
             {terminals.aiChannels, terminals.internalChannels, terminals.specialChannels})
            for (const tAIChannelCaps& channel : inputs) add(device, channel, list, status);
        for (const tAOChannelCaps& channel : terminals.aoChannels) add(device, channel, list, status);
        for (const tDigitalChannelCaps& channel : terminals.digitalChannels)
            addLine(device, channel, list, status);
        for (const tCounterChannelCaps& channel : terminals.counters) add(device, channel, list, status);
    });
}

void tPhysicalChannelSupplier::add(const tGUID& device, const tPhysicalChannelCaps& channel, tList& list,
                                   tStatus2& status) const
{
    if (status.code < 0) return;
    nQVSOLVCF100::tPhysicalChannelInfo& info = list.emplace_back();
    info.setName(std::u16string(channel.name), status);
    std::vector<i32> values;
    for (const u32 code : *channel.terminalConfigurations)
        if (code != kNoTerminalConfiguration)
            values.push_back(terminalConfigurationFromIndex(code, status.code));
    info.setSupportedTerminalConfigurationTypes(values, status);
    info.setExpert(channel.expertClass, status);
    info.device = device;
    values.clear();
    for (const u32 code : *channel.usageTypes) values.push_back(usageTypeFromIndex(code, status.code));
    info.setUsageTypes(values, status);
    if (channel.channelClass > kGhostChannel) return kSource.report(status, -50150, 255);
    info.kind = channel.channelClass;
}

void tPhysicalChannelSupplier::addLine(const tGUID& device, const tDigitalChannelCaps& channel, tList& list,
                                       tStatus2& status)
{
    add(device, channel, list, status);
    if (status.code < 0) return;
    nQVSOLVCF100::tPhysicalChannelInfo& info = list.back();
    info.channelWord = channel.isLine;
    info.lineWords[0] = !channel.isPort;
    info.lineWords[1] = channel.subdevice;
    info.lineWords[2] = channel.line;
    info.flagWord = channel.isPort;
    std::vector<tWString> names;
    for (const tDigitalChannelCaps& line : channel.lines) names.emplace_back(std::u16string(line.name));
    info.setExpansionList(names, status);
    names.clear();
    addAliases(channel, names);
    info.setAliases(names, status);
}

void tTARVPhysicalChannelSupplier::supplyPhysicalChannels(const tGUID& device, tList& list,
                                                          nQVSOLVCF100::tSOLVConfiguration& configuration,
                                                          tStatus2& status)
{
    lineCount = 0;
    tPhysicalChannelSupplier::supplyPhysicalChannels(device, list, configuration, status);
}

void tTARVPhysicalChannelSupplier::addAliases(const tDigitalChannelCaps& channel,
                                              std::vector<tWString>& aliases)
{
    if (!channel.isPort) aliases.emplace_back(formatWideString(u"line%lu", lineCount++));
    if (channel.sharedTerminal) aliases.emplace_back(wide(channel.sharedTerminal));
}
}
