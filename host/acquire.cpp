// Loads the driver module, gives it a simulated board, and acquires a few signals: an example of how the
// module is used. A task names its channels and says what it wants; the module's experts do the rest.
#include "host/tModuleFile.h"
#include "host/tSimulatedDevice.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvbevfp/userAttributes.h"
#include "platform/qvkwalp/statusText.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>

namespace {
constexpr tGUID kDevice{0x0B0A2D, 0, 0, 1};
// Together these give 500 / 10'000 = 50 ms of signal: two and a half periods of the 50 Hz sine and
// four of the 80 Hz ramp.
constexpr double kScansPerSecond = 10'000;
constexpr u64 kScans = 500;

struct tSignal {
    i32 channel;
    const char* name;
    // A plain function pointer, so the lambdas in the table below must not capture anything.
    double (*volts)(double seconds);
};
// The order must follow the channels of "Dev1/ai0:2" in acquire(), because a sample is found by
// the position of its signal in this array, not by the channel field. The signals stay within 5 V
// of zero, so they fit the plot.
constexpr tSignal kSignals[] = {
    {0, "sine, 50 Hz", [](double t) { return 5 * std::sin(2 * std::numbers::pi * 50 * t); }},
    {1, "ramp, 80 Hz", [](double t) { return 8 * std::fmod(80 * t, 1) - 4; }},
    {2, "2.5 V", [](double) { return 2.5; }},
};

// Every error of the module says where it comes from.
bool isGood(const char* step, const tStatus2& status)
{
    // Only negative codes are errors; a positive one passes without a message.
    if (status.code < 0)
        std::fprintf(stderr, "acquire: cannot %s: status %s\n", step, nSimulation::toText(status).c_str());
    return status.code >= 0;
}

// What the board made of the wishes, and what it measured.
struct tReadings {
    double scansPerSecond = 0, low = 0, high = 0;
    bool isByDMA = false;
    std::vector<double> volts; // by scan

    // The values of one scan lie side by side: scan 2 of signal 1 is at 2 * 3 + 1 = 7.
    double getVolts(std::size_t scan, std::size_t signal) const
    {
        return volts[scan * std::size(kSignals) + signal];
    }
    std::size_t countScans() const { return volts.size() / std::size(kSignals); }
};

// The task is local, so it is gone before main destroys the board, as tSimulatedDevice demands.
// Errors travel in the status alone, so the caller must check it before using the readings.
tReadings acquire(tStatus2& status)
{
    using namespace nQVBEVA100; // the names of attributes and their values
    nQVTEQ100::tTask task;
    std::vector<tWString> channels;
    task.createChannels(u"Dev1/ai0:2", kAnalogInputChannel, channels, status);
    // Without this return, a failed creation could leave the list empty, and channels.front()
    // below needs a name.
    if (status.code < 0) return {};
    setTiming(task, kSampleTimingType, kSampleClock, status);
    setTiming(task, kAcquisitionType, kFinite, status);
    setTiming(task, kSampleRate, kScansPerSecond, status);
    setTiming(task, kSamplesPerChannel, kScans, status);

    tReadings readings;
    // The task writes through a bare pointer, so room for all 500 * 3 = 1500 values must exist
    // before the read.
    readings.volts.resize(kScans * std::size(kSignals));
    task.start(status);
    const u32 scans = task.readScaled(readings.volts.data(), kScans, 1000, status);
    // Keeps only what arrived: 200 scans would leave 600 values. countScans() derives its answer
    // from this size.
    readings.volts.resize(scans * std::size(kSignals));
    task.stop(status);

    const tWString& first = channels.front();
    // The rate is asked back from the task instead of taken from the constant, because the table,
    // the plot and the CSV file compute their times from it.
    readings.scansPerSecond = getTiming<double>(task, kSampleRate, status);
    readings.low = getChannel<double>(task, kAIRangeLow, first, status);
    readings.high = getChannel<double>(task, kAIRangeHigh, first, status);
    readings.isByDMA = getChannel<i32>(task, kAITransferMechanism, first, status) == kTransferByDMA;
    return readings;
}

void printTable(const tReadings& readings)
{
    std::printf("\n%8s", "ms");
    for (const tSignal& signal : kSignals) std::printf("%14s", signal.name);
    // With 500 scans the step is 50, which gives ten rows, from 0.0 ms to 45.0 ms.
    for (std::size_t scan = 0; scan < readings.countScans(); scan += readings.countScans() / 10) {
        std::printf("\n%8.1f", static_cast<double>(scan) * 1000.0 / readings.scansPerSecond);
        for (std::size_t signal = 0; signal < std::size(kSignals); ++signal)
            std::printf("%12.4f V", readings.getVolts(scan, signal));
    }
    std::printf("\n");
}

// Each signal draws with the number of its channel.
void printPlot(const tReadings& readings)
{
    constexpr int kRows = 13, kColumns = 72; // from 6 V to -6 V
    std::string rows[kRows];
    std::fill(std::begin(rows), std::end(rows), std::string(kColumns, ' '));
    for (int column = 0; column < kColumns; ++column)
        for (std::size_t signal = 0; signal < std::size(kSignals); ++signal) {
            // Multiplying before dividing spreads the columns over the whole acquisition: the last
            // one, 71, shows scan 71 * 500 / 72 = 493.
            const std::size_t scan = column * readings.countScans() / kColumns;
            // One row is one volt, with 6 V at the top. 2.5 V gives 3.5, which rounds away from
            // zero to row 4, labelled 2 V.
            const long row = std::lround(6 - readings.getVolts(scan, signal));
            // Values beyond the plot land on its border row. Where signals meet in a cell, the
            // later one overwrites the earlier. A cell has room for one digit, so channels must be
            // below 10.
            rows[std::clamp(row, 0l, kRows - 1l)][column] = static_cast<char>('0' + kSignals[signal].channel);
        }
    std::printf("\n");
    for (int row = 0; row < kRows; ++row) std::printf("%4d V |%s\n", 6 - row, rows[row].c_str());
    std::printf("        channels 0, 1 and 2 over %.0f ms\n",
                static_cast<double>(readings.countScans()) * 1000.0 / readings.scansPerSecond);
}

bool writeCSV(const char* name, const tReadings& readings)
{
    std::FILE* file = std::fopen(name, "w");
    if (!file) return false;
    std::fprintf(file, "seconds");
    for (const tSignal& signal : kSignals) std::fprintf(file, ",channel %d", signal.channel);
    for (std::size_t scan = 0; scan < readings.countScans(); ++scan) {
        // Four decimals are just enough to tell scans apart at 10'000 scans/s, where they are
        // 0.0001 s apart.
        std::fprintf(file, "\n%.4f", static_cast<double>(scan) / readings.scansPerSecond);
        for (std::size_t signal = 0; signal < std::size(kSignals); ++signal)
            std::fprintf(file, ",%.6f", readings.getVolts(scan, signal));
    }
    std::fprintf(file, "\n");
    // Output is buffered, so a full disk may show up only when fclose flushes. Both results count,
    // and fclose stands first in the condition so that the file is closed even after an earlier
    // error.
    const bool isWritten = !std::ferror(file);
    return std::fclose(file) == 0 && isWritten;
}
}

int main(int argumentCount, char** arguments)
{
    const char* csvName = argumentCount > 1 ? arguments[1] : nullptr;
    // An empty name or one that starts with a dash, such as "--help", gets the usage text instead
    // of becoming a file. Wrong usage exits with 2, other failures with 1.
    if (argumentCount > 2 || (csvName && (!*csvName || *csvName == '-'))) {
        std::fprintf(stderr, "acquire: takes at most one argument, the name of a CSV file for the samples\n");
        return 2;
    }

    // The module registers its classes with the object broker when it is loaded.
    const tModuleFile module;
    if (!module) {
        std::fprintf(stderr, "acquire: %s\n", module.getError().c_str());
        return 1;
    }

    tStatus2 status;
    // Declared after the module, so it is destroyed first: its destructor unloads the driver while
    // the library is still open.
    tSimulatedDevice device(kModelQ318, kDevice, status);
    if (!isGood("load the driver of the board", status)) return 1;
    // The board passes time in nanoseconds: 20'000'000 becomes 0.02 s, one period of the sine. The
    // lambda holds a reference to the table entry, which is static and so outlives the board.
    for (const tSignal& signal : kSignals)
        device.board.setInput(signal.channel, [&](u64 time) { return signal.volts(time * 1e-9); });

    const tReadings readings = acquire(status);
    if (!isGood("acquire", status)) return 1;
    std::printf("Board     simulated, product 0x%04X, %u-bit converter\n", kModelQ318.productID,
                kModelQ318.adcBits);
    std::printf("Settings  %zu channels, %.0f V to %.0f V, %zu scans at %.0f scans/s, by %s\n",
                std::size(kSignals), readings.low, readings.high, readings.countScans(),
                readings.scansPerSecond, readings.isByDMA ? "DMA" : "interrupt");
    printTable(readings);
    printPlot(readings);

    if (!csvName) return 0;
    if (!writeCSV(csvName, readings)) {
        std::fprintf(stderr, "acquire: cannot write %s\n", csvName);
        return 1;
    }
    std::printf("\nAll samples are in %s.\n", csvName);
}
