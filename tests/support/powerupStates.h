// The states in which digital lines come up, as the framework reaches them:
//
//     usePowerupStates(status, [&](auto& primitive) { primitive.setPowerupStates(states, 3, status); });
//
// While others use the EEPROM the status is -50103, and nothing happens.
#pragma once

#include "platform/qvtwelp/iProgPowerupPrim.h"
#include "platform/qvvoskp/tResourcePool.h"
#include "tests/support/tDrivenBoard.h"

template <class F> void usePowerupStates(tStatus2& status, F&& use)
{
    const nQVDOSK100::tGeneralIdentifier name(kDevice, nQVLUD000::kProgPowerupPrimName, 0);
    auto& pool = *nQVDOSK100::tResourcePool::instance(status);
    auto* const lent = dynamic_cast<nQVDOSK120::iTypeSafeResource<nQVLUD000::iProgPowerupPrim*>*>(
        pool.reserveResource(name, nullptr, status));
    if (!lent) return;
    use(*lent->resource);
    merged(status, [&](tStatus2& scratch) { pool.releaseResource(name, nullptr, scratch); });
}
