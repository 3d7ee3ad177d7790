// Allocator for the containers of the simulated machine itself: its clock goes on when the program on it has
// no memory left, and tests that make allocations fail do not stop it.
//
//     std::deque<tThread*, tMachineMemory<tThread*>> threads;
#pragma once

#include <cstdlib>

namespace nSimulation {
template <class T> struct tMachineMemory {
    using value_type = T;

    tMachineMemory() = default;
    template <class Other> tMachineMemory(const tMachineMemory<Other>&) {}

    T* allocate(std::size_t count)
    {
        void* const memory = std::malloc(count * sizeof(T));
        if (!memory) std::abort();
        return static_cast<T*>(memory);
    }
    void deallocate(T* memory, std::size_t) { std::free(memory); }

    bool operator==(const tMachineMemory&) const { return true; }
};
}
