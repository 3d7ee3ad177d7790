/*
 * Latches the events of interrupt groups A and B and derives the level of the board's interrupt
 * line. Two tables tie status bits to the bits that enable and acknowledge them, and findStatus
 * uses them to translate register words into status bits. Latched events stay until acknowledged,
 * while FIFO conditions are asked afresh by the pending methods, on which both the status reads
 * and isAsserted rely.
 */
#include "platform/board/parts.h"

using namespace nBoard;

static constexpr u32 bit(u32 number)
{
    return 1u << number;
}

namespace {
// A row can carry several status bits: overflow and overrun share one enable and one acknowledge.
struct tLatchedEvent {
    u32 status, enable, acknowledge; // bits of the group's three registers
};
}

static constexpr tLatchedEvent kGroupA[] = {
    {bit(tInterrupts::kOverflow) | bit(tInterrupts::kOverrun), bit(5), bit(13)},
    {bit(tInterrupts::kRecordEnded), bit(0), bit(8)},
    {bit(tInterrupts::kScanStarted), bit(3), bit(11)},
    {bit(tInterrupts::kScanEnded), bit(4), bit(12)},
    {bit(7), bit(1), bit(9)}, // the board never raises this one and the next
    {bit(8), bit(2), bit(10)},
    {bit(tInterrupts::kCounterA), bit(6), bit(14)},
};

static constexpr tLatchedEvent kGroupB[] = {
    {bit(tInterrupts::kGenerationEnded), bit(0), bit(8)}, {bit(tInterrupts::kStarted), bit(1), bit(9)},
    {bit(tInterrupts::kUpdate), bit(2), bit(10)},         {bit(tInterrupts::kRanDry), bit(5), bit(13)},
    {bit(tInterrupts::kEndToo), bit(6), bit(7)},          {bit(10), bit(3), bit(11)}, // never raised
    {bit(tInterrupts::kCounterA), bit(9), bit(14)},
};

constexpr u32 kPending = bit(15);  // a source of the group is active and enabled
constexpr u32 kCounterB = bit(15); // its acknowledge, in both groups

// Joins the status bits of the rows whose bit in the chosen column is set in value. In kGroupA's
// acknowledge column, 0x2000 (bit 13) gives 0xC00, status bits 10 and 11; bits without a row are
// ignored.
template <u32 count>
static u32 findStatus(const tLatchedEvent (&group)[count], u32 tLatchedEvent::*column, u32 value)
{
    u32 status = 0;
    for (const tLatchedEvent& event : group) {
        if (event.*column & value) status |= event.status;
    }
    return status;
}

void tInterrupts::acknowledgeA(u32 value)
{
    eventsA &= ~findStatus(kGroupA, &tLatchedEvent::acknowledge, value);
    if (value & kCounterB) counterB[0] = false;
}

void tInterrupts::acknowledgeB(u32 value)
{
    eventsB &= ~findStatus(kGroupB, &tLatchedEvent::acknowledge, value);
    if (value & kCounterB) counterB[1] = false;
}

void tInterrupts::enableA(u32 value)
{
    // Replaces the whole set: an event left out can no longer interrupt but stays latched. Bit 7
    // has no row, so isPendingA takes it from the written register.
    enabledA = findStatus(kGroupA, &tLatchedEvent::enable, value);
}

void tInterrupts::enableB(u32 value)
{
    enabledB = findStatus(kGroupB, &tLatchedEvent::enable, value);
}

u32 tInterrupts::readA() const
{
    return eventsA | all.ai.getFIFOStatus() | (isPendingA() ? kPending : 0);
}

u32 tInterrupts::readB() const
{
    return eventsB | all.ao.getFIFOStatus() | (isPendingB() ? kPending : 0);
}

static bool routesCounterB(const tWrittenRegisters& written, u32 setup)
{
    // Both bits are required: 0x5 routes the counter's interrupt, 0x4 does not.
    return written.isSet(setup, 0) && written.isSet(setup, 2);
}

bool tInterrupts::isPendingA() const
{
    return (eventsA & enabledA) || (all.written.isSet(kEnableA, 7) && all.ai.wantsService()) ||
           (counterB[0] && routesCounterB(all.written, kCounter0Setup));
}

bool tInterrupts::isPendingB() const
{
    return (eventsB & enabledB) || (all.written.isSet(kEnableB, 8) && all.ao.wantsData()) ||
           (counterB[1] && routesCounterB(all.written, kCounter1Setup));
}

bool tInterrupts::isPendingC() const
{
    return (aoFIFOErrors & all.written.get(kAOFIFOErrorEnable)) || all.correlated.isInterruptPending();
}

bool tInterrupts::isAsserted() const
{
    // These switches gate the line only; readA and readB show kPending even while their group is
    // switched off here.
    const tWrittenRegisters& written = all.written;
    return (written.isSet(kInterruptControl, 11) && isPendingA()) ||
           (written.isSet(kInterruptControl, 15) && isPendingB()) ||
           (written.isSet(kEnableC, 0) && isPendingC()) || all.digital.changedLines ||
           all.digital.missedLines || all.dma.isInterruptPending;
}
