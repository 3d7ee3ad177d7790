// A route as an expert describes it: kept in the task's settings from `compile` to `release`.
#pragma once

#include "platform/qvbevfp/names.h"
#include "platform/qvwev2p/iPrimitiveSettingsManager.h"
#include "platform/qvwev2p/tRouteRegistration.h"

#include <vector>

namespace nQVWEV220 {
class tRouteSpecifier {
public:
    void initialize(iPrimitiveSettingsManager*, tStatus2&);
    void setDefaultDevice(const tGUID&, tStatus2&);
    void setSource(const tWString&, tStatus2&);
    void setDestination(const tWString&, tStatus2&);
    void setDestinations(const std::vector<tWString>&, tStatus2&);
    void setPassthroughTerminalGroupName(const std::string&, tStatus2&); // kept, no effect
    void setSignalModifiers(u32, tStatus2&);                             // 0 plain, 2 inverted; others as 0
    void attachAttributeToPolarity(i32, tStatus2&) {} // reports of this library name no attributes
    void attachAttributeToSource(i32, tStatus2&) {}
    void attachAttributeToDestination(i32, tStatus2&) {}
    void setErrorOnIdenticalTerminals(u32, tStatus2&);
    u32 expectsControlOperations(tStatus2&);
    void compile(tStatus2&); // an error leaves the earlier route
    tControlOperation getCommitControlOperation(tStatus2&);
    tControlOperation getUncommitControlOperation(tStatus2&);
    void release(tStatus2&);

    struct tRequest {
        tWString source;
        std::vector<tWString> destinations;
        std::string group;
        u32 modifiers = 0;
        u32 sourceSets = 0; // counts `setSource` calls
    };
    static tRequest lastCompiled; // for tests

private:
    void describe(tRouteSettings&, tStatus2&);
    void nameTerminals(tStatus2&) const; // in the error report

    tRequest request;
    tGUID defaultDevice;
    u32 errorOnIdenticalTerminals = 0;
    tRouteRegistration registration;
};
}
