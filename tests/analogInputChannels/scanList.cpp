// The channels of a task as a whole: what they must agree on, and how they fit the board's scan list.
#include "source/qvtarvx/ai/tAIScanlist.h"
#include "tests/analogInputChannels/tDigitizerBench.h"

using namespace nQVBEVA100;

namespace {
TEST(AnalogInputScanList, TakesMoreChannelsThanItHasEntriesInEqualGroups)
{
    struct tCase {
        std::vector<u32> runs; // of equal channels
        u32 groupSize;
        i32 code;
    };
    // 4095 channels still get an entry each. 4096 do not, but two runs of 2048 equal channels can
    // share two entries, which gives a group size of 2048. 4095 and 1 are also 4096 channels, yet
    // their runs differ in length and cannot form equal groups.
    const tCase cases[] = {
        {{4095}, 1, 0},
        {{2048, 2048}, 2048, 0},
        {{4095, 1}, 1, -200168},
    };
    for (const tCase& row : cases) {
        tDigitizerBench bench(0x70B8);
        u32 number = 0;
        for (std::size_t run = 0; run < row.runs.size(); ++run)
            for (u32 channel = 0; channel < row.runs[run]; ++channel) {
                // The number goes on across the runs, so names stay unique although many channels
                // share one input.
                const std::string name = std::to_string(number++);
                bench.add(run ? u"ai1" : u"ai0", std::u16string(name.begin(), name.end()));
            }
        EXPECT_EQ(bench.build(), row.code);
        if (row.code == 0) {
            EXPECT_EQ(bench.scan.request.groupSize, row.groupSize);
        }
        // The count is filled in for refused lists as well.
        EXPECT_EQ(bench.scan.request.channelCount, number);

        // A channel of a group has no entry of its own that could change.
        if (row.groupSize == 1) continue;
        // The high end alone is accepted. The low end completes a range of -1 to 1 that differs
        // from the rest of the group, and brings the refusal.
        EXPECT_EQ(bench.set(bench.digitizer->getChannels()[1].get(), kAIRangeHigh, 1.0), 0);
        EXPECT_EQ(bench.set(bench.digitizer->getChannels()[1].get(), kAIRangeLow, -1.0), -50150);
    }
}

TEST(AnalogInputScanList, RefusesTriggersOnChannelsThatItWouldNotSee)
{
    struct tCase {
        const char16_t* source;
        // The index of the slot in triggerSources that gets the source; the other two stay null
        // and mean no trigger.
        u32 trigger; // start, reference, pause
        u32 channelCount;
        i32 code;
    };
    constexpr const char16_t* kNames[] = {u"ai0", u"ai1", u"ai2"};
    // A start trigger may watch only the first channel: ai1 is in the task but second, and ai7 is
    // not in it at all, which gives another code. Reference and pause triggers want a task with a
    // single channel, so ai0 is refused as soon as there are two. Upper and lower case do not
    // matter.
    constexpr tCase kCases[] = {
        {u"ai0", 0, 3, 0},       {u"ai1", 0, 3, -200131}, {u"ai7", 0, 3, -200265}, {u"ai0", 1, 1, 0},
        {u"ai0", 1, 2, -200264}, {u"AI0", 2, 1, 0},       {u"ai0", 2, 2, -200263},
    };
    for (const tCase& row : kCases) {
        SCOPED_TRACE(testing::Message() << row.trigger << ' ' << row.code);
        tDigitizerBench bench(0x70B8);
        for (u32 channel = 0; channel < row.channelCount; ++channel) bench.add(kNames[channel]);
        tNameAttribute source{kStartTriggerAnalogSource};
        source.setDefaultValue(row.source, bench.status);
        tNameAttribute* sources[3] = {};
        sources[row.trigger] = &source;
        EXPECT_EQ(bench.build({.triggerSources = {sources[0], sources[1], sources[2]}}), row.code);
        if (row.code) continue;
        const tTriggerSourceChannel* const seen = bench.scan.request.triggerSource;
        ASSERT_NE(seen, nullptr);
        // The name is that of the channel, not the text of the source: the row with AI0 gives ai0
        // too.
        EXPECT_EQ(*seen->channelName, u"ai0");
        EXPECT_EQ(seen->inputRange, tOptionalRange(-10.0, 10.0));
    }
}

TEST(AnalogInputScanList, WantsOneWayOfTransferForAllChannels)
{
    tDigitizerBench bench(0x70B8);
    tAIChannelExpert *const first = bench.add(u"ai0"), *const second = bench.add(u"ai1");
    // Only the second channel states a mechanism. The first one's unset value counts as a
    // difference, so the list is refused.
    EXPECT_EQ(bench.set(second, kAITransferMechanism, kTransferByDMA), 0);
    EXPECT_EQ(bench.build(), -200106);
    EXPECT_EQ(bench.status.getLine(), 709u);

    EXPECT_EQ(bench.set(first, kAITransferMechanism, kTransferByDMA), 0);
    EXPECT_EQ(bench.build(), 0);
    EXPECT_EQ(bench.scan.transfer.mechanism.value, kTransferByDMA);
    EXPECT_TRUE(bench.scan.transfer.mechanism.isSet);
    // What no channel has set must stay marked as unset, and not turn into a default that looks
    // like a wish.
    EXPECT_FALSE(bench.scan.transfer.requestCondition.isSet);

    // Later channels start like the first one.
    EXPECT_EQ(bench.get<i32>(bench.add(u"ai2"), kAITransferMechanism), kTransferByDMA);
    EXPECT_EQ(bench.get<u32>(first, kSharesTaskSettings), 1u);
}

TEST(AnalogInputScanList, IsEmptyWithoutAnInput)
{
    tDigitizerBench bench(0x70B8);
    bench.add(u"_ghost");
    EXPECT_EQ(bench.build(), -213705);
    bench.add(u"ai0");
    // The refused build leaves nothing behind that would hinder this one.
    EXPECT_EQ(bench.build(), 0);
    EXPECT_EQ(bench.digitizer->getChannels()[0]->getRawSampleSize(true, 0, bench.status), 0u);
}

TEST(AnalogInputScanList, HasNoEntryForChannelsThatCameLater)
{
    tDigitizerBench bench(0x70B8);
    bench.add(u"ai0");
    ASSERT_EQ(bench.build(), 0);
    // This channel was added after the list was built, so the list has no entry for it.
    tAIChannelExpert* const later = bench.add(u"ai1");
    // Half of the positive 16-bit codes on a range of 10 V: 16384 / 32768 * 10 = 5.0.
    EXPECT_EQ(later->scale(16384, 0, later->kFromHardware, 0, nullptr, bench.status), 5.0); // has a range now
    EXPECT_EQ(bench.set(later, kAIRangeLow, -1.0), 0);
    EXPECT_EQ(bench.set(later, kAIRangeHigh, 1.0), 0) << bench.status.getLine();
    // The new build takes in the late channel with the range it was given meanwhile.
    EXPECT_EQ(bench.build(), 0);
}

TEST(AnalogInputScanList, ForgetsTheAccessoriesOfRemovedChannels)
{
    tDigitizerBench bench(0x70B8);
    bench.add(u"ai0");
    tAIChannelExpert* const channel = bench.add(u"ai1");
    const tClass type = nQVPYN100::iSynchronousScanningProtocol::staticGetClass(bench.status.code);
    // Only ai1 is asked for the protocol, so it is the one channel that counts as an accessory.
    ASSERT_NE(channel->queryInterface(type, bench.status), nullptr);
    // The first pass builds with ai1 and removes it at its end; the second builds with ai0 alone
    // and must find no accessory. Its own removal then meets a channel that is already gone.
    for (const u32 expected : {1u, 0u}) {
        bench.digitizer->prepareScanning(bench.status);
        EXPECT_EQ(bench.build(), 0);
        EXPECT_EQ(bench.scan.request.synchronousScanning, expected);
        bench.digitizer->removeChannelExpert(u"ai1");
    }
}

TEST(AnalogInputScanList, NamesFlaggedChannelsOnceAfterCountingThem)
{
    tDigitizerBench bench(0x70B8);
    bench.add(u"ai0");
    auto* const any = castToAttribute<tAttribute<u32>>(bench.attributes.getAttributePtr(10726, bench.status));
    auto* const names = castToAttribute<tAttribute<std::vector<tWString>>>(
        bench.attributes.getAttributePtr(10727, bench.status));
    ASSERT_TRUE(any && names);
    // Each call has a status of its own, because an error left over from one read could hide the
    // result of the next.
    const auto readNames = [&] {
        tStatus2 status;
        names->getCoercedValue(status);
        return status.code;
    };
    // The names can be read only after the count, and one reading of the count allows one reading
    // of the names. The order of these four checks is therefore the test itself.
    EXPECT_EQ(readNames(), -201194);
    EXPECT_EQ(any->getCoercedValue(bench.status), 0u);
    EXPECT_EQ(readNames(), 0);
    EXPECT_EQ(readNames(), -201194);
}

// A stand-alone accessory with a fixed name and the name of the one that must come before it. An
// empty predecessor means that it may come first.
struct tChainedProtocol : nQVPYN100::tSynchronousScanningProtocol {
    tChainedProtocol(std::u16string name, std::u16string predecessor) : name(name), predecessor(predecessor)
    {
    }
    std::u16string getName(tStatus2&) override { return name; }
    std::u16string getRequiredPredecessorName(tStatus2&) override { return predecessor; }
    std::u16string name, predecessor;
};

TEST(AnalogInputScanList, PutsChainedAccessoriesBehindEachOther)
{
    tChainedProtocol a(u"a", u""), b(u"b", u"a"), c(u"c", u"b"), lost(u"x", u"nobody");
    tStatus2 status;
    // The result holds positions in the given list, not the protocols themselves.
    const auto order = [&](tScanningProtocols protocols) {
        return orderForSynchronousScanning(protocols, status);
    };
    using tOrder = std::vector<std::size_t>;
    EXPECT_EQ(order({&a, &b, &c}), (tOrder{0, 1, 2}));
    // a is at 1, b at 3 and c at 0, so the chain gives 1, 3, 0. The empty slot keeps its position
    // 2 in the result.
    EXPECT_EQ(order({&c, &a, nullptr, &b}), (tOrder{1, 3, 0, 2}));
    // b follows a although it was given first. The accessory whose predecessor nobody has goes
    // last instead of being dropped.
    EXPECT_EQ(order({&lost, &b, nullptr, &a}), (tOrder{2, 3, 1, 0}));
}
}
