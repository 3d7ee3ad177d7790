// Analog input of the board models.
#include "source/qvtarvrlp/variants.h"

// ------------------------------------------------------------------------------------------------ ranges

static constexpr tRangeCode kFiveVoltCodes[] = {{&kRange5V, 1, 0}, {&kRange1V, 4, 0}, {&kRange200mV, 5, 0}};
// The first entry also becomes the default range of the front end, so the order matters beyond the
// search for a range.
static constexpr tRangeCode kFourCodes[] = {
    {&kRange10V, 0, 0}, {&kRange5V, 1, 0}, {&kRange1V, 4, 0}, {&kRange200mV, 5, 0}};
// The gain codes belong to this table alone: +-5 V is 2 here but 1 in kFourCodes, and +-200 mV is
// 6 instead of 5.
static constexpr tRangeCode kSevenCodes[] = {{&kRange10V, 1, 0},  {&kRange5V, 2, 0},    {&kRange2V, 3, 0},
                                             {&kRange1V, 4, 0},   {&kRange500mV, 5, 0}, {&kRange200mV, 6, 0},
                                             {&kRange100mV, 7, 0}};

// Current inputs sit on a resistor, for which only +-1 V fits.
static constexpr tIntervalRule kCurrentRules[] = {
    {1, &kRange10V, kChosenByConfiguration},
    {1, &kRange5V, kChosenByConfiguration},
    {1, &kRange200mV, kChosenByConfiguration},
};

static constexpr tIntervalConstraintCaps kFiveVoltIntervals{kFiveVoltCodes, {}};
static constexpr tIntervalConstraintCaps kFourIntervals{kFourCodes, {}};
// Offers the same codes as the voltage boards; the rules take away three of the four ranges and
// leave +-1 V.
static constexpr tIntervalConstraintCaps kCurrentIntervals{kFourCodes, kCurrentRules};
static constexpr tIntervalConstraintCaps kSevenIntervals{kSevenCodes, {}};

// At 50 ohms the limit of 0.02 A drops 50 * 0.02 = 1 V, which is just the +-1 V range that the
// rules leave. The high limit comes before the low one.
static constexpr tAICurrentCaps kCurrentCaps{50.0, 0.02, -0.02, &kRange20mA};

// -------------------------------------------------------------------------------------------- converters

static constexpr double kFilters[] = {40000.0};
// A named constant rather than a literal, because the front end keeps its address and uses null
// for boards without a filter.
static constexpr double kFilteredConversionRate = 20000.0;

// The one bit count fills both resolutionBits and bitCount; the fields not named here keep their
// defaults.
static constexpr tAIConverterCaps converter(u32 bits, u32 minimumSamplePeriod, u32 mode)
{
    return {.resolutionBits = bits,
            .bitCount = bits,
            .minimumSamplePeriod = minimumSamplePeriod,
            .mode = mode,
            .timingModes = {}};
}
// The second argument is in ticks and is a lower bound for the one-channel periods in kVariants:
// they equal it in every row but A, which takes 100 instead of 80.
static constexpr tAIConverterCaps kSlowConverter = converter(16, 80, 1);
static constexpr tAIConverterCaps kFastConverter = converter(16, 16, 0);
static constexpr tAIConverterCaps kFineConverter = converter(18, 30, 0);

// ----------------------------------------------------------------------------------------------- the rest

static constexpr tAIDivisorCaps kDivisorsA{.outputClock = 0};
// Differs from kDivisorsA in the output clock alone; the limits of both are the defaults. Only
// variant A uses the other one.
static constexpr tAIDivisorCaps kDivisors{.outputClock = 1};

// Both sizes are in bytes, so the FIFO holds 8190 / 2 = 4095 samples.
static constexpr tAISampleCaps kSamples16{8190, 2, 2};
// A sample of 18 bits does not fit into 2 bytes and takes 4, which leaves room for 8188 / 4 = 2047
// samples.
static constexpr tAISampleCaps kSamples18{8188, 4, 4};
static constexpr tAITransferCaps kTransfers;

static constexpr const char* kTriggerTerminals[] = {"APFI0", "APFI1"};
static constexpr tAnalogTriggerClasses kTriggerClasses{"nQVUJR100::tBaseAnalogTriggerSupervisor",
                                                       "nQVUJX100::tAnalogTriggerSubExpert",
                                                       "nQVUJX100::tAPFIAnalogTriggerSubExpert"};
// Takes the names from the front of the list: 1 gives "APFI0", 2 gives both. The count must not
// exceed the length of kTriggerTerminals. The result refers to that array and does not copy it.
static constexpr tAnalogTriggerCaps trigger(u32 terminalCount)
{
    return {.resolutionBits = 10,
            .high = 10.0,
            .low = -10.0,
            .terminals = std::span(kTriggerTerminals).first(terminalCount),
            .classes = &kTriggerClasses,
            .settlingTime = 250000};
}
// The variants store the address of these objects, so they must be constants with static storage
// and not temporaries.
static constexpr tAnalogTriggerCaps kOneTerminal = trigger(1);
static constexpr tAnalogTriggerCaps kTwoTerminals = trigger(2);

static constexpr tAIClasses kClasses{
    .adc = "nQVUJR100::tBaseAI_ADCSupervisor",
    .deviceFIFO = "nQVUJR100::tBaseAIDeviceFIFOSupervisor",
    .dmaTransfer = "nQVUJR100::tBaseAI_DMATransferSupervisor",
    .immediateTransfer = "nQVUJR100::tAIImmediateTransferSupervisor",
    .immediateDMATransfer = "nQVUJR100::tAIImmediateDMATransferSupervisor",
    .interruptTransfer = "nQVUJR100::tBaseAIInterruptTransferSupervisor",
    .scanningFrontEnd = "nQVUJR100::tBaseAIScanningFrontEndSupervisor",
    .subsystem = "nQVUJR100::tBaseAISubsystemSupervisor",
    .timingController = "nQVUJR100::tBaseAITimingControllerSupervisor",
    .wfnsc = "nQVUJR100::tBaseAI_WFNSCSupervisor",
    .timingExpert = "nQVUJX100::tAIConversionLevelTimingExpert",
    .sampleOutputRoute = "nQVUJX100::tSampleOutputRouteExpert",
};

// ---------------------------------------------------------------------------------------------- variants

// Inputs are counted as pairs and singly; the negative input of a pair lies `pairOffset` behind the positive
// one. The shortest convert periods, in ticks, are those of one channel and of several.
struct tVariant {
    // Goes into none of the capability structs; a variant is known there by its position only.
    char letter;
    // With an offset of 8, input 0 pairs with input 8; variant E has 4, so input 0 pairs with
    // input 4. Zero single inputs, as on F and G, leaves pairs alone.
    u32 pairs, inputs, pairOffset;
    // Has to fit the range codes when there are more than 64 inputs. The gains 0, 1, 4 and 5 of
    // variant D never use the bit of value 2, so the gain has room. The gains 1 to 7 of variant J
    // use all three bits, but its flags are all 0.
    tInputWiring wiring;
    // A reference, so that the address taken for the front end is that of the shared constant.
    const tIntervalConstraintCaps& ranges;
    // In volts, and equal to the largest range in the table of codes. It counts in both
    // directions: 5.0 gives limits of +5 and -5 V.
    double limit;
    const tAICurrentCaps* current;
    const tAIConverterCaps& converter;
    // The second is never below the first: switching between channels can cost time, as in variant
    // A with 600 ticks against 100.
    u32 onePeriod, manyPeriod;
    // Null on the variants A to G, which have no analog trigger.
    const tAnalogTriggerCaps* trigger;
    bool hasFilter;
    // Must match the converter: 18 bits need kSamples18, 16 bits kSamples16.
    const tAISampleCaps& samples;
    const tAIDivisorCaps& divisors;
};

// clang-format off
static constexpr tVariant kVariants[] = {
    //   pairs inputs offset wiring               ranges              limit current        converter      one  many  trigger          filter samples      divisors
    {'A',  8,  16,    8,     kInputsInOrder,      kFiveVoltIntervals,  5.0, nullptr,       kSlowConverter, 100, 600, nullptr,         false, kSamples16, kDivisorsA},
    {'B',  8,  16,    8,     kInputsInOrder,      kFourIntervals,     10.0, nullptr,       kSlowConverter,  80,  80, nullptr,         false, kSamples16, kDivisors},
    {'C', 16,  32,    8,     kInputsInOrder,      kFourIntervals,     10.0, nullptr,       kSlowConverter,  80,  80, nullptr,         false, kSamples16, kDivisors},
    {'D', 40,  80,    8,     kHighBitInGain,      kFourIntervals,     10.0, nullptr,       kSlowConverter,  80,  80, nullptr,         false, kSamples16, kDivisors},
    {'E',  4,   8,    4,     kInputsInTwoHalves,  kFourIntervals,     10.0, nullptr,       kSlowConverter,  80,  80, nullptr,         false, kSamples16, kDivisors},
    {'F',  4,   0,    4,     kInputsInOrder,      kCurrentIntervals,  10.0, &kCurrentCaps, kSlowConverter,  80,  80, nullptr,         false, kSamples16, kDivisors},
    {'G',  8,   0,    8,     kInputsInOrder,      kCurrentIntervals,  10.0, &kCurrentCaps, kSlowConverter,  80,  80, nullptr,         false, kSamples16, kDivisors},
    {'H',  8,  16,    8,     kInputsInOrder,      kSevenIntervals,    10.0, nullptr,       kFastConverter,  16,  20, &kOneTerminal,   false, kSamples16, kDivisors},
    {'I', 16,  32,    8,     kInputsInOrder,      kSevenIntervals,    10.0, nullptr,       kFastConverter,  16,  20, &kTwoTerminals,  false, kSamples16, kDivisors},
    {'J', 40,  80,    8,     kHighBitInRangeFlag, kSevenIntervals,    10.0, nullptr,       kFastConverter,  16,  26, &kOneTerminal,   false, kSamples16, kDivisors},
    {'K',  8,  16,    8,     kInputsInOrder,      kSevenIntervals,    10.0, nullptr,       kFineConverter,  30,  40, &kOneTerminal,   true,  kSamples18, kDivisors},
    {'L', 16,  32,    8,     kInputsInOrder,      kSevenIntervals,    10.0, nullptr,       kFineConverter,  30,  40, &kTwoTerminals,  true,  kSamples18, kDivisors},
};
// clang-format on

// The capability structs of all variants, which point at each other.
template <class Make> static consteval auto forEachVariant(Make make)
{
    // The element type is whatever `make` returns for the first row, so one function serves all
    // the tables below.
    std::array<decltype(make(kVariants[0], 0)), std::size(kVariants)> all{};
    // Passes the index along so that a struct can point at the entry of the same variant in an
    // earlier table.
    for (u32 index = 0; index < all.size(); ++index) all[index] = make(kVariants[index], index);
    return all;
}
// The tables build on each other, so their order is fixed: front ends take addresses from the
// layouts, timings from the front ends, and the final records from the timings.
static constexpr auto kLayouts = forEachVariant([](const tVariant& variant, u32) {
    return tAIFIFOCaps{.differentialChannelCount = variant.pairs,
                       .channelCount = variant.inputs,
                       .pairOffset = variant.pairOffset,
                       .wiring = variant.wiring};
});
static constexpr auto kFrontEnds = forEachVariant([](const tVariant& variant, u32 index) {
    // Both filter fields depend on the same flag, so the list is empty exactly when the rate is
    // null. The default range is the first code: +-5 V for variant A, +-10 V for the others.
    return tAIFrontEndCaps{.layout = &kLayouts[index],
                           .filters = variant.hasFilter ? std::span(kFilters) : std::span<const double>(),
                           .filteredConversionRate = variant.hasFilter ? &kFilteredConversionRate : nullptr,
                           .defaultRange = variant.ranges.codes[0].range,
                           .high = variant.limit,
                           .low = -variant.limit,
                           .current = variant.current,
                           .intervals = &variant.ranges,
                           .namedInputs = {}};
});
static constexpr auto kTimings = forEachVariant([](const tVariant& variant, u32 index) {
    return tAITimingCaps{&variant.converter, &kFrontEnds[index], variant.onePeriod, variant.manyPeriod};
});
// The length is written out and must equal the number of rows in kVariants; otherwise the types
// differ and this does not compile.
constexpr std::array<tAICaps, 12> kAIVariants = forEachVariant([](const tVariant& variant, u32 index) {
    return tAICaps{.timing = &kTimings[index],
                   .divisors = &variant.divisors,
                   .samples = &variant.samples,
                   .trigger = variant.trigger,
                   .transfers = &kTransfers,
                   .classes = &kClasses};
});
// Rows become records by position and lose their letter on the way, so a row in the wrong place
// would give its variant the data of another board.
static_assert(areInOrder(kVariants));
