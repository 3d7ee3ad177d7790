// Runs a piece of code under the bus lock, which also keeps the interrupt pass out:
//
//     runAtomic(bus, status, [&](tStatus2& scratch) { chip.write(aiCommand.arm, 1, scratch); });
//
// On an error status nothing runs. A null status runs the code on a scratch status that is dropped.
#pragma once

#include "platform/bus/iBus.h"
#include "platform/qvkwalp/tStatus2.h"

template <class F> void runAtomic(iBus& bus, tStatus2& status, F&& work)
{
    class tOperation final : public iBusAtomicOperation {
    public:
        tOperation(F& work, tStatus2& status) : work(work), status(status) {}
        i32 execute() override
        {
            work(status);
            return status.code;
        }

    private:
        F& work;
        tStatus2& status;
    };
    if (status.code < 0) return;
    tOperation operation(work, status);
    bus.runAtomic(operation, &status.code);
}

template <class F> void runAtomic(iBus& bus, tStatus2* status, F&& work)
{
    tStatus2 scratch;
    runAtomic(bus, status ? *status : scratch, work);
}
