// What the front end writes for an entry of the scan list, and what it refuses.
#include "tests/analogInput/tAnalogInputBench.h"

using namespace nQVUJP100;

namespace {
// kLast marks the end of the scan list. The tables of expected words leave it out, and the check
// adds it.
constexpr u32 kScanListEntry = 0x5E, kCalibrationSource = 0x218, kLast = 1 << 14;
constexpr tScaledRange kTenVolts{{-10, 0, kVolts}, {10, 0, kVolts}},
    kFiveVolts{{-5, 0, kVolts}, {5, 0, kVolts}};
constexpr tScaledRange kThreeVolts{{-3, 0, kVolts}, {3, 0, kVolts}};

tAIScanEntry entryOf(i32 positive, i32 negative, const tScaledRange& range = kTenVolts)
{
    tAIScanEntry entry;
    entry.lastOfGroup = 1;
    entry.positiveInput = positive;
    entry.negativeInput = negative;
    entry.range = range;
    return entry;
}

// Only the product id changes, so any difference between the boards comes from what the front end
// makes of that id.
tModel boardWith(u32 productID)
{
    tModel model = kModelQ318;
    model.productID = productID;
    return model;
}
}

TEST(ScanList, EachEntryBecomesOneWord)
{
    constexpr u32 kQ318 = 0x70B8, kWith8Inputs = 0x716B, kWith80Inputs = 0x71E0,
                  kWith80InputsFourRanges = 0x716C;
    // A marker, not a word to expect: none of the accepted words in the table is 0.
    constexpr u32 kRefused = 0;
    // The channel starts at bit 0, the mode at bit 6 and the gain at bit 9. Input 5 against 257 at
    // 10 V gives 5 | 192 | 512 = 0x2C5, and with kLast 0x42C5 is written. Input 5 can be measured
    // against 13 but not against 12, which is refused.
    const struct {
        u32 productID;
        tAIScanEntry entry;
        u32 word; // channel, mode, gain
    } kCases[] = {
        {kQ318, entryOf(5, 257), 5 | 3 << 6 | 1 << 9},
        {kQ318, entryOf(5, 13), 5 | 1 << 6 | 1 << 9},
        {kQ318, entryOf(5, 264, kFiveVolts), 5 | 2 << 6 | 2 << 9},
        {kQ318, entryOf(263, 274), 10 | 1 << 9},
        {kQ318, entryOf(266, 257), 4 | 5 << 6 | 1 << 9},
        {kWith8Inputs, entryOf(6, 257), 10 | 3 << 6},
        {kWith80Inputs, entryOf(70, 257), 6 | 3 << 6 | 1 << 9 | 1 << 12},
        {kWith80InputsFourRanges, entryOf(70, 257, kFiveVolts), 6 | 3 << 6 | 3 << 9},
        {kQ318, entryOf(5, 12), kRefused},
        {kQ318, entryOf(263, 258), kRefused},
        {kQ318, entryOf(16, 257), kRefused},
        {kQ318, entryOf(-1, 257), kRefused},
        {kQ318, entryOf(5, 257, kThreeVolts), kRefused},
    };
    for (const auto& it : kCases) {
        SCOPED_TRACE(testing::Message() << std::hex << it.productID << std::dec << ": "
                                        << it.entry.positiveInput << " against " << it.entry.negativeInput);
        // A new bench for each case, as the board is chosen when it is built and a refusal stays
        // in its status.
        tAnalogInputBench bench(boardWith(it.productID));
        // Nothing of the first entry may stay in the second.
        bench.frontEnd.scanList = {entryOf(263, 257), it.entry};
        bench.ai.scanningFrontEnd.configure(bench.frontEnd, bench.status);
        bench.ai.scanningFrontEnd.commit(bench.status);
        EXPECT_EQ(bench.status.code, it.word == kRefused ? -50150 : 0);
        // A refused list has no word of its own to compare.
        if (it.word == kRefused) continue;
        EXPECT_EQ(bench.board.lastWrite(kScanListEntry), it.word | kLast);
    }
}

TEST(ScanList, CalibrationInputsGoPastTheListAndStandAlone)
{
    // Bits expected in the calibration register in each case, on top of those in the table.
    constexpr u32 kCommon = 7u << 15 | 1u << 18 | 1u << 31;
    const struct {
        i32 positive, negative;
        u32 source, line;
    } kCases[] = {
        {0, 274, 1 << 3 | 2 << 13 | 6 << 7 | 7 << 10, 220},
        {8, 274, 1 << 3 | 3 << 13 | 6 << 7 | 7 << 10, 258},
        {267, 274, 1 << 3 | 0 << 13 | 1 << 7 | 7 << 10, 296},
        {257, 275, 0 << 3 | 0 << 13 | 6 << 7 | 5 << 10, 0},
    };
    for (const auto& it : kCases) {
        SCOPED_TRACE(it.positive);
        tAnalogInputBench bench;
        tBaseAIScanningFrontEndPrimitive& frontEnd = bench.ai.scanningFrontEnd;
        bench.frontEnd.scanList = {entryOf(it.positive, it.negative)};
        frontEnd.configure(bench.frontEnd, bench.status);
        frontEnd.commit(bench.status);
        EXPECT_EQ(bench.status.code, 0);
        EXPECT_EQ(bench.board.lastWrite(kCalibrationSource), it.source | kCommon);
        // Checked before the second commit: alone in the list, a calibration input goes to its own
        // register and writes no list entry.
        EXPECT_EQ(bench.board.lastWrite(kScanListEntry), std::nullopt);

        bench.frontEnd.scanList.push_back(entryOf(1, 257));
        frontEnd.configure(bench.frontEnd, bench.status);
        frontEnd.commit(bench.status);
        // The line doubles as a flag. Where it is 0, as for 257 against 275, a second entry is
        // allowed; the other three inputs must stand alone.
        EXPECT_EQ(bench.status.code, it.line ? -200329 : 0);
        EXPECT_EQ(bench.status.getLine(), it.line);
    }
}

TEST(ScanList, AnEntryChangedBetweenTwoRunsIsMeasuredAsChanged)
{
    tAnalogInputBench bench;
    bench.configure(kNoTransfer, {2}, 1);
    bench.frontEnd.settleTime = 3 * tAnalogInputBench::kMillisecond;
    bench.apply();
    bench.ai.commit(bench.status);
    // The changes come after the commit, so they test that the committed entry itself is replaced:
    // input 4 instead of 2, and the 5 V range.
    bench.ai.scanningFrontEnd.setEntryDigitizerValues(0, 4, 257, bench.status);
    bench.ai.scanningFrontEnd.setEntryDigitizerSettings(0, kFiveVolts, bench.status);
    const u64 programmed = nSimulation::now();
    bench.ai.arm(bench.status);
    // The input has to settle again after the change, so arming must not finish until the 3 ms
    // settle time has passed.
    EXPECT_GE(nSimulation::now() - programmed, bench.frontEnd.settleTime);
    bench.ai.start(bench.status);
    bench.wait(tAnalogInputBench::kMillisecond);
    EXPECT_EQ(bench.readFIFO(), std::vector<i16>{32767}); // 5 V at +-5 V
    EXPECT_EQ(bench.status.code, 0);

    // The list has one entry, so index 1 is past its end and must be refused.
    bench.ai.scanningFrontEnd.setEntryDigitizerValues(1, 4, 257, bench.status);
    EXPECT_EQ(bench.status.code, -50150);
    EXPECT_EQ(bench.status.getLine(), 131u);
}

TEST(ScanList, TheFilterFollowsTheFirstEntry)
{
    constexpr u32 kFilterSwitch = 0x261;
    tAnalogInputBench bench(kModelQ325);
    const auto commitWith = [&](std::initializer_list<u32> filters) {
        bench.frontEnd.scanList.clear();
        for (const u32 filter : filters)
            bench.frontEnd.scanList.emplace_back(entryOf(1, 257)).filter = filter;
        bench.ai.scanningFrontEnd.configure(bench.frontEnd, bench.status);
        bench.ai.scanningFrontEnd.commit(bench.status);
        EXPECT_EQ(bench.status.code, 0);
    };
    // An empty list has no first entry to take a filter from, and must still commit without an
    // error.
    commitWith({});
    // The same two filters in both orders: taking the last entry, or the larger value, would fail
    // one of the two checks.
    commitWith({1, 0});
    EXPECT_EQ(bench.board.lastWrite(kFilterSwitch), 1u);
    commitWith({0, 1});
    EXPECT_EQ(bench.board.lastWrite(kFilterSwitch), 0u);
}
