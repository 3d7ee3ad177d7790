/*
 * Turns a wanted frequency into one of two timebases and a divisor, and brings the signal to a
 * terminal. `initializeOutput` prepares the settings and the defaults, and `commit` chooses the
 * frequency, commits the settings and specifies the route. The control operations then carry the
 * output through commit, start, stop and uncommit; the route takes part only in the first and the
 * last.
 */
#include "source/qvtarvx/dravik/ctr/tDravikFREQOUTChannelExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/toInteger.h"
#include "includes/qvhavr/tolerance.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "source/qvtarvp/primitiveNames.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/dravik/ctr/tDravikCtrAttributeManager.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using enum nQVDOSK100::tActionCode;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/dravik/ctr/tDravikFREQOUTChannelExpert"};
constexpr u32 kLargestDivisor = 16; // the chip has 0 for it

// The line of the connector to which the output goes unless the user names another.
const char16_t* getDefaultTerminal(const tDeviceCapabilityRecord& board)
{
    const std::span<const tDigitalPortCaps> ports = board.digital->ports;
    const auto hasLines = [&](u32 first, u32 second) {
        return ports.size() >= 2 && ports[0].lineCount == first && ports[1].lineCount == second;
    };
    // The order of the tests decides. Ports of 6 and 4 lines win over the PFI6 flag, and the flag
    // wins over ports of 2 and 8 lines.
    if (hasLines(6, 4)) return u"PFI8";
    if (board.hasFrequencyOutputOnPFI6) return u"PFI6";
    if (hasLines(2, 8)) return u"PFI5";
    if (board.chassis && !board.chassis->hasNoSlotTerminals) return u"";
    return u"PFI14";
}

// The largest divisor that does not fall below the wanted frequency; 0: it lies outside the band.
u32 findDivisor(double timebase, double wanted)
{
    const double ratio = timebase / wanted;
    const bool isInBand = approxGreaterOrEqual(ratio, kTolerance, 1.0) &&
                          approxLessOrEqual(ratio, kTolerance, double{kLargestDivisor});
    // The tolerance lets ratios just outside 1 to 16 pass, and the clamp brings their divisor back
    // into the range. A timebase of 10 MHz and a wanted 3 MHz give a ratio of 3.33, so the divisor
    // is 3 and the output 3.33 MHz.
    return isInBand ? std::clamp(floorToU32WithTolerance(ratio), 1u, kLargestDivisor) : 0;
}
}

void tDravikFREQOUTChannelExpert::initializeOutput(const tWString& newName, iTaskFacade* newTask,
                                                   iChannelExpert* newParent, const tGUID& newDevice,
                                                   tStatus2& status)
{
    initialize(newName, newTask, newParent, status);
    device = newDevice;
    setUpSettings({task, device, {2, 0}},
                  {{output, nPrimitiveName::FREQ_OUT, "nQVUJR100::tDravikFREQOUTSupervisor"}}, status);
    applyFREQOUTChannelDefaults(getDefaultTerminal(board), &manager.channelAttributes, status);
    addChannelNameToStatus(status);
}

void tDravikFREQOUTChannelExpert::commit(tStatus2& status)
{
    if (status.code < 0) return;
    // Fills in `output.settings`, so it has to come before their commit.
    chooseFrequency(status);
    output.commit(status);
    manager.outputRoute.routeOutput(u"FrequencyOutput", kPlainSignal, status);
    addChannelNameToStatus(status);
}

// A board timebase of 20 MHz gives 10 MHz and 100 kHz to divide. The fast one then covers 625 kHz
// to 10 MHz, the slow one 6.25 kHz to 100 kHz. A wish for 200 kHz lies between them and becomes
// 625 kHz; 5 kHz or 12 MHz ends in -200736.
void tDravikFREQOUTChannelExpert::chooseFrequency(tStatus2& status)
{
    const double timebases[] = {board.timebase->frequency / 2, board.timebase->frequency / 200};
    const double wanted = manager.frequency.getUserDesiredValue();
    const auto use = [&](u32 timebase, u32 divisor) {
        output.settings.timebaseSelect = timebase;
        // The remainder turns 16 into the 0 that the chip expects and leaves 1 to 15 as they are.
        output.settings.divisor = static_cast<u16>(divisor % kLargestDivisor);
        // Uses the divisor itself and not the stored value, which is 0 for 16. The user can read
        // back the frequency that is really put out.
        manager.frequency.setCoercedValue(timebases[timebase] / divisor, status);
    };
    // The fast timebase is tried first, and a divisor of 0 moves on to the slow one.
    for (const u32 timebase : {0u, 1u})
        if (const u32 divisor = findDivisor(timebases[timebase], wanted)) return use(timebase, divisor);
    // Between the two bands, the lower end of the fast one is next.
    if (wanted > timebases[1] && wanted < timebases[0]) return use(0, kLargestDivisor);
    kSource.report(status, -200736, 390, tReport().item(kDeviceItem, device).item(kChannelItem, name));
}

iAttribute* tDravikFREQOUTChannelExpert::queryChannelAttributePtr(i32 id, tStatus2& status)
{
    return manager.channelAttributes.getAttributePtr(id, status);
}

void tDravikFREQOUTChannelExpert::exportChannelAttributes(iObjectWriter& writer, tStatus2& status)
{
    manager.channelAttributes.exportUserDesiredValues(writer, status);
    addChannelNameToStatus(status);
}

// --- control operations

void tDravikFREQOUTChannelExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    // The route's operations are queued ahead of the output's, here and for uncommit.
    manager.outputRoute.addCommitControlOperations(to, status);
    output.addControlOperation(kCommit, to, status);
    addChannelNameToStatus(status);
}

void tDravikFREQOUTChannelExpert::addStartControlOperations(tControlOperations& to, tStatus2& status)
{
    output.addControlOperation(kStart, to, status);
    addChannelNameToStatus(status);
}

void tDravikFREQOUTChannelExpert::addStopControlOperations(tControlOperations& to, tStatus2& status)
{
    output.addControlOperation(kStop, to, status);
    addChannelNameToStatus(status);
}

void tDravikFREQOUTChannelExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    manager.outputRoute.addUncommitControlOperations(to, status);
    output.addControlOperation(kUncommit, to, status);
    addChannelNameToStatus(status);
}
}
