// Analog input of the board models.
#include "source/qvtarvrlp/variants.h"

// ------------------------------------------------------------------------------------------------ ranges

static constexpr const tScaledRange* kFiveVoltRanges[] = {&kRange5V, &kRange1V, &kRange200mV};
static constexpr const tScaledRange* kFourRanges[] = {&kRange10V, &kRange5V, &kRange1V, &kRange200mV};
static constexpr const tScaledRange* kSevenRanges[] = {&kRange10V,   &kRange5V,    &kRange2V,   &kRange1V,
                                                       &kRange500mV, &kRange200mV, &kRange100mV};

static constexpr tRangeCode kFiveVoltCodes[] = {{&kRange5V, 1, 0}, {&kRange1V, 4, 0}, {&kRange200mV, 5, 0}};
static constexpr tRangeCode kFourCodes[] = {
    {&kRange10V, 0, 0}, {&kRange5V, 1, 0}, {&kRange1V, 4, 0}, {&kRange200mV, 5, 0}};
static constexpr tRangeCode kSevenCodes[] = {{&kRange10V, 1, 0},  {&kRange5V, 2, 0},    {&kRange2V, 3, 0},
                                             {&kRange1V, 4, 0},   {&kRange500mV, 5, 0}, {&kRange200mV, 6, 0},
                                             {&kRange100mV, 7, 0}};

// Current inputs sit on a resistor, for which only +-1 V fits.
static constexpr tIntervalRule kCurrentRules[] = {
    {1, &kRange10V, kChosenByConfiguration},
    {1, &kRange5V, kChosenByConfiguration},
    {1, &kRange200mV, kChosenByConfiguration},
};

static constexpr tIntervalConstraintCaps kFiveVoltIntervals{kFiveVoltRanges, kFiveVoltCodes, {}};
static constexpr tIntervalConstraintCaps kFourIntervals{kFourRanges, kFourCodes, {}};
static constexpr tIntervalConstraintCaps kCurrentIntervals{kFourRanges, kFourCodes, kCurrentRules};
static constexpr tIntervalConstraintCaps kSevenIntervals{kSevenRanges, kSevenCodes, {}};

static constexpr tAICurrentCaps kCurrentCaps{50.0, 0.02, -0.02, &kRange20mA};

// -------------------------------------------------------------------------------------------- converters

static constexpr double kFilters[] = {40000.0};
static constexpr double kFilteredConversionRate = 20000.0;

static constexpr tAIConverterCaps converter(u32 bits, u32 minimumSamplePeriod, u32 mode)
{
    return {.resolutionBits = bits,
            .bitCount = bits,
            .minimumSamplePeriod = minimumSamplePeriod,
            .mode = mode,
            .timingModes = {}};
}
static constexpr tAIConverterCaps kSlowConverter = converter(16, 80, 1);
static constexpr tAIConverterCaps kFastConverter = converter(16, 16, 0);
static constexpr tAIConverterCaps kFineConverter = converter(18, 30, 0);

static constexpr tAIFIFOCaps kLayouts[] = {
    // differential inputs, inputs, scan list, pair offset
    {8, 16, 4095, 8},  // A
    {8, 16, 4095, 8},  // B
    {16, 32, 4095, 8}, // C
    {40, 80, 4095, 8}, // D
    {4, 8, 4095, 4},   // E
    {4, 0, 4095, 4},   // F
    {8, 0, 4095, 8},   // G
    {8, 16, 4095, 8},  // H
    {16, 32, 4095, 8}, // I
    {40, 80, 4095, 8}, // J
    {8, 16, 4095, 8},  // K
    {16, 32, 4095, 8}, // L
};

static constexpr tAIFrontEndCaps frontEnd(char variant, const tIntervalConstraintCaps& intervals)
{
    const bool filtered = variant >= 'K';
    const double limit = variant == 'A' ? 5.0 : 10.0;
    return {.layout = &kLayouts[variant - 'A'],
            .filters = filtered ? std::span(kFilters) : std::span<const double>(),
            .filteredConversionRate = filtered ? &kFilteredConversionRate : nullptr,
            .defaultRange = intervals.candidates[0],
            .high = limit,
            .low = -limit,
            .current = intervals.rules.empty() ? nullptr : &kCurrentCaps,
            .intervals = &intervals,
            .namedInputs = {}};
}
static constexpr tAIFrontEndCaps kFrontEnds[] = {
    frontEnd('A', kFiveVoltIntervals), frontEnd('B', kFourIntervals),  frontEnd('C', kFourIntervals),
    frontEnd('D', kFourIntervals),     frontEnd('E', kFourIntervals),  frontEnd('F', kCurrentIntervals),
    frontEnd('G', kCurrentIntervals),  frontEnd('H', kSevenIntervals), frontEnd('I', kSevenIntervals),
    frontEnd('J', kSevenIntervals),    frontEnd('K', kSevenIntervals), frontEnd('L', kSevenIntervals),
};

static constexpr tAITimingCaps kTimings[] = {
    // shortest convert period in ticks: one channel, several channels
    {&kSlowConverter, &kFrontEnds[0], 100, 600}, // A
    {&kSlowConverter, &kFrontEnds[1], 80, 80},   // B
    {&kSlowConverter, &kFrontEnds[2], 80, 80},   // C
    {&kSlowConverter, &kFrontEnds[3], 80, 80},   // D
    {&kSlowConverter, &kFrontEnds[4], 80, 80},   // E
    {&kSlowConverter, &kFrontEnds[5], 80, 80},   // F
    {&kSlowConverter, &kFrontEnds[6], 80, 80},   // G
    {&kFastConverter, &kFrontEnds[7], 16, 20},   // H
    {&kFastConverter, &kFrontEnds[8], 16, 20},   // I
    {&kFastConverter, &kFrontEnds[9], 16, 26},   // J
    {&kFineConverter, &kFrontEnds[10], 30, 40},  // K
    {&kFineConverter, &kFrontEnds[11], 30, 40},  // L
};

// ----------------------------------------------------------------------------------------------- the rest

static constexpr tAIDivisorCaps kDivisorsA{.outputClock = 0};
static constexpr tAIDivisorCaps kDivisors{.outputClock = 1};

static constexpr tAISampleCaps kSamples16{8190, 2, 2};
static constexpr tAISampleCaps kSamples18{8188, 4, 4};
static constexpr tAITransferCaps kTransfers;

static constexpr const char* kTriggerTerminals[] = {"APFI0", "APFI1"};
static constexpr tAnalogTriggerClasses kTriggerClasses{"nQVUJR100::tBaseAnalogTriggerSupervisor",
                                                       "nQVUJX100::tAnalogTriggerSubExpert",
                                                       "nQVUJX100::tAPFIAnalogTriggerSubExpert"};
static constexpr tAnalogTriggerCaps trigger(u32 terminalCount)
{
    return {.resolutionBits = 10,
            .high = 10.0,
            .low = -10.0,
            .terminals = std::span(kTriggerTerminals).first(terminalCount),
            .classes = &kTriggerClasses,
            .settlingTime = 250000};
}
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

static constexpr tAICaps input(char variant, const tAnalogTriggerCaps* trigger)
{
    return {.timing = &kTimings[variant - 'A'],
            .divisors = variant == 'A' ? &kDivisorsA : &kDivisors,
            .samples = variant >= 'K' ? &kSamples18 : &kSamples16,
            .trigger = trigger,
            .transfers = &kTransfers,
            .classes = &kClasses};
}
constexpr tAICaps kAIVariants[] = {
    input('A', nullptr),       input('B', nullptr),       input('C', nullptr),
    input('D', nullptr),       input('E', nullptr),       input('F', nullptr),
    input('G', nullptr),       input('H', &kOneTerminal), input('I', &kTwoTerminals),
    input('J', &kOneTerminal), input('K', &kOneTerminal), input('L', &kTwoTerminals),
};
