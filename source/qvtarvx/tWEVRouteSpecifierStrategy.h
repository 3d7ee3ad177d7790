// The strategy that hands everything to the routing library's own route specifier.
#pragma once

#include "platform/qvwev2p/tRouteSpecifier.h"
#include "source/qvtarvx/iRouteSpecifierStrategy.h"

namespace nQVUJX100 {
// Adds no checks and no state of its own: each call and its status go straight to the specifier,
// so the order of calls and the error behaviour are those of the routing library. The exception is
// initialize, which first has to find the settings manager in the task.
class tWEVRouteSpecifierStrategy : public iRouteSpecifierStrategy {
public:
    QV_OBJECT(tWEVRouteSpecifierStrategy, iRouteSpecifierStrategy)
    void initialize(iTaskFacade* task, tStatus2& status) override;
    void setDefaultDevice(const tGUID& device, tStatus2& status) override
    {
        specifier.setDefaultDevice(device, status);
    }
    void setSource(const tWString& terminal, tStatus2& status) override
    {
        specifier.setSource(terminal, status);
    }
    void setDestination(const tWString& terminal, tStatus2& status) override
    {
        specifier.setDestination(terminal, status);
    }
    void setDestinations(const std::vector<tWString>& terminals, tStatus2& status) override
    {
        specifier.setDestinations(terminals, status);
    }
    void setPassthroughTerminalGroupName(const std::string& group, tStatus2& status) override
    {
        specifier.setPassthroughTerminalGroupName(group, status);
    }
    void setSignalModifiers(u32 modifiers, tStatus2& status) override
    {
        specifier.setSignalModifiers(modifiers, status);
    }
    // The attach methods pass on attribute ids, not the attributes or their values.
    void attachAttributeToPolarity(i32 id, tStatus2& status) override
    {
        specifier.attachAttributeToPolarity(id, status);
    }
    void attachAttributeToSource(i32 id, tStatus2& status) override
    {
        specifier.attachAttributeToSource(id, status);
    }
    void attachAttributeToDestination(i32 id, tStatus2& status) override
    {
        specifier.attachAttributeToDestination(id, status);
    }
    void setErrorOnIdenticalTerminals(u32 flag, tStatus2& status) override
    {
        specifier.setErrorOnIdenticalTerminals(flag, status);
    }
    u32 expectsControlOperations(tStatus2& status) override
    {
        return specifier.expectsControlOperations(status);
    }
    void compile(tStatus2& status) override { specifier.compile(status); }
    // Only fetches the operation and returns it by value. Nothing is sent to the task here; that
    // is left to the caller, and the same goes for the uncommit.
    tControlOperation getCommitControlOperation(tStatus2& status) override
    {
        return specifier.getCommitControlOperation(status);
    }
    tControlOperation getUncommitControlOperation(tStatus2& status) override
    {
        return specifier.getUncommitControlOperation(status);
    }
    void release(tStatus2& status) override { specifier.release(status); }

private:
    // Held by value, so each strategy has its own specifier, which lives exactly as long as the
    // strategy.
    nQVWEV220::tRouteSpecifier specifier;
};

// Carries no data: its type is the whole message. createRouteSpecifierStrategy casts a block to
// this class and builds the strategy above when the cast succeeds.
class tWEVRouteSpecifierStrategyParamBlock : public iRouteSpecifierStrategyParamBlock {
public:
    QV_OBJECT(tWEVRouteSpecifierStrategyParamBlock, iRouteSpecifierStrategyParamBlock)
};
}
