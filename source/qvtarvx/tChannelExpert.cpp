/*
 * Links the layers of a channel, passes values through their scalings and checks limits in the
 * user's units. A query for an interface starts at one layer and walks to the parent or to the
 * child until a layer answers. Scaling layers use these walks to find their neighbours: the
 * previous scaler during initialisation, the next one at its first use, because the child is set
 * later. The limit check sends the ends of a range through that chain and picks the error to
 * report.
 */
#include "source/qvtarvx/tChannelExpert.h"

#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tolerance.h"
#include "includes/qvwolt/genericAttributes.h"
#include "platform/qvbevfp/iChannelTaskFacade.h"
#include "source/qvtarvx/tReport.h"

namespace nQVUJX100 {
using nQVJUV200::iChannelExpertScaler;

namespace {
constexpr tErrorSource kSource{"source/qvtarvx/tScalingChannelExpert"};
}

void tChannelExpert::initialize(const tWString& newName, iTaskFacade* newTask, iChannelExpert* newParent,
                                tStatus2& status)
{
    if (status.code < 0) return;
    allocating(status.code, [&] { name = newName; });
    task = newTask;
    parent = newParent;
}

// The nearest layer that has the interface wins, this one included; null means that none up to the
// end of the chain has it.
tObject* tChannelExpert::queryChannelExpertInterfaceChainToParent(const tClass& type, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    tObject* const own = queryInterface(type, status);
    return own || !parent ? own : parent->queryChannelExpertInterfaceChainToParent(type, status);
}

tObject* tChannelExpert::queryChannelExpertInterfaceChainToChild(const tClass& type, tStatus2& status)
{
    if (status.code < 0) return nullptr;
    tObject* const own = queryInterface(type, status);
    return own || !child ? own : child->queryChannelExpertInterfaceChainToChild(type, status);
}

// Warnings and success are left alone. An error without a description gets a new one with the
// channel's name, while an existing description is only added to.
void tChannelExpert::addChannelNameToStatus(tStatus2& status) const
{
    if (status.code >= 0) return;
    if (!status.getDescription()) return status.setDescription(tReport().item(kChannelItem, name));
    nQVWOLT100::addErrorContextIfMissing(status.getDescription(), name);
}

void tChannelExpertScaler::attachPreviousScaler(iChannelExpert* parent, tStatus2& status)
{
    if (status.code < 0 || !parent) return;
    const tClass type = iChannelExpertScaler::staticGetClass(status.code);
    // The search starts at the parent, as a search from this layer would find this scaler itself.
    // Layers that do not scale are passed over.
    previous =
        nQVBRQ100::cast<iChannelExpertScaler>(parent->queryChannelExpertInterfaceChainToParent(type, status));
}

iChannelExpertScaler* tChannelExpertScaler::getNextScaler(tStatus2& status)
{
    // A null result is remembered too, so the child must be set before the first call; one that is
    // set later would not be found.
    if (!isNextResolved) next = findNextScaler(status);
    isNextResolved = true;
    return next;
}

double tChannelExpertScaler::scale(double value, u32 selector, u32 direction, u32 p3, u32* indicator,
                                   tStatus2& status)
{
    if (status.code < 0) return value;
    iChannelExpertScaler* const toUser = getNextScaler(status);
    // Hands the value on with the same direction; where the chain ends, the value stays as it is.
    const auto further = [&](iChannelExpertScaler* scaler, double v) {
        return scaler ? scaler->scale(v, selector, direction, p3, indicator, status) : v;
    };
    // Say the parent doubles and this layer adds 1. kFromHardware turns 3 into 6 in the parent and
    // then 7 here; kToHardware takes 7 back to 6 here and then 3 in the parent. The two directions
    // towards a neighbour scale here first, the two from a neighbour scale here last.
    switch (direction) {
    case kToUser: return further(toUser, scaleForward(value, selector, p3, indicator, status));
    case kToHardware: return further(previous, scaleReverse(value, selector, p3, indicator, status));
    case kFromHardware: return scaleForward(further(previous, value), selector, p3, indicator, status);
    case kFromUser: return scaleReverse(further(toUser, value), selector, p3, indicator, status);
    default: return value;
    }
}

void tScalingChannelExpert::initialize(const tWString& newName, iTaskFacade* newTask,
                                       iChannelExpert* newParent, tStatus2& status)
{
    tChannelExpert::initialize(newName, newTask, newParent, status);
    attachPreviousScaler(newParent, status);
}

tObject* tScalingChannelExpert::queryInterface(const tClass& type, tStatus2& status)
{
    if (status.code < 0 || type != iChannelExpertScaler::staticGetClass(status.code)) return nullptr;
    return static_cast<iChannelExpertScaler*>(this);
}

iChannelExpertScaler* tScalingChannelExpert::findNextScaler(tStatus2& status)
{
    if (!child) return nullptr;
    const tClass type = iChannelExpertScaler::staticGetClass(status.code);
    return nQVBRQ100::cast<iChannelExpertScaler>(
        child->queryChannelExpertInterfaceChainToChild(type, status));
}

void tScalingChannelExpert::verifyLimitAttribute(tAttribute<double>& limit, const tOptionalRange& range,
                                                 double tolerance, i32 oppositeID, bool isInput,
                                                 tStatus2& status)
{
    if (status.code < 0) return;
    const double value = limit.getUserDesiredValue();
    const double minimum = range.getMinimum(status), maximum = range.getMaximum(status);
    // A value within the tolerance of either end passes, and no scaling is done for it.
    if (approxGreaterOrEqual(value, tolerance, minimum) && approxLessOrEqual(value, tolerance, maximum))
        return;

    tStatus2 scratch;
    // Without a next scaler these bounds stay unscaled and go into the report as they are.
    tScaledLimits limits{minimum, maximum, minimum, maximum};
    i32 reportedID = limit.id;
    u32 highIndicator = 0;
    if (iChannelExpertScaler* const scaler = getNextScaler(scratch)) {
        limits.low = scaler->scale(minimum, 0, kToUser, 1, &limits.indicator, scratch);
        // The second call has an indicator of its own, so that it cannot overwrite the one from
        // the low end, which the report uses later.
        limits.high = scaler->scale(maximum, 2, kToUser, 1, &highIndicator, scratch);
        // Both ends of an input range falling on nearly the same user value leave no range to
        // compare with, which is an error in itself.
        if (isInput && isNearlyEqual(limits.high, kTolerance, limits.low))
            kSource.report(scratch, -200357, 183);
        // With a factor of -2 the range -10 to 10 becomes 20 and -20. The bounds are swapped to
        // -20 and 20, and the opposite limit is named, unless its id is 0.
        if (limits.low > limits.high) {
            if (oppositeID != 0) reportedID = oppositeID;
            std::swap(limits.low, limits.high);
        }
    }

    auto* const channels = nQVBRQ100::strictCast<nQVJUV200::iChannelTaskFacade>(task, scratch.code);
    iChannelExpert* const channel = channels ? channels->getChannel(name, scratch) : nullptr;
    // Errors from scaling and from finding the channel end the check here, before any report about
    // the limit.
    status.merge(scratch);
    if (status.code < 0) return;
    if (!channel) return kSource.report(status, -50004, 221);
    auto* const seen = castToAttributeChecked<tAttribute<double>>(
        channel->queryChannelAttributePtr(limit.id, status), status);
    // The more specific report is made first; it stays silent if the value is outside the scaled
    // bounds as well.
    if (seen) reportLimitAgainstScale(*seen, value, limits, channel, isInput, status);
    kSource.report(status, -200077, 250, tReport().outside(reportedID, value, limits.low, limits.high));
}

void reportLimitAgainstScale(tAttribute<double>& limit, double value, const tScaledLimits& limits,
                             iChannelExpert* channel, bool isInput, tStatus2& status)
{
    if (status.code < 0) return;
    if (!channel) return kSource.report(status, -50004, 87);
    // Goes on only for a value that fits the scaled bounds though it failed against the range: 15
    // fails for -10 to 10 but fits -20 to 20. The negated form also returns for NaN.
    if (!(value >= limits.low && value <= limits.high)) return;

    tStatus2 scratch;
    iAttribute* const attribute = channel->queryChannelAttributePtr(isInput ? 6112 : 4488, scratch);
    auto* const scaleName = castToAttributeChecked<tTextAttribute>(attribute, scratch);
    status.merge(scratch);
    if (!scaleName) return;
    const tWString& name = scaleName->getCoercedValue(status);
    // A scale with a name is given in the report together with the bounds; the cases below deal
    // with an empty name.
    if (!name.empty()) {
        return kSource.report(
            status, -200537, 115,
            tReport().outside(limit.id, value, limits.low, limits.high).item(kScaleItem, name));
    }
    const double coerced = limit.getCoercedValue(status);
    // Compares with a bound from before scaling. If the indicator shows that scaling turned the
    // range round, the minimum is the one to test.
    const bool isOutside = limits.indicator == 0 ? isDefinitelyGreater(coerced, kTolerance, limits.maximum)
                                                 : isDefinitelyLess(coerced, kTolerance, limits.minimum);
    const tReport report = tReport().value(limit.id, value);
    if (isOutside) return kSource.report(status, -200535, 127, report);
    kSource.report(status, -200536, 131, report);
}
}
