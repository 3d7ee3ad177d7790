/*
 * Opens the locks of a register map as an array of sync objects and takes or gives back a chosen
 * set of them. The map keeps them open for its lifetime, and a scope remembers in its held set
 * which ones it got. That set drives the release, so a scope that stopped halfway gives back only
 * its own locks.
 */
#include "includes/regmapsupport/tRegisterLocks.h"

#include "includes/qvhavr/tErrorSource.h"

constexpr tErrorSource kSource{"regmapsupport/tRegisterLocks"};

tRegisterLocks::tRegisterLocks(u8 count, tStatus2& status)
{
    // Slot 0 stays null, because number 0 means no lock. The first failure ends the loop and
    // leaves the later slots null.
    for (u32 lock = 1; lock <= count && status.code >= 0; ++lock) {
        locks[lock] = syncOpen({}, &status.code);
        // The test looks at the pointer alone, so a null result is reported whether or not
        // syncOpen set a code itself.
        if (!locks[lock]) kSource.report(status, -50352, 12);
    }
}

tRegisterLocks::~tRegisterLocks()
{
    i32 scratch = 0;
    for (u32 lock = kMost; lock > 0; --lock) syncClose(locks[lock], &scratch);
}

// The scope keeps a reference, so the tRegisterLocks object must outlive it.
tRegisterScope::tRegisterScope(tRegisterLocks& locks, tRegisterLockSet wanted, tStatus2& status)
    : locks(locks)
{
    // Counting up gives the fixed order: a wanted set of {3, 1} takes 1, then 3. Unwanted slots
    // are skipped before their pointer is used, and a lock enters held only once its wait has
    // succeeded. If the wait for 3 fails, 1 stays held until release().
    for (u8 lock = 1; lock <= tRegisterLocks::kMost && status.code >= 0; ++lock)
        if (wanted.contains(lock) && locks.locks[lock]->wait(iSync::kForever, &status.code)) held.add(lock);
}

void tRegisterScope::release()
{
    for (u8 lock = tRegisterLocks::kMost; lock > 0; --lock) {
        // A fresh scratch for each lock keeps an error from one signal out of the next, and the
        // caller's status plays no part, so locks are given back after an error too.
        i32 scratch = 0;
        if (held.contains(lock)) locks.locks[lock]->signal(&scratch);
    }
    // Emptying the set makes a second call do nothing, which the destructor relies on after an
    // early release().
    held = {};
}
