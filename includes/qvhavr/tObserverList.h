// Observers of an interrupt. Primary handlers ask each observer at interrupt time; those that answer non-zero
// are called again in the deferred pass:
//
//     u32 tExample::handleInterrupt()
//     {
//         return observers.notify(*this, always) ? kSecondaryWanted : kHandled;
//     }
//     void tExample::handleSecondaryInterrupt() { observers.notifyDeferred(*this, always); }
//
// `Observer` has onInterrupt(subject, status) and onSecondaryInterrupt(subject, status). Both walks run
// without a lock: entries never move, and a removed one is only marked and used again. They end as soon as
// the second argument answers false.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

#include <deque>

inline constexpr auto always = [] { return true; };

// What most observers look like. A list with a meaning of its own gets a type of its own, derived from this.
template <class Subject> class iInterruptObserver {
public:
    virtual ~iInterruptObserver() = default;
    virtual u32 onInterrupt(Subject&, tStatus2&) { return 0; } // interrupt time; 1: and the deferred call
    virtual void onSecondaryInterrupt(Subject&, tStatus2&) {}
};

template <class Observer> class tObserverList {
public:
    // An observer that is added twice is told twice.
    void add(Observer* observer, tStatus2& status)
    {
        if (status.code < 0) return;
        for (tEntry& entry : entries) {
            if (entry.active) continue;
            entry = {observer, 0, true};
            return;
        }
        allocating(status.code, [&] { entries.push_back({observer, 0, true}); });
    }

    void remove(const Observer* observer)
    {
        for (tEntry& entry : entries) {
            if (!entry.active || entry.observer != observer) continue;
            entry.active = false;
            return;
        }
    }

    bool hasActive() const
    {
        for (const tEntry& entry : entries)
            if (entry.active) return true;
        return false;
    }

    // For observers with operations of their own.
    template <class Visit> void forEachActive(Visit&& visit)
    {
        for (tEntry& entry : entries)
            if (entry.active) visit(*entry.observer);
    }

    // Interrupt time. True when an observer wants the deferred call; false when the walk was cut short.
    template <class Subject, class Armed> bool notify(Subject& subject, Armed&& armed)
    {
        bool deferred = false;
        for (tEntry& entry : entries) {
            if (!entry.active) continue;
            entry.pending =
                dropped([&](tStatus2& scratch) { return entry.observer->onInterrupt(subject, scratch); });
            if (!armed()) return false;
            deferred |= entry.pending != 0;
        }
        return deferred;
    }

    // Deferred pass: calls the observers that asked for it.
    template <class Subject, class Armed> void notifyDeferred(Subject& subject, Armed&& armed)
    {
        for (tEntry& entry : entries) {
            if (!armed()) return;
            if (!entry.active || !entry.pending) continue;
            dropped([&](tStatus2& scratch) { entry.observer->onSecondaryInterrupt(subject, scratch); });
            entry.pending = 0;
        }
    }

private:
    struct tEntry {
        Observer* observer;
        u32 pending;
        bool active;
    };
    std::deque<tEntry> entries;
};
