// What the static digital lines of a board offer on top of the framework's interface.
#pragma once

#include "platform/qvfawp/iImmedDigPrim.h"
#include "platform/qvtwelp/iProgPowerupPrim.h"

#include <span>

namespace nQVUJP100 {
using nQVLUD000::tPowerupState;

class iImmedDigLatchablePrimitive : public nQVFIP100::iImmedDigPrim {
public:
    virtual u32 readLatchable(u32 lines, u32* value, tStatus2& status) = 0; // at interrupt time too
};

class iImmedDigPrimitive : public iImmedDigLatchablePrimitive {
public:
    // Before any task uses the lines. One state a group: 32 lines of the port, 8 PFI lines. A group without
    // one becomes inputs.
    virtual void initializeLines(std::span<const tPowerupState> states, tStatus2& status) = 0;
};
}
