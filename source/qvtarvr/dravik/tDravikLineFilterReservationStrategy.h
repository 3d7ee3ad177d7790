// Lends the board's line filters to any number of tasks, as long as they want the same setting on each line
// that they share.
#pragma once

#include "source/qvtarvr/dravik/tDravikLineFilterIdentifier.h"
#include "source/qvtarvr/resourcePools.h"

namespace nQVUJP100 {
class tPCIDravikLineFilterPrimitive;
}

namespace nQVUJR100 {
class tDravikLineFilterReservationStrategy final : public iReservationStrategy {
public:
    // By a tDravikLineFilterIdentifier. A refusal changes nothing.
    u32 reserve(const iResourceIdentifier& wanted, tStatus2& status) override;
    void release(const iResourceIdentifier& lent, tStatus2& status) override;
    bool isInUse() const;

private:
    struct tLine {
        u32 users = 0;
        u32 setting = kNoFilter; // of the users
    };
    std::array<tLine, 16> pfiLines;
    std::array<tLine, 8> klavLines;
};
using tDravikLineFilterResourcePool =
    tStrategyResourcePool<nQVUJP100::tPCIDravikLineFilterPrimitive*, tDravikLineFilterReservationStrategy>;
}
