// Calls the handlers of the counters' interrupts. Each counter has two sources: A, and B, which takes what is
// not A's.
//
// The counter library installs the handlers. A board that enables the interrupts elsewhere overrides the four
// operations and keeps the flags as they do.
#pragma once

#include "objects/codegen/qvytr/qvytr/tYTRCtrHelper.h"
#include "platform/bus/iInterruptHandler.h"

namespace nQVYTR100 {
class tYTRCtrInterruptDispatcher {
public:
    struct tSource {
        nQVHAVR100::iInterruptHandler* primary = nullptr;
        nQVHAVR100::iSecondaryInterruptHandler* secondary = nullptr;
        bool isEnabled = false;
        bool isPending = false; // waits for its secondary call
    };

    explicit tYTRCtrInterruptDispatcher(tYTRCtrHelper& helper) : helper(helper) {}
    virtual ~tYTRCtrInterruptDispatcher() = default;
    tYTRCtrInterruptDispatcher(const tYTRCtrInterruptDispatcher&) = delete;
    tYTRCtrInterruptDispatcher& operator=(const tYTRCtrInterruptDispatcher&) = delete;

    // Of the counter only bit 0 counts, everywhere.
    virtual void enableInterruptA(u32 counter, tStatus2& status);
    virtual void enableInterruptB(u32 counter, tStatus2& status);
    virtual void disableInterruptA(u32 counter, tStatus2& status);
    virtual void disableInterruptB(u32 counter, tStatus2& status);
    void acknowledgeInterruptA(u32 counter, tStatus2& status);

    tSource& getSourceA(u32 counter) { return sourcesA[counter & 1]; }
    tSource& getSourceB(u32 counter) { return sourcesB[counter & 1]; }

    // Interrupt time, one counter: 1 when a secondary call is wanted, else 2. An interrupt handler answers
    // the other way round.
    u32 handlePrimaryInterrupt(u32 counter);
    // Later, both counters.
    u32 handleSecondaryInterrupt();

private:
    static u32 callPrimary(tSource& source);

    tYTRCtrHelper& helper;
    std::array<tSource, 2> sourcesA, sourcesB;
};
}
