// A task that runs nothing and keeps the settings of one class that an expert hands it, and the routes:
//
//     tKeepingTask<nQVUJR100::tAOTimingControllerSettings> task;
//     ... let the expert verify ...
//     EXPECT_EQ(task.settings->period, 20u);
//     EXPECT_EQ(task.findRoute("ao/starttrigger")->source, "pfi6");
#pragma once

#include "platform/qvbevfp/iChannelTaskFacade.h"
#include "platform/qvbevfp/iTaskFacade.h"
#include "platform/qvwev2p/iPrimitiveSettingsManager.h"
#include "platform/qvwev2p/tRouteSupervisor.h"

#include <algorithm>
#include <map>
#include <optional>

// Takes the place of a task so that a test can look at what an expert asks for. Settings that
// arrive through add() or modify() are copied by keep(), and remove() drops them again by their
// runtime id. The queries about state and channels give fixed answers: not running, not deployed,
// no channels.
template <class Settings> class tKeepingTask final : public iTaskFacade,
                                                     public nQVJUV200::iChannelTaskFacade,
                                                     public nQVWEV220::iPrimitiveSettingsManager {
public:
    QV_OBJECT(tKeepingTask, iTaskFacade, nQVJUV200::iChannelTaskFacade, nQVWEV220::iPrimitiveSettingsManager)
    u32 allocateRuntimeID(tStatus2&) override { return ++lastID; }
    // Ids are not reused; the counter only goes up.
    void releaseRuntimeID(u32, tStatus2&) override {}
    void add(const iPrimitiveSettings& added, const std::string&, const tEnvironmentID&,
             tStatus2& status) override
    {
        // Counts here and not in keep(), so that modify() leaves the count alone.
        if (nQVBRQ100::cast<Settings>(&added)) ++additions;
        keep(added, status);
    }
    void remove(u32 id, const tEnvironmentID&, tStatus2& status) override
    {
        // The id is compared so that removing some other primitive leaves the kept settings in
        // place.
        if (settings && settings->getRuntimePrimitiveID(status) == id) settings.reset();
        // Erasing an id that has no route does nothing.
        routes.erase(id);
    }
    void modify(const iPrimitiveSettings& changed, const tEnvironmentID&, u32, tStatus2& status) override
    {
        keep(changed, status);
    }
    u32 isRunning(tStatus2&) override { return 0; }
    u32 isDeployed(tStatus2&) override { return 0; }
    void control(const tControlOperation&, iControlParameterBlock*, iControlParameterBlock*,
                 tStatus2&) override
    {
    }
    u32 getHostIdentifier(tStatus2&) override { return 0; }
    void getHostName(tWString&, tStatus2&) override {}
    nQVJUV200::iChannelExpert* getChannel(const tWString&, tStatus2&) override { return nullptr; }
    void createChannel(const nQVJUV200::tLocalChannelSpecification&, const tWString&, tStatus2&) override {}
    u32 hasChannel(const tWString&, tStatus2&) override { return 0; }
    void addUser(const tWString&, const tWString&, tStatus2&) override {}
    void dropUser(const tWString&, const tWString&, tStatus2&) override {}

    // Holds one object only: a second one of this class replaces the first, whatever its id.
    std::optional<Settings> settings; // empty: none, or removed again
    u32 additions = 0;                // how often they were new to the task

    // Names of terminals are local and in lower case. Null: nothing drives this one.
    const nQVWEV220::tRouteSettings* findRoute(const std::string& destination) const
    {
        // Goes by ascending id, so the lowest id wins if two routes share a destination. The
        // result points into the map and is valid until that route is removed.
        for (const auto& [id, route] : routes)
            if (std::ranges::count(route.destinations, destination)) return &route;
        return nullptr;
    }

private:
    void keep(const iPrimitiveSettings& given, tStatus2& status)
    {
        // A copy, so the expert's own object may go away afterwards.
        if (const auto* own = nQVBRQ100::cast<Settings>(&given)) settings = *own;
        if (const auto* route = nQVBRQ100::cast<nQVWEV220::tRouteSettings>(&given))
            routes[given.getRuntimePrimitiveID(status)] = *route;
    }

    // Keyed by runtime id, so a modified route replaces its earlier state.
    std::map<u32, nQVWEV220::tRouteSettings> routes;
    u32 lastID = 0;
};
