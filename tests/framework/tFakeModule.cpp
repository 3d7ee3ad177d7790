#include "tests/framework/tFakeModule.h"

#include "platform/qvbevfp/attributeEnums.h"
#include "platform/qvbevfp/iTaskFacade.h"
#include "platform/qvbevfp/streams.h"
#include "platform/qvsolvcfp/physicalChannels.h"
#include "platform/qvvoskp/brokerObjects.h"
#include "platform/qvvoskp/tPlainSupervisor.h"

namespace nFakeModule {
using namespace nQVDOSK100;
using namespace nQVSOLVCF100;

namespace {
struct tSupplier : iPhysicalChannelSupplier {
    QV_OBJECT(tSupplier, iPhysicalChannelSupplier)
    void supplyPhysicalChannels(const tGUID& device, std::vector<tPhysicalChannelInfo>& list,
                                tSOLVConfiguration&, tStatus2& status) override
    {
        if (device != kBoard) return;
        for (const char16_t* name : {u"ai0", u"ai1", u"ai2", u"ai3"}) {
            list.emplace_back().setName(name, status);
            list.back().setExpert("test::tBoardExpert", status);
        }
        list.emplace_back().setName(u"port0", status);
        list.back().setExpansionList({u"ai2", u"ai3"}, status);
        list[3].setAliases({u"last"}, status);
    }
};

struct tMapper : iParentPhysicalChannelMapper {
    QV_OBJECT(tMapper, iParentPhysicalChannelMapper)
    void mapPhysicalChannel(tSOLVConfiguration&, const tPhysicalChannelMapping& channel,
                            std::vector<tPhysicalChannelMapping>& result, tStatus2&) override
    {
        result.push_back(channel);
        if (channel.channelNames.front() == u"ai1")
            result.push_back({kAccessory, channel.channelNames, "test::tAccessoryExpert"});
    }
};

struct tAccessoryExpert : tBoardExpert {
    QV_OBJECT(tAccessoryExpert, tBoardExpert)
    tAccessoryExpert() : tBoardExpert("accessory") {}
};

struct tSettings : tPrimitiveSettings {
    QV_OBJECT(tSettings, tPrimitiveSettings)
    nQVBRQ100::iCloneable* clone(i32& code) const override { return newCopy(*this, code); }
    std::string name;
    u32 version = 0;
};

// Its output comes back as its input.
class tSupervisor : public tPlainSupervisor,
                    public nQVPIRK100::iInputStreamPrimitiveSupervisor,
                    public nQVPIRK100::iOutputStreamPrimitiveSupervisor,
                    public nQVPIRK100::iInputStream,
                    public nQVPIRK100::iOutputStream {
public:
    QV_OBJECT(tSupervisor, tPlainSupervisor, nQVPIRK100::iInputStreamPrimitiveSupervisor,
              nQVPIRK100::iOutputStreamPrimitiveSupervisor)
    void deploy(const iPrimitiveSettings& given, tStatus2& status) override { take(settings, given, status); }
    void reserveResource(tStatus2& status) override
    {
        record(settings.name + ".reserve" + std::to_string(settings.version), status);
    }
    void releaseResource(tStatus2& status) override { record(settings.name + ".release", status); }
    void control(u32 code, iControlParameterBlock*, iControlParameterBlock*, tStatus2& status) override
    {
        record(settings.name + "=" + std::to_string(code), status);
    }
    void commitCancel(tStatus2& status) override { record(settings.name + ".cancel", status); }

    nQVPIRK100::iInputStream* getInputStream(tStatus2&) override { return this; }
    nQVPIRK100::iOutputStream* getOutputStream(tStatus2&) override { return this; }
    u32 read(u32 count, u32, void* buffer, const u8*, nQVPIRK100::iTimingSink*, tStatus2&) override
    {
        count = std::min(count, scans);
        std::copy_n(samples.begin(), count * samples.size() / scans, static_cast<u16*>(buffer));
        return count;
    }
    u32 write(u32 count, u32, const void* data, const u16*, tStatus2&) override
    {
        constexpr u32 kChannels = 2;
        scans = count;
        samples.assign(static_cast<const u16*>(data), static_cast<const u16*>(data) + count * kChannels);
        return count;
    }
    u32 query(tStatus2&) override { return 0; }

private:
    tSettings settings;
    std::vector<u16> samples;
    u32 scans = 0;
};

const tRegisteredClass<tSupplier> kSupplier{"nQVUJX100::tTARVPhysicalChannelSupplier"};
const tRegisteredClass<tMapper> kMapper{"nQVUJX100::tChildAccessoriesPhysicalChannelMapper"};
const tRegisteredClass<tBoardExpert> kBoardExpert{"test::tBoardExpert"};
const tRegisteredClass<tAccessoryExpert> kAccessoryExpert{"test::tAccessoryExpert"};
const tRegisteredClass<tSupervisor> kSupervisor{"test::tSupervisor"};
}

// --- channel

tChannel::tChannel(u32 index)
{
    const u32 offset = 2 * index;
    dropped([&](tStatus2& scratch) {
        gain.setDefaultValue(10, scratch);
        type.setDefaultValue(nQVBEVA100::kAnalogInputChannel, scratch);
    });
    input.setByteOffset(offset);
    input.setDataType(kRawI16);
    inputScale.setInputPtr(&input);
    inputScale.setScalingValues(0.1, 0);
    output.setByteOffset(offset);
    output.setDataType(kRawI16);
    outputScale.setOutputPtr(&output);
    outputScale.setScalingValues(10, 0);
}

tObject* tChannel::queryChannelExpertInterfaceChainToParent(const tClass& wanted, tStatus2& status)
{
    const bool isKnown = wanted == iInputProviderExpert::staticGetClass(status.code) ||
                         wanted == iOutputProviderExpert::staticGetClass(status.code);
    return isKnown ? this : nullptr;
}

// --- board

tBoardExpert::tBoardExpert(std::string name) : name(std::move(name))
{
    dropped([&](tStatus2& scratch) {
        bufferSize.setDefaultValue(0, scratch);
        timingWord.setDefaultValue(0, scratch);
        sampleTiming.setDefaultValue(nQVBEVA100::kSampleClock, scratch);
        acquisition.setDefaultValue(nQVBEVA100::kFinite, scratch);
    });
}

tBoardExpert::~tBoardExpert()
{
    dropped([&](tStatus2& scratch) {
        record(name + ".end", scratch);
        if (!task) return;
        task->releaseRuntimeID(engineID, scratch);
        task->releaseRuntimeID(bufferID, scratch);
    });
}

tObject* tBoardExpert::queryExpertInterface(const tClass& wanted, tStatus2& status)
{
    for (const tClass& known :
         {iTimingExpert::staticGetClass(status.code), iControlProviderExpert::staticGetClass(status.code),
          iTerminalProviderExpert::staticGetClass(status.code)})
        if (known == wanted) return this;
    return nullptr;
}

void tBoardExpert::initialize(iTaskFacade* newTask, IholqObjectEZPtr device, tStatus2& status)
{
    record(name + ".initialize" + (parent ? "BelowParent" : ""), status);
    if (status.code < 0) return;
    EXPECT_EQ(device.getObjectGUID(status), parent ? kAccessory : kBoard);
    task = newTask;
    engineID = task->allocateRuntimeID(status);
    bufferID = task->allocateRuntimeID(status);
}

void tBoardExpert::setParentExpert(iDeviceExpert* newParent, tStatus2&)
{
    parent = newParent;
}

void tBoardExpert::addChildExpert(iDeviceExpert*, tStatus2& status)
{
    record(name + ".child", status);
}

iChannelExpert* tBoardExpert::createChannel(const tWString& channelName,
                                            const tPhysicalChannelConfigurationItr& at, tStatus2& status)
{
    const auto& configuration = at.getPhysicalChannelConfigurationRef();
    EXPECT_EQ(configuration.isEndpoint(), parent ? 0u : 1u);
    EXPECT_EQ(configuration.getEndpointDeviceIdentifierRef(), u"Dev1");
    if (parent)
        return parent->createChannel(channelName, at.getParentPhysicalChannelConfigurationItr(), status);
    record(name + ".create", status);
    if (status.code < 0) return nullptr;
    channels.emplace_back(channelName, std::make_unique<tChannel>(channels.size()));
    return channels.back().second.get();
}

void tBoardExpert::disableChannel(const tWString& channelName, tStatus2& status)
{
    if (parent) return parent->disableChannel(channelName, status);
    record(name + ".disable", status);
    std::erase_if(channels, [&](const auto& channel) { return channel.first == channelName; });
}

void tBoardExpert::compile(tStatus2& status)
{
    record(name + ".compile", status);
    if (parent || status.code < 0) return;
    ++compilations;
    send(engineID, "engine", status);
    send(bufferID, "buffer", status);
    isAdded = true;
}

void tBoardExpert::send(u32 id, const char* settingsName, tStatus2& status)
{
    tSettings settings;
    settings.setRuntimePrimitiveID(id, status);
    settings.name = settingsName;
    settings.version = compilations;
    if (isAdded)
        task->modify(settings, {}, 0, status);
    else
        task->add(settings, "test::tSupervisor", {}, status);
}

iAttribute* tBoardExpert::getAttribute(i32 id, tStatus2&)
{
    for (iAttribute* own : std::initializer_list<iAttribute*>{&sampleTiming, &acquisition, &timingWord})
        if (own->id == id) return own;
    return nullptr;
}

void tBoardExpert::addCommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status)
{
    for (const u32 id : {engineID, bufferID}) to.add({id, kCommit}, status);
}
void tBoardExpert::addStartControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status)
{
    for (const u32 id : {bufferID, engineID}) to.add({id, kStart}, status);
}
void tBoardExpert::addStopControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status)
{
    for (const u32 id : {engineID, bufferID}) to.add({id, kStop}, status);
}
void tBoardExpert::addUncommitControlOperations(iItemAdder<tControlOperation>& to, tStatus2& status)
{
    for (const u32 id : {bufferID, engineID}) to.add({id, kUncommit}, status);
}

void tBoardExpert::getStreamTerminals(iItemAdder<tTerminal>& to, u32& changed, tStatus2& status)
{
    tTerminal terminal;
    terminal.setPrimitiveID(bufferID);
    terminal.setRawDataWidth(2 * static_cast<u32>(channels.size()));
    to.add(terminal, status);
    changed = 1;
}
}
