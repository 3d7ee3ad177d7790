// The front end of the analog inputs: which inputs a scan measures, in which order and range.
//
// tBaseAIScanningFrontEndPrimitive.cpp keeps the scan list,
// dravik/zevra/ai/tAIScanningFrontEndPrimitive.cpp programs it into the chip.
#pragma once

#include "includes/qvhavr/tTimeoutTimer.h"
#include "platform/qvkwalp/tStatus2.h"
#include "source/qvtarvp/ai/runtimeData.h"
#include "source/qvtarvp/tPrimitiveState.h"

struct tAIFrontEndCaps;

namespace nQVUJRLP100 {
namespace nDravik {
class tDravik;
}
class tDravikHelper;
}

namespace nQVUJP100 {
class tDravikBus;
struct tCalibrationInput;

class tBaseAIScanningFrontEndPrimitive {
public:
    tBaseAIScanningFrontEndPrimitive(const tAIFrontEndCaps& caps, tDravikBus& bus, tStatus2& status);

    bool isUsable() const { return state.isUsable(); }
    void configure(const tAIScanningFrontEndRuntimeData& given, tStatus2& status);
    const tAIScanList& getScanList() const { return settings.scanList; } // as the next commit will take it

    // Changes of one entry, also between two runs of a committed task.
    void setEntryDigitizerSettings(u32 index, const tScaledRange& range, tStatus2& status);
    void setEntryDigitizerValues(u32 index, i32 positiveInput, i32 negativeInput, tStatus2& status);

    void commit(tStatus2& status);
    void prepareArm(bool isProgrammed, tStatus2& status);
    void arm(tStatus2& status);   // waits until the inputs have settled
    void start(tStatus2& status); // not supported, and neither is stop
    void stop(tStatus2& status);
    void disarm(tStatus2&) {}
    void uncommit(tStatus2& status);
    void control(tStatus2& status); // not supported

private:
    struct tInput {
        u32 mode, channel;
    };

    template <class Change> void changeEntry(u32 index, u32 line, tStatus2& status, Change&& change);
    void programFilter(tStatus2& status);
    void programScanList(tStatus2& status);
    void programCalibrationInput(const tCalibrationInput& input, const tAIScanEntry& entry, tStatus2& status);
    void programEntry(const tAIScanEntry& entry, tStatus2& status);
    tInput findInput(const tAIScanEntry& entry, tStatus2& status) const;

    const tAIFrontEndCaps& caps;
    nQVUJRLP100::nDravik::tDravik& chip;
    nQVUJRLP100::tDravikHelper& helper;
    tAIScanningFrontEndRuntimeData settings;
    tAIScanningFrontEndRuntimeData committed; // the commit writes it, and the changes of one entry
    tPrimitiveState state;
    bool scanListChanged = true; // since it was programmed
    u32 programmedFilter = 0xFFFFFFFF;
    tTimeoutTimer settleTimer;
};
}
