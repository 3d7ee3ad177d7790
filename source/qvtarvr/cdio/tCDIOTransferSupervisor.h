// What the supervisors of the clocked-digital transfers that run by themselves have in common: the steps of a
// run, which are operations of the transfer.
#pragma once

#include "source/qvtarvr/tActionSupervisor.h"

namespace nQVUJR100 {
template <class Self, class Direction> class tCDIOTransferSupervisor
    : public tActionSupervisor<Self, typename Direction::tTransfer, typename Direction::tSettings> {
    using tBase = tActionSupervisor<Self, typename Direction::tTransfer, typename Direction::tSettings>;
    using tTransfer = typename Direction::tTransfer;

protected:
    tCDIOTransferSupervisor() : tBase(Direction::kErrors, kActions) {}

private:
    // clang-format off
    static constexpr typename tBase::tAction kActions[] = {
        {nQVDOSK100::kCommit,   tBase::template up<&tTransfer::commit>,     tBase::kCommitted},
        {nQVDOSK100::kArm,      tBase::template up<&tTransfer::arm>,        tBase::kArmed},
        {nQVDOSK100::kStart,    tBase::template up<&tTransfer::start>,      tBase::kRunning},
        {nQVDOSK100::kStop,     tBase::template down<&tTransfer::stop>,     tBase::kArmed},
        {nQVDOSK100::kDisarm,   tBase::template down<&tTransfer::disarm>,   tBase::kCommitted},
        {nQVDOSK100::kUncommit, tBase::template down<&tTransfer::uncommit>, tBase::kReady},
    };
    // clang-format on
};
}
