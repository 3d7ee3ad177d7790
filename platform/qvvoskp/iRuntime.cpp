#include "platform/qvvoskp/iRuntime.h"

#include <algorithm>
#include <ranges>

namespace nQVDOSK110 {
iRuntime::~iRuntime()
{
    while (!supervisors.empty()) supervisors.pop_back(); // the last ones may know the first
}

// --- changes

void iRuntime::applyChangeList(iRuntimeSpecificationChangeList* list, tStatus2& status)
{
    if (status.code < 0) return;
    using tKind = iRuntimeSpecificationChangeList::tKind;
    for (const auto& change : list->changes) {
        switch (change.kind) {
        case tKind::addition: add(*change.settings, change.runtimeID, change.supervisorClass, status); break;
        case tKind::update:
            if (iPrimitiveSupervisor* supervisor = getSupervisor(change.runtimeID, status))
                supervisor->deploy(*change.settings, status);
            else
                status.code = -50004;
            break;
        case tKind::removal: remove(change.runtimeID, status); break;
        }
        if (status.code < 0) return;
    }
}

void iRuntime::add(const iPrimitiveSettings& settings, u32 handle, const std::string& supervisorClass,
                   tStatus2& status)
{
    if (find(handle)) {
        status.code = -50103;
        return;
    }
    auto supervisor = nQVDOSK100::createObject<iPrimitiveSupervisor>(supervisorClass.c_str(), status);
    if (!supervisor) return;
    supervisor->initialize(settings, &facade, status);
    if (status.code < 0) return;
    if (allocating(status.code, [&] { supervisors.push_back({handle, std::move(supervisor)}); }))
        state = kDown;
}

void iRuntime::remove(u32 handle, tStatus2& status)
{
    tHosted* hosted = find(handle);
    if (!hosted) return;
    if (hosted->step >= kReserved)
        merged(status, [&](tStatus2& scratch) { hosted->supervisor->commitCancel(scratch); });
    while (hosted->step > kInitialized) lower(*hosted, status);
    supervisors.erase(supervisors.begin() + (hosted - supervisors.data()));
}

// --- bring-up and tear-down

void iRuntime::initializeRuntime(tStatus2& status)
{
    if (status.code < 0) return;
    for (tHosted& hosted : supervisors) hosted.floor = hosted.step;
    raiseAll(kLinked, status);
    state = status.code < 0 ? kFailed : kUp;
}

void iRuntime::deployRuntime(tStatus2& status)
{
    if (status.code < 0) return;
    for (tHosted& hosted : supervisors) hosted.floor = hosted.step;
    raiseAll(kReserved, status);
    raiseAll(kDeployed, status);
    state = status.code < 0 ? kFailed : kRunning;
}

void iRuntime::undeployRuntime(tStatus2& status)
{
    // After a failure something may still be committed or running.
    for (tHosted& hosted : std::views::reverse(supervisors))
        if (hosted.step == kDeployed)
            merged(status, [&](tStatus2& scratch) { hosted.supervisor->commitCancel(scratch); });
    lowerAllTo(kLinked, status);
    if (state != kDown) state = kUp;
}

void iRuntime::finalizeRuntime(tStatus2& status)
{
    undeployRuntime(status);
    lowerAllTo(kInitialized, status);
    state = kDown;
}

// One phase, for those that stand one step below. On an error everything that this bring-up has touched
// goes back to where it was.
void iRuntime::raiseAll(tStep to, tStatus2& status)
{
    if (status.code < 0) return;
    for (tHosted& hosted : supervisors) {
        if (hosted.step != to - 1) continue;
        raise(hosted, to, status);
        if (status.code < 0) return lowerAllToFloor(status);
    }
}

void iRuntime::lowerAllTo(tStep floor, tStatus2& status)
{
    for (tHosted& hosted : supervisors) hosted.floor = std::min(hosted.step, floor);
    lowerAllToFloor(status);
}

void iRuntime::lowerAllToFloor(tStatus2& status)
{
    for (const tStep step : {kDeployed, kReserved, kLinked})
        for (tHosted& hosted : std::views::reverse(supervisors))
            if (hosted.step == step && hosted.floor < step) lower(hosted, status);
}

// A supervisor counts as raised even when the step fails: its counterpart clears what is half done.
void iRuntime::raise(tHosted& hosted, tStep to, tStatus2& status)
{
    hosted.step = to;
    switch (to) {
    case kInitialized: break;
    case kLinked: hosted.supervisor->link(&map, status); break;
    case kReserved: hosted.supervisor->reserveResource(status); break;
    case kDeployed: hosted.supervisor->linkResource(status); break;
    }
}

void iRuntime::lower(tHosted& hosted, tStatus2& status)
{
    const tStep from = hosted.step;
    hosted.step = static_cast<tStep>(from - 1);
    merged(status, [&](tStatus2& scratch) {
        switch (from) {
        case kInitialized: break;
        case kLinked: hosted.supervisor->unlink(scratch); break;
        case kReserved: hosted.supervisor->releaseResource(scratch); break;
        case kDeployed: hosted.supervisor->unlinkResource(scratch); break;
        }
    });
}

// --- while it runs

void iRuntime::control(const tControlOperation& operation, iControlParameterBlock* in,
                       iControlParameterBlock* out, tStatus2& status)
{
    if (status.code < 0) return;
    const tHosted* hosted = find(operation.runtimeID);
    if (hosted && hosted->step == kDeployed)
        hosted->supervisor->control(operation.code, in, out, status);
    else
        status.code = -88700;
}

i32 iRuntime::getState(tStatus2& status)
{
    return status.code < 0 ? 0 : state;
}

// --- supervisors by handle

iRuntime::tHosted* iRuntime::find(u32 handle)
{
    const auto found = std::ranges::find(supervisors, handle, &tHosted::handle);
    return found == supervisors.end() ? nullptr : &*found;
}

iPrimitiveSupervisor* iRuntime::getSupervisor(u32 handle, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    const tHosted* hosted = find(handle);
    return hosted ? hosted->supervisor.get() : nullptr;
}

u32 iRuntime::allocateHandle(tStatus2& status)
{
    static u32 lastHandle = 0; // never used again in this process
    return status.code < 0 ? 0 : ++lastHandle;
}

void iRuntime::releaseHandle(u32 handle, tStatus2& status)
{
    remove(handle, status);
}

tObject* iRuntime::tFacade::getRuntimeObject(const tClass& wanted, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    if (wanted == iSoftwareActionStreamWritable::staticGetClass(status.code)) return &actions;
    return nullptr;
}

tObject* iRuntime::tMap::getSupervisor(u32 runtimeID, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    tObject* supervisor = runtime.getSupervisor(runtimeID, status);
    if (!supervisor) status.code = -50004;
    return supervisor;
}

iRuntime* tRuntimeFactory::createRuntime(const std::string&, tStatus2& status)
{
    iRuntime* runtime = nullptr;
    if (status.code >= 0) allocating(status.code, [&] { runtime = new iRuntime; });
    return runtime;
}

void tRuntimeFactory::destroyRuntime(iRuntime*& runtime, tStatus2& status)
{
    if (runtime) runtime->finalizeRuntime(status);
    delete runtime;
    runtime = nullptr;
}
}
