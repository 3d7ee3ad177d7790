// Holds a critical section until the end of the block.
#pragma once

#include "platform/crt/tCriticalSection.h"

class tCriticalSectionLock {
public:
    explicit tCriticalSectionLock(tCriticalSection& section) : section(section) { section.enter(); }
    ~tCriticalSectionLock() { section.leave(); }
    tCriticalSectionLock(const tCriticalSectionLock&) = delete;
    tCriticalSectionLock& operator=(const tCriticalSectionLock&) = delete;

private:
    tCriticalSection& section;
};
