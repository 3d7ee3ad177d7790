// One signal route of a task on one board, from a source terminal to one or more destinations. Owners specify
// it at each verification, and at commit and uncommit add its control operations to the task's.
#pragma once

#include "platform/qvwev2p/iTerminalUtilities.h"
#include "source/qvtarvx/iRouteSpecifierStrategy.h"
#include "source/qvtarvx/tSettingsManager.h"

namespace nQVUJX100 {
class tTARVAttributeMap;

// What routes take from their owner, which keeps all of it alive.
struct tRouteSite {
    iTaskFacade* task = nullptr;
    nQVWEV220::iTerminalUtilities* terminals = nullptr;
    const tGUID* device = nullptr;
    const iRouteSpecifierStrategyParamBlock* strategy = nullptr; // needed only while routes are made
    tTARVAttributeMap* attributes = nullptr;                     // takes the routes' attributes
};

enum tSignalModifiers : u32 { kPlainSignal = 0, kInvertedSignal = 2 };

class tRouteExpert {
public:
    tRouteExpert() = default;
    tRouteExpert(const tRouteExpert&) = delete;
    tRouteExpert& operator=(const tRouteExpert&) = delete;
    virtual ~tRouteExpert() = default;

    void initialize(const tRouteSite& site, tStatus2& status);
    void releaseRoute(tStatus2& status);

    // `group` names the terminals through which the route may pass; empty: any.
    virtual void specifyRoute(const tWString& source, const std::vector<tWString>& destinations,
                              u32 modifiers, tStatus2& status, const std::string& group = {});
    virtual void specifySingleRoute(const tWString& source, const tWString& destination, u32 modifiers,
                                    tStatus2& status, const std::string& group = {});
    virtual void addCommitControlOperations(tControlOperations& to, tStatus2& status);
    virtual void addUncommitControlOperations(tControlOperations& to, tStatus2& status);

protected:
    // False with -50004 on a route whose initialisation failed.
    bool isReady(tStatus2& status) const;
    void compile(u32 modifiers, const std::string& group, tStatus2& status);
    tWString resolve(const tWString& terminal, tStatus2& status) const; // its full name

    const tGUID* device = nullptr;
    nQVWEV220::iTerminalUtilities* terminals = nullptr;
    std::unique_ptr<iRouteSpecifierStrategy> strategy;
    bool routeChanged = true; // the strategy has another source than the source attribute names
};
}
