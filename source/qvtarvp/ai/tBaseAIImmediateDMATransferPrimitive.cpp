/*
 * Prepares a DMA channel to carry analog-input scans into a ring in host memory, one slot for each
 * scan, and takes it all down again. The setup climbs from reserveChannel through commit and
 * commitBuffer to arm, and lowerTo goes the same steps down. The channel follows a closed chain of
 * links by itself, while kNoSample marks the places it has not filled yet. A run ends through
 * disarm or finishRun, which wake a blocked reader by way of unblockSignal. Changes of hasBuffer
 * happen under deviceSync, so that finishRun can rely on it.
 */
#include "source/qvtarvp/ai/tBaseAIImmediateDMATransferPrimitive.h"

#include "includes/qvhavr/tSyncScope.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"
#include "platform/qvvoskp/iSchedulerAction.h"
#include "platform/qvvoskp/softwareActions.h"
#include "source/qvtarvp/dravik/tDravikBus.h"
#include "source/qvtarvrlp/dravik/selectDma.h"
#include "source/qvtarvrlp/dravik/tZALTChannel.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"

#include <algorithm>

namespace nQVUJP100 {
using namespace nQVUJRLP100;
using namespace nQVUJRLP100::nDravik;

namespace {
constexpr tErrorSource kSource{"source/qvtarvp/ai/tBaseAIImmediateDMATransferPrimitive"};
constexpr iSync::tParam kScanArrived{.kind = 2, .argument = 44};
constexpr i32 kMissing = -50004, kBadSettings = -50150, kNoMemory = -50352;

// The three words must keep this order and width. place and next hold bus addresses, not host
// pointers.
struct tLink { // as the channel reads it
    u32 byteCount, place, next;
};

void* allocateDMABlock(u64 size, tStatus2& status)
{
    constexpr u32 kHeap = 0, kFlags = 40, kAlignment = 8;
    constexpr u64 kLargest = 0x7FFFFFFF;
    // Checked before the narrowing to 32 bits, where a size of 0x100000010 would turn into 0x10
    // without an error.
    if (size > kLargest) reportCode(&status.code, kNoMemory);
    return tMemBlockReferenceBase::allocate(static_cast<u32>(size), kHeap, &status.code, kFlags, kAlignment);
}
}

tBaseAIImmediateDMATransferPrimitive::tBaseAIImmediateDMATransferPrimitive(
    const tAITransferPartners& partners, tStatus2& status)
    : tAITransfer(partners, {.source = kSource, .overflow = 0, .overrun = 0}, status)
{
}

tBaseAIImmediateDMATransferPrimitive::~tBaseAIImmediateDMATransferPrimitive()
{
    lowerTo(kTransferReleased);
}

void tBaseAIImmediateDMATransferPrimitive::lowerTo(tTransferState wanted)
{
    using tSelf = tBaseAIImmediateDMATransferPrimitive;
    // Listed from the top state down: disarm ends at kTransferCommitted, uncommit at
    // kTransferPrepared, uncommitObservers at kTransferReserved and releaseChannel at
    // kTransferReleased. In another order the channel could be given back while it still writes
    // into the ring.
    lowerTransfer<tSelf>(
        *this, state, wanted,
        {&tSelf::disarm, &tSelf::uncommit, &tSelf::uncommitObservers, &tSelf::releaseChannel});
}

void tBaseAIImmediateDMATransferPrimitive::reserveChannel(tStatus2& status)
{
    if (status.code < 0) return;
    channelNumber = bus.getPlatformBus().acquireDMAChannel(&status.code);
    if (channelNumber < 0) return;
    channel = bus.getDMAChannel(channelNumber);
    // The number is already acquired even if no channel object belongs to it, so the method goes
    // on to the end, where releaseChannel gives the number back.
    if (!channel) status.code = kMissing;
    resetChannel(status);
    state = kTransferReserved;
    if (status.code < 0) dropped([&](tStatus2& scratch) { releaseChannel(scratch); });
}

void tBaseAIImmediateDMATransferPrimitive::releaseChannel(tStatus2&)
{
    if (channelNumber >= 0) bus.getPlatformBus().releaseDMAChannel(channelNumber);
    channelNumber = -1;
    channel = nullptr;
    state = kTransferReleased;
}

void tBaseAIImmediateDMATransferPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    lowerTo(kTransferReserved);
    watchRun(status);
    deviceFIFO.dmaInUse = true;
    samplesPerScan = countSamplesPerScan();
    state = kTransferPrepared;
    if (status.code < 0) dropped([&](tStatus2& scratch) { uncommitObservers(scratch); });
}

void tBaseAIImmediateDMATransferPrimitive::uncommitObservers(tStatus2&)
{
    unwatchRun();
    deviceFIFO.dmaInUse = false;
    state = kTransferReserved;
}

// 0: no scan that a slot could hold.
u64 tBaseAIImmediateDMATransferPrimitive::countSamplesPerScan() const
{
    const tAITimingRecord& timing = timingController.getTiming();
    const tAIScanList& scanList = scanningFrontEnd.getScanList();
    if (timing.timingMode == kSingleSample) return 1;
    // When the whole list makes a scan, each entry counts once: three entries give 3. Otherwise an
    // entry may give several samples, and entries of 2, 2 and 4 add up to 8.
    if (timingController.getTriggers().scanEnd.source == kWholeList) return scanList.size();
    u64 samples = 0;
    for (const tAIScanEntry& entry : scanList) samples += countSamples(entry, timing);
    return samples;
}

void tBaseAIImmediateDMATransferPrimitive::commitBuffer(tStatus2& status)
{
    if (status.code < 0) return;
    lowerTo(kTransferCommitted); // the channel must not write into a ring that goes
    if (!channel)
        status.code = kMissing;
    else if (!samplesPerScan)
        status.code = kBadSettings;
    buildRing(status);
    registerInterrupt(status);
    state = kTransferCommitted;
    // This leads back to kTransferPrepared: the first step of the commit still holds, and
    // commitBuffer can be tried again.
    if (status.code < 0) dropped([&](tStatus2& scratch) { uncommit(scratch); });
}

// As many scans as the FIFO would hold, in a circle of links that the channel follows by itself.
void tBaseAIImmediateDMATransferPrimitive::buildRing(tStatus2& status)
{
    tSyncScope lock(deviceSync, status);
    if (!lock) return;
    // Rounded up: a FIFO of 4096 and scans of 1000 samples give (4096 + 999) / 1000 = 5 slots.
    // Very long scans still get 2, so that the slot after the current one is a different one.
    const u64 fitting = (deviceFIFO.getSampleCaps().fifoSize + samplesPerScan - 1) / samplesPerScan;
    slots = fitting >= 3 ? static_cast<u32>(fitting) : 2;
    const u64 bytesPerScan = samplesPerScan * sizeof(u32);

    // Goes down before the old blocks are freed, and up only when the new ring is allocated and
    // marked empty. After a failed allocation it stays false, and arm refuses.
    hasBuffer = false;
    ring.reset(allocateDMABlock(bytesPerScan * slots, status));
    links.reset(allocateDMABlock(sizeof(tLink) * slots, status));
    if (status.code < 0) return;
    committed = options;
    readsDone = 0;
    emptyRing();
    hasBuffer = true;

    tLink* link = static_cast<tLink*>(links.get());
    // With 5 slots, link 4 points back to link 0, which closes the circle. The cast of
    // bytesPerScan loses nothing, as the whole ring has passed the limit in allocateDMABlock.
    for (u32 slot = 0; slot < slots; ++slot)
        link[slot] = {static_cast<u32>(bytesPerScan), getBusAddress(getScan(slot)),
                      getBusAddress(&link[getNext(slot)])};
}

void tBaseAIImmediateDMATransferPrimitive::emptyRing()
{
    // Slot 0 is also where arm starts the channel, so both sides begin at the same place. No
    // transfer may be running here, or the fill would overwrite fresh samples with the mark.
    currentSlot = 0;
    std::fill_n(getScan(0), slots * samplesPerScan, kNoSample);
}

void tBaseAIImmediateDMATransferPrimitive::registerInterrupt(tStatus2& status)
{
    constexpr u32 kOrder = 0, kIdentifier = 1;
    if (status.code < 0) return;
    if (committed.blockingMode && !unblockSignal) unblockSignal = syncOpen(kScanArrived, &status.code);
    // The interrupt serves only blocking reads and the scheduler action, so without both none is
    // registered. A registration from an earlier commitBuffer is kept.
    if (interruptRegistration || !(committed.blockingMode || schedulerAction)) return;
    scheduleCount = 0;
    interruptRegistration =
        bus.getPlatformBus().registerInterrupt(kOrder, kIdentifier, this, nullptr, &status.code);
}

void tBaseAIImmediateDMATransferPrimitive::uncommit(tStatus2& status)
{
    lowerTo(kTransferCommitted);
    if (interruptRegistration) {
        // The channel stops reporting finished links before the resolver goes, so that no
        // interrupt is left without one to answer it.
        merged(status, [&](tStatus2& scratch) { channel->write(dmaControl.disableLinkDone, 1, scratch); });
        merged(status, [&](tStatus2& scratch) {
            bus.getPlatformBus().unregisterInterrupt(&interruptRegistration, &scratch.code);
        });
    }
    merged(status, [&](tStatus2& scratch) { resetChannel(scratch); });

    tStatus2 scratch;
    // finishRun checks hasBuffer and signals under the same lock, so the signal cannot be closed
    // between its check and its use.
    tSyncScope lock(deviceSync, scratch);
    hasBuffer = false;
    syncClose(unblockSignal, nullptr);
    unblockSignal = nullptr;
    state = kTransferPrepared;
}

// A scan has arrived.
u32 tBaseAIImmediateDMATransferPrimitive::resolveInterrupt()
{
    constexpr u32 kNotMine = 0, kHandled = 2;
    tStatus2 scratch;
    if (!channel->read(dmaStatus.linkDone, scratch)) return kNotMine;
    // Cleared before the reader is woken: if it were cleared afterwards, a scan arriving in
    // between would be wiped out unnoticed.
    channel->write(dmaCommand.clearLinkDone, 1, scratch);
    if (unblockSignal) unblockSignal->signal(nullptr);
    if (schedulerAction) schedulerAction->fire(scheduleCount++, 0);
    return kHandled;
}

void tBaseAIImmediateDMATransferPrimitive::arm(tStatus2& status)
{
    if (status.code < 0) return;
    if (!hasBuffer) return reportCode(&status.code, kMissing);
    emptyRing(); // the last run may have left scans
    if (schedulerAction) schedulerAction->start(status);

    programChannel(status);
    channel->write(dmaLinkAddress, getBusAddress(links.get()), status, kForce);
    selectDma(bus.getChip(), analogDMA.input, channelNumber, status);
    readsDone = 0;
    runEnd.begin();
    if (interruptRegistration) {
        for (const tField field :
             {dmaControl.bit16, dmaControl.bit24, dmaControl.enableLinkDone, dmaControl.enableInterrupt})
            channel->set(field, 1, status);
        channel->flush(dmaControl, status, kForce);
    }
    // This comes last because scans can arrive from here on: the modes, the first link, the DMA
    // selection, the new runEnd and the interrupt bits must stand by then.
    channel->write(dmaCommand.start, 1, status);

    firstReadPending = true;
    state = kTransferArmed;
    if (status.code < 0) dropped([&](tStatus2& scratch) { disarm(scratch); });
}

// The end of each run resets the channel, so this belongs to the start of the next one.
void tBaseAIImmediateDMATransferPrimitive::programChannel(tStatus2& status)
{
    constexpr u32 k32Bits = 3;
    // Indexed modulo 8, so channel 9 takes the entry of channel 1. A channel must be reserved,
    // since the -1 of a released one would lie outside the table.
    constexpr u32 kRequestOfChannel[] = {4, 5, 6, 7, 4, 5, 6, 7};
    const auto program = [&](const tRegister& reg, std::initializer_list<std::pair<tField, u32>> values) {
        for (const auto& [field, value] : values) channel->set(field, value, status);
        channel->flush(reg, status, kForce);
    };
    program(dmaMemoryMode, {{dmaMemoryMode.bit31, 0},
                            {dmaMemoryMode.bits16to18, 0},
                            {dmaMemoryMode.width, k32Bits},
                            {dmaMemoryMode.bit6, 0},
                            {dmaMemoryMode.bits10to12, 1},
                            {dmaMemoryMode.bit13, 0},
                            {dmaMemoryMode.bits21to23, 7}});
    program(dmaBoardMode, {{dmaBoardMode.bit6, 1},
                           {dmaBoardMode.width, k32Bits},
                           {dmaBoardMode.bits10to12, 1},
                           {dmaBoardMode.bit13, 0},
                           {dmaBoardMode.bits16to18, kRequestOfChannel[channelNumber % 8]},
                           {dmaBoardMode.bits21to23, 7}});
    program(dmaControl,
            {{dmaControl.bits0to2, 4}, {dmaControl.bit14, 0}, {dmaControl.bit15, 1}, {dmaControl.bit3, 1}});
    program(dmaLinkMode, {{dmaLinkMode.bit16, 0},
                          {dmaLinkMode.width, k32Bits},
                          {dmaLinkMode.bit6, 0},
                          {dmaLinkMode.bits10to11, 1},
                          {dmaLinkMode.bits21to23, 7}});
    // The sizes come from the byteCount of each link, so none is given here.
    channel->write(dmaTransferCount, 0, status, kForce);
}

void tBaseAIImmediateDMATransferPrimitive::resetChannel(tStatus2& status)
{
    if (channel) channel->reset(status);
}

void tBaseAIImmediateDMATransferPrimitive::start(tStatus2& status)
{
    kSource.unsupported(status, 891);
}

void tBaseAIImmediateDMATransferPrimitive::stop(tStatus2& status)
{
    kSource.unsupported(status, 974);
}

void tBaseAIImmediateDMATransferPrimitive::disarm(tStatus2& status)
{
    // Each group of steps has its own scratch status, so a failing channel does not keep the DMA
    // selection or the scheduler action from being ended.
    merged(status, [&](tStatus2& scratch) {
        if (!channel) return; // none was to be had
        channel->write(dmaCommand.stop, 1, scratch);
        channel->write(dmaControl.disableInterrupt, 1, scratch);
        channel->write(dmaControl.disableLinkDone, 1, scratch);
    });
    merged(status, [&](tStatus2& scratch) { deselectDma(bus.getChip(), analogDMA.input, scratch); });
    if (schedulerAction) merged(status, [&](tStatus2& scratch) { schedulerAction->stop(scratch); });
    // Nothing more will come: a waiting reader goes on.
    if (runEnd.tell(0) && unblockSignal) unblockSignal->signal(nullptr);
    awaitEndOfRun();
    state = kTransferCommitted;
}

// Reached from endRun with a reason and from onLastConvertDeferred with an empty status. Without a
// buffer, or when tell answers false, nothing is stopped and no event is written.
void tBaseAIImmediateDMATransferPrimitive::finishRun(const tStatus2& reason, tStatus2& status)
{
    tStatus2 locking;
    tSyncScope lock(deviceSync, locking);
    if (!hasBuffer || !runEnd.tell(reason.code)) return; // first: a blocked reader wakes up and looks
    merged(status, [&](tStatus2& scratch) { resetChannel(scratch); });
    merged(status, [&](tStatus2& scratch) { timingController.hammerStop(scratch); });
    if (unblockSignal) unblockSignal->signal(nullptr);

    if (!doneSink) return;
    // A failure is written as a status event ahead of the done event: a reason of -50150 gives two
    // events, while 0 or a positive warning gives just the done event.
    if (reason.code < 0)
        merged(status, [&](tStatus2& scratch) {
            doneSink->write(nQVDOSK110::tSoftwareActionForStatusEvent(reason), scratch);
        });
    merged(status,
           [&](tStatus2& scratch) { doneSink->write(nQVDOSK110::tSoftwareActionForIsDoneEvent(), scratch); });
}
}
