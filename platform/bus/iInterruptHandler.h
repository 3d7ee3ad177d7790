// Handlers that a dispatcher calls for one interrupt source.
#pragma once

#include "platform/crt/types.h"

enum tInterruptAnswer : u32 {
    kNotMine,         // nothing to do
    kHandled,         // and all is done
    kSecondaryWanted, // the rest follows in the secondary call
};

namespace nQVHAVR100 {
class iInterruptHandler {
public:
    virtual ~iInterruptHandler() = default;
    virtual u32 handleInterrupt() = 0; // a tInterruptAnswer
};
class iSecondaryInterruptHandler {
public:
    virtual ~iSecondaryInterruptHandler() = default;
    virtual void handleSecondaryInterrupt() = 0;
};
}
