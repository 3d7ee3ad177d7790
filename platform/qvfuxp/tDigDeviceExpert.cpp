/*
 * Builds and owns the objects that serve a digital task on one board, and leads them through each
 * compile. initialize must succeed first; createChannel then fills the channel list that the group
 * shares. compile clears away what no channel uses any more, settles the direction, and has the
 * builders make their settings. The finished task gets its terminals from the stream builder and
 * its control operations from the provider registry. Experts for other devices are linked as
 * parent and children but are not owned.
 */
#include "platform/qvfuxp/tDigDeviceExpert.h"

#include "platform/qvfuxp/newObject.h"

#include <algorithm>

namespace nQVFUX100 {
namespace {
class tControlProviders final : public iDigControlProviderExpert {
public:
    QV_OBJECT(tControlProviders, iDigControlProviderExpert)
    void addProvider(iControlProviderExpert* provider, u32, u32, tStatus2& status) override
    {
        // A second registration is ignored and the provider keeps its first place; otherwise its
        // operations would be added twice.
        if (status.code < 0 || std::ranges::count(providers, provider)) return;
        allocating(status.code, [&] { providers.push_back(provider); });
    }
    void clear(tStatus2& status) override
    {
        if (status.code >= 0) providers.clear();
    }
    void addCommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status) override
    {
        for (iControlProviderExpert* provider : providers) provider->addCommitControlOperations(to, status);
    }
    void addStartControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status) override
    {
        for (iControlProviderExpert* provider : providers) provider->addStartControlOperations(to, status);
    }
    void addStopControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status) override
    {
        // Walks backwards so that what was started last is stopped first.
        for (auto at = providers.rbegin(); at != providers.rend(); ++at)
            (*at)->addStopControlOperations(to, status);
    }
    void addUncommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status) override
    {
        for (auto at = providers.rbegin(); at != providers.rend(); ++at)
            (*at)->addUncommitControlOperations(to, status);
    }

private:
    // Borrowed pointers; the registry never deletes a provider.
    std::vector<iControlProviderExpert*> providers;
};
}

// Users go before what they use: the channels and builders hold pointers to the registry, the
// group, the tree or the capabilities. After an initialize that stopped early the remaining
// pointers are null, which delete accepts.
tDigDeviceExpert::~tDigDeviceExpert()
{
    for (tDigChannelExpert* channel : channels) delete channel;
    delete streamBuilder;
    delete immediateBuilder;
    delete controlProviders;
    delete channelGroup;
    delete lineTree;
    delete capabilities;
}

// The first of six virtual factories, through which a derived expert can supply its own types. The
// caller owns the result and checks it for null before use.
tDigDeviceCapabilities* tDigDeviceExpert::_createDeviceCapabilities(tStatus2& status)
{
    return newObject<tDigDeviceCapabilities>(status);
}
tImmedDigSettingsBuilder* tDigDeviceExpert::_createImmedDigSettingsBuilder(tStatus2& status)
{
    return newObject<tImmedDigSettingsBuilder>(status);
}
iDigStreamBuilder* tDigDeviceExpert::_createStreamBuilder(tStatus2& status)
{
    return newObject<tImmedDigStreamBuilder>(status);
}
// Unlike the other factories, which initialize calls, this one runs for each new channel.
tDigChannelExpert* tDigDeviceExpert::_createChannelExpert(tStatus2& status)
{
    return newObject<tDigChannelExpert>(status);
}
tLineTree* tDigDeviceExpert::_createLineTree(tStatus2& status)
{
    return newObject<tLineTree>(status);
}
tChannelGroup* tDigDeviceExpert::_createChannelGroup(tStatus2& status)
{
    return newObject<tChannelGroup>(status);
}

// The order follows the pointers: each object receives those made before it, so no step can move
// ahead of what it is given. The stream builder comes last, so while it is null startCompile knows
// that the set is incomplete.
void tDigDeviceExpert::initialize(iTaskFacade* newTask, IholqObjectEZPtr device, tStatus2& status)
{
    if (status.code < 0) return;
    task = newTask;
    if ((capabilities = _createDeviceCapabilities(status))) capabilities->initialize(device, status);
    if (status.code < 0) return;
    if ((lineTree = _createLineTree(status))) lineTree->initialize(capabilities, status);
    if (status.code < 0) return;
    if ((channelGroup = _createChannelGroup(status)))
        channelGroup->initialize(capabilities, &channels, lineTree, status);
    controlProviders = newObject<tControlProviders>(status);
    if (status.code < 0) return;
    if ((immediateBuilder = _createImmedDigSettingsBuilder(status)))
        immediateBuilder->initialize(task, controlProviders, capabilities, lineTree, channelGroup, status);
    if (status.code < 0) return;
    if ((streamBuilder = _createStreamBuilder(status)))
        streamBuilder->initialize(task, controlProviders, capabilities, lineTree, channelGroup, status);
}

// Has to be called before createChannel, since channels made earlier have no parent channel and do
// not get one later.
void tDigDeviceExpert::setParentExpert(iDeviceExpert* newParent, tStatus2& status)
{
    if (status.code >= 0) parent = newParent;
}

// The children are kept only to pass analyzeTiming on.
void tDigDeviceExpert::addChildExpert(iDeviceExpert* newChild, tStatus2& status)
{
    if (status.code >= 0) allocating(status.code, [&] { children.push_back(newChild); });
}

// Creates the channel on the parent device first, because the new channel needs it as its parent.
// The result stays owned by this expert; callers give it back through disableChannel.
iChannelExpert* tDigDeviceExpert::createChannel(const tWString& name,
                                                const tPhysicalChannelConfigurationItr& at, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    iChannelExpert* parentChannel = nullptr;
    if (parent) {
        parentChannel = parent->createChannel(name, at.getParentPhysicalChannelConfigurationItr(), status);
        // Nothing has been made on this level yet, so there is nothing to undo.
        if (status.code < 0) return nullptr;
    }
    tDigChannelExpert* const channel = _createChannelExpert(status);
    if (channel) {
        channel->initialize(task, capabilities, parentChannel, lineTree, name,
                            at.getPhysicalChannelConfigurationRef(), this, nullptr, status);
        if (status.code >= 0) allocating(status.code, [&] { channels.push_back(channel); });
    }
    if (status.code >= 0) return channel;
    // Undoes a half-made channel. The nodes leave the tree before the delete, since the destructor
    // does not remove them. Scratch statuses are used because the caller's has already failed: its
    // error has to survive, and disableChannel does nothing on a failed status.
    if (channel) dropped([&](tStatus2& scratch) { channel->removeNodesFromLineTree(scratch); });
    delete channel;
    if (parent) dropped([&](tStatus2& scratch) { parent->disableChannel(name, scratch); });
    return nullptr;
}

// The counterpart of createChannel, from this level up to the parent. An unknown name is no error,
// and then the parent is not asked either.
void tDigDeviceExpert::disableChannel(const tWString& name, tStatus2& status)
{
    if (status.code < 0) return;
    const auto found =
        std::ranges::find_if(channels, [&](auto* channel) { return channel->getName() == name; });
    if (found == channels.end()) return;
    (*found)->removeNodesFromLineTree(status);
    // Safe for the tree only after the nodes have been removed above. The erase then drops the
    // dangling pointer from the list the group shares.
    delete *found;
    channels.erase(found);
    if (parent) parent->disableChannel(name, status);
}

void tDigDeviceExpert::analyzeTiming(tStatus2& status)
{
    for (iDeviceExpert* child : children) child->analyzeTiming(status);
}

// Clears away what belonged to channels that were disabled since the last compile.
void tDigDeviceExpert::startCompile(tStatus2& status)
{
    if (status.code >= 0 && !streamBuilder) status.code = -50004; // a failed initialisation
    if (status.code < 0) return;
    compileStarted = 1;
    std::vector<tSubdeviceNode*> unused;
    lineTree->getUnusedSubdevices(unused, status);
    // Both builders let go of a subdevice while its node still exists; the tree removes the nodes
    // only afterwards.
    for (tSubdeviceNode* subdevice : unused) {
        immediateBuilder->removeSubdevice(subdevice, status);
        streamBuilder->removeSubdevice(subdevice, status);
    }
    lineTree->removeUnusedSubdevices(status);
    // Without this, providers of an earlier compile would stay in the list.
    controlProviders->clear(status);
}

// The group goes first because the builders depend on its direction. The attributes are marked
// verified last, once the settings have been built from them.
void tDigDeviceExpert::compile(tStatus2& status)
{
    startCompile(status);
    if (status.code < 0) return;
    allocating(status.code, [&] {
        channelGroup->compile(status);
        immediateBuilder->compile(status);
        streamBuilder->buildSettings(status);
        channelGroup->setCoercedAndMarkVerified(status);
    });
}

// Answers null without an error for other types. The terminals and control operations are complete
// only after a successful compile.
tObject* tDigDeviceExpert::queryExpertInterface(const tClass& type, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    if (type == iTerminalProviderExpert::staticGetClass(status.code)) return streamBuilder;
    if (type == iControlProviderExpert::staticGetClass(status.code)) return controlProviders;
    return nullptr;
}
}
