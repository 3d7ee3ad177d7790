// Simulated time: events and deadlines in the order of their times, and the interrupts between them.
#include "platform/qvvunp/simulation.h"
#include "platform/qvvunp/tScheduler.h"

#include <map>

namespace nSimulation {
constinit tClock theClock;

namespace {
struct tDueThings {
    tDueThings() { spares.reserve(8); }

    using tKey = std::pair<u64, u64>; // time, then id
    using tEvents = std::map<tKey, std::function<void()>, std::less<>,
                             tMachineMemory<std::pair<const tKey, std::function<void()>>>>;
    tEvents events;
    std::vector<tEvents::node_type> spares; // of events that have run: a converter schedules millions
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
        if (due.spares.size() < due.spares.capacity()) due.spares.push_back(std::move(event));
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
    if (due.spares.empty()) {
        due.events.emplace(key, std::move(event));
    } else {
        due.spares.back().key() = key;
        due.spares.back().mapped() = std::move(event);
        due.events.insert(std::move(due.spares.back()));
        due.spares.pop_back();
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
