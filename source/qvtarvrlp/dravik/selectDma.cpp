/*
 * Turns a DMA channel number into the chip's select code and writes it to the given select field,
 * under the lock of that field's register. Selecting and deselecting end in the same write.
 */
#include "source/qvtarvrlp/dravik/selectDma.h"

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/tDravik.h"

namespace nQVUJRLP100 {
using namespace nDravik;

namespace {
// Channels 0 to 3 have one bit each, the next ones combine bits: channel 4 gives 3, channel 5
// gives 5.
constexpr u8 kSelectCodes[] = {1, 2, 4, 8, 3, 5, 6, 7, 9, 10, 11, 12, 13, 14, 15, 0};
constexpr u32 kNoChannel = 0;

void writeSelect(tDravik& chip, tField select, u32 code, tStatus2& status, bool force)
{
    tRegisterScope lock(chip, {tDravikLayout::registers[select.id].lock}, status);
    chip.write(select, code, status, force);
    // Flushed while the lock is still held.
    chip.flushPostedWrites(status);
}
}

u32 getDmaChannelSelectCode(u8 channel)
{
    return kSelectCodes[channel];
}

void selectDma(tDravik& chip, tField select, i32 channel, tStatus2& status, bool force)
{
    if (channel < 0 || channel >= static_cast<i32>(std::size(kSelectCodes)))
        reportCode(&status.code, -50150);
    else
        writeSelect(chip, select, getDmaChannelSelectCode(static_cast<u8>(channel)), status, force);
}

void deselectDma(tDravik& chip, tField select, tStatus2& status, bool force)
{
    writeSelect(chip, select, kNoChannel, status, force);
}
}
