/*
 * Drives a change detection primitive through a task's life. Linking looks up the partner
 * supervisors by the keys in the settings, and linking the resources then asks these supervisors
 * for the partners that the primitive works with. In between, reserving checks the primitive and
 * sets up the done event where a buffer needs it. The action table sends commit, start, stop and
 * the question for missed changes on to the primitive.
 */
#include "source/qvtarvr/dravik/dio/tChangeDetectionSupervisor.h"

using namespace nQVDOSK100;

namespace nQVUJR100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvr/dravik/dio/tChangeDetectionSupervisor"};
constexpr tReservationErrors::tError kNoPrimitive{-224629, 192};
using tSelf = tChangeDetectionSupervisor;
using tChanges = tChangeDetectionPrimitive;
}

// clang-format off
const tSelf::tAction tSelf::kActions[] = {
    {kCommit,    up<&tChanges::commit>,         kCommitted},
    {kStart,     up<&tChanges::start>,          kRunning},
    {kStop,      down<&tChanges::stop>,         kCommitted},
    {kUncommit,  down<&tSelf::uncommit>,        kReady},

    {kHasMissed, answer<&tChanges::takeMissed>, kUnchanged},
};
// clang-format on

tChangeDetectionSupervisor::tChangeDetectionSupervisor()
    : tActionSupervisor(
          {.source = kSource,
           .noPrimitive = 384,
           .unsupported = 476,
           .reservation = {.source = kSource, .otherKind = {-224629, 205}, .nothing = kNoPrimitive}},
          kActions)
{
}

void tChangeDetectionSupervisor::onLink(iPrimitiveSupervisorMap* map, tStatus2& status)
{
    // A key left at kNotSet leaves its pointer null, and onLinkResource then passes no such
    // partner. The scheduler is looked up without this test.
    if (settings.readableKey != kNotSet)
        readableSupervisor =
            findSupervisor<nQVFAW100::iDigReadablePrimSup>(map, settings.readableKey, status);
    if (settings.transferKey != kNotSet)
        transferSupervisor = findSupervisor<iCDI_DMATransferSupervisor>(map, settings.transferKey, status);
    scheduler = findScheduler(map, settings.schedulerKey, status);
}

void tChangeDetectionSupervisor::onUnlink(tStatus2&)
{
    readableSupervisor = nullptr;
    transferSupervisor = nullptr;
    scheduler = nullptr;
}

// A board lends the primitive even when it could not set it up.
void tChangeDetectionSupervisor::onReserve(tStatus2& status)
{
    // Reserving ends here for an unusable primitive: it goes back at once, and no event is
    // reserved for it.
    if (!primitive->isUsable()) {
        kSource.report(status, kNoPrimitive.code, kNoPrimitive.line);
        return primitive.release(status);
    }
    if (!settings.withoutBuffer && !primitive->getDeviceInfo().simulated)
        events.reserve({nQVDOSK110::kIsDone}, status);
}

void tChangeDetectionSupervisor::onLinkResource(tStatus2& status)
{
    // The partners are gathered anew at each linking of resources, from the supervisors that
    // onLink found.
    tChanges::tPartners partners{.schedulerAction = getSchedulerAction(scheduler, status)};
    if (readableSupervisor) partners.readable = readableSupervisor->getDigReadable(status);
    if (transferSupervisor) partners.transfer = transferSupervisor->getTransfer();
    if (!settings.withoutBuffer) partners.softwareActions = events.getStream();
    primitive->link(settings, partners, status);
}

void tChangeDetectionSupervisor::onUnlinkResource(tStatus2& status)
{
    // Without a primitive, as after a refused reservation, there is nothing to unlink.
    if (primitive) primitive->unlink(status);
}

// From another thread.
void tChangeDetectionSupervisor::requestCancel(tStatus2& status)
{
    // A cancel in another state than running does nothing and reports no error.
    if (tracker.getState() == tSupStateTracker::kRunning && primitive) primitive->requestCancel(status);
}
}
