/*
 * Creates the channels of a task together with the experts that serve them, finds channels by name
 * and collects attributes. `createChannels` splits the user's list. For each name, `createChannel`
 * looks up the chain of devices, gets an expert for each device from `provideExpert` and has the
 * outermost one make the channel. After an error, `discardChannels` removes what the call has
 * made, and the experts as well when no channel is left. Attributes can be asked for only after
 * the first channel, which brings the board's expert with it.
 */
#include "platform/qvbevfp/tTask.h"

#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvkwalp/reportKeys.h"

#include <algorithm>

namespace nQVTEQ100 {
using namespace nQVJUV200;
using nQVSOLVCF100::tSOLVConfiguration;

namespace {
constexpr i32 kUnknownChannel = -200170;
constexpr i32 kUsedTwice = -200371;
constexpr i32 kAttributeNotHeld = -200452;
constexpr i32 kNotSupported = -50256;

nQVKWAL100::tStatus2Description describe(u32 key, const nQVKWAL100::tReportValue& value)
{
    nQVKWAL100::tStatus2Description description;
    dropped([&](tStatus2& scratch) { description.addReportItem(key, value, scratch); });
    return description;
}

void report(i32 code, u32 key, const nQVKWAL100::tReportValue& value, tStatus2& status)
{
    const nQVKWAL100::tStatus2Description description = describe(key, value);
    status.setCodeWithDescription(code, &description, "qvbevfp", "tTask", 0);
}

void reportChannel(i32 code, const tWString& name, tStatus2& status)
{
    report(code, nQVKWAL100::kPhysicalChannelItem, name.str(), status);
}

// For errors of libraries that do not know what the user has asked for.
void namePhysicalChannel(const tWString& name, tStatus2& status)
{
    // A description that is already there stays, so the name closest to the error wins over the
    // whole list.
    if (status.getDescription()) return;
    i32 memory = 0;
    // A failed allocation goes to a code of its own, so it cannot replace the error that is being
    // described.
    allocating(memory,
               [&] { status.setDescription(describe(nQVKWAL100::kPhysicalChannelItem, name.str())); });
}

void addAttribute(iAttribute* attribute, i32 id, std::vector<iAttribute*>& to, tStatus2& status)
{
    if (status.code < 0) return;
    // Null without an error means that nobody holds the attribute. It becomes -200452, with the id
    // in the report.
    if (attribute)
        allocating(status.code, [&] { to.push_back(attribute); });
    else
        report(kAttributeNotHeld, nQVKWAL100::kAttributeItem, nQVKWAL100::tPropertyIDReportable{id}, status);
}

// What a digital line is used for is known only to the task. The others have one use.
bool isUsedAs(i32 channelType, iChannelExpert& channel, tStatus2& status)
{
    using namespace nQVBEVA100;
    auto* const type =
        castToAttribute<tAttribute<i32>>(channel.queryChannelAttributePtr(kChannelType, status));
    // A channel without this attribute is accepted for every type.
    if (!type) return true;
    // Once a type is set, the channel passes only if it is the wanted one.
    if (type->getState() != kNothingSet) return type->getCoercedValue(status) == channelType;
    // With nothing set, the wanted type becomes the default, and only the two digital types pass.
    type->setDefaultValue(channelType, status);
    return channelType == kDigitalInputChannel || channelType == kDigitalOutputChannel;
}

// Ends a configuration with `finalize` instead of `delete`. The `unique_ptr` calls it on each way
// out of `createChannels`, but not for a null pointer.
struct tFinalizer {
    void operator()(tSOLVConfiguration* configuration) const
    {
        dropped([&](tStatus2& scratch) { configuration->finalize(scratch); });
    }
};
}

// --- channels

// All of them or none.
void tTask::createChannels(const tWString& physicalChannels, i32 channelType, std::vector<tWString>& created,
                           tStatus2& status)
{
    created.clear();
    if (status.code < 0) return;
    if (running) status.code = kNotSupported;
    std::vector<tWString> names;
    nQVWOLT100::parseColonSyntaxStringToVectorW(physicalChannels, names, status);
    const std::unique_ptr<tSOLVConfiguration, tFinalizer> configuration(
        tSOLVConfiguration::initialize(IholqObjectEZPtr(), status));
    // Taken before anything is made, so it separates the channels of this call from the earlier
    // ones.
    const std::size_t firstChannel = channels.size();
    allocating(status.code, [&] {
        for (const tWString& name : names) {
            // Also keeps `configuration` from being used when an earlier step has failed.
            if (status.code < 0) return;
            createChannel(name, channelType, *configuration, status);
            if (status.code < 0) namePhysicalChannel(name, status);
        }
    });
    if (status.code < 0) {
        namePhysicalChannel(physicalChannels, status); // a list that nobody can read
        // With two channels there before, `firstChannel` is 2. If the third new name belongs to no
        // device, the new channels at 2 and 3 go, and the first two stay.
        return discardChannels(firstChannel);
    }
    // The earlier verification did not include the new channels.
    verified = false;
    // Handed over only on success; after an error `created` stays empty.
    created = std::move(names);
}

void tTask::createChannel(const tWString& name, i32 channelType, tSOLVConfiguration& configuration,
                          tStatus2& status)
{
    tWString deviceName, channelName;
    nQVSOLVCF100::parseFullyQualifiedPhysicalChannel(name, deviceName, channelName, status);
    auto& known = *configuration.getDeviceConfiguration();
    const tGUID board = known.getDeviceGuidByDeviceIdentifier(deviceName, status);
    const tWString boardName = known.getDeviceIdentifier(board, status);
    std::vector<tChannelMapping> mappings; // the board, then what stands between it and the user
    known.getDeviceChain(board, channelName, mappings, status);
    if (status.code < 0) return;
    // A chain may come back empty without an error, and `mappings.front()` below needs an entry.
    if (mappings.empty()) return reportChannel(kUnknownChannel, name, status);
    if (findChannel(name)) return reportChannel(kUsedTwice, name, status);
    // One expert of one board serves the whole task.
    if (!devices.empty() &&
        (devices.front().guid != board || devices.front().expertClass != mappings.front().expertClassName))
        return reportChannel(kNotSupported, name, status);

    iDeviceExpert* expert = nullptr;
    const auto chain = std::make_shared<tPhysicalChannelConfigurationItr::tChain>();
    // Goes from the board outwards, each expert being the parent of the next. After the loop
    // `expert` is the outermost one. If a later device fails, the experts made so far stay in
    // `devices` for other channels, or go with the last channel.
    for (const tChannelMapping& mapping : mappings) {
        // `chain->empty()` is true only for the first link, the board.
        chain->emplace_back(mapping.channelNames, chain->empty(), boardName, mapping.device);
        expert = provideExpert(mapping, expert, configuration.getStorage(), status);
        if (!expert) return;
    }
    // A deque leaves its elements in place when it grows at the end, so pointers to earlier
    // channels stay valid.
    tTaskChannel& channel = channels.emplace_back(name); // the place is there before the expert is
    // The index names the last link of the chain: 1 for a board with one accessory.
    iChannelExpert* const made = expert->createChannel(name, {chain, chain->size() - 1}, status);
    // No channel counts as an error even if the expert reports none.
    if (!made) status.code = mergeStatusCode(status.code, -50004);
    if (status.code < 0) return channels.pop_back();
    // Set before the type is checked: if the check refuses the channel, `discardChannels` can
    // reach its expert through `disable`.
    channel.setExpert(expert, made);
    if (!isUsedAs(channelType, *made, status)) reportChannel(kUnknownChannel, name, status);
}

// The expert of a device in this task, made for the first channel that passes the device.
iDeviceExpert* tTask::provideExpert(const tChannelMapping& mapping, iDeviceExpert* parent,
                                    const IholqObjectEZPtr& store, tStatus2& status)
{
    for (const tDevice& device : devices)
        if (device.guid == mapping.device && device.expertClass == mapping.expertClassName)
            return device.expert.get();
    tDevice device{mapping.device, mapping.expertClassName,
                   nQVDOSK100::createObject<iDeviceExpert>(mapping.expertClassName.c_str(), status)};
    iDeviceExpert* const expert = device.expert.get();
    if (!expert) return nullptr;
    // Makes room before parent and child are connected, so `push_back` needs no new memory once
    // they know each other.
    devices.reserve(devices.size() + 1);
    if (parent) expert->setParentExpert(parent, status); // `initialize` asks it about the board
    expert->initialize(this, store.findObject(mapping.device, status), status);
    if (parent) parent->addChildExpert(expert, status);
    if (status.code < 0) return nullptr;
    devices.push_back(std::move(device));
    return expert;
}

void tTask::discardChannels(std::size_t first)
{
    // Newest first. `disable` has to come before `pop_back`, because destroying a channel object
    // does not delete its experts.
    for (; channels.size() > first; channels.pop_back()) channels.back().disable();
    if (channels.empty()) destroyExperts(); // a board without channels would refuse every verification
}

// Those of a chain end with the board's.
void tTask::destroyExperts()
{
    while (!devices.empty()) devices.pop_back();
}

// --- channels by name

tTaskChannel* tTask::findChannel(const tWString& name)
{
    const auto found = std::ranges::find(channels, name, &tTaskChannel::getName);
    return found == channels.end() ? nullptr : &*found;
}

iChannelExpert* tTask::getChannel(const tWString& name, tStatus2& status)
{
    // Gives the task's own channel and not the expert behind it, so the scale names can be asked
    // for here, too.
    return status.code < 0 ? nullptr : findChannel(name);
}

u32 tTask::hasChannel(const tWString& name, tStatus2& status)
{
    return getChannel(name, status) ? 1 : 0;
}

tWString tTask::getChannelName(u32 index) const
{
    return index < channels.size() ? channels[index].getName() : tWString();
}

// Channels that other channels need exist with reference subtraction only, which no board has.
void tTask::createChannel(const tLocalChannelSpecification&, const tWString&, tStatus2& status)
{
    status.code = mergeStatusCode(status.code, kNotSupported);
}
void tTask::addUser(const tWString&, const tWString&, tStatus2& status)
{
    status.code = mergeStatusCode(status.code, kNotSupported);
}
void tTask::dropUser(const tWString&, const tWString&, tStatus2& status)
{
    status.code = mergeStatusCode(status.code, kNotSupported);
}

// --- attributes

// Only with the first channel there is somebody who holds them.
void tTask::requireChannels(tStatus2& status) const
{
    constexpr i32 kNoChannels = -213705;
    if (status.code >= 0 && channels.empty()) status.code = kNoChannels;
}

void tTask::getTimingAttributes(i32 id, std::vector<iAttribute*>& out, tStatus2& status)
{
    out.clear();
    requireChannels(status);
    // Null when the board lacks this interface; `addAttribute` then reports the attribute as not
    // held.
    auto* const timing = getBoardInterface<iTimingExpert>(status);
    iAttribute* const attribute = timing ? timing->getAttribute(id, status) : nullptr;
    addAttribute(attribute, id, out, status);
}

void tTask::getChannelAttributes(i32 id, const std::vector<tWString>& names, std::vector<iAttribute*>& out,
                                 std::vector<iAttributeTransaction*>& transactions, tStatus2& status)
{
    out.clear();
    transactions.clear();
    requireChannels(status);
    const auto addChannel = [&](tTaskChannel& channel) {
        addAttribute(channel.queryChannelAttributePtr(id, status), id, out, status);
        iAttributeTransaction* const transaction = channel.getTransaction();
        // A channel without transactions adds none, so the same position in both lists need not
        // mean the same channel.
        if (transaction) allocating(status.code, [&] { transactions.push_back(transaction); });
    };
    // No names stands for all channels, in the order of their creation. Otherwise the order of the
    // names counts, and a name given twice adds its attribute twice.
    if (names.empty())
        for (tTaskChannel& channel : channels) addChannel(channel);
    for (const tWString& name : names) {
        // The first error ends the search; what was found before stays in the lists.
        if (status.code < 0) return;
        if (tTaskChannel* const channel = findChannel(name))
            addChannel(*channel);
        else
            reportChannel(kUnknownChannel, name, status);
    }
}

iAttribute* tTask::getDeviceAttribute(i32 id, tStatus2& status)
{
    requireChannels(status);
    // Without a channel `devices` may be empty, and `front` needs an element.
    if (status.code < 0) return nullptr;
    // The list is only there so that `addAttribute` can check for null and report it as it does
    // elsewhere.
    std::vector<iAttribute*> found;
    addAttribute(devices.front().expert->queryDeviceAttributePtr(id, status), id, found, status);
    return found.empty() ? nullptr : found.front();
}
}
