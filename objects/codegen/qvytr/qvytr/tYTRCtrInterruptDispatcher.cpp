/*
 * Switches the interrupt sources of both counters and passes their interrupts to the installed
 * handlers in two stages. The primary stage calls one handler and notes in isPending whether it
 * wants a second call; the secondary stage collects these notes for both counters and makes the
 * calls. isEnabled tells the primary stage whether an interrupt can be A's.
 */
#include "objects/codegen/qvytr/qvytr/tYTRCtrInterruptDispatcher.h"

#include "includes/qvhavr/runAtomic.h"
#include "objects/codegen/qvytr/qvytr/tCtrPair.h"

#include <utility>

namespace nQVYTR100 {
namespace {
// 23, 25, 55 and 56 exist only in the standalone layout, so with an embedded pair the four enable
// and disable operations here end in -50003.
enum tCounterField : u32 { // numbers of tYTRCtrHelper
    kEnableB1 = 23,
    kEnableB2 = 25,
    kAcknowledgeA = 53,
    kEnableA = 55,
    kOffWithB = 56,
    kInterruptA = 67,
};
}

void tYTRCtrInterruptDispatcher::enableInterruptA(u32 counter, tStatus2& status)
{
    if (status.code < 0) return;
    // Set before the register is written, since an interrupt may follow at once and is taken for
    // A's only with this flag.
    getSourceA(counter).isEnabled = true;
    helper.writeCounterField(counter, kEnableA, 1, status);
}

void tYTRCtrInterruptDispatcher::enableInterruptB(u32 counter, tStatus2& status)
{
    if (status.code < 0) return;
    getSourceB(counter).isEnabled = true;
    helper.writeCounterField(counter, kEnableB1, 1, status);
    helper.writeCounterField(counter, kEnableB2, 1, status);
    helper.writeCounterField(counter, kOffWithB, 0, status);
}

void tYTRCtrInterruptDispatcher::disableInterruptA(u32 counter, tStatus2& status)
{
    if (status.code < 0) return;
    helper.writeCounterField(counter, kEnableA, 0, status);
    // Cleared after the source is off, so an interrupt in between still finds its handler. A
    // secondary call that is still due is dropped.
    getSourceA(counter).isEnabled = getSourceA(counter).isPending = false;
}

void tYTRCtrInterruptDispatcher::disableInterruptB(u32 counter, tStatus2& status)
{
    if (status.code < 0) return;
    helper.writeCounterField(counter, kEnableB1, 0, status);
    helper.writeCounterField(counter, kEnableB2, 0, status);
    helper.writeCounterField(counter, kOffWithB, 0, status);
    getSourceB(counter).isEnabled = getSourceB(counter).isPending = false;
}

void tYTRCtrInterruptDispatcher::acknowledgeInterruptA(u32 counter, tStatus2& status)
{
    helper.writeCounterField(counter, kAcknowledgeA, 1, status);
}

u32 tYTRCtrInterruptDispatcher::handlePrimaryInterrupt(u32 counter)
{
    // Register errors at interrupt time end here; the answer does not show them.
    tStatus2 scratch;
    tSource& a = getSourceA(counter);
    tSource& b = getSourceB(counter);
    u32 answer = 0;
    if (a.isEnabled && a.primary && helper.readCounterField(counter, kInterruptA, scratch)) {
        answer = callPrimary(a);
        // A is acknowledged only after its handler has accepted the interrupt with an answer other
        // than 0.
        if (answer) acknowledgeInterruptA(counter, scratch);
    } else if (b.primary) {
        answer = callPrimary(b);
    }
    return answer == kSecondaryWanted ? 1 : 2;
}

u32 tYTRCtrInterruptDispatcher::callPrimary(tSource& source)
{
    const u32 answer = source.primary->handleInterrupt();
    source.isPending = answer == kSecondaryWanted;
    return answer;
}

u32 tYTRCtrInterruptDispatcher::handleSecondaryInterrupt()
{
    const std::array sources{&sourcesA[0], &sourcesA[1], &sourcesB[0], &sourcesB[1]};
    std::array<bool, sources.size()> isDue{};
    // Reading and clearing are one atomic step, so a request from a new interrupt is either taken
    // now or left for the next round. The handlers run afterwards, outside it.
    runAtomic(helper.getPair().getBus(), nullptr, [&](tStatus2&) {
        for (u32 i = 0; i < sources.size(); ++i) isDue[i] = std::exchange(sources[i]->isPending, false);
    });
    for (u32 i = 0; i < sources.size(); ++i)
        if (isDue[i] && sources[i]->secondary) sources[i]->secondary->handleSecondaryInterrupt();
    return 4;
}
}
