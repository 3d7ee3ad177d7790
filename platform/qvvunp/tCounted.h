// Counts a call while it runs:
//
//     const tCounted thisCall(runningCalls);
#pragma once

template <class Count> class tCounted {
public:
    explicit tCounted(Count& count) : count(count) { ++count; }
    ~tCounted() { --count; }
    tCounted(const tCounted&) = delete;
    tCounted& operator=(const tCounted&) = delete;

private:
    Count& count;
};
