// A simulated board whose driver the framework loads and unloads, and looks at what both leave behind.
#pragma once

#include "platform/board/board.h"
#include "platform/qvgrop/tDMAChannel.h"
#include "platform/qvvoskp/iControlParameterBlock.h"
#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvoskp/tDriverBroker.h"
#include "platform/qvvoskp/tResourcePool.h"
#include "platform/qvvunp/iDeviceTree.h"
#include "platform/qvvunp/simulation.h"
#include "platform/qvwev2p/tPoolOfRoutingPools.h"
#include "source/qvtarvr/dravik/zevra/tDriver.h"
#include "tests/support/leftovers.h"

#include <gtest/gtest.h>

using nQVDOSK100::tGeneralIdentifier, nQVDOSK100::tGUIDIdentifier, nQVDOSK100::tResourcePool;
using nQVDOSK120::tDriverBroker;
using nQVUJR100::tDriver;
using tNames = std::vector<std::string>;

inline const tDriverBroker::tClasses kDriverAlone{"nQVUJR100::tDriver", "", "", ""};

class tTask : public iRuntimeFacade { // holds what it reserves
public:
    u32 beginWait(tStatus2&) override { return 1; }
    void endWait(tStatus2&) override {}
    tObject* getRuntimeObject(const tClass&, tStatus2&) override { return nullptr; }
};

inline constexpr tModel kModelQ317{0x70B4, 16, 3, 0, tModel::kNone, 0, 1, false, 6}; // no analog output

class tDriverBench {
public:
    static constexpr u32 kKey = 17, kSimulatedKind = 0x2073696D;

    explicit tDriverBench(const tModel& model, u32 kind = 0, u32 number = 0)
        : key(kKey + number),
          guid{{0x11, 0x22, 0x33, number}},
          board(model, calibratedEEPROM(model)),
          node(nSimulation::addBoard({.key = key,
                                      .productID = model.productID,
                                      .kind = kind,
                                      .dmaChannelCount = model.dmaChannels,
                                      .model = &board}))
    {
    }
    ~tDriverBench()
    {
        unload();
        nSimulation::removeBoard(node);
    }

    // The framework's sequence.
    i32 load()
    {
        tStatus2 status;
        tDriverBroker::loadDriver(guid, key, kDriverAlone, status);
        return status.code < 0 ? status.code : control(tDriver::kBuild);
    }
    void unload()
    {
        tStatus2 scratch;
        tDriverBroker::unloadDriver(guid, scratch);
    }

    i32 control(u32 code, iControlParameterBlock* out = nullptr)
    {
        tStatus2 status;
        tDriverBroker::controlDriver(guid, code, nullptr, out, status);
        return status.code;
    }
    u32 query(u32 code)
    {
        tStatus2 status;
        nQVDOSK100::tFixedSizeControlParameterBlock answer(4);
        EXPECT_EQ(control(code, &answer), 0);
        return answer.readU32(status);
    }

    i32 reserve(const std::string& name, i32 index = 0)
    {
        tStatus2 status;
        reserved = pool->reserveResource(tGeneralIdentifier(guid, name, index), &task, status);
        return status.code;
    }
    void release(const std::string& name, i32 index = 0)
    {
        tStatus2 status;
        pool->releaseResource(tGeneralIdentifier(guid, name, index), &task, status);
        EXPECT_EQ(status.code, 0);
    }

    tNames getResources() { return findResources(guid); }
    void expectNothingLeft() { ::expectNothingLeft(guid); }

    const u32 key;
    const tGUID guid;
    tSimulatedBoard board;
    iDeviceNode* node;
    tStatus2 status;
    tResourcePool* const pool = tResourcePool::instance(status);
    tTask task;
    nQVDOSK100::iResourcePool* reserved = nullptr; // by the last reserve
};
