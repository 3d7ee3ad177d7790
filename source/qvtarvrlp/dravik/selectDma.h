// Connects a FIFO or a counter of the chip with a DMA channel of the board:
//
//     selectDma(chip, analogDMA.input, channelNumber, status);
//     ...
//     dropped([&](tStatus2& scratch) { deselectDma(chip, analogDMA.input, scratch); });
#pragma once

#include "includes/regmapsupport/tRegister.h"
#include "platform/qvkwalp/tStatus2.h"

namespace nQVUJRLP100 {
namespace nDravik {
class tDravik;
}

u32 getDmaChannelSelectCode(u8 channel); // 0 to 15

// A channel that does not exist (-1: none linked) is refused with -50150 and nothing is written. Without
// `force` an unchanged selection is not written again.
void selectDma(nDravik::tDravik& chip, tField select, i32 channel, tStatus2& status, bool force = true);
void deselectDma(nDravik::tDravik& chip, tField select, tStatus2& status, bool force = true);
}
