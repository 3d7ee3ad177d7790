// The life that all supervisors share: they hold a copy of their settings, reserve one primitive in the
// resource pool, and meet their partners in the task. What a class adds stands in the hooks that it
// overrides.
//
// Not used directly. A supervisor derives from
//     tTrackedSupervisor when its control codes are the primitive's own actions (analog input, data sheets),
//     tActionSupervisor when a table says what a control code does (all others).
//
// Settings have an `identifier` of the primitive. Supervisors without one name tNoPrimitive.
#pragma once

#include "includes/qvhavr/findSupervisor.h"
#include "includes/qvhavr/tErrorSource.h"
#include "includes/qvhavr/tSingularReserver.h"
#include "includes/qvhavr/tSupStateTracker.h"

namespace nQVUJR100 {
struct tNoPrimitive {};

template <class Primitive, class Settings, class Interface = iPrimitiveSupervisor> class tSupervisor
    : public Interface {
public:
    void initialize(const iPrimitiveSettings& given, iRuntimeFacade* runtime, tStatus2& status) override
    {
        if (status.code < 0) return;
        tTransition transition(tracker, tSupStateTracker::kInitialize, status);
        facade = runtime;
        onInitialize(status);
        this->deploy(given, status);
    }
    void deploy(const iPrimitiveSettings& given, tStatus2& status) override
    {
        if (status.code < 0) return;
        settings.assignFrom(given, status);
        if (status.code >= 0) onDeploy(status);
        if (status.code >= 0 && primitive) configure(status);
    }
    void link(nQVDOSK100::iPrimitiveSupervisorMap* map, tStatus2& status) override
    {
        if (status.code < 0) return;
        tTransition transition(tracker, tSupStateTracker::kLink, status);
        onLink(map, status);
        if (status.code < 0) dropped([&](tStatus2& scratch) { onUnlink(scratch); });
    }
    void reserveResource(tStatus2& status) override
    {
        if (status.code < 0) return;
        tTransition transition(tracker, tSupStateTracker::kReserveResource, status);
        reservePrimitive(status);
        if (status.code >= 0 && primitive) configure(status);
        if (status.code >= 0) onReserve(status);
        if (status.code < 0) dropped([&](tStatus2& scratch) { giveBack(scratch); });
    }
    void linkResource(tStatus2& status) override
    {
        if (status.code < 0) return;
        tTransition transition(tracker, tSupStateTracker::kLinkResource, status);
        onLinkResource(status);
        if (status.code < 0) dropped([&](tStatus2& scratch) { onUnlinkResource(scratch); });
    }

    // Steps down also come after a step up that has failed, and then find nothing to do.
    void unlinkResource(tStatus2& status) override
    {
        tTransition transition(tracker, tSupStateTracker::kUnlinkResource, status);
        merged(status, [&](tStatus2& scratch) { onUnlinkResource(scratch); });
    }
    void releaseResource(tStatus2& status) override
    {
        tTransition transition(tracker, tSupStateTracker::kReleaseResource, status);
        giveBack(status);
    }
    void unlink(tStatus2& status) override
    {
        tTransition transition(tracker, tSupStateTracker::kUnlink, status);
        merged(status, [&](tStatus2& scratch) { onUnlink(scratch); });
    }
    void requestCancel(tStatus2&) override {} // comes from other threads

protected:
    // Hands the settings to the reserved primitive: once it is reserved, and with each later change of them.
    virtual void configure(tStatus2&) {}

    virtual void onInitialize(tStatus2&) {} // before there are settings
    virtual void onDeploy(tStatus2&) {}     // with or without a primitive
    virtual void onLink(nQVDOSK100::iPrimitiveSupervisorMap*, tStatus2&) {}
    virtual void onReserve(tStatus2&) {}
    virtual void onLinkResource(tStatus2&) {}

    virtual void reservePrimitive(tStatus2& status)
    {
        if constexpr (kHasPrimitive)
            primitive.reserve(settings.identifier, facade, status, reservationErrors);
    }
    virtual void releasePrimitive(tStatus2& status) { primitive.release(status); }

    // These find what their counterparts have left, which may be nothing at all.
    virtual void onUnlinkResource(tStatus2&) {}
    virtual void onRelease(tStatus2&) {}
    virtual void onUnlink(tStatus2&) {}

    // Control codes with arguments or results. False when the code is not one of the class's.
    virtual bool runCommand(u32 /*code*/, iControlParameterBlock* /*in*/, iControlParameterBlock* /*out*/,
                            tStatus2&)
    {
        return false;
    }

    using tState = tSupStateTracker::tState;
    using enum tSupStateTracker::tState;

    Settings settings;
    iRuntimeFacade* facade = nullptr;
    tSingularReserver<Primitive> primitive; // null unless reserved
    tSupStateTracker tracker;
    tReservationErrors reservationErrors;

private:
    void giveBack(tStatus2& status)
    {
        merged(status, [&](tStatus2& scratch) { onRelease(scratch); });
        merged(status, [&](tStatus2& scratch) { releasePrimitive(scratch); });
    }

    static constexpr bool kHasPrimitive = !std::is_same_v<Primitive, tNoPrimitive>;
};
}
