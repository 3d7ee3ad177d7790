/*
 * Completes the settings for the lines of one subdevice after the base class has filled in the
 * common part. The stream kind in the device node decides what is added, so the timing must have
 * been verified before: clocked streams change the line mode, snapshots on changes change the
 * identifier.
 */
#include "source/qvtarvx/cdio/tCDIOImmedDigSettingsBuilder.h"

#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvx/cdio/tCDIOLineTree.h"
#include "source/qvtarvx/dio/tTARVDigDeviceCapabilities.h"

namespace nQVUJX100 {
using nQVBRQ100::strictCast;

std::string tCDIOImmedDigSettingsBuilder::_populateIDAndAdditionalSettings(
    nQVFAW110::tImmedDigSettings& settings, nQVFUX100::tSubdeviceNode* subdevice,
    const std::vector<nQVFUX100::tLineNode*>& lines, const tGUID& device, const std::string& primitiveName,
    tStatus2& status)
{
    using tLines = nQVFAW110::tImmedDigLines;
    if (status.code < 0) return {};
    // Must run first, because the assignments below are meant to replace what it may have filled
    // in.
    tImmedDigSettingsBuilder::_populateIDAndAdditionalSettings(settings, subdevice, lines, device,
                                                               primitiveName, status);
    const auto* const node = strictCast<tCDIODeviceNode>(&lineTree->getDeviceNodeRef(), status.code);
    const auto* const board = strictCast<tTARVDigDeviceCapabilities>(capabilities, status.code);
    if (!board) return {};
    const u32 number = subdevice->getNumber();
    if (node->streamKind == kSampleClockStream || node->streamKind == kHardwareChangeStream)
        settings.lineMode = output ? tLines::kClockedOutput : tLines::kClockedInput;
    // Snapshots keep the line mode and are directed to the latching primitive of the same
    // subdevice number instead.
    if (node->streamKind == kSoftwareChangeStream)
        settings.identifier = {device, nPrimitiveName::ImmedDigLatchingPrim, static_cast<i32>(number)};
    return board->getStaticSupervisorName(number, status);
}
}
