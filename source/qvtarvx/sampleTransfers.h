// How the samples of a task travel, as far as all subsystems say it in the same way.
#pragma once

#include "includes/qvhavr/tErrorSource.h"
#include "platform/qvbevfp/terminals.h"
#include "platform/qvgrop/tDMAExpert.h"

#include <algorithm>

namespace nQVUJX100 {
// The end of a stream at which the task finds its samples or leaves them.
struct tStreamEnd {
    nQVDOSK100::tEnvironmentKind side;
    u32 bytesPerScan;
    u32 stream; // run-time id of what has the samples
    nQVFENQ200::iStreamFlavor* flavor;
    bool isMasked = false;
};
nQVFENQ200::tTerminal makeTerminal(const tStreamEnd& end);

// How to wait for samples in a buffer, or for room there, by the attribute's value.
nQVGROL100::tBehavior getWaitBehavior(i32 waitMode);

// The user may want transfers of so many samples a channel each. The buffer then has to hold a whole number
// of them, else -200877 at the caller's line. 0: no such wish.
struct tTransferInterval {
    i32 attributeID;
    u32 samples;
    u32 bufferSize; // in samples, too
};
void describeInterval(nQVGRODX100::iDMADataTransferExpert& expert, const tTransferInterval& interval,
                      const tErrorSource& source, u32 line, tStatus2& status);

// Inputs by interrupts: samples come one by one, or by halves of the board's FIFO where the buffer can take
// the next half while the reader still works on the last one, or the whole run. All sizes in samples.
constexpr u64 kEndlessRun = ~u64{0};
constexpr bool takesHalfFIFOs(u64 bufferSize, u64 runSize, u32 halfFIFO)
{
    return runSize >= halfFIFO && bufferSize >= std::min(runSize, u64{2} * halfFIFO);
}

// What the DMA hardware has to know about the samples. Sizes are in bytes; an element is what it moves whole.
nQVGRODR100::tDMAConfigParamBlock describeSamples(u32 elementSize, u32 scanSize, tStatus2& status);
}
