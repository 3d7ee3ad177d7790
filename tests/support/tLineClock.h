// A clock on PFI4. Each edge finds the next number on the lines of port 0, from 0 on.
#pragma once

#include "platform/board/board.h"
#include "platform/qvvunp/simulation.h"

#include <numeric>
#include <vector>

inline constexpr u32 kPFI4 = 5; // as a signal
inline constexpr u64 kClockPeriod = 10'000;

class tLineClock {
public:
    explicit tLineClock(tSimulatedBoard& board, u32 lines = ~0u) : board(board), lines(lines) { schedule(); }
    ~tLineClock() { nSimulation::cancel(next); }
    tLineClock(const tLineClock&) = delete;
    tLineClock& operator=(const tLineClock&) = delete;

private:
    void schedule()
    {
        next = nSimulation::schedule(nSimulation::now() + kClockPeriod, [this] {
            board.setLines(lines, number++);
            board.pulse(kPFI4);
            schedule();
        });
    }

    tSimulatedBoard& board;
    const u32 lines;
    u64 next = 0;
    u32 number = 0;
};

// What an input sees of it.
inline std::vector<u32> countUp(u32 count)
{
    std::vector<u32> numbers(count);
    std::iota(numbers.begin(), numbers.end(), 0);
    return numbers;
}
