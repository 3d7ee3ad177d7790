// The defaults of every model meet the attributes of the experts that apply them. A default for an attribute
// of another type would keep the expert from being made.
#include "includes/qvhavr/createAs.h"
#include "objects/codegen/qvujr/qvtarvx/boardDefaults.h"
#include "platform/qvbevfp/tTask.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvx/tAttributeHash.h"
#include "tests/support/modelOf.h"
#include "tests/support/tDrivenBoard.h"

#include <set>

namespace {
using namespace nQVUJX100;
using tIDs = std::set<i32>;

// An expert with one channel.
struct tMadeExpert {
    // Brings an expert to the point where its attributes can be listed: made by class name,
    // initialized with the stored device, given one channel, then asked for its timing interface.
    // The steps share one status, so the single check at the end covers them all.
    tMadeExpert(const char* className, const tWString& channelName)
        : expert(createAs<nQVJUV200::iDeviceExpert>(className, status))
    {
        // The configuration is needed just to find the device object, and is finalized as soon as
        // the expert has been initialized with it.
        auto* const store = nQVSOLVCF100::tSOLVConfiguration::initialize(IholqObjectEZPtr(), status);
        expert->initialize(&task, store->getStorage().findObject(kDevice, status), status);
        store->finalize(status);
        // The channel is handed over as an iterator: a chain with one entry, which names the
        // channel and its device, and the position 0 in it.
        const auto chain = std::make_shared<nQVJUV200::tPhysicalChannelConfigurationItr::tChain>();
        chain->emplace_back(std::vector{channelName}, 1, u"Dev1", kDevice);
        channel = expert->createChannel(channelName, {chain, 0}, status);
        timing = nQVBRQ100::cast<nQVJUV200::iTimingExpert>(
            expert->queryExpertInterface(nQVJUV200::iTimingExpert::staticGetClass(status.code), status));
        EXPECT_EQ(status.code, 0) << className << ": " << status.getFile() << ' ' << status.getLine();
    }

    // All that are saved with the task, also those that its user does not see.
    tIDs getSaved(auto&& save)
    {
        // The block serves as both ends: save writes into it, and the loop below reads the same
        // block back.
        constexpr u32 kSize = 20000;
        nQVDOSK100::tFixedSizeControlParameterBlock block(kSize);
        save(block.getObjectWriter());
        tIDs ids;
        // A record is a u16 kind, an i32 attribute id, a u32 size and that many bytes of value. A
        // kind of 0 ends the list. The value is skipped byte by byte, since only the ids matter
        // here, but it must be read to reach the next record.
        while (block.readU16(status)) { // the kind of value
            ids.insert(block.readI32(status));
            for (u32 size = block.readU32(status); size > 0; --size) block.readU8(status);
        }
        EXPECT_EQ(status.code, 0);
        return ids;
    }
    tIDs getDeviceAttributes()
    {
        return getSaved([&](iObjectWriter& to) { expert->exportDeviceAttributes(to, status); });
    }
    tIDs getTimingAttributes()
    {
        return getSaved([&](iObjectWriter& to) { timing->exportUserDesiredValues(to, status); });
    }
    tIDs getChannelAttributes()
    {
        return getSaved([&](iObjectWriter& to) { channel->exportChannelAttributes(to, status); });
    }

    // The order of these members matters. status comes before expert because the initializer list
    // already passes it to createAs, and members are built in the order of declaration. They are
    // destroyed in reverse, so the expert goes before the task whose address it was given.
    tStatus2 status;
    nQVTEQ100::tTask task;
    std::unique_ptr<nQVJUV200::iDeviceExpert> expert;
    nQVJUV200::iChannelExpert* channel = nullptr;
    nQVJUV200::iTimingExpert* timing = nullptr;
};

// Tries the attribute as each type in T and is true as soon as one cast succeeds and that
// attribute has its default in effect. A cast to the wrong type gives null, which counts as no
// default.
template <class... T> bool hasDefault(iAttribute* attribute)
{
    const auto isInEffect = [](const auto* typed) { return typed && typed->isDefaultValueInEffect(); };
    return (isInEffect(castToAttribute<tAttribute<T>>(attribute)) || ...);
}

TEST(Defaults, findAnAttributeOfTheirTypeOnEveryModel)
{
    for (const tDeviceCapabilityRecord& record : getCapabilityRecords()) {
        SCOPED_TRACE(record.modelName);
        // Capability records and board profiles are separate tables joined by product id. The
        // assertion guards the dereference that follows.
        const auto profile =
            std::ranges::find(getBoardProfiles(), record.productID, &tBoardProfile::productID);
        ASSERT_NE(profile, getBoardProfiles().end());
        const u32 classes = profile->getClasses();
        const tDrivenBoard board(modelOf(record));
        // Rows are not filtered by their boards mask here, as they are in models.cpp, so the
        // expert must hold the attribute even of a row meant for other boards.
        const auto expectHeld = [&](tDefaultSet set, const tIDs& held) {
            for (const tDefaultRow& row : getDefaultRows(set, classes))
                EXPECT_TRUE(held.contains(row.attribute)) << "set " << set << ", " << row.attribute;
        };
        const struct {
            const char* expert;
            const char16_t* channel;
            bool isPresent;
            tDefaultSet deviceSet, timingSet, channelSet;
        } subsystems[] = {
            {"nQVUJX100::tAIDeviceExpert", u"ai0", true, kAIDeviceSet, kAITimingSet, kAIChannelSet},
            {"nQVUJX100::tAODeviceExpert", u"ao0", record.ao != nullptr, kAODeviceSet, kAOTimingSet,
             kAOChannelSet},
            {"nQVUJX100::tCDIODeviceExpert", u"port0/line0", record.correlatedDigital != nullptr,
             kCDIODeviceSet, kCDIOTimingSet, kCDIOChannelSet},
        };
        // Output and correlated digital are skipped on models whose record lacks them; analog
        // input is expected on every model.
        for (const auto& [expert, channel, isPresent, deviceSet, timingSet, channelSet] : subsystems) {
            if (!isPresent) continue;
            tMadeExpert made(expert, channel);
            expectHeld(deviceSet, made.getDeviceAttributes());
            expectHeld(timingSet, made.getTimingAttributes());
            expectHeld(channelSet, made.getChannelAttributes());
        }

        // Here each attribute has a default, and there are no others.
        tMadeExpert output("nQVUJX100::tDravikFREQOUTDeviceExpert", u"freqout");
        // The check runs from the expert's own attribute ids to the defaults, the opposite way
        // from expectHeld. The additional parentheses keep the macro from splitting its argument
        // at the commas of the type list.
        for (const i32 id : tDravikFREQOUTChannelExpertAttributeHash)
            EXPECT_TRUE((hasDefault<i32, double, tWString>(
                output.channel->queryChannelAttributePtr(id, output.status))))
                << id;
        for (const i32 id : tDravikFREQOUTTimingExpertAttributeHash)
            EXPECT_TRUE((hasDefault<i32, u64, double, tWString, std::vector<tWString>>(
                output.timing->getAttribute(id, output.status))))
                << id;
    }
}
}
