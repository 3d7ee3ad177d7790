/*
 * Moves data between a board and a stream buffer by DMA. One supervisor reserves a channel from
 * the board with the given GUID; the other finds that supervisor and the kernel-mode stream by
 * their ids and joins channel and buffer in a transfer coordinator. The channel has to be reserved
 * before the coordinator is asked for, otherwise the request ends with -50004. The coordinator is
 * made on the first request and kept, while its channel is set anew on each later one.
 */
#include "platform/qvgrop/dmaStreams.h"

#include "platform/qvgrop/bufferStreams.h"
#include "platform/qvvoskp/tPlainSupervisor.h"

namespace nQVGRODR100 {
using nQVDOSK100::tPlainSupervisor, nQVDOSK100::tRegisteredClass;

namespace {
// Lends the task a DMA channel of its board.
class tDMATapPrimitiveSupervisor : public tPlainSupervisor, public iDMAChannelSupervisor {
public:
    QV_OBJECT(tDMATapPrimitiveSupervisor, tPlainSupervisor, iDMAChannelSupervisor)
    void deploy(const iPrimitiveSettings& given, tStatus2& status) override { take(settings, given, status); }
    void reserveResource(tStatus2& status) override
    {
        // Without a strategy for this GUID no channel is reserved, and `getDMAChannel` reports
        // that to whoever asks.
        strategy = tDeviceRegistrar::find(settings.deviceGUID, status);
        if (strategy) channel = strategy->reserveChannel(status);
    }
    void releaseResource(tStatus2& status) override
    {
        // A channel exists only if a strategy gave it, so testing the channel covers both
        // pointers. Clearing it makes a second release harmless.
        if (channel) strategy->releaseChannel(channel, status);
        channel = nullptr;
    }

    tDMAChannel* getDMAChannel(tStatus2& status) override
    {
        // An earlier error is kept; -50004 is set only if the status was still good.
        if (status.code >= 0 && !channel) status.code = -50004;
        return status.code < 0 ? nullptr : channel;
    }
    u32 getDMAChannelNumber(tStatus2& status) override
    {
        // A failure also yields 0, so callers have to look at the status, not at the number.
        const tDMAChannel* reserved = getDMAChannel(status);
        return reserved ? reserved->getNumber() : 0;
    }

private:
    tDMATapPrimitiveSettings settings;
    tVUNDMAReservationStrategy* strategy = nullptr;
    tDMAChannel* channel = nullptr;
};

// Joins the channel of the tap to the buffer of the kernel-mode stream.
class tDMATransferCoordinatorPrimitiveSupervisor : public tPlainSupervisor,
                                                   public iDMATransferCoordinatorSupervisor {
public:
    QV_OBJECT(tDMATransferCoordinatorPrimitiveSupervisor, tPlainSupervisor, iDMATransferCoordinatorSupervisor)
    void deploy(const iPrimitiveSettings& given, tStatus2& status) override { take(settings, given, status); }
    void link(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override
    {
        // Both pointers are borrowed from the map; `getCoordinator` checks them before use.
        tap = find<iDMAChannelSupervisor>(map, settings.tapPrimitiveID, status);
        stream = find<nQVGRORL100::iStreamBufferSupervisor>(map, settings.kernelModePrimitiveID, status);
    }
    // Makes the coordinator ahead of the start, so a missing channel or link shows up here
    // already.
    void linkResource(tStatus2& status) override { getCoordinator(status); }
    void control(u32 code, iControlParameterBlock* in, iControlParameterBlock* out, tStatus2& status) override
    {
        // Start and stop are handled here and do not reach the base class, except for a stop
        // before a coordinator exists.
        if (code == nQVDOSK100::kStart) return start(status);
        if (code == nQVDOSK100::kStop && coordinator) return coordinator->stop(status);
        tPlainSupervisor::control(code, in, out, status);
    }
    void commitCancel(tStatus2& status) override
    {
        if (coordinator) coordinator->stop(status);
    }

    // Supervisors of boards ask in any order, and keep what they got: made once, for the life of this object.
    iDMATransferCoordinator* getCoordinator(tStatus2& status) override
    {
        if (status.code >= 0 && !(tap && stream)) status.code = -50004;
        tDMAChannel* channel = status.code < 0 ? nullptr : tap->getDMAChannel(status);
        if (!channel) return nullptr;
        if (coordinator) {
            // After a release and a new reservation the tap may hold another channel. The object
            // itself stays, so pointers handed out earlier remain valid.
            coordinator->setChannel(*channel);
            return coordinator.get();
        }
        // The direction follows from the stream: only the output supervisor has the readable
        // interface.
        const bool isOutput = nQVBRQ100::cast<nQVGRORL100::iBufferReadablePrimitiveSupervisor>(stream);
        allocating(status.code, [&] {
            coordinator = std::make_unique<tDMATransferCoordinator>(channel->getBus(), *channel,
                                                                    stream->getStreamBuffer(), isOutput);
        });
        return coordinator.get();
    }

private:
    void start(tStatus2& status)
    {
        // A finite run of 1000 scans of 4 bytes starts with 4000 bytes, a continuous one with 0.
        // The total is 64 bits wide, and so is the product.
        const u64 total = settings.isContinuous ? 0 : settings.totalSampleAggregatesToTransfer;
        if (getCoordinator(status)) coordinator->start(total * settings.sampleAggregateSizeInBytes, status);
    }

    tDMATransferCoordinatorPrimitiveSettingsEx settings;
    iDMAChannelSupervisor* tap = nullptr;
    nQVGRORL100::iStreamBufferSupervisor* stream = nullptr;
    // Owned here and destroyed with this supervisor; it works on the channel of the tap and the
    // buffer of the stream, which belong to others.
    std::unique_ptr<tDMATransferCoordinator> coordinator;
};

// Shared by the registration and by the settings below, so that the two cannot drift apart.
constexpr char kTap[] = "nQVGRODR100::tDMATapPrimitiveSupervisor";
constexpr char kCoordinator[] = "nQVGRODR100::tDMATransferCoordinatorPrimitiveSupervisor";

const tRegisteredClass<tDMATapPrimitiveSupervisor> kTapClass{kTap};
const tRegisteredClass<tDMATransferCoordinatorPrimitiveSupervisor> kCoordinatorClass{kCoordinator};
const tRegisteredClass<tDMATapPrimitiveSettings> kTapSettings{"nQVGRODR100::tDMATapPrimitiveSettings"};
const tRegisteredClass<tDMATransferCoordinatorPrimitiveSettingsEx> kCoordinatorSettings{
    "nQVGRODR100::tDMATransferCoordinatorPrimitiveSettingsEx"};
}

std::string tDMATapPrimitiveSettings::getSupervisorClassName() const
{
    return kTap;
}

std::string tDMATransferCoordinatorPrimitiveSettingsEx::getSupervisorClassName() const
{
    return kCoordinator;
}
}
