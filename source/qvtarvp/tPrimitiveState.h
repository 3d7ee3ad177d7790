// How far a primitive has been driven. Interrupt handlers read it while other threads change it.
#pragma once

#include "platform/qvvunp/tSyncAtomicU32.h"

namespace nQVUJP100 {
// 1 idle, 2 committed, 3 armed, 4 running, 5 under construction.
class tPrimitiveState {
public:
    void setState0() { state = 0; }
    void setState1() { state = 1; }
    void setState2() { state = 2; }
    void setState3() { state = 3; }
    void setState4() { state = 4; }
    void setState5() { state = 5; }
    bool isState0() const { return state == 0; }
    bool isState1() const { return state == 1; }
    bool isState2() const { return state == 2; }
    bool isState3() const { return state == 3; }
    bool isState4() const { return state == 4; }
    bool isState5() const { return state == 5; }
    u32 getState() const { return state; }

private:
    tSyncAtomicU32 state{5};
};
}
