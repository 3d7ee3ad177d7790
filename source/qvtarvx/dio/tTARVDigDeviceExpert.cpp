/*
 * Connects the framework's static digital tasks to a board's capability record. The device expert
 * creates the capabilities and the settings builder, and after the general compilation refuses
 * output lines that cannot drive. The settings builder uses the same capabilities to address a
 * port and to choose its supervisor.
 */
#include "source/qvtarvx/dio/tTARVDigDeviceExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvfuxp/newObject.h"
#include "source/qvtarvx/dio/tTARVDigDeviceCapabilities.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVFUX100;
using nQVBRQ100::strictCast;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/dio/tTARVDigDeviceExpert"};
}

tDigDeviceCapabilities* tTARVDigDeviceExpert::_createDeviceCapabilities(tStatus2& status)
{
    return newObject<tTARVDigDeviceCapabilities>(status);
}

tImmedDigSettingsBuilder* tTARVDigDeviceExpert::_createImmedDigSettingsBuilder(tStatus2& status)
{
    return newObject<tTARVDigSettingsBuilder>(status);
}

void tTARVDigDeviceExpert::compile(tStatus2& status)
{
    tDigDeviceExpert::compile(status);
    // Comes after the base class has compiled, and does nothing if that failed.
    _verifyOutputLines(status);
}

void tTARVDigDeviceExpert::_verifyOutputLines(tStatus2& status)
{
    if (status.code < 0) return;
    if (!capabilities) return kSource.report(status, -50004, 42);
    // Inputs have a direction of 0 and need no line that drives.
    if (!channelGroup->getDirection()) return;
    const auto* const board = strictCast<tTARVDigDeviceCapabilities>(capabilities, status.code);
    if (!board) return;
    for (const tSubdeviceNode* subdevice : lineTree->getSubdevices())
        for (const tLineNode* line : subdevice->getLines()) {
            const bool isDriver = board->canDrive(subdevice->getNumber(), line->getLineNumber(), status);
            // Must precede the test of `isDriver`: `canDrive` also returns false when it fails,
            // and that error is not to be reported as a line that cannot drive.
            if (status.code < 0) return;
            if (isDriver) continue;
            // The first such line ends the search; the report names it together with the device.
            return kSource.report(
                status, -200012, 53,
                tReport().item(kDeviceItem, board->getDeviceGUID()).item(kPhysicalChannelItem, line->name));
        }
}

std::string tTARVDigSettingsBuilder::_populateIDAndAdditionalSettings(
    nQVFAW110::tImmedDigSettings& settings, tSubdeviceNode* subdevice, const std::vector<tLineNode*>&,
    const tGUID& device, const std::string& primitiveName, tStatus2& status)
{
    const auto* const board = strictCast<tTARVDigDeviceCapabilities>(capabilities, status.code);
    if (!board) return {};
    settings.identifier = {device, primitiveName, static_cast<i32>(subdevice->getNumber())};
    // Set only for an input on a port that can do nothing but drive; an output on the same port is
    // not skipped.
    settings.skip = !output && board->onlyDrives(subdevice->getNumber()); // no terminal is its input
    return board->getStaticSupervisorName(subdevice->getNumber(), status);
}
}
