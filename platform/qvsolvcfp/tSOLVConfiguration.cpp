/*
 * Answers questions about devices from two sources: the store holds products and accessory
 * connections, and a list in this process holds the names. Channels come from a supplier class
 * that is created by name, and a successful answer is cached for each board. Port expansion, usage
 * filters and the two channel mappings all read that cache. A configuration owns its device part
 * and the cache in it, so pointers and references obtained from them end with finalize.
 */
#include "platform/qvsolvcfp/tSOLVConfiguration.h"

#include "platform/qvvoskp/brokerObjects.h"

#include <algorithm>

namespace nQVSOLVCF100 {
namespace {
constexpr i32 kUnknownProduct = -209852;
constexpr i32 kUnknownDevice = -50300;
constexpr char kSupplierClass[] = "nQVUJX100::tTARVPhysicalChannelSupplier";
constexpr char kMapperClass[] = "nQVUJX100::tChildAccessoriesPhysicalChannelMapper";

// The store has no texts, so the names live here.
struct tDeviceName {
    tGUID device;
    tWString name;
};
// One list for the whole process, shared by all configurations. As a local static it is built on
// first use, so it can also be filled while other static objects are being constructed.
std::vector<tDeviceName>& deviceNames()
{
    static std::vector<tDeviceName> names;
    return names;
}

template <class T> void assign(T& target, const T& value, tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { target = value; });
}

// Made anew for each question. Empty, without an error, when no module brings such a class.
template <class T> nQVDOSK100::tBrokerObject<T> createHelper(const char* className, tStatus2& status)
{
    // The lookup reports into its own code, so an absent class does not touch the caller's status.
    // Once the class is known, createObject works on the real status, and a class of the wrong
    // type is then an error.
    i32 unknown = 0;
    tClass::forName(className, unknown);
    return unknown < 0 ? nullptr : nQVDOSK100::createObject<T>(className, status);
}
}

// -------------------------------------------------------------------------------------- tPhysicalChannelInfo

void tPhysicalChannelInfo::setName(const tWString& value, tStatus2& status)
{
    assign(name, value, status);
}
void tPhysicalChannelInfo::setSupportedTerminalConfigurationTypes(const std::vector<i32>& value,
                                                                  tStatus2& status)
{
    assign(terminalConfigurations, value, status);
}
void tPhysicalChannelInfo::setExpert(const std::string& className, tStatus2& status)
{
    assign(expert, className, status);
}
void tPhysicalChannelInfo::setUsageTypes(const std::vector<i32>& value, tStatus2& status)
{
    assign(usageTypes, value, status);
}
void tPhysicalChannelInfo::setExpansionList(const std::vector<tWString>& value, tStatus2& status)
{
    assign(expansionList, value, status);
}
void tPhysicalChannelInfo::setAliases(const std::vector<tWString>& value, tStatus2& status)
{
    assign(aliases, value, status);
}

// -------------------------------------------------------------------------------------- tDeviceConfiguration

u32 tDeviceConfiguration::getProductNumber(const tGUID& device, tStatus2& status)
{
    if (status.code < 0) return 0;
    // The search has its own status, so a device that is not found gives kUnknownProduct, whatever
    // code the search itself produced.
    tStatus2 search;
    const IholqObjectEZPtr member = configuration.getStorage().findObject(device, search);
    if (!member) status.code = kUnknownProduct;
    return member.getU32Property(kHolqProductID, status);
}

tWString tDeviceConfiguration::getDeviceIdentifier(const tGUID& device, tStatus2& status)
{
    if (status.code < 0) return {};
    const auto found = std::ranges::find(deviceNames(), device, &tDeviceName::device);
    if (found != deviceNames().end()) return found->name;
    status.code = kUnknownDevice;
    return {};
}

tGUID tDeviceConfiguration::getDeviceGuidByDeviceIdentifier(const tWString& name, tStatus2& status)
{
    if (status.code < 0) return {};
    // Names are not forced to be unique. If two devices share one, the entry that was added first
    // wins, and setting a device's name again moves its entry to the end.
    const auto found = std::ranges::find(deviceNames(), name, &tDeviceName::name);
    if (found != deviceNames().end()) return found->device;
    status.code = kUnknownDevice;
    return {};
}

void tDeviceConfiguration::getConnectedAccessoriesForDevice(const tGUID& board,
                                                            std::vector<tGUID>& accessories,
                                                            std::vector<tGUID>& connections, tStatus2& status)
{
    // Both lists are emptied before the status matters, so a failing call does not leave entries
    // from an earlier one.
    accessories.clear();
    connections.clear();
    for (const IholqObjectEZPtr& member : configuration.getStorage().getChildren(kHolqMembers, status)) {
        const IholqObjectEZPtr end = member.getProperty(kHolqConnectedBoard, status);
        // Members of all sorts are walked here. One without a connected board is no connection and
        // is passed over, as is a connection to another board.
        if (!end || end.getObjectGUID(status) != board) continue;
        const tGUID accessory = member.getProperty(kHolqConnectedAccessory, status).getObjectGUID(status);
        allocating(status.code, [&] {
            accessories.push_back(accessory);
            connections.push_back(member.getObjectGUID(status));
        });
    }
}

const std::vector<tPhysicalChannelInfo>& tDeviceConfiguration::getPhysicalChannels(const tGUID& board,
                                                                                   tStatus2& status)
{
    // The function returns a reference, so its empty answer needs an object that outlives the
    // call.
    static const std::vector<tPhysicalChannelInfo> kNone;
    if (status.code < 0) return kNone;
    // The supplier is not asked again once a board has an entry, even an empty one. Later changes
    // to the board's channels therefore stay unseen until a new configuration is opened.
    const auto known = std::ranges::find(knownChannels, board, &tBoardChannels::board);
    if (known != knownChannels.end()) return known->channels;

    // The supplier fills a local list, so a failure halfway caches nothing and the next call
    // starts afresh.
    std::vector<tPhysicalChannelInfo> channels;
    const auto supplier = createHelper<iPhysicalChannelSupplier>(kSupplierClass, status);
    if (!supplier) return kNone;
    supplier->supplyPhysicalChannels(board, channels, configuration, status);
    if (status.code < 0) return kNone;
    if (!allocating(status.code, [&] { knownChannels.push_back({board, std::move(channels)}); }))
        return kNone;
    // The entry just added is the last one. Adding at the end of a deque leaves references to its
    // elements valid, so lists handed out earlier for other boards still hold.
    return knownChannels.back().channels;
}

const tPhysicalChannelInfo* tDeviceConfiguration::findChannel(const tGUID& board, const tWString& name,
                                                              tStatus2& status)
{
    // Matches the whole name or any alias, and the first hit in the supplier's order wins. The
    // result points into the cache. After an error the list is empty, so the answer is null.
    for (const tPhysicalChannelInfo& channel : getPhysicalChannels(board, status))
        if (channel.name == name || std::ranges::count(channel.aliases, name)) return &channel;
    return nullptr;
}

u32 tDeviceConfiguration::getNumLinesInPort(const tGUID& board, const tWString& channel, tStatus2& status)
{
    if (status.code < 0) return 0;
    const tPhysicalChannelInfo* port = findChannel(board, channel, status);
    // A port with 8 lines in its expansion list gives 8. A single line has an empty list and
    // counts as 1, and so does a channel that is not found.
    return port && !port->expansionList.empty() ? static_cast<u32>(port->expansionList.size()) : 1;
}

void tDeviceConfiguration::expandPortPhysicalChannel(const tGUID& board, const tWString& channel,
                                                     std::vector<tWString>& lines, tStatus2& status)
{
    lines.clear();
    const tPhysicalChannelInfo* port = findChannel(board, channel, status);
    if (!port) return;
    allocating(status.code, [&] {
        lines = port->expansionList;
        // A line stands for itself, under its main name even when the caller asked by alias.
        if (lines.empty()) lines.push_back(port->name);
    });
}

void tDeviceConfiguration::getFilteredDevicePhysicalChannelsFromUsageType(const tGUID& board,
                                                                          const std::vector<i32>& usageTypes,
                                                                          std::vector<tWString>& names,
                                                                          tStatus2& status)
{
    names.clear();
    // A device without a name sets an error here. getPhysicalChannels then returns an empty list,
    // so no name with a missing device part is built.
    const tWString device = getDeviceIdentifier(board, status);
    for (const tPhysicalChannelInfo& channel : getPhysicalChannels(board, status)) {
        // One shared value is enough. Values are compared whole, not bit by bit, so 1200010420
        // matches only a channel that lists exactly 1200010420; an empty request matches nothing.
        if (std::ranges::find_first_of(channel.usageTypes, usageTypes) == channel.usageTypes.end()) continue;
        // "Dev1" and "port0/line3" give "Dev1/port0/line3", the form that
        // parseFullyQualifiedPhysicalChannel takes apart.
        allocating(status.code, [&] { names.emplace_back(device.str() + u"/" + channel.name.str()); });
    }
}

void tDeviceConfiguration::getDeviceChain(const tGUID& board, const tWString& name,
                                          std::vector<tPhysicalChannelMapping>& list, tStatus2& status)
{
    list.clear();
    const tPhysicalChannelInfo* channel = findChannel(board, name, status);
    // Passes one name, so a port remains a single entry here, where getComponentList passes its
    // lines.
    if (channel) mapChannel(board, *channel, {channel->name}, list, status);
}

void tDeviceConfiguration::getComponentList(const tGUID& board, const tWString& name,
                                            std::vector<tPhysicalChannelMapping>& list, tStatus2& status)
{
    list.clear();
    std::vector<tWString> lines;
    expandPortPhysicalChannel(board, name, lines, status);
    const tPhysicalChannelInfo* channel = findChannel(board, name, status);
    if (channel) mapChannel(board, *channel, std::move(lines), list, status);
}

void tDeviceConfiguration::mapChannel(const tGUID& board, const tPhysicalChannelInfo& channel,
                                      std::vector<tWString> names, std::vector<tPhysicalChannelMapping>& list,
                                      tStatus2& status)
{
    // A port is served by the expert of its lines.
    const tPhysicalChannelInfo* served = &channel;
    // A port has no expert of its own, so its first line is looked up on the same board and lends
    // its expert. The names in the mapping are still those the caller passed.
    if (channel.expert.empty() && !channel.expansionList.empty())
        served = findChannel(board, channel.expansionList.front(), status);
    // Reached when a port lists a first line that the board does not have. The list stays empty.
    if (!served) return;
    allocating(status.code, [&] {
        const tPhysicalChannelMapping own{board, std::move(names), served->expert};
        const auto mapper = createHelper<iParentPhysicalChannelMapper>(kMapperClass, status);
        // With a mapper, the result is left to it, starting from the board's own mapping. When
        // there is none, that mapping is the whole answer.
        if (mapper)
            mapper->mapPhysicalChannel(configuration, own, list, status);
        else
            list.push_back(own);
    });
}

void parseFullyQualifiedPhysicalChannel(const tWString& name, tWString& device, tWString& channel,
                                        tStatus2& status)
{
    if (status.code < 0) return;
    allocating(status.code, [&] {
        // Works on a copy, so device or channel may be the same object as name. One leading slash
        // is dropped: "/Dev1/PFI0" gives "Dev1" and "PFI0".
        const std::u16string text = name.str().substr(name.str().starts_with(u'/') ? 1 : 0);
        // Only the first slash splits, so later ones stay in the channel. The text is not checked
        // against known devices: "port0/line3" alone gives device "port0" and channel "line3".
        const std::size_t slash = text.find(u'/');
        const bool hasDevice = slash != std::u16string::npos;
        device = hasDevice ? text.substr(0, slash) : std::u16string();
        channel = hasDevice ? text.substr(slash + 1) : text;
    });
}

// ---------------------------------------------------------------------------------------- tSOLVConfiguration

tSOLVConfiguration* tSOLVConfiguration::initialize(const std::u16string&, u32, tStatus2& status)
{
    return initialize2({}, status);
}

tSOLVConfiguration* tSOLVConfiguration::initialize(const IholqObjectEZPtr& configuration, tStatus2& status)
{
    return initialize2(configuration, status);
}

tSOLVConfiguration* tSOLVConfiguration::initialize2(const IholqObjectEZPtr&, tStatus2& status)
{
    tSOLVConfiguration* opened = nullptr;
    // The argument is not read; each configuration works on the store that getHolqStore provides.
    // Without a store the result is null, so callers must test it before use.
    const IholqObjectEZPtr store = IholqObjectEZPtr(nSimulation::getHolqStore()).getStorage(status);
    if (store) allocating(status.code, [&] { opened = new tSOLVConfiguration(store); });
    return opened;
}

void tSOLVConfiguration::finalize(tStatus2&)
{
    // Valid because the private constructor is called only by initialize2, with new. The status is
    // ignored, so cleanup also runs after an error. The object must not be used afterwards.
    delete this;
}

tDeviceConfiguration* tSOLVConfiguration::getDeviceConfiguration()
{
    return &devices;
}

IholqObjectEZPtr tSOLVConfiguration::getStorage()
{
    return storage;
}

u32 tSOLVConfiguration::getCapabilityByCLSID(const IholqObjectEZPtr& device, const tGUID& classID,
                                             IholqObjectEZPtr& capability, tStatus2& status)
{
    // Cleared first, so a capability left from an earlier call cannot pass for a match.
    capability = {};
    for (const IholqObjectEZPtr& candidate : device.getChildren(kHolqCapabilities, status))
        if (candidate.isOfClass(classID, status)) capability = candidate;
    return capability ? 1 : 0;
}
}

void nSimulation::setDeviceName(const tGUID& device, const tWString& name)
{
    auto& names = nQVSOLVCF100::deviceNames();
    // Removing the old entry first keeps at most one name for each device. An empty name stops
    // after this step, and the device is then unknown to getDeviceIdentifier.
    std::erase_if(names, [&](const auto& entry) { return entry.device == device; });
    if (!name.empty()) names.push_back({device, name});
}
