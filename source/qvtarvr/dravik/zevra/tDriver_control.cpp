/*
 * Carries out the control codes of a board's driver: some build, rebuild, suspend or resume the
 * board, some reserve it or its routes, and others answer a question into the output block. The
 * calls share flags such as suspended, hasBuildFailed and deviceReserved, which decide what a
 * later code may do. A rebuild or a suspension holds the board in the resource pool and checks
 * that nobody else is busy with it before it takes the board down. Reservations are flags and not
 * counts, so one release undoes repeated reserves.
 */
#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "platform/qvvunp/tCounted.h"
#include "source/qvtarvr/dravik/zevra/tDriver.h"
#include "source/qvtarvr/dravik/zevra/tDriverBoard.h"
#include "source/qvtarvr/tChildDeviceGUIDList.h"

namespace nQVUJR100 {
using nQVDOSK100::tGUIDIdentifier;

static constexpr tErrorSource kSource{"source/qvtarvr/dravik/zevra/tDriver"};

namespace {
// Numbers for the two error reports of checkBlock, so that a control code reports a missing or a
// too small block under its own pair.
struct tBlockLines {
    u32 missing, tooSmall;
};
// Null gives -50004, and a block with less than the 4 bytes of a u32 gives -50150. The result is
// also false if the status held an error before, which keeps answer from writing.
bool checkBlock(iControlParameterBlock* out, tBlockLines lines, tStatus2& status)
{
    if (!out)
        kSource.report(status, -50004, lines.missing);
    else if (out->getSize() < sizeof(u32))
        kSource.report(status, -50150, lines.tooSmall);
    return status.code >= 0;
}
void answer(iControlParameterBlock* out, u32 value, tBlockLines lines, tStatus2& status)
{
    if (checkBlock(out, lines, status)) out->writeU32(value, status);
}
}

void tDriver::control(u32 code, iControlParameterBlock*, iControlParameterBlock* out, tStatus2& status)
{
    if (status.code < 0) return;
    // Counts this call until it returns, which is why checkIdle expects a count of 1 and not 0.
    const tCounted thisCall(reservationCount);
    switch (code) {
    case kRebuild: return rebuild(status);
    case kSuspend: return suspend(status);
    case kResume: return resume(status);
    case kBuild: return build(status);
    case kReserveRoutes: return reserveRoutes(status);
    case kReleaseRoutes: return releaseRoutes(status);
    case kReserveBoard: return reserveBoard(status);
    case kReleaseBoard: return releaseBoard(status);

    case kGetDeviceKey: return answer(out, deviceInfo.deviceKey, {2583, 2589}, status);
    case kGetProductID:
        // A product ID of 0 is an error. The answer below then finds the negative status and
        // leaves the block alone.
        if (checkBlock(out, {2560, 2566}, status) && productID == 0) kSource.report(status, -200324, 2572);
        return answer(out, productID, {2560, 2566}, status);
    case kIsSimulated: return answer(out, deviceInfo.simulated, {2695, 2701}, status);
    case kGetNodeTag: return answer(out, nodeTag, {2602, 2608}, status);
    case kGetZero: return answer(out, 0, {2667, 2673}, status);

    case kCountChildDevices:
    case kGetChildDevices:
        // Counting takes a snapshot and the other code writes the snapshot out, so the count has
        // to be asked for first if the two are to match.
        if (!out || !childDevices)
            status.code = -50004;
        else if (code == kCountChildDevices)
            out->writeU32(childDevices->takeSnapshot(status), status);
        else
            childDevices->writeSnapshot(out->getObjectWriter(), status);
        return;

    case kNothing: return;
    // These two fail like an unknown code, but under numbers of their own.
    case 0x19: return kSource.unsupported(status, 2900);
    case 0x1A: return kSource.unsupported(status, 2986);
    default: return kSource.unsupported(status, 2998);
    }
}

// ------------------------------------------------------------------------------------ building, power events

void tDriver::build(tStatus2& status)
{
    // A suspended driver has no board, so this test comes first; an existing board is replaced,
    // and only otherwise is one created from nothing.
    if (suspended) return resume(status);
    if (board) return rebuild(status);
    createBoard(status);
}

void tDriver::rebuild(tStatus2& status)
{
    if (suspended) return kSource.report(status, -200324, 2208);
    // After a failed build the hold and the idle check are skipped.
    if (hasBuildFailed) return createBoard(status);
    if (!board) return kSource.report(status, -50004, 2255);
    if (!deviceReserved) holdBoard(status);
    if (status.code < 0) return;
    checkIdle(status);
    if (status.code < 0) {
        // A reservation made earlier through kReserveBoard must survive a refused rebuild, so only
        // a hold taken by this call is dropped.
        if (!deviceReserved) dropHold(status);
        return;
    }
    unregisterBoard();
    // Needs the old board, so it comes before the reset. Its errors are discarded, as they must
    // not stop the rebuild.
    dropped([&](tStatus2& scratch) { board->applyPowerupStates(scratch); });
    board.reset();
    createBoard(status);
}

void tDriver::suspend(tStatus2& status)
{
    if (suspended) return;
    if (!resourcePool) return kSource.report(status, -50004, 2326);
    holdBoard(status);
    if (status.code < 0) return;
    checkIdle(status);
    if (board && board->getRegistrar()) board->getRegistrar()->reserveAll(deviceGUID, status);
    // The board is still in place here, so a failure only has to give back the hold.
    if (status.code < 0) return dropHold(status);

    unregisterBoard();
    board.reset();
    // Set before the placeholder is added: if that fails, the board is gone all the same, and
    // kResume can still create it again.
    suspended = true;
    addSuspendPlaceholder(status);
}

// A build that fails ends the suspension, too: the next one may succeed.
void tDriver::resume(tStatus2& status)
{
    if (!suspended && !hasBuildFailed) return;
    // Clears the flag and tells whether there was a suspension. After a mere failed build there is
    // no placeholder to remove.
    if (std::exchange(suspended, false)) removeSuspendPlaceholder();
    createBoard(status);
}

// ----------------------------------------------------------------------------------------------- reservation

void tDriver::holdBoard(tStatus2& status)
{
    resourcePool->reserveResource(tGUIDIdentifier(deviceGUID), nullptr, status);
}

// Always; the first error stays.
void tDriver::dropHold(tStatus2& status)
{
    merged(status, [&](tStatus2& scratch) {
        resourcePool->releaseResource(tGUIDIdentifier(deviceGUID), nullptr, scratch);
    });
}

// Beside the EEPROM the board can be reserved as a whole, but not deleted.
void tDriver::checkIdle(tStatus2& status) const
{
    constexpr u32 kThisCall = 1;
    // With this call alone the count is 1 and passes; from 2 on somebody else is using the driver,
    // which gives -50103.
    if (reservationCount > kThisCall) status.code = mergeStatusCode(status.code, -50103);
}

void tDriver::reserveBoard(tStatus2& status)
{
    if (suspended) return kSource.report(status, -200324, 2622);
    if (!resourcePool) return kSource.report(status, -50004, 2627);
    if (deviceReserved) return;
    holdBoard(status);
    deviceReserved = status.code >= 0;
}

void tDriver::releaseBoard(tStatus2& status)
{
    if (suspended) return kSource.report(status, -200324, 2643);
    if (!resourcePool) return kSource.report(status, -50004, 2650);
    if (!deviceReserved) return;
    dropHold(status);
    // If the release fails the flag stays set, so that a further kReleaseBoard tries again.
    deviceReserved = status.code < 0;
}

void tDriver::reserveRoutes(tStatus2& status)
{
    // The order matters: the board is tested for null before it is asked whether it is complete.
    if (suspended || !board || !board->isComplete()) return kSource.report(status, -200324, 2395);
    if (routesReserved) return;
    if (!board->getRegistrar()) return kSource.report(status, -50004, 2404);
    board->getRegistrar()->reserveAll(deviceGUID, status);
    routesReserved = status.code >= 0;
}

void tDriver::releaseRoutes(tStatus2& status)
{
    if (suspended) return kSource.report(status, -200324, 2424);
    // Comes before the test of the board, so releasing routes that are not reserved succeeds even
    // without a board.
    if (!routesReserved) return;
    if (!board || !board->getRegistrar()) return kSource.report(status, -50004, 2433);
    board->getRegistrar()->releaseAll(deviceGUID, status);
    routesReserved = status.code < 0;
}
}
