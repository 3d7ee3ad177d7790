// The order of a task's channels, and what the scan list as a whole takes from them.
#pragma once

#include "source/qvtarvx/ai/tAIChannelExpert.h"

namespace nQVUJX100 {
using tAIChannelList = std::vector<std::unique_ptr<tAIChannelExpert>>;

// Accessories that pass the scan on to each other say behind which one they want to stand. The answer is a
// list of positions. Null: a channel without such an accessory.
using tScanningProtocols = std::vector<nQVPYN100::tSynchronousScanningProtocol*>;
std::vector<std::size_t> orderForSynchronousScanning(const tScanningProtocols& protocols, tStatus2& status);

// Into groups of how many equal neighbours the list can be divided.
u32 findGroupSize(const tAIChannelList& channels, tStatus2& status);

u32 findADCTimingModeCode(const tAIChannelList& channels, tStatus2& status);
}
