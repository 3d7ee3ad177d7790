/*
 * Answers an attribute by finding its id in tables of rows, the board's own first and then those
 * of analog input, analog output and digital lines, as far as the record has these parts. A row
 * publishes a value and returns true, or returns false to let the next table try. initialize has
 * to come first: it supplies the record, the hardware configuration and, for one chip family, the
 * counter library's reflector that askCounters turns to. The configuration session at the end is
 * separate from all this and shared by the process.
 */
#include "source/qvtarvr/tAttributeReflector.h"

#include "includes/qvhavr/tCriticalSectionLock.h"
#include "includes/qvpellox/mxa/nString.h"
#include "platform/qvytrrp/tAttributeReflector.h"
#include "source/qvtarvr/tAttributeRequest.h"

namespace nQVUJR100 {
using namespace nQVBEVA100;

using nQVSOLVCF100::tSOLVConfiguration;

// ------------------------------------------------------------------------------------ board and counters

static bool hasRoutableTerminals(const tAttributeRequest& request)
{
    const tDeviceCapabilityRecord& record = request.record;
    const bool isRoutable = record.chipFamily == kDravikChips || record.chipFamily == "nzqb";
    // A terminals entry alone is not enough: what registrarClass points to must be nonzero too.
    if (isRoutable && record.terminals && *record.terminals->registrarClass) return true;
    return record.chipFamily == "uzqb" && record.ai && record.ai->hasTerminals;
}

static bool publishMasterTimebase(tAttributeRequest& request)
{
    const tTimebaseCaps* timebase = request.record.timebase;
    if (!timebase || !timebase->hasMasterTimebase) return false;
    // Names and divisors belong together by index. Cutting the names to the shorter length keeps
    // the index found valid for both: with 3 names and 2 divisors only the first 2 names are
    // searched.
    const auto names =
        timebase->masterNames.first(std::min(timebase->masterNames.size(), timebase->divisors.size()));
    const auto found = std::ranges::find(names, std::u16string_view(u"MasterTimebase"));
    return found != names.end() &&
           request.publish(request.timebaseRate(timebase->divisors[found - names.begin()]));
}

static bool askCounters(tAttributeRequest& request)
{
    if (!request.counters) return false;
    // A status of its own keeps kNotReflected away from the request, so that other tables can
    // still be tried. Any other error is merged and survives the final report in getAttribute.
    tStatus2 answer;
    request.counters->getAttribute(request.id, request.channelName, request.value, answer);
    if (answer.code == kNotReflected) return false;
    request.status.merge(answer);
    return answer.code >= 0;
}

static constexpr tAttributeRow kBoardAttributes[] = {
    {9020 /* DMA channels */,
     [](auto& request) {
         return request.record.bus && request.publish(request.record.bus->dmaChannelCount);
     }},
    {10628 /* has an analog trigger */,
     [](auto& request) { return request.publish(u32(request.record.ai && request.record.ai->trigger)); }},
    {10629 /* has terminals for routes */,
     [](auto& request) { return request.publish(u32(hasRoutableTerminals(request))); }},
    {10739 /* has a master timebase */,
     [](auto& request) {
         return request.record.timebase && request.publish(request.record.timebase->hasMasterTimebase);
     }},
    {10740 /* its rate */, publishMasterTimebase},
    {10741 /* has a reference clock */,
     [](auto& request) {
         return request.record.timebase && request.publish(request.record.timebase->hasReferenceClock);
     }},
    {10742 /* its rate */,
     [](auto& request) {
         const tTimebaseCaps* timebase = request.record.timebase;
         // Without a reference clock this stays unanswered, whereas 10741 still publishes the flag
         // itself.
         return timebase && timebase->hasReferenceClock && request.publish(timebase->referenceClockRate);
     }},
    {10743 /* always 0 */, [](auto& request) { return request.record.timebase && request.publish(u32(0)); }},
    {9042 /* extra value of counters */,
     [](auto& request) {
         const tSubsystemExtraCaps* extra = request.record.extra;
         // Tests whether there is a counter value, not what it is, so a value of 0 is published as
         // well.
         return extra && extra->counter && request.publish(*extra->counter);
     }},
    // What the counter library knows of its counters.
    {9035, askCounters},
    {9036, askCounters},
    {9506, askCounters},
    {10634, askCounters},
    {10635, askCounters},
    {10654, askCounters},
    {10655, askCounters},
    {10656, askCounters},
    {10657, askCounters},
    {10658, askCounters},
    {12123, askCounters},
    {12138, askCounters},
    {12254, askCounters},
    {12255, askCounters},
};

// ---------------------------------------------------------------------------------------------- reflector

void tAttributeReflector::initialize(std::string_view configurationName, const tGUID& device,
                                     const tDeviceCapabilityRecord* record, tStatus2& status)
{
    if (status.code < 0) return;
    // The pointer is kept, not a copy, so the record must outlive this reflector. It must not be
    // null, as its chip family is read below.
    this->record = record;
    this->device = device;
    const std::u16string name = convertToWideString(configurationName, status);
    configuration.reset(tSOLVConfiguration::initialize(name, 0, status));

    // Dropped before anything can fail, so that a repeated call does not leave the reflector of an
    // earlier one in use.
    counters.reset();
    if (record->chipFamily != kDravikChips) return;
    std::unique_ptr<nQVYTRR100::tAttributeReflector> reflector;
    i32 allocation = 0;
    if (!allocating(allocation, [&] { reflector = std::make_unique<nQVYTRR100::tAttributeReflector>(); }))
        return kReflectorSource.report(status, -50150, 126);
    reflector->initialize(record->productID, status);
    // Only a reflector that was initialized without an error is kept. Otherwise counters stays
    // null and askCounters returns false.
    if (status.code >= 0) counters = std::move(reflector);
}

void tAttributeReflector::getAttribute(i32 id, const tWString& physicalChannel, nQVBIM100::tValuePtr& value,
                                       tStatus2& status)
{
    if (status.code < 0) return;
    const auto answer = [&](std::span<const tAttributeRow> rows) {
        const auto row = std::ranges::find(rows, id, &tAttributeRow::id);
        if (row == rows.end()) return false;
        tAttributeRequest request{*record, id,     physicalChannel,     value,
                                  status,  device, configuration.get(), counters.get()};
        return row->answer(request);
    };
    bool handled = false;
    allocating(status.code, [&] {
        // Stops at the first table that answers. Without a record nothing is looked up, and the
        // attribute counts as not reflected.
        handled = record && (answer(kBoardAttributes) || (record->ai && answer(getAIAttributes())) ||
                             (record->ao && answer(getAOAttributes())) ||
                             (record->digital && answer(getDigitalAttributes())));
    });
    if (!handled) kReflectorSource.report(status, kNotReflected, 267); // an earlier error stays
}

tSOLVConfiguration* getHardwareConfigurationSession(tStatus2& status)
{
    static tCriticalSection creation;
    static tConfigurationPtr session;

    // Held until return, so that two threads making the first call cannot both create a session.
    tCriticalSectionLock lock(creation);
    // An existing session is returned even if status already holds an error. The static pointer
    // keeps ownership, so callers must not finalize what they get.
    if (session || status.code < 0) return session.get();
    session.reset(tSOLVConfiguration::initialize(IholqObjectEZPtr(), status));
    if (session) session->enableHOLQChangeDetection();
    // A session that came with an error is finalized here; if it were kept, later calls would
    // return it instead of trying again.
    if (status.code < 0) session.reset();
    return session.get();
}
}
