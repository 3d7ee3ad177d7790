#include "platform/qvvoskp/softwareActions.h"

namespace nQVDOSK110 {
namespace {
bool isKind(u32 kind)
{
    return kind == kIsDone || kind == kStatus;
}
}

void tSoftwareActionStream::write(const tSoftwareAction& action, tStatus2& status)
{
    // Simulated devices register nothing. Some register only the done event and report errors all the same.
    if (status.code < 0 || !(registrations[kIsDone] || registrations[kStatus])) return;
    if (action.kind == kStatus && action.reported) firstError.merge(*action.reported);
    if (action.kind == kIsDone) done.signal();
}

void tSoftwareActionStream::registerEvent(u32 kind, tStatus2& status)
{
    if (status.code >= 0 && isKind(kind)) ++registrations[kind];
}

void tSoftwareActionStream::unregisterEvent(u32 kind, tStatus2& status)
{
    if (status.code >= 0 && getRegistrations(kind)) --registrations[kind];
}

u32 tSoftwareActionStream::getRegistrations(u32 kind) const
{
    return isKind(kind) ? registrations[kind] : 0;
}

void tSoftwareActionStream::reset()
{
    firstError.clear();
    done.reset();
}

u32 tSoftwareActionStream::waitUntilDone(u32 timeoutMs, tStatus2& status)
{
    if (status.code < 0) return 0;
    i32 code = 0;
    const u32 isDone = done.wait(timeoutMs, code);
    status.merge(firstError);
    if (!isDone) status.code = mergeStatusCode(status.code, code == -50550 ? -200474 : code);
    return isDone;
}
}
