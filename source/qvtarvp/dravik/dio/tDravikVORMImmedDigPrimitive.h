// The control lines towards a signal-conditioning chassis: 0 to 2 can be written; 1 and 2, as they were
// written, and 4 can be read.
#pragma once

#include "platform/qvfawp/iImmedDigPrim.h"

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class tDravikVORMImmedDigPrimitive final : public nQVFIP100::iImmedDigPrim {
public:
    explicit tDravikVORMImmedDigPrimitive(nQVUJRLP100::nDravik::tDravik& chip);

    u32 read(u32 lines, u32* value, tStatus2& status) override;
    u32 write(u32 lines, u32 value, tStatus2& status) override;
    void configureLines(u32, u32, tStatus2&) override {}

private:
    nQVUJRLP100::nDravik::tDravik& chip;
};
}
