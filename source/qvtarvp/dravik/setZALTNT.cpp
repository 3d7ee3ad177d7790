/*
 * Changes the mode of the bus-interface chip when the chip has a wanted version and the first PCI
 * bridge above the board comes from one vendor. setZALTNT opens the chip's window and checks the
 * version first, since that needs no device tree. It then holds a lock against device removal
 * while it looks through the bridges and writes the mode. When a check fails, the chip keeps its
 * mode.
 */
#include "source/qvtarvp/dravik/setZALTNT.h"

#include "includes/qvhavr/tErrorSource.h"
#include "platform/crt/tCriticalSection.h"
#include "platform/qvvunp/iDeviceTree.h"

#include <algorithm>

namespace nQVUJP100 {
namespace {
constexpr tErrorSource kSource{"source/qvtarvp/dravik/setZALTNT"};
constexpr u32 kBridgeChipTag = 0x7A616C74; // "zalt"
constexpr u32 kBridgeTag = 0x20706369;     // " pci"
constexpr u32 kAffectedVendor = 0x12D8;
constexpr u32 kVersion = 0x460;
constexpr u32 kBridgeMode = 0x4F0;

// While it exists, the platform waits with the removal of a device.
class tVunDeviceTreeLockHelper final : public iDevObserverDeviceRemoved {
public:
    explicit tVunDeviceTreeLockHelper(iDeviceTree& tree) : tree(tree)
    {
        // Entered before the observer is registered, so a removal that comes at once already waits
        // in onDeviceRemoved.
        section.enter();
        i32 code = 0;
        tree.registerRemovalObserver(this, &code);
        registered = code >= 0;
    }
    ~tVunDeviceTreeLockHelper() override
    {
        i32 scratch = 0;
        // Left first, so that a callback waiting in onDeviceRemoved can return before its observer
        // is taken out.
        section.leave();
        if (registered) tree.removeRemovalObserver(this, &scratch);
    }
    void onDeviceRemoved() override
    {
        section.enter();
        section.leave();
    }

private:
    iDeviceTree& tree;
    tCriticalSection section;
    bool registered = false;
};

bool isWanted(u32 version, const tBridgeChipVersion& wanted)
{
    constexpr u32 kIgnored = 0xF0000, kRevision = 0xF;
    // Bits 16 to 19 do not count, and the lowest four are compared on their own: with chip
    // 0x40103140 and minimum 1, 0x40123142 passes as revision 2, while 0x40103140 fails as
    // revision 0.
    return (version & ~kIgnored & ~kRevision) == wanted.chip &&
           (version & kRevision) >= wanted.minimumRevision;
}

// The first bridge above the board decides, whatever stands behind it.
bool isBehindAffectedBridge(iDeviceTree& tree, iDeviceNode& board, tStatus2& status)
{
    const std::vector<iDeviceNode*> bridges = tree.getBridges(board, &status.code);
    if (status.code < 0) return false;
    const auto bridge = std::ranges::find_if(bridges, [](iDeviceNode* node) {
        return node->getTag(1, nullptr) == kBridgeTag && node->getTag(3, nullptr) == kBridgeTag;
    });
    return bridge != bridges.end() && (*bridge)->getNumber(1, nullptr) == kAffectedVendor;
}

void setBridgeMode(iBus& bus, tWindow chip)
{
    constexpr u32 kBusy = 0xFFFF0000, kCleared = 0x1000, kSet = 0x2000;
    u32 mode = bus.read32(chip, kBridgeMode);
    // At most eleven reads in all. A mode of 0x1000 has no busy bit and is written back as 0x2000.
    for (u32 retries = 10; retries && (mode & kBusy); --retries) mode = bus.read32(chip, kBridgeMode);
    bus.write32(chip, kBridgeMode, (mode & ~kCleared) | kSet); // also when it stayed busy
}
}

void setZALTNT(iBus& bus, iDeviceNode& board, const tBridgeChipVersion& wanted, tStatus2& status)
{
    if (status.code < 0) return;
    tWindow chip = bus.openResource(kBridgeChipTag, &status.code);
    if (status.code < 0) return;
    if (isWanted(bus.read32(chip, kVersion), wanted)) {
        if (iDeviceTree* tree = iDeviceTree::getDeviceTree()) {
            tVunDeviceTreeLockHelper lock(*tree);
            if (isBehindAffectedBridge(*tree, board, status)) setBridgeMode(bus, chip);
        } else {
            kSource.report(status, -50004, 54);
        }
    }
    bus.releaseWindow(&chip);
}
}
