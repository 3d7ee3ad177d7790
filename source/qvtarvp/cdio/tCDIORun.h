// One run of a clocked-digital transfer: how far it came, whether it is over and why, and whether its end has
// been told. The transfer, the FIFO's interrupts, the polling thread and those who wait for samples ask here.
//
//     run.begin();                           // before the first sample moves
//     run.count(samples);                    // whoever moves them
//     if (run.finish()) ...                  // the last one has arrived
//     if (run.stop() != run.kComplete) ...   // no more will come
//     if (run.tellNow()) partner->endOfTransfer(reason, status);
#pragma once

#include "includes/qvhavr/tToldOnce.h"
#include "platform/crt/types.h"

namespace nQVUJP100 {
class tCDIORun {
public:
    enum tPhase : u32 {
        kMoving,     // samples are still to come
        kRunningOut, // output only: the last one is in the FIFO
        kComplete,   // all have arrived
        kStopped,    // before that, by its user or by an error
    };

    void begin()
    {
        sampleCount = 0;
        told.reset();
        phase = kMoving;
    }
    void count(u32 samples) { sampleCount += samples; }

    // True for the call that changed the phase. A run that is over stays as it is.
    bool runOut() { return leave(kMoving, kRunningOut); }
    bool finish() { return leave(kMoving, kComplete); }
    bool finishOutput() { return leave(kRunningOut, kComplete); }
    tPhase stop() // answers what it has ended
    {
        tPhase ended = phase;
        while (ended < kComplete && !phase.compare_exchange_weak(ended, kStopped)) {}
        return ended;
    }
    bool tellNow() { return told.tellNow(); } // true for the first caller, who tells the end

    tPhase getPhase() const { return phase; }
    bool isOver() const { return phase >= kComplete; }
    bool isTold() const { return told.isTold(); }
    u32 getSampleCount() const { return sampleCount; }

private:
    bool leave(tPhase from, tPhase to) { return phase.compare_exchange_strong(from, to); }

    std::atomic<tPhase> phase = kMoving; // arm and start begin it; interrupts, polling thread and stop end it
    std::atomic<u32> sampleCount = 0;    // whoever moves the samples: the caller's thread, or the interrupt
    tToldOnce told;                      // whoever finds the end first
};
}
