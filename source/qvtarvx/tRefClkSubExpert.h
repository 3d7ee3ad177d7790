// The clock to which the board's PLL locks: its source, its rate, and the setting that belongs to the rate.
#pragma once

#include "source/qvtarvx/tInputRouteExpert.h"

struct tTimebaseCaps;

namespace nQVUJX100 {
class tRefClkSubExpert {
public:
    tRefClkSubExpert(const tRouteSite& site, const tTimebaseCaps& caps, tStatus2& status);

    void verify(tStatus2& status);
    void addCommitControlOperations(tControlOperations& to, tStatus2& status);
    void addUncommitControlOperations(tControlOperations& to, tStatus2& status);

private:
    bool isSource(const char16_t* terminal, tStatus2& status) const;
    void selectFixedRate(double frequency, u32 line, tStatus2& status);
    void routeRateSetting(tStatus2& status);

    nQVWEV220::iTerminalUtilities* terminals;
    const tGUID* device;
    const tTimebaseCaps& caps;
    tAttribute<double> rate{nQVBEVA100::kReferenceClockRate};
    tRouteExpert rateRoute;
    tInputRouteExpert sourceRoute;
};
}
