// Exchanges bytes with a signal-conditioning chassis: the chip's serial engine shifts one out and one in.
//
//     engine.enable(status);
//     engine.writeData(command, status);
//     engine.startTransfer(status);
//     while (status.code >= 0 && engine.isTransferring(status)) {}
//     answer = engine.readData(status);
#pragma once

#include "platform/qvfawp/iImmedDigPrim.h"

namespace nQVUJRLP100::nDravik {
class tDravik;
}

namespace nQVUJP100 {
class tDravikHWTimingControllerPrimitive final : public nQVFIP100::iVORM_HWTimingController {
public:
    tDravikHWTimingControllerPrimitive(nQVUJRLP100::nDravik::tDravik& chip, tStatus2& status);

    void enable(tStatus2& status) override;
    void disable(tStatus2& status) override;
    void setMode(u32 mode, tStatus2& status) override; // 0 or 1
    void startTransfer(tStatus2& status) override;     // -223748 while not enabled
    u8 readData(tStatus2& status) override;
    void writeData(u8 data, tStatus2& status) override;
    u32 isTransferring(tStatus2& status) override;

private:
    nQVUJRLP100::nDravik::tDravik& chip;
    bool transferStarted = false, engineEnabled = false;
};
}
