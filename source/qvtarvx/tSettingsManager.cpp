/*
 * Ties a settings object to the task under a run-time id. Initialising allocates the id and writes
 * it into the settings; the first commit adds them and later ones modify them. Control operations
 * carry the same id and are issued only between a successful add and a removal. Destruction gives
 * the id back.
 */
#include "source/qvtarvx/tSettingsManager.h"

#include "includes/qvhavr/tErrorSource.h"

namespace nQVUJX100 {
static constexpr tErrorSource kSource{"source/qvtarvx/tSettingsManager"};

tSettingsManagerBase::~tSettingsManagerBase()
{
    if (runtimeID != kNoRuntimeID)
        dropped([&](tStatus2& scratch) { registry->releaseRuntimeID(runtimeID, scratch); });
}

void tSettingsManagerBase::initialize(iTaskFacade* newRegistry, const tEnvironmentID& where,
                                      const std::string& newSupervisorClass, tStatus2& status)
{
    if (status.code < 0) return;
    const auto copy = [&] {
        environment = where;
        supervisorClass = newSupervisorClass;
    };
    if (!allocating(status.code, copy)) return;
    registry = newRegistry;
    // The id stays in a local until the status is known, so after a failure the destructor has
    // nothing to release.
    const u32 id = registry->allocateRuntimeID(status);
    if (status.code < 0) return;
    runtimeID = id;
    getSettings().setRuntimePrimitiveID(runtimeID, status);
}

void tSettingsManagerBase::commit(tStatus2& status, u32 linksChanged)
{
    if (status.code < 0) return;
    if (runtimeID == kNoRuntimeID) return kSource.report(status, -50004, 0); // never set up
    if (added) return registry->modify(getSettings(), environment, linksChanged, status);
    registry->add(getSettings(), supervisorClass, environment, status);
    // After a failed add the next commit adds again instead of modifying.
    added = status.code >= 0;
}

void tSettingsManagerBase::remove(tStatus2& status)
{
    if (status.code < 0 || !added) return;
    registry->remove(runtimeID, environment, status);
    // Cleared even if the removal reports an error; the id is kept, so a later commit adds the
    // settings afresh under it.
    added = false;
}

void tSettingsManagerBase::addControlOperation(u32 code, tControlOperations& to, tStatus2& status) const
{
    if (status.code >= 0 && added) to.add({runtimeID, code}, status);
}

void setUpSettings(const tSettingsPlace& place, std::initializer_list<tSettingsRow> rows, tStatus2& status)
{
    for (const tSettingsRow& row : rows) {
        // Rows after a failed one stay without an id, and committing them gives -50004.
        if (status.code < 0) return;
        const auto setUp = [&] {
            if (row.resource) row.manager.setIdentifier({place.device, row.resource, row.index}, status);
            row.manager.initialize(
                place.task, place.environment,
                row.supervisorClass ? row.supervisorClass : row.manager.getOwnSupervisorClass(), status);
        };
        allocating(status.code, setUp);
    }
}

void addControlOperations(tControlOperations& to, std::initializer_list<tControlStep> steps, tStatus2& status)
{
    // The order of the steps becomes the order of the operations; participants not added at the
    // moment are skipped without an error.
    for (const tControlStep& step : steps)
        if (step.participant) step.participant->addControlOperation(step.code, to, status);
}
}
