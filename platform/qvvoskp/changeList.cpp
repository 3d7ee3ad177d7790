/*
 * Collects additions, updates and removals of primitives in the order of the calls, each tagged
 * with its kind and the runtime ID. Additions and updates share one path that clones the settings,
 * while a removal needs only the ID. A factory creates the lists and takes them back.
 */
#include "platform/qvvoskp/iRuntime.h"
#include "platform/qvvoskp/tEnvironmentID.h"

namespace nQVDOSK110 {
// The environment is not kept: everything runs in this process.
void iRuntimeSpecificationChangeList::addSpecification(const iPrimitiveSettings& settings,
                                                       const std::string& supervisorClass,
                                                       const tEnvironmentID&, tStatus2& status)
{
    add(tKind::addition, settings, supervisorClass, status);
}

void iRuntimeSpecificationChangeList::updateSpecification(const iPrimitiveSettings& settings,
                                                          const tEnvironmentID&, u32, tStatus2& status)
{
    // An update names no supervisor class; the empty string fills that place in the entry.
    add(tKind::update, settings, {}, status);
}

void iRuntimeSpecificationChangeList::removeSpecification(u32 runtimeID, const tEnvironmentID&,
                                                          tStatus2& status)
{
    if (status.code < 0) return;
    // The settings pointer of a removal is null, so whoever reads the changes must look at the
    // kind before using it.
    allocating(status.code, [&] { changes.push_back({tKind::removal, runtimeID, nullptr, {}}); });
}

void iRuntimeSpecificationChangeList::clear(tStatus2& status)
{
    if (status.code >= 0) changes.clear();
}

// Keeps a copy: callers change and send the same object again.
void iRuntimeSpecificationChangeList::add(tKind kind, const iPrimitiveSettings& settings,
                                          const std::string& supervisorClass, tStatus2& status)
{
    const u32 runtimeID = settings.getRuntimePrimitiveID(status);
    auto copy = nQVDOSK100::cloneOf(settings, status);
    // Without a copy nothing is added, so additions and updates in the list always have settings.
    if (!copy) return;
    allocating(status.code, [&] { changes.push_back({kind, runtimeID, std::move(copy), supervisorClass}); });
}

iRuntimeSpecificationChangeList* tRuntimeSpecificationChangeListFactory::createChangeList(tStatus2& status)
{
    iRuntimeSpecificationChangeList* list = nullptr;
    if (status.code >= 0) allocating(status.code, [&] { list = new iRuntimeSpecificationChangeList; });
    return list;
}

void tRuntimeSpecificationChangeListFactory::destroyChangeList(iRuntimeSpecificationChangeList*& list,
                                                               tStatus2&)
{
    // Runs whatever the status says, and a null list is fine. The caller's pointer is passed by
    // reference and reset, so a second call with it does nothing.
    delete list;
    list = nullptr;
}
}
