// Channels, terminals and connectors of the board models. Channel lists follow patterns, so they are
// computed.
#include "source/qvtarvrlp/channelLists.h"
#include "source/qvtarvrlp/variants.h"

#include <array>

// ------------------------------------------------------------------------------------------------- names

struct tNumberedName {
    char16_t text[16] = {};
    u32 length = 0;

    constexpr void append(std::u16string_view part)
    {
        for (char16_t unit : part) text[length++] = unit;
    }
    constexpr void append(u32 number)
    {
        if (number >= 10) text[length++] = static_cast<char16_t>(u'0' + number / 10);
        text[length++] = static_cast<char16_t>(u'0' + number % 10);
    }
    constexpr std::u16string_view view() const { return {text, length}; }
};

template <u32 count> static constexpr std::array<tNumberedName, count> numbered(std::u16string_view stem)
{
    std::array<tNumberedName, count> names;
    for (u32 number = 0; number < count; ++number) {
        names[number].append(stem);
        names[number].append(number);
    }
    return names;
}

// ---------------------------------------------------------------------------------------- analog channels

static constexpr u32 kMaximumInputs = 80;
static constexpr char kAIExpert[] = "nQVUJX100::tAIDeviceExpert";
static constexpr auto kInputNames = numbered<kMaximumInputs>(u"ai");
static constexpr auto kOutputNames = numbered<4>(u"ao");

template <u32 count> static constexpr std::array<tAIChannelCaps, count> voltageInputs(u32 pairOffset)
{
    std::array<tAIChannelCaps, count> channels{};
    for (u32 input = 0; input < count; ++input) {
        // The second half of each group holds the negative inputs of the first half's pairs.
        const bool startsPair = input % (2 * pairOffset) < pairOffset;
        channels[input] = {{kAIChannel, kInputNames[input].view(), kUserChannel,
                            startsPair ? &kAllConfigurations : &kSingleEndedConfigurations, &kInputUsages,
                            kAIExpert},
                           input,
                           kChosenByConfiguration,
                           kAISense,
                           nullptr,
                           1,
                           ""};
    }
    return channels;
}

template <u32 count> static constexpr std::array<tAIChannelCaps, count> currentInputs()
{
    std::array<tAIChannelCaps, count> channels{};
    for (u32 input = 0; input < count; ++input)
        channels[input] = {{kAIChannel, kInputNames[input].view(), kUserChannel, &kDifferentialOnly,
                            &kCurrentInputUsages, kAIExpert},
                           input,
                           kChosenByConfiguration,
                           kAISense,
                           nullptr,
                           1,
                           "nQVUJX100::nCurrentSensor::tSensorChannelARI"};
    return channels;
}

static constexpr auto kWideInputs = voltageInputs<kMaximumInputs>(8);
static constexpr auto kNarrowInputs = voltageInputs<8>(4);
static constexpr auto kCurrentInputs = currentInputs<8>();

static constexpr tAIChannelCaps internal(std::u16string_view name, u32 positive, u32 negative)
{
    return {{kAIChannel, name, kInternalChannel,
             name.ends_with(u"_vs_aignd") ? &kReferencedOnly : &kDifferentialOnly, &kCalibrationInputUsages,
             kAIExpert},
            positive,
            negative,
            kChosenByConfiguration,
            nullptr,
            1,
            ""};
}

static constexpr tAIChannelCaps kInternalInputs[] = {
    internal(u"_ai0_vs_calSrcHi", 0, kSourceHigh),
    internal(u"_aignd_vs_aignd", kAIGround, kAIGround),
    internal(u"_ao0_vs_aognd", kOutput0, kAOGround),
    internal(u"_ao1_vs_aognd", kOutput0 + 1, kAOGround),
    internal(u"_ao2_vs_aognd", kOutput0 + 2, kAOGround),
    internal(u"_ao3_vs_aognd", kOutput0 + 3, kAOGround),
    internal(u"_calref_vs_aignd", kCalRef, kAIGround),
    internal(u"_aignd_vs_aisense", kAIGround, kAISense),
    internal(u"_aignd_vs_aisense2", kAIGround, kAISense2),
    internal(u"_ai8_vs_calSrcHi", 8, kSourceHigh),
    internal(u"_calSrcHi_vs_calSrcHi", kSourceHigh, kSourceHigh),
    internal(u"_calref_vs_calSrcHi", kCalRef, kSourceHigh),
    internal(u"_aignd_vs_calSrcHi", kAIGround, kSourceHigh),
    internal(u"_calSrcLo_vs_aignd", kSourceLow, kAIGround),
    internal(u"_calSrcMid_vs_aignd", kSourceMid, kAIGround),
    internal(u"_calSrcHi_vs_aignd", kSourceHigh, kAIGround),
};

// The internal inputs of a board with so many outputs. The simple board has one calibration source only.
template <u32 outputCount, bool simple> static constexpr auto internalInputs()
{
    std::array<tAIChannelCaps, 12 + outputCount - 3 * simple> channels{};
    u32 count = 0;
    for (const tAIChannelCaps& channel : kInternalInputs) {
        const u32 input = channel.positiveInput;
        if (input >= kOutput0 + outputCount) continue;
        if (simple && (input == kSourceLow || input == kSourceMid || channel.negativeInput == kAISense2))
            continue;
        channels[count++] = channel;
    }
    return channels;
}
static constexpr auto kSimpleInternalInputs = internalInputs<2, true>();
static constexpr auto kInternalInputs0 = internalInputs<0, false>();
static constexpr auto kInternalInputs2 = internalInputs<2, false>();
static constexpr auto kInternalInputs4 = internalInputs<4, false>();

static constexpr tChannelNamePair kSensorPair{3, u""};
static constexpr tAIChannelCaps kTemperatureSensor{{kAIChannel, u"_boardTempSensor_vs_aignd",
                                                    kInternalChannel, &kReferencedOnly,
                                                    &kCalibrationInputUsages, kAIExpert},
                                                   kBoardTemperature,
                                                   kAIGround,
                                                   kChosenByConfiguration,
                                                   &kSensorPair,
                                                   1,
                                                   "nQVUJX100::nICTempSensor::tSensorChannelARI"};
static constexpr tAIChannelCaps kGhost{
    {kAIChannel, u"_ghost", kGhostChannel, &kReferencedOnly, &kCalibrationInputUsages, kAIExpert},
    kGhostInput,
    kGhostInput,
    kChosenByConfiguration,
    nullptr,
    1,
    ""};
static constexpr tAIChannelCaps kSpecialInputs[] = {kTemperatureSensor, kGhost};
// The codes of the backplane input are a free choice: no board's multiplexer is known to select it.
static constexpr tAIChannelCaps kPXISpecialInputs[] = {
    kTemperatureSensor, internal(u"_PXI_VORMbackplane_vs_aignd", 269, 270), kGhost};

static constexpr std::array<tAOChannelCaps, 4> outputs(const tCodeList& usages)
{
    std::array<tAOChannelCaps, 4> channels{};
    for (u32 index = 0; index < channels.size(); ++index)
        channels[index] = {{kAOChannel, kOutputNames[index].view(), kUserChannel, &kReferencedOnly, &usages,
                            "nQVUJX100::tAODeviceExpert"},
                           index};
    return channels;
}
static constexpr auto kVoltageOutputs = outputs(kVoltageOutputUsages);
static constexpr auto kCurrentOutputs = outputs(kCurrentOutputUsages);

// ------------------------------------------------------------------------------------ digital and counters

static constexpr const char* kPFINames[] = {"PFI0",  "PFI1",  "PFI2",  "PFI3", "PFI4",  "PFI5",
                                            "PFI6",  "PFI7",  "PFI8",  "PFI9", "PFI10", "PFI11",
                                            "PFI12", "PFI13", "PFI14", "PFI15"};

// The ports of a board by their line counts. Port 0 is subdevice 0; the ports after it share subdevice 1,
// which counts its lines on. Their first line is the terminal `firstPFI`.
struct tPortLayout {
    u32 lineCounts[3];
    u32 firstPFI;
    const char* portExpert;
    const char* pfiExpert;

    constexpr u32 lineCount() const { return lineCounts[0] + lineCounts[1] + lineCounts[2]; }
    constexpr u32 portCount() const { return lineCounts[2] ? 3 : 2; }
};
static constexpr char kCorrelatedExpert[] = "nQVUJX100::tCDIODeviceExpert";
static constexpr tPortLayout kPorts2And8{{2, 8, 0}, 0, kCorrelatedExpert, kCorrelatedExpert};
static constexpr tPortLayout kPorts8{{8, 8, 8}, 0, kCorrelatedExpert, kCorrelatedExpert};
static constexpr tPortLayout kPorts32{{32, 8, 8}, 0, kCorrelatedExpert, kCorrelatedExpert};
// Fixed directions: the inputs are wired to PFI0 to PFI5, the outputs to PFI6 to PFI9.
static constexpr tPortLayout kFixedPorts{
    {6, 4, 0}, 6, "nQVUJX100::tTARVDigDeviceExpert", "nQVUJX100::tNonTristatingDigDeviceExpert"};

static constexpr auto kPortNames = numbered<3>(u"port");
template <const tPortLayout& ports> static constexpr auto kLineNames = [] {
    std::array<tNumberedName, ports.lineCount()> names;
    u32 count = 0;
    for (u32 port = 0; port < 3; ++port) {
        for (u32 line = 0; line < ports.lineCounts[port]; ++line) {
            tNumberedName& name = names[count++];
            name = kPortNames[port];
            name.append(u"/line");
            name.append(line);
        }
    }
    return names;
}();

template <const tPortLayout& ports> static constexpr auto kLines = [] {
    std::array<tDigitalChannelCaps, ports.lineCount()> lines{};
    for (u32 index = 0; index < lines.size(); ++index) {
        const bool isPFI = index >= ports.lineCounts[0];
        const u32 line = isPFI ? index - ports.lineCounts[0] : index;
        lines[index] = {{kDigitalChannel, kLineNames<ports>[index].view(), kUserChannel, &kNoConfigurations,
                         &kDigitalUsages, isPFI ? ports.pfiExpert : ports.portExpert},
                        1,
                        isPFI,
                        line,
                        isPFI ? kPFINames[ports.firstPFI + line] : nullptr,
                        0,
                        {}};
    }
    return lines;
}();

template <const tPortLayout& ports> static constexpr auto kDigitalChannels = [] {
    std::array<tDigitalChannelCaps, ports.portCount() + ports.lineCount()> channels{};
    u32 count = 0, firstLine = 0;
    for (u32 port = 0; port < ports.portCount(); ++port) {
        const auto lines = std::span(kLines<ports>).subspan(firstLine, ports.lineCounts[port]);
        channels[count++] = {
            {kDigitalChannel, kPortNames[port].view(), kUserChannel, &kNoConfigurations, &kDigitalUsages, ""},
            0,
            port > 0,
            lines[0].line,
            nullptr,
            1,
            lines};
        for (const tDigitalChannelCaps& line : lines) channels[count++] = line;
        firstLine += ports.lineCounts[port];
    }
    return channels;
}();

static constexpr char kCounterExpert[] = "nQVYTRX100::tYTRCounterDeviceExpert";
static constexpr tCounterChannelCaps kCounters[] = {
    {{kCounterChannel, u"ctr0", kUserChannel, &kNoConfigurations, &kFirstCounterUsages, kCounterExpert}},
    {{kCounterChannel, u"ctr1", kUserChannel, &kNoConfigurations, &kSecondCounterUsages, kCounterExpert}},
    {{kCounterChannel, u"freqout", kUserChannel, &kNoConfigurations, &kFrequencyOutputUsages,
      "nQVUJX100::tDravikFREQOUTDeviceExpert"}},
};

// --------------------------------------------------------------------------------------------- connectors

// The first pins of a 68-pin connector are known. The others only appear in texts and take the free numbers
// from above.
static constexpr auto k68Pins = [] {
    constexpr u32 kKnown[] = {68, 33, 65, 30, 28};
    std::array<tConnectorPin, kMaximumInputs> pins{};
    u32 next = 0, free = 67;
    for (u32 input = 0; input < pins.size(); ++input) {
        if (input == 16) next = 0, free = 67; // the second connector
        while (std::ranges::find(kKnown, free) != std::end(kKnown)) --free;
        pins[input] = {input, input < 16 ? u"Connector 0" : u"Connector 1",
                       next < std::size(kKnown) ? kKnown[next] : free--};
        ++next;
    }
    return pins;
}();
static constexpr auto k37Pins = [] {
    std::array<tConnectorPin, 16> pins{};
    for (u32 input = 0; input < pins.size(); ++input) pins[input] = {input, u"", input + 1};
    return pins;
}();

static constexpr const char* kPXI68Accessories[] = {
    "TB Requires PXI VHDCI", "68-Pin TB",           "68-Pin SC",
    "Base 68-Pin BNC",       "Extended 68-Pin BNC", "68-Pin VUR16"};
static constexpr auto k68Accessories = std::span(kPXI68Accessories).subspan(1);
static constexpr const char* kExtendedAccessories[] = {"68-Pin Extended AI"};
static constexpr const char* k37Accessories[] = {"37-Pin TB"};
static constexpr const char* kPXI37Accessories[] = {"37-Pin TB PXI"};

static constexpr tTerminalNames kOneConnector[] = {k68Accessories};
static constexpr tTerminalNames kTwoConnectors[] = {k68Accessories, k68Accessories};
static constexpr tTerminalNames kExtendedConnectors[] = {k68Accessories, kExtendedAccessories};
static constexpr tTerminalNames kPXIOneConnector[] = {kPXI68Accessories};
static constexpr tTerminalNames kPXITwoConnectors[] = {kPXI68Accessories, k68Accessories};
static constexpr tTerminalNames kPXIExtendedConnectors[] = {kPXI68Accessories, kExtendedAccessories};
static constexpr tTerminalNames kDSubConnector[] = {k37Accessories};
static constexpr tTerminalNames kPXIDSubConnector[] = {kPXI37Accessories};

// ---------------------------------------------------------------------------------------------- variants

static constexpr char k37PinWithoutBus[] = "nQVUJR100::tNoKLAV37PinRoutableRegistrar";
static constexpr char kPCI[] = "nQVUJR100::tKLAVRoutableRegistrar";
static constexpr char kPCI37Pin[] = "nQVUJR100::tKLAV37PinRoutableRegistrar";
static constexpr char kPXI[] = "nQVUJR100::tPXIRoutableRegistrar";
static constexpr char kPXI37Pin[] = "nQVUJR100::tPXI37PinRoutableRegistrar";

using tInputs = std::span<const tAIChannelCaps>;
using tLines = std::span<const tDigitalChannelCaps>;

static constexpr tTerminalCaps terminals(const char* registrar, tInputs inputs, tInputs internalInputs,
                                         tInputs special, std::span<const tAOChannelCaps> outputs,
                                         tLines lines, std::span<const tTerminalNames> accessories,
                                         u32 connectorVariant)
{
    const bool has68Pins = accessories[0].size() > 1;
    return {.registrarClass = registrar,
            .hasTriggerBus = registrar != k37PinWithoutBus,
            .aiChannels = inputs,
            .internalChannels = internalInputs,
            .specialChannels = special,
            .aoChannels = outputs,
            .digitalChannels = lines,
            .counters = kCounters,
            .pins =
                has68Pins ? std::span(k68Pins).first(inputs.size()) : std::span(k37Pins).first(inputs.size()),
            .accessories = accessories,
            .connectorVariant = connectorVariant,
            .has68Pins = has68Pins};
}

static constexpr tInputs k4Current = std::span(kCurrentInputs).first(4), k8Current = kCurrentInputs;
static constexpr tInputs k8Inputs = kNarrowInputs, k80Inputs = kWideInputs;
static constexpr tInputs k16Inputs = k80Inputs.first(16), k32Inputs = k80Inputs.first(32);
static constexpr std::span<const tAOChannelCaps> kNoAO, k4AO = kVoltageOutputs, k2AO = k4AO.first(2);
static constexpr std::span<const tAOChannelCaps> k2Current = std::span(kCurrentOutputs).first(2);
static constexpr tLines kFixed = kDigitalChannels<kFixedPorts>, k2And8 = kDigitalChannels<kPorts2And8>;
static constexpr tLines k8DIO = kDigitalChannels<kPorts8>, k32DIO = kDigitalChannels<kPorts32>;

// clang-format off
constexpr std::array<tTerminalCaps, 21> kTerminalVariants{
    //        registrar         inputs     internal               special            outputs    digital  connectors              variant
    terminals(k37PinWithoutBus, k16Inputs, kSimpleInternalInputs, {},                k2AO,      kFixed,  kDSubConnector,         3), // A
    terminals(kPCI,             k16Inputs, kInternalInputs0,      kSpecialInputs,    kNoAO,     k8DIO,   kOneConnector,          0), // B
    terminals(kPCI,             k16Inputs, kInternalInputs2,      kSpecialInputs,    k2AO,      k8DIO,   kOneConnector,          0), // C
    terminals(kPCI,             k16Inputs, kInternalInputs2,      kSpecialInputs,    k2AO,      k2And8,  kDSubConnector,         3), // D
    terminals(kPCI,             k32Inputs, kInternalInputs0,      kSpecialInputs,    kNoAO,     k32DIO,  kTwoConnectors,         0), // E
    terminals(kPCI,             k80Inputs, kInternalInputs2,      kSpecialInputs,    k2AO,      k8DIO,   kExtendedConnectors,    1), // F
    terminals(kPCI,             k32Inputs, kInternalInputs4,      kSpecialInputs,    k4AO,      k32DIO,  kTwoConnectors,         0), // G
    terminals(kPCI37Pin,        k8Inputs,  kInternalInputs4,      kSpecialInputs,    k4AO,      kFixed,  kDSubConnector,         2), // H
    terminals(kPCI37Pin,        k16Inputs, kInternalInputs2,      kSpecialInputs,    k2AO,      kFixed,  kDSubConnector,         3), // I
    terminals(kPCI37Pin,        k4Current, kInternalInputs4,      kSpecialInputs,    k4AO,      kFixed,  kDSubConnector,         2), // J
    terminals(kPCI37Pin,        k8Current, kInternalInputs2,      kSpecialInputs,    k2Current, kFixed,  kDSubConnector,         0), // K
    terminals(kPCI,             k16Inputs, kInternalInputs2,      kSpecialInputs,    k2AO,      k2And8,  kDSubConnector,         0), // L
    terminals(kPXI,             k16Inputs, kInternalInputs0,      kPXISpecialInputs, kNoAO,     k8DIO,   kPXIOneConnector,       0), // M
    terminals(kPXI,             k16Inputs, kInternalInputs2,      kPXISpecialInputs, k2AO,      k8DIO,   kPXIOneConnector,       0), // N
    terminals(kPXI,             k32Inputs, kInternalInputs0,      kPXISpecialInputs, kNoAO,     k32DIO,  kPXITwoConnectors,      0), // O
    terminals(kPXI,             k80Inputs, kInternalInputs2,      kPXISpecialInputs, k2AO,      k8DIO,   kPXIExtendedConnectors, 1), // P
    terminals(kPXI,             k32Inputs, kInternalInputs4,      kPXISpecialInputs, k4AO,      k32DIO,  kPXITwoConnectors,      0), // Q
    terminals(kPXI37Pin,        k8Inputs,  kInternalInputs4,      kSpecialInputs,    k4AO,      kFixed,  kPXIDSubConnector,      2), // R
    terminals(kPXI37Pin,        k16Inputs, kInternalInputs2,      kSpecialInputs,    k2AO,      kFixed,  kPXIDSubConnector,      3), // S
    terminals(kPXI37Pin,        k4Current, kInternalInputs4,      kSpecialInputs,    k4AO,      kFixed,  kPXIDSubConnector,      2), // T
    terminals(kPXI37Pin,        k8Current, kInternalInputs2,      kSpecialInputs,    k2Current, kFixed,  kPXIDSubConnector,      0), // U
};
// clang-format on
