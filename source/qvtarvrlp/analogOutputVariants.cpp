// Analog output of the board models.
#include "source/qvtarvrlp/variants.h"

// The lists below are cut out by position. A value inserted here shifts them, so that k5V, for
// instance, would no longer be 5 V.
static constexpr double kReferences[] = {1.0, 2.0, 5.0, 10.0};
static constexpr auto k5V = std::span(kReferences).subspan(2, 1);
static constexpr auto k10V = std::span(kReferences).subspan(3, 1);
// Starts at index 2 and takes two values: 5 and 10 V.
static constexpr auto k5VAnd10V = std::span(kReferences).subspan(2, 2);
static constexpr auto kFourReferences = std::span(kReferences).first(4);

// Zero must stay first: outputs without a selectable offset take just the first value.
static constexpr double kOffsetValues[] = {0.0, 5.0};
static constexpr const char* kTwoChannelSources[] = {"APFI0", "ao0", "ao1"};
// The terminals stand before the outputs, so that the first one or two entries serve as a list of
// terminals alone.
static constexpr const char* kFourChannelSources[] = {"APFI0", "APFI1", "ao0", "ao1", "ao2", "ao3"};

// Shortest update period in ticks of the 20 MHz timebase. It is known that the boards have 24, 40 or 20, but
// not which has which. The assignment follows the converters: boards without external references are the slow
// ones, and four channels share the bus that two have to themselves; 833 kS/s, 500 kS/s and 1 MS/s.
static constexpr u32 kSlowTwoChannels = 24, kSlowFourChannels = 40, kFast = 20;

// The order is enabled, upper bound, low, high: the outputs drive 0 to 20 mA.
static constexpr tAOCurrentCaps kCurrentCaps{1, 0.02, 0.0, 0.02};

static constexpr tAOClasses kClasses{
    .dac = "nQVUJR100::tBaseAO_DACSupervisor",
    .fifo = "nQVUJR100::tBaseAO_FIFOSupervisor",
    .groundReference = "nQVUJR100::tBaseAOGroundRefSupervisor",
    .memoryMapped = "nQVUJR100::tGenericAOMemoryMappedSupervisor<nQVUJP100::tDravikAOMemoryMappedWriter>",
    .timingController = "nQVUJR100::tBaseAOTimingControllerSupervisor",
    .dacTransfer = "nQVUJR100::tBaseAO_DACTransferSupervisor",
    .timingExpert = "nQVUJX100::tAOTimingExpert",
};

// Hardware-timed voltage outputs of +-10 V; the other kinds change some of it.
static constexpr tAOCaps timedOutput(u32 channelCount, u32 minimumUpdatePeriod)
{
    // The period given holds for all channels together. The one-channel period of 0 means that a
    // single channel is no faster; referencedOutput replaces it.
    return {.fifoDepth = 8191,
            .sampleGranularity = 1,
            .channelCount = channelCount,
            .hasUnsignedCodes = 0,
            .isUnipolar = 0,
            .unipolarHigh = 0.0,
            .unipolarLow = 0.0,
            .isBipolar = 1,
            .high = 10.0,
            .low = -10.0,
            .references = k10V,
            .hasExternalReference = 0,
            .externalReferenceHigh = 0.0,
            .externalReferenceLow = 0.0,
            .externalReferences = {},
            .offsets = std::span(kOffsetValues).first(1),
            .externalOffsetHigh = 0.0,
            .externalOffsetLow = 0.0,
            .externalOffsets = {},
            .current = nullptr,
            .maximumChunkCount = 0xFFFFFFFF,
            .minimumSamples = 2,
            .maximumChunk = 0xFFFFFFFF,
            .minimumStartDelay = 2,
            .maximumStartDelay = 0xFFFFFFFF,
            .minimumUpdateDivisor = 2,
            .hasBufferedTransfers = 2,
            .minimumUpdatePeriod = minimumUpdatePeriod,
            .maximumUpdateDivisor = 0xFFFFFFFF,
            .minimumOneChannelPeriod = 0,
            .userModeStream = 0,
            .classes = &kClasses,
            .usesUpperStaticControl = 0,
            .dacMode = 1};
}

// Pulse-width modulators without a clock.
static constexpr tAOCaps untimedOutput()
{
    // The update divisor of 0 marks the outputs as having no hardware timing, and the delays,
    // chunks and periods are 0 along with it. The range is +-5 V, so the only reference is 5 V.
    return {.fifoDepth = 0,
            .sampleGranularity = 0,
            .channelCount = 2,
            .hasUnsignedCodes = 1,
            .isUnipolar = 0,
            .unipolarHigh = 0.0,
            .unipolarLow = 0.0,
            .isBipolar = 1,
            .high = 5.0,
            .low = -5.0,
            .references = k5V,
            .hasExternalReference = 0,
            .externalReferenceHigh = 0.0,
            .externalReferenceLow = 0.0,
            .externalReferences = {},
            .offsets = std::span(kOffsetValues).first(1),
            .externalOffsetHigh = 0.0,
            .externalOffsetLow = 0.0,
            .externalOffsets = {},
            .current = nullptr,
            .maximumChunkCount = 0,
            .minimumSamples = 0,
            .maximumChunk = 0,
            .minimumStartDelay = 0,
            .maximumStartDelay = 0,
            .minimumUpdateDivisor = 0,
            .hasBufferedTransfers = 0,
            .minimumUpdatePeriod = 0,
            .maximumUpdateDivisor = 0,
            .minimumOneChannelPeriod = 0,
            .userModeStream = 3,
            .classes = &kClasses,
            .usesUpperStaticControl = 0,
            .dacMode = 0};
}

static constexpr tAOCaps currentOutput()
{
    // Starts from a complete voltage output and changes only what differs, so a change in
    // timedOutput reaches this kind, too.
    tAOCaps caps = timedOutput(2, kSlowTwoChannels);
    caps.isUnipolar = 1;
    caps.unipolarHigh = 0.02;
    // Turns off the bipolar range, whose limits stay at +-10 from timedOutput; the unipolar range
    // from 0 to 0.02 A takes its place.
    caps.isBipolar = 0;
    caps.current = &kCurrentCaps;
    return caps;
}

// Outputs that also take their reference from a terminal.
static constexpr tAOCaps referencedOutput(u32 channelCount, tTerminalNames references)
{
    // Both channel counts get the same period, unlike the slow outputs, where four channels need
    // 40 ticks instead of 24.
    tAOCaps caps = timedOutput(channelCount, kFast);
    caps.references = k5VAnd10V;
    caps.hasExternalReference = 1;
    // A tenth above the 10 V of the largest internal reference, in both directions.
    caps.externalReferenceHigh = 11.0;
    caps.externalReferenceLow = -11.0;
    // Only a view of the names is kept, so the caller must pass an array that lives as long as the
    // record.
    caps.externalReferences = references;
    // One channel alone may update every 7 ticks, or 350 ns at 20 MHz, against 20 ticks or 1 us
    // for all channels.
    caps.minimumOneChannelPeriod = 7;
    return caps;
}

// And their offset, which terminals and the other channels may give.
static constexpr tAOCaps offsetOutput(u32 channelCount, tTerminalNames sources)
{
    // The same list serves as sources of the reference here and of the offset below.
    tAOCaps caps = referencedOutput(channelCount, sources);
    // Replaces the 5 and 10 V set by referencedOutput, so this must come after that call.
    caps.references = kFourReferences;
    caps.offsets = kOffsetValues;
    caps.externalOffsetHigh = 11.0;
    caps.externalOffsetLow = -11.0;
    caps.externalOffsets = sources;
    caps.usesUpperStaticControl = 1;
    return caps;
}

// The position stands for the letter of the variant. A surplus entry does not compile, but a
// missing one would leave a record of defaults and zeros at the end. C and D are equal on purpose
// of position: each letter needs its own entry.
constexpr std::array<tAOCaps, 10> kAOVariants{
    untimedOutput(),                                              // A
    timedOutput(2, kSlowTwoChannels),                             // B
    timedOutput(4, kSlowFourChannels),                            // C
    timedOutput(4, kSlowFourChannels),                            // D
    timedOutput(2, kSlowTwoChannels),                             // E
    currentOutput(),                                              // F
    referencedOutput(2, std::span(kFourChannelSources).first(1)), // G
    referencedOutput(4, std::span(kFourChannelSources).first(2)), // H
    offsetOutput(2, kTwoChannelSources),                          // I
    offsetOutput(4, kFourChannelSources),                         // J
};
