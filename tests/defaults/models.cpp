// What the attributes of each board model start with.
#include "includes/qvhavr/createAs.h"
#include "objects/codegen/qvujr/qvtarvx/attributeRangeInitializers.h"
#include "objects/codegen/qvujr/qvtarvx/boardDefaults.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvrlp/channelLists.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "tests/defaults/tHeldAttributes.h"

#include <gtest/gtest.h>

#include <optional>
#include <set>

namespace {
using namespace nQVBEVA100;
using namespace nQVUJX100;
using tApply = void (*)(const tDeviceCapabilityRecord*, iAttributeProvider*, tStatus2&);

// The error code of the lookup is dropped, so callers must pass the id of a model that has a
// record; several dereference the result at once.
const tDeviceCapabilityRecord* recordOf(u32 productID)
{
    i32 code = 0;
    return findCapabilityRecord(productID, code);
}

TEST(Defaults, giveEachAttributeOnceOnEveryModel)
{
    // For each default set, the number of distinct attributes it gives a board, and the profile
    // member that tells whether the board has the subsystem at all. Adding or removing a default
    // means changing the count here.
    const struct {
        tDefaultSet set;
        std::size_t count;
        u32 tBoardProfile::*subsystem;
    } sets[] = {
        {kAIDeviceSet, 13, &tBoardProfile::input},
        {kAITimingSet, 81, &tBoardProfile::input},
        {kAIChannelSet, 46, &tBoardProfile::input},
        {kAODeviceSet, 5, &tBoardProfile::output},
        {kAOTimingSet, 50, &tBoardProfile::output},
        {kAOChannelSet, 27, &tBoardProfile::output},
        {kCDIODeviceSet, 10, &tBoardProfile::digitalLines},
        {kCDIOTimingSet, 16, &tBoardProfile::digitalLines},
        {kCDIOChannelSet, 9, &tBoardProfile::digitalLines},
    };
    for (const tDeviceCapabilityRecord& board : getCapabilityRecords()) {
        const auto profile =
            std::ranges::find(getBoardProfiles(), board.productID, &tBoardProfile::productID);
        ASSERT_NE(profile, getBoardProfiles().end()) << board.modelName;
        // The profile and the capability record both say which subsystems a board has. They must
        // agree, because the profile decides below which sets are checked.
        EXPECT_EQ((*profile).output != kAbsent, board.ao != nullptr) << board.modelName;
        EXPECT_EQ((*profile).digitalLines != kAbsent, board.correlatedDigital != nullptr) << board.modelName;
        for (const auto& [set, count, subsystem] : sets) {
            if ((*profile).*subsystem == kAbsent) continue;
            SCOPED_TRACE(std::string(board.modelName) + ", set " + std::to_string(set));
            std::set<i32> attributes;
            for (const tDefaultRow& row : getDefaultRows(set, profile->getClasses())) {
                // A row with a boards mask of 0 is for every board, any other only for boards
                // whose classes share a bit with it. An attribute may therefore have several rows,
                // provided that just one of them is left for a given board; a second one makes
                // insert() report false.
                if (row.boards && !(row.boards & profile->getClasses())) continue;
                EXPECT_TRUE(attributes.insert(row.attribute).second) << row.attribute;
            }
            // This model gets 2 output timing attributes in place of 50. That fits the examples
            // below, where it refuses kSampleClock for its output.
            const bool isShort = set == kAOTimingSet && board.productID == 0x7171;
            EXPECT_EQ(attributes.size(), isShort ? 2 : count);
        }
    }
}

constexpr auto kRefused = std::nullopt;
// One default to try on one model: apply must give the attribute byDefault, then the user sets
// wish. outcome is the value after coercion. Left out, it equals wish, so the value is taken as it
// is; kRefused means that setting it must fail.
template <class T> struct tExample {
    u32 productID;
    tApply apply;
    i32 attribute;
    T byDefault, wish;
    std::optional<T> outcome = wish;
};
// Runs each example on a fresh attribute, which is the only one the provider holds, although apply
// goes through the defaults of a whole set. A set must therefore cope with attributes that the
// provider does not have, without an error.
template <class Attribute, class T> void expectExamples(std::initializer_list<tExample<T>> examples)
{
    for (const auto& [productID, apply, id, byDefault, wish, outcome] : examples) {
        SCOPED_TRACE(testing::Message() << std::hex << productID << std::dec << ", attribute " << id);
        Attribute attribute{id};
        tHeldAttributes held{&attribute};
        tStatus2 status;
        apply(recordOf(productID), &held, status);
        EXPECT_EQ(status.code, 0);
        EXPECT_EQ(attribute.getDefaultValue(), byDefault);
        attribute.setValue(nQVJUV200::kSetByUser, wish, status);
        EXPECT_EQ(status.code, outcome ? 0 : -200077);
        // A refusal has left its error in status; it is cleared so that the coerced value is read
        // with a clean one.
        status.clear();
        // A refused wish must leave no trace, so the coerced value is then still the default.
        EXPECT_EQ(attribute.getCoercedValue(status), outcome.value_or(byDefault));
    }
}

TEST(Defaults, areThoseOfTheModel)
{
    // Ranges are coerced outward to the next one the model offers: a high limit of 0.3 becomes 1.0
    // on 0x70AF but 0.5 on 0x70B8, and a low limit of -3.0 becomes -5.0. 0x7282 keeps 0.3 as it
    // is. A default need not be a value the user may set: kMaximumSampleRate starts at 6666670.0
    // and refuses that same number. Nor is it an upper limit: 0x71E1 starts kConvertRate at
    // 769231.0 and takes 1e7.
    expectExamples<tAttribute<double>, double>({
        {0x7171, applyAIChannelDefaults, kAIRangeHigh, 5.0, 0.3, 1.0},
        {0x70AF, applyAIChannelDefaults, kAIRangeHigh, 10.0, 0.3, 1.0},
        {0x70B8, applyAIChannelDefaults, kAIRangeHigh, 10.0, 0.3, 0.5},
        {0x7282, applyAIChannelDefaults, kAIRangeHigh, 10.0, 0.3},
        {0x70AF, applyAIChannelDefaults, kAIRangeLow, -10.0, -3.0, -5.0},
        {0x70BF, applyAIChannelDefaults, kAIResolution, 18.0, 16.0, kRefused},
        {0x70AF, applyAIChannelDefaults, kAIResolution, 16.0, 16.0},
        {0x70B6, applyAIChannelDefaults, kFilterFrequency, 40000.0, 1.0, 40000.0},
        {0x70AF, applyAIChannelDefaults, kBridgeResistance, 350.0, 1e300},
        {0x7171, applyAITimingDefaults, kSampleRate, 1000.0, 0.004, kRefused},
        {0x70AF, applyAITimingDefaults, kSampleRate, 1000.0, 0.004},
        {0x70AF, applyAITimingDefaults, kMaximumSampleRate, 6666670.0, 6666670.0, kRefused},
        {0x7171, applyAITimingDefaults, kConvertRate, 33333.3, 1e7},
        {0x71E1, applyAITimingDefaults, kConvertRate, 769231.0, 1e7},
        {0x7171, applyAOChannelDefaults, kAORangeHigh, 5.0, 5.5, kRefused},
        {0x720C, applyAOChannelDefaults, kAORangeHigh, 0.02, 0.03, kRefused},
        {0x70B8, applyAOChannelDefaults, kReferenceValue, 5.5, 11.0},
        {0x70B8, applyAOChannelDefaults, kOffsetValue, 0.0, 1.0, kRefused},
        {0x70BF, applyAOChannelDefaults, kOffsetValue, 0.0, -11.0},
        {0x70AF, applyAOTimingDefaults, kSampleRate, 1000.0, 1e7},
        {0x70AF, applyCDIOTimingDefaults, kSampleRate, 1000.0, 2e7},
    });
    // The same attribute can have other limits in another subsystem: on 0x70AF an input buffer
    // size of 4095 is the default for analog input, but is refused for correlated digital, which
    // starts at 2047. On 0x70BF the default of 2047 is also the largest size, as 2048 is refused.
    // kChangeOverflow refuses even its own default of 0.
    expectExamples<tAttribute<u32>, u32>({
        {0x70AF, applyAIDeviceDefaults, kOnboardInputBufferSize, 4095, 4095},
        {0x70BF, applyAIDeviceDefaults, kOnboardInputBufferSize, 2047, 2048, kRefused},
        {0x71E1, applyAITimingDefaults, kConvertDivisor, 26, 1, kRefused},
        {0x70AF, applyAITimingDefaults, kSignalValue, 0xFFFFFFFF, 1},
        {0x7171, applyAIChannelDefaults, 9048, 0, 1},
        {0x70AF, applyAIChannelDefaults, 9048, 1, 0},
        {0x7171, applyAODeviceDefaults, kOnboardOutputBufferSize, 0, 1, kRefused},
        {0x70AF, applyAODeviceDefaults, kOnboardOutputBufferSize, 8191, 1},
        {0x70AF, applyCDIODeviceDefaults, kOnboardInputBufferSize, 2047, 4095, kRefused},
        {0x70AF, applyCDIOTimingDefaults, kChangeOverflow, 0, 0, kRefused},
        {0x70AF, applyCDIOChannelDefaults, 10896, 32768, 1023, kRefused},
    });
    // Most of these are pairs of models that share a default but differ in what they allow. 0x70AF
    // refuses the analog edge and the external reference that 0x70B8 takes, and 0x7171 refuses the
    // sample clock that 0x70AF takes.
    expectExamples<tAttribute<i32>, i32>({
        {0x70AF, applyAITimingDefaults, kStartTriggerType, kNone, kAnalogEdge, kRefused},
        {0x70B8, applyAITimingDefaults, kStartTriggerType, kNone, kAnalogEdge},
        {0x70AF, applyAOTimingDefaults, kPauseTriggerType, kNone, kAnalogLevel, kRefused},
        {0x7171, applyAOTimingDefaults, kSampleTimingType, kOnDemand, kSampleClock, kRefused},
        {0x70AF, applyAOTimingDefaults, kSampleTimingType, kOnDemand, kSampleClock},
        {0x7171, applyAOChannelDefaults, kAORequestCondition, kOutputEmpty, kOutputNotFull, kRefused},
        {0x720C, applyAOChannelDefaults, kAOUsageType, kCurrent, kVoltage, kRefused},
        {0x70AF, applyAOChannelDefaults, kReferenceSource, kInternal, kExternal, kRefused},
        {0x70B8, applyAOChannelDefaults, kReferenceSource, kInternal, kExternal},
    });
    // These follow the numeric rows above: 0x70B8 lets the user choose a reference terminal but no
    // offset terminal, just as it refuses an offset value, while 0x70BF takes both an offset value
    // and a terminal for it.
    expectExamples<tTextAttribute, tWString>({
        {0x70AF, applyAOChannelDefaults, kReferenceTerminal, u"", u"APFI0", kRefused},
        {0x70B8, applyAOChannelDefaults, kReferenceTerminal, u"APFI0", u"APFI1"},
        {0x70B8, applyAOChannelDefaults, kOffsetTerminal, u"", u"APFI0", kRefused},
        {0x70BF, applyAOChannelDefaults, kOffsetTerminal, u"APFI0", u"APFI1"},
        {0x70AF, applyAOTimingDefaults, kStartTriggerDigitalSource, u"PFI6", u"PFI0"},
    });
}

TEST(Defaults, areMissingWhereTheSubsystemIs)
{
    const struct {
        u32 productID;
        tApply apply;
        u32 line;
    } cases[] = {
        {0x7269, applyAIChannelDefaults, 1008},   {0x7269, applyAIDeviceDefaults, 1042},
        {0x7269, applyAITimingDefaults, 1076},    {0x70B0, applyAOChannelDefaults, 1123},
        {0x70B0, applyAODeviceDefaults, 1157},    {0x70B0, applyAOTimingDefaults, 1191},
        {0x7171, applyCDIOChannelDefaults, 1353}, {0x7171, applyCDIODeviceDefaults, 1387},
        {0x7171, applyCDIOTimingDefaults, 1421},  {0x1234, applyAIDeviceDefaults, 977},
    };
    for (const auto& [productID, apply, line] : cases) {
        // The record is a copy of another model's with just the id replaced, which shows that the
        // id alone decides.
        tDeviceCapabilityRecord board = *recordOf(0x7171);
        board.productID = productID;
        tStatus2 status;
        // No provider is passed, so the refusal must come before the provider is used.
        apply(&board, nullptr, status);
        EXPECT_EQ(status.code, -223747);
        EXPECT_EQ(status.getLine(), line);
    }
}

// The attributes that depend on the kind of a channel, with the defaults for one channel applied
// on construction. held is given the addresses of the attributes and must stay declared after
// them. An error is not checked here but left in status for the test to inspect.
struct tChannelDefaults {
    tAttribute<i32> usage{kAIUsageType}, configuration{kAITerminalConfiguration},
        coldJunction{kColdJunctionSource}, coupling{kAICoupling};
    tTextAttribute sensor{kColdJunctionSensor};
    tAttribute<double> factor{kProbeFactor};
    tHeldAttributes held{&usage, &configuration, &coldJunction, &coupling, &sensor, &factor};
    tStatus2 status;

    explicit tChannelDefaults(const tAIChannelCaps& channel)
    {
        applyAIChannelKindDefaults(&channel, &held, status);
    }
    // Finds out by trying: the value is set as an expert would set it, with a status of its own,
    // so a refusal does not spoil the member status. An accepted value stays set, which is why the
    // tests compare getDefaultValue() and not the current value.
    bool allows(tAttribute<i32>& attribute, i32 value)
    {
        return dropped([&](tStatus2& scratch) {
            attribute.setValue(nQVJUV200::kSetByExpert, value, scratch);
            return scratch.code == 0;
        });
    }
};

TEST(ChannelKinds, coverAllChannelsOfAllModels)
{
    // Goes through the three channel lists of each model, internal and special ones included,
    // because a channel whose kind is not known gives an error instead of defaults.
    for (const tDeviceCapabilityRecord& board : getCapabilityRecords())
        for (const auto& channels : {board.terminals->aiChannels, board.terminals->internalChannels,
                                     board.terminals->specialChannels})
            for (const tAIChannelCaps& channel : channels)
                EXPECT_EQ(tChannelDefaults(channel).status.code, 0)
                    << board.modelName << " " << std::string(channel.name.begin(), channel.name.end());
}

TEST(ChannelKinds, sayWhatAChannelOffers)
{
    const tTerminalCaps& terminals = *recordOf(0x70AF)->terminals;
    // Two channels of one model differ: the first starts as a differential pair and can be
    // switched to non-referenced, while the one at index 8 starts as referenced and refuses the
    // pair.
    tChannelDefaults first(terminals.aiChannels[0]), ninth(terminals.aiChannels[8]);
    EXPECT_EQ(first.configuration.getDefaultValue(), kDifferentialPair);
    EXPECT_TRUE(first.allows(first.configuration, kNonReferenced));
    EXPECT_EQ(ninth.configuration.getDefaultValue(), kReferenced);
    EXPECT_FALSE(ninth.allows(ninth.configuration, kDifferentialPair));
    EXPECT_TRUE(first.allows(first.usage, kCurrent));
    EXPECT_FALSE(first.allows(first.coupling, kCouplingAC));

    i32 code = 0;
    // Taken by value, so that the changes further down do not reach the capability record that
    // other tests use.
    tAIChannelCaps sensor = *terminals.findInAnyList(u"_boardTempSensor_vs_aignd", code);
    tChannelDefaults temperature(sensor);
    EXPECT_EQ(temperature.sensor.getDefaultValue(), u"nQVUJX100::nICTempSensor::tSensorChannelARI");
    EXPECT_EQ(temperature.coldJunction.getDefaultValue(), 10445);

    tChannelDefaults current(recordOf(0x720B)->terminals->aiChannels[0]);
    EXPECT_EQ(current.usage.getDefaultValue(), kCurrent);

    sensor.namePair = nullptr; // the class alone does not make a sensor
    EXPECT_EQ(tChannelDefaults(sensor).status.getLine(), 1559u);
    // Once accessoryClass is replaced too, the cold junction source starts as 10442, where the
    // sensor had 10445.
    sensor.accessoryClass = "";
    EXPECT_EQ(tChannelDefaults(sensor).coldJunction.getDefaultValue(), 10442);
    // The lists of codes are told apart by address and not by content, so an equal copy is not
    // recognized. A new capability record has to point to one of the existing lists.
    const tCodeList copy = *sensor.usageTypes; // the same codes in another list
    sensor.usageTypes = &copy;
    EXPECT_EQ(tChannelDefaults(sensor).status.code, -223747);
}

TEST(FrequencyOutput, hasDefaultsOfItsOwn)
{
    tTextAttribute terminal{kFrequencyTerminal}, referenceClock{kReferenceClockSource};
    tAttribute<u64> samples{kSamplesPerChannel};
    tHeldAttributes held{&terminal, &referenceClock, &samples};
    tStatus2 status;
    applyFREQOUTChannelDefaults(u"PFI8", &held, status);
    // The short form must run first: it gives the number of samples but leaves the reference clock
    // without a default, which could no longer be seen after the full form has set it to "None".
    applyFREQOUTTimingDefaultsShort(&held, status);
    EXPECT_EQ(terminal.getDefaultValue(), u"PFI8");
    EXPECT_EQ(samples.getDefaultValue(), 1000u);
    EXPECT_FALSE(referenceClock.isDefaultValueInEffect());
    applyFREQOUTTimingDefaults(&held, status);
    EXPECT_EQ(referenceClock.getDefaultValue(), u"None");
    EXPECT_EQ(status.code, 0);
}

TEST(AccessoryRanges, areCreatedByName)
{
    // Each class is expected to fill just one of the four columns, and the others stay at zero or
    // empty. A value that lands in the wrong attribute thus fails the check of that attribute.
    const struct {
        const char* className;
        tWString channel, sensor;
        double minimum, resistance;
    } cases[] = {
        {"tTRM_01CJCChanARI", u"", u"nQVUJX100::tTRM_01CJCSensorARI", 0, 0},
        {"tTRM_04AIChanARI", u"ai7", u"", 0, 0},
        {"tTRM_08AIChanCJC2ARI", u"_cjtemp2", u"", 0, 0},
        {"tTRM_05CJCSensorARI", u"", u"", 100.0, 0},
        {"nICTempSensor::tSensorChannelARI", u"", u"", -100.0, 0},
        {"tTRM_04CJCSensorARI", u"", u"", 0, 4870.0},
        {"tTRM_08CJCSensorARI", u"", u"", 0, 10000.0},
    };
    for (const auto& [className, channelName, sensorClass, first, ohms] : cases) {
        SCOPED_TRACE(className);
        tTextAttribute channel{kColdJunctionChannel}, sensor{kColdJunctionSensor};
        tAttribute<double> minimum{6383}, resistance{4193};
        tHeldAttributes held{&channel, &sensor, &minimum, &resistance};
        tStatus2 status;
        // The class is made from its name at run time, so a class that is not registered shows up
        // as a null result. The assertion ends the test before that is dereferenced.
        const auto ranges = createAs<nQVJUV200::iAttributeRangeInitializer>(
            (std::string("nQVUJX100::") + className).c_str(), status);
        ASSERT_TRUE(ranges);
        ranges->initialize(&held, status);
        EXPECT_EQ(status.code, 0);
        EXPECT_EQ(channel.getDefaultValue(), channelName);
        EXPECT_EQ(sensor.getDefaultValue(), sensorClass);
        EXPECT_EQ(minimum.getDefaultValue(), first);
        EXPECT_EQ(resistance.getDefaultValue(), ohms);
    }
}

TEST(AccessoryRanges, haveOneThatIsMoreThanItsEnds)
{
    const auto* const row = std::ranges::find(nAttributeRanges::kThermistor2500mV, nQVBEVA100::kThermistorC,
                                              &tDefaultRow::attribute);
    // std::get throws if the row holds another kind of range, so this also checks that it is a
    // continuous range of double.
    const auto* const range = std::get<const tContinuousRangeFlyweight<double>*>(row->range);
    EXPECT_EQ(range->minimum, range->maximum);
    // third carries the integer 14 in the bits of a double. As a number that is about 7e-323, so
    // it is compared by its bits; treating it as an ordinary limit would make it look like zero.
    EXPECT_EQ(std::bit_cast<u64>(range->third), 14u);
}
}
