// What a task chooses where its user chose nothing. A second verification chooses the same.
#include "tests/userAnalogInput/tInputTask.h"

TEST(AnalogInputBuffers, SuitTheTask)
{
    // Marks the rows that set no mechanism and leave the choice to the task.
    constexpr i32 kByExpert = 0;
    // One more than a u32 can hold: the buffer size stops at 0xFFFFFFFF, while half of it,
    // 0x80000000, still fits and is taken as it is.
    constexpr u64 kMany = 1ull << 32;
    struct tCase {
        const tModel& model;
        const char16_t* channels;
        i32 acquisition, mechanism;
        double rate;
        u64 count;
        u32 size; // 0: no buffer
        i32 overwriteMode, readWait, requestCondition;
        // Counted in scans, so the channels share the space: 4095 / 3 = 1365, and 4095 / 2 = 2047,
        // rounded down.
        u32 onboardSize;
    };
    // clang-format off
    constexpr const char16_t *kOne = u"Dev1/ai0", *kTwo = u"Dev1/ai0:1", *kThree = u"Dev1/ai0:2";
    // In a continuous row the count may be raised but is kept if large enough: 1000 at 5000 Hz
    // become 5000, while 3000 at 100 Hz stay. With interrupts, the finite record of 100 scans asks
    // for kInputNotEmpty, that of 5000 for kInputHalfFull.
    const tCase kCases[] = {
        {kModelQ318, kOne,   kFinite,     kByExpert,            1000,   10,    34,         kDoNotOverwrite, kSleep, kInputNotEmpty, 4095},
        {kModelQ318, kThree, kContinuous, kByExpert,            5000,   1000,  5000,       kOverwrite,      kSleep, kInputNotEmpty, 1365},
        {kModelQ325, kThree, kContinuous, kByExpert,            100,    3000,  3000,       kOverwrite,      kSleep, kInputNotEmpty, 682},
        {kModelQ318, kOne,   kContinuous, kByExpert,            1000,   kMany, 0xFFFFFFFF, kOverwrite,      kSleep, kInputNotEmpty, 4095},
        {kModelQ318, kThree, kFinite,     kTransferByInterrupt, 1000,   100,   100,        kDoNotOverwrite, kSleep, kInputNotEmpty, 1365},
        {kModelQ318, kOne,   kFinite,     kTransferByInterrupt, 1000,   5000,  5000,       kDoNotOverwrite, kSleep, kInputHalfFull, 4095},
        {kModelQ318, kOne,   kContinuous, kTransferByInterrupt, 5000,  kMany, 0xFFFFFFFF, kOverwrite,      kSleep, kInputHalfFull, 4095},
        {kModelQ318, kTwo,   kContinuous, kTransferByInterrupt, 5000,  kMany / 2, 0x80000000, kOverwrite,  kSleep, kInputHalfFull, 2047},
        {kModelQ318, kOne,   kFinite,     kTransferImmediate,   1000,   100,   0,          kDoNotOverwrite, kPoll,  kInputNotEmpty, 4095},
        {kModelQ318, kOne,   kHardwareTimedSinglePoint, kByExpert, 1000, 100,  0,          kDoNotOverwrite, kWaitForInterrupt, kInputNotEmpty, 4095},
    };
    // clang-format on
    for (const tCase& row : kCases) {
        SCOPED_TRACE(testing::Message() << "row " << &row - kCases);
        tDrivenBoard bench(row.model);
        tInputTask task(row.channels);
        task.setClock(row.acquisition, row.rate, row.count);
        if (row.mechanism != kByExpert) task.setMechanism(row.mechanism);
        // The second round would differ if the task took its own choices from the first
        // verification for wishes of the user.
        for (int run = 0; run < 2; ++run) {
            ASSERT_EQ(task.verifyAgain(), 0) << task.report();
            EXPECT_EQ(task.getDevice<u32>(kInputBufferSize), row.size);
            EXPECT_EQ(task.getDevice<i32>(kOverwriteMode), row.overwriteMode);
            EXPECT_EQ(task.getDevice<i32>(kReadWaitMode), row.readWait);
            EXPECT_EQ(task.getChannel<i32>(kAIRequestCondition, u"Dev1/ai0"), row.requestCondition);
            EXPECT_EQ(task.getDevice<u32>(kOnboardInputBufferSize), row.onboardSize);
        }
    }
}

// DMA has a condition of its own, and only buffers are overwritten.
TEST(AnalogInputBuffers, ForgetTheTransferBefore)
{
    struct tCase {
        i32 mechanism, requestCondition, overwriteMode;
    };
    // One task goes through the rows in this order. The user's kInputHalfFull is hidden while DMA
    // is in use and must come back with interrupts; the overwrite mode must change once there is
    // no buffer.
    constexpr tCase kCases[] = {{kTransferByDMA, kInputNotEmpty, kOverwrite},
                                {kTransferByInterrupt, kInputHalfFull, kOverwrite},
                                {kTransferByDMA, kInputNotEmpty, kOverwrite},
                                {kTransferImmediate, kInputHalfFull, kDoNotOverwrite}};
    tDrivenBoard bench(kModelQ318);
    tInputTask task(u"Dev1/ai0");
    task.setClock(kContinuous, 100);
    task.expectGood(task.setChannel(kAIRequestCondition, kInputHalfFull));
    for (const tCase& row : kCases) {
        task.setMechanism(row.mechanism);
        ASSERT_EQ(task.verify(), 0) << task.report();
        EXPECT_EQ(task.getChannel<i32>(kAIRequestCondition, u"Dev1/ai0"), row.requestCondition);
        EXPECT_EQ(task.getDevice<i32>(kOverwriteMode), row.overwriteMode);
    }
}

TEST(AnalogInputBuffers, KnowWhenEachChannelIsConverted)
{
    tDrivenBoard bench(kModelQ318);
    u64 times[3] = {};
    for (u32 channel = 0; channel < 3; ++channel)
        bench.board.setInput(channel, [&times, channel](u64 time) {
            // Each conversion replaces the time of the one before, so after two scans all three
            // times belong to the second.
            times[channel] = time;
            return 0.0;
        });
    tInputTask task(u"Dev1/ai0:2");
    task.setClock(kFinite, 10000, 2);
    ASSERT_EQ(task.start(), 0) << task.report();
    task.read(2);
    const double first = task.getChannel<double>(kConversionOffset, u"Dev1/ai0");
    EXPECT_GT(first, 0);
    // Only differences to channel 0 are compared, because the bench has absolute times. They are
    // in nanoseconds, the attribute in seconds, hence the factor 1e-9; the tolerance is one
    // nanosecond.
    for (u32 channel = 1; channel < 3; ++channel)
        EXPECT_NEAR(task.getChannel<double>(kConversionOffset, task.task.getChannelName(channel)) - first,
                    (times[channel] - times[0]) * 1e-9, 1e-9);
}

// A buffer for many samples does not make a reader of few wait.
TEST(AnalogInputBuffers, DeliverSlowScansAsTheyCome)
{
    tDrivenBoard bench(kModelQ318);
    tInputTask task(u"Dev1/ai0:2");
    for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt})
        for (const double rate : {0.01, 10.0, 300.0}) {
            SCOPED_TRACE(testing::Message() << mechanism << ' ' << rate);
            task.setClock(kContinuous, rate);
            task.setMechanism(mechanism);
            ASSERT_EQ(task.start(), 0) << task.report();
            // The timeout is one and a half sample periods in milliseconds: 150 at 10 Hz, where a
            // scan comes every 100. A scan held back until the next one arrives would be too late.
            // Each reading has 3 values, one for each channel.
            for (int scan = 0; scan < 3; ++scan)
                EXPECT_EQ(task.read(1, static_cast<u32>(1500 / rate)).size(), 3u) << task.report();
            task.stop();
        }
}

// More than the board's FIFO holds, and no multiple of what it moves at once.
TEST(AnalogInputBuffers, DeliverLongRecordsWhole)
{
    // 5003 is prime, so no block of more than one sample divides it.
    constexpr u32 kScans = 5003;
    for (const tModel& model : {kModelQ318, kModelQ325}) {
        tDrivenBoard bench(model);
        u32 conversions = 0;
        // Each conversion yields its own number in millivolts, so scan 5002 reads 5.002. A lost or
        // doubled sample shifts what follows by a full step, twice the tolerance below.
        bench.board.setInput(0, [&](u64) { return conversions++ * 0.001; });
        tInputTask task(u"Dev1/ai0");
        for (const i32 acquisition : {kFinite, kContinuous})
            for (const i32 mechanism : {kTransferByDMA, kTransferByInterrupt, kTransferImmediate}) {
                SCOPED_TRACE(testing::Message() << acquisition << ' ' << mechanism);
                task.setClock(acquisition, 50000, kScans);
                task.setMechanism(mechanism);
                // The numbering starts anew with each run; otherwise its first value would not be
                // 0.
                conversions = 0;
                ASSERT_EQ(task.start(), 0) << task.report();
                const std::vector<double> values = task.read(kScans);
                ASSERT_EQ(task.status.code, 0) << task.report();
                for (u32 scan = 0; scan < kScans; ++scan) ASSERT_NEAR(values[scan], scan * 0.001, 5e-4);
                task.stop();
            }
    }
}

// Whoever reads the buffer by halves misses no scan, however small it is.
TEST(AnalogInputBuffers, LoseNothingOfAPromptReader)
{
    struct tCase {
        const char16_t* channels;
        i32 acquisition;
        double rate;
        u32 bufferSize; // by default, where it is 1000
    };
    constexpr tCase kCases[] = {
        {u"Dev1/ai0:2", kContinuous, 400, 1000}, {u"Dev1/ai0:2", kContinuous, 1000, 1000},
        {u"Dev1/ai0", kFinite, 5000, 3000},      {u"Dev1/ai0:2", kFinite, 5000, 700},
        {u"Dev1/ai0", kFinite, 5000, 4096},      {u"Dev1/ai0:2", kContinuous, 5000, 1366},
    };
    // Almost five times the largest buffer, 4096, so each buffer is filled anew several times
    // within a run.
    constexpr u32 kScans = 20000;
    for (const tCase& row : kCases) {
        SCOPED_TRACE(testing::Message() << "row " << &row - kCases);
        tDrivenBoard bench(kModelQ318);
        u32 conversions = 0;
        // Only channel 0 counts, so the number rises once a scan, whatever the number of channels.
        // The last of the 20'000 scans reads about 8 volts.
        bench.board.setInput(0, [&](u64) { return conversions++ * 0.0004; });
        tInputTask task(row.channels);
        task.setClock(row.acquisition, row.rate, row.acquisition == kFinite ? kScans : 0);
        task.setMechanism(kTransferByInterrupt);
        // Rows with 1000 set nothing, so that the task's own choice is tested, too.
        if (row.bufferSize != 1000) task.expectGood(task.setDevice(kInputBufferSize, row.bufferSize));
        ASSERT_EQ(task.start(), 0) << task.report();
        const u32 half = row.bufferSize / 2;
        // Stops when less than a half is left: a buffer of 1366 is read 683 scans at a time, 29
        // times, up to scan 19'807. A finite run has no more than kScans to give, so a further
        // full half would not come.
        for (u32 scan = 0; scan + half <= kScans; scan += half) {
            const std::vector<double> values = task.read(half);
            ASSERT_EQ(task.status.code, 0) << task.report();
            // The first value of a reading is enough to find a gap before it, since lost scans
            // shift the start of each later reading. The tolerance is half a step.
            ASSERT_NEAR(values[0], scan * 0.0004, 2e-4);
        }
    }
}
