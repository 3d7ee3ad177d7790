// After a write that failed half way: without this, its bytes would wait in the image of the EEPROM for the
// next one who stores it.
//
//     dropped([&](tStatus2& scratch) { storage.endTransaction(scratch); }); // loading needs read access
//     if (status.code < 0) forgetChanges(storage);
#pragma once

#include "platform/qvbevfp/calibration.h"

inline void forgetChanges(nQVSEK110::iCalibrationStorage& storage)
{
    dropped([&](tStatus2& scratch) { storage.invalidateCache(scratch); });
    dropped([&](tStatus2& scratch) { storage.loadCache(scratch); });
    dropped([&](tStatus2& scratch) { storage.endTransaction(scratch); });
}
