// The part that programs the scan list into the chip.
#include "includes/qvhavr/tErrorSource.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "source/qvtarvp/ai/tBaseAIScanningFrontEndPrimitive.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/dravik/tDravikHelper.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

namespace nQVUJP100 {
using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;

// Inputs that only the self-calibration measures, one at a time and past the scan list.
struct tCalibrationInput {
    i32 positive, negative;
    u32 negativeSource, positiveInput, positiveSource, bits10to12;
    u32 line; // of the error when the scan list holds more; 0: the first entry counts
};

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/zevra/ai/tAIScanningFrontEndPrimitive"};

// What the chip calls the pairs of inputs that exist on the board itself.
struct tInternalInput {
    i32 positive, negative;
    u32 mode, channel;
};
// clang-format off
constexpr tInternalInput kInternalInputs[] = {
    // positive        negative     mode  channel
    {kAIGround,         kAIGround,   0,  1},
    {kAIGround,         kAISense,    0,  6},
    {kAIGround,         kAISense2,   0,  7},
    {kAIGround,         kSourceHigh, 0, 11},
    {kCalRef,           kAIGround,   0,  5},
    {kCalRef,           kSourceHigh, 0, 10},
    {kBoardTemperature, kAIGround,   5,  4},
    {267,               268,         5,  8}, // nobody knows what these two are
    {269,               270,         5, 12},
    {kGhostInput,       kGhostInput, 7,  0},
    {kSourceLow,        kAIGround,   0, 12},
    {kSourceMid,        kAIGround,   0, 13},
    {kSourceHigh,       kAIGround,   0, 14},
    {kSourceHigh,       kSourceHigh, 0,  9},
    {kOutput0,          kAOGround,   0,  2},
    {kOutput0 + 1,      kAOGround,   0,  3},
    {kOutput0 + 2,      kAOGround,   0, 18},
    {kOutput0 + 3,      kAOGround,   0, 19},
};
// clang-format on
enum tInputMode : u32 { kAgainstNegativeInput = 1, kAgainstSense = 2, kAgainstGround = 3 };

constexpr tCalibrationInput kCalibrationInputs[] = {
    {0, kSourceHigh, 1, 2, 6, 7, 220},
    {8, kSourceHigh, 1, 3, 6, 7, 258},
    {267, kSourceHigh, 1, 0, 1, 7, 296},
    {kAIGround, 275, 0, 0, 6, 5, 0},
};

// Both inputs must match. Null means an ordinary pair, which goes through the scan list.
const tCalibrationInput* findCalibrationInput(const tAIScanEntry& entry)
{
    for (const tCalibrationInput& input : kCalibrationInputs)
        if (input.positive == entry.positiveInput && input.negative == entry.negativeInput) return &input;
    return nullptr;
}
}

tBaseAIScanningFrontEndPrimitive::tBaseAIScanningFrontEndPrimitive(const tAIFrontEndCaps& caps,
                                                                   tDravikBus& bus, tStatus2& status)
    : caps(caps), chip(bus.getChip()), helper(bus.getHelper())
{
    if (status.code >= 0) state.set(kIdle);
}

void tBaseAIScanningFrontEndPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    // The steps below read committed, not settings, so a change made later waits for the next
    // commit.
    allocating(status.code, [&] { committed = settings; });
    programFilter(status);
    programScanList(status);
    if (status.code >= 0) return state.set(kCommitted);
    // Takes back a half-finished commit under a status of its own, so that the caller sees the
    // first error.
    dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

// The entries may have changed since the list was programmed.
void tBaseAIScanningFrontEndPrimitive::prepareArm(bool isProgrammed, tStatus2& status)
{
    // The list also has to be written anew when the caller says that it is no longer programmed.
    // scanListChanged is cleared only by a pass without errors, so a failed one is repeated at the
    // next arm.
    if (!isProgrammed || scanListChanged) programScanList(status);
}

void tBaseAIScanningFrontEndPrimitive::arm(tStatus2& status)
{
    // The timer was started when the list was programmed, so the time that other steps took since
    // then counts. Only the rest is slept.
    if (status.code >= 0 && settleTimer.isRunning()) settleTimer.sleepUntilExpired(&status.code);
}

void tBaseAIScanningFrontEndPrimitive::uncommit(tStatus2& status)
{
    merged(status, [&](tStatus2& scratch) { chip.flushPostedWrites(scratch); });
    state.set(kIdle);
}

// All inputs share the filter, which follows the first entry. Programming the list gives it time to settle.
void tBaseAIScanningFrontEndPrimitive::programFilter(tStatus2& status)
{
    if (status.code < 0 || caps.filters.empty() || committed.scanList.empty()) return;
    const u32 filter = committed.scanList.front().filter;
    // Skips the register when the first entry asks for the same filter as last time.
    if (filter == programmedFilter) return;
    // The chip gets one bit: 0 switches the filter off, and every other value switches it on.
    chip.write(staticAIControl[1].on, filter != 0, status);
    chip.flushPostedWrites(status);
    programmedFilter = filter;
}

void tBaseAIScanningFrontEndPrimitive::programScanList(tStatus2& status)
{
    const tAIScanList& entries = committed.scanList;
    // Clearing comes first, so that entries of an earlier list cannot remain ahead of the new
    // ones. An empty list ends here, with the chip's list cleared.
    chip.write(aiScanListCommand.clear, 1, status);
    if (status.code < 0 || entries.empty()) return;

    // The first entry alone decides which way is taken. A calibration input bypasses the scan
    // list, which then stays empty.
    if (const tCalibrationInput* input = findCalibrationInput(entries.front())) {
        if (input->line && entries.size() != 1) return kSource.report(status, -200329, input->line);
        programCalibrationInput(*input, entries.front(), status);
    } else {
        // An earlier calibration leaves its source enabled, so it must be switched off before
        // ordinary entries count.
        chip.write(aiCalibrationSource.enable, 0, status);
        for (const tAIScanEntry& entry : entries) programEntry(entry, status);
    }
    helper.rewindScanList(status);
    chip.flushPostedWrites(status);
    // Started after the flush, so that the settling time runs from the moment when the chip has
    // the new list.
    settleTimer.restart(committed.settleTime, kNanoseconds, &status.code);
    if (status.code >= 0) scanListChanged = false;
}

void tBaseAIScanningFrontEndPrimitive::programCalibrationInput(const tCalibrationInput& input,
                                                               const tAIScanEntry& entry, tStatus2& status)
{
    // The negative source goes to 0 in a write of its own. The fields set after it go out together
    // in the flush at the end, with the new source and the enable bit among them.
    chip.write(aiCalibrationSource.negative, 0, status);
    chip.set(aiCalibrationSource.bits0to2, 0, status);
    chip.set(aiCalibrationSource.negative, input.negativeSource, status);
    chip.set(aiCalibrationSource.positiveInput, input.positiveInput, status);
    chip.set(aiCalibrationSource.positive, input.positiveSource, status);
    chip.set(aiCalibrationSource.bits10to12, input.bits10to12, status);
    chip.set(aiCalibrationSource.bits15to17, 7, status);
    u16 gain = 0, rangeFlag = 0;
    // Only the range is taken from the entry; its inputs have already been translated by the table
    // row.
    caps.findRangeCodes(&entry.range, gain, rangeFlag, status);
    chip.set(aiCalibrationSource.rangeFlag, rangeFlag, status);
    chip.set(aiCalibrationSource.gain, gain, status);
    chip.set(aiCalibrationSource.bit21, 0, status);
    chip.set(aiCalibrationSource.enable, 1, status);
    chip.flush(aiCalibrationSource, status, kForce);
    chip.flushPostedWrites(status);
}

void tBaseAIScanningFrontEndPrimitive::programEntry(const tAIScanEntry& entry, tStatus2& status)
{
    constexpr u32 kMostInputsInField = 64;
    u16 gain = 0, rangeFlag = 0;
    caps.findRangeCodes(&entry.range, gain, rangeFlag, status);
    const tInput input = findInput(entry, status);

    chip.set(aiScanEntry.lastOfGroup, entry.lastOfGroup != 0, status);
    chip.set(aiScanEntry.bit13, 0, status);
    chip.set(aiScanEntry.gain, gain, status);
    chip.set(aiScanEntry.rangeFlag, rangeFlag, status);
    chip.set(aiScanEntry.mode, input.mode, status);
    // The channel field holds 0 to 63, and the rest goes into a high bit: channel 70 becomes 6
    // with high bit 1. The wiring decides which field carries that bit. With other wirings no
    // field does, so their channels must stay below 64.
    chip.set(aiScanEntry.channel, input.channel % kMostInputsInField, status);
    const u32 highBit = input.channel / kMostInputsInField;
    if (caps.layout->wiring == kHighBitInGain) chip.set(aiScanEntry.highChannelInGain, highBit, status);
    if (caps.layout->wiring == kHighBitInRangeFlag)
        chip.set(aiScanEntry.highChannelInRangeFlag, highBit, status);
    // All entries pass through this one register. Two equal entries in a row must both reach the
    // list, so the flush is forced even when no field has changed.
    chip.flush(aiScanEntry, status, kForce);
    chip.flushPostedWrites(status);
}

// A pair that the board cannot connect is refused: the chip would measure something else.
tBaseAIScanningFrontEndPrimitive::tInput
tBaseAIScanningFrontEndPrimitive::findInput(const tAIScanEntry& entry, tStatus2& status) const
{
    const i32 positive = entry.positiveInput, negative = entry.negativeInput;
    // Pairs on the board itself are looked up first, and only an exact match of both inputs
    // counts.
    for (const tInternalInput& input : kInternalInputs)
        if (input.positive == positive && input.negative == negative) return {input.mode, input.channel};

    const tAIFIFOCaps& layout = *caps.layout;
    // A negative number turns into a very large one, so the single comparison below refuses it
    // too.
    const u32 channel = static_cast<u32>(positive);
    if (channel < 2 * layout.differentialChannelCount) {
        // On such boards the chip numbers the upper four inputs from 8: channel 3 stays 3, channel
        // 4 becomes 8 and channel 7 becomes 11.
        const bool isUpperHalf = layout.wiring == kInputsInTwoHalves && channel >= 4;
        const u32 chipChannel = isUpperHalf ? channel + 4 : channel;
        if (negative == kAIGround) return {kAgainstGround, chipChannel};
        if (negative == kAISense || negative == kAISense2) return {kAgainstSense, chipChannel};
        // The chip is told the positive input only and takes the partner by itself, so no other
        // partner may be accepted. With a pairOffset of 8, channel 2 goes with 10 and nothing
        // else.
        if (caps.hasScanList && static_cast<u32>(negative) == channel + layout.pairOffset)
            return {kAgainstNegativeInput, chipChannel};
    }
    kSource.report(status, -50150, 371);
    return {};
}
}
