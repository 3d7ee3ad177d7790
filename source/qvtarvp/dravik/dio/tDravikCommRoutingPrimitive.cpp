/*
 * Switches lines of the board over to a signal-conditioning chassis and back. connect() first
 * borrows the port lines and the PFI line through two loans, then sets up the route; the enable
 * route borrows nothing. disconnect() takes the routes apart, flushes, and hands the lines back
 * last. Connecting stops at the first error, while each step of a disconnect runs on a scratch
 * status of its own, so that one failure does not leave the rest connected.
 */
#include "source/qvtarvp/dravik/dio/tDravikCommRoutingPrimitive.h"

#include "includes/qvhavr/tErrorSource.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

#include <utility>

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/dio/tDravikCommRoutingPrimitive"};
constexpr u32 kToChassis = 0x7, kFromChassis = 0x10; // port lines
constexpr u32 kPFILine = 10, kChassisSignal = 11;
using enum nQVFIP100::iImmedDigPrim::tLineMode;
}

bool tDravikCommRoutingPrimitive::tLoan::take(tStatus2& status)
{
    // A loan that is already held gives false, so a repeated connect() that fails later does not
    // return lines taken by an earlier one.
    if (isHeld || status.code < 0) return false;
    reserver->reserveLines(lines, status);
    return isHeld = status.code >= 0;
}

void tDravikCommRoutingPrimitive::tLoan::giveBack(tStatus2& status)
{
    // The flag falls before the release, so a second call does nothing, even after a release that
    // failed.
    if (reserver && std::exchange(isHeld, false)) reserver->releaseLines(lines, status);
}

tDravikCommRoutingPrimitive::tDravikCommRoutingPrimitive(tDravik& chip, nQVFIP100::iImmedDigPrim* portLines,
                                                         tStatus2& status)
    : chip(chip), portLines(portLines)
{
    disconnectAll(status);
}

void tDravikCommRoutingPrimitive::setPortLineReserver(iDigReserver* reserver, const tStatus2& status)
{
    if (status.code >= 0) portLoan.reserver = reserver;
}

void tDravikCommRoutingPrimitive::setPFILineReserver(iDigReserver* reserver, const tStatus2& status)
{
    if (status.code >= 0) pfiLoan.reserver = reserver;
}

void tDravikCommRoutingPrimitive::connect(u32 routes, tStatus2& status)
{
    if (status.code < 0) return;
    // Both reservers are needed even for the enable route alone; the port lines only for the line
    // route.
    const bool isReady = portLoan.reserver && pfiLoan.reserver && (portLines || !(routes & kLineRoute));
    if (!isReady) return kSource.report(status, -50004, 192);
    if (routes & kLineRoute) {
        reserveLines(status);
        connectLines(status);
    }
    if (routes & kEnableRoute) connectEnable(status);
    if (routes) chip.flushPostedWrites(status);
}

void tDravikCommRoutingPrimitive::reserveLines(tStatus2& status)
{
    const bool tookPort = portLoan.take(status);
    pfiLoan.take(status);
    // If the PFI line can't be had, the port lines of this call go back. The scratch status is
    // needed because `status` already carries the error.
    if (status.code < 0 && tookPort) merged(status, [&](tStatus2& scratch) { portLoan.giveBack(scratch); });
}

void tDravikCommRoutingPrimitive::connectLines(tStatus2& status)
{
    if (status.code < 0) return;
    portLines->configureLines(kFromChassis, kInput, status);
    chip.write(signalConditioning.connectLines, 1, status);
    chip.write(signalConditioningRoute, 7, status);
    portLines->configureLines(kToChassis, kOutput, status);

    // The PFI directions are shared with the static PFI lines, which read and rewrite them under
    // the same lock. The source comes before the direction, so the pin shows the chassis signal as
    // soon as it drives.
    tRegisterScope lock(chip, {kPFILock}, status);
    chip.write(pfiSource(kPFILine), kChassisSignal, status);
    chip.write(pfiDirection.line(kPFILine), 1, status);
}

void tDravikCommRoutingPrimitive::connectEnable(tStatus2& status)
{
    chip.write(signalConditioning.connectEnable, 1, status);
    tRegisterScope lock(chip, {kSignalConditioningLock}, status);
    chip.write(signalConditioningOutputs.enable, 1, status);
}

void tDravikCommRoutingPrimitive::disconnect(u32 routes, tStatus2& status)
{
    if (!routes) return;
    const auto run = [&](void (tDravikCommRoutingPrimitive::*step)(tStatus2&)) {
        merged(status, [&](tStatus2& scratch) { (this->*step)(scratch); });
    };
    if (routes & kLineRoute) run(&tDravikCommRoutingPrimitive::disconnectLines);
    if (routes & kEnableRoute) run(&tDravikCommRoutingPrimitive::disconnectEnable);
    merged(status, [&](tStatus2& scratch) { chip.flushPostedWrites(scratch); });
    // The loans belong to the line route. They go back only after the flush, so the next user does
    // not get lines that are still connected.
    if (!(routes & kLineRoute)) return;
    merged(status, [&](tStatus2& scratch) { portLoan.giveBack(scratch); });
    merged(status, [&](tStatus2& scratch) { pfiLoan.giveBack(scratch); });
}

void tDravikCommRoutingPrimitive::disconnectLines(tStatus2& status)
{
    // Without the loan the lines may belong to a task and must stay as they are. A held loan also
    // means that portLines is not null, since connect() refuses the line route otherwise.
    if (portLoan.isHeld)
        merged(status,
               [&](tStatus2& scratch) { portLines->configureLines(portLoan.lines, kInput, scratch); });
    merged(status, [&](tStatus2& scratch) {
        chip.write(signalConditioning.connectLines, 0, scratch);
        chip.write(signalConditioningRoute, 0, scratch);
    });
    if (!pfiLoan.isHeld) return;
    merged(status, [&](tStatus2& scratch) {
        tRegisterScope lock(chip, {kPFILock}, scratch);
        chip.write(pfiDirection.line(kPFILine), 0, scratch);
    });
}

void tDravikCommRoutingPrimitive::disconnectEnable(tStatus2& status)
{
    chip.write(signalConditioning.connectEnable, 0, status);
    tRegisterScope lock(chip, {kSignalConditioningLock}, status);
    chip.write(signalConditioningOutputs.enable, 0, status);
}
}
