// The resource pool of the process: boards enter their resources, supervisors reserve them.
#pragma once

#include "platform/qvvoskp/pools.h"
#include "platform/qvvoskp/resourceIdentifiers.h"

#include <memory>
#include <vector>

namespace nQVDOSK100 {
class tResourcePool { // one per process
public:
    static tResourcePool* instance(tStatus2&);
    void addResource(const iResourceIdentifier&, iLeafResourcePool*, tStatus2&);
    void removeResource(const iResourceIdentifier&, tStatus2&);
    iResourcePool* reserveResource(const iResourceIdentifier&, iRuntimeFacade* holder, tStatus2&);
    void releaseResource(const iResourceIdentifier&, iRuntimeFacade* holder, tStatus2&);

private:
    struct tGrant {
        iRuntimeFacade* holder;
        std::unique_ptr<iResourceIdentifier> lent; // what the strategy got, and gets back
    };
    struct tEntry {
        std::unique_ptr<iResourceIdentifier> identifier;
        iLeafResourcePool* pool;
        iReservationStrategy* strategy;
        std::vector<tGrant> grants;
    };
    struct tBoardHold {
        tGUIDIdentifier board;
        iRuntimeFacade* holder;
    };

    tEntry* find(const iResourceIdentifier&);
    bool isBoardHeld(const iResourceIdentifier& resource) const;
    void reserveBoard(const tGUIDIdentifier&, iRuntimeFacade* holder, tStatus2&);

    std::vector<tEntry> entries;
    std::vector<tBoardHold> boardHolds;
};
}
