/*
 * Gives the FIFO supervisor its table of task actions, each with the calls to make and the state
 * that follows. Commit installs handlers before arm enables interrupts; disarm and uncommit undo
 * this in reverse.
 */
#include "source/qvtarvr/cdio/tCDIO_FIFOSupervisor.h"

#include "source/qvtarvr/cdio/tBaseCDI_FIFOSupervisor.h"
#include "source/qvtarvr/cdio/tBaseCDO_FIFOSupervisor.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
// clang-format off
template <class Direction>
const typename tCDIO_FIFOSupervisor<Direction>::tBase::tAction tCDIO_FIFOSupervisor<Direction>::kActions[] = {
    {kCommit,   tBase::template up<&Direction::tFIFO::installHandlers>,      tBase::kCommitted},
    {kArm,      tBase::template up<&Direction::tFIFO::enableInterrupts>,     tBase::kArmed},
    {kDisarm,   tBase::template down<&Direction::tFIFO::disableInterrupts>,  tBase::kCommitted},
    {kUncommit, tBase::template down<&tCDIO_FIFOSupervisor::removeHandlers>, tBase::kReady},
};
// clang-format on

template <class Direction> tCDIO_FIFOSupervisor<Direction>::tCDIO_FIFOSupervisor()
    : tBase(Direction::kErrors, kActions)
{
}

// The constructor and table are defined only in this source, so another direction needs its own
// line here to link.
template class tCDIO_FIFOSupervisor<tCDI_FIFO>;
template class tCDIO_FIFOSupervisor<tCDO_FIFO>;
}
