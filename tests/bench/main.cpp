// Runs the measurements and prints one table. Module and bare accesses take turns, and the quickest of many
// runs counts, so that a busy machine does not show in the ratios.
#include "tests/bench/tPair.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

namespace {
// Registers each pair's functions under names made from its text, runs them and prints the
// quickest time of each. The name joins the steps: main registers the bare form under the result
// of getBareName, tTable stores times by the name of the run, and print looks them up the same
// way. A change to the names on one side would leave gaps in the table.
std::string getBareName(const tPair& pair)
{
    return std::string(pair.what) + ", bare";
}

// Takes the largest unit that is not above the time: 1500 gives "1.5 us". The lower bound of 1
// makes the search stop at ns, so 0.4 gives "0.4 ns" and does not run off the list.
std::string formatTime(double nanoseconds)
{
    constexpr struct {
        double size;
        const char* name;
    } kUnits[] = {{1e6, "ms"}, {1e3, "us"}, {1, "ns"}};
    const auto* unit = kUnits;
    while (unit->size > std::max(nanoseconds, 1.0)) ++unit;
    char text[32];
    std::snprintf(text, sizeof(text), "%.1f %s", nanoseconds / unit->size, unit->name);
    return text;
}

class tTable final : public benchmark::BenchmarkReporter {
public:
    // Returning false would keep the benchmarks from running.
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override
    {
        for (const Run& run : runs) {
            // Repetitions also report aggregates such as the mean and the median, which are no
            // runs of their own.
            if (run.run_type != Run::RT_Iteration) continue;
            const double time = run.GetAdjustedCPUTime();
            // try_emplace stores the time of the first run and leaves a stored one alone, so the
            // next line can lower it. Runs of one name may arrive in any order.
            double& best = times.try_emplace(run.run_name.function_name, time).first->second;
            best = std::min(best, time);
        }
    }

    void print(std::span<const tPair> pairs) const
    {
        for (const tPair& pair : pairs) {
            const auto module = times.find(pair.what), bare = times.find(getBareName(pair));
            if (module == times.end()) continue; // filtered out
            std::printf("%-46s%12s", pair.what, formatTime(module->second).c_str());
            // A pair without a bare form gets its module time and no ratio.
            if (bare != times.end())
                std::printf("%12s%8.2f", formatTime(bare->second).c_str(), module->second / bare->second);
            std::printf("\n");
        }
    }

private:
    std::map<std::string, double> times; // ns, by name
};
}

int main(int argumentCount, char** arguments)
{
    // The user's own arguments come later and win.
    std::string defaults[] = {"--benchmark_repetitions=15", "--benchmark_min_time=0.02",
                              "--benchmark_enable_random_interleaving=true"};
    std::vector<char*> all{arguments[0]};
    // Holds pointers into defaults, so those strings must stay unchanged while the arguments are
    // parsed.
    for (std::string& argument : defaults) all.push_back(argument.data());
    all.insert(all.end(), arguments + 1, arguments + argumentCount);
    int count = static_cast<int>(all.size());
    benchmark::Initialize(&count, all.data());
    // Initialize has removed the arguments it knows, so whatever is left is a mistake and ends the
    // program with 2.
    if (benchmark::ReportUnrecognizedArguments(count, all.data())) return 2;

    const std::span<const tPair> groups[] = {getBusPairs(), getLoadingPairs(), getConfiguringPairs()};
    for (const auto pairs : groups) {
        for (const tPair& pair : pairs) {
            benchmark::RegisterBenchmark(pair.what, pair.module);
            if (pair.bare) benchmark::RegisterBenchmark(getBareName(pair).c_str(), pair.bare);
        }
    }
    tTable table;
    // Passing the table replaces the library's own console report. It has all times when this
    // returns, so the printing comes after.
    benchmark::RunSpecifiedBenchmarks(&table);
    std::printf("%-46s%12s%12s%8s\n", "", "module", "bare bus", "ratio");
    for (const auto pairs : groups) table.print(pairs);
    std::printf("\nBare bus: only the register accesses that the function cannot do without. Those of an\n"
                "interrupt are made in the same interrupt. Processor time, the quickest of all runs.\n");
}
