// The resource pool of the process: boards enter their resources, supervisors reserve them.
#pragma once

#include "platform/qvvoskp/pools.h"

namespace nQVDOSK100 {
class tResourcePool { // one per process
public:
    static tResourcePool* instance(tStatus2&);
    void addResource(const iResourceIdentifier&, iLeafResourcePool*, tStatus2&);
    void removeResource(const iResourceIdentifier&, tStatus2&);
    iResourcePool* reserveResource(const iResourceIdentifier&, iRuntimeFacade* holder, tStatus2&);
    void releaseResource(const iResourceIdentifier&, iRuntimeFacade* holder, tStatus2&);
};
}
