// The registers of one counter, by numbers that are the same for both counters and for every place where the
// pair is built in.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

#include <array>

namespace nQVYTR100 {
class tCtrPair;

class tYTRCtrHelper {
public:
    static constexpr u32 kFieldCount = 81;
    using tFieldIDs = std::array<std::array<u32, kFieldCount>, 2>;

    // The pair is part of the board chip, or a chip of its own.
    tYTRCtrHelper(bool isEmbedded, tCtrPair& pair);

    // Of the counter only bit 0 counts. A field that the pair does not have gives -50003; a read then answers
    // all ones.
    void writeCounterField(u32 counter, u32 field, u32 value, tStatus2& status, bool force = false);
    u32 readCounterField(u32 counter, u32 field, tStatus2& status);

    tCtrPair& getPair() const { return pair; }

private:
    u32 getFieldID(u32 counter, u32 field) const;

    tCtrPair& pair;
    const tFieldIDs& fieldIDs;
};
}
