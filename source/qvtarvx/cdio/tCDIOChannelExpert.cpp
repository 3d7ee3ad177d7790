/*
 * Keeps the transfer attributes of a digital channel and the attributes of its lines, and finds,
 * defaults, verifies and exports them. The two visitors carry most of this work: visitTransfer
 * pairs an attribute with its place in a tCDIOTransferChoices, and visitLines pairs a line's
 * attribute with its default. The device node serves as such a set of choices, so initialize has
 * to find it before the transfer attributes are walked. Later the values merged into that node
 * come back to the channel through setCoercedAndMarkVerified.
 */
#include "source/qvtarvx/cdio/tCDIOChannelExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "platform/qvfuxp/newObject.h"
#include "source/qvtarvx/cdio/tCDIODeviceCapabilities.h"

namespace nQVUJX100 {
using namespace nQVFUX100;
using nQVBRQ100::strictCast;
using nQVJUV200::kSetByUser, nQVJUV200::kNothingSet;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/cdio/tCDIOChannelExpert"};
constexpr u32 kInput = 0, kOutput = 1;

// queryChannelAttributePtr answers null for these four unless busKind is kBusUSB, while
// getAttributePtr finds them on any bus.
bool isForUSB(i32 attributeID)
{
    return attributeID == 10896 || attributeID == 10897 || attributeID == 12290 || attributeID == 12291;
}
}

// The node is passed only because the other overload wants choices; the lambda drops them.
// deviceNode must not be null here.
void tCDIOChannelExpert::visitTransfer(auto&& visit)
{
    const auto visitAttribute = [&](auto& attribute, auto&) { visit(attribute); };
    for (const u32 each : {kInput, kOutput}) visitTransfer(each, *deviceNode, visitAttribute);
}

void tCDIOChannelExpert::visitLines(auto&& visit)
{
    for (tDigLineInfo* info : lineInfos) {
        // The cast holds because _createDigLineInfo makes each line info a tCDIOLineInfo; a change
        // there has to keep that type.
        tCDIOLineAttributes& line = static_cast<tCDIOLineInfo*>(info)->attributes;
        visit(line.attribute8662, 0u);
        visit(line.attribute8663, 0.0);
        visit(line.attribute11990, 0u);
        visit(line.attribute11988, tWString());
        visit(line.attribute11989, 0.0);
        visit(line.attribute12030, 0u);
    }
}

auto tCDIOChannelExpert::_createDigLineInfo(tStatus2& status) -> tDigLineInfo*
{
    return newObject<tCDIOLineInfo>(status);
}

void tCDIOChannelExpert::initialize(iTaskFacade* newTask, tDigDeviceCapabilities* newCapabilities,
                                    iChannelExpert* parent, tLineTree* newLineTree, const tWString& newName,
                                    const nQVJUV200::tPhysicalChannelConfiguration& configuration,
                                    nQVJUV200::iDeviceExpert* device, tTristateHelper* helper,
                                    tStatus2& status)
{
    tDigChannelExpert::initialize(newTask, newCapabilities, parent, newLineTree, newName, configuration,
                                  device, helper, status);
    if (status.code < 0) return;
    deviceNode = strictCast<tCDIODeviceNode>(&lineTree->getDeviceNodeRef(), status.code);
    const auto* const board = strictCast<tCDIODeviceCapabilities>(capabilities, status.code);
    if (!board) return;
    visitTransfer([&](auto& attribute) { attribute.owner = task; });
    visitLines([&](auto& attribute, const auto& defaultValue) {
        attribute.owner = task;
        attribute.setDefaultValue(defaultValue, status);
    });
    // Comes after the plain defaults of visitLines, which would otherwise overwrite what is set
    // for this board.
    applyCDIOChannelDefaults(board->getRecord(status), this, status);
    busKind = board->getBusKind();
}

void tCDIOChannelExpert::takeOverTransfer(tCDIOChannelExpert& first, tStatus2& status)
{
    // Carries the values from one expert to the other, since visitTransfer walks the attributes of
    // one object at a time. Only values are copied, not whether the user set them, so they arrive
    // as defaults and the new channel makes no request of its own.
    tCDIOTransferChoices choices;
    for (const u32 each : {kInput, kOutput}) {
        first.visitTransfer(each, choices, [](const auto& attribute, auto& choice) {
            choice.value = attribute.getUserDesiredValue();
        });
        visitTransfer(each, choices, [&](auto& attribute, const auto& choice) {
            attribute.setDefaultValue(choice.value, status);
        });
    }
}

void tCDIOChannelExpert::compile(tStatus2& status)
{
    tDigChannelExpert::compile(status);
    if (status.code < 0) return;
    // The node gets a pointer, not a copy: it sees later changes to the attributes, and the line
    // info has to outlive its use of them. A node of another type leaves an error in status, and
    // the loop goes on.
    for (tDigLineInfo* info : lineInfos)
        if (auto* const node = strictCast<tCDIOLineNode>(info->lineNode, status.code))
            node->attributes = &static_cast<tCDIOLineInfo*>(info)->attributes;
}

void tCDIOChannelExpert::setCoercedAndMarkVerified(tStatus2& status)
{
    tDigChannelExpert::setCoercedAndMarkVerified(status);
    // The node must hold the merged choices by now, which is why the device expert compiles the
    // channel group first. Line attributes are only marked verified, as no merging changes them.
    const auto takeOver = [&](auto& attribute, const auto& choice) {
        attribute.setCoercedValue(choice.value, status);
        attribute.markVerified(status);
    };
    for (const u32 each : {kInput, kOutput}) visitTransfer(each, *deviceNode, takeOver);
    visitLines([&](auto& attribute, const auto&) { attribute.markVerified(status); });
}

iAttribute* tCDIOChannelExpert::findTransferAttribute(u32 ofDirection, i32 id)
{
    iAttribute* found = nullptr;
    const auto compare = [&](iAttribute& attribute, auto&) {
        if (attribute.id == id) found = &attribute;
    };
    // Before initialize has set deviceNode nothing is found, and callers fall back to the base
    // class.
    if (deviceNode) visitTransfer(ofDirection, *deviceNode, compare);
    return found;
}

// While the task has not said what the channel is for, the direction stays open.
void tCDIOChannelExpert::deriveDirection(tStatus2& status)
{
    if (!directionDerivable || !directionOpen || channelType.getState() == kNothingSet) return;
    getChannelType(status);
    // The second look at directionOpen matters: getChannelType may settle the direction on the
    // way. Only if it succeeds and the direction is still open is that an error. Clearing the flag
    // afterwards, even on failure, keeps later queries from coming here again.
    if (status.code >= 0 && directionOpen) kSource.report(status, -223752, 110);
    directionOpen = 0;
}

iAttribute* tCDIOChannelExpert::queryChannelAttributePtr(i32 id, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    if (isForUSB(id)) return busKind == kBusUSB ? getAttributePtr(id, status) : nullptr;
    deriveDirection(status);
    iAttribute* found = nullptr;
    // With an open direction both sets are searched, input first. Once the direction is input, the
    // id of outputTransferMechanism is no longer found here and goes to the base class.
    for (const u32 each : {kInput, kOutput})
        if (!found && (directionOpen || direction == each)) found = findTransferAttribute(each, id);
    return found ? found : tDigChannelExpert::queryChannelAttributePtr(id, status);
}

iAttribute* tCDIOChannelExpert::getAttributePtr(i32 id, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    for (const u32 each : {kInput, kOutput})
        if (iAttribute* const found = findTransferAttribute(each, id)) return found;
    return tDigChannelExpert::getAttributePtr(id, status);
}

// The lines of a clocked output are read through the task's second stream, not through the channel.
tObject* tCDIOChannelExpert::queryChannelExpertInterfaceChainToChild(const tClass& type, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    // streamKind is set when the device expert compiles, so the answer for the same channel can
    // change from null to an expert or back after a new compile.
    const bool isClockedOutput = direction == kOutput && deviceNode->streamKind == kSampleClockStream;
    if (isClockedOutput && type == nQVFENQ200::iInputProviderExpert::staticGetClass(status.code))
        return nullptr;
    return queryChannelExpertInterfaceChainToParent(type, status);
}

void tCDIOChannelExpert::exportChannelAttributes(iObjectWriter& writer, tStatus2& status)
{
    if (status.code < 0) return;
    visitTransfer([&](const auto& attribute) { attribute.exportUserDesiredValue(writer, status); });
    exportOfLines(&tCDIOLineAttributes::attribute8662, writer, status);
    exportOfLines(&tCDIOLineAttributes::attribute8663, writer, status);
    exportOfLines(&tCDIOLineAttributes::attribute11990, writer, status);
    exportOfLines(&tCDIOLineAttributes::attribute11989, writer, status);
    exportOfLines(&tCDIOLineAttributes::attribute12030, writer, status);
    tDigChannelExpert::exportChannelAttributes(writer, status);
}

// Nothing while no line has a value from the user; one value when all have the same; else a list with its
// length in bytes.
template <class T> void tCDIOChannelExpert::exportOfLines(tAttribute<T> tCDIOLineAttributes::*attribute,
                                                          iObjectWriter& writer, tStatus2& status)
{
    constexpr u16 kList = 16, kEndOfList = 65535;
    // The length is written before the items, so kItemBytes has to match what
    // exportUserDesiredValue writes for one line, and T has to be of fixed size. Eight lines of
    // u32 give 8 * 14 + 4 = 116, eight of double 8 * 18 + 4 = 148.
    constexpr u32 kItemBytes = 10 + sizeof(T), kEndBytes = 4;
    std::vector<tAttribute<T>*> lines;
    const auto collect = [&] {
        for (tDigLineInfo* info : lineInfos)
            lines.push_back(&(static_cast<tCDIOLineInfo*>(info)->attributes.*attribute));
    };
    if (status.code < 0 || !allocating(status.code, collect)) return;
    // This is also true of an empty list, so lines.front() below has a line to work on.
    if (std::ranges::none_of(lines, [](const auto* line) { return line->isSetByUser(); })) return;

    // Exporting changes the attributes: as soon as one line is set by the user, the others get
    // their present value as a user value too. If one of eight lines is set to 3 and the rest
    // default to 0, all eight end up set and are written as a list.
    for (tAttribute<T>* line : lines)
        if (!line->isSetByUser()) line->setValue(kSetByUser, line->getUserDesiredValue(), status);
    const T& first = lines.front()->getUserDesiredValue();
    if (std::ranges::all_of(lines, [&](const auto* line) { return line->getUserDesiredValue() == first; }))
        return lines.front()->exportUserDesiredValue(writer, status);

    writer.writeU16(kList, status.code);
    writer.writeU32(static_cast<u32>(lines.size()) * kItemBytes + kEndBytes, status.code);
    for (const tAttribute<T>* line : lines) line->exportUserDesiredValue(writer, status);
    writer.writeU16(kEndOfList, status.code);
}
}
