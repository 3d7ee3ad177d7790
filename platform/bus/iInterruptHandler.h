// Handlers that a dispatcher calls for one interrupt source.
#pragma once

#include "platform/crt/types.h"

namespace nQVHAVR100 {
class iInterruptHandler {
public:
    virtual ~iInterruptHandler() = default;
    virtual u32 handleInterrupt() = 0; // 0 nothing, 1 handled, 2 handled and secondary call wanted
};
class iSecondaryInterruptHandler {
public:
    virtual ~iSecondaryInterruptHandler() = default;
    virtual void handleSecondaryInterrupt() = 0;
};
}
