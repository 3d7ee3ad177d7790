#include "platform/bus/tInterruptLine.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

namespace nSimulation {
constexpr u32 kMostPasses = 1000;

u32 tInterruptLine::add(u32 order, iBusInterruptResolver* primary, iBusInterruptResolver* secondary)
{
    const u32 handle = ++lastHandle;
    std::shared_ptr<tRegistration> registration(
        new tRegistration{handle, order, primary, secondary != nullptr,
                          tDeferredCall([secondary] { secondary->resolveInterrupt(); })});
    const auto isBefore = [](u32 order, const auto& other) { return order < other->order; };
    registrations.insert(std::upper_bound(registrations.begin(), registrations.end(), order, isBefore),
                         std::move(registration));
    return handle;
}

void tInterruptLine::remove(u32 handle)
{
    const auto found = std::ranges::find_if(
        registrations, [&](const auto& registration) { return registration->handle == handle; });
    if (found == registrations.end()) return;
    const std::shared_ptr<tRegistration> registration = *found;
    registrations.erase(found);
    registration->primary = nullptr;
    registration->secondary.revoke();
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
    const auto asked = registrations; // resolvers may come and go meanwhile
    for (const auto& registration : asked) {
        if (!registration->primary) continue;
        const u32 answer = registration->primary->resolveInterrupt();
        isHandled |= answer != 0;
        if (answer == 1 && registration->hasSecondary && registration->primary)
            registration->secondary.request();
    }
    return isHandled;
}
}
