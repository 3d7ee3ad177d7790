// Where the samples of a waveform come from, and who hears of its end.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJP100 {
class iAOStreamAdapter {
public:
    virtual ~iAOStreamAdapter() = default;

    // Write samples into the FIFO and answer how many; also called at interrupt time.
    virtual u32 transfer(u32 count, tStatus2& status) = 0;
    virtual u32 transferOne(tStatus2& status) = 0;

    virtual u32 forward(const tStatus2& reason, tStatus2& status) = 0; // the end, an error or not
    virtual u32 query() = 0;                                           // bytes that wait
};
}
