// A task that was saved, and is loaded into a new one.
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvx/tAttributeHash.h"
#include "tests/support/modelOf.h"
#include "tests/support/tDrivenBoard.h"
#include "tests/support/tUserTask.h"

namespace {
using namespace nQVBEVA100;
using namespace nQVUJX100;

struct tSubsystem {
    const char16_t* channel;
    i32 channelType;
    std::vector<const tAttributeHash*> attributes;
};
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
     {&tCDIODeviceExpertDeviceAttributeHash, &tCDIODeviceExpertTimingAttributeHash}},
};

// Those of the channel, of the timing and of the device.
std::vector<iAttribute*> getAttributes(tUserTask& user, const tSubsystem& subsystem)
{
    std::vector<iAttribute*> all;
    for (const tAttributeHash* const hash : subsystem.attributes)
        for (const i32 id : *hash) {
            std::vector<iAttribute*> ofChannel, ofTiming;
            std::vector<iAttributeTransaction*> transactions;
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
    const auto asks = [](const auto* typed) { return typed && typed->isSetByUser(); };
    return (asks(castToAttribute<A>(attribute)) || ...);
}
constexpr auto isChosen = isSetByUser<tAttribute<i32>, tAttribute<u32>, tAttribute<u64>, tAttribute<double>,
                                      tNameAttribute, tTextAttribute>;

TEST(SavedTasks, keepWhatTheirUserChoseAndNothingElse)
{
    const tDrivenBoard board(kModelQ318);
    for (const tSubsystem& subsystem : kSubsystems) {
        SCOPED_TRACE(subsystem.channelType);
        for (const u32 choices : {0u, 1u}) {
            tUserTask saved(subsystem.channel, subsystem.channelType);
            tUserTask loaded(subsystem.channel, subsystem.channelType);
            if (choices) saved.setTiming(kSamplesPerChannel, u64{77});
            const std::vector<iAttribute*> from = getAttributes(saved, subsystem);
            const std::vector<iAttribute*> to = getAttributes(loaded, subsystem);
            ASSERT_EQ(from.size(), to.size());
            for (std::size_t i = 0; i < from.size(); ++i) {
                tStatus2 status;
                nQVDOSK100::tFixedSizeControlParameterBlock block(1000);
                from[i]->exportUserDesiredValue(block.getObjectWriter(), status);
                to[i]->importUserDesiredValue(block.getObjectReader(), status);
                EXPECT_EQ(status.code, 0) << from[i]->id;
            }
            EXPECT_EQ(std::ranges::count_if(to, isChosen), choices);
            EXPECT_EQ(loaded.verify(), 0) << loaded.report();
            EXPECT_EQ(loaded.getTiming<u64>(kSamplesPerChannel), saved.getTiming<u64>(kSamplesPerChannel));
        }
    }
}
}
