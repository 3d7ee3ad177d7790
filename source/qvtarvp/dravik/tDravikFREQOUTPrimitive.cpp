/*
 * Drives the chip's frequency output from two stored values. The setters change only the members,
 * program sends both to the chip, and start and stop switch the output. Register access is made
 * under kClockLock, which the PLL's setup takes as well.
 */
#include "source/qvtarvp/dravik/tDravikFREQOUTPrimitive.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

void tDravikFREQOUTPrimitive::setTimebaseSelect(u32 select, const tStatus2& status)
{
    if (status.code >= 0) timebaseSelect = select;
}

void tDravikFREQOUTPrimitive::setDivisor(u16 newDivisor, const tStatus2& status)
{
    if (status.code >= 0) divisor = newDivisor;
}

void tDravikFREQOUTPrimitive::program(tStatus2& status)
{
    tRegisterScope lock(chip, {kClockLock}, status);
    // Both fields are set first and flushed together, so that a running output does not combine a
    // new divisor with the old timebase.
    chip.set(frequencyOutput.divisor, divisor, status);
    chip.set(frequencyOutput.slowTimebase, timebaseSelect != 0, status);
    chip.flush(frequencyOutput, status);
}

void tDravikFREQOUTPrimitive::start(tStatus2& status)
{
    tRegisterScope lock(chip, {kClockLock}, status);
    chip.write(frequencyOutput.enable, 1, status);
}

void tDravikFREQOUTPrimitive::stop(tStatus2& status)
{
    tRegisterScope lock(chip, {kClockLock}, status);
    chip.write(frequencyOutput.enable, 0, status);
}

void tDravikFREQOUTPrimitive::reset(tStatus2& status)
{
    timebaseSelect = 0;
    divisor = 1;
    // The scratch status lets the output be switched off although an earlier step has failed.
    merged(status, [&](tStatus2& scratch) {
        tRegisterScope lock(chip, {kClockLock}, scratch);
        chip.set(frequencyOutput.divisor, divisor, scratch);
        chip.set(frequencyOutput.slowTimebase, 0, scratch);
        chip.write(frequencyOutput.enable, 0, scratch);
    });
}
}
