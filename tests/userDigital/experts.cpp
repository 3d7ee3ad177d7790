// The experts of digital lines without a task around them: what is saved, offered and taken away.
#include "includes/qvhavr/createAs.h"
#include "platform/qvbevfp/tItemList.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvx/cdio/tCDIOChannelExpert.h"
#include "source/qvtarvx/cdio/tCDIOChannelGroup.h"
#include "source/qvtarvx/cdio/tCDIODeviceCapabilities.h"
#include "source/qvtarvx/cdio/tCDIOLineTree.h"
#include "tests/userDigital/tLinesTask.h"

namespace {
// Opens the settings of single lines to the tests. The index is not checked, so it must be below
// the number of lines the channel was made with.
struct tOpenChannel : nQVUJX100::tCDIOChannelExpert {
    auto& getLine(u32 line) { return static_cast<tCDIOLineInfo*>(lineInfos[line])->attributes; }
};

// Builds by hand what a task would otherwise set up: the board's capabilities, the tree of lines
// and one channel of three lines.
struct DigitalExperts : testing::Test {
    // The order matters: the tree is given the board, and the channel both of them. All calls
    // share one status, which is looked at once at the end.
    DigitalExperts()
    {
        const IholqObjectEZPtr device = getLocalStore().findObject(kDevice, status);
        board.initialize(device, status);
        lines.initialize(&board, status);
        const nQVJUV200::tPhysicalChannelConfiguration place({u"port0/line0", u"port0/line1", u"port0/line2"},
                                                             1, u"Dev1", kDevice);
        channel.initialize(&task, &board, nullptr, &lines, u"three lines", place, nullptr, nullptr, status);
        EXPECT_EQ(status.code, 0) << status.getFile() << ' ' << status.getLine();
    }
    // The storage is fetched before the store is finalized, and callers use it only afterwards.
    static IholqObjectEZPtr getLocalStore()
    {
        tStatus2 status;
        auto* const store = nQVSOLVCF100::tSOLVConfiguration::initialize(IholqObjectEZPtr(), status);
        const IholqObjectEZPtr storage = store->getStorage();
        store->finalize(status);
        return storage;
    }
    // Finds the size without asking the writer: the buffer is filled with 0xEE, and what is still
    // 0xEE at the end was not written. This holds as long as the saved data do not themselves end
    // with that byte. If nothing is written the result is 0.
    u32 save() // bytes
    {
        std::fill(std::begin(bytes), std::end(bytes), 0xEE);
        nQVDOSK100::tFixedSizeControlParameterBlock block(bytes, sizeof bytes);
        channel.exportChannelAttributes(block.getObjectWriter(), status);
        u32 size = sizeof bytes;
        while (size && bytes[size - 1] == 0xEE) --size;
        return size;
    }

    // Comes first, so that the simulated device is there when the constructor looks for it, and
    // goes last.
    tDrivenBoard bench{kModelQ318};
    tStatus2 status;
    nQVTEQ100::tTask task;
    nQVUJX100::tCDIODeviceCapabilities board;
    nQVUJX100::tCDIOLineTree lines;
    // Declared after the task, the board and the tree whose addresses it gets, so it is destroyed
    // before them.
    tOpenChannel channel;
    u8 bytes[1000];
};
}

TEST_F(DigitalExperts, KnowThePortsOfTheirBoard)
{
    for (const u32 port : {0u, 1u, 2u, 99u}) {
        // Only port 0 can be clocked. Port 1 exists and has a supervisor, ports 2 and 99 have
        // none, and asking for them is no error.
        EXPECT_EQ(board.isCorrelatedSubdevice(port), port == 0 ? 1u : 0u);
        EXPECT_EQ(board.getStaticSupervisorName(port, status).empty(), port > 1);
    }
    EXPECT_EQ(status.code, 0);
}

// On USB two more attributes say how samples travel. Their default is the board's.
TEST_F(DigitalExperts, TakeTheDefaultsOfUSBFromTheRecord)
{
    // Whoever asks this board for its record gets the changed copy, so the test can alter
    // capabilities without touching those of the real model.
    struct tUSBBoard final : nQVUJX100::tTARVDigDeviceCapabilities {
        const tDeviceCapabilityRecord* findRecord(u32, tStatus2&) const override { return &changed; }
        tDeviceCapabilityRecord changed;
    };
    tUSBBoard usb;
    usb.changed = *board.getRecord(status);
    // The record only points to its parts, and copying it copies the pointers. Each part to be
    // changed therefore needs a copy of its own, which must live as long as the board is used.
    tBusCaps bus = *usb.changed.bus;
    bus.kind = kBusUSB;
    usb.changed.bus = &bus;
    tCorrelatedDigitalCaps correlated = *usb.changed.correlatedDigital;
    usb.changed.correlatedDigital = &correlated;
    usb.initialize(getLocalStore().findObject(kDevice, status), status);

    // No channels are needed, since the default belongs to the device node and not to a channel.
    std::vector<nQVFUX100::tDigChannelExpert*> none;
    // Makes and compiles a new group for each call, so that the second one looks at the record
    // again. The result is read from the device node of the tree they share.
    const auto getDefault = [&] {
        nQVUJX100::tCDIOChannelGroup group;
        group.initialize(&usb, &none, &lines, status);
        group.compile(status);
        return static_cast<nQVUJX100::tCDIODeviceNode&>(lines.getDeviceNodeRef()).inputAttribute12290.value;
    };
    constexpr tUSBTransferCaps kTransfers{512};
    correlated.usb = &kTransfers;
    EXPECT_EQ(getDefault(), 512u);
    EXPECT_EQ(status.code, 0);
    // The board still says that it is on USB but has no transfer sizes any more. That must be an
    // error and not some default, so only the status counts.
    correlated.usb = nullptr;
    getDefault();
    EXPECT_EQ(status.code, -50150);
}

TEST_F(DigitalExperts, SaveOneValueWhereLinesAgree)
{
    // A shared value costs 14 bytes. Three separate ones need 2 + 4 bytes in front, 3 * 14 for the
    // values and 2 behind, together 50.
    constexpr u32 kOneValue = 14, kThreeValues = 2 + 4 + 3 * kOneValue + 2;
    // The other attributes take space too, so the test compares only the growth against this size.
    const u32 untouched = save();
    for (u32 line = 0; line < 3; ++line)
        channel.getLine(line).attribute8662.setValue(nQVJUV200::kSetByUser, 1, status);
    EXPECT_EQ(save(), untouched + kOneValue);
    // One line that differs is enough to have all three saved separately.
    channel.getLine(1).attribute8662.setValue(nQVJUV200::kSetByUser, 0, status);
    EXPECT_EQ(save(), untouched + kThreeValues);

    const u8 beginning[] = {16, 0, 46, 0, 0, 0};
    // Searches what the last save has left in the buffer, so no other save may come in between.
    const u8* const list = std::search(bytes, std::end(bytes), beginning, std::end(beginning));
    // Has to end the test, because the next line would otherwise read past the buffer.
    ASSERT_NE(list, std::end(bytes));
    // Offset 6 + 42 = 48 is the first of the two bytes behind the three values.
    EXPECT_EQ(list[6 + 3 * kOneValue], 0xFF);
    EXPECT_EQ(status.code, 0);
}

TEST_F(DigitalExperts, OfferBothDirectionsUntilOneIsKnown)
{
    const auto isOffered = [&](i32 id) { return channel.queryChannelAttributePtr(id, status) != nullptr; };
    // The channel has no type yet, so the attributes of both directions are there.
    EXPECT_TRUE(isOffered(kDITransferMechanism) && isOffered(kDOTransferMechanism));
    EXPECT_FALSE(isOffered(12290)) << "for other buses";
    auto* const type =
        castToAttribute<tAttribute<i32>>(channel.queryChannelAttributePtr(kChannelType, status));
    // A default is enough to decide the direction; the user need not have set the type. From then
    // on the input attribute is gone, and asking for it gives null but no error.
    type->setDefaultValue(kDigitalOutputChannel, status);
    EXPECT_FALSE(isOffered(kDITransferMechanism));
    EXPECT_TRUE(isOffered(kDOTransferMechanism));
    EXPECT_EQ(status.code, 0);
}

TEST_F(DigitalExperts, RefuseOtherKindsOfChannels)
{
    auto* const type =
        castToAttribute<tAttribute<i32>>(channel.queryChannelAttributePtr(kChannelType, status));
    // Unlike a missing direction, a type that is not digital at all makes the query itself fail.
    // The pointer it returns does not matter here.
    type->setDefaultValue(kAnalogInputChannel, status);
    channel.queryChannelAttributePtr(kDITransferMechanism, status);
    EXPECT_EQ(status.code, -223752);
}

// A task whose framework also takes channels away.
namespace {
struct ChangingChannels : DigitalExperts {
    // The expert is made by the member initializer below, so it can be initialized here with the
    // device from the base's store.
    ChangingChannels() { expert->initialize(&task, getLocalStore().findObject(kDevice, status), status); }

    // Wraps the one name into a chain with a single link and hands over an iterator to its start.
    // The same name is later used to disable the channel.
    nQVJUV200::iChannelExpert* create(const tWString& name)
    {
        const auto chain = std::make_shared<nQVJUV200::tPhysicalChannelConfigurationItr::tChain>();
        chain->emplace_back(tNames{name}, 1, u"Dev1", kDevice);
        return expert->createChannel(name, {chain, 0}, status);
    }
    // The result is dereferenced unchecked, so it may only be called for interfaces that the
    // expert has.
    template <class T> T& getInterface()
    {
        return *nQVBRQ100::cast<T>(expert->queryExpertInterface(T::staticGetClass(status.code), status));
    }
    // T has to be the exact type of the attribute. If the cast gives null nothing is set, and the
    // status check at the end of the test has to show it.
    template <class T> void set(iAttribute* attribute, const T& value)
    {
        if (auto* const typed = castToAttributeChecked<tAttribute<T>>(attribute, status))
            typed->setValue(nQVJUV200::kSetByUser, value, status);
    }

    // Uses the status of the base class, which is complete before this member is made.
    std::unique_ptr<nQVJUV200::iDeviceExpert> expert =
        createAs<nQVJUV200::iDeviceExpert>("nQVUJX100::tCDIODeviceExpert", status);
};
}

TEST_F(ChangingChannels, DropTheSettingsOfUnusedPorts)
{
    for (const tWString name : {u"port0/line0", u"port1/line0"}) create(name);
    // Compiles first, because the operations follow from the channels known at the last compile.
    // The list is new each time, as operations are added to it.
    const auto countOperations = [&] {
        expert->compile(status);
        nQVJUV200::tItemList<tControlOperation> operations;
        getInterface<iControlProviderExpert>().addCommitControlOperations(operations, status);
        return operations.items.size();
    };
    EXPECT_EQ(countOperations(), 2u);
    // One operation for each port in use: two at first, and one when port 1 has lost its only
    // channel.
    expert->disableChannel(u"port1/line0", status);
    EXPECT_EQ(countOperations(), 1u);
    EXPECT_EQ(status.code, 0) << status.getFile() << ' ' << status.getLine();
}

// Clocked output can also be read back, through a second terminal.
TEST_F(ChangingChannels, MayComeBackTheOtherWayRound)
{
    auto& timing = getInterface<nQVJUV200::iTimingExpert>();
    // The timing belongs to the expert and not to a channel, so it is set once and outlasts the
    // channels that come and go.
    set<i32>(timing.getAttribute(kSampleTimingType, status), kSampleClock);
    set<tWString>(timing.getAttribute(kSampleClockSource, status), u"PFI4");
    // Input comes twice, to show that the second terminal of the output also goes away again.
    for (const i32 direction : {kDigitalInputChannel, kDigitalOutputChannel, kDigitalInputChannel}) {
        set<i32>(create(u"port0")->queryChannelAttributePtr(kChannelType, status), direction);
        expert->compile(status);
        nQVJUV200::tItemList<nQVFENQ200::tTerminal> terminals;
        u32 changed = 0;
        getInterface<nQVFENQ200::iTerminalProviderExpert>().getStreamTerminals(terminals, changed, status);
        EXPECT_EQ(terminals.items.size(), direction == kDigitalInputChannel ? 1u : 2u);
        // Removes the channel, so that the next pass can create one of the same name with the
        // other direction.
        expert->disableChannel(u"port0", status);
    }
    EXPECT_EQ(status.code, 0) << status.getFile() << ' ' << status.getLine();
}
