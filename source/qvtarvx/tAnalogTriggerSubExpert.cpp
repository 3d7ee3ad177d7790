/*
 * Collects what the triggers of a task want of the one analog trigger circuit and turns it into
 * run-time settings. A trigger goes through verifySource first and hands the channel it answers to
 * verifyLevelTrigger or verifyWindowTrigger, which convert the levels to codes and record them.
 * The records are the shared state: the first trigger sets a value, and a later one with a
 * different value is a conflict. `verify` then picks the comparator mode and both thresholds from
 * the records, commits the settings and clears the records.
 */
#include "source/qvtarvx/tAnalogTriggerSubExpert.h"

#include "includes/qvhavr/createAs.h"
#include "includes/qvhavr/tErrorSource.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/tReport.h"
#include "source/qvtarvx/tTARVAttributeMap.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/tAnalogTriggerSubExpert"};

// How the run-time settings name the comparison.
enum tTriggerMode : u32 {
    kBelow = 0,
    kAbove = 1,
    kInside = 2,
    kAboveWithHysteresis = 3,
    kBelowWithHysteresis = 4
};

std::vector<std::u16string> wide(tTerminalNames names)
{
    std::vector<std::u16string> list;
    // Each char becomes one UTF-16 unit, which is right only for ASCII names.
    for (const std::string_view name : names) list.emplace_back(name.begin(), name.end());
    return list;
}
}

// The first caller becomes the owner and its value stands. Later callers with an equal value pass
// silently; a different one gives -200261, with the attributes of both triggers in the report, and
// the first value stays. After an earlier error nothing is recorded, so a failed conversion leaves
// no half-made wish behind.
template <class T>
void tTriggerAttribute<T>::record(const T& newValue, iTriggerDescriber& trigger, tStatus2& status)
{
    if (status.code < 0) return;
    if (!owner) {
        value = newValue;
        owner = &trigger;
    } else if (!(newValue == value)) {
        constexpr tErrorSource kRecordSource{"source/qvtarvx/tTriggerAttribute"};
        tReport report;
        trigger.describe(aspect, report);
        owner->describe(aspect, report);
        kRecordSource.report(status, -200261, 50, report);
    }
}

tAnalogTriggerSubExpert::tAnalogTriggerSubExpert(iTaskFacade* task, nQVWEV220::iTerminalUtilities* terminals,
                                                 const tGUID& device,
                                                 const tDeviceCapabilityRecord& capabilities,
                                                 tStatus2& status,
                                                 iAnalogTriggerSettingsStrategy* ownStrategy)
    : task(task),
      terminals(terminals),
      device(device),
      caps(capabilities.ai ? capabilities.ai->trigger : nullptr),
      settings(ownStrategy ? *ownStrategy : defaultSettings)
{
    // On a board without the trigger, or when the chip expert cannot be made, chip stays null and
    // the settings strategy is never initialised. That is why the other methods test caps or chip
    // before they use either.
    if (status.code < 0 || !caps) return;
    chip = createAs<iChipAnalogTriggerSubExpert>(caps->classes->chipSubExpert, status);
    if (!chip) return;
    chip->initialize(terminals, this->device);
    settings.initialize(task, capabilities, device, status);
    // The upper end is one past the last code: 12 bits give 0 to 4096, while the highest code is
    // 4095.
    codeRange = {0.0, std::ldexp(1.0, static_cast<int>(caps->resolutionBits))};
    // The trigger's own terminals share this fixed range. The scaler stays null, so their levels
    // are volts.
    terminalChannel.inputRange = {caps->low, caps->high};
}

// Compares the terminal's local name with the list in the board's record. Without an analog
// trigger there is no list to read, and the answer is false.
bool tAnalogTriggerSubExpert::isDedicatedTerminal(tNameAttribute& attribute, tStatus2& status)
{
    if (status.code < 0 || isDisabled()) return false;
    tGUID owner;
    std::string localName;
    terminals->getTerminalDeviceAndName(attribute.getCoercedValue(status), device, owner, localName, status);
    const tWString name(std::u16string(localName.begin(), localName.end()));
    const std::vector<std::u16string> dedicated = wide(caps->terminals);
    return std::any_of(dedicated.begin(), dedicated.end(),
                       [&](const auto& own) { return name == tWString(own); });
}

// For a terminal the answer points to a member of this object, so it must not be used after the
// object is gone. When the terminal is not one of the trigger's own, the null that came in goes
// back, and the level and window methods then do nothing.
const tTriggerSourceChannel* tAnalogTriggerSubExpert::verifySource(
    tNameAttribute& sourceAttribute, tAttributeEnum<nQVBEVA100::tCoupling>& couplingAttribute,
    const tTriggerSourceChannel* channel, iTriggerDescriber& trigger, tStatus2& status)
{
    if (status.code < 0 || !chip) return channel;
    // An earlier source may have lent its coupling.
    startAnew(status, couplingAttribute);
    if (!channel) {
        if (!isDedicatedTerminal(sourceAttribute, status)) {
            const tReport report =
                tReport().attribute(sourceAttribute).item(kValidNamesItem, wide(caps->terminals));
            kSource.report(status, -200265, 225, report);
            return channel;
        }
        tWString fullName;
        terminals->resolveTerminalName(sourceAttribute.getCoercedValue(status), device, fullName, status);
        // The resolved name replaces the user's before it is recorded, so two triggers that spell
        // the same terminal differently still agree.
        sourceAttribute.setCoercedValue(fullName, status);
        chip->verifySource(fullName, status);
        sourceSelector = chip->getSourceSelector();
        channel = &terminalChannel;
    } else {
        constexpr i32 kChannelCoupling = 100;
        settingsValue = channel->settingsValue;
        sourceSelector = 1;
        // A channel brings its own coupling. A coupling that the user has set must match it; if
        // none is set, the attribute takes over the channel's.
        if (couplingAttribute.isAttributeValueSet() &&
            couplingAttribute.getCoercedValue(status) != channel->coupling)
            kSource.report(status, -200261, 258,
                           tReport()
                               .attribute(sourceAttribute)
                               .attribute(couplingAttribute)
                               .enumeration(kChannelCoupling, channel->coupling));
        else
            couplingAttribute.setCoercedValue(channel->coupling, status);
    }

    const i32 wantedCoupling = couplingAttribute.getCoercedValue(status);
    source.record(sourceAttribute.getCoercedValue(status), trigger, status);
    coupling.record(wantedCoupling, trigger, status);
    if (wantedCoupling == nQVBEVA100::kCouplingAC) isCoupledAC = 1;
    if (wantedCoupling == nQVBEVA100::kCouplingDC) isCoupledAC = 0;
    return channel;
}

// The strategy's computeLevelRange has to run before the conversion, which maps volts through
// codeRange. The comparison is recorded ahead of the levels, so a level trigger that meets a
// window trigger is reported as a conflict of types. The condition comes from the conversion, not
// from `wanted`, since a falling scale turns it round.
void tAnalogTriggerSubExpert::verifyLevelTrigger(i32 wanted, tAttribute<double>& level,
                                                 tAttribute<double>& hysteresis,
                                                 const tTriggerSourceChannel* channel,
                                                 iTriggerDescriber& trigger, tStatus2& status)
{
    if (status.code < 0 || !chip || !channel) return;
    settings.computeLevelRange(codeRange, *channel, status);
    tConverted converted{wanted, {}, {}};
    convertLevel(converted, level, hysteresis, *channel, status);
    comparison.record(kLevelComparison, trigger, status);
    sourceRange.record(channel->inputRange, trigger, status);
    condition.record(converted.condition, trigger, status);
    // Codes are compared, not the user's levels: two levels that round to the same code are no
    // conflict.
    levelCode.record(converted.first.code, trigger, status);
    hysteresisCode.record(converted.second.code, trigger, status);
}

void tAnalogTriggerSubExpert::verifyWindowTrigger(i32 wanted, tAttribute<double>& top,
                                                  tAttribute<double>& bottom,
                                                  const tTriggerSourceChannel* channel,
                                                  iTriggerDescriber& trigger, tStatus2& status)
{
    if (status.code < 0 || !chip || !channel) return;
    settings.computeLevelRange(codeRange, *channel, status);
    tConverted converted{wanted, {}, {}};
    convertWindow(converted, top, bottom, *channel, status);
    comparison.record(kWindowComparison, trigger, status);
    sourceRange.record(channel->inputRange, trigger, status);
    windowCondition.record(converted.condition, trigger, status);
    windowTopCode.record(converted.first.code, trigger, status);
    windowBottomCode.record(converted.second.code, trigger, status);
}

// Also drops the pointers to the describers. When `verify` stops on an error it does not come
// here, so the owner's call before the next round is what clears the old records.
void tAnalogTriggerSubExpert::reset()
{
    comparison.reset();
    source.reset();
    coupling.reset();
    condition.reset();
    levelCode.reset();
    hysteresisCode.reset();
    windowCondition.reset();
    windowTopCode.reset();
    windowBottomCode.reset();
    sourceRange.reset();
}

void tAnalogTriggerSubExpert::verify(tStatus2& status)
{
    if (status.code < 0 || !chip) return;
    // No trigger has recorded anything, so the settings are given back instead of committed.
    if (comparison.get() == kNoComparison) {
        settings.release(status);
        return reset();
    }
    const tOptionalRange& range = sourceRange.get();
    if (!range.isKnown() || range.span(status) < 0) return kSource.report(status, -50150, 875);

    // convertLevel has set the hysteresis to 0 if it is less than one code step, and the mode
    // without hysteresis is then chosen.
    const bool hasHysteresis = !(hysteresisVolts < codeStepVolts);
    // These are the thresholds of a window; a level trigger replaces them below.
    double high = windowTopCode.get(), low = windowBottomCode.get();
    tTriggerMode mode = kInside;
    if (comparison.get() == kLevelComparison && condition.get() == nQVBEVA100::kAboveLevel) {
        // When triggering above, the hysteresis threshold lies under the level: level code 3072
        // and hysteresis code 2048 give high 3072, low 2048. When triggering below, it lies over
        // the level, so the two change places.
        high = levelCode.get(), low = hysteresisCode.get();
        mode = hasHysteresis ? kAboveWithHysteresis : kAbove;
    } else if (comparison.get() == kLevelComparison) {
        high = hysteresisCode.get(), low = levelCode.get();
        mode = hasHysteresis ? kBelowWithHysteresis : kBelow;
    }
    // Rounds again because a code that the strategy converted itself has not been through
    // roundToCode. A negative code keeps its bit pattern: -5 becomes 0xFFFFFFFB.
    const auto wordOf = [&](double code) { return static_cast<u32>(roundToCode(code)); }; // with its sign
    settings.setValues({sourceSelector, mode, wordOf(high), wordOf(low), settingsValue, isCoupledAC}, status);
    settings.commit(status);
    reset();
}

void tAnalogTriggerSubExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    // A chip expert exists only if the constructor got as far as initialising the settings;
    // without one there is nothing to add. The same holds for arm and uncommit.
    if (chip) settings.addControlOperation(nQVDOSK100::kCommit, to, status);
}

void tAnalogTriggerSubExpert::addArmControlOperations(tControlOperations& to, tStatus2& status)
{
    if (chip) settings.addControlOperation(nQVDOSK100::kArm, to, status);
}

void tAnalogTriggerSubExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (chip) settings.addControlOperation(nQVDOSK100::kUncommit, to, status);
}
}
