// A task that was saved, and is loaded into a new one.
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvx/tAttributeHash.h"
#include "tests/support/modelOf.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tUserTask.h"

namespace {
using namespace nQVBEVA100;
using namespace nQVUJX100;

// One kind of channel with the tables of the attribute ids that a task with such a channel may
// hold.
struct tSubsystem {
    const char16_t* channel;
    i32 channelType;
    std::vector<const tAttributeHash*> attributes;
};
// Holds the ids of input and output lines together, since both digital subsystems use it. An id
// that a task doesn't have adds nothing to the list in getAttributes.
constexpr tAttributeHash::tTable kLineTransfers({kDITransferMechanism, kDIRequestCondition,
                                                 kDOTransferMechanism, kDORequestCondition,
                                                 kDOUseOnlyOnboardMemory});
const tAttributeHash kLineTransferHash(kLineTransfers);

// Indexes into kSubsystems, so the order of both has to stay the same.
enum { kAI, kAO, kDI, kDO };
const tSubsystem kSubsystems[] = {
    {u"Dev1/ai0",
     kAnalogInputChannel,
     {&tAIChannelExpertAttributeHash, &tAIWiringSubExpertAttributeHash,
      &tAIConversionLevelTimingExpertAttributeHash, &tAIDeviceExpertAttributeHash}},
    {u"Dev1/ao0",
     kAnalogOutputChannel,
     {&tAOChannelExpertAttributeHash, &tAOTimingExpertAttributeHash,
      &tDeprecatedAODeviceExpertAttributeHash}},
    {u"Dev1/port0/line0",
     kDigitalInputChannel,
     {&kLineTransferHash, &tCDIODeviceExpertDeviceAttributeHash, &tCDIODeviceExpertTimingAttributeHash}},
    {u"Dev1/port0/line0",
     kDigitalOutputChannel,
     {&kLineTransferHash, &tCDIODeviceExpertDeviceAttributeHash, &tCDIODeviceExpertTimingAttributeHash}},
};

// Those of the channels, of the timing and of the device.
std::vector<iAttribute*> getAttributes(tUserTask& user, const tSubsystem& subsystem)
{
    // The order follows the tables alone, so two tasks of the same subsystem give lists that can
    // be paired by index, as load does.
    std::vector<iAttribute*> all;
    for (const tAttributeHash* const hash : subsystem.attributes)
        for (const i32 id : *hash) {
            std::vector<iAttribute*> ofChannel, ofTiming;
            std::vector<iAttributeTransaction*> transactions;
            // Each id is tried at the channels, the timing and the device, and usually not all of
            // them have it. Those errors are expected and dropped, and each query has its own
            // status so that one miss doesn't spoil the next.
            tStatus2 notHeld[3];
            user.task.getChannelAttributes(id, {}, ofChannel, transactions, notHeld[0]);
            user.task.getTimingAttributes(id, ofTiming, notHeld[1]);
            all.insert(all.end(), ofChannel.begin(), ofChannel.end());
            all.insert(all.end(), ofTiming.begin(), ofTiming.end());
            if (iAttribute* const ofDevice = user.task.getDeviceAttribute(id, notHeld[2]))
                all.push_back(ofDevice);
        }
    return all;
}

template <class... A> bool isSetByUser(iAttribute* attribute)
{
    // The cast gives null for every type but the attribute's own, so at most the matching type
    // answers. An attribute of a type not listed in isChosen counts as not chosen.
    const auto asks = [](const auto* typed) { return typed && typed->isSetByUser(); };
    return (asks(castToAttribute<A>(attribute)) || ...);
}
constexpr auto isChosen = isSetByUser<tAttribute<i32>, tAttribute<u32>, tAttribute<u64>, tAttribute<double>,
                                      tNameAttribute, tTextAttribute>;

// Answers how many of the attributes count as the user's choice afterwards.
int load(tUserTask& saved, tUserTask& loaded, const tSubsystem& subsystem)
{
    const std::vector<iAttribute*> from = getAttributes(saved, subsystem);
    const std::vector<iAttribute*> to = getAttributes(loaded, subsystem);
    EXPECT_EQ(from.size(), to.size());
    // Stops at the shorter list, so a difference in size is reported above without reading past
    // the end.
    for (std::size_t i = 0; i < std::min(from.size(), to.size()); ++i) {
        tStatus2 status;
        // A fresh block for each attribute, so the reader starts at exactly what the writer just
        // put there.
        nQVDOSK100::tFixedSizeControlParameterBlock block(1000);
        from[i]->exportUserDesiredValue(block.getObjectWriter(), status);
        to[i]->importUserDesiredValue(block.getObjectReader(), status);
        EXPECT_EQ(status.code, 0) << from[i]->id;
    }
    return static_cast<int>(std::ranges::count_if(to, isChosen));
}

TEST(SavedTasks, keepWhatTheirUserChoseAndNothingElse)
{
    const tDrivenBoard board(kModelQ318);
    for (const tSubsystem& subsystem : kSubsystems) {
        SCOPED_TRACE(subsystem.channelType);
        // Asked of a task of its own, so that reading it can't touch the tasks that are saved and
        // loaded.
        const u64 byDefault =
            tUserTask(subsystem.channel, subsystem.channelType).getTiming<u64>(kSamplesPerChannel);
        constexpr u64 kNone = 0;
        // The last choice is the hard one: a user who asks for just the default value has still
        // chosen it, and that has to survive although the value alone doesn't show it.
        for (const u64 choice : {kNone, u64{77}, byDefault}) {
            tUserTask saved(subsystem.channel, subsystem.channelType);
            tUserTask loaded(subsystem.channel, subsystem.channelType);
            tUserTask loadedAgain(subsystem.channel, subsystem.channelType);
            if (choice != kNone) saved.setTiming(kSamplesPerChannel, choice);
            // The comparison counts as 1 or 0, so exactly one attribute, or none, may be the
            // user's choice after loading.
            EXPECT_EQ(load(saved, loaded, subsystem), choice != kNone);
            // Saving what was loaded must not lose or add a choice either, so the loaded task is
            // passed on once more.
            EXPECT_EQ(load(loaded, loadedAgain, subsystem), choice != kNone);
            EXPECT_EQ(loadedAgain.verify(), 0) << loadedAgain.report();
            EXPECT_EQ(loadedAgain.getTiming<u64>(kSamplesPerChannel), choice == kNone ? byDefault : choice);
        }
    }
}

TEST(SavedTasks, takeTheirBufferFromTheirOwnFirstWrite)
{
    const tDrivenBoard board(kModelQ318);
    const tSubsystem& outputs = kSubsystems[kAO];
    tUserTask saved(outputs.channel, outputs.channelType), loaded(outputs.channel, outputs.channelType);
    saved.setTiming(kSampleTimingType, i32{kSampleClock});
    saved.setTiming(kAcquisitionType, i32{kContinuous});
    // This write gives the saved task a buffer for 10 samples that its user never asked for. If
    // loading carried it over as a choice, the last check would find 10 instead of 100.
    EXPECT_EQ(saved.write(std::vector<double>(10)), 0) << saved.report();
    load(saved, loaded, outputs);
    // Both tasks use the same channel of one board, so the first gives up what it committed before
    // the second writes.
    EXPECT_EQ(saved.uncommit(), 0);
    EXPECT_EQ(loaded.write(std::vector<double>(100)), 0) << loaded.report();
    EXPECT_EQ(loaded.getDevice<u32>(kOutputBufferSize), 100u);
}

// What all channels have to agree on: what was set on the first one holds for the next.
TEST(SavedTasks, haveChannelsThatAgreeUnlessTheirUserDoesNot)
{
    const tDrivenBoard board(kModelQ325);
    constexpr struct {
        u32 subsystem;
        const char16_t* nextChannel;
        i32 attribute;
    } cases[] = {
        {kAI, u"Dev1/ai1", kFilterEnable},
        {kAO, u"Dev1/ao1", kIsMemoryMapped},
        {kAO, u"Dev1/ao1", kAOUseOnlyOnboardMemory},
        {kDO, u"Dev1/port0/line1", kDOUseOnlyOnboardMemory},
    };
    for (const auto& [index, nextChannel, attribute] : cases) {
        SCOPED_TRACE(attribute);
        const tSubsystem& subsystem = kSubsystems[index];
        tUserTask saved(subsystem.channel, subsystem.channelType);
        // Set before the next channel is created, so that channel can take the value over.
        EXPECT_EQ(saved.setChannel(attribute, 1u), 0) << saved.report();
        EXPECT_EQ(saved.create(nextChannel, subsystem.channelType), 0);
        // The first pass expects agreement. At its end the user sets 0 on the next channel alone,
        // so the second pass meets two channels that differ, and both the saved task and a newly
        // loaded one have to refuse.
        for (const i32 code : {0, -200106}) {
            tUserTask loaded(subsystem.channel, subsystem.channelType);
            // Here both channels exist before anything is loaded, so the second can't inherit
            // while it is created. Whether they agree depends on what load brings along.
            EXPECT_EQ(loaded.create(nextChannel, subsystem.channelType), 0);
            load(saved, loaded, subsystem);
            EXPECT_EQ(saved.verify(), code) << saved.report();
            EXPECT_EQ(loaded.verify(), code) << loaded.report();
            EXPECT_EQ(saved.setChannel(attribute, 0u, {nextChannel}), 0);
        }
    }
}
}
