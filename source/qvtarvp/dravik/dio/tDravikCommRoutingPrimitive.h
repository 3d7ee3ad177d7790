// Connects a signal-conditioning chassis to lines of the board, and borrows these lines as long as the
// connection stands.
#pragma once

#include "platform/qvfawp/iImmedDigPrim.h"

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
// Lends digital lines, by mask, so that no task takes them.
class iDigReserver {
public:
    virtual ~iDigReserver() = default;
    virtual void reserveLines(u32 lines, tStatus2& status) = 0;
    virtual void releaseLines(u32 lines, tStatus2& status) = 0;
};

class tDravikCommRoutingPrimitive final : public nQVFIP100::iVORMCommRoutingPrim {
public:
    enum tRoute : u32 { kLineRoute = 1, kEnableRoute = 2, kBothRoutes = 3 };

    // Without port lines (null) there is only the enable route.
    tDravikCommRoutingPrimitive(nQVUJRLP100::nDravik::tDravik& chip, nQVFIP100::iImmedDigPrim* portLines,
                                tStatus2& status);

    // Borrowed; null until set. No route without both.
    void setPortLineReserver(iDigReserver* reserver, const tStatus2& status);
    void setPFILineReserver(iDigReserver* reserver, const tStatus2& status);

    void connect(u32 routes, tStatus2& status) override;
    void disconnect(u32 routes, tStatus2& status) override; // this and the next work on an error status too
    void disconnectAll(tStatus2& status) override { disconnect(kBothRoutes, status); }

private:
    struct tLoan {
        iDigReserver* reserver;
        const u32 lines;
        bool isHeld;

        bool take(tStatus2& status); // true: with this call
        void giveBack(tStatus2& status);
    };
    void reserveLines(tStatus2& status);
    void connectLines(tStatus2& status);
    void connectEnable(tStatus2& status);
    void disconnectLines(tStatus2& status);
    void disconnectEnable(tStatus2& status);

    nQVUJRLP100::nDravik::tDravik& chip;
    nQVFIP100::iImmedDigPrim* const portLines;
    tLoan portLoan{nullptr, 0x17, false}; // lines 0, 1, 2 and 4
    tLoan pfiLoan{nullptr, 0x400, false}; // line 10
};
}
