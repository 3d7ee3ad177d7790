/*
 * Keeps copies of the settings that it is given and makes supervisors of them. `add`, `modify` and
 * `drop` change only the list of entries. `deploy` takes the run-time down, compares the list with
 * the supervisors that exist, applies the difference and brings everything up again. Until that
 * has succeeded, an id may stand in the list more than once: dropped, and added anew. `control`
 * and `requestCancel` work with the supervisors that are there at the moment.
 */
#include "platform/qvbevfp/tTaskRuntime.h"

#include <algorithm>

namespace nQVTEQ100 {
using nQVDOSK110::iRuntimeSpecificationChangeList, nQVDOSK110::tRuntimeFactory,
    nQVDOSK110::tRuntimeSpecificationChangeListFactory;

tTaskRuntime::tTaskRuntime()
{
    tStatus2 status;
    runtime = tRuntimeFactory::createRuntime("", status);
    if (!runtime) throw std::bad_alloc(); // ends in `allocating`, where the task is made
}

tTaskRuntime::~tTaskRuntime()
{
    dropped([&](tStatus2& scratch) { tRuntimeFactory::destroyRuntime(runtime, scratch); });
}

// --- settings; each caller goes on using its own object

void tTaskRuntime::add(const iPrimitiveSettings& settings, const std::string& supervisorClass,
                       const tEnvironmentID& where, tStatus2& status)
{
    if (status.code < 0) return;
    const u32 id = settings.getRuntimePrimitiveID(status);
    // `find` passes over dropped entries, so an id can be added again before the next `deploy`.
    // The old entry stays, to have its supervisor removed.
    if (find(id)) {
        status.code = -50103;
        return;
    }
    auto copy = nQVDOSK100::cloneOf(settings, status);
    if (!copy) return;
    allocating(status.code, [&] { entries.push_back({id, std::move(copy), supervisorClass, where}); });
}

void tTaskRuntime::modify(const iPrimitiveSettings& settings, const tEnvironmentID&, u32, tStatus2& status)
{
    if (status.code < 0) return;
    tEntry* const entry = find(settings.getRuntimePrimitiveID(status));
    if (!entry) {
        status.code = -50004;
        return;
    }
    auto copy = nQVDOSK100::cloneOf(settings, status);
    if (!copy) return;
    // Replaced only when the copy is complete: after a failure the entry still has its former
    // settings.
    entry->settings = std::move(copy);
    entry->isModified = true;
}

bool tTaskRuntime::drop(u32 id)
{
    tEntry* const entry = find(id);
    // Only marked, because `applyChanges` still needs the id and the place of the entry to remove
    // its supervisor.
    if (entry) entry->isDropped = true;
    return entry;
}

tTaskRuntime::tEntry* tTaskRuntime::find(u32 id)
{
    const auto isWanted = [&](const tEntry& entry) { return entry.id == id && !entry.isDropped; };
    const auto found = std::ranges::find_if(entries, isWanted);
    return found == entries.end() ? nullptr : &*found;
}

// --- supervisors

void tTaskRuntime::deploy(tStatus2& status)
{
    if (status.code < 0) return;
    takeDown(status);
    applyChanges(status);
    runtime->initializeRuntime(status);
    runtime->deployRuntime(status);
    // Whatever came up before the error is taken down again.
    if (status.code < 0) takeDown(status);
}

// An error leaves some changes undone. What was done shows in the run-time, so the next call does the rest.
void tTaskRuntime::applyChanges(tStatus2& status)
{
    iRuntimeSpecificationChangeList* changes =
        tRuntimeSpecificationChangeListFactory::createChangeList(status);
    if (!changes) return;
    for (const tEntry& entry : entries)
        if (entry.isDropped && getSupervisor(entry.id))
            changes->removeSpecification(entry.id, entry.where, status);
    // Additions follow the removals, so the id of a replaced entry is free again by then. If id 7
    // was dropped and added anew, its old supervisor still exists while this list is made.
    // `isReplaced` therefore has to choose an addition, where the supervisor alone would suggest
    // an update.
    for (const tEntry& entry : entries) {
        if (entry.isDropped) continue;
        const bool isReplaced = std::ranges::any_of(
            entries, [&](const tEntry& other) { return other.id == entry.id && other.isDropped; });
        if (isReplaced || !getSupervisor(entry.id))
            changes->addSpecification(*entry.settings, entry.supervisorClass, entry.where, status);
        else if (entry.isModified)
            changes->updateSpecification(*entry.settings, entry.where, 0, status);
    }
    runtime->applyChangeList(changes, status);
    // Comes before the check of the status, so the list is destroyed after a failure, too.
    tRuntimeSpecificationChangeListFactory::destroyChangeList(changes, status);
    if (status.code < 0) return;
    // The marks go only after a success, since after an error the next `deploy` has to find them.
    std::erase_if(entries, [](const tEntry& entry) { return entry.isDropped; });
    for (tEntry& entry : entries) entry.isModified = false;
}

void tTaskRuntime::takeDown(tStatus2& status)
{
    runtime->finalizeRuntime(status);
}

bool tTaskRuntime::isDeployed() const
{
    constexpr i32 kDeployed = 4;
    return dropped([&](tStatus2& scratch) { return runtime->getState(scratch); }) == kDeployed;
}

void tTaskRuntime::requestCancel()
{
    // Includes dropped entries, as another thread may still be waiting in their supervisors.
    for (const tEntry& entry : entries)
        if (iPrimitiveSupervisor* const supervisor = getSupervisor(entry.id))
            dropped([&](tStatus2& scratch) { supervisor->requestCancel(scratch); });
}

void tTaskRuntime::control(const tControlOperation& operation, iControlParameterBlock* in,
                           iControlParameterBlock* out, tStatus2& status)
{
    if (status.code >= 0 && isDeployed() && getSupervisor(operation.runtimeID))
        runtime->control(operation, in, out, status);
}

iPrimitiveSupervisor* tTaskRuntime::getSupervisor(u32 id) const
{
    return dropped([&](tStatus2& scratch) { return runtime->getSupervisor(id, scratch); });
}
}
