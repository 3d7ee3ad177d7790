// Routes whose source terminal is an attribute of the task, and the two kinds whose polarity is one too.
#pragma once

#include "includes/qvjuv/tAttribute.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvx/tRouteExpert.h"

namespace nQVUJX100 {
// Does an empty source, or "OnboardClock", stand for the default one?
enum class tOnboardDefault : bool { refused, allowed };

class tInputRouteExpert : public tRouteExpert {
public:
    tInputRouteExpert(const tRouteSite& site, i32 sourceID, tOnboardDefault onboardDefault, tStatus2& status);

    bool isDefaultSource(tStatus2& status);
    virtual void specifyInputRoute(const tWString& destination, u32 modifiers, tStatus2& status,
                                   const std::string& group = {});
    void resolveSource(tStatus2& status); // the coerced value becomes the terminal's full name

    tTextAttribute sourceAttribute;

private:
    bool isDefaultMarker(const tWString& source) const;
    const tWString& getResolvedDefault(tStatus2& status);

    tOnboardDefault onboardDefault;
    tWString resolvedDefault; // empty until it is needed
    tWString resolvedSource;  // as the last route left it in the attribute
};

class tEdgeInvertibleInputRouteExpert : public tInputRouteExpert {
public:
    tEdgeInvertibleInputRouteExpert(const tRouteSite& site, i32 sourceID, i32 edgeID,
                                    tOnboardDefault onboardDefault, tStatus2& status);

    void specifySingleRouteWithEdge(const tWString& source, const tWString& destination, tStatus2& status,
                                    const std::string& group = {});
    void specifyInputRouteWithEdge(const tWString& destination, tStatus2& status,
                                   const std::string& group = {});

    tAttributeEnum<nQVBEVA100::tEdge> edgeAttribute;

private:
    u32 getEdgeModifiers(tStatus2& status);
};

class tLevelInvertibleInputRouteExpert : public tInputRouteExpert {
public:
    tLevelInvertibleInputRouteExpert(const tRouteSite& site, i32 sourceID, i32 levelID, bool invertPolarity,
                                     tOnboardDefault onboardDefault, tStatus2& status);

    void specifySingleRoute(const tWString& source, const tWString& destination, u32 modifiers,
                            tStatus2& status, const std::string& group = {}) override;
    void specifyInputRoute(const tWString& destination, u32 modifiers, tStatus2& status,
                           const std::string& group = {}) override;
    void specifyInputRouteWithLevel(const tWString& destination, tStatus2& status,
                                    const std::string& group = {});

    tAttributeEnum<nQVBEVA100::tLevel> levelAttribute;

private:
    u32 invert(u32 modifiers) const; // only where the terminal has the opposite polarity

    bool invertPolarity;
};
}
