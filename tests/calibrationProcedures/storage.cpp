// How results are converted, and what the info provider says about them.
#include "platform/qvbevfp/attributeIDs.h"
#include "source/qvsekpr/storageStrategies/tPassThroughFormattingStorageStrategy.h"
#include "tests/calibrationProcedures/tProcedureBench.h"

#include <cmath>
#include <limits>

namespace {
using namespace nQVBEVA100;
using namespace nQVSEKPR4UJR100;
// Checks two parts of calibration against memory instead of hardware. StoredResult describes one
// result in the context place, puts measured values under its key in data, lets the scaling
// strategy store them and reads the outcome from the cache in tMemory. CalibrationInfo gives the
// info provider a small made-up description and compares the contexts that come back, written as
// short strings. In both, the calls share one status, so an expected error has to be taken or
// cleared before the next call.
constexpr i32 kSecond = 14684, kFirst = 14685;

struct StoredResult : testing::Test, tProcedureBench {
    StoredResult()
    {
        strategy.initialize(&device, status);
        place.setAttribute(kPhysicalChannel, toValue(tWString(u"ai0"), status), status);
        place.setI32Attribute(kAORangeHigh, 10, status);
        place.setI32Attribute(kAORangeLow, -10, status);
        place.setI32Attribute(kAdjustmentType, 14734, status);
        place.setAttribute(
            kDelegateClass,
            toValue(tWString(u"nQVSEKPR4UJR100::tPassThroughFormattingStorageStrategy"), status), status);
        setUp(kFirst, 14703, {0.0, 1.0});
        expectClean();
    }
    // Replaces just these three attributes and leaves channel, range and delegate as they are. The
    // polynomial starts with its constant term, so {0.0, 1.0} stores a coefficient unchanged.
    void setUp(i32 coefficient, i32 type, const std::vector<double>& polynomial)
    {
        place.setI32Attribute(10717, coefficient, status);
        place.setI32Attribute(10755, type, status);
        place.setAttribute(10754, toValue(polynomial, status), status);
    }
    // Returns the first value in the external section, or an empty pointer if nothing was stored.
    // The key is made from place anew, so it follows the latest setUp.
    tValuePtr store(const std::vector<tValuePtr>& values)
    {
        data.setValues(data.makeDataMapKey(place, status), values, status);
        // A result of the previous call would otherwise pass for the result of this one.
        tMemory::cache.clear();
        strategy.storeData(place, data, &storage, status);
        const auto& stored = tMemory::cache[kExternalCalibrationSection];
        return stored.empty() ? tValuePtr() : stored.begin()->second;
    }
    tValuePtr store(const std::vector<double>& coefficients)
    {
        return store({toValue(coefficients, status)});
    }

    tBaseScalingStorageStrategy strategy;
    tStorage storage;
    tCalibrationDataMap data;
    tCalibrationContext place;
};

TEST_F(StoredResult, HasTheTypeOfTheBoard)
{
    // The expected integers drop the fraction and then keep the low bits of the type: 300.7
    // becomes 300 and 300 - 256 = 44, 65537.9 becomes 65537 - 65536 = 1, and 40000 as i16 is 40000
    // - 65536 = -25536.
    const struct {
        i32 type;
        double result;
        tValuePtr expected;
    } cases[] = {
        {14697, 300.7, toValue(u8{44}, status)},
        {14697, -1.5, toValue(u8{255}, status)},
        {14698, 65537.9, toValue(u16{1}, status)},
        {14699, 40000, toValue(i16{-25536}, status)},
        {14700, -1, toValue(0xFFFFFFFFu, status)},
        {14701, 3e9, toValue(3'000'000'000u, status)},
        {14702, -2.9, toValue(-2, status)},
        {14702, NAN, toValue(0, status)}, // the low bits of the lowest number
        {14702, 1e30, toValue(0, status)},
        {14702, -INFINITY, toValue(0, status)},
        {14703, 0.1, toValue(0.1F, status)},
    };
    for (const auto& [type, result, expected] : cases) {
        setUp(kFirst, type, {0.0, 1.0});
        EXPECT_TRUE(store(std::vector{result}) == expected) << result << " as " << type;
        expectClean();
    }
    setUp(kFirst, 14704, {});
    EXPECT_FALSE(store(std::vector{1.0}).get());
    EXPECT_EQ(takeCode(), -50003);
}

TEST_F(StoredResult, IsAPolynomialOfOneCoefficient)
{
    const auto getStored = [&](const std::vector<double>& coefficients) {
        return fromValue<float>(store(coefficients), status);
    };
    // The second coefficient is x = 2, so 0 + 2 * 2 + 0.5 * 2 * 2 = 6; the 9 must have no
    // influence.
    setUp(kSecond, 14703, {0.0, 2.0, 0.5});
    EXPECT_EQ(getStored({9.0, 2.0}), 6.0F);
    expectClean();
    getStored({2.0});
    EXPECT_EQ(takeCode(), -50150);
    setUp(kFirst, 14703, {0.0, 2.0, 0.5});
    EXPECT_EQ(getStored({2.0}), 6.0F);
    expectClean();
    setUp(14686, 14703, {1.0});
    getStored({2.0});
    EXPECT_EQ(takeCode(), -50003);

    // The first value is empty, so the strategy has to go on to the second one and find 3 there.
    setUp(kFirst, 14703, {0.0, 1.0});
    EXPECT_EQ(fromValue<float>(store({{}, toValue(std::vector{3.0}, status)}), status), 3.0F);
    expectClean();
    store({{}, {}, toValue(std::vector{3.0}, status)});
    EXPECT_EQ(takeCode(), -225349) << "only the first two count";
}

TEST_F(StoredResult, NeedsADelegateThatConverts)
{
    // Three names that fail in different ways, told apart by their codes: the scaling strategy
    // itself, tDataCollector and a name that belongs to no class.
    for (const auto& [name, code] : {std::pair{u"nQVSEKPR4UJR100::tBaseScalingStorageStrategy", -50150},
                                     {u"nQVSEKPR4UJR100::tDataCollector", -89000},
                                     {u"nowhere", -50004}}) {
        place.setAttribute(kDelegateClass, toValue(tWString(name), status), status);
        // The second round uses the same strategy object, so a delegate that failed once must not
        // be taken for a usable one later.
        for (int round = 0; round < 2; ++round) {
            EXPECT_FALSE(store(std::vector{1.0}).get());
            EXPECT_EQ(takeCode(), code);
        }
    }
}

// A description with everything that the table of the tests lacks.
struct CalibrationInfo : testing::Test {
    using tAttribute = tCalInfoAttribute;
    static constexpr const char* kNames[] = {"a", "b"};
    static constexpr i32 kNumbers[] = {-1, 2};
    // kMode and kOther share the id 100, so 100=5 or 100=6 in a text tells which list it came
    // from. kUntyped has no value and kEmpty no elements; both serve the error cases.
    static constexpr tAttribute kMode{100, i32{5}}, kOther{100, i32{6}}, kTexts{1, std::span(kNames)},
        kList{2, std::span(kNumbers)}, kUntyped{3, {}}, kEmpty{4, std::span<const double>()};
    static constexpr const tAttribute *kModeOnly[] = {&kMode}, *kOtherOnly[] = {&kOther},
                                      *kLists[] = {&kTexts, &kList}, *kBad[] = {&kUntyped},
                                      *kBadList[] = {&kEmpty};
    static constexpr tCalInfoContext kOne[] = {kModeOnly}, kTwo[] = {kOtherOnly, kLists};
    static constexpr tCalInfo::tAdjustment kAdjustments[] = {{14731, kOne}, {14732, kTwo}};
    static constexpr tCalInfo::tRecords kRecords{1, 1, 1, 5, 1, 1};
    static constexpr tCalInfo::tDataPlace kPlaces[] = {
        {7, kOtherOnly, kModeOnly}, {7, kModeOnly, kLists}, {8, kBad, kLists}, {9, kBadList, kLists}};
    static constexpr tCalInfo kInfo{"test", kAdjustments, &kRecords, kOne, kPlaces};

    CalibrationInfo() { provider.useRecord(&board.record, status); }

    // The attributes of each context, by id.
    std::string describe(const std::vector<tCalibrationContext>& contexts)
    {
        // Ids outside the list below stay invisible. A bar closes each context, so an empty
        // context gives "| " and an empty vector an empty string.
        std::string text;
        for (const tCalibrationContext& context : contexts) {
            for (const i32 id : {1, 2, 100, 6242, 6244, 6245, 6247, 10719, 10758}) {
                tValuePtr value;
                if (!context.findAttribute(id, value, status)) continue;
                text += std::to_string(id);
                i32 number = 0;
                if ((id == 100 || id == 10719) && context.findI32Attribute(id, number, status))
                    text += "=" + std::to_string(number);
                text += " ";
            }
            text += "| ";
        }
        return text;
    }

    // Declared before the provider, which points into it, so that it is destroyed later. A test
    // may change the calibration after useRecord and the provider sees it.
    tDescribedBoard board{kInfo};
    nQVUJR100::tCalInfoProvider provider;
    std::vector<tCalibrationContext> contexts;
    tStatus2 status;
};

TEST_F(CalibrationInfo, IsMissingForEveryBoard)
{
    const auto expectMissing = [&](u32 productID, i32 code) {
        provider.useRecord(&board.record, status); // what it knew before does not count
        EXPECT_EQ(status.code, 0);
        provider.initialize(productID, status);
        EXPECT_EQ(status.code, code);
        status.clear();
        tValuePtr value;
        // After the failed initialize the provider must refuse, not answer from the record it used
        // before.
        provider.getInfoValue({}, kHasSelfCalibration, value, status);
        EXPECT_EQ(status.code, -50150);
        EXPECT_FALSE(value.get());
        status.clear();
    };
    for (const tDeviceCapabilityRecord& record : getCapabilityRecords())
        expectMissing(record.productID, -50150);
    expectMissing(0x1234, -223747);
}

TEST_F(CalibrationInfo, NamesWhatIsMeasured)
{
    tCalibrationContext request;
    // Without an adjustment type the contexts of 14732 are expected, and once 10758 is 1 those of
    // 14731. What the request holds is added to the contexts.
    provider.getCollectionContexts(request, contexts, status);
    EXPECT_EQ(describe(contexts), "100=6 | 1 2 | ");
    request.setI32Attribute(10758, 1, status);
    // The vector still holds the two contexts from before, which the call must replace.
    provider.getCollectionContexts(request, contexts, status);
    EXPECT_EQ(describe(contexts), "100=5 10758 | ");
    request.setI32Attribute(kAdjustmentType, 14732, status);
    provider.getCollectionContexts(request, contexts, status);
    EXPECT_EQ(describe(contexts), "100=6 10758 | 1 2 10758 | ");
    EXPECT_EQ(status.code, 0);
    request.setI32Attribute(kAdjustmentType, 1, status);
    provider.getCollectionContexts(request, contexts, status);
    EXPECT_EQ(status.code, -50150);
}

TEST_F(CalibrationInfo, NamesWhatIsStored)
{
    // Five contexts for the records come first, then the one result from kOne.
    provider.getStorageContexts(kExternalCalibrationSection, contexts, status);
    EXPECT_EQ(describe(contexts), "6245 | 6247 | 10719=14690 | 10719=14691 | 10719=14692 | 100=5 | ");
    provider.getStorageContexts(kSelfCalibrationSection, contexts, status);
    EXPECT_EQ(describe(contexts), "6242 | 6244 | 10719=14690 | 10719=14691 | 10719=14692 | 100=5 | ")
        << "the stamps that a self-calibration has";
    EXPECT_EQ(status.code, 0);
    board.calibration.hasSelfCalibration = 0;
    // Without self-calibration its section is refused just like 14695, and the contexts of the
    // last successful call must be gone.
    for (const u32 section : {u32{kSelfCalibrationSection}, 14695u}) {
        provider.getStorageContexts(section, contexts, status);
        EXPECT_EQ(status.code, -50003);
        EXPECT_TRUE(contexts.empty());
        status.clear();
    }
}

TEST_F(CalibrationInfo, FindsThePlaceOfData)
{
    tCalibrationContext context, place;
    context.setI32Attribute(100, 5, status);
    const auto find = [&](i32 dataType) {
        provider.getCalDataContext(context, dataType, place, status);
        return describe({place});
    };
    // The first entry of type 7 wants 100=6 and is passed over; the second gives 1 and 2, and
    // 100=5 comes from the request itself.
    EXPECT_EQ(find(7), "1 2 100=5 | ");
    // Type 6 has no place, which is not an error but gives an empty context.
    EXPECT_EQ(find(6), "| ");
    EXPECT_EQ(status.code, 0);
    // Place 8 has to match an attribute without a value, place 9 an empty list.
    for (const auto& [dataType, code] : {std::pair{8, -50003}, {9, -50150}}) {
        provider.getCalDataContext(context, dataType, place, status);
        EXPECT_EQ(status.code, code);
        status.clear();
        EXPECT_EQ(describe({place}), "| ");
    }
}
}
