/*
 * Switches the chip's PLL on for the chosen reference, or off when the reference is 0, and after
 * switching it on polls until it reports its lock. The registers are written under kClockLock,
 * which is released before the wait, so other users of the clock registers are not held up.
 */
#include "source/qvtarvp/dravik/tDravikPLLPrimitive.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tTimeoutTimer.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/qvvunp/thread.h"
#include "source/qvtarvp/dravik/encoders.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

constexpr tErrorSource kSource{"source/qvtarvp/dravik/tDravikPLLPrimitive"};

bool tDravikPLLPrimitive::isUsable() const
{
    return chip.getAddressSpace().getBus();
}

void tDravikPLLPrimitive::program(tStatus2& status)
{
    if (settings.referenceSelect == 0) return disable(status);
    enable(status);
    waitForLock(status);
}

void tDravikPLLPrimitive::enable(tStatus2& status)
{
    tRegisterScope lock(chip, {kClockLock}, status);
    chip.set(pllSetup.bits13to14, 3, status);
    chip.set(pllSetup.value1, settings.pllValue1, status);
    chip.set(pllSetup.value2, settings.pllValue2, status);
    // Reference 8 becomes code 27; one beyond the table, such as 12, becomes 11.
    chip.set(pllControl.reference, encodePLLReferenceSelect(settings.referenceSelect), status);
    chip.set(pllControl.enable1, 1, status);
    chip.set(pllControl.enable2, 1, status);
    // Reference and enables go to the chip before run is set.
    chip.flush(pllControl, status);
    chip.write(pllSetup.run, 1, status);
    lock.release();
    // Sends the writes on their way before waitForLock starts its time.
    chip.flushPostedWrites(status);
}

void tDravikPLLPrimitive::disable(tStatus2& status)
{
    tRegisterScope lock(chip, {kClockLock}, status);
    chip.set(pllControl.enable1, 0, status);
    chip.set(pllControl.enable2, 0, status);
    chip.flush(pllControl, status);
    chip.write(pllSetup.run, 0, status);
    lock.release();
    chip.flushPostedWrites(status);
}

void tDravikPLLPrimitive::waitForLock(tStatus2& status)
{
    tTimeoutTimer timer;
    timer.restart(2000, kMicroseconds, &status.code);
    // The lock is read before the time is checked, so a PLL that has already locked passes at
    // once; otherwise it gets 2 ms.
    while (status.code >= 0 && !chip.read(pllStatus.locked, status)) {
        if (timer.hasExpired(&status.code)) return kSource.report(status, -200245, 119);
        tThreadUtility::yield();
    }
}
}
