// What is measured: a function of the module beside the bare bus accesses that it cannot do without.
#pragma once

#include <benchmark/benchmark.h>

#include <cstdio>
#include <cstdlib>
#include <span>

struct tPair {
    const char* what;
    void (*module)(benchmark::State& state);
    void (*bare)(benchmark::State& state) = nullptr; // null: nothing to compare with
};

std::span<const tPair> getBusPairs();
std::span<const tPair> getLoadingPairs();
std::span<const tPair> getConfiguringPairs();

// A measurement of something that did not work is worth nothing.
inline void expect(bool isGood, const char* what)
{
    if (isGood) return;
    std::fprintf(stderr, "bench: %s\n", what);
    std::_Exit(1);
}
