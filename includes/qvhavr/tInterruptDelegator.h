// Hands the interrupts of one source to two member functions of its owner:
//
//     tInterruptDelegator<tExample> overrunHandler{*this, &tExample::onOverrun, &tExample::onDeferred};
//
// The first runs at interrupt time and gives a tInterruptAnswer; the second one runs when that asks for it.
#pragma once

#include "platform/bus/iInterruptHandler.h"

template <class Owner> class tInterruptDelegator final : public nQVHAVR100::iInterruptHandler,
                                                         public nQVHAVR100::iSecondaryInterruptHandler {
public:
    tInterruptDelegator(Owner& owner, u32 (Owner::*primary)(), void (Owner::*secondary)() = nullptr)
        : owner(owner), primary(primary), secondary(secondary)
    {
    }
    u32 handleInterrupt() override { return (owner.*primary)(); }
    void handleSecondaryInterrupt() override
    {
        if (secondary) (owner.*secondary)();
    }

private:
    Owner& owner;
    u32 (Owner::*primary)();
    void (Owner::*secondary)();
};
