/*
 * Keeps one route registered with a task. initialize gets the runtime ID and must come first; set
 * then adds the settings, and later calls modify them under the same ID until release removes
 * them. A non-null task is the sign that initialize has succeeded.
 */
#include "platform/qvwev2p/tRouteRegistration.h"

#include "platform/qvbevfp/iTaskFacade.h"
#include "platform/qvwev2p/iPrimitiveSettingsManager.h"
#include "platform/qvwev2p/iTerminalUtilities.h"
#include "platform/qvwev2p/tRouteSupervisor.h"

namespace nQVWEV220 {
using nQVDOSK100::kKernelSide;

namespace {
constexpr char kSupervisorClass[] = "nQVWEV220::tRouteSupervisor";
}

tRouteRegistration::tRouteRegistration() = default;

tRouteRegistration::~tRouteRegistration()
{
    // Only the ID is given back here; settings still added aren't removed, so release has to come
    // before.
    if (task) dropped([&](tStatus2& scratch) { task->releaseRuntimeID(runtimeID, scratch); });
}

void tRouteRegistration::initialize(iPrimitiveSettingsManager* manager, tStatus2& status)
{
    if (status.code < 0 || task) return;
    iTaskFacade* const registry = nQVBRQ100::strictCast<iTaskFacade>(manager, status.code);
    terminalUtilities.reset(tTerminalUtilitiesFactory::createTerminalUtilities(0, {}, status));
    if (status.code < 0) return;
    runtimeID = registry->allocateRuntimeID(status);
    // Set last, so that a failed initialize can be repeated and the destructor releases no ID that
    // wasn't allocated.
    if (status.code >= 0) task = registry;
}

iTerminalUtilities* tRouteRegistration::getTerminalUtilities(tStatus2& status)
{
    if (status.code >= 0 && !task) status.code = -50004;
    return status.code < 0 ? nullptr : terminalUtilities.get();
}

void tRouteRegistration::set(tRouteSettings& settings, tStatus2& status)
{
    if (status.code >= 0 && !task) status.code = -50004;
    if (status.code < 0) return;
    settings.setRuntimePrimitiveID(runtimeID, status);
    if (isAdded)
        task->modify(settings, kKernelSide, 0, status);
    else
        task->add(settings, kSupervisorClass, kKernelSide, status);
    if (status.code >= 0) isAdded = true;
}

void tRouteRegistration::release(tStatus2& status)
{
    if (status.code < 0 || !isAdded) return;
    // Cleared before the removal, so a removal that fails isn't tried again.
    isAdded = false;
    task->remove(runtimeID, kKernelSide, status);
}
}
