// What the framework runs a task with: control operations in order, and the end at which samples come out.
#include "source/qvtarvx/ai/tAIDeviceExpert.h"

using namespace nQVDOSK100;

namespace nQVUJX100 {
// Trigger routing of the accessories comes before the timing, and the timing before the subsystem.
// addUncommitControlOperations holds the same steps in exactly the opposite order, so a step added
// here needs its counterpart at the mirrored place there.
void tAIDeviceExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    // After an error, or while the configuration is incomplete, the list stays as it was. The
    // pointer timing is used further down without a test of its own.
    if (status.code < 0 || !isComplete) return;
    if (accessories) accessories->addTriggerRoutingCommitOperations(to, status);
    timing->addCommitControlOperations(to, status);
    addControlOperations(to, {{&clockWaits, kCommit}, {&subsystem, kCommit}}, status);
    if (accessories) accessories->addScanningCommitOperations(to, status);
    // getUSBTransfer() is null on any bus but USB, so a null manager can reach
    // addControlOperations here, as it can in the three methods below.
    addControlOperations(to, {{getUSBTransfer(), kCommit}}, status);
    if (dmaTransfer.isAdded()) dmaExpert->addCommitControlOperations(to, status);
    if (shuntRoute) shuntRoute->addCommitControlOperations(to, status);
}

// Who takes samples is ready before there are any; the start of the engine comes last.
void tAIDeviceExpert::addStartControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code < 0 || !isComplete) return;
    addControlOperations(to, {{&userModeStream, kStart}}, status);
    if (dmaTransfer.isAdded()) dmaExpert->addStartControlOperations(to, status);
    addControlOperations(to, {{&subsystem, kArm}, {getUSBTransfer(), kArm}}, status);
    if (accessories) {
        accessories->addPreScanningStartOperations(to, status);
        accessories->addScanningStartOperations(to, status);
    }
    addControlOperations(to, {{&clockWaits, kArm}}, status);
    timing->addArmControlOperations(to, status);
    // The timing decides whether the subsystem needs a start operation of its own. If it does not,
    // arming the timing is the last step.
    if (timing->needsStartControlOperation(status)) addControlOperations(to, {{&subsystem, kStart}}, status);
}

// Runs backwards through the start, so the streams that take the samples stop last. One pair is
// not mirrored: the timing is armed before the subsystem starts, and it is also disarmed before
// the subsystem stops.
void tAIDeviceExpert::addStopControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code < 0 || !isComplete) return;
    timing->addDisarmControlOperations(to, status);
    addControlOperations(to, {{&subsystem, kStop}, {&clockWaits, kDisarm}}, status);
    if (accessories) {
        accessories->addScanningStopOperations(to, status);
        accessories->addPostScanningStopOperations(to, status);
    }
    addControlOperations(to, {{getUSBTransfer(), kDisarm}, {&subsystem, kDisarm}}, status);
    if (dmaTransfer.isAdded()) dmaExpert->addStopControlOperations(to, status);
    addControlOperations(to, {{&userModeStream, kStop}}, status);
}

void tAIDeviceExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    if (status.code < 0 || !isComplete) return;
    if (shuntRoute) shuntRoute->addUncommitControlOperations(to, status);
    if (dmaTransfer.isAdded()) dmaExpert->addUncommitControlOperations(to, status);
    addControlOperations(to, {{getUSBTransfer(), kUncommit}}, status);
    if (accessories) accessories->addScanningUncommitOperations(to, status);
    addControlOperations(to, {{&subsystem, kUncommit}, {&clockWaits, kUncommit}}, status);
    timing->addUncommitControlOperations(to, status);
    if (accessories) accessories->addTriggerRoutingUncommitOperations(to, status);
}

void tAIDeviceExpert::getStreamTerminals(iItemAdder<nQVFENQ200::tTerminal>& to, u32& changed,
                                         tStatus2& status)
{
    if (status.code < 0) return;
    // With DMA, dmaExpert knows the terminals and gets changed to fill in. Otherwise the one in
    // terminal is handed out, which the immediate or the interrupt build must have made before.
    if (dmaTransfer.isAdded()) return dmaExpert->getStreamTerminals(to, changed, status);
    to.add(terminal, status);
    changed = 1;
}
}
