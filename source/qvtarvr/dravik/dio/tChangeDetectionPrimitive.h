// Samples the static lines of a board whenever one of some chosen lines rises or falls.
//
//     primitive.link(settings, {.readable = lines, .softwareActions = actions}, status);
//     primitive.commit(status);
//     primitive.start(status);
//     ... read, from one thread ...
//     primitive.stop(status); uncommit, unlink
#pragma once

#include "includes/qvhavr/tInterruptDelegator.h"
#include "includes/qvhavr/tToldOnce.h"
#include "platform/qvbevfp/streams.h"
#include "platform/qvfawp/readers.h"
#include "platform/qvvoskp/iSchedulerAction.h"
#include "platform/qvvoskp/softwareActions.h"
#include "source/qvtarvp/tDeviceInfoPrimitive.h"
#include "source/qvtarvr/dravik/dio/tChangeSnapshots.h"
#include "source/qvtarvr/dravik/settings.h"

#include <atomic>
#include <span>

class iSync;

namespace nQVUJP100 {
class tBaseCDI_DMATransferPrimitive;
class tDravikBus;
class tImmedDigLatchingPrimitive;
}

namespace nQVUJR100 {
class tChangeDetectionPrimitive : public virtual tObject,
                                  public nQVPIRK100::iInputStream,
                                  public nQVUJP100::tDeviceInfoPrimitive {
public:
    QV_CLASS_ID(tChangeDetectionPrimitive, tObject)

    // Borrowed from link to unlink; each may be missing.
    struct tPartners {
        nQVFAW100::iDigReadable* readable = nullptr;                  // turns the latched lines into a sample
        nQVUJP100::tBaseCDI_DMATransferPrimitive* transfer = nullptr; // ends with the run
        nQVDOSK110::iSchedulerAction* schedulerAction = nullptr;      // fired at each change
        nQVDOSK110::iSoftwareActionStreamWritable* softwareActions = nullptr;
    };

    ~tChangeDetectionPrimitive() override;
    tChangeDetectionPrimitive(const tChangeDetectionPrimitive&) = delete;
    tChangeDetectionPrimitive& operator=(const tChangeDetectionPrimitive&) = delete;

    // False after a failed construction: such an object only refuses reads.
    bool isUsable() const { return changeEvent != nullptr; }

    // The steps of a task. The second of each pair also works on an error status.
    void link(const tChangeDetectionSettings& settings, const tPartners& partners, tStatus2& status);
    void unlink(tStatus2& status);
    void commit(tStatus2& status); // makes room for samples, unless the settings ask for none
    void uncommit();
    void start(tStatus2& status);
    void stop(tStatus2& status);

    void requestCancel(tStatus2& status); // a read that waits answers 0
    // Of the lines in the mask, watches those whose bits are set in the value.
    void setRisingEdgeLines(u32 lines, u32 watched, tStatus2& status);
    void setFallingEdgeLines(u32 lines, u32 watched, tStatus2& status);

    // Since link: changes, and those at which the board told that it had missed others.
    u64 getEventCount(tStatus2& status);
    u64 getStatusEventCount(tStatus2& status);
    // Whether changes came too fast for the board or the reader since the last call.
    bool takeMissed(tStatus2& status);

    // One sample a change, under the mask of bytes. Who comes late gets the newest.
    u32 read(u32 count, u32 timeoutMs, void* buffer, const u8* mask, nQVPIRK100::iTimingSink* sink,
             tStatus2& status) override;
    u32 query(tStatus2& status) override; // not supported

protected:
    tChangeDetectionPrimitive(); // not usable
    tChangeDetectionPrimitive(nQVUJP100::tDravikBus& bus,
                              std::span<nQVUJP100::tImmedDigLatchingPrimitive> lineGroups,
                              const nQVUJP100::tDeviceInfoRecord& deviceInfo, tStatus2& status);

private:
    void watchNothing(tStatus2& status);
    void stopInterrupts(tStatus2& status);
    void forgetChanges(tStatus2& status); // those that the board holds
    void attachInterrupt(tStatus2& status);
    void detachInterrupt();
    void arm(tStatus2& status);
    void disarm(tStatus2& status);
    void stopIfRunning(tStatus2& status); // commit and uncommit may come out of order
    void tellDone(tStatus2& status);
    const u8* waitForSample(u32 timeoutMs, tStatus2& status);
    bool isTriggered() const { return partners.readable || partners.schedulerAction; }

    u32 onChange();
    void onChangeDeferred();

    nQVUJP100::tDravikBus* const bus = nullptr;
    const std::span<nQVUJP100::tImmedDigLatchingPrimitive> lineGroups;
    iSync* changeEvent = nullptr; // there may be a new snapshot
    tInterruptDelegator<tChangeDetectionPrimitive> changeHandler{
        *this, &tChangeDetectionPrimitive::onChange, &tChangeDetectionPrimitive::onChangeDeferred};

    tChangeDetectionSettings settings;
    tPartners partners;

    // Under the bus lock.
    tChangeSnapshots snapshots;
    tStatus2 interruptStatus; // of the readable
    bool boardMissed = false; // not taken yet
    u64 statusEventCount = 0;

    enum tRun : u32 { kNotStarted, kRunning, kStopped };
    std::atomic<tRun> run = kNotStarted;       // the task's thread
    u64 samplesRead = 0;                       // the reader; start clears it, as the next two
    std::atomic<bool> finished = false;        // the reader; stop asks
    std::atomic<bool> cancelRequested = false; // set from other threads
    tToldOnce done;                            // whoever ends the run
};

// The class that the framework knows.
class tPCIDravikChangeDetectionPrimitive final : public tChangeDetectionPrimitive {
public:
    QV_OBJECT(tPCIDravikChangeDetectionPrimitive, tChangeDetectionPrimitive)

    tPCIDravikChangeDetectionPrimitive() = default;
    // The groups are the board's. An error leaves it unusable.
    tPCIDravikChangeDetectionPrimitive(nQVUJP100::tDravikBus& bus,
                                       std::span<nQVUJP100::tImmedDigLatchingPrimitive> lineGroups,
                                       const nQVUJP100::tDeviceInfoRecord& deviceInfo, tStatus2 status)
        : tChangeDetectionPrimitive(bus, lineGroups, deviceInfo, status)
    {
    }
};
}
