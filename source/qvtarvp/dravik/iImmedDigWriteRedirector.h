// Static digital lines whose writes take another way to the pins.
#pragma once

#include "platform/qvfawp/iImmedDigPrim.h"

namespace nQVUJP100 {
class iImmedDigWriteRedirector : public nQVFIP100::iImmedDigPrim {
public:
    // The lines themselves; borrowed, null: none.
    virtual void setTarget(nQVFIP100::iImmedDigPrim* target) = 0;
};
}
