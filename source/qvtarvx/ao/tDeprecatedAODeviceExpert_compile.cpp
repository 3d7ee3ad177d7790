// A verification: from what the user asked for to how the samples travel.
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/toInteger.h"
#include "source/qvtarvrlp/tDeviceCapabilityRecord.h"
#include "source/qvtarvx/ao/tDeprecatedAODeviceExpert.h"
#include "source/qvtarvx/sampleTransfers.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using namespace nQVBEVA100;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/ao/tDeprecatedAODeviceExpert"};
}

// Gate for analyzeChannels and compile, both of which lead to uses of channels.front(). The result
// says whether status is free of failure, not just whether the list has entries: an earlier
// negative code gives false too, while zero and positive codes pass.
bool tDeprecatedAODeviceExpert::hasChannels(tStatus2& status) const
{
    constexpr i32 kNoChannels = -213705;
    if (isReady(status) && channels.empty()) kSource.report(status, kNoChannels, 301);
    return status.code >= 0;
}

// --- what holds for all channels

void tDeprecatedAODeviceExpert::analyzeChannels(tStatus2& status)
{
    if (!hasChannels(status)) return;
    allocating(status.code, [&] {
        const i32 regeneration = regenerationMode.getCoercedValue(status);
        if (regeneration == kRegenerate) isRegenerationAllowed = 1;
        if (regeneration == kDoNotRegenerate) isRegenerationAllowed = 0;
        for (const auto& channel : channels) {
            channel->verify(status);
            channel->addChannelNameToStatus(status);
        }

        tAOChannelExpert& first = *channels.front();
        // The first channel speaks for the whole task, which holds only if checkAgreement finds
        // none that differs. The three flags for what the user set are not named here, so they
        // start again from their defaults and are gathered afresh in the loop below.
        taskWide = {.mechanism = first.transferMechanism.getCoercedValue(status),
                    .requestCondition = first.requestCondition.getCoercedValue(status),
                    .isGroundReferenceEnabled = first.isGroundReferenceEnabled.getCoercedValue(status),
                    .useOnlyOnboardMemory = first.useOnlyOnboardMemory.getCoercedValue(status)};
        // The first channel takes part too: it agrees with itself, but its set-by-user flags have
        // to be counted.
        for (const auto& channel : channels) checkAgreement(*channel, status);
        // What an earlier verification chose does not bind this one.
        if (!taskWide.isMechanismSet) taskWide.mechanism = first.transferMechanism.getDefaultValue();
    });
}

void tDeprecatedAODeviceExpert::checkAgreement(tAOChannelExpert& channel, tStatus2& status)
{
    // After a failure the remaining channels are skipped, so no later channel adds its name to the
    // status.
    if (status.code < 0) return;
    // Compares one attribute of this channel with the same attribute of the first one, through a
    // pointer to member. The result is 0 for agreement, otherwise the attribute's id, which the
    // loop below puts into the report.
    const auto disagreement = [&](auto attribute) {
        const auto value = (*channels.front().*attribute).getCoercedValue(status);
        return (channel.*attribute).getCoercedValue(status) == value ? 0 : (channel.*attribute).id;
    };
    for (const i32 id :
         {disagreement(&tAOChannelExpert::transferMechanism),
          disagreement(&tAOChannelExpert::requestCondition), disagreement(&tAOChannelExpert::isMemoryMapped),
          disagreement(&tAOChannelExpert::isGroundReferenceEnabled),
          disagreement(&tAOChannelExpert::useOnlyOnboardMemory)})
        if (id != 0) kSource.report(status, -200106, 347, tReport().property(id).item(kDeviceItem, guid));

    // Gathered over the channels: one explicit setting makes it binding for the task. If the user
    // sets the mechanism on the second of three channels only, the flag is true from that channel
    // on, and the test for immediate transfer below takes it into account.
    taskWide.isMechanismSet |= channel.transferMechanism.isSetByUser();
    taskWide.isRequestConditionSet |= channel.requestCondition.isSetByUser();
    taskWide.isMemoryMappingSet |= channel.isMemoryMapped.isSetByUser();
    if (taskWide.useOnlyOnboardMemory && !isRegenerationAllowed)
        kSource.report(status, -200656, 354,
                       tConflictReport().attribute(channel.useOnlyOnboardMemory).attribute(regenerationMode));
    if (taskWide.useOnlyOnboardMemory && taskWide.isMechanismSet && taskWide.mechanism == kTransferImmediate)
        kSource.report(
            status, -200819, 359,
            tConflictReport().attribute(channel.useOnlyOnboardMemory).attribute(channel.transferMechanism));
    channel.addChannelNameToStatus(status);
}

// --- one verification

void tDeprecatedAODeviceExpert::compile(tStatus2& status)
{
    // Relies on taskWide and isRegenerationAllowed as analyzeChannels left them, so that method
    // has to run first.
    if (!hasChannels(status)) return;
    allocating(status.code, [&] {
        verifyGroundReference(status);
        if (!taskWide.isMemoryMappingSet) clearMemoryMapping(status);
        tPlan plan{.channelCount = static_cast<u32>(channels.size()),
                   .isClocked = timing->sampleTimingType.getCoercedValue(status) == kSampleClock,
                   .acquisitionType = timing->acquisitionType.getCoercedValue(status)};
        // Has to come before the steps below, because it fills in plan.bufferSize.
        chooseBuffer(plan, status);
        constexpr u64 kMost = 0xFFFFFFFF;
        // verifyTiming takes 32 bits while the sample count has 64. Clamping keeps a huge count
        // huge: 0x100000000 becomes 0xFFFFFFFF, where a bare cast would turn it into 0.
        const u64 bufferSamples = std::min(plan.getBufferSamples(), kMost);
        plan.timing = timing->verifyTiming(static_cast<u32>(bufferSamples), status);
        if (plan.isBuffered())
            verifyBuffered(plan, status);
        else
            verifyUnbuffered(plan, status);
        // Only now are the mechanism and the request condition final, since the buffered path may
        // replace both. Writing them back gives each channel the choice made for the task.
        for (const auto& channel : channels) {
            channel->transferMechanism.setCoercedValue(taskWide.mechanism, status);
            channel->requestCondition.setCoercedValue(taskWide.requestCondition, status);
        }
        verifyOnboardBufferSize(plan, status);
    });
}

void tDeprecatedAODeviceExpert::verifyGroundReference(tStatus2& status)
{
    if (status.code < 0) return;
    // The strategy needs this before the commits below, because it refuses a switch that is on
    // while the ground reference is disabled.
    groundReferenceSwitch.setGroundReferenceEnabled(taskWide.isGroundReferenceEnabled);
    for (const auto& channel : channels) {
        tAttribute<u32>& isOn = channel->groundReferenceSwitch;
        if (!taskWide.isGroundReferenceEnabled && isOn.getUserDesiredValue() != 0)
            return kSource.report(
                status, -200669, 402,
                tConflictReport().value(isOn.id, u32{1}).value(channel->isGroundReferenceEnabled.id, u32{0}));
        isOn.committalStrategy = &groundReferenceSwitch;
        if (isOn.isSetByUser()) groundReferenceSwitch.commit(&isOn, status);
    }
    if (taskWide.isGroundReferenceEnabled)
        groundReference.commit(status);
    else
        groundReference.remove(status);
}

// No way of the samples goes through mapped memory.
void tDeprecatedAODeviceExpert::clearMemoryMapping(tStatus2& status)
{
    for (const auto& channel : channels) {
        channel->isMemoryMapped.setCoercedValue(0, status);
        channel->isMemoryMapped.markVerified(status);
    }
}

void tDeprecatedAODeviceExpert::chooseBuffer(tPlan& plan, tStatus2& status)
{
    constexpr u32 kDefaultSize = 1000;
    startAnew(status, bufferSize);
    const bool isImmediate = taskWide.mechanism == kTransferImmediate;
    // An immediate transfer gets its default size back if the user chose the mechanism, if there
    // is no sample clock or if the plan is single point. In the remaining case, clocked samples
    // with an unset mechanism, the size from the first write stays, and verifyBuffered can still
    // move the task to DMA or interrupts.
    const bool needsNoBuffer = taskWide.isMechanismSet || !plan.isClocked || plan.isSinglePoint();
    if (!bufferSize.isSetByUser() && isImmediate && needsNoBuffer)
        bufferSize.setDefaultValue(bufferSize.getDefaultValue(), status); // the first write had set it
    // A desired size of 0 would leave DMA or interrupts without a buffer, so 1000 takes its place.
    // A size the user set, even 0, is not touched.
    if (!bufferSize.isSetByUser() && !isImmediate && bufferSize.getUserDesiredValue() == 0)
        bufferSize.setCoercedValue(kDefaultSize, status);
    plan.bufferSize = bufferSize.getCoercedValue(status);

    // With onboard memory only, the whole buffer has to fit into the FIFO: at a depth of 8192,
    // 8192 samples pass and 8193 are reported.
    const u32 depth = capabilities->ao->fifoDepth;
    if (taskWide.useOnlyOnboardMemory && !plan.isClockedWithoutBuffer() && plan.getBufferSamples() > depth)
        kSource.report(
            status, -200341, 446,
            tReport().item(kFIFODepthItem, depth).item(kWantedSamplesItem, plan.getBufferSamples()));
}

void tDeprecatedAODeviceExpert::verifyBuffered(const tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    tConflictReport report;
    if (!plan.isClocked)
        return kSource.report(status, -200217, 456,
                              report.attribute(bufferSize).attribute(timing->sampleTimingType));
    // A reference, so the choice below lands in taskWide, where configureWaitMode and the transfer
    // builders read it. After that choice kTransferImmediate can only come from the user, and the
    // test further down rejects it.
    i32& mechanism = taskWide.mechanism;
    if (!taskWide.isMechanismSet)
        mechanism = capabilities->ao->userModeStream ? kTransferByInterrupt : kTransferByDMA;
    configureWaitMode(plan, status);
    if (mechanism == kTransferImmediate)
        return kSource.report(status, -200767, 463,
                              report.attribute(bufferSize).enumeration(kAOTransferMechanism, mechanism));
    // One channel is enough, because checkAgreement has compared this attribute across all of
    // them.
    tAttribute<u32>& isMemoryMapped = channels.front()->isMemoryMapped;
    if (isMemoryMapped.getCoercedValue(status) != 0)
        return kSource.report(status, -200169, 467,
                              report.attribute(isMemoryMapped).enumeration(kAOTransferMechanism, mechanism));
    buildBufferedTransfer(plan, status);
}

void tDeprecatedAODeviceExpert::verifyUnbuffered(const tPlan& plan, tStatus2& status)
{
    configureWaitMode(plan, status);
    if (status.code < 0) return;
    const i32 mechanism = taskWide.mechanism;
    if (plan.isSinglePoint() && mechanism != kTransferImmediate)
        return kSource.report(status, -200996, 481,
                              tReport()
                                  .enumConflict(kAOTransferMechanism, mechanism)
                                  .enumConflict(timing->acquisitionType.id, kHardwareTimedSinglePoint));
    tConflictReport report;
    report.attribute(bufferSize);
    if (mechanism != kTransferImmediate)
        return kSource.report(status, plan.isClocked ? -200996 : -200768, 491,
                              report.enumeration(kAOTransferMechanism, mechanism));
    if (plan.bufferSize != 0)
        return kSource.report(status, -200690, 494, report.attribute(timing->acquisitionType));
    buildUnbufferedTransfer(plan, status);
}

// How a write waits for room in the buffer.
void tDeprecatedAODeviceExpert::configureWaitMode(const tPlan& plan, tStatus2& status)
{
    if (status.code < 0) return;
    const bool isSet = writeWaitMode.isAttributeValueSet();
    if (!plan.isBuffered()) {
        if (isSet) // the report names the mechanism by the attribute of the inputs
            kSource.report(status, -200923, 501,
                           tConflictReport()
                               .attribute(writeWaitMode)
                               .attribute(timing->sampleTimingType)
                               .attribute(timing->acquisitionType)
                               .attribute(bufferSize)
                               .enumeration(kAITransferMechanism, taskWide.mechanism));
        return;
    }
    if (!isSet) writeWaitMode.setCoercedValue(kSleep, status);
    // The sleep time is scaled by 1000, so 0.005 becomes 5. Such a product can land a hair below
    // the whole number, which a plain cast would cut to one less.
    const u32 sleepTime = floorToU32WithTolerance(writeSleepTime.getUserDesiredValue() * 1000.0);
    const nQVGROL100::tBehavior behavior = getWaitBehavior(writeWaitMode.getCoercedValue(status));
    // Whichever object will carry the samples gets the wait settings. This must happen before
    // buildBufferedTransfer, which leads to building the DMA expert or committing the user-mode
    // stream.
    if (taskWide.mechanism == kTransferByDMA) {
        dmaExpert->setWaitBehavior(behavior, status);
        dmaExpert->setSleepTime(sleepTime, status);
    } else {
        userModeStream.settings.setBehavior(behavior);
        userModeStream.settings.setSleepTime(sleepTime);
    }
}

void tDeprecatedAODeviceExpert::verifyOnboardBufferSize(const tPlan& plan, tStatus2& status)
{
    // The share of the FIFO per channel, rounded down: a depth of 8191 with 2 channels gives 4095.
    // It cannot be adjusted, so a size the user set passes only if it equals this. The division
    // needs at least one channel, which is why compile asks hasChannels first.
    const u32 available = capabilities->ao->fifoDepth / plan.channelCount;
    const u32 wanted = onboardBufferSize.getUserDesiredValue();
    if (!onboardBufferSize.isSetByUser())
        onboardBufferSize.setCoercedValue(available, status);
    else if (wanted != available)
        kSource.report(status, -200077, 533,
                       tReport()
                           .item(kDeviceItem, guid)
                           .property(onboardBufferSize.id)
                           .item(kRejectedItem, wanted)
                           .item(kAllowedValuesItem, available));
}
}
