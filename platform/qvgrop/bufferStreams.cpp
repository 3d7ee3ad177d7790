/*
 * Moves the samples of a task through a ring buffer, in both directions. The kernel-mode
 * supervisor owns the buffer; the user-mode one looks it up by runtime id in `link`, sizes it, and
 * copies data out of it or into it piece by piece. Input configures the buffer at the start,
 * output at the commit, because its data is written before the start. Between `unlink` and the
 * next `link` there is no buffer, and reads and writes then return 0. Settings and supervisors
 * meet through the class names registered at the end.
 */
#include "platform/qvgrop/bufferStreams.h"

#include "platform/qvgrop/tDeadline.h"
#include "platform/qvvoskp/tPlainSupervisor.h"

#include <algorithm>

namespace nQVGRORL100 {
using nQVDOSK100::tPlainSupervisor, nQVDOSK100::tRegisteredClass;
using nQVDOSK110::iSoftwareActionStreamWritable;

namespace {
// Returns null at once on an earlier error. A failed cast is reported through the code of the same
// status.
iSoftwareActionStreamWritable* getSoftwareActions(iRuntimeFacade* facade, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    const tClass wanted = iSoftwareActionStreamWritable::staticGetClass(status.code);
    return nQVBRQ100::strictCast<iSoftwareActionStreamWritable>(facade->getRuntimeObject(wanted, status),
                                                                status.code);
}

// --- kernel mode: owns the buffer

class tKernelModeSupervisor : public tPlainSupervisor, public iStreamBufferSupervisor {
public:
    QV_CLASS_ID(tKernelModeSupervisor, tPlainSupervisor, iStreamBufferSupervisor)
    void initialize(const iPrimitiveSettings&, iRuntimeFacade* runtime, tStatus2& status) override
    {
        buffer.setSoftwareActions(getSoftwareActions(runtime, status));
    }
    // The reference points into this object. User-mode and DMA supervisors keep using the buffer
    // after `link`, so this supervisor has to outlive their links.
    tStreamBuffer& getStreamBuffer() override { return buffer; }

protected:
    tStreamBuffer buffer;
};

// On input the board is the producer, so this class offers the writing side of the buffer.
class tBufferInputStreamKernelModeSupervisor : public tKernelModeSupervisor,
                                               public iBufferWriteablePrimitiveSupervisor {
public:
    QV_OBJECT(tBufferInputStreamKernelModeSupervisor, tKernelModeSupervisor,
              iBufferWriteablePrimitiveSupervisor)
    iBufferWriteable* getBufferWriteable(tStatus2&) override { return &buffer; }
};

// On output the board is the consumer, so this class offers the reading side. The DMA coordinator
// recognizes an output stream by `iBufferReadablePrimitiveSupervisor`; if the input class had that
// interface too, its transfers would be taken for output.
class tBufferOutputStreamKernelModeSupervisor : public tKernelModeSupervisor,
                                                public iBufferReadablePrimitiveSupervisor,
                                                public iReadablePrimitiveSupervisor {
public:
    QV_OBJECT(tBufferOutputStreamKernelModeSupervisor, tKernelModeSupervisor,
              iBufferReadablePrimitiveSupervisor, iReadablePrimitiveSupervisor)
    iBufferReadable* getBufferReadable(tStatus2&) override { return &buffer; }
    // The same buffer again, for callers that want only a plain source of bytes.
    nQVHOLQL100::iReadable<u8>* getReadable(tStatus2&) override { return &buffer; }
};

// --- user mode: sizes the buffer and serves the task

template <class Settings> class tUserModeSupervisor : public tPlainSupervisor {
public:
    QV_CLASS_ID(tUserModeSupervisor, tPlainSupervisor)
    void initialize(const iPrimitiveSettings& given, iRuntimeFacade* runtime, tStatus2& status) override
    {
        actions = getSoftwareActions(runtime, status);
        // The first settings take the same path as later ones, so both end up in `settings` by the
        // same copy.
        deploy(given, status);
    }
    void deploy(const iPrimitiveSettings& given, tStatus2& status) override { take(settings, given, status); }
    void link(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override
    {
        // A stream that is not found leaves the pointer null, which `read`, `write`,
        // `requestCancel` and `releaseResource` test for.
        auto* kernelMode = find<iStreamBufferSupervisor>(map, settings.kernelPrimitiveID, status);
        buffer = kernelMode ? &kernelMode->getStreamBuffer() : nullptr;
    }
    void unlink(tStatus2&) override { buffer = nullptr; }
    void reserveResource(tStatus2& status) override
    {
        for (const u32 kind : {nQVDOSK110::kIsDone, nQVDOSK110::kStatus})
            actions->registerEvent(kind, status);
        isRegistered = status.code >= 0;
    }
    void releaseResource(tStatus2& status) override
    {
        if (buffer) buffer->release(); // the next commit finds no data of this one
        if (!isRegistered) return;
        for (const u32 kind : {nQVDOSK110::kIsDone, nQVDOSK110::kStatus})
            actions->unregisterEvent(kind, status);
        // Cleared so that a second release does not unregister the events again.
        isRegistered = false;
    }
    void requestCancel(tStatus2&) override
    {
        // A `read` or `write` that is waiting then gets 0 bytes, leaves its loop and returns the
        // scans it has moved so far.
        if (buffer) buffer->cancelWait();
    }

protected:
    // At least 1, because `read` and `write` divide byte counts by it.
    u32 getScanBytes() const { return std::max(settings.sampleAggregateSizeInBytes, 1u); }

    // Long transfers go in halves of the ring, so that the board always has the other half.
    u32 getPieceBytes(u32 scans) const
    {
        // With a ring of 1000 scans of 4 bytes, a request for 3000 scans waits for min(3000, 500)
        // * 4 = 2000 bytes at a time. A ring of 0 or 1 scans still gives pieces of one scan, since
        // a piece of 0 bytes would bring the loops no further.
        return std::min(scans, std::max(settings.mainBufferSizeInSampleAggregates / 2, 1u)) * getScanBytes();
    }

    Settings settings;
    // Borrowed from the kernel-mode supervisor; null before `link` and after `unlink`.
    tStreamBuffer* buffer = nullptr;

private:
    iSoftwareActionStreamWritable* actions = nullptr;
    bool isRegistered = false;
};

class tBufferInputStreamUserModeSupervisor : public tUserModeSupervisor<tBufferInputStreamUserModeSettings>,
                                             public nQVPIRK100::iBufferInputStreamPrimitiveSupervisor,
                                             public nQVPIRK100::iBufferReader {
public:
    QV_OBJECT(tBufferInputStreamUserModeSupervisor, tUserModeSupervisor,
              nQVPIRK100::iBufferInputStreamPrimitiveSupervisor)
    nQVPIRK100::iBufferReader* getBufferReader(tStatus2&) override { return this; }

    // Experts send this supervisor no commit, so the start prepares the buffer.
    void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status) override
    {
        if (code != nQVDOSK100::kStart) return tPlainSupervisor::control(code, in, out, status);
        // Only a finite run without a reference trigger has an end that can be counted from its
        // start: 1000 scans pass 1000, the other cases pass 0. With a reference trigger
        // overwriting is always allowed, because nobody reads before the end and old samples have
        // to make room while the trigger is awaited.
        const bool hasTotal = !settings.isContinuous && !hasReferenceTrigger();
        buffer->configure(getRingSize(), settings.sampleAggregateSizeInBytes,
                          hasTotal ? settings.totalSampleAggregatesToAcquire : 0,
                          settings.isOverwritingInMainBufferAllowed || hasReferenceTrigger(), status);
    }

    // Returns whole scans, not bytes. Fewer than `aggregates` means that an error, a time-out or a
    // cancelled wait came first.
    u32 read(u32, u32 aggregates, u32, u32, u32 timeoutMs, nQVHOLQL100::iWriteable<u8>& to, u32,
             tStatus2& status) override
    {
        if (status.code < 0 || !buffer) return 0;
        // One deadline covers the whole call; each wait gets only the time that the earlier ones
        // have left.
        const tDeadline deadline(timeoutMs);
        const u32 scanBytes = getScanBytes();
        if (hasReferenceTrigger()) {
            if (!buffer->waitForEnd(timeoutMs, status)) return 0;
            // For the first read. What is left of a run that was cut short does not stand around its trigger.
            const u64 scans = buffer->isCutShort() ? 0 : settings.totalSampleAggregatesToAcquire;
            // A run of 1000 scans of 2 bytes keeps 2000 bytes; one that was cut short keeps none.
            // The product is formed in 64 bits, so a long run does not wrap.
            buffer->dropAllBut(scans * scanBytes);
        }
        u32 delivered = 0;
        while (delivered < aggregates && status.code >= 0) {
            // The wait can fail with a time-out and still report bytes. The copy therefore runs on
            // a scratch status, which `merged` joins with the outer one, and the loop condition
            // ends the call afterwards.
            const u32 there =
                buffer->waitForData(getPieceBytes(aggregates - delivered), deadline.getRemainingMs(), status);
            if (!there) break; // an error or a cancelled wait
            // What has come before a time-out is handed over all the same.
            delivered += merged(
                status, [&](tStatus2& scratch) { return buffer->readInto(&to, there, scratch) / scanBytes; });
        }
        return delivered;
    }

private:
    // The board alone knows which samples are the last ones: the ring turns until its driver tells the end.
    bool hasReferenceTrigger() const
    {
        // A continuous run has no reference trigger, even if a pre-trigger count is set.
        return !settings.isContinuous && settings.preReferenceTriggerSampleAggregates;
    }

    // Nothing can be read before that end, so the ring has room for the whole run, whatever the user chose.
    u32 getRingSize() const
    {
        // A ring set to 1000 scans grows to 5000 for a triggered run of 5000, while one set to
        // 10000 stays. The 64-bit total is limited before the cast, which would otherwise drop its
        // upper bits and could yield a tiny ring.
        const u64 run = hasReferenceTrigger() ? settings.totalSampleAggregatesToAcquire : 0;
        return std::max(settings.mainBufferSizeInSampleAggregates,
                        static_cast<u32>(std::min<u64>(run, 0xFFFFFFFF)));
    }
};

class tBufferOutputStreamUserModeSupervisor : public tUserModeSupervisor<tBufferOutputStreamUserModeSettings>,
                                              public nQVPIRK100::iOutputStreamPrimitiveSupervisor,
                                              public nQVPIRK100::iOutputStream {
public:
    QV_OBJECT(tBufferOutputStreamUserModeSupervisor, tUserModeSupervisor,
              nQVPIRK100::iOutputStreamPrimitiveSupervisor)
    nQVPIRK100::iOutputStream* getOutputStream(tStatus2&) override { return this; }

    // Data is written before the start, so the commit prepares the buffer.
    void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status) override
    {
        // The base class goes first, and the buffer is touched only if it succeeded.
        tPlainSupervisor::control(code, in, out, status);
        if (status.code < 0) return;
        if (code == nQVDOSK100::kStart) buffer->start();
        if (code == nQVDOSK100::kStop) buffer->restart();
        // Output passes no total, and gives the permission to regenerate where input gives the one
        // to overwrite. New sizes in the settings take effect only here, at the next commit.
        if (code == nQVDOSK100::kCommit)
            buffer->configure(settings.mainBufferSizeInSampleAggregates, settings.sampleAggregateSizeInBytes,
                              0, settings.isRegenerationFromMainBufferAllowed, status);
    }

    // The counterpart of `read`: returns how many whole scans the buffer took before the count was
    // reached, the time ran out or the wait was cancelled.
    u32 write(u32 count, u32 timeoutMs, const void* data, const u16*, tStatus2& status) override
    {
        if (status.code < 0 || !buffer) return 0;
        const tDeadline deadline(timeoutMs);
        const u32 scanBytes = getScanBytes();
        const u8* scans = static_cast<const u8*>(data);
        u32 taken = 0;
        while (taken < count && status.code >= 0) {
            const u32 room =
                buffer->waitForSpace(getPieceBytes(count - taken), deadline.getRemainingMs(), status);
            if (!room) break;
            // After 500 scans of 4 bytes the next piece begins at byte 2000. The offset is
            // computed in `std::size_t`, so on a 64-bit platform it does not wrap at 4 GiB.
            taken += merged(status, [&](tStatus2& scratch) {
                return buffer->write(scans + taken * std::size_t{scanBytes}, room, scratch) / scanBytes;
            });
        }
        return taken;
    }
    u32 query(tStatus2&) override { return 0; }
};

// --- class names

constexpr char kInputUserMode[] = "nQVGRORL100::tBufferInputStreamUserModeSupervisor";
// Each name is used twice, for the registration and by the settings class that asks for this
// supervisor, so both have to come from the same constant.
constexpr char kInputKernelMode[] = "nQVGRORL100::tBufferInputStreamKernelModeSupervisor";
constexpr char kOutputUserMode[] = "nQVGRORL100::tBufferOutputStreamUserModeSupervisor";
constexpr char kOutputKernelMode[] = "nQVGRORL100::tBufferOutputStreamKernelModeSupervisor";

// Objects at namespace scope, so they are constructed during static initialization, before a task
// can ask for a class by name.
const tRegisteredClass<tBufferInputStreamUserModeSupervisor> kInputUser{kInputUserMode};
const tRegisteredClass<tBufferInputStreamKernelModeSupervisor> kInputKernel{kInputKernelMode};
const tRegisteredClass<tBufferOutputStreamUserModeSupervisor> kOutputUser{kOutputUserMode};
const tRegisteredClass<tBufferOutputStreamKernelModeSupervisor> kOutputKernel{kOutputKernelMode};

// Settings are registered by name as well; these strings have no second user in this file and so
// need no constant.
const tRegisteredClass<tBufferInputStreamUserModeSettings> kInputUserSettings{
    "nQVGRORL100::tBufferInputStreamUserModeSettings"};
const tRegisteredClass<tBufferInputStreamKernelModeSettings> kInputKernelSettings{
    "nQVGRORL100::tBufferInputStreamKernelModeSettings"};
const tRegisteredClass<tBufferOutputStreamUserModeSettings> kOutputUserSettings{
    "nQVGRORL100::tBufferOutputStreamUserModeSettings"};
const tRegisteredClass<tBufferOutputStreamKernelModeSettings> kOutputKernelSettings{
    "nQVGRORL100::tBufferOutputStreamKernelModeSettings"};
}

// The four getters are defined here rather than in the header because the names are local to this
// file.
std::string tBufferInputStreamUserModeSettings::getSupervisorClassName() const
{
    return kInputUserMode;
}
std::string tBufferInputStreamKernelModeSettings::getSupervisorClassName() const
{
    return kInputKernelMode;
}
std::string tBufferOutputStreamUserModeSettings::getSupervisorClassName() const
{
    return kOutputUserMode;
}
std::string tBufferOutputStreamKernelModeSettings::getSupervisorClassName() const
{
    return kOutputKernelMode;
}
}
