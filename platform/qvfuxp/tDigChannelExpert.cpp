/*
 * Turns a physical channel name into lines of the shared line tree and keeps the channel's
 * attributes, among them whether its lines are released or driven. A channel adds its nodes in
 * initialize and takes them out in removeNodesFromLineTree, which has to run before the channel is
 * deleted while the tree lives on. Attribute and interface queries look in the channel first and
 * then go along the chain of parent or child experts. The group works on the device expert's own
 * channel list: its compile settles one direction for all, and setCoercedAndMarkVerified comes
 * after that.
 */
#include "platform/qvfuxp/tDigChannelExpert.h"

#include "platform/qvfawp/tImmedDigSup.h"
#include "platform/qvfuxp/newObject.h"
#include "platform/qvkwalp/reportKeys.h"
#include "platform/qvvoskp/iControlParameterBlock.h"

#include <algorithm>

namespace nQVFUX100 {
namespace {
// A failure to add the item goes to a scratch status, so the code is still reported, if need be
// without its item.
void reportItem(tStatus2& status, i32 code, u32 key, const nQVKWAL100::tReportValue& value)
{
    nQVKWAL100::tStatus2Description description;
    dropped([&](tStatus2& scratch) { description.addReportItem(key, value, scratch); });
    status.setCodeWithDescription(code, &description, "qvfuxp", "tDigChannelExpert", 0);
}
}

// Frees the line infos only. Their nodes stay in the tree, which is right when the tree itself is
// about to go; otherwise removeNodesFromLineTree comes first.
tDigChannelExpert::~tDigChannelExpert()
{
    for (tDigLineInfo* info : lineInfos) delete info;
}

void tDigChannelExpert::initialize(iTaskFacade* newTask, tDigDeviceCapabilities* newCapabilities,
                                   iChannelExpert* parent, tLineTree* newLineTree, const tWString& newName,
                                   const tPhysicalChannelConfiguration& configuration, iDeviceExpert*,
                                   tTristateHelper*, tStatus2& status)
{
    if (status.code < 0) return;
    task = newTask;
    capabilities = newCapabilities;
    parentExpert = parent;
    lineTree = newLineTree;
    for (iAttribute* attribute :
         {static_cast<iAttribute*>(&channelType), static_cast<iAttribute*>(&attribute6288),
          static_cast<iAttribute*>(&tristate)})
        attribute->owner = task;
    allocating(status.code, [&] {
        name = newName;
        for (const tWString& physicalChannel : configuration.getPhysicalChannelNameVtrRef())
            addLines(physicalChannel, status);
        attribute6288.setDefaultValue(1, status);
        // The attribute now points into this very object, one reason why channels cannot be
        // copied.
        tristate.committalStrategy = &tristateCommittal;
        _setTristateDefaultAndRange(&tristate, status);
    });
}

// One name may stand for a whole port, so it can add several nodes. If a line fails, the earlier
// ones stay in lineInfos, and createChannel takes them out again through removeNodesFromLineTree.
void tDigChannelExpert::addLines(const tWString& physicalChannel, tStatus2& status)
{
    std::vector<tDigLine> lines;
    capabilities->expandPhysicalChannel(physicalChannel, lines, status);
    // The lookup sets no error for an unknown name; the empty list is the only sign, and it
    // becomes an error here.
    if (lines.empty()) reportItem(status, -200170, nQVKWAL100::kPhysicalChannelItem, physicalChannel.str());
    for (const tDigLine& line : lines) {
        // Room is made before the node and the info exist. The push_back below then cannot throw,
        // which would leak the info and leave a node in the tree that no channel knows.
        lineInfos.reserve(lineInfos.size() + 1);
        tLineNode* const node = lineTree->addLine(line, status);
        if (!node) return;
        tDigLineInfo* const info = _createDigLineInfo(status);
        // Without an info nobody would remember the node, so it is taken out at once.
        if (!info) return lineTree->removeLine(node);
        info->lineNode = node;
        lineInfos.push_back(info);
    }
}

auto tDigChannelExpert::_createDigLineInfo(tStatus2& status) -> tDigLineInfo*
{
    return newObject<tDigLineInfo>(status);
}

void tDigChannelExpert::_setTristateDefaultAndRange(tAttribute<u32>* attribute, tStatus2& status)
{
    // With 0 as default the lines are driven. It equals the first value of committed, so an
    // untouched channel sends no control operation.
    attribute->setDefaultValue(0, status);
}

void tDigChannelExpert::setCoercedAndMarkVerified(tStatus2& status)
{
    channelType.markVerified(status);
    attribute6288.markVerified(status);
    tristate.markVerified(status);
}

void tDigChannelExpert::removeNodesFromLineTree(tStatus2&)
{
    // The node goes first because the info holds the only pointer to it here. Clearing the list
    // makes a second call, or the destructor afterwards, do nothing.
    for (tDigLineInfo* info : lineInfos) {
        lineTree->removeLine(info->lineNode);
        delete info;
    }
    lineInfos.clear();
}

// Settles the direction once. As soon as the type is input or output, directionOpen becomes 0 and
// later changes of the attribute no longer count. For any other type the answer is 0 and the next
// call asks again. On a failed status the last known direction is returned.
u32 tDigChannelExpert::getChannelType(tStatus2& status)
{
    if (status.code >= 0 && directionDerivable && directionOpen) {
        const i32 type = channelType.getCoercedValue(status);
        directionOpen = type != nQVBEVA100::kDigitalInputChannel && type != nQVBEVA100::kDigitalOutputChannel;
        direction = type == nQVBEVA100::kDigitalOutputChannel;
    }
    return direction;
}

u32 tDigChannelExpert::getTristatedLines(const tSubdeviceNode& subdevice)
{
    const u32 isReleased = dropped([&](tStatus2& scratch) { return tristate.getCoercedValue(scratch); });
    u32 lines = 0;
    for (const tDigLineInfo* info : lineInfos)
        if (isReleased && info->lineNode->getSubdevice() == &subdevice)
            lines |= 1u << info->lineNode->getLineNumber();
    return lines;
}

// Answers 1 when a new value was taken over and 0 when nothing changed or something failed. An
// input channel sends nothing but still notes the value.
u32 tDigChannelExpert::tTristateCommittal::commit(tAttributeBase*, tStatus2& status)
{
    if (status.code < 0) return 0;
    const u32 value = channel.tristate.getCoercedValue(status);
    if (value == committed) return 0;
    if (channel.getChannelType(status) == 1) {
        using nQVFAW110::tImmedDigSup;
        const u32 code = value ? tImmedDigSup::kReleaseLines : tImmedDigSup::kDriveLines;
        for (const tSubdeviceNode* subdevice : channel.lineTree->getSubdevices()) {
            u32 lines = 0;
            for (const tDigLineInfo* info : channel.lineInfos)
                if (info->lineNode->getSubdevice() == subdevice)
                    lines |= 1u << info->lineNode->getLineNumber();
            if (!lines) continue;
            u8 bytes[4] = {};
            nQVDOSK100::tFixedSizeControlParameterBlock block(bytes, sizeof bytes);
            block.writeU32(lines, status);
            channel.task->control({subdevice->immediatePrimitiveID, code}, &block, nullptr, status);
        }
    }
    // committed keeps its old value after a failure, so the next commit tries again.
    if (status.code < 0) return 0;
    committed = value;
    return 1;
}

iAttribute* tDigChannelExpert::getAttributePtr(i32 id, const tWString&, tStatus2& status)
{
    return getAttributePtr(id, status);
}

// Null means that the id is not one of the three attributes, or that the status had already
// failed. No error is set for an unknown id.
iAttribute* tDigChannelExpert::getAttributePtr(i32 id, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    if (id == channelType.id) return &channelType;
    if (id == attribute6288.id) return &attribute6288;
    if (id == tristate.id) return &tristate;
    return nullptr;
}

iAttribute* tDigChannelExpert::queryChannelAttributePtr(i32 id, const tWString&, tStatus2& status)
{
    return queryChannelAttributePtr(id, status);
}

iAttribute* tDigChannelExpert::queryChannelAttributePtr(i32 id, tStatus2& status)
{
    // The qualified name turns off the virtual call, so an override in a derived class is not
    // consulted and the search goes on to the parent.
    iAttribute* const own = tDigChannelExpert::getAttributePtr(id, status); // boards offer more there
    return own || !parentExpert ? own : parentExpert->queryChannelAttributePtr(id, status);
}

// Knows two interfaces. Null for any other type is what makes the chain methods below go on to the
// parent or the child.
tObject* tDigChannelExpert::queryInterface(const tClass& type, tStatus2& status)
{
    if (type == iInputProviderExpert::staticGetClass(status.code))
        return static_cast<iInputProviderExpert*>(this);
    if (type == iOutputProviderExpert::staticGetClass(status.code))
        return static_cast<iOutputProviderExpert*>(this);
    return nullptr;
}

tObject* tDigChannelExpert::queryChannelExpertInterfaceChainToParent(const tClass& type, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    tObject* const own = queryInterface(type, status);
    return own || !parentExpert ? own : parentExpert->queryChannelExpertInterfaceChainToParent(type, status);
}

// Mirror of the walk to the parent. It ends at the first expert that has the interface or at one
// without a child.
tObject* tDigChannelExpert::queryChannelExpertInterfaceChainToChild(const tClass& type, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    tObject* const own = queryInterface(type, status);
    return own || !child ? own : child->queryChannelExpertInterfaceChainToChild(type, status);
}

void tDigChannelExpert::exportChannelAttributes(iObjectWriter& writer, tStatus2& status)
{
    channelType.exportUserDesiredValue(writer, status);
    attribute6288.exportUserDesiredValue(writer, status);
    tristate.exportUserDesiredValue(writer, status);
    // The parent writes into the same writer, after this channel's own three attributes.
    if (parentExpert) parentExpert->exportChannelAttributes(writer, status);
}

void tChannelGroup::initialize(tDigDeviceCapabilities* newCapabilities,
                               std::vector<tDigChannelExpert*>* newChannels, tLineTree* newLineTree,
                               tStatus2& status)
{
    if (status.code < 0) return;
    capabilities = newCapabilities;
    channels = newChannels;
    lineTree = newLineTree;
}

// Channels compile before they are asked for a direction, because the first clear answer stays
// fixed. The first channel then sets the measure: output, output, input gives direction 1 and an
// error for the third. An empty group counts as input.
void tChannelGroup::compile(tStatus2& status)
{
    if (status.code < 0) return;
    for (tDigChannelExpert* channel : *channels) channel->compile(status);
    direction = channels->empty() ? 0 : channels->front()->getChannelType(status);
    for (tDigChannelExpert* channel : *channels)
        if (channel->getChannelType(status) != direction)
            reportItem(status, -200106, nQVKWAL100::kAttributeItem,
                       nQVKWAL100::tPropertyIDReportable{nQVBEVA100::kChannelType});
}

void tChannelGroup::setCoercedAndMarkVerified(tStatus2& status)
{
    for (tDigChannelExpert* channel : *channels) channel->setCoercedAndMarkVerified(status);
}

void tChannelGroup::setInputStreamID(u32 id, tStatus2& status)
{
    for (tDigChannelExpert* channel : *channels) channel->setInputPrimitiveID(id, status);
}

void tChannelGroup::setOutputStreamID(u32 id, tStatus2& status)
{
    for (tDigChannelExpert* channel : *channels) channel->setOutputPrimitiveID(id, status);
}

// Channels are joined by OR: masks 1 and 4 on one subdevice give 5.
u32 tChannelGroup::getTristatedLines(const tSubdeviceNode& subdevice) const
{
    u32 lines = 0;
    for (tDigChannelExpert* channel : *channels) lines |= channel->getTristatedLines(subdevice);
    return lines;
}
}
