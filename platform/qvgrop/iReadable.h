// The common form in which bytes pass.
#pragma once

#include "platform/qvkwalp/tStatus2.h"

namespace nQVHOLQL100 {
template <class T> class iReadable { // used with T = u8
public:
    virtual ~iReadable() = default;
    virtual u32 read(T* items, u32 count, tStatus2&) = 0; // items delivered
    virtual u32 readOne(T*, tStatus2&) { return 0; }
    virtual u32 getAvailable(tStatus2&) { return 0; }
    virtual u32 endOfTransfer(const tStatus2& /*reason*/, tStatus2&) { return 0; }
};
template <class T> class iWriteable {
public:
    virtual ~iWriteable() = default;
    virtual u32 write(const T* items, u32 count, tStatus2&) = 0; // items taken
    virtual u32 writeByte(const T*, tStatus2&) { return 0; }
    virtual u32 flush(tStatus2&) { return 0; }
    virtual u32 getRemaining() { return 0; }
    virtual u32 endOfTransfer(const tStatus2& /*reason*/, tStatus2&) { return 0; }
};
}
