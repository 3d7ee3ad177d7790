/*
 * Asks tAttributeReflector for attributes by number and compares the answers, turned into text,
 * with what is expected of several boards. A test first calls initialize, which finds the
 * capability record of a product ID and hands it to the reflector, and then ask, which folds value
 * and status code into one string. The later tests add a simulated hardware configuration: the
 * fixture puts a device into the store and a supplier registered by name describes its port and
 * lines. The store outlives a single test, so the fixture has to undo its changes. The last test
 * lets allocations fail during a query.
 */
#include "platform/holq/IholqObjectEZPtr.h"
#include "platform/qvfuxp/tDigDeviceCapabilities.h"
#include "platform/qvvoskp/brokerObjects.h"
#include "source/qvtarvr/tAttributeReflector.h"
#include "tests/support/allocationFailure.h"
#include "tests/support/tOwnRecord.h"

#include <gtest/gtest.h>

#include <sstream>

namespace {
using nQVBIM100::iValue, nQVBIM100::tValue, nQVUJR100::tAttributeReflector;

// Identifies the board in each test. The fixture gives its device the same GUID, which ties the
// reflector to that entry of the store.
constexpr tGUID kDevice{{1, 2, 3, 4}};

// Also takes the i32 elements, which convert to double without loss. Both overloads have to stand
// above printList: for plain number types the template finds just what is declared before it.
void print(std::ostream& text, double number)
{
    // The stream keeps its default of six significant digits, so 2000000 / 3 would appear as
    // 666667 and ten million as 1e+07. Expected texts have to be written in that form.
    text << number;
}
void print(std::ostream& text, const tWString& name)
{
    // Cuts each UTF-16 unit down to one char, which is right for ASCII names and nothing else.
    text << std::string(name.str().begin(), name.str().end());
}
// Prints the value if it is a list of T, and otherwise returns false with the text untouched, so
// that the caller can try the next element type.
template <class T> bool printList(std::ostream& text, const iValue& value)
{
    const auto* list = dynamic_cast<const tValue<std::vector<T>>*>(&value);
    if (!list) return false;
    // Doubles as the opening bracket: the first element is preceded by "[", later ones by a blank,
    // as in "[5 1 0.2]".
    const char* separator = "[";
    for (const T& element : list->get()) {
        print(text << separator, element);
        separator = " ";
    }
    // For an empty list the loop has written nothing, not even the opening bracket, so both
    // brackets come from here.
    text << (list->get().empty() ? "[]" : "]");
    return true;
}

// The answer of a board as text: a number, a list, or "none" when the board does not have the attribute.
std::string ask(tAttributeReflector& reflector, i32 id, const tWString& channel)
{
    nQVBIM100::tValuePtr value;
    tStatus2 status;
    reflector.getAttribute(id, channel, value, status);
    std::ostringstream text;
    // -200197 is the regular answer for an attribute or channel that the board lacks. Other codes
    // stay visible as "error" and the number, so that a real failure cannot pass for "none".
    if (status.code == -200197) return "none";
    if (status.code) return "error " + std::to_string(status.code);
    // Success without a value gets a word of its own; the lines below dereference the pointer.
    if (!value.get()) return "nothing";
    // Lists come first, one element type after the other. What is none of these lists is converted
    // to a double, so integers and flags appear as numbers too: true as "1".
    if (!printList<i32>(text, *value.get()) && !printList<double>(text, *value.get()) &&
        !printList<tWString>(text, *value.get()))
        text << tValue<double>(*value.get(), status).get();
    return text.str();
}

void initialize(tAttributeReflector& reflector, u32 productID)
{
    tStatus2 status;
    // The lookup of the record is an argument and therefore done before the reflector starts. It
    // writes its error into the same status, so one check covers both steps.
    reflector.initialize("", kDevice, findCapabilityRecord(productID, status.code), status);
    EXPECT_EQ(status.code, 0);
}

// One row per attribute and channel, one column per board. A further board needs an entry in
// kProducts, a larger answers and reflectors array and higher limits in both loops.
TEST(Attributes, areThoseOfTheBoard)
{
    constexpr u32 kProducts[] = {0x7171, 0x70AF, 0x727A, 0x71BE};
    // Not to be used in the first column, where there is no board before. A row with too few
    // columns acts as if it ended in this value, since missing pointers are null.
    const char* const all = nullptr; // the same answer as the board before
    const struct {
        i32 id;
        // Empty for questions about the whole device. Some rows write the name in capitals, as
        // "AI3", because the case of the letters must not matter.
        const char16_t* channel;
        const char* answers[4];
    } attributes[] = {
        // clang-format off
        //              PCI-Q301             PCI-Q307                     PXI-Q312                     PCI-Q323 (37-pin)
        { 9020, u"",    {"3",                "6",                         "4",                         "6"}},
        {10628, u"",    {"0",                "0",                         "0",                         "1"}},
        {10629, u"",    {"1",                all,                         all,                         all}},
        {10740, u"",    {"none",             all,                         all,                         all}},
        {10741, u"",    {"1",                all,                         all,                         all}},
        {10742, u"",    {"1e+07",            all,                         all,                         all}},
        {10739, u"",    {"0",                all,                         all,                         all}},
        {10743, u"",    {"0",                all,                         all,                         all}},
        // analog input
        { 9016, u"",    {"[1000]",           all,                         all,                         all}},
        { 9017, u"",    {"8190",             "8190",                      "8190",                      "8188"}},
        { 9018, u"",    {"1",                all,                         all,                         all}},
        { 9019, u"",    {"[]",               all,                         all,                         all}},
        { 9021, u"",    {"200000",           "250000",                    "250000",                    "666667"}},
        { 9022, u"ai0", {"[5 1 0.2]",        "[10 5 1 0.2]",              "[10 5 1 0.2]",              "[10 5 2 1 0.5 0.2 0.1]"}},
        { 9023, u"AI3", {"[-5 -1 -0.2]",     "[-10 -5 -1 -0.2]",          "[-10 -5 -1 -0.2]",          "[-10 -5 -2 -1 -0.5 -0.2 -0.1]"}},
        { 9022, u"ai99",{"none",             all,                         all,                         all}},
        { 9025, u"",    {"16",               "16",                        "16",                        "18"}},
        { 9026, u"ai7", {"[10083 10078 10106]", all,                      all,                         all}},
        { 9026, u"ai8", {"[10083 10078]",    all,                         all,                         all}},
        { 9038, u"",    {"500",              all,                         all,                         all}},
        { 9043, u"",    {"[10054 10204 10264]", all,                      all,                         all}},
        { 9047, u"",    {"4095",             all,                         all,                         all}},
        {10630, u"",    {"[12489 12490 12491]", all,                      all,                         all}},
        {10636, u"",    {"200000",           "250000",                    "250000",                    "666667"}},
        {10637, u"",    {"33333.3",          "250000",                    "250000",                    "500000"}},
        {10638, u"",    {"0.00465661",       all,                         all,                         all}},
        {10639, u"",    {"0",                all,                         all,                         all}},
        {10640, u"",    {"[-0.2 0.2 -1 1 -5 5]", "[-0.2 0.2 -1 1 -5 5 -10 10]", all,
                                                         "[-0.1 0.1 -0.2 0.2 -0.5 0.5 -1 1 -2 2 -5 5 -10 10]"}},
        {10641, u"",    {"[]",               all,                         all,                         all}},
        {10644, u"",    {"[10050]",          all,                         all,                         all}},
        {10645, u"",    {"none",             "none",                      "none",                      "[40000]"}},
        {10697, u"",    {"none",             all,                         all,                         all}},
        {10699, u"",    {"none",             all,                         all,                         all}},
        {10773, u"",    {"none",             all,                         all,                         all}},
        {10774, u"",    {"[]",               all,                         all,                         all}},
        {12240, u"",    {"none",             all,                         all,                         all}},
        {12248, u"",    {"none",             all,                         all,                         all}},
        {12252, u"",    {"[10178 10123 12522]", all,                      all,                         all}},
        // analog output
        { 9027, u"",    {"0",                "8191",                      "8191",                      "8191"}},
        { 9028, u"",    {"[10390]",          "[10390 10388]",             all,                         all}},
        { 9030, u"",    {"16",               all,                         all,                         all}},
        { 9031, u"",    {"[0]",              "[0]",                       "[0]",                       "[0 5]"}},
        { 9032, u"",    {"[5]",              "[10]",                      "[10]",                      "[1 2 5 10]"}},
        { 9039, u"",    {"900",              all,                         all,                         all}},
        { 9044, u"",    {"[10264]",          "[10264 10204 10054]",       all,                         all}},
        { 9045, u"",    {"5",                "10",                        "10",                        "10"}},
        { 9046, u"",    {"-5",               "-10",                       "-10",                       "-10"}},
        {10631, u"",    {"[12491 12489]",    all,                         all,                         all}},
        {10646, u"",    {"0",                "1",                         "1",                         "1"}},
        {10648, u"",    {"none",             "0.00465661",                all,                         all}},
        {10651, u"",    {"[-5 5]",           "[-10 10]",                  "[-10 10]",                  "[-1 1 -2 2 -5 5 -10 10]"}},
        {10652, u"",    {"none",             all,                         all,                         all}},
        {10659, u"ao1", {"[10083]",          all,                         all,                         all}},
        {10659, u"ao2", {"none",             all,                         all,                         all}},
        {12253, u"",    {"none",             "[10178 10123 12522]",       all,                         all}},
        // digital lines and counters
        { 9033, u"",    {"0",                "1",                         "0",                         "1"}},
        { 9034, u"",    {"0",                "1",                         "0",                         "1"}},
        { 9040, u"",    {"900",              all,                         all,                         all}},
        { 9041, u"",    {"900",              all,                         all,                         all}},
        { 9050, u"",    {"0",                all,                         all,                         all}},
        {10649, u"",    {"none",             "1e+06",                     "none",                      "1e+07"}},
        {10650, u"",    {"none",             "1e+06",                     "none",                      "1e+07"}},
        {10661, u"port0/line1", {"0",        "1",                         "0",                         "1"}},
        {10662, u"port0", {"0",              "1",                         "0",                         "1"}},
        {10664, u"port0", {"0",              "1",                         "0",                         "1"}},
        {10664, u"port1", {"0",              "0",                         "0",                         "0"}},
        {12256, u"port0", {"none",           "[10178 10123 12522]",       "none",                      "[10178 10123 12522]"}},
        {12257, u"port0", {"none",           "[10178 10123 12522]",       "none",                      "[10178 10123 12522]"}},
        {12257, u"port7", {"none",           all,                         all,                         all}},
        {12362, u"",    {"0",                all,                         all,                         all}},
        {12363, u"",    {"0",                all,                         all,                         all}},
        { 9042, u"",    {"900",              all,                         all,                         all}},
        { 9035, u"",    {"none",             all,                         all,                         all}},
        {    1, u"",    {"none",             all,                         all,                         all}},
        // clang-format on
    };
    // All four are alive together and are asked in turn, so an answer that leaked from one board
    // to another would show up.
    tAttributeReflector reflectors[4];
    for (u32 board = 0; board < 4; ++board) initialize(reflectors[board], kProducts[board]);
    for (const auto& [id, channel, answers] : attributes) {
        // Starts anew with each row; a row never inherits from the one above.
        const char* expected = nullptr;
        for (u32 board = 0; board < 4; ++board) {
            // Carries the last written answer on. In row 9028 the texts are "[10390]" and "[10390
            // 10388]", followed by two nulls: boards 1, 2 and 3 all have to answer "[10390
            // 10388]".
            if (answers[board]) expected = answers[board];
            EXPECT_EQ(ask(reflectors[board], id, channel), expected) << id << " of board " << board;
        }
    }
}

// Boards that differ from the four in the table by what they lack or by their units. The expected
// answers show that a missing function gives "none", not an empty list or zero.
TEST(Attributes, ofOtherBoards)
{
    tAttributeReflector currentBoard, fastBoard, inputBoard;
    initialize(currentBoard, 0x720B);
    EXPECT_EQ(ask(currentBoard, 10640, u""), "none"); // no voltage inputs
    // The boards of the table have the attribute as well, but answer it with an empty list.
    EXPECT_EQ(ask(currentBoard, 10641, u""), "[-0.02 0.02]");
    EXPECT_EQ(ask(currentBoard, 10652, u""), "[0 0.02]");
    EXPECT_EQ(ask(currentBoard, 9045, u""), "0.02");
    initialize(fastBoard, 0x70B8);
    // The quotient is 2857142.857..., which the six digits of the stream turn into 2.85714e+06.
    EXPECT_EQ(ask(fastBoard, 10647, u""), "2.85714e+06"); // 20 MHz / 7
    initialize(inputBoard, 0x70B0);
    EXPECT_EQ(ask(inputBoard, 9030, u""), "none"); // no outputs at all
}

// Runs twice, with a range table that has no codes and with no table at all. Both have to give the
// same result, and the missing table must not be dereferenced.
TEST(Attributes, needTheRangesOfTheFrontEnd)
{
    tOwnRecord record(0x70AF);
    // A copy, so that emptying the codes leaves the original table as it is. It is declared
    // outside the loop because the record keeps a pointer to it.
    tIntervalConstraintCaps none = *record.frontEnd.intervals;
    none.codes = {};
    for (const tIntervalConstraintCaps* intervals :
         std::initializer_list<tIntervalConstraintCaps*>{&none, nullptr}) {
        // Before initialize, so that the reflector is given the changed record from the start.
        record.frontEnd.intervals = intervals;
        tAttributeReflector reflector;
        tStatus2 status;
        reflector.initialize("", kDevice, &record.board, status);
        // The ranges of a single channel are then an empty list and no error, while the question
        // about the whole device below fails.
        EXPECT_EQ(ask(reflector, 9022, u"ai0"), "[]");
        nQVBIM100::tValuePtr value;
        reflector.getAttribute(10640, u"", value, status);
        EXPECT_EQ(status.code, -50002);
        // The line stored with the error is part of the expectation, so this number has to follow
        // when the reported line changes.
        EXPECT_EQ(status.getLine(), 1484u);
    }
}

// Two preconditions of getAttribute. Without a record it answers as if the attribute did not
// exist; with a status that already holds an error it changes neither the code nor the value.
TEST(Attributes, needARecordAndACleanStatus)
{
    tAttributeReflector reflector;
    EXPECT_EQ(ask(reflector, 9020, u""), "none");
    initialize(reflector, 0x70AF);
    nQVBIM100::tValuePtr value;
    tStatus2 status;
    // Set after initialize, which needs a clean status itself. The attribute is one that this
    // board does have, so the error alone is the reason for the missing value.
    status.code = -50300;
    reflector.getAttribute(9020, u"", value, status);
    EXPECT_EQ(status.code, -50300);
    EXPECT_FALSE(value.get());
}

// ------------------------------------------------------------------------ with the hardware configuration

// Describes one port of eight lines, as the module does for a PCI-Q307. Where the module registers its own
// class of this name, that one answers.
class tPortSupplier final : public nQVSOLVCF100::iPhysicalChannelSupplier {
public:
    QV_OBJECT(tPortSupplier, nQVSOLVCF100::iPhysicalChannelSupplier)
    void supplyPhysicalChannels(const tGUID& device, std::vector<nQVSOLVCF100::tPhysicalChannelInfo>& list,
                                nQVSOLVCF100::tSOLVConfiguration&, tStatus2& status) override
    {
        const std::vector<i32> usages{1200010420, 1300010421};
        // Collected in the loop because the port, which comes last, lists its lines by name.
        std::vector<tWString> names;
        for (u32 line = 0; line < 8; ++line) {
            names.emplace_back(u"port0/line" + std::u16string(1, static_cast<char16_t>(u'0' + line)));
            // The reference is valid until the next emplace_back, which may move the elements;
            // each entry is therefore completed before the next is added.
            nQVSOLVCF100::tPhysicalChannelInfo& info = list.emplace_back();
            info.device = device;
            info.lineWords[0] = 1;
            info.lineWords[2] = line;
            info.setName(names.back(), status);
            info.setUsageTypes(usages, status);
        }
        nQVSOLVCF100::tPhysicalChannelInfo& port = list.emplace_back();
        port.device = device;
        port.setName(u"port0", status);
        port.setUsageTypes(usages, status);
        // Ties the port to its lines: "port0" expands to the eight names from "port0/line0" to
        // "port0/line7".
        port.setExpansionList(names, status);
    }
};
// Registers the class under a name that differs from its C++ type. It is a global object, so the
// registration is in place before the first test starts.
const nQVDOSK100::tRegisteredClass<tPortSupplier> kPortSupplier{"nQVUJX100::tTARVPhysicalChannelSupplier"};

// A store with one device for the tests that need the hardware configuration. The product ID is
// the one that these tests also pass to initialize, so record and device fit together.
class Configuration : public testing::Test {
protected:
    Configuration()
    {
        const auto device = std::make_shared<tHolqObject>();
        device->guid = kDevice;
        device->numbers[kHolqProductID] = 0x70AF;
        // Replaces the list of members, so exactly one device is there whatever was in it before.
        store->lists[kHolqMembers] = {device};
        nSimulation::setDeviceName(kDevice, u"Dev1");
    }
    ~Configuration() override
    {
        // The store is not the fixture's own: a device, an error or a name left behind would reach
        // the tests that follow, also those without this fixture.
        store->lists.clear();
        store->failure = 0;
        nSimulation::setDeviceName(kDevice, u"");
    }
    // Initialized before the body of the constructor runs, which already uses it.
    const std::shared_ptr<tHolqObject> store = nSimulation::getHolqStore();
};

// The count belongs to ports. A single line is a valid channel but has no lines to count, so it
// answers "none" just like a port that does not exist.
TEST_F(Configuration, countsTheLinesOfAPort)
{
    tAttributeReflector reflector;
    initialize(reflector, 0x70AF);
    EXPECT_EQ(ask(reflector, 10660, u"port0"), "8");
    EXPECT_EQ(ask(reflector, 10663, u"port0"), "8");
    EXPECT_EQ(ask(reflector, 10660, u"port0/line0"), "none");
    EXPECT_EQ(ask(reflector, 10660, u"port9"), "none");
}

TEST_F(Configuration, listsTheDigitalLines)
{
    nQVFUX100::tDigDeviceCapabilities capabilities;
    tStatus2 status;
    capabilities.initialize(store->lists[kHolqMembers].front(), status);
    EXPECT_EQ(status.code, 0);
    EXPECT_EQ(capabilities.getDeviceGUID(), kDevice);
    ASSERT_FALSE(capabilities.getPortCapsList().empty());
    EXPECT_EQ(capabilities.getPortCapsList()[0].lineCount, 8u);

    // Start at 9, a value that is not expected, so that the checks below prove that both were
    // written.
    u32 subdevice = 9, line = 9;
    // Returns 1 for a match and 0 for none; capitals in the name make no difference.
    EXPECT_EQ(capabilities.findPhysicalChannelByName(u"PORT0/line3", subdevice, line, status), 1u);
    EXPECT_EQ(subdevice, 0u);
    EXPECT_EQ(line, 3u);
    EXPECT_EQ(capabilities.findPhysicalChannelByName(u"port9", subdevice, line, status), 0u);
    std::vector<nQVFUX100::tDigLine> lines;
    capabilities.expandPhysicalChannel(u"port0", lines, status);
    // Ends the test when the number is wrong, as the next line reads the last element.
    ASSERT_EQ(lines.size(), 8u);
    EXPECT_EQ(lines[7].line, 7u);
}

// A failed initialize must leave the reflector usable: the same object is set up again once the
// store works.
TEST_F(Configuration, mayFailAtFirst)
{
    tAttributeReflector reflector;
    tStatus2 status;
    // From here on access to the configuration fails with this code, which has to come out of
    // initialize unchanged.
    store->failure = -50300;
    reflector.initialize("", kDevice, findCapabilityRecord(0x70AF, status.code), status);
    EXPECT_EQ(status.code, -50300);
    store->failure = 0;
    initialize(reflector, 0x70AF);
    initialize(reflector, 0x70AF); // the objects of the first time are not lost
    EXPECT_EQ(ask(reflector, 10660, u"port0"), "8");
}

// A failed attempt gives null and is not remembered, so the next call can succeed. After that,
// callers get the same session.
TEST_F(Configuration, isSharedByTheProcess)
{
    tStatus2 status;
    store->failure = -50300;
    EXPECT_EQ(nQVUJR100::getHardwareConfigurationSession(status), nullptr);
    EXPECT_EQ(status.code, -50300);
    store->failure = 0;
    // Removes the error of the first attempt; the next call starts from a clean status.
    status.clear();
    const auto* session = nQVUJR100::getHardwareConfigurationSession(status);
    EXPECT_TRUE(session);
    // Compares addresses, not contents: a second session with equal data would fail here.
    EXPECT_EQ(nQVUJR100::getHardwareConfigurationSession(status), session);
}

// With an allocation failing, a query must either report -50352 or deliver a complete value.
// Success with an empty value is the result that must not occur.
TEST(Attributes, areNeverAnsweredWithoutMemory)
{
    tAttributeReflector reflector;
    // Done while memory is still available, so that the failures hit the queries alone.
    initialize(reflector, 0x70AC);
    // A selection with single numbers and lists among the answers. Just 9026 is asked about a
    // channel, the others about the device.
    for (const i32 id : {9020, 9017, 9026, 10640, 10651, 10650}) {
        SCOPED_TRACE(id);
        failEachAllocation([&](auto&& failing) {
            // Value, channel and status are new in each run and made outside failing, so nothing
            // is carried over and the channel name itself cannot be what fails.
            nQVBIM100::tValuePtr value;
            const tWString channel(id == 9026 ? u"ai0" : u"");
            tStatus2 status;
            failing([&] { reflector.getAttribute(id, channel, value, status); });
            // Code 0 is allowed, because a run may get through without meeting the failing
            // allocation.
            EXPECT_TRUE(status.code == -50352 || (status.code == 0 && value.get())) << status.code;
        });
    }
}
}
