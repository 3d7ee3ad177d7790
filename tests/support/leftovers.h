// What a driver has entered for its board, and whether all of it is gone after the unload.
#pragma once

#include "platform/qvgrop/tDMAChannel.h"
#include "platform/qvvoskp/tResourcePool.h"
#include "platform/qvwev2p/tPoolOfRoutingPools.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

// Each name that any board has.
inline constexpr const char* kResourceNames[] = {
    "AI_ADC",
    "AIDeviceFIFO",
    "AI_DMATransfer",
    "AIImmediateTransfer",
    "AIImmediateDMATransfer",
    "AIInterruptTransfer",
    "AIScanningFrontEnd",
    "AISubsystem",
    "AITimingController",
    "AI_WFNSCPrimitive",
    "AnalogTrigger",
    "AO_DAC",
    "AO_FIFO",
    "AOGroundRef",
    "AOTiming",
    "nQVYTRR100::tYTRCounterResource",
    "FREQ OUT",
    "CDI_DMATransfer",
    "CDI_FIFO",
    "CDIInterruptTransfer",
    "CDIImmediateTransfer",
    "CDO_DMATransfer",
    "CDO_FIFO",
    "CDOInterruptTransfer",
    "CDOImmediateTransfer",
    "ImmedDigWriteRedirector",
    "ChangeDetectionPrim",
    "VORMHWTimingController",
    "VORMSWTimingController",
    "ImmedDigPrim",
    "ImmedDigLatchingPrim",
    "VORMCommRoutingPrim",
    "tDravikLineFilterPrimitive",
    "ProgPowerupPrim",
    "tEEPROM",
    "CalibrationPWM",
};

// "AO_DAC 1": each that the pool knows of this board.
inline std::vector<std::string> findResources(const tGUID& device)
{
    // The pool's answer for a name it has no entry for, as opposed to one that is merely in use.
    constexpr i32 kUnknown = -88708;
    std::vector<std::string> found;
    for (const char* name : kResourceNames)
        for (i32 index = 0; index < 6; ++index) {
            // A new status for each try, so that the error of one name does not count for the
            // next.
            tStatus2 status;
            nQVDOSK100::tResourcePool& pool = *nQVDOSK100::tResourcePool::instance(status);
            const nQVDOSK100::tGeneralIdentifier identifier(device, name, index);
            // Reserving serves as the question: any answer but kUnknown means that the pool has an
            // entry.
            pool.reserveResource(identifier, nullptr, status);
            // Goes on to the next index rather than the next name, so an entry behind a gap is
            // found too.
            if (status.code == kUnknown) continue;
            EXPECT_NE(status.code, -50103) << name << " is in use"; // line filters want more than a name
            // Only what was reserved here is given back. A resource that failed to reserve still
            // goes into the list.
            if (status.code >= 0) pool.releaseResource(identifier, nullptr, status);
            // Index 0 gets no number: "AO_DAC" is followed by "AO_DAC 1".
            found.push_back(name + (index ? " " + std::to_string(index) : ""));
        }
    return found;
}

inline void expectNothingLeft(const tGUID& device)
{
    // One status for each place, so that an error in one does not colour the answer of the next.
    tStatus2 inPool, inRegistry, inRoutes;
    EXPECT_EQ(findResources(device), std::vector<std::string>{});
    nQVDOSK100::tResourcePool& pool = *nQVDOSK100::tResourcePool::instance(inPool);
    // Asks for the board as a whole, which the names above do not cover. It is released right
    // after, or this check would itself leave a reservation behind.
    pool.reserveResource(nQVDOSK100::tGUIDIdentifier(device), nullptr, inPool);
    EXPECT_EQ(inPool.code, 0) << "somebody holds the board";
    pool.releaseResource(nQVDOSK100::tGUIDIdentifier(device), nullptr, inPool);
    EXPECT_EQ(nQVGRODR100::tDeviceRegistrar::find(device, inRegistry), nullptr);
    // Here the error is the good outcome: a routing library that still had the board would not
    // answer -50300.
    nQVWEV210::tPoolOfRoutingPools::reserveAll(device, inRoutes);
    EXPECT_EQ(inRoutes.code, -50300) << "the routing library knows the board";
    // These two counts take no device, so tables still alive for another board would show up here
    // as well.
    EXPECT_EQ(nQVWEV210::tDecompressor::liveTables, 0u);
    EXPECT_EQ(nQVWEV210::tDecompressor::liveTopographies, 0u);
}
