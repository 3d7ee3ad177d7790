// What happens once: the module is loaded, and the driver of a board.
#include "host/tModuleFile.h"
#include "host/tSimulatedDevice.h"
#include "tests/bench/tPair.h"

#include <optional>

namespace {
// This program is linked with the module, so a second one is loaded apart from it, beside a platform of its
// own that is there already.
void loadModule(benchmark::State& state)
{
    const std::filesystem::path path = tModuleFile::getPath();
    static void* const platform = dlmopen(
        LM_ID_NEWLM, std::filesystem::path(path).replace_filename("libplatform.so").c_str(), RTLD_NOW);
    Lmid_t apart = LM_ID_BASE;
    expect(platform && dlinfo(platform, RTLD_DI_LMID, &apart) == 0, dlerror());
    for (auto _ : state) {
        void* const module = dlmopen(apart, path.c_str(), RTLD_NOW);
        expect(module, "cannot load the module");
        state.PauseTiming();
        dlclose(module);
        state.ResumeTiming();
    }
}

void buildBoard(benchmark::State& state)
{
    tStatus2 status;
    std::optional<tSimulatedDevice> device;
    for (auto _ : state) {
        device.emplace(kModelQ318, tGUID{1, 2, 3, 4}, status);
        state.PauseTiming();
        device.reset();
        state.ResumeTiming();
    }
    expect(status.code == 0, "cannot build the board");
}

constexpr tPair kPairs[] = {
    {"load the module", loadModule},
    {"build a board", buildBoard},
};
}

std::span<const tPair> getLoadingPairs()
{
    return kPairs;
}
