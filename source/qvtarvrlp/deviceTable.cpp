// The product table: 50 board models, one row each, and what they share apart from analog functions and
// terminals.
#include "source/qvtarvrlp/variants.h"

#include <array>

// --------------------------------------------------------------------------------------- digital functions

static constexpr char kFixedClass[] = "nQVUJR100::tDravik37PinDigSupervisor";
static constexpr char kCorrelatedClass[] = "nQVUJR100::tCDIOImmedDigSupervisor";
static constexpr char kPFIClass[] = "nQVUJR100::tDravikPFIDigSupervisor";

// Six input and four output lines of fixed direction. The boards with these ports have '-' as
// their correlated variant in kModels.
static constexpr tDigitalPortCaps kFixedPorts[] = {{6, kInputPort, kFixedClass, 0},
                                                   {4, kOutputPort, kFixedClass, 0}};
// The first port has the correlated class and 1 as its last member, the PFI port after it has 0.
// The three bidirectional sets differ only in the width of the first port: 2, 8 or 32 lines.
static constexpr tDigitalPortCaps kPorts2[] = {{2, kBidirectionalPort, kCorrelatedClass, 1},
                                               {8, kBidirectionalPort, kPFIClass, 0}};
static constexpr tDigitalPortCaps kPorts8[] = {{8, kBidirectionalPort, kCorrelatedClass, 1},
                                               {8, kBidirectionalPort, kPFIClass, 0}};
static constexpr tDigitalPortCaps kPorts32[] = {{32, kBidirectionalPort, kCorrelatedClass, 1},
                                                {8, kBidirectionalPort, kPFIClass, 0}};

// The letter is what the digital column of kModels holds, so the rows must keep their places and a
// new one belongs at the end. A, E and F have the same ports and differ only in the last member.
static constexpr tDigitalCaps kDigitalVariants[] = {
    // ports, signal conditioning, digital kind
    {kFixedPorts, 0, kNoStates},              // A
    {kPorts8, 1, kStatesOfAllPorts},          // B
    {kPorts2, 0, kStatesOfAllPorts},          // C
    {kPorts32, 1, kStatesOfAllPorts},         // D
    {kFixedPorts, 0, kStatesOfOutputs},       // E
    {kFixedPorts, 0, kStatesOfDrivenOutputs}, // F
};

static constexpr tCorrelatedDigitalClasses kCorrelatedClasses{
    .inputDMATransfer = "nQVUJR100::tBaseCDI_DMATransferSupervisor",
    .inputFIFO = "nQVUJR100::tBaseCDI_FIFOSupervisor",
    .inputInterruptTransfer = "nQVUJR100::tBaseCDIInterruptTransferSupervisor",
    .inputImmediateTransfer = "nQVUJR100::tBaseCDIImmediateTransferSupervisor",
    .outputDMATransfer = "nQVUJR100::tBaseCDO_DMATransferSupervisor",
    .outputFIFO = "nQVUJR100::tBaseCDO_FIFOSupervisor",
    .outputInterruptTransfer = "nQVUJR100::tBaseCDOInterruptTransferSupervisor",
    .outputImmediateTransfer = "nQVUJR100::tBaseCDOImmediateTransferSupervisor",
};
static constexpr tCorrelatedDigitalCaps correlated(u32 sampleWidth, double maximumRate)
{
    return {.sampleWidth = sampleWidth,
            .classes = &kCorrelatedClasses,
            .maximumInputRate = maximumRate,
            .maximumOutputRate = maximumRate};
}
// Sample width and first port go together in kModels: 4 stands with the 32-line port, since 32
// lines fill four bytes, and 1 with the ports of 2 and 8 lines. A 32-line board at 1.0e6 thus has
// D for digital and B here.
static constexpr tCorrelatedDigitalCaps kCorrelatedVariants[] = {
    correlated(1, 1.0e6), // A
    correlated(4, 1.0e6), // B
    correlated(1, 1.0e7), // C
    correlated(4, 1.0e7), // D
};

static constexpr double kPulseWidths[] = {0.0, 0.00256, 6.425e-6, 1.25e-7};
// Six PFI lines go with the fixed ports and sixteen with the bidirectional ones, so the digital
// and line columns of kModels have to change together.
static constexpr tLineGroupCaps kLineGroupVariants[] = {
    // PFI lines, KLAV lines
    {6, 0, kPulseWidths},  // A
    {16, 8, kPulseWidths}, // B
    {6, 8, kPulseWidths},  // C
};

// ------------------------------------------------------------------------------------ EEPROM and calibration

static constexpr char kEEPROMClass[] = "nQVUJR100::tEEPROMSupervisor";
static constexpr char kEEPROMManagerClass[] = "nQVUJR100::tTARVEEPROMRuntimeManager";
static constexpr tEEPROMCaps kEEPROMVariants[] = {
    {kEEPROMClass, kZevra10DIOContentMap, kEEPROMManagerClass}, // A
    {kEEPROMClass, kPelraCalContentMap, kEEPROMManagerClass},   // B
};

// Rounds a positive value the way the limits are published.
static constexpr double roundToDecimals(double value, double scale)
{
    // Adding one half and cutting off the fraction rounds to the nearest step. This holds for
    // positive values only: -1.2 at scale 1 would become 0, not -1. The scaled value has to fit
    // into an i64.
    return static_cast<double>(static_cast<i64>(value * scale + 0.5)) / scale;
}
// Finds the power of ten that lifts the value to at least 1000, so that four digits stand before
// the point when it is rounded: 0.00045776 needs 1e7, becomes 4577.6, then 4578, and returns as
// 0.0004578. The value must be above zero, or the loop would not end. From 1000 upwards the scale
// stays 1 and only the fraction goes.
static constexpr double roundToFourDigits(double value)
{
    double scale = 1.0;
    while (value * scale < 1000.0) scale *= 10.0;
    return roundToDecimals(value, scale);
}

// Only the limits of +-10 V inputs and of some outputs have been published. All of them follow one rule,
// which gives the others here: offsets of 4.15 % of the range, gains from half to one and a half of the
// ideal.
static constexpr tAICalRange inputLimits(const tScaledRange& range, double volts, double codes)
{
    // Volts per code of a range from -volts to +volts: for 10 V and 65536 codes, 20 / 65536 =
    // 0.00030518.
    const double ideal = 2.0 * volts / codes;
    // For that range the offsets are 0.415, 0 and -0.415 and the gains 0.0004578, 0.0003082 and
    // 0.0001526: upper limit, middle value, lower limit. The result keeps the address of the
    // range, so the argument has to be an object that outlives the tables, such as the kRange
    // constants, and not a temporary.
    return {
        &range,
        {{0.0415 * volts, 0.0, -0.0415 * volts},
         {roundToFourDigits(1.5 * ideal), roundToFourDigits(1.01 * ideal), roundToFourDigits(0.5 * ideal)}}};
}
// Output gains are codes per unit, the reverse of the volts per code of the inputs. That is why
// the middle gain is divided by 1.01 here and multiplied by it in inputLimits.
static constexpr tAOCalRange outputLimits(u32 id, double span, double zeroCode = 0.0)
{
    const double ideal = 65536.0 / span;
    // With a span of 20 the ideal is 3276.8, which gives gains of 4915.2, 3244.4 and 1638.4 after
    // rounding to one decimal. The offsets lie 1000 codes on either side of zeroCode.
    return {id,
            {{zeroCode + 1000.0, zeroCode, zeroCode - 1000.0},
             {roundToDecimals(1.5 * ideal, 10), roundToDecimals(ideal / 1.01, 10),
              roundToDecimals(0.5 * ideal, 10)}}};
}

static constexpr double k16Bits = 65536.0;
static constexpr tAICalRange kFiveVoltInputs[] = {
    inputLimits(kRange5V, 5.0, k16Bits),
    inputLimits(kRange1V, 1.0, k16Bits),
    inputLimits(kRange200mV, 0.2, k16Bits),
};
static constexpr tAICalRange kFourInputs[] = {
    inputLimits(kRange10V, 10.0, k16Bits),
    inputLimits(kRange5V, 5.0, k16Bits),
    inputLimits(kRange1V, 1.0, k16Bits),
    inputLimits(kRange200mV, 0.2, k16Bits),
};
// The parameter is the resolution: 16 bits give 65536 codes and 18 bits 262144, so the ideal gains
// at 18 bits are a quarter of those at 16. The upper gain limit of the 10 V range falls from
// 0.0004578 to 0.0001144.
template <int bits> static constexpr tAICalRange kSevenInputs[] = {
    inputLimits(kRange10V, 10.0, 1 << bits),  inputLimits(kRange5V, 5.0, 1 << bits),
    inputLimits(kRange2V, 2.0, 1 << bits),    inputLimits(kRange1V, 1.0, 1 << bits),
    inputLimits(kRange500mV, 0.5, 1 << bits), inputLimits(kRange200mV, 0.2, 1 << bits),
    inputLimits(kRange100mV, 0.1, 1 << bits),
};
// Zero output lies at code 32768, so the offset limits are 33768, 32768 and 31768 and not values
// around 0.
static constexpr tAOCalRange kFiveVoltOutputs[] = {outputLimits(1, 10.0, 32768.0)}; // unsigned codes
// A span of 0.02 gives an ideal of 3276800 codes per unit. Id 0 also belongs to the span of 20 in
// kFourOutputs, so an id has a meaning only together with its table.
static constexpr tAOCalRange kCurrentOutputs[] = {outputLimits(0, 0.02)};
// The order matters: kOneOutput and kTwoOutputs take their entries from the front, so a new range
// belongs behind the first two.
static constexpr tAOCalRange kFourOutputs[] = {outputLimits(0, 20.0), outputLimits(1, 10.0),
                                               outputLimits(5, 4.0), outputLimits(6, 2.0)};

// The first serves variant A, whose inputs end at 5 V; the second serves B to E, which also have a
// 10 V input range.
static constexpr tVoltageReference kFourVolts{4.0, 3.5}, kEightVolts{8.5, 5.0}; // for the calibration

// Holds what differs between the calibration variants; the class names common to all are added
// when kCalibrationVariants is built. The letter is not carried over, so from then on the position
// alone identifies a variant.
struct tCalibrationVariant {
    char letter;
    tCalRanges ranges; // inputs, order, required polynomials, outputs, order
    const char* calibratorClass;
    u32 informationValue;
    double currentFactor;
    const tVoltageReference& reference;
    bool hasTemperatureSensor;
};
// Both are views into kFourOutputs and not copies: the first has the span of 20, the second adds
// the span of 10.
static constexpr auto kOneOutput = std::span(kFourOutputs).first(1);
static constexpr auto kTwoOutputs = std::span(kFourOutputs).first(2);
// clang-format off
static constexpr tCalibrationVariant kCalibrations[] = {
    //    ranges                                         calibrator                            info current reference    sensor
    {'A', {kFiveVoltInputs,  3, 1, kFiveVoltOutputs, 1}, "nQVUJR100::tUJBasicBoardCalibrator",  12, 0.0,   kFourVolts,  false},
    {'B', {kFourInputs,      3, 1, kOneOutput,       1}, "nQVUJR100::tUJGoodBoardCalibrator",   12, 0.0,   kEightVolts, true},
    {'C', {kFourInputs,      3, 1, kCurrentOutputs,  1}, "nQVUJR100::tUJGoodBoardCalibrator",   12, 0.005, kEightVolts, true},
    {'D', {kSevenInputs<16>, 3, 1, kTwoOutputs,      1}, "nQVUJR100::tUJBetterBoardCalibrator", 24, 0.0,   kEightVolts, true},
    {'E', {kSevenInputs<18>, 3, 2, kFourOutputs,     1}, "nQVUJR100::tUJBestBoardCalibrator",   24, 0.0,   kEightVolts, true},
};
// clang-format on
static_assert(areInOrder(kCalibrations));

// Built at compile time in the order of kCalibrations and with its length, so a letter means the
// same row in both tables.
static constexpr auto kCalibrationVariants = [] {
    std::array<tCalibrationCaps, std::size(kCalibrations)> all{};
    // The row has to come in by reference: the result keeps a pointer to its ranges, which with a
    // copy would lead to a parameter that is gone after the call. For the same reason
    // kCalibrations must stay a static object.
    std::ranges::transform(kCalibrations, all.begin(), [](const tCalibrationVariant& variant) {
        // The sensor flag fills two members: a board with a temperature sensor also has its
        // temperature negated.
        return tCalibrationCaps{.boardCalibratorClass = variant.calibratorClass,
                                .aiDataRetrieverClass = "nQVUJX100::tPelraCalAICalibrationDataRetriever",
                                .aoDataRetrieverClass = "nQVUJX100::tPelraCalAOCalibrationDataRetriever",
                                .pwmSupervisorClass = "nQVUJR100::tCalPWMSupervisor",
                                .ranges = &variant.ranges,
                                .externalReference = &variant.reference,
                                .managerClass = "nQVUJR100::tPelraCalCalibrationManager",
                                .informationValue = variant.informationValue,
                                .hasTemperatureSensor = variant.hasTemperatureSensor,
                                .negatesTemperature = variant.hasTemperatureSensor,
                                .currentFactor = variant.currentFactor,
                                .dataUpdaterClass = "nQVUJR100::tPelraCalHOLQLoader"};
    });
    return all;
}();

// ------------------------------------------------------------------------------------------ bus and timebase

static constexpr const char* kAccessories[] = {"37-Pin TB"};
static constexpr tBusCaps bus(tBusKind kind, u32 dmaChannelCount)
{
    return {.kind = kind, .accessories = kAccessories, .dmaChannelCount = dmaChannelCount};
}
// Boards with fixed digital ports have four DMA channels, except PCI-Q301 with three; those with
// bidirectional ports have six. The letter thus follows from the bus and the digital column: a PXI
// board with digital E takes F.
static constexpr tBusCaps kBusVariants[] = {
    bus(kBusPCI, 3),        // A
    bus(kBusPCI, 6),        // B
    bus(kBusPCI, 4),        // C
    bus(kBusPCIExpress, 6), // D
    bus(kBusPXI, 6),        // E
    bus(kBusPXI, 4),        // F
    bus(kBusPXIExpress, 6), // G
};

// Divisors and names belong together by position: 20 MHz / 1 is 20MHzTimebase and 20 MHz / 200 is
// 100kHzTimebase. An entry has to be added to both arrays; the reference rates and their names are
// paired in the same way.
static constexpr u32 kDivisors[] = {1, 200};
static constexpr std::u16string_view kDividedNames[] = {u"20MHzTimebase", u"100kHzTimebase"};
static constexpr double kReferenceRates[] = {1.0e7, 2.0e7};
static constexpr std::u16string_view kReferenceRateNames[] = {u"10MHzRefClockRate", u"20MHzRefClockRate"};
// Every record points to this one object, so a change here reaches all boards. The reference clock
// rate set here is also the first of the rates listed.
static constexpr tTimebaseCaps kTimebase{.frequency = 2.0e7,
                                         .divisors = kDivisors,
                                         .dividedNames = kDividedNames,
                                         .masterNames = {},
                                         .hasReferenceClock = 1,
                                         .referenceClockRate = 1.0e7,
                                         .referenceRates = kReferenceRates,
                                         .referenceRateNames = kReferenceRateNames,
                                         .referenceClock = u"10MHzRefClock",
                                         .timebaseClass = "nQVUJX100::tFixedFreqTimebaseSubExpert",
                                         .hasExport = 1};

static constexpr double kExtraAIValues[] = {1000.0};
static constexpr tAIExtraCaps kExtraAI{kExtraAIValues, 500.0};
// A named object and not a literal, because kExtraVariants stores its address.
static constexpr double kExtraValue = 900.0;
static constexpr tDigitalExtraCaps kExtraStatic{0, 0, 0, 900.0, 900.0},
    kExtraCorrelated{1, 1, 0, 900.0, 900.0};
// The letter follows from two other columns. Boards without correlated digital take A. Of the
// rest, those without analog output take B, whose second pointer is null, and those with it take
// C: PCI-Q306 has '-' for output and so B, PCI-Q307 has an output and so C.
static constexpr tSubsystemExtraCaps kExtraVariants[] = {
    {&kExtraAI, &kExtraValue, &kExtraValue, &kExtraStatic},     // A
    {&kExtraAI, nullptr, &kExtraValue, &kExtraCorrelated},      // B
    {&kExtraAI, &kExtraValue, &kExtraValue, &kExtraCorrelated}, // C
};

// A is for PCI-Q301, C for the 37-pin forms of PCI-Q318 and PCI-Q323, D for the two UDMAR boards
// and B for all others.
static constexpr tRecordFlags kFlagVariants[] = {
    {1, 4, 0, 1, 1, 1, 0}, // A
    {1, 2, 1, 1, 1, 1, 1}, // B
    {1, 2, 1, 0, 0, 0, 1}, // C
    {0, 2, 1, 1, 0, 0, 1}, // D
};

// -------------------------------------------------------------------------------------------------- boards

namespace {
// A board as it is typed into the table, with letters in place of pointers. Callers do not get to
// see it: makeRecord turns each row into the record that the functions below hand out.
struct tModel {
    const char* name;
    // The key of findCapabilityRecord, so no two rows may share one. The 37-pin form of a board
    // has an ID and a row of its own.
    u32 productID;
    // Each letter names a row of one variant table; '-' occurs in ao and correlated only, for
    // boards that have no such part. All are plain characters, so the compiler cannot tell two
    // swapped columns apart: keep the order of the table's heading.
    char ai, ao, digital, eeprom, calibration, terminals, correlated, lineGroups, extra, bus, flags;
    const char* pinoutHelp;
};
}

// clang-format off
static constexpr tModel kModels[] = {
    // model               product  in   out  DIO  EEPR cal. term corr line extr bus  flags
    {"PCI-Q301",           0x7171, 'A', 'A', 'A', 'A', 'A', 'A', '-', 'A', 'A', 'A', 'A', "Device_Pinouts::Q301_Pinout.html"},
    {"PCI-Q306",           0x70B0, 'B', '-', 'B', 'B', 'B', 'B', 'A', 'B', 'B', 'B', 'B', "Device_Pinouts::Q306_Pinout.html"},
    {"PCI-Q307",           0x70AF, 'B', 'B', 'B', 'B', 'B', 'C', 'A', 'B', 'C', 'B', 'B', "Device_Pinouts::Q307_Pinout.html"},
    {"PCI-Q307 (37-pin)",  0x71BC, 'B', 'B', 'C', 'B', 'B', 'D', 'A', 'B', 'C', 'B', 'B', "Device_Pinouts::Q307_Pinout37.html"},
    {"PCI-Q308",           0x70F2, 'C', '-', 'D', 'B', 'B', 'E', 'B', 'B', 'B', 'B', 'B', "Device_Pinouts::Q308_Pinout.html"},
    {"PCI-Q309",           0x716C, 'D', 'B', 'B', 'B', 'B', 'F', 'A', 'B', 'C', 'B', 'B', "Device_Pinouts::Q309_Pinout.html"},
    {"PCI-Q310",           0x70AA, 'C', 'C', 'D', 'B', 'B', 'G', 'B', 'B', 'C', 'B', 'B', "Device_Pinouts::Q310_Pinout.html"},
    {"PCI-Q311",           0x716B, 'E', 'D', 'E', 'A', 'B', 'H', '-', 'C', 'A', 'C', 'B', "Device_Pinouts::Q311Pinout.html"},
    {"PCI-Q312",           0x7279, 'B', 'E', 'F', 'A', 'B', 'I', '-', 'C', 'A', 'C', 'B', "Device_Pinouts::Q312_Pinout.html"},
    {"PCI-Q313",           0x7209, 'B', 'E', 'F', 'A', 'B', 'I', '-', 'C', 'A', 'C', 'B', "Device_Pinouts::Q313_Pinout.html"},
    {"PCI-Q314",           0x7281, 'F', 'D', 'E', 'A', 'B', 'J', '-', 'C', 'A', 'C', 'B', "Device_Pinouts::Q314_Pinout.html"},
    {"PCI-Q315",           0x720B, 'G', 'F', 'F', 'A', 'C', 'K', '-', 'C', 'A', 'C', 'B', "Device_Pinouts::Q315_Pinout.html"},
    {"PCI-Q316",           0x727B, 'G', 'F', 'F', 'A', 'C', 'K', '-', 'C', 'A', 'C', 'B', "Device_Pinouts::Q316_Pinout.html"},
    {"PCI-Q317",           0x70B4, 'H', '-', 'B', 'B', 'D', 'B', 'C', 'B', 'B', 'B', 'B', "Device_Pinouts::Q317_Pinout.html"},
    {"PCI-Q318",           0x70B8, 'H', 'G', 'B', 'B', 'D', 'C', 'C', 'B', 'C', 'B', 'B', "Device_Pinouts::Q318_Pinout.html"},
    {"PCI-Q318 (37-pin)",  0x71BD, 'H', 'G', 'C', 'B', 'D', 'L', 'C', 'B', 'C', 'B', 'C', "Device_Pinouts::Q318_Pinout.html"},
    {"PCI-Q319",           0x70B7, 'I', '-', 'D', 'B', 'D', 'E', 'D', 'B', 'B', 'B', 'B', "Device_Pinouts::Q319_Pinout.html"},
    {"PCI-Q320",           0x71E0, 'J', 'G', 'B', 'B', 'D', 'F', 'C', 'B', 'C', 'B', 'B', "Device_Pinouts::Q320Pinout.html"},
    {"PCI-Q321",           0x70AB, 'I', 'H', 'D', 'B', 'D', 'G', 'D', 'B', 'C', 'B', 'B', "Device_Pinouts::Q321_Pinout.html"},
    {"PCI-Q322",           0x70B6, 'K', '-', 'B', 'B', 'E', 'B', 'C', 'B', 'B', 'B', 'B', "Device_Pinouts::Q322_Pinout.html"},
    {"PCI-Q323",           0x70BD, 'K', 'I', 'B', 'B', 'E', 'C', 'C', 'B', 'C', 'B', 'B', "Device_Pinouts::Q323_Pinout.html"},
    {"PCI-Q323 (37-pin)",  0x71BE, 'K', 'I', 'C', 'B', 'E', 'L', 'C', 'B', 'C', 'B', 'C', "Device_Pinouts::Q323_Pinout.html"},
    {"PCI-Q324",           0x70BC, 'L', '-', 'D', 'B', 'E', 'E', 'D', 'B', 'B', 'B', 'B', "Device_Pinouts::Q324_Pinout.html"},
    {"PCI-Q325",           0x70AC, 'L', 'J', 'D', 'B', 'E', 'G', 'D', 'B', 'C', 'B', 'B', "Device_Pinouts::Q325_Pinout.html"},
    {"PCI-UDMAR",          0x7307, 'B', 'B', 'C', 'B', 'B', 'D', 'A', 'B', 'C', 'B', 'D', ""},
    {"PCI-UDMAR68",        0x7352, 'B', 'B', 'B', 'B', 'B', 'C', 'A', 'B', 'C', 'B', 'D', "Device_Pinouts::Q307_Pinout.html"},
    {"PCIe-Q318",          0x717D, 'H', 'G', 'B', 'B', 'D', 'C', 'C', 'B', 'C', 'D', 'B', "Device_Pinouts::Q318_Pinout.html"},
    {"PCIe-Q321",          0x717F, 'I', 'H', 'D', 'B', 'D', 'G', 'D', 'B', 'C', 'D', 'B', "Device_Pinouts::Q321_Pinout.html"},
    {"PXI-Q306",           0x70AE, 'B', '-', 'B', 'B', 'B', 'M', 'A', 'B', 'B', 'E', 'B', "Device_Pinouts::Q306_Pinout.html"},
    {"PXI-Q307",           0x70B5, 'B', 'B', 'B', 'B', 'B', 'N', 'A', 'B', 'C', 'E', 'B', "Device_Pinouts::Q307_Pinout.html"},
    {"PXI-Q308",           0x70F3, 'C', '-', 'D', 'B', 'B', 'O', 'B', 'B', 'B', 'E', 'B', "Device_Pinouts::Q308_Pinout.html"},
    {"PXI-Q309",           0x716D, 'D', 'B', 'B', 'B', 'B', 'P', 'A', 'B', 'C', 'E', 'B', "Device_Pinouts::Q309_Pinout.html"},
    {"PXI-Q310",           0x70B1, 'C', 'C', 'D', 'B', 'B', 'Q', 'B', 'B', 'C', 'E', 'B', "Device_Pinouts::Q310_Pinout.html"},
    {"PXI-Q311",           0x7177, 'E', 'D', 'E', 'A', 'B', 'R', '-', 'C', 'A', 'F', 'B', "Device_Pinouts::Q311Pinout.html"},
    {"PXI-Q312",           0x727A, 'B', 'E', 'F', 'A', 'B', 'S', '-', 'C', 'A', 'F', 'B', "Device_Pinouts::Q312_Pinout.html"},
    {"PXI-Q313",           0x720A, 'B', 'E', 'F', 'A', 'B', 'S', '-', 'C', 'A', 'F', 'B', "Device_Pinouts::Q313_Pinout.html"},
    {"PXI-Q314",           0x7282, 'F', 'D', 'E', 'A', 'B', 'T', '-', 'C', 'A', 'F', 'B', "Device_Pinouts::Q314_Pinout.html"},
    {"PXI-Q315",           0x720C, 'G', 'F', 'F', 'A', 'C', 'U', '-', 'C', 'A', 'F', 'B', "Device_Pinouts::Q315_Pinout.html"},
    {"PXI-Q316",           0x727C, 'G', 'F', 'F', 'A', 'C', 'U', '-', 'C', 'A', 'F', 'B', "Device_Pinouts::Q316_Pinout.html"},
    {"PXI-Q317",           0x70B9, 'H', '-', 'B', 'B', 'D', 'M', 'C', 'B', 'B', 'E', 'B', "Device_Pinouts::Q317_Pinout.html"},
    {"PXI-Q318",           0x70AD, 'H', 'G', 'B', 'B', 'D', 'N', 'C', 'B', 'C', 'E', 'B', "Device_Pinouts::Q318_Pinout.html"},
    {"PXI-Q319",           0x70BA, 'I', '-', 'D', 'B', 'D', 'O', 'D', 'B', 'B', 'E', 'B', "Device_Pinouts::Q319_Pinout.html"},
    {"PXI-Q320",           0x71E1, 'J', 'G', 'B', 'B', 'D', 'P', 'C', 'B', 'C', 'E', 'B', "Device_Pinouts::Q320Pinout.html"},
    {"PXI-Q321",           0x70B2, 'I', 'H', 'D', 'B', 'D', 'Q', 'D', 'B', 'C', 'E', 'B', "Device_Pinouts::Q321_Pinout.html"},
    {"PXI-Q322",           0x70BB, 'K', '-', 'B', 'B', 'E', 'M', 'C', 'B', 'B', 'E', 'B', "Device_Pinouts::Q322_Pinout.html"},
    {"PXI-Q323",           0x70BF, 'K', 'I', 'B', 'B', 'E', 'N', 'C', 'B', 'C', 'E', 'B', "Device_Pinouts::Q323_Pinout.html"},
    {"PXI-Q324",           0x70BE, 'L', '-', 'D', 'B', 'E', 'O', 'D', 'B', 'B', 'E', 'B', "Device_Pinouts::Q324_Pinout.html"},
    {"PXI-Q325",           0x70B3, 'L', 'J', 'D', 'B', 'E', 'Q', 'D', 'B', 'C', 'E', 'B', "Device_Pinouts::Q325_Pinout.html"},
    {"PXIe-Q318",          0x72E8, 'H', 'G', 'B', 'B', 'D', 'N', 'C', 'B', 'C', 'G', 'B', "Device_Pinouts::Q318_Pinout.html"},
    {"PXIe-Q321",          0x72E9, 'I', 'H', 'D', 'B', 'D', 'Q', 'D', 'B', 'C', 'G', 'B', "Device_Pinouts::Q321_Pinout.html"},
};
// clang-format on

static consteval tDeviceCapabilityRecord makeRecord(const tModel& model)
{
    // For PCI-Q308 the letters lead to no analog output, a 32-line first port, correlated samples
    // of width 4 at up to 1.0e6, and a PCI bus with six DMA channels. Line group count and
    // timebase are the same for all boards and have no column.
    return {.modelName = model.name,
            .productID = model.productID,
            .pinoutHelp = model.pinoutHelp,
            .ai = getVariant(kAIVariants, model.ai),
            .ao = getVariant(kAOVariants, model.ao),
            .digital = getVariant(kDigitalVariants, model.digital),
            .eeprom = getVariant(kEEPROMVariants, model.eeprom),
            .calibration = getVariant(kCalibrationVariants, model.calibration),
            .terminals = getVariant(kTerminalVariants, model.terminals),
            .correlatedDigital = getVariant(kCorrelatedVariants, model.correlated),
            .lineGroups = {getVariant(kLineGroupVariants, model.lineGroups), 1},
            .extra = getVariant(kExtraVariants, model.extra),
            .timebase = &kTimebase,
            .bus = getVariant(kBusVariants, model.bus),
            .flags = getVariant(kFlagVariants, model.flags)};
}
// Made during compilation, in the order of kModels. Nothing has to run before the first use, and
// pointers to the records stay valid because the array is static.
static constexpr auto kRecords = []() consteval
{
    std::array<tDeviceCapabilityRecord, std::size(kModels)> records{};
    for (std::size_t index = 0; index < records.size(); ++index) records[index] = makeRecord(kModels[index]);
    return records;
}
();

// The span looks into the constant records; the caller gets no copy and owns nothing.
std::span<const tDeviceCapabilityRecord> getCapabilityRecords()
{
    return kRecords;
}

u32 getCapabilityRecordCount()
{
    return kRecords.size();
}

// Takes the first row with that ID. With a negative status it returns null and leaves the status
// as it is; otherwise an unknown ID gives null and -223747, the code that
// findCounterDeviceDescriptor uses too.
const tDeviceCapabilityRecord* findCapabilityRecord(u32 productID, i32& status)
{
    if (status < 0) return nullptr;
    const auto found = std::ranges::find(kRecords, productID, &tDeviceCapabilityRecord::productID);
    if (found != kRecords.end()) return &*found;
    status = -223747;
    return nullptr;
}
