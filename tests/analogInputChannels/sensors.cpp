// Sensor inputs of related boards: excitation, bridges and the names of their terminals.
#include "source/qvtarvrlp/tAIFrontEndCaps.h"
#include "tests/analogInputChannels/tDigitizerBench.h"
#include "tests/support/tOwnRecord.h"

namespace {
using namespace nQVBEVA100;

// A board of the table with sensor inputs added.
struct tSensorBoard : tOwnRecord {
    explicit tSensorBoard(u32 productID = 0x70B8) : tOwnRecord(productID)
    {
        // There is no task behind these attributes, hence the null pointer.
        attributes.initialize(nullptr, tAIChannelExpertAttributeHash, status);
    }
    // Holds the address of this object's own record. A copy of the struct would go on pointing to
    // the first one's.
    const tAIChannelSite site{.board = &board};
    tTARVAttributeMap attributes;
    tStatus2 status;
};

TEST(SensorInputs, AreFedWithWhatTheBoardHas)
{
    // A fixed value is a number with a power of ten: 2500 with -3 is 2.5 V. The entries with the
    // tags 2 and 3 carry no value, and allow what the user supplies and no excitation at all.
    static constexpr tTaggedValue k2V5{1, {2500, -3, kVolts}}, k10V{1, {10, 0, kVolts}}, kByUser{2, {}},
        kNothing{3, {}};
    static constexpr const tTaggedValue *kBoth[] = {&k2V5, &k10V}, *kOne[] = {&k10V},
                                        *kAll[] = {&k2V5, &k10V, &kByUser, &kNothing};
    // Marks a row in which the user sets no value; a negative wish does not occur otherwise.
    constexpr double kAsItIs = -1;
    struct tCase {
        std::span<const tTaggedValue* const> candidates;
        i32 source;
        double wish;
        i32 code;
        u32 line;
        double value;
    };
    // Internal sources give the nearest value that is not above the wish, so 5.0 gets 2.5. A tiny
    // shortfall is forgiven: 9.9999999995 still gets 10.0. Wishes below the lowest or above the
    // highest value are refused. An external source passes the wish on unchanged, and no source
    // gives 0 whatever the wish.
    const tCase cases[] = {
        {kBoth, kInternal, 5.0, 0, 0, 2.5},
        {kBoth, kInternal, 9.9999999995, 0, 0, 10.0},
        {kBoth, kInternal, 1.0, -200077, 505, 0},
        {kBoth, kInternal, 12.0, -200077, 505, 0},
        {kBoth, kExternal, 5.0, -200077, 434, 0},
        {kOne, kInternal, kAsItIs, 0, 0, 10.0},
        {kAll, kInternal, 0.0, 0, 0, 0.0},
        {kAll, kExternal, 4.0, 0, 0, 4.0},
        {kAll, kNone, 4.0, 0, 0, 0.0},
        {{}, kInternal, 4.0, -200077, 474, 0},
    };
    for (const tCase& row : cases) {
        SCOPED_TRACE(row.wish);
        tSensorBoard board;
        // The board keeps a pointer to these capabilities, so they must live until verify() is
        // done. Both last for one pass of the loop.
        const tExcitationCaps caps{.candidates = row.candidates,
                                   .differsByChannel = 0,
                                   .rules = {},
                                   .maximumVoltage = {},
                                   .maximumCurrent = {}};
        board.frontEnd.excitation = &caps;
        tAIExcitationSubExpert excitation;
        excitation.initialize(board.site, board.attributes, board.status);
        excitation.quantity.setDefaultValue(kVoltage, board.status);
        excitation.source.setDefaultValue(row.source, board.status);
        excitation.value.setDefaultValue(0.0, board.status);
        excitation.actualValue.setDefaultValue(0.0, board.status);
        excitation.attribute6140.setDefaultValue(0, board.status);
        // A default of 0.0 and a 0.0 set by the user are different things. The first leaves the
        // choice to the board, which takes 10.0 from its only candidate; the second is a wish for
        // 0.
        if (row.wish != kAsItIs) excitation.value.setValue(nQVJUV200::kSetByUser, row.wish, board.status);
        excitation.verify({.kind = kBridgeMeasurement, .channel = &board.terminals.aiChannels[0]},
                          board.status);
        EXPECT_EQ(board.status.code, row.code);
        // Three different checks answer with the same code, so only the position tells which one
        // refused. It moves with edits to the expert's source.
        EXPECT_EQ(board.status.getLine(), row.line);
        if (row.code == 0) {
            EXPECT_EQ(excitation.getFactors().actual, row.value);
        }
    }
}

TEST(SensorInputs, OfBridgesAreGroundedOrExternal)
{
    static constexpr char16_t kGround[] = u"_aignd_vs_aignd", kOutside[] = u"_external_channel";
    constexpr const char16_t* kNotSet = nullptr;
    struct tCase {
        i32 coupling;
        const char16_t* terminal;
        i32 code;
        u32 isGrounded;
    };
    // Either attribute is enough to decide, and the other one follows. If the user sets both they
    // must agree, or the answer is -201125. A terminal that is neither of the two known names is
    // refused with a code of its own.
    constexpr tCase kCases[] = {
        {0, kNotSet, 0, 0},
        {kCouplingGround, kNotSet, 0, 1},
        {0, kGround, 0, 1},
        {0, kOutside, 0, 0},
        {0, u"elsewhere", -50003, 0},
        {kCouplingGround, kGround, 0, 1},
        {kCouplingGround, kOutside, -201125, 0},
        {kCouplingDC, kGround, -201125, 0},
    };
    for (const tCase& row : kCases) {
        SCOPED_TRACE(row.coupling);
        tSensorBoard board;
        static constexpr tAIBridgeCaps kBridge{0, 0, -0.1, 0.1};
        board.frontEnd.bridge = &kBridge;
        tAIBridgeSubExpert bridge;
        bridge.initialize(board.site, board.attributes, board.status);
        tTextAttribute terminal{kTerminalName};
        tAttributeEnum<tCoupling> coupling{100};
        terminal.setDefaultValue(u"", board.status);
        // A default does not count as the user's word: DC stands here in the row with the ground
        // terminal alone, which passes, while DC set by the user is refused with that terminal.
        coupling.setDefaultValue(kCouplingDC, board.status);
        if (row.terminal) terminal.setValue(nQVJUV200::kSetByUser, row.terminal, board.status);
        if (row.coupling) coupling.setValue(nQVJUV200::kSetByUser, row.coupling, board.status);
        const auto words = bridge.computeBridgeWords(terminal, coupling, board.status);
        EXPECT_EQ(board.status.code, row.code);
        if (row.code) continue;
        EXPECT_EQ(words.isGrounded, row.isGrounded);
        board.status.clear();
        // Computing the words also fills in what was left open. The first row sets nothing, and
        // ends with the external terminal and DC.
        EXPECT_EQ(terminal.getCoercedValue(board.status), row.isGrounded ? kGround : kOutside);
        EXPECT_EQ(coupling.getCoercedValue(board.status), row.isGrounded ? kCouplingGround : kCouplingDC);
    }
}

TEST(ChannelTerminals, HaveTheNamesOfTheConnector)
{
    tDigitizerBench bench(0x70B8);
    tAIChannelExpert *const pair = bench.add(u"ai3"), *const single = bench.add(u"ai4");
    EXPECT_EQ(bench.set(single, kAITerminalConfiguration, kReferenced), 0);
    // The expected pin comes from the board's own record instead of a fixed number. The result of
    // the search is used unchecked, so ask only for inputs that the connector has.
    const auto pinOf = [&](u32 input) {
        const std::string digits = std::to_string(findConnectorPin(bench.record.terminals->pins, input)->pin);
        return tWString(std::u16string(digits.begin(), digits.end()));
    };
    EXPECT_EQ(bench.get<tWString>(pair, kPositiveTerminal), pinOf(3));
    // ai3 is a pair by default, and its negative side is input 3 + 8 = 11.
    EXPECT_EQ(bench.get<tWString>(pair, kNegativeTerminal), pinOf(11));
    // A referenced input has no partner, so its negative side is a ground pin.
    EXPECT_EQ(bench.get<tWString>(single, kNegativeTerminal), u"AIGND/4");
    EXPECT_EQ(bench.get<tWString>(single, kConnector), u"Connector 0");
    EXPECT_EQ(single->queryChannelAttributePtr(kPositiveExcitationTerminal, bench.status),
              nullptr); // of sensor boards
}
}
