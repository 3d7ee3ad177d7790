#include "platform/bus/tInterruptLine.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

namespace nSimulation {
constexpr u32 kMostPasses = 1000;

u32 tInterruptLine::add(u32 order, iBusInterruptResolver* primary, iBusInterruptResolver* secondary)
{
    const auto next =
        std::ranges::find_if(registrations, [=](const auto& other) { return other.order > order; });
    return registrations.emplace(next, ++lastHandle, order, primary, secondary)->handle;
}

void tInterruptLine::remove(u32 handle)
{
    const auto found = std::ranges::find(registrations, handle, &tRegistration::handle);
    if (found == registrations.end()) return;
    found->primary = nullptr;
    std::list<tRegistration> removed;
    if (isAsking)
        hasRemoved = true;
    else
        removed.splice(removed.end(), registrations, found);
    found->secondary.revoke(); // may wait, and others go on with the list
}

void tInterruptLine::resolve(iBoardModel& board)
{
    for (u32 passes = 0; board.isInterruptAsserted(); ++passes) {
        if (passes == kMostPasses) {
            std::fprintf(stderr,
                         "The interrupt line is still up after %u passes: nobody acknowledges its cause.\n",
                         passes);
            std::abort();
        }
        if (!askAll()) return;
    }
}

// One pass. False: none of the resolvers had anything to do.
bool tInterruptLine::askAll()
{
    bool isHandled = false;
    isAsking = true;
    for (tRegistration& registration : registrations) {
        const u32 answer = registration.primary ? registration.primary->resolveInterrupt() : 0;
        isHandled |= answer != 0;
        if (answer == 1 && registration.hasSecondary && registration.primary)
            registration.secondary.request();
    }
    isAsking = false;
    if (std::exchange(hasRemoved, false))
        std::erase_if(registrations, [](const auto& each) { return !each.primary; });
    return isHandled;
}
}
