// Simulated time: events and deadlines in the order of their times, and the interrupts between them.
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/tScheduler.h"

#include <map>

namespace nSimulation {
constinit tClock theClock;

namespace {
struct tDueThings {
    using tEvents = std::map<std::pair<u64, u64>, std::function<void()>>; // by time, then by id
    tEvents events;
    tEvents::node_type spare; // of an event that has run: a converter schedules a million of them
    u64 lastID = 0;
    std::function<void()> interruptSource;

    void noteNext() { theClock.nextDue = events.empty() ? kNever : events.begin()->first.first; }
};

// Never destroyed: threads may still be blocked when the process ends.
tDueThings& dueThings()
{
    static tDueThings* const instance = new tDueThings;
    return *instance;
}
}

void runDueThings()
{
    tDueThings& due = dueThings();
    theClock.hasNews = true;
    while (theClock.nextDue <= theClock.time) {
        auto event = due.events.extract(due.events.begin());
        due.noteNext();
        ++theClock.interruptLevel;
        event.mapped()();
        --theClock.interruptLevel;
        event.mapped() = nullptr;
        due.spare = std::move(event);
    }
}

u64 now()
{
    return theClock.time;
}

u64 schedule(u64 time, std::function<void()> event)
{
    knowThisThread();
    tDueThings& due = dueThings();
    const std::pair key(time, ++due.lastID);
    if (due.spare) {
        due.spare.key() = key;
        due.spare.mapped() = std::move(event);
        due.events.insert(std::move(due.spare));
    } else {
        due.events.emplace(key, std::move(event));
    }
    due.noteNext();
    return due.lastID;
}

void cancel(u64 id)
{
    knowThisThread();
    tDueThings& due = dueThings();
    std::erase_if(due.events, [&](const auto& event) { return event.first.second == id; });
    due.noteNext();
}

bool isAtInterruptLevel()
{
    return theClock.interruptLevel != 0;
}

tInterruptLevel::tInterruptLevel()
{
    knowThisThread();
    ++theClock.interruptLevel;
}

tInterruptLevel::~tInterruptLevel()
{
    if (--theClock.interruptLevel == 0 && theClock.nextDue <= theClock.time) runDueThings();
}

void setInterruptSource(std::function<void()> deliver)
{
    std::function<void()>& source = dueThings().interruptSource;
    source = std::move(deliver);
    theClock.interruptSource = source ? &source : nullptr;
}

void passRegisterRead()
{
    passTime(kRegisterReadStep);
}

void takeInterrupts()
{
    knowThisThread();
    takeInterruptsNow();
}
}
