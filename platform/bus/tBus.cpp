/*
 * Connects driver code to a simulated board through register windows, and makes register accesses
 * the moments at which simulated time passes and interrupts arrive. A read lets time pass before
 * it asks the board; a write reaches the board first and then lets interrupts in. Both leave their
 * bus in a shared variable, from which serveBoards, the interrupt source of all buses, decides
 * whether one board or every board must be served.
 */
#include "platform/bus/tBus.h"

#include "platform/qvkwalp/statusCode.h"

#include <algorithm>

namespace nSimulation {
namespace {
// Stands in when a bus is built without a board: registers read 0, writes vanish, and DMA moves no
// bytes.
class tSilentBoard final : public iBoardModel {
public:
    u32 read(tBusSpace, u32, u32) override { return 0; }
    void write(tBusSpace, u32, u32, u32) override {}
    bool isInterruptAsserted() override { return false; }
    u32 getDMARequest(i32) override { return 0; }
    u32 readDMA(i32, void*, u32) override { return 0; }
    u32 writeDMA(i32, const void*, u32) override { return 0; }
};

// Neither this nor the list below is ever destroyed: modules use their boards until the process ends.
iBoardModel& silentBoard()
{
    static auto* const board = new tSilentBoard;
    return *board;
}

constexpr u32 kBridgeResource = 0x7A616C74; // "zalt"

// clang-format off
constexpr struct { u32 space, target; tBusSpace shows; } kWindowKinds[] = {
    {0, 0, tBusSpace::chip},
    {1, 3, tBusSpace::chip},
    {1, 2, tBusSpace::bridge},
    {3, 1, tBusSpace::configuration},
};
// clang-format on

std::vector<tBus*>& buses()
{
    static auto* const all = new std::vector<tBus*>;
    return *all;
}

// A register access changes the interrupt of its own board only. While one board is accessed time after time,
// and no event comes between, the others need not be asked.
constinit tBus* accessed = nullptr; // by the register access that lets interrupts happen now
// The bus of the preceding serveBoards call, or null if that call came from no register access.
constinit tBus* lastAccessed = nullptr;

void serveBoards()
{
    // Taking the value out makes it count once: a further call during the same access finds null
    // and serves every bus.
    tBus* const own = std::exchange(accessed, nullptr);
    // For accesses to buses A, A, B without news, the first serves all, the second only A, and the
    // third all again.
    const bool isOwnEnough = own && own == lastAccessed && !theClock.hasNews;
    lastAccessed = own;
    // Cleared before serving, so that news from the handlers is still there for the next call.
    theClock.hasNews = false;
    if (isOwnEnough) return own->serve();
    for (tBus* bus : buses()) bus->serve();
}
}

tBus::tBus(iBoardModel* board, u32 dmaChannelCount)
    : ports(dmaChannelCount), board(board ? *board : silentBoard())
{
    buses().push_back(this);
    setInterruptSource(serveBoards);
}

tBus::~tBus()
{
    std::erase(buses(), this);
    // A later bus could get the same address and would then pass for the one accessed last.
    if (lastAccessed == this) lastAccessed = nullptr;
}

tWindow tBus::openWindow(u32 space, u32 target, u32 offset, u32, i32* status)
{
    if (hasFailed(status)) return 0;
    for (const auto& kind : kWindowKinds)
        if (kind.space == space && kind.target == target) return open(kind.shows, offset, status);
    reportCode(status, -50150);
    return 0;
}

tWindow tBus::openResource(u32 tag, i32* status)
{
    if (hasFailed(status)) return 0;
    if (tag == kBridgeResource) return open(tBusSpace::bridge, 0, status);
    reportCode(status, -50300);
    return 0;
}

// The window is an index into views, and its offset is added to that of each access: opened at
// 0x100, a read at 0x1C asks the board for 0x11C.
tWindow tBus::open(tBusSpace space, u32 offset, i32* status)
{
    i32 code = 0;
    const bool isOpen = allocating(code, [&] { views.push_back({space, offset, true}); });
    reportCode(status, code);
    return isOpen ? static_cast<tWindow>(views.size() - 1) : 0;
}

void tBus::releaseWindow(tWindow* window)
{
    // The entry is only marked closed, since erasing it would shift the indices that other windows
    // hold.
    if (*window < views.size()) views[*window].isOpen = false;
    *window = 0;
}

// Time passes first, so that the answer is the one of the moment at which the caller goes on.
inline u32 tBus::read(tWindow window, u32 offset, u32 width)
{
    accessed = this;
    passTime(kRegisterReadStep);
    // Reset even if serveBoards was not called, or a later call would be credited to this access.
    accessed = nullptr;
    // Checked only after time has passed, because an interrupt handler may have released the
    // window or moved views by opening another. A closed window reads as all ones, 0xFF through
    // read8.
    if (window >= views.size() || !views[window].isOpen) return ~u32{0};
    const tView& view = views[window];
    return board.read(view.space, view.offset + offset, width);
}

inline void tBus::write(tWindow window, u32 offset, u32 width, u32 value)
{
    knowThisThread();
    if (window >= views.size() || !views[window].isOpen) return;
    const tView& view = views[window];
    board.write(view.space, view.offset + offset, width, value);
    // The board already has the value, so an interrupt that it causes can be taken before the
    // caller goes on.
    accessed = this;
    takeInterruptsNow();
    accessed = nullptr;
}

u8 tBus::read8(tWindow window, u32 offset, u32)
{
    return static_cast<u8>(read(window, offset, 8));
}

u16 tBus::read16(tWindow window, u32 offset, u32)
{
    return static_cast<u16>(read(window, offset, 16));
}

u32 tBus::read32(tWindow window, u32 offset, u32)
{
    return read(window, offset, 32);
}

void tBus::write8(tWindow window, u32 offset, u8 value, u32)
{
    write(window, offset, 8, value);
}

void tBus::write16(tWindow window, u32 offset, u16 value, u32)
{
    write(window, offset, 16, value);
}

void tBus::write32(tWindow window, u32 offset, u32 value, u32)
{
    write(window, offset, 32, value);
}

void tBus::runAtomic(iBusAtomicOperation& operation, i32* status)
{
    {
        // The inner block ends this level before interrupts are taken; the operation itself runs
        // under it.
        tInterruptLevel busLock;
        reportCode(status, operation.execute());
    }
    takeInterruptsNow();
}

u32 tBus::registerInterrupt(u32 order, u32, iBusInterruptResolver* primary, iBusInterruptResolver* secondary,
                            i32* status)
{
    if (hasFailed(status)) return 0;
    if (!primary) {
        reportCode(status, -50003);
        return 0;
    }
    u32 handle = 0;
    i32 code = 0;
    // If this fails, handle is still 0, which tells the caller that nothing was registered.
    allocating(code, [&] { handle = line.add(order, primary, secondary); });
    reportCode(status, code);
    return handle;
}

void tBus::unregisterInterrupt(u32* handle, i32*)
{
    line.remove(std::exchange(*handle, 0));
}

i32 tBus::acquireDMAChannel(i32* status)
{
    if (hasFailed(status)) return -1;
    const i32 channel = ports.acquire();
    if (channel < 0) reportCode(status, -50103);
    return channel;
}

void attachDMAPort(iBus& bus, i32 channel, iDMAPort* port)
{
    // A bus of another class is passed over silently, and the port stays unattached.
    if (auto* own = dynamic_cast<tBus*>(&bus)) own->ports.attach(channel, port);
}
}
