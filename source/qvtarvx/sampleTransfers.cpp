/*
 * Turns the plain descriptions of sample streams, wait modes, transfer intervals and sample sizes
 * into the objects that the transfer framework takes. The functions keep no state and do not call
 * each other; those with a status hand it on to the framework's calls.
 */
#include "source/qvtarvx/sampleTransfers.h"

#include "platform/qvbevfp/attributeEnums.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
nQVFENQ200::tTerminal makeTerminal(const tStreamEnd& end)
{
    nQVFENQ200::tTerminal terminal;
    terminal.setEnvironment(end.side);
    terminal.setRawDataWidth(end.bytesPerScan);
    terminal.setPrimitiveID(end.stream);
    terminal.setStreamFlavorPtr(end.flavor);
    terminal.setMaskingEnabled(end.isMasked);
    return terminal;
}

nQVGROL100::tBehavior getWaitBehavior(i32 waitMode)
{
    switch (waitMode) {
    case nQVBEVA100::kPoll: return nQVGROL100::kPoll;
    case nQVBEVA100::kYield: return nQVGROL100::kYield;
    // Values other than poll and yield, unknown ones too, end in sleeping.
    default: return nQVGROL100::kSleep;
    }
}

void describeInterval(nQVGRODX100::iDMADataTransferExpert& expert, const tTransferInterval& interval,
                      const tErrorSource& source, u32 line, tStatus2& status)
{
    if (status.code < 0) return;
    // The first test keeps an interval of 0 away from the remainder. A buffer of 1000 takes
    // intervals of 250, but 300 leaves 100 over and is refused before the expert is touched.
    if (interval.samples && interval.bufferSize % interval.samples)
        return source.report(status, -200877, line,
                             tReport()
                                 .property(interval.attributeID, kConflictItem)
                                 .item(kRejectedItem, interval.samples)
                                 .item(kBufferSizeItem, interval.bufferSize));
    expert.setTransferInterval(interval.samples, status);
    expert.setIsTransferIntervalEnabled(interval.samples != 0, status);
}

nQVGRODR100::tDMAConfigParamBlock describeSamples(u32 elementSize, u32 scanSize, tStatus2& status)
{
    enum tKey : u32 { kScanSize = 0, kElementSize = 2, kWordSize = 3 };
    nQVGRODR100::tDMAConfigParamBlock block;
    block.set(kElementSize, elementSize, status);
    block.set(kWordSize, 4, status);
    block.set(kScanSize, scanSize, status);
    return block;
}
}
