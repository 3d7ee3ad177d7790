// Who may hold which resource of a board.
#include "platform/qvfawp/pools.h"
#include "platform/qvtwelp/pools.h"
#include "platform/qvvoskp/iPrimitiveSupervisor.h"
#include "platform/qvvoskp/tResourcePool.h"
#include "platform/qvytrrp/tYTRCounterResource.h"

#include <gtest/gtest.h>

using namespace nQVDOSK100;
using nQVFAW100::tVORMMaskedIdentifier;

namespace {
// Two tasks, represented by facades, compete for the resources of one board in the shared pool.
// The pool looks a resource up by its identifier and passes the request to the leaf pool added
// under it: one leaf lends lines by mask, the other a single whole resource. Reserving the board
// itself is settled in the shared pool without reserving in the leaves. A refusal is -50103 when
// something is held and -88708 when it is unknown. The last test drives two leaf pools directly,
// through a counter they share.
class tFacade : public iRuntimeFacade {
public:
    u32 beginWait(tStatus2&) override { return 1; }
    void endWait(tStatus2&) override {}
    tObject* getRuntimeObject(const tClass&, tStatus2&) override { return nullptr; }
};

class tPort : public nQVFIP100::iImmedDigPrim {
public:
    u32 read(u32, u32*, tStatus2&) override { return 1; }
    u32 write(u32, u32, tStatus2&) override { return 1; }
    void configureLines(u32, u32, tStatus2&) override {}
};

// The pool comes from instance() and is not owned here, while the leaves added to it are members
// of the fixture. Whatever a test adds or holds must therefore leave the pool with the fixture.
class ResourcePool : public testing::Test {
protected:
    ResourcePool()
    {
        pool->addResource(port0, &lines, status);
        pool->addResource(timing, &singular, status);
    }
    ~ResourcePool() override
    {
        // The board is removed in the destructor body, before the leaf members are destroyed. A
        // fresh status is used because a test may leave an error in the fixture's own, as
        // refusesWhatIsHeldOrUnknown does.
        tStatus2 scratch;
        pool->removeResource(board, scratch);
    }
    // The code of a reservation; the status of the fixture stays clean.
    i32 reserve(const iResourceIdentifier& identifier, iRuntimeFacade& holder)
    {
        tStatus2 outcome;
        pool->reserveResource(identifier, &holder, outcome);
        return outcome.code;
    }
    i32 reserveLines(u32 mask, iRuntimeFacade& holder, u32 value = 0)
    {
        // The mask is linked behind a copy of port0 by address, so it is declared first and lives
        // until the call has returned.
        const tVORMMaskedIdentifier wanted(mask, value);
        tGeneralIdentifier identifier = port0;
        identifier.setNextIdentifier(&wanted);
        return reserve(identifier, holder);
    }
    void releaseLines(u32 mask, iRuntimeFacade& holder)
    {
        const tVORMMaskedIdentifier wanted(mask);
        tGeneralIdentifier identifier = port0;
        identifier.setNextIdentifier(&wanted);
        pool->releaseResource(identifier, &holder, status);
    }

    tStatus2 status;
    // Members are initialised in this order: status must exist before the pool is fetched, device
    // before the identifiers, and port before the two leaves that point to it.
    tResourcePool* const pool = tResourcePool::instance(status);
    const tGUID device{{1, 2, 3, 4}};
    const tGUIDIdentifier board{device};
    const tGeneralIdentifier port0{device, "ImmedDig", 0}, timing{device, "Timing", 0};
    tPort port;
    nQVFAW110::tImmedDigResource lines{&port};
    nQVFAW120::tDigSingularResourcePool<tPort*> singular{&port};
    tFacade taskA, taskB;
};
}

TEST_F(ResourcePool, answersThePoolThatHoldsTheResource)
{
    auto* leaf = pool->reserveResource(timing, &taskA, status);
    // The answer is the leaf itself, and the cast reaches the typed resource it carries.
    const auto* resource = dynamic_cast<iTypeSafeResource<tPort*>*>(leaf);
    ASSERT_NE(resource, nullptr);
    EXPECT_EQ(resource->resource, &port);
}

TEST_F(ResourcePool, refusesWhatIsHeldOrUnknown)
{
    EXPECT_EQ(reserve(timing, taskA), 0);
    EXPECT_EQ(reserve(timing, taskB), -50103);
    EXPECT_EQ(reserve(tGeneralIdentifier(device, "Timing", 1), taskB), -88708);

    pool->releaseResource(timing, &taskB, status); // not its holder
    EXPECT_EQ(reserve(timing, taskB), -50103);

    // With an error already set the release still frees the resource, and it keeps the -1 rather
    // than overwriting it.
    status.code = -1; // a release runs all the same
    pool->releaseResource(timing, &taskA, status);
    EXPECT_EQ(reserve(timing, taskB), 0);
    EXPECT_EQ(status.code, -1);
}

TEST_F(ResourcePool, lendsLinesByMask)
{
    EXPECT_EQ(reserveLines(0x0F, taskA), 0);
    EXPECT_EQ(reserveLines(0x30, taskA), 0);
    EXPECT_EQ(reserveLines(0x18, taskB), -50103);
    EXPECT_EQ(reserveLines(0x10, taskB, 1), -50103) << "lent lines exclude those of tasks";
    EXPECT_EQ(reserve(port0, taskB), -50103) << "no mask: all lines";

    releaseLines(0x0F, taskA); // the older grant of two: found by its lines
    EXPECT_EQ(reserveLines(0x30, taskB), -50103);
    EXPECT_EQ(reserveLines(0x0F, taskB), 0);
}

TEST_F(ResourcePool, givesBackWhatWasLentWhenTheCallerHasChangedItsLines)
{
    EXPECT_EQ(reserveLines(0x0F, taskA), 0);
    // 0xF0 shares no line with the granted 0x0F, yet the grant is returned, so a task that altered
    // its mask can't leave lines locked.
    releaseLines(0xF0, taskA);
    EXPECT_EQ(lines.isPartiallyReserved(status), 0u);
}

TEST_F(ResourcePool, holdsTheWholeBoardOnlyWhileNothingIsHeld)
{
    EXPECT_EQ(reserveLines(1, taskA), 0);
    // One held line in one leaf is enough to refuse the whole board.
    EXPECT_EQ(reserve(board, taskB), -50103);
    releaseLines(1, taskA);

    EXPECT_EQ(reserve(board, taskB), 0);
    // A hold on the board is exclusive even towards its own holder.
    EXPECT_EQ(reserve(board, taskB), -50103);
    EXPECT_EQ(reserve(timing, taskA), -50103);
    EXPECT_EQ(singular.isPartiallyReserved(status), 0u) << "the leaves are not asked to reserve";
    pool->releaseResource(board, &taskB, status);
    EXPECT_EQ(reserve(timing, taskA), 0);
}

TEST_F(ResourcePool, forgetsGrantsAndHoldsWithTheBoard)
{
    EXPECT_EQ(reserve(board, taskA), 0);
    pool->removeResource(board, status);
    // The board's resources went with it, so this is unknown, not held.
    EXPECT_EQ(reserve(timing, taskA), -88708);
    EXPECT_EQ(reserve(board, taskB), 0);
    // Releasing something that is no longer known does nothing and reports no error.
    pool->releaseResource(timing, &taskA, status);
    EXPECT_EQ(status.code, 0);
}

TEST(LeafPool, countsGrantsThatAreOut)
{
    tStatus2 status;
    const tGeneralIdentifier identifier;
    tSyncAtomicU32 count = 0;
    tPort port;
    nQVLUD000::tGenericResourcePool<nQVLUD000::tProgPowerupReservationStrategy, tPort> powerup(&port, &count);
    nQVYTRR100::tYTRCounterResource counter(&count, 0, nullptr, nullptr, nullptr, status);
    // Both pools count in the same variable, so the first must bring it back to 0 or the second
    // could not grant.
    for (iReservationStrategy* pool : std::initializer_list<iReservationStrategy*>{&powerup, &counter}) {
        tStatus2 refused;
        EXPECT_EQ(pool->reserve(identifier, status), 1u);
        EXPECT_EQ(pool->reserve(identifier, refused), 0u);
        EXPECT_EQ(refused.code, -50103);
        EXPECT_EQ(count, 1u);
        // refused still carries -50103 here, and the release must count down regardless.
        pool->release(identifier, refused);
        EXPECT_EQ(count, 0u);
    }
}
