// An event of the platform that closes with its owner.
#pragma once

#include "platform/qvvunp/iSync.h"

#include <new>

class tEvent {
public:
    enum tReset : u32 { manual = 0, automatic = 0x20 };
    explicit tEvent(tReset reset)
    {
        i32 code = 0;
        sync = syncOpen({1, 2, reset}, &code);
        if (!sync) throw std::bad_alloc(); // ends in `allocating`, where the owner is made
    }
    ~tEvent()
    {
        i32 code = 0;
        syncClose(sync, &code);
    }
    tEvent(const tEvent&) = delete;
    tEvent& operator=(const tEvent&) = delete;

    void signal()
    {
        i32 code = 0;
        sync->signal(&code);
    }
    void reset()
    {
        i32 code = 0;
        sync->reset(&code);
    }
    u32 wait(u32 timeoutMs, i32& code) { return sync->wait(timeoutMs, &code); }

private:
    iSync* sync;
};
