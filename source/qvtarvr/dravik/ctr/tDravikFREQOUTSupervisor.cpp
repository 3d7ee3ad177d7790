#include "source/qvtarvr/dravik/ctr/tDravikFREQOUTSupervisor.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvr/dravik/ctr/tDravikFREQOUTSupervisor"};

using tSelf = tDravikFREQOUTSupervisor;
using tOutput = nQVUJP100::tDravikFREQOUTPrimitive;
}

// An uncommit makes the output forget its frequency, so that each commit brings it again.
// clang-format off
const tSelf::tAction tSelf::kActions[] = {
    {kCommit,   up<&tSelf::configure, &tOutput::program>, kCommitted},
    {kStart,    up<&tOutput::start>,                      kRunning},
    {kStop,     down<&tSelf::tellDone, &tOutput::stop>,   kCommitted},
    {kUncommit, down<&tOutput::reset>,                    kReady},
};
// clang-format on

tDravikFREQOUTSupervisor::tDravikFREQOUTSupervisor()
    : tActionSupervisor({.source = kSource, .noPrimitive = 285, .unsupported = 337}, kActions)
{
}

void tDravikFREQOUTSupervisor::configure(tStatus2& status)
{
    primitive->setTimebaseSelect(settings.timebaseSelect, status);
    primitive->setDivisor(settings.divisor, status);
}

void tDravikFREQOUTSupervisor::onReserve(tStatus2& status)
{
    if (!primitive->getDeviceInfo().simulated)
        events.reserve({nQVDOSK110::kIsDone, nQVDOSK110::kStatus}, status);
}

// The output has no end of its own: the task ends when it is stopped.
void tDravikFREQOUTSupervisor::tellDone(tStatus2& status)
{
    if (!events.getStream()) return kSource.report(status, -50004, 315);
    events.getStream()->write(nQVDOSK110::tSoftwareActionForIsDoneEvent(), status);
}
}
