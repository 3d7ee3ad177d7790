/*
 * Keeps the analog input channels of a task and turns them into a scan list, with the settings of
 * the front end and the converter. Channels come and go one at a time; prepareScanning then orders
 * them and gives the accessories' protocols to scanningMaster, on which buildScanList relies
 * afterwards. The finished entries stay in scanList, where groupSize says how many channels each
 * stands for. Through them a new range or terminal reaches the device by a control operation. An
 * empty scanList means that the next build will pick up the change. Flags of single channels are
 * fetched from the device when their attributes are read.
 */
#include "source/qvtarvx/ai/tAIDigitizerSubExpert.h"

#include "includes/qvhavr/toInteger.h"
#include "source/qvtarvr/tParameterBlockValidateHelper.h"
#include "source/qvtarvx/ai/tAIScanlist.h"
#include "source/qvtarvx/tReport.h"
#include "source/qvtarvx/tRouteExpert.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ai/tAIDigitizerSubExpert"};

// Accessories are driven over the board's connector or over the backplane.
struct tAccessoryPins {
    const char16_t *advance, *synchronisation;
};
// The index of a row is the mode under which the constructor registers its pins with
// scanningMaster, so the order of the rows matters.
constexpr tAccessoryPins kAccessoryPins[] = {{u"AIHoldComplete", u"PFI7"},
                                             {u"_vormPxiTrig0", u"_vormPxiTrig1"}};

const tWString& physicalNameOf(const tAIChannelExpert& channel)
{
    return channel.terminal.getPhysicalChannelName();
}

// Two channels that want different things of what they share.
template <class Describe> void reportChannelConflict(tStatus2& status, u32 line, tAIChannelExpert& first,
                                                     tAIChannelExpert& second, Describe&& describe)
{
    // The callback runs once for each channel and adds the disputed value right after that
    // channel's name, so both halves of the message have the same form.
    tReport report;
    report.header(kChannelConflictHeader).item(kChannelItem, first.getName());
    describe(report, first);
    report.newLine().item(kChannelItem, second.getName());
    describe(report, second);
    kSource.report(status, -200128, line, report);
}
}

// Each flag group pairs an attribute with the names of the flagged channels and one with their
// combined flags, followed by the control code that fetches them and the place given in an error
// report.
tAIDigitizerSubExpert::tAIDigitizerSubExpert(const tAIChannelSite& newSite, const IholqObjectEZPtr& device,
                                             tTARVAttributeMap& attributes, tStatus2& status)
    : site(newSite),
      flagGroups{{tAttribute<std::vector<tWString>>(10727), tAttribute<u32>(10726), 420, 1567},
                 {tAttribute<std::vector<tWString>>(10903), tAttribute<u32>(10902), 421, 1604},
                 {tAttribute<std::vector<tWString>>(10905), tAttribute<u32>(10904), 422, 1641}}
{
    // The site is passed on to the channels, and the flag attributes below also point back here.
    // The object must therefore keep its address for as long as any of them is in use.
    site.changeHandler = this;
    site.isAlternateDevice = device.getU32Property(kHolqIsAlternateDevice, status);
    const tGUID guid = device.getObjectGUID(status);

    scanningMaster.initialize(guid, status);
    scanningMaster.setAccessoryAdvanceOutputTerminalAttribute(nQVBEVA100::kAccessoryAdvanceExport, status);
    scanningMaster.setAccessoryAdvancePulsePolarityAttribute(nQVBEVA100::kAccessoryAdvancePolarity, status);
    for (u32 mode = 0; mode < std::size(kAccessoryPins); ++mode) {
        scanningMaster.setAdvancePinName(mode, kAccessoryPins[mode].advance, status);
        scanningMaster.setSyncPinName(mode, kAccessoryPins[mode].synchronisation, status);
        // Track and hold shares the pin of the synchronisation in both modes.
        scanningMaster.setTrackAndHoldPinName(mode, kAccessoryPins[mode].synchronisation, status);
    }

    const tAIClasses& classes = *site.board->ai->classes;
    setUpSettings(
        {site.task, guid, {2, 0}},
        {{frontEnd, "AIScanningFrontEnd", classes.scanningFrontEnd}, {converter, "AI_ADC", classes.adc}},
        status);
    for (tFlagGroup& group : flagGroups) {
        addAttributes(attributes, status, group.names, group.any);
        // The values are not known in advance: with this object as their strategy, reading one of
        // the attributes leads to retrieve.
        group.names.retrievalStrategy = group.any.retrievalStrategy = this;
    }
}

// ------------------------------------------------------------------------------------------------ channels

tAIChannelExpert*
tAIDigitizerSubExpert::createChannelExpert(const tWString& name,
                                           const nQVJUV200::tPhysicalChannelConfiguration& configuration,
                                           iChannelExpert* parent, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    // Without a scan list a physical channel can be in the task only once, so a second use is
    // refused under the names of both channels. With a scan list the same input may be scanned
    // repeatedly.
    if (!site.getFrontEnd().hasScanList) {
        const tWString& input = configuration.getPhysicalChannelNameVtrRef().front();
        const auto other = std::ranges::find_if(
            channels, [&](const auto& known) { return physicalNameOf(*known) == input; });
        if (other != channels.end()) {
            kSource.report(status, -200072, 705,
                           tReport()
                               .item(kChannelItem, (*other)->getName())
                               .item(kNewChannelItem, name)
                               .item(kNamedPhysicalChannelItem, input)
                               .item(kDeviceItem, configuration.getComponentGUIDRef()));
            return nullptr;
        }
    }

    auto channel = std::make_unique<tAIChannelExpert>();
    // Taken before the new channel is added, so it is null for the very first one.
    tAIChannelExpert* const first = channels.empty() ? nullptr : channels.front().get();
    // Done while the channel still belongs to this method alone: if it fails, the channel is
    // destroyed and the list stays as it was.
    channel->initializeAnalogInput(site, name, configuration, parent, first, status);
    if (status.code < 0) return nullptr;
    channels.push_back(std::move(channel));
    scanList.clear(); // its entries no longer stand for the channels
    // channels owns the expert. The pointer stays good while the vector grows or is reordered,
    // because only the owning pointers move, and it ends with removeChannelExpert.
    tAIChannelExpert* const created = channels.back().get();
    if (parent) parent->setChildChannelExpert(created, status);
    return created;
}

// Returns the end of channels for an unknown name; callers have to test for that before they use
// the result.
tAIDigitizerSubExpert::tChannels::iterator tAIDigitizerSubExpert::findChannel(const tWString& name)
{
    return std::ranges::find_if(channels, [&](const auto& channel) { return channel->getName() == name; });
}

// An unknown name is ignored without an error. The trigger source is reset as well, since it may
// have been computed from the channel that is gone.
void tAIDigitizerSubExpert::removeChannelExpert(const tWString& name)
{
    const auto found = findChannel(name);
    if (found == channels.end()) return;
    channels.erase(found);
    scanList.clear();
    triggerSource = {};
}

void tAIDigitizerSubExpert::prepareScanning(tStatus2& status)
{
    if (status.code < 0) return;
    tScanningProtocols protocols;
    // One place for each channel, null where a channel has no synchronous protocol, so that the
    // places match those of the channels.
    for (const auto& channel : channels) protocols.push_back(channel->getSynchronousScanningProtocol());
    const bool isSynchronous = std::ranges::any_of(protocols, [](auto* protocol) { return protocol; });
    const bool hasScanList = site.getFrontEnd().hasScanList;
    // An empty list is how timeSynchronousScanning later recognises that no accessory scans in
    // step.
    if (hasScanList && !isSynchronous) protocols.clear();
    if (hasScanList && isSynchronous) {
        // order[place] is the present index of the channel that is to come at that place: 2, 0, 1
        // puts the third channel first. It has to name each channel exactly once, because the
        // channels are moved out of the old vector into one that starts with null pointers.
        const std::vector<std::size_t> order = orderForSynchronousScanning(protocols, status);
        std::vector<std::unique_ptr<tAIChannelExpert>> ordered(channels.size());
        for (std::size_t place = 0; place < order.size(); ++place) {
            // Must be read before the next statement, which leaves a null pointer at this index.
            protocols[place] = channels[order[place]]->getSynchronousScanningProtocol();
            ordered[place] = std::move(channels[order[place]]);
        }
        channels = std::move(ordered);
    }
    scanningMaster.setScanningProtocolPtrVtr(protocols, status);
    // The sort is stable, so channels on the same input keep the order in which they were created.
    if (site.getFrontEnd().sortsChannels)
        std::ranges::stable_sort(
            channels, [](const auto& a, const auto& b) { return physicalNameOf(*a) < physicalNameOf(*b); });
}

// ----------------------------------------------------------------------------------------------- scan list

tAIScan tAIDigitizerSubExpert::buildScanList(const tAIScanListRequest& request, tStatus2& status)
{
    tAIScan scan;
    if (status.code < 0) return scan;
    // The old entries go before anything can fail. From here on scanList is either empty or the
    // complete result of this build.
    scanList.clear();
    // This is the plain number of channels; addScanEntries may add one for a reference.
    scan.request.channelCount = static_cast<u32>(channels.size());
    timeSynchronousScanning(scan.request, status);
    checkTriggerSources(request.triggerSources, status);
    // Sets groupSize, which the request and addScanEntries both need.
    limitScanList(status);
    scan.request.groupSize = groupSize;
    addScanEntries(request, scan, status);
    // Has to follow addScanEntries, which finds out whether a filter caps the conversion rate.
    setFrontEndTiming(scan.request, status);
    frontEnd.commit(status);
    converter.commit(status);
    // Also covers a failed commit: without a list, findScanEntry cannot offer entries that the
    // device never took.
    if (status.code < 0) scanList.clear();
    return scan;
}

// Fits the speeds of the board and of its accessories to each other. The slowest part decides in
// each case.
void tAIDigitizerSubExpert::timeSynchronousScanning(tScanRequest& scan, tStatus2& status)
{
    const auto& protocols = scanningMaster.getScanningProtocolPtrVtr();
    if (!site.getFrontEnd().hasScanList || protocols.empty()) return;
    scan.synchronousScanning = 1;
    // The longest scan time among the accessories becomes the least convert period. Null places
    // belong to channels without a protocol.
    for (auto* protocol : protocols)
        if (protocol)
            scan.minimumConvertPeriod = std::max(scan.minimumConvertPeriod, protocol->getScanTime(status));
    const tAITimingCaps& timing = *site.board->ai->timing;
    const u32 ticks =
        channels.size() > 1 ? timing.minimumMultiChannelConvertPeriod : timing.minimumConvertPeriod;
    // From ticks to seconds: 80 ticks of a timebase of 20 MHz are 4 microseconds. If the
    // accessories need just 3, the board is the slower side and they are told to take 4.
    const double shortest = ticks / site.board->timebase->frequency;
    if (shortest > scan.minimumConvertPeriod)
        for (auto* protocol : protocols)
            if (protocol) protocol->setScanTime(shortest, status);

    // Overhead and first delay are the maxima over the channels, not sums, since one scan has to
    // satisfy them all.
    for (const auto& channel : channels) {
        auto* const trackHold = channel->getTrackHoldProtocol();
        if (!trackHold) continue;
        scan.overhead = std::max(scan.overhead, trackHold->getScanOverhead(status));
        scan.firstConvertDelay = std::max(scan.firstConvertDelay, trackHold->getFirstConversionDelay(status));
    }
    constexpr u32 kTrackAndHold = 3;
    // The plain value 1 set above gives way to this code as soon as one channel needs extra time.
    if (scan.overhead > 0 || scan.firstConvertDelay > 0) scan.synchronousScanning = kTrackAndHold;
}

// The analog trigger looks at the signal behind the multiplexer: it sees its channel at the start of a scan,
// later only when there is no other.
void tAIDigitizerSubExpert::checkTriggerSources(const tAITimingExpert::tTriggerSources& sources,
                                                tStatus2& status) const
{
    if (status.code < 0 || channels.empty()) return;
    // Ends the check with one of two messages: a list of the names that would be valid, or the
    // number of channels where having several is the problem.
    const auto report = [&](tNameAttribute& source, i32 code, bool listsNames) {
        tReport report;
        report.attribute(source);
        if (listsNames) {
            std::vector<std::u16string> names;
            for (const auto& channel : channels) names.push_back(channel->getName().str());
            // The terminals of the board's trigger are listed along with the channels. Each char
            // is widened by itself, which is right for ASCII names only.
            if (const tAnalogTriggerCaps* const trigger = site.board->ai->trigger)
                for (const std::string_view terminal : trigger->terminals)
                    names.emplace_back(terminal.begin(), terminal.end());
            report.item(kValidNamesItem, names);
        } else {
            report.item(kScanSizeItem, static_cast<u32>(channels.size()));
        }
        kSource.report(status, code, 646, report);
    };
    for (tNameAttribute* source : {sources.start, sources.reference, sources.pause}) {
        // Dereferences source, which may be null, so the test for null below has to stay in front
        // of none_of.
        const auto isSource = [&](const auto& channel) {
            return channel->getName() == source->getCoercedValue(status);
        };
        if (source && std::ranges::none_of(channels, isSource)) return report(*source, -200265, true);
    }
    // The rules on the place of a channel come from the multiplexer; without a scan list any
    // channel of the task will do.
    if (!site.getFrontEnd().hasScanList) return;
    if (sources.start && sources.start->getCoercedValue(status) != channels.front()->getName())
        return report(*sources.start, -200131, true);
    // With a single channel the multiplexer never moves on, so reference and pause triggers can
    // watch it throughout.
    if (channels.size() < 2) return;
    if (sources.reference) return report(*sources.reference, -200264, false);
    if (sources.pause) report(*sources.pause, -200263, false);
}

// A list that is too long for the board can stand for groups of equal channels.
void tAIDigitizerSubExpert::limitScanList(tStatus2& status)
{
    // Reset before any return, so that the grouping of an earlier, longer list cannot survive.
    groupSize = 1;
    const tAIFrontEndCaps& frontEndCaps = site.getFrontEnd();
    const u32 channelCount = static_cast<u32>(channels.size());
    if (status.code < 0 || !frontEndCaps.hasScanList) return;
    const u32 maximum = frontEndCaps.layout->maximumScanListLength;
    if (channelCount <= maximum) return;
    // With a maximum of 512 entries, 1024 channels pass if they form groups of 2, as 1024 / 2 =
    // 512. With groups of 1 they are refused. The result is a divisor here and in addScanEntries,
    // so it must be at least 1.
    groupSize = findGroupSize(channels, status);
    if (channelCount / groupSize > maximum)
        kSource.report(status, -200168, 1352,
                       tReport().item(kEntryCountItem, channelCount).item(kMaximumEntryCountItem, maximum));
}

// Computes the entries in the order of the channels and replaces scanList only at the end, when no
// channel has failed.
void tAIDigitizerSubExpert::addScanEntries(const tAIScanListRequest& request, tAIScan& scan, tStatus2& status)
{
    if (status.code < 0) return;
    const auto& [start, reference, pause] = request.triggerSources;
    const auto isTriggerSource = [&](const tAIChannelExpert& channel) {
        return std::ranges::any_of(std::initializer_list<tNameAttribute*>{start, reference, pause},
                                   [&](tNameAttribute* source) {
                                       return source && source->getCoercedValue(status) == channel.getName();
                                   });
    };
    // One object goes through all channels in turn. What they leave in filterEnable and transfer
    // is read after the loop.
    tAITaskSettings shared{.channels = channels,
                           .channelCount = scan.request.channelCount,
                           .convertRate = request.sampleRate,
                           .skipsTimingMode = request.sampleTimingType == nQVBEVA100::kOnDemand,
                           .excitation = &tAIExcitationSubExpert::kNotChosen};
    nQVUJP100::tAIScanList entries;
    bool hasScanned = false, subtractsReference = false;
    for (u32 index = 0; index < channels.size(); ++index) {
        tAIChannelExpert& channel = *channels[index];
        const bool isTrigger = isTriggerSource(channel);
        // Every channel is computed, even one that gets no entry because its group has one
        // already: its checks, its trigger and its share in the common settings still count.
        auto entry = channel.computeFrontEndRecord(shared, isTrigger ? &triggerSource : nullptr, status);
        checkCoupling(channel, status);
        if (status.code < 0) return;
        if (isTrigger) scan.request.triggerSource = &triggerSource;
        // At least one channel must really be scanned; a list made of excluded channels alone is
        // refused below.
        if (!channel.isExcludedFromScan()) hasScanned = true;
        constexpr u32 kSubtractReference = 2;
        if (entry.autoZeroMode == kSubtractReference) subtractsReference = true;
        // Only the first channel of a group yields an entry. With 4 channels in groups of 2 these
        // are 0 and 2, and entry 2 is marked as the last because 2 + 2 = 4.
        if (index % groupSize) continue;
        entry.lastOfGroup = index + groupSize == channels.size();
        entries.push_back(std::move(entry));
    }
    if (!hasScanned) return kSource.report(status, -213705, 1012);
    // A front end with a negative autoZero has the reference scanned as one more channel, once for
    // the whole list: 8 channels then count as 9.
    if (subtractsReference && site.getFrontEnd().autoZero < 0) ++scan.request.channelCount;
    scan.request.isConvertRateCapped = shared.filterEnable;
    scan.transfer = shared.transfer;
    scanList = std::move(entries);
}

// Channels that share an input on a lab station share its coupling, too.
void tAIDigitizerSubExpert::checkCoupling(tAIChannelExpert& channel, tStatus2& status) const
{
    constexpr u32 kDirectOrAlternating = 3;
    if (status.code < 0 || !site.board->ai->isLabStation) return;
    const auto* const input = channel.terminal.lookupDescriptor(physicalNameOf(channel), status);
    // Other inputs leave no choice of coupling that could differ.
    if (!input || input->couplings != kDirectOrAlternating) return;
    // Looking at the first other channel is enough because this runs for each channel: with A, B
    // and C on one input, A is compared with B, B with A and C with A.
    const auto other = std::ranges::find_if(channels, [&](const auto& known) {
        return known.get() != &channel && physicalNameOf(*known) == physicalNameOf(channel);
    });
    if (other == channels.end() || channel.coupling.isSameCoupling((*other)->coupling, status)) return;
    reportChannelConflict(status, 780, **other, channel, [](tReport& report, tAIChannelExpert& described) {
        report.attribute(described.coupling.coupling);
    });
}

void tAIDigitizerSubExpert::setFrontEndTiming(tScanRequest& scan, tStatus2& status)
{
    if (status.code < 0) return;
    constexpr double kNanoseconds = 1e9;
    // Null when the board states no rate for filtered conversions; the period for several channels
    // is used then.
    const double* const filteredRate = site.getFrontEnd().filteredConversionRate;
    // In nanoseconds. A filtered rate of 750000 per second gives 1333.3, rounded up to 1334 below;
    // 80 ticks at 20 MHz give 4000.
    const double settling = scan.isConvertRateCapped && filteredRate
                                ? kNanoseconds / *filteredRate
                                : site.board->ai->timing->minimumMultiChannelConvertPeriod * kNanoseconds /
                                      site.board->timebase->frequency;
    // One mode holds for the whole task. It goes into the request and the front end, and back to
    // each channel so that all of them report the same.
    scan.adcTimingMode = findADCTimingModeCode(channels, status);
    frontEnd.settings.runtimeData.settleTime = ceilToU32(settling);
    frontEnd.settings.runtimeData.adcTimingMode = static_cast<i32>(scan.adcTimingMode);
    for (const auto& channel : channels) channel->setADCTimingModeCode(scan.adcTimingMode, status);
}

// Finds the shunt from the gain of the channels on the three shunt inputs. Other channels are
// passed over, and without any on these inputs nothing is routed.
void tAIDigitizerSubExpert::routeShuntTerminals(tRouteExpert& route, tStatus2& status)
{
    struct tShunt {
        double gain;
        const char16_t* terminal;
    };
    constexpr tShunt kShunts[] = {
        {10000.0, u"Ondrel2/ShuntA"}, {100.0, u"Ondrel2/ShuntB"}, {1.0, u"Ondrel2/NoShunt"}};
    constexpr const char16_t* kShuntInputs[] = {u"_dutNeg", u"_dutPos", u"_base"};

    tAIChannelExpert* reference = nullptr;
    for (const auto& channel : channels) {
        if (status.code < 0) return;
        if (std::ranges::find(kShuntInputs, physicalNameOf(*channel)) == std::end(kShuntInputs)) continue;
        const double gain = channel->factor.getCoercedValue(status);
        // There is one shunt for all, so the gains must agree. Comparing with the last accepted
        // channel is enough, as that one has already matched those before it.
        if (reference && reference->factor.getCoercedValue(status) != gain)
            return reportChannelConflict(
                status, 1235, *reference, *channel,
                [](tReport& report, tAIChannelExpert& described) { report.attribute(described.factor); });
        reference = channel.get();
        // An exact comparison: 100.0 selects ShuntB, while a gain of 50.0 matches no row and is an
        // error.
        const auto* const shunt = std::ranges::find(kShunts, gain, &tShunt::gain);
        if (shunt == std::end(kShunts)) return kSource.report(status, -50150, 1249);
        route.specifySingleRoute(shunt->terminal, u"Ondrel2/AnalyzerShunt", kPlainSignal, status);
    }
}

// ------------------------------------------------------------------------------------------ committed tasks

void tAIDigitizerSubExpert::handleRangeChange(const tWString& channel, const tScaledRange& range,
                                              tStatus2& status)
{
    u32 index = 0;
    // Without an entry there is nothing to send: either the channel is unknown, which has been
    // reported, or the next build will use the new range.
    if (auto* const entry = findScanEntry(channel, index, status)) {
        const auto& [low, high] = range;
        control(nQVUJR100::tAIScanningFrontEndSettings::kSetRange, status, index, low.mantissa, low.exponent,
                low.unit, high.mantissa, high.exponent, high.unit);
        // The entry follows only after the device has accepted the range, so that scanList keeps
        // describing what the device really uses.
        if (status.code >= 0) entry->range = range;
    }
}

// Works like handleRangeChange: the device first, then the entry.
void tAIDigitizerSubExpert::handleTerminalChange(const tWString& channel, const tAIInputCodes& inputs,
                                                 tStatus2& status)
{
    u32 index = 0;
    if (auto* const entry = findScanEntry(channel, index, status)) {
        control(nQVUJR100::tAIScanningFrontEndSettings::kSetInputs, status, index, inputs.positive,
                inputs.negative);
        if (status.code < 0) return;
        entry->positiveInput = static_cast<i32>(inputs.positive);
        entry->negativeInput = static_cast<i32>(inputs.negative);
    }
}

// An unknown channel gives null without an error, unlike in findScanEntry.
iAttribute* tAIDigitizerSubExpert::getChannelAttribute(i32 id, const tWString& channel, tStatus2& status)
{
    const auto found = findChannel(channel);
    return found == channels.end() ? nullptr : (*found)->queryChannelAttributePtr(id, status);
}

// Null without an error: there is no list now, and the next verification makes one with the new values.
nQVUJP100::tAIScanEntry* tAIDigitizerSubExpert::findScanEntry(const tWString& channel, u32& index,
                                                              tStatus2& status)
{
    if (status.code < 0) return nullptr;
    const auto found = findChannel(channel);
    // For an unknown name this equals the number of channels, so index means something only
    // together with a returned entry.
    index = static_cast<u32>(found - channels.begin());
    if (found == channels.end()) {
        kSource.report(status, -200486, 1413, tReport().item(kChannelItem, channel));
        return nullptr;
    }
    if (scanList.empty()) return nullptr;
    // Places in channels and in scanList agree only if each entry stands for one channel. In
    // groups of 2, entry 1 stands for channels 2 and 3, and a change for one would alter both.
    if (groupSize == 1 && index < scanList.size()) return &scanList[index];
    kSource.report(status, -50150, 1421); // the channel has no entry of its own
    return nullptr;
}

// Sends the values to the front end of the task. At least one is needed, since the sum over an
// empty pack does not compile.
template <class... Values> void tAIDigitizerSubExpert::control(u32 code, tStatus2& status, Values... values)
{
    // The block has exactly the size of the arguments, which are written in the order given. Their
    // types are deduced, so a different type at a call changes the layout that the device gets.
    nQVDOSK100::tFixedSizeControlParameterBlock in((sizeof(Values) + ...)), out(sizeof(u32));
    // The operation is sent only if all values have been written. The 4 bytes that come back are
    // not looked at.
    if (writeResults(&in, status, values...))
        site.task->control({frontEnd.getRuntimeID(), code}, &in, &out, status);
}

// -------------------------------------------------------------------------------------------- channel flags

void tAIDigitizerSubExpert::retrieve(nQVJUV200::tAttributeBase* attribute, tStatus2& status)
{
    if (status.code < 0) return;
    allocating(status.code, [&] {
        // Attributes are told apart by their address, not by their number. One that belongs to no
        // group is an error.
        for (tFlagGroup& group : flagGroups) {
            if (attribute == &group.any) return retrieveFlags(group, status);
            if (attribute == &group.names) return retrieveNames(group, status);
        }
        kSource.report(status, -50150, 1646);
    });
}

// Fetches one flag for each channel, publishes their combination, and keeps the names of the
// flagged channels for retrieveNames.
void tAIDigitizerSubExpert::retrieveFlags(tFlagGroup& group, tStatus2& status)
{
    constexpr u32 kAllFrontEnds = 420, kSpecialFrontEnd = 7;
    nQVDOSK100::tFixedSizeControlParameterBlock in(0), flags(static_cast<u32>(channels.size() * sizeof(u32)));
    // Code 420 is sent for any front end, the two others only where the site has one of kind 7.
    if (group.controlCode == kAllFrontEnds || site.hasFrontEndKind(kSpecialFrontEnd))
        site.task->control({frontEnd.getRuntimeID(), group.controlCode}, &in, &flags, status);
    u32 any = 0;
    group.flagged.clear();
    for (const auto& channel : channels) {
        // Each read takes the next value of the block, so there must be exactly one for each
        // channel, in their order. Flags of 0, 4 and 1 combine to 5 and name the second and the
        // third channel.
        const u32 flag = flags.readU32(status);
        any |= flag;
        if (flag) group.flagged.push_back(channel->getName());
    }
    group.any.setCoercedValue(any, status);
    // The names count only if the flags were read without an error.
    group.areNamesReady = status.code >= 0;
}

// The names belong to the last reading of the flags, so the flag attribute has to be read first.
// Each such reading is good for one reading of the names.
void tAIDigitizerSubExpert::retrieveNames(tFlagGroup& group, tStatus2& status)
{
    // Without a fresh reading the names are published as an empty list and error -201194 is
    // reported, so that old names do not pass for present ones.
    if (!group.areNamesReady) group.flagged.clear();
    group.names.setCoercedValue(group.flagged, status);
    if (!group.areNamesReady) kSource.report(status, -201194, group.line);
    // Uses up the reading: asking for the names again requires new flags.
    group.areNamesReady = false;
}
}
