// What it costs to turn a user's wishes into settings, by number of channels.
#include "host/tSimulatedDevice.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvbevfp/tTask.h"
#include "tests/bench/tPair.h"
#include "tests/support/modelOf.h"

namespace {
// Times creating, verifying and committing a task on a simulated board, for three sizes of channel
// list. The board is built once for each benchmark function call, and each iteration makes a new
// task on it. There is no bare form to compare with.
constexpr u32 kPCI_Q309 = 0x716C; // 80 inputs

template <u32 channelCount> void configure(benchmark::State& state)
{
    tStatus2 status;
    const tModel model = modelOf(*findCapabilityRecord(kPCI_Q309, status.code));
    tSimulatedDevice device(model, {1, 2, 3, 4}, status);
    device.board.logsWrites = false;
    // The range includes its end, hence the minus one: 16 channels give "Dev1/ai0:15" and one
    // gives "Dev1/ai0:0".
    const std::string names = "Dev1/ai0:" + std::to_string(channelCount - 1);
    const tWString channels(std::u16string(names.begin(), names.end()));
    for (auto _ : state) {
        // Built and destroyed in each iteration with the clock running. Just the uncommit is left
        // out of the time.
        nQVTEQ100::tTask task;
        std::vector<tWString> created;
        task.createChannels(channels, nQVBEVA100::kAnalogInputChannel, created, status);
        task.verify(status);
        task.commit(status);
        state.PauseTiming(); // taking it down again
        task.uncommit(status);
        state.ResumeTiming();
    }
    // One status runs through the setup and all iterations, so an error in any of them that stays
    // set ends the program here.
    expect(status.code == 0, "cannot configure a task");
}

constexpr tPair kPairs[] = {
    {"configure a task of 1 channel", configure<1>},
    {"configure a task of 16 channels", configure<16>},
    {"configure a task of 80 channels", configure<80>},
};
}

std::span<const tPair> getConfiguringPairs()
{
    return kPairs;
}
