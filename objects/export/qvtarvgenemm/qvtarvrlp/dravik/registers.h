// The registers of the board chip by name. A primitive includes tDravik.h, opens the namespace at the top of
// its source, and names registers and fields; it never shifts or masks:
//
//     using namespace nQVUJRLP100::nDravik;
//     ...
//     tRegisterScope lock(chip, {kAILock}, status);     // when the register has a .lock
//     chip.set(aiTiming.continuous, 1, status);         // soft copy only; goes out with a flush
//     chip.flush(aiTiming, status);                     // writes only when something changed
//     chip.write(aoChannel[2].reference, code, status); // set and flush; arrays take an index
//     chip.write(aoFIFO, sample, status, kForce);       // a whole register; kForce: an equal value too
//     if (chip.read(aiStatus.fifoEmpty, status)) ...    // from the hardware; get() takes the soft copy
//
// Fields named for their bits only (bit5, bits8to9) have no known meaning; their users pass settings through.
// Fields that select a signal share its numbers: 1 to 10 PFI0 to PFI9, 21 to 26 PFI10 to PFI15, 11 to 17
// KLAV0 to KLAV6, 27 KLAV7, 30 the analog trigger, 31 always low. Polarity 1 is the falling edge.
#pragma once

#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/analogInputRegisters.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/analogOutputRegisters.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/boardRegisters.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/digitalRegisters.h"
#include "objects/export/qvtarvgenemm/qvtarvrlp/dravik/interruptRegisters.h"
