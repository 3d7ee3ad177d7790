// One trigger of a task: its type, the digital or analog signal that it watches, and the terminals to which
// it is exported. A verification turns it into routes; analog triggers also configure the board's analog
// trigger.
//
// Only the attributes of the chosen type count. The others keep their values.
#pragma once

#include "source/qvtarvx/iTriggerDescriber.h"
#include "source/qvtarvx/tAnalogTriggerSubExpert.h"
#include "source/qvtarvx/tInputRouteExpert.h"
#include "source/qvtarvx/tOutputRouteExpert.h"

namespace nQVUJX100 {
struct tTriggerIDs {
    i32 type, exports, digitalSource, digitalPolarity;
    i32 source, slope, level, hysteresis, coupling;
    i32 windowSource, windowCondition, windowTop, windowBottom, windowCoupling;
    i32 terminal;
};

// What a verification of the owner is about.
struct tTriggerRequest {
    tAttributeEnum<nQVBEVA100::tSampleTimingType>& sampleTiming;
    tAnalogTriggerSubExpert& analogTrigger;
    const tTriggerSourceChannel* sourceChannel; // null: none of the task's channels
};

class tTriggerExpert : public iTriggerDescriber {
public:
    void addCommitControlOperations(tControlOperations& to, tStatus2& status);
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status);

    // Of a task that has no such trigger. The next verification that finds one builds them anew.
    void releaseRoutes(tStatus2& status);

    // The attribute that names a channel of the task as the signal; null: the trigger uses none.
    tNameAttribute* getChannelSourceAttribute(tAnalogTriggerSubExpert& analogTrigger, tStatus2& status);
    void describe(tTriggerAspect aspect, tReport& report) override;

    tAttributeObservable<i32> triggerType;

protected:
    struct tKind; // what tells edge from level triggers
    static const tKind kEdgeTrigger, kLevelTrigger;

    // The terminal is the trigger's own on the board, for example "ai/StartTrigger".
    tTriggerExpert(const tKind& kind, const tTriggerIDs& ids, bool hasAnalogTrigger,
                   const char16_t* terminal);
    void initializeTrigger(const tRouteSite& site, i32 exportsID, tStatus2& status);

    // Drives the trigger's terminal, from the source given while the type is "none".
    void verifyTrigger(const tTriggerRequest& request, const char16_t* noneSource, tStatus2& status);

    virtual tInputRouteExpert& getInputRoute() = 0;
    virtual void specifyDigitalRoute(const tWString& target, tStatus2& status) = 0;
    virtual void describeDigitalPolarity(tReport& report) = 0;

    const char16_t* const terminal;

private:
    void describeDigital(tTriggerAspect aspect, tReport& report);
    void describeWindow(tTriggerAspect aspect, tReport& report);
    void describeLevel(tTriggerAspect aspect, tReport& report);
    void reportUnavailable(tStatus2& status);
    void verifyDigital(tStatus2& status);
    void verifyLevel(const tTriggerRequest& request, tStatus2& status);
    void verifyWindow(const tTriggerRequest& request, tStatus2& status);

    const tKind& kind;
    const bool hasAnalogTrigger;
    tOutputRouteExpert exportRoute;
    tTextAttribute triggerTerminal; // its full name

    // The analog edge or level
    tAttributeObservable<tWString, nQVJUV200::tChannelNameAttributeSerializationStrategy> source;
    tAttributeEnum<nQVBEVA100::tSlope> slope; // the active level of a level trigger
    tAttributeObservable<double> level, hysteresis;
    tAttributeEnum<nQVBEVA100::tCoupling> coupling;
    // The analog window
    tAttributeObservable<tWString, nQVJUV200::tChannelNameAttributeSerializationStrategy> windowSource;
    tAttributeEnum<nQVBEVA100::tWindowTriggerCondition1> windowCondition;
    tAttributeObservable<double> windowTop, windowBottom;
    tAttributeEnum<nQVBEVA100::tCoupling> windowCoupling;
};

// A trigger at an edge of its signal.
class tEdgeTriggerExpert : public tTriggerExpert {
protected:
    tEdgeTriggerExpert(const tRouteSite& site, const tTriggerIDs& ids, bool hasAnalogTrigger,
                       const char16_t* terminal, tStatus2& status);
    tInputRouteExpert& getInputRoute() override { return digitalRoute; }
    void specifyDigitalRoute(const tWString& target, tStatus2& status) override;
    void describeDigitalPolarity(tReport& report) override;

private:
    tEdgeInvertibleInputRouteExpert digitalRoute;
};

// A trigger that holds while its signal has a level. The board's pause terminals have the opposite polarity.
class tLevelTriggerExpert : public tTriggerExpert {
protected:
    tLevelTriggerExpert(const tRouteSite& site, const tTriggerIDs& ids, bool hasAnalogTrigger,
                        const char16_t* terminal, tStatus2& status);
    tInputRouteExpert& getInputRoute() override { return digitalRoute; }
    void specifyDigitalRoute(const tWString& target, tStatus2& status) override;
    void describeDigitalPolarity(tReport& report) override;

private:
    tLevelInvertibleInputRouteExpert digitalRoute;
};
}
