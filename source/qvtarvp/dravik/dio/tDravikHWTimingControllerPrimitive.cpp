/*
 * Drives the chip's serial engine and keeps two flags in software: whether the engine is enabled,
 * and whether a transfer may still be running. startTransfer() goes by the first and
 * isTransferring() by the second, so a byte is written, started, polled for and then read, in this
 * order.
 */
#include "source/qvtarvp/dravik/dio/tDravikHWTimingControllerPrimitive.h"

#include "includes/qvhavr/tErrorSource.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

constexpr tErrorSource kSource{"source/qvtarvp/dravik/dio/tDravikHWTimingControllerPrimitive"};

tDravikHWTimingControllerPrimitive::tDravikHWTimingControllerPrimitive(tDravik& chip, tStatus2& status)
    : chip(chip)
{
    // The three fields are gathered first and leave together with the forced flush.
    chip.set(signalConditioning.clockLine, 1, status);
    chip.set(signalConditioning.mode, 1, status);
    chip.set(signalConditioning.enable, 0, status);
    chip.flush(signalConditioning, status, kForce);
    chip.flushPostedWrites(status);
}

void tDravikHWTimingControllerPrimitive::enable(tStatus2& status)
{
    chip.write(signalConditioning.enable, 1, status);
    if (status.code >= 0) engineEnabled = true;
}

void tDravikHWTimingControllerPrimitive::disable(tStatus2& status)
{
    chip.write(signalConditioning.enable, 0, status);
    // After a failed write the flag keeps its old value, so the engine still counts as enabled.
    if (status.code >= 0) engineEnabled = false;
}

void tDravikHWTimingControllerPrimitive::setMode(u32 mode, tStatus2& status)
{
    if (mode <= 1) chip.write(signalConditioning.mode, mode, status);
}

void tDravikHWTimingControllerPrimitive::startTransfer(tStatus2& status)
{
    if (status.code < 0) return;
    if (!engineEnabled) return kSource.report(status, -223748, 102);
    chip.write(signalConditioning.start, 1, status);
    if (status.code >= 0) transferStarted = true;
}

u8 tDravikHWTimingControllerPrimitive::readData(tStatus2& status)
{
    return static_cast<u8>(chip.refresh(serialInput, status));
}

void tDravikHWTimingControllerPrimitive::writeData(u8 data, tStatus2& status)
{
    chip.write(serialOutput, data, status);
}

u32 tDravikHWTimingControllerPrimitive::isTransferring(tStatus2& status)
{
    // Once the busy bit reads 0 the flag falls, and later calls return 0 without asking the chip
    // until the next start.
    if (transferStarted) transferStarted = chip.read(serialStatus.busy, status);
    return transferStarted;
}
}
