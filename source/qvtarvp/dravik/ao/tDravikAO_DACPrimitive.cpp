/*
 * Programs the reference, offset and polarity of an analog output channel and writes single
 * samples to its converter. The base class programs the chip once on construction, and commit()
 * does so again with the configuration of that moment. On the way, program() has select() turn
 * each requested voltage into a code of the chip or an error. Samples go out through the derived
 * class, which writes a first one as soon as the base is set up.
 */
#include "source/qvtarvp/dravik/ao/tDravikAO_DACPrimitive.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tTimeoutTimer.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/dravik/encoders.h"
#include "source/qvtarvp/dravik/tDravikBus.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/ao/tDravikAO_DACPrimitive"};

struct tSelection { // a code of the chip, or an error
    u32 code;
    i32 error = 0;
    u32 line = 0;
};
constexpr u32 kFirstOutput = 8; // values from here on select another output
}

// Voltages that a channel can take as its reference or offset.
struct tBaseAO_DACPrimitive::tSelections {
    tSelection fixed[kFirstOutput];
    // No output can be its own reference or offset: both tables hold only errors here.
    tSelection itself[4]; // by channel
    tSelection unknown;
};

// ------------------------------------------------------------------------------------------- every output

tBaseAO_DACPrimitive::tBaseAO_DACPrimitive(const tKind& kind, u32 bipolar, u32 channel, tDravikBus& bus,
                                           const tDeviceInfoRecord& deviceInfo, tStatus2& status)
    : tDeviceInfoPrimitive(deviceInfo),
      configuration{.bipolar = bipolar},
      chip(bus.getChip()),
      options(configuration),
      channel(channel),
      kind(kind)
{
    // Comes before the derived constructor writes its first sample, so that sample meets a range
    // already programmed.
    program(status);
}

void tBaseAO_DACPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    // Later changes to the configuration have no effect until the next commit.
    options = configuration;
    program(status);
    if (status.code >= 0) return state.set(kCommitted);
    // The caller keeps the error of program(); one from undoing it is discarded.
    dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

void tBaseAO_DACPrimitive::uncommit(tStatus2& status)
{
    merged(status, [&](tStatus2& scratch) {
        chip.write(aoChannel[channel].bit6, 0, scratch);
        chip.flushPostedWrites(scratch);
    });
    state.set(kIdle);
}

void tBaseAO_DACPrimitive::program(tStatus2& status)
{
    // clang-format off
    static constexpr tSelections kReferences{
        .fixed   = {{0}, {1}, {0, -200153, 139}, {2}, {3}, {0}, {1}, {0, -200153, 195}},
        .itself  = {{0, -200153, 153}, {0, -200153, 167}, {0, -200153, 184}, {0, -200153, 191}},
        .unknown = {0, -200153, 195}};
    // Value 7 gives code 0 here and 0 is refused, the reverse of the references.
    static constexpr tSelections kOffsets{
        .fixed   = {{0, -200269, 267}, {1}, {0, -1, 215}, {2}, {3}, {0, -200268, 212}, {0, -200268, 212}, {0}},
        .itself  = {{0, -1, 225}, {0, -1, 239}, {0, -1, 256}, {0, -1, 263}},
        .unknown = {0, -1, 270}};
    // clang-format on
    const bool isDivided = options.referenceCode == 5 || options.referenceCode == 6;
    const tAOChannel& range = aoChannel[channel];

    chip.set(range.bit6, isPolarityActive(options.updateMode), status);
    chip.set(range.bit7, isNonZeroOne(options.bipolar), status);
    // References 5 and 6 have the same codes as 0 and 1, so this bit alone tells them apart.
    if (kind.dividesReference) chip.write(staticAIControl[4 + channel].on, isDivided, status);
    chip.set(range.reference, select(kReferences, options.referenceCode, status), status);
    chip.set(range.offsetVoltage, select(kOffsets, options.offsetCode, status), status);
    chip.flush(range, status);
    chip.flushPostedWrites(status);
}

u32 tBaseAO_DACPrimitive::select(const tSelections& selections, u32 value, tStatus2& status) const
{
    // Wraps to a huge number for values below 8, which therefore fail the range check that
    // follows.
    const u32 output = value - kFirstOutput;
    const bool isOutput = output < std::size(selections.itself);
    // The chip numbers the other outputs from 4 and skips this one: on channel 1, outputs 0, 2 and
    // 3 get codes 4, 5 and 6.
    if (isOutput && output != channel) return 4 + output - (output > channel); // counted without this one
    const tSelection& selection = value < kFirstOutput ? selections.fixed[value]
                                  : isOutput           ? selections.itself[output]
                                                       : selections.unknown;
    // Lines in the tables are relative to the kind: 139 is reported as such for a kind that starts
    // at 0, as 158 for one that starts at 19.
    if (selection.error) kind.source.report(status, selection.error, kind.firstLine + selection.line);
    return selection.code;
}

// ---------------------------------------------------------------------------------------------- converter

tDravikAO_DACPrimitive::tDravikAO_DACPrimitive(u32 bipolar, bool dividesReference, u32 channel,
                                               tDravikBus& bus, const tDeviceInfoRecord& deviceInfo,
                                               tStatus2& status)
    : tBaseAO_DACPrimitive({kSource, 0, dividesReference}, bipolar, channel, bus, deviceInfo, status)
{
    writeSample(0, status);
    if (status.code >= 0) state.set(kIdle);
}

void tDravikAO_DACPrimitive::writeSample(i16 sample, tStatus2& status)
{
    chip.write(aoSample[channel], static_cast<u32>(sample), status, kForce);
    // Only in this combination does the call last until the converter is no longer busy.
    if (options.dacMode == 1 && options.updateMode == 2) return waitUntilTaken(status);
    chip.flushPostedWrites(status);
}

void tDravikAO_DACPrimitive::waitUntilTaken(tStatus2& status)
{
    tTimeoutTimer timer;
    timer.restart(1, kSeconds, &status.code);
    // Polls for one second at most, so a channel that stays busy ends in an error and not in a
    // hang.
    while (chip.read(aoBusy.channel(channel), status))
        if (timer.hasExpired(&status.code)) return kSource.report(status, -200474, 305);
}
}
