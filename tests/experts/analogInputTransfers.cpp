// How analog inputs travel on boards whose bus and transfers differ from those of the table.
#include "source/qvtarvx/ai/tAIDeviceExpert.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tKeepingTask.h"
#include "tests/support/tOwnRecord.h"

#include <functional>

using namespace nQVBEVA100;

namespace {
// Compiles a device expert for one analog input against a capability record the test has altered,
// and looks at the transfer settings that come out. Overriding findRecord() is what puts the
// altered record in place of the table's. tTransferBench initializes the expert, creates channel
// ai0 and fetches the timing interface; tests then set attributes and call verify(), which
// analyzes the channels before it compiles. Its Settings parameter must match the transfer under
// test, DMA or immediate, since the keeping task stores settings of that type.
struct tExpertOfRecord : nQVUJX100::tAIDeviceExpert {
    explicit tExpertOfRecord(const tOwnRecord& record) : record(record) {}
    const tDeviceCapabilityRecord* findRecord(u32, tStatus2&) const override { return &record.board; }
    // A reference: the record must outlive the expert, and its changes belong before the bench is
    // built.
    const tOwnRecord& record;
    using tAIDeviceExpert::dmaExpert;
};

// One channel.
template <class Settings> struct tTransferBench {
    explicit tTransferBench(const tOwnRecord& record) : expert(record)
    {
        // The expert is initialized from the device's object in the configuration store, so the
        // store is finalized after that and not before.
        auto* const store = nQVSOLVCF100::tSOLVConfiguration::initialize(IholqObjectEZPtr(), status);
        expert.initialize(&task, store->getStorage().findObject(kDevice, status), status);
        store->finalize(status);
        const auto chain = std::make_shared<nQVJUV200::tPhysicalChannelConfigurationItr::tChain>();
        chain->emplace_back(std::vector<tWString>{u"ai0"}, 1, u"Dev1", kDevice);
        channel = expert.createChannel(u"ai0", {chain, 0}, status);
        timing = nQVBRQ100::cast<nQVJUV200::iTimingExpert>(
            expert.queryExpertInterface(nQVJUV200::iTimingExpert::staticGetClass(status.code), status));
        EXPECT_EQ(status.code, 0) << status.getFile() << ' ' << status.getLine();
    }
    // Serves channel, device and timing attributes alike. An attribute that is null or of another
    // type is left alone, and the status check reports it.
    template <class T> void set(iAttribute* attribute, const T& value)
    {
        auto* const typed = castToAttributeChecked<tAttribute<T>>(attribute, status);
        if (typed) typed->setValue(nQVJUV200::kSetByUser, value, status);
        EXPECT_EQ(status.code, 0);
    }
    template <class T> void setTiming(i32 id, const T& value)
    {
        set(timing->getAttribute(id, status), value);
    }
    template <class T> T get(i32 id)
    {
        auto* const typed =
            castToAttributeChecked<tAttribute<T>>(channel->queryChannelAttributePtr(id, status), status);
        // An attribute that cannot be had reads as T{}, 0 for numbers, instead of ending the test
        // in a null pointer.
        return typed ? typed->getCoercedValue(status) : T{};
    }
    i32 verify()
    {
        status.clear();
        expert.analyzeChannels(status);
        expert.compile(status);
        return status.code;
    }

    tStatus2 status;
    // Declared before the expert, which is given its address, and so destroyed after it.
    tKeepingTask<Settings> task;
    tExpertOfRecord expert;
    nQVJUV200::iChannelExpert* channel = nullptr;
    nQVJUV200::iTimingExpert* timing = nullptr;
};

constexpr u8 kEndpoints[] = {3, 4};
// The 77 is there to be recognized: the endpoint test finds it again among the DMA options.
constexpr tPacketCaps kPackets{.word6 = 77, .endpoints = kEndpoints};
}

TEST(AnalogInputTransfers, TakeTheirDefaultsFromTheBoard)
{
    // Marks the rows that set neither a sample clock nor an acquisition type and so stay on
    // demand.
    constexpr i32 kNoClock = 0;
    struct tCase {
        const char* name;
        std::function<void(tOwnRecord&)> change;
        i32 acquisition, mechanism;
        u32 attribute6284;
    };
    // Buffers go by DMA, or by interrupt where the bus has none; single points without DMA become
    // immediate. Attribute 6284 defaults to 1 with immediate transfers, unless the board lacks it.
    // With DMA it stays 0 unless the bus, for buffers, or attribute6284ByDMA, for single points,
    // says otherwise.
    const tCase kCases[] = {
        {"a buffer", [](auto&) {}, kFinite, kTransferByDMA, 0},
        {"a buffer without DMA", [](auto& to) { to.bus.hasOutputDMA = 0; }, kFinite, kTransferByInterrupt, 0},
        {"a buffer for packets", [](auto& to) { to.bus.packets = &kPackets; }, kFinite, kTransferAsDMA, 0},
        {"a buffer with 6284", [](auto& to) { to.bus.buffersAttribute6284 = 2; }, kFinite, kTransferByDMA, 1},
        {"single points", [](auto&) {}, kHardwareTimedSinglePoint, kTransferByDMA, 0},
        {"single points with 6284", [](auto& to) { to.transfers.attribute6284ByDMA = 1; },
         kHardwareTimedSinglePoint, kTransferByDMA, 1},
        {"single points without DMA", [](auto& to) { to.transfers.singlePointDMA = 0; },
         kHardwareTimedSinglePoint, kTransferImmediate, 1},
        {"on demand", [](auto&) {}, kNoClock, kTransferImmediate, 1},
        {"on demand without 6284", [](auto& to) { to.transfers.attribute6284 = 0; }, kNoClock,
         kTransferImmediate, 0},
    };
    const tDrivenBoard board(kModelQ318);
    for (const tCase& row : kCases) {
        SCOPED_TRACE(row.name);
        tOwnRecord record(kModelQ318.productID);
        row.change(record);
        tTransferBench<nQVUJR100::tAI_DMATransferSettings> bench(record);
        if (row.acquisition != kNoClock) {
            bench.setTiming(kSampleTimingType, kSampleClock);
            bench.setTiming(kAcquisitionType, row.acquisition);
        }
        // The second run shows that a default once worked out gives the same again.
        for (u32 run = 0; run < 2; ++run) {
            ASSERT_EQ(bench.verify(), 0) << bench.status.getFile() << ' ' << bench.status.getLine();
            EXPECT_EQ(bench.template get<i32>(kAITransferMechanism), row.mechanism);
            EXPECT_EQ(bench.template get<u32>(6284), row.attribute6284);
        }
    }
}

TEST(AnalogInputTransfers, AllowA6284WithABufferWhereTheBusDoes)
{
    const tDrivenBoard board(kModelQ318);
    for (const bool isAllowed : {false, true})
        for (const u32 bufferSize : {0u, 1000u}) { // 0: by default
            tOwnRecord record(kModelQ318.productID);
            record.bus.buffersAttribute6284 = isAllowed;
            tTransferBench<nQVUJR100::tAI_DMATransferSettings> bench(record);
            bench.setTiming(kSampleTimingType, kSampleClock);
            bench.set(bench.channel->queryChannelAttributePtr(6284, bench.status), 1u);
            if (bufferSize)
                bench.set(bench.expert.queryDeviceAttributePtr(kInputBufferSize, bench.status), bufferSize);
            // A refusal depends on who chose the buffer: -200215 if the user gave its size,
            // -200260 if it came by default.
            EXPECT_EQ(bench.verify(), isAllowed ? 0 : bufferSize ? -200215 : -200260);
        }
}

TEST(AnalogInputTransfers, NameTheEndpointOfPackets)
{
    const tDrivenBoard board(kModelQ318);
    struct tCase {
        tBusKind bus;
        u32 usesEndpoints, pretriggerSamples;
        i32 endpoint;
        u32 attribute12288, lastOption;
    };
    // With endpoints in use on USB, the first of kEndpoints, 3, is taken; otherwise the index is
    // 0. The 5 written to transfers.attribute6284 below shows up as attribute12288 in the USB row
    // with pretrigger samples, but not on the other bus, where the last option is 1 instead of 77
    // as well.
    constexpr tCase kCases[] = {{kBusUSB, 1, 0, 3, 0, 77},
                                {kBusUSB, 1, 10, 3, 5, 77},
                                {kBusUSB, 0, 0, 0, 0, 77},
                                {kBusKind9, 1, 10, 0, 0, 1}};
    for (const tCase& row : kCases) {
        SCOPED_TRACE(testing::Message() << "row " << &row - kCases);
        tOwnRecord record(kModelQ318.productID);
        record.bus.kind = row.bus;
        record.bus.packets = &kPackets;
        record.board.usesEndpoints = row.usesEndpoints;
        record.transfers.attribute6284 = 5;
        tTransferBench<nQVUJR100::tAI_DMATransferSettings> bench(record);
        bench.setTiming(kSampleTimingType, kSampleClock);
        bench.setTiming(kAcquisitionType, kFinite);
        if (row.pretriggerSamples) {
            // Pretrigger samples need a reference trigger to precede, so the two are set together.
            bench.setTiming(kReferenceTriggerType, kDigitalEdge);
            bench.setTiming(kPretriggerSamples, row.pretriggerSamples);
        }
        ASSERT_EQ(bench.verify(), 0) << bench.status.getFile() << ' ' << bench.status.getLine();
        ASSERT_TRUE(bench.task.settings);
        EXPECT_EQ(bench.task.settings->endpointIdentifier.getIndex(), row.endpoint);
        EXPECT_EQ(bench.task.settings->runtimeData.attribute12288, row.attribute12288);
        EXPECT_EQ(bench.expert.dmaExpert->options[nQVGRODX100::tDMAOption::endpoint], row.lastOption);
    }
}

TEST(AnalogInputTransfers, CountWhatAConverterWithoutScanListDeliversOnDemand)
{
    const tDrivenBoard board(kModelQ318);
    tOwnRecord record(kModelQ318.productID);
    record.frontEnd.hasScanList = 0;
    record.converter.extraSamples = 38;
    tTransferBench<nQVUJR100::tAIImmediateTransferSettings> bench(record);
    // Going back to on demand shows that the counts return after a clocked run has set them to 0.
    // The 38 extra samples of the converter appear in both counters.
    for (const bool isClocked : {false, true, false}) {
        bench.setTiming(kSampleTimingType, isClocked ? kSampleClock : kOnDemand);
        bench.setTiming(kAcquisitionType, isClocked ? kHardwareTimedSinglePoint : kFinite);
        // Clocked single points would go by DMA on this board by default, and the task here keeps
        // immediate settings.
        bench.set(bench.channel->queryChannelAttributePtr(kAITransferMechanism, bench.status),
                  kTransferImmediate);
        ASSERT_EQ(bench.verify(), 0) << bench.status.getFile() << ' ' << bench.status.getLine();
        ASSERT_TRUE(bench.task.settings);
        const auto& settings = *bench.task.settings;
        EXPECT_EQ(settings.counterA, isClocked ? 0u : 38u);
        EXPECT_EQ(settings.counterB, settings.counterA);
        EXPECT_EQ(settings.limitA, isClocked ? 0u : 2u);
        EXPECT_EQ(settings.limitB, settings.limitA);
    }
}

// The slowest is the most accurate one.
TEST(AnalogInputTransfers, UseTheSlowestTimingModeThatKeepsUp)
{
    static constexpr u32 kHasTimingModes = 7;
    static constexpr ::tADCTimingMode kModes[] = {{2, 20000}, {3, 2000}, {1, 200}};
    // In the order of kModes: the mode of 20000 ticks is expected as 14714, and so on.
    constexpr i32 kNames[] = {14714, 14712, 14713};
    const tDrivenBoard board(kModelQ318);
    tOwnRecord record(kModelQ318.productID);
    record.ai.frontEndKind = &kHasTimingModes;
    record.converter.timingModes = kModes;
    tTransferBench<nQVUJR100::tAI_DMATransferSettings> bench(record);
    bench.setTiming(kSampleTimingType, kSampleClock);
    for (std::size_t i = 0; i < std::size(kModes); ++i) {
        // Five percent below what mode i can do at 20 MHz: 950, 9500 and 95000 Hz against 1000,
        // 10000 and 100000. At 9500 Hz the mode of 20000 ticks is too slow and those of 2000 and
        // 200 both keep up, so the one of 2000 must be chosen.
        bench.setTiming(kSampleRate, 1.9e7 / kModes[i].ticks);
        ASSERT_EQ(bench.verify(), 0) << bench.status.getFile() << ' ' << bench.status.getLine();
        EXPECT_EQ(bench.get<i32>(kADCTimingMode), kNames[i]);
    }
}
