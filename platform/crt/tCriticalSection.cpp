#include "platform/crt/tCriticalSection.h"

#include "platform/qvvunp/tLock.h"

#include <cstdio>
#include <cstdlib>

tCriticalSection::tCriticalSection() : lock(std::make_unique<nSimulation::tLock>()) {}

tCriticalSection::~tCriticalSection() = default;

void tCriticalSection::enter()
{
    if (lock->wait(0xFFFFFFFF, nullptr)) return;
    std::fputs("A critical section is held by another thread and wanted at interrupt level.\n", stderr);
    std::abort(); // nobody could ever leave it, and going on would break what it protects
}

void tCriticalSection::leave()
{
    lock->signal(nullptr);
}
