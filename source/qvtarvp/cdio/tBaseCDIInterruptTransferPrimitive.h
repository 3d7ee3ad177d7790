// Clocked digital input at interrupt time.
#pragma once

#include "source/qvtarvp/cdio/tBaseCDI_FIFOPrimitive.h"
#include "source/qvtarvp/cdio/tCDIOInterruptTransferPrimitive.h"

#include <optional>

namespace nQVUJP100 {
class tBaseCDIInterruptTransferPrimitive final : public tCDIOInterruptTransferPrimitive {
public:
    explicit tBaseCDIInterruptTransferPrimitive(tBaseCDI_FIFOPrimitive& fifo);
    ~tBaseCDIInterruptTransferPrimitive() override;

    // The steps of a run, in this order; the last four also after an error. The FIFO is committed and armed
    // after registerObservers.
    void registerObservers(tStatus2& status);
    void commit(tStatus2& status);
    void arm(tStatus2& status)
    {
        run.begin();
        reach(kArmed, status);
    }
    void start(tStatus2& status);
    void stop(tStatus2& status);
    void unregisterObservers(tStatus2&) { removeObservers(); }

private:
    u32 onInterrupt(tCDIOInterrupt kind, tStatus2& status) override;
    void removeObservers();
    void moveSamples(tStatus2& status);
    void moveOneByOneNearTheEnd(tStatus2& status);
    void moveInUnits(tStatus2& status);
    bool hasAll() const
    {
        return settings.mode == kCDIOFinite && run.getSampleCount() == settings.totalSamples;
    }

    // Commit, start and stop write both; while samples move, the interrupt.
    u32 unit = 0;                     // samples in one move, now
    std::optional<i32> savedModeFlag; // of the FIFO, while samples are moved one by one
};
}
