/*
 * Takes a DMA transfer through its states. registerObservers ties it to the partner and to the
 * FIFO's error interrupts, commit leaves any earlier run, arm selects the channel and begins a
 * run, and start sets the FIFO going. unregisterObservers undoes all of it from whatever state was
 * reached, which is why the destructors can rely on release.
 */
#include "source/qvtarvp/cdio/tCDIO_DMATransferPrimitive.h"

#include "platform/qvgrop/tDMAChannel.h"

namespace nQVUJP100 {
bool tCDIO_DMATransferPrimitive::isRefused(u32 line, tStatus2& status) const
{
    if (state != kIdle) errors.source.report(status, -223748, line);
    // An error that status already holds refuses as well, and the old value stays.
    return status.code < 0;
}

void tCDIO_DMATransferPrimitive::configure(const tSettings& newSettings, tStatus2& status)
{
    if (!isRefused(refusals.settings, status)) settings = newSettings;
}

void tCDIO_DMATransferPrimitive::setPartner(iPartner* newPartner, tStatus2& status)
{
    // Once a partner has withdrawn with null, unregisterObservers has nobody to detach from, and
    // that partner gets no attach(nullptr).
    if (!newPartner || !isRefused(refusals.partner, status)) partner = newPartner;
}

void tCDIO_DMATransferPrimitive::registerObservers(tStatus2& status)
{
    if (status.code < 0) return;
    state = kRegistered; // also when a step fails: unregisterObservers undoes the others
    if (settings.mode != kCDIOContinuous) {
        if (partner)
            partner->attach(this, status);
        else
            reportCode(&status.code, -50004); // nothing else would see the end
    }
    if (settings.mode != kCDIORegenerated) fifo.addObserver(kCDIOBufferError, this, status);
    fifo.addObserver(kCDIOOverrun, this, status);
}

i32 tCDIO_DMATransferPrimitive::getChannelNumber() const
{
    // A channel object takes precedence over a plain number. With neither, the answer is
    // kNoChannel.
    return channel ? static_cast<i32>(channel->getNumber()) : channelNumber;
}

bool tCDIO_DMATransferPrimitive::isReady() const
{
    return state != kRegistered || (partner && getChannelNumber() != kNoChannel);
}

void tCDIO_DMATransferPrimitive::commit(tStatus2& status)
{
    if (status.code < 0) return;
    leaveRun(status);
    reach(kCommitted, status);
}

void tCDIO_DMATransferPrimitive::arm(tStatus2& status)
{
    fifo.selectDMAChannel(getChannelNumber(), status);
    // If the selection fails the state stays as it was, so disarm will not deselect a channel.
    if (status.code < 0) return;
    state = kArmed;
    run.begin();
}

void tCDIO_DMATransferPrimitive::start(tStatus2& status)
{
    if (status.code < 0) return;
    beginAgain();
    fifo.start(status);
}

void tCDIO_DMATransferPrimitive::disarm(tStatus2& status)
{
    // Makes the call harmless in the other states, so leaveRun can make it without asking.
    if (state != kArmed) return;
    state = kCommitted;
    merged(status, [&](tStatus2& scratch) { fifo.deselectDMAChannel(scratch); });
}

void tCDIO_DMATransferPrimitive::unregisterObservers(tStatus2& status)
{
    if (state == kIdle) return;
    leaveRun(status);
    // From here configure and setPartner are accepted again.
    state = kIdle;
    for (const tCDIOInterrupt kind : {kCDIOBufferError, kCDIOOverrun}) fifo.removeObserver(kind, this);
    // The counterpart of the condition in registerObservers: a continuous transfer was not
    // attached.
    if (settings.mode == kCDIOContinuous || !partner) return;
    merged(status, [&](tStatus2& scratch) { partner->attach(nullptr, scratch); });
}

void tCDIO_DMATransferPrimitive::release()
{
    dropped([&](tStatus2& scratch) { unregisterObservers(scratch); });
}

// A buffer error lasts until the FIFO is cleared, and would interrupt again at once.
u32 tCDIO_DMATransferPrimitive::onInterrupt(tCDIOInterrupt kind, tStatus2& status)
{
    if (kind == kCDIOBufferError) fifo.disableInterrupt(kind, status);
    return 1;
}
}
