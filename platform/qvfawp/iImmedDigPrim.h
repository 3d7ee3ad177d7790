// Static digital lines, and the lines that talk to signal-conditioning modules.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVFIP100 {
class iImmedDigPrim {
public:
    enum tLineMode : u32 { kInput = 0, kOutput = 1, kClockedInput = 6, kClockedOutput = 7 };
    virtual u32 read(u32 lines, u32* value, tStatus2&) = 0; // 1 = done
    virtual u32 write(u32 lines, u32 value, tStatus2&) = 0;
    virtual void configureLines(u32 lines, u32 mode, tStatus2&) = 0; // tLineMode
    virtual ~iImmedDigPrim() = default;
};
class iVORM_HWTimingController {
public:
    virtual void enable(tStatus2&) = 0;
    virtual void disable(tStatus2&) = 0;
    virtual void setMode(u32, tStatus2&) = 0;
    virtual void startTransfer(tStatus2&) = 0;
    virtual u8 readData(tStatus2&) = 0;
    virtual void writeData(u8, tStatus2&) = 0;
    virtual u32 isTransferring(tStatus2&) = 0; // 1 on an error status: pollers test the status
    virtual ~iVORM_HWTimingController() = default;
};
class iVORM_SWTimingController {
public:
    virtual void setClockLine(u32 level, tStatus2&) = 0;
    virtual ~iVORM_SWTimingController() = default;
};
class iVORMCommRoutingPrim {
public:
    virtual ~iVORMCommRoutingPrim() = default;
    virtual void connect(u32 kind, tStatus2&) = 0; // 1 line route, 2 enable route, 3 both
    virtual void disconnect(u32 kind, tStatus2&) = 0;
    virtual void disconnectAll(tStatus2&) = 0;
};
}
