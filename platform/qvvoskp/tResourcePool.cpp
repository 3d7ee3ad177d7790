#include "platform/qvvoskp/tResourcePool.h"

#include "platform/qvkwalp/describeRefusal.h"
#include "platform/qvvoskp/brokerObjects.h"

#include <algorithm>

namespace nQVDOSK100 {
namespace {
void reportTaken(const iResourceIdentifier& identifier, tStatus2& status)
{
    if (status.code >= 0) status.code = -50103;
    const auto* const resource = nQVBRQ100::cast<tGeneralIdentifier>(&identifier);
    if (resource)
        describeRefusal(status, resource->getGUID(), {{nQVKWAL100::kPartItem, resource->getName()}});
}
}

tResourcePool* tResourcePool::instance(tStatus2& status)
{
    static tResourcePool pool;
    return status.code < 0 ? nullptr : &pool;
}

void tResourcePool::addResource(const iResourceIdentifier& identifier, iLeafResourcePool* pool,
                                tStatus2& status)
{
    if (status.code < 0) return;
    auto* strategy = dynamic_cast<iReservationStrategy*>(pool);
    if (!strategy) {
        status.code = -89000;
        return;
    }
    // A copy: the driver changes one identifier for all its entries.
    auto copy = cloneOf(identifier, status);
    if (copy) allocating(status.code, [&] { entries.push_back({std::move(copy), pool, strategy, {}}); });
}

// Calls no leaf: the driver is about to delete them.
void tResourcePool::removeResource(const iResourceIdentifier& identifier, tStatus2& status)
{
    if (status.code < 0) return;
    std::erase_if(entries, [&](const tEntry& entry) { return identifier.equalTo(*entry.identifier); });
    std::erase_if(boardHolds, [&](const tBoardHold& hold) { return identifier.equalTo(hold.board); });
}

iResourcePool* tResourcePool::reserveResource(const iResourceIdentifier& identifier, iRuntimeFacade* holder,
                                              tStatus2& status)
{
    if (status.code < 0) return nullptr;
    if (const auto* board = nQVBRQ100::cast<tGUIDIdentifier>(&identifier)) {
        reserveBoard(*board, holder, status);
        return nullptr;
    }
    tEntry* entry = find(identifier);
    if (!entry) {
        status.code = -88708;
        return nullptr;
    }
    if (isBoardHeld(*entry->identifier)) {
        reportTaken(identifier, status);
        return nullptr;
    }

    const iResourceIdentifier* next = identifier.getNextIdentifier();
    tGrant grant{holder, cloneOf(next ? *next : identifier, status)};
    if (!grant.lent || !allocating(status.code, [&] { entry->grants.reserve(entry->grants.size() + 1); }))
        return nullptr;
    if (!entry->strategy->reserve(*grant.lent, status)) {
        reportTaken(identifier, status);
        return nullptr;
    }
    entry->grants.push_back(std::move(grant));
    return entry->pool;
}

void tResourcePool::releaseResource(const iResourceIdentifier& identifier, iRuntimeFacade* holder,
                                    tStatus2& status)
{
    if (nQVBRQ100::cast<tGUIDIdentifier>(&identifier)) {
        std::erase_if(boardHolds, [&](const tBoardHold& hold) {
            return hold.holder == holder && identifier.equalTo(hold.board);
        });
        return;
    }
    tEntry* entry = find(identifier);
    if (!entry) return;

    // Two supervisors of a task may hold lines of one port: the grant of the same lines is the right one.
    const iResourceIdentifier* next = identifier.getNextIdentifier();
    const iResourceIdentifier& lent = next ? *next : identifier;
    std::vector<tGrant>& grants = entry->grants;
    const auto isOwn = [&](const tGrant& grant) { return grant.holder == holder; };
    const auto isSame = [&](const tGrant& grant) { return isOwn(grant) && lent.equalTo(*grant.lent); };
    auto found = std::find_if(grants.rbegin(), grants.rend(), isSame);
    if (found == grants.rend()) found = std::find_if(grants.rbegin(), grants.rend(), isOwn);
    if (found == grants.rend()) return;

    const tGrant grant = std::move(*found);
    grants.erase(std::next(found).base());
    merged(status, [&](tStatus2& scratch) { entry->strategy->release(*grant.lent, scratch); });
}

// The caller's identifier compares: the library does not know the identifier classes of the drivers.
tResourcePool::tEntry* tResourcePool::find(const iResourceIdentifier& identifier)
{
    const auto found = std::find_if(entries.begin(), entries.end(), [&](const tEntry& entry) {
        return identifier.equalTo(*entry.identifier);
    });
    return found == entries.end() ? nullptr : &*found;
}

bool tResourcePool::isBoardHeld(const iResourceIdentifier& resource) const
{
    return std::any_of(boardHolds.begin(), boardHolds.end(),
                       [&](const tBoardHold& hold) { return hold.board.equalTo(resource); });
}

void tResourcePool::reserveBoard(const tGUIDIdentifier& board, iRuntimeFacade* holder, tStatus2& status)
{
    bool isFree = !isBoardHeld(board);
    for (const tEntry& entry : entries)
        if (isFree && board.equalTo(*entry.identifier)) isFree = !entry.pool->isPartiallyReserved(status);
    if (status.code < 0) return;
    if (isFree)
        allocating(status.code, [&] { boardHolds.push_back({board, holder}); });
    else
        status.code = -50103;
}
}
