/*
 * Compares the table of capability records with what is expected of each board. Records are
 * reached by product ID through find or by model name through boards. The tests with rows of board
 * kinds count the records they visit and compare the total with the size of the table, so a new
 * record needs a place in the rows of each such test. Other tests cover the names of digital
 * lines, calibration limits, counter descriptors, and what failed lookups return and leave in the
 * status.
 */
#include "source/qvtarvrlp/counterDevices.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <gtest/gtest.h>

#include <set>

namespace {
// For IDs that have a record. Where null is the expected answer, the tests call
// findCapabilityRecord themselves.
const tDeviceCapabilityRecord& find(u32 productID)
{
    i32 status = 0;
    const tDeviceCapabilityRecord* record = findCapabilityRecord(productID, status);
    EXPECT_TRUE(record) << productID;
    return *record;
}

// "PCI-Q307, Q312" gives this one and the Q312 of each bus.
std::vector<const tDeviceCapabilityRecord*> boards(std::string_view names)
{
    std::vector<const tDeviceCapabilityRecord*> found;
    while (!names.empty()) {
        // For the last name find returns npos, and substr then takes everything that is left.
        const std::string_view name = names.substr(0, names.find(", "));
        // Two more characters skip the separator. Nothing follows the last name, so min stops at
        // the end: for "Q301" it removes 4 characters, not 6, and the empty view ends the loop.
        names.remove_prefix(std::min(name.size() + 2, names.size()));
        const std::size_t before = found.size();
        for (const tDeviceCapabilityRecord& record : getCapabilityRecords()) {
            const std::string_view full = record.modelName;
            // The part behind the first dash has to match as a whole, so "Q307" does not pick up
            // "PCI-Q307 (37-pin)". A name without a dash is compared in full, because npos + 1
            // wraps to 0.
            if (full == name || full.substr(full.find('-') + 1) == name) found.push_back(&record);
        }
        // A misspelt name in a row fails here instead of quietly matching no board.
        EXPECT_GT(found.size(), before) << name;
    }
    return found;
}

TEST(Records, areFoundByProductID)
{
    // Sets drop duplicates, so their sizes reach the record count only if no product ID and no
    // model name occurs twice.
    std::set<u32> productIDs;
    std::set<std::string_view> names;
    for (const tDeviceCapabilityRecord& record : getCapabilityRecords()) {
        // Compares addresses: the lookup has to return this very record, not another one with the
        // same ID.
        EXPECT_EQ(&find(record.productID), &record);
        productIDs.insert(record.productID);
        names.insert(record.modelName);
        i32 status = 0; // the counter library has a list of its own, and every board stands in it
        EXPECT_TRUE(findCounterDeviceDescriptor(record.productID, status)) << record.modelName;
    }
    EXPECT_EQ(productIDs.size(), getCapabilityRecordCount());
    EXPECT_EQ(names.size(), getCapabilityRecordCount());

    EXPECT_EQ(find(0x7171).modelName, "PCI-Q301");
    EXPECT_EQ(find(0x71BC).modelName, "PCI-Q307 (37-pin)");
    EXPECT_EQ(find(0x727A).modelName, "PXI-Q312");
    EXPECT_EQ(find(0x72E9).modelName, "PXIe-Q321");
}

TEST(Records, reportUnknownProducts)
{
    const struct {
        // An error already in the status, such as -50300, is kept. A positive value such as 100
        // does not count as an error and is overwritten.
        i32 before, after;
    } cases[] = {{0, -223747}, {100, -223747}, {-50300, -50300}};
    for (const auto& [before, after] : cases) {
        i32 status = before;
        EXPECT_EQ(findCapabilityRecord(0x00017171, status), nullptr); // right in its low half only
        EXPECT_EQ(status, after);
    }
    i32 status = -50300;
    // This product exists and is found with a status of 0, but a pending error makes the lookup
    // answer null.
    EXPECT_EQ(findCapabilityRecord(0x7171, status), nullptr);
}

// Each row: boards of one kind, and what they have in common.
TEST(Records, haveTheAnalogInputOfTheirBoard)
{
    const struct {
        const char* names;
        // The layout count is not the number of inputs: it is 0 for Q314, whose terminals list
        // four. The two periods are the limits for one channel and for several, 100 and 600 on
        // Q301.
        u32 bits, period, multiChannelPeriod, layoutCount, triggerTerminals;
        std::size_t ranges;
        bool measuresCurrent;
    } kinds[] = {
        {"Q301", 16, 100, 600, 16, 0, 3, false},
        {"Q306, Q307, Q307 (37-pin), Q312, Q313, UDMAR, UDMAR68", 16, 80, 80, 16, 0, 4, false},
        {"Q308, Q310", 16, 80, 80, 32, 0, 4, false},
        {"Q309", 16, 80, 80, 80, 0, 4, false},
        {"Q311", 16, 80, 80, 8, 0, 4, false},
        {"Q314, Q315, Q316", 16, 80, 80, 0, 0, 4, true},
        {"Q317, Q318, Q318 (37-pin)", 16, 16, 20, 16, 1, 7, false},
        {"Q319, Q321", 16, 16, 20, 32, 2, 7, false},
        {"Q320", 16, 16, 26, 80, 1, 7, false},
        {"Q322, Q323, Q323 (37-pin)", 18, 30, 40, 16, 1, 7, false},
        {"Q324, Q325", 18, 30, 40, 32, 2, 7, false},
    };
    // A record missing from the rows makes the total too small, one named twice makes it too
    // large.
    std::size_t count = 0;
    for (const auto& kind : kinds) {
        for (const tDeviceCapabilityRecord* record : boards(kind.names)) {
            // A row covers several records, so the trace names the one that failed.
            SCOPED_TRACE(record->modelName);
            const tAITimingCaps& timing = *record->ai->timing;
            const tAnalogTriggerCaps* trigger = record->ai->trigger;
            EXPECT_EQ(timing.converter->resolutionBits, kind.bits);
            EXPECT_EQ(timing.minimumConvertPeriod, kind.period);
            EXPECT_EQ(timing.minimumMultiChannelConvertPeriod, kind.multiChannelPeriod);
            EXPECT_EQ(timing.frontEnd->layout->channelCount, kind.layoutCount);
            // A board without a trigger counts as one with no trigger terminals.
            EXPECT_EQ(trigger ? trigger->terminals.size() : 0, kind.triggerTerminals);
            EXPECT_EQ(timing.frontEnd->intervals->codes.size(), kind.ranges);
            EXPECT_EQ(timing.frontEnd->current != nullptr, kind.measuresCurrent);
            // The same number as the range codes above: a range added to the front end needs its
            // calibration entry as well.
            EXPECT_EQ(record->calibration->ranges->inputs.size(), kind.ranges);
            ++count;
        }
    }
    EXPECT_EQ(count, getCapabilityRecordCount());
}

TEST(Records, haveTheOutputsOfTheirBoard)
{
    const struct {
        const char* names;
        u32 channels;
        // The calibrated ranges go with the references, not with the channels: Q321 has four
        // channels but two of each. External references grow with the channels, from one on Q318
        // with two channels to two on Q321 with four.
        std::size_t references, externalReferences, offsets, calibrated;
    } kinds[] = {
        {"Q301", 2, 1, 0, 1, 1},
        {"Q307, Q307 (37-pin), Q309, Q312, Q313, Q315, Q316, UDMAR, UDMAR68", 2, 1, 0, 1, 1},
        {"Q310, Q311, Q314", 4, 1, 0, 1, 1},
        {"Q318, Q318 (37-pin), Q320", 2, 2, 1, 1, 2},
        {"Q321", 4, 2, 2, 1, 2},
        {"Q323, Q323 (37-pin)", 2, 4, 3, 2, 4},
        {"Q325", 4, 4, 6, 2, 4},
    };
    std::size_t count = 0;
    for (const auto& kind : kinds) {
        for (const tDeviceCapabilityRecord* record : boards(kind.names)) {
            SCOPED_TRACE(record->modelName);
            // An assertion, because the next lines go through this pointer.
            ASSERT_TRUE(record->ao);
            EXPECT_EQ(record->ao->channelCount, kind.channels);
            EXPECT_EQ(record->ao->references.size(), kind.references);
            EXPECT_EQ(record->ao->externalReferences.size(), kind.externalReferences);
            EXPECT_EQ(record->ao->offsets.size(), kind.offsets);
            EXPECT_EQ(record->calibration->ranges->outputs.size(), kind.calibrated);
            ++count;
        }
    }
    // The boards without analog outputs have no values to compare, but they add to the same count
    // so that the total still covers the whole table.
    for (const tDeviceCapabilityRecord* record : boards("Q306, Q308, Q317, Q319, Q322, Q324")) {
        EXPECT_FALSE(record->ao || record->extra->ao) << record->modelName;
        ++count;
    }
    EXPECT_EQ(count, getCapabilityRecordCount());
}

TEST(Records, haveTheDigitalLinesOfTheirBoard)
{
    const struct {
        const char* names;
        // The sample width follows the first port: 32 lines give 4, while 8 lines and 2 lines both
        // give 1. Boards whose first port has 6 lines have no correlated digital part, and width
        // and rate are then 0.
        u32 digitalKind, firstPort, secondPort, sampleWidth;
        double rate;
        u32 pfiFilters, klavFilters;
    } kinds[] = {
        {"Q301", 0, 6, 4, 0, 0, 6, 0},
        {"Q311, Q314", 2, 6, 4, 0, 0, 6, 8},
        {"Q312, Q313, Q315, Q316", 3, 6, 4, 0, 0, 6, 8},
        {"Q306, Q307, Q309, UDMAR68", 1, 8, 8, 1, 1e6, 16, 8},
        {"Q307 (37-pin), UDMAR", 1, 2, 8, 1, 1e6, 16, 8},
        {"Q308, Q310", 1, 32, 8, 4, 1e6, 16, 8},
        {"Q317, Q318, Q320, Q322, Q323", 1, 8, 8, 1, 1e7, 16, 8},
        {"Q318 (37-pin), Q323 (37-pin)", 1, 2, 8, 1, 1e7, 16, 8},
        {"Q319, Q321, Q324, Q325", 1, 32, 8, 4, 1e7, 16, 8},
    };
    std::size_t count = 0;
    for (const auto& kind : kinds) {
        for (const tDeviceCapabilityRecord* record : boards(kind.names)) {
            SCOPED_TRACE(record->modelName);
            const tCorrelatedDigitalCaps* correlated = record->correlatedDigital;
            EXPECT_EQ(record->digital->digitalKind, kind.digitalKind);
            EXPECT_EQ(record->digital->ports[0].lineCount, kind.firstPort);
            EXPECT_EQ(record->digital->ports[1].lineCount, kind.secondPort);
            EXPECT_EQ(correlated ? correlated->sampleWidth : 0, kind.sampleWidth);
            EXPECT_EQ(correlated ? correlated->maximumInputRate : 0, kind.rate);
            EXPECT_EQ(record->lineGroups.front().pfiLineCount, kind.pfiFilters);
            EXPECT_EQ(record->lineGroups.front().klavLineCount, kind.klavFilters);
            // The memory map needs no column of its own, as it depends on whether the board has
            // correlated digital lines.
            EXPECT_EQ(record->eeprom->contentMap, correlated ? kPelraCalContentMap : kZevra10DIOContentMap);
            ++count;
        }
    }
    EXPECT_EQ(count, getCapabilityRecordCount());
}

TEST(Records, listTheChannelsOfTheirBoard)
{
    // Where a row names the bus, the two versions of a board differ: PCI-Q306 has two special
    // channels and tKLAVRoutableRegistrar, PXI-Q306 has three and tPXIRoutableRegistrar.
    const struct {
        const char* names;
        // Digital channels count whole ports as well as lines: 32 + 8 + 8 lines and 3 ports make
        // 51, 6 + 4 lines and 2 ports make 12. Internal channels grow by one per output, from 12
        // without outputs to 16 with four; Q301, with 11, is the exception.
        std::size_t inputs, internal, special, outputs, digital;
        u32 connectorVariant;
        const char* registrar;
    } kinds[] = {
        {"Q301", 16, 11, 0, 2, 12, 3, "tNoKLAV37PinRoutableRegistrar"},
        {"PCI-Q306, PCI-Q317, PCI-Q322", 16, 12, 2, 0, 27, 0, "tKLAVRoutableRegistrar"},
        {"PCI-Q307, PCI-Q318, PCI-Q323, UDMAR68, PCIe-Q318", 16, 14, 2, 2, 27, 0, "tKLAVRoutableRegistrar"},
        {"Q307 (37-pin), UDMAR", 16, 14, 2, 2, 12, 3, "tKLAVRoutableRegistrar"},
        {"PCI-Q308, PCI-Q319, PCI-Q324", 32, 12, 2, 0, 51, 0, "tKLAVRoutableRegistrar"},
        {"PCI-Q309, PCI-Q320", 80, 14, 2, 2, 27, 1, "tKLAVRoutableRegistrar"},
        {"PCI-Q310, PCI-Q321, PCI-Q325, PCIe-Q321", 32, 16, 2, 4, 51, 0, "tKLAVRoutableRegistrar"},
        {"PCI-Q311", 8, 16, 2, 4, 12, 2, "tKLAV37PinRoutableRegistrar"},
        {"PCI-Q312, PCI-Q313", 16, 14, 2, 2, 12, 3, "tKLAV37PinRoutableRegistrar"},
        {"PCI-Q314", 4, 16, 2, 4, 12, 2, "tKLAV37PinRoutableRegistrar"},
        {"PCI-Q315, PCI-Q316", 8, 14, 2, 2, 12, 0, "tKLAV37PinRoutableRegistrar"},
        {"Q318 (37-pin), Q323 (37-pin)", 16, 14, 2, 2, 12, 0, "tKLAVRoutableRegistrar"},
        {"PXI-Q306, PXI-Q317, PXI-Q322", 16, 12, 3, 0, 27, 0, "tPXIRoutableRegistrar"},
        {"PXI-Q307, PXI-Q318, PXI-Q323, PXIe-Q318", 16, 14, 3, 2, 27, 0, "tPXIRoutableRegistrar"},
        {"PXI-Q308, PXI-Q319, PXI-Q324", 32, 12, 3, 0, 51, 0, "tPXIRoutableRegistrar"},
        {"PXI-Q309, PXI-Q320", 80, 14, 3, 2, 27, 1, "tPXIRoutableRegistrar"},
        {"PXI-Q310, PXI-Q321, PXI-Q325, PXIe-Q321", 32, 16, 3, 4, 51, 0, "tPXIRoutableRegistrar"},
        {"PXI-Q311", 8, 16, 2, 4, 12, 2, "tPXI37PinRoutableRegistrar"},
        {"PXI-Q312, PXI-Q313", 16, 14, 2, 2, 12, 3, "tPXI37PinRoutableRegistrar"},
        {"PXI-Q314", 4, 16, 2, 4, 12, 2, "tPXI37PinRoutableRegistrar"},
        {"PXI-Q315, PXI-Q316", 8, 14, 2, 2, 12, 0, "tPXI37PinRoutableRegistrar"},
    };
    std::size_t count = 0;
    for (const auto& kind : kinds) {
        for (const tDeviceCapabilityRecord* record : boards(kind.names)) {
            SCOPED_TRACE(record->modelName);
            const tTerminalCaps& terminals = *record->terminals;
            EXPECT_EQ(terminals.aiChannels.size(), kind.inputs);
            EXPECT_EQ(terminals.internalChannels.size(), kind.internal);
            EXPECT_EQ(terminals.specialChannels.size(), kind.special);
            EXPECT_EQ(terminals.aoChannels.size(), kind.outputs);
            EXPECT_EQ(terminals.digitalChannels.size(), kind.digital);
            EXPECT_EQ(terminals.counters.size(), 3u);
            // There is one pin entry for each analog input, hence the same expected number.
            EXPECT_EQ(terminals.pins.size(), kind.inputs);
            EXPECT_EQ(terminals.connectorVariant, kind.connectorVariant);
            // Joining into a std::string makes this a comparison of text and not of pointers, and
            // adds the namespace that the rows leave out.
            EXPECT_EQ(terminals.registrarClass, std::string("nQVUJR100::") + kind.registrar);
            ++count;
        }
    }
    EXPECT_EQ(count, getCapabilityRecordCount());
}

TEST(Records, nameTheirLines)
{
    // Gives the name, the subdevice and line, and the shared terminal, with a dash where there is
    // none, since a string cannot be made from a null pointer.
    const auto describe = [](u32 productID, std::size_t index) {
        const tDigitalChannelCaps& channel = find(productID).terminals->digitalChannels[index];
        return std::string(channel.name.begin(), channel.name.end()) + " " +
               std::to_string(channel.subdevice) + "." + std::to_string(channel.line) + " " +
               (channel.sharedTerminal ? channel.sharedTerminal : "-");
    };
    EXPECT_EQ(describe(0x70AA, 32), "port0/line31 0.31 -"); // 32 lines, then two ports of 8
    EXPECT_EQ(describe(0x70AA, 33), "port1 1.0 -");
    EXPECT_EQ(describe(0x70AA, 34), "port1/line0 1.0 PFI0");
    EXPECT_EQ(describe(0x70AA, 50), "port2/line7 1.15 PFI15");
    EXPECT_EQ(describe(0x7171, 11), "port1/line3 1.3 PFI9"); // outputs behind six inputs
}

// The published limits: +-10 V and the output ranges of the 16-bit boards.
TEST(Records, haveCalibrationLimits)
{
    const auto expectLimits = [](const tCalLimits& limits, double upper, double nominal, double lower) {
        EXPECT_DOUBLE_EQ(limits.upper, upper);
        EXPECT_DOUBLE_EQ(limits.nominal, nominal);
        EXPECT_DOUBLE_EQ(limits.lower, lower);
    };
    const tCalRanges* ranges = find(0x70AF).calibration->ranges;
    // A local object serves as the key, so findByRange has to compare values and not addresses.
    const tScaledRange tenVolts{{-10000, -3, kVolts}, {10000, -3, kVolts}};
    tStatus2 status;
    const tAICalRange* input = tCalRanges::findByRange(ranges, &tenVolts, status);
    ASSERT_TRUE(input);
    expectLimits(input->limits.offset, 0.415, 0.0, -0.415);
    expectLimits(input->limits.gain, 0.0004578, 0.0003082, 0.0001526);

    const tCalRanges* fineRanges = find(0x70BD).calibration->ranges;
    // These limits are on another scale than those of the board above, 1000 against 0.415 for the
    // offset, so the two sets cannot be exchanged.
    expectLimits(tCalRanges::findById(fineRanges, 0, status)->limits.offset, 1000, 0, -1000);
    expectLimits(tCalRanges::findById(fineRanges, 0, status)->limits.gain, 4915.2, 3244.4, 1638.4);
    expectLimits(tCalRanges::findById(fineRanges, 6, status)->limits.gain, 49152, 32443.6, 16384);
    // An unknown ID gives null and leaves the status at 0, so a caller has to test the pointer. A
    // missing table, below, is an error.
    EXPECT_EQ(tCalRanges::findById(fineRanges, 7, status), nullptr);
    EXPECT_EQ(status.code, 0);

    EXPECT_EQ(tCalRanges::findByRange(nullptr, &tenVolts, status), nullptr);
    EXPECT_EQ(status.code, -50004);
    EXPECT_EQ(status.getLine(), 30u);
}

TEST(CounterDevices, areFoundByProductID)
{
    const struct {
        u32 productID;
        const char* name;
    } cases[] = {{0x70AF, "Dravik"}, {0x7171, "PCI-Q301"}, {0x7192, "DravikHarloIsolated37Pin"}};
    for (const auto& [productID, name] : cases) {
        i32 status = 0;
        EXPECT_STREQ(findCounterDeviceDescriptor(productID, status)->productName, name);
    }
    i32 status = 0;
    EXPECT_EQ(findCounterDeviceDescriptor(0, status), nullptr);
    EXPECT_EQ(status, -223747);
    // As with the capability records, an error that is already there survives the lookup.
    status = -50003;
    EXPECT_EQ(findCounterDeviceDescriptor(0x2C60, status), nullptr);
    EXPECT_EQ(status, -50003);
}
}
