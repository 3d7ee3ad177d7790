// A day's work of the module: it is loaded, serves hundreds of tasks of all kinds, good ones and bad ones,
// and is unloaded. Nothing is left behind, and the second day needs no more memory than the first.
#include "host/tModuleFile.h"
#include "host/tSimulatedDevice.h"
#include "platform/qvbevfp/attributeIDs.h"
#include "platform/qvbrqp/tClassImplementation.h"
#include "platform/qvkwalp/tTrace.h"
#include "platform/qvvunp/process.h"
#include "platform/qvvunp/simulation.h"
#include "tests/support/allocationCount.h"
#include "tests/support/leftovers.h"
#include "tests/support/tSimulatedTime.h"
#include "tests/support/tUserTask.h"

#include <cmath>
#include <deque>
#include <random>

using namespace nQVBEVA100;

namespace {
using tNames = std::vector<tWString>;
using tVolts = std::vector<double>;

// Setters here check at once that the driver answered 0 and add the task's report to a failure.
// Calls that are meant to fail go through the inherited methods instead, where the job compares
// the code itself.
struct tDayTask : tUserTask {
    using tUserTask::tUserTask;

    template <class T> void setChannels(i32 id, const T& value)
    {
        EXPECT_EQ(setChannel(id, value), 0) << report();
    }
    void setClock(i32 acquisition, double rate, u64 count)
    {
        EXPECT_EQ(setTiming(kSampleTimingType, kSampleClock), 0) << report();
        EXPECT_EQ(setTiming(kAcquisitionType, acquisition), 0) << report();
        EXPECT_EQ(setTiming(kSampleRate, rate), 0) << report();
        EXPECT_EQ(setTiming(kSamplesPerChannel, count), 0) << report();
    }
    // Looser than the setters: a positive code, which is a warning, passes, and a negative one
    // fails.
    void expectGood(i32 code) { EXPECT_GE(code, 0) << report(); }
};

// One simulated device and the jobs that can be done on it. Each job makes its own tasks and lets
// them go at its end, so the next job can use the same channels. The dice are shared by reference
// between boards, so the order of jobs on all boards decides what each roll gives.
class tWorkplace {
public:
    // status is declared before device because the device's constructor reports into it; swapping
    // the two members would hand over an object not yet built.
    tWorkplace(const tModel& model, u32 number, std::minstd_rand& dice)
        : number(number), dice(dice), device(model, getGUID(number), status, nullptr, number)
    {
        EXPECT_EQ(status.code, 0) << nSimulation::toText(status);
        device.board.logsWrites = false;
        for (u32 channel = 0; channel < kInputs; ++channel) device.board.setInput(channel, getVolts(channel));
    }

    // Static, so that leftovers can be looked for by number after the workplace is gone.
    static tGUID getGUID(u32 number) { return {{1, 2, 3, number}}; }

    // Picks a job from a table of member functions, so a new job takes part once it is listed
    // there. The trace names its index in the table, which is the way to find the job that failed.
    void doAnyJob()
    {
        constexpr void (tWorkplace::*kJobs[])() = {
            &tWorkplace::measureOnce,     &tWorkplace::measureRecord, &tWorkplace::measureAroundTrigger,
            &tWorkplace::measureForEver,  &tWorkplace::overflow,      &tWorkplace::setOutput,
            &tWorkplace::measureWaveform, &tWorkplace::switchLine,    &tWorkplace::countEdges,
            &tWorkplace::sampleLines,     &tWorkplace::makeFrequency, &tWorkplace::wishWrongly,
            &tWorkplace::shareBadly,
        };
        const u32 job = roll(std::size(kJobs));
        SCOPED_TRACE(testing::Message() << "job " << job << " on board " << number);
        (this->*kJobs[job])();
    }

    // This board measures meanwhile.
    void letWork(tWorkplace& other)
    {
        // Runs on this board while the other one does a whole job; its first samples are read
        // afterwards and must still be right. The other workplace has to be a different one, or
        // its jobs would compete for the same analog input.
        tDayTask task(getName(u"ai0"), kAnalogInputChannel);
        task.setClock(kContinuous, 1000, 1000);
        task.expectGood(task.start());
        other.doAnyJob();
        expectInputs(task.read(10), 10, 1);
    }

    void calibrate()
    {
        device.selfCalibrate(status);
        EXPECT_EQ(status.code, 0) << nSimulation::toText(status);
    }

private:
    static constexpr u32 kInputs = 8, kPFI0 = 1;
    static constexpr double kTolerance = 0.002;

    // Gives each channel its own voltage, from -1 V on channel 0 over 0.5 V on channel 3 to 2.5 V
    // on channel 7, so that mixed-up channels show as wrong values.
    static double getVolts(u32 channel) { return 0.5 * channel - 1; }
    // Returns 0 to sides - 1. With 13 sides, a draw of 50 gives 50 / 7 = 7 and 7 % 13 = 7. Zero
    // sides would divide by zero.
    u32 roll(std::size_t sides) { return static_cast<u32>(dice() / 7 % sides); }
    // The number becomes a single character, so it must be 0 to 9; board 1 and "ai0" give
    // "Dev1/ai0".
    tWString getName(const char16_t* local) const
    {
        return u"Dev" + std::u16string(1, static_cast<char16_t>(u'0' + number)) + u"/" + local;
    }
    // The scheduled call keeps this pointer, so the workplace must live until the pulse has
    // happened.
    void pulseLater(u64 delay)
    {
        nSimulation::schedule(nSimulation::now() + delay, [this] { device.board.pulse(kPFI0); });
    }
    // Values are interleaved by scan: with 3 channels, index 4 is channel 1 of the second scan.
    // The names have to start at channel 0, as the index alone tells the channel.
    static void expectInputs(const tVolts& values, u32 scans, u32 channels)
    {
        ASSERT_EQ(values.size(), std::size_t{scans} * channels);
        for (std::size_t i = 0; i < values.size(); ++i)
            ASSERT_NEAR(values[i], getVolts(i % channels), kTolerance);
    }

    void measureOnce()
    {
        // Without a clock setting, three reads in a row must each give two scans of three
        // channels, 6 values.
        tDayTask task(getName(u"ai0:2"), kAnalogInputChannel);
        task.expectGood(task.start());
        for (u32 i = 0; i < 3; ++i) expectInputs(task.read(2), 2, 3);
    }
    void measureRecord()
    {
        constexpr i32 kMechanisms[] = {kTransferByDMA, kTransferByInterrupt, kTransferImmediate};
        // 2 to 3001 scans; a finite task with one sample is refused, as wishWrongly() shows.
        const u32 scans = 2 + roll(3000);
        tDayTask task(getName(u"ai0:1"), kAnalogInputChannel);
        task.setClock(kFinite, 1000 + roll(50000), scans);
        task.setChannels(kAITransferMechanism, kMechanisms[roll(3)]);
        // Channels 0 and 1 carry -1 V and -0.5 V, well within this range.
        task.setChannels(kMinimum, -2.0);
        task.setChannels(kMaximum, 2.0);
        // Starting at 0 or 1 gives two runs or one; with two, the same task is started again after
        // its stop.
        for (u32 run = roll(2); run < 2; ++run) {
            task.expectGood(task.start());
            expectInputs(task.read(scans), scans, 2);
            task.expectGood(task.stop());
        }
    }
    void measureAroundTrigger()
    {
        tDayTask task(getName(u"ai0"), kAnalogInputChannel);
        task.setClock(kFinite, 10000, 100);
        task.expectGood(task.setTiming(kReferenceTriggerType, kDigitalEdge));
        task.expectGood(task.setTiming(kReferenceTriggerDigitalSource, getName(u"PFI0")));
        // 20 to 79 of the 100 samples lie before the trigger, so at least 21 must come after it.
        task.expectGood(task.setTiming(kPretriggerSamples, 20 + roll(60)));
        task.expectGood(task.start());
        // The task is running but untriggered, so a short read has to come back empty with the
        // timeout's code.
        EXPECT_TRUE(task.read(100, 5).empty());
        EXPECT_EQ(task.status.code, -200474) << "no trigger yet";
        // Scheduled before the read, which waits for it. At 10000 samples per second even 79
        // pretrigger samples take 7.9 ms, so they are in by the time of the pulse.
        pulseLater(20 * tSimulatedTime::kMillisecond);
        expectInputs(task.read(100), 100, 1);
    }
    void measureForEver() // nobody stops it
    {
        tDayTask task(getName(u"ai0:3"), kAnalogInputChannel);
        task.setClock(kContinuous, 20000, 1000);
        task.expectGood(task.start());
        // Zero to four reads; with zero, the task is dropped right after its start, with samples
        // nobody has asked for.
        for (u32 i = roll(5); i > 0; --i) expectInputs(task.read(700), 700, 4);
    }
    void overflow()
    {
        tDayTask task(getName(u"ai0"), kAnalogInputChannel);
        task.setClock(kContinuous, 50000, 1000);
        task.expectGood(task.setDevice(kOverwriteMode, kDoNotOverwrite));
        task.expectGood(task.start());
        // At 50000 samples per second this makes 75000 samples with nobody reading. Overwriting is
        // forbidden, so the read below still returns some samples but has to report the error too.
        tSimulatedTime::wait(1500 * tSimulatedTime::kMillisecond);
        EXPECT_FALSE(task.read(60000).empty());
        EXPECT_EQ(task.status.code, -200010) << task.report();
    }

    void setOutput()
    {
        tDayTask task(getName(u"ao1"), kAnalogOutputChannel);
        task.setChannels(kHighLimit, 5.0);
        // The first value lies between 0 and 4.9 V, below the high limit of 5. Writing 5.1 V
        // afterwards must be refused.
        for (const double volts : {0.1 * roll(50), 2.0}) {
            task.expectGood(task.write({volts}));
            EXPECT_NEAR(device.board.getOutput(1), volts, kTolerance);
        }
        EXPECT_EQ(task.write({5.1}), -200077);
    }
    // The clock of the output is that of the input, over a line.
    void measureWaveform()
    {
        constexpr u32 kSamples = 100;
        constexpr u32 kInput = kInputs; // of which nobody else takes notice
        tVolts wave;
        for (u32 i = 0; i < kSamples; ++i) wave.push_back(3 * std::sin(0.1 * i));
        // Wires output 0 to this input: each conversion asks for the output's present voltage, so
        // the measured record should repeat the wave.
        device.board.setInput(kInput, [&](u64) { return device.board.getOutput(0); });
        {
            tDayTask output(getName(u"ao0"), kAnalogOutputChannel),
                input(getName(u"ai8"), kAnalogInputChannel);
            output.setChannels(kLowLimit, -5.0);
            output.setChannels(kHighLimit, 5.0);
            output.setClock(kContinuous, 5000, kSamples);
            output.expectGood(output.setTiming(kSampleClockExport, tNames{getName(u"PFI5")}));
            output.expectGood(output.write(wave));
            input.setClock(kFinite, 5000, kSamples);
            input.expectGood(input.setTiming(kSampleClockSource, getName(u"PFI5")));
            // The input starts first and waits for edges on PFI5. Were the output started first,
            // early edges would be missed and measured[i] would no longer match wave[i].
            input.expectGood(input.start());
            output.expectGood(output.start());
            const tVolts measured = input.read(kSamples);
            ASSERT_EQ(measured.size(), kSamples) << input.report();
            for (u32 i = 0; i < kSamples; ++i) ASSERT_NEAR(measured[i], wave[i], kTolerance) << i;
        }
        // The wire is removed after the inner scope has ended both tasks.
        device.board.setInput(kInput, 0);
    }

    void switchLine()
    {
        tDayTask task(getName(u"port0/line3"), kDigitalOutputChannel);
        for (const u32 levels : {8u, 0u}) {
            task.status.clear();
            EXPECT_EQ(task.task.write(&levels, 1, 100, task.status), 1u) << task.report();
            EXPECT_EQ(device.board.getLines() & 8, levels);
        }
    }
    // Returns the number of scans that arrived, which may be fewer than asked for. The status is
    // cleared first, so that its code afterwards tells about this read.
    std::size_t readLines(tDayTask& task, u32 scans)
    {
        std::vector<u32> levels(scans); // no scan is longer
        task.status.clear();
        return task.task.read(levels.data(), scans, 100, task.status);
    }
    void countEdges()
    {
        tDayTask task(getName(u"port0/line0"), kDigitalInputChannel);
        task.expectGood(task.setTiming(kSampleTimingType, kChangeDetection));
        task.expectGood(task.setTiming(kAcquisitionType, kContinuous));
        task.expectGood(task.setTiming(kRisingEdgeLines, tNames{getName(u"port0/line0")}));
        task.expectGood(task.start());
        const u32 edges = 1 + roll(20);
        for (u32 i = 0; i < 2 * edges; ++i) {
            device.board.setLines(1, i % 2 == 0);
            tSimulatedTime::wait(10 * tSimulatedTime::kMicrosecond);
        }
        // Asks for one more than there should be: a falling edge taken by mistake would fill the
        // gap, and a missed one would lower the count.
        EXPECT_EQ(readLines(task, edges + 1), edges);
        EXPECT_EQ(task.status.code, -200474) << "no more edges";
    }
    void sampleLines()
    {
        // The analog task is here for its clock alone and its values are not read. The lines start
        // first, so that they see the first of its 1000 edges.
        tDayTask lines(getName(u"port0"), kDigitalInputChannel), clock(getName(u"ai0"), kAnalogInputChannel);
        lines.expectGood(lines.setTiming(kSampleTimingType, kSampleClock));
        lines.expectGood(lines.setTiming(kAcquisitionType, kFinite));
        lines.expectGood(lines.setTiming(kSampleClockSource, u"ai/SampleClock"));
        clock.setClock(kFinite, 10000, 1000);
        lines.expectGood(lines.start());
        clock.expectGood(clock.start());
        EXPECT_EQ(readLines(lines, 1000), 1000u) << lines.report();
    }
    void makeFrequency()
    {
        tDayTask task(getName(u"freqout"), kFrequencyOutputChannel);
        // From 10 to 109 kHz in steps of 1 kHz.
        task.setChannels(kFrequency, 1e4 + 1e3 * roll(100));
        task.expectGood(task.start());
    }

    // A single task goes through a series of refusals and must work at the end, so no error may
    // stick to it. The order counts: each step puts right the previous fault, so that the next
    // code has one cause.
    void wishWrongly()
    {
        tDayTask task;
        // Both refused creations must leave the task without channels; the code of the start below
        // depends on it.
        EXPECT_EQ(task.create(getName(u"ai0:99"), kAnalogInputChannel), -200170);
        EXPECT_EQ(task.create(getName(u"ao0"), kAnalogInputChannel), -200170);
        EXPECT_EQ(task.start(), -213705) << "no channels";
        task.expectGood(task.create(getName(u"ai0"), kAnalogInputChannel));
        EXPECT_TRUE(task.read(1).empty());
        EXPECT_EQ(task.status.code, -200475) << "not started";
        EXPECT_EQ(task.setTiming(kSampleRate, -1.0), -200077);
        // The settings themselves are accepted; it is the start that finds the rate too high.
        task.setClock(kFinite, 6e6, 1000);
        EXPECT_LT(task.start(), 0) << "too fast";
        task.setClock(kFinite, 1000, 1);
        EXPECT_EQ(task.start(), -200077) << "too few";
        // Two samples are enough, so the unknown terminal is all that is wrong at the next start.
        task.setClock(kFinite, 1000, 2);
        task.expectGood(task.setTiming(kSampleClockSource, getName(u"PFI99")));
        EXPECT_EQ(task.start(), -50150) << "no such terminal";
        task.expectGood(task.setTiming(kSampleClockSource, u"OnboardClock"));
        task.expectGood(task.start());
        expectInputs(task.read(2), 2, 1);
    }
    void shareBadly()
    {
        tDayTask first(getName(u"ai0"), kAnalogInputChannel), second(getName(u"ai1"), kAnalogInputChannel);
        first.expectGood(first.start());
        // The first task holds the analog input although the second wants another channel. The
        // refusal must not disturb the first, which is read next; uncommitting it frees the input
        // for the second.
        EXPECT_EQ(second.start(), -50103);
        expectInputs(first.read(1), 1, 1);
        first.expectGood(first.uncommit());
        second.expectGood(second.start());
        EXPECT_EQ(second.read(1).size(), 1u);
    }

    const u32 number;
    std::minstd_rand& dice;
    tStatus2 status;
    tSimulatedDevice device;
};

// Loads the module, sets up one or two boards, does up to 120 jobs and takes everything down
// again. The inner scope makes the module go before the checks at the end, which look for
// registered classes and for the library itself.
void workForADay(u32 boardCount)
{
    constexpr u32 kJobs = 120;
    const std::vector<std::string> known = nSimulation::getClassNames();
    {
        // Declared before the boards and so destroyed after them; their devices need the module's
        // code until their end.
        const tModuleFile module;
        ASSERT_TRUE(module) << module.getError();
        // Default seeding gives the same rolls on each call, so two days with as many boards do
        // the same jobs and their memory can be compared.
        std::minstd_rand dice;
        // A deque does not move its elements when it grows at the end, so pointers to a workplace
        // stay valid.
        std::deque<tWorkplace> boards;
        for (u32 number = 1; number <= boardCount; ++number)
            boards.emplace_back(number == 1 ? kModelQ318 : kModelQ325, number, dice);
        for (u32 job = 0; job < kJobs && !testing::Test::HasFailure(); ++job) {
            // Calibration falls in the middle of the day, so there are jobs both before and after
            // it.
            if (job == kJobs / 2)
                for (tWorkplace& board : boards) board.calibrate();
            // With two boards they take turns: on even jobs the first measures while the second
            // works, on odd ones the reverse.
            if (boardCount > 1)
                boards[job % 2].letWork(boards[(job + 1) % 2]);
            else
                boards[0].doAnyJob();
        }
        // The boards go while the module is still loaded, and then each number's identifier is
        // searched for things left behind.
        boards.clear();
        for (u32 number = 1; number <= boardCount; ++number) expectNothingLeft(tWorkplace::getGUID(number));
    }
    EXPECT_EQ(nSimulation::getClassNames(), known);
    // RTLD_NOLOAD loads nothing and yields a handle just if the library is already in memory, so
    // null proves that it was unloaded.
    EXPECT_EQ(dlopen(tModuleFile::getPath().c_str(), RTLD_NOW | RTLD_NOLOAD), nullptr) << "still in memory";
    // Takes out what the simulation has collected during the day, which would otherwise count as
    // live allocations.
    nSimulation::takePackageEvents();
    nSimulation::takeTraceLines();
}
}

TEST(Load, IsWorthADaysWork)
{
    for (const u32 boardCount : {1, 2}) {
        SCOPED_TRACE(testing::Message() << boardCount << " boards");
        workForADay(boardCount); // the framework keeps what it has made for the first task
        // The second day may allocate as much as it likes, provided that it frees as much; a
        // single allocation kept leaves the count one higher. Each number of boards has its own
        // first day, as a second board may cause further lasting allocations.
        const i64 before = nAllocations::live;
        workForADay(boardCount);
        EXPECT_EQ(nAllocations::live, before) << "allocations";
    }
}
