/*
 * Gets the board's bus from the device tree, opens the register window on it and then resets the
 * soft copies; the destructor closes the window before it gives the bus back.
 */
#include "objects/codegen/qvytr/qvytr/tCtrPair.h"

#include "platform/qvvunp/iDeviceTree.h"

namespace nQVYTR100 {

// The last register, at 0xC2, is 16 bits wide and so ends at 0xC4, which is 196.
constexpr u32 kWindowLength = 196;

tCtrPair::tCtrPair(u32 deviceKey, u32 windowOffset, tStatus2& status) : tRegisterMap(status)
{
    if (status.code < 0) return;
    iDeviceTree* tree = iDeviceTree::getDeviceTree();
    if (tree) node = tree->getNode(deviceKey, &status.code);
    if (node) bus = node->getBus(&status.code);
    if (!bus) tCtrPairLayout::source.report(status, tree ? -50002 : -50004, 342);
    if (status.code < 0) return;

    space.open(bus, 0, 0, windowOffset, kWindowLength, status);
    resetSoftCopies(status);
}

tCtrPair::~tCtrPair()
{
    space.close();
    if (bus) node->releaseBus(&bus);
}

}
