// Settings travel between hosts: each class has a fixed stream.
#include "source/qvtarvr/ai/settings.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "source/qvtarvr/ai/tAIImmediateTransferSettings.h"
#include "source/qvtarvr/ai/tAIInterruptTransferSettings.h"
#include "source/qvtarvr/ai/tAI_WFNSCSettings.h"
#include "source/qvtarvr/ao/outputSettings.h"
#include "source/qvtarvr/ao/settings.h"
#include "source/qvtarvr/ao/tAOGroundRefSettings.h"
#include "source/qvtarvr/ao/tAO_DACSettings.h"
#include "source/qvtarvr/ao/tAO_DACTransferSettings.h"
#include "source/qvtarvr/cdio/tCDIImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDIInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDI_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDI_FIFOSettings.h"
#include "source/qvtarvr/cdio/tCDOImmediateTransferSettings.h"
#include "source/qvtarvr/cdio/tCDOInterruptTransferSettings.h"
#include "source/qvtarvr/cdio/tCDO_DMATransferSettings.h"
#include "source/qvtarvr/cdio/tCDO_FIFOSettings.h"
#include "source/qvtarvr/dravik/settings.h"
#include "source/qvtarvr/dravik/tDravikLineFilterIdentifier.h"
#include "source/qvtarvr/eeprom/tEEPROMSettings.h"
#include "source/qvtarvr/remoteSettings.h"
#include "source/qvtarvr/teds/tTEDSSettings.h"

#include <gtest/gtest.h>

#include <cstring>
#include <functional>

using namespace nQVUJR100;
using nQVDOSK100::tFixedSizeControlParameterBlock;

namespace {
using tBytes = std::vector<u8>;

// One value of a stream; plain numbers have 32 bits.
struct tItem {
    tBytes bytes;
    // Takes plain int literals and stores them as 32 bits, so -1 becomes four bytes of 0xFF. Other
    // widths need an unsigned type at the place of use: u8 gives one byte, u16 two, u64 eight.
    tItem(int value) : tItem(static_cast<u32>(value)) {}
    template <class T>
    requires std::is_unsigned_v<T> tItem(T value) : bytes(sizeof value)
    {
        // Copies the value in the byte order of the host, so the expected bytes follow the machine
        // that runs the test.
        std::memcpy(bytes.data(), &value, sizeof value);
    }
    // Joins the items without adding a count or padding. Lists in a stream therefore spell out
    // their length: tItem{2, 8, 9} is a list of two values.
    tItem(std::initializer_list<tItem> items)
    {
        for (const tItem& item : items) bytes.insert(bytes.end(), item.bytes.begin(), item.bytes.end());
    }
};
// Four words of device GUID, the name with its length in front, and the number: 16 + 4 + 2 + 4 =
// 26 bytes. It must match the identifier that expectStream fills in.
const tItem kIdentifier{1, 2, 3, 4, 2, u8{'a'}, u8{'i'}, 5};
const tItem kNoIdentifier{0, 0, 0, 0, 0, 0};
const tItem kNoGUID{0, 0, 0, 0};
const tItem kNoTime{0, 0, 0, 0};
// Matches the runtimePrimitiveID that expectStream sets.
const tItem kRuntimeID{77};

// Returns just the bytes that the object wrote, although the block does not tell its write
// position.
tBytes streamOf(const nQVBRQ100::iExternalizable& object)
{
    tFixedSizeControlParameterBlock block(4096);
    i32 code = 0;
    object.writeExternal(block.getObjectWriter(), code);
    EXPECT_EQ(code, 0);
    // Where the stream ends shows in what still fits.
    u32 size = block.getSize();
    tStatus2 full;
    // Each filler byte that fits was not used by the stream. If 4066 fit into the 4096, the stream
    // had 30 bytes. The fillers land behind the stream and do not change it.
    for (block.writeU8(0, full); full.code == 0; block.writeU8(0, full)) --size;
    return tBytes(block.getBufferPtr(), block.getBufferPtr() + size);
}

// Returns the code instead of checking it, because callers also feed it streams that must fail.
// The stream is passed by value, so the block works on a private copy.
i32 readFrom(tBytes stream, nQVBRQ100::iExternalizable& object)
{
    tFixedSizeControlParameterBlock block(stream.data(), static_cast<u32>(stream.size()));
    i32 code = 0;
    object.readExternal(block.getObjectReader(), code);
    return code;
}

// Puts one settings class through the whole round: write, read back, clone, and read from each
// shorter stream. The prepare function sets fields whose default would not show where they lie in
// the stream.
template <class T> void expectStream(
    const char* name, const tItem& expected, std::function<void(T&)> prepare = [](T&) {})
{
    SCOPED_TRACE(name);
    T settings;
    settings.runtimePrimitiveID = 77;
    // Classes without an identifier member skip this, and their expected stream must not contain
    // kIdentifier.
    if constexpr (requires { settings.identifier; }) settings.identifier = {tGUID{{1, 2, 3, 4}}, "ai", 5};
    prepare(settings);
    EXPECT_EQ(streamOf(settings), expected.bytes);

    T received;
    EXPECT_EQ(readFrom(expected.bytes, received), 0);
    EXPECT_TRUE(received == settings);
    // Guards the comparison itself: an operator that left out the fields set above would pass the
    // check before this one for nothing.
    EXPECT_FALSE(T() == settings);

    i32 code = 0;
    // The clone belongs to the caller, so it is held in a unique_ptr while strictCast looks at it.
    const std::unique_ptr<nQVBRQ100::iCloneable> copy(settings.clone(code));
    T* clone = nQVBRQ100::strictCast<T>(copy.get(), code);
    // ASSERT leaves the function here, so the next line does not dereference null.
    ASSERT_TRUE(clone);
    EXPECT_TRUE(*clone == settings);

    // Cuts the stream at each length from 0 to one byte short. All of them must fail with -50150,
    // so no field at the end is optional and a missing tail is not filled with defaults.
    for (std::size_t length = 0; length < expected.bytes.size(); ++length) {
        T cut;
        const tBytes part(expected.bytes.begin(), expected.bytes.begin() + length);
        EXPECT_EQ(readFrom(part, cut), -50150) << length << " bytes";
    }
}
}

// The commas inside the braces would split the list into several macro arguments. __VA_ARGS__ puts
// them together again, and #Class gives the name for the trace.
#define EXPECT_STREAM(Class, ...) expectStream<Class>(#Class, __VA_ARGS__)

// clang-format off
TEST(Settings, StreamFieldForField)
{
    // Has 64 bits: a plain 0 in its place would be four bytes short.
    const u64 none = 0;

    // Analog input
    EXPECT_STREAM(tAI_WFNSCSettings, {0, 1, 100, 1, 0, kIdentifier, kRuntimeID});
    EXPECT_STREAM(tAIInterruptTransferSettings, {-1, -1, kIdentifier, kRuntimeID});
    EXPECT_STREAM(tAIImmediateTransferSettings,
        {none, 1, 0, 100, 0, 0, 1, -1, 4, 0, 0, 0, 0, 0, -1, 0, kNoTime, 1, 0, 0, 0, kIdentifier, kRuntimeID});
    // The same class again with distinct values, which shows the order of the fields:
    // bytesPerScan, set to 11, comes after the sample period and not near the front.
    EXPECT_STREAM(tAIImmediateTransferSettings,
        {u64{0xFFFFFFFF}, 1, 0, 100, 0, 0, 1, -1, 4, 13, 14, 15, 16, 17, 18, 19, tItem{0, 1, 0x80000000, 0},
         11, 12, 20, 21, kIdentifier, kRuntimeID},
        [](auto& s) {
            // Goes out as eight bytes with the upper half zero, so the value is not extended by
            // its sign.
            s.word1 = 0xFFFFFFFF;
            // One whole second and a fraction of 0x80000000 / 2^32, which is one half.
            s.samplePeriod = tSSTimeAbsolute(1.5);
            s.bytesPerScan = 11; s.counterA = 12; s.counterB = 13; s.limitA = 14; s.limitB = 15; s.word16 = 16;
            s.word17 = 17; s.schedulerKey = 18; s.signalKind = 19; s.word20 = 20; s.noEvents = 21;
        });
    EXPECT_STREAM(tAIDeviceFIFOSettings, {0, 0, 1, 0, 0, -1, kIdentifier, kRuntimeID});
    EXPECT_STREAM(tAIScanningFrontEndSettings, {0, 0, 0, 0, 0, kIdentifier, 0, 1, -1, -1, -1, kRuntimeID});
    EXPECT_STREAM(tAIScanningFrontEndSettings,
        {1, 0, 0, 0, tItem{-10, u16{0}, u16{1}}, tItem{10, u16{0}, u16{1}}, 0, 257, 0, 0, 0, 0, 0, 4, 0, 0, 0,
         tItem{0, 0, u16{0}, u16{1}}, 42, 0, 2, 8, 9, 1, 50000, 0, 0, kIdentifier, 0, 1, -1, -1, -1, kRuntimeID},
        [](auto& s) {
            // With one entry the stream opens with the count 1. The extra values stand inside the
            // entry as 2, 8, 9, and the two fields set below follow after it.
            s.runtimeData.scanList.emplace_back().extraValues = {8, 9};
            s.runtimeData.adcTimingMode = 1;
            s.runtimeData.settleTime = 50000;
        });
    EXPECT_STREAM(tAISubsystemSettings, {-1, kIdentifier, 1, kRuntimeID});
    EXPECT_STREAM(tAITimingControllerSettings,
        {none, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 1, 0, 0, 0, 0, 0, u16{0}, 0,
         0, -1, 0, 0, -1, -1, -1, 0, -1, -1, -1, 0, -1, 0, -1, 1, 0, -1, -1, -1, 0, -1, -1, -1,
         kIdentifier, -1, -1, -1, -1, 1, kRuntimeID});
    EXPECT_STREAM(tAI_ADCSettings, {kIdentifier, -1, kRuntimeID});
    EXPECT_STREAM(tAI_DMATransferSettings,
        {0, kIdentifier, kNoIdentifier, -1, -1, -1, 0, 0, 0, 0, kRuntimeID});

    // Analog output
    EXPECT_STREAM(tAO_DACSettings, {0, 0, 1, 0, 0, 7, 0, kIdentifier, kRuntimeID});
    EXPECT_STREAM(tAO_DACTransferSettings, {0, 0, 0, -1, 0, kRuntimeID});
    EXPECT_STREAM(tAO_DACTransferSettings, {1, 2, 3, 4, 3, 7, 8, 9, kRuntimeID},
        [](auto& s) {
            s.notifyDone = 1; s.updateTimingPerSet = 2; s.useTiming = 3; s.timingSupervisorKey = 4;
            // The keys go out behind their count, as 3, 7, 8, 9.
            s.dacSupervisorKeys = {7, 8, 9};
        });
    EXPECT_STREAM(tAO_FIFOSettings, {0, 0, 0, 1, 0, 0, 1, none, -1, -1, -1, 0, kIdentifier, kRuntimeID});
    EXPECT_STREAM(tAO_FIFOSettings,
        {1, 2, 3, 5, 4, 11, 9, u64{0x0000000100000002}, 7, 8, 6, 2, 3, 0, kIdentifier, kRuntimeID},
        [](auto& s) {
            // The channel list goes near the end of the stream as 2, 3, 0: its count and then the
            // two values.
            s.channels = {3, 0};
            s.fifoDepth = 1; s.conditionMode = 2; s.transferMode = 3; s.regeneration = 4;
            s.regenerationAllowed = 5; s.dmaChannelKey = 6; s.sourceKey = 7; s.secondKey = 8; s.writeSize = 9;
            // The two halves differ, so a value cut to 32 bits or with its halves swapped would
            // not match.
            s.totalSamples = 0x0000000100000002; s.singlePoint = 11;
        });
    EXPECT_STREAM(tAOGroundRefSettings, {kIdentifier, 0, kRuntimeID});
    EXPECT_STREAM(tAOTimingControllerSettings,
        {1, 0, 0, 0, 0, 50000, 0, 400, 400, 5, 0, 0, 0, 1, 1, 0, 2, 1, 0, 0, 0, 0, 0, 100, 0, 1, 0, 0,
         kIdentifier, kRuntimeID});
    EXPECT_STREAM(tAOMemoryMappedSettings, {0, 0, 0, kIdentifier, kRuntimeID});
    EXPECT_STREAM(tCalPWMSettings, {kIdentifier, kRuntimeID});
    EXPECT_STREAM(tAOImmedTransferSettings, {0, 0, 0, -1, -1, 0, 0, kRuntimeID});
    EXPECT_STREAM(tAOInterruptTransferSettings, {none, 0, 0, 0, 0, 0, 0, 0, -1, -1, 0, kRuntimeID});
    EXPECT_STREAM(tAOWaitForNextSampleClockSettings, {100, 0, 1, -1, 0, kRuntimeID});
    EXPECT_STREAM(tOutputDMATransferSettings, {0, 0, 1, 0, -1, -1, -1, kIdentifier, -1, kRuntimeID});
    EXPECT_STREAM(tOutputTimingControllerSettings,
        {0, 0, 0, 0, 0, 1, 1, 0, 1, 0, 2, 0, 0, 0, 1, 0, 0, tItem{2, 8, 9}, 1, 0, 0, 0, none, 0, 0, 0, 0,
         kIdentifier, -1, 0, 0, 0, kRuntimeID},
        [](auto& s) { s.runtimeData.values = {8, 9}; });

    // Clocked digital
    EXPECT_STREAM(tCDI_DMATransferSettings, {kIdentifier, -1, -1, 0, kNoIdentifier, kRuntimeID});
    EXPECT_STREAM(tCDI_FIFOSettings, {0, 1, kIdentifier, kRuntimeID});
    EXPECT_STREAM(tCDIImmediateTransferSettings, {-1, 0, 3, 0, 0, 0, kNoTime, kIdentifier, kRuntimeID});
    EXPECT_STREAM(tCDIInterruptTransferSettings, {-1, -1, 0, 3, 0, 0, kIdentifier, kRuntimeID});
    // Negative values prove that both counts are carried bit for bit in 32 bits.
    EXPECT_STREAM(tCDO_DMATransferSettings, {kIdentifier, -1, -1, 0, -2, -3, kNoIdentifier, kRuntimeID},
        [](auto& s) { s.totalSamples = -2; s.prefillCount = -3; });
    EXPECT_STREAM(tCDO_FIFOSettings, {0, 1, kIdentifier, kRuntimeID});
    EXPECT_STREAM(tCDOImmediateTransferSettings, {-1, 0, 3, 0, 0, 0, kIdentifier, kRuntimeID});
    EXPECT_STREAM(tCDOInterruptTransferSettings, {-1, -1, 0, 3, 0, 0, 0, kIdentifier, kRuntimeID});

    // The board's single functions
    EXPECT_STREAM(tEEPROMSettings, {kIdentifier, -1, kRuntimeID});
    // The runtime ID opens this stream instead of closing it, and the last value has 16 bits.
    EXPECT_STREAM(tDravikFREQOUTPrimitiveSettings, {kRuntimeID, kIdentifier, 0, u16{1}});
    EXPECT_STREAM(tChangeDetectionSettings,
        {-1, -1, -1, kIdentifier, 0, 0, 0, 0, 0, none, kRuntimeID});
    // The order in the stream is not that of the assignments: coupledAC, 6, goes before
    // settingsValue, 5.
    EXPECT_STREAM(tAnalogTriggerSettings, {1, 2, 3, 4, 6, 5, -1, -1, -1, kIdentifier, kRuntimeID},
        [](auto& s) {
            s.triggerSource = 1; s.triggerMode = 2; s.levelA = 3; s.levelB = 4; s.settingsValue = 5;
            s.coupledAC = 6;
        });
    // Count first, then kind, line and setting for each request, which is not the order of the
    // members in the initializer below.
    EXPECT_STREAM(tDravikLineFilterSettings, {kRuntimeID, kIdentifier, 1, kPFILine, 3, kMediumFilter},
        [](auto& s) { s.requests = {{.line = 3, .setting = kMediumFilter, .kind = kPFILine}}; });
    EXPECT_STREAM(tTEDSSettings, {-1, -1, -1, -1, kIdentifier, kRuntimeID});
    EXPECT_STREAM(tRemoteChildDeviceDisablerSettings, {kNoGUID, kRuntimeID});
    // The name is written as its length and one byte for each character, with no terminating zero.
    EXPECT_STREAM(tRemotingCalibrationManagerSettings, {7, kNoGUID, tItem{2, u8{'c'}, u8{'m'}}, kRuntimeID},
        [](auto& s) { s.productID = 7; s.name = "cm"; });
    EXPECT_STREAM(tEmptySettings, {kRuntimeID});
}
// clang-format on

TEST(Settings, AListLengthFromTheStreamReservesNothing)
{
    tAIScanningFrontEndSettings settings;
    settings.runtimeData.scanList.resize(3);
    tBytes stream = streamOf(settings);
    // The length is the first word, low byte first, so this turns 3 into 0xFF000003.
    stream[3] = 0xFF; // four thousand million entries, three of them there
    EXPECT_EQ(readFrom(stream, settings), -50150);
    // Reading has to add entries as they arrive. Reserving by the length first would ask for
    // memory for more than four thousand million entries before the end of the stream is noticed.
    EXPECT_LE(settings.runtimeData.scanList.capacity(), 8u);
}

TEST(Settings, ReadingReplacesListsButAddsFilterRequests)
{
    tAO_DACTransferSettings transfer;
    transfer.dacSupervisorKeys = {1, 2, 3};
    // Reads the stream back into the object that wrote it: the three keys are replaced, so there
    // are still three.
    EXPECT_EQ(readFrom(streamOf(transfer), transfer), 0);
    EXPECT_EQ(transfer.dacSupervisorKeys, (std::vector<u32>{1, 2, 3}));

    tDravikLineFilterSettings filters;
    filters.requests.resize(2);
    // Here the two requests read are added to the two already present. A caller that wants just
    // those of the stream has to start with an empty object.
    EXPECT_EQ(readFrom(streamOf(filters), filters), 0);
    EXPECT_EQ(filters.requests.size(), 4u);
}

TEST(Settings, SupervisorsTakeOverOnlyTheirOwnClass)
{
    tCDI_FIFOSettings own, given;
    given.primaryModeFlag = 5;
    tStatus2 status;
    own.assignFrom(given, status);
    EXPECT_TRUE(own == given);
    EXPECT_EQ(status.code, 0);

    // Starts from a warning, which the error for the wrong class must replace. The target keeps
    // the values taken over before.
    status.code = 200010;
    own.assignFrom(tCDO_FIFOSettings(), status);
    EXPECT_EQ(status.code, -89000);
    EXPECT_TRUE(own == given);
    // The status now holds an error, so clone makes nothing and returns null.
    EXPECT_EQ(given.clone(status.code), nullptr);
}

TEST(LineFilterIdentifier, EqualsByDeviceAndSettings)
{
    tDravikLineFilterIdentifier filters;
    tStatus2 status;
    EXPECT_EQ(filters.getHashCode(), 0u);
    filters.setLineFilter(15, kPFILine, kSmallFilter, status);
    filters.setLineFilter(7, kKLAVLine, kLargeFilter, status);
    // An unknown kind is ignored without an error, and its table is empty. A line beyond the end
    // of a known kind is refused, as the end of this test shows.
    filters.setLineFilter(99, 2, kLargeFilter, status); // no such kind
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(filters.getLineFilterTable(kPFILine, status)[15], kSmallFilter);
    EXPECT_EQ(filters.getLineFilterTable(kKLAVLine, status)[7], kLargeFilter);
    EXPECT_TRUE(filters.getLineFilterTable(2, status).empty());

    tDravikLineFilterIdentifier received;
    const tBytes stream = streamOf(filters);
    // 16 bytes of device GUID and one word for each of 24 lines, 16 of kPFILine and 8 of
    // kKLAVLine: 112 bytes, whatever lines were set.
    EXPECT_EQ(stream.size(), 16u + 24 * 4);
    EXPECT_EQ(readFrom(stream, received), 0);
    EXPECT_TRUE(received.equalTo(filters));
    EXPECT_EQ(received.getHashCode(), filters.getHashCode());
    // A change in one word of the device GUID is enough to make two identifiers with the same
    // filters differ.
    received.deviceGUID.words[3] = 1;
    EXPECT_FALSE(received.equalTo(filters));
    EXPECT_FALSE(filters.equalTo(tGeneralIdentifier()));

    // Each pair is the first line past the end of its kind: lines run from 0 to 15 and from 0 to
    // 7.
    for (auto [line, kind] : {std::pair{16u, kPFILine}, std::pair{8u, kKLAVLine}}) {
        tStatus2 refused;
        filters.setLineFilter(line, kind, kNoFilter, refused);
        EXPECT_EQ(refused.code, -50150);
    }
}

TEST(ScanEntry, RangesAreEqualByValue)
{
    nQVUJP100::tAIScanEntry a, b;
    // 10000 with exponent -3 is 10, the upper end that a new entry has. Comparing the parts one by
    // one would call the two ranges different.
    b.range.high = {10000, -3, kVolts};
    EXPECT_TRUE(a == b);
    b.extraValues = {1};
    EXPECT_FALSE(a == b);
}
