/*
 * Passes changes of the ground reference switch on to a deployed task. setUp supplies the task and
 * prepares the two control operations; without a task, commit does nothing. commit compares the
 * attribute's coerced value with the last one that went through, and sends connect or disconnect
 * only if they differ or if nothing has gone through since setUp.
 */
#include "source/qvtarvx/ao/tGroundDACReferenceCommittalStrategy.h"

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvbevfp/attributeIDs.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
static constexpr tErrorSource kSource{"source/qvtarvx/ao/tGroundDACReferenceCommittalStrategy"};

void tGroundDACReferenceCommittalStrategy::setUp(u32 supervisor, u32 connectCode, u32 disconnectCode,
                                                 iTaskFacade* newTask)
{
    task = newTask;
    connect = {supervisor, connectCode};
    disconnect = {supervisor, disconnectCode};
    lastCommitted = 0;
    isFirstCommit = true;
}

u32 tGroundDACReferenceCommittalStrategy::commit(nQVJUV200::tAttributeBase* attribute, tStatus2& status)
{
    auto* const isOn = castToAttribute<tAttribute<u32>>(attribute);
    if (status.code < 0 || !task || !isOn || isOn->id != nQVBEVA100::kGroundReferenceSwitch) return 0;

    // The board keeps the switch while nothing is deployed.
    const u32 value = isOn->getCoercedValue(status);
    const bool isDeployed = task->isDeployed(status) != 0;
    // After setUp lastCommitted is 0, so before deployment a 0 passes and a 1 is refused.
    if (!isDeployed && value != lastCommitted) {
        kSource.report(status, -200971, 58);
        return 0;
    }
    if (!isEnabled) {
        if (value != 0)
            kSource.report(status, -200669, 64,
                           tReport()
                               .value(nQVBEVA100::kGroundReferenceSwitch, u32{1})
                               .value(nQVBEVA100::kGroundReference, u32{0}));
        return 0;
    }
    if (!isDeployed || (value == lastCommitted && !isFirstCommit)) return 0;

    task->control(value ? connect : disconnect, nullptr, nullptr, status);
    // lastCommitted stays unchanged after a failure, so the next commit with this value tries
    // again.
    if (status.code < 0) return 1;
    isFirstCommit = false;
    lastCommitted = value;
    return 0;
}
}
