// Where the board's one interrupt enters the module: finds out which of the chip's sources raised it and
// calls the handlers that a primitive installed for them:
//
//     dispatcher.install(kAIRecordEnd, &recordEndHandler, &recordEndHandler, status);
//     dispatcher.enable(kAIRecordEnd, status);
//     ...
//     dropped([&](tStatus2& scratch) { dispatcher.disable(kAIRecordEnd, scratch); });
//     dispatcher.remove(kAIRecordEnd);
//
// Primary handlers run at interrupt time under the bus lock, secondary ones later on a thread of their own.
#pragma once

#include "platform/bus/iBus.h"
#include "platform/bus/iInterruptHandler.h"
#include "platform/qvkwalp/tStatus2.h"

#include <array>

class iSync;

namespace nQVUJRLP100 {
namespace nDravik {
class tDravik;
}

// Two sources of one pair share their enable: disabling one stops both until one is enabled again.
enum tInterruptSource : u8 {
    kAIFIFO,         // as long as the FIFO's data condition holds
    kAIFIFOOverflow, // pair with the next
    kAIOverrun,
    kAIRecordEnd,
    kAISource4, // raised by no function that this module uses
    kAISource5, // the same
    kAIScanStart,
    kAIScanEnd,
    kAOGenerationEnd,
    kAOFIFO, // as long as the FIFO wants data
    kAOFIFOError0,
    kAOFIFOError1,
    kAOFIFOError2,
    kAOFIFOError3,
    kAOUnderflow,
    kAOStartTrigger,
    kAOSource16, // the same
    kAOSource17, // the same
    kAORearmedEnd,
    kAOUpdate = 20, // 19 is not connected
    kCDIData,
    kCDIBufferError, // pair with the next
    kCDIOverrun,
    kCDOData,
    kCDOBufferError, // pair with the next
    kCDOOverrun,
    kCDOEmpty,
    kChangeDetection,
    kCounter0B,
    kCounter0A,
    kCounter1B,
    kCounter1A,
};
inline constexpr u32 kInterruptSourceCount = 33;

struct tSourceRow; // the table of the sources
struct tSourceGroup;
class tStatusWords;

class tDravikInterruptDispatcher {
public:
    using iPrimary = nQVHAVR100::iInterruptHandler;
    using iSecondary = nQVHAVR100::iSecondaryInterruptHandler;

    tDravikInterruptDispatcher(nDravik::tDravik& chip, u32 interruptIdentifier, tStatus2& status);
    ~tDravikInterruptDispatcher();
    tDravikInterruptDispatcher(const tDravikInterruptDispatcher&) = delete;
    tDravikInterruptDispatcher& operator=(const tDravikInterruptDispatcher&) = delete;

    // The first handler registers the board's interrupt with the bus, the last one removed unregisters it.
    void install(tInterruptSource source, iPrimary* primary, iSecondary* secondary, tStatus2& status);
    void remove(tInterruptSource source);
    bool isInstalled(tInterruptSource source) const { return handlers[source].primary; }

    // Each as one step that no interrupt divides; handlers may call them too. `lines` are the port lines to
    // watch for changes, for kChangeDetection only.
    void enable(tInterruptSource source, tStatus2& status, u32 lines = ~u32{0});
    void disable(tInterruptSource source, tStatus2& status); // drops a secondary call that still waits
    bool isEnabled(tInterruptSource source) const;

    // All sources but change detection at once; each keeps its own enable. Registration does this too.
    void enableInterrupts(tStatus2& status) { switchInterrupts(1, status); }
    void disableInterrupts(tStatus2& status) { switchInterrupts(0, status); }

    // For polling kAIFIFO, and the errors kAIFIFOOverflow and kAIOverrun, as the chip has them now. On an
    // error status no condition holds.
    bool isAIFIFOEnabled() const;
    bool areAIErrorsEnabled() const;
    bool readAIFIFOCondition(tStatus2& status);
    bool readAIFIFOOverflow(tStatus2& status);
    void acknowledgeAIErrors(tStatus2* status);

    // Registration alone: true when this call changed it. `force` unregisters in spite of installed handlers.
    bool attachHandler(tStatus2& status);
    bool detachHandler(tStatus2* status, bool force);

private:
    struct tHandlers {
        iPrimary* primary = nullptr;
        iSecondary* secondary = nullptr;
    };
    class tResolver final : public iBusInterruptResolver {
    public:
        tResolver(tDravikInterruptDispatcher& owner, u32 (tDravikInterruptDispatcher::*pass)())
            : owner(owner), pass(pass)
        {
        }
        u32 resolveInterrupt() override { return (owner.*pass)(); }

    private:
        tDravikInterruptDispatcher& owner;
        u32 (tDravikInterruptDispatcher::*pass)();
    };

    u32 runPrimaryPass();
    u32 runSecondaryPass();
    u32 dispatchGroup(const tSourceGroup& group, tStatus2& status);
    u32 dispatchChangeDetection(tStatus2& status);
    u32 dispatchRow(const tSourceRow& row, tStatusWords& words, tStatus2& status);
    u32 callPrimary(tInterruptSource source);
    bool isSwitchedOn(const tSourceRow& row) const;
    void switchInterrupts(u32 value, tStatus2& status);
    void setHandlers(tInterruptSource source, const tHandlers& installed);
    bool attach(tStatus2& status); // both under the lock
    bool detach(tStatus2& status, bool force);

    nDravik::tDravik& chip;
    iBus& bus;
    std::array<tHandlers, kInterruptSourceCount> handlers;

    // One bit a source.
    u64 enabled = 0;     // by its user; the chip's own enable may be off, see isSwitchedOn
    u64 commandedOn = 0; // where the chip's enable is switched by commands
    u64 pending = 0;     // waits for its secondary call

    const u32 interruptIdentifier;
    u32 registration = 0;
    iSync* lock = nullptr; // around the registration and the handlers
    tResolver primaryResolver{*this, &tDravikInterruptDispatcher::runPrimaryPass};
    tResolver secondaryResolver{*this, &tDravikInterruptDispatcher::runSecondaryPass};
};
}
