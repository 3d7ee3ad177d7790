/*
 * Runs the one frequency output of a board through the life of a task. initialize looks up the
 * board's capability record and fills the attribute manager, to which the timing expert and the
 * channel both refer. createChannel builds the parent's channel and then its own on top, compile
 * settles the values, and the control-operation methods pass each phase on to the channel and, for
 * commit and uncommit, to the reference clock and its export. A null board stops createChannel and
 * compile.
 */
#include "source/qvtarvx/dravik/ctr/tDravikFREQOUTDeviceExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "objects/codegen/qvujr/qvtarvx/initializerFor.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvx/dravik/ctr/tDravikFREQOUTDeviceExpert"};
}

void tDravikFREQOUTDeviceExpert::initialize(iTaskFacade* newTask, IholqObjectEZPtr device, tStatus2& status)
{
    if (status.code < 0) return;
    task = newTask;
    const tGUID guid = device.getObjectGUID(status);
    const u32 productID = device.getU32Property(kHolqProductID, status);
    if (status.code < 0) return;
    const tDeviceCapabilityRecord* const record = findCapabilityRecord(productID, status.code);
    if (!record) return;
    const tTimebaseCaps& caps = *record->timebase;
    allocating(status.code, [&] { manager.initialize(task, guid, caps, status); });
    // The timing expert keeps the address of the manager, so it also sees the defaults that are
    // applied below.
    timing.initialize(manager);
    if (caps.hasReferenceClock)
        applyFREQOUTTimingDefaults(&manager.timingAttributes, status);
    else
        applyFREQOUTTimingDefaultsShort(&manager.timingAttributes, status);
    // Comes last, so that a failure in a step above leaves board null and later calls answer
    // -50004.
    if (status.code >= 0) board = record;
}

iChannelExpert* tDravikFREQOUTDeviceExpert::createChannel(
    const tWString& name, const nQVJUV200::tPhysicalChannelConfigurationItr& at, tStatus2& status)
{
    // An error that is already in status is kept; otherwise a missing board becomes -50004. Past
    // the next line board can be dereferenced.
    if (status.code >= 0 && !board) status.code = -50004;
    if (status.code < 0) return nullptr;
    const nQVJUV200::tPhysicalChannelConfiguration& configuration = at.getPhysicalChannelConfigurationRef();
    if (channel) {
        const tWString& physicalChannel = configuration.getPhysicalChannelNameVtrRef().front();
        // A second channel is refused and the first one stays. Both names are reported with the
        // same physical channel, since there is one output to share.
        kSource.report(status, -200371, 177,
                       tReport()
                           .item(kChannelItem, channel->getName())
                           .item(kNamedPhysicalChannelItem, physicalChannel)
                           .item(kChannelItem, name)
                           .item(kNamedPhysicalChannelItem, physicalChannel));
        return nullptr;
    }

    // The parent's channel has to exist first because initializeOutput receives it. Without a
    // parent it is null, and the link further down is skipped.
    iChannelExpert* const below =
        parent ? parent->createChannel(name, at.getParentPhysicalChannelConfigurationItr(), status) : nullptr;
    if (status.code < 0) return nullptr;
    allocating(status.code, [&] {
        channel = std::make_unique<tDravikFREQOUTChannelExpert>(*board, manager);
        channel->initializeOutput(name, task, below, configuration.getComponentGUIDRef(), status);
    });
    if (below && status.code >= 0) below->setChildChannelExpert(channel.get(), status);
    // Takes back a half-built channel here and in the parent. The scratch status keeps errors of
    // this cleanup apart from the one that caused it. channel is null afterwards, so the caller
    // gets null.
    if (status.code < 0) dropped([&](tStatus2& scratch) { disableChannel(name, scratch); });
    return channel.get();
}

// The name selects nothing here, as there is one channel at most; it is for the parent. status is
// not tested first, so the call also works after a failure.
void tDravikFREQOUTDeviceExpert::disableChannel(const tWString& name, tStatus2& status)
{
    channel.reset();
    if (parent) parent->disableChannel(name, status);
}

void tDravikFREQOUTDeviceExpert::compile(tStatus2& status)
{
    if (status.code >= 0 && !board) status.code = -50004;
    if (status.code < 0) return;
    allocating(status.code, [&] {
        if (channel) channel->commit(status);
        if (manager.referenceClock) manager.referenceClock->verify(status);
        if (manager.referenceClockExport)
            manager.referenceClockExport->specifyOutputRoute(u"10MHzRefClock", kPlainSignal, status);
    });
}

tObject* tDravikFREQOUTDeviceExpert::queryExpertInterface(const tClass& type, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    if (type == iControlProviderExpert::staticGetClass(status.code))
        return static_cast<iControlProviderExpert*>(this);
    if (type == nQVJUV200::iTimingExpert::staticGetClass(status.code)) return &timing;
    // What this expert does not answer goes to the parent; without one the answer is null.
    return parent ? parent->queryExpertInterface(type, status) : nullptr;
}

// --- control operations

void tDravikFREQOUTDeviceExpert::addCommitControlOperations(tControlOperations& to, tStatus2& status)
{
    // The clock comes before its export, and both before the channel. addUncommitControlOperations
    // goes the opposite way, so the channel is let go before the clock that was set up ahead of
    // it.
    allocating(status.code, [&] {
        if (manager.referenceClock) manager.referenceClock->addCommitControlOperations(to, status);
        if (manager.referenceClockExport)
            manager.referenceClockExport->addCommitControlOperations(to, status);
        if (channel) channel->addCommitControlOperations(to, status);
    });
}

void tDravikFREQOUTDeviceExpert::addStartControlOperations(tControlOperations& to, tStatus2& status)
{
    if (channel) channel->addStartControlOperations(to, status);
}

void tDravikFREQOUTDeviceExpert::addStopControlOperations(tControlOperations& to, tStatus2& status)
{
    if (channel) channel->addStopControlOperations(to, status);
}

void tDravikFREQOUTDeviceExpert::addUncommitControlOperations(tControlOperations& to, tStatus2& status)
{
    allocating(status.code, [&] {
        if (channel) channel->addUncommitControlOperations(to, status);
        if (manager.referenceClockExport)
            manager.referenceClockExport->addUncommitControlOperations(to, status);
        if (manager.referenceClock) manager.referenceClock->addUncommitControlOperations(to, status);
    });
}
}
