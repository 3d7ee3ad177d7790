/*
 * Drives an output FIFO primitive from the actions of a task: a table pairs each control code with
 * a call and the state that follows it. The settings reach the primitive through configure.
 * Linking takes two steps: onLink looks up the supervisors behind the sample source, then
 * onLinkResource takes their resources and gives the FIFO its data source; the unlink methods take
 * this back. Where the caller supplies the samples, no supervisor is looked up and write hands
 * them to the FIFO.
 */
#include "source/qvtarvr/ao/tBaseAO_FIFOSupervisor.h"

using namespace nQVDOSK100;
using nQVBRQ100::strictCast;

namespace nQVUJR100 {
namespace {
using tSelf = tBaseAO_FIFOSupervisor;
using tFIFO = nQVUJP100::tBaseAO_FIFOPrimitive;
}

// clang-format off
const tSelf::tAction tSelf::kActions[] = {
    {kCommit,      up<&tFIFO::commit>,          kCommitted},
    {kArm,         up<&tFIFO::arm>,             kArmed},
    {kStart,       up<&tFIFO::start>,           kRunning},
    {kStop,        down<&tSelf::stop>,          kArmed},
    {kDisarm,      down<&tSelf::disarm>,        kCommitted},
    {kUncommit,    down<&tFIFO::uncommit>,      kReady},

    {kIsCommitted, answer<&tSelf::isCommitted>, kUnchanged},
    {kIsArmed,     answer<&tSelf::isArmed>,     kUnchanged},
    {kIsFull,      answer<&tFIFO::isFull>,      kUnchanged},
    {kIsEmpty,     answer<&tFIFO::isEmpty>,     kUnchanged},
    {kIsHalfFull,  answer<&tFIFO::isHalfFull>,  kUnchanged},
};
// clang-format on

tBaseAO_FIFOSupervisor::tBaseAO_FIFOSupervisor()
    : tActionSupervisor(
          {.source = {"source/qvtarvr/ao/tBaseAO_FIFOSupervisor"}, .noPrimitive = 401, .unsupported = 600},
          kActions)
{
}

// The end of a waveform has stopped and disarmed the FIFO already.
void tBaseAO_FIFOSupervisor::stop(tStatus2& status)
{
    // In any other state the status stays as it was, so stopping after the waveform's end is no
    // error.
    if (primitive->getState() == nQVUJP100::kRunning) primitive->stop(status);
}

void tBaseAO_FIFOSupervisor::disarm(tStatus2& status)
{
    if (primitive->getState() == nQVUJP100::kArmed) primitive->disarm(status);
}

void tBaseAO_FIFOSupervisor::configure(tStatus2& status)
{
    primitive->setTransferMode(settings.transferMode);
    primitive->setRegeneration(settings.regeneration, status);
    // After a refused regeneration only the transfer mode is new; the primitive keeps its former
    // values for everything below.
    if (status.code < 0) return;
    primitive->setSourceRepeats(settings.regenerationAllowed);
    primitive->setSinglePoint(settings.singlePoint);
    primitive->setConditionMode(settings.conditionMode);
    primitive->setWriteSize(settings.writeSize);
    primitive->setTotalSamples(settings.totalSamples);
    primitive->setChannels(settings.channels, status);
}

void tBaseAO_FIFOSupervisor::onLink(iPrimitiveSupervisorMap* map, tStatus2& status)
{
    using nQVBRQ100::tObject;
    // Both pointers stay null here, so onLinkResource links neither DMA nor a buffer.
    if (settings.transferMode == nQVUJP100::kAOByCaller) return;
    // Looked up as a plain tObject because the interface differs: linkDMA casts it to a
    // coordinator, linkBuffer to two buffer interfaces.
    sourceSupervisor = findSupervisor<tObject>(map, settings.sourceKey, status);
    if (settings.secondKey != kNoRuntimeID) // must be there; nothing is asked of it
        findSupervisor<tObject>(map, settings.secondKey, status);
    if (settings.transferMode == nQVUJP100::kAOByDMA)
        channelSupervisor = findSupervisor<tObject>(map, settings.dmaChannelKey, status);
}

void tBaseAO_FIFOSupervisor::onLinkResource(tStatus2& status)
{
    // The adapter and the primitive point at each other without owning, so onUnlinkResource has to
    // clear both directions.
    source.partners.fifo = primitive.get();
    // The channel is tested first, since with DMA both pointers are set; a source alone means a
    // transfer at interrupt time.
    if (channelSupervisor)
        linkDMA(status);
    else if (sourceSupervisor)
        linkBuffer(status);
    primitive->setDataSource(&source);
}

void tBaseAO_FIFOSupervisor::linkDMA(tStatus2& status)
{
    using namespace nQVGRODR100;
    auto* coordinator = strictCast<iDMATransferCoordinatorSupervisor>(sourceSupervisor, status.code);
    auto* channel = strictCast<iDMAChannelSupervisor>(channelSupervisor, status.code);
    if (status.code < 0) return;
    source.partners.coordinator = coordinator->getCoordinator(status);
    primitive->setDMAChannel(channel->getDMAChannel(status));
}

void tBaseAO_FIFOSupervisor::linkBuffer(tStatus2& status)
{
    using namespace nQVGRORL100;
    auto* readable = strictCast<iReadablePrimitiveSupervisor>(sourceSupervisor, status.code);
    auto* buffer = strictCast<iBufferReadablePrimitiveSupervisor>(sourceSupervisor, status.code);
    if (status.code < 0) return;
    source.partners.readable = readable->getReadable(status);
    source.partners.buffer = buffer->getBufferReadable(status);
}

void tBaseAO_FIFOSupervisor::onUnlinkResource(tStatus2&)
{
    // Without a primitive there is nothing to detach, but the partners are cleared all the same.
    if (primitive) {
        primitive->setDataSource(nullptr);
        primitive->setDMAChannel(nullptr);
    }
    source.partners = {};
}

void tBaseAO_FIFOSupervisor::onUnlink(tStatus2&)
{
    sourceSupervisor = nullptr;
    channelSupervisor = nullptr;
}

// Counts in sets of one sample per channel, while the FIFO counts single samples: 10 sets for 4
// channels are 40 samples, and if the FIFO takes 20 of them, the answer is 5. The timeout and the
// channel mask are ignored.
u32 tBaseAO_FIFOSupervisor::write(u32 setCount, u32, const void* data, const u16*, tStatus2& status)
{
    if (status.code < 0 || !primitive || !setCount) return 0;
    const u32 setSize = primitive->getChannelCount(); // the settings may be newer, or refused
    if (!setSize) return 0;
    const i16* samples = static_cast<const i16*>(data);
    if (setCount * setSize == 1) return primitive->writeSample(*samples, status);
    return primitive->writeSamples(samples, setCount * setSize, status) / setSize;
}
}
