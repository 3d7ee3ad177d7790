// The interrupt line of one board, and who answers it.
#pragma once

#include "platform/bus/iBoardModel.h"
#include "platform/bus/iBus.h"
#include "platform/bus/tDeferredCall.h"

#include <list>

namespace nSimulation {
class tInterruptLine {
public:
    u32 add(u32 order, iBusInterruptResolver* primary, iBusInterruptResolver* secondary);
    void remove(u32 handle);

    // Under the bus lock: asks the primary resolvers until the line is down or none of them has an answer.
    void deliver(iBoardModel& board)
    {
        if (!registrations.empty() && board.isInterruptAsserted()) resolve(board);
    }

private:
    struct tRegistration {
        tRegistration(u32 handle, u32 order, iBusInterruptResolver* primary, iBusInterruptResolver* secondary)
            : handle(handle), order(order), primary(primary), hasSecondary(secondary), secondary([secondary] {
                  secondary->resolveInterrupt();
              })
        {
        }
        const u32 handle, order;
        iBusInterruptResolver* primary; // null once removed
        const bool hasSecondary;
        tDeferredCall secondary;
    };
    void resolve(iBoardModel& board);
    bool askAll();

    std::list<tRegistration> registrations; // by order
    u32 lastHandle = 0;
    // Resolvers may come and go while all are asked; what they remove stays in the list until the end.
    bool isAsking = false, hasRemoved = false;
};
}
