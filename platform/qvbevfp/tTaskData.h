// The supervisors through which the data of a committed task pass.
#pragma once

#include "platform/qvbevfp/terminals.h"

#include <vector>

namespace nQVTEQ100 {
class tTaskData {
public:
    // The data of several terminals stand one behind the other in a scan. Outputs may add a terminal that
    // only reads their levels back.
    void addTerminal(const nQVFENQ200::tTerminal&, iPrimitiveSupervisor*, tStatus2&);
    void clear();

    u32 getInputScanBytes() const { return sources.scanBytes; }
    u32 getOutputScanBytes() const { return sinks.scanBytes; }
    u32 read(u8* scans, u32 count, u32 timeoutMs, tStatus2&); // scans delivered
    u32 write(const u8* scans, u32 count, u32 timeoutMs, tStatus2&);

private:
    struct tEnd {
        iPrimitiveSupervisor* supervisor;
        u32 width; // bytes in a scan
    };
    struct tEnds {
        std::vector<tEnd> ends;
        u32 scanBytes = 0;
    };
    template <class Byte, class Move>
    static u32 moveScans(const tEnds& all, Byte* scans, u32 count, tStatus2& status, Move&& move);
    static u32 readFrom(const tEnd&, u8* scans, u32 count, u32 timeoutMs, tStatus2&);
    static u32 writeTo(const tEnd&, const u8* scans, u32 count, u32 timeoutMs, tStatus2&);

    tEnds sources, sinks; // static lines are both
};
}
