// Static lines as they were at one moment: readers get the levels of the last latch.
#pragma once

#include "source/qvtarvp/dravik/dio/iImmedDigPrimitive.h"

#include <atomic>

namespace nQVUJP100 {
class tImmedDigLatchingPrimitive final : public nQVFIP100::iImmedDigPrim {
public:
    explicit tImmedDigLatchingPrimitive(iImmedDigLatchablePrimitive& lines) : lines(lines) {}

    void latch(tStatus2& status) // at interrupt time too
    {
        u32 levels = 0;
        if (lines.readLatchable(~0u, &levels, status)) latched = levels;
    }

    u32 read(u32 mask, u32* value, tStatus2&) override
    {
        *value = latched & mask;
        return 1;
    }
    u32 write(u32 mask, u32 value, tStatus2& status) override { return lines.write(mask, value, status); }
    void configureLines(u32 mask, u32 mode, tStatus2& status) override
    {
        lines.configureLines(mask, mode, status);
    }

private:
    iImmedDigLatchablePrimitive& lines;
    std::atomic<u32> latched = 0;
};
}
