// Keeper of the board's one analog trigger: a comparator whose thresholds come from a converter, and whose
// input is a terminal of its own or a channel of the task.
//
// All analog triggers of a task use this circuit, so they must agree on it. At each verification the owner
// calls `reset`, lets its triggers hand over what they want, and then calls `verify`, which turns it into
// settings.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "includes/qvjuv/tOptionalRange.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvbevfp/iChannelExpert.h"
#include "source/qvtarvx/iAnalogTriggerSettingsStrategy.h"
#include "source/qvtarvx/iChipAnalogTriggerSubExpert.h"
#include "source/qvtarvx/iTriggerDescriber.h"

struct tAnalogTriggerCaps;
struct tDeviceCapabilityRecord;

namespace nQVUJX100 {
// The signal that the analog trigger watches. Without a scaler its levels are volts.
struct tTriggerSourceChannel {
    tOptionalRange inputRange; // volts
    nQVJUV200::iChannelExpertScaler* scaler = nullptr;
    const tWString* channelName = nullptr; // null for a terminal
    u32 settingsValue = 0;                 // for the run-time settings
    i32 coupling = nQVBEVA100::kCouplingDC;
};

// What a trigger wants of the shared circuit, recorded with the first trigger that said so.
template <class T> class tTriggerAttribute {
public:
    tTriggerAttribute(tTriggerAspect aspect, T defaultValue = {})
        : aspect(aspect), defaultValue(defaultValue), value(defaultValue)
    {
    }
    void record(const T& newValue, iTriggerDescriber& trigger, tStatus2& status);
    void reset()
    {
        owner = nullptr;
        value = defaultValue;
    }
    const T& get() const { return value; }

private:
    tTriggerAspect aspect;
    T defaultValue, value;
    iTriggerDescriber* owner = nullptr; // null: nothing recorded
};

class tAnalogTriggerSubExpert {
public:
    tAnalogTriggerSubExpert(iTaskFacade* task, nQVWEV220::iTerminalUtilities* terminals, const tGUID& device,
                            const tDeviceCapabilityRecord& capabilities, tStatus2& status,
                            iAnalogTriggerSettingsStrategy* ownStrategy = nullptr); // not owned

    bool isDisabled() const { return !caps; } // the board has no analog trigger
    // Does the attribute name one of the trigger's own terminals?
    bool isDedicatedTerminal(tNameAttribute& source, tStatus2& status);

    // For triggers, which name themselves. The answer is the channel given or, for a terminal, the
    // terminal's.
    const tTriggerSourceChannel* verifySource(tNameAttribute& source,
                                              tAttributeEnum<nQVBEVA100::tCoupling>& coupling,
                                              const tTriggerSourceChannel* channel,
                                              iTriggerDescriber& trigger, tStatus2& status);
    void verifyLevelTrigger(i32 condition, tAttribute<double>& level, tAttribute<double>& hysteresis,
                            const tTriggerSourceChannel* channel, iTriggerDescriber& trigger,
                            tStatus2& status);
    void verifyWindowTrigger(i32 condition, tAttribute<double>& top, tAttribute<double>& bottom,
                             const tTriggerSourceChannel* channel, iTriggerDescriber& trigger,
                             tStatus2& status);

    // For the owner.
    void reset();
    void verify(tStatus2& status);
    void addCommitControlOperations(tControlOperations& to, tStatus2& status);
    void addArmControlOperations(tControlOperations& to, tStatus2& status);
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status);

private:
    enum tComparison : u32 { kNoComparison = 0, kLevelComparison = 1, kWindowComparison = 2 };
    struct tCode {
        double code = 0, volts = 0;
    };
    struct tVolts {
        double value = 0;
        bool isInverted = false; // the channel's scale falls while the volts rise
    };

    tOptionalRange getRepresentableRange(const tTriggerSourceChannel& channel, tStatus2& status) const;
    tOptionalRange getLevelRange(const tTriggerSourceChannel& channel, tStatus2& status) const;
    i32 roundToCode(double value) const;
    tCode codeOf(double volts, const tOptionalRange& range, const tTriggerSourceChannel& channel,
                 tStatus2& status) const;
    tVolts toVolts(double value, const tTriggerSourceChannel& channel, tStatus2& status) const;
    double fromVolts(double volts, const tTriggerSourceChannel& channel, tStatus2& status) const;

    // The representable range, in the channel's units and in volts.
    struct tLimits {
        double low, high;
        double minimum, maximum;
        u32 indicator;
    };
    tLimits getLimits(const tOptionalRange& range, const tTriggerSourceChannel& channel) const;
    void reportOutside(tAttribute<double>& attribute, const tLimits& limits,
                       const tTriggerSourceChannel& channel, u32 line, tStatus2& status) const;

    struct tConverted {
        i32 condition;
        tCode first, second; // level and hysteresis, or top and bottom
    };
    void convertLevel(tConverted& result, tAttribute<double>& level, tAttribute<double>& hysteresis,
                      const tTriggerSourceChannel& channel, tStatus2& status);
    void convertWindow(tConverted& result, tAttribute<double>& top, tAttribute<double>& bottom,
                       const tTriggerSourceChannel& channel, tStatus2& status);

    iTaskFacade* task;
    nQVWEV220::iTerminalUtilities* terminals;
    tGUID device;
    const tAnalogTriggerCaps* caps; // null: disabled
    std::unique_ptr<iChipAnalogTriggerSubExpert> chip;
    tAnalogTriggerDefaultSettingsStrategy defaultSettings;
    iAnalogTriggerSettingsStrategy& settings;
    tOptionalRange codeRange; // of the converter
    tTriggerSourceChannel terminalChannel;

    u32 settingsValue = 0;
    u32 sourceSelector = 1; // a channel of the task
    u32 isCoupledAC = 0;
    double hysteresisVolts = 0; // 0 below one code
    double codeStepVolts = 0;

    tTriggerAttribute<u32> comparison{tTriggerAspect::type, kNoComparison};
    tTriggerAttribute<tWString> source{tTriggerAspect::source};
    tTriggerAttribute<i32> coupling{tTriggerAspect::coupling, nQVBEVA100::kCouplingDC};
    tTriggerAttribute<i32> condition{tTriggerAspect::slope, nQVBEVA100::kAboveLevel};
    tTriggerAttribute<double> levelCode{tTriggerAspect::level};
    tTriggerAttribute<double> hysteresisCode{tTriggerAspect::hysteresis};
    tTriggerAttribute<i32> windowCondition{tTriggerAspect::windowCondition, nQVBEVA100::kInsideWindow};
    tTriggerAttribute<double> windowTopCode{tTriggerAspect::windowTop};
    tTriggerAttribute<double> windowBottomCode{tTriggerAspect::windowBottom};
    tTriggerAttribute<tOptionalRange> sourceRange{tTriggerAspect::sourceChannel};
};
}
