// The lines whose rising or falling edges the user wants to see. They need not be lines of the task.
#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvsolvcfp/tSOLVConfiguration.h"
#include "source/qvtarvx/cdio/tCDIODeviceCapabilities.h"
#include "source/qvtarvx/cdio/tCDIODeviceExpert.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVFUX100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/cdio/tCDIODeviceExpert"};
}

void tCDIODeviceExpert::findChangeLines(tStatus2& status)
{
    if (status.code < 0) return;
    // The search below only ever sets flags to 1. Without this reset a line that the user has
    // dropped from a list since the last compilation would still count as watched.
    for (const tSubdeviceNode* subdevice : lineTree->getSubdevices())
        for (tLineNode* each : subdevice->getLines()) {
            auto* const line = nQVBRQ100::strictCast<tCDIOLineNode>(each, status.code);
            if (line) line->detectsRisingEdges = line->detectsFallingEdges = 0;
        }

    // all_of is true for an empty range, so a list without entries and a list of nothing but empty
    // strings both count as no wish.
    const auto isEmpty = [&](tNameList& names) {
        return std::ranges::all_of(names.getCoercedValue(status), &tWString::empty);
    };
    // One list is enough. Only when neither names a line is there nothing that could trigger, and
    // the report then shows both properties as missing.
    if (isEmpty(risingEdgeLines) && isEmpty(fallingEdgeLines)) {
        tReport report;
        report.item(kDeviceItem, board->getDeviceGUID());
        report.enumConflict(sampleTimingType.id, sampleTimingType.getCoercedValue(status));
        report.property(risingEdgeLines.id, kMissingItem).property(fallingEdgeLines.id, kMissingItem);
        return kSource.report(status, -200751, 410, report);
    }
    findEdgeLines(risingEdgeLines, &tCDIOLineNode::detectsRisingEdges, node->risingEdgeMasks, status);
    findEdgeLines(fallingEdgeLines, &tCDIOLineNode::detectsFallingEdges, node->fallingEdgeMasks, status);
}

void tCDIODeviceExpert::findEdgeLines(tNameList& names, u32 tCDIOLineNode::*flag, std::vector<u32>& masks,
                                      tStatus2& status)
{
    if (status.code < 0) return;
    // Bits are only added later on, so the masks of an earlier compilation have to go first.
    masks.clear();
    for (const tWString& name : names.getCoercedValue(status)) {
        if (name.empty()) continue;
        const std::vector<tWString> found = findBoardChannels(name, status);
        if (status.code >= 0 && found.empty())
            kSource.report(
                status, -200648, 430,
                tReport().item(kDeviceItem, board->getDeviceGUID()).item(kNamedPhysicalChannelItem, name));
        for (const tWString& channel : found) addEdgeLine(channel, name, flag, masks, status);
    }
}

// The board's lines behind a name of the user. None when it means another device.
std::vector<tWString> tCDIODeviceExpert::findBoardChannels(const tWString& name, tStatus2& status)
{
    std::vector<tWString> found;
    auto* const store =
        nQVSOLVCF100::tSOLVConfiguration::initialize2(configuration.getStorage(status), status);
    if (!store) return found;
    // The returns inside leave just the lambda, not the function. That way the store opened by
    // initialize2 still gets its finalize below, even when the name means another device.
    allocating(status.code, [&] {
        nQVSOLVCF100::tDeviceConfiguration& devices = *store->getDeviceConfiguration();
        tWString device, channel;
        nQVSOLVCF100::parseFullyQualifiedPhysicalChannel(name, device, channel, status);
        // The lookup writes to a scratch status instead of the caller's. What decides is the
        // comparison of GUIDs; a mismatch leaves the list empty, which findEdgeLines reports as
        // -200648.
        const tGUID guid = dropped(
            [&](tStatus2& scratch) { return devices.getDeviceGuidByDeviceIdentifier(device, scratch); });
        if (guid != board->getDeviceGUID()) return;
        std::vector<nQVSOLVCF100::tPhysicalChannelMapping> components;
        devices.getComponentList(guid, channel, components, status);
        // A name may resolve to components on several devices, of which only the channels on this
        // board are kept.
        for (const auto& component : components)
            if (component.device == guid)
                found.insert(found.end(), component.channelNames.begin(), component.channelNames.end());
    });
    merged(status, [&](tStatus2& scratch) { store->finalize(scratch); });
    return found;
}

void tCDIODeviceExpert::addEdgeLine(const tWString& channel, const tWString& name, u32 tCDIOLineNode::*flag,
                                    std::vector<u32>& masks, tStatus2& status)
{
    if (status.code < 0) return;
    u32 subdevice = 0, number = 0;
    const u32 isFound = capabilities->findPhysicalChannelByName(channel, subdevice, number, status);
    // Only lines of subdevice 0 are accepted, so a line that exists on another subdevice fails
    // with the same error as an unknown one.
    if (!isFound || subdevice != 0)
        return kSource.report(
            status, -201020, 470,
            tReport().item(kDeviceItem, board->getDeviceGUID()).item(kNamedPhysicalChannelItem, name));
    // A line of the task carries its flag in its own node and needs no mask bit. The mask is for
    // lines that are watched without being part of the task.
    if (auto* const line = nQVBRQ100::cast<tCDIOLineNode>(lineTree->find(subdevice, number))) {
        line->*flag = 1;
        return;
    }
    if (masks.size() <= subdevice) masks.resize(subdevice + 1);
    masks[subdevice] |= 1u << (number & 31);
}
}
