#include "platform/crt/tCriticalSection.h"

#include "platform/qvvunp/tLock.h"

#include <cstdio>
#include <cstdlib>
#include <new>

using nSimulation::tLock;

tCriticalSection::tCriticalSection()
{
    static_assert(sizeof(tLock) <= sizeof place && alignof(tLock) <= alignof(void*));
    new (place) tLock;
}

tCriticalSection::~tCriticalSection()
{
    lock().~tLock();
}

tLock& tCriticalSection::lock()
{
    return *std::launder(reinterpret_cast<tLock*>(place));
}

void tCriticalSection::enter()
{
    if (lock().wait(0xFFFFFFFF, nullptr)) return;
    std::fputs("A critical section is held by another thread and wanted at interrupt level.\n", stderr);
    std::abort(); // nobody could ever leave it, and going on would break what it protects
}

void tCriticalSection::leave()
{
    lock().signal(nullptr);
}
