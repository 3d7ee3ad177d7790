// The board chip: all its registers, with their locks. registers.h tells how to use them.
#pragma once

#include "includes/regmapsupport/tRegisterMap.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/registers.h"

namespace nQVUJRLP100::nDravik {

// Compile-time description of the chip that tRegisterMap takes as its template argument. All
// members are static constexpr, so no object of this type is needed, and a wrong entry shows up
// when the program is built rather than when it runs.
struct tDravikLayout {
    static constexpr auto registers = makeRegisterTable<174>(
        // analog input
        aiCommand, aiTrigger, aiRecord, aiControl, aiOptions, aiOutputControl, aiPostTriggerScans,
        aiPreTriggerScans, unused184, aiScanDelay, aiScanPeriod, unused180, aiConvertDelay, aiConvertPeriod,
        aiScanClock, aiTriggerSources, aiTiming, aiRepeats, aiFIFO, aiFIFOCommand, aiScanEntry,
        aiScanListCommand, aiCalibrationSource, aiConverterOption, calibrationPWM, staticAIControl,
        // analog output
        aoPasses, unused15C, aoPassesLeft, aoTrigger, aoCommand, aoTiming, aoBuffer, aoPause, aoControl,
        aoOptions, aoDMARequests, aoPeriodStatus, aoStartTrigger, aoSamples, unused164, aoSamplesLeft,
        aoPeriod, aoUpdates, aoArmStatus, aoBusy, aoFIFO, aoFIFOCommand, aoGround, aoFIFOOrder, aoChannel,
        aoSample, pwm,
        // digital
        pfiDirection, klavShared, klavOutputA, klavDirection, klavOutputB, correlatedDMA, signalConditioning,
        serialInput, serialOutput, serialStatus, signalConditioningOutputs, signalConditioningRoute,
        portOutput, portInput, portDirection, pfiSources, pfiInput, pfiOutput, pfiFilter, klavFilter, cdiFIFO,
        cdoFIFO, correlatedStatus, correlatedCommand, cdiMode, cdoMode, cdiLines, cdoLines, risingEdges,
        changedLines, fallingEdges, missedChanges, armChangeDetection, disarmChangeDetection,
        clearChangedLines, clearMissedChanges,
        // interrupts
        aiStatus, aoStatus, aiAcknowledge, aiInterrupts, aoAcknowledge, interruptControl, aoInterrupts,
        aiEndStatus, counterRequests, counterStatus, aoFIFOInterrupts, aoFIFOAcknowledge, aoFIFOErrors,
        groupCInterrupts, groupCStatus,
        // board
        analogTrigger, frequencyOutput, configurationCommand, analogTriggerSource, analogDMA, eepromAccess,
        eepromStatus, counterDMA, unused0F, pllControl, pllSetup, pllStatus, unused268);

    // What routes, static digital lines and line filters reach by number.
    // clang-format off
    static constexpr tNumberedFields numberedFields[] = {
        {6, aiOutputControl.bits6to7}, {8, aiOutputControl.bit10},
        {3, analogTrigger.bit4}, {6, analogTrigger.bit7}, {10, analogTrigger.bits11to13},
            {11, analogTrigger.bit14, 2},
        {2, frequencyOutput.bit4}, {4, frequencyOutput.bit6}, {8, frequencyOutput.bit10, 3},
            {13, frequencyOutput.enable},
        {6, aiAcknowledge.bit5, 2}, {15, aiAcknowledge.counter0A, 2},
        {1, pfiDirection.line(0), 16},
        {1, aoArmStatus.bit0, 3}, {5, aoArmStatus.bit4, 4}, {9, aoArmStatus.bits8to11}, {10, aoArmStatus.bit12, 4},
        {1, aiEndStatus.bit0, 8}, {9, aiEndStatus.bits8to9}, {10, aiEndStatus.bit10, 2}, {14, aiEndStatus.bit14, 2},
        {1, klavShared.route(0), 4},
        {1, klavOutputA.output(0), 4},
        {1, klavDirection.bit0, 3}, {9, klavDirection.line(0), 8},
        {1, klavOutputB.output(0), 4},
        {2, signalConditioningOutputs.bit1, 2}, {4, signalConditioningOutputs.bits3to7},
        {1, portDirection.line(0), 32},
        {1, pfiSource(0), 3}, {1, pfiSource(3), 3}, {1, pfiSource(6), 3}, {1, pfiSource(9), 3}, {1, pfiSource(12), 3},
            {1, pfiSource(15)},
        {1, pfiFilter.line(0), 16},
        {1, klavFilter.line(0), 8},
        {4, pllControl.bit7},
        {1, cdiMode.clockSource}, {6, cdiMode.clockPolarity},
        {1, cdoMode.clockSource}, {6, cdoMode.clockPolarity},
        {1, staticAIControl[0].on}, {1, staticAIControl[1].on}, {1, staticAIControl[2].on}, {1, staticAIControl[3].on},
        {1, staticAIControl[4].on}, {1, staticAIControl[5].on}, {1, staticAIControl[6].on}, {1, staticAIControl[7].on},
    };
    // clang-format on

    static constexpr u8 lockCount = kLockCount;
    static constexpr bool ignoresIdleFlush = true;
    static constexpr tErrorSource source{"objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik"};
    // Designated initialisers have to follow the order in which tRegisterMapLines declares its
    // members, so a new entry goes in at its declared place and not simply at the end. A member
    // left out here gets its default value without an error.
    static constexpr tRegisterMapLines lines{.getRegisterOffset = 190,
                                             .isDirty = 251,
                                             .markDirty = 264,
                                             .clearDirty = 277,
                                             .getRegister = 318,
                                             .flushById = 388,
                                             .setFieldById = 425,
                                             .writeFieldById = 437,
                                             .flush = 22,
                                             .refresh = 27,
                                             .setField = 34,
                                             .writeField = 42,
                                             .getField = 48,
                                             .readField = 55,
                                             .badField = 71,
                                             .badValue = 76};
};

// Adds nothing to tRegisterMap but the way it is built: the base starts with the status alone, and
// the constructor body then gives it its window.
class tDravik final : public tRegisterMap<tDravikLayout> {
public:
    // Over a window that the caller releases after this object.
    tDravik(iBus* bus, tWindow window, tStatus2& status) : tRegisterMap(status)
    {
        // A derived class cannot set a base member in its initialiser list, so the window is
        // assigned here, after the base has been built and before the soft copies are reset.
        space = {bus, window};
        resetSoftCopies(status);
    }
};

// Bracket a sequence of register writes of one analog engine, which takes the values over at its end:
//
//     tAIConfigurationScope configuration(chip, status);
//
// An error inside leaves the bracket open.
class tAIConfigurationScope {
public:
    // Keeps references to both arguments, so the chip and the status have to outlive the scope.
    // Give the scope a name, as in the example above: an unnamed temporary would die at the end of
    // its own statement and close the bracket before the first register write.
    tAIConfigurationScope(tDravik& chip, tStatus2& status) : chip(chip), status(status)
    {
        chip.write(configurationCommand.beginAI, 1, status);
    }
    // Runs on every way out of the block, early returns included. A destructor cannot return an
    // error, so a failure of this write appears only in the status, and only to a caller that
    // looks at it after the closing brace.
    ~tAIConfigurationScope() { chip.write(configurationCommand.endAI, 1, status); }
    // A copy would have a destructor of its own and write endAI a second time. Deleting the copy
    // operations also leaves the class without moves.
    tAIConfigurationScope(const tAIConfigurationScope&) = delete;
    tAIConfigurationScope& operator=(const tAIConfigurationScope&) = delete;

private:
    tDravik& chip;
    tStatus2& status;
};

// The same bracket for the output engine. Both scopes write to configurationCommand but use
// different fields of it. When one is declared inside the other, the inner one closes first,
// because C++ destroys locals in reverse order.
class tAOConfigurationScope {
public:
    tAOConfigurationScope(tDravik& chip, tStatus2& status) : chip(chip), status(status)
    {
        // Opens the bracket as soon as the object exists, so register writes that belong to the
        // sequence come after the declaration.
        chip.write(configurationCommand.beginAO, 1, status);
    }
    // Uses the status given to the constructor, the same one that took the result of the opening
    // write.
    ~tAOConfigurationScope() { chip.write(configurationCommand.endAO, 1, status); }
    tAOConfigurationScope(const tAOConfigurationScope&) = delete;
    tAOConfigurationScope& operator=(const tAOConfigurationScope&) = delete;

private:
    // References, not copies: the closing write has to reach the caller's chip and report into the
    // caller's status.
    tDravik& chip;
    tStatus2& status;
};

}
