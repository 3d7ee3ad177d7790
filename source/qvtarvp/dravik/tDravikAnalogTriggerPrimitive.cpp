/*
 * Programs the chip's analog trigger and the two reference voltages that it compares with.
 * configure only stores values; commit writes source, mode and levels and waits, and arm then sets
 * the trigger going. The state records whether a commit is in force, and the destructor resets the
 * chip only if so. The trigger's own registers are written under kAnalogTriggerLock, the levels
 * outside it.
 */
#include "source/qvtarvp/dravik/tDravikAnalogTriggerPrimitive.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/dravik/encoders.h"
#include "source/qvtarvp/dravik/referenceVoltage.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

tDravikAnalogTriggerPrimitive::tDravikAnalogTriggerPrimitive(iReferenceVoltagePrimitive& referenceA,
                                                             iReferenceVoltagePrimitive& referenceB,
                                                             const tAnalogTriggerCaps& caps, tDravik& chip,
                                                             tStatus2& status)
    : chip(chip), referenceA(referenceA), referenceB(referenceB)
{
    if (status.code < 0) return;
    settlingTimer.arm(caps.settlingTime, kMicroseconds, &status.code);
    reset(status);
    state.set(kIdle);
}

tDravikAnalogTriggerPrimitive::~tDravikAnalogTriggerPrimitive()
{
    // A destructor has no status to hand on, so errors of the reset are dropped.
    dropped([&](tStatus2& scratch) { uncommitIfCommitted(scratch); });
}

bool tDravikAnalogTriggerPrimitive::isUsable() const
{
    return chip.getAddressSpace().getBus();
}

void tDravikAnalogTriggerPrimitive::configure(const tConfiguration& newConfiguration, const tStatus2& status)
{
    if (status.code < 0) return;
    configuration = newConfiguration;
    state.set(kIdle);
}

void tDravikAnalogTriggerPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    program(status);
    setLevels(configuration.levelA, configuration.levelB, status);
    // Restarted only after setLevels has flushed its writes, so that the settling time counts from
    // the new levels.
    settlingTimer.restart(&status.code);
    settlingTimer.sleepUntilExpired(&status.code);
    state.set(kCommitted);
    // Undoes a half-made commit on a scratch status, so the caller keeps the first error and the
    // state ends as idle.
    if (status.code < 0) dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

void tDravikAnalogTriggerPrimitive::program(tStatus2& status)
{
    tRegisterScope lock(chip, {kAnalogTriggerLock}, status);
    chip.write(analogTriggerSource.source, encodeAnalogTriggerValue2(configuration.triggerSource), status);
    chip.write(analogTrigger.mode, encodeAnalogTriggerValue3(configuration.triggerMode), status);
    chip.flushPostedWrites(status);
}

void tDravikAnalogTriggerPrimitive::setLevels(u32 levelA, u32 levelB, tStatus2& status)
{
    referenceA.setReferenceValue(levelA, status);
    referenceB.setReferenceValue(levelB, status);
    chip.flushPostedWrites(status);
}

void tDravikAnalogTriggerPrimitive::arm(tStatus2& status)
{
    // These are the configuration's modes 3 and 4, not the codes 4 and 6 that program writes for
    // them.
    const bool hasHysteresis = configuration.triggerMode == 3 || configuration.triggerMode == 4;
    tRegisterScope lock(chip, {kAnalogTriggerLock}, status);
    chip.write(analogTrigger.arm, 1, status);
    if (!hasHysteresis) return;
    chip.write(analogTrigger.startHysteresis, 1, status);
    chip.flushPostedWrites(status);
}

void tDravikAnalogTriggerPrimitive::uncommit(tStatus2& status)
{
    merged(status, [&](tStatus2& scratch) { reset(scratch); });
    state.set(kIdle);
}

void tDravikAnalogTriggerPrimitive::uncommitIfCommitted(tStatus2& status)
{
    if (state.get() == kCommitted) uncommit(status);
}

void tDravikAnalogTriggerPrimitive::reset(tStatus2& status)
{
    // A code that encodeAnalogTriggerValue2 does not give: its results are 0, 1 and 2.
    constexpr u32 kOff = 3;
    tRegisterScope lock(chip, {kAnalogTriggerLock}, status);
    chip.write(analogTrigger.arm, 0, status);
    // The disarming must reach the chip before the source changes under the trigger.
    chip.flushPostedWrites(status);
    chip.write(analogTriggerSource.source, kOff, status);
    lock.release();
    setLevels(0, 0, status);
}
}
