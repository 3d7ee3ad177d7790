/*
 * Keeps a record of each board with its node, its topography and what is held on it, and writes
 * routes to the hardware. Boards are found by GUID in one list shared by all callers; on an
 * unknown board, reserving and writing fail with -50300 while releasing does nothing. A board can
 * be held whole, by single terminals or by routes, and each reservation checks the other kinds.
 * Reserving only changes the record, and writeRoute doesn't ask whether the route is reserved, so
 * reserveRoute has to come first.
 */
#include "platform/qvwev2p/tPoolOfRoutingPools.h"

#include "platform/qvkwalp/describeRefusal.h"
#include "platform/qvwev2p/routeTable.h"

#include <algorithm>
#include <list>

namespace nQVWEV210 {
using nQVDOSK100::tBrokerObject, nQVWEV230::iReferenceCountingTopography;

namespace {
// A routable's entry count tells its role, see tRoutableRole.
constexpr u32 kEntriesOfRole[] = {70, 15, 8, 2, 10};

// Field 0 of registers 44 and 87 to 92 of the chip: the selectors of its terminals.
const std::vector<tRouteValue> kIdleRoutes{{0x2C, 0}, {0x57, 0}, {0x58, 0}, {0x59, 0},
                                           {0x5A, 0}, {0x5B, 0}, {0x5C, 0}};

struct tBoard {
    tGUID device;
    tRoutingDeviceNode* node;
    tBrokerObject<iReferenceCountingTopography> topography;
    // Set only while terminals and routes are both empty; as long as it is set, no terminal or
    // destination can be reserved.
    bool isReserved = false;
    std::vector<std::string> terminals{}; // kept from routes
    std::vector<tRouteSettings> routes{}; // one for each task that holds it
};

// A list, so that pointers from find() stay valid while other boards are added or removed.
std::list<tBoard>& getBoards()
{
    static std::list<tBoard> boards;
    return boards;
}

tBoard* find(const tGUID& device)
{
    for (tBoard& board : getBoards())
        if (board.device == device) return &board;
    return nullptr;
}

// An earlier error also gives null, but its code is kept; -50300 is set only if the status was
// good.
tBoard* findOrFail(const tGUID& device, tStatus2& status)
{
    tBoard* board = status.code < 0 ? nullptr : find(device);
    if (!board && status.code >= 0) status.code = -50300;
    return board;
}

// The first routable of the role; none on a simulated board.
iRoutableResource* getRoutable(const tRoutingDeviceNode& node, u32 role)
{
    // The entry count is the only mark of a role, so the numbers in kEntriesOfRole must all
    // differ.
    for (const auto& routable : node.routables)
        if (routable.count == kEntriesOfRole[role]) return routable.resource;
    return nullptr;
}

void writeValues(iRoutableResource* routable, const std::vector<tRouteValue>& values, tStatus2& status)
{
    // A null routable is no error, so routes on a simulated board succeed without a write. With no
    // values the commit is left out, too.
    if (status.code < 0 || !routable || values.empty()) return;
    routable->setValues(values, status);
    routable->commitValues(status);
}

// Terminals have ASCII names.
std::string getLocalName(const tWString& terminal)
{
    return nQVWEV220::getRoutingName(std::string(terminal.str().begin(), terminal.str().end()));
}

template <class T> bool contains(const std::vector<T>& list, const T& item)
{
    return std::find(list.begin(), list.end(), item) != list.end();
}

bool isDriven(const tBoard& board, const std::string& terminal)
{
    return std::any_of(board.routes.begin(), board.routes.end(),
                       [&](const tRouteSettings& route) { return contains(route.destinations, terminal); });
}

bool isSameRoute(const tRouteSettings& a, const tRouteSettings& b)
{
    // The ID keeps equal routes of two tasks apart, so that each task releases its own entry.
    return a.runtimePrimitiveID == b.runtimePrimitiveID && a.source == b.source &&
           a.modifiers == b.modifiers && a.destinations == b.destinations;
}

// Two tasks may drive a terminal together when both want the same signal on it.
bool isTaken(const tBoard& board, const std::string& destination, const tRouteSettings& wanted)
{
    // A reserved terminal refuses every route, whatever its signal.
    if (board.isReserved || contains(board.terminals, destination)) return true;
    return std::any_of(board.routes.begin(), board.routes.end(), [&](const tRouteSettings& held) {
        // If one task sends "ai/sampleclock" to "pfi3", a second may do the same, but
        // "ai/starttrigger" or another modifier is refused there.
        const bool isSameSignal = held.source == wanted.source && held.modifiers == wanted.modifiers;
        return !isSameSignal && contains(held.destinations, destination);
    });
}

// Does a route of another task need this selector?
bool isUsedByOthers(const tBoard& board, const tRouteSettings& own, const nQVWEV220::tRouteWrite& write)
{
    // Needed when disconnecting: if two tasks send "ai/sampleclock" to "pfi3", the first to leave
    // finds both keys in the other's route and leaves them alone. Only the last one writes them
    // back to idle.
    return std::any_of(board.routes.begin(), board.routes.end(), [&](const tRouteSettings& route) {
        return !isSameRoute(route, own) &&
               std::any_of(route.writes.begin(), route.writes.end(), [&](const auto& other) {
                   return other.role == write.role && other.key == write.key;
               });
    });
}
}

// --- boards

void tPoolOfRoutingPools::addDevice(const tGUID& device, tRoutingDeviceNode* node, tStatus2& status)
{
    if (status.code < 0) return;
    if (find(device)) {
        status.code = -50103;
        return;
    }
    auto topography =
        nQVDOSK100::createObject<iReferenceCountingTopography>(node->topographyClassName.c_str(), status);
    if (!topography) return;
    topography->addReference(status.code);
    if (status.code < 0) return;

    writeValues(getRoutable(*node, nQVWEV220::kChip), kIdleRoutes, status);
    // The record goes in without its topography because push_back can fail. The local object then
    // still holds it, and the reference can be given back below.
    if (status.code >= 0) allocating(status.code, [&] { getBoards().push_back({device, node, nullptr}); });
    if (status.code >= 0)
        getBoards().back().topography = std::move(topography);
    else
        dropped([&](tStatus2& scratch) { topography->releaseReference(scratch.code); });
}

tRoutingDeviceNode* tPoolOfRoutingPools::removeDevice(const tGUID& device, tStatus2& status)
{
    // On an earlier error nothing is removed and null is returned, just as for an unknown board.
    tBoard* board = status.code < 0 ? nullptr : find(device);
    if (!board) return nullptr;
    // Read before the record is erased, as board points to nothing afterwards. The record goes
    // even if releasing the reference fails, so the node can come back together with an error.
    tRoutingDeviceNode* node = board->node;
    board->topography->releaseReference(status.code);
    getBoards().remove_if([&](const tBoard& entry) { return &entry == board; });
    return node;
}

void tPoolOfRoutingPools::reserveAll(const tGUID& device, tStatus2& status)
{
    tBoard* board = findOrFail(device, status);
    if (!board) return;
    // The whole board is given only while nothing on it is held, not even by the same caller.
    if (board->isReserved || !board->terminals.empty() || !board->routes.empty())
        status.code = -50103;
    else
        board->isReserved = true;
}

void tPoolOfRoutingPools::releaseAll(const tGUID& device, tStatus2& status)
{
    tBoard* board = status.code < 0 ? nullptr : find(device);
    if (board) board->isReserved = false;
}

// --- terminals that routes must not drive; they may still read from them

void tPoolOfRoutingPools::reserveTerminal(const tWString& terminal, const tGUID& device, tStatus2& status)
{
    tBoard* board = findOrFail(device, status);
    if (!board) return;
    allocating(status.code, [&] {
        const std::string name = getLocalName(terminal);
        // The list doesn't say who holds a terminal, so reserving one twice fails for its holder,
        // too.
        if (board->isReserved || contains(board->terminals, name) || isDriven(*board, name))
            status.code = -50103;
        else
            board->terminals.push_back(name);
    });
}

void tPoolOfRoutingPools::releaseTerminal(const tWString& terminal, const tGUID& device, tStatus2& status)
{
    tBoard* board = status.code < 0 ? nullptr : find(device);
    if (board) allocating(status.code, [&] { std::erase(board->terminals, getLocalName(terminal)); });
}

// --- routes

void tPoolOfRoutingPools::reserveRoute(const tRouteSettings& route, tStatus2& status)
{
    tBoard* board = findOrFail(route.device, status);
    if (!board) return;
    // All destinations are tested before the route is stored, so a refusal books nothing. The
    // first one taken is named in the error.
    for (const std::string& destination : route.destinations) {
        if (!isTaken(*board, destination, route)) continue;
        status.code = -50103;
        return describeRefusal(
            status, route.device,
            {{nQVKWAL100::kSourceItem, route.source}, {nQVKWAL100::kDestinationsItem, destination}});
    }
    allocating(status.code, [&] { board->routes.push_back(route); });
}

void tPoolOfRoutingPools::releaseRoute(const tRouteSettings& route, tStatus2&)
{
    tBoard* board = find(route.device);
    if (!board) return;
    const auto held = std::find_if(board->routes.begin(), board->routes.end(),
                                   [&](const tRouteSettings& entry) { return isSameRoute(entry, route); });
    // Only one entry goes, so a task that reserved the same route twice must release it twice.
    if (held != board->routes.end()) board->routes.erase(held);
}

void tPoolOfRoutingPools::writeRoute(const tRouteSettings& route, bool connect, tStatus2& status)
{
    tBoard* board = findOrFail(route.device, status);
    if (!board) return;
    // Each role has its own routable, so the writes are sorted by role and committed once for
    // each. After an error the remaining roles are skipped, while those already written stay so.
    for (u32 role = 0; role < std::size(kEntriesOfRole); ++role) {
        std::vector<tRouteValue> values;
        allocating(status.code, [&] {
            for (const auto& write : route.writes)
                if (write.role == role && (connect || !isUsedByOthers(*board, route, write)))
                    values.push_back({write.key, connect ? write.value : write.idle});
        });
        writeValues(getRoutable(*board->node, role), values, status);
    }
}
}
