// Locks of the registers that several hardware functions share:
//
//     tRegisterScope lock(chip, {kAOTimingLock}, status);
//     chip.write(aoTiming.continuous, 1, status);
//
// holds them until the end of the block. Several are taken in ascending order, whatever the order in the
// list, so that two users cannot block each other. On an error status none is taken, and the writes that
// follow do nothing either; steps that must run on one give a scratch status.
#pragma once

#include "platform/qvkwalp/tStatus2.h"
#include "platform/qvvunp/iSync.h"

#include <array>
#include <initializer_list>

// A set of lock numbers. Number 0 stands for a register without lock.
class tRegisterLockSet {
public:
    tRegisterLockSet() = default;
    tRegisterLockSet(std::initializer_list<u8> locks)
    {
        for (u8 lock : locks) add(lock);
    }
    void add(u8 lock)
    {
        if (lock) flags |= u32{1} << lock;
    }
    bool contains(u32 lock) const { return flags >> lock & 1; }

private:
    u32 flags = 0;
};

// The locks of one register map, numbered from 1.
class tRegisterLocks {
public:
    tRegisterLocks(u8 count, tStatus2& status);
    ~tRegisterLocks();
    tRegisterLocks(const tRegisterLocks&) = delete;
    tRegisterLocks& operator=(const tRegisterLocks&) = delete;

private:
    friend class tRegisterScope;
    static constexpr u8 kMost = 22; // of the largest map
    std::array<iSync*, kMost + 1> locks = {};
};

class tRegisterScope {
public:
    tRegisterScope(tRegisterLocks& locks, tRegisterLockSet wanted, tStatus2& status);
    ~tRegisterScope() { release(); }
    tRegisterScope(const tRegisterScope&) = delete;
    tRegisterScope& operator=(const tRegisterScope&) = delete;

    void release(); // before the end of the block, in descending order

private:
    tRegisterLocks& locks;
    tRegisterLockSet held;
};
