// Sets the board's bus-interface chip up for the bridge that the board sits behind.
#pragma once

#include "platform/bus/iBus.h"
#include "platform/qvkwalp/tStatus2.h"

class iDeviceNode;

namespace nQVUJP100 {
struct tBridgeChipVersion {
    u32 chip;            // without the revision
    u32 minimumRevision; // an earlier one is left as it is
};
void setZALTNT(iBus& bus, iDeviceNode& board, const tBridgeChipVersion& wanted, tStatus2& status);
}
