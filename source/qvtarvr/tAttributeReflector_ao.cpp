// What a board publishes about its analog outputs.
#include "source/qvtarvr/tAttributeRequest.h"

namespace nQVUJR100 {
using namespace nQVBEVA100;

using tRequest = tAttributeRequest;

// Both tests protect timebaseRate, which needs a timebase and divides by the period, so a period
// of 0 counts as unclocked.
static bool isClocked(const tRequest& request)
{
    return request.record.timebase && request.record.ao->minimumUpdatePeriod;
}

static bool publishTransferMechanisms(tRequest& request)
{
    // Immediate transfer is published for every board; the other values need buffered transfers.
    std::vector<i32> values{kTransferImmediate};
    if (request.record.ao->hasBufferedTransfers) {
        const tBusCaps* bus = request.record.bus;
        values.push_back(kTransferByInterrupt);
        // USB gets its own value without a look at hasOutputDMA. On other buses that flag decides,
        // and without a bus record neither value is added.
        if (bus && bus->kind == kBusUSB)
            values.push_back(kTransferAsDMA);
        else if (bus && bus->hasOutputDMA)
            values.push_back(kTransferByDMA);
    }
    return request.publish(std::move(values));
}

static bool publishMaximumRate(tRequest& request)
{
    const tAOCaps& ao = *request.record.ao;
    // The one-channel period wins when it is set; 0 means not set. At 100 MHz a period of 50 gives
    // 2 MHz. Attribute 9029 uses only the update period, and publishes 0.0 where this method would
    // answer false.
    const u32 period = ao.minimumOneChannelPeriod ? ao.minimumOneChannelPeriod : ao.minimumUpdatePeriod;
    return request.record.timebase && period && request.publish(request.timebaseRate(period));
}

static bool publishMinimumRate(tRequest& request)
{
    const u32 divisor = request.record.ao->maximumUpdateDivisor;
    // A divisor of 0 ends the chain before the division, so nothing is published and the attribute
    // is unhandled.
    return request.record.timebase && divisor && request.publish(request.slowestTimebase() / divisor);
}

// Low, high, low, high: the ranges from zero first.
static bool publishVoltageRanges(tRequest& request)
{
    const tAOCaps& ao = *request.record.ao;
    if (ao.references.empty() || !anySupports(request.record.terminals->aoChannels, kVoltageOutput))
        return false;
    std::vector<double> bounds;
    // References 5 and 10 on a board that is both unipolar and bipolar give 0, 5, 0, 10, -5, 5,
    // -10, 10. With neither flag the list is empty but still published.
    if (ao.isUnipolar)
        for (double reference : ao.references) bounds.insert(bounds.end(), {0.0, reference});
    if (ao.isBipolar)
        for (double reference : ao.references) bounds.insert(bounds.end(), {-reference, reference});
    return request.publish(std::move(bounds));
}

// Publishes one pair, low then high, and only when a current record exists and some channel offers
// current output.
static bool publishCurrentRange(tRequest& request)
{
    const tAOCurrentCaps* current = request.record.ao->current;
    return current && anySupports(request.record.terminals->aoChannels, kCurrentOutput) &&
           request.publish(std::vector<double>{current->low, current->high});
}

static bool publishTerminalConfigurations(tRequest& request)
{
    const bool isKnown = findChannelByName(request.record.terminals->aoChannels, request.channelName.str(),
                                           request.status.code);
    if (!isKnown) request.notReflected(1932);
    // The truth value is the element count in this constructor: a known channel gives one entry,
    // an unknown one an empty list. With braces the list would hold two numbers instead.
    return request.publish(std::vector<i32>(isKnown, kReferenced));
}

static constexpr tAttributeRow kAttributes[] = {
    {9027 /* samples in the FIFO */,
     [](auto& request) { return request.publish(double(request.record.ao->fifoDepth)); }},
    {9028 /* timing types */,
     [](auto& request) {
         std::vector<i32> values{kOnDemand};
         if (isClocked(request)) values.push_back(kSampleClock);
         return request.publish(std::move(values));
     }},
    {9029 /* highest rate, 0 unclocked */,
     [](auto& request) {
         return request.publish(
             isClocked(request) ? request.timebaseRate(request.record.ao->minimumUpdatePeriod) : 0.0);
     }},
    {9030 /* resolution */,
     [](auto& request) { return request.publish(i32(request.record.ao->resolutionBits)); }},
    {9031 /* offsets */, [](auto& request) { return request.publish(request.record.ao->offsets); }},
    {9032 /* reference voltages */,
     [](auto& request) { return request.publish(request.record.ao->references); }},
    {9039 /* extra value */,
     [](auto& request) {
         const tSubsystemExtraCaps* extra = request.record.extra;
         // A value of 0.0 counts as absent and leaves the attribute unhandled.
         return extra && extra->ao && *extra->ao != 0.0 && request.publish(*extra->ao);
     }},
    {9044 /* transfer mechanisms */, publishTransferMechanisms},
    {9045 /* highest voltage */,
     [](auto& request) {
         const tAOCaps& ao = *request.record.ao;
         // Bipolar wins when both flags are set; with neither, 0.0 is published. The lowest
         // voltage below follows the same order, so the two values describe the same range.
         return request.publish(ao.isBipolar ? ao.high : ao.isUnipolar ? ao.unipolarHigh : 0.0);
     }},
    {9046 /* lowest voltage */,
     [](auto& request) {
         const tAOCaps& ao = *request.record.ao;
         return request.publish(ao.isBipolar ? ao.low : ao.isUnipolar ? ao.unipolarLow : 0.0);
     }},
    {10631 /* uses of triggers */,
     [](auto& request) {
         const tTerminalCaps* terminals = request.record.terminals;
         return request.record.chipFamily == kDravikChips && terminals && *terminals->registrarClass &&
                request.publish(std::vector<i32>{kStartTrigger, kPauseTrigger});
     }},
    {10646 /* has a sample clock */, [](auto& request) { return request.publish(u32(isClocked(request))); }},
    {10647 /* highest rate */, publishMaximumRate},
    {10648 /* lowest rate */, publishMinimumRate},
    {10651 /* voltage ranges */, publishVoltageRanges},
    {10652 /* current range */, publishCurrentRange},
    {10659 /* terminal configurations */, publishTerminalConfigurations},
    {12253 /* acquisition types */,
     [](auto& request) {
         // Without a sample clock the attribute is unhandled, rather than published with an empty
         // list.
         if (!isClocked(request)) return false;
         return request.publishAcquisitionTypes(request.record.ao->hasHardwareTimedSinglePoint);
     }},
};

std::span<const tAttributeRow> getAOAttributes()
{
    return kAttributes;
}
}
