// Settings of the waits for the next sample clock of an analog-input task.
#pragma once

#include "source/qvtarvr/tSettings.h"

namespace nQVUJR100 {
struct tAI_WFNSCSettings : tSettings<tAI_WFNSCSettings> {
    QV_OBJECT(tAI_WFNSCSettings, tPrimitiveSettings)

    tGeneralIdentifier identifier;
    i32 lateIsWarning = 0; // a late sample clock gives a warning in place of an error
    i32 polling = 1;       // 0: wait for the interrupt
    u32 checkAfterCount = 100;
    u32 waitWhenLate = 1;
    u32 skipWaitSetup = 0; // neither the state nor the time-out of a request counts

    auto fields(auto&& visit)
    {
        return visit(streamedAs<i32, u32>(lateIsWarning), streamedAs<i32, u32>(polling), checkAfterCount,
                     waitWhenLate, skipWaitSetup, identifier, runtimePrimitiveID);
    }
};
}
