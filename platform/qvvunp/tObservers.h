// Observers that may come and go while they are told. After remove() returns, the observer is not called any
// more; a call that runs on another thread is waited for, so its observer must not need a lock of the
// remover.
#pragma once

#include "platform/qvvunp/tLock.h"

#include <memory>
#include <vector>

namespace nSimulation {
template <class Entry> class tObservers {
public:
    void add(const Entry& entry) { records.push_back(std::make_shared<tRecord>(entry)); }

    void remove(const Entry& entry)
    {
        const auto found =
            std::ranges::find_if(records, [&](const auto& record) { return record->entry == entry; });
        if (found == records.end()) return;
        const std::shared_ptr<tRecord> record = *found;
        records.erase(found);
        record->gate.close();
    }

    template <class F> void tell(F&& call)
    {
        const auto told = records; // those that come meanwhile are not told
        for (const auto& record : told) record->gate.pass([&] { call(record->entry); });
    }

private:
    struct tRecord {
        explicit tRecord(const Entry& entry) : entry(entry) {}
        const Entry entry;
        tGate gate;
    };
    std::vector<std::shared_ptr<tRecord>> records;
};
}
