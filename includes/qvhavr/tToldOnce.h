// Lets exactly one of several threads and interrupt handlers tell the end of a run:
//
//     if (ended.tellNow()) destination->endOfTransfer(reason, status);
#pragma once

#include <atomic>

class tToldOnce {
public:
    bool tellNow() { return !told.exchange(true); } // true for the first caller of a run
    bool isTold() const { return told; }
    void reset() { told = false; } // before a new run

private:
    std::atomic<bool> told = false;
};
