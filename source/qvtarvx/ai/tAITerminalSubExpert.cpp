/*
 * Works out which physical channel and which terminals are measured, and turns them into input
 * codes. initialize takes the name from the configuration; from it and the attributes come the
 * measurement kind, the capabilities of the channel and the codes. verify adopts a physical
 * channel that the user set beforehand and then installs this object as committal strategy, so
 * that later changes arrive in commit. The name in physicalChannelName is the one in force, while
 * the attribute holds the wish, and the name is replaced after the new channel has passed its
 * checks.
 */
#include "source/qvtarvx/ai/tAITerminalSubExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvsolvcfp/physicalChannels.h"
#include "source/qvtarvrlp/tAIFrontEndCaps.h"
#include "source/qvtarvx/ai/iCommittedAttributeChangeHandler.h"
#include "source/qvtarvx/tChannelExpert.h"
#include "source/qvtarvx/tReport.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ai/tAITerminalSubExpert"};

// Measurements that need more than a look at the voltage.
struct tKindOfUsage {
    i32 usageType;
    tAIMeasurementKind kind;
};
// A usage type that is missing here counts as kOtherMeasurement, so one with special needs has to
// be entered.
constexpr tKindOfUsage kKindsOfUsage[] = {
    {nQVBEVA100::kResistance, kResistanceMeasurement},
    {nQVBEVA100::kResistanceThermometer, kResistanceMeasurement},
    {10302, kResistanceMeasurement},
    {10300, kBridgeMeasurement},
    {10323, kBridgeMeasurement},
    {15899, kBridgeMeasurement},
    {15902, kBridgeMeasurement},
    {15905, kBridgeMeasurement},
    {15908, kBridgeMeasurement},
    {nQVBEVA100::kCurrent, kCurrentMeasurement},
};

constexpr u32 kPairOffsetWithoutLayout = 8;
}

void tAITerminalSubExpert::initialize(const tAIChannelSite& newSite, const tChannelExpert& newChannel,
                                      const nQVJUV200::tPhysicalChannelConfiguration& configuration,
                                      tTARVAttributeMap& map, tStatus2& status)
{
    if (status.code < 0) return;
    site = &newSite;
    channel = &newChannel;
    addAttributes(map, status, terminalConfiguration, terminalName, physicalChannel, usageType);
    // The configuration must hold at least one name. Just the first is used.
    physicalChannelName = configuration.getPhysicalChannelNameVtrRef().front();
    // Without an endpoint the default is empty. Otherwise it is the device and the channel joined
    // by a slash, the form that getWantedChannel takes apart again.
    if (!configuration.isEndpoint()) return physicalChannel.setDefaultValue(u"", status);
    endpointDevice = configuration.getEndpointDeviceIdentifierRef();
    physicalChannel.setDefaultValue(endpointDevice.str() + u"/" + physicalChannelName.str(), status);
}

// ------------------------------------------------------------------------------------- what the channel is

tAIMeasurementKind tAITerminalSubExpert::getMeasurementKind() const
{
    // The start of the name decides before the usage type is looked at, so such a channel is a
    // board temperature whatever usage is set.
    if (physicalChannelName.find(u"_cjtemp") == 0) return kBoardTemperatureMeasurement;
    const auto* const known =
        std::ranges::find(kKindsOfUsage, usageType.getUserDesiredValue(), &tKindOfUsage::usageType);
    return known == std::end(kKindsOfUsage) ? kOtherMeasurement : known->kind;
}

u32 tAITerminalSubExpert::getUsageTypeIndex(tStatus2& status) const
{
    constexpr u32 kTemperatureInput = 4;
    // The board temperature has a fixed index, in step with getMeasurementKind, which ignores the
    // usage type for it as well.
    if (status.code >= 0 && getMeasurementKind() == kBoardTemperatureMeasurement) return kTemperatureInput;
    return findUsageTypeIndex(nQVBEVA100::kAnalogInputChannel, usageType.getUserDesiredValue(), status.code);
}

tAIMeasurement tAITerminalSubExpert::getMeasurement(tStatus2& status)
{
    if (status.code < 0) return {};
    // The bridge configuration is not named here and keeps its default. When the lookup fails the
    // channel is null and the status tells why.
    return {.kind = getMeasurementKind(),
            .channel = lookupDescriptor(physicalChannelName, status),
            .usageType = getUsageTypeIndex(status),
            .terminalConfiguration = getConfigurationIndex(status)};
}

u32 tAITerminalSubExpert::getConfigurationIndex(tStatus2& status)
{
    return findTerminalConfigurationIndex(terminalConfiguration.getCoercedValue(status), status.code);
}

const tAIChannelCaps* tAITerminalSubExpert::lookupDescriptor(const tWString& name, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    // Remembers the last hit, since one verification asks for the same name several times. The
    // name is compared each time, so a change of channel leads to a new search.
    if (lastFound && wideNameEquals(lastFound->name, name.str())) return lastFound;
    const tAIChannelCaps* const found = site->board->terminals->findInAnyList(name.str(), status.code);
    // A failed search leaves the last hit in place. Null comes back with a failed status, which
    // callers must test before they use the result.
    if (found)
        lastFound = found;
    else
        kSource.report(status, -200170, 308,
                       tReport().item(kDeviceItem, endpointDevice).item(kPhysicalChannelItem, name));
    return found;
}

// ----------------------------------------------------------------------------------------------- inputs

tAIInputCodes tAITerminalSubExpert::computeInputCodes(const tWString& name, tStatus2& status)
{
    tAIInputCodes codes;
    // With synchronous scanning the codes keep their defaults, and the name is not even looked up.
    if (status.code < 0 || (scanningProtocol && scanningProtocol->usesSynchronousScanning(status)))
        return codes;
    const tAIChannelCaps* const input = lookupDescriptor(name, status);
    const u32 configuration = getConfigurationIndex(status);
    // Must stand before the first use of input, which is null after a failed lookup.
    if (status.code < 0) return codes;

    codes.positive = input->positiveInput;
    codes.negative = getNegativeInput(*input, configuration);

    // Front ends without a scan list have a multiplexer instead.
    constexpr u32 kMuxInputs = 8, kFirstSharedInput = 276, kSharedInputs = 4;
    if (!site->getFrontEnd().hasScanList) {
        // Inputs 0 to 7 are their own multiplexer setting.
        if (codes.positive < kMuxInputs) codes.mux = codes.positive;
        // The subtraction is unsigned, so one comparison checks both ends: 278 gives 2, while 3
        // wraps round to a huge number and fails. An input in neither group leaves the multiplexer
        // code at its default.
        if (codes.positive - kFirstSharedInput < kSharedInputs)
            codes.mux = codes.positive - kFirstSharedInput;
    }
    // A named terminal replaces both inputs. The multiplexer code stays that of the physical
    // channel, because it was worked out before.
    if (const tNamedInput* const named =
            findTerminalNameEntry(terminalName.getCoercedValue(status), status)) {
        codes.positive = named->positiveInput;
        codes.negative = named->negativeInput;
    }
    return codes;
}

u32 tAITerminalSubExpert::getNegativeInput(const tAIChannelCaps& input, u32 configuration) const
{
    // A negative input that the descriptor fixes takes precedence over the terminal configuration.
    if (input.negativeInput != kChosenByConfiguration) return input.negativeInput;
    const tAIFrontEndCaps& frontEnd = site->getFrontEnd();
    const u32 alternate = input.alternateNegativeInput;
    switch (configuration) {
    case kReferencedSingleEnded: return kAIGround;
    case kNonReferencedSingleEnded:
        // An alternate input gives way to the ground if the board says that they are the same. If
        // the descriptor names no alternate, its marker value is returned as it is.
        return alternate != kChosenByConfiguration && site->board->terminals->groundIsAlternateInput
                   ? kAIGround
                   : alternate;
    case kDifferential:
    case kPseudoDifferential:
        // The negative input lies a fixed distance behind the positive one. Without a scan list
        // that distance is 8, so input 3 is paired with input 11.
        return input.positiveInput +
               (frontEnd.hasScanList ? frontEnd.layout->pairOffset : kPairOffsetWithoutLayout);
    default: return kGhostInput;
    }
}

const tNamedInput* tAITerminalSubExpert::findTerminalNameEntry(const tWString& name, tStatus2& status) const
{
    const std::span inputs = site->getFrontEnd().namedInputs;
    // Null has several meanings: no named inputs, a name that stands for the channel's own inputs,
    // or a failure. The status tells the last from the others, and computeInputCodes keeps the
    // channel's inputs in the first two.
    if (status.code < 0 || inputs.empty()) return nullptr;
    for (const tNamedInput& input : inputs) {
        if (!wideNameEquals(input.name, name.str())) continue;
        const bool isChannelsOwn =
            input.positiveInput == kChosenByConfiguration && input.negativeInput == kChosenByConfiguration;
        return isChannelsOwn ? nullptr : &input;
    }
    kSource.report(status, -50150, 606);
    return nullptr;
}

// -------------------------------------------------------------------------------------------- verification

void tAITerminalSubExpert::verify(tStatus2& status)
{
    if (status.code < 0) return;
    constexpr u32 kPseudoDifferentialFrontEnd = 2;
    // On this kind of front end a user's differential setting is coerced to pseudo-differential
    // instead of being refused. A value that the user did not set is left alone.
    if (terminalConfiguration.isSetByUser() && site->hasFrontEndKind(kPseudoDifferentialFrontEnd) &&
        terminalConfiguration.getUserDesiredValue() ==
            terminalConfigurationFromIndex(kDifferential, status.code))
        terminalConfiguration.setCoercedValue(
            terminalConfigurationFromIndex(kPseudoDifferential, status.code), status);
    if (!checkPhysicalChannelName(156, status)) return;

    // From now on a change goes through the committal strategy. What was set before takes effect here.
    if (!site->changeHandler) return;
    const tWString wanted = getWantedChannel(status);
    // Runs before the name is taken over, so a channel that lacks the terminal configuration does
    // not replace the current one.
    checkConfiguration(wanted, status);
    if (status.code < 0) return;
    physicalChannelName = wanted;
    // Installed after the wish has been adopted, so commit starts from a valid name. As this point
    // is reached with a change handler alone, changePhysicalChannel can use the handler without a
    // check.
    physicalChannel.committalStrategy = this;
}

bool tAITerminalSubExpert::checkPhysicalChannelName(u32 line, tStatus2& status) const
{
    // Boards that cannot commit ranges refuse a physical channel set by the user, both in verify
    // and in commit.
    if (!site->board->ai->commitsRanges && physicalChannel.isSetByUser())
        kSource.report(status, -200452, line, tReport().property(physicalChannel.id));
    return status.code >= 0;
}

// Another physical channel may not have the terminal configuration of the one before.
void tAITerminalSubExpert::checkConfiguration(const tWString& name, tStatus2& status)
{
    const tAIChannelCaps* const input = lookupDescriptor(name, status);
    const i32 wanted = terminalConfiguration.getUserDesiredValue();
    const u32 index = findTerminalConfigurationIndex(wanted, status.code);
    // The order of the tests matters: after a failed lookup input is null, and the status test
    // keeps it from being read. A channel with a fixed negative input passes, as the configuration
    // does not choose its inputs.
    if (status.code < 0 || input->negativeInput != kChosenByConfiguration ||
        input->terminalConfigurations->contains(index))
        return;
    std::vector<i32> allowed;
    for (const u32 offered : *input->terminalConfigurations)
        allowed.push_back(terminalConfigurationFromIndex(offered, status.code));
    reportNotAllowed(kSource, status, 320, terminalConfiguration.id, wanted, allowed);
}

bool tAITerminalSubExpert::hasSameTerminalConfiguration(tAITerminalSubExpert& other, tStatus2& status)
{
    return status.code >= 0 &&
           terminalConfiguration.getCoercedValue(status) ==
               other.terminalConfiguration.getCoercedValue(status) &&
           terminalName.getCoercedValue(status) == other.terminalName.getCoercedValue(status) &&
           physicalChannelName == other.physicalChannelName;
}

void tAITerminalSubExpert::checkTerminalName(bool isFirst, tWString& shared, tStatus2& status)
{
    if (status.code < 0) return;
    const tWString& name = terminalName.getCoercedValue(status);
    // The first channel fills in the shared name and the later ones are compared with it, so the
    // first must be checked before the others.
    if (isFirst)
        shared = name;
    else if (name != shared)
        kSource.report(status, -200573, 195,
                       tReport().value(terminalName.id, shared).value(terminalName.id, name));
}

// ------------------------------------------------------------------------------------------ another channel

u32 tAITerminalSubExpert::commit(nQVJUV200::tAttributeBase* attribute, tStatus2& status)
{
    if (status.code < 0) return 1;
    bool isChanged = false;
    allocating(status.code, [&] {
        if (!checkPhysicalChannelName(213, status)) return;
        if (site->task->isRunning(status))
            return kSource.report(status, -200557, 222, tReport().property(attribute->id));
        // Other attributes pass the checks above but change nothing, and the result is then 0
        // unless something failed.
        if (attribute != &physicalChannel) return;
        const tWString wanted = getWantedChannel(status);
        isChanged = changePhysicalChannel(wanted, status);
    });
    channel->addChannelNameToStatus(status);
    return isChanged || status.code < 0;
}

tWString tAITerminalSubExpert::getWantedChannel(tStatus2& status)
{
    // Without a wish from the user the current name comes back, which changePhysicalChannel
    // recognises as no change.
    if (!physicalChannel.isSetByUser()) return physicalChannelName;
    tWString device, channel;
    nQVSOLVCF100::parseFullyQualifiedPhysicalChannel(physicalChannel.getUserDesiredValue(), device, channel,
                                                     status);
    // The channel may change but not the device. A name without a device is accepted. After a
    // mismatch the channel is still returned, so callers have to look at the status.
    if (status.code >= 0 && !device.empty() && device != endpointDevice)
        kSource.report(status, -200170, 454,
                       tReport()
                           .item(kPhysicalChannelItem, device.str() + u"/" + channel.str())
                           .item(kDeviceItem, endpointDevice));
    return channel;
}

bool tAITerminalSubExpert::changePhysicalChannel(const tWString& name, tStatus2& status)
{
    // The same name again is no change, so the handler is not called and commit returns 0.
    if (status.code < 0 || name == physicalChannelName) return false;
    checkConfiguration(name, status);
    // The codes are computed for the new name while the old one is still in force, which is why
    // the name is passed as an argument.
    const tAIInputCodes inputs = computeInputCodes(name, status);
    if (!site->isAlternateDevice && status.code >= 0)
        site->changeHandler->handleTerminalChange(channel->getName(), inputs, status);
    if (status.code < 0) return false;
    // Reached when the checks and the handler have succeeded, so a failed change keeps the old
    // channel. For an alternate device the name changes without a call to the handler.
    physicalChannelName = name;
    return true;
}
}
