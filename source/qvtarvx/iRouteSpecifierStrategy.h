// How route experts reach the routing library. The class of the parameter block that an owner hands to its
// routes selects the strategy.
#pragma once

#include "platform/qvbevfp/names.h"
#include "platform/qvvoskp/tControlOperation.h"

#include <memory>
#include <string>
#include <vector>

namespace nQVUJX100 {
// Abstract interface through which a route is described, compiled and turned into control
// operations. The setters take the device, the terminals and the modifiers, and the attach methods
// take attribute IDs. compile has no input of its own, so an implementation must keep what the
// setters gave it. Each method reports through status, including those that return a value.
class iRouteSpecifierStrategy : public virtual tObject {
public:
    QV_CLASS_ID(iRouteSpecifierStrategy, tObject)
    virtual void initialize(iTaskFacade* task, tStatus2& status) = 0;
    virtual void setDefaultDevice(const tGUID& device, tStatus2& status) = 0;
    virtual void setSource(const tWString& terminal, tStatus2& status) = 0;
    virtual void setDestination(const tWString& terminal, tStatus2& status) = 0;
    virtual void setDestinations(const std::vector<tWString>& terminals, tStatus2& status) = 0;
    virtual void setPassthroughTerminalGroupName(const std::string& group, tStatus2& status) = 0;
    virtual void setSignalModifiers(u32 modifiers, tStatus2& status) = 0;
    virtual void attachAttributeToPolarity(i32 attributeID, tStatus2& status) = 0;
    virtual void attachAttributeToSource(i32 attributeID, tStatus2& status) = 0;
    virtual void attachAttributeToDestination(i32 attributeID, tStatus2& status) = 0;
    virtual void setErrorOnIdenticalTerminals(u32 flag, tStatus2& status) = 0;
    virtual u32 expectsControlOperations(tStatus2& status) = 0;
    virtual void compile(tStatus2& status) = 0;
    // Returned by value, like its uncommit counterpart, so the caller holds its own operation and
    // adds it where its order requires.
    virtual tControlOperation getCommitControlOperation(tStatus2& status) = 0;
    virtual tControlOperation getUncommitControlOperation(tStatus2& status) = 0;
    virtual void release(tStatus2& status) = 0;
};

// Has no data of its own: a derived class serves as the key by which createRouteSpecifierStrategy
// picks the strategy, and can carry whatever that strategy needs. The factory takes it by const
// reference and gives the caller ownership of the strategy.
class iRouteSpecifierStrategyParamBlock : public virtual tObject {
public:
    QV_CLASS_ID(iRouteSpecifierStrategyParamBlock, tObject)
};

// Null with -89000 when no strategy belongs to the block.
std::unique_ptr<iRouteSpecifierStrategy>
createRouteSpecifierStrategy(const iRouteSpecifierStrategyParamBlock& block, tStatus2& status);
}
